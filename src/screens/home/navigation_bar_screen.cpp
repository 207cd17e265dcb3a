#include "screens/home/navigation_bar_screen.h"

#include "battle/states/state_transitioner.h"
#include "core/logging/debug.h"
#include "game/game_service.h"
#include "platform/input/key_code.h"
#include "platform/scenes/scene_object.h"
#include "platform/ui/selectable.h"
#include "player_meta/player_meta_utils.h"
#include "player_model/context/game_constants.h"
#include "ui/widgets/item_client_utils.h"
#include "ui/widgets/string_format_utils.h"
#include "ui/widgets/ui_utils.h"

namespace Vantor {

NavigationBarScreen::NavigationBarScreen() { is_always_in_front_ = true; }

void NavigationBarScreen::Show(bool with_back_button) {
  ShowBackButton(with_back_button);
  animation_time_ = ANIMATION_TIME;
  Open();
}

void NavigationBarScreen::ShowBackButton(bool show) {
  shows_back_button_ = show;
  if (!IsInstantiated()) return;
  IButton& back = GetElements().GetBackButton();
  back.SetVisible(show);
  // Until the first tutorials are complete, Escape doesn't lead back.
  if (const Ref<SceneObject> arrow = back.GetSceneObject()) {
    arrow->Get<Selectable>()->SetKey(PlayerMetaUtils::HasCompletedFue() ? KeyCode::ESCAPE : 0);
  }
  GetElements().GetHomeButton().SetVisible(show);
}

void NavigationBarScreen::HideImmediately() {
  StopVisibilityAnimation();
  animation_time_ = 0.1F;
  SetVisible(false);
}

void NavigationBarScreen::OnGameScreenLoaded() {
  namespace Keys = TarvoShared::GameConstants;
  using TarvoShared::ConstantUtils::Get;

  const DialogNavTopElements& elements = GetElements();
  SetShowHideAnimator(&elements.GetDialogNavTopElement());
  elements.GetBackButton().OnClick = [this] { SendIfShown(EventId::BackButtonClicked); };
  elements.GetHomeButton().OnClick = [this] { SendIfShown(EventId::HomeButtonClicked); };
  elements.GetBackLabel().SetText(GetText(StringId::HOME));
  ShowBackButton(shows_back_button_);

  // The bar has the back button, so an invalid constant must not break it.
  Debug::Guard([this] {
    energy_item_ =
        &AddLargeCurrencyToBar(Get(Keys::ENERGY_CURRENCY), Get(Keys::ENERGY_CURRENCY_MAX),
                               "ShowEnergy", EventId::EnergyInfoClicked);
  });
  AddLargeCurrencyToBar(Get(Keys::SOFT_CURRENCY), 0, "ShowSoft",
                        EventId::SoftCurrencyButtonClicked);
  AddLargeCurrencyToBar(Get(Keys::HARD_CURRENCY), 0, "ShowHard",
                        EventId::HardCurrencyButtonClicked);
}

void NavigationBarScreen::SendIfShown(EventId id) const {
  if (IsVisible()) SendClientEvent(id);
}

TemplateCurrencyLargeElements& NavigationBarScreen::AddLargeCurrencyToBar(
    std::string_view currency_uid, int max, std::string_view trigger, EventId click_event) {
  TemplateCurrencyLargeElements& item =
      GetElements().GetHlgTopRightListBox().CreateItem(large_currency_template_);
  item.SetName(currency_uid);
  IButton& button = item.GetCurrencyLargeButton();
  button.OnClick = [this, click_event] { SendIfShown(click_event); };
  GetMappedElements()->AddScriptableElement(currency_uid, &button);
  UIUtils::SetSprite(ItemClientUtils::GetItemIcon(currency_uid), item.GetIconCurrencyLargeImage());
  currency_counters_.emplace_back(item.GetCurrencyLargeLabel(), button, currency_uid, max, trigger);
  return item;
}

void NavigationBarScreen::OnVisibilityChanged() {
  events_.Clear();
  frames_.Stop();
  seconds_.Stop();
  if (!IsVisible()) return AnnounceClosing();
  events_.OnClient(EventId::WipeInFinished, [this] { UpdateCounters(); });
  events_.OnClient(EventId::InventoryResourceUpdated, [this] { UpdateCountersIfNoPopups(); });
  events_.OnClient(EventId::PopupClosed, [this] { UpdateCountersIfNoPopups(); });
  frames_.Start([this](float dt) {
    for (CurrencyCounterDisplay& counter : currency_counters_) counter.GetSequence().OnUpdate(dt);
  });
  seconds_.Start([this](int) { UpdateCurrencyTimers(); });
  UpdateCounters();
  UpdateCurrencyTimers();
  AnnounceOpening();
}

void NavigationBarScreen::UpdateCounters() {
  // Rewards of a battle are counted up once the player can see the bar.
  if (GameService::Get().StateTransitioner->IsTransitioning()) return;
  for (CurrencyCounterDisplay& counter : currency_counters_) counter.Update();
}

void NavigationBarScreen::UpdateCountersIfNoPopups() {
  // Changes behind a popup are shown after it has closed.
  if (!Service::GetScreenManager().GetScreenInFront(ScreenMode::Popup)) UpdateCounters();
}

void NavigationBarScreen::UpdateCurrencyTimers() const {
  if (!energy_item_) return;
  const int64_t last_claim = PlayerMetaUtils::GetPlayerLastEnergyRewardsRedeemedTimestamp();
  energy_item_->GetTimerElement().SetVisible(last_claim > 0);
  if (last_claim <= 0) return;
  const int64_t seconds =
      TarvoShared::ConstantUtils::Get(TarvoShared::GameConstants::REWARD_ENERGY_INTERVAL);
  energy_item_->GetTimerLabel().SetText(
      StringFormatUtils::FormatTimeUntil(last_claim + seconds * 1000));
}

}  // namespace Vantor
