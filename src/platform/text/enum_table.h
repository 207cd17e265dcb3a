#pragma once

#include <algorithm>
#include <array>
#include <cstddef>
#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>

namespace Pellix::inline Platform {

/// Declares `enum class Name : int32_t` so that `EnumTable` knows the names of its members. Members
/// are written as in any enumeration; values, where given, are plain decimal numbers.
#define PELLIX_ENUM(Name, ...)                                                          \
  enum class Name : int32_t { __VA_ARGS__ };                                            \
  constexpr std::string_view EnumMembersAsWritten(const Name*) { return #__VA_ARGS__; } \
  static_assert(true, "a semicolon may follow")

/// The members of an enumeration made by `PELLIX_ENUM`, in ascending order of value.
template <class E>
class EnumTable {
 public:
  static constexpr std::span<const std::string_view> GetNames() { return MEMBERS.Names; }
  /// In the order of `GetNames`.
  static constexpr std::span<const E> GetValues() { return MEMBERS.Values; }

  /// The member's name, or the plain number of a value that no member has.
  static std::string GetName(E value) {
    const auto found = std::lower_bound(MEMBERS.Values.begin(), MEMBERS.Values.end(), value);
    if (found == MEMBERS.Values.end() || *found != value) {
      return std::to_string(static_cast<int32_t>(value));
    }
    return std::string(MEMBERS.Names[found - MEMBERS.Values.begin()]);
  }

  /// Case-sensitive.
  static constexpr std::optional<E> Find(std::string_view name) {
    for (size_t i = 0; i < COUNT; i++) {
      if (MEMBERS.Names[i] == name) return MEMBERS.Values[i];
    }
    return std::nullopt;
  }

  static constexpr bool IsDefined(E value) {
    return std::binary_search(MEMBERS.Values.begin(), MEMBERS.Values.end(), value);
  }

 private:
  static constexpr std::string_view TEXT = EnumMembersAsWritten(static_cast<const E*>(nullptr));

  static constexpr std::string_view Trim(std::string_view text) {
    while (!text.empty() && text.front() == ' ') text.remove_prefix(1);
    while (!text.empty() && text.back() == ' ') text.remove_suffix(1);
    return text;
  }

  /// Calls `visit(name, value)` for each member, in the order of their declaration.
  static constexpr void VisitMembers(auto&& visit) {
    std::string_view rest = TEXT;
    int64_t next = 0;
    while (!Trim(rest).empty()) {
      const size_t comma = std::min(rest.find(','), rest.size());
      const std::string_view member = rest.substr(0, comma);
      rest.remove_prefix(std::min(comma + 1, rest.size()));
      const size_t equals = member.find('=');
      if (equals != std::string_view::npos) next = ParseNumber(Trim(member.substr(equals + 1)));
      visit(Trim(member.substr(0, equals)), static_cast<E>(next));
      next++;
    }
  }

  static constexpr int64_t ParseNumber(std::string_view text) {
    const bool negative = text.front() == '-';
    int64_t number = 0;
    for (const char digit : text.substr(negative ? 1 : 0)) {
      if (digit < '0' || digit > '9') throw "only plain decimal values can be read back";
      number = number * 10 + (digit - '0');
    }
    return negative ? -number : number;
  }

  static constexpr size_t CountMembers() {
    size_t count = 0;
    VisitMembers([&](std::string_view, E) { count++; });
    return count;
  }
  static constexpr size_t COUNT = CountMembers();

  struct Members {
    std::array<std::string_view, COUNT> Names;
    std::array<E, COUNT> Values;
  };
  static constexpr Members ReadMembers() {
    Members members{};
    size_t count = 0;
    VisitMembers([&](std::string_view name, E value) {
      size_t place = count++;
      for (; place > 0 && members.Values[place - 1] > value; place--) {
        members.Names[place] = members.Names[place - 1];
        members.Values[place] = members.Values[place - 1];
      }
      members.Names[place] = name;
      members.Values[place] = value;
    });
    return members;
  }
  static constexpr Members MEMBERS = ReadMembers();
};

}  // namespace Pellix::inline Platform
