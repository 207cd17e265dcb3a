/*
 * Builds the long-lived managers of the game and then hands control to the state machine.
 * `CreateGameManagers` fills the slots of `GameService` and sizes the component pools.
 * `EnterFirstState` relies on those slots, above all on the state transitioner, so it has to run
 * later. It splits early: a headless server goes straight into a battle, while a client gets its
 * listeners, game services and screens before it goes home or follows the tutorials' script.
 */
#include "app/startup/manager_startup_tasks.h"

#include "analytics/vantor_profiler.h"
#include "app/client_shared_events_listener.h"
#include "battle/states/battle_state.h"
#include "battle/states/state_transitioner.h"
#include "combat/combat_managers.h"
#include "combat/destructibles/damageable_piece_component.h"
#include "content/configs/joined_host.h"
#include "content/configs/settings.h"
#include "core/states/state_machine.h"
#include "device/service_log.h"
#include "entities/asset_components.h"
#include "entities/characters/tag_sim_component.h"
#include "entities/entity_asset_manager.h"
#include "entities/movement/location.h"
#include "entities/nodes/node_point_component.h"
#include "game/game_service.h"
#include "loaders/spawn_manager.h"
#include "match/battle_match_info.h"
#include "match/battle_settings.h"
#include "player_meta/arena_data_manager.h"
#include "player_meta/passive_ability_manager.h"
#include "player_meta/timed_player_update_controller.h"
#include "player_model/context/shared_context.h"
#include "player_model/rules/operation_tracking.h"
#include "player_model/rules/operation_tracking_manager.h"
#include "presentation/haptic_feedback_manager.h"
#include "screens/arena/pvp_transition_screen.h"
#include "screens/home/home_state.h"
#include "screens/settings/account_sync_controller.h"
#include "screens/settings/game_services_controller.h"
#include "screens/settings/rate_game_manager.h"
#include "screens/tutorial/tutorial_manager.h"
#include "ui/widgets/atlas_manager.h"

namespace Vantor {

/// Sizes the pools in advance, so that loading a map does not grow them step by step.
static void SizeComponentPools() {
  // These are starting capacities, set per component type. Simulated locations get 1024 slots and
  // node points 300, while the other five types get 128 each.
  EntityAssetManager& entities = Service::GetAssetManager();
  entities.SetInitialComponentPoolCapacity<LocationSimComponent>(1024);
  entities.SetInitialComponentPoolCapacity<NodePointComponent>(300);
  entities.SetInitialComponentPoolCapacity<PrimaryAssetComponent>(128);
  entities.SetInitialComponentPoolCapacity<TagSimComponent>(128);
  entities.SetInitialComponentPoolCapacity<DamageablePieceComponent>(128);
  entities.SetInitialComponentPoolCapacity<DamageableHealthSimComponent>(128);
  entities.SetInitialComponentPoolCapacity<LocationViewComponent>(128);
}

// Runs on servers and clients alike, so whatever only a player's device needs has to sit behind
// the check for a headless server.
void CreateGameManagers() {
  GameService& game = GameService::Get();
  game.StateTransitioner.Create();
  game.SpawnManager.Create();
  CreateCombatManagers();
  game.BattleSettings.Create();
  game.HapticFeedbackManager.Create();
  game.ArenaDataManager.Create();
  game.TimedPlayerUpdateCtrl.Create();
  game.PassiveAbilityManager.Create();
  // On a headless server this slot is not filled here, so code that servers share must not count
  // on `RateGameManager`.
  if (!Settings::GetInstance().IsHeadlessServer) {
    game.RateGameManager.Create<AndroidRateGameManager>();
  }
  game.AtlasManager.Create();
  // The profiler is used here without being created, so an earlier step must have done that.
  game.Profiler->FinishInitialization();
  SizeComponentPools();
}

/// Creates the managers of the game services, which may ask the player to sign in.
static void StartGameServices() {
  GameService& game = GameService::Get();
  GameServicesWrapper wrapper;
  // The password from the settings passes through `JoinedHost`, and it is the result that counts:
  // the service log is opened only if that is not empty.
  wrapper.Password = JoinedHost::GetPassword(Settings::GetInstance().GameServicesPassword);
  if (!wrapper.Password.empty()) wrapper.Output = OpenServiceLog("game_services.log");
  // The wrapper is moved into the manager, so its password and output must be set before this line
  // and not be read after it.
  game.GameServicesController.Create(
      std::make_unique<AndroidGameServicesManager>(std::move(wrapper)));
  game.AccountSyncCtrl.Create();
  // The prompt comes last, when both the controller and the account sync exist.
  game.GameServicesController->AttemptAutomaticSignInPrompt();
}

// Each path ends by choosing a state: the server sets its battle directly, and a client leaves the
// choice to the transitioner or to the master script.
void EnterFirstState() {
  if (Settings::GetInstance().IsHeadlessServer) {
    const auto battle = std::make_shared<BattleState>(VantorGameMode::ArenaPvP,
                                                      BattleMatchInfo::CreateServerDefaults(), "");
    // The battle becomes the current state before it is asked to report that it is ready. The
    // callback is empty, as nothing here waits for the answer.
    Service::GetStateMachine()->SetState(battle);
    return battle->NotifyWhenReady({});
  }
  ClientSharedEventsListener::Register();
  StartGameServices();
  TarvoShared::ContextLocator::GetContext().EventManager.AddListener(
      TarvoShared::OperationTrackingEvent::GROUP,
      std::make_shared<TarvoShared::OperationTrackingManager>());
  GameService& game = GameService::Get();
  // Home is given as a function, so each call builds a new `HomeState`. This must be set before
  // `EnterHome` can be called below.
  game.StateTransitioner->SetHome([] { return std::make_shared<HomeState>(); });
  game.StateTransitioner->CreateLoadingScreens(CreateScreen<PvPTransitionScreen>());
  // The manager is created even if tutorials are disabled; only the master script is skipped then.
  // The first function passed to the script tells whether a next state has been chosen, and the
  // second one goes home.
  TutorialManager& tutorials = game.TutorialManager.Create();
  if (Settings::GetInstance().IsTutorialDisabled) return game.StateTransitioner->EnterHome();
  // This script leads every player home, or into the first battle, and on from there. If it fails,
  // the player must not be left on the title screen.
  tutorials.LoadMasterScript(
      [] { return GameService::Get().StateTransitioner->GetNextState() != nullptr; },
      [] { GameService::Get().StateTransitioner->EnterHome(); });
}

}  // namespace Vantor
