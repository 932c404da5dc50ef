#pragma once

#include "desktop/drawing/RendererBatches.h"
#include "engine/render/RenderPass.h"

namespace Desktop {

// Adds what a camera shows to a list of batches, in the order of Engine::ShownList.
class SceneBatches {
 public:
  void AddWanted(const Engine::RenderingData& data, const Engine::DrawSettings& settings, BatchList& list);
  void AddOpaque(const Engine::RenderingData& data, BatchList& list);
  void AddTransparent(const Engine::RenderingData& data, BatchList& list);
  // The canvases that lie over all cameras, then Gui, in pixels from the bottom left of the screen.
  static void AddOverlay(BatchList& list);

 private:
  void Add(const Engine::ShownList::Thing& thing, const Engine::Camera& camera, const Engine::DrawSettings* wanted,
           BatchList& list);

  RendererBatches m_renderers;
};

}  // namespace Desktop
