/*
 * Defines the account's initial hints, and leaves copying and comparing whole accounts to
 * `WholeRecords`.
 */
#include "player_model/model/player_model.h"

#include "backend/json/json_conversion.h"
#include "player_model/model/whole_records.h"

// Pairs with the `extern template` in the header, which tells including files to rely on this
// instantiation.
template const Corvane::Tarvo::MetaModel&
Corvane::Tarvo::MetaModel::Of<Vantor::TarvoShared::PlayerModel>();

namespace Vantor::TarvoShared {

RecordMap<Seeable> PlayerModel::GetInitialSeeables() {
  RecordMap<Seeable> seeables;
  for (const std::string_view key :
       {Seeable::GUILD_CRATE_EVENT_ACTIVE, Seeable::GUILD_CRATE_READY}) {
    // The timestamp must not be 0, which counts as unseen.
    seeables.Add(key, std::make_shared<Seeable>(Seeable{.IsSeen = true, .Timestamp = 1}));
  }
  return seeables;
}

PlayerModel PlayerModel::Clone() const { return WholeRecords::Copy(*this); }

bool PlayerModel::operator==(const PlayerModel& other) const {
  return WholeRecords::AreEqual(*this, other);
}

}  // namespace Vantor::TarvoShared
