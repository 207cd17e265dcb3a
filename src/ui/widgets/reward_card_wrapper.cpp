#include "ui/widgets/reward_card_wrapper.h"

#include <algorithm>
#include <utility>

#include "content/lang.h"
#include "content/string_id.h"
#include "core/host/service.h"
#include "game/game_service.h"
#include "player_meta/character_data_utils.h"
#include "player_meta/player_meta_utils.h"
#include "player_model/context/game_constants.h"
#include "player_model/model/loot.h"
#include "ui/widgets/item_client_utils.h"
#include "ui/widgets/string_format_utils.h"
#include "ui/widgets/ui_utils.h"

namespace Vantor {

namespace {

constexpr std::string_view kAnimIsReady = "isReady";
constexpr std::string_view kAnimIsLocked = "isLocked";
constexpr std::string_view kAnimIsUnlocked = "isUnlocked";
constexpr std::string_view kAnimResetShow = "resetShow";
constexpr std::string_view kAnimBoolIsUnlockedVfx = "isUnlockedVFX";

ElementPoolManager& GetPools() { return *GameService::Get().ElementPoolManager; }

std::string GetText(std::string_view id, const auto&... arguments) {
  return Service::GetLang().Get(id, arguments...);
}

}  // namespace

RewardCardWrapper::RewardCardWrapper(const TemplateRewardCardElements& card,
                                     std::string_view item_uid, int32_t quantity,
                                     std::function<void()> on_unlocked)
    : card_(card),
      item_uid_(item_uid),
      quantity_(quantity),
      on_unlocked_(std::move(on_unlocked)),
      datatape_(GetPools().TemplateCharacterDatatapeElementsPool),
      squad_portrait_(GetPools().TemplateSquadPortraitElementsPool),
      meter_item_(GetPools().TemplateMeterCharElementsPool),
      unlock_vfx_(GetPools().VfxBtnRankUpCardElementsPool) {
  Refresh();
}

RewardCardWrapper::~RewardCardWrapper() {
  IElement& animator = card_.GetRewardCardElement();
  for (const std::string_view trigger : {kAnimIsReady, kAnimIsLocked, kAnimIsUnlocked}) {
    animator.ResetAnimatorTrigger(trigger);
  }
  animator.SetAnimatorTrigger(kAnimResetShow);
}

void RewardCardWrapper::Refresh() {
  card_.GetRewardCardButton().OnClick = nullptr;
  card_.GetReadyImage().SetVisible(false);
  card_.GetReadyLabel().SetVisible(false);
  card_.GetMaxRankLabel().SetVisible(false);
  card_.GetMeterElement().SetVisible(false);
  card_.GetRewardItemCountLabel().SetVisible(true);
  card_.GetRewardItemCountLabel().SetText(StringFormatUtils::FormatAmount(quantity_));
  ItemClientUtils::SetItemSprites(datatape_.PutInto(card_.GetRewardDatatapeElement()),
                                  card_.GetRewardDatatapeElement(), &card_.GetRewardItemImage(),
                                  item_uid_);
  const bool is_squad =
      ItemClientUtils::IsOfType(item_uid_, TarvoShared::GameConstants::ITEM_TYPE_SQUAD);
  card_.GetRewardSquadElement().SetVisible(is_squad);
  if (is_squad) ShowSquad();

  meter_.reset();
  unlock_vfx_.Return();
  if (use_ == Use::Unlock) {
    card_.GetRewardCardElement().SetAnimatorBool(kAnimBoolIsUnlockedVfx, false);
  }
  use_ = Use::None;
  character_uid_ = ItemClientUtils::GetCharacterUid(item_uid_);
  card_.GetRewardItemLine2Label().SetVisible(!character_uid_.empty());
  if (character_uid_.empty()) {
    card_.GetRewardItemLabel().SetText(GetText(item_uid_));
  } else {
    card_.GetRewardItemLabel().SetText(GetText("name_" + character_uid_));
    card_.GetRewardItemLine2Label().SetText(GetText("description_" + character_uid_));
    if (ItemClientUtils::IsOfType(item_uid_, TarvoShared::GameConstants::ITEM_TYPE_SHARD)) {
      ShowShards();
    }
  }
  card_.GetRewardTopBgImage().SetVisible(use_ == Use::Unlock);
}

void RewardCardWrapper::ShowSquad() {
  card_.GetRewardItemImage().SetVisible(false);
  UIUtils::SetSprite(
      ItemClientUtils::GetItemIcon(item_uid_),
      squad_portrait_.PutInto(card_.GetRewardSquadElement()).GetSquadPortraitImage());
}

void RewardCardWrapper::ShowShards() {
  int32_t shards = 0;
  int32_t required = 0;
  if (const auto owned = PlayerMetaUtils::GetCharacterDataIfUnlocked(character_uid_)) {
    if (CharacterDataUtils::CanRankUp(owned.get(), shards, required)) use_ = Use::RankUp;
    if (required < 0) {
      card_.GetMaxRankLabel().SetVisible(true);
      card_.GetMaxRankLabel().SetText(GetText(StringId::MAXIMUM_RANK));
      return card_.GetRewardItemCountLabel().SetVisible(false);
    }
  } else {
    const bool can_unlock = CharacterDataUtils::CanUnlock(character_uid_, shards, required);
    use_ = can_unlock ? Use::Unlock : Use::Locked;
  }
  ShowMeter(shards, required);

  card_.GetReadyLabel().SetVisible(use_ == Use::Unlock || use_ == Use::RankUp);
  if (use_ == Use::RankUp) card_.GetReadyLabel().SetText(GetText(StringId::UPGRADE));
  if (use_ != Use::Unlock) return;
  card_.GetReadyLabel().SetText(GetText(StringId::UNLOCKED));
  unlock_vfx_.PutInto(card_.GetVfxUnlockElement());
  card_.GetRewardCardButton().OnClick = lifetime_.Bind([this] { OnUnlockClicked(); });
}

void RewardCardWrapper::ShowMeter(int32_t shards, int32_t required) {
  // The player may already have spent some of the new shards.
  const int32_t before = std::max(shards - quantity_, 0);
  is_meter_starting_full_ = before >= required;
  is_meter_ending_full_ = shards >= required;
  card_.GetMeterElement().SetVisible(true);
  meter_.emplace(meter_item_.PutInto(card_.GetMeterElement()), card_.GetMeterElement(),
                 DatatapeProgressWrapper::Amounts{before, shards, required},
                 [this] { ShowUse(is_meter_ending_full_); });
  meter_->OnReady(/*skip_fill_animation=*/is_meter_starting_full_);
}

void RewardCardWrapper::ShowAnimation(std::string_view trigger) {
  card_.GetRewardCardElement().SetAnimatorTrigger(trigger);
  ShowUse(is_meter_starting_full_);
}

void RewardCardWrapper::ShowUse(bool is_meter_full) {
  IElement& animator = card_.GetRewardCardElement();
  if (use_ == Use::Locked) return animator.SetAnimatorTrigger(kAnimIsLocked);
  if (!is_meter_full) return;
  if (use_ == Use::Unlock) {
    card_.GetMeterElement().SetVisible(false);
    card_.GetReadyImage().SetVisible(true);
    animator.SetAnimatorBool(kAnimBoolIsUnlockedVfx, true);
    animator.SetAnimatorTrigger(kAnimIsUnlocked);
  } else if (use_ == Use::RankUp) {
    animator.SetAnimatorTrigger(kAnimIsReady);
  }
}

void RewardCardWrapper::ToggleVfx(bool visible) const {
  if (use_ == Use::Unlock) {
    card_.GetRewardCardElement().SetAnimatorBool(kAnimBoolIsUnlockedVfx, visible);
  }
  if (meter_) meter_->ToggleVfx(visible);
}

std::shared_ptr<UiSequence> RewardCardWrapper::GetSequence() const {
  return meter_ ? meter_->GetSequence() : nullptr;
}

void RewardCardWrapper::OnUnlockClicked() {
  // A second click must not unlock the hero twice. The callback may destroy this card.
  card_.GetRewardCardButton().OnClick = nullptr;
  const auto on_unlocked = on_unlocked_;
  const std::string character = character_uid_;
  if (!PlayerMetaUtils::UnlockCharacter(character)) return Refresh();
  if (on_unlocked) on_unlocked();
}

void RewardCardList::Show(std::span<const std::shared_ptr<const TarvoShared::Loot>> rewards,
                          const std::function<void()>& on_unlocked) {
  Clear();
  for (const auto& reward : rewards) {
    const std::string_view uid = TarvoShared::View(reward->Uid);
    TemplateRewardCardElements& item =
        *items_.emplace_back(GetPools().TemplateRewardCardElementsPool.GetFromPool());
    list_->AddItem(item, std::string(uid) + std::to_string(reward->Quantity));
    cards_.push_back(std::make_unique<RewardCardWrapper>(item, uid, reward->Quantity, on_unlocked));
  }
}

void RewardCardList::Clear() {
  cards_.clear();
  for (TemplateRewardCardElements* item : std::exchange(items_, {})) {
    if (list_) list_->RemoveItem(*item, /*destroy=*/false);
    GetPools().TemplateRewardCardElementsPool.ReturnToPool(item);
  }
}

UiStep RewardCardList::GetMeters() const {
  std::vector<UiStep> meters;
  for (const auto& card : cards_) {
    if (const auto meter = card->GetSequence()) meters.push_back(meter);
  }
  return meters.empty() ? nullptr : std::make_shared<UiSequenceGroup>(std::move(meters));
}

}  // namespace Vantor
