#pragma once

#include <cstddef>
#include <vector>

#include "engine/scene/Ref.h"
#include "engine/values/Vectors.h"

namespace Engine {

struct FieldInfo;

// What the clips of one animator make of each field in a frame. Layers add to it from the lowest up, and the result is
// written once. So a layer blends with what those below give in this frame, never with its own last result.
class PoseBlend {
 public:
  static int AxesOf(const FieldInfo& field);
  // The index of a field. Throws for one that cannot be animated.
  size_t Bind(Object& object, const FieldInfo& field);

  void BeginFrame() { ++m_frame; }
  // Blends the axis towards a value and returns the result. A field that nothing has animated in the last frame starts
  // from what it holds.
  float Add(size_t field, int axis, float value, float share);
  // The value at a share of the way between two. Angles take the short way round.
  float Between(size_t field, float from, float to, float share) const;
  // Where the axis stands in this frame so far.
  float Below(size_t field, int axis);
  void Write();

 private:
  struct Field {
    Ref<Object> object;
    const FieldInfo* info;
    bool isAngle;           // in degrees: a whole turn makes no difference
    Vector4 rest, numbers;  // without any clip, and in this frame
    uint32_t axes = 0;      // bits of those that clips animate in this frame
    int64_t frame = -1;     // when it was animated last
  };
  Field& Begun(size_t field);
  static void Write(const Field& field);

  std::vector<Field> m_fields;
  int64_t m_frame = 0;
};

}  // namespace Engine
