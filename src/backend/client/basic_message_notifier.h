#pragma once

#include <functional>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "backend/json/json_value.h"
#include "platform/system/subscription.h"
#include "platform/text/date_time.h"

namespace Corvane::Tarvo::inline Client {

/// Describes the reply that contained a message.
struct MessageOrigin {
  Pellix::DateTime ServerTimestamp;
  bool IsAsync = false;
};

using MessageListener = std::function<void(const JsonValue& data, const MessageOrigin& origin)>;

/// Passes the messages in the backend's replies to the listeners of their channel.
class BasicMessageNotifier {
 public:
  /// Listeners of a channel are called in the order of adding. They may add and remove listeners.
  Pellix::Subscription AddListener(std::string channel, MessageListener listener);
  void PostMessages(const JsonObject& messages, const MessageOrigin& origin);

 private:
  /// The subscriptions own the listeners, and may outlive this object.
  std::vector<std::pair<std::string, std::weak_ptr<MessageListener>>> listeners_;
};

}  // namespace Corvane::Tarvo::inline Client
