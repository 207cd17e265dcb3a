/*
 * Runs the timers of one character's interaction and reports its stages as simulation events.
 * Start refills timers that have run out; Update then advances the active interaction or, while it
 * is idle, lets progress decay and the cooldown run down. Observers may interrupt the interaction
 * or destroy the character during an event, so Send tells its caller whether to go on. For the
 * same reason the state is changed before an event is sent.
 */
#include "entities/zones/interaction.h"

#include <algorithm>

#include "content/content_database.h"
#include "content/schema/world_sheets.h"
#include "core/utils/string_utils.h"
#include "entities/characters/entity_tag_utils.h"
#include "entities/state_hash.h"
#include "game/event_observers.h"
#include "platform/math/numbers.h"

namespace Vantor {

bool Interaction::Timer::Step(int dt) {
  // A timer already at 0 gives false, so a time of 0 never counts as running out.
  if (Left <= 0) return false;
  Left = std::max(Left - dt, 0);
  return Left == 0;
}

void Interaction::Timer::Decay(int dt) {
  constexpr int kRate = 2;
  // Progress is lost twice as fast as it was made: with Total 1000, Left 400 and dt 100, Left
  // becomes 600. A timer that has run out stays at 0.
  if (Left > 0 && Left < Total) Left += std::min(dt * kRate, Total - Left);
}

Interaction::Interaction(Entity& character, std::string_view id) : character_(&character), id_(id) {
  using Columns = InteractablesColumnId;
  const Row& row = Service::GetContentDatabase().GetRow(SheetId::Interactables, id);
  const auto tags = row.GetStringArray(Columns::Tags);
  tags_.assign(tags.begin(), tags.end());
  is_tag_required_ = row.GetBool(Columns::IsTagRequired);
  reset_type_ =
      StringUtils::ParseEnum<InteractableResetType>(row.GetString(Columns::ResetBehavior, ""));
  can_be_interrupted_ = row.GetBool(Columns::ResetFailure);
  const float modifier = row.GetFloat(Columns::TagTimeModifier);
  // The speed must be set before the timers are made, since MakeTimer divides by it. A modifier of
  // 0 leaves it at 1.
  if (modifier != 0 && HasTag()) speed_ = modifier;
  activation_ = MakeTimer(row.GetInt(Columns::ActivationTime));
  completion_ = MakeTimer(row.GetInt(Columns::CompletionTime));
  cooldown_ = MakeTimer(row.GetInt(Columns::CooldownTime));
  // MakeTimer returns a full timer, but a new interaction must not begin in its cooldown.
  cooldown_.Left = 0;
  for (const int time : row.GetIntArray(Columns::NotificationTimes)) {
    notifications_.push_back({MakeTimer(time).Total, std::nullopt});
  }
}

bool Interaction::HasTag() const {
  return character_ && std::ranges::any_of(tags_, [this](std::string_view tag) {
           return EntityTagUtils::HasTag(*character_.Get(), tag);
         });
}

Interaction::Timer Interaction::MakeTimer(int time) const {
  // A speed of 2 turns 3000 into 1500; negative times become 0.
  const int total = std::max(Numbers::ToInt32(static_cast<float>(time) / speed_), 0);
  return {total, total};
}

bool Interaction::IsAvailable() const { return !is_tag_required_ || HasTag(); }

void Interaction::Start() {
  activation_.Resume();
  completion_.Resume();
  for (Notification& notification : notifications_) notification.Left = notification.Time;
  cooldown_.Left = 0;
  is_active_ = true;
  if (Send(EventId::InteractionActivationStarted)) Send(EventId::InteractionTimerStarted);
}

void Interaction::Update(int dt) {
  if (is_active_) {
    UpdateActive(dt);
    return;
  }
  if (reset_type_ == InteractableResetType::Decay) {
    activation_.Decay(dt);
    completion_.Decay(dt);
  }
  cooldown_.Step(dt);
}

void Interaction::UpdateActive(int dt) {
  if (activation_.Step(dt) && !Send(EventId::InteractionActivationCompleted)) return;
  if (completion_.Left <= 0) return;
  for (Notification& notification : notifications_) {
    // With a time of 500 and steps of 200, Left goes 300, 100, -100, so the event comes in the
    // third step.
    if (!notification.Left || (*notification.Left -= dt) > 0) continue;
    notification.Left.reset();
    if (!Send(EventId::InteractionTimeIntervalCompleted, notification.Time)) return;
  }
  if (!completion_.Step(dt)) return;
  is_active_ = false;
  cooldown_.Reset();
  Send(EventId::InteractionTimerCompleted);
}

void Interaction::Interrupt() {
  if (!is_active_ || !can_be_interrupted_) return;
  // Pause and Decay keep the time that is left, while Nothing and Continue let the timers run on.
  switch (reset_type_) {
    case InteractableResetType::Reset:
      activation_.Reset();
      completion_.Reset();
      [[fallthrough]];
    case InteractableResetType::Pause:
    case InteractableResetType::Decay:
      is_active_ = false;
      break;
    case InteractableResetType::Nothing:
    case InteractableResetType::Continue:
      break;
  }
  Send(EventId::InteractionReset);
  if (character_ && reset_type_ != InteractableResetType::Continue) {
    Send(EventId::InteractionTimerCancelled);
  }
}

bool Interaction::Send(EventId id, int time) {
  SendSimEvent(id, InteractionEventInfo(character_.Get(), id_, time));
  return character_ && is_active_;
}

void Interaction::AddState(StateHash& hash) const {
  hash.Add(id_, speed_, is_active_, activation_.Left, completion_.Left, cooldown_.Left);
  for (const Notification& notification : notifications_) hash.Add(notification.Left);
}

}  // namespace Vantor
