/*
 * Walks records along the member lists that `JSON_RECORD` declares, either to give each nested
 * record its own copy or to compare two records in depth. Copying starts from a plain copy and
 * then detaches it: the overloads of `Detach` descend through pointers, optionals, vectors and
 * maps, and leave other values alone. Comparing takes the same route with `Equal`, which pairs the
 * members of both sides by position. Marks in the lists, such as `Named` and `MembersOf`, are
 * unwrapped by `DetachMember` and `EqualMember`.
 */
#pragma once

#include <algorithm>
#include <memory>
#include <optional>
#include <vector>

#include "backend/json/record.h"
#include "shared_support/linked_hash_map.h"

namespace Vantor::TarvoShared {

/// Copies and compares records with all the records within, which a plain copy would share. Uses
/// the members that `JSON_RECORD` lists.
class WholeRecords {
 public:
  template <class T>
  static T Copy(const T& record) {
    T copy = record;
    Detach(copy);
    return copy;
  }

  /// Whether both have the same JSON text. The order within maps counts, too.
  template <class T>
  static bool AreEqual(const T& a, const T& b) {
    return Equal(a, b);
  }

 private:
  template <class T>
  using Named = Corvane::Tarvo::RecordMarks::Named<T>;
  template <class T>
  using MembersOf = Corvane::Tarvo::RecordMarks::MembersOf<T>;
  template <auto Getter, auto Setter>
  using Property = Corvane::Tarvo::RecordMarks::Property<Getter, Setter>;

  // Replaces the records within a value by copies.

  template <class T>
  static void Detach(T& value) {
    if constexpr (Corvane::Tarvo::Record<T>) {
      // The qualified call visits the list of `T` itself, even if the function were virtual.
      // `Detach<Base>` relies on this to see only the members of the base.
      value.T::VisitJsonMembers(
          [&](const auto&, const auto&... members) { (DetachMember(value, members), ...); });
    }
  }
  template <class T>
  static void Detach(std::shared_ptr<T>& record) {
    if (!record) return;
    // The copy must replace the pointer before the descent; otherwise the records further down
    // would be replaced within the original.
    record = std::make_shared<T>(*record);
    Detach(*record);
  }
  template <class T>
  static void Detach(std::optional<T>& value) {
    if (value) Detach(*value);
  }
  template <class T>
  static void Detach(std::vector<T>& list) {
    for (T& element : list) Detach(element);
  }
  template <class Key, class T>
  static void Detach(Portway::LinkedHashMap<Key, T>& map) {
    for (auto& [key, value] : map) Detach(value);
  }

  /// `VisitJsonMembers` passes the fields as constant, but those of a copy may be changed.
  template <class Field>
  static void DetachMember(auto& /*owner*/, const Field& field) {
    // Casting is allowed because the owner is never constant: it is the local of `Copy` or a
    // record fresh from `make_shared`.
    Detach(const_cast<Field&>(field));
  }
  template <class Field>
  static void DetachMember(auto& owner, const Named<Field>& named) {
    DetachMember(owner, named.Target);
  }
  template <class Base>
  static void DetachMember(auto& owner, const MembersOf<Base>&) {
    // `Base` must be named. Deduction would choose the derived type, whose list contains this mark
    // again, and the recursion would not end.
    Detach<Base>(owner);
  }

  template <class T>
  static bool Equal(const T& a, const T& b) {
    if constexpr (Corvane::Tarvo::Record<T>) {
      bool are_equal = false;
      a.T::VisitJsonMembers([&](const auto&, const auto&... of_a) {
        // Both visits use the list of the same `T`, so the two packs have equal length and types.
        // The fold stops at the first difference.
        b.T::VisitJsonMembers([&](const auto&, const auto&... of_b) {
          are_equal = (EqualMember(a, b, of_a, of_b) && ...);
        });
      });
      return are_equal;
    } else {
      return a == b;
    }
  }
  template <class T>
  static bool Equal(const std::shared_ptr<T>& a, const std::shared_ptr<T>& b) {
    // Two nulls are equal, a null and a record are not. Two separate records are equal if their
    // contents are.
    return a && b ? Equal(*a, *b) : a == b;
  }
  template <class T>
  static bool Equal(const std::optional<T>& a, const std::optional<T>& b) {
    // A missing value differs from one that is present but empty.
    return a && b ? Equal(*a, *b) : !a && !b;
  }
  template <class T>
  static bool Equal(const std::vector<T>& a, const std::vector<T>& b) {
    // Passing both ends makes lists of different lengths unequal instead of reading past the
    // shorter one.
    return std::equal(a.begin(), a.end(), b.begin(), b.end(),
                      [](const T& x, const T& y) { return Equal(x, y); });
  }
  template <class Key, class T>
  static bool Equal(const Portway::LinkedHashMap<Key, T>& a,
                    const Portway::LinkedHashMap<Key, T>& b) {
    return std::equal(a.begin(), a.end(), b.begin(), b.end(), [](const auto& x, const auto& y) {
      return x.first == y.first && Equal(x.second, y.second);
    });
  }

  template <class Field>
  static bool EqualMember(const auto&, const auto&, const Field& a, const Field& b) {
    if constexpr (std::is_empty_v<Field>) {
      return true;  // A mark without a value, such as `AsSpelt`.
    } else {
      return Equal(a, b);
    }
  }
  template <class Field>
  static bool EqualMember(const auto&, const auto&, const Named<Field>& a, const Named<Field>& b) {
    return Equal(a.Target, b.Target);
  }
  template <class Base>
  static bool EqualMember(const auto& a, const auto& b, const MembersOf<Base>&,
                          const MembersOf<Base>&) {
    return Equal<Base>(a, b);
  }
  template <auto Getter, auto Setter>
  static bool EqualMember(const auto& a, const auto& b, const Property<Getter, Setter>&,
                          const Property<Getter, Setter>&) {
    // The value is computed by the owner, so the getter is called on both owners and the marks
    // themselves are ignored.
    return Equal((a.*Getter)(), (b.*Getter)());
  }
};

}  // namespace Vantor::TarvoShared
