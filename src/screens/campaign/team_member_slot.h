#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>

#include "camera_input/input_observer.h"
#include "core/vantor.h"
#include "platform/system/subscription.h"
#include "screens/campaign/character_reward_readiness_wrapper.h"
#include "ui/bindings/template_character_team_member_elements.h"
#include "ui/widgets/character_geometry_control_wrapper.h"

namespace Vantor {

class GameScreenBase;

/// A slot of a team: a button while it is empty, otherwise the hero's figure. Lets the player heal
/// a tired hero. Reports other input to the owner, which changes the team.
class TeamMemberSlot final : private IInputObserver {
 public:
  // Where the player is when he heals a hero, for statistics.
  static constexpr std::string_view CONTEXT_PVE = "pve_team_select";
  static constexpr std::string_view CONTEXT_PVP = "pvp_team_select";

  struct Callbacks {
    std::function<void()> OnSelected;
    std::function<void()> OnRemoved;
    /// The hero was swiped to the right (1) or the left (-1).
    std::function<void(int direction)> OnSwapped;
  };

  /// `screen` and `elements` must outlive the slot.
  TeamMemberSlot(int index, GameScreenBase& screen, TemplateCharacterTeamMemberElements& elements,
                 std::string_view heal_context, Callbacks callbacks);
  TeamMemberSlot(const TeamMemberSlot&) = delete;
  TeamMemberSlot& operator=(const TeamMemberSlot&) = delete;

  /// Makes heroes shown later use the rotation that their content has for this slot, or else
  /// `degrees`.
  void SetDefaultRotation(float degrees) { default_rotation_ = degrees; }

  /// `character_uid`: empty for an empty slot. `UpdateCharacterAsset` loads the model.
  void Setup(std::string character_uid);
  void UpdateCharacterAsset();
  void UpdateHealState();
  void ToggleAllowRemove(bool can_remove);
  void CleanUpExtraMemory() { figure_.Unload(); }

  const std::string& GetCharacterUid() const { return character_uid_; }
  /// Where heroes can be dropped.
  IElement& GetElement() const { return elements_.GetCharacterTeamMemberElement(); }

 private:
  struct Press {
    int Id;
    float Start;
  };

  EatResponse OnPress(const TouchInfo& touch) override;
  EatResponse OnRelease(const TouchInfo& touch) override;

  void ShowFatigue(bool is_tired) const;

  const int index_;
  GameScreenBase& screen_;
  TemplateCharacterTeamMemberElements& elements_;
  const Callbacks callbacks_;
  CharacterRewardReadinessWrapper reward_readiness_;
  CharacterGeometryControlWrapper figure_;
  std::string character_uid_;
  std::optional<float> default_rotation_;
  bool allow_remove_ = false;
  std::optional<Press> press_;
  Subscription touches_;
};

}  // namespace Vantor
