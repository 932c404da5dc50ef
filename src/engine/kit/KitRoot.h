#pragma once

#include <cstdint>

#include "engine/scene/Component.h"
#include "engine/values/TypeInfoFwd.h"

namespace Engine {

// The top of a screen made of kit widgets. It scales its node so that widgets below are measured in units of the screen
// that they were designed for: that many units fill the height of what its cameras see, which is 2 high in the world.
class KitRoot final : public Component {
 public:
  static constexpr int32_t kUsualWidth = 750, kUsualHeight = 1334;
  static void Describe(TypeInfo<KitRoot>& type);
  // The nearest one at a node or above it, hidden ones too.
  static KitRoot* Of(const Node* node);

  // The width of the screen, in units, for which the widgets below were designed.
  int32_t ManualWidth() const { return m_manualWidth; }
  // The height of the screen, in units, for which the widgets below were designed.
  int32_t ManualHeight() const { return m_manualHeight; }
  void SetManualWidth(int32_t width);
  void SetManualHeight(int32_t height);
  // Takes the usual design size: 750 x 1334.
  void ResetSize();

  // Units from the bottom to the top of the screen. Screens that are narrower than the design show all of its width and
  // have more height.
  int32_t ActiveHeight() const;
  float UnitSize() const;  // in the world
  float UnitsPerPixel() const;
  // Follows the screen and the sizes now; otherwise that happens with the next frame.
  void UpdateScale();

  void OnEnabled() override { UpdateScale(); }
  void OnFrame() override { UpdateScale(); }

 private:
  int32_t m_manualWidth = kUsualWidth, m_manualHeight = kUsualHeight;
};

}  // namespace Engine
