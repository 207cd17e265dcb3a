#pragma once

#include <cstdint>
#include <limits>
#include <string_view>

namespace Vantor {

struct Call;

/// Limits how many accounts of one network address can have a share of something limited, such as
/// the places of an alliance. Anybody can create accounts, but hardly anybody has many addresses.
///
/// Players on the backend's machine aren't limited, because its owner controls all accounts anyway.
namespace AddressShares {

/// How many accounts of one address usually get a share. Enough for a family.
constexpr int64_t FEW = 5;
/// For shares without an end time. A database trigger deletes such a share together with what it
/// was taken for, such as a membership.
constexpr int64_t FOREVER = std::numeric_limits<int64_t>::max();

/// Gives the sender a share. Returns false if accounts of the sender's address already have `most`.
/// One earlier share of the sender doesn't count, so that a member who was ejected by mistake can
/// return. `what`: what the share is for, such as "account" or "alliance ID". `until`: when the
/// share ends, in milliseconds since 1970.
[[nodiscard]] bool TryTake(const Call& call, std::string_view what, int64_t most = FEW,
                           int64_t until = FOREVER);

}  // namespace AddressShares

}  // namespace Vantor
