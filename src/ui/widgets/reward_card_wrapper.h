#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "platform/system/lifetime.h"
#include "ui/widgets/element_pool_manager.h"
#include "ui/widgets/progress_meters.h"

namespace Vantor {

namespace TarvoShared {
struct Loot;
}

/// The card of a reward that the player has just got. For a hero's shards, it shows the progress
/// towards the next rank; if there are enough to unlock the hero, a click on the card does so.
class RewardCardWrapper {
 public:
  // Triggers for `ShowAnimation`.
  static constexpr const char* ANIM_ITEM_SHOW_LEFT = "showLeft";
  static constexpr const char* ANIM_ITEM_SHOW_MIDDLE = "showMiddle";
  static constexpr const char* ANIM_ITEM_SHOW_RIGHT = "showRight";

  /// `on_unlocked` is called after the player has unlocked a hero with the card.
  RewardCardWrapper(const TemplateRewardCardElements& card, std::string_view item_uid,
                    int32_t quantity, std::function<void()> on_unlocked);
  RewardCardWrapper(const RewardCardWrapper&) = delete;
  RewardCardWrapper& operator=(const RewardCardWrapper&) = delete;
  /// Leaves the card hidden.
  ~RewardCardWrapper();

  /// Call it when the player's inventory has changed.
  void Refresh();
  /// Shows the card, which is hidden until then.
  void ShowAnimation(std::string_view trigger);
  void ToggleVfx(bool visible) const;
  /// The animation of the card's meter, which the owner must play; null without a meter.
  std::shared_ptr<UiSequence> GetSequence() const;

 private:
  enum class Use { None, Locked, Unlock, RankUp };

  void ShowSquad();
  void ShowShards();
  void ShowMeter(int32_t shards, int32_t required);
  void ShowUse(bool is_meter_full);
  void OnUnlockClicked();

  const TemplateRewardCardElements& card_;
  const std::string item_uid_;
  const int32_t quantity_;
  const std::function<void()> on_unlocked_;
  std::string character_uid_;
  /// What the player can do with the hero's shards now.
  Use use_ = Use::None;
  bool is_meter_starting_full_ = false;
  bool is_meter_ending_full_ = false;

  BorrowedItem<TemplateCharacterDatatapeElements> datatape_;
  BorrowedItem<TemplateSquadPortraitElements> squad_portrait_;
  BorrowedItem<TemplateMeterCharElements> meter_item_;
  BorrowedItem<VfxBtnRankUpCardElements> unlock_vfx_;
  std::optional<DatatapeProgressWrapper> meter_;
  Lifetime lifetime_;
};

/// Shows several rewards as cards in a list.
class RewardCardList {
 public:
  explicit RewardCardList(IListBox& list) : list_(&list) {}
  RewardCardList(const RewardCardList&) = delete;
  RewardCardList& operator=(const RewardCardList&) = delete;
  ~RewardCardList() { Clear(); }

  /// Replaces the current cards.
  void Show(std::span<const std::shared_ptr<const TarvoShared::Loot>> rewards,
            const std::function<void()>& on_unlocked);
  void Clear();

  int GetCount() const { return static_cast<int>(cards_.size()); }
  RewardCardWrapper& GetCard(int index) const { return *cards_[index]; }
  /// Animates all meters at once; null if there are none.
  UiStep GetMeters() const;

 private:
  const Ref<IListBox> list_;
  std::vector<TemplateRewardCardElements*> items_;
  std::vector<std::unique_ptr<RewardCardWrapper>> cards_;
};

}  // namespace Vantor
