#pragma once

#include "engine/scene/Node.h"
#include "engine/values/Vectors.h"

namespace Widgets {

// The part of an MVUIFillParent that a window keeps, to apply it again when the screen changes its size.
struct ParentFilling {
  Engine::Ref<Engine::Node> node;
  bool fillsWidth = false, fillsHeight = false;
  Engine::Vector2 padding;

  void Apply() const;
};

}  // namespace Widgets
