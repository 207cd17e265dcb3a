#pragma once

#include <gtest/gtest.h>

#include <optional>
#include <string>
#include <utility>

#include "services/command_server/backend.h"
#include "services/command_server/command_server.h"
#include "testing/test_application.h"
#include "testing/test_player.h"

namespace Vantor {

/// Parses a record from JSON.
template <class Args>
Args Read(const std::string& text) {
  return Tarvo::XRQJsonAdapter::DeserializeFromString<Args>(text);
}

/// A backend with the sample content. Its clock starts at noon of a day in June 2026. Players are
/// simulated by sending commands directly.
struct BackendFixture : testing::Test {
  BackendFixture() {
    Start({});
    Backend->Clock.Set(1'782'129'600'000);
  }

  void Start(BackendOptions options) {
    options.DataFolder = Folder.GetPath();
    if (options.ContentFolder.empty()) options.ContentFolder = GetSampleContent() + "/content";
    Server.emplace(Backend.emplace(options));
  }
  TestPlayer AddPlayer(GrowArgs growth = {}) {
    Backend->NewAccounts = growth;
    return TestPlayer(
        [this](const auto& body) { return Server->AnswerBatch(body, IsLocal, Address).Body; });
  }
  TestPlayer::Response SendSigned(TestPlayer& player, std::string action,
                                  Corvane::Tarvo::AnyRecord args) {
    Corvane::Tarvo::JsonCommand command = player.Make(std::move(action), std::move(args));
    command.Secret = Backend->Keys.GetSharedSecret();
    return player.Send({command}).at(0);
  }
  TarvoShared::PlayerModel GetStored(TestPlayer& player) {
    return Read<TarvoShared::PlayerModel>(
        SendSigned(player, "local.getAccount", TarvoShared::PlayerIdArgs()).Result.Text);
  }
  int32_t GetStored(TestPlayer& player, const char* item) {
    return GetStored(player).Inventory->GetQuantity(item);
  }
  void Pass(int64_t seconds) { Backend->Clock.Set(Backend->Clock.GetNow() + seconds * 1000); }

  // Has a manual clock, so that time only passes when a test advances the clock.
  TestApplication Application;
  TemporaryFolder Folder;
  std::optional<struct Backend> Backend;
  std::optional<CommandServer> Server;
  // The sender of the next commands.
  bool IsLocal = true;
  std::string Address = {};
};

}  // namespace Vantor
