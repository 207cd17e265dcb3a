#pragma once

#include <cstdint>
#include <initializer_list>
#include <optional>
#include <string>
#include <string_view>

#include "game/event_id.h"
#include "game/payloads/character_payloads.h"
#include "screens/base/popup_screen.h"
#include "ui/bindings/character_upgrade_elements.h"

namespace Vantor {

/// The common base of popups that improve a hero. They share one layout, in which each hides the
/// parts that it doesn't use. The hero's page loads them, and sets them up before each opening.
class CharacterUpgradePopup : public PopupScreen<CharacterUpgradeElements> {
 protected:
  static void Hide(std::initializer_list<IElement*> elements);
  static void ShowGain(ILabel& label, int32_t gain);
  /// Shows `count` as the number of the upgrade's items that the player has.
  void ShowOwned(int32_t count) const;

  /// Shows the hero's present values, in green where the upgrade changes them.
  void ShowCharacterCard(std::string_view character_uid) const;
  /// Shows the cost in pennies on the button of `ConfirmIconTemplate`. `has_items`: the player has
  /// the necessary items.
  void ShowCost(int32_t cost, bool has_items) const;

  /// Calls `OnPaid` once the player has enough pennies, after offering to exchange amethyst for
  /// missing ones. The upgrade itself takes the pennies. The references are for statistics.
  void Pay(int32_t cost, std::string reference_uid, std::string reference_data = {});

  /// Sends `event`, for statistics, when the popup is next hidden.
  void ReportOnHiding(EventId event, CharacterCookie cookie);
  void SetConfirmed();

  int GetPopupSize() const override { return PopupScreenConstants::ANIM_VALUE_SIZE_UPGRADE; }
  void OnScreenOpened() override {}
  void OnVisibilityChanged() override;

  /// Shows what the upgrade adds. Hides it while the popup is hidden, so that it appears with an
  /// animation at each opening.
  virtual void ShowGains() const = 0;
  virtual void OnHidden() {}
  virtual void OnPaid() {}

 private:
  struct Report {
    EventId Event;
    CharacterCookie Cookie;
  };

  std::optional<Report> report_;
};

}  // namespace Vantor
