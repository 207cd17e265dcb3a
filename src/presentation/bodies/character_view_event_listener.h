#pragma once

#include <vector>

#include "core/time/time_observers.h"
#include "entities/entity.h"
#include "game/event_observers.h"
#include "presentation/bodies/character_pools.h"

namespace Pellix {
struct Column;
}

namespace Vantor {

struct BuffUpdateInfo;

/// Gives the characters of the client's simulation their models, only one in each frame, so that a
/// wave of characters causes no stall. Also plays the timelines and sounds that their rows
/// name for events such as steps and death.
class CharacterViewEventListener final : private IViewFrameTimeObserver {
 public:
  CharacterViewEventListener();
  CharacterViewEventListener(const CharacterViewEventListener&) = delete;
  CharacterViewEventListener& operator=(const CharacterViewEventListener&) = delete;
  /// To be destroyed after the characters.
  ~CharacterViewEventListener();

  CharacterPools& GetCharacterPools() { return pools_; }

 private:
  void OnViewFrameTime(float dt) override;

  void OnCharacterDestroyed(Entity& entity);
  /// At the event `id`, calls `play` with the character's value in `column`, unless that is empty.
  void React(EventId id, Column column, void (*play)(Entity& entity, std::string_view uid));
  static void OnBuffUpdated(const BuffUpdateInfo& update);

  CharacterPools pools_;
  /// Characters without a model yet, the oldest first.
  std::vector<EntityHandle> delayed_character_setups_;
  EventObservers events_;
};

}  // namespace Vantor
