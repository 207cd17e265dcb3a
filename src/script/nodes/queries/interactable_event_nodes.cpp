// Nodes for the progress of any character's interaction with an object, such as a wheel.

#include "entities/zones/interaction.h"
#include "script/nodes/node_kit.h"
#include "script/nodes/queries/base_event_node.h"
#include "script/nodes/queries/query_nodes.h"

namespace Vantor {

namespace {

// Serves as it stands for the events that need just the entity and the interaction's id; these
// differ only in the event id and title given to the inherited constructor. A derived class adds
// outputs by extending `Accept`.
class InteractionEventNode : public BaseEventNode {
 public:
  using BaseEventNode::BaseEventNode;

 protected:
  // Returns false for a null cookie or one of another type, before any output is touched, so the
  // outputs keep the values of the last accepted event.
  bool Accept(Object* cookie) override {
    const auto* info = dynamic_cast<InteractionEventInfo*>(cookie);
    if (!info) return false;
    entity_.Value = info->Entity;
    interaction_uid_.Value.Assign(info->InteractionId);
    return true;
  }

 private:
  StoredOutput<Entity*> entity_{this, "Entity"};
  StoredOutput<TextValue> interaction_uid_{this, "Interaction UID"};
};

/// Fires at each of the interaction's `NotificationTimes`.
class IntervalEventNode final : public InteractionEventNode {
 public:
  using InteractionEventNode::InteractionEventNode;

 private:
  bool Accept(Object* cookie) override {
    // The base call must come first: it fills the shared outputs and proves the type of the
    // cookie, on which the unchecked cast below relies.
    if (!InteractionEventNode::Accept(cookie)) return false;
    interval_.Value = static_cast<InteractionEventInfo*>(cookie)->Time;
    return true;
  }

  StoredOutput<int32_t> interval_{this, "Interval"};
};

}  // namespace

void AddInteractableEventNodes(NodeTypes& types) {
  // A `std::string`, so that `+` can join it with the literals below.
  const std::string prefix = "Vantor.Script.Nodes.Events.Interactables.";
  types.Add<InteractionEventNode>(prefix + "OnInteractionTimerStartedEventNode",
                                  EventId::InteractionTimerStarted, "Timer Started");
  types.Add<InteractionEventNode>(prefix + "OnInteractionTimerCompletedEventNode",
                                  EventId::InteractionTimerCompleted, "Timer Completed");
  types.Add<InteractionEventNode>(prefix + "OnInteractionTimerCancelledEventNode",
                                  EventId::InteractionTimerCancelled, "Timer Cancelled");
  types.Add<InteractionEventNode>(prefix + "OnInteractionActivationStartedEventNode",
                                  EventId::InteractionActivationStarted, "Activation Started");
  types.Add<InteractionEventNode>(prefix + "OnInteractionActivationCompletedEventNode",
                                  EventId::InteractionActivationCompleted, "Activation Completed");
  // The only registration with `IntervalEventNode`, as it is the only one whose node has an output
  // for the `Time` of the event.
  types.Add<IntervalEventNode>(prefix + "OnInteractionTimerIntervalCompletedEventNode",
                               EventId::InteractionTimeIntervalCompleted,
                               "Timer Interval Completed");
}

}  // namespace Vantor
