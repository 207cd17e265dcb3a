#pragma once

#include <cstdint>
#include <memory>
#include <optional>

#include "core/utils/sim_rand.h"
#include "core/vantor.h"

namespace Vantor {

class NetworkReader;
class NetworkWriter;

/// An entity's random generator. A device uses it at once for its player's actions, and the
/// server's replica later. The server then sends its generator's count, by which the device's one
/// is corrected.
class PredictedRand {
 public:
  /// The entity's generator in this simulation.
  void Track(std::shared_ptr<SimRand> rand) { rand_ = std::move(rand); }

  // Where the server's is when the entity appears on a client.
  void WriteTo(NetworkWriter& writer) const;
  void ReadFrom(NetworkReader& reader);

  uint32_t GetCount() const { return rand_ ? static_cast<uint32_t>(rand_->Count) : 0; }
  /// The player does something that uses random numbers. `version` is returned with the server's
  /// answer.
  void NoteCommand(uint32_t version);
  /// The server's answer. Ignored if it is to an earlier command; numbers used since then stay
  /// used.
  void Confirm(uint32_t version, uint32_t server_count);
  /// For characters that this device doesn't control: takes over the server's count.
  void Follow(uint32_t server_count);

 private:
  void MoveTo(int64_t server_count, int64_t target);

  std::shared_ptr<SimRand> rand_;
  /// Where the server's is known to have been.
  std::optional<SimRand> rollback_;
  uint32_t command_version_ = 0;
  int32_t command_count_ = 0;
};

}  // namespace Vantor
