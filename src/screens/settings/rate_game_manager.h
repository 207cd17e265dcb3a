#pragma once

#include "game/event_observers.h"

namespace Vantor {

/// Asks the player for a rating when he comes home after he has won a story's last mission, or
/// after `RateGameRequested`. The default never asks.
class IRateGameManager {
 public:
  virtual ~IRateGameManager() = default;

  virtual void PresentRateAppDialog() {}
};

/// For devices without a rating dialog.
class DefaultRateGameManager final : public IRateGameManager {};

/// Asks with a popup of the game. A player who may not be asked when this is created isn't asked
/// before the next start.
class AndroidRateGameManager final : public IRateGameManager {
 public:
  AndroidRateGameManager();

  void PresentRateAppDialog() override;

 private:
  void RateRequest();

  bool has_pending_rate_request_ = false;
  EventObservers events_;
};

/// Lets the device decide whether and how to ask.
class IosRateGameManager final : public IRateGameManager {
 public:
  IosRateGameManager();

  void PresentRateAppDialog() override;

 private:
  bool has_pending_rate_request_ = false;
  EventObservers events_;
};

}  // namespace Vantor
