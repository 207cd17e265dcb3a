/*
 * Fills in match descriptions from constants and settings: a default one, and, built on top of it,
 * the one for a headless server.
 */
#include "match/battle_match_info.h"

#include "content/configs/constants.h"
#include "content/configs/settings.h"
#include "core/vantor.h"
#include "match/relay/battle_server_proof.h"
#include "platform/system/crypto.h"

namespace Vantor {

std::shared_ptr<BattleMatchInfo> BattleMatchInfo::CreateBattleDefaults() {
  auto info = std::make_shared<BattleMatchInfo>();
  info->Players = Constants::MATCH_PLAYER_COUNT_DEFAULT;
  // Not a plain assignment: the IsBotMatch setting can still turn this into true.
  info->SetIfBotMatch(false);
  return info;
}

std::shared_ptr<BattleMatchInfo> BattleMatchInfo::CreateServerDefaults() {
  const Settings& settings = Settings::GetInstance();
  std::shared_ptr<BattleMatchInfo> info = CreateBattleDefaults();
  info->Room = settings.HeadlessServerRoom;
  if (info->Room.empty()) {
    // Six random bytes give twelve hex digits, so servers without a configured room get different
    // ones.
    info->Room = std::string(ROOM_BY_HAND) + Crypto::ToHex(Crypto::RandomBytes(6));
  }
  // With 0 players, the match would count as full, and nobody could join.
  if (settings.HeadlessServerPlayers > 0) {
    info->Players = static_cast<uint8_t>(settings.HeadlessServerPlayers);
  }
  info->MapId = settings.ArenaMapId;
  info->BotLevel = settings.BotLevel;
  return info;
}

void BattleMatchInfo::SetIfBotMatch(bool is_bot_match) {
  IsBotMatch = is_bot_match || Settings::GetInstance().IsBotMatch;
}

std::string BattleMatchInfo::GetOpponentName() const {
  // An opponent without a name gives an empty text, not "Self".
  return OpponentInfo ? OpponentInfo->OpponentName.value_or("") : "Self";
}

}  // namespace Vantor
