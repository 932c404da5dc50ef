#pragma once

#include <cstddef>
#include <vector>

#include "engine/animation/AnimationClip.h"
#include "engine/values/Vectors.h"

namespace Engine {

class Node;
struct FieldInfo;

// The fields that a clip animates below one node. They are bound when the clip begins, and the clip fades in from the
// values that they have then.
class ClipPose {
 public:
  // Does nothing when that clip is already bound.
  void Begin(Node& node, const AnimationClip* clip);
  void End();
  // Writes the fields for this time of the clip, blended by `share` with their values at the beginning.
  void Write(double time, bool isLooping, float share);
  bool IsEmpty() const { return m_targets.empty(); }

 private:
  struct Target {
    size_t move;  // an index into the clip's curves
    Ref<Object> object;
    const FieldInfo* field;
    int axis;  // -1 for all
    Vector4 start;
  };
  void Find(Node& node, size_t move);
  static void Write(const Target& target, float value, float share);

  Ref<const AnimationClip> m_clip;
  std::vector<Target> m_targets;
};

}  // namespace Engine
