#pragma once

#include "services/relay/relay.h"

namespace Vantor {

struct Backend;
class WorkQueue;

/// Admits players to the rooms that the backend has called them to.
class MatchAuthority final : public RelayAuthority {
 public:
  /// Both must outlive it.
  MatchAuthority(Backend& backend, WorkQueue& queue) : backend_(backend), queue_(queue) {}

  bool IsBattleServer(const std::string& room, std::string_view proof) const override;
  bool IsPlayer(const std::string& player_id, std::string_view token) const override;
  std::future<bool> IsExpected(const std::string& room, const std::string& player_id) override;
  void OnServer(const std::string& room, bool is_there) override;
  void WriteLog(const std::string& line) override;

 private:
  Backend& backend_;
  WorkQueue& queue_;
};

}  // namespace Vantor
