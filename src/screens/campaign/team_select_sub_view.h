#pragma once

#include <functional>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "analytics/kpi_id.h"
#include "analytics/profiler_ids.h"
#include "camera_input/rendering/rendering_manager.h"
#include "screens/base/game_screen.h"
#include "screens/campaign/team_member_slot.h"
#include "screens/campaign/team_select_drag_drop_handler.h"

namespace Vantor {

class TemplateCharacterCardElements;

/// The panel on which the player chooses a team: slots, and a grid of his heroes. Hiding the screen
/// empties the team.
class TeamSelectSubView {
 public:
  static constexpr std::string_view DEFAULT_LIGHTPACK_UID = "lp_team_select_screen";
  /// Seconds for which taps on cards can't remove a hero after a tap has added one, since players
  /// may double-tap.
  static constexpr float DOUBLE_TAP_TIME = 0.4F;

  TeamSelectSubView(const TeamSelectSubView&) = delete;
  TeamSelectSubView& operator=(const TeamSelectSubView&) = delete;
  virtual ~TeamSelectSubView();

  /// Hiding returns the cards to their pool, so call this when the screen is unloaded, too.
  void OnVisibilityChanged(bool visible);
  /// Loads the lighting, for which the heroes' models wait. Needed each time that the screen is
  /// shown. `on_ready` is called at once if there is no lighting.
  void LoadLighting(std::function<void()> on_ready);
  bool IsLightingReady() const { return is_lighting_ready_; }
  // Open and close the grid of heroes.
  virtual void OnShowSelection() { SetSelectionShowing(true); }
  virtual void OnHideSelection() { SetSelectionShowing(false); }
  bool IsSelectionShowing() const { return is_selection_showing_; }

  /// Puts a hero into the first free slot. Does nothing if there is none, or he has a slot already.
  void AddTeamMember(const std::string& uid);
  /// The heroes' uids, in the order of their slots.
  std::vector<std::string> GetSelectedCharacters() const;
  bool IsAnyCharacterFatigued() const;
  void CleanUpExtraMemory();

 protected:
  using Card = TemplateCharacterCardElements;

  /// Elements of the screen. They must outlive the panel.
  struct Parts {
    IListBox& Grid;
    std::span<TemplateCharacterTeamMemberElements* const> Slots;
    /// Fills the screen; the parent of dragged cards.
    IElement& Root;
    ISpriteImage& Skrim;
  };

  /// Names for statistics.
  struct Context {
    std::string_view Healing;
    ProfilerContextId Capture;
    KpiId FrameRate;
  };

  TeamSelectSubView(GameScreenBase& screen, const Parts& parts, const Context& context,
                    std::function<void()> on_selection_changed);

  void RefreshCharacterCards();

  virtual void RefreshCharacterCard(const Card& card, const std::string& uid);
  /// If it returns false, `error_message` is set to the id of a text with the reason.
  virtual bool CanSelectCharacter(const std::string& uid, std::string_view& error_message) = 0;
  /// Like `CanSelectCharacter`, but shows the player the reason for a refusal.
  bool CheckCharacter(const std::string& uid);
  /// Called when the player touches a slot; opens the grid unless overridden.
  virtual void OnSlotSelected();
  virtual bool IsCharacterRecommended(const std::string& /*uid*/) const { return false; }
  /// Whether a tapped hero replaces the first one when the team is complete.
  virtual bool AllowTapToReplaceTeamMember() const { return false; }
  const std::vector<std::unique_ptr<TeamMemberSlot>>& GetTeamMemberSlots() const { return slots_; }

  /// Binds the callbacks of elements, since the elements outlive the panel.
  Lifetime lifetime_;

 private:
  TeamSelectDragDropHandler::Stage CreateStage(GameScreenBase& screen, const Parts& parts);
  TeamSelectDragDropHandler::Callbacks GetDragCallbacks();
  void OnLightingReady();
  void InitCharacterSelectionGrid();
  void ReturnCards();
  void OnCharacterSelectionButtonClicked(const std::string& uid);
  /// An empty `uid` clears the slot.
  void SetupTeamMemberSlot(TeamMemberSlot& slot, const std::string& uid);
  void SwapSlots(int index, int direction);
  void OnCharacterSelectionChanged();
  /// The slot of a hero, or null. For an empty uid, the first free slot.
  TeamMemberSlot* FindSlot(std::string_view uid) const;
  void SetSelectionShowing(bool is_showing);

  IListBox& grid_;
  const Context context_;
  const std::function<void()> on_selection_changed_;
  std::vector<std::unique_ptr<TeamMemberSlot>> slots_;
  /// From the pool, each with its hero's uid as its `Tag`.
  std::vector<Ref<Card>> cards_;
  bool is_selection_showing_ = false;
  /// When a tap last put a hero into the team, as `Clock::GetScaledTime`.
  float last_tap_time_ = -DOUBLE_TAP_TIME;
  LightPackHandle light_pack_;
  bool is_lighting_ready_ = false;
  /// A copy of the card that is being dragged; owned by the screen.
  Card* drag_card_ = nullptr;
  TeamSelectDragDropHandler drag_drop_;
  EventObservers events_;
};

}  // namespace Vantor
