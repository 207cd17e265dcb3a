#pragma once

#include "platform/text/enum_table.h"

namespace Corvane::Tarvo::inline Client {

/// The command statuses that the protocol defines. The backend may also answer with others, such as
/// those of the game's rules.
PELLIX_ENUM(CommandStatusCode,
            // The reply has not arrived yet.
            StatusNotSet = -1,
            // By default, only `Success` counts as a success.
            Success = 0, SuccessWithNoResponseFound = 99,
            // Temporary failures: the command is sent again.
            ABTestNoData = 727, ExternalNetworkError = 787, CannotTranscodeDataModelBackwards = 914,
            L2CacheTimeout = 916, L2CacheFailure = 953,
            // A refused auth token is renewed, and the command is sent again.
            SecurityAuthenticationFailed = 800,
            // The command isn't sent again: the queue calls its `ErrorListener`.
            SecurityAuthorizationFailed = 801, SecurityNotLoggedIn = 802,
            // The player has logged in on another device.
            LoginTimeMismatch = 917);

}  // namespace Corvane::Tarvo::inline Client
