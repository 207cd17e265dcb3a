#pragma once

#include "platform/text/enum_table.h"

namespace Corvane::Tarvo::inline Client {

/// The statuses of commands that the client itself knows. The backend may answer with any other
/// number too, such as those of the game's rules.
PELLIX_ENUM(CommandStatusCode,
            // The reply has not arrived yet.
            StatusNotSet = -1,
            // Of these, only `Success` counts as a success for every command.
            Success = 0, SuccessWithNoResponseFound = 99,
            // Temporary failures: the command is sent again.
            ABTestNoData = 727, ExternalNetworkError = 787, CannotTranscodeDataModelBackwards = 914,
            L2CacheTimeout = 916, L2CacheFailure = 953,
            // The auth token has expired: it is renewed, and the command is sent again.
            SecurityAuthenticationFailed = 800,
            // The queue stops for good.
            SecurityAuthorizationFailed = 801, SecurityNotLoggedIn = 802,
            // The player has logged in on another device.
            LoginTimeMismatch = 917);

}  // namespace Corvane::Tarvo::inline Client
