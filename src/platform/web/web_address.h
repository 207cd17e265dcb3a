#pragma once

#include <string>

/// URLs of http and https, parsed by the library that also sends the requests.
namespace Pellix::inline Platform::WebAddress {

/// Without user and port. Empty for an invalid URL.
std::string GetHost(const std::string& address);
/// Whether the host is "localhost" or 127.x.
bool IsLocal(const std::string& address);
/// Whether `IsLocal`, or the host is a private, link-local or shared IPv4 address.
bool IsNear(const std::string& address);
/// The same URL on another host, without user and password. Empty if the URL or `host` is invalid.
std::string WithHost(const std::string& address, const std::string& host);

}  // namespace Pellix::inline Platform::WebAddress
