#include "content/configs/joined_host.h"

#include <arpa/inet.h>

#include <optional>

#include "content/configs/settings.h"
#include "core/logging/debug.h"
#include "platform/device/game_services_wrapper.h"
#include "platform/realtime/host_lookup.h"
#include "platform/system/exception.h"
#include "platform/web/web_address.h"
#include "platform/web/web_request.h"

namespace Vantor::inline Configs {

namespace {

namespace WebAddress = Pellix::WebAddress;

/// Whether the host may change this setting. Some others could give the host access to this
/// machine, or reveal more about the machine or the player.
bool MaySet(std::string_view name) {
  const auto is_any_of = [name](auto... settings) {
    return ((Settings::GetName(settings) == name) || ...);
  };
  return is_any_of(&Settings::RelayChatServer, &Settings::RelayUseWebsocket, &Settings::IsBotMatch,
                   &Settings::BotLevel, &Settings::ArenaMapId, &Settings::PvpTimeLimit,
                   &Settings::IsTutorialDisabled, &Settings::LogSplunk);
}

// Extras of the settings, in which `Settle` stores the host's name and its first address.
constexpr std::string_view kName = "JoinedName";
constexpr std::string_view kAddress = "JoinedAddress";

/// The host's name, as the player has given it.
std::string GetName() {
  const Settings& settings = Settings::GetInstance();
  return settings.GetExtra(kName, WebAddress::GetHost(settings.TarvoServer));
}

std::string GetAddress() { return Settings::GetInstance().GetExtra(kAddress, GetName()); }

/// Replaces the URL's host by the joined machine. Empty if it is not a web address.
std::string ToOwn(const std::string& url) {
  std::string named = WebAddress::WithHost(url, GetName());
  return named.starts_with("https:") ? named : WebAddress::WithHost(named, GetAddress());
}

void NoteOther(std::string_view named, const std::string& host, std::string_view asked) {
  if (host == GetName() || host == GetAddress()) return;
  Debug::LogWarningFormat("The host {0} names {1}, and is asked at {2}", GetName(), named, asked);
}

}  // namespace

bool JoinedHost::IsOwn() { return WebAddress::IsLocal(Settings::GetInstance().TarvoServer); }

Pellix::HostLookup JoinedHost::LookUp() {
  constexpr int kAnyPort = 1;
  // After a reload, `GetAddress` returns the first address, even if the name now leads elsewhere.
  return {GetAddress(), kAnyPort};
}

bool JoinedHost::Settle(const Pellix::HostLookup& lookup) {
  const std::optional<sockaddr_in> address = lookup.GetAddress();
  if (!address) return false;
  char number[INET_ADDRSTRLEN] = "";
  inet_ntop(AF_INET, &address->sin_addr, number, sizeof number);
  Settings& settings = Settings::GetInstance();
  settings.Set(kName, GetName());
  settings.Set(kAddress, number);
  // Https URLs still contain the name, and so may http URLs to which they redirect.
  Pellix::WebRequest::PinHost(GetName(), number);
  settings.TarvoServer = ToOwn(settings.TarvoServer);
  return true;
}

void JoinedHost::Set(std::string_view setting, std::string_view value) {
  Settings& settings = Settings::GetInstance();
  if (!MaySet(setting)) {
    Debug::LogErrorFormat("The host {0} may not set \"{1}\"", GetName(), setting);
  } else if (!settings.IsUserDefined(setting)) {
    const bool is_server = setting == Settings::GetName(&Settings::RelayChatServer);
    settings.Set(setting, is_server ? GetServer(value) : value);
  }
}

std::string JoinedHost::GetUrl(std::string_view url) {
  if (url.empty()) return "";
  std::string own = ToOwn(std::string(url));
  if (own.empty()) {
    throw Pellix::ArgumentException(
        Pellix::Format("The host {0} names \"{1}\", which is no web address", GetName(), url));
  }
  NoteOther(url, WebAddress::GetHost(std::string(url)), own);
  return own;
}

std::string JoinedHost::GetServer(std::string_view server) {
  if (server.empty()) return "";
  const auto [host, port] = Pellix::SplitAddress(server);
  std::string own = Pellix::Format("{0}:{1}", GetAddress(), port);
  NoteOther(server, host, own);
  return own;
}

bool JoinedHost::HasTrustedRelay() {
  return Settings::GetInstance().IsUserDefined(Settings::GetName(&Settings::RelayNameServer));
}

std::string JoinedHost::GetPassword(const std::string& password) {
  if (password.empty() || IsOwn()) return password;
  // The host's name is the salt, so that guesses can't be precomputed for all hosts at once.
  return Pellix::GameServicesAccount(password + " at " + GetName()).Harden();
}

}  // namespace Vantor::inline Configs
