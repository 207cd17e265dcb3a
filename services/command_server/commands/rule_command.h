#pragma once

#include <concepts>
#include <string_view>

#include "services/command_server/command.h"

namespace Vantor {

/// The record that pointers to fields belong to.
TarvoShared::PlayerIdChecksumArgs GetArgsOf();
template <class Args, class... Fields>
Args GetArgsOf(Fields Args::*...);

inline std::string_view ToRuleArgument(const TarvoShared::OptionalText& text) {
  return TarvoShared::View(text);
}
auto ToRuleArgument(std::integral auto value) { return value; }

/// The function of a command that only runs a rule of the account, with these fields of its
/// arguments: `Apply<UnlockCharacter, &CharacterArgs::CharacterUid>`.
template <auto Rule, auto... Fields>
inline constexpr auto Apply = +[](Call& call, const decltype(GetArgsOf(Fields...))& args) {
  static_cast<void>(args);
  Rule(call.GetPlayer(), ToRuleArgument(args.*Fields)...);
};

}  // namespace Vantor
