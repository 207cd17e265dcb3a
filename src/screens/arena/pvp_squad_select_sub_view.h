#pragma once

#include <string>
#include <string_view>

#include "screens/base/game_screen.h"
#include "screens/campaign/team_select_drag_drop_handler.h"
#include "ui/bindings/pvp_lobby_elements.h"
#include "ui/bindings/template_squad_row_elements.h"

namespace Vantor {

/// The selection of the squad for the arena: a list of all released squads, and the slot of the
/// chosen one. The choice stays while the lobby is hidden, and is saved to the account when the
/// search for a match begins.
class PvPSquadSelectSubView {
 public:
  using RowTemplate = TemplateLoader<TemplateSquadRowElements>;
  using CardTemplate = TemplateLoader<TemplateSquadCardElements>;

  /// The templates must exist as long as the screen.
  PvPSquadSelectSubView(GameScreen<PvpLobbyElements>& screen, const RowTemplate& row_template,
                        const CardTemplate& card_template);
  PvPSquadSelectSubView(const PvPSquadSelectSubView&) = delete;
  PvPSquadSelectSubView& operator=(const PvPSquadSelectSubView&) = delete;

  void OnVisibilityChanged(bool visible);
  void OnShowSelection();
  void OnHideSelection();

  /// Empty if no squad is selected.
  const std::string& GetSelectedSquad() const { return selected_squad_; }
  /// Selects a squad even if the player doesn't own it. Does nothing if it isn't in the list.
  void OverrideSquadSelection(std::string_view squad);

 private:
  using Card = TemplateSquadCardElements;
  using Row = TemplateSquadRowElements;

  TeamSelectDragDropHandler::Callbacks GetDragCallbacks();
  void AddRow(const std::string& squad);
  void Select(const std::string& squad);
  void UpdateRows() const;
  void UpdateSlotState() const;
  void SetRowAlpha(std::string_view squad, float alpha) const;
  /// Null if the squad is not in the list.
  const Row* GetRow(std::string_view squad) const;

  const PvpLobbyElements& elements_;
  const RowTemplate& row_template_;
  /// A copy of the card that is being dragged; owned by the screen.
  Card& drag_card_;
  TeamSelectDragDropHandler drag_drop_;
  std::string selected_squad_;
  Lifetime lifetime_;
};

}  // namespace Vantor
