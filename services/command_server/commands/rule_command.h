#pragma once

#include <concepts>
#include <string_view>

#include "services/command_server/command.h"

namespace Vantor {

/// Only used in `decltype`, to get the type of the record that contains the given fields.
TarvoShared::PlayerIdChecksumArgs GetArgsOf();
template <class Args, class... Fields>
Args GetArgsOf(Fields Args::*...);

inline std::string_view ToRuleArgument(const TarvoShared::OptionalText& text) {
  return TarvoShared::View(text);
}
auto ToRuleArgument(std::integral auto value) { return value; }

/// Implements a command that only calls one function of the game rules. For example,
/// `Apply<UnlockCharacter, &CharacterArgs::CharacterUid>` calls
/// `UnlockCharacter(player, args.CharacterUid)`.
template <auto Rule, auto... Fields>
inline constexpr auto Apply = +[](Call& call, const decltype(GetArgsOf(Fields...))& args) {
  static_cast<void>(args);
  Rule(call.GetPlayer(), ToRuleArgument(args.*Fields)...);
};

}  // namespace Vantor
