#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "core/vantor.h"
#include "ui/bindings/template_character_team_member_elements.h"
#include "ui/widgets/character_geometry_control_wrapper.h"
#include "ui/widgets/character_reward_readiness_wrapper.h"

namespace Vantor {

/// One place in a team: a button while it is empty, and otherwise the hero in person. It decides
/// nothing; its panel does.
class TeamMemberSlot {
 public:
  static constexpr std::string_view CONTEXT_PVE = "pve_team_select";

  /// `elements` must outlive it. `heal_context`: where the player is, for statistics.
  TeamMemberSlot(int index, TemplateCharacterTeamMemberElements& elements,
                 std::string_view heal_context, const std::function<void()>& on_selected,
                 std::function<void()> on_removed);

  /// Empty for nobody. The model comes with `UpdateCharacterAsset`.
  void Setup(std::string character_uid);
  void UpdateCharacterAsset();
  void UpdateHealState();
  void ToggleAllowRemove(bool can_remove);

  const std::string& GetCharacterUid() const { return character_uid_; }

 private:
  TemplateCharacterTeamMemberElements& elements_;
  CharacterRewardReadinessWrapper reward_readiness_;
  CharacterGeometryControlWrapper figure_;
  std::string character_uid_;
  bool allow_remove_ = false;
};

}  // namespace Vantor
