#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "camera_input/input_observer.h"
#include "core/host/tickers.h"
#include "platform/input/reaction_time.h"
#include "screens/base/game_screen.h"
#include "screens/base/ui_sequence.h"
#include "ui/bindings/template_reward_h_desc_vfx_elements.h"
#include "ui/widgets/atlas_manager.h"
#include "ui/widgets/counting_labels.h"
#include "ui/widgets/progress_meters.h"

namespace Vantor {

/// The base of the screens for a battle's result, which is revealed step by step in real time; a
/// tap skips to the end. The next wipe destroys the screen. Derive from `BattleEndScreenBase`.
class BattleEndScreen : public GameScreenBase, private IInputObserver {
 public:
  /// Starts the reveal, once the screen is loaded and visible.
  void TryStartAnimations();
  /// Ignores the back button: the player must press the continue button.
  bool OnBackButton() override { return true; }

 protected:
  static constexpr EaseType COUNTER_EASE_TYPE = EaseType::Linear;
  static constexpr float ANIM_TIME_COUNTER = 0.8F;
  static constexpr float ANIM_TIME_FLYOUT = 2;

  explicit BattleEndScreen(const TemplateDescription& description);

  /// Fill the elements here; the atlases have loaded. Must call `SetContinueButton`.
  virtual void Initialize() = 0;
  /// Add the steps of the reveal to `sequence_` here.
  virtual void StartAnimations() = 0;
  /// Called before `on_close_`; not called if the screen can't load.
  virtual void OnContinueButtonPressed() {}

  /// The button is enabled once the reveal has begun.
  void SetContinueButton(IButton& button);
  /// Adds a row for an item of the inventory, without its count.
  TemplateRewardHDescVfxElements& AddRewardItem(IListBox& grid, std::string_view reward_uid);
  /// Adds a row for a reward that isn't an item, without its count.
  TemplateRewardHDescVfxElements& AddRewardItem(IListBox& grid, std::string_view reward_name,
                                                std::string_view reward_icon);
  /// `label` is not changed before the step begins. `gain` may be negative.
  static UiStep MakeCount(ILabel& label, int32_t from, int32_t gain);
  /// Counts up to the value of `stat`. A gain of 1 or less is shown at once.
  void QueueCount(const BattleEndStatDisplay& stat);
  /// Adds a step that fills all experience meters at the same time.
  void QueueXPUpdates();
  /// Does nothing if `flyout` is null.
  static void QueueFlyoutText(UiSequence& sequence, IElement* flyout, ILabel* flyout_label,
                              const std::string& text);

  // Overrides must call these.
  void OnGameScreenLoaded() override;
  void OnGameScreenUnloaded() override;
  void OnVisibilityChanged() override;
  void OnVisibleAndLayoutReady() override { CheckIfReadyToStart(); }

  std::function<void()> on_close_;
  std::vector<std::unique_ptr<XpProgressWrapper>> xp_meters_;
  std::vector<BattleEndStatDisplay> stat_displays_;
  UiSequence sequence_;

 private:
  enum class Progress { Loading, Loaded, Initialized, Revealing };

  void OnLoadFailed() override;
  void TryInitialize();
  void CheckIfReadyToStart();
  void Continue();
  TemplateRewardHDescVfxElements& AddRewardRow(IListBox& grid, std::string_view name);
  EatResponse OnTap(Entity* target, Vector2 position) override;

  Progress progress_ = Progress::Loading;
  bool is_waiting_to_start_ = false;
  TemplateLoader<TemplateRewardHDescVfxElements> reward_template_{*this};
  std::vector<AtlasHold> atlases_;
  Ref<IButton> continue_button_;
  TrueFrameTicker frames_;
  Subscription taps_;
  ReactionTime reaction_time_;
};

template <class T>
class BattleEndScreenBase : public ScreenBase<T, BattleEndScreen> {
 protected:
  /// `on_close` is called at most once: when the player continues, or if the screen can't load.
  explicit BattleEndScreenBase(const std::function<void()>& on_close) {
    this->on_close_ = on_close;
  }
};

}  // namespace Vantor
