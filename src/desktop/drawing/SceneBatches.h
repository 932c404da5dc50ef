#pragma once

#include "desktop/drawing/RendererBatches.h"
#include "engine/render/RenderPass.h"

namespace Desktop {

// Finds what a camera sees, and adds it to a list in the order of drawing.
class SceneBatches {
 public:
  void AddRenderers(const Engine::RenderingData& data, const Engine::DrawSettings& settings, BatchList& list);
  void AddOpaque(const Engine::RenderingData& data, BatchList& list);
  // Transparent renderers, kit panels and canvases are one sequence, by sorting layer and order, so that an effect can
  // lie between two windows. Of equal ones the renderers are at the back and the canvases in front.
  void AddTransparent(const Engine::RenderingData& data, BatchList& list);
  // The canvases that no camera shows, then Gui, in pixels from the bottom left of the screen.
  static void AddOverlay(BatchList& list);

  void EndFrame() { m_renderers.ForgetEnded(); }

 private:
  RendererBatches m_renderers;
};

}  // namespace Desktop
