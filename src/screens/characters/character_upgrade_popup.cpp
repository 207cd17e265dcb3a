/*
 * Holds what the popups that improve a hero share: showing the card, the cost and the gains,
 * paying in pennies, and one report for statistics per opening. A subclass prepares the report
 * during its setup and marks it once the player has paid; hiding the popup then sends and clears
 * it. Paying hands control to the currency popup, and the subclass continues in its own override
 * when the payment can go ahead.
 */
#include "screens/characters/character_upgrade_popup.h"

#include <utility>

#include "analytics/analytics.h"
#include "core/collections/tuples.h"
#include "player_meta/player_meta_utils.h"
#include "player_model/context/game_constants.h"
#include "screens/shop/not_enough_currency_popup.h"
#include "ui/widgets/character_card_wrapper.h"
#include "ui/widgets/ui_utils.h"

namespace Vantor {

static std::string_view GetPennies() {
  return TarvoShared::ConstantUtils::Get(TarvoShared::GameConstants::SOFT_CURRENCY);
}

void CharacterUpgradePopup::Hide(std::initializer_list<IElement*> elements) {
  for (IElement* element : elements) element->SetVisible(false);
}

void CharacterUpgradePopup::ShowGain(ILabel& label, int32_t gain) {
  label.SetText(GetText(StringId::ADD_QUANTITY_FORMAT, gain));
}

void CharacterUpgradePopup::ShowOwned(int32_t count) const {
  GetElements().GetInventoryAmntLabel().SetText(
      GetText(StringId::YOU_HAVE_FORMAT, Service::GetLang().InjectNumericCommas(count)));
}

void CharacterUpgradePopup::ShowCharacterCard(std::string_view character_uid) const {
  const TemplateCharacterCardElements& card =
      GetElements().GetCardEmptyRightTemplate().GetInstance();
  CharacterCardWrapper::SetupPlayerCharacter(card, character_uid, /*show_power=*/true);
  card.GetCharNameElement().SetVisible(false);
  // Values that the upgrade changes.
  card.GetPowerLabel().SetColor(UIUtils::UPGRADE_GREEN_COLOR);
  card.GetShardProgressLabel().SetColor(UIUtils::UPGRADE_GREEN_COLOR);
}

void CharacterUpgradePopup::ShowCost(int32_t cost, bool has_items) const {
  const auto& confirm = GetElements().GetConfirmIconTemplate().GetInstance();
  UIUtils::ShowCost(confirm.GetPrimaryIconLargeButton(), confirm.GetBtnLabel(),
                    confirm.GetIconImage(), GetPennies(), cost, has_items);
}

void CharacterUpgradePopup::Pay(int32_t cost, std::string reference_uid,
                                std::string reference_data) {
  // The player may take a while to decide, so the callbacks hold a reference that is checked
  // before use and do nothing if the popup is gone. The call through the member pointer is still
  // virtual, so the subclass's override runs.
  const auto if_alive = [self = Ref(this)](auto act) {
    return [self, act] {
      if (self) (self.Get()->*act)();
    };
  };
  // Counts only payments that the present balance covers; one that first needs an exchange isn't
  // logged here.
  if (PlayerMetaUtils::HasEnoughResources(GetPennies(), cost)) {
    Analytics::LogKpi(KpiId::EventCountCreditsUsedLogObject, cost);
  }
  NotEnoughCurrencyPopupScreen::PayOrConvert(
      {.Currency = std::string(GetPennies()),
       .Amount = cost,
       .Act = if_alive(&CharacterUpgradePopup::OnPaid),
       .OnGoToStore = if_alive(&CharacterUpgradePopup::ClosePopup),
       .ReferenceUid = std::move(reference_uid),
       .ReferenceData = std::move(reference_data)});
}

void CharacterUpgradePopup::ReportOnHiding(EventId event, CharacterCookie cookie) {
  // A second call before the popup is hidden replaces the earlier report, so only the latest is
  // sent.
  report_ = Report{event, std::move(cookie)};
}

void CharacterUpgradePopup::SetConfirmed() {
  if (report_) report_->Cookie.SetConfirm();
}

void CharacterUpgradePopup::OnVisibilityChanged() {
  // Runs in both directions, since the gains must also be hidden. The rest is for hiding only.
  ShowGains();
  if (IsVisible()) return;
  OnHidden();
  // Empties the stored report before sending it, so each is sent once, and hiding again without a
  // new setup sends nothing.
  if (auto report = std::exchange(report_, {})) SendClientEvent(report->Event, report->Cookie);
}

}  // namespace Vantor
