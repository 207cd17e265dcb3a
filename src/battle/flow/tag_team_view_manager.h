#pragma once

#include <string_view>

#include "game/event_observers.h"
#include "platform/scenes/ref.h"

namespace Pellix {
class Entity;
}

namespace Vantor {

struct CharacterSwapEventInfo;
class DialogRespawnScreen;

/// Shows hero swaps of the client's simulation, and keeps the camera with the player's active hero.
class TagTeamViewManager {
 public:
  /// Played on the character that is swapped in.
  static constexpr std::string_view TAG_TEAM_SWAP_TIMELINE = "timeline_swap_ability";

  TagTeamViewManager();
  TagTeamViewManager(const TagTeamViewManager&) = delete;
  TagTeamViewManager& operator=(const TagTeamViewManager&) = delete;
  ~TagTeamViewManager();

 private:
  static void OnCharacterSwapStarted(const CharacterSwapEventInfo& swap);
  static void OnCharacterSwappedIn(Entity& entity);
  static void OnCharacterSwappedOut(Entity& entity);
  void OnCharacterAutoSwapStarted(const Entity& player);
  void CloseRespawnDialog();

  /// Taken from the pool of screens; may be null.
  Ref<DialogRespawnScreen> respawn_dialog_;
  EventObservers events_;
};

}  // namespace Vantor
