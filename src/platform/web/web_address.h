#pragma once

#include <string>

/// Addresses of http and https, read as those who ask there read them.
namespace Pellix::inline Platform::WebAddress {

/// Without user and port. Empty for what is no such address.
std::string GetHost(const std::string& address);
/// Whether it leads to this machine.
bool IsLocal(const std::string& address);
/// Whether it leads to this machine or one in a private network, by number.
bool IsNear(const std::string& address);
/// The same on another host, as nobody in particular. Empty for what is no such address.
std::string WithHost(const std::string& address, const std::string& host);

}  // namespace Pellix::inline Platform::WebAddress
