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

/// Gives the characters of the client's simulation their models, one in each frame so that a wave
/// stalls none, and plays what their rows name for entering, stepping, stopping and dying.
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
  /// At that event `play` gets the column's value for its character, unless it is empty.
  void React(EventId id, Column column, void (*play)(Entity& entity, std::string_view uid));
  static void OnBuffUpdated(const BuffUpdateInfo& update);

  CharacterPools pools_;
  /// Those without a model, the oldest first.
  std::vector<EntityHandle> delayed_character_setups_;
  EventObservers events_;
};

}  // namespace Vantor
