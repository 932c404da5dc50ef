/*
 * Treats fields of objects as up to four numbers, blends the values of clips into them and writes
 * the result back. Bind gives a field its index; then each frame takes BeginFrame, the calls to
 * Add and Below from the lowest layer up, and one Write. Begun resets a field at its first use in
 * a frame by comparing frame numbers, so no pass over all fields is needed.
 */
#include "engine/animation/PoseBlend.h"

#include <algorithm>
#include <cmath>

#include "engine/device/Guarded.h"
#include "engine/values/Call.h"
#include "engine/values/ClassInfo.h"

namespace Engine {
namespace {

Value Read(const FieldInfo& field, Object& object) {
  void* place = object.Class().fromObject(&object);
  if (!field.isProperty) return field.type->read(field.PlaceIn(place));
  ValueCall call({});
  field.Read(place, call);
  return call.Results().front();
}

void Write(const FieldInfo& field, Object& object, const Value& value) {
  void* place = object.Class().fromObject(&object);
  if (!field.isProperty) return field.type->write(field.PlaceIn(place), value);
  ValueCall call({&value, 1});
  field.Write(place, call);
}

// Any field of up to four numbers can be animated.
Vector4 NumbersIn(const Value& value) {
  if (const auto* vector = value.Find<Vector2>()) return {vector->x, vector->y, 0, 0};
  if (const auto* vector = value.Find<Vector3>()) return {vector->x, vector->y, vector->z, 0};
  if (const auto* vector = value.Find<Vector4>()) return *vector;
  if (const auto* colour = value.Find<Colour>()) return {colour->r, colour->g, colour->b, colour->a};
  if (const auto isOn = value.AsBool()) return {*isOn ? 1.0f : 0.0f, 0, 0, 0};
  return {value.AsFloat().value_or(0), 0, 0, 0};
}

Value WithNumbers(const Type& type, const Vector4& numbers) {
  switch (type.kind) {
    case Type::Kind::Bool:
      // A blended switch flips halfway: 0.4 is off, 0.5 is on.
      return numbers.x >= 0.5f;
    case Type::Kind::Integer:
      // Rounds to the nearest, halves away from zero, so 2.5 becomes 3.
      return static_cast<int32_t>(std::lround(numbers.x));
    case Type::Kind::Float:
      return numbers.x;
    case Type::Kind::Vector2:
      return Vector2(numbers.x, numbers.y);
    case Type::Kind::Vector3:
      return Vector3(numbers.x, numbers.y, numbers.z);
    case Type::Kind::Vector4:
      return numbers;
    case Type::Kind::Colour:
      return Colour(numbers.x, numbers.y, numbers.z, numbers.w);
    default:
      throw ArgumentError("The field holds no numbers");
  }
}

float& At(Vector4& numbers, int axis) {
  return axis == 0 ? numbers.x : axis == 1 ? numbers.y : axis == 2 ? numbers.z : numbers.w;
}

}  // namespace

int PoseBlend::AxesOf(const FieldInfo& field) {
  switch (field.type->kind) {
    case Type::Kind::Vector2:
      return 2;
    case Type::Kind::Vector3:
      return 3;
    case Type::Kind::Vector4:
    case Type::Kind::Colour:
      return 4;
    default:
      return 1;
  }
}

size_t PoseBlend::Bind(Object& object, const FieldInfo& field) {
  // Clips that move the same field of the same object get the same index, and so their layers
  // blend into the same numbers. Entries are only ever appended, which keeps the indices valid.
  const auto bound = std::ranges::find_if(
      m_fields, [&](const Field& known) { return known.info == &field && known.object.Get() == &object; });
  if (bound != m_fields.end()) return bound - m_fields.begin();
  WithNumbers(*field.type, NumbersIn(Read(field, object)));  // throws for a field that cannot be animated
  // Euler angles are read back as 0 to 360, whatever was written.
  const bool isAngle = field.name == "localEuler" || field.name == "euler";
  m_fields.push_back({&object, &field, isAngle, {}, {}});
  return m_fields.size() - 1;
}

PoseBlend::Field& PoseBlend::Begun(size_t index) {
  Field& field = m_fields[index];
  if (field.frame == m_frame) return field;
  // A field animated in the last frame holds a blended result, so its older rest value is used
  // again; reading it would blend the result with itself. After a frame's gap, say used in 7 and
  // then in 9, it is read anew. BeginFrame has to come before the first use, or the initial -1
  // would pass for the last frame.
  if (field.frame != m_frame - 1 && field.object) field.rest = NumbersIn(Read(*field.info, *field.object));
  field.numbers = field.rest;
  field.axes = 0;
  field.frame = m_frame;
  return field;
}

float PoseBlend::Between(size_t field, float from, float to, float share) const {
  if (share >= 1) return to;
  // From 350 to 10 the difference of -340 becomes 20, so half the way is 360, not 180.
  return from + (m_fields[field].isAngle ? std::remainder(to - from, 360.0f) : to - from) * share;
}

float PoseBlend::Below(size_t index, int axis) {
  return At(Begun(index).numbers, axis);
}

float PoseBlend::Add(size_t index, int axis, float value, float share) {
  Field& field = Begun(index);
  field.axes |= 1u << axis;
  float& number = At(field.numbers, axis);
  // Stored in place, so the next layer starts from here: 10 at full share and then 20 at a share
  // of 0.5 give 15.
  return number = Between(index, number, value, share);
}

void PoseBlend::Write() {
  for (const Field& field : m_fields) {
    // Fields that nothing used in this frame are left alone.
    if (field.frame == m_frame && field.object) Guarded([&] { Write(field); });
  }
}

void PoseBlend::Write(const Field& field) {
  const Value before = Read(*field.info, *field.object);
  // Read afresh, so that axes without a clip keep what other code has set since the frame's first
  // read.
  Vector4 numbers = NumbersIn(before), blended = field.numbers;
  for (int axis = 0; axis < 4; ++axis) {
    if (field.axes & 1u << axis) At(numbers, axis) = At(blended, axis);
  }
  const Value after = WithNumbers(*field.info->type, numbers);
  // Equal values are not written, which spares properties a call to their setter.
  if (!(after == before)) Engine::Write(*field.info, *field.object, after);
}

}  // namespace Engine
