#pragma once

#include <functional>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "screens/base/game_screen.h"
#include "screens/campaign/team_member_slot.h"

namespace Vantor {

class TemplateCharacterCardElements;

/// The panel of a screen on which a team is chosen: slots, and a grid of the player's heroes. The
/// team is empty whenever the screen comes.
class TeamSelectSubView {
 public:
  TeamSelectSubView(const TeamSelectSubView&) = delete;
  TeamSelectSubView& operator=(const TeamSelectSubView&) = delete;
  virtual ~TeamSelectSubView();

  /// Hiding gives the cards back to their pool, so it is also due when the screen is unloaded.
  void OnVisibilityChanged(bool visible);
  /// The heroes' models wait for it, each time that the screen comes.
  void OnLightingReady();
  bool IsLightingReady() const { return is_lighting_ready_; }
  // The grid.
  virtual void OnShowSelection() { SetSelectionShowing(true); }
  virtual void OnHideSelection() { SetSelectionShowing(false); }

  /// In the order of their slots.
  std::vector<std::string> GetSelectedCharacters() const;
  bool IsAnyCharacterFatigued() const;

 protected:
  using Card = TemplateCharacterCardElements;

  /// The elements are those of `screen`, and outlive this.
  TeamSelectSubView(GameScreenBase& screen, IListBox& grid,
                    std::span<TemplateCharacterTeamMemberElements* const> slots,
                    std::string_view heal_context, std::function<void()> on_selection_changed);

  /// Into the first free slot, if there is one.
  void AddTeamMember(const std::string& uid);
  void RefreshCharacterCards();

  virtual void RefreshCharacterCard(const Card& card, const std::string& uid);
  /// It tells the player why not.
  virtual bool CanSelectCharacter(const std::string& /*uid*/) { return true; }
  virtual bool IsCharacterRecommended(const std::string& /*uid*/) const { return false; }
  /// Whether a hero takes the first one's place when the team is complete.
  virtual bool AllowTapToReplaceTeamMember() const { return false; }

 private:
  void InitCharacterSelectionGrid();
  void ReturnCards();
  void OnCharacterSelectionButtonClicked(const std::string& uid);
  /// Empty for nobody.
  void SetupTeamMemberSlot(TeamMemberSlot& slot, const std::string& uid);
  /// Null if none holds him; for an empty uid the first that is free.
  TeamMemberSlot* FindSlot(std::string_view uid) const;
  void SetSelectionShowing(bool is_showing);

  IListBox& grid_;
  const std::function<void()> on_selection_changed_;
  std::vector<std::unique_ptr<TeamMemberSlot>> slots_;
  /// Lent by their pool, each with its hero's uid as its tag.
  std::vector<Ref<Card>> cards_;
  bool is_selection_showing_ = false;
  bool is_lighting_ready_ = false;
  EventObservers events_;
};

}  // namespace Vantor
