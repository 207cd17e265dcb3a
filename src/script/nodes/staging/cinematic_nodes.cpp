// Nodes that load, play and end cinematics, and those that change the light for them.

#include "battle/cinematics/cinematic.h"
#include "camera_input/camera_manager.h"
#include "camera_input/rendering/rendering_manager.h"
#include "content/content_database.h"
#include "content/schema/actions_sheets.h"
#include "core/logging/debug.h"
#include "game/event_observers.h"
#include "game/game_service.h"
#include "match/battle_settings.h"
#include "script/nodes/node_kit.h"
#include "script/nodes/queries/base_event_node.h"
#include "script/nodes/staging/staging_nodes.h"

namespace Vantor {
namespace {

using SharedCinematic = std::shared_ptr<Cinematic>;

auto& GetActiveCinematics() {
  BattleSettings* settings = GameService::Get().BattleSettings.Get();
  if (!settings) throw ArgumentException("There are no cinematics here");
  return settings->ActiveCinematics;
}

std::string_view GetCinematicAssetName(const TextValue& uid) {
  return Service::GetContentDatabase().GetString(uid.Get(), CinematicsColumnId::AssetName, "");
}

/// Scripts get the cinematic from the event `CinematicLoaded`.
class LoadCinematicNode final : public ScriptNode {
  void Trigger(Flow flow) {
    const TextValue uid = uid_.GetValue();
    if (const std::string_view asset_name = GetCinematicAssetName(uid); !asset_name.empty()) {
      const bool is_ui =
          Service::GetContentDatabase().GetBool(uid.Get(), CinematicsColumnId::IsUiCinematic);
      const auto on_ready = [tell = on_ready_.Get(), place = loaded_.size()] { tell(place); };
      loaded_.push_back(std::make_shared<Cinematic>(asset_name, on_ready, is_ui));
    }
    out_.Call(flow);
  }

  void OnReady(size_t place) {
    if (place >= loaded_.size()) return;
    const SharedCinematic cinematic = loaded_[place];
    SendClientEvent(EventId::CinematicLoaded, *cinematic);
  }

  void OnCleanup() override { loaded_.clear(); }

  ScriptInput<&LoadCinematicNode::Trigger> trigger_{this, "Trigger"};
  NameInput<SheetId::Cinematics> uid_{this, "Cinematic UID"};
  ScriptOutput out_{this, "Out"};
  WeakCallback<&LoadCinematicNode::OnReady> on_ready_{this};
  std::vector<SharedCinematic> loaded_;
};

/// The nodes behind this one are cancelled when the cinematic ends, so that a skip skips them, too.
class StartCinematicNode final : public ScriptNode {
  void Trigger(Flow flow) {
    CancelDependents(false);
    const SharedCinematic cinematic = cinematic_.GetValue();
    const auto on_complete = [tell = on_completed_.Get(), played = cinematic.get()] {
      tell(*played);
    };
    const bool is_playing =
        cinematic && cinematic->PlayScene(Cinematic::ANIMATION_SCENE_MAIN, on_complete,
                                          suppress_skip_.GetValue());
    if (is_playing) GetActiveCinematics()[cinematic->GetAssetName()] = cinematic;
    out_.Call(flow);
    // A scene that can't play is reported as completed, but only after the flow from "Out".
    if (cinematic && !is_playing) OnCinematicCompleted(*cinematic);
  }

  void OnCinematicCompleted(Cinematic& cinematic) {
    CancelDependents(true);
    SendClientEvent(EventId::CinematicCompleted, cinematic);
  }

  void OnCancel(bool) override {}

  ScriptInput<&StartCinematicNode::Trigger> trigger_{this, "Trigger"};
  ValueInput<SharedCinematic> cinematic_{this, "Cinematic"};
  ValueInput<bool> suppress_skip_{this, "Suppress Skip"};
  ScriptOutput out_{this, "Out"};
  WeakCallback<&StartCinematicNode::OnCinematicCompleted> on_completed_{this};
};

class CinematicEventNode final : public BaseEventNode {
 public:
  using BaseEventNode::BaseEventNode;

 private:
  bool Accept(Object* cookie) override {
    auto* cinematic = dynamic_cast<Cinematic*>(cookie);
    if (cinematic) cinematic_.Value = cinematic->shared_from_this();
    return cinematic;
  }

  void OnCleanup() override { cinematic_.Value.reset(); }

  StoredOutput<SharedCinematic> cinematic_{this, "Cinematic"};
};

void UnloadCinematic(const SharedCinematic& cinematic) {
  if (!cinematic) return;
  cinematic->DestroyCinematic();
  GetActiveCinematics().erase(cinematic->GetAssetName());
}

SharedCinematic GetActiveCinematic(const NameOf<SheetId::Cinematics>& uid) {
  const auto found = GetActiveCinematics().find(GetCinematicAssetName(uid));
  return found == GetActiveCinematics().end() ? nullptr : found->second;
}

/// The light pack stays loaded until the node has loaded another one, or is destroyed.
class LoadLightPackNode final : public ScriptNode {
  void Trigger(Flow flow) {
    flow_ = flow;
    if (RenderingManager* rendering = GameService::GetView().RenderingManager.Get()) {
      loading_ = rendering->LoadLightPack(RenderingManager::GetLightPackName(id_.GetValue().Get()),
                                          on_answer_.Get());
    }
    out_.Call(flow);
  }

  void OnAnswer(const Ref<SceneGIData>& pack) {
    if (!pack) return Debug::LogError("[LoadLightPackNode]: Lightpack failed to load!");
    pack_.Value = pack;
    // Applied before the previous pack is released, since that would restore the global pack.
    if (apply_.GetValue()) GameService::GetView().RenderingManager->ApplyLightPack(pack);
    held_ = std::move(loading_);
    on_loaded_.Call(flow_);
  }

  ScriptInput<&LoadLightPackNode::Trigger> trigger_{this, "Trigger"};
  NameInput<SheetId::LightPacks> id_{this, "Lightpack Id"};
  ValueInput<bool> apply_{this, "Apply"};
  ScriptOutput out_{this, "Out"};
  ScriptOutput on_loaded_{this, "On Loaded"};
  StoredOutput<Ref<SceneGIData>> pack_{this, "Lightpack"};
  WeakCallback<&LoadLightPackNode::OnAnswer> on_answer_{this};
  LightPackHandle loading_;
  LightPackHandle held_;
  Flow flow_;
};

void ApplyLightPackWithEffects(Ref<SceneGIData> pack) {
  RenderingManager* rendering = GameService::GetView().RenderingManager.Get();
  if (!rendering || !pack) return;
  rendering->ApplyLightPack(pack);
  rendering->ApplyPostEffects(*GameService::Get().CameraManager->MainWorldCamera.GetCam(), *pack);
}

const NodeFunction kCinematicActions[] = {
    {"FreezeFrameCinematicNode",
     {"Cinematic"},
     [](const SharedCinematic& cinematic) {
       if (cinematic) cinematic->SetVisible(false);
     }},
    NodeFunction("UnloadCinematicNode", {"Cinematic"}, UnloadCinematic).IgnoringCancel(),
    {"GetActiveCinematicNode", {"Cinematic ID"}, GetActiveCinematic, "Cinematic"},
    {"ApplyLightPackNode", {"Lightpack"}, ApplyLightPackWithEffects},
};

}  // namespace

void AddCinematicNodes(NodeTypes& types) {
  types.Add<LoadCinematicNode>("Vantor.Script.Nodes.Actions.Cinematics.LoadCinematicNode");
  types.Add<StartCinematicNode>("Vantor.Script.Nodes.Actions.Cinematics.StartCinematicNode");
  types.Add<LoadLightPackNode>("Vantor.Script.Nodes.Actions.Cinematics.Lighting.LoadLightPackNode");
  types.AddFunctions("Vantor.Script.Nodes.Actions.Cinematics.{0}", kCinematicActions);
  types.Add<CinematicEventNode>("Vantor.Script.Nodes.Events.Cinematics.OnCinematicLoadedEventNode",
                                EventId::CinematicLoaded, "Loaded");
  types.Add<CinematicEventNode>(
      "Vantor.Script.Nodes.Events.Cinematics.OnCinematicCompletedEventNode",
      EventId::CinematicCompleted, "Completed");
}

}  // namespace Vantor
