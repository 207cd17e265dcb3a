#pragma once

/// The client's rules for alliances.
namespace Vantor::AllianceUtils {

/// Whether this device has alliances, and the account is far enough for them. Where it has them,
/// the player must be logged in.
bool IsAllianceUnlocked();

}  // namespace Vantor::AllianceUtils
