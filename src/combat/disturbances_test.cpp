// Tests that the fight continues if a character dies or is removed at any moment, or if its content
// is invalid.

#include <gtest/gtest.h>

#include <algorithm>
#include <set>

#include "battle/flow/battle_sim.h"
#include "combat/health/health_sim_component.h"
#include "combat/projectiles/projectile_entity.h"
#include "combat/timelines/timeline_action.h"
#include "content/content_database.h"
#include "content/schema/sheet_id.h"
#include "content/sheet_writer.h"
#include "entities/characters/character_component.h"
#include "entities/entity_asset_manager.h"
#include "game/event_observers.h"
#include "game/game_service.h"
#include "game/payloads/combat_payloads.h"
#include "teams/character_utils.h"
#include "teams/player_manager_component.h"
#include "testing/test_fight.h"
#include "testing/test_world.h"

namespace Vantor {
namespace {

/// A fight of all heroes and some other characters. Each side has a tag team and troops.
FightSetup GetMelee() {
  return {.A = {{"charEmber", "charVesper"}, {"charMarrow", "charDockhand", "charGoose"}},
          .B = {{"charOsric", "charTansy"}, {"charRook", "charLamplighter", "charAuditor"}}};
}

/// The character to which an event refers; null if there is none.
Entity* FindFighter(Object* cookie) {
  auto* entity = dynamic_cast<Entity*>(cookie);
  if (const auto* action = dynamic_cast<TimelineActionEventParam*>(cookie)) {
    entity = action->Entity.Get();
  } else if (const auto* shot = dynamic_cast<ProjectileCreateInfo*>(cookie)) {
    entity = shot->Shot.Source;
  } else if (const auto* damage = dynamic_cast<EntityDamagedEventInfo*>(cookie)) {
    entity = damage->Source;
  }
  return entity && entity->Has<CharacterComponent>() ? entity : nullptr;
}

/// Observes all events of the simulation.
class AnyEvent final : public IEventObserver {
 public:
  explicit AnyEvent(std::function<void(EventId, Entity*)> on_event)
      : on_event_(std::move(on_event)) {
    for (int id = 0; id < events_.GetEventCount(); id++) {
      events_.RegisterObserver(this, id, EventPriority::BeforeDefault);
    }
  }
  ~AnyEvent() {
    for (int id = 0; id < events_.GetEventCount(); id++) events_.UnregisterObserver(this, id);
  }

 private:
  EatResponse OnEvent(int id, Object* cookie) override {
    on_event_(static_cast<EventId>(id), FindFighter(cookie));
    return EatResponse::NotEaten;
  }

  EventManager& events_ = Service::GetSim().GetEventManager();
  std::function<void(EventId, Entity*)> on_event_;
};

// Ways to disturb the fight, each by a change to one character. They return false if the change
// isn't possible.

bool Kill(Entity& fighter) {
  fighter.Get<HealthSimComponent>()->SetCurrentHealth(0);
  return true;
}

bool Swap(Entity& fighter) {
  PlayerManagerComponent* player =
      PlayerManagerComponent::Find(fighter.Get<CharacterComponent>()->PlayerNumber);
  return player && player->TagTeamInfo.GetActiveCharacter() == &fighter &&
         player->PerformTagTeamSwap(1 - player->TagTeamInfo.ActiveIndex, false, {});
}

/// Removes an AI character from the battle. Returns false for players' heroes, since they are never
/// removed during a battle.
bool Remove(Entity& fighter) {
  if (CharacterUtils::IsPlayer(fighter)) return false;
  BattleSim::TearDownBattleComponents(fighter);
  Service::GetAssetManager().DestroyEntity(fighter);
  return true;
}

constexpr std::pair<const char*, bool (*)(Entity&)> kDisturbances[] = {
    {"dies", Kill}, {"is swapped", Swap}, {"is removed", Remove}};

TEST(Disturbances, ACharacterCanDieOrBeRemovedDuringAnyEvent) {
  constexpr int kSteps = 600;
  std::set<EventId> ids;
  {
    TestFight fight(GetMelee());
    const AnyEvent events([&](EventId id, Entity*) { ids.insert(id); });
    fight.Step(kSteps);
  }
  EXPECT_GT(ids.size(), 50);
  for (const EventId id : ids) {
    for (const auto& [name, disturb] : kDisturbances) {
      SCOPED_TRACE(Format("somebody {0} in {1}", name, EnumTable<EventId>::GetName(id)));
      TestFight fight(GetMelee());
      int shots = 0;
      bool has_happened = false;
      const AnyEvent events([&, disturb = disturb](EventId sent, Entity* entity) {
        shots += sent == EventId::WeaponShotFired;
        if (sent != id || has_happened) return;
        for (const EntityHandle& other : fight.GetFighters()) {
          if (!entity) entity = other.Get();
        }
        has_happened = true;
        has_happened = entity && disturb(*entity);
      });
      fight.Step(kSteps);
      shots = 0;
      fight.Step(100);
      EXPECT_GT(shots, 0);
      EXPECT_EQ(fight.GetErrors(), std::vector<std::string>());
      EXPECT_EQ(fight.GetWarnings(), std::vector<std::string>());
    }
  }
}

constexpr const char* kMissing = "row_that_is_missing";

/// A way to make a row of the content invalid.
struct Fault {
  SheetIndex Sheet;
  std::string Uid;
  /// If true, all numbers and formulas in the row are set to 0. Otherwise the row's references to
  /// other rows become invalid.
  bool IsZero;
};

/// Returns two faults for each content row that the characters need.
std::vector<Fault> ListFaults(const ContentDatabase& content,
                              std::initializer_list<const char*> characters) {
  std::vector<Fault> faults;
  std::set<std::string> seen;
  const std::function<void(SheetIndex, std::string_view)> visit = [&](SheetIndex sheet,
                                                                      std::string_view uid) {
    const Row& row = content.GetRow(sheet, uid);
    if (!row.Exists() || !seen.insert(std::string(uid)).second) return;
    for (const bool is_zero : {true, false}) faults.push_back({sheet, std::string(uid), is_zero});
    const SheetSpec& spec = GetSpec(content.GetSchema(), sheet);
    for (size_t i = 1; i < spec.Columns.size(); i++) {
      const ColumnType& type = spec.Columns[i].Type;
      if (type.Means != ColumnType::Meaning::RowUid) continue;
      const Column column{sheet, static_cast<int32_t>(i)};
      std::vector<std::string_view> names;
      if (type.IsList) {
        const auto list = row.GetStringArray(column);
        names.assign(list.begin(), list.end());
      } else {
        names.push_back(row.GetString(column, ""));
      }
      for (const std::string_view name : names) {
        for (const std::string_view other : type.Refers) {
          const auto found = FindSheet(content.GetSchema(), other);
          if (found && !name.empty()) visit(*found, name);
        }
      }
    }
  };
  for (const char* uid : characters) visit(SheetId::Characters, uid);
  return faults;
}

void Apply(const Fault& fault, ContentDatabase& content) {
  using Value = ColumnType::Value;
  const SheetSpec& spec = GetSpec(content.GetSchema(), fault.Sheet);
  SheetSource source{.Name = std::string(spec.Name), .Columns = {{"Uid"}}, .Rows = {{fault.Uid}}};
  for (const ColumnSpec& column : spec.Columns.subspan(1)) {
    const ColumnType& type = column.Type;
    SheetSource::Cell cell;
    if (fault.IsZero && type.Holds == Value::Int) {
      type.IsList ? cell = std::vector<int32_t>{0} : cell = 0;
    } else if (fault.IsZero && type.Holds == Value::Float) {
      type.IsList ? cell = std::vector<float>{0} : cell = 0.F;
    } else if (fault.IsZero && type.Means == ColumnType::Meaning::Formula) {
      cell = std::string("0");
    } else if (!fault.IsZero && type.Means == ColumnType::Meaning::RowUid) {
      type.IsList ? cell = std::vector<std::string>{kMissing} : cell = std::string(kMissing);
    } else {
      continue;
    }
    source.Columns.push_back({std::string(column.Name), type.Holds, type.IsList});
    source.Rows[0].push_back(std::move(cell));
  }
  ASSERT_TRUE(content.ApplyPatch(WriteSheetFile(std::span(&source, 1))));
}

TEST(Disturbances, TheFightContinuesIfAContentRowIsInvalid) {
  std::vector<Fault> faults;
  FightSetup setup = GetMelee();
  setup.Prepare = [&](const ContentDatabase& content) {
    faults = ListFaults(content, {"charEmber", "charMarrow"});
  };
  { TestFight fight(setup); }
  EXPECT_GT(faults.size(), 20);
  for (const Fault& fault : faults) {
    SCOPED_TRACE(Format("{0} with {1}", fault.Uid, fault.IsZero ? "zeros" : "missing references"));
    setup.Prepare = [&](ContentDatabase& content) {
      Service::GetAssetManager().SetContentManager(
          std::make_unique<ContentManager>(ContentManagerOptions{.ContentBaseUrl = "/nowhere"}));
      Apply(fault, content);
    };
    TestFight fight(setup);
    fight.Step(200);
    fight.FinishFrame();
    fight.Step(200);
    int shots = 0;
    const AnyEvent events([&](EventId id, Entity*) { shots += id == EventId::WeaponShotFired; });
    fight.Step(100);
    // Some invalid values make shots so strong that the fight ends before the shots are counted.
    EXPECT_TRUE(shots > 0 || fight.GetWinner()) << fight.Describe();
    const auto says_where = [&](const std::string& error) {
      return error.find(fault.Uid) != std::string::npos ||
             error.find(kMissing) != std::string::npos;
    };
    const std::vector<std::string>& errors = fight.GetErrors();
    EXPECT_TRUE(errors.empty() || std::ranges::any_of(errors, says_where)) << errors.front();
  }
}

}  // namespace
}  // namespace Vantor
