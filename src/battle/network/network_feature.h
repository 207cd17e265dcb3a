#pragma once

#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "core/vantor.h"
#include "entities/component_base.h"
#include "entities/system.h"
#include "game/event_observers.h"
#include "game/payloads/mission_payloads.h"
#include "platform/math/vector.h"

namespace Vantor {

class ActionPoint;

/// A rule of a match that runs beside its script, in each step of the authoritative simulation.
class NetworkFeature {
 public:
  NetworkFeature(const NetworkFeature&) = delete;
  NetworkFeature& operator=(const NetworkFeature&) = delete;
  virtual ~NetworkFeature() = default;

  /// Adds the battle's rules to the mission's entity. For the authoritative simulation.
  static void Load(Entity& mission);
  /// Removes all rules from an entity.
  static void Unload(Entity& entity);
  /// Adds a rule, which runs until its `Execute` returns false.
  static void AddFeature(Entity& entity, std::shared_ptr<NetworkFeature> feature);

  /// Runs one step, unless `Execute` has returned false before.
  void Update();

 protected:
  NetworkFeature();

  /// Runs in each step until it returns false, which also removes the rule's observers.
  virtual bool Execute() { return false; }
  virtual void OnMapLoaded() {}
  virtual void OnDied(Entity& dead) { static_cast<void>(dead); }

  // Functions for derived classes.

  /// Does nothing if the battle is already decided.
  static void MissionComplete(char winning_team, MissionModels missions = {});
  static void RegisterCharacters(std::span<const std::string> character_ids);
  static void SetEntityTeam(Entity& entity, std::string_view team,
                            std::span<const std::string> enemy_teams);
  /// Null if the map has no action point with this id.
  static ActionPoint* GetActionPoint(std::string_view id);
  // Zero for null or an entity without a location. Rotations are Euler angles in degrees.
  static Vector3 GetPosition(const Entity* entity);
  static Vector3 GetRotation(const Entity* entity);

 private:
  bool is_running_ = true;
  EventObservers events_;
};

/// The rules that `NetworkFeature::AddFeature` has added to an entity.
class NetworkFeatureComponent final : public CustomComponent<NetworkFeatureComponent> {
 public:
  void Add(std::shared_ptr<NetworkFeature> feature) { features_.push_back(std::move(feature)); }
  /// Updates the rules in the order in which they were added.
  void Update();

 private:
  void OnDetached(Entity&) override { features_.clear(); }

  std::vector<std::shared_ptr<NetworkFeature>> features_;
};

class NetworkFeatureSystem final : public SimSystem {
 public:
  NetworkFeatureSystem() : SimSystem(SystemId::NetworkFeatureSim) {}

 private:
  void OnSystemSimTime(uint32_t dt, Entity& entity) override;
};

/// Ends a match before it begins if a player is missing, nobody loads in time, or all have left.
class ArenaMissingPlayer final : public NetworkFeature {
 private:
  bool Execute() override;
  static void End(char winning_team);

  bool has_begun_ = false;
  bool is_somebody_loaded_ = false;
};

}  // namespace Vantor
