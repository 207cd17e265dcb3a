/*
 * Lists the released squads as rows, lets the player choose one by a tap or by dragging its card
 * to the slot, and marks the choice in both places. OnVisibilityChanged rebuilds the rows and
 * settles on a selection that has a row. Taps, the script's override and the rebuild go through
 * Select, while a drag changes the same selected_squad_ through the callbacks of the drag handler.
 * A row is found again by its name, which is the id of its squad.
 */
#include "screens/arena/pvp_squad_select_sub_view.h"

#include <algorithm>
#include <tuple>
#include <vector>

#include "content/content_database.h"
#include "content/schema/characters_sheets.h"
#include "player_meta/player_meta_utils.h"
#include "player_model/rules/character_stats.h"
#include "shared_support/development_status.h"
#include "ui/widgets/character_card_wrapper.h"
#include "ui/widgets/character_role_utils.h"
#include "ui/widgets/ui_utils.h"

namespace Vantor {
namespace {

constexpr float kPickedUpAlpha = 0.25F;

// An owned squad is locked as well if the content disables it. A locked squad still gets a row,
// but one that can't be tapped or dragged.
bool IsLocked(std::string_view squad) {
  return !PlayerMetaUtils::GetSquadDataIfUnlocked(squad) ||
         Portway::SharedUtils::GetDevelopmentStatus(Service::GetContentDatabase(), squad,
                                                    SquadsColumnId::DevelopmentStatus) ==
             DevelopmentStatus::Disabled;
}

/// Squads that the player owns come first.
std::vector<std::string> GetAllReleasedSquads() {
  std::vector<std::string> squads;
  for (const std::string_view uid : Service::GetContentDatabase().GetAllUids(SheetId::Squads)) {
    if (TarvoShared::SquadStatsUtils::IsSquadReleased(uid) &&
        Portway::SharedUtils::IsSquadWithValidDevelopmentStatus(uid)) {
      squads.emplace_back(uid);
    }
  }
  // False sorts before true, so owned squads lead, and each group is ordered by id. If b and c are
  // owned and a is not, the result is b, c, a.
  std::ranges::sort(squads, {}, [](const std::string& uid) {
    return std::tuple(!PlayerMetaUtils::GetSquadDataIfUnlocked(uid), uid);
  });
  return squads;
}

void SetupSquadCard(const TemplateSquadCardElements& card, std::string_view squad) {
  const ContentDatabase& content = Service::GetContentDatabase();
  CharacterRoleUtils::Setup(content.GetString(squad, SquadsColumnId::Role, ""), nullptr,
                            &card.GetCharClassImage());
  UIUtils::SetSprite(content.GetString(squad, SquadsColumnId::AssetName, ""),
                     card.GetPortraitImage(), CharacterCardWrapper::SPRITE_GENERIC_CHARACTER);
}

}  // namespace

// The drag handler takes the root element of drag_card_, and both need elements_. Members are
// initialized in the order of their declaration, so that order has to stay as it is in the class.
PvPSquadSelectSubView::PvPSquadSelectSubView(GameScreen<PvpLobbyElements>& screen,
                                             const RowTemplate& row_template,
                                             const CardTemplate& card_template)
    : elements_(screen.GetElements()),
      row_template_(row_template),
      drag_card_(screen.AddTemplateItem(card_template, elements_.GetUiElement())),
      drag_drop_({.FloatingCard = drag_card_.GetRootElement(),
                  .List = elements_.GetSquadSelectListBox(),
                  .Slots = {&elements_.GetSquadSlotElement()},
                  .Skrim = elements_.GetSkrimImage()},
                 GetDragCallbacks()) {}

// The selected squad can't be picked up, since it already lies in the slot. Choosing the slot
// updates only the marks of the rows; the slot itself is redrawn when the card is dropped,
// together with restoring the faded row.
TeamSelectDragDropHandler::Callbacks PvPSquadSelectSubView::GetDragCallbacks() {
  return {.IsCardEligible = [this](const std::string& squad) { return squad != selected_squad_; },
          .OnCardPickedUp =
              [this](const std::string& squad) {
                SetupSquadCard(drag_card_, squad);
                SetRowAlpha(squad, kPickedUpAlpha);
              },
          .OnSlotChosen =
              [this](const std::string& squad, int) {
                selected_squad_ = squad;
                UpdateRows();
              },
          .OnCardDropped =
              [this](const std::string& squad) {
                SetRowAlpha(squad, 1);
                UpdateSlotState();
              }};
}

void PvPSquadSelectSubView::OnVisibilityChanged(bool visible) {
  OnHideSelection();
  if (!visible) return;
  // The handler was given the buttons of the old rows, so it has to forget them before the rows
  // are destroyed.
  drag_drop_.ClearSelectionCards();
  elements_.GetSquadSelectListBox().ClearItems(/*destroy=*/true);
  const std::vector<std::string> squads = GetAllReleasedSquads();
  for (const std::string& squad : squads) AddRow(squad);
  // A choice made earlier in this lobby wins over the saved one. If the result has no row, the
  // first row is taken, which is an owned squad if there is one. Without any released squad the
  // selection becomes empty, and the slot shows its empty state.
  if (selected_squad_.empty()) selected_squad_ = PlayerMetaUtils::GetSquadSelection();
  if (!GetRow(selected_squad_)) selected_squad_ = squads.empty() ? "" : squads.front();
  Select(selected_squad_);
}

void PvPSquadSelectSubView::AddRow(const std::string& squad) {
  const Lang& lang = Service::GetLang();
  const Row& row = elements_.GetSquadSelectListBox().CreateItem(row_template_, /*add=*/true, squad);
  row.GetSquadNameLabel().SetText(lang.Get("name_" + squad));
  row.GetSquadDescriptionLabel().SetText(lang.Get("description_" + squad));
  const Card& card = row.GetSquadTemplate().GetInstance();
  SetupSquadCard(card, squad);
  const bool is_locked = IsLocked(squad);
  row.GetSquadLockedImage().SetVisible(is_locked);
  // The player can see a locked squad but not choose it; a script still can, through
  // OverrideSquadSelection.
  if (is_locked) return;
  drag_drop_.AddSelectionCard(squad, card.GetSquadCardButton());
  for (IButton* button : {&row.GetTemplateSquadRowButton(), &card.GetSquadCardButton()}) {
    // The handler keeps its own copy of the id, because the list of squads that it comes from is
    // gone when the click happens.
    button->OnClick = lifetime_.Bind([this, squad] { Select(squad); });
  }
}

void PvPSquadSelectSubView::OnShowSelection() {
  elements_.GetSquadSelectListBox().SetVisible(true);
  elements_.GetSquadSelectListBox().ResetScrollPosition();
  drag_drop_.Enable();
}

// Also called while the list is already hidden, as at the start of each OnVisibilityChanged, so
// repeating it must do no harm.
void PvPSquadSelectSubView::OnHideSelection() {
  drag_drop_.Disable();
  elements_.GetSquadSelectListBox().SetVisible(false);
}

void PvPSquadSelectSubView::OverrideSquadSelection(std::string_view squad) {
  if (GetRow(squad)) Select(std::string(squad));
}

// The rows and the slot are drawn from selected_squad_, so it is set first. OnVisibilityChanged
// passes that very member, which is a plain self-assignment.
void PvPSquadSelectSubView::Select(const std::string& squad) {
  selected_squad_ = squad;
  UpdateRows();
  UpdateSlotState();
}

// Goes over the whole list, so that the mark of the previous choice disappears, too.
void PvPSquadSelectSubView::UpdateRows() const {
  const IListBox& list = elements_.GetSquadSelectListBox();
  for (int i = 0; i < list.GetItemCount(); i++) {
    const Row& row = *list.GetItem<Row>(i);
    row.GetSquadSelectedImage().SetVisible(row.GetName() == selected_squad_);
  }
}

void PvPSquadSelectSubView::UpdateSlotState() const {
  elements_.GetSquadSlotEmptyElement().SetVisible(selected_squad_.empty());
  elements_.GetSquadSlotFullTemplate().SetVisible(!selected_squad_.empty());
  if (selected_squad_.empty()) return;
  SetupSquadCard(elements_.GetSquadSlotFullTemplate().GetInstance(), selected_squad_);
}

void PvPSquadSelectSubView::SetRowAlpha(std::string_view squad, float alpha) const {
  if (const Row* row = GetRow(squad)) {
    row->GetSquadTemplate().GetInstance().GetTemplateSquadCardElement().SetAlpha(alpha);
  }
}

// The row belongs to the list, so the pointer is valid only until the list is cleared on the next
// change of visibility.
const PvPSquadSelectSubView::Row* PvPSquadSelectSubView::GetRow(std::string_view squad) const {
  const IListBox& list = elements_.GetSquadSelectListBox();
  for (int i = 0; i < list.GetItemCount(); i++) {
    if (list.GetItem<Row>(i)->GetName() == squad) return list.GetItem<Row>(i);
  }
  return nullptr;
}

}  // namespace Vantor
