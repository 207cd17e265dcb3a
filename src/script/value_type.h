#pragma once

#include <concepts>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "platform/scenes/scene_object.h"
#include "platform/scenes/type.h"
#include "platform/text/enum_table.h"
#include "script/any_value.h"

namespace Pellix {

/// The type of a port's value. There is one object for each type, so addresses may be compared.
struct ValueType {
  enum class Kind {
    Flow,
    Any,
    Bool,
    Int,
    Float,
    Text,
    Vector2,
    Vector3,
    Enum,
    Entity,
    Object,
    Record,
    List
  };

  std::string Name;  // As content spells it.
  Kind Holds;
  const ValueType* Item = nullptr;  // A list's item type. Null for `AnyList` and for other types.
  const Type* Class = nullptr;      // Null except for objects.
  bool IsInScene = false;           // A scene object or a component of one.
  // Null except for enumerations.
  std::optional<int32_t> (*FindMember)(std::string_view name) = nullptr;
  std::string (*GetMemberName)(int32_t value) = nullptr;

  /// Whether values of type `source` are of this type too.
  bool Accepts(const ValueType& source) const;
  /// Whether an input of this type can read an output of type `source`. A single read may still
  /// fail: not every text is a number.
  bool CanRead(const ValueType& source) const;

  /// Parses a constant of this type from content. Null, which a port ignores, for an empty list,
  /// and for an empty text unless the type is `string`. Throws if the text is invalid.
  AnyValue Parse(std::string_view text) const;

  /// Finds a type by any spelling of its name in content; null if there is none.
  static const ValueType* Find(std::string_view name);
  /// The one object for `T`, which must have `ValueTraits`.
  template <class T>
  static const ValueType& Of();
  /// Adds a type for `Find`, which already knows the basic types.
  static void Register(const ValueType& type);
};

/// A generic name, however it is spelt: "A.B<C>", "A.B[C]" and "A.B`1[[C, Library]]" are "A.B" and
/// "C". An array "C[]" is a list of "C".
struct GenericName {
  explicit GenericName(std::string_view name);

  std::string_view Outer;
  std::string_view Argument;  // The first, or empty.
};

/// How scripts treat a C++ type: `Describe` makes its `ValueType`. `From` converts another value to
/// the type, or throws if that is impossible.
template <class T>
struct ValueTraits;

struct Flow;

#define PELLIX_VALUE_TYPE(T, name, kind)                                  \
  template <>                                                             \
  struct ValueTraits<T> {                                                 \
    static ValueType Describe() { return {name, ValueType::Kind::kind}; } \
    static T From(const AnyValue& value);                                 \
  }
PELLIX_VALUE_TYPE(Flow, "Flow", Flow);
PELLIX_VALUE_TYPE(AnyValue, "object", Any);
PELLIX_VALUE_TYPE(bool, "bool", Bool);
PELLIX_VALUE_TYPE(int32_t, "int", Int);
PELLIX_VALUE_TYPE(float, "float", Float);
PELLIX_VALUE_TYPE(TextValue, "string", Text);
PELLIX_VALUE_TYPE(Vector2, "Vector2", Vector2);
PELLIX_VALUE_TYPE(Vector3, "Vector3", Vector3);
PELLIX_VALUE_TYPE(Entity*, "Pellix.Entities.Entity", Entity);
PELLIX_VALUE_TYPE(AnyList, "IList", List);
#undef PELLIX_VALUE_TYPE

[[noreturn]] void ThrowUnreadable(const AnyValue& value, const ValueType& type);

template <class E>
requires std::is_enum_v<E>
struct ValueTraits<E> {
  static ValueType Describe() {
    ValueType type{std::string(Type::Of<E>().GetFullName()), ValueType::Kind::Enum};
    type.FindMember = [](std::string_view name) -> std::optional<int32_t> {
      const std::optional<E> member = EnumTable<E>::Find(name);
      return member ? std::optional(static_cast<int32_t>(*member)) : std::nullopt;
    };
    type.GetMemberName = [](int32_t value) { return EnumTable<E>::GetName(static_cast<E>(value)); };
    return type;
  }
  static E From(const AnyValue& value) {
    const EnumValue* member = value.Get<EnumValue>();
    if (!member || member->Type != &ValueType::Of<E>()) ThrowUnreadable(value, ValueType::Of<E>());
    return static_cast<E>(member->Value);
  }
};

/// The scene object that the value is or, for a component, belongs to; else null.
Ref<SceneObject> GetSceneObjectOf(const AnyValue& value);

template <class T>
struct ValueTraits<Ref<T>> {
  static constexpr bool IS_COMPONENT = std::derived_from<T, Component>;
  static constexpr bool IS_SCENE_OBJECT = std::same_as<T, SceneObject>;

  static ValueType Describe() {
    ValueType type{Type::Of<T>().GetFullName(), ValueType::Kind::Object};
    type.Class = &Type::Of<T>();
    type.IsInScene = IS_COMPONENT || IS_SCENE_OBJECT;
    return type;
  }
  static Ref<T> From(const AnyValue& value) {
    if (value.IsNull()) return nullptr;
    const Ref<EngineObject>* object = value.Get<Ref<EngineObject>>();
    if (const Ref<T> same = object ? As<T>(*object) : nullptr) return same;
    // A scene object can be read as one of its components, and the other way round.
    if (const Ref<SceneObject> in_scene = GetSceneObjectOf(value)) {
      if constexpr (IS_COMPONENT) return in_scene->Get<T>();
      if constexpr (IS_SCENE_OBJECT) return in_scene;
    }
    ThrowUnreadable(value, ValueType::Of<Ref<T>>());
  }
};

template <class T>
struct ValueTraits<std::shared_ptr<T>> {
  static ValueType Describe() { return {Type::Of<T>().GetFullName(), ValueType::Kind::Record}; }
  static std::shared_ptr<T> From(const AnyValue& value) {
    if (value.IsNull()) return nullptr;
    const ValueType& type = ValueType::Of<std::shared_ptr<T>>();
    const RecordValue* record = value.Get<RecordValue>();
    if (!record || record->Type != &type) ThrowUnreadable(value, type);
    return std::static_pointer_cast<T>(record->Record);
  }
};

template <class T>
struct ValueTraits<ListValue<T>> {
  static ValueType Describe() {
    const ValueType& item = ValueType::Of<T>();
    return {item.Name + "[]", ValueType::Kind::List, &item};
  }
  static ListValue<T> From(const AnyValue& value) {
    if (value.IsNull()) return {};
    const auto* list = value.Get<std::shared_ptr<ListBase>>();
    if (!list) ThrowUnreadable(value, ValueType::Of<ListValue<T>>());
    if (ListValue<T> same = ListValue<T>::From(*list)) return same;
    // The item types differ, so the items are converted into a new list.
    ListValue<T> copy = ListValue<T>::Create();
    for (size_t i = 0; i < (*list)->GetCount(); i++) {
      copy->push_back(ValueTraits<T>::From((*list)->GetItem(i)));
    }
    return copy;
  }
};

template <class T>
const ValueType& ValueType::Of() {
  static const ValueType type = ValueTraits<T>::Describe();
  return type;
}

/// Any value of a script as an `AnyValue`.
template <class T>
AnyValue ToAny(const T& value) {
  if constexpr (std::is_enum_v<T>) {
    return EnumValue{&ValueType::Of<T>(), static_cast<int32_t>(value)};
  } else {
    return AnyValue(value);
  }
}
inline AnyValue ToAny(const AnyList& list) { return list; }
template <class T>
AnyValue ToAny(const std::shared_ptr<T>& record) {
  Object* object = nullptr;
  if constexpr (std::derived_from<T, Object>) object = record.get();
  return RecordValue{&ValueType::Of<std::shared_ptr<T>>(), record, object};
}

template <class T>
AnyValue ListValue<T>::List::GetItem(size_t index) const {
  return ToAny(static_cast<T>(Items.at(index)));
}

}  // namespace Pellix
