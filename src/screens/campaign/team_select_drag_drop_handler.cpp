/*
 * Turns a long press on a card into a drag. OnPress notes the card and starts a timer; OnIdle
 * gives the press up if the finger scrolls or strays, otherwise OnPressTimer picks the card up and
 * OnIdle moves the floating card with the finger. OnRelease sends it flying to a slot or back, or
 * clicks the card if it is released where it was. While press_ ends with the touch, carried_uid_
 * stays set until EndTweening, so a drag that is cut short needs ResetPress before EndTweening.
 */
#include "screens/campaign/team_select_drag_drop_handler.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "camera_input/input_manager.h"
#include "core/host/service.h"
#include "platform/rendering/screen.h"
#include "platform/scenes/scene_object.h"
#include "platform/ui/event_system.h"
#include "platform/ui/selectable.h"
#include "player_meta/player_meta_utils.h"

namespace Vantor {
namespace {

Vector2 GetMiddle(const IElement& element) { return GetMiddleOnScreen(*element.GetSceneObject()); }

bool IsOn(const IElement& element, Vector2 position) {
  const Vector2 way = position - GetMiddle(element);
  return std::abs(way.X) <= element.GetPixelWidth() / 2 &&
         std::abs(way.Y) <= element.GetPixelHeight() / 2;
}

}  // namespace

TeamSelectDragDropHandler::TeamSelectDragDropHandler(Stage stage, Callbacks callbacks)
    : stage_(std::move(stage)), callbacks_(std::move(callbacks)) {
  stage_.FloatingCard.SetVisible(false);
}

void TeamSelectDragDropHandler::Enable() {
  // Ends an earlier registration, so that calling Enable twice doesn't observe touches twice.
  touches_.End();
  if (!PlayerMetaUtils::HasCompletedFue()) return;
  touches_ = Service::GetUserInput().RegisterObserver(static_cast<IInputObserver*>(this),
                                                      InputLayer::UIElements);
}

void TeamSelectDragDropHandler::Disable() {
  touches_.End();
  // Must come before EndTweening, which empties carried_uid_: ResetPress needs it to know that the
  // list has to be enabled again.
  ResetPress();
  EndTweening();
}

EatResponse TeamSelectDragDropHandler::OnPress(const TouchInfo& touch) {
  if (press_ && (press_->Id == touch.Id || !Service::GetUserInput().IsPressed(press_->Id))) {
    // `OnRelease` isn't called for a touch during which input was disabled.
    ResetPress();
    EndTweening();
  }
  // One card at a time: carried_uid_ is still set while a released card flies, when press_ is
  // already empty.
  if (press_ || !carried_uid_.empty()) return EatResponse::NotEaten;
  const Ref<EventSystem> system = EventSystem::GetCurrent();
  const Ref<SceneObject> selected = system ? system->GetSelectedObject() : nullptr;
  const auto pressed = std::ranges::find_if(cards_, [&](const Card& card) {
    return selected && card.Button && card.Button->GetSceneObject() == selected;
  });
  if (pressed == cards_.end() || !callbacks_.IsCardEligible(pressed->Uid)) {
    return EatResponse::NotEaten;
  }
  // Copies the card, so clearing cards_ doesn't affect the press. With the card's middle at (300,
  // 500) and a touch at (310, 520), the offset is (-10, -20), which keeps the card from jumping to
  // the finger.
  press_ = {touch.Id, touch.Position, *pressed, GetMiddle(*pressed->Button) - touch.Position};
  press_timer_.Start(PRESS_TIME, [this] { OnPressTimer(); });
  return EatResponse::NotEaten;
}

EatResponse TeamSelectDragDropHandler::OnIdle(float) {
  const InputManager& input = Service::GetUserInput();
  if (!press_ || !input.IsPressed(press_->Id)) return EatResponse::NotEaten;
  const Vector2 position = input.GetPosition(press_->Id);
  if (!carried_uid_.empty()) {
    MoveFloatingCard(position + press_->Offset);
    return EatResponse::NotEaten;
  }
  const Vector2 way = position - press_->Start;
  // Mostly vertical movement beyond the threshold belongs to the list: with a threshold of 10, (3,
  // 12) scrolls and (12, 3) doesn't.
  const bool scrolls =
      std::abs(way.X) < std::abs(way.Y) &&
      Length(way) > static_cast<float>(EventSystem::GetCurrent()->GetDragThreshold());
  const Ref<IButton>& pressed = press_->Pressed.Button;
  if (scrolls || !pressed || !IsWithinReach(*pressed, position)) ResetPress();
  return EatResponse::NotEaten;
}

// press_ is set here, since ResetPress, the one place that clears it, also stops the timer.
void TeamSelectDragDropHandler::OnPressTimer() {
  // Another finger may have pressed something else meanwhile.
  const Ref<EventSystem> system = EventSystem::GetCurrent();
  const Ref<IButton>& pressed = press_->Pressed.Button;
  if (!system || !pressed || system->GetSelectedObject() != pressed->GetSceneObject()) return;
  carried_uid_ = press_->Pressed.Uid;
  stage_.FloatingCard.SetVisible(true);
  // This is the middle that the card had when it was pressed, so the copy appears right there
  // before OnIdle makes it follow the finger.
  MoveFloatingCard(press_->Start + press_->Offset);
  stage_.Skrim.SetAlpha(SKRIM_ALPHA);
  // ResetPress puts this state back, so a list that was disabled before the drag stays disabled.
  was_list_enabled_ = stage_.List.IsEnabled();
  stage_.List.SetEnabled(false);
  callbacks_.OnCardPickedUp(carried_uid_);
}

EatResponse TeamSelectDragDropHandler::OnRelease(const TouchInfo& touch) {
  if (!press_ || press_->Id != touch.Id) return EatResponse::NotEaten;
  // A copy, since ResetPress destroys press_ while the button is still needed.
  const Ref<IButton> origin = press_->Pressed.Button;
  if (carried_uid_.empty()) {
    ResetPress();
  } else if (origin && IsOn(*origin, touch.Position)) {
    ResetPress();
    EndTweening();
    // The floating card covers the button, which wouldn't get the click otherwise.
    origin->GetSceneObject()->Get<Selectable>()->OnClicked();
  } else {
    const int slot = FindSlot(touch.Position);
    // Starts before OnSlotChosen, so that a Disable from within that callback also ends this
    // flight. Without a slot, the card flies back to its button, or hovers in place for the time
    // of the flight if the button is gone.
    StartTweening(slot >= 0 ? GetMiddle(*stage_.Slots[slot])
                  : origin  ? GetMiddle(*origin)
                            : position_);
    if (slot >= 0) callbacks_.OnSlotChosen(carried_uid_, slot);
    ResetPress();
  }
  return EatResponse::NotEaten;
}

void TeamSelectDragDropHandler::ResetPress() {
  press_timer_.Stop();
  // Without a press, for example during a flight, the list has been restored already. Without a
  // carried card, it wasn't disabled.
  if (!std::exchange(press_, std::nullopt) || carried_uid_.empty()) return;
  stage_.List.SetEnabled(was_list_enabled_);
}

bool TeamSelectDragDropHandler::IsWithinReach(const IElement& place, Vector2 position) const {
  const Vector2 way = position - GetMiddle(place);
  return std::abs(way.X) <= stage_.FloatingCard.GetPixelWidth() &&
         std::abs(way.Y) <= stage_.FloatingCard.GetPixelHeight();
}

int TeamSelectDragDropHandler::FindSlot(Vector2 position) const {
  int nearest = -1;
  float least = INFINITY;
  for (int i = 0; i < static_cast<int>(stage_.Slots.size()); i++) {
    const float way = Length(position - GetMiddle(*stage_.Slots[i]));
    // Equal distances are skipped, so the lower index wins a tie.
    if (way >= least || !IsWithinReach(*stage_.Slots[i], position)) continue;
    nearest = i;
    least = way;
  }
  return nearest;
}

void TeamSelectDragDropHandler::StartTweening(const Vector2& destination) {
  tween_time_ = 0;
  // `start` is captured by value, because each move changes position_. After 0.1 of 0.25 seconds
  // the card is 40% along: from x 100 to 300, it is at 180.
  flight_.Start([this, start = position_, destination](float dt) {
    tween_time_ += dt;
    if (tween_time_ >= TWEEN_TIME) return EndTweening();
    MoveFloatingCard(start + (destination - start) * (tween_time_ / TWEEN_TIME));
  });
}

void TeamSelectDragDropHandler::EndTweening() {
  flight_.Stop();
  if (carried_uid_.empty()) return;
  stage_.FloatingCard.SetVisible(false);
  stage_.Skrim.SetAlpha(0);
  // carried_uid_ is emptied before the callback runs, so a nested call returns above and the card
  // isn't reported twice.
  callbacks_.OnCardDropped(std::exchange(carried_uid_, ""));
}

void TeamSelectDragDropHandler::MoveFloatingCard(Vector2 position) {
  position_ = position;
  const auto width = static_cast<float>(Screen::GetWidth());
  const auto height = static_cast<float>(Screen::GetHeight());
  // Converts from an origin in the corner to one in the middle: on a screen of 1920 by 1080,
  // (1060, 540) becomes (100, 0).
  stage_.FloatingCard.SetScreenPosition({position.X - width / 2, position.Y - height / 2, 0});
}

}  // namespace Vantor
