/*
 * Answers questions about URLs by letting curl's own parser take them apart. `Parse` refuses
 * whatever isn't http or https, and the public functions turn that into an empty text or false.
 * Hosts are judged as written, without asking a name server: a name other than "localhost" counts
 * as neither local nor near.
 */
#include "platform/web/web_address.h"

#include <arpa/inet.h>
#include <curl/curl.h>

#include <algorithm>
#include <cstdint>
#include <memory>

namespace Pellix::inline Platform {

namespace {

struct UrlDeleter {
  void operator()(CURLU* url) const { curl_url_cleanup(url); }
};
using Url = std::unique_ptr<CURLU, UrlDeleter>;

/// Empty if the URL has no such part.
std::string Get(const Url& url, CURLUPart part) {
  char* found = nullptr;
  if (curl_url_get(url.get(), part, &found, 0) != CURLUE_OK) return "";
  // Curl allocated the text, so it is copied and given back with `curl_free`.
  std::string text = found;
  curl_free(found);
  return text;
}

/// Null unless it is an http or https URL.
Url Parse(const std::string& address) {
  Url url(curl_url());
  if (curl_url_set(url.get(), CURLUPART_URL, address.c_str(), 0) != CURLUE_OK) return nullptr;
  const std::string scheme = Get(url, CURLUPART_SCHEME);
  return scheme == "http" || scheme == "https" ? std::move(url) : nullptr;
}

struct Network {
  uint32_t Address;
  int Bits;
};

constexpr Network kLoopback = {0x7F000000, 8};

constexpr Network kPrivate[] = {
    {0x0A000000, 8},   // 10.x
    {0xAC100000, 12},  // 172.16.x to 172.31.x
    {0xC0A80000, 16},  // 192.168.x
    {0xA9FE0000, 16},  // 169.254.x, link-local
    {0x64400000, 10},  // 100.64.x to 100.127.x, used by virtual private networks
};

bool IsIn(const Network& network, const std::string& host) {
  in_addr number = {};
  // Only the network's leading bits must agree: 0xAC140101 differs from 0xAC100000 by 0x00040101,
  // and shifting that by 32 - 12 = 20 leaves 0, so it is inside. Host names fail in `inet_pton`
  // and are in no network.
  return inet_pton(AF_INET, host.c_str(), &number) == 1 &&
         (ntohl(number.s_addr) ^ network.Address) >> (32 - network.Bits) == 0;
}

}  // namespace

std::string WebAddress::GetHost(const std::string& address) {
  const Url url = Parse(address);
  return url ? Get(url, CURLUPART_HOST) : "";
}

bool WebAddress::IsLocal(const std::string& address) {
  const std::string host = GetHost(address);
  return host == "localhost" || IsIn(kLoopback, host);
}

bool WebAddress::IsNear(const std::string& address) {
  const std::string host = GetHost(address);
  return IsLocal(address) ||
         std::ranges::any_of(kPrivate, [&](const Network& network) { return IsIn(network, host); });
}

std::string WebAddress::WithHost(const std::string& address, const std::string& host) {
  const Url url = Parse(address);
  if (!url || curl_url_set(url.get(), CURLUPART_HOST, host.c_str(), 0) != CURLUE_OK) return "";
  // The login belongs to the old host and must not be passed on to the new one.
  curl_url_set(url.get(), CURLUPART_USER, nullptr, 0);
  curl_url_set(url.get(), CURLUPART_PASSWORD, nullptr, 0);
  return Get(url, CURLUPART_URL);
}

}  // namespace Pellix::inline Platform
