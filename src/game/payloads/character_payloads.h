#pragma once

#include <cstdint>
#include <string>
#include <utility>

#include "core/vantor.h"
#include "platform/scenes/object.h"

namespace Vantor {

/// For statistics: a hero whose screen or upgrade popup was opened or closed. The payload of
/// `CharacterRankUpPopupClosed` and similar events.
struct CharacterCookie final : Object {
  enum class ActionTaken { Confirm, Close };

  explicit CharacterCookie(std::string uid, int32_t cost = 0, int32_t balance = 0)
      : Uid(std::move(uid)), Cost(cost), Balance(balance) {}

  std::string Uid;
  int32_t Cost;
  /// How much the player had available for `Cost` when the popup was opened.
  int32_t Balance;
  ActionTaken Action = ActionTaken::Close;

  void SetConfirm() { Action = ActionTaken::Confirm; }
  const char* GetActionLogValue() const {
    return Action == ActionTaken::Confirm ? "confirm" : "close";
  }
};

}  // namespace Vantor
