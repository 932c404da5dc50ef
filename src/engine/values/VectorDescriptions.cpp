/*
 * Fills one type description for each mathematical type, giving it a maker, fields, operators and
 * methods under the names that scripts use. Two templates hold the shared parts: arithmetic goes
 * to the three vectors and Colour, the length group to Vector2 and Vector3 alone. Quaternion lists
 * its own operators, as it has products but no sum. Most entries point straight at the C++
 * members, so a change of signature there changes what scripts can call.
 */
#include "engine/values/Fields.h"
#include "engine/values/Vectors.h"

// The vectors as scripts see them. Methods named like Lua's metamethods are operators.
namespace Engine {
namespace {

// Vector needs +, -, a product with a float and ==. Lambdas wrap the operators because some are
// overloaded, such as Colour's *, where a plain member pointer would be ambiguous. The product is
// entered twice, so that both v * 2 and 2 * v work.
template <class Vector>
void DescribeArithmetic(TypeInfo<Vector>& type) {
  type.template Method<[](const Vector& a, const Vector& b) { return a + b; }>("__add")
      .template Method<[](const Vector& a, const Vector& b) { return a - b; }>("__sub")
      .template Method<[](const Vector& a, float factor) { return a * factor; }>("__mul")
      .template Method<[](float factor, const Vector& a) { return a * factor; }>("__mul")
      .template Method<[](const Vector& a, float divisor) { return a * (1 / divisor); }>("__div")
      .template Method<[](const Vector& a, const Vector& b) { return a == b; }>("__eq");
}

// Negation belongs here and not with the arithmetic because Vector4 and Colour have no unary
// minus. Pointers to the members carry each type's own signature: SignedAngle takes two vectors
// for Vector2, but also an axis for Vector3.
template <class Vector>
void DescribeLength(TypeInfo<Vector>& type) {
  type.template Method<[](const Vector& a) { return -a; }>("__unm")
      .template Property<&Vector::Length>("length")
      .template Property<&Vector::SquaredLength>("squaredLength")
      .template Property<&Vector::Normalized>("normalized")
      .template Method<&Vector::Dot>("Dot")
      .template Method<&Vector::Distance>("Distance")
      .template Method<&Vector::Angle>("Angle")
      .template Method<&Vector::SignedAngle>("SignedAngle")
      .template Method<&Vector::Lerp>("Lerp")
      .template Method<&Vector::MoveTowards>("MoveTowards");
}

}  // namespace

// The maker's parameters, the defaults and the fields list the same components in the same order;
// change them together.
void Describe(TypeInfo<Vector2>& type) {
  type.Maker<[](float x, float y) {
        return Vector2{x, y};
      }>()
      .Defaults(0, 0)
      .Field<&Vector2::x>("x")
      .Field<&Vector2::y>("y");
  DescribeArithmetic(type);
  DescribeLength(type);
}

void Describe(TypeInfo<Vector3>& type) {
  type.Maker<[](float x, float y, float z) { return Vector3(x, y, z); }>().Defaults(0, 0, 0);
  DescribeFields<&Vector3::x, &Vector3::y, &Vector3::z>(type);
  DescribeArithmetic(type);
  DescribeLength(type);
  // These exist for Vector3 alone. The constants are static members, so their pointers are plain
  // addresses and not tied to an instance.
  type.Method<&Vector3::Cross>("Cross")
      .Method<&Vector3::Scale>("Scale")
      .Method<&Vector3::LerpUnclamped>("LerpUnclamped")
      .Method<&Vector3::RotateTowards>("RotateTowards")
      .Method<&Vector3::Project>("Project")
      // (0, 0, 0).
      .Field<&Vector3::Zero>("zero")
      // (1, 1, 1).
      .Field<&Vector3::One>("one")
      // (0, 0, 1).
      .Field<&Vector3::Forward>("forward")
      // (0, 1, 0).
      .Field<&Vector3::Up>("up")
      // (1, 0, 0).
      .Field<&Vector3::Right>("right");
}

void Describe(TypeInfo<Vector4>& type) {
  // Four zeros, as in the struct's own initialisers.
  type.Maker<[](float x, float y, float z, float w) { return Vector4{x, y, z, w}; }>().Defaults(0, 0, 0, 0);
  DescribeFields<&Vector4::x, &Vector4::y, &Vector4::z, &Vector4::w>(type);
  DescribeArithmetic(type);
}

void Describe(TypeInfo<Quaternion>& type) {
  // With w defaulting to 1, a quaternion made without arguments is the rotation that changes
  // nothing.
  type.Maker<[](float x, float y, float z, float w) { return Quaternion{x, y, z, w}; }>().Defaults(0, 0, 0, 1);
  DescribeFields<&Quaternion::x, &Quaternion::y, &Quaternion::z, &Quaternion::w>(type);
  // The two products differ in their right operand: a quaternion combines two turns, a vector is
  // turned as a point. Order matters in both, so there is no entry with the operands swapped.
  type.Property<&Quaternion::Euler>("euler")
      .Property<&Quaternion::Normalized>("normalized")
      .Method<[](const Quaternion& a, const Quaternion& b) { return a * b; }>("__mul")
      .Method<[](const Quaternion& turn, Vector3 point) { return turn * point; }>("__mul")
      .Method<[](const Quaternion& a, const Quaternion& b) { return a == b; }>("__eq");
  // FromEuler accepts one vector or three numbers. LookRotation repeats its default `up` here,
  // because a function pointer doesn't carry the default arguments of its declaration.
  type.Method<&Quaternion::Inverse>("Inverse")
      .Method<&Quaternion::FromEuler>("FromEuler")
      .Method<[](float x, float y, float z) {
        return Quaternion::FromEuler({x, y, z});
      }>("FromEuler")
      .Method<&Quaternion::AngleAxis>("AngleAxis")
      .Method<&Quaternion::FromTo>("FromTo")
      .Method<&Quaternion::LookRotation>("LookRotation")
      .Defaults(Vector3(0, 1, 0))
      .Method<&Quaternion::Angle>("Angle")
      .Method<&Quaternion::Slerp>("Slerp")
      .Method<&Quaternion::Lerp>("Lerp")
      .Method<&Quaternion::RotateTowards>("RotateTowards");
}

void Describe(TypeInfo<Colour>& type) {
  // The single default is for the last parameter, so a colour made from three numbers is opaque.
  type.Maker<[](float r, float g, float b, float a) { return Colour(r, g, b, a); }>().Defaults(1);
  DescribeFields<&Colour::r, &Colour::g, &Colour::b, &Colour::a>(type);
  DescribeArithmetic(type);
  // A third product beside the two with a number: it multiplies channel by channel, alpha
  // included.
  type.Method<[](const Colour& a, const Colour& b) { return a * b; }>("__mul")
      .Method<&Colour::Lerp>("Lerp")
      .Field<&Colour::White>("white")
      .Field<&Colour::Black>("black")
      .Field<&Colour::Red>("red")
      .Field<&Colour::Green>("green")
      .Field<&Colour::Blue>("blue")
      .Field<&Colour::Yellow>("yellow")
      .Field<&Colour::Grey>("grey")
      .Field<&Colour::Clear>("clear");
}

}  // namespace Engine
