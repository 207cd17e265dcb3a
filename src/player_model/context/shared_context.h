#pragma once

#include <cstdint>
#include <string>

#include "player_model/context/model_event_manager.h"

namespace Pellix {
class ContentDatabase;
}

namespace Vantor::TarvoShared {

/// All that the rules of the account know of their surroundings. Client and backend make one each,
/// so that the same action has the same outcome on both.
struct SharedContext {
  /// Whose account the rules work on. Empty on a battle server.
  std::string PlayerId;
  /// Must outlive the context.
  const Pellix::ContentDatabase& Content;
  /// Of the current action, in milliseconds since 1970. Whoever applies a rule sets it before; the
  /// machine's clock has no say.
  int64_t Time = 0;
  ModelEventManager EventManager = {};
};

/// Where rules find their context.
namespace ContextLocator {

/// Throws `InvalidOperationException` if there is none.
SharedContext& GetContext();
/// Null leaves none. The context is lent until another one is set.
void SetContext(SharedContext* context);

}  // namespace ContextLocator
}  // namespace Vantor::TarvoShared
