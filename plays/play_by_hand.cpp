// A mission as a person plays it: the mouse aims, and keys do all else.

#include <gtest/gtest.h>

#include <algorithm>
#include <iostream>

#include "battle/flow/battle_sim.h"
#include "battle/flow/campaign_battle_manager.h"
#include "camera_input/camera_manager.h"
#include "camera_input/input_manager.h"
#include "combat/abilities/ability_sim_component.h"
#include "combat/buffs/buff_controller.h"
#include "combat/entity_utils.h"
#include "combat/health/health_sim_component.h"
#include "combat/melee/melee_attack_sim_component.h"
#include "combat/weapons/target_sim_component.h"
#include "combat/weapons/weapon_sim_component.h"
#include "core/collections/tuples.h"
#include "core/utils/engine_utils.h"
#include "core/utils/sim_rand.h"
#include "entities/characters/character_component.h"
#include "entities/characters/model_locator_component.h"
#include "entities/movement/location.h"
#include "entities/movement/look_sim_component.h"
#include "entities/movement/movement_sim_component.h"
#include "entities/movement/stance_sim_component.h"
#include "game/event_observers.h"
#include "game/game_service.h"
#include "game/payloads/hud_payloads.h"
#include "game/payloads/mission_payloads.h"
#include "match/battle_context.h"
#include "match/battle_match_info.h"
#include "platform/animation/animator.h"
#include "platform/input/key_code.h"
#include "platform/rendering/camera.h"
#include "platform/scenes/application.h"
#include "platform/system/clock.h"
#include "player_meta/alliance/alliance_manager.h"
#include "player_meta/player_meta_utils.h"
#include "player_model/model/battle_result.h"
#include "presentation/animation/animation_character_component.h"
#include "screens/base/alert_screen.h"
#include "screens/base/dialog_screens.h"
#include "screens/hud/hud_screen.h"
#include "screens/hud/overlays/countdown_screens.h"
#include "teams/character_utils.h"
#include "teams/player_manager_component.h"
#include "testing/play/hands.h"
#include "testing/play/mission_pilot.h"
#include "testing/play/scripted_player.h"
#include "testing/sample_files.h"
#include "testing/test_script.h"
#include "ui/bindings/hud_elements.h"
#include "ui/framework/screen_manager.h"

namespace Vantor {
namespace {

Entity& GetHero() { return *GameService::GetView().LocalPlayerCharacter.Get(); }
const WeaponSimComponent& GetWeapon() { return *GetHero().Get<WeaponSimComponent>(); }
HudElements& GetHud() { return Service::GetScreenManager().GetScreen<HudScreen>()->GetElements(); }

TEST(ByHand, WinsTheFirstMission) {
  ScriptedPlayer player;
  Hands hands(player);
  hands.Begin();
  EXPECT_EQ(player.Read("ui_hud/CharacterLeftLabel"), "Rook");
  player.Look("start");

  hands.FightUntil("a health bar", [&] { return player.Sees("ui_hud/EnemyPlacardElement"); });
  player.Look("aiming");
  hands.FightUntil("numbers", [&] { return player.Count("ui_hud/DamageAmountLabel") > 1; });
  player.Look("hits");

  hands.FightUntil("the ability", [&] {
    if (player.Sees("ui_hud/EnemyPlacardElement")) player.Press('e');
    return GetHero().Get<AbilitySimComponent>()->IsInCooldown();
  });
  player.Look("ability", 0.5);

  hands.HoldTrigger(false);
  player.WaitFor("the ability's end",
                 [] { return !GetHero().Get<AbilitySimComponent>()->IsActive(); });
  // Each key acts as it goes down, also while others are held.
  player.HoldKey('s');
  player.WaitFor(
      "cover", [] { return EntityUtils::IsInIdleMode(GetHero()); }, 0.1);
  const Vector3 place = GetHero().Get<LocationSimComponent>()->GetPosition();
  const char way = player.Sees("ui_hud/DashRightButton") ? 'd' : 'a';
  player.HoldKey(way);
  player.WaitFor(
      "a run", [] { return GetHero().Is(&MovementSimComponent::IsMoving); }, 0.1);
  player.Pass(2.5);
  EXPECT_GT(Length(GetHero().Get<LocationSimComponent>()->GetPosition() - place), 1);

  player.Reach("ui_hud/Character2Button");
  player.HoldKey('1');
  player.WaitToSee("ui_hud/Ember", 0.5);
  for (const char key : {'s', way, '1'}) player.ReleaseKey(key);
  player.Look("swap", 1);

  hands.FightUntil("a banner", [&] { return player.Sees("ui_hud/Here comes the last wave!"); });
  player.Look("banner", 0.3);
  hands.FightToTheEnd();
  EXPECT_GT(MissionPilot::GetBattle().GetBattleResult()->Stars, 0);
  player.WaitUntilGone("ui_hud");
}

class ByHandWith : public testing::TestWithParam<std::string> {};

TEST_P(ByHandWith, AHeroCanWinAndLoseAlone) {
  ScriptedPlayer player({.TakesPictures = false});
  player.GetServices().Grow(
      {.HasAllCharacters = true, .CharacterLevel = 10, .HasAllMissions = true});
  Hands hands(player);
  hands.Begin({GetParam()});
  EXPECT_FALSE(player.Sees("ui_hud/Character2Button"));
  hands.FightUntil("a number", [&] { return player.Sees("ui_hud/DamageAmountLabel"); });
  hands.FightToTheEnd();
  EXPECT_GT(MissionPilot::GetBattle().GetBattleResult()->Stars, 0);
  MissionPilot(player).WaitUntilHome();

  // No hero of this level survives this mission without cover.
  hands.Begin({GetParam()}, "mission_demand_3");
  player.Press(' ');
  player.WaitFor("the defeat", BattleManager::HasMissionEnded, 180);
  EXPECT_EQ(MissionPilot::GetBattle().GetBattleResult()->Stars, 0);
  player.ReleaseMouse();
  MissionPilot(player).WaitUntilHome();
}

INSTANTIATE_TEST_SUITE_P(Heroes, ByHandWith, testing::ValuesIn(GetHeroes()),
                         [](const auto& hero) { return hero.param; });

/// The beginner aims less than half of the time, never ducks on purpose, and spends nothing but
/// field notes.
TEST(ByHand, ABeginnerWinsTheFirstStoryWithEachOfHisHeroes) {
  // The beginner may lose a mission now and then, and tries again.
  constexpr int kAttempts = 3;
  for (const std::string hero : {"charRook", "charEmber", "charMarrow"}) {
    ScriptedPlayer player({.TakesPictures = false});
    for (const std::string mission : {"mission_bell_1", "mission_bell_2", "mission_bell_3"}) {
      int stars = 0;
      for (int attempt = 0; attempt < kAttempts && stars == 0; attempt++) {
        Hands hands(player);
        hands.Begin({hero}, mission.c_str());
        // `Begin` always sets the same seed, with which each attempt would be the same fight.
        Service::GetSim().GetSimRand().SetSeed({7, 11 + static_cast<uint32_t>(attempt)});
        const float start = Clock::GetRealTime();
        for (int frame = 0; frame < 60 * 300 && !BattleManager::HasMissionEnded(); frame++) {
          hands.HoldTrigger(frame % 90 > 8 && frame % 600 < 480);
          if (frame % 120 >= 50) {
            player.Step();
          } else if (mission == "mission_bell_2" && frame % 1200 < 800) {
            // Aims at the tollbooth's roof and walls in turn.
            hands.AimAt({0, frame % 400 < 200 ? 2.6F : 1.2F, 0});
          } else {
            hands.Aim();
          }
        }
        hands.HoldTrigger(false);
        player.ReleaseMouse();
        ASSERT_TRUE(BattleManager::HasMissionEnded()) << hero << " in " << mission;
        stars = MissionPilot::GetBattle().GetBattleResult()->Stars;
        // Printed for balancing.
        std::cout << Format("{0}, {1}: {2} stars after {3:F0} s\n", hero, mission, stars,
                            Clock::GetRealTime() - start);
        MissionPilot(player).WaitUntilHome();
      }
      ASSERT_GT(stars, 0) << hero << " in " << mission;
      while (PlayerMetaUtils::HasEnoughXpItems(1)) {
        PlayerMetaUtils::ApplyXPItemsToCharacter(hero, 1);
      }
    }
  }
}

/// On a slow machine a quick movement has only few frames.
TEST(ByHand, AQuickMovementOfTheMouseTurnsAsFarAsASlowOne) {
  ScriptedPlayer player({.TakesPictures = false});
  Hands hands(player);
  hands.Begin();
  constexpr float kWay = 120;
  const auto turn = [&](int frames, float way) {
    player.ReleaseMouse();
    const Vector3 before = GetHero().Get<LookSimComponent>()->GetLookDirection();
    player.PressMouse({250, 350});
    for (int i = 1; i <= frames; i++) {
      player.MoveMouse({250 + way * static_cast<float>(i) / static_cast<float>(frames), 350});
    }
    player.Pass(1);
    return Length(GetHero().Get<LookSimComponent>()->GetLookDirection() - before);
  };
  const float slow = turn(30, kWay);
  EXPECT_GT(slow, 0.1);
  EXPECT_NEAR(turn(2, -kWay), slow, slow / 10);
}

/// If the hero or his enemies were safe anywhere, a fight could turn into waiting.
TEST(ByHand, NobodyIsOutOfReachAtTheEdgeOfTheMaps) {
  ScriptedPlayer player({.TakesPictures = false});
  player.GetServices().Grow({.CharacterLevel = 10, .HasAllMissions = true});
  for (const auto& [mission, way] : {std::pair{"mission_bell_1", 'a'}, {"mission_bell_3", 'd'}}) {
    SCOPED_TRACE(mission);
    Hands hands(player);
    hands.Begin({"charRook"}, mission);
    player.Press(way);
    hands.FightUntil("a hit", [&] { return player.Sees("ui_hud/DamageAmountLabel"); });
    hands.FightUntil("a wound",
                     [] { return GetHero().Get<HealthSimComponent>()->GetPercentHealth() < 1; });
    hands.HoldTrigger(false);
    player.ReleaseMouse();
    MissionPilot::GetBattle().OnQuitBattlePromptClosed(true);
    MissionPilot(player).WaitUntilHome();
  }
}

TEST(ByHand, AHeroLeapsAtAnEnemyAndReturns) {
  ScriptedPlayer player;
  Hands hands(player);
  hands.Begin();
  GetHero().Get<HealthSimComponent>()->SetInvulnerable(true);
  const Vector3 place = GetHero().Get<LocationSimComponent>()->GetPosition();
  const auto& leap = *GetHero().Get<MeleeAttackSimComponent>();
  for (int i = 0; i < 900 && !leap.IsInMeleeAttack(); i++) {
    hands.Aim();
    if (i % 15 == 0) player.Press('f');
  }
  ASSERT_TRUE(leap.IsInMeleeAttack());
  player.Look("leap", 0.5);
  player.WaitFor("the blow",
                 [&] { return leap.GetAttack().CurrentState == MeleeState::Attacking; });
  player.Look("trail", 0.1);
  player.WaitFor("the way back",
                 [&] { return leap.GetAttack().CurrentState == MeleeState::Returning; });
  player.Look("way back", 0.3);
  // Takes control from the main camera, as cinematics do. The end of the leap must not return it.
  MainCamera& camera = GameService::Get().CameraManager->MainWorldCamera;
  camera.TakeControl();
  player.WaitFor("the end", [&] { return !leap.IsInMeleeAttack(); });
  player.Pass(0.5);
  EXPECT_FALSE(camera.HasControl());
  EXPECT_LT(Length(GetHero().Get<LocationSimComponent>()->GetPosition() - place), 0.1);
}

TEST(ByHand, AHeroWhoNeedsNoCoverDeflectsAndThenFiresAgain) {
  ScriptedPlayer player({.TakesPictures = false});
  player.GetServices().Grow({.HasAllCharacters = true});
  Hands hands(player);
  hands.Begin({"charOsric"});
  hands.HoldTrigger(true);
  player.Pass(0.5);
  player.Press('s');
  const auto& stance = *GetHero().Get<StanceSimComponent>();
  player.WaitFor(
      "the deflection", [&] { return stance.IsDeflecting(); }, 1);
  player.WaitFor(
      "its end", [&] { return !stance.IsDeflecting(); }, 5);
  player.WaitFor(
      "the next shot", [] { return GetWeapon().IsTriggerHeld(); }, 1);
}

TEST(ByHand, TheFightContinuesWithoutLocatorsOrAnimationsOrATarget) {
  ScriptedPlayer player({.TakesPictures = false});
  Hands hands(player);
  hands.Begin();
  player.Expect("Cannot find locator object (muzzle)");
  player.Allow("ocator");
  GetHero().Get<ModelLocatorComponent>()->UpdateLocators(nullptr);
  GetHero().Get<AnimationCharacterComponent>()->GetAnimator()->SetController(nullptr);
  hands.FightUntil("a number over a bar", [&] {
    return player.Sees("ui_hud/DamageAmountLabel") && player.Sees("ui_hud/EnemyPlacardElement");
  });
  hands.HoldTrigger(false);
  const EntityHandle target = GetHero().Get<TargetSimComponent>()->GetTarget();
  ASSERT_TRUE(target);
  BattleSim::DestroyEntity(*target.Get());
  player.WaitUntilGone("ui_hud/DamageAmountLabel", 3);
  player.WaitUntilGone("ui_hud/EnemyPlacardElement", 3);
}

TEST(ByHand, TheArenaBeginsEvenIfItsCountdownCannotBeLoaded) {
  ScriptedPlayer player({.TakesPictures = false, .DamagedFiles = "ui_battle_countdown_intro."});
  player.Expect("ui_battle_countdown_intro");
  player.Allow("");
  player.WaitForStart();
  bool has_begun = false;
  const OwnedScreen<BattleCountdownIntroScreen> countdown =
      CreateScreen<BattleCountdownIntroScreen>([&] { has_begun = true; });
  Service::GetScreenManager().PreloadAndInstantiateScreen(countdown);
  player.Pass(1);
  EXPECT_FALSE(has_begun) << "nobody has asked for it yet";
  countdown->QueueCountdown(0);
  player.WaitFor(
      "the match", [&] { return has_begun; }, 8);
}

TEST(ByHand, HoldingTheTriggerFiresAgainAfterEachInterruption) {
  ScriptedPlayer player({.TakesPictures = false});
  player.GetServices().Grow({.HasAllCharacters = true});
  for (const std::string& hero : GetHeroes()) {
    SCOPED_TRACE(hero);
    Hands hands(player);
    hands.Begin({hero, hero == "charRook" ? "charEmber" : "charRook"});
    int shots = 0;
    EventObservers events;
    events.OnClient(EventId::WeaponShotFired,
                    [&](const Entity& who) { shots += &who == &GetHero(); });
    hands.HoldTrigger(true);
    player.Pass(0.1);
    EXPECT_TRUE(GameService::Get().CameraManager->MainWorldCamera.IsZoomedIn());
    // A weapon that charges fires when the trigger is released.
    if (!GetHero().Get<WeaponSimComponent>()->GetInfo().IsChargeShot) {
      player.WaitFor(
          "the first shot", [&] { return shots > 0; }, 0.5);
      player.WaitFor(
          "the next", [&] { return shots > 1; }, 2);
    } else {
      player.Pass(1);
      hands.HoldTrigger(false);
      player.Pass(0.1);
      hands.HoldTrigger(true);
      player.Pass(0.1);
      EXPECT_FALSE(GetWeapon().IsCooledDown());
      player.WaitFor("the next charge", [] { return GetWeapon().IsTriggerHeld(); });
    }
    const auto disarm = [&] {
      GameService::GetSim().BuffController->ApplyBuffStack({}, GetHero(), "buff_disarmed");
      player.Pass(0.3);
      EXPECT_FALSE(GetWeapon().IsTriggerHeld());
    };
    disarm();
    player.WaitFor("the next shot after it", [] { return GetWeapon().IsTriggerHeld(); });
    SendClientEvent(EventId::AttackButtonDisabled, Boxed(true));
    EXPECT_FALSE(GetWeapon().IsTriggerHeld());
    // A press that comes too early isn't lost.
    hands.HoldTrigger(false);
    player.Pass(0.1);
    hands.HoldTrigger(true);
    player.Pass(0.1);
    EXPECT_FALSE(GetWeapon().IsTriggerHeld());
    SendClientEvent(EventId::AttackButtonDisabled, Boxed(false));
    player.WaitFor("the next shot after it", [] { return GetWeapon().IsTriggerHeld(); });
    for (const bool is_blind : {true, false}) {
      EntityUtils::Incapacitate<LookSimComponent>(GetHero(), is_blind);
      player.Pass(0.1);
      EXPECT_TRUE(GetWeapon().IsTriggerHeld());
      EXPECT_NE(GameService::Get().CameraManager->MainWorldCamera.IsZoomedIn(), is_blind);
    }
    player.Press('a');
    player.Press('d');
    player.WaitFor(
        "a run", [] { return GetHero().Is(&MovementSimComponent::IsMoving); }, 1);
    player.Step();
    EXPECT_FALSE(GetHud().GetAbilityPrimaryButton().IsEnabled()) << "he can't use it now";
    player.WaitFor("the next shot after it", [] { return GetWeapon().IsTriggerHeld(); });
    player.Press('1');
    player.WaitFor(
        "a shot of the other hero",
        [&] {
          return GetHero().Get<CharacterComponent>()->CharacterUid != hero &&
                 GetWeapon().IsTriggerHeld();
        },
        1);
    player.Pass(1);
    player.Press(player.Sees("ui_hud/DashRightButton") ? 'd' : 'a');
    player.WaitFor(
        "another run", [] { return GetHero().Is(&MovementSimComponent::IsMoving); }, 1);
    player.Press('s');
    player.WaitFor("its end", [] { return !GetHero().Is(&MovementSimComponent::IsMoving); });
    disarm();
    player.Pass(1);
    EXPECT_TRUE(EntityUtils::IsInIdleMode(GetHero())) << "he doesn't get up by himself";
    hands.HoldTrigger(false);
    player.ReleaseMouse();
    MissionPilot::GetBattle().OnQuitBattlePromptClosed(true);
    MissionPilot(player).WaitUntilHome();
  }
}

TEST(ByHand, ATriggerThatIsHeldTooEarlyFiresAsSoonAsItCan) {
  ScriptedPlayer player({.TakesPictures = false});
  player.WaitForStart();
  player.WaitUntilGone("ui_title");
  const auto expect_fire = [&](std::string_view what) {
    player.WaitFor(
        what, [] { return GetHero().Is(&WeaponSimComponent::IsTriggerHeld); }, 3);
  };
  for (const bool is_key : {true, false}) {
    SCOPED_TRACE(is_key ? "key" : "mouse");
    const auto hold = [&](bool is_held) {
      // Beside the button of the briefing, which covers a part of the trigger.
      if (is_key) return is_held ? player.HoldKey(' ') : player.ReleaseKey(' ');
      is_held ? player.PressMouse({1226, 150}) : player.ReleaseMouse();
    };
    MissionPilot::Start("mission_bell_1");
    player.Reach("ui_mission_intro/PrimaryButton");
    hold(true);
    player.Press(KeyCode::RETURN);
    expect_fire("a shot after the briefing");

    for (const bool is_held_before : {true, false}) {
      TestScript script(R"(
load: LoadCinematicNode
  Cinematic UID = cinematic_bell
scene: OnCinematicLoadedEventNode
play: StartCinematicNode
  Cinematic <- scene.Cinematic
)");
      script.Fire("load.Trigger");
      player.WaitFor("the scene", [&] { return script.TakeFired() == "scene.Loaded"; });
      player.Pass(0.2);
      EXPECT_TRUE(GetWeapon().IsTriggerHeld()) << "the scene is only loaded";
      if (!is_held_before) hold(false);
      script.Fire("play.Trigger");
      player.Pass(0.2);
      EXPECT_FALSE(GetWeapon().IsTriggerHeld());
      hold(true);
      player.WaitFor("its end", [] { return Service::GetUserInput().IsEnabled(); });
      expect_fire("a shot after the scene");
    }

    hold(false);
    player.Pass(0.5);
    EXPECT_FALSE(GetWeapon().IsTriggerHeld());
    const OwnedScreen<GameDialogScreen> speech = CreateScreen<GameDialogScreen>();
    speech->Open();
    hold(true);
    expect_fire("a shot in the frame of a speech");
    hold(false);
    MissionPilot::GetBattle().OnQuitBattlePromptClosed(true);
    MissionPilot(player).WaitUntilHome();
  }

  MissionPilot::Start("mission_bell_1");
  const Vector2 button = player.Reach("ui_mission_intro/PrimaryButton");
  player.PressMouse(button);
  player.Press(KeyCode::RETURN);
  player.Pass(3);
  EXPECT_FALSE(GetWeapon().IsTriggerHeld()) << "the press was meant for the briefing";
}

TEST(ByHand, HeldKeysAreReleasedByAnInterruption) {
  ScriptedPlayer player;
  player.GetServices().Grow({.CharacterLevel = 20});
  Hands hands(player);
  hands.Begin({"charEmber", "charRook"});
  int shots = 0;
  EventObservers events;
  events.OnClient(EventId::WeaponShotFired, [&](const Entity& who) {
    shots += CharacterUtils::IsInSameTagTeam(who, GetHero());
  });
  Ref<AlertScreen> alert;
  const struct {
    const char* Name;
    std::function<void()> Begin;
    std::function<void()> End;
  } disturbances[] = {
      {"a popup", [&] { alert = AlertScreen::ShowModal("A letter", "for you"); },
       [&] { alert->Close(); }},
      {"a lost focus", [] { Application::SetFocused(false); },
       [] { Application::SetFocused(true); }},
      {"a swap", [&] { player.Press('1'); }, [] {}},
      {"a death", [] { GetHero().Get<HealthSimComponent>()->SetPercentHealth(0); }, [] {}},
  };
  for (const auto& disturbance : disturbances) {
    SCOPED_TRACE(disturbance.Name);
    player.WaitFor("the weapon to cool", [] { return GetWeapon().GetHeatValue() == 0; });
    hands.HoldTrigger(true);
    player.WaitFor(
        "a shot", [&, before = shots] { return shots > before; }, 2);
    disturbance.Begin();
    player.Pass(0.3);
    hands.HoldTrigger(false);
    player.ReleaseMouse();
    player.Pass(0.3);
    disturbance.End();
    player.Pass(5);

    shots = 0;
    const auto get_view = [] {
      return GameService::Get().CameraManager->MainWorldCamera.GetCamTransform()->GetRotation() *
             Vector3{0, 0, 1};
    };
    const Vector3 view = get_view();
    player.MoveMouse({500, 420});
    player.Pass(0.5);
    EXPECT_EQ(shots, 0);
    EXPECT_LT(Length(get_view() - view), 0.01) << "the aim sticks to the mouse";
    player.PressMouse({400, 400});
    for (float x = 400; x <= 440; x += 4) player.MoveMouse({x, 400});
    player.Pass(0.3);
    EXPECT_GT(Length(get_view() - view), 0.02) << "aiming is dead";
  }
}

TEST(ByHand, TheHudShowsTheTimeLeftAndBuffsAndDangerAlerts) {
  ScriptedPlayer player;
  player.GetServices().Grow({.CharacterLevel = 20, .HasAllMissions = true});
  Hands hands(player);
  hands.Begin({"charRook", "charEmber"}, "mission_demand_2");
  EXPECT_EQ(player.Read("ui_hud/TimerPveUnitSection2Label"), "03");

  BuffController& buffs = *GameService::GetSim().BuffController;
  const auto count_icons = [&](double seconds_later) {
    player.Pass(seconds_later);
    return player.Count("ui_hud/StatusTrayPlayer1Element/StatusElement");
  };
  const int before = count_icons(0.5);
  buffs.ApplyBuffStack(GetHero().GetInstanceId(), GetHero(), "buff_interest");
  EXPECT_EQ(count_icons(0.5), before + 1);
  player.Look("buff");
  // The buff has ended, and is applied again while its icon disappears.
  EXPECT_EQ(count_icons(2), before);
  buffs.ApplyBuffStack(GetHero().GetInstanceId(), GetHero(), "buff_interest");
  EXPECT_EQ(count_icons(1.2), before + 1);
  buffs.ApplyBuffStack(GetHero().GetInstanceId(), GetHero(), "buff_final_notice");
  player.WaitToSee("ui_hud/CharPlayer1Element/Slowed", 1);
  player.Look("buff-text");

  // The alert must end when the hero runs away, before its time-out of three seconds.
  SendClientEvent(EventId::HudDangerAlertProjectileWarned,
                  ProjectileWarningInfo(&GetHero(), 1, nullptr));
  player.Pass(0.3);
  EXPECT_TRUE(player.Sees("ui_hud/DangerAlertElement"));
  player.Look("danger");
  player.Press('d');
  player.WaitUntilGone("ui_hud/DangerAlertElement", 2);

  // The effect of a benched hero's buff appears when he is swapped in.
  Entity& partner = *PlayerManagerComponent::GetLocal()->TagTeamInfo.GetCharacterAt(1);
  buffs.ApplyBuffStack({}, partner, "buff_broth");
  player.Press('1');
  player.WaitFor(
      "the effect of his buff",
      [&] {
        return EngineUtils::FindChildWithName(EntityUtils::GetEntitySceneObject(partner),
                                              "fx_broth") != nullptr;
      },
      2);
}

TEST(ByHand, TheArenasHudHasNamesAndScoresAfterItsCountdown) {
  ScriptedPlayer player;
  player.GetServices().Grow({.Level = 10, .IsRich = true});
  Hands hands(player);
  hands.Begin();
  AllianceManager::Get().CreateAlliance({.Name = "Gulls", .Description = "", .Icon = "FlagOar"});
  player.WaitFor("an alliance", [] { return AllianceManager::Get().IsInAlliance(); });
  // This is no match of the arena, so the mission's own HUD must be closed.
  Service::GetScreenManager().GetScreen<HudScreen>()->Close(true);
  const OwnedScreen<HudScreen> hud =
      CreateScreen<HudScreen>(VantorGameMode::ArenaPvP, BattleMatchInfo::CreateBattleDefaults());
  const OwnedScreen<BattleCountdownIntroScreen> countdown =
      CreateScreen<BattleCountdownIntroScreen>([&] { hud->Open(); });
  countdown->QueueCountdown(0);
  player.WaitToSee("ui_battle_countdown_intro/2", 4);
  player.Look("countdown", 0.3);
  player.WaitToSee("ui_hud/ScoreElement", 4);

  hud->SetUpTutorialState({"charRook", "charEmber", "charMarrow"});
  hud->ToggleEnemyPlayerView(true);
  SendClientEvent(EventId::PvpScoreUpdated, PvpScoreEventInfo(1, 3));
  SendClientEvent(EventId::HudCountdownTimerUpdated, Boxed(134));
  player.Pass(1);
  EXPECT_EQ(player.Read("ui_hud/PointsLeftLabel"), "1");
  EXPECT_EQ(player.Read("ui_hud/PointsRightLabel"), "3");
  EXPECT_EQ(player.Read("ui_hud/TimerElement"), "02\n:\n14");
  EXPECT_EQ(player.Read("ui_hud/PlayerLeftSquadLabel"), "Gulls");
  player.Look("arena");
}

TEST(ByHand, AHeroCannotFireWhileTheHudIsHiddenOrAttacksAreLocked) {
  ScriptedPlayer player;
  Hands hands(player);
  hands.Begin({"charEmber", "charRook"});
  player.Press('e');
  player.WaitToSee("ui_hud/Aim at somebody first", 0.5);
  player.Look("refused", 0.2);

  GetHero().Get<HealthSimComponent>()->SetInvulnerable(true);
  int shots = 0;
  EventObservers events;
  events.OnClient(EventId::WeaponShotFired,
                  [&](const Entity& who) { shots += &who == &GetHero(); });
  const auto count_shots = [&](double seconds) {
    player.Pass(0.2);
    shots = 0;
    player.Pass(seconds);
    return shots;
  };

  hands.HoldTrigger(true);
  ASSERT_GT(count_shots(1), 1);
  SendClientEvent(EventId::HudShown, Boxed(false));
  EXPECT_EQ(count_shots(1), 0);
  hands.HoldTrigger(false);
  SendClientEvent(EventId::HudShown, Boxed(true));
  player.Pass(0.2);

  // The label that later shows "Too hot!" shows another message first.
  SendClientEvent(EventId::MeleeTargetOutOfRange, GetHero());
  player.WaitToSee("ui_hud/Too far", 0.5);
  player.WaitUntilGone("ui_hud/Too far", 2);

  hands.HoldTrigger(true);
  player.WaitToSee("ui_hud/Too hot!");
  player.Look("overheated", 0.2);
  hands.HoldTrigger(false);
  // Attacks that a script has disabled must stay so after the weapon has cooled.
  SendClientEvent(EventId::AttackButtonDisabled, Boxed(true));
  player.WaitFor("the weapon to cool", [] { return !GetWeapon().IsCoolingFromHeat(); });
  player.Step();
  hands.HoldTrigger(true);
  EXPECT_EQ(count_shots(1), 0);
  EXPECT_FALSE(player.Sees("ui_hud/Too hot!"));
}

TEST(ByHand, AHeroWithoutCoverLoses) {
  ScriptedPlayer player;
  Hands hands(player);
  hands.Begin();
  for (const EntityHandle& hero : PlayerManagerComponent::GetLocal()->TagTeamInfo.Characters) {
    hero.Find<HealthSimComponent>()->SetPercentHealth(0.1F);
  }
  player.Press(' ');
  player.WaitToSee("ui_hud/attacker", 120);
  player.Look("hit");
  player.WaitToSee("ui_character_countdown/3", 120);
  player.Look("fallen", 0.4);
  player.WaitUntilGone("ui_character_countdown", 4);
  player.WaitToSee("ui_hud/Ember", 1);
  for (int shots = 0; shots < 120 && !BattleManager::HasMissionEnded(); shots++) {
    player.Press(' ');
    player.Pass(1);
  }
  ASSERT_TRUE(BattleManager::HasMissionEnded());
  EXPECT_EQ(MissionPilot::GetBattle().GetBattleResult()->Stars, 0);
}

}  // namespace
}  // namespace Vantor
