#pragma once

#include <string>

#include "platform/text/enum_table.h"

namespace Vantor::TarvoShared {

/// How a rule of the account or a command to the backend ended. The backend knows the same codes.
PELLIX_ENUM(GameStatus,
            // General.
            Ok,
            // Look-ups.
            MetaNotFound = 1000, PlayerNotFound, NotFound, MetaInconsistent, BattleResultNotFound,
            // Characters and account.
            FailedUnlockCharacter = 2000, PlayerCharacterNotFound, FailedRankUpCharacter,
            FailedLevelUpCharacter, FailedUpgradeSlotCharacter, FailedHealCharacter,
            FailedApplyXpItemsToCharacter, FailedAddXpToCharacter, FailedToValidateReservedWord,
            FailedToUpdateDisplayName, FailedToUpdateAvatar, FailedToUnlockAvatar,
            PlayerSquadNotFound,
            // Resources and rewards.
            NotEnoughResources = 3000, NotEnoughStock, DoesNotQualifyForReward, NotEnoughOpponents,
            // Missions.
            InvalidMission = 4000, IneligibleForMission, MissionSimulateNotEligible,
            MissionSimulateOnCooldown, MissionPowerLevelTooLow,
            // Store and claims.
            CannotRestock = 5000, CannotRefresh, CannotClaimReward, NotWithinDuration,
            // Alliances.
            AlreadyInAGuild = 6000, GuildNameAlreadyTaken, GuildIsFull, GuildIsNotOpenEnrollment,
            GuildScoreRequirementNotMet, NotInGuild, GuildNotFound, GuildIsOpenEnrollment,
            NotEnoughGuildRank, CannotEjectSelfFromGuild, CannotDemoteOwner = 6011,
            AlreadyNormalGuildMember, NotInSameGuild, GuildCrateCannotBeClaimed, NotEnoughLevel,
            GuildInvalidName, GuildInvalidDescription, Banned = 6666,
            // Requests.
            GenericError = 7000, InvalidArgument, MatchmakingUnsupportedRegion, TooManyNewPlayers,
            OldContent,
            // The command was applied, but the client's model differs from the backend's.
            Unsynchronized = 8000,
            // Unused. Reserved for tests of the backend.
            DebugExplosion = 9999);

/// Whether the backend has applied the command; also true for a refused name.
constexpr bool IsSuccessful(GameStatus status) {
  return status == GameStatus::Ok || status == GameStatus::FailedToValidateReservedWord ||
         status == GameStatus::Unsynchronized;
}

/// The name for log messages, such as "META_NOT_FOUND".
std::string GetBackendName(GameStatus status);

}  // namespace Vantor::TarvoShared
