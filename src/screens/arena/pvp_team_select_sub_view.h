#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "screens/campaign/team_select_sub_view.h"
#include "ui/bindings/pvp_lobby_elements.h"

namespace Vantor {

/// The selection of the three heroes for the arena.
class PvpTeamSelectSubView final : public TeamSelectSubView {
 public:
  /// `on_selection_show_requested`: the player has touched a slot, and wants to see his heroes.
  PvpTeamSelectSubView(GameScreen<PvpLobbyElements>& screen,
                       std::function<void()> on_selection_show_requested,
                       std::function<void()> on_selection_changed);

  void OnShowSelection() override;
  void OnHideSelection() override;

 private:
  bool CanSelectCharacter(const std::string& uid, std::string_view& error_message) override;
  void OnSlotSelected() override { on_selection_show_requested_(); }

  const PvpLobbyElements& elements_;
  const std::function<void()> on_selection_show_requested_;
};

}  // namespace Vantor
