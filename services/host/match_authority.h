#pragma once

#include "services/relay/relay.h"

namespace Vantor {

struct Backend;
class CommandServer;

/// Lets into a room whom the backend has called there.
class MatchAuthority final : public RelayAuthority {
 public:
  /// Both must outlive it.
  MatchAuthority(Backend& backend, CommandServer& commands)
      : backend_(backend), commands_(commands) {}

  bool IsBattleServer(const std::string& room, std::string_view proof) const override;
  bool IsPlayer(const std::string& player_id, std::string_view token) const override;
  std::future<bool> IsExpected(const std::string& room, const std::string& player_id) override;
  void OnServer(const std::string& room, bool is_there) override;
  void WriteLog(const std::string& line) override;

 private:
  Backend& backend_;
  CommandServer& commands_;
};

}  // namespace Vantor
