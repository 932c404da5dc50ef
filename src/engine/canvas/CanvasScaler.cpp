/*
 * Works out how many pixels one canvas unit takes, and has the canvas beside it follow its camera
 * anew when a setting changes, which fetches the factor.
 */
#include "engine/canvas/CanvasScaler.h"

#include <algorithm>
#include <cmath>

#include "engine/canvas/Canvas.h"
#include "engine/canvas/CanvasPart.h"

namespace Engine {

void CanvasScaler::SetReferenceSize(Vector2 size) {
  m_referenceSize = size;
  Apply();
}
void CanvasScaler::SetMatch(float match) {
  m_match = std::clamp(match, 0.0f, 1.0f);
  Apply();
}

void CanvasScaler::SetNarrowAspect(float aspect) {
  m_narrowAspect = aspect;
  Apply();
}

double CanvasScaler::FactorFor(Vector2 pixels) const {
  if (m_referenceSize.x <= 0 || m_referenceSize.y <= 0) return 1;
  const double byWidth = double{pixels.x} / m_referenceSize.x, byHeight = double{pixels.y} / m_referenceSize.y;
  if (m_match == 0 || pixels.x < m_narrowAspect * pixels.y) return byWidth;
  if (m_match == 1) return byHeight;
  // Blends by ratio, not by sum: factors of 1 by width and 4 by height give 2 at match 0.5.
  return byWidth * std::pow(byHeight / byWidth, m_match);
}

void CanvasScaler::Apply() {
  if (Canvas* canvas = HasNode() ? PartOf(GetNode(), &CanvasParts::canvas) : nullptr) canvas->FollowCamera();
}

}  // namespace Engine
