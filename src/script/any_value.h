#pragma once

#include <algorithm>
#include <compare>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <variant>
#include <vector>

#include "entities/entity.h"
#include "platform/math/vector.h"
#include "platform/scenes/ref.h"
#include "platform/system/exception.h"

namespace Pellix {

class AnyValue;
struct ValueType;

/// An entity that a script keeps. Reads as null once the entity was destroyed, also if its memory
/// was reused.
struct EntityValue : EntityHandle {
  using EntityHandle::EntityHandle;
  operator Entity*() const { return Get(); }
};

/// The type in which scripts store a `T` for later steps, since an `Entity*` could dangle.
template <class T>
using Lasting = std::conditional_t<std::is_same_v<T, Entity*>, EntityValue, T>;

/// A text of a script. It may be missing, which is not the same as empty. Copies share memory.
class TextValue {
 public:
  TextValue() = default;
  explicit TextValue(std::string_view text) : text_(std::make_shared<std::string>(text)) {}

  /// Copies keep their text. Reuses the memory if there are no copies.
  void Assign(std::string_view text) {
    if (text_.use_count() == 1) {
      text_->assign(text);
    } else if (IsNull() || Get() != text) {
      *this = TextValue(text);
    }
  }

  bool IsNull() const { return !text_; }
  /// Empty also for a missing text.
  std::string_view Get() const { return text_ ? std::string_view(*text_) : std::string_view(); }

  friend bool operator==(const TextValue& a, const TextValue& b) {
    return a.IsNull() == b.IsNull() && a.Get() == b.Get();
  }

 private:
  std::shared_ptr<std::string> text_;
};

/// Any list, for code that doesn't need the item type.
class ListBase {
 public:
  virtual ~ListBase() = default;
  virtual size_t GetCount() const = 0;
  // `GetItem` and `MoveItem` throw for an index beyond the end.
  virtual AnyValue GetItem(size_t index) const = 0;
  /// Removes the item at `from`, and inserts it again at `to`.
  virtual void MoveItem(size_t from, size_t to) = 0;
  /// Keeps only the first `count` items.
  virtual void Shorten(size_t count) = 0;
};

/// The value of ports for lists of any type: the list itself, not a copy. Null for a missing list.
using AnyList = std::shared_ptr<ListBase>;

/// A reference to a script's list: copies of this share its items. The list may be missing;
/// accessing its items then throws.
template <class T>
class ListValue {
 public:
  /// Bools as bytes, since a `std::vector<bool>` gives no references to its items.
  using Items = std::vector<std::conditional_t<std::is_same_v<T, bool>, uint8_t, Lasting<T>>>;

  ListValue() = default;
  static ListValue Create() { return ListValue(std::make_shared<List>()); }
  /// `list` itself, if its items are of this type; else a missing list.
  static ListValue From(const std::shared_ptr<ListBase>& list) {
    return ListValue(std::dynamic_pointer_cast<List>(list));
  }

  explicit operator bool() const { return list_ != nullptr; }
  /// Whether the list exists, and has no other owner.
  bool IsUnique() const { return list_.use_count() == 1; }
  Items& operator*() const {
    if (!list_) throw InvalidOperationException("The list is missing");
    return list_->Items;
  }
  Items* operator->() const { return &**this; }
  std::shared_ptr<ListBase> GetBase() const { return list_; }

  /// Whether both are the same list, not whether their items are equal.
  friend bool operator==(const ListValue&, const ListValue&) = default;

 private:
  struct List final : ListBase {
    size_t GetCount() const override { return Items.size(); }
    AnyValue GetItem(size_t index) const override;
    void MoveItem(size_t from, size_t to) override {
      const auto source = &Items.at(from);
      const auto target = &Items.at(to);
      from < to ? std::rotate(source, source + 1, target + 1)
                : std::rotate(target, source, source + 1);
    }
    void Shorten(size_t count) override { Items.resize(std::min(count, Items.size())); }

    ListValue::Items Items;
  };

  explicit ListValue(std::shared_ptr<List> list) : list_(std::move(list)) {}

  std::shared_ptr<List> list_;
};

/// A value of any enumeration.
struct EnumValue {
  const ValueType* Type;
  int32_t Value;

  friend bool operator==(const EnumValue&, const EnumValue&) = default;
};

/// A record of any class, which nodes pass on as a `std::shared_ptr`.
struct RecordValue {
  const ValueType* Type;
  std::shared_ptr<void> Record;
  /// `Record`, if it can be the payload of an event; else null.
  Object* AsObject;

  friend bool operator==(const RecordValue&, const RecordValue&) = default;
};

/// The value of ports without a fixed type: any value of a script's types, or none.
class AnyValue {
 public:
  AnyValue() = default;
  AnyValue(bool value) : value_(value) {}
  AnyValue(int32_t value) : value_(value) {}
  AnyValue(float value) : value_(value) {}
  AnyValue(Vector2 value) : value_(value) {}
  AnyValue(const Vector3& value) : value_(value) {}
  AnyValue(EnumValue value) : value_(value) {}
  AnyValue(const TextValue& value) {
    if (!value.IsNull()) value_ = value;
  }
  AnyValue(Entity* value) {
    if (value) value_ = EntityValue(value);
  }
  template <class T>
  AnyValue(const Ref<T>& value) : value_(Ref<EngineObject>(value)) {}
  template <class T>
  AnyValue(const ListValue<T>& value) {
    if (value) value_ = value.GetBase();
  }
  AnyValue(const AnyList& value) {
    if (value) value_ = value;
  }
  AnyValue(const RecordValue& value) {
    if (value.Record) value_ = value;
  }
  /// Deleted, since pointers would become bools.
  template <class T>
  AnyValue(T*) = delete;

  /// True also for an object or an entity that has been destroyed.
  bool IsNull() const;
  /// The value if it is exactly a `T`, else null.
  template <class T>
  const T* Get() const {
    return std::get_if<T>(&value_);
  }

  /// The value as text; empty if none was set. Entities, lists and records only give their type.
  std::string ToText() const;

  /// Same type and value, or both null. Two objects or lists with equal contents are different.
  friend bool operator==(const AnyValue& a, const AnyValue& b);
  /// -1, 0 or 1; NaN comes first. Throws unless both have the same type, and are numbers, texts,
  /// bools or enumerators.
  static int Compare(const AnyValue& a, const AnyValue& b);

 private:
  std::variant<std::monostate, bool, int32_t, float, Vector2, Vector3, EnumValue, TextValue,
               EntityValue, Ref<EngineObject>, AnyList, RecordValue>
      value_;
};

}  // namespace Pellix
