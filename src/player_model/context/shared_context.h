#pragma once

#include <cstdint>
#include <string>
#include <utility>

#include "player_model/context/model_event_manager.h"

namespace Pellix {
class ContentDatabase;
}

namespace Vantor::TarvoShared {

/// Everything that the account's rules may use besides the account. This way the same action has
/// the same outcome on the client and on the backend.
struct SharedContext {
  SharedContext(std::string player_id, const Pellix::ContentDatabase& content, int64_t time = 0);
  SharedContext(const SharedContext&) = delete;
  SharedContext& operator=(const SharedContext&) = delete;
  /// If this is the current context, there is none afterwards.
  ~SharedContext();

  int64_t GetTime() const { return Time + TimeOffset; }

  /// The player whose account the rules change. Empty without an account, as on a battle server.
  std::string PlayerId;
  /// Must outlive the context.
  const Pellix::ContentDatabase& Content;
  /// Time of the current action, in milliseconds since 1970. To be set before applying a rule,
  /// unless `HeldTime` holds it: rules never read the machine's clock.
  int64_t Time;
  bool IsTimeHeld = false;
  /// Added to `Time`. Nothing sets it.
  int64_t TimeOffset = 0;
  /// Time of the last random loot. The same second would give the same loot again, so the backend
  /// accepts each second only once.
  int64_t LootTime = 0;
  ModelEventManager EventManager;
};

/// Holds the context's time during an action: the rule, observers of its changes and the backend
/// must use the same second.
class HeldTime {
 public:
  explicit HeldTime(SharedContext& context)
      : context_(context), is_inner_(std::exchange(context.IsTimeHeld, true)) {}
  HeldTime(const HeldTime&) = delete;
  HeldTime& operator=(const HeldTime&) = delete;
  ~HeldTime() { context_.IsTimeHeld = is_inner_; }

 private:
  SharedContext& context_;
  /// Whether an observer has started this action during another one.
  const bool is_inner_;
};

/// Where rules find their context. The running game's context belongs to `GameService`.
namespace ContextLocator {

/// Throws `InvalidOperationException` if there is none.
SharedContext& GetContext();
/// The context isn't owned, and removes itself when it is destroyed. Null removes the current one.
void SetContext(SharedContext* context);

}  // namespace ContextLocator

// Shortcuts that nearly every rule uses.
inline const Pellix::ContentDatabase& GetContent() { return ContextLocator::GetContext().Content; }
inline int64_t GetNow() { return ContextLocator::GetContext().GetTime(); }

}  // namespace Vantor::TarvoShared
