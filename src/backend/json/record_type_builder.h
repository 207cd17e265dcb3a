/*
 * Flattens a member list, bases included, into the rows from which a `RecordType` is made. `Build`
 * visits a default-constructed sample; for each entry, the `Add` that fits its type passes a key,
 * an address inside the sample and a pair of functions to `AddMember`. The functions are templates
 * instantiated for the field or owner, which is how the type survives behind `void*`.
 * `RecordType::Of` keeps one finished table for each record type.
 */
#pragma once

#include <cstddef>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

#include "backend/json/record_type.h"

namespace Corvane::Tarvo::inline Json {

/// Makes the table of a `JSON_RECORD`, entry by entry.
class RecordTypeBuilder {
 public:
  template <Record T>
  static RecordType Build() {
    // Must outlive the visit, as the entries refer to its fields and the builder holds its
    // address.
    const T sample{};
    RecordTypeBuilder builder(&sample);
    builder.AddMembersOf<T>(sample);
    return RecordType(std::move(builder.members_));
  }

 private:
  /// `sample` shows where the fields lie.
  explicit RecordTypeBuilder(const void* sample) : sample_(static_cast<const char*>(sample)) {}

  template <class T>
  void AddMembersOf(const T& sample) {
    // The comma fold below runs from left to right and takes one key for each entry, marks
    // included. Skipping one would shift the keys of all later fields.
    KeyList keys(T::JSON_MEMBERS);
    sample.T::VisitJsonMembers(
        [&]<class Owner, class... Entries>(const Owner&, const Entries&... entries) {
          // A struct without a list inherits its base's, and `*this` then has the base's type, so
          // its own fields would go unnoticed.
          static_assert(std::is_same_v<Owner, T>, "The struct needs a JSON_RECORD of its own");
          // `Unsent` counts because it names a field, and `MembersOf` counts as one because a base
          // takes one initialiser of an aggregate. A list of one named field, one unsent field and
          // a base gives 3.
          constexpr size_t kListed = (0 + ... + !std::is_base_of_v<RecordMarks::NoField, Entries>);
          static_assert(!HasMoreFields<T>(std::make_index_sequence<kListed>()),
                        "The JSON_RECORD lacks a field; one that never travels is Unsent");
          (Add(sample, keys.TakeNext(), entries), ...);
        });
  }

  /// Converts to a field of any type.
  struct AnyField {
    template <class T>
    operator T() const;
  };
  template <class T, size_t... Listed>
  static constexpr bool HasMoreFields(std::index_sequence<Listed...>) {
    return std::is_aggregate_v<T> && requires {
      T{AnyField(), (static_cast<void>(Listed), AnyField())...};
    };
  }

  /// Makes keys of the entries as they are written.
  class KeyList {
   public:
    explicit KeyList(std::string_view entries) : rest_(entries) {}
    /// Marks have no use for theirs.
    std::string TakeNext();

   private:
    std::string_view rest_;
    bool keeps_capitals_ = false;
  };

  template <class Field>
  void Add(const auto& /*owner*/, std::string_view key, const Field& field) {
    AddMember(key, &field, &ReadField<Field>, &WriteField<Field>);
  }
  // The text from the list would be that of the whole mark, so the mark's own key replaces it.
  template <class Field>
  void Add(const auto&, std::string_view, const RecordMarks::Named<Field>& named) {
    AddMember(named.Key, &named.Target, &ReadField<Field>, &WriteField<Field>);
  }
  template <class Owner, auto Getter, auto Setter>
  void Add(const Owner& owner, std::string_view,
           const RecordMarks::Property<Getter, Setter>& property) {
    AddMember(property.Key, &owner, &ReadProperty<Owner, Getter, Setter>,
              &WriteProperty<Owner, Getter>);
  }
  // `owner` becomes a reference to its `Base` part, while `sample_` stays at the start of the
  // whole record.
  template <class Base>
  void Add(const auto& owner, std::string_view, const RecordMarks::MembersOf<Base>&) {
    AddMembersOf<Base>(owner);
  }
  void Add(const auto&, std::string_view, const RecordMarks::Unsent&) {}
  void Add(const auto&, std::string_view, const RecordMarks::AsSpelt&) {}

  void AddMember(std::string_view key, const void* value, decltype(RecordType::Member::Read) read,
                 decltype(RecordType::Member::Write) write);

  template <class Field>
  static void ReadField(JsonReader& reader, void* field) {
    ReadJson(reader, *static_cast<Field*>(field));
  }
  template <class Field>
  static void WriteField(JsonWriter& writer, const void* field) {
    WriteJson(writer, *static_cast<const Field*>(field));
  }
  // The setter runs only after `ReadJson` returns, so it isn't called if reading throws.
  template <class Owner, auto Getter, auto Setter>
  static void ReadProperty(JsonReader& reader, void* owner) {
    auto value = (static_cast<Owner*>(owner)->*Getter)();
    ReadJson(reader, value);
    (static_cast<Owner*>(owner)->*Setter)(std::move(value));
  }
  template <class Owner, auto Getter>
  static void WriteProperty(JsonWriter& writer, const void* owner) {
    WriteJson(writer, (static_cast<const Owner*>(owner)->*Getter)());
  }

  const char* sample_;
  std::vector<RecordType::Member> members_;
};

template <Record T>
const RecordType& RecordType::Of() {
  static const RecordType type = RecordTypeBuilder::Build<T>();
  return type;
}

}  // namespace Corvane::Tarvo::inline Json
