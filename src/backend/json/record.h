#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace Corvane::Tarvo::inline Json {

/// A text in a record: the backend distinguishes null from empty.
using OptionalText = std::optional<std::string>;

/// Declares how a struct is written as JSON. Place it after the fields, and list them in the order
/// in which they are written, those of a base last:
///
///     struct StoreItemArgs : StoreArgs {
///       std::optional<std::string> itemUid;
///       int32_t quantity = 0;
///
///       JSON_RECORD(itemUid, quantity, MembersOf<StoreArgs>());
///     };
///
/// A key is the field's name with its first letter in lower case. `RecordMarks` has everything else
/// that the list may contain. A list that forgets a field of an aggregate does not compile.
#define JSON_RECORD(...)                                         \
  static constexpr std::string_view JSON_MEMBERS = #__VA_ARGS__; \
  void VisitJsonMembers(auto&& visit) const {                    \
    using namespace ::Corvane::Tarvo::Json::RecordMarks;         \
    visit(*this __VA_OPT__(, ) __VA_ARGS__);                     \
  }                                                              \
  static_assert(true, "a semicolon may follow")

template <class T>
concept Record = requires {
  T::JSON_MEMBERS;
};

namespace RecordMarks {

/// Stands for all entries of the base's own `JSON_RECORD`.
template <class Base>
struct MembersOf {};

/// A field whose key differs from its name.
template <class Field>
struct Named {
  Named(std::string_view key, const Field& field) : Key(key), Target(field) {}
  std::string_view Key;
  const Field& Target;
};

/// A field that is never written or read.
struct Unsent {
  explicit Unsent(const auto& /*field*/) {}
};

/// The base of marks that stand for no field.
struct NoField {};

/// The keys of the struct's own fields after this keep a capital first letter.
struct AsSpelt : NoField {};

/// A value that the record has a getter and a setter for.
template <auto Getter, auto Setter>
struct Property : NoField {
  explicit Property(std::string_view key) : Key(key) {}
  std::string_view Key;
};

}  // namespace RecordMarks

}  // namespace Corvane::Tarvo::inline Json
