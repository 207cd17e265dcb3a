#pragma once

#include <string>
#include <string_view>

namespace Vantor {

/// Tells the relay that a battle server has been started by the backend. It follows from the shared
/// secret, which thus never travels, and opens one room only.
std::string GetBattleServerProof(std::string_view shared_secret, std::string_view room);

}  // namespace Vantor
