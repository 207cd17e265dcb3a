/*
 * Declares two popups that explain something to the player, one with an icon and one with text
 * alone. `Setup` may come before or after loading: the texts are kept as members, and
 * `OnGameScreenLoaded` writes them to the elements.
 */
#pragma once

#include <string>
#include <string_view>

#include "screens/base/popup_screen.h"
#include "ui/bindings/dialog_info_elements.h"
#include "ui/bindings/dialog_info_text_elements.h"

namespace Vantor {

/// An explanation with an icon.
class InfoPopupScreen final : public PopupScreen<DialogInfoElements> {
 public:
  static constexpr const char* XP_ICON_NAME = "IconXpMedal";
  static constexpr const char* DATATAPE_ICON_NAME = "IconDatatape1";

  void Setup(std::string_view title, std::string_view description, std::string_view sprite_name);

 private:
  void OnGameScreenLoaded() override;
  int GetPopupSize() const override { return PopupScreenConstants::ANIM_VALUE_SIZE_UPGRADE; }

  // Copies, since the caller's views may be gone by the time the popup has loaded.
  std::string description_;
  std::string sprite_name_;
};

/// An explanation without an icon.
class InfoTextPopupScreen final : public PopupScreen<DialogInfoTextElements> {
 public:
  void Setup(std::string_view title, std::string_view description);

 private:
  void OnGameScreenLoaded() override { GetElements().GetDescriptionLabel().SetText(description_); }
  int GetPopupSize() const override { return PopupScreenConstants::ANIM_VALUE_SIZE_MEDIUM; }

  std::string description_;
};

}  // namespace Vantor
