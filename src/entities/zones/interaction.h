#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "content/schema/mission_words.h"
#include "entities/entity.h"
#include "game/event_id.h"

namespace Vantor {

/// The payload of `InteractableZoneEntered`, `InteractableZoneExited` and `Interaction…` events.
struct InteractionEventInfo final : public Object {
  InteractionEventInfo(Pellix::Entity* entity, std::string_view interaction_id, int time = 0)
      : Entity(entity), InteractionId(interaction_id), Time(time) {}

  Pellix::Entity* Entity;  // The character.
  std::string_view InteractionId;
  int Time;  // Milliseconds since the start, for `InteractionTimeIntervalCompleted`; else 0.
};

/// A character's use of an object of the map. The start begins two timers, one for the activation
/// and one for the completion. After the completion a cooldown delays the next start. All times are
/// in milliseconds.
class Interaction {
 public:
  /// `id`: a row of the sheet `Interactables`. The character's present tags determine the speed.
  Interaction(Entity& character, std::string_view id);

  /// Continues an interrupted interaction, or starts a new one.
  void Start();
  void Update(int dt);
  /// The content decides whether the progress is reset, decays, pauses or continues.
  void Interrupt();

  const std::string& GetId() const { return id_; }
  /// Whether the character has one of the required tags, or needs none.
  bool IsAvailable() const;
  bool IsActive() const { return is_active_; }
  bool IsInActivation() const { return is_active_ && activation_.Left > 0; }
  bool IsInCompletion() const { return is_active_ && completion_.Left > 0; }
  bool IsInCooldown() const { return !is_active_ && cooldown_.Left > 0; }

  int GetActivationTime() const { return activation_.Total; }
  int GetCompletionTime() const { return completion_.Total; }
  int GetCooldownTime() const { return cooldown_.Total; }
  int GetRemainingCompletionTime() const { return completion_.Left; }
  int GetRemainingCooldownTime() const { return cooldown_.Left; }

  void AddState(StateHash& hash) const;

 private:
  struct Timer {
    int Total = 0;
    int Left = 0;  // Never below 0.

    /// True in the step in which the timer runs out.
    bool Step(int dt);
    /// Reduces the progress of an interrupted timer.
    void Decay(int dt);
    /// Restarts the timer if it has run out.
    void Resume() { Left = Left > 0 ? Left : Total; }
    void Reset() { Left = Total; }
  };

  struct Notification {
    int Time;
    std::optional<int> Left;  // Empty once the notification is sent.
  };

  bool HasTag() const;
  Timer MakeTimer(int time) const;
  void UpdateActive(int dt);
  /// False if the interaction has ended, perhaps since an observer destroyed the character.
  bool Send(EventId id, int time = 0);

  EntityHandle character_;
  std::string id_;
  std::vector<std::string_view> tags_;
  bool is_tag_required_ = false;
  InteractableResetType reset_type_ = InteractableResetType::Nothing;
  bool can_be_interrupted_ = false;
  /// Divides all times.
  float speed_ = 1;

  bool is_active_ = false;
  Timer activation_;
  Timer completion_;
  Timer cooldown_;
  /// Each start of the interaction restarts all notification times, even after an interruption.
  std::vector<Notification> notifications_;
};

}  // namespace Vantor
