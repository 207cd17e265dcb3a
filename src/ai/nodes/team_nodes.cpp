// Nodes for team decisions, for swapping heroes, and for reacting to the entity's own shots.

#include "ai/nodes/decision_manager.h"
#include "ai/nodes/game_nodes.h"
#include "entities/state_hash.h"
#include "game/event_observers.h"
#include "game/game_service.h"
#include "teams/player_manager_component.h"
#include "teams/tag_team_swap_component.h"

namespace Vantor {
namespace {

/// Runs its child as long as the decider of this type allows it.
class ConsultDeciderNode final : public DecoratorNode<ConsultDeciderNode> {
 public:
  explicit ConsultDeciderNode(DeciderType type) : type_(type) {}
  std::string ToText() const override { return Format("Decider Type: {0}", type_); }

 private:
  // Asks the decider on each update, not just the first, and processes the child only in an update
  // that gets Success. A child that ends gives the decider up again; one still Running keeps it
  // for the next update.
  ProcessSignal OnUpdate(FrameContext& context) override {
    Entity* entity = context.Entity.Get();
    DecisionManager* manager = GameService::GetSim().DecisionManager.Get();
    if (!entity || !manager) return ProcessSignal::Failure;
    ProcessSignal signal = manager->ConsultDecider(type_, *entity);
    if (signal != ProcessSignal::Success) return signal;
    signal = GetChild().ProcessNode(context);
    if (signal != ProcessSignal::Running) Release(context);
    return signal;
  }
  void OnCancel(FrameContext& context) override { Release(context); }

  void Release(const FrameContext& context) const {
    Entity* entity = context.Entity.Get();
    DecisionManager* manager = GameService::GetSim().DecisionManager.Get();
    if (entity && manager && manager->HasDecider(type_)) {
      manager->ReleaseFromDecider(type_, *entity);
    }
  }

  DeciderType type_;
};

/// Never ends. Runs its child after the entity has fired; ignores more shots until the child ends.
class ListenForActionFireExecutedNode final
    : public DecoratorNode<ListenForActionFireExecutedNode> {
 public:
  ListenForActionFireExecutedNode() = default;
  // Copies the base alone. The handler in OnOpen captures `this`, so a copy must make its own
  // subscription instead of taking over one that points to the source node.
  ListenForActionFireExecutedNode(const ListenForActionFireExecutedNode& other)
      : NodeOfKind(other) {}

 private:
  void OnOpen(FrameContext&) override {
    events_.OnSim(EventId::ActionFireExecuted, [this](const Entity& shooter) {
      // Only sets a flag; the child runs later, from OnUpdate. The shooter is compared with the
      // entity of the last update, so before the first update the handle is empty and no shot
      // counts.
      if (&shooter == processing_entity_.Get()) has_received_event_ = true;
    });
  }
  ProcessSignal OnUpdate(FrameContext& context) override {
    // The flag stays set while the child is Running, so the child continues in the next update and
    // further shots change nothing. Once it ends, another run needs a new shot.
    if (has_received_event_ && GetChild().ProcessNode(context) != ProcessSignal::Running) {
      has_received_event_ = false;
    }
    processing_entity_ = context.Entity;
    return ProcessSignal::Running;
  }
  void OnCancel(FrameContext&) override { events_.Clear(); }
  void ClearMemory() override {
    events_.Clear();
    has_received_event_ = false;
    processing_entity_ = {};
  }
  void AddMemory(StateHash& hash) const override {
    hash.Add(has_received_event_, processing_entity_);
  }

  bool has_received_event_ = false;
  EntityHandle processing_entity_;
  EventObservers events_;
};

/// The team of the character's player; null while the character can't request a swap.
const TagTeamInfo* FindTeamToSwapIn(const TagTeamSwapComponent& swap) {
  const auto* player = PlayerManagerComponent::Of(swap.GetAttachedEntity());
  return player && swap.IsSwapAllowed() && player->TagTeamInfo.IsValid() ? &player->TagTeamInfo
                                                                         : nullptr;
}

bool CanSwap(const TagTeamSwapComponent& swap) {
  const TagTeamInfo* team = FindTeamToSwapIn(swap);
  return team && team->GetNextIndex(true) >= 0;
}

/// `value`: the member's index, or if `is_relative`, its distance from the active member.
bool RequestSwap(TagTeamSwapComponent& swap, bool is_relative, int32_t value) {
  const TagTeamInfo* team = FindTeamToSwapIn(swap);
  if (!team) return false;
  // Has to be signed: with an unsigned size, a negative value would turn into a huge number before
  // the remainder is taken.
  const auto size = static_cast<int32_t>(team->Characters.size());
  // Wraps around in both directions. With 3 members, active index 0 and value -4, -4 % 3 is -1,
  // and (0 - 1 + 3) % 3 gives 2, the last member. An absolute index isn't wrapped; the check below
  // refuses one without a character.
  const int32_t index = is_relative ? (team->ActiveIndex + value % size + size) % size : value;
  return team->GetCharacterAt(index) && swap.MakeSwapRequest(*team, index);
}

}  // namespace

// The parameter names of TagTeamSwapNode follow those of RequestSwap after the component, so true
// for isRelativeOrAbsolute means relative.
void AddTeamNodes(BehaviorNodeTypes& types) {
  using Node = BehaviorNodeType;
  types.insert(types.end(),
               {
                   Node::Of<ConsultDeciderNode, DeciderType>("ConsultDeciderNode", "deciderType"),
                   Node::Of<ListenForActionFireExecutedNode>("ListenForActionFireExecutedNode"),
                   Node::Leaf("CanSwapCheckNode", CanSwap),
                   Node::Leaf("TagTeamSwapNode", RequestSwap, "isRelativeOrAbsolute value",
                              "Is Relative Or Absolute: {0}\nVal: {1}"),
               });
}

}  // namespace Vantor
