// The presentation of battles: flying shots, a cinematic, a flight of the camera.

#include <gtest/gtest.h>

#include <algorithm>

#include "battle/cinematics/cinematic.h"
#include "battle/flow/campaign_battle_manager.h"
#include "battle/states/state_transitioner.h"
#include "camera_input/camera_manager.h"
#include "camera_input/input_manager.h"
#include "combat/destructibles/damageable_sim_component.h"
#include "combat/entity_utils.h"
#include "combat/health/damage_manager.h"
#include "combat/health/health_sim_component.h"
#include "combat/melee/melee_defense_sim_component.h"
#include "combat/melee/melee_utils.h"
#include "combat/projectiles/projectile_entity.h"
#include "content/lang.h"
#include "core/utils/sim_rand.h"
#include "entities/characters/character_component.h"
#include "entities/characters/dynamic_object_component.h"
#include "entities/characters/model_locator_component.h"
#include "entities/map/sim_map.h"
#include "entities/movement/location.h"
#include "game/event_observers.h"
#include "game/game_service.h"
#include "loaders/spawn_manager.h"
#include "match/battle_context.h"
#include "match/battle_settings.h"
#include "platform/animation/particle_system.h"
#include "platform/input/key_code.h"
#include "platform/rendering/camera.h"
#include "platform/scenes/scene.h"
#include "player_meta/campaign_utils.h"
#include "player_model/model/battle_result.h"
#include "presentation/projectiles/projectile_view_component.h"
#include "screens/hub/main_menu_screen.h"
#include "teams/character_utils.h"
#include "testing/play/mission_pilot.h"
#include "testing/play/scripted_player.h"
#include "testing/play/sight.h"
#include "testing/test_script.h"

namespace Vantor {
namespace {

/// A player whose account may enter every mission.
struct Veteran : ScriptedPlayer {
  Veteran() {
    GetServices().Grow({.CharacterLevel = 20, .HasAllMissions = true});
    WaitForStart();
  }
};

/// A player in the middle of a mission, whose hero does nothing by himself.
struct Onlooker : Veteran {
  explicit Onlooker(const char* mission) : pilot_(*this) {
    pilot_.IsFlying = false;
    // A fixed seed, so that enemies always do the same.
    Service::GetSim().GetSimRand().SetSeed({7, 11});
    pilot_.Start(mission);
    pilot_.WaitUntilFighting();
  }
  static Entity& GetHero() { return *GameService::GetView().LocalPlayerCharacter.Get(); }
  static void SendEnemy(std::string_view uid) {
    const ActionPoint* corner = GameService::GetSim().Map->GetActionPointManager().Find("clerk_3");
    GameService::Get().SpawnManager->SpawnCharacter(
        {.Uid = uid,
         .Position = corner->GetPosition(),
         .Rotation = Quaternion::FromAxis(180, Vector3::Up()),
         .Rank = 1,
         .Level = CampaignUtils::GetMissionLevel("mission_demand_2")});
  }

 private:
  MissionPilot pilot_;
};

TEST(Staging, ShotsLeaveTheMuzzleAndEndAtTheirVictim) {
  ScriptedPlayer player;
  player.WaitForStart();
  MissionPilot pilot(player);
  pilot.Start("mission_bell_1");
  pilot.WaitUntilFighting();

  EntityHandle shot;
  EntityHandle victim;
  Vector3 muzzle;
  EventObservers events;
  events.OnClient(EventId::ProjectileCreated, [&](const ProjectileCreateInfo& info) {
    const Entity* hero = GameService::GetView().LocalPlayerCharacter.Get();
    if (shot || info.Shot.Source != hero || !info.Shot.Target) return;
    shot = &info.Projectile.GetEntity();
    victim = info.Shot.Target;
    muzzle = EntityUtils::GetEntityLocators(*hero)->Get("muzzle")->GetPosition();
  });
  player.WaitFor("a shot of the hero", [&] { return shot.Get() != nullptr; });
  const Ref<SceneObject> body = EntityUtils::GetEntitySceneObject(*shot.Get());
  EXPECT_TRUE(body->IsActive());
  EXPECT_LT(Length(body->GetPosition() - muzzle), 0.5F);
  player.Look("shot", 0.1);

  player.WaitFor(
      "its end",
      [&] {
        return shot.Find<ProjectileViewComponent>()->GetState() ==
               ProjectileViewComponent::ProjectileState::PostFX;
      },
      2);
  EXPECT_FALSE(body->IsActive());
  const Vector3 feet = EntityUtils::GetEntitySceneObject(*victim.Get())->GetPosition();
  EXPECT_LT(Length(body->GetPosition() - feet), 2.5F);
  player.Look("hit", 0.07);
}

TEST(Staging, ASpeechHidesNothingOfTheHudOnAWideScreen) {
  ScriptedPlayer player({.ScreenWidth = 1500, .ScreenHeight = 648});
  player.WaitForStart();
  MissionPilot pilot(player);
  pilot.IsFlying = false;
  pilot.Start("mission_bell_2");
  player.WaitToSee("ui_hud/WaveLabel", 60);
  player.WaitToSee("ui_fue_text_dialog/FueDialogElement", 60);
  player.Look("speech", 0.5);
  const Sight sight;
  const Rect speech = sight.Find("ui_fue_text_dialog/FueDialogElement")->Place;
  EXPECT_LE(speech.GetTop(), sight.Find("ui_hud/WavesElement")->Place.Y);
  EXPECT_LE(speech.GetTop(), sight.Find("ui_hud/CharacterLeftLabel")->Place.Y);
}

TEST(Staging, MarrowsFogRisesWhereHeAims) {
  ScriptedPlayer player;
  player.GetServices().Grow({.HasAllCharacters = true});
  player.WaitForStart();
  MissionPilot pilot(player);
  pilot.IsFlying = false;
  pilot.Start("mission_bell_1", {"charMarrow"});
  pilot.WaitUntilFighting();
  player.Look("cover", 4);
  player.Press('e');
  Ref<SceneObject> fog;
  player.WaitFor(
      "the fog",
      [&] {
        std::vector<Ref<ParticleSystem>> effects;
        Scene::FindAll(effects);
        for (const auto& effect : effects) {
          if (effect->GetObject()->GetName() == "bank") fog = effect->GetObject();
        }
        return fog != nullptr;
      },
      2);
  player.Look("fog", 0.7);
  const Camera& eye = *GameService::Get().CameraManager->MainWorldCamera.GetCam();
  EXPECT_GT(Dot(fog->GetWorld().AxisZ, eye.GetObject()->GetWorld().AxisZ), 0.9F);
}

TEST(Staging, ANewCharacterCanBeMarkedBeforeItsModelIsLoaded) {
  Onlooker player("mission_bell_1");
  TestScript script(R"(
spawn: SpawnCharacterNode
  Character Id = charAuditor
mark: HighlightEntityNode
  Entity <- spawn.Entity
)");
  script.Fire("spawn.Trigger");
  script.Fire("mark.Trigger");
  player.Pass(2);
  EXPECT_TRUE(player.Sees("ui_hud/BracketElement"));
}

TEST(Staging, TheBossCinematicCanBeWatchedOrSkippedOrQuit) {
  enum class Ending { ByItself, Skipped, GivenUp, Reload };
  Veteran player;
  const auto read_active = [] {
    return TestScript("n: GetActiveCinematicNode\n Cinematic ID = cinematic_bell")
        .Read("n.Cinematic");
  };
  for (const Ending ending : {Ending::ByItself, Ending::Skipped, Ending::GivenUp, Ending::Reload}) {
    SCOPED_TRACE(static_cast<int>(ending));
    const auto is_playing = [] {
      return !GameService::Get().BattleSettings->ActiveCinematics.empty();
    };
    std::optional<MissionPilot> pilot(player);
    pilot->Start("mission_bell_3");
    pilot->WaitUntilFighting();
    player.WaitFor("the cinematic", is_playing, MissionPilot::LONGEST_MISSION);
    EXPECT_FALSE(Service::GetUserInput().IsEnabled());
    EXPECT_NE(read_active(), "");
    player.Pass(1.5);

    player.Look("entrance");

    if (ending == Ending::GivenUp) {
      // The cinematic ends during the wipe that hides the battle, and must not show it again.
      player.Pass(1);
      pilot->GetBattle().OnQuitBattlePromptClosed(true);
      pilot->WaitUntilHome();
      EXPECT_FALSE(GameService::Get().CameraManager->CinematicUICamera.IsEnabled())
          << "its words would stand on the loading screen";
      continue;
    }
    if (ending == Ending::Reload) {
      pilot.reset();
      SendClientEvent(EventId::AlertReloadButtonClicked);
      player.WaitForStart();
      player.WaitFor("input", [] { return Service::GetUserInput().IsEnabled(); });
      continue;
    }
    if (ending == Ending::Skipped) {
      player.Look("cinematic");
      player.WaitToSee("Skip");
      player.Press(KeyCode::ESCAPE);
    }
    player.WaitUntilGone("Skip", 3);
    EXPECT_TRUE(std::ranges::any_of(GameService::GetSim().BattleContext->GetNonPlayerCharacters(),
                                    [](const EntityHandle& npc) {
                                      return npc.Get()->Get<CharacterComponent>()->CharacterUid ==
                                             "charAuditor";
                                    }))
        << "he is there before the lock is seen again";
    player.WaitFor(
        "its end", [&] { return !is_playing(); }, 0.7);
    EXPECT_TRUE(Service::GetUserInput().IsEnabled());
    EXPECT_EQ(read_active(), "");
    player.Look("auditor", 1.5);
    pilot->WaitUntilHome();
  }
}

TEST(Staging, TheBossTalksInEachPhaseAndACinematicFollowsHisDeath) {
  Veteran player;
  MissionPilot pilot(player);
  pilot.Start("mission_bell_3");
  pilot.WaitUntilFighting();
  const auto talks_of = [&](std::string_view text_id) {
    player.WaitFor(
        text_id, [&] { return player.Sees(Service::GetLang().Get(text_id)); }, 120);
    player.Look(text_id, 0.5);
  };
  talks_of("talk_auditor_enters");
  talks_of("talk_auditor_shuts");
  talks_of("talk_auditor_opens");
  talks_of("talk_auditor_last_page");
  player.WaitFor(
      "the bell", [] { return !GameService::Get().BattleSettings->ActiveCinematics.empty(); }, 120);
  for (const char* moment : {"wipe", "bell", "swing", "end"}) {
    player.Pass(moment == std::string_view("wipe") ? 0.2 : 1.2);
    player.Look(moment);
  }
  pilot.WaitUntilDecided();
  player.Look("to the results", 0.2);
  player.Look("results", 2);
  pilot.WaitUntilHome();
  EXPECT_GT(pilot.GetBattle().GetBattleResult()->Stars, 0);
}

TEST(Staging, HittingTheCrouchingCollectorCancelsHisLeap) {
  Onlooker player("mission_demand_2");
  EventId last = EventId::Count;
  EventObservers events;
  for (const EventId id : {EventId::WarningIconDisplayed, EventId::WarningIconHidden,
                           EventId::MeleeAttackStarted, EventId::MeleeAttackerLanded}) {
    events.OnClient(id, [&last, id] { last = id; });
  }
  const auto wait = [&](std::string_view station, EventId id, double seconds) {
    player.WaitFor(
        station, [&] { return last == id; }, seconds);
    player.Look(station, 0.3);
  };
  player.SendEnemy("charCollector");
  wait("warning", EventId::WarningIconDisplayed, 60);
  wait("leap", EventId::MeleeAttackStarted, 60);
  wait("landed", EventId::MeleeAttackerLanded, 2);

  player.SendEnemy("charCollector");  // The first may have fallen.
  wait("next warning", EventId::WarningIconDisplayed, 60);
  for (const EntityHandle& enemy : GameService::GetSim().BattleContext->GetNonPlayerCharacters()) {
    DamageManager::DamageEntity(1, *enemy.Get(), {});
  }
  player.Pass(2);
  EXPECT_EQ(last, EventId::WarningIconHidden);
}

TEST(Staging, TheEndSequenceOfAMissionReturnsCameraAndInput) {
  Veteran player;
  {
    MissionPilot pilot(player);
    const MainCamera& camera = GameService::Get().CameraManager->MainWorldCamera;
    pilot.Start("mission_demand_1");
    pilot.WaitUntilFighting();
    player.WaitFor(
        "the gate", [&] { return !camera.HasControl(); }, MissionPilot::LONGEST_MISSION);
    for (const char* moment : {"gate", "flood", "wet"}) {
      player.Look(moment, 1.1);
    }
    pilot.WaitUntilHome();
    EXPECT_TRUE(camera.HasControl());
  }
  MissionPilot pilot(player);
  pilot.IsFlying = false;
  pilot.Start("mission_bell_1");
  pilot.WaitUntilFighting();
  player.Click("DashRightButton");
}

TEST(Staging, ABailiffStrikesBackAtAHeroWhoLeapsAtHim) {
  Onlooker player("mission_demand_2");
  Entity& hero = player.GetHero();
  hero.Get<HealthSimComponent>()->SetInvulnerable(true);
  player.SendEnemy("charBailiff");
  bool has_struck_back = false;
  EventObservers events;
  events.OnClient(EventId::MeleeDefenseStarted, [&] { has_struck_back = true; });
  player.WaitFor(
      "the counter",
      [&] {
        for (const EntityHandle& enemy :
             GameService::GetSim().BattleContext->GetNonPlayerCharacters()) {
          if (enemy.Find<MeleeDefenseSimComponent>()) {
            MeleeUtils::StartMeleeAttack(hero, enemy.Get());
          }
        }
        return has_struck_back;
      },
      60);
  player.Look("counter", 0.2);
}

TEST(Staging, ABarrelOfWaterRefreshesWhoeverIsNearWhenItBursts) {
  Onlooker player("mission_demand_1");
  player.Look("barrel");
  Entity& hero = player.GetHero();
  auto& health = *hero.Get<HealthSimComponent>();
  health.SetPercentHealth(0.5F);
  for (const EntityHandle& object :
       GameService::GetSim().Map->GetDynamicObjectManager().GetEntities()) {
    if (object.Find<DynamicObjectComponent>()->DynamicObjectUid != "obj_water_barrel") continue;
    const Vector3 place = object.Find<LocationSimComponent>()->GetGroundPosition();
    hero.Get<LocationSimComponent>()->MoveTo(place + Vector3{0, 0, -2});
    DamageManager::DamageEntity(1000, *object.Find<DamageableSimComponent>()->GetAllPieces()[0],
                                {});
  }
  player.Look("burst", 0.1);
  EXPECT_GT(health.GetPercentHealth(), 0.52F);
}

/// Most of these nodes aren't used by any script of the game.
TEST(Staging, ScriptNodesRunInTheMiddleOfAFight) {
  Onlooker player("mission_demand_2");
  Entity& hero = player.GetHero();
  TestScript script(R"(
zoom_in: LocalPlayerZoomInCameraNode
zoom_out: LocalPlayerZoomOutCameraNode
unzoom: UnzoomCameraNode
everybody: GetAllCharactersNode
clerk: GetEntityFromListNode
  List <- everybody.Entities
  Index = 2
follow: CameraFollowNode
  Entity <- clerk.Element
  Horizontal Offset = 5
  Vertical Offset = 2
return: CameraFollowNode
take: TakeCameraControlNode
stored: SetCameraToStoredStateNode
  Easing = Immediate
free: ReleaseCameraControlNode
load_light: LoadLightPackNode
  Lightpack Id = lp_quay_noon
light: ApplyLightPackNode
  Lightpack <- load_light.Lightpack
shoot: AnimationParameterTriggerNode
  Parameter Name = Shoot
  Trigger Or Reset = true
state: AnimationParameterIntNode
  Parameter Name = DamageState
tilt: AnimationParameterFloatNode
  Parameter Name = Tilt
idle: AnimationParameterBoolNode
  Parameter Name = IdleOnly
throw: PlayAnimationNode
  Animation UID = act_anim_throw
facing_effect: TriggerFacingVFXNode
  VFXAction UID = act_vfx_explosion
  Position = 0, 1, 0
  Facing Position = 0, 1, 9
end_effect: KillVFXNode
  VFX Handle <- facing_effect.VFXHandle
own_effect: TriggerEntityVFXNode
  VFXAction UID = act_vfx_break
sound: TriggerAudioEffectNode
  Audio UID = audio_bell
silence: StopAudioEffectNode
  Audio UID = audio_bell
border: HudToggleDamageBorderNode
pause: PauseNode
  All Entities = true
  Camera = true
resume: ResumeNode
  Pause Info <- pause.Pause Info
title: ShowCinematicTitleNode
  Main Text Id = story_bell_Title
no_title: KillActiveCinematicTitleNode
bubble: ShowInfoWindowNode
  Body String ID = fue_aim
  Graphic ID = charRook
no_bubble: HideWindowNode
  Window <- bubble.Window
speech: DisplayNarrativeDialogNode
  Body String ID = fue_aim
  Graphic ID = charRook
no_speech: HideWindowNode
  Window <- speech.Window
bracket: BracketUIElementNode
  Element ID = cover_button
  Bracket = true
no_bracket: BracketUIElementNode
pulse: PulseUIElementNode
  Element ID = cover_button
  Pulse = true
no_pulse: PulseUIElementNode
spotlight: SpotlightUIElementNode
  Element ID = cover_button
  Spotlight = true
no_spotlight: SpotlightUIElementNode
finger: TutorialToggleFingerNode
  Element ID = cover_button
  Toggle Finger = true
no_finger: TutorialToggleFingerNode
highlight: HighlightUIElementNode
  Element ID = cover_button
  Highlight = true
no_highlight: HighlightUIElementNode
  Element ID = cover_button
disable: EnableUIElementNode
  Element ID = cover_button
enable: EnableUIElementNode
  Element ID = cover_button
  Enable = true
lock_buttons: TutorialDisableAllButtonsNode
  Function = Disable
free_buttons: TutorialDisableAllButtonsNode
  Function = Enable
hud: GetUIScreenNode
  Screen = HudScreen
button: GetUIElementNode
  Screen Elements <- hud.Screen Elements
  Element ID = DashRightButton
isolate: TutorialIsolateButtonNode
  Button <- button.UI Element
override: TutorialOverrideButtonNode
  Button <- button.UI Element
children: GetUIChildElementsNode
  UI Element <- button.UI Element
hide: HideUIElementNode
  UI Element <- button.UI Element
  Function = Hide
show: HideUIElementNode
  UI Element <- button.UI Element
  Function = Show
lock_look: AbilityLockLookNode
  Function = Add
free_look: AbilityLockLookNode
  Function = Remove
ground: CheckForGroundNode
  Raycast Source Point = 0, 5, 0
  Max Raycast Distance = 9
face: EntitySetFacingNode
  Direction = 1, 0, 0
despawn: DespawnCharacterNode
  Entity <- clerk.Element
rank: GetOwnedCharacterRankNode
  Character ID = charRook
is_fatigued: IsCharacterFatiguedNode
  Character ID = charRook
is_unlocked: IsCharacterUnlockedNode
  Character ID = charRook
inventory: GetCharacterUpgradeInventoryNode
  Character ID = charRook
  Ability Type = Weapon
has_preference: IsPlayerPrefSetNode
  Player Pref = none
preference: GetPlayerPrefIntNode
  Player Pref = none
arena: HasPlayerPlayedArenaNode
players: GetNumberOfPlayersNode
player: GetLocalPlayerNumberNode
is_player: IsLocalPlayerNumberNode
  Player Number <- player.Player Number
team: PlayerTagTeamSizeNode
  Player Number <- player.Player Number
level: AverageTeamLevelNode
  Player Number <- player.Player Number
mission: CurrentMissionUidNode
map: GetCurrentMapUidNode
muzzle: EntityModelLocatorNode
  Model Locator ID = muzzle
ready: OnCharacterReadyEventNode
)",
                    &hero);
  const EntityHandle clerk = GameService::GetSim().BattleContext->GetNonPlayerCharacters().at(0);
  bool was_loaded = false;
  for (const char* node :
       {"zoom_in",   "zoom_out",     "unzoom",     "follow",        "return",       "take",
        "stored",    "free",         "load_light", "light",         "shoot",        "state",
        "tilt",      "idle",         "throw",      "facing_effect", "end_effect",   "own_effect",
        "sound",     "silence",      "pause",      "resume",        "title",        "no_title",
        "bubble",    "no_bubble",    "speech",     "no_speech",     "bracket",      "no_bracket",
        "pulse",     "no_pulse",     "spotlight",  "no_spotlight",  "finger",       "no_finger",
        "highlight", "no_highlight", "disable",    "enable",        "lock_buttons", "free_buttons",
        "isolate",   "free_buttons", "hide",       "show",          "lock_look",    "free_look",
        "ground",    "face",         "despawn"}) {
    EXPECT_EQ(script.Fire(Format("{0}.Trigger", node)), Format("{0}.Out", node));
    player.Pass(0.3);
    if (script.TakeFired() == "load_light.On Loaded") was_loaded = true;
  }
  EXPECT_TRUE(was_loaded);
  EXPECT_FALSE(clerk && CharacterUtils::IsCharacterActive(*clerk.Get())) << "he was sent away";
  for (const auto& [query, answer] : {std::pair{"players.Player Count", "1"},
                                      {"ground.Found Ground", "True"},
                                      {"ground.Distance", "5"},
                                      {"rank.Rank", "1"},
                                      {"is_fatigued.Is Character Fatigued", "False"},
                                      {"is_unlocked.Is Character Unlocked", "True"},
                                      {"inventory.Inventory Amount", "0"},
                                      {"has_preference.Is Pref Set", "False"},
                                      {"preference.Value", "0"},
                                      {"arena.Has Played Arena", "False"},
                                      {"player.Player Number", "0"},
                                      {"is_player.Local Player Number", "True"},
                                      {"team.Team Size", "2"},
                                      {"level.Average Level Id", "level_20"},
                                      {"mission.Mission Uid", "mission_demand_2"},
                                      {"map.Map Uid", "map_demand_2"}}) {
    EXPECT_EQ(script.Read(query), answer) << query;
  }
  EXPECT_EQ(script.Read("muzzle.Position"),
            AnyValue(EntityUtils::GetEntityLocators(hero)->Get("muzzle")->GetPosition()).ToText());
  SendClientEvent(EventId::EntityReady, hero);
  EXPECT_EQ(script.TakeFired(), "ready.Ready");

  EXPECT_EQ(script.Fire("override.Override"), "override.Overridden");
  player.Click("DashRightButton");
  EXPECT_EQ(script.TakeFired(), "override.On Pressed");
  EXPECT_EQ(script.Fire("override.Restore"), "override.Restored");
  EXPECT_EQ(script.Fire("border.Show") + script.Fire("border.Hide"), "border.Outborder.Out");
  EXPECT_TRUE(GameService::Get().CameraManager->MainWorldCamera.HasControl());
  player.Click("DashRightButton");
}

TEST(Staging, AScriptCanReplaceTheWipeThatEndsAStateTransition) {
  Veteran player;
  player.Reach("ui_main_menu/campaign");
  bool has_left = false;
  bool is_over = false;
  EventObservers events;
  events.OnClient(EventId::WipeOutComplete, [&] { has_left = true; });
  GameService::Get().StateTransitioner->GoHome([&] { is_over = true; });
  TestScript("n: DisableLoadingScreenWipeNode").Fire("n.Trigger");
  player.WaitFor("the hub", [&] {
    return has_left && Service::GetScreenManager().GetScreen<MainMenuScreen>();
  });
  player.Pass(3);
  EXPECT_FALSE(is_over || Service::GetUserInput().IsEnabled());

  CameraManager& cameras = *GameService::Get().CameraManager;
  cameras.WipeCamera.StartLinearWipe(
      {.From = cameras.GetLoadCameras(),
       .To = cameras.GetMenuCameras(),
       .Time = 0.5F,
       .OnStart = [] { SendClientEvent(EventId::ScriptWipeStarted); },
       .OnComplete = [] { SendClientEvent(EventId::ScriptWipeCompleted); }},
      0);
  player.Pass(1);
  EXPECT_TRUE(is_over && Service::GetUserInput().IsEnabled());
  player.WaitToSee("ui_main_menu/campaign");
}

TEST(Staging, ACinematicThatStartsOnArrivalAtHomeDoesNotLockTheInput) {
  Veteran player;
  TestScript script(R"(
load: LoadCinematicNode
  Cinematic UID = cinematic_bell
scene: OnCinematicLoadedEventNode
wipe: TriggerScreenWipeNode
  To Camera = Cinematic
  Cinematic <- scene.Cinematic
)");
  script.Fire("load.Trigger");
  player.WaitFor("the cinematic", [&] { return script.TakeFired() == "scene.Loaded"; });
  EventObservers events;
  events.OnClient(EventId::WipeInStarted, [&] { script.Fire("wipe.Trigger"); });
  bool is_over = false;
  GameService::Get().StateTransitioner->GoHome([&] { is_over = true; });
  player.WaitFor("home", [&] { return is_over; });
  EXPECT_TRUE(Service::GetUserInput().IsEnabled());
}

TEST(Staging, TheCameraReturnsToTheHeroAfterItsTour) {
  Veteran player;
  MissionPilot pilot(player);
  const MainCamera& camera = GameService::Get().CameraManager->MainWorldCamera;
  pilot.Start("mission_demand_3");
  player.WaitFor("the tour", [&] { return !camera.HasControl() && camera.GetPosition().Y > 6; });
  player.Look("tour");
  pilot.WaitUntilFighting();
  EXPECT_TRUE(camera.HasControl());
}

}  // namespace
}  // namespace Vantor
