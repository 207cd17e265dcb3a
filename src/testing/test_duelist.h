#pragma once

#include <random>

#include "content/schema/mission_words.h"
#include "entities/entity.h"

namespace Vantor {

/// Fights like an experienced player: ducks and peeks, fires and lets the weapon cool, runs to
/// other cover, uses the ability and swaps.
class TestDuelist {
 public:
  explicit TestDuelist(uint32_t seed) : random_(seed) {}

  /// Moves the hero like the button for this direction. Does nothing if the way is closed.
  static void Dash(Entity& hero, NodeLinkType direction);

  /// To be called in each step with the hero in play, null before he has spawned. Attacks the
  /// opponent's hero, and now and then a troop.
  void Act(Entity* hero);

 private:
  const Entity* ChooseTarget(const Entity& hero);
  uint32_t Draw(uint32_t count) { return static_cast<uint32_t>(random_() % count); }
  void Choose(Entity& hero);
  bool TrySwap(Entity& hero);
  void Duck(Entity& hero);
  void Fire(Entity& hero);

  std::mt19937 random_;
  bool is_peeking_ = false;
  bool is_trigger_held_ = false;
  /// Steps until the duelist does something else.
  int patience_ = 0;
  int last_health_ = 0;
  int steps_ = 0;
};

}  // namespace Vantor
