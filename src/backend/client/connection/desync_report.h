#pragma once

#include <string>

#include "backend/client/command.h"
#include "backend/json/json_value.h"

namespace Vantor::Tarvo {

/// For the log: how the account on the backend differs from the client's at the time of this
/// command. A single line if the reply or the command lacks the data.
std::string GetDesyncReport(const Corvane::Tarvo::CommandCallResult& result);

/// Describes the differences, line by line. `path`: where the values are in the account.
std::string GetComparisonLog(const Corvane::Tarvo::JsonValue& server,
                             const Corvane::Tarvo::JsonValue& client, const std::string& path = "");

}  // namespace Vantor::Tarvo
