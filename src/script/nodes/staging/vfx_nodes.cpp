// Nodes that show visual effects.

#include "content/schema/sheet_id.h"
#include "core/logging/debug.h"
#include "game/game_service.h"
#include "presentation/map/map_loader.h"
#include "presentation/timelines/view_actions.h"
#include "presentation/vfx_manager.h"
#include "script/nodes/node_kit.h"
#include "script/nodes/staging/staging_nodes.h"

namespace Vantor {
namespace {

constexpr int32_t kNoVfxHandle = -1;

/// Null in a program without a view, such as a server.
VFXManager* FindVfxManager() { return GameService::GetView().VFXManager.Get(); }

/// The base of nodes that show a row of `ActionVFX`, which they preload.
class VfxActionNode : public ScriptNode {
 protected:
  void Preload() override {
    const TextValue id = action_id_.GetValue();
    if (id.Get().empty()) {
      const std::string_view type = GetTypeName();
      Debug::LogWarningFormat("[{0}]: Missing action Id for {1}", type.substr(type.rfind('.') + 1),
                              GetScript().GetName());
    } else if (const auto& loader = GameService::Get().MapLoader) {
      loader->RegisterAction(id.Get());
    }
  }

  NameInput<SheetId::ActionVFX> action_id_{this, "VFXAction UID"};
  ScriptOutput out_{this, "Out"};
};

/// The row of `ActionVFX` says whether the effect is attached to the entity.
class TriggerEntityVFXNode final : public VfxActionNode {
  void Trigger(Flow flow) {
    if (Entity* entity = FindVfxManager() ? entity_.GetValue() : nullptr) {
      ActionVFX::Trigger(*entity, action_id_.GetValue().Get());
    }
    out_.Call(flow);
  }

  ScriptInput<&TriggerEntityVFXNode::Trigger> trigger_{this, "Trigger"};
  SelfInput entity_{this, "Entity"};
};

/// Without a time the effect stays; a `KillVFXNode` can remove it.
class TriggerVFXNode : public VfxActionNode {
  void Trigger(Flow flow) {
    if (VFXManager* effects = FindVfxManager()) {
      const TextValue action_id = action_id_.GetValue();
      const std::string_view vfx_id = ActionVFX::GetVfxId(action_id.Get());
      if (vfx_id.empty()) throw ArgumentException(Format("{0} has no effect", action_id.Get()));
      const float time = time_.GetValue();
      const int32_t handle =
          Show(*effects, vfx_id, position_.GetValue(), time > 0 ? time : VFXManager::INFINITE_TIME);
      handle_.Value = time > 0 ? kNoVfxHandle : handle;
    }
    out_.Call(flow);
  }

  virtual int32_t Show(VFXManager& effects, std::string_view vfx_id, const Vector3& position,
                       float time) {
    return effects.ShowVFXAt(vfx_id, position, time);
  }

  ScriptInput<&TriggerVFXNode::Trigger> trigger_{this, "Trigger"};
  ValueInput<Vector3> position_{this, "Position"};
  ValueInput<float> time_{this, "VFX Time"};
  StoredOutput<int32_t> handle_{this, "VFXHandle"};
};

class TriggerFacingVFXNode final : public TriggerVFXNode {
  int32_t Show(VFXManager& effects, std::string_view vfx_id, const Vector3& position,
               float time) override {
    return effects.ShowVFXAtAndFacing(vfx_id, position, facing_position_.GetValue(), time);
  }

  ValueInput<Vector3> facing_position_{this, "Facing Position"};
};

class KillVFXNode final : public ScriptNode {
  void Trigger(Flow flow) {
    Kill();
    out_.Call(flow);
  }

  void OnCancel(bool) override { Kill(); }

  void Kill() {
    if (VFXManager* effects = FindVfxManager()) {
      effects->ReturnVFX(handle_.GetValue(), removal_time_.GetValue());
    }
  }

  ScriptInput<&KillVFXNode::Trigger> trigger_{this, "Trigger"};
  ValueInput<int32_t> handle_{this, "VFX Handle"};
  ValueInput<float> removal_time_{this, "Removal Time"};
  ScriptOutput out_{this, "Out"};
};

}  // namespace

void AddVfxNodes(NodeTypes& types) {
  types.Add<KillVFXNode>("Vantor.Script.Nodes.Actions.VFX.KillVFXNode");
  types.Add<TriggerEntityVFXNode>("Vantor.Script.Nodes.Actions.VFX.TriggerAttachedVFXNode");
  types.Add<TriggerEntityVFXNode>("Vantor.Script.Nodes.Actions.VFX.TriggerEntityVFXNode");
  types.Add<TriggerFacingVFXNode>("Vantor.Script.Nodes.Actions.VFX.TriggerFacingVFXNode");
  types.Add<TriggerVFXNode>("Vantor.Script.Nodes.Actions.VFX.TriggerVFXNode");
}

}  // namespace Vantor
