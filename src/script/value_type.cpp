/*
 * Resolves the type names that content uses, and converts script values between types. Find splits
 * a name with GenericName and searches one shared table of known types, which Register extends. A
 * port's type parses its constants with Parse and judges connections with Accepts and CanRead. The
 * conversion itself happens later, in the From functions, which throw ArgumentException for a
 * value that they cannot convert. Types are compared by address, and the table stores only
 * pointers, so a registered type must outlive it.
 */
#include "script/value_type.h"

#include <algorithm>
#include <limits>
#include <utility>

#include "platform/math/numbers.h"
#include "platform/text/format.h"
#include "platform/text/text.h"

namespace Pellix {

namespace {

using Kind = ValueType::Kind;
using Result = Numbers::ParseResult;

/// Other spellings in content, and the names of the types that they mean.
constexpr std::pair<std::string_view, std::string_view> kAliases[] = {
    {"Int32", "int"},     {"Single", "float"},  {"Boolean", "bool"},
    {"String", "string"}, {"Object", "object"}, {"IComparable", "object"},
};

// Without a separator, find_last_of gives npos, and adding 1 wraps it to 0, so the whole name is
// kept. "A.B+C" gives "C".
std::string_view WithoutNamespace(std::string_view name) {
  return name.substr(name.find_last_of(".+") + 1);
}

[[noreturn]] void ThrowBadText(std::string_view text, std::string_view type) {
  throw ArgumentException(Format("\"{0}\" is no {1}", text, type));
}

bool ParseBool(std::string_view text) {
  const std::string_view trimmed = Text::Trim(text);
  if (Text::EqualsIgnoreCase(trimmed, "true")) return true;
  if (Text::EqualsIgnoreCase(trimmed, "false")) return false;
  ThrowBadText(text, "bool");
}

int32_t ParseInt(std::string_view text) {
  int32_t value = 0;
  if (Numbers::ParseInt32(text, value) != Result::Ok) ThrowBadText(text, "int");
  return value;
}

float ParseFloat(std::string_view text) {
  float value = 0;
  if (Numbers::ParseFloat(text, value) != Result::Ok) ThrowBadText(text, "float");
  return value;
}

Vector2 ParseVector2(std::string_view text) {
  const float x = ParseFloat(Text::TakeUpTo(text, ','));
  return {x, ParseFloat(Text::TakeUpTo(text, ','))};
}

Vector3 ParseVector(std::string_view text) {
  std::string_view rest = text;
  const float x = ParseFloat(Text::TakeUpTo(rest, ','));
  const float y = ParseFloat(Text::TakeUpTo(rest, ','));
  return {x, y, ParseFloat(Text::TakeUpTo(rest, ','))};
}

/// Combines the bits of the listed members: names or numbers, separated by commas.
EnumValue ParseEnum(const ValueType& type, std::string_view text) {
  EnumValue result{&type, 0};
  for (std::string_view rest = text; !rest.empty();) {
    const std::string_view piece = Text::Trim(Text::TakeUpTo(rest, ','));
    int32_t number = 0;
    // Names are tried before numbers. If a member X has the value 1, "X, 4" gives 1 | 4 = 5. One
    // bad piece rejects the whole text.
    if (const std::optional<int32_t> member = type.FindMember(piece)) {
      result.Value |= *member;
    } else if (Numbers::ParseInt32(piece, number) == Result::Ok) {
      result.Value |= number;
    } else {
      ThrowBadText(text, type.Name);
    }
  }
  return result;
}

int32_t RoundToInt(float value) {
  const double rounded = Numbers::RoundHalfEven(value);
  // The limits are doubles because a float cannot hold 2147483647: it would become 2147483648,
  // which would then pass the check and overflow in the cast.
  constexpr double kMin = std::numeric_limits<int32_t>::min();
  constexpr double kMax = std::numeric_limits<int32_t>::max();
  // Also throws for NaN.
  if (!(rounded >= kMin && rounded <= kMax)) ThrowBadText(Numbers::ToText(value), "int");
  return static_cast<int32_t>(rounded);
}

// The last step of most conversions: it converts nothing and throws unless the value holds exactly
// a T, so null fails here too.
template <class T>
T ReadExact(const AnyValue& value) {
  const T* exact = value.Get<T>();
  if (!exact) ThrowUnreadable(value, ValueType::Of<T>());
  return *exact;
}

/// Types that can be converted to numbers and texts.
bool IsScalar(Kind kind) {
  return kind == Kind::Bool || kind == Kind::Int || kind == Kind::Float || kind == Kind::Text ||
         kind == Kind::Enum;
}

template <class... T>
std::vector<const ValueType*> WithLists() {
  return {&ValueType::Of<T>()..., &ValueType::Of<ListValue<T>>()...};
}

// The table is built on first use, so it is ready even for a call made while other static objects
// are initialized. Searches return the first match, so the basic types come before registered
// ones.
std::vector<const ValueType*>& GetKnownTypes() {
  static std::vector<const ValueType*> types =
      WithLists<AnyValue, bool, int32_t, float, TextValue, Vector2, Vector3, Entity*>();
  return types;
}

const ValueType* FindKnown(auto&& is_wanted) {
  const auto found = std::ranges::find_if(GetKnownTypes(), is_wanted);
  return found == GetKnownTypes().end() ? nullptr : *found;
}

/// Finds a type without an `Item` by the last part of its name; null if there is none.
const ValueType* FindSingle(std::string_view name) {
  name = WithoutNamespace(name);
  for (const auto& [alias, known_name] : kAliases) {
    // No replacement is itself an alias, so going on with the loop cannot change the name twice.
    if (name == alias) name = known_name;
  }
  return FindKnown([&](const ValueType* type) {
    // The suffix test is a quick filter; the second comparison demands the whole last part.
    // "Entity" finds "Pellix.Entities.Entity", but "tity" passes only the first test. Types with
    // an item are left to Find.
    return !type->Item && type->Name.ends_with(name) && WithoutNamespace(type->Name) == name;
  });
}

}  // namespace

GenericName::GenericName(std::string_view name)
    : Outer(Text::Trim(name.substr(0, name.find_first_of("`<[,")))) {
  // The minimum turns npos into the size, since substr throws for a start beyond the end.
  std::string_view rest = name.substr(std::min(name.find_first_of("<["), name.size()));
  if (rest.empty()) return;
  if (rest.starts_with("[]")) {
    Argument = std::exchange(Outer, "List");
    return;
  }
  const bool has_library = rest.starts_with("[[");
  rest.remove_prefix(has_library ? 2 : 1);
  // Only a separator at depth 0 ends the argument. In "A<B<C,D>>" the comma is at depth 1 and is
  // skipped, the first ">" returns to depth 0 and the second one ends the loop, which leaves
  // "B<C,D>". In "[[C, Library]]" the comma ends it after "C".
  int depth = 0;
  size_t end = 0;
  for (; end < rest.size(); end++) {
    const char c = rest[end];
    if (depth == 0 && (c == ',' || c == ']' || c == '>')) break;
    depth += (c == '<' || c == '[') - (c == '>' || c == ']');
  }
  Argument = Text::Trim(rest.substr(0, end));
}

// Flow is accepted by no type but itself. A list without an item type accepts every list, while
// lists with different item types do not accept each other.
bool ValueType::Accepts(const ValueType& source) const {
  if (this == &source) return true;
  if (Holds == Kind::Any) return source.Holds != Kind::Flow;
  if (Holds == Kind::List && !Item) return source.Holds == Kind::List;
  return Class && source.Class && source.Class->IsA(*Class);
}

bool ValueType::CanRead(const ValueType& source) const {
  // Also the other way round: a value may be of a more specific type than its port.
  if (Accepts(source) || source.Accepts(*this)) return true;
  if (Holds == Kind::Text) return source.Holds != Kind::Flow;
  // A scene object or component can be read as another one or, through its position, as a Vector3.
  // This matches what the From functions convert.
  if (source.IsInScene) return IsInScene || Holds == Kind::Vector3;
  if (Item && source.Item) return Item->Accepts(*source.Item);
  return IsScalar(Holds) && IsScalar(source.Holds);
}

AnyValue ValueType::Parse(std::string_view text) const {
  // Must come before the check for empty text, because an empty string is a valid constant of this
  // type.
  if (Holds == Kind::Text) return TextValue(text);
  if (text.empty()) return {};
  switch (Holds) {
    case Kind::Any:
      return TextValue(text);
    case Kind::Bool:
      return ParseBool(text);
    case Kind::Int:
      return ParseInt(text);
    case Kind::Float:
      return ParseFloat(text);
    case Kind::Vector2:
      return ParseVector2(text);
    case Kind::Vector3:
      return ParseVector(text);
    case Kind::Enum:
      return ParseEnum(*this, text);
    case Kind::List:
      if (text == "[]") return {};
      throw ArgumentException("Cannot parse non-empty list");
    default:
      ThrowBadText(text, Name);
  }
}

// With an argument, only the item type decides and the outer name is ignored: "List<Int32>" and
// "Int32[]" both look up "int", then the list whose item is that type. An unknown item gives null.
const ValueType* ValueType::Find(std::string_view name) {
  const GenericName generic(name);
  if (generic.Argument.empty()) return FindSingle(generic.Outer);
  const ValueType* item = FindSingle(generic.Argument);
  return item ? FindKnown([&](const ValueType* type) { return type->Item == item; }) : nullptr;
}

void ValueType::Register(const ValueType& type) {
  // The item goes first because Find must be able to resolve it by its own name before it can
  // reach the list.
  if (type.Item) Register(*type.Item);
  // Registering the same object again has no effect.
  const bool is_known = FindKnown([&](const ValueType* known) { return known == &type; });
  if (!is_known && type.Holds != Kind::Flow) GetKnownTypes().push_back(&type);
}

Ref<SceneObject> GetSceneObjectOf(const AnyValue& value) {
  const auto* object = value.Get<Ref<EngineObject>>();
  if (!object) return nullptr;
  const Ref<Component> component = As<Component>(*object);
  // A component stands for the object that it belongs to; any other object must be a scene object
  // itself, or the result is null.
  return component ? component->GetObject() : As<SceneObject>(*object);
}

void ThrowUnreadable(const AnyValue& value, const ValueType& type) {
  // Null has no text to quote, so it gets a message of its own.
  throw ArgumentException(value.IsNull() ? Format("There is no {0}", type.Name)
                                         : Format("\"{0}\" is no {1}", value.ToText(), type.Name));
}

AnyValue ValueTraits<AnyValue>::From(const AnyValue& value) { return value; }
Vector2 ValueTraits<Vector2>::From(const AnyValue& value) { return ReadExact<Vector2>(value); }

Vector3 ValueTraits<Vector3>::From(const AnyValue& value) {
  // Tried first, so that a scene object or component gives its position.
  if (const Ref<SceneObject> object = GetSceneObjectOf(value)) return object->GetPosition();
  // A missing or destroyed object gives the origin.
  if (value.Get<Ref<EngineObject>>() && value.IsNull()) return {};
  return ReadExact<Vector3>(value);
}

// Numbers and enum members are true unless they are 0, whereas a text must spell out true or
// false. Null throws.
bool ValueTraits<bool>::From(const AnyValue& value) {
  if (const auto* text = value.Get<TextValue>()) return ParseBool(text->Get());
  if (const auto* number = value.Get<int32_t>()) return *number != 0;
  if (const auto* number = value.Get<float>()) return *number != 0;
  if (const auto* member = value.Get<EnumValue>()) return member->Value != 0;
  return ReadExact<bool>(value);
}

int32_t ValueTraits<int32_t>::From(const AnyValue& value) {
  if (const auto* text = value.Get<TextValue>()) return ParseInt(text->Get());
  // Unlike a plain cast, this rounds and throws for a value out of range.
  if (const auto* number = value.Get<float>()) return RoundToInt(*number);
  if (const auto* is = value.Get<bool>()) return *is ? 1 : 0;
  if (const auto* member = value.Get<EnumValue>()) return member->Value;
  return ReadExact<int32_t>(value);
}

float ValueTraits<float>::From(const AnyValue& value) {
  if (const auto* text = value.Get<TextValue>()) return ParseFloat(text->Get());
  if (const auto* number = value.Get<int32_t>()) return static_cast<float>(*number);
  if (const auto* is = value.Get<bool>()) return *is ? 1 : 0;
  if (const auto* member = value.Get<EnumValue>()) return static_cast<float>(member->Value);
  return ReadExact<float>(value);
}

TextValue ValueTraits<TextValue>::From(const AnyValue& value) {
  // Null reads as an empty text, where the number types throw.
  if (value.IsNull()) return {};
  const auto* text = value.Get<TextValue>();
  return text ? *text : TextValue(value.ToText());
}

AnyList ValueTraits<AnyList>::From(const AnyValue& value) {
  return value.IsNull() ? nullptr : ReadExact<AnyList>(value);
}

// Null is a valid result here, so callers must expect it; only a value of another type throws.
Entity* ValueTraits<Entity*>::From(const AnyValue& value) {
  if (value.IsNull()) return nullptr;
  const auto* entity = value.Get<EntityValue>();
  if (!entity) ThrowUnreadable(value, ValueType::Of<Entity*>());
  return *entity;
}

}  // namespace Pellix
