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

/// The panel of a screen on which a team is chosen: slots, and a grid of the player's heroes. The
/// team is empty whenever the screen comes.
class TeamSelectSubView {
 public:
  static constexpr std::string_view DEFAULT_LIGHTPACK_UID = "lp_team_select_screen";
  /// Seconds within which two taps on a card are one.
  static constexpr float DOUBLE_TAP_TIME = 0.4F;

  TeamSelectSubView(const TeamSelectSubView&) = delete;
  TeamSelectSubView& operator=(const TeamSelectSubView&) = delete;
  virtual ~TeamSelectSubView();

  /// Hiding gives the cards back to their pool, so it is also due when the screen is unloaded.
  void OnVisibilityChanged(bool visible);
  /// The heroes' models wait for their light, each time that the screen comes. `on_ready` is called
  /// at once if there is none.
  void LoadLighting(std::function<void()> on_ready);
  bool IsLightingReady() const { return is_lighting_ready_; }
  // The grid.
  virtual void OnShowSelection() { SetSelectionShowing(true); }
  virtual void OnHideSelection() { SetSelectionShowing(false); }
  bool IsSelectionShowing() const { return is_selection_showing_; }

  /// Into the first free slot, if there is one.
  void AddTeamMember(const std::string& uid);
  /// In the order of their slots.
  std::vector<std::string> GetSelectedCharacters() const;
  bool IsAnyCharacterFatigued() const;
  void CleanUpExtraMemory();

 protected:
  using Card = TemplateCharacterCardElements;

  /// Elements of the screen, which outlive this.
  struct Parts {
    IListBox& Grid;
    std::span<TemplateCharacterTeamMemberElements* const> Slots;
    /// Fills the screen; cards that are dragged lie below it.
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
  /// `error_message`: id of a text with the reason for a refusal.
  virtual bool CanSelectCharacter(const std::string& uid, std::string_view& error_message) = 0;
  /// The same, and shows the reason to the player.
  bool CheckCharacter(const std::string& uid);
  /// The grid was asked for by a touch on a slot.
  virtual void OnSlotSelected();
  virtual bool IsCharacterRecommended(const std::string& /*uid*/) const { return false; }
  /// Whether a hero takes the first one's place when the team is complete.
  virtual bool AllowTapToReplaceTeamMember() const { return false; }
  const std::vector<std::unique_ptr<TeamMemberSlot>>& GetTeamMemberSlots() const { return slots_; }

  /// Binds what elements call, since they outlive the panel.
  Lifetime lifetime_;

 private:
  TeamSelectDragDropHandler::Stage CreateStage(GameScreenBase& screen, const Parts& parts);
  TeamSelectDragDropHandler::Callbacks GetDragCallbacks();
  void OnLightingReady();
  void InitCharacterSelectionGrid();
  void ReturnCards();
  void OnCharacterSelectionButtonClicked(const std::string& uid);
  /// Empty for an empty slot.
  void SetupTeamMemberSlot(TeamMemberSlot& slot, const std::string& uid);
  void SwapSlots(int index, int direction);
  void OnCharacterSelectionChanged();
  /// Null if none holds him; for an empty uid the first that is free.
  TeamMemberSlot* FindSlot(std::string_view uid) const;
  void SetSelectionShowing(bool is_showing);

  IListBox& grid_;
  const Context context_;
  const std::function<void()> on_selection_changed_;
  std::vector<std::unique_ptr<TeamMemberSlot>> slots_;
  /// Lent by their pool, each with its hero's uid as its tag.
  std::vector<Ref<Card>> cards_;
  bool is_selection_showing_ = false;
  /// When one of them was last put into the team by a tap.
  float last_tap_time_ = -DOUBLE_TAP_TIME;
  LightPackHandle light_pack_;
  bool is_lighting_ready_ = false;
  /// The copy of a card that is dragged; of the screen.
  Card* drag_card_ = nullptr;
  TeamSelectDragDropHandler drag_drop_;
  EventObservers events_;
};

}  // namespace Vantor
