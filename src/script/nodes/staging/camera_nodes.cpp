// Nodes that direct the battle's camera.

#include "camera_input/camera_manager.h"
#include "combat/entity_utils.h"
#include "combat/weapons/weapon_sim_component.h"
#include "content/configs/constants.h"
#include "content/schema/sheet_id.h"
#include "core/host/view.h"
#include "core/logging/debug.h"
#include "entities/map/sim_map.h"
#include "entities/system_manager.h"
#include "entities/zones/waypoints.h"
#include "game/game_service.h"
#include "script/nodes/node_kit.h"
#include "script/nodes/staging/staging_nodes.h"

namespace Vantor {
namespace {

MainCamera* FindMainCamera() {
  CameraManager* cameras = GameService::Get().CameraManager.Get();
  return cameras ? &cameras->MainWorldCamera : nullptr;
}

MainCamera& RequireMainCamera() {
  MainCamera* camera = FindMainCamera();
  if (!camera) throw ArgumentException("There is no camera");
  return *camera;
}

/// A script releases the camera only if it has taken control itself.
void SetCameraControl(Script& script, bool should_hold) {
  MainCamera* camera = FindMainCamera();
  bool& holds = script.GetBlackboard().GetVariable<bool>(Constants::CAMERA_CONTROL_KEY);
  if (!camera || std::exchange(holds, should_hold) == should_hold) return;
  should_hold ? camera->TakeControl() : camera->GiveControl();
}

class TakeCameraControlNode final : public ScriptNode {
  void Trigger(Flow flow) {
    SetCameraControl(GetScript(), true);
    out_.Call(flow);
  }

  void OnCleanup() override { SetCameraControl(GetScript(), false); }

  ScriptInput<&TakeCameraControlNode::Trigger> trigger_{this, "Trigger"};
  ScriptOutput out_{this, "Out"};
};

/// Null without a camera. Also null, and logs `error`, unless control of the camera was taken.
MainCamera* FindTakenCamera(std::string_view error) {
  MainCamera* camera = FindMainCamera();
  if (!camera || !camera->HasControl()) return camera;
  Debug::LogError(error);
  return nullptr;
}

void SetCameraFov(float degrees, EasingMethod easing) {
  if (auto* camera = FindTakenCamera("Use TakeCameraControlNode Before Setting Camera FOV")) {
    camera->SetFieldOfView(degrees, easing);
  }
}

void SetCameraLookAt(Vector3 point, EasingMethod easing) {
  if (auto* camera = FindTakenCamera("Use TakeCameraControlNode Before Setting Camera LookAt")) {
    camera->SetPointOfInterest(point, easing);
  }
}

void SetCameraPosition(Vector3 point, EasingMethod easing) {
  if (auto* camera = FindTakenCamera("Use TakeCameraControlNode Before Setting Camera Position")) {
    camera->SetCameraEye(point, easing);
  }
}

using WaypointsId = NameOf<MapSheetId::Waypoints>;

std::span<const Vector3> RequireWaypoints(const WaypointsId& uid) {
  SimMap* map = GameService::GetSim().Map.Get();
  const WaypointSet* set = map ? map->GetWaypointSetManager().Find(uid.Get()) : nullptr;
  if (!set) throw ArgumentException(Format("There is no waypoint set {0}", uid.Get()));
  return set->GetPoints();
}

void SetCameraTour(const WaypointsId& eyes_uid, const WaypointsId& look_at_uid, EasingMethod easing,
                   float speed) {
  MainCamera* camera = FindMainCamera();
  if (!camera) return;
  const std::span<const Vector3> eyes = RequireWaypoints(eyes_uid);
  const std::span<const Vector3> look_at = RequireWaypoints(look_at_uid);
  if (look_at.size() < eyes.size()) {
    throw ArgumentException(
        Format("{0} has fewer points than {1}", look_at_uid.Get(), eyes_uid.Get()));
  }
  camera->Tour(eyes, look_at.first(eyes.size()), easing, speed);
}

/// Null unless the player controls the entity.
MainCamera* FindCameraOfPlayer(const Entity* entity) {
  const bool is_player = entity && entity == GameService::GetView().LocalPlayerCharacter.Get();
  return is_player ? FindMainCamera() : nullptr;
}

void ZoomInOnPlayer(Self self) {
  MainCamera* camera = FindCameraOfPlayer(self.Entity);
  if (!camera || camera->IsZoomedIn()) return;
  const auto* weapon = self.Entity->Get<WeaponSimComponent>();
  if (!weapon) {
    return Debug::LogError("[LocalPlayerZoomInCameraNode] No weapon to use for the zoom in data");
  }
  camera->ZoomInForWeapon(weapon->GetWeaponId());
}

void ZoomOutOfPlayer(Self self) {
  MainCamera* camera = FindCameraOfPlayer(self.Entity);
  if (camera && camera->IsZoomedIn()) camera->ZoomOut();
}

void FollowWithCamera(Self self, float horizontal_offset, float vertical_offset) {
  ViewSystem* system = Service::GetView().GetViewSystems().GetViewSystem(SystemId::PlayerCamera);
  Entity* player = GameService::GetView().LocalPlayerCharacter.Get();
  Entity* followed = self.Entity ? self.Entity : player;
  if (!system || !followed) return;

  Entity* former = nullptr;
  system->PeekEntities([&](Entity& entity) {
    if (former) return Debug::LogWarning("Cannot follow more than one entity");
    former = &entity;
  });
  if (former) system->RemoveEntity(*former);
  system->AddEntity(*followed);

  MainCamera& camera = RequireMainCamera();
  camera.IsAimingAtEntity = followed != player;
  if (camera.IsZoomedIn()) camera.ZoomOut();
  const Ref<SceneObject> model = EntityUtils::GetEntitySceneObject(*followed);
  if (!model) return;
  camera.UpdatePosition(model->GetPosition());
  // The camera only uses offsets while it is zoomed in, so this zooms in imperceptibly.
  if (followed != player) {
    camera.ZoomIn(camera.GetDefaultFov() - 0.1F, {horizontal_offset, vertical_offset, 0});
  }
}

const NodeFunction kCameraActions[] = {
    {"Camera.ReleaseCameraControlNode",
     {},
     [](Script& script) { SetCameraControl(script, false); }},
    {"Camera.SetCameraFieldOfViewNode", {"DestinationFOV", "Easing"}, SetCameraFov},
    {"Camera.SetCameraLookAtNode", {"Destination", "Easing"}, SetCameraLookAt},
    {"Camera.SetCameraPositionNode", {"Destination", "Easing"}, SetCameraPosition},
    {"Camera.SetCameraSplineNode",
     {"Positions Waypoint Set UID", "LookAt Waypoint Set UID", "Easing", "UnitsPerSecond"},
     SetCameraTour},
    {"Camera.SetCameraToStoredStateNode",
     {"Easing"},
     [](EasingMethod easing) {
       if (MainCamera* camera = FindMainCamera()) camera->ReturnToStoredState(easing);
     }},
    {"Camera.UnzoomCameraNode",
     {},
     [] {
       if (MainCamera* camera = FindMainCamera()) camera->ZoomOut();
     }},
    {"Camera.LocalPlayerZoomInCameraNode", {"Entity"}, ZoomInOnPlayer},
    {"Camera.LocalPlayerZoomOutCameraNode", {"Entity"}, ZoomOutOfPlayer},
    {"CameraAimOverrideNode",
     {"Point of Interest", "Time"},
     [](Vector3 point, float seconds) { RequireMainCamera().ForcePoi(point, seconds); }},
    {"CameraFollowNode", {"Entity", "Horizontal Offset", "Vertical Offset"}, FollowWithCamera},
    {"Cinematics.ShakeCameraNode",
     {"Duration", "Intensity"},
     [](float duration, float intensity) {
       if (CameraManager* cameras = GameService::Get().CameraManager.Get()) {
         cameras->StartCameraShake(duration, intensity, true);
       }
     }},
};

}  // namespace

void AddCameraNodes(NodeTypes& types) {
  types.Add<TakeCameraControlNode>("Vantor.Script.Nodes.Actions.Camera.TakeCameraControlNode");
  types.AddFunctions("Vantor.Script.Nodes.Actions.{0}", kCameraActions);
}

}  // namespace Vantor
