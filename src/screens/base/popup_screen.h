#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "screens/base/game_screen.h"

namespace Vantor {

class PopupBackerScreen;

namespace PopupScreenConstants {

constexpr const char* ANIM_PARAM_SIZE = "size";
// The sizes of the frame.
constexpr int ANIM_VALUE_SIZE_SMALL = 1;
constexpr int ANIM_VALUE_SIZE_MEDIUM = 2;
constexpr int ANIM_VALUE_SIZE_LARGE = 3;
constexpr int ANIM_VALUE_SIZE_EXTRA_LARGE = 4;
constexpr int ANIM_VALUE_SIZE_FULL_SCREEN = 5;
constexpr int ANIM_VALUE_SIZE_UPGRADE = 6;
constexpr int ANIM_VALUE_SIZE_UPGRADE_TALL = 7;
constexpr int ANIM_VALUE_SIZE_SMALL_WIDE = 8;
// The panel sizes of alerts, in canvas units.
constexpr Vector2 POPUP_ALERT_SIZE_DEFAULT = {1024, 650};
constexpr Vector2 POPUP_ALERT_SIZE_SMALL = {585, 355};
constexpr Vector2 POPUP_ALERT_SIZE_SMALL_WIDE = {800, 355};

}  // namespace PopupScreenConstants

/// A popup's settings for its frame.
struct PopupFrame {
  std::string Title;
  /// The name of a sprite; empty for none.
  std::string TitleIcon;
  // Each of these two buttons is only shown if its callback is set.
  std::function<void()> OnInfo;
  std::function<void()> OnBack;
  bool HasCloseButton = true;
  bool HasPanel = true;
  /// Darkens everything behind the popup.
  bool HasScrim = true;
};

/// The common base of popups. Derive from `PopupScreen<T>`.
///
/// A visible popup handles the back button, and has a frame: a separate screen behind it. Sends
/// `PopupOpened` and `PopupClosed`.
class PopupScreenBase : public GameScreenBase {
 public:
  bool ShouldDestroyOnClose = false;

  /// Closes the popup unless `ShouldPreventClose` is set. Clicks on the frame's close button and on
  /// the scrim call this, too.
  void ClosePopup();

  // These may be called at any time.
  void SetPopupTitle(std::string_view title) { SetPopupTitleAndIcon(title, ""); }
  void SetPopupTitleAndIcon(std::string_view title, std::string_view icon);
  void UpdateInfoButton(std::function<void()> on_info);
  /// Shows a back button on the frame unless `on_back` is null. The device's back button calls
  /// `on_back`, too, instead of closing the popup.
  void UpdateBackButton(std::function<void()> on_back);
  void ToggleCloseButton(bool visible);
  void ToggleFrame(bool visible);
  void SetBGScrimVisibility(bool visible);

  bool OnBackButton() override;

 protected:
  explicit PopupScreenBase(const TemplateDescription& description) : GameScreenBase(description) {
    covers_screens_ = true;
  }

  /// The frame's size, which the layout has to fit.
  virtual int GetPopupSize() const { return PopupScreenConstants::ANIM_VALUE_SIZE_EXTRA_LARGE; }
  /// False for a player who has not completed the first tutorials.
  static bool MayLeavePopups();
  /// Closes the popup even if `ShouldPreventClose` is set, and passes `result` to `OnModalResult`.
  void CloseWithResult(bool result);

  void OnScreenUnloaded() override;
  void OnLoadFailed() override;
  void HandleVisibilityChange() override;

 private:
  void ShowBacker();
  void OnBackerLoaded(bool is_loaded);
  void RefreshBacker();
  void HideBacker();

  PopupFrame frame_;
  Ref<PopupBackerScreen> backer_;
  bool is_backer_from_pool_ = false;
};

/// A popup with the binding `T`. Open it as `ScreenMode::Popup`, or as `Overlay` over everything.
template <class T>
class PopupScreen : public ScreenBase<T, PopupScreenBase> {};

}  // namespace Vantor
