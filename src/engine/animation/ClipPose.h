#pragma once

#include <cstddef>
#include <optional>
#include <vector>

#include "engine/animation/AnimationClip.h"

namespace Engine {

class Node;
class PoseBlend;

// The fields that a clip animates below one node. They are bound when the clip begins. It fades in from what the clip
// before it has left, or else from what the layers below give.
class ClipPose {
 public:
  // Does nothing when that clip is already bound.
  void Begin(Node& node, const AnimationClip* clip, PoseBlend& blend);
  // The next Begin binds anew, and finds parts that have arrived since.
  void End() { m_clip = nullptr; }
  // Adds the fields for this time of the clip: `fade` is how far it has faded in, `weight` that of its layer.
  void Add(double time, bool isLooping, float fade, float weight, PoseBlend& blend);
  bool IsBound() const { return m_clip; }
  bool IsEmpty() const { return m_targets.empty(); }

 private:
  struct Target {
    size_t move;   // an index into the clip's curves
    size_t field;  // of the blend
    int axis;
    std::optional<float> start;  // what the clip before this one gave last
    float last = 0;
    bool isShown = false;
  };
  void Find(Node& node, size_t move, const std::vector<Target>& before, PoseBlend& blend);

  Ref<const AnimationClip> m_clip;
  std::vector<Target> m_targets;
};

}  // namespace Engine
