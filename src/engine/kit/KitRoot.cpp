/*
 * Works out how many design units fill the screen's height and scales the root's node so that they
 * span 2 units of the world. ActiveHeight feeds both UnitSize and UnitsPerPixel, and UpdateScale
 * applies the result on enabling and with each frame, so the setters only store their number.
 */
#include "engine/kit/KitRoot.h"

#include <algorithm>
#include <cmath>

#include "engine/device/Screen.h"
#include "engine/scene/Node.h"

namespace Engine {

KitRoot* KitRoot::Of(const Node* node) {
  return node ? node->GetAbove<KitRoot>(true) : nullptr;
}

void KitRoot::SetManualWidth(int32_t width) {
  m_manualWidth = width;
}
void KitRoot::SetManualHeight(int32_t height) {
  m_manualHeight = height;
}
void KitRoot::ResetSize() {
  m_manualWidth = kUsualWidth;
  m_manualHeight = kUsualHeight;
}

int32_t KitRoot::ActiveHeight() const {
  const Screen& screen = Screen::current;
  if (screen.width <= 0 || screen.height <= 0) return m_manualHeight;
  // The height at which the whole design width fits. For 750 x 1334, a screen of 1000 x 1000 gives
  // 750, so 1334 stays; one of 500 x 1000 gives 1500, which wins.
  const double heightOfAllWidth = static_cast<double>(m_manualWidth) * screen.height / screen.width;
  return std::max(m_manualHeight, static_cast<int32_t>(std::lround(heightOfAllWidth)));
}

float KitRoot::UnitSize() const {
  return 2.0f / static_cast<float>(std::max(ActiveHeight(), 1));
}

float KitRoot::UnitsPerPixel() const {
  return static_cast<float>(ActiveHeight()) / static_cast<float>(std::max(Screen::current.height, 1));
}

void KitRoot::UpdateScale() {
  const float unit = UnitSize();
  const Vector3 scale{unit, unit, unit}, current = GetNode().LocalScale();
  // Compared exactly: vector equality has a tolerance of 1e-5, which is a hundredth of these scales.
  if (current.x != scale.x || current.y != scale.y || current.z != scale.z) GetNode().SetLocalScale(scale);
}

}  // namespace Engine
