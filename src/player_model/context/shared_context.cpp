/*
 * Keeps a plain pointer to the one context that rules use; whoever sets it keeps ownership.
 */
#include "player_model/context/shared_context.h"

#include <utility>

#include "platform/system/exception.h"

namespace Vantor::TarvoShared {

static SharedContext* current = nullptr;

SharedContext::SharedContext(std::string player_id, const Pellix::ContentDatabase& content,
                             int64_t time)
    : PlayerId(std::move(player_id)), Content(content), Time(time) {}

SharedContext::~SharedContext() {
  // Destroying a context that isn't current must leave the current one in place.
  if (current == this) current = nullptr;
}

SharedContext& ContextLocator::GetContext() {
  if (!current) throw Pellix::InvalidOperationException("The account's rules have no context");
  return *current;
}

void ContextLocator::SetContext(SharedContext* context) { current = context; }

}  // namespace Vantor::TarvoShared
