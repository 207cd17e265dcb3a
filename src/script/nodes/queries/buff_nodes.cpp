// Nodes for buffs: their events, and queries.

#include "combat/buffs/buff_events.h"
#include "combat/buffs/buff_info.h"
#include "combat/buffs/buff_sim_component.h"
#include "combat/entity_utils.h"
#include "content/schema/sheet_id.h"
#include "script/internal_event_node.h"
#include "script/nodes/node_kit.h"
#include "script/nodes/queries/base_event_node.h"
#include "script/nodes/queries/query_nodes.h"

namespace Vantor {

namespace {

/// Fires for any buff on any entity.
class BuffEventNode final : public BaseEventNode {
 public:
  // One class serves both directions: `is_for_applying` picks whether the node reports buffs that
  // are applied or buffs that are removed, and `output` names its output to match.
  BuffEventNode(bool is_for_applying, std::string_view output)
      : BaseEventNode(EventId::BuffUpdated, output), is_for_applying_(is_for_applying) {
    uid_.Value.Assign("");
  }

 private:
  // Fills the outputs only once the payload has passed both checks, so a rejected update leaves
  // them as the last accepted one set them.
  bool Accept(Object* cookie) override {
    const auto* update = dynamic_cast<BuffUpdateInfo*>(cookie);
    // Applying and removing arrive under the same event id, so the direction has to be compared
    // here. A node made with `true` drops an update whose `IsApplied()` is false, and the other
    // way round.
    if (!update || update->IsApplied() != is_for_applying_) return false;
    // The update names its source by instance id, which must be resolved to an entity; the target
    // is already in a form that can be stored.
    source_.Value = EntityUtils::GetEntity(update->SourceInstanceId);
    target_.Value = update->Target;
    uid_.Value.Assign(update->Info->Uid);
    return true;
  }

  bool is_for_applying_;
  StoredOutput<Entity*> source_{this, "Source"};
  StoredOutput<Entity*> target_{this, "Target"};
  StoredOutput<TextValue> uid_{this, "Buff Uid"};
};

/// For a buff's own script: fires when the buff is applied.
class OnBuffAppliedInternalEventNode final : public OnInternalEventNode {
 public:
  OnBuffAppliedInternalEventNode() : OnInternalEventNode(InternalScriptEventId::BuffApplied) {}

 private:
  // The base starts first, then one event is raised by hand with a null payload. Anything that
  // overrides `OnEvent` in this class must therefore cope with null.
  void OnGraphStarted() override {
    OnInternalEventNode::OnGraphStarted();
    // The first application happened before the script started.
    OnEvent(nullptr);
  }
  // Taken from the script's parameter at each read, not from an event, so it also works for the
  // event raised by hand at the start.
  Entity* GetSource() const { return ValueTraits<Entity*>::From(GetScript().GetParam()); }

  ValueOutput<&OnBuffAppliedInternalEventNode::GetSource> source_{this, "Source"};
};

/// For a buff's own script: fires when the buff modifies a hit that has a `DamageCause::Rng`.
class OnBuffProcInternalEventNode final : public OnInternalEventNode {
 public:
  OnBuffProcInternalEventNode() : OnInternalEventNode(InternalScriptEventId::BuffProcced) {}

 private:
  // Stores both entities before handing the event to the base, so that they already belong to this
  // hit when the base handles it. A null or foreign payload ends here and never reaches the base.
  void OnEvent(Object* cookie) override {
    const auto* proc = dynamic_cast<BuffProcEventInfo*>(cookie);
    if (!proc) return;
    attacker_.Value = EntityUtils::GetEntity(proc->AttackerInstanceId);
    defender_.Value = EntityUtils::GetEntity(proc->DefenderInstanceId);
    OnInternalEventNode::OnEvent(cookie);
  }

  StoredOutput<Entity*> attacker_{this, "Attacker"};
  StoredOutput<Entity*> defender_{this, "Defender"};
};

// Without a source, buffs from all sources count.

int32_t CountBuffStacks(Self self, Entity* source, const NameOf<SheetId::Buffs>& uid) {
  const auto* buffs = ComponentOf<BuffSimComponent>(self.Entity);
  // The cast brings the total to the integer type of the "Stacks" output. An entity without the
  // component has 0 stacks.
  return buffs ? static_cast<int32_t>(
                     buffs->GetTotalStacks(EntityUtils::GetInstanceId(source), uid.Get()))
               : 0;
}

bool HasBuffFrom(Self self, Entity* source, const NameOf<SheetId::Buffs>& uid) {
  const auto* buffs = ComponentOf<BuffSimComponent>(self.Entity);
  return buffs && buffs->HasBuff(EntityUtils::GetInstanceId(source), uid.Get());
}

// Input names pair with the parameters of the function by position, so "Entity" feeds `self`.
// Reordering one side without the other would connect the wrong inputs.
const NodeFunction kBuffQueries[] = {
    {"GetBuffStacksNode", {"Entity", "Source", "Buff Uid"}, CountBuffStacks, "Stacks"},
    {"HasBuffNode", {"Entity", "Source", "Buff Uid"}, HasBuffFrom, "Has Buff"},
};

}  // namespace

// The two public events share a class and differ only in the arguments after the name. The names
// of the query rows are put in place of `{0}`.
void AddBuffNodes(NodeTypes& types) {
  const std::string prefix = "Vantor.Script.Nodes.Events.Buffs.";
  types.Add<BuffEventNode>(prefix + "OnBuffAppliedEventNode", true, "OnBuffApplied");
  types.Add<BuffEventNode>(prefix + "OnBuffRemovedEventNode", false, "OnBuffRemoved");
  types.Add<OnBuffAppliedInternalEventNode>(prefix + "OnBuffAppliedInternalEventNode");
  types.Add<OnBuffProcInternalEventNode>(prefix + "OnBuffProcInternalEventNode");
  types.AddFunctions("Vantor.Script.Nodes.Queries.Buffs.{0}", kBuffQueries);
}

}  // namespace Vantor
