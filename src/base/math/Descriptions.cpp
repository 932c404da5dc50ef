/*
 * Registers CustomMath, Vector2d and Vector3d with the engine's type information, under the names
 * by which scripts find their members. CustomMath and Vector3d each do this in one function.
 * Vector2d has more to register, so its Describe passes one TypeInfo through four helpers and then
 * adds the conversions, hashes and text form itself. Where a member is overloaded, Pick states the
 * signature, because the bare address of an overloaded function is ambiguous. Operators and static
 * constants are wrapped in lambdas without captures, which can serve as template arguments.
 */
#include "base/math/CustomMath.h"
#include "base/math/Vector3d.h"
#include "engine/values/Fields.h"

using Engine::Pick;

namespace MavoGame {

void CustomMath::Describe(Engine::TypeInfo<CustomMath>& type) {
  // GetSin and GetCos hand out raw fixed-point numbers and the Lua variants hand out floats: for
  // 30 degrees a script gets 32768 from GetSin and 0.5 from GetSinLua. ClampAngle is not
  // registered, so scripts meet it only through these four.
  type.Method<&CustomMath::GetSin>("GetSin")
      .Method<&CustomMath::GetCos>("GetCos")
      .Method<&CustomMath::GetSinLua>("GetSinLua")
      .Method<&CustomMath::GetCosLua>("GetCosLua")
      .Method<&CustomMath::GetSize>("GetSize")
      .Method<&CustomMath::GetVector3>("GetVector3")
      .Method<&CustomMath::Vectro3ToStr>("Vectro3ToStr");
}

namespace {

// An integer from a script is a raw fixed-point value, so the 64-bit overloads come first.
void DescribeMaking(Engine::TypeInfo<Vector2d>& type) {
  // The order of this list is part of the behaviour. Two script integers would fit the int64_t and
  // the int32_t constructor alike, so moving the second one up would change what existing scripts
  // build. As raw values, 65536 and 0 make a vector of length 1.
  type.Constructor<int64_t, int64_t>()
      .Constructor<int32_t, int32_t>()
      .Constructor<Engine::Vector2>()
      .Constructor<float, float>()
      .Constructor<double, double>()
      .Constructor<Engine::Vector3>()
      .Constructor<Vector2d, Vector2d, float>()
      .Method<&Vector2d::CreateRotation>("CreateRotation")
      .Method<&Vector2d::CreateDir>("CreateDir")
      .Field<&Vector2d::x>("x")
      .Field<&Vector2d::y>("y");
  // The lambdas return by value. A script that changes the vector it was given changes a copy, and
  // the shared constant stays as it is.
  type.Property<[] { return Vector2d::defaultRotation; }>("defaultRotation")
      .Property<[] { return Vector2d::up; }>("up")
      .Property<[] { return Vector2d::right; }>("right")
      .Property<[] { return Vector2d::down; }>("down")
      .Property<[] { return Vector2d::left; }>("left")
      .Property<[] { return Vector2d::one; }>("one")
      .Property<[] { return Vector2d::negative; }>("negative")
      .Property<[] { return Vector2d::zero; }>("zero")
      .Property<[] { return Vector2d::radian0; }>("radian0")
      .Property<[] { return Vector2d::radian1; }>("radian1")
      .Property<[] { return Vector2d::radian2; }>("radian2")
      .Property<[] { return Vector2d::radian3; }>("radian3");
}

void DescribeArithmetic(Engine::TypeInfo<Vector2d>& type) {
  // The names with two underscores are those of Lua's metamethods for operators. The parameter
  // types of each lambda settle which C++ operator is used: a 64-bit factor or divisor for __mul
  // and __div, a 32-bit count for __shr. With 65536 as 1, multiplying by 32768 halves a vector and
  // dividing by 32768 doubles it.
  type.Method<[](const Vector2d& a, const Vector2d& b) { return a + b; }>("__add")
      .Method<[](const Vector2d& a, const Vector2d& b) { return a - b; }>("__sub")
      // By a fixed-point number such as Magnitude gives: 65536 stands for 1. Mul takes a plain one.
      .Method<[](const Vector2d& v, int64_t mag) { return v * mag; }>("__mul")
      // By a fixed-point number such as Magnitude gives: 65536 stands for 1.
      .Method<[](const Vector2d& v, int64_t div) { return v / div; }>("__div")
      .Method<[](const Vector2d& v, int32_t shift) { return (v >> shift); }>("__shr")
      .Method<[](const Vector2d& a, const Vector2d& b) { return a == b; }>("__eq")
      .Method<&Vector2d::Add>("Add")
      .Method<&Vector2d::Subtract>("Subtract")
      .Method<&Vector2d::Mul>("Mul")
      .Method<&Vector2d::Equals>("Equals")
      .Method<&Vector2d::EqualsZero>("EqualsZero")
      .Method<&Vector2d::NotZero>("NotZero");
}

void DescribeLengths(Engine::TypeInfo<Vector2d>& type) {
  // The const inside a signature is part of the choice: both forms of Distance have it, while the
  // two forms of Normalize do not, as they work on the vector itself. The second Normalize also
  // hands a number back through its reference parameter.
  type.Method<&Vector2d::Magnitude>("Magnitude")
      .Method<&Vector2d::SqrMagnitude>("SqrMagnitude")
      .Method<&Vector2d::FastMagnitude>("FastMagnitude")
      .Method<Pick<void()>(&Vector2d::Normalize)>("Normalize")
      .Method<Pick<void(int64_t&)>(&Vector2d::Normalize)>("Normalize")
      .Method<&Vector2d::FastNormalize>("FastNormalize")
      .Method<Pick<int64_t(int64_t, int64_t) const>(&Vector2d::Distance)>("Distance")
      .Method<Pick<int64_t(Vector2d) const>(&Vector2d::Distance)>("Distance")
      .Method<&Vector2d::SqrDistance>("SqrDistance")
      .Method<Pick<int64_t(int64_t, int64_t) const>(&Vector2d::FastDistance)>("FastDistance")
      .Method<Pick<int64_t(Vector2d) const>(&Vector2d::FastDistance)>("FastDistance");
}

void DescribeDirections(Engine::TypeInfo<Vector2d>& type) {
  // Lerp and Reflect return nothing and work on the vector itself. The forms of Rotated are const
  // and return a new vector, so a script that ignores their result has changed nothing.
  type.Method<Pick<void(Vector2d, int64_t)>(&Vector2d::Lerp)>("Lerp")
      .Method<Pick<void(int64_t, int64_t, int64_t)>(&Vector2d::Lerp)>("Lerp")
      .Method<&Vector2d::Lerped>("Lerped")
      .Method<&Vector2d::Rotate>("Rotate")
      .Method<&Vector2d::RotateInverse>("RotateInverse")
      .Method<&Vector2d::RotateRight>("RotateRight")
      .Method<Pick<Vector2d(int64_t, int64_t) const>(&Vector2d::Rotated)>("Rotated")
      .Method<Pick<Vector2d(Vector2d) const>(&Vector2d::Rotated)>("Rotated")
      .Property<&Vector2d::rotatedRight>("rotatedRight")
      .Property<&Vector2d::rotatedLeft>("rotatedLeft")
      .Method<Pick<void(int64_t, int64_t)>(&Vector2d::Reflect)>("Reflect")
      .Method<Pick<void(int64_t, int64_t, int64_t)>(&Vector2d::Reflect)>("Reflect")
      .Method<&Vector2d::Reflected>("Reflected");
  // The const forms of Dot and Cross use the vector itself as one operand. The forms without const
  // are given both operands, as four numbers or, for Dot, also as two vectors.
  type.Method<Pick<int64_t(int64_t, int64_t) const>(&Vector2d::Dot)>("Dot")
      .Method<Pick<int64_t(Vector2d) const>(&Vector2d::Dot)>("Dot")
      .Method<Pick<int64_t(int64_t, int64_t, int64_t, int64_t)>(&Vector2d::Dot)>("Dot")
      .Method<Pick<int64_t(Vector2d, Vector2d)>(&Vector2d::Dot)>("Dot")
      .Method<Pick<int64_t(int64_t, int64_t) const>(&Vector2d::Cross)>("Cross")
      .Method<Pick<int64_t(Vector2d) const>(&Vector2d::Cross)>("Cross")
      .Method<Pick<int64_t(int64_t, int64_t, int64_t, int64_t)>(&Vector2d::Cross)>("Cross")
      .Method<&Vector2d::Angle>("Angle");
}

}  // namespace

// The helpers all add to the same TypeInfo. A new member of Vector2d has to be added to one of
// them, or to the list below, before this registration includes it.
void Vector2d::Describe(Engine::TypeInfo<Vector2d>& type) {
  DescribeMaking(type);
  DescribeArithmetic(type);
  DescribeLengths(type);
  DescribeDirections(type);
  // ToString is registered twice, as a method that is called by name and as the text form of the
  // type.
  type.Method<&Vector2d::DirToPos>("DirToPos")
      .Method<&Vector2d::ToDirection>("ToDirection")
      .Method<&Vector2d::ToRotation>("ToRotation")
      .Method<&Vector2d::ToVector2>("ToVector2")
      .Method<&Vector2d::ToVector3>("ToVector3")
      .Method<&Vector2d::ToVector3XY>("ToVector3XY")
      .Method<&Vector2d::ToVector3d>("ToVector3d")
      .Method<&Vector2d::GetLongHashCode>("GetLongHashCode")
      .Method<&Vector2d::GetStateHash>("GetStateHash")
      .Method<&Vector2d::GetHashCode>("GetHashCode")
      .Method<&Vector2d::ToString>("ToString")
      .Text<&Vector2d::ToString>();
}

void Vector3d::Describe(Engine::TypeInfo<Vector3d>& type) {
  // The 64-bit constructor comes before the 32-bit one for the same reason as in Vector2d.
  type.Constructor<int64_t, int64_t, int64_t>().Constructor<int32_t, int32_t, int32_t>().Constructor<Engine::Vector3>();
  // Only the member pointers are passed here, while the fields of Vector2d are registered with
  // their names written out.
  Engine::DescribeFields<&Vector3d::x, &Vector3d::y, &Vector3d::z>(type);
  // The hashes are properties here, so a script reads StateHash as a value; on Vector2d it calls
  // the method GetStateHash.
  type.Method<&Vector3d::Normalize>("Normalize")
      .Method<&Vector3d::ToVector2d>("ToVector2d")
      .Method<&Vector3d::ToVector3>("ToVector3")
      .Method<&Vector3d::SetVector2d>("SetVector2d")
      .Method<Pick<void(const Vector2d&)>(&Vector3d::Add)>("Add")
      .Method<Pick<void(const Vector3d&)>(&Vector3d::Add)>("Add")
      .Method<Pick<void(int64_t)>(&Vector3d::Mul)>("Mul")
      .Method<Pick<void(int32_t)>(&Vector3d::Mul)>("Mul")
      .Method<&Vector3d::Distance>("Distance")
      .Method<&Vector3d::Cross>("Cross")
      .Property<&Vector3d::LongStateHash>("LongStateHash")
      .Property<&Vector3d::StateHash>("StateHash");
}

}  // namespace MavoGame
