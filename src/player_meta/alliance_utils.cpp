/*
 * Answers questions about alliances from the game's constants, the content and the player's level.
 * Nothing is cached: each call reads its sources again.
 */
#include "player_meta/alliance_utils.h"

#include <algorithm>

#include "content/content_database.h"
#include "content/lang.h"
#include "content/schema/live_sheets.h"
#include "content/string_id.h"
#include "core/host/service.h"
#include "core/vantor.h"
#include "device/feature_utils.h"
#include "player_meta/player_meta_utils.h"
#include "player_model/context/game_constants.h"
#include "player_model/model/guild_info.h"

namespace Vantor::AllianceUtils {

using TarvoShared::GuildRole;
using TarvoShared::ConstantUtils::Get;
namespace GameConstants = TarvoShared::GameConstants;

bool IsAllianceUnlocked() {
  // The feature is checked first, so the level isn't read on devices without alliances.
  return FeatureUtils::IsAllianceFeatureAvailable() &&
         PlayerMetaUtils::GetLevel() >= Get(GameConstants::ALLIANCE_UNLOCK_LEVEL);
}

int32_t GetLowestLevel(int32_t asked) {
  // An alliance can't admit players who haven't unlocked alliances. With an unlock level of 10,
  // asking for 5 gives 10 and asking for 12 gives 12.
  return std::max(asked, Get(GameConstants::ALLIANCE_UNLOCK_LEVEL));
}

std::string GetRoleString(int32_t role) {
  const auto get_id = [&] {
    switch (static_cast<GuildRole>(role)) {
      case GuildRole::Officer:
        return StringId::ALLIANCE_OFFICER;
      case GuildRole::General:
        return StringId::ALLIANCE_GENERAL;
      case GuildRole::Leader:
        return StringId::ALLIANCE_LEADER;
      // Any other number, even one unknown to `GuildRole`, is shown as a plain member.
      default:
        return StringId::ALLIANCE_MEMBER;
    }
  };
  return Service::GetLang().Get(get_id());
}

std::string_view GetCreateCurrency() { return Get(GameConstants::SOFT_CURRENCY); }
int32_t GetCreateCost() {
  return TarvoShared::ConstantUtils::GetPrice(GameConstants::ALLIANCE_CREATION_COST);
}

std::string_view GetCrateRewardUidBasedOnPlayerLevel(std::string_view crate_uid) {
  return GetCrateRewardUid(crate_uid, PlayerMetaUtils::GetLevel());
}

CrateRewardData GetCrateRewardData(std::string_view alliance_reward_uid) {
  using Id = AllianceRewardsColumnId;
  const Pellix::Row& row =
      Service::GetContentDatabase().GetRow(SheetId::AllianceRewards, alliance_reward_uid);
  // The order must match the fields of `CrateRewardData`. The last three are all integers, so a
  // swap would compile unnoticed.
  return {row.GetStringArray(Id::ItemUids), row.GetIntArray(Id::ItemCounts),
          row.GetInt(Id::DataTapeQtyUi), row.GetInt(Id::MinLegendaryDataTapeUi),
          row.GetInt(Id::MinUltimateDataTapeUi)};
}

}  // namespace Vantor::AllianceUtils
