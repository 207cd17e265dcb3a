/*
 * Writes changing numbers into labels. The currency counter reads the inventory itself and queues
 * a tween in its own sequence, which passes each step to `Show`. The stat display only holds its
 * start and target, and formats whatever value its caller passes to `Update`. Both skip the label
 * if its reference is null.
 */
#include "ui/widgets/counting_labels.h"

#include <algorithm>
#include <cmath>

#include "content/lang.h"
#include "content/string_id.h"
#include "core/host/service.h"
#include "platform/math/numbers.h"
#include "player_meta/player_meta_utils.h"
#include "ui/widgets/string_format_utils.h"

namespace Vantor {

CurrencyCounterDisplay::CurrencyCounterDisplay(ILabel& label, IElement& animator,
                                               std::string_view currency_uid, int32_t max,
                                               std::string_view trigger_name)
    : label_(&label),
      animator_(&animator),
      currency_uid_(currency_uid),
      max_(max),
      trigger_name_(trigger_name) {
  // Starts at the amount the player has now, so the first display neither counts up nor fires the
  // trigger.
  Show(PlayerMetaUtils::GetInventoryQuantity(currency_uid_));
}

void CurrencyCounterDisplay::Update() {
  const int32_t target = PlayerMetaUtils::GetInventoryQuantity(currency_uid_);
  // Cleared even if the label already shows `target`: a running count may lead to another amount.
  sequence_.Clear();
  if (target == current_value_) return;
  if (current_value_ < target && animator_) animator_->SetAnimatorTrigger(trigger_name_);
  // `current_value_` is the number shown last, so a count that was interrupted goes on from there
  // without a jump.
  const auto from = static_cast<float>(current_value_);
  const auto to = static_cast<float>(target);
  // A float can't represent large amounts exactly, so the last value is `target` itself.
  const auto show = [=, this](float value) {
    Show(value == to ? target : Numbers::ToInt32(value));
  };
  // The time is 0.05 seconds per unit up to 1 second: 10 units take 0.5 seconds, and 20 or more
  // take the full second.
  sequence_.Enqueue<UiSequenceTween>(std::min(std::abs(to - from) * ANIM_TIME_MIN, ANIM_TIME_MAX),
                                     show, from, to, EaseType::SineOut);
}

void CurrencyCounterDisplay::Show(int32_t amount) {
  // Stored before the label is checked, so that `Update` compares with the right amount even
  // without a label.
  current_value_ = amount;
  if (!label_) return;
  label_->SetText(max_ > 0 ? StringFormatUtils::FormatShare(amount, max_)
                           : Service::GetLang().InjectNumericCommas(amount));
}

BattleEndStatDisplay::BattleEndStatDisplay(ILabel& value_label, float start, float target,
                                           Kind kind)
    : StartValue(start), TargetValue(target), value_label_(&value_label), kind_(kind) {
  Update(0);
}

void BattleEndStatDisplay::Update(float value) const {
  if (!value_label_) return;
  const Lang& lang = Service::GetLang();
  switch (kind_) {
    case Kind::Count:
      return value_label_->SetText(lang.InjectNumericCommas(Numbers::ToInt32(value)));
    case Kind::Seconds: {
      // Negative values become 0. There is no split into hours: 125 gives 2 and 5, and 3600 gives
      // 60 and 0.
      const int32_t seconds = std::max(0, Numbers::ToInt32(value));
      return value_label_->SetText(
          lang.Get(StringId::TIMER_COUNTER_FORMAT, seconds / 60, seconds % 60));
    }
    // Rounds down, so 99.9 is shown as 99, and 100 appears only when the value really gets there.
    case Kind::Percentage:
      return value_label_->SetText(
          lang.Get(StringId::PERCENT_FORMAT, Numbers::ToInt32(std::floor(value))));
  }
}

}  // namespace Vantor
