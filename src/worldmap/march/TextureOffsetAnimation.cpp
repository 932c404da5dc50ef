/*
 * Writes the texture's tiling and offset into the line's property block in every frame. The offset
 * comes from the clock instead of a sum, so all lines scroll in step.
 */
#include "worldmap/march/TextureOffsetAnimation.h"

#include "engine/device/Clock.h"
#include "engine/render/EffectRenderers.h"
#include "engine/scene/FreshState.h"
#include "engine/scene/Node.h"

void TextureOffsetAnimation::OnStart() {
  m_line_renderer = GetNode().Get<Engine::LineRenderer>();
}

void TextureOffsetAnimation::OnFrame() {
  constexpr float kWidthsPerSecond = -0.2f;
  static const Engine::PropertyKey kScaleAndOffset("_MainTex_ST");
  if (!m_line_renderer) return;
  // All lines share one block to work in, so that a frame allocates nothing.
  struct Scratch {
    Engine::PropertyValues block;
  };
  Engine::PropertyValues& block = Engine::FreshState<Scratch>().block;
  // Copied from the line first, so that the texture from SetPathTexture survives.
  block = m_line_renderer->Block();
  block.SetVector(kScaleAndOffset, {TilingXInit * TilingXMultiplier, 1, Engine::Clock::Time() * kWidthsPerSecond, 0});
  m_line_renderer->SetBlock(block);
}
