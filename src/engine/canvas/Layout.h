#pragma once

#include "engine/canvas/LayoutSource.h"
#include "engine/scene/Component.h"

namespace Engine {

class NodeRectangle;

// Brings sizes and places of nodes up to date that follow from their content. What is marked waits for the end of the
// frame. Then widths are settled before heights, and inner nodes before those around them.
class Layout {
 public:
  // Something that a layout at or above the node depends on has changed. Costs nothing where there is none.
  static void Mark(const Node& node);
  static void Update();
};

// Base of the components that do it.
class LayoutComponent : public Component {
 public:
  // Sizes the own node, or places its children.
  virtual void Arrange(Axis axis) = 0;
  virtual bool ArrangesChildren() const { return false; }

  void OnEnabled() override;
  void OnDisabled() override;
  void OnRectangleChanged() override;

 protected:
  void AtJoining() override;
  void AtDestruction() override;
  void Mark() const;
};

}  // namespace Engine
