/*
 * Answers what the canvas groups around a node add up to: its combined alpha, and whether it takes
 * hits or may be used. Nothing is cached; each question walks from the node up through its
 * ancestors, and groups are found through the entry they make in their node's parts when they
 * join.
 */
#include "engine/canvas/CanvasGroup.h"

#include <algorithm>

#include "engine/canvas/CanvasPart.h"

namespace Engine {
namespace {

// Asks the enabled groups at and above a node, until one answers false.
template <class Ask>
bool AreAll(const Node& node, const Ask& ask) {
  for (const Node* at = &node; at; at = at->Parent()) {
    // A disabled group is passed over, and its ignoresParents with it. One that ignores its
    // parents is still asked itself before the walk ends.
    const CanvasGroup* group = EnabledPartOf(*at, &CanvasParts::group);
    if (!group) continue;
    if (!ask(*group)) return false;
    if (group->ignoresParents) return true;
  }
  return true;
}

}  // namespace

void CanvasGroup::AtJoining() {
  EnterPart(&CanvasParts::group, *this);
}
void CanvasGroup::AtDestruction() {
  LeavePart(&CanvasParts::group, *this);
}

void CanvasGroup::SetAlpha(float alpha) {
  m_alpha = std::clamp(alpha, 0.0f, 1.0f);
}

float CanvasGroup::AlphaOf(const Node& node) {
  float alpha = 1;
  AreAll(node, [&](const CanvasGroup& group) {
    // Two nested groups at 0.5 give 0.25.
    alpha *= group.m_alpha;
    return true;
  });
  return alpha;
}
bool CanvasGroup::TakesHits(const Node& node) {
  return AreAll(node, [](const CanvasGroup& group) { return group.takesHits; });
}
bool CanvasGroup::IsInteractable(const Node& node) {
  return AreAll(node, [](const CanvasGroup& group) { return group.isInteractable; });
}

}  // namespace Engine
