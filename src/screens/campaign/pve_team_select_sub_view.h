#pragma once

#include <span>
#include <string>
#include <vector>

#include "screens/campaign/team_select_sub_view.h"
#include "ui/bindings/btn_template_icon_small_elements.h"
#include "ui/bindings/mission_details_elements.h"

namespace Vantor {

/// The panel on which the player chooses a hero who meets a mission's requirements.
class PveTeamSelectSubView final : public TeamSelectSubView {
 public:
  using RoleTemplate = TemplateLoader<BtnTemplateIconSmallElements>;

  /// `role_template` must exist as long as the screen.
  PveTeamSelectSubView(GameScreen<MissionDetailsElements>& screen,
                       const RoleTemplate& role_template,
                       std::function<void()> on_selection_changed);

  /// Keeps the chosen hero. If there is none, selects the first of `pre_selected`.
  void SetMission(std::string_view mission_uid, std::span<const std::string> pre_selected);
  /// If invalid, shows the player the reason, unless no hero is chosen.
  bool CheckIfSelectionIsValid();

  void OnShowSelection() override;
  void OnHideSelection() override;

 private:
  void RefreshCharacterCard(const Card& card, const std::string& uid) override;
  bool CanSelectCharacter(const std::string& uid, std::string_view& error_message) override;
  bool IsCharacterRecommended(const std::string& uid) const override;
  bool AllowTapToReplaceTeamMember() const override { return true; }

  void UpdateFilterGrid() const;
  bool IsStrongEnough(std::string_view uid) const;
  std::span<const std::string_view> GetRecommendedRoles() const;

  const MissionDetailsElements& elements_;
  const RoleTemplate& role_template_;
  std::string mission_uid_;
  bool is_grid_shown_ = false;
};

}  // namespace Vantor
