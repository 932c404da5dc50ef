#pragma once

#include <cstddef>
#include <vector>

#include "engine/animation/AnimationClip.h"
#include "engine/values/Vectors.h"

namespace Engine {

class Node;
struct FieldInfo;

// What a clip moves below one node. Fields are looked for when the clip begins; from the values that they have then the
// clip fades in.
class ClipPose {
 public:
  // Nothing when it is that clip already.
  void Begin(Node& node, const AnimationClip* clip);
  void End();
  // Fields as at this time of the clip, mixed by its share with what they were at the beginning.
  void Write(double time, bool isLooping, float share);
  bool IsEmpty() const { return m_targets.empty(); }

 private:
  struct Target {
    size_t move;  // among the clip's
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
