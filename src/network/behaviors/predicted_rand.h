#pragma once

#include <cstdint>
#include <memory>
#include <optional>

#include "core/utils/sim_rand.h"
#include "core/vantor.h"

namespace Vantor {

class NetworkReader;
class NetworkWriter;

/// A generator of an entity, of which a device draws at once what its player does, while the
/// server's copy follows later. When the server has told how far its own is, the device's is
/// brought there.
class PredictedRand {
 public:
  /// That of the entity in this simulation.
  void Track(std::shared_ptr<SimRand> rand) { rand_ = std::move(rand); }

  // Where the server's is when the entity appears on a client.
  void WriteTo(NetworkWriter& writer) const;
  void ReadFrom(NetworkReader& reader);

  uint32_t GetCount() const { return rand_ ? static_cast<uint32_t>(rand_->Count) : 0; }
  /// The player does something that draws. `version` comes back with the server's answer.
  void NoteCommand(uint32_t version);
  /// The answer. One to an earlier command changes nothing; what has been drawn since stays drawn.
  void Confirm(uint32_t version, uint32_t server_count);
  /// For somebody whom others lead: his draws are the server's.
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
