#pragma once

#include <string>
#include <string_view>

#include "platform/text/enum_table.h"
#include "player_model/context/model_event_manager.h"

namespace Vantor::TarvoShared {

/// How an account can change. The event's `Uid` is that of the item, character or squad; it is
/// empty for changes of the account itself and of the daily operations.
PELLIX_ENUM(PlayerModelUpdateType, Invalid, ResourceUpdated, UnlockedCharacter, UnlockedSquad,
            RankedUpCharacter, AddedCharacterXP, AddedAccountXP, IncreasedAccountLevel,
            IncreasedCharacterLevel, IncreasedAbilityLevel, CharacterSlotUnlocked,
            RefreshedDailyOperations);

struct PlayerModelUpdatedEvent : ModelEvent {
  static constexpr std::string_view GROUP = "player_model_updated";

  explicit PlayerModelUpdatedEvent(PlayerModelUpdateType type, std::string_view uid = {})
      : Type(type), Uid(uid) {}

  std::string_view GetGroup() const override { return GROUP; }
  bool SaysTheSameAs(const ModelEvent& other) const override;

  PlayerModelUpdateType Type;
  std::string Uid;
};

/// Notifies the listeners when the rule is done, and only once for each type and uid.
void PostUpdate(PlayerModelUpdateType type, std::string_view uid = {});

}  // namespace Vantor::TarvoShared
