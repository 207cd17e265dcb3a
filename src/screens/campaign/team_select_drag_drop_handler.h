#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "camera_input/input_observer.h"
#include "core/host/tickers.h"
#include "core/host/timers.h"
#include "core/vantor.h"
#include "ui/framework/elements.h"

namespace Vantor {

/// Lets the player hold a card of a scrolling list, and drag it to a slot. The card flies to that
/// slot or back; the owner changes the team. A card that is released where it was counts as
/// clicked, however long it was held.
class TeamSelectDragDropHandler final : private IInputObserver {
 public:
  /// Seconds for which a card is held before it can be dragged.
  static constexpr float PRESS_TIME = 0.25F;
  static constexpr float TWEEN_TIME = 0.25F;
  static constexpr float SKRIM_ALPHA = 0.7F;

  struct Stage {
    /// The card that is dragged and flies. Its parent must fill the screen.
    IElement& FloatingCard;
    IListBox& List;
    std::vector<IElement*> Slots;
    /// Darkens the background while a card is dragged.
    ISpriteImage& Skrim;
  };
  /// `uid`: the hero or squad on the card.
  struct Callbacks {
    std::function<bool(const std::string& uid)> IsCardEligible;
    /// The floating card must now look like the card of `uid`.
    std::function<void(const std::string& uid)> OnCardPickedUp;
    std::function<void(const std::string& uid, int slot)> OnSlotChosen;
    /// The card has landed, on a slot or back in the list.
    std::function<void(const std::string& uid)> OnCardDropped;
  };

  /// The elements must outlive the handler.
  TeamSelectDragDropHandler(Stage stage, Callbacks callbacks);
  TeamSelectDragDropHandler(const TeamSelectDragDropHandler&) = delete;
  TeamSelectDragDropHandler& operator=(const TeamSelectDragDropHandler&) = delete;

  /// `button`: the part of the card that fingers press.
  void AddSelectionCard(std::string uid, IButton& button) {
    cards_.push_back({std::move(uid), &button});
  }
  void ClearSelectionCards() { cards_.clear(); }

  /// Does nothing until the player has completed the first tutorials.
  void Enable();
  /// Ignores touches until `Enable`, and ends the drag or flight of a card at once.
  void Disable();

 private:
  struct Card {
    std::string Uid;
    Ref<IButton> Button;
  };
  struct Press {
    int Id = 0;
    Vector2 Start;
    Card Pressed;
    /// From the finger to the middle of the card.
    Vector2 Offset;
  };

  EatResponse OnPress(const TouchInfo& touch) override;
  EatResponse OnIdle(float dt) override;
  EatResponse OnRelease(const TouchInfo& touch) override;

  void OnPressTimer();
  void ResetPress();
  /// Whether `position` is at most a card's size away from the middle of `place` along each axis.
  /// Generous, since the finger and the card hide `place`.
  bool IsWithinReach(const IElement& place, Vector2 position) const;
  /// The nearest slot within reach; -1 if there is none.
  int FindSlot(Vector2 position) const;
  void StartTweening(const Vector2& destination);
  void EndTweening();
  void MoveFloatingCard(Vector2 position);

  const Stage stage_;
  const Callbacks callbacks_;
  std::vector<Card> cards_;
  std::optional<Press> press_;
  ViewTimer press_timer_;
  /// The uid of the dragged or flying card; empty without one.
  std::string carried_uid_;
  Vector2 position_;
  float tween_time_ = 0;
  ViewFrameTicker flight_;
  bool was_list_enabled_ = false;
  Subscription touches_;
};

}  // namespace Vantor
