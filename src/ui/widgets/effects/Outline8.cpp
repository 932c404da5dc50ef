/*
 * Calls ApplyShadow once for each of the eight neighbours of the centre in a 3 by 3 grid, scaled
 * by Distance().
 */
#include "ui/widgets/effects/Outline8.h"

#include "engine/canvas/MeshBuilder.h"

void Outline8::ChangeVertices(std::vector<Engine::CanvasVertex>& vertices) {
  const size_t count = vertices.size();
  vertices.reserve(9 * count);
  size_t start = 0;
  for (const float x : {-1.0f, 0.0f, 1.0f}) {
    for (const float y : {-1.0f, 0.0f, 1.0f}) {
      if (x == 0 && y == 0) continue;
      ApplyShadow(vertices, start, start + count, {Distance().x * x, Distance().y * y});
      // The next pass works on the following block of `count` vertices, so the start moves on by
      // that much.
      start += count;
    }
  }
}
