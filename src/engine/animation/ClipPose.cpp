#include "engine/animation/ClipPose.h"

#include <algorithm>
#include <cmath>

#include "engine/device/Guarded.h"
#include "engine/scene/Node.h"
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
      return numbers.x >= 0.5f;
    case Type::Kind::Integer:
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

// "position.y" is the field "position" and axis 1; -1 stands for all.
int SplitAxis(std::string_view& field) {
  const size_t dot = field.rfind('.');
  if (dot == field.npos || dot + 2 != field.size()) return -1;
  const char axis = field.back();
  field = field.substr(0, dot);
  const size_t place = std::string_view("xyzwrgba").find(axis);
  return place == std::string_view::npos ? -1 : static_cast<int>(place % 4);
}

}  // namespace

void ClipPose::Begin(Node& node, const AnimationClip* clip) {
  if (m_clip.Get() == clip) return;
  m_clip = clip;
  m_targets.clear();
  if (!clip) return;
  for (size_t move = 0; move < clip->moves.size(); ++move) {
    Guarded([&] { Find(node, move); });
  }
}

void ClipPose::End() {
  m_clip = nullptr;
  m_targets.clear();
}

void ClipPose::Find(Node& node, size_t index) {
  const ClipMove& move = m_clip->moves[index];
  Node* below = node.Find(move.node);
  Object* object = below && !move.component.empty() ? static_cast<Object*>(below->Get(move.component)) : below;
  if (!object) return;  // one clip may serve several models, and not all of them have all parts
  std::string_view name = move.field;
  const int axis = SplitAxis(name);
  const FieldInfo* field = object->Class().FindField(name);
  if (!field || field->isReadOnly) {
    throw ArgumentError("The clip \"" + m_clip->Name() + "\" moves \"" + move.field + "\", which \"" +
                        std::string(object->Class().Name()) + "\" doesn't have");
  }
  const Vector4 start = NumbersIn(Read(*field, *object));
  WithNumbers(*field->type, start);  // throws for a field that cannot be animated
  m_targets.push_back({index, object, field, axis, start});
}

void ClipPose::Write(double time, bool isLooping, float share) {
  if (!m_clip || m_targets.empty() || share <= 0) return;
  const double length = std::max<double>(m_clip->length, 0);
  // A looping clip whose time is exactly at an end shows that end, not the next beginning.
  const double inPass = isLooping && length > 0 && time > length ? std::fmod(time, length) : std::min(time, length);
  for (Target& target : m_targets) {
    if (target.object && target.move < m_clip->moves.size()) {
      Guarded([&] { Write(target, m_clip->moves[target.move].At(static_cast<float>(inPass)), share); });
    }
  }
}

void ClipPose::Write(const Target& target, float value, float share) {
  const Value before = Read(*target.field, *target.object);
  Vector4 numbers = NumbersIn(before), start = target.start;
  for (int axis = 0; axis < 4; ++axis) {
    if (target.axis >= 0 && target.axis != axis) continue;
    At(numbers, axis) = share >= 1 ? value : At(start, axis) + (value - At(start, axis)) * share;
  }
  const Value after = WithNumbers(*target.field->type, numbers);
  if (!(after == before)) Engine::Write(*target.field, *target.object, after);
}

}  // namespace Engine
