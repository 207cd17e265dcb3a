#pragma once

#include <string>
#include <string_view>

#include "core/vantor.h"
#include "screens/base/popup_screen.h"
#include "ui/bindings/profile_elements.h"
#include "ui/bindings/template_profile_pic_elements.h"

namespace Vantor {

/// The player's name, picture and level. A player without a name or picture, or who has to choose a
/// new name, can't leave the popup before the backend has accepted his choice.
class AccountDetailsPopupScreen final : public PopupScreen<ProfileElements> {
 public:
  /// Opens the popup, in which the player must choose or confirm his name.
  void SetupChangeNameScreen();

 private:
  void OnGameScreenLoaded() override;
  void OnVisibilityChanged() override;
  int GetPopupSize() const override { return PopupScreenConstants::ANIM_VALUE_SIZE_FULL_SCREEN; }

  /// The mode stays the same while another popup covers this one.
  enum class Mode {
    Viewing,
    Editing,
    /// Only an accepted name closes the popup.
    MustChoose,
  };

  void OnScreenClosed() override { mode_ = Mode::Viewing; }

  void Enter(Mode mode);
  void ShowView();
  void ShowEditor();
  void ShowPicture(std::string_view avatar) const;
  void PopulateExperienceUI() const;
  void PopulateAvatarList();
  void SelectAvatar(const TemplateProfilePicElements& picture, std::string_view uid);
  void Save();
  void OnAccepted();
  void OnRejected(std::string_view text_id, bool is_name);
  void SetSaveEnabled(bool is_enabled) const;

  TemplateLoader<TemplateProfilePicElements> avatar_template_{*this};
  Mode mode_ = Mode::Viewing;
  std::string selected_avatar_;
};

}  // namespace Vantor
