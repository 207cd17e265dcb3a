/*
 * Fills a character from its content row and answers questions about it from three sources: the
 * copied fields, the row itself, and the entity's groups for the teams. `Initialize` needs the
 * component to be attached, and it leaves the player's fields and `is_player_` to other callers.
 */
#include "entities/characters/character_component.h"

#include "content/configs/constants.h"
#include "content/content_database.h"
#include "content/schema/characters_sheets.h"
#include "content/schema/combat_sheets.h"
#include "core/host/service.h"
#include "core/logging/debug.h"
#include "core/utils/string_utils.h"
#include "entities/characters/group_component.h"
#include "entities/state_hash.h"
#include "game/game_service.h"
#include "script/script_component.h"
#include "script/script_sim_loader.h"

namespace Vantor {
namespace {

// The team's letter is the last character of the first group with the prefix: "faction_x" and
// "team_b" give 'b'.
char FindTeam(const StringSet& groups) {
  for (const std::string& group : groups.GetItems()) {
    if (group.starts_with(Constants::TEAM_PREFIX)) return group.back();
  }
  return Constants::TEAM_INVALID;
}

}  // namespace

void CharacterComponent::Initialize(std::string_view character_uid) {
  const Row& row = Service::GetContentDatabase().GetRow(SheetId::Characters, character_uid);
  using Columns = CharactersColumnId;
  CharacterUid = character_uid;
  CharacterType =
      StringUtils::ParseEnum<Vantor::CharacterType>(row.GetString(Columns::CharacterType, ""));
  UsesCover = row.GetBool(Columns::UsesCover);
  CrouchWhenRunning = CharacterType == Vantor::CharacterType::Humanoid;
  const std::string_view cover_script = Service::GetContentDatabase().GetString(
      row.GetString(Columns::CoverAbilityId, ""), AbilitiesColumnId::AbilityScript, "");
  // Without a script loader the character simply gets no cover script. With one, the script is
  // loaded but not started.
  if (!cover_script.empty() && GameService::GetSim().ScriptLoader) {
    GameService::GetSim().ScriptLoader->LoadScript(*GetAttachedEntity(), ScriptId::ABILITY_COVER,
                                                   cover_script, /*starts_at_once=*/false);
  }
}

// Looks the row up by uid on each call, so no reference to content is kept in the component.
const Row& CharacterComponent::RowOf(const Entity& entity) {
  const auto* character = entity.Get<CharacterComponent>();
  return character
             ? Service::GetContentDatabase().GetRow(SheetId::Characters, character->CharacterUid)
             : Row::GetMissing();
}

bool CharacterComponent::IsGiant() const {
  return RowOf(*GetAttachedEntity()).GetFloat(CharactersColumnId::HitRateSizeModifier) > 0;
}

bool CharacterComponent::HasForceSeekTargetSet() const {
  return RowOf(*GetAttachedEntity()).GetBool(CharactersColumnId::ForceSeekTarget);
}

bool CharacterComponent::IsPlayer() const {
  // An unset value is reported but still answered with false, so a missing `SetIsPlayer` shows up
  // in the log rather than as a crash.
  if (!is_player_) Debug::LogErrorFormat("IsPlayer has not been set yet uid:{0}", CharacterUid);
  return is_player_.value_or(false);
}

char CharacterComponent::GetTeam() const {
  const auto* groups = GetAttachedEntity()->Get<GroupComponent>();
  return groups ? FindTeam(groups->GetMemberships()) : Constants::TEAM_INVALID;
}

char CharacterComponent::GetEnemyTeam() const {
  const auto* groups = GetAttachedEntity()->Get<GroupComponent>();
  return groups ? FindTeam(groups->GetEnemies()) : Constants::TEAM_INVALID;
}

bool CharacterComponent::IsOnSameTagTeam(const Entity& other) const {
  const auto* character = other.Get<CharacterComponent>();
  // Without the check for 0 or more, two characters without a player would match, since both have
  // -1.
  return PlayerNumber >= 0 && character && character->PlayerNumber == PlayerNumber;
}

void CharacterComponent::OnDetached(Entity&) {
  // The cast assigns only the `CharacterInfo` part. The private fields are outside it and are
  // reset one by one, so a new one must be added below.
  static_cast<CharacterInfo&>(*this) = {};
  is_active_ = true;
  is_player_.reset();
  is_despawned_ = false;
}

void CharacterComponent::AddState(StateHash& hash) const {
  // Names, the icon and `Data` are left out, so a difference in them does not change the hash.
  hash.Add(CharacterUid, SpawnerUid, CharacterType, UsesCover, CrouchWhenRunning, is_active_,
           PlayerNumber, PlayerId, is_player_, is_despawned_);
}

}  // namespace Vantor
