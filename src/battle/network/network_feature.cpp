/*
 * Runs match rules as features attached to the mission's entity. `Load` adds the rule for arena
 * PvP, `AddFeature` enrolls the entity in the feature system, and that system passes each
 * simulation step through the component to each feature's `Execute`. A feature runs until
 * `Execute` returns false. `ArenaMissingPlayer` is such a rule: it watches loading and joining,
 * and either completes the mission early or stops without a decision.
 */
#include "battle/network/network_feature.h"

#include <algorithm>

#include "battle/flow/battle_manager.h"
#include "battle/network/battle_network_manager.h"
#include "combat/entity_utils.h"
#include "content/configs/constants.h"
#include "core/logging/debug.h"
#include "entities/characters/group_component.h"
#include "entities/map/sim_map.h"
#include "entities/movement/location.h"
#include "entities/system_manager.h"
#include "game/game_service.h"
#include "game/game_utils.h"
#include "match/battle_context.h"
#include "match/battle_match_info.h"
#include "match/loading_sim.h"
#include "match/mission_component.h"
#include "presentation/map/map_loader.h"

namespace Vantor {

NetworkFeature::NetworkFeature() {
  // Both lambdas call virtual methods, so a derived rule only overrides `OnMapLoaded` or `OnDied`
  // to get the event, until `Update` clears the observers.
  events_.OnSim(EventId::MapLoaded, [this] { OnMapLoaded(); });
  events_.OnSim(EventId::CharacterDeathTriggered, [this](Entity& dead) { OnDied(dead); });
}

void NetworkFeature::Load(Entity& mission) {
  if (GameService::Get().BattleManager->GetGameMode() != VantorGameMode::ArenaPvP) return;
  AddFeature(mission, std::make_shared<ArenaMissingPlayer>());
}

void NetworkFeature::Unload(Entity& entity) {
  // Leaves the system before the component goes. Detaching clears the component's list, which
  // releases the rules.
  EntityUtils::RemoveFromSimSystem(SystemId::NetworkFeatureSim, entity);
  entity.Detach<NetworkFeatureComponent>();
}

void NetworkFeature::AddFeature(Entity& entity, std::shared_ptr<NetworkFeature> feature) {
  auto* features = entity.Get<NetworkFeatureComponent>();
  // Only the first rule attaches the component and enrolls the entity. Later ones are appended, so
  // the entity is enrolled once however many rules it has.
  if (!features) {
    features = &entity.Attach<NetworkFeatureComponent>();
    EntityUtils::AddToSimSystem(SystemId::NetworkFeatureSim, entity);
  }
  features->Add(std::move(feature));
}

void NetworkFeature::Update() {
  if (!is_running_) return;
  // A finished rule stays in the component's list and is skipped from then on, since nothing sets
  // `is_running_` back to true.
  is_running_ = Execute();
  if (!is_running_) events_.Clear();
}

void NetworkFeature::MissionComplete(char winning_team, MissionModels missions) {
  MissionCompleteEventInfo info;
  info.WinTeam = winning_team;
  info.Missions = std::move(missions);
  GameService::Get().BattleManager->CompleteMission(info);
}

void NetworkFeature::RegisterCharacters(std::span<const std::string> character_ids) {
  for (const std::string& id : character_ids) GameService::Get().MapLoader->RegisterCharacter(id);
}

void NetworkFeature::SetEntityTeam(Entity& entity, std::string_view team,
                                   std::span<const std::string> enemy_teams) {
  auto* groups = entity.Get<GroupComponent>();
  if (!groups) return;
  groups->AddMembership(team);
  for (const std::string& enemy : enemy_teams) {
    groups->AddRelationship(GroupRelationship::RelationshipEnemy, enemy);
  }
}

ActionPoint* NetworkFeature::GetActionPoint(std::string_view id) {
  return GameService::GetSim().Map->GetActionPointManager().Find(id);
}

Vector3 NetworkFeature::GetPosition(const Entity* entity) {
  const auto* location = entity ? entity->Get<LocationSimComponent>() : nullptr;
  return location ? location->GetPosition() : Vector3();
}

Vector3 NetworkFeature::GetRotation(const Entity* entity) {
  const auto* location = entity ? entity->Get<LocationSimComponent>() : nullptr;
  // Needs the simulation object as well as the location, unlike `GetPosition`. Without either, the
  // result is zero.
  return location && location->GetSimObject() ? location->GetSimObject()->GetRotation().ToEuler()
                                              : Vector3();
}

void NetworkFeatureComponent::Update() {
  // Goes by index and reads the size in each pass, because an update may add rules or clear the
  // list, which would invalidate an iterator.
  for (size_t i = 0; i < features_.size(); i++) {
    // Keeps the feature alive, since its update may remove all features.
    const std::shared_ptr<NetworkFeature> feature = features_[i];
    feature->Update();
  }
}

void NetworkFeatureSystem::OnSystemSimTime(uint32_t, Entity& entity) {
  if (auto* features = entity.Get<NetworkFeatureComponent>()) features->Update();
}

void ArenaMissingPlayer::End(char winning_team) {
  // The loading system is told to stop waiting before the mission completes, since the match ends
  // while players may still be loading.
  static_cast<LoadingSimSystem*>(
      Service::GetSim().GetSimSystems().GetSimSystem(SystemId::LoadingSim))
      ->StopWaiting();
  MissionComplete(winning_team);
}

bool ArenaMissingPlayer::Execute() {
  // `std::exchange` returns the old value, so this block runs in the first step only.
  if (!std::exchange(has_begun_, true)) {
    MissionSimSystem::GetCurrent().SetOnePlayerAsJoined();
  }
  const BattleMatchInfo& match = *GameService::Get().BattleManager->GetMatchInfo();
  // Nobody is missing in a match against a bot, or once all players have loaded.
  if (match.IsBotMatch || MissionComponent::GetCurrent()->AreAllPlayersLoaded) return false;

  const int32_t joined_time = MissionComponent::GetCurrent()->JoinedTime;
  // The constant is in seconds and `JoinedTime` in milliseconds: 30 would become 30000. The
  // product is computed in 64 bits, so a large constant can't overflow.
  const int64_t timeout = int64_t{GameUtils::GetGameConstantAsInt("PVP_START_TIMEOUT_HIGH")} * 1000;
  if (!is_somebody_loaded_) {
    // The result is kept, so later steps skip the search once a hero has loaded.
    is_somebody_loaded_ = std::ranges::any_of(
        GameService::GetSim().BattleContext->GetPlayerCharacters(), [](const EntityHandle& hero) {
          const auto* loading = hero.Find<LoadingSimComponent>();
          return loading && loading->GetCurrentProgress() == LoadingSimComponent::LOADED;
        });
    // A step within the limit ends here even if it has just found a loaded hero; the checks below
    // begin with the next step. With a limit of 30000, a time of 30000 still waits here, but no
    // longer waits below.
    if (joined_time <= timeout) return true;
    Debug::LogWarning("ArenaMissingPlayer Nobody is fully loaded in timeoutY, exiting");
    End(Constants::CANCEL_TEAM);
    return false;
  }

  BattleNetworkManager& network = *BattleNetworkManager::GetCurrent();
  const int players = network.GetPlayers().GetPlayerCount();
  // Before the limit, the rule goes on waiting while no player is connected or nobody is known to
  // be gone. `IsSomebodyGone` is asked only if at least one player is there. From the limit on,
  // the cases below decide.
  if (joined_time < timeout && (players == 0 || !network.IsSomebodyGone(joined_time))) return true;
  if (players == 0) {
    // A player who is still loading must not lose. `ArenaBattleManager` calls the match off.
    if (network.CountPlayersInRoom() > 0 || match.Players < 2) return false;
    Debug::LogWarning("ArenaMissingPlayer All players left before battle start");
    End(Constants::LOSS_TEAM);
    return false;
  }
  // Two present players are enough, and a match for one player lacks nobody. What remains is one
  // player in a match for two or more, for example 1 of 2, and that match is cancelled.
  if (players >= 2 || match.Players < 2) return false;
  Debug::LogWarningFormat("Other player hasn't shown up yet. PlayerManagers : {0}",
                          GameService::GetSim().BattleContext->GetPlayerManagerCount());
  End(Constants::CANCEL_TEAM);
  return false;
}

}  // namespace Vantor
