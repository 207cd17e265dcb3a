/*
 * Turns a record's member list into a `MetaModel` at run time, measuring positions on one
 * default-constructed sample. `AddMembersOf` visits the sample's entries, pairs each with the key
 * that `KeyList` cuts from the text of the same list, and lets overload resolution on the entry's
 * type pick an `Add`. Entries that stand for a value end in `AddProperty` with an address in the
 * sample and two type-erased functions, while `MembersOf` recurses into the base. `MetaModel::Of`
 * runs all this once for a record type and keeps the result.
 */
#pragma once

#include <cstddef>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>

#include "backend/json/meta_model.h"

namespace Corvane::Tarvo::inline Json {

/// Builds the `MetaModel` of a `JSON_RECORD`, entry by entry.
class MetaModelBuilder {
 public:
  template <Record T>
  static MetaModel Build() {
    const T sample{};
    MetaModelBuilder builder(&sample);
    builder.AddMembersOf<T>(sample);
    // The lambda captures nothing, so it stays valid after the builder is gone. `shared_ptr<void>`
    // still destroys the object as a `T`.
    builder.model_.create_ = []() -> std::shared_ptr<void> { return std::make_shared<T>(); };
    return std::move(builder.model_);
  }

 private:
  /// `sample`: a record that shows the offsets of the fields.
  explicit MetaModelBuilder(const void* sample) : sample_(static_cast<const char*>(sample)) {}

  template <class T>
  void AddMembersOf(const T& sample) {
    // A struct's layer precedes those of its bases, because the recursion starts only when a
    // `MembersOf` entry is added. The offset is 0 for the record itself.
    model_.layers_.push_back({&typeid(T), OffsetOf(&sample)});
    KeyList keys(T::JSON_MEMBERS);
    sample.T::VisitJsonMembers(
        [&]<class Owner, class... Entries>(const Owner&, const Entries&... entries) {
          static_assert(std::is_same_v<Owner, T>, "The struct needs a JSON_RECORD of its own");
          constexpr size_t kListed = (0 + ... + !std::is_base_of_v<RecordMarks::NoField, Entries>);
          static_assert(!HasMoreFields<T>(std::make_index_sequence<kListed>()),
                        "The JSON_RECORD lacks a field; one that never travels is Unsent");
          (Add(sample, keys.TakeNext(std::is_same_v<Entries, RecordMarks::AsSpelt>), entries), ...);
        });
  }

  /// Can initialise a field of any type, so that `HasMoreFields` can count the fields.
  struct AnyField {
    template <class T>
    operator T() const;
  };
  // Tries one initialiser more than is listed: with two listed fields, `T` gets three, which
  // compiles only if a third exists. Classes that aren't aggregates give false and so go
  // unchecked.
  template <class T, size_t... Listed>
  static constexpr bool HasMoreFields(std::index_sequence<Listed...>) {
    return std::is_aggregate_v<T> && requires {
      T{AnyField(), (static_cast<void>(Listed), AnyField())...};
    };
  }

  /// Splits the text of a `JSON_RECORD` list into keys.
  class KeyList {
   public:
    explicit KeyList(std::string_view entries) : rest_(entries) {}
    /// Must be called for each entry of the list, even if the key isn't used.
    std::string TakeNext(bool is_as_spelt);

   private:
    std::string_view rest_;
    // Belongs to one struct's list: the recursion makes a new `KeyList`, so `AsSpelt` in a struct
    // leaves the keys of its base alone.
    bool keeps_capitals_ = false;
  };

  template <class Field>
  void Add(const auto& /*owner*/, std::string_view key, const Field& field) {
    AddProperty(key, OBJECT_TYPE_OF<Field>, &field, &ReadField<Field>, &WriteField<Field>);
  }
  template <class Field>
  void Add(const auto& owner, std::string_view, const RecordMarks::Named<Field>& named) {
    Add(owner, named.Key, named.Target);
  }
  // Hands on the address of the owner instead of a field, since the getter and setter need the
  // object.
  template <class Owner, auto Getter, auto Setter>
  void Add(const Owner& owner, std::string_view,
           const RecordMarks::Property<Getter, Setter>& property) {
    AddProperty(property.Key, OBJECT_TYPE_OF<decltype((owner.*Getter)())>, &owner,
                &ReadProperty<Owner, Getter, Setter>, &WriteProperty<Owner, Getter>);
  }
  template <class Base>
  void Add(const auto& owner, std::string_view, const RecordMarks::MembersOf<Base>&) {
    AddMembersOf<Base>(owner);
  }
  void Add(const auto&, std::string_view, const RecordMarks::Unsent&) {}
  void Add(const auto&, std::string_view, const RecordMarks::AsSpelt&) {}

  void AddProperty(std::string_view key, ObjectType kind, const void* value,
                   PropertyMetaModel::Reader read, PropertyMetaModel::Writer write);
  std::ptrdiff_t OffsetOf(const void* part) const {
    return static_cast<const char*>(part) - sample_;
  }

  template <class Field>
  static void ReadField(JsonReader& reader, void* field) {
    ReadJson(reader, *static_cast<Field*>(field));
  }
  template <class Field>
  static void WriteField(JsonWriter& writer, const void* field) {
    WriteJson(writer, *static_cast<const Field*>(field));
  }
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
  MetaModel model_;
};

template <Record T>
const MetaModel& MetaModel::Of() {
  // Built on the first call, with later callers waiting for it if threads race. The address never
  // changes, so pointers to the model may be kept.
  static const MetaModel kModel = MetaModelBuilder::Build<T>();
  return kModel;
}

}  // namespace Corvane::Tarvo::inline Json
