/*
 * Gives AnyValue its text form, null test, equality and ordering. ToText and Compare dispatch on
 * the stored alternative through visitors, so a new alternative needs an overload in
 * ToTextVisitor, whereas CompareVisitor's catch-all refuses it. Equality settles nulls through
 * IsNull before it compares the variants.
 */
#include "script/any_value.h"

#include <cmath>

#include "platform/math/numbers.h"
#include "platform/text/format.h"
#include "platform/text/text.h"
#include "script/value_type.h"

namespace Pellix {

namespace {

struct ToTextVisitor {
  std::string operator()(std::monostate) const { return ""; }
  std::string operator()(bool value) const { return Numbers::ToText(value); }
  std::string operator()(int32_t value) const { return Numbers::ToText(value); }
  std::string operator()(float value) const { return Numbers::ToText(value); }
  std::string operator()(Vector2 value) const {
    return Format("({0:F1}, {1:F1})", value.X, value.Y);
  }
  std::string operator()(const Vector3& value) const {
    return Format("({0:F1}, {1:F1}, {2:F1})", value.X, value.Y, value.Z);
  }
  std::string operator()(EnumValue value) const { return value.Type->GetMemberName(value.Value); }
  std::string operator()(const TextValue& value) const { return std::string(value.Get()); }
  /// Gives the type's name for every entity, since content may compare this text.
  std::string operator()(const EntityValue&) const { return ValueType::Of<Entity*>().Name; }
  std::string operator()(const Ref<EngineObject>& value) const {
    return value ? value->ToText() : "";
  }
  std::string operator()(const std::shared_ptr<ListBase>&) const { return "List"; }
  std::string operator()(const RecordValue& value) const { return value.Type->Name; }
};

template <class T>
int Order(const T& a, const T& b) {
  // Yields exactly -1, 0 or 1: for 2 and 5 it is 0 - 1 = -1.
  return (a > b) - (a < b);
}

struct CompareVisitor {
  int operator()(bool a, bool b) const { return Order(a, b); }
  int operator()(int32_t a, int32_t b) const { return Order(a, b); }
  int operator()(float a, float b) const {
    // With a NaN, only the NaN flags are compared, in swapped order: NaN against 1 gives
    // Order(false, true) = -1, and two NaNs give 0.
    return std::isnan(a) || std::isnan(b) ? Order(std::isnan(b), std::isnan(a)) : Order(a, b);
  }
  int operator()(const TextValue& a, const TextValue& b) const {
    return Order(Text::Compare(a.Get(), b.Get()), 0);
  }
  int operator()(EnumValue a, EnumValue b) const {
    if (a.Type != b.Type) return Refuse();
    return Order(a.Value, b.Value);
  }
  // Catches mixed types too: being an exact match, it wins over converting overloads, so an
  // int32_t and a float throw instead of being converted.
  template <class A, class B>
  int operator()(const A&, const B&) const {
    return Refuse();
  }
  [[noreturn]] static int Refuse() {
    throw ArgumentException("Only two numbers or texts of one kind can be compared");
  }
};

}  // namespace

bool AnyValue::IsNull() const {
  // A null reference still occupies its alternative, so the index alone would miss it.
  if (const auto* object = Get<Ref<EngineObject>>()) return !*object;
  if (const auto* entity = Get<EntityValue>()) return !*entity;
  return value_.index() == 0;
}

std::string AnyValue::ToText() const { return std::visit(ToTextVisitor(), value_); }

bool operator==(const AnyValue& a, const AnyValue& b) {
  // Needed because nulls can sit in different alternatives, which the variant's comparison calls
  // unequal.
  if (a.IsNull() || b.IsNull()) return a.IsNull() && b.IsNull();
  return a.value_ == b.value_;
}

int AnyValue::Compare(const AnyValue& a, const AnyValue& b) {
  return std::visit(CompareVisitor(), a.value_, b.value_);
}

}  // namespace Pellix
