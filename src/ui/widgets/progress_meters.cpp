#include "ui/widgets/progress_meters.h"

#include <algorithm>
#include <any>
#include <utility>

#include "content/lang.h"
#include "content/string_id.h"
#include "core/host/service.h"
#include "player_model/rules/character_stats.h"
#include "ui/bindings/template_meter_char_elements.h"
#include "ui/bindings/template_meter_elements.h"
#include "ui/widgets/ui_utils.h"

namespace Vantor {

namespace {

/// The tag of a slot whose meter `SetStaticAmount` has filled.
struct FullMeterTag {};

}  // namespace

SequencedProgressMeter::SequencedProgressMeter(ITemplate<TemplateMeterCharElements> meter,
                                               bool is_repeatable)
    : SequencedProgressMeter(meter.GetInstance(), meter.GetElement(), is_repeatable) {}

SequencedProgressMeter::SequencedProgressMeter(const TemplateMeterCharElements& meter,
                                               IElement& place, bool is_repeatable)
    : bar_(&meter.GetMeterProgressElement()),
      delta_bar_(&meter.GetMeterDeltaElement()),
      meter_container_(&place),
      animator_(&meter.GetMeterCharElement()),
      is_repeatable_(is_repeatable) {
  bar_->SetSize({});
  delta_bar_->SetSize({});
}

SequencedProgressMeter::SequencedProgressMeter(ITemplate<TemplateMeterElements> meter)
    : bar_(&meter.GetInstance().GetMeterFillElement()),
      meter_container_(&meter.GetElement()),
      animator_(&meter.GetInstance().GetMeterElement()) {
  meter.GetInstance().GetMeterProgressFullElement().SetVisible(false);
}

SequencedProgressMeter::SequencedProgressMeter(IElement& bar, IElement* delta_bar)
    : bar_(&bar), delta_bar_(delta_bar), full_size_(bar.GetSize()) {}

void SequencedProgressMeter::OnReady() {
  if (meter_container_) full_size_ = meter_container_->GetSize();
  bar_->SetSize(full_size_);
  if (delta_bar_) delta_bar_->SetSize(full_size_);
  ResetVfx();
}

void SequencedProgressMeter::Initialize(float start_value, float target_value,
                                        bool skip_fill_animation) {
  start_value_ = start_value;
  target_value_ = target_value;
  if (skip_fill_animation) {
    SetToTarget();
  } else {
    if (delta_bar_) {
      delta_bar_->SetVisible(true);
      QueueRun(delta_bar_, EaseType::QuadOut);
    }
    QueueRun(bar_, EaseType::SineOut);
  }
  if (!animator_ || !DidBecomeFull()) return;
  sequence_->Enqueue<UiSequenceAnimator>(0, *animator_,
                                         is_repeatable_
                                             ? AnimCommand::SetupTrigger(ANIM_TRIGGER_DELTA_EFFECT)
                                             : AnimCommand::SetupBool(ANIM_BOOL_FULL_EFFECT, true));
}

void SequencedProgressMeter::QueueRun(const Ref<IElement>& bar, EaseType easing) {
  Update(bar, 0);
  sequence_->Enqueue<UiSequenceTween>(
      target_value_ * ANIM_TIME_SECS, [this, bar](float progress) { Update(bar, progress); }, 0, 1,
      easing);
}

void SequencedProgressMeter::Update(const Ref<IElement>& bar, float progress) const {
  if (!bar) return;
  const float share = start_value_ + (target_value_ - start_value_) * progress;
  bar->SetSize({share * full_size_.X, full_size_.Y});
  if (bar == bar_ && progress >= 1 && delta_bar_) delta_bar_->SetVisible(false);
}

void SequencedProgressMeter::SetToTarget() const {
  Update(bar_, 1);
  if (target_value_ >= 1) SetGlowing(true);
}

void SequencedProgressMeter::ToggleVfx(bool visible) const {
  if (!is_repeatable_ && DidBecomeFull()) SetGlowing(visible);
}

void SequencedProgressMeter::SetGlowing(bool glows) const {
  if (animator_) animator_->SetAnimatorBool(ANIM_BOOL_FULL_EFFECT, glows);
}

void SequencedProgressMeter::SetStaticAmount(ITemplate<TemplateMeterCharElements> meter,
                                             float share) {
  const TemplateMeterCharElements& elements = meter.GetInstance();
  const Vector2 size = meter.GetElement().GetSize();
  elements.GetMeterProgressElement().SetSize({size.X * std::clamp(share, 0.0F, 1.0F), size.Y});
  elements.GetMeterDeltaElement().SetVisible(false);
  elements.GetMeterCharElement().SetAnimatorBool(ANIM_BOOL_FULL_EFFECT, share >= 1);
  meter.GetElement().Tag = share >= 1 ? FullMeterTag{} : std::any();
}

void SequencedProgressMeter::OnVisible(ITemplate<TemplateMeterCharElements> meter) {
  if (!std::any_cast<FullMeterTag>(&meter.GetElement().Tag)) return;
  meter.GetInstance().GetMeterCharElement().SetAnimatorBool(ANIM_BOOL_FULL_EFFECT, true);
}

XpProgressWrapper::XpProgressWrapper(ITemplate<TemplateMeterCharElements> meter, Parts parts,
                                     FlyoutTextHandler flyout_text_handler, const Gain& gain)
    : SequencedProgressMeter(meter, /*is_repeatable=*/true),
      parts_(parts),
      flyout_text_handler_(std::move(flyout_text_handler)) {
  SetData(gain);
}

XpProgressWrapper::XpProgressWrapper(IElement& bar, IElement* delta_bar, Parts parts,
                                     FlyoutTextHandler flyout_text_handler)
    : SequencedProgressMeter(bar, delta_bar),
      parts_(parts),
      flyout_text_handler_(std::move(flyout_text_handler)) {}

void XpProgressWrapper::SetData(const Gain& gain) {
  gain_ = gain;
  if (!is_initialized_) return InitializeLabels();
  GetSequence()->Clear();
  InitializeLevel();
}

void XpProgressWrapper::OnReady(bool should_queue_animations) {
  if (!std::exchange(is_initialized_, true)) {
    SequencedProgressMeter::OnReady();
    InitializeLevel();
  }
  if (should_queue_animations) QueueAnimations();
}

void XpProgressWrapper::SetWithoutProgress() const {
  SetToTarget();
  InitializeLabels();
  if (parts_.XpLabel) parts_.XpLabel->SetVisible(false);
}

void XpProgressWrapper::InitializeLabels() const {
  if (parts_.LevelLabel) {
    parts_.LevelLabel->SetText(
        Service::GetLang().Get(StringId::CHARACTER_LEVEL_FORMAT, gain_.FromLevel));
  }
  if (parts_.XpLabel) parts_.XpLabel->SetText(GetXpText());
}

void XpProgressWrapper::InitializeLevel() {
  InitializeLabels();
  const int32_t requirement = GetNextLevelXpRequirement();
  Initialize(UIUtils::GetShare(gain_.FromXp, requirement),
             IsAtLastLevel() ? UIUtils::GetShare(gain_.ToXp, requirement) : 1,
             /*skip_fill_animation=*/false);
}

void XpProgressWrapper::QueueAnimations() {
  UiSequence& sequence = *GetSequence();
  if (parts_.VfxAnimator && DidBecomeFull()) {
    sequence.Enqueue<UiSequenceAnimator>(0, *parts_.VfxAnimator,
                                         AnimCommand::SetupTrigger(ANIM_TRIGGER_XP_VFX_SHOW));
  }
  const auto queue_flyout = [&](const std::string& text) {
    flyout_text_handler_(sequence, parts_.FlyoutElement.Get(), parts_.FlyoutLabel.Get(), text);
  };
  const std::string xp_text = GetXpText();
  if (!xp_text.empty()) queue_flyout(xp_text);
  if (IsAtLastLevel()) return;
  queue_flyout(Service::GetLang().Get(StringId::LEVEL_UP));
  sequence.Enqueue<UiSequenceTimedCallback>(0, [this] { InitializeForNextLevel(); });
}

void XpProgressWrapper::InitializeForNextLevel() {
  // A character gains at most one level at a time, so `FromXp` may be more than this level takes.
  gain_.FromXp = std::max(gain_.FromXp - GetNextLevelXpRequirement(), 0);
  gain_.FromLevel++;
  InitializeLevel();
  QueueAnimations();
}

int32_t XpProgressWrapper::GetNextLevelXpRequirement() const {
  const std::string_view level = TarvoShared::CharacterStatsUtils::GetLevelUid(gain_.FromLevel + 1);
  return level.empty() ? 0 : TarvoShared::CharacterStatsUtils::GetLevelXpCost(level);
}

bool XpProgressWrapper::IsAtLastLevel() const {
  return gain_.FromLevel >= gain_.ToLevel ||
         TarvoShared::CharacterStatsUtils::GetLevelUid(gain_.FromLevel + 1).empty();
}

int32_t XpProgressWrapper::GetXpGainedInLevel() const {
  const int32_t requirement = GetNextLevelXpRequirement();
  if (requirement == 0) return 0;
  return (IsAtLastLevel() ? gain_.ToXp : requirement) - gain_.FromXp;
}

std::string XpProgressWrapper::GetXpText() const {
  const int32_t gained = GetXpGainedInLevel();
  return gained < 1 ? "" : Service::GetLang().Get(StringId::ADD_QUANTITY_FORMAT, gained);
}

DatatapeProgressWrapper::DatatapeProgressWrapper(ITemplate<TemplateMeterCharElements> meter,
                                                 const Amounts& amounts,
                                                 std::function<void()> on_finish)
    : DatatapeProgressWrapper(meter.GetInstance(), meter.GetElement(), amounts,
                              std::move(on_finish)) {}

DatatapeProgressWrapper::DatatapeProgressWrapper(const TemplateMeterCharElements& meter,
                                                 IElement& place, const Amounts& amounts,
                                                 std::function<void()> on_finish)
    : SequencedProgressMeter(meter, place, /*is_repeatable=*/false), amounts_(amounts) {
  GetSequence()->SetEndCallback(std::move(on_finish));
}

void DatatapeProgressWrapper::Reset(const Amounts& amounts) {
  amounts_ = amounts;
  GetSequence()->Clear();
}

void DatatapeProgressWrapper::OnReady(bool skip_fill_animation) {
  SequencedProgressMeter::OnReady();
  Initialize(UIUtils::GetShare(amounts_.From, amounts_.NextLevelRequirement),
             UIUtils::GetShare(amounts_.To, amounts_.NextLevelRequirement), skip_fill_animation);
}

}  // namespace Vantor
