#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>

#include "core/vantor.h"
#include "screens/base/ui_sequence.h"
#include "ui/framework/elements.h"

namespace Vantor {

class TemplateMeterCharElements;
class TemplateMeterElements;

/// Animates a bar from one share of its length to another; a second bar may run ahead of it. The
/// owner must play `GetSequence`.
class SequencedProgressMeter {
 public:
  /// When the animation has filled the meter, a repeatable one flashes, and any other glows.
  SequencedProgressMeter(ITemplate<TemplateMeterCharElements> meter, bool is_repeatable);
  /// For a meter that fills no template's slot. `place`: an element with the meter's full size.
  SequencedProgressMeter(const TemplateMeterCharElements& meter, IElement& place,
                         bool is_repeatable);
  explicit SequencedProgressMeter(ITemplate<TemplateMeterElements> meter);
  /// `bar` must have its full length. `delta_bar` may be null.
  SequencedProgressMeter(IElement& bar, IElement* delta_bar);
  SequencedProgressMeter(const SequencedProgressMeter&) = delete;
  SequencedProgressMeter& operator=(const SequencedProgressMeter&) = delete;
  /// Empties the sequence, which others may still be playing.
  ~SequencedProgressMeter() { *sequence_ = UiSequence(); }

  /// Measures the meter. Call it after the layout, and before `Initialize`.
  void OnReady();
  /// Queues the animation, or with `skip_fill_animation` shows the target. Values: 0 to 1.
  void Initialize(float start_value, float target_value, bool skip_fill_animation);
  void SetToTarget() const;
  /// Hides or restores the glow of a meter that the animation has filled.
  void ToggleVfx(bool visible) const;
  void ResetVfx() const { SetGlowing(false); }

  bool DidBecomeFull() const { return target_value_ >= 1 && start_value_ < target_value_; }
  const std::shared_ptr<UiSequence>& GetSequence() const { return sequence_; }

  /// Sets a meter without an animation; `share` from 0 to 1.
  static void SetStaticAmount(ITemplate<TemplateMeterCharElements> meter, float share);
  /// Call it when the meter is shown again: restores the glow that `SetStaticAmount` gave it.
  static void OnVisible(ITemplate<TemplateMeterCharElements> meter);

 private:
  /// How long a bar takes from empty to full.
  static constexpr float ANIM_TIME_SECS = 1.25F;
  static constexpr const char* ANIM_TRIGGER_DELTA_EFFECT = "showDeltaEffect";
  static constexpr const char* ANIM_BOOL_FULL_EFFECT = "progressFull";

  void QueueRun(const Ref<IElement>& bar, EaseType easing);
  /// `progress`: 0 at the start, 1 at the target.
  void Update(const Ref<IElement>& bar, float progress) const;
  void SetGlowing(bool glows) const;

  const Ref<IElement> bar_;
  const Ref<IElement> delta_bar_;
  const Ref<IElement> meter_container_;
  const Ref<IElement> animator_;
  const bool is_repeatable_ = false;
  Vector2 full_size_;
  float start_value_ = 0;
  float target_value_ = 0;
  const std::shared_ptr<UiSequence> sequence_ = std::make_shared<UiSequence>();
};

/// Animates the experience that a character has gained, level by level.
class XpProgressWrapper final : public SequencedProgressMeter {
 public:
  /// Queues the animation of a text that flies off the meter.
  using FlyoutTextHandler = std::function<void(UiSequence&, IElement* flyout, ILabel* flyout_label,
                                               const std::string& text)>;
  /// Elements that change with the meter; each may be null.
  struct Parts {
    Ref<IElement> FlyoutElement = {};
    Ref<ILabel> FlyoutLabel = {};
    Ref<ILabel> LevelLabel = {};
    Ref<ILabel> XpLabel = {};
    Ref<IElement> VfxAnimator = {};
  };
  /// `FromXp` and `ToXp` count from the beginning of their level.
  struct Gain {
    int32_t FromLevel = 1;
    int32_t FromXp = 0;
    int32_t ToLevel = 1;
    int32_t ToXp = 0;
  };

  XpProgressWrapper(ITemplate<TemplateMeterCharElements> meter, Parts parts,
                    FlyoutTextHandler flyout_text_handler, const Gain& gain);
  XpProgressWrapper(IElement& bar, IElement* delta_bar, Parts parts,
                    FlyoutTextHandler flyout_text_handler);

  /// Sets the gain. Restarts the meter if `OnReady` has been called, and otherwise updates only the
  /// texts.
  void SetData(const Gain& gain);
  /// The first call measures the bar and queues its animation. `should_queue_animations`: also
  /// queues those of the texts and of all further levels.
  void OnReady(bool should_queue_animations);
  /// Shows a character that has gained nothing, without an animation.
  void SetWithoutProgress() const;

 private:
  static constexpr const char* ANIM_TRIGGER_XP_VFX_SHOW = "vfxShowXP";

  // These functions work on the shown level, `gain_.FromLevel`.
  void InitializeLabels() const;
  void InitializeLevel();
  void QueueAnimations();
  void InitializeForNextLevel();
  /// 0 at the highest level.
  int32_t GetNextLevelXpRequirement() const;
  int32_t GetXpGainedInLevel() const;
  std::string GetXpText() const;
  /// Also true at the highest level of the content, whatever level the gain claims to reach.
  bool IsAtLastLevel() const;

  const Parts parts_;
  const FlyoutTextHandler flyout_text_handler_;
  /// What is left of the gain, from the shown level on.
  Gain gain_;
  bool is_initialized_ = false;
};

/// A meter of the player's shards, compared with what a character's next rank costs.
class DatatapeProgressWrapper final : public SequencedProgressMeter {
 public:
  struct Amounts {
    int32_t From = 0;
    int32_t To = 0;
    /// With 0, the meter is always full.
    int32_t NextLevelRequirement = 0;
  };

  /// `on_finish` runs once, when `OnEnd` of the sequence is called.
  DatatapeProgressWrapper(ITemplate<TemplateMeterCharElements> meter, const Amounts& amounts,
                          std::function<void()> on_finish = {});
  DatatapeProgressWrapper(const TemplateMeterCharElements& meter, IElement& place,
                          const Amounts& amounts, std::function<void()> on_finish = {});

  void Reset(const Amounts& amounts);
  void OnReady(bool skip_fill_animation);

 private:
  Amounts amounts_;
};

}  // namespace Vantor
