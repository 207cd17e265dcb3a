#pragma once

#include <cstdint>
#include <string>
#include <utility>

#include "player_model/context/model_event_manager.h"

namespace Pellix {
class ContentDatabase;
}

namespace Vantor::TarvoShared {

/// All that the rules of the account know of their surroundings. Client and backend make one each,
/// so that the same action has the same outcome on both.
struct SharedContext {
  SharedContext(std::string player_id, const Pellix::ContentDatabase& content, int64_t time = 0);
  SharedContext(const SharedContext&) = delete;
  SharedContext& operator=(const SharedContext&) = delete;
  /// If it is the current one, it leaves none.
  ~SharedContext();

  int64_t GetTime() const { return Time + TimeOffset; }

  /// Whose account the rules work on. Empty on a battle server.
  std::string PlayerId;
  /// Must outlive the context.
  const Pellix::ContentDatabase& Content;
  /// Of the current action, in milliseconds since 1970. Whoever applies a rule sets it before,
  /// unless `HeldTime` keeps it; the machine's clock has no say.
  int64_t Time;
  bool IsTimeHeld = false;
  /// Lets a backend move one player's clock, for those who test the game.
  int64_t TimeOffset = 0;
  /// When loot was last drawn. The same second would bring the same once more, so the backend lets
  /// each be used once.
  int64_t LootTime = 0;
  ModelEventManager EventManager;
};

/// Keeps the context's time for an action: the rule, whoever hears of its changes and the backend
/// must go by the same second.
class HeldTime {
 public:
  explicit HeldTime(SharedContext& context)
      : context_(context), is_inner_(std::exchange(context.IsTimeHeld, true)) {}
  HeldTime(const HeldTime&) = delete;
  HeldTime& operator=(const HeldTime&) = delete;
  ~HeldTime() { context_.IsTimeHeld = is_inner_; }

 private:
  SharedContext& context_;
  /// Whoever hears of a change may act in turn.
  const bool is_inner_;
};

/// Where rules find their context. That of the running game belongs to `GameService`.
namespace ContextLocator {

/// Throws `InvalidOperationException` if there is none.
SharedContext& GetContext();
/// Null leaves none. The context is lent until another one is set or it goes.
void SetContext(SharedContext* context);

}  // namespace ContextLocator

// What nearly every rule wants of it.
inline const Pellix::ContentDatabase& GetContent() { return ContextLocator::GetContext().Content; }
inline int64_t GetNow() { return ContextLocator::GetContext().GetTime(); }

}  // namespace Vantor::TarvoShared
