/*
 * Attaches the view side of a simulated character to a pooled model, and takes it off again so
 * that the model can be reused. `InitializeComponents` copies the simulation's state into view
 * components, then lets `SetShown` decide which systems update them. `TearDownCharacter` goes the
 * opposite way: it hides the character first, then removes the components, and gives up the model
 * last.
 */
#include "presentation/bodies/character_set_up_tear_down_utils.h"

#include "combat/entity_utils.h"
#include "content/content_database.h"
#include "content/lang.h"
#include "content/schema/characters_sheets.h"
#include "entities/asset_components.h"
#include "entities/characters/character_component.h"
#include "entities/characters/model_locator_component.h"
#include "entities/detach_families.h"
#include "entities/entity_ref.h"
#include "entities/movement/location.h"
#include "entities/movement/movement_sim_component.h"
#include "entities/movement/movement_view_component.h"
#include "entities/movement/rotation_components.h"
#include "entities/movement/vertical_motion.h"
#include "game/event_observers.h"
#include "game/game_service.h"
#include "presentation/animation/animation_system.h"
#include "presentation/bodies/melee_views.h"
#include "teams/character_utils.h"

namespace Vantor {
namespace {

/// The view systems that update a character only while it is shown.
constexpr SystemId kSystemsOfTheShown[] = {SystemId::MovementView, SystemId::RotationView,
                                           SystemId::MeleeView, SystemId::Animation};

// Takes position, height and facing from the simulation, so the view starts where the character is
// now, even if it has moved since it was created. The entity must have both its location and
// rotation simulation components.
void PlaceModel(Entity& entity, SceneObject& model) {
  const auto& place = *entity.Get<LocationSimComponent>();
  const Vector3 facing = entity.Get<RotationSimComponent>()->GetCurrentFacingDir();
  auto& location = entity.Attach<LocationViewComponent>();
  location.MoveTo(place.GetGroundPosition());
  location.SetHeightOffset(place.GetHeightOffset());
  entity.Attach<MovementViewComponent>().StopMoving(place.GetGroundPosition());
  entity.Attach<RotationViewComponent>().SetFacing(facing);
  model.SetForward(facing);
}

void NameCharacter(CharacterComponent& character) {
  const Row& row =
      Service::GetContentDatabase().GetRow(SheetId::Characters, character.CharacterUid);
  const std::string_view name_id = row.GetString(CharactersColumnId::DisplayNameStringId, "");
  // The player's name comes first, then the translated display name. If both are missing, the name
  // stays empty.
  character.CharacterName = character.PlayerName;
  if (character.PlayerName.empty() && !name_id.empty()) {
    character.CharacterName = Service::GetLang().Get(name_id);
  }
  character.CombatIcon = row.GetString(CharactersColumnId::CombatIcon, "");
}

}  // namespace

void CharacterSetUpTearDownUtils::InitializeComponents(Entity& entity,
                                                       const Ref<SceneObject>& model) {
  EntityAsset asset;
  asset.Name = model->GetName();
  asset.Object = model;
  entity.Attach<PrimaryAssetComponent>().SetAsset(std::move(asset));
  // `CharacterPools` has put an `EntityRef` on each model, so this one is present. Pointing it at
  // the new entity replaces the link to an earlier owner of a reused model.
  model->Get<EntityRef>()->SetEntity(&entity);
  PlaceModel(entity, *model);
  entity.Attach<ModelLocatorComponent>().UpdateLocators(model);
  // Melee views are attached only beside their simulation counterparts, so those must be in place
  // before this call.
  if (entity.Has<MeleeAttackSimComponent>()) entity.Attach<MeleeAttackViewComponent>();
  if (entity.Has<MeleeDefenseSimComponent>()) entity.Attach<MeleeDefenseViewComponent>();
  if (entity.Has<LevitationSimComponent>()) {
    EntityUtils::AddToViewSystem(SystemId::LevitationView, entity);
  }
  NameCharacter(*entity.Get<CharacterComponent>());

  const Entity* own = GameService::GetView().LocalPlayerCharacter.Get();
  // Friends need no aim assist, since no shot can hit them.
  if (!own || CharacterUtils::IsCharacterAnEnemy(entity, *own)) {
    CharacterUtils::SetUpCharacterAimAssist(entity);
  }
  AnimationEntityFactory::AddCharacterAnimation(entity);
  // Comes after the components are attached, since it enters the character into the systems that
  // update them. The event follows last, so its listeners find a complete character that is
  // already shown or hidden.
  SetShown(entity, CharacterUtils::IsCharacterActive(entity));
  SendClientEvent(EventId::CharacterViewLoaded, entity);
}

Ref<SceneObject> CharacterSetUpTearDownUtils::TearDownCharacter(Entity& entity) {
  if (!CharacterUtils::IsViewInitialized(entity)) return nullptr;
  SetShown(entity, false);
  // `SetShown` doesn't handle these two, so they have to be left here before their components go.
  for (const SystemId id : {SystemId::LevitationView, SystemId::GravityView}) {
    EntityUtils::RemoveFromViewSystem(id, entity);
  }
  DetachFamilies<AimAssistComponent, ModelLocatorComponent, VFXAttachmentComponent,
                 AnimationComponentBase, MovementViewComponent, RotationViewComponent,
                 LocationViewComponent, MeleeAttackViewComponent, MeleeDefenseViewComponent>(
      &entity);
  // The model is taken out of the component before that is detached, because the caller is to
  // reuse it.
  EntityAsset asset = entity.Get<PrimaryAssetComponent>()->TakeAsset();
  entity.Detach<PrimaryAssetComponent>();
  return std::exchange(asset.Object, nullptr);
}

void CharacterSetUpTearDownUtils::SetShown(Entity& entity, bool is_shown) {
  if (!CharacterUtils::IsViewInitialized(entity)) return;
  EntityUtils::GetEntitySceneObject(entity)->SetActive(is_shown);
  for (const SystemId id : kSystemsOfTheShown) {
    // Removing first makes repeated calls harmless: a character that is already shown is not
    // entered twice.
    EntityUtils::RemoveFromViewSystem(id, entity);
    if (is_shown) EntityUtils::AddToViewSystem(id, entity);
  }
  // The health bar runs in a true-time system, so it can't be part of the list above.
  EntityUtils::RemoveFromTrueSystem(SystemId::HealthBarTrue, entity);
  if (is_shown) EntityUtils::AddToTrueSystem(SystemId::HealthBarTrue, entity);
}

}  // namespace Vantor
