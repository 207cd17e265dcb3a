#include "screens/shop/chest_redeem_screen.h"

#include <utility>

#include "analytics/analytics.h"
#include "content/content_database.h"
#include "content/schema/actions_sheets.h"
#include "content/schema/economy_sheets.h"
#include "core/logging/debug.h"
#include "game/game_service.h"
#include "player_meta/player_meta_utils.h"
#include "player_model/context/game_constants.h"
#include "ui/widgets/store_utils.h"
#include "ui/widgets/ui_utils.h"

namespace Vantor {

namespace {

using TarvoShared::ConstantUtils::Get;
using TarvoShared::ConstantUtils::GetSeconds;
namespace GameConstants = TarvoShared::GameConstants;

constexpr const char* kCrateOpenVfxRig = "vfx_ui_crate_rig";
constexpr const char* kCrateOpenLightPackId = "lp_crate_unlock_screen";
constexpr int kRowItemThreshold = 5;
constexpr float kItemRevealDelaySeconds = 0.1F;
constexpr float kItemProgressAnimateDelaySeconds = 0.5F;
/// A click that was meant for the last screen buys nothing.
constexpr float kTooEarlyToClickTime = 0.5F;
/// What has faded out this far does not answer.
constexpr float kLeastAlphaToClick = 0.25F;

}  // namespace

std::vector<std::vector<CardReveal>> GetRevealOrder(int card_count, int row_count) {
  const int length = (card_count + row_count - 1) / row_count;
  std::vector<std::vector<CardReveal>> steps;
  for (int left = (length - 1) / 2, right = length / 2; left >= 0; left--, right++) {
    std::vector<CardReveal>& step = steps.emplace_back();
    for (int first = 0; first < card_count; first += length) {
      if (left == right) {
        step.push_back({first + left, RewardCardWrapper::ANIM_ITEM_SHOW_MIDDLE});
      } else {
        step.push_back({first + left, RewardCardWrapper::ANIM_ITEM_SHOW_LEFT});
        step.push_back({first + right, RewardCardWrapper::ANIM_ITEM_SHOW_RIGHT});
      }
    }
    std::erase_if(step, [&](const CardReveal& card) { return card.Index >= card_count; });
  }
  return steps;
}

ChestRedeemScreen::ChestRedeemScreen() : scene_(kCrateOpenVfxRig, [this] { OnCrateStarted(); }) {
  covers_screens_ = true;
}

void ChestRedeemScreen::Setup(const ChestRedeemEventInfo& info) {
  if (!info.PurchasedItem) return Debug::LogError("Chest Redeem with null purchasedItem");
  info_ = info;
  crate_uid_ = info.PurchasedItem->ItemUid;
  is_waiting_ = true;
  if (!IsInstantiated() || !IsVisible()) return;
  if (!info.IsBuyingAgain) return StartOpening();
  HideCrateOpenedElements();
  AnimationsCleanUp();
  scene_.ResetCrateVfx();
  next_step_.Start(GetSeconds(GameConstants::CHEST_OPEN_ANIMATION_RESET_DELAY_MS),
                   [this] { StartOpening(); });
}

void ChestRedeemScreen::SetupForAlliance(const AllianceCrateRedeemEventInfo& info) {
  ChestRedeemEventInfo crate;
  auto item = std::make_shared<TarvoShared::StorePurchasable>();
  item->ItemUid = info.CrateUid;
  crate.PurchasedItem = std::move(item);
  crate.Loot = info.Loot;
  crate.OnContinue = info.OnContinue;
  Setup(crate);
}

void ChestRedeemScreen::OnGameScreenLoaded() {
  const RewardResultsElements& elements = GetElements();
  cards_.emplace(elements.GetRewardsListBox());
  elements.GetTitleRewardLabel().SetText(GetText(StringId::CRATE_COLLECTED));
  BtnTemplatePrimaryElements& next = elements.GetBtnContinueTemplate().GetInstance();
  GetMappedElements()->AddScriptableElement("continueButton", &next.GetPrimaryButton());
  AddTemplateItemMapping(next, "continueBtn");
  AddTemplateItemMapping(elements.GetBtnBuy1Template().GetInstance(), "buyAgain");
  AddTemplateItemMapping(elements.GetBtnBuy10Template().GetInstance(), "buyPack");
}

void ChestRedeemScreen::OnGameScreenUnloaded() {
  AnimationsCleanUp();
  scene_.CleanUpCrateVfx();
  input_lock_.End();
}

void ChestRedeemScreen::OnVisibilityChanged() {
  is_lightpack_loaded_ = false;
  is_crate_loaded_ = false;
  if (!IsVisible()) {
    frames_.Stop();
    next_step_.Stop();
    light_pack_ = {};
    return;
  }
  visible_time_ = 0;
  frames_.Start([this](float dt) {
    visible_time_ += dt;
    meters_.OnUpdate(dt);
  });
  LoadLighting();
  if (is_waiting_) return StartOpening();
  // Back from a hero who was won by one of the cards.
  for (int i = 0; i < cards_->GetCount(); i++) cards_->GetCard(i).Refresh();
  UpdateInStockState();
  GetElements().GetRewardResultsElement().SetAnimatorTrigger("idle");
  ShowItems();
}

void ChestRedeemScreen::StartOpening() {
  const RewardResultsElements& elements = GetElements();
  is_waiting_ = false;
  is_opening_ = true;
  elements.GetChestLabel().SetText(StoreUtils::GetItemName(*info_.PurchasedItem));
  HideCrateOpenedElements();
  AnimationsCleanUp();
  const int count = static_cast<int>(info_.Loot.size());
  const int rows = count < kRowItemThreshold ? 1 : 2;
  elements.GetRewardsListBox().SetFixedRowCount(rows);
  cards_->Show(info_.Loot, {});
  elements.GetRewardsListBox().ScrollTo(0.5F, 0);
  reveals_ = GetRevealOrder(count, rows);
  UpdateInStockState();
  elements.GetRewardResultsElement().SetAnimatorTrigger("show");
  elements.GetBgElement().SetVisible(!scene_.IsSeen());
  input_lock_ = UIUtils::LockUiInput();
  scene_.AddCrateVfxElement(GetCrateVfx());
}

void ChestRedeemScreen::HideCrateOpenedElements() const {
  const RewardResultsElements& elements = GetElements();
  elements.GetGrdRewardsElement().SetAlpha(0);
  elements.GetBtnContinueTemplate().SetVisible(false);
  elements.GetBtnBuy1Template().SetVisible(false);
  elements.GetBtnBuy10Template().SetVisible(false);
  elements.GetGrdBuyAgainLabelsElement().SetVisible(false);
}

std::string_view ChestRedeemScreen::GetCrateVfx() const {
  const ContentDatabase& content = Service::GetContentDatabase();
  const std::string_view vfx = content.GetString(crate_uid_, InventoryItemsColumnId::UiVfxUid, "");
  return content.GetString(vfx.empty() ? Get(GameConstants::CHEST_DEFAULT_VFX) : vfx,
                           UiVfxColumnId::AssetName, "");
}

void ChestRedeemScreen::LoadLighting() {
  const auto on_done = [this](const Ref<SceneGIData>& pack) {
    if (pack) {
      GameService::GetView().RenderingManager->ApplyLightPack(pack);
    } else {
      Debug::LogError("Light Pack failed to load");
    }
    is_lightpack_loaded_ = true;
    CheckIfLoaded();
  };
  const std::string_view name = RenderingManager::GetLightPackName(kCrateOpenLightPackId);
  light_pack_ = GameService::GetView().RenderingManager->LoadLightPack(name, on_done);
}

void ChestRedeemScreen::OnCrateStarted() {
  input_lock_.End();
  GetElements().GetBgElement().SetVisible(!scene_.IsSeen());
  next_step_.Start(GetSeconds(GameConstants::CHEST_OPEN_ANIMATION_SHOW_ITEM_DELAY_MS),
                   [this] { ShowItems(); });
  SendClientEvent(EventId::CrateOpeningAnimationStarted);
  is_crate_loaded_ = true;
  CheckIfLoaded();
}

void ChestRedeemScreen::CheckIfLoaded() const {
  if (!is_lightpack_loaded_ || !is_crate_loaded_) return;
  Analytics::EndRegionDelayed(ProfilerRegionId::ShopItemPurchaseLoad);
  SendClientEvent(EventId::ChestRedeemScreenLoaded);
}

void ChestRedeemScreen::ShowItems() {
  const RewardResultsElements& elements = GetElements();
  elements.GetBtnContinueTemplate().SetVisible(true);
  elements.GetGrdRewardsElement().SetAlpha(1);
  // A newcomer is not to spend what the tutorial has given him.
  if (PlayerMetaUtils::HasCompletedFue()) {
    const bool sells_pack = info_.IsPackInStock && GetPackQuantity() > 0;
    elements.GetGrdBuyAgainLabelsElement().SetVisible(true);
    elements.GetBtnBuy1Template().SetVisible(info_.IsInStock);
    elements.GetBuyAgainSingleLabel().SetVisible(info_.IsInStock);
    elements.GetBtnBuy10Template().SetVisible(sells_pack);
    elements.GetBuyAgainMultipleLabel().SetVisible(sells_pack);
  }
  next_reveal_ = 0;
  next_step_.Start(kItemRevealDelaySeconds, [this] { RevealNextCards(); });
}

void ChestRedeemScreen::RevealNextCards() {
  if (next_reveal_ < reveals_.size()) {
    for (const CardReveal& card : reveals_[next_reveal_++]) {
      cards_->GetCard(card.Index).ShowAnimation(card.Trigger);
    }
  }
  if (next_reveal_ < reveals_.size()) {
    return next_step_.Start(kItemRevealDelaySeconds, [this] { RevealNextCards(); });
  }
  is_opening_ = false;
  next_step_.Start(kItemProgressAnimateDelaySeconds, [this] { AnimateProgressionBars(); });
  AnnounceOpening();
}

void ChestRedeemScreen::AnimateProgressionBars() {
  if (const UiStep meters = cards_->GetMeters()) meters_.Enqueue(meters);
}

void ChestRedeemScreen::AnimationsCleanUp() {
  next_step_.Stop();
  meters_.Clear();
  if (cards_) cards_->Clear();
}

void ChestRedeemScreen::ToggleCardVfx(bool visible) const {
  if (!cards_) return;
  for (int i = 0; i < cards_->GetCount(); i++) cards_->GetCard(i).ToggleVfx(visible);
}

void ChestRedeemScreen::UpdateInStockState() {
  const RewardResultsElements& elements = GetElements();
  SetUpButton(elements.GetBtnContinueTemplate(), GetText(StringId::CONTINUE),
              [this] { Continue(); });
  elements.GetBtnContinueTemplate().SetVisible(!is_opening_);
  if (!info_.IsInStock) return;
  SetupBuyAgainButton(elements.GetBtnBuy1Template(), /*is_pack=*/false);
  elements.GetBuyAgainSingleLabel().SetText(GetText(StringId::STORE_CHEST_BUY_MORE, 1));
  if (!info_.IsPackInStock || GetPackQuantity() == 0) return;
  SetupBuyAgainButton(elements.GetBtnBuy10Template(), /*is_pack=*/true);
  elements.GetBuyAgainMultipleLabel().SetText(
      GetText(StringId::STORE_CHEST_BUY_MORE, GetPackQuantity()));
}

int32_t ChestRedeemScreen::GetPackQuantity() const {
  const auto* item = dynamic_cast<const TarvoShared::StoreItem*>(info_.PurchasableItem.get());
  return item ? std::max(item->PackQuantity, 0) : 0;
}

void ChestRedeemScreen::SetupBuyAgainButton(ITemplate<BtnTemplatePrimarySmallIconElements> slot,
                                            bool is_pack) {
  const auto& item = dynamic_cast<const TarvoShared::StoreItem&>(*info_.PurchasableItem);
  const BtnTemplatePrimarySmallIconElements& button = slot.GetInstance();
  button.GetPrimaryIconLargeButton().OnClick = [this, is_pack] { BuyAgain(is_pack); };
  UIUtils::ShowCost(button.GetPrimaryIconLargeButton(), button.GetBtnLabel(), button.GetIconImage(),
                    item.Currency, is_pack ? item.PackPrice : item.Price);
}

void ChestRedeemScreen::BuyAgain(bool is_pack) {
  const RewardResultsElements& elements = GetElements();
  if (visible_time_ < kTooEarlyToClickTime || !info_.OnBuyAgain ||
      elements.GetGrdBuyAgainBtnsElement().GetAlpha() < kLeastAlphaToClick) {
    return;
  }
  // Nobody buys twice, or leaves while he buys.
  elements.GetBtnBuy1Template().GetInstance().GetPrimaryIconLargeButton().OnClick = nullptr;
  elements.GetBtnBuy10Template().GetInstance().GetPrimaryIconLargeButton().OnClick = nullptr;
  elements.GetBtnContinueTemplate().GetInstance().GetPrimaryButton().OnClick = nullptr;

  ShopPurchaseEventData purchase;
  purchase.Set(info_.PurchasableItem);
  purchase.IsPackPurchase = is_pack;
  purchase.IsBuyingAgain = true;
  purchase.NotEnoughCancelCallback = [self = Ref(this)] {
    if (self) self->UpdateInStockState();
  };
  purchase.NotEnoughGoToStoreCallback = [self = Ref(this)] {
    if (self) self->Continue();
  };
  const auto buy = info_.OnBuyAgain;
  buy(purchase);
}

void ChestRedeemScreen::Continue() {
  const bool is_faded =
      GetElements().GetBtnContinueTemplate().GetElement().GetAlpha() < kLeastAlphaToClick;
  if (is_faded && PlayerMetaUtils::HasCompletedFue()) return;
  AnimationsCleanUp();
  scene_.CleanUpCrateVfx();
  if (const auto on_continue = std::exchange(info_.OnContinue, {})) on_continue();
  SendClientEvent(EventId::ChestRedeemFinished);
}

}  // namespace Vantor
