#pragma once

#include <array>
#include <cstdint>

#include "engine/canvas/MeshBuilder.h"

namespace Engine {

enum class FillMethod : int32_t { Horizontal, Vertical, FullCircle };  // from the left, the bottom, the top

// The triangles that show a part of a texture in a rectangle: stretched, with a border that keeps its size, or partly
// filled. Images, kit pictures and sprites in the scene all make theirs with it.
struct PictureMesh {
  Rectangle rectangle;
  Colour colour{1, 1, 1, 1};
  // Each left, bottom, right, top. The inner texture coordinates count only with a border.
  Vector4 outer{0, 0, 1, 1}, inner{0, 0, 1, 1}, border{};
  FillMethod fillMethod = FillMethod::Horizontal;
  float fillAmount = 1;
  bool fillsFromEnd = false;  // from the right, from the top, or anticlockwise

  void Build(MeshBuilder& builder) const;
  Vector2 TextureCoordinatesAt(Vector2 point) const;
};

}  // namespace Engine
