/*
 * Tells the class registry how scripts see the engine's value types. DescribeValues adds the types
 * one by one, and the Describe overloads and static Describe members list what a type offers: ways
 * to build it, fields, properties, methods and a text form. Where a type has no member function of
 * the wanted shape, a small lambda stands in for it. The operators go in under Lua's metamethod
 * names, such as __add and __eq, so that script expressions reach the C++ operators.
 */
#include "engine/values/module.h"

#include "engine/values/Curve.h"
#include "engine/values/DateTime.h"
#include "engine/values/Fields.h"
#include "engine/values/IntRectangle.h"
#include "engine/values/IntVector2.h"
#include "engine/values/Numbers.h"
#include "engine/values/TextBuilder.h"

namespace Engine {

// Both fields are read-only, so a script can look at an enumeration member but not change it. As
// text it shows its name, not its number.
void Describe(TypeInfo<EnumMember>& type) {
  type.Field<&EnumMember::name>("name").ReadOnly().Field<&EnumMember::number>("number").ReadOnly();
  type.Text<&EnumMember::name>();
}

void Describe(TypeInfo<ClassInfo>& type) {
  type.Property<&ClassInfo::Name>("name").Property<&ClassInfo::FullName>("fullName").Text<&ClassInfo::FullName>();
}

// One default stands for the last of the four parameters, so a colour built from (10, 20, 30) gets
// an alpha of 255, fully opaque. The second constructor converts from Colour.
void Describe(TypeInfo<Colour32>& type) {
  type.Constructor<uint8_t, uint8_t, uint8_t, uint8_t>().Defaults(255).Constructor<const Colour&>();
  DescribeFields<&Colour32::r, &Colour32::g, &Colour32::b, &Colour32::a>(type);
}

void IntVector2::Describe(TypeInfo<IntVector2>& type) {
  // Both defaults are zero, so a script may leave out y, or both arguments, and gets zero for what
  // is missing.
  type.Maker<[](int32_t x, int32_t y) { return IntVector2{x, y}; }>().Defaults(0, 0);
  DescribeFields<&IntVector2::x, &IntVector2::y>(type);
  // The operands are taken by value and the result is a new vector; neither operand changes.
  type.Method<[](IntVector2 a, IntVector2 b) { return a + b; }>("__add")
      .Method<[](IntVector2 a, IntVector2 b) { return a - b; }>("__sub")
      .Method<[](IntVector2 a, IntVector2 b) { return a == b; }>("__eq");
}

void IntRectangle::Describe(TypeInfo<IntRectangle>& type) {
  using R = IntRectangle;
  // There are no defaults here, unlike IntVector2, so a script gives all four numbers.
  type.Maker<[](int32_t x, int32_t y, int32_t width, int32_t height) { return R{x, y, width, height}; }>();
  DescribeFields<&R::x, &R::y, &R::width, &R::height>(type);
  type.Method<&R::Contains>("Contains").Method<[](R a, R b) { return a == b; }>("__eq");
}

void Describe(TypeInfo<Rectangle>& type) {
  type.Maker<[](float x, float y, float width, float height) { return Rectangle{x, y, width, height}; }>();
  DescribeFields<&Rectangle::x, &Rectangle::y, &Rectangle::width, &Rectangle::height>(type);
  // Min, Max, Size and Centre are functions in C++ but properties to a script, which reads them
  // without a call.
  type.Property<&Rectangle::Min>("min")
      .Property<&Rectangle::Max>("max")
      .Property<&Rectangle::Size>("size")
      .Property<&Rectangle::Centre>("centre")
      .Method<&Rectangle::Contains>("Contains")
      .Method<&Rectangle::Overlaps>("Overlaps")
      .Method<[](const Rectangle& a, const Rectangle& b) { return a == b; }>("__eq");
}

void Describe(TypeInfo<Bounds>& type) {
  // Scripts pass the full size, but Bounds stores half of it. A size of (4, 2, 6) becomes extents
  // of (2, 1, 3), so a script that writes extents must give half sizes. Include is overloaded in
  // C++, and Pick names the signature wanted; both forms, for a point and for other bounds, share
  // one script name.
  type.Maker<[](Vector3 centre, Vector3 size) {
        return Bounds{centre, size / 2};
      }>()
      .Field<&Bounds::centre>("centre")
      .Field<&Bounds::extents>("extents")
      .Property<&Bounds::Min>("min")
      .Property<&Bounds::Max>("max")
      .Property<&Bounds::Size>("size")
      .Method<Pick<void(Vector3)>(&Bounds::Include)>("Include")
      .Method<Pick<void(const Bounds&)>(&Bounds::Include)>("Include")
      .Method<&Bounds::Contains>("Contains")
      .Method<&Bounds::Intersects>("Intersects");
}

void Describe(TypeInfo<Matrix4>& type) {
  type.Method<&Matrix4::Point>("Point").Method<&Matrix4::Direction>("Direction").Method<&Matrix4::Inverse>("Inverse");
  // The order of the factors is kept, which matters because matrix multiplication is not
  // commutative.
  type.Method<[](const Matrix4& a, const Matrix4& b) { return a * b; }>("__mul");
}

void Describe(TypeInfo<Ray>& type) {
  // The direction goes in as given; this maker does not normalise it.
  type.Maker<[](Vector3 origin, Vector3 direction) {
        return Ray{origin, direction};
      }>()
      .Field<&Ray::origin>("origin")
      .Field<&Ray::direction>("direction")
      .Method<&Ray::At>("At");
}

void Describe(TypeInfo<Plane>& type) {
  // The constructor takes two vectors, so a script does not pass the distance to it.
  type.Constructor<Vector3, Vector3>()
      .Field<&Plane::normal>("normal")
      .Field<&Plane::distance>("distance")
      .Method<&Plane::Hit>("Hit");
}

void Describe(TypeInfo<Random>& type) {
  // Between exists for whole numbers and for floats under one name. Shared hands out the address
  // of the one common generator, so drawing from it advances the sequence for its other users too.
  type.Constructor<uint64_t>()
      .Method<&Random::Seed>("Seed")
      .Method<&Random::Below>("Below")
      .Method<Pick<int32_t(int32_t, int32_t)>(&Random::Between)>("Between")
      .Method<Pick<float(float, float)>(&Random::Between)>("Between")
      .Method<&Random::InUnitCircle>("InUnitCircle")
      // The generator for scripts that need no sequence of their own.
      .Method<[]() { return &Random::Shared(); }>("Shared");
}

void CurveKey::Describe(TypeInfo<CurveKey>& type) {
  // The two defaults belong to the tangents: a key built from (1, 5) has time 1, value 5 and both
  // tangents 0, so it is flat on both sides.
  type.Maker<[](float time, float value, float inTangent, float outTangent) {
        return CurveKey{time, value, inTangent, outTangent};
      }>()
      .Defaults(0, 0);
  DescribeFields<&CurveKey::time, &CurveKey::value, &CurveKey::inTangent, &CurveKey::outTangent>(type);
}

void Curve::Describe(TypeInfo<Curve>& type) {
  // A curve starts empty or from a whole list of keys. Being a member function, this can name
  // m_keys whatever its access.
  type.Constructor<>()
      .Constructor<std::vector<CurveKey>>()
      .Field<&Curve::m_keys>("keys")
      .Method<&Curve::At>("At")
      .Method<&Curve::Add>("Add");
}

void DateTime::Describe(TypeInfo<DateTime>& type) {
  // The ticks are read-only and the calendar parts are properties computed from the time. The same
  // format appears twice, as the default of ToString and in the text form; change both together,
  // or the two will print differently.
  type.Field<&DateTime::m_ticks>("ticks")
      .ReadOnly()
      .Property<&DateTime::Year>("year")
      .Property<&DateTime::Month>("month")
      .Property<&DateTime::Day>("day")
      .Property<&DateTime::Hour>("hour")
      .Property<&DateTime::Minute>("minute")
      .Property<&DateTime::Second>("second")
      .Property<&DateTime::DayOfWeek>("dayOfWeek")
      .Property<&DateTime::UnixSeconds>("unixSeconds")
      .Method<&DateTime::Text>("ToString")
      .Defaults("MM/dd/yyyy HH:mm:ss")
      .Text<[](const DateTime& time) { return time.Text("MM/dd/yyyy HH:mm:ss"); }>();
}

void TextBuilder::Describe(TypeInfo<TextBuilder>& type) {
  type.Constructor<>()
      .Method<&TextBuilder::Append>("Append")
      .Method<&TextBuilder::Clear>("Clear")
      .Property<&TextBuilder::Length>("Length")
      .Method<&TextBuilder::ToString>("ToString")
      .Text<&TextBuilder::ToString>();
}

// A description has no effect through this function until its type is added here, so a new value
// type needs both.
void DescribeValues(ClassRegistry& registry) {
  registry.Add<EnumMember>();
  registry.Add<ClassInfo>();
  registry.Add<Vector2>();
  registry.Add<IntVector2>();
  registry.Add<IntRectangle>();
  registry.Add<Vector3>();
  registry.Add<Vector4>();
  registry.Add<Quaternion>();
  registry.Add<Colour>();
  registry.Add<Colour32>();
  registry.Add<Rectangle>();
  registry.Add<Bounds>();
  registry.Add<Matrix4>();
  registry.Add<Ray>();
  registry.Add<Plane>();
  registry.Add<Random>();
  registry.Add<CurveKey>();
  registry.Add<Curve>();
  registry.Add<DateTime>();
  registry.Add<TextBuilder>();
}

}  // namespace Engine
