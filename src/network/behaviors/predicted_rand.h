#pragma once

#include <cstdint>
#include <memory>
#include <optional>

#include "core/utils/sim_rand.h"
#include "core/vantor.h"

namespace Vantor {

class NetworkReader;
class NetworkWriter;

/// Keeps an entity's random generator the same on the server and on a client. The player's device
/// uses random numbers before the server does. The server's answer then corrects the device's
/// generator.
class PredictedRand {
 public:
  /// Sets the entity's random generator, which this class then keeps synchronized.
  void Track(std::shared_ptr<SimRand> rand) { rand_ = std::move(rand); }

  // Both functions transfer the server generator's state when the entity is spawned on a client.
  void WriteTo(NetworkWriter& writer) const;
  void ReadFrom(NetworkReader& reader);

  uint32_t GetCount() const { return rand_ ? static_cast<uint32_t>(rand_->Count) : 0; }
  /// Prepares for the server's answer to a command of this device's player. `version`: the number
  /// of the command, for `Confirm`.
  void NoteCommand(uint32_t version);
  /// Corrects the generator after the server's answer to the last noted command. Other answers are
  /// ignored. `server_count`: how many numbers the server's generator has produced.
  void Confirm(uint32_t version, uint32_t server_count);
  /// Sets the generator to the state of the server's, which has produced `server_count` numbers.
  void Follow(uint32_t server_count);

 private:
  void MoveTo(int64_t server_count, int64_t target);

  std::shared_ptr<SimRand> rand_;
  /// The last known state of the server's generator.
  std::optional<SimRand> rollback_;
  uint32_t command_version_ = 0;
  int32_t command_count_ = 0;
};

}  // namespace Vantor
