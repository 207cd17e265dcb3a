#pragma once

#include <future>
#include <string>
#include <string_view>

#include "services/relay/relay_desk.h"

namespace Vantor {

/// Admits all players except those whose id begins with `STRANGER`. Tests override single checks.
struct TestAuthority : RelayAuthority {
  bool IsBattleServer(const std::string&, std::string_view) const override { return true; }
  bool IsPlayer(const std::string&, std::string_view) const override { return true; }
  std::future<bool> IsExpected(const std::string&, const std::string& player_id) override {
    std::promise<bool> answer;
    answer.set_value(!player_id.starts_with(STRANGER));
    return answer.get_future();
  }
  void WriteLog(const std::string&, const std::string&) override {}

  /// Prefix of the ids of players whom no match expects.
  static constexpr const char* STRANGER = "stranger";
};

}  // namespace Vantor
