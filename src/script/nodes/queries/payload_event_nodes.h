#pragma once

#include <string>
#include <string_view>

#include "core/collections/tuples.h"
#include "script/nodes/queries/base_event_node.h"

namespace Vantor {

/// For events whose payload is a `T` itself: an entity, a record, or a boxed number or text.
template <class T>
class BaseEventWithCookieNode : public BaseEventNode {
 public:
  /// The names are literals.
  BaseEventWithCookieNode(EventId id, std::string_view flow_output, std::string_view value_output)
      : BaseEventNode(id, flow_output), value_(this, value_output) {}

 protected:
  bool Accept(Object* cookie) override {
    if constexpr (std::is_same_v<T, TextValue>) {
      // A text may be missing, as the name of a briefing that was left out.
      const auto* box = dynamic_cast<Boxed<std::string>*>(cookie);
      if (box || !cookie) value_.Value.Assign(box ? std::string_view(box->Value) : "");
      return box || !cookie;
    } else if constexpr (std::is_pointer_v<T>) {
      const T payload = dynamic_cast<T>(cookie);
      if (payload) value_.Value = payload;
      return payload;
    } else {
      const auto* box = dynamic_cast<Boxed<T>*>(cookie);
      if (box) value_.Value = box->Value;
      return box;
    }
  }

 private:
  StoredOutput<T> value_;
};

/// For events that carry the id of a screen or of an element. With an expected id it fires only for
/// that one, and a tutorial may count any other as its failure.
class OnExpectedIdBaseEventNode : public BaseEventWithCookieNode<TextValue> {
 public:
  OnExpectedIdBaseEventNode(EventId id, std::string_view flow_output, std::string_view value_output,
                            std::string_view id_input)
      : BaseEventWithCookieNode(id, flow_output, value_output), expected_id_(this, id_input) {}

 protected:
  bool Accept(Object* cookie) override;

 private:
  ValueInput<TextValue> expected_id_;
  ValueInput<bool> error_on_invalid_id_{this, "Error on Invalid ID"};
};

}  // namespace Vantor
