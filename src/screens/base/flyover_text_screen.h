#pragma once

#include <string>
#include <string_view>

#include "screens/base/game_screen.h"
#include "ui/bindings/notification_global_error_elements.h"

namespace Vantor {

/// A banner with one line, which disappears by itself.
class FlyoverTextScreen final : public GameScreen<NotificationGlobalErrorElements> {
 public:
  /// Replaces the current message; does nothing on a server.
  static void ShowMessage(std::string_view message);

  void SetMessage(std::string_view message);
  /// Shows the banner again for its full time.
  void TriggerShow();

 private:
  // Seconds of view time. Long messages stay until they can be read.
  static constexpr float SHOW_TIME = 2;
  static constexpr float SHOW_TIME_PER_BYTE = 0.06F;
  static constexpr float HIDE_TIME = 2;

  void OnGameScreenLoaded() override { GetElements().GetTextLabel().SetText(message_); }
  void OnVisibilityChanged() override { IsVisible() ? TriggerShow() : timer_.Stop(); }
  void Animate(bool show) const;

  std::string message_;
  ViewTimer timer_;
};

/// Owns the game's only banner.
class FlyoverTextManager {
 public:
  void Show(std::string_view message);

 private:
  OwnedScreen<FlyoverTextScreen> screen_;
};

}  // namespace Vantor
