#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "core/vantor.h"
#include "ui/framework/elements.h"

namespace Vantor {

class TemplateAbilityCharacterInfoElements;
class TemplateCharacterAbilityCardElements;
class TemplateIconStatusElements;

/// A hero's ability slot, as it was when this was created.
struct UpgradeSlotModel {
  UpgradeSlotModel(std::string_view character_uid, int index);

  std::string CharacterUid;
  int Index;
  /// Empty if the hero has no such slot.
  std::string SlotUid;
  /// 0 while the hero is not owned.
  int Tier = 0;
  int UnlockLevel = 0;
  bool IsUnlocked = false;
  /// The tier has reached the hero's level, which is its limit.
  bool IsAtCurrentLevelMax = false;
  bool IsAtMaxLevel = false;
  /// The hero's level allows the next tier, and the player has an item for it. Ignores the price.
  bool IsUpgradeReady = false;

  int GetNextTier() const { return Tier + 1; }
};

/// Fills the card of an ability, and the panel that describes the ability.
namespace CharacterAbilitySlotWrapper {

using BuffIconTemplate = TemplateLoader<TemplateIconStatusElements>;

/// `use_current_tier`: whether an unlocked slot below the highest tier shows its tier or the next.
void Setup(const TemplateCharacterAbilityCardElements& card, const UpgradeSlotModel& slot,
           bool use_current_tier, std::function<void()> on_click,
           const BuffIconTemplate& buff_icons);
void Setup(const TemplateAbilityCharacterInfoElements& panel, std::string_view slot_uid, int level,
           const BuffIconTemplate& buff_icons);
/// The list is hidden for a slot without buffs.
void SetupBuffs(IListBox& list, std::string_view slot_uid, const BuffIconTemplate& buff_icons);
/// Triggers the icons' animation. Repeat this after the list was inactive, which resets animators.
void ShowBuffIcons(const IListBox& list);

}  // namespace CharacterAbilitySlotWrapper

}  // namespace Vantor
