#pragma once

#include <string_view>

#include "script/nodes/queries/base_event_node.h"

namespace Vantor {

// Stores an event's payload in a node's output. False if the payload has another type.

bool Take(Object* payload, StoredOutput<Entity*>& output);
bool Take(Object* payload, StoredOutput<int32_t>& output);
/// Stores an empty text if there is no payload, as when a mission's briefing is skipped.
bool Take(Object* payload, StoredOutput<TextValue>& output);

/// Outputs the event's payload: an `Entity`, a boxed number or a boxed text.
template <class T>
class BaseEventWithCookieNode : public BaseEventNode {
 public:
  /// The names must be literals.
  BaseEventWithCookieNode(EventId id, std::string_view flow_output, std::string_view value_output)
      : BaseEventNode(id, flow_output), value_(this, value_output) {}

 protected:
  bool Accept(Object* cookie) override { return Take(cookie, value_); }

 private:
  StoredOutput<T> value_;
};

/// For events that carry the id of a screen or of an element. If the node has an expected id, it
/// fires only for this id, and can report any other id as the tutorial's failure.
class OnExpectedIdBaseEventNode : public BaseEventWithCookieNode<TextValue> {
 public:
  /// `meaning`: what the ids refer to, see `NameInput`; null if they may be any text.
  OnExpectedIdBaseEventNode(EventId id, std::string_view flow_output, std::string_view value_output,
                            std::string_view id_input, const ColumnType* meaning)
      : BaseEventWithCookieNode(id, flow_output, value_output),
        expected_id_(this, id_input, meaning) {}

 protected:
  bool Accept(Object* cookie) override;

 private:
  class IdInput final : public ValueInput<TextValue> {
   public:
    IdInput(ScriptNode* node, std::string_view id, const ColumnType* meaning)
        : ValueInput(node, id), meaning_(meaning) {}
    const ColumnType* GetMeaning() const override { return meaning_; }

   private:
    const ColumnType* meaning_;
  };

  IdInput expected_id_;
  ValueInput<bool> error_on_invalid_id_{this, "Error on Invalid ID"};
};

}  // namespace Vantor
