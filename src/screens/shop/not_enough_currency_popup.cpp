#include "screens/shop/not_enough_currency_popup.h"

#include <algorithm>
#include <utility>

#include "analytics/analytics.h"
#include "core/collections/tuples.h"
#include "game/payloads/menu_payloads.h"
#include "player_meta/player_meta_utils.h"
#include "player_model/rules/currency_utils.h"
#include "screens/shop/shop_screen.h"
#include "ui/widgets/ui_utils.h"

namespace Vantor {

using TarvoShared::CurrencyType;
namespace CurrencyUtils = TarvoShared::CurrencyUtils;

struct NotEnoughCurrencyPopupScreen::Currency {
  CurrencyType Type;
  const char* TitleId;
  const char* BodyId;
  /// Null where the button shows a price in hard currency.
  const char* ButtonId = nullptr;
  int32_t (*GetPrice)(int32_t amount) = nullptr;
  bool (*Convert)(int32_t amount, const Payment& payment) = nullptr;
};

namespace {

constexpr NotEnoughCurrencyPopupScreen::Currency kCurrencies[] = {
    {.Type = CurrencyType::SoftCurrency,
     .TitleId = StringId::UI_CUR_NOT_ENOUGH_CREDITS,
     .BodyId = StringId::UI_CUR_PURCHASE_GEMS_BODY,
     .GetPrice = CurrencyUtils::GetHardCurrcencyCostForSoftCurrency,
     .Convert =
         [](int32_t amount, const Payment& payment) {
           return PlayerMetaUtils::ConvertHardToSoftCurrency(amount, payment.ReferenceUid,
                                                             payment.ReferenceData);
         }},
    {.Type = CurrencyType::EnergyCurrency,
     .TitleId = StringId::UI_CUR_NOT_ENOUGH_ENERGY,
     .BodyId = StringId::UI_CUR_PURCHASE_GEMS_BODY,
     .GetPrice = CurrencyUtils::GetHardCurrcencyCostForEnergyCurrency,
     .Convert =
         [](int32_t amount, const Payment&) {
           return PlayerMetaUtils::ConvertHardToEnergyCurrency(amount);
         }},
    {.Type = CurrencyType::HardCurrency,
     .TitleId = StringId::UI_CUR_NOT_ENOUGH_CRYSTALS,
     .BodyId = StringId::UI_CUR_PURCHASE_MORE_BODY,
     .ButtonId = StringId::UI_CUR_GO_TO_STORE},
    {.Type = CurrencyType::ArenaCurrency,
     .TitleId = StringId::UI_CUR_NOT_ENOUGH_PVP_CURRENCY,
     .BodyId = StringId::UI_CUR_NOT_ENOUGH_PVP_CURRENCY_BODY,
     .ButtonId = StringId::OK},
};

int32_t GetMissingAmount(const Payment& payment) {
  return payment.Amount - PlayerMetaUtils::GetInventoryQuantity(payment.Currency);
}

void Call(const std::function<void()>& callback) {
  if (callback) callback();
}

/// Called once the player has agreed to the price.
void ConvertAndPay(const NotEnoughCurrencyPopupScreen::Currency& currency, const Payment& payment,
                   int32_t missing) {
  // The backend may have changed the account meanwhile, and so the missing amount.
  if (GetMissingAmount(payment) != missing) {
    return NotEnoughCurrencyPopupScreen::PayOrConvert(payment);
  }
  const auto convert = [&currency, payment, missing] {
    if (!currency.Convert(missing, payment)) return Call(payment.OnCancelled);
    // The record contains the amount bought, not its price.
    Analytics::LogKpi(KpiId::EventCountCrystalsUsedLogObject, missing);
    payment.Act();
  };
  NotEnoughCurrencyPopupScreen::PayOrConvert(
      {.Currency = std::string(CurrencyUtils::GetUid(CurrencyType::HardCurrency)),
       .Amount = currency.GetPrice(missing),
       .Act = convert,
       .OnGoToStore = payment.OnGoToStore,
       .OnCancelled = payment.OnCancelled});
}

}  // namespace

void NotEnoughCurrencyPopupScreen::PayOrConvert(Payment payment) {
  if (GetMissingAmount(payment) <= 0) return payment.Act();
  for (const Currency& currency : kCurrencies) {
    if (payment.Currency != CurrencyUtils::GetUid(currency.Type)) continue;
    return CreateScreen<NotEnoughCurrencyPopupScreen>(currency, std::move(payment))
        ->Open(ScreenMode::Popup);
  }
  Call(payment.OnCancelled);
}

NotEnoughCurrencyPopupScreen::NotEnoughCurrencyPopupScreen(const Currency& currency,
                                                           Payment payment)
    : AlertSingleButtonPopupScreen(
          GetText(currency.TitleId),
          GetText(currency.BodyId,
                  Service::GetLang().InjectNumericCommas(GetMissingAmount(payment)),
                  GetText(payment.Currency)),
          "",
          /*destroy_on_close=*/true),
      currency_(currency),
      payment_(std::move(payment)),
      missing_(GetMissingAmount(payment_)) {
  if (currency.ButtonId) ButtonText = GetText(currency.ButtonId);
  OnModalResult = [this](bool) { Call(std::exchange(payment_.OnCancelled, {})); };
  SetAlertScreenSize(PopupScreenConstants::POPUP_ALERT_SIZE_SMALL_WIDE);
}

void NotEnoughCurrencyPopupScreen::OnScreenInitialized() {
  AlertSingleButtonPopupScreen::OnScreenInitialized();
  const auto confirm = [this] { OnConfirmed(); };
  const GenericAlertElements& elements = GetElements();
  if (currency_.ButtonId) {
    SetUpButton(elements.GetBtnPrimaryTemplate(), ButtonText, confirm);
    return;
  }
  elements.GetBtnPrimaryTemplate().SetVisible(false);
  const auto slot = elements.GetBtnPrimaryIconTemplate();
  IButton& button = SetUpButton(slot, ButtonText, confirm);
  UIUtils::ShowCost(button, slot.GetInstance().GetBtnLabel(), slot.GetInstance().GetIconImage(),
                    CurrencyUtils::GetUid(CurrencyType::HardCurrency),
                    currency_.GetPrice(missing_));
}

void NotEnoughCurrencyPopupScreen::OnConfirmed() {
  // Closing destroys the popup, and paying may destroy the screens behind it.
  const Payment payment = std::exchange(payment_, {});
  const Currency& currency = currency_;
  const int32_t missing = missing_;
  ClosePopup();
  if (currency.Convert) return ConvertAndPay(currency, payment, missing);
  if (currency.Type != CurrencyType::HardCurrency) return Call(payment.OnCancelled);
  Call(payment.OnGoToStore);
  const Ref<ShopScreen> shop = Service::GetScreenManager().GetScreen<ShopScreen>();
  if (shop && shop->IsVisible()) return shop->OpenTab(ShopTabType::Currency);
  SendClientEvent(EventId::ShopButtonClicked, Boxed(ShopTabType::Currency));
}

}  // namespace Vantor
