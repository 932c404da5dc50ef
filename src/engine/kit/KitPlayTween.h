#pragma once

#include <cstdint>

#include "engine/scene/Component.h"
#include "engine/values/Listeners.h"
#include "engine/values/TypeInfoFwd.h"

namespace Engine {

class Node;

// Plays the tweens of a node together, as the opening and closing of a window, and tells when the last one has ended.
class KitPlayTween final : public Component {
 public:
  static void Describe(TypeInfo<KitPlayTween>& type);

  Node& Target() const;  // its own node, unless another was set
  // Also the tweens on all nodes below the target.
  void SetIncludesBelow(bool includes) { m_includesBelow = includes; }

  // Endless tweens don't count. With nothing to wait for it finishes in this frame or the next, not within the call.
  void Play(bool forward);
  // The last tween of the latest Play has ended.
  Listeners<>& Finished() { return m_finished; }

 private:
  void CountFinished();

  Ref<Node> m_target;
  bool m_includesBelow = false;
  int32_t m_running = 0;
  Listeners<> m_finished;
};

}  // namespace Engine
