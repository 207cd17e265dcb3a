/*
 * Plays the opening of a crate, reveals its cards and then lets the player continue or buy again.
 * `Setup` stores what is to be shown, and the opening starts at once if the screen is visible, or
 * else when it appears. The opening is a routine that waits for the scene and the lighting, while
 * a frame callback updates the meters and takes over if the routine ends early. Two flags steer
 * this: `is_crate_closed_` chooses between the full opening and a short return, and `can_leave_`
 * tells that the buttons have been shown.
 */
#include "screens/shop/chest_redeem_screen.h"

#include <utility>

#include "analytics/analytics.h"
#include "content/content_database.h"
#include "content/schema/actions_sheets.h"
#include "content/schema/economy_sheets.h"
#include "core/logging/debug.h"
#include "game/game_service.h"
#include "platform/scenes/behaviour.h"
#include "player_meta/player_meta_utils.h"
#include "player_model/context/game_constants.h"
#include "player_model/rules/purchase_rules.h"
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
/// Buttons below this opacity ignore clicks, except to continue in the first tutorials.
constexpr float kLeastAlphaToClick = 0.25F;

// Four cards fit into one row; from five on there are two.
int GetRowCount(int card_count) { return card_count < kRowItemThreshold ? 1 : 2; }

}  // namespace

// Gives the order in which cards appear, from the middle of each row outwards, with one step for
// each distance. Seven cards in two rows make rows of 4: the first step shows 1, 2, 5 and 6, the
// second 0, 3 and 4. Five cards make rows of 3 and start with the middle cards 1 and 4. No cards
// give one empty step, because (0 - 1) / 2 is 0. `row_count` must be at least 1.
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
    // The last row can be shorter than the others, so the loop also makes indices past the end,
    // such as 7 with seven cards. They must go, because the caller uses them to fetch cards.
    std::erase_if(step, [&](const CardReveal& card) { return card.Index >= card_count; });
  }
  return steps;
}

ChestRedeemScreen::ChestRedeemScreen() : scene_(kCrateOpenVfxRig) { covers_screens_ = true; }

// Without an item it logs an error and keeps the previous crate. While the screen is already
// visible, as after buying again, no change of visibility follows, so the opening has to be
// started here.
void ChestRedeemScreen::Setup(const ChestRedeemEventInfo& info) {
  if (!info.PurchasedItem) return Debug::LogError("Chest Redeem with null purchasedItem");
  info_ = info;
  is_crate_closed_ = true;
  if (IsInstantiated() && IsVisible()) Play();
}

// Turns an alliance crate into the general form. Just the uid, the loot and the callback are set,
// which is enough for the name, the effect and the cards; the fields for buying again keep their
// defaults.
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

void ChestRedeemScreen::OnGameScreenUnloaded() { Clear(); }

// Hiding drops the routine, the frame callback and the light pack. When the screen appears,
// `LoadLighting` must come before `Play`: it resets `is_lit_`, and the opening would otherwise
// accept the value from an earlier visit.
void ChestRedeemScreen::OnVisibilityChanged() {
  if (!IsVisible()) {
    opening_ = {};
    frames_.Stop();
    light_pack_ = {};
    return;
  }
  reaction_time_.Start();
  frames_.Start([this](float dt) {
    meters_.OnUpdate(dt);
    // An opening that has failed must not keep the player here.
    if (!can_leave_ && !opening_.IsRunning()) SkipOpening();
  });
  LoadLighting();
  Play();
}

// Resets `can_leave_` first, so that the frame callback can tell a failed routine from a finished
// one: a finished one has set it to true in `ShowButtons`.
void ChestRedeemScreen::Play() {
  can_leave_ = false;
  opening_ = OwnedRoutine(Service::GetRoutineFactory().StartRoutine(PlayOpening()));
}

// A closed crate goes through the whole sequence of clearing, filling, loading and waiting; an
// opened one just refreshes its cards. Both ways then reveal the cards, wait and show the buttons.
Routine ChestRedeemScreen::PlayOpening() {
  meters_.Clear();
  UpdateInStockState();
  if (is_crate_closed_) {
    HideCrateOpenedElements();
    cards_->Clear();
    // When buying again, the effect of the last crate is still there and needs time to reset
    // before the next one is added.
    if (info_.IsBuyingAgain) {
      scene_.ResetCrateVfx();
      co_await Seconds(GetSeconds(GameConstants::CHEST_OPEN_ANIMATION_RESET_DELAY_MS));
    }
    FillCrate();
    // Input is blocked just while the scene loads, not during the animation.
    Subscription input_lock = UIUtils::LockUiInput();
    scene_.AddCrateVfxElement(GetCrateVfx());
    while (scene_.IsLoading()) {
      co_await NextFrame();
    }
    input_lock.End();
    // From here on the crate counts as open. If the player leaves for a celebration and returns,
    // `Play` takes the short way and doesn't fill the cards a second time.
    is_crate_closed_ = false;
    GetElements().GetBgElement().SetVisible(!scene_.IsSeen());
    SendClientEvent(EventId::CrateOpeningAnimationStarted);
    // Ends even if the light pack can't be loaded, since `LoadLighting` sets the flag in that case
    // too.
    while (!is_lit_) {
      co_await NextFrame();
    }
    Analytics::EndRegionDelayed(ProfilerRegionId::ShopItemPurchaseLoad);
    SendClientEvent(EventId::ChestRedeemScreenLoaded);
    co_await Seconds(GetSeconds(GameConstants::CHEST_OPEN_ANIMATION_SHOW_ITEM_DELAY_MS));
  } else {
    // The player returns from the celebration of a hero whom one of the cards has unlocked.
    for (int i = 0; i < cards_->GetCount(); i++) cards_->GetCard(i).Refresh();
    GetElements().GetRewardResultsElement().SetAnimatorTrigger("idle");
  }

  GetElements().GetGrdRewardsElement().SetAlpha(1);
  // Each step waits 0.1 seconds before its cards start together. Seven cards need two steps, so
  // the last start after 0.2 seconds and the buttons follow 0.5 seconds later.
  const auto steps = GetRevealOrder(cards_->GetCount(), GetRowCount(cards_->GetCount()));
  for (const std::vector<CardReveal>& step : steps) {
    co_await Seconds(kItemRevealDelaySeconds);
    for (const CardReveal& card : step) cards_->GetCard(card.Index).ShowAnimation(card.Trigger);
  }
  co_await Seconds(kItemProgressAnimateDelaySeconds);
  // Buttons appear last: a player who presses them at once would never see the contents.
  ShowButtons();
  AnnounceOpening();
  // The frame callback advances the queue. If the cards have no meters, nothing is added.
  if (const UiStep meters = cards_->GetMeters()) meters_.Enqueue(meters);
}

// Brings the screen to its final state without waiting. `ShowButtons` sets `can_leave_`, so the
// frame callback calls this once and not in each frame. The cards appear together, with the same
// animation.
void ChestRedeemScreen::SkipOpening() {
  ShowButtons();
  is_crate_closed_ = false;
  SendClientEvent(EventId::ChestRedeemScreenLoaded);
  GetElements().GetGrdRewardsElement().SetAlpha(1);
  GetElements().GetRewardResultsElement().SetAnimatorTrigger("idle");
  for (int i = 0; i < cards_->GetCount(); i++) {
    cards_->GetCard(i).ShowAnimation(RewardCardWrapper::ANIM_ITEM_SHOW_MIDDLE);
  }
}

// Needs an item, which `Setup` ensures. The number of rows is taken from the loot here and from
// the cards during the reveal, with the same rule. The list starts scrolled to its middle, where
// the reveal begins.
void ChestRedeemScreen::FillCrate() {
  const RewardResultsElements& elements = GetElements();
  elements.GetChestLabel().SetText(StoreUtils::GetItemName(*info_.PurchasedItem));
  elements.GetRewardsListBox().SetFixedRowCount(GetRowCount(static_cast<int>(info_.Loot.size())));
  cards_->Show(info_.Loot, {});
  elements.GetRewardsListBox().ScrollTo(0.5F, 0);
  elements.GetRewardResultsElement().SetAnimatorTrigger("show");
  // Before the first crate the previous screen stays visible until the scene has loaded.
  elements.GetBgElement().SetVisible(info_.IsBuyingAgain && !scene_.IsSeen());
}

void ChestRedeemScreen::HideCrateOpenedElements() const {
  const RewardResultsElements& elements = GetElements();
  elements.GetGrdRewardsElement().SetAlpha(0);
  elements.GetBtnContinueTemplate().SetVisible(false);
  elements.GetBtnBuy1Template().SetVisible(false);
  elements.GetBtnBuy10Template().SetVisible(false);
  elements.GetGrdBuyAgainLabelsElement().SetVisible(false);
}

// Looks up the effect in two steps: from the item to the uid of an effect, then from that uid to
// the name of its asset. An item without an effect uses the default from the game constants. If
// the second lookup finds nothing, the result is empty.
std::string_view ChestRedeemScreen::GetCrateVfx() const {
  const ContentDatabase& content = Service::GetContentDatabase();
  const std::string_view vfx =
      content.GetString(info_.PurchasedItem->ItemUid, InventoryItemsColumnId::UiVfxUid, "");
  return content.GetString(vfx.empty() ? Get(GameConstants::CHEST_DEFAULT_VFX) : vfx,
                           UiVfxColumnId::AssetName, "");
}

// Clears the flag before it asks for the pack, so that an answer which comes during the call isn't
// overwritten. A failed load is logged and still sets the flag: the crate then opens without the
// new lighting instead of waiting forever.
void ChestRedeemScreen::LoadLighting() {
  is_lit_ = false;
  const auto on_done = [this](const Ref<SceneGIData>& pack) {
    if (pack) {
      GameService::GetView().RenderingManager->ApplyLightPack(pack);
    } else {
      Debug::LogError("Light Pack failed to load");
    }
    is_lit_ = true;
  };
  const std::string_view name = RenderingManager::GetLightPackName(kCrateOpenLightPackId);
  light_pack_ = GameService::GetView().RenderingManager->LoadLightPack(name, on_done);
}

// Marks the opening as finished and shows what the player may do next. Continue is shown in each
// case; the buttons to buy again depend on the tutorials and the stock. The reaction time starts
// anew if the continue button was hidden, so that it counts from the moment it appears.
void ChestRedeemScreen::ShowButtons() {
  can_leave_ = true;
  const RewardResultsElements& elements = GetElements();
  // After a hero's celebration, the buttons have been visible since the player returned.
  if (!elements.GetBtnContinueTemplate().IsVisible()) reaction_time_.Start();
  elements.GetBtnContinueTemplate().SetVisible(true);
  // Until the first tutorials are complete, the player must not spend what he got in them.
  if (!PlayerMetaUtils::HasCompletedFue()) return;
  const bool sells_pack = info_.IsPackInStock && GetPackQuantity() > 0;
  elements.GetGrdBuyAgainLabelsElement().SetVisible(true);
  elements.GetBtnBuy1Template().SetVisible(info_.IsInStock);
  elements.GetBuyAgainSingleLabel().SetVisible(info_.IsInStock);
  elements.GetBtnBuy10Template().SetVisible(sells_pack);
  elements.GetBuyAgainMultipleLabel().SetVisible(sells_pack);
}

// Can run before the elements have loaded, so the cards are checked. The routine is dropped first,
// because it uses the cards and the scene that are cleaned up after it.
void ChestRedeemScreen::Clear() {
  opening_ = {};
  meters_.Clear();
  if (cards_) cards_->Clear();
  scene_.CleanUpCrateVfx();
}

void ChestRedeemScreen::ToggleCardVfx(bool visible) const {
  if (!cards_) return;
  for (int i = 0; i < cards_->GetCount(); i++) cards_->GetCard(i).ToggleVfx(visible);
}

// Gives the buttons their texts, prices and handlers, but doesn't show them. It runs at the start
// of each opening, and again after a purchase was cancelled or failed, to restore the handlers
// which `BuyAgain` has removed.
void ChestRedeemScreen::UpdateInStockState() {
  const RewardResultsElements& elements = GetElements();
  SetUpButton(elements.GetBtnContinueTemplate(), GetText(StringId::CONTINUE),
              [this] { Continue(); });
  if (!info_.IsInStock) return;
  SetupBuyAgainButton(elements.GetBtnBuy1Template(), /*is_pack=*/false);
  elements.GetBuyAgainSingleLabel().SetText(GetText(StringId::STORE_CHEST_BUY_MORE, 1));
  if (!info_.IsPackInStock || GetPackQuantity() == 0) return;
  SetupBuyAgainButton(elements.GetBtnBuy10Template(), /*is_pack=*/true);
  elements.GetBuyAgainMultipleLabel().SetText(
      GetText(StringId::STORE_CHEST_BUY_MORE, GetPackQuantity()));
}

// Gives 0 for an item that is missing, isn't a `StoreItem` or has a negative quantity, so callers
// can treat 0 as having no pack.
int32_t ChestRedeemScreen::GetPackQuantity() const {
  const auto* item = dynamic_cast<const TarvoShared::StoreItem*>(info_.PurchasableItem.get());
  return item ? std::max(item->PackQuantity, 0) : 0;
}

// Reads the price from `PurchasableItem` without a check, so call it just when the item is in
// stock. The price is fetched anew each time the button is set up.
void ChestRedeemScreen::SetupBuyAgainButton(ITemplate<BtnTemplatePrimarySmallIconElements> slot,
                                            bool is_pack) {
  const TarvoShared::OfferPrice price =
      PlayerMetaUtils::GetOfferPrice(*info_.PurchasableItem, is_pack);
  const BtnTemplatePrimarySmallIconElements& button = slot.GetInstance();
  button.GetPrimaryIconLargeButton().OnClick = [this, is_pack] { BuyAgain(is_pack); };
  UIUtils::ShowCost(button.GetPrimaryIconLargeButton(), button.GetBtnLabel(), button.GetIconImage(),
                    price.Currency, price.Amount);
}

// Ignores clicks that come too early, that have no purchase callback or that hit buttons still
// fading in: at an opacity of 0.2 nothing happens, at 0.25 the purchase starts.
void ChestRedeemScreen::BuyAgain(bool is_pack) {
  const RewardResultsElements& elements = GetElements();
  if (!reaction_time_.AcceptTouch() || !info_.OnBuyAgain ||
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
  // The purchase can end after this screen is gone, so both callbacks check it first. Cancelling
  // gives the buttons their handlers back, and going to the store leaves this screen as the
  // continue button does.
  purchase.NotEnoughCancelCallback = [self = Ref(this)] {
    if (self) self->UpdateInStockState();
  };
  purchase.NotEnoughGoToStoreCallback = [self = Ref(this)] {
    if (self) self->Continue();
  };
  // Calls a copy, because the purchase can lead to `Setup`, which replaces `info_` and with it the
  // function that is running. If the call fails, the buttons are restored so that the player isn't
  // stuck.
  const auto buy = info_.OnBuyAgain;
  if (!Debug::Guard([&] { buy(purchase); })) UpdateInStockState();
}

// A faded button counts just until the tutorials are complete. The screen is cleaned up before the
// callback, so that a crate which the callback sets up isn't cleared again.
void ChestRedeemScreen::Continue() {
  const bool is_faded =
      GetElements().GetBtnContinueTemplate().GetElement().GetAlpha() < kLeastAlphaToClick;
  if (is_faded && PlayerMetaUtils::HasCompletedFue()) return;
  Clear();
  // Takes the callback out of `info_` before calling it, so a second click can't run it twice. The
  // event follows after it.
  if (const auto on_continue = std::exchange(info_.OnContinue, {})) on_continue();
  SendClientEvent(EventId::ChestRedeemFinished);
}

}  // namespace Vantor
