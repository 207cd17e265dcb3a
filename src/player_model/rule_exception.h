#pragma once

#include <string>

#include "platform/system/exception.h"
#include "player_model/game_status.h"

namespace Vantor::TarvoShared {

/// Thrown if a rule of the account cannot be applied.
class RuleException : public Pellix::Exception {
 public:
  GameStatus GetStatus() const { return status_; }

 protected:
  RuleException(GameStatus status, const std::string& message)
      : Exception(message), status_(status) {}

 private:
  GameStatus status_;
};

/// Usually says that a request makes no sense, or that content contradicts itself.
class FatalException : public RuleException {
 public:
  explicit FatalException(const std::string& message)
      : FatalException(GameStatus::GenericError, message) {}
  FatalException(GameStatus status, const std::string& message) : RuleException(status, message) {}
};

/// Usually says that the player fails a rule's condition.
class ModelException : public RuleException {
 public:
  ModelException(GameStatus status, const std::string& message) : RuleException(status, message) {}
};

}  // namespace Vantor::TarvoShared
