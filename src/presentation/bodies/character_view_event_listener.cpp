/*
 * Connects character events of the client to models, timelines, sounds and effects. A created
 * character starts the load of its kind and joins a waiting list, from which the frame observer
 * gives one character its model per frame. Activation then only shows or hides that model, and
 * destruction returns it to the pool. The remaining events are answered from columns of the
 * character's row.
 */
#include "presentation/bodies/character_view_event_listener.h"

#include <algorithm>

#include "combat/buffs/buff.h"
#include "combat/buffs/buff_events.h"
#include "combat/buffs/buff_info.h"
#include "combat/buffs/buff_sim_component.h"
#include "combat/timelines/timeline_sim_manager.h"
#include "content/content_database.h"
#include "content/schema/characters_sheets.h"
#include "core/host/view.h"
#include "core/time/view_time_engine.h"
#include "entities/characters/character_component.h"
#include "entities/entity_create_info.h"
#include "game/game_service.h"
#include "presentation/bodies/character_set_up_tear_down_utils.h"
#include "presentation/timelines/view_actions.h"
#include "teams/character_utils.h"

namespace Vantor {
namespace {

const std::string& GetKind(const Entity& character) {
  return character.Get<CharacterComponent>()->CharacterUid;
}

// An inactive character plays no timeline; sounds have no such condition.
void PlayTimeline(Entity& entity, std::string_view uid) {
  if (CharacterUtils::IsCharacterActive(entity)) {
    GameService::GetSim().TimelineManager->TriggerTimelineAction(entity, uid);
  }
}

void PlaySound(Entity& entity, std::string_view uid) { ActionAudio::Trigger(entity, uid); }

/// Shows the buffs' effects when a character enters the battle: they were removed when it left, and
/// buffs that it got while inactive haven't shown any.
void ShowBuffs(Entity& entity) {
  const auto* buffs = entity.Get<BuffSimComponent>();
  if (!buffs || !CharacterUtils::IsViewInitialized(entity)) return;
  for (const auto& buff : buffs->GetBuffs()) {
    const std::string_view effect = buff->GetInfo().SpawnVfx;
    if (buff->IsActive() && !effect.empty()) ActionVFX::Trigger(entity, effect);
  }
}

}  // namespace

CharacterViewEventListener::CharacterViewEventListener() {
  events_.OnClient(EventId::CharacterCreated, [this](const EntityCreateInfo& info) {
    // With 0 copies this only starts the load; the model is made or reused when the character's
    // turn comes.
    pools_.Preload(info.Uid, 0);
    delayed_character_setups_.emplace_back(info.Entity);
  });
  events_.OnClient(EventId::CharacterDestroyed,
                   [this](Entity& entity) { OnCharacterDestroyed(entity); });
  events_.OnClient(EventId::CharacterActivated, [](Entity& entity) {
    // If the model isn't there yet, both calls do nothing, and `InitializeComponents` later reads
    // the active state itself.
    CharacterSetUpTearDownUtils::SetShown(entity, true);
    ShowBuffs(entity);
  });
  events_.OnClient(EventId::CharacterDeactivated,
                   [](Entity& entity) { CharacterSetUpTearDownUtils::SetShown(entity, false); });
  events_.OnClient(EventId::BuffUpdated, OnBuffUpdated);

  using Columns = CharactersColumnId;
  // Runs at the end of `InitializeComponents`, so for a character that is inactive at that moment
  // nothing is played.
  React(EventId::CharacterViewLoaded, Columns::OnActiveTimeline, PlayTimeline);
  React(EventId::FootHitGround, Columns::OnFootstepTimeline, PlayTimeline);
  React(EventId::DeathAnimationTriggered, Columns::OnDeathTimeline, PlayTimeline);
  React(EventId::NodeMovementOrderIssued, Columns::OnAmbientMoveAudioEvt, PlaySound);
  React(EventId::MovementStopped, Columns::OnAmbientHaltAudioEvt, PlaySound);
  Service::GetView().GetViewTime().RegisterFrameTimeObserver(this);
}

CharacterViewEventListener::~CharacterViewEventListener() {
  Service::GetView().GetViewTime().UnregisterFrameTimeObserver(this);
}

// The uid is looked up at each event from the character's current kind. Entities that aren't
// characters are passed over, since `GetKind` needs the component.
void CharacterViewEventListener::React(EventId id, Column column,
                                       void (*play)(Entity&, std::string_view)) {
  events_.OnClient(id, [column, play](Entity& entity) {
    if (!entity.Has<CharacterComponent>()) return;
    const std::string_view uid =
        Service::GetContentDatabase().GetString(GetKind(entity), column, "");
    if (!uid.empty()) play(entity, uid);
  });
}

void CharacterViewEventListener::OnViewFrameTime(float) {
  // Takes the oldest character whose kind is loaded, so a slow load doesn't hold up the others. If
  // A is still loading while B and C are ready, B gets its model in this frame, and A comes before
  // C in the next if it has loaded by then.
  const auto next = std::find_if(delayed_character_setups_.begin(), delayed_character_setups_.end(),
                                 [this](const EntityHandle& waiting) {
                                   return waiting && pools_.IsLoaded(GetKind(*waiting.Get()));
                                 });
  if (next == delayed_character_setups_.end()) return;
  Entity& entity = *next->Get();
  // Must come before the set-up, which sends an event whose listeners could change the list.
  // `entity` refers to the entity itself and not to the list, so it stays usable.
  delayed_character_setups_.erase(next);
  CharacterSetUpTearDownUtils::InitializeComponents(entity, pools_.Take(GetKind(entity)));
}

void CharacterViewEventListener::OnCharacterDestroyed(Entity& entity) {
  // A character destroyed while waiting has no model to return, but must not get one later.
  std::erase_if(delayed_character_setups_,
                [&](const EntityHandle& waiting) { return waiting.Get() == &entity; });
  if (const Ref<SceneObject> model = CharacterSetUpTearDownUtils::TearDownCharacter(entity)) {
    // The kind is read from `CharacterComponent`, which tearing down the view leaves attached. Its
    // pool exists since the character was created.
    pools_.Return(GetKind(entity), model);
  }
}

void CharacterViewEventListener::OnBuffUpdated(const BuffUpdateInfo& update) {
  if (!update.Target || !CharacterUtils::IsCharacterActive(*update.Target)) return;
  // No stacks left means that the buff has ended. An update that neither ends it nor adds a stack,
  // such as going from 3 stacks to 2, shows nothing.
  const std::string_view effect = update.NumStacks == 0    ? update.Info->KillVfx
                                  : update.HasAddedStack() ? update.Info->SpawnVfx
                                                           : std::string_view();
  if (!effect.empty()) ActionVFX::Trigger(*update.Target, effect);
}

}  // namespace Vantor
