#include "player_model/context/shared_context.h"

#include "platform/exception.h"

namespace Vantor::TarvoShared::ContextLocator {

static SharedContext* current = nullptr;

SharedContext& GetContext() {
  if (!current) throw Pellix::InvalidOperationException("The account's rules have no context");
  return *current;
}

void SetContext(SharedContext* context) { current = context; }

}  // namespace Vantor::TarvoShared::ContextLocator
