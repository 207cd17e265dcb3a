/*
 * Hands each message to the listeners of its channel, holding them only weakly so that the
 * subscriptions decide how long they live.
 */
#include "backend/client/basic_message_notifier.h"

#include "backend/client/log_manager.h"
#include "platform/system/exception.h"

namespace Corvane::Tarvo::inline Client {

Pellix::Subscription BasicMessageNotifier::AddListener(std::string channel,
                                                       MessageListener listener) {
  if (channel.empty()) {
    throw Pellix::ArgumentException("\"channel\" can not be null or empty string.");
  }
  std::erase_if(listeners_, [](const auto& entry) { return entry.second.expired(); });
  auto owned = std::make_shared<MessageListener>(std::move(listener));
  listeners_.emplace_back(std::move(channel), owned);
  // This callback keeps the only lasting strong reference. Once it is released, `lock` fails and
  // the next `AddListener` drops the entry.
  return Pellix::Subscription([owned]() mutable { owned.reset(); });
}

void BasicMessageNotifier::PostMessages(const JsonObject& messages, const MessageOrigin& origin) {
  LogManager::LogInfo("Received {0} messages", messages.end() - messages.begin());
  for (const auto& [channel, data] : messages) {
    // Iterates over a copy, as a listener that adds another may reallocate the original.
    for (const auto& [wanted, entry] : std::vector(listeners_)) {
      const std::shared_ptr<MessageListener> listener = entry.lock();
      if (listener && wanted == channel) (*listener)(data, origin);
    }
  }
}

}  // namespace Corvane::Tarvo::inline Client
