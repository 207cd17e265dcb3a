#pragma once

#include "services/relay/relay.h"

namespace Vantor {

struct Backend;
class WorkQueue;

/// Only lets players enter the room of their own match, see `Matches::Admit`.
class MatchAuthority final : public RelayAuthority {
 public:
  /// `backend` and `queue` must outlive this object.
  MatchAuthority(Backend& backend, WorkQueue& queue) : backend_(backend), queue_(queue) {}

  bool IsBattleServer(const std::string& room, std::string_view proof) const override;
  bool IsPlayer(const std::string& player_id, std::string_view token) const override;
  std::future<bool> IsExpected(const std::string& room, const std::string& player_id) override;
  void OnServer(const std::string& room, bool is_there) override;
  void OnPlayer(const std::string& room, const std::string& player_id, bool is_there) override;
  void WriteLog(const std::string& line, const std::string& address) override;

 private:
  Backend& backend_;
  WorkQueue& queue_;
};

}  // namespace Vantor
