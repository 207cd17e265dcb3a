#pragma once

// Only for the sources of `PlayerMetaUtils`.

#include <memory>
#include <string_view>

#include "core/logging/debug.h"
#include "player_meta/player_command_utils.h"
#include "player_meta/player_meta_utils.h"
#include "player_model/context/game_constants.h"
#include "player_model/model/player_model.h"

namespace Vantor::TarvoShared {
struct GetDailyRivalOpponentResults;
}

namespace Vantor::PlayerMetaUtils {

/// Needed since the rules are named like the functions here that apply them.
namespace Rules = TarvoShared;
namespace GameConstants = TarvoShared::GameConstants;
using PlayerCommandUtils::Announce;
using PlayerCommandUtils::Predict;
using PlayerCommandUtils::Request;
using TarvoShared::PlayerModel;
using TarvoShared::View;

inline Uids ToUids(std::span<const TarvoShared::OptionalText> texts) {
  Uids uids;
  for (const TarvoShared::OptionalText& text : texts) uids.emplace_back(View(text));
  return uids;
}

template <class T>
RecordList<T> ListRecords(const TarvoShared::RecordMap<T>& map) {
  RecordList<T> records;
  for (const auto& [uid, record] : map) {
    if (record) records.push_back(record);
  }
  return records;
}

template <class T>
std::shared_ptr<T> FindRecord(const TarvoShared::RecordMap<T>& map, Uid uid) {
  const std::shared_ptr<T>* found = map.Find(uid);
  return found ? *found : nullptr;
}

/// Throws if the reply has no result.
template <class Result>
std::shared_ptr<Result> TakeResult(Reply& reply) {
  std::shared_ptr<Result> result = reply.Consume<Result>();
  if (!result) throw Exception("The reply to " + reply.GetAction() + " is empty");
  return result;
}

/// Sends a blocking command without arguments. Calls `process` with the result, then `callback`.
template <class Result>
bool Fetch(std::string_view suffix, void (*process)(const std::shared_ptr<Result>&),
           Callback callback) {
  const auto on_reply = [process, callback = std::move(callback)](Reply& reply) {
    process(TakeResult<Result>(reply));
    if (callback) callback();
  };
  return Request({.Suffix = suffix, .OnReply = on_reply, .IsBlocking = true});
}

void ProcessDailyRivalResult(const std::shared_ptr<Rules::GetDailyRivalOpponentResults>& result);

}  // namespace Vantor::PlayerMetaUtils
