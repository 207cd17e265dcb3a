/*
 * Two copies of a generator are kept: `rand_`, shared with the entity, may run ahead, while
 * `rollback_` follows the server's. A generator moves forward by drawing numbers and moves back by
 * copying `rollback_`, so `ReadFrom` has to supply that state before any correction takes effect.
 */
#include "network/behaviors/predicted_rand.h"

#include "network/wire/network_reader.h"
#include "network/wire/network_writer.h"

namespace Vantor {

/// The maximum number of random numbers that are skipped at once, far more than any battle needs.
/// Without this limit, a hostile server could keep the device busy.
static constexpr int64_t kMaxDraws = 100'000;

// The drawn numbers are discarded. A count that has already been reached changes nothing.
static void AdvanceRngCount(SimRand& rand, int64_t count) {
  while (rand.Count < count) rand.Range(0, 10);
}

void PredictedRand::WriteTo(NetworkWriter& writer) const {
  const SimRand& rand = *rand_;
  writer.WritePackedUInt32(static_cast<uint32_t>(rand.Id));
  writer.WritePackedUInt32(static_cast<uint32_t>(rand.Count));
  writer.Write(rand.GetSeed().SimSeedA);
  writer.Write(rand.GetSeed().SimSeedB);
}

void PredictedRand::ReadFrom(NetworkReader& reader) {
  rand_->Id = static_cast<int32_t>(reader.ReadPackedUInt32());
  rand_->Count = static_cast<int32_t>(reader.ReadPackedUInt32());
  const auto seed_a = reader.Read<uint32_t>();
  rand_->SetSeed({seed_a, reader.Read<uint32_t>()});
  rollback_ = *rand_;
}

void PredictedRand::NoteCommand(uint32_t version) {
  command_version_ = version;
  command_count_ = rand_->Count;
}

// Numbers drawn since `NoteCommand` stay on top of the server's count. If the command was noted at
// 10, the device is now at 13 and the server reports 12, the target is 13 + 12 - 10 = 15.
void PredictedRand::Confirm(uint32_t version, uint32_t server_count) {
  if (version != command_version_) return;
  MoveTo(server_count, int64_t{rand_->Count} + server_count - command_count_);
}

void PredictedRand::Follow(uint32_t server_count) { MoveTo(server_count, server_count); }

void PredictedRand::MoveTo(int64_t server_count, int64_t target) {
  // Checked before either generator changes, so a rejected correction leaves both as they were.
  if (!rollback_ || target < 0 || std::max(server_count, target) > rollback_->Count + kMaxDraws) {
    return;
  }
  AdvanceRngCount(*rollback_, server_count);
  if (target < rand_->Count) {
    rand_->Count = rollback_->Count;
    rand_->SetSeed(rollback_->GetSeed());
  }
  AdvanceRngCount(*rand_, target);
}

}  // namespace Vantor
