#pragma once

#include <algorithm>
#include <array>
#include <cstddef>
#include <cstdint>

namespace Vantor {

/// A player's orders for his hero's stance and weapon.
enum class CombatOrder : uint8_t { Idle, Deflect, Ready, Attack, Release };

/// The successful orders to a character, in order, to be sent to peers. Only the last few are kept.
class CombatOrderLog {
 public:
  struct Entry {
    CombatOrder Order = CombatOrder::Idle;
    /// How many orders of this kind there have been, including this one.
    int Version = 0;
    /// For a release: the result of its press, see `WeaponSimComponent::GetPressYield`.
    int Yield = 0;
  };

  void Note(const Entry& entry) { entries_[count_++ % entries_.size()] = entry; }
  /// Calls `call` with all entries since the last call with this `read`, which begins at 0.
  void ReadNew(size_t& read, auto&& call) const {
    for (read = std::max(read, count_ - std::min(count_, entries_.size())); read < count_; read++) {
      call(entries_[read % entries_.size()]);
    }
  }

 private:
  std::array<Entry, 16> entries_;
  size_t count_ = 0;
};

}  // namespace Vantor
