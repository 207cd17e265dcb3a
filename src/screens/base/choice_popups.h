#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "screens/base/popup_screen.h"
#include "ui/bindings/generic_alert_elements.h"
#include "ui/bindings/popup_confirm_small_elements.h"
#include "ui/bindings/rate_this_game_elements.h"

namespace Vantor {

/// A yes/no question, destroyed when it closes. Closing it and the back button mean no. It may
/// outlive the caller: keep the returned screen as an `OwnedScreen` if `on_answer` captures `this`.
class YesNoPopupScreen final : public PopupScreen<GenericAlertElements> {
 public:
  using OnAnswer = std::function<void(bool is_yes)>;
  /// The safe answer. It gets the main button, which the Return key presses.
  enum class Harmless { Yes, No };
  struct Question {
    std::string Title;
    std::string Description;
    // Empty for the default texts.
    std::string YesText = {};
    std::string NoText = {};
    /// Shown over everything, needs an answer, and tutorials can't lock its buttons.
    bool IsUrgent = false;
    Harmless MainAnswer = Harmless::Yes;
  };

  static Ref<YesNoPopupScreen> ShowYesNoPopup(std::string_view title, std::string_view description,
                                              OnAnswer on_answer,
                                              Harmless main_answer = Harmless::Yes);
  // Urgent questions; see `Question::IsUrgent`.
  static Ref<YesNoPopupScreen> ShowYesNoAlert(std::string_view title, std::string_view description,
                                              OnAnswer on_answer,
                                              Harmless main_answer = Harmless::Yes);
  static Ref<YesNoPopupScreen> ShowCustomChoice(std::string_view title,
                                                std::string_view description,
                                                std::string_view yes_text, std::string_view no_text,
                                                OnAnswer on_answer);

  YesNoPopupScreen(Question question, OnAnswer on_answer);

  bool OnBackButton() override;

 private:
  void OnGameScreenLoaded() override;
  void OnVisibilityChanged() override;
  int GetPopupSize() const override { return PopupScreenConstants::ANIM_VALUE_SIZE_SMALL; }

  Question question_;
};

/// A dialog to confirm or cancel something. Its owner keeps it, and reopens it for each question.
class ConfirmationPopupScreen final : public PopupScreen<PopupConfirmSmallElements> {
 public:
  void SetText(std::string_view title, std::string_view description);
  /// `on_confirm` is called at most once, before the popup closes.
  void SetCallback(std::function<void()> on_confirm) { on_confirm_ = std::move(on_confirm); }
  /// If `enabled`, there is only the confirm button. Always removes the frame's close button.
  void EnableOnButtonMode(bool enabled);

 private:
  void OnGameScreenLoaded() override { TryInitialize(); }
  int GetPopupSize() const override { return PopupScreenConstants::ANIM_VALUE_SIZE_SMALL; }

  void TryInitialize();

  std::string description_;
  std::function<void()> on_confirm_;
  bool use_one_button_ = false;
};

/// A popup with a text and one button, which closes the popup.
class AlertSingleButtonPopupScreen : public PopupScreen<GenericAlertElements> {
 public:
  AlertSingleButtonPopupScreen(std::string_view title, std::string_view description,
                               std::string_view button_text, bool destroy_on_close);

  std::string ButtonText;

  /// The size of the panel, in canvas units.
  void SetAlertScreenSize(Vector2 size);
  /// Call this after changing `ButtonText`. Not needed before the popup has loaded.
  void TryInitialize();

 protected:
  /// Called once the popup has loaded, and by `TryInitialize`.
  virtual void OnScreenInitialized();
  void OnGameScreenLoaded() override { OnScreenInitialized(); }
  int GetPopupSize() const override { return PopupScreenConstants::ANIM_VALUE_SIZE_SMALL; }

 private:
  std::string description_;
  Vector2 screen_size_ = PopupScreenConstants::POPUP_ALERT_SIZE_DEFAULT;
};

/// Asks for a rating, and opens the store after a yes. Closing it doesn't count as an answer.
class RateGamePopupScreen final : public PopupScreen<RateThisGameElements> {
 public:
  explicit RateGamePopupScreen(bool destroy_on_close);

 private:
  void OnGameScreenLoaded() override;
  void Answer(bool is_yes);
};

}  // namespace Vantor
