#include "ai/nodes/decision_manager.h"
#include "ai/nodes/game_nodes.h"
#include "entities/state_hash.h"
#include "game/event_registration.h"
#include "game/game_service.h"

namespace Vantor {
namespace {

/// Runs its child for as long as the team allows it.
class ConsultDeciderNode final : public DecoratorNode<ConsultDeciderNode> {
 public:
  explicit ConsultDeciderNode(DeciderType type) : type_(type) {}
  std::string ToText() const override { return Format("Decider Type: {0}", type_); }

 private:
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

/// Runs for ever, and its child once after each shot of the entity.
class ListenForActionFireExecutedNode final : public DecoratorNode<ListenForActionFireExecutedNode>,
                                              public IEventObserver {
 public:
  ListenForActionFireExecutedNode() = default;
  ListenForActionFireExecutedNode(const ListenForActionFireExecutedNode& other)
      : NodeOfKind(other), IEventObserver() {}

 private:
  void OnOpen(FrameContext&) override { registration_.Begin(); }
  ProcessSignal OnUpdate(FrameContext& context) override {
    if (has_received_event_ && GetChild().ProcessNode(context) != ProcessSignal::Running) {
      has_received_event_ = false;
    }
    processing_entity_ = context.Entity;
    return ProcessSignal::Running;
  }
  void OnCancel(FrameContext&) override { registration_.End(); }
  EatResponse OnEvent(int, Object* cookie) override {
    if (cookie && cookie == processing_entity_.Get()) has_received_event_ = true;
    return EatResponse::NotEaten;
  }
  void ClearMemory() override {
    registration_.End();
    has_received_event_ = false;
    processing_entity_ = {};
  }
  void AddMemory(StateHash& hash) const override {
    hash.Add(has_received_event_, processing_entity_);
  }

  static constexpr EventId EVENTS[] = {EventId::ActionFireExecuted};
  EventRegistration registration_{this, EVENTS};
  bool has_received_event_ = false;
  EntityHandle processing_entity_;
};

}  // namespace

void AddTeamNodes(BehaviorNodeTypes& types) {
  using Node = BehaviorNodeType;
  types.push_back(Node::Of<ConsultDeciderNode, DeciderType>("ConsultDeciderNode", "deciderType"));
  types.push_back(Node::Of<ListenForActionFireExecutedNode>("ListenForActionFireExecutedNode"));
}

}  // namespace Vantor
