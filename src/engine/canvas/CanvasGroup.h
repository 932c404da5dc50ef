#pragma once

#include "engine/scene/Component.h"
#include "engine/values/TypeInfoFwd.h"

namespace Engine {

// Fades all below its node together, and lets no pointer hit it when it takes no hits.
class CanvasGroup final : public Component {
 public:
  static void Describe(TypeInfo<CanvasGroup>& type);

  // How opaque the node is with all below it, from 0 to 1.
  float Alpha() const { return m_alpha; }
  void SetAlpha(float alpha);  // clamped to 0..1
  // Whether the node and what is below it take taps.
  bool takesHits = true;
  bool isInteractable = true;   // of the controls here and below
  bool ignoresParents = false;  // the groups above are ignored

  // The combined alpha of all groups at and above the node.
  static float AlphaOf(const Node& node);
  static bool TakesHits(const Node& node);
  static bool IsInteractable(const Node& node);

 private:
  void AtJoining() override;
  void AtDestruction() override;

  float m_alpha = 1;
};

}  // namespace Engine
