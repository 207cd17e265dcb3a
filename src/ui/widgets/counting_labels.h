#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "core/vantor.h"
#include "screens/base/ui_sequence.h"
#include "ui/framework/elements.h"

namespace Vantor {

/// Shows how much the player has of an item, and counts to the new amount when that changes.
class CurrencyCounterDisplay {
 public:
  /// `animator` gets the trigger when the amount grows. A `max` above 0 is shown beside the amount.
  CurrencyCounterDisplay(ILabel& label, IElement& animator, std::string_view currency_uid,
                         int32_t max, std::string_view trigger_name);
  CurrencyCounterDisplay(const CurrencyCounterDisplay&) = delete;
  CurrencyCounterDisplay& operator=(const CurrencyCounterDisplay&) = delete;

  /// Call it when the inventory may have changed.
  void Update();
  /// The owner must step the sequence in each frame.
  UiSequence& GetSequence() { return sequence_; }

 private:
  static constexpr float ANIM_TIME_MAX = 1;
  /// Seconds for each unit that is counted, but at most `ANIM_TIME_MAX` in all.
  static constexpr float ANIM_TIME_MIN = 0.05F;

  void Show(int32_t amount);

  const Ref<ILabel> label_;
  const Ref<IElement> animator_;
  const std::string currency_uid_;
  const int32_t max_;
  const std::string trigger_name_;
  int32_t current_value_ = 0;
  UiSequence sequence_;
};

/// A number in a battle's results. A tween calls `Update` to count it up.
class BattleEndStatDisplay {
 public:
  enum class Kind { Count, Seconds, Percentage };

  /// Shows 0 until it is updated.
  BattleEndStatDisplay(ILabel& value_label, float start, float target, Kind kind = Kind::Count);

  float StartValue;
  float TargetValue;

  void Update(float value) const;

 private:
  Ref<ILabel> value_label_;
  Kind kind_;
};

}  // namespace Vantor
