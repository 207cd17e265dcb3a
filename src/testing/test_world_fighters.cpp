/*
 * Fills a TestWorld with the sample game data, puts fighters and objects in it, and makes them aim
 * and fire. The constructor that takes SampleContent loads the content database and the managers
 * first, then the scripts and behaviour trees, and builds the floor last. AddFighter and AddObject
 * then create entities in two phases, a set-up call and a finish call of the sim loader, with the
 * test's own values filled in between. Shoot builds on Aim and steps the world until the shooter's
 * shot event arrives. The loaded data lives in the objects behind Service and GameService, so the
 * calls here act on the current game.
 */
#include "ai/behavior_trees/behavior_tree_loader.h"
#include "camera_input/camera_layer.h"
#include "combat/combat_managers.h"
#include "combat/health/health_sim_component.h"
#include "combat/limbs/character_limb_sim_component.h"
#include "combat/weapons/weapon_sim_component.h"
#include "content/configs/constants.h"
#include "content/content_database.h"
#include "content/schema/game_schema.h"
#include "content/schema/manifest_sheets.h"
#include "core/utils/sim_rand.h"
#include "entities/characters/character_component.h"
#include "entities/characters/group_component.h"
#include "entities/entity_asset_manager.h"
#include "entities/map/dynamic_object_manager.h"
#include "entities/map/sim_map.h"
#include "entities/movement/location.h"
#include "entities/movement/look_sim_component.h"
#include "game/game_service.h"
#include "loaders/character_sim_loader.h"
#include "loaders/dynamic_object_sim_loader.h"
#include "loaders/spawn_manager.h"
#include "player_model/context/shared_context.h"
#include "player_model/model/character_data.h"
#include "script/script_manager.h"
#include "teams/character_utils.h"
#include "testing/sample_files.h"
#include "testing/test_world.h"

namespace Vantor {

/// Loads the scripts in advance, so that entities get theirs immediately.
static void LoadSampleScripts() {
  // The manifest is a temporary database with a schema of its own. It serves only to list the uids
  // from which the file paths are made, and it goes away when the function returns.
  ContentDatabase manifest(GetScriptContentsManifestSchema());
  ApplySampleFile(manifest,
                  ContentLoadingUtils::GetScriptPath(Constants::SCRIPT_CONTENTS_MANIFEST));
  for (const Row& row : manifest.GetRows(ScriptContentsManifestSheetId::ScriptsManifest)) {
    const auto file = ContentLoadingUtils::GetScriptPath(row.GetUid());
    // The manifest may list scripts that have no sample file; these are skipped without an error.
    if (!HasSampleFile(file)) continue;
    Service::GetScriptManager()->LoadScriptContentDatabase(row.GetUid(), ReadSampleFile(file));
  }
}

// Reads the tree manifest and hands the text of each listed file to the simulation's behaviour
// loader. Unlike the scripts, the trees are read without asking first whether a sample file
// exists, so the manifest and the sample files have to agree.
static void LoadSampleTrees() {
  ContentDatabase manifest(GetBehaviorContentsManifestSchema());
  ApplySampleFile(manifest,
                  ContentLoadingUtils::GetBehaviorTreePath(Constants::BEHAVIOR_CONTENTS_MANIFEST));
  auto& loader = GameService::GetSim().BehaviorLoader;
  // A loader that is already there is kept, and the files are added to it.
  if (!loader) loader.Create();
  for (const Row& row : manifest.GetRows(BehaviorContentsManifestSheetId::BehaviorsManifest)) {
    loader->AddFile(ReadSampleFile(ContentLoadingUtils::GetBehaviorTreePath(row.GetUid())));
  }
}

void TestWorld::LoadSampleScriptsAndTrees() {
  LoadSampleScripts();
  LoadSampleTrees();
}

// The order matters: the patches fill the content database before it is passed to the shared
// context, and the content is in place before the combat managers and the spawn manager are
// created.
void TestWorld::LoadSampleContent() {
  GameService& game = GameService::Get();
  ContentDatabase& content = Service::GetContentDatabase();
  ApplySamplePatches(content);
  // The asset data goes into a separate database that belongs to the game, not into the general
  // content database above.
  ApplySampleFile(*game.AssetSimContentDatabase,
                  ContentLoadingUtils::GetPlatformQvyBundlePath(Constants::ASSET_SIM_DATA_FILE));
  game.SetSharedContext(std::make_unique<TarvoShared::SharedContext>("", content));
  CreateCombatManagers();
  game.SpawnManager.Create().Initialize();
  // A fixed seed makes the simulation's random numbers repeat from run to run, as long as they are
  // drawn in the same order. Another seed, or an additional draw, can change the outcome of tests
  // that depend on chance.
  Service::GetSim().GetSimRand().SetSeed({1, 2});
}

// SampleContent is an unnamed tag that merely selects this overload. The delegated constructor
// runs to its end first, so the services that the loading uses must exist once it returns.
TestWorld::TestWorld(SampleContent, bool in_server) : TestWorld(in_server) {
  LoadSampleContent();
  LoadSampleScriptsAndTrees();
  const Ref<SceneObject> floor = SceneObject::Create("Floor");
  floor->SetLayer(CameraLayer::STATICENVIRONMENT);
  // The box is 1 high and its object sits at -0.5, so with a centred collider the top of the floor
  // is at height 0. Entities placed at height 0 therefore stand on it.
  floor->SetPosition(-Vector3::Up() * 0.5F);
  floor->Add<BoxCollider>()->SetSize({2000, 1, 2000});
}

// Creates a character with the loader, overrides the group, player number, rank, level and
// upgrades, and then finishes it. The asset manager creates the entity; the caller just gets a
// reference to it.
Entity& TestWorld::AddFighter(std::string_view uid, char team, const Vector3& position,
                              const TestFighter& fighter) {
  Entity& entity = Service::GetAssetManager().CreateEntity();
  CharacterSimLoader::SetUpCharacter(entity, uid, position,
                                     Quaternion::FromAxis(fighter.Facing, Vector3::Up()));
  // The team is a single character that is appended to the prefix, so fighters with the same
  // character get the same group name.
  entity.Get<GroupComponent>()->Initialize(std::string(Constants::GROUP_PREFIX) + team);
  entity.Get<CharacterComponent>()->PlayerNumber = fighter.PlayerNumber;
  // A slot of 0 or more means that Upgrades applies to that slot alone; a negative slot passes
  // Upgrades on for the whole character. With Slot 2 and Upgrades 5, the call below gets 1, and
  // then the tier at index 2 becomes 5.
  const bool has_one = fighter.Slot >= 0;
  CharacterUtils::SetCharacterRankLevelUpgrades(entity, fighter.Rank, fighter.Level,
                                                has_one ? 1 : fighter.Upgrades);
  if (has_one) {
    auto& character = *entity.Get<CharacterComponent>();
    // The copy is taken after the rank and level call, so it starts from the data that the
    // component holds at that point.
    auto data = std::make_shared<TarvoShared::CharacterData>(*character.Data);
    data->SlotTiers->at(fighter.Slot) = fighter.Upgrades;
    character.Data = std::move(data);
  }
  // This comes last because the finish step should find the group, player number and upgrades
  // already in place.
  CharacterSimLoader::FinishSetupCharacter(entity, fighter.IsPlayer);
  return entity;
}

// Follows the same two phases as AddFighter, but registers the entity with the map's dynamic
// object manager between them.
Entity& TestWorld::AddObject(std::string_view uid, const Vector3& position) {
  Entity& entity = Service::GetAssetManager().CreateEntity();
  DynamicObjectSimLoader::SetUpDynamicObject(entity, {uid, "", position, {}});
  GetMap().GetDynamicObjectManager().AddEntity(entity);
  DynamicObjectSimLoader::FinishSetupDynamicObject(entity);
  return entity;
}

// This gives the look command and does not advance the world; Shoot runs a step after it before it
// touches the weapon.
void TestWorld::Aim(Entity& shooter, const Vector3& point) {
  shooter.Get<LookSimComponent>()->CommandLookAt(point);
}

// Adds the centre of the limb's collider to the target's position. For a target at (3, 0, 4) and a
// centre of (0, 1.5, 0), the point is (3, 1.5, 4). Without a limb component or a collider for that
// limb, the aim goes to the position itself.
void TestWorld::Aim(Entity& shooter, const Entity& target, LimbId limb) {
  const auto* limbs = target.Get<CharacterLimbSimComponent>();
  const CharacterLimbCollider* collider = limbs ? limbs->GetLimbCollider(limb) : nullptr;
  Aim(shooter, target.Get<LocationSimComponent>()->GetPosition() +
                   (collider ? collider->GetColliderCenter() : Vector3()));
}

// Aims once and then works the trigger until the shooter's own shot event arrives. The aim is not
// renewed in the loop, so a target that moves meanwhile is not followed. Returning means that a
// shot was fired, not that it hit.
void TestWorld::Shoot(Entity& shooter, const Entity& target, LimbId limb) {
  Aim(shooter, target, limb);
  Step();
  // A step can change or remove entities, so the weapon is looked up through the handle in each
  // round instead of keeping a pointer across steps.
  const EntityHandle handle(&shooter);
  bool has_fired = false;
  EventLog shots(EventId::WeaponShotFired);
  // Shots of other fighters reach this log too, hence the comparison of addresses. The |= keeps an
  // earlier shot of the shooter from being overwritten by a later one of somebody else in the same
  // step.
  shots.OnSent = [&](Entity& entity) { has_fired |= &entity == &shooter; };
  int step = 0;
  while (!has_fired) {
    auto* weapon = handle.Find<WeaponSimComponent>();
    // The counter allows 200 rounds with a step each, and the 201st check throws. A shot in the
    // last of these steps still counts, because the loop condition is tested first. A missing
    // weapon throws at once, so a test fails instead of hanging.
    if (!weapon || ++step > 200) throw Exception("The weapon does not fire");
    // A weapon that charges is released when its charge is full; one that is idle and cooled down
    // is triggered. When neither case holds, as during an attack or a cooldown, the round just
    // lets time pass.
    if (weapon->IsChargingUp() && weapon->GetChargePct() >= 1) {
      weapon->OnWeaponReleased();
    } else if (!weapon->IsAttacking() && weapon->IsCooledDown()) {
      weapon->OnTriggerWeapon();
    }
    Step();
  }
  // Lets go of the trigger after the shot. The weapon is looked up again, since the last step may
  // have removed it.
  if (auto* weapon = handle.Find<WeaponSimComponent>()) weapon->OnWeaponReleased();
}

// The entity must have a HealthSimComponent.
int TestWorld::GetHealth(const Entity& entity) {
  return entity.Get<HealthSimComponent>()->GetCurrentHealth();
}

}  // namespace Vantor
