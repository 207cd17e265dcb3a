// Nodes that wipe between a cinematic's cameras and the game's.

#include "battle/cinematics/cinematic.h"
#include "battle/states/battle_state.h"
#include "battle/states/state_transitioner.h"
#include "camera_input/camera_manager.h"
#include "camera_input/input_manager.h"
#include "core/collections/tuples.h"
#include "core/logging/debug.h"
#include "core/states/state_machine.h"
#include "game/event_observers.h"
#include "game/game_service.h"
#include "screens/hud/hud_screen.h"
#include "script/nodes/node_kit.h"
#include "script/nodes/queries/base_event_node.h"
#include "script/nodes/staging/staging_nodes.h"

namespace Vantor {
namespace {

// Compares addresses, so what counts is whether the active UI camera is the very LoadUICamera
// object. In that case a wipe must start from the loading cameras, since those are what the player
// sees; otherwise it starts from the battle side.
CameraSet GetShowingCameras(CameraManager& cameras) {
  if (&cameras.GetActiveUICamera() == &cameras.LoadUICamera) return cameras.GetLoadCameras();
  return cameras.GetFromBattleCameras();
}

// The cinematic is always one end of the wipe. EndBattle goes to the menu cameras even while a
// BattleState is still the current state; other targets go to the battle cameras only if that
// state is current.
Wipe ChooseWipe(CameraManager& cameras, CameraWipeCategory to, const Cinematic& cinematic) {
  if (to == CameraWipeCategory::Cinematic) {
    return {GetShowingCameras(cameras), cinematic.GetCameras(), TransitionCameraTypes::ToStill};
  }
  const bool goes_to_battle =
      to != CameraWipeCategory::EndBattle &&
      dynamic_cast<const BattleState*>(Service::GetStateMachine()->GetCurrentState());
  return {cinematic.GetCameras(),
          goes_to_battle ? cameras.GetToBattleCameras() : cameras.GetMenuCameras(),
          TransitionCameraTypes::FromStill};
}

/// Disables input until the last copy of the result is destroyed, since a wipe that is replaced by
/// another one never reports its end.
std::shared_ptr<void> HoldInput() {
  Service::GetUserInput().IncDisable();
  // The pointer is null on purpose: a shared_ptr that is given a deleter runs it even for null, so
  // only the deleter matters. It pairs one DecDisable with the IncDisable above, and does nothing
  // if the input manager's Ref is null by then.
  return {nullptr, [input = Ref<InputManager>(&Service::GetUserInput())](void*) {
            if (input) input->DecDisable();
          }};
}

void TriggerScreenWipe(CameraWipeCategory to, const std::shared_ptr<Cinematic>& cinematic,
                       float seconds, float angle) {
  if (!Service::GetSim().IsClient()) {
    return Debug::LogError(
        "TriggerScreenWipeNode: This node is not supposed to be used in a PvP Match.");
  }
  const StateTransitioner* transitioner = GameService::Get().StateTransitioner.Get();
  // Leaves before anything is sent or disabled, so no start or completion event follows from this
  // call.
  if (!cinematic || (transitioner && transitioner->NeedsWipeCamera())) return;
  const auto hud = Service::GetScreenManager().GetScreen<HudScreen>();
  if (to == CameraWipeCategory::EndBattle && hud) {
    SendClientEvent(EventId::HudShown, Boxed(true));
    hud->ShowScrim();
  }

  CameraManager& cameras = *GameService::Get().CameraManager;
  Wipe wipe = ChooseWipe(cameras, to, *cinematic);
  wipe.Time = seconds;
  // Holds the cinematic weakly, so that a pending wipe doesn't keep it alive. If it is gone when
  // the wipe starts or ends, the event is still sent, just without a payload.
  const auto tell = [cause = std::weak_ptr(cinematic)](EventId id) {
    const std::shared_ptr<Cinematic> held = cause.lock();
    held ? SendClientEvent(id, *held) : SendClientEvent(id);
  };
  wipe.OnStart = [tell] { tell(EventId::ScriptWipeStarted); };
  // HoldInput runs while this callback is being built, so input is off before the wipe starts. The
  // hold is dropped before the event is sent, so that listeners don't run under it; mutable is
  // needed to reset the captured copy.
  wipe.OnComplete = [tell, hold = HoldInput()]() mutable {
    hold.reset();
    tell(EventId::ScriptWipeCompleted);
  };
  cameras.WipeCamera.StartLinearWipe(std::move(wipe), angle);
}

const NodeFunction kWipeActions[] = {
    NodeFunction("TriggerScreenWipeNode", {"To Camera", "Cinematic", "Time (seconds)", "Angle"},
                 TriggerScreenWipe)
        .IgnoringCancel(),
    {"DisableLoadingScreenWipeNode",
     {},
     [] {
       if (StateTransitioner* transitioner = GameService::Get().StateTransitioner.Get()) {
         transitioner->SetNextStateTransitionWipeEnabled(false);
       }
     }},
};

}  // namespace

void AddWipeNodes(NodeTypes& types) {
  types.AddFunctions("Vantor.Script.Nodes.Actions.UI.{0}", kWipeActions);
  // Waits for the same event that the completion callback above sends, which lets a script
  // continue once the wipe is over.
  types.Add<BaseEventNode>("Vantor.Script.Nodes.Events.UI.OnScreenWipeCompletedEventNode",
                           EventId::ScriptWipeCompleted, "Completed");
}

}  // namespace Vantor
