// Nodes that compute and compare.

#include <algorithm>
#include <cmath>

#include "platform/math/quaternion.h"
#include "script/nodes/generic/generic_nodes.h"
#include "script/nodes/node_kit.h"

namespace Pellix {

namespace {

/// Integers wrap on overflow.
int32_t Wrap(uint32_t value) { return static_cast<int32_t>(value); }
// Unsigned arithmetic is defined to wrap, while overflow of signed integers is undefined behavior.
// The integer nodes therefore compute on these bits and convert back with Wrap: 2147483647 + 1
// becomes 2147483648 as unsigned and -2147483648 as signed.
uint32_t Bits(int32_t value) { return static_cast<uint32_t>(value); }

// Rounds toward zero, so -7 / 2 gives -3.
int32_t Divide(int32_t a, int32_t b) {
  // Division by zero is undefined for integers, so a script gets 0 instead.
  if (b == 0) return 0;
  // -2147483648 / -1 would be 2147483648, which does not fit and is undefined behavior as a signed
  // division. Negating the bits gives the same result as dividing for other values and wraps this
  // one back to -2147483648.
  return b == -1 ? Wrap(0 - Bits(a)) : a / b;
}

// Each row has a node's name, its input names and its function, whose parameters follow the order
// of the inputs. The "or equal" rows for any values test == besides the sign of Compare, so a 0
// from Compare is not enough to count as equal. Float division has no check for zero, unlike the
// integer rows, and follows the rules of floating point. IntegerModulo gives 0 for -1 as well as
// for 0, because -2147483648 % -1 overflows. Its result has the sign of the value: -7 % 3 is -1.
const NodeFunction kMath[] = {
    {"IsNotNull", {"Obj"}, [](const AnyValue& obj) { return !obj.IsNull(); }},
    {"AnyEqual", {"A", "B"}, [](const AnyValue& a, const AnyValue& b) { return a == b; }},
    {"AnyNotEqual", {"A", "B"}, [](const AnyValue& a, const AnyValue& b) { return !(a == b); }},
    {"AnyGreaterThan",
     {"A", "B"},
     [](const AnyValue& a, const AnyValue& b) { return AnyValue::Compare(a, b) > 0; }},
    {"AnyGreaterEqualThan",
     {"A", "B"},
     [](const AnyValue& a, const AnyValue& b) { return AnyValue::Compare(a, b) > 0 || a == b; }},
    {"AnyLessThan",
     {"A", "B"},
     [](const AnyValue& a, const AnyValue& b) { return AnyValue::Compare(a, b) < 0; }},
    {"AnyLessEqualThan",
     {"A", "B"},
     [](const AnyValue& a, const AnyValue& b) { return AnyValue::Compare(a, b) < 0 || a == b; }},

    {"AND", {"A", "B"}, [](bool a, bool b) { return a && b; }},
    {"OR", {"A", "B"}, [](bool a, bool b) { return a || b; }},
    {"XOR", {"A", "B"}, [](bool a, bool b) { return a != b; }},
    {"NOT", {"Value"}, [](bool value) { return !value; }},
    {"BooleanEqual", {"A", "B"}, [](bool a, bool b) { return a == b; }},
    {"BooleanNotEqual", {"A", "B"}, [](bool a, bool b) { return a != b; }},

    {"FloatAdd", {"A", "B"}, [](float a, float b) { return a + b; }},
    {"FloatSubtract", {"A", "B"}, [](float a, float b) { return a - b; }},
    {"FloatMultiply", {"A", "B"}, [](float a, float b) { return a * b; }},
    {"FloatDivide", {"A", "B"}, [](float a, float b) { return a / b; }},
    {"FloatModulo", {"Value", "Mod"}, [](float value, float mod) { return std::fmod(value, mod); }},
    {"FloatMin", {"A", "B"}, [](float a, float b) { return a < b ? a : b; }},
    {"FloatMax", {"A", "B"}, [](float a, float b) { return a > b ? a : b; }},
    {"FloatInvert", {"Value"}, [](float value) { return -value; }},
    {"FloatLerp",
     {"Start", "End", "Pct"},
     [](float start, float end, float pct) {
       // The clamp keeps the result between start and end: from 0 to 10, a pct of 0.25 gives 2.5
       // and one of 1.5 gives 10, not 15.
       return start + (end - start) * std::clamp(pct, 0.0F, 1.0F);
     }},
    {"FloatEqual", {"A", "B"}, [](float a, float b) { return a == b; }},
    {"FloatNotEqual", {"A", "B"}, [](float a, float b) { return a != b; }},
    {"FloatGreaterThan", {"A", "B"}, [](float a, float b) { return a > b; }},
    {"FloatGreaterEqualThan", {"A", "B"}, [](float a, float b) { return a >= b; }},
    {"FloatLessThan", {"A", "B"}, [](float a, float b) { return a < b; }},
    {"FloatLessEqualThan", {"A", "B"}, [](float a, float b) { return a <= b; }},

    {"IntegerAdd", {"A", "B"}, [](int32_t a, int32_t b) { return Wrap(Bits(a) + Bits(b)); }},
    {"IntegerSubtract", {"A", "B"}, [](int32_t a, int32_t b) { return Wrap(Bits(a) - Bits(b)); }},
    {"IntegerMultiply", {"A", "B"}, [](int32_t a, int32_t b) { return Wrap(Bits(a) * Bits(b)); }},
    {"IntegerDivide", {"A", "B"}, Divide},
    {"IntegerModulo",
     {"Value", "Mod"},
     [](int32_t value, int32_t mod) { return mod == 0 || mod == -1 ? 0 : value % mod; }},
    {"IntegerMin", {"A", "B"}, [](int32_t a, int32_t b) { return a < b ? a : b; }},
    {"IntegerMax", {"A", "B"}, [](int32_t a, int32_t b) { return a > b ? a : b; }},
    {"IntegerInvert", {"Value"}, [](int32_t value) { return Wrap(0 - Bits(value)); }},
    {"IntegerEqual", {"A", "B"}, [](int32_t a, int32_t b) { return a == b; }},
    {"IntegerNotEqual", {"A", "B"}, [](int32_t a, int32_t b) { return a != b; }},
    {"IntegerGreaterThan", {"A", "B"}, [](int32_t a, int32_t b) { return a > b; }},
    {"IntegerGreaterEqualThan", {"A", "B"}, [](int32_t a, int32_t b) { return a >= b; }},
    {"IntegerLessThan", {"A", "B"}, [](int32_t a, int32_t b) { return a < b; }},
    {"IntegerLessEqualThan", {"A", "B"}, [](int32_t a, int32_t b) { return a <= b; }},

    {"Vector3Add", {"A", "B"}, [](const Vector3& a, const Vector3& b) { return a + b; }},
    {"Vector3Subtract", {"A", "B"}, [](const Vector3& a, const Vector3& b) { return a - b; }},
    {"Vector3RotatedBy",
     {"Direction", "Euler Angles"},
     [](const Vector3& direction, const Vector3& euler_angles) {
       // The angles are in degrees, and the length of the direction is kept: (0, 0, 2) turned by
       // 90 around y gives (2, 0, 0).
       return Quaternion::FromEuler(euler_angles) * direction;
     }},
    {"Vector3Multiply", {"A", "B"}, [](const Vector3& a, float b) { return a * b; }},
    {"Vector3Normalize", {"A"}, [](const Vector3& a) { return Normalized(a); }},
    {"Vector3EulerToDirection",
     {"Euler Angles"},
     [](const Vector3& euler_angles) {
       // Turns the forward axis, z, by the angles, so (0, 90, 0) gives (1, 0, 0). The result has
       // length 1.
       return Quaternion::FromEuler(euler_angles) * Vector3::Forward();
     }},
    {"Vector3Angle", {"Rotation"}, [](const Vector3& rotation) { return rotation.Y; }},
    {"Vector3AngleBetween", {"V1", "V2"}, AngleBetween},
    {"Vector3Dot", {"A", "B"}, [](const Vector3& a, const Vector3& b) { return Dot(a, b); }},
    {"Vector3Distance",
     {"Origin", "Destination"},
     [](const Vector3& origin, const Vector3& destination) {
       // From (1, 0, 0) to (1, 3, 4) the difference is (0, 3, 4), which has length 5. Swapping the
       // two points gives the same distance.
       return Length(destination - origin);
     }},
    {"Vector3Lerp", {"Origin", "Destination", "Pct"}, Lerp},
    {"Vector3Equal", {"A", "B"}, [](const Vector3& a, const Vector3& b) { return a == b; }},
    {"Vector3NotEqual", {"A", "B"}, [](const Vector3& a, const Vector3& b) { return !(a == b); }},
};

}  // namespace

void AddMathNodes(NodeTypes& types) {
  // The name of each row replaces "{0}", so "FloatAdd" is registered as
  // "SimplexNodeWrapper<Pellix.Script.Nodes.Math.FloatAdd>". A new function needs only a row in
  // the table.
  types.AddFunctions("SimplexNodeWrapper<Pellix.Script.Nodes.Math.{0}>", kMath);
}

}  // namespace Pellix
