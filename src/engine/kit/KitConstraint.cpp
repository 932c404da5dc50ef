/*
 * Solves both axes separately with Fit. OfContent takes the offset from OfPart and replaces x for
 * narrow content.
 */
#include "engine/kit/KitConstraint.h"

#include <algorithm>

namespace Engine {
namespace {

// The excess is how far the part outgrows the area, and it may stick out by that much. For 3 to 15
// in 0 to 10 the excess is 2 and the result -3, which leaves it at 0 to 12.
float Fit(float least, float most, float areaLeast, float areaMost) {
  const float excess = std::max(0.0f, (most - least) - (areaMost - areaLeast));
  return std::max(0.0f, areaLeast - excess - least) - std::max(0.0f, most - areaMost - excess);
}

}  // namespace

Vector2 KitConstraint::OfContent(const Rectangle& content, const Rectangle& area) {
  Vector2 offset = OfPart(content, area);
  if (content.width < area.width) offset.x = area.x - content.x;
  return offset;
}

Vector2 KitConstraint::OfPart(const Rectangle& part, const Rectangle& area) {
  const Vector2 least = part.Min(), most = part.Max(), areaLeast = area.Min(), areaMost = area.Max();
  return {Fit(least.x, most.x, areaLeast.x, areaMost.x),
          part.height < area.height ? areaMost.y - most.y : Fit(least.y, most.y, areaLeast.y, areaMost.y)};
}

}  // namespace Engine
