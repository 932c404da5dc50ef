#pragma once

#include "engine/scene/Component.h"
#include "engine/values/TypeInfoFwd.h"

namespace Engine {
class LineRenderer;
}

// Scrolls the dashes of the line on its node toward the line's end.
class TextureOffsetAnimation final : public Engine::Component {
 public:
  float TilingXInit = 12;
  float TilingXMultiplier = 1;

  void OnStart() override;
  void OnFrame() override;

  static void Describe(Engine::TypeInfo<TextureOffsetAnimation>& type);

 private:
  Engine::Ref<Engine::LineRenderer> m_line_renderer;
};
