#pragma once

#include <algorithm>
#include <array>
#include <cstddef>
#include <cstdint>

namespace Vantor {

/// Orders for a character's stance and weapon.
enum class CombatOrder : uint8_t { Idle, Deflect, Ready, Attack, Release };

/// A character's last accepted orders, the oldest first, to be sent to peers.
class CombatOrderLog {
 public:
  struct Entry {
    CombatOrder Order = CombatOrder::Idle;
    /// How many orders of this kind there have been, including this one.
    int Version = 0;
    /// For `Release`: the shots since the trigger was pressed, or the charge in percent.
    int Yield = 0;
  };

  void Note(const Entry& entry) { entries_[count_++ % entries_.size()] = entry; }
  /// Calls `call` with the entries that the caller hasn't read yet, as far as they are kept. `read`
  /// is the caller's position in the log, at first 0.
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
