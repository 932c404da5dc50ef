#pragma once

#include "engine/canvas/LayoutSource.h"
#include "engine/scene/Component.h"

namespace Engine {

class NodeRectangle;

// Updates the sizes and positions of nodes that follow from their content. Dirty layouts are rebuilt at the end of the
// frame: widths before heights, and inner nodes before outer ones.
class Layout {
 public:
  // Something that a layout at or above the node depends on has changed. Costs nothing where there is none.
  static void Mark(const Node& node);
  static void Update();
  // Hidden layouts wait until they are shown. This one lays out a hidden node and all below it now, as if it were
  // shown.
  static void UpdateHidden(Node& node);
};

// Base of the components that lay out.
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
