/*
 * Declares the alliance screen, which creates its popups together with itself but its sub screens
 * once its elements have loaded. Events and changes of visibility then drive both kinds of parts.
 */
#pragma once

#include <memory>

#include "screens/alliance/alliance_chat_sub_screen.h"
#include "screens/alliance/alliance_crate_info_popup_screen.h"
#include "screens/alliance/alliance_crate_progress_sub_screen.h"
#include "screens/alliance/alliance_popup_screen.h"
#include "screens/base/game_screen.h"
#include "ui/bindings/alliance_elements.h"

namespace Vantor {

/// The player's alliance: its chat and its crate, and everything else in a popup.
class AllianceScreen final : public GameScreen<AllianceElements> {
 private:
  void OnGameScreenLoaded() override;
  void OnVisibilityChanged() override;

  void RegisterEvents();
  void OnAllianceUpdated();
  void OnLeftAlliance();

  // The templates precede chat_ and crate_, which receive them, and so are destroyed after them.
  TemplateLoader<TemplateAllianceChatElements> chat_template_{*this};
  TemplateLoader<TemplateAllianceChatSystemElements> system_template_{*this};
  TemplateLoader<TemplateRewardStackedElements> reward_template_{*this};
  Ref<AlliancePopupScreen> alliance_popup_ = AddChildScreen(CreateScreen<AlliancePopupScreen>());
  Ref<AllianceCrateInfoPopupScreen> crate_popup_ =
      AddChildScreen(CreateScreen<AllianceCrateInfoPopupScreen>());
  // Null until OnGameScreenLoaded, so code that uses these two must not run earlier.
  std::unique_ptr<AllianceChatSubScreen> chat_;
  std::unique_ptr<AllianceCrateProgressSubScreen> crate_;
};

}  // namespace Vantor
