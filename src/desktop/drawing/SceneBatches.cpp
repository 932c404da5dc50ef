#include "desktop/drawing/SceneBatches.h"

#include "desktop/drawing/CanvasBatches.h"
#include "desktop/drawing/GuiBatches.h"
#include "engine/canvas/Canvas.h"
#include "engine/kit/KitPanel.h"
#include "engine/render/ShownList.h"

namespace Desktop {

// The passes of a camera may call scripts, which may end or hide what the list still has.

void SceneBatches::AddRenderers(const Engine::RenderingData& data, const Engine::DrawSettings& settings,
                                BatchList& list) {
  for (Engine::Renderer* renderer : Engine::RenderContext(data).FindRenderers(settings)) {
    m_renderers.Add(*renderer, data.camera, settings.overrideMaterial, list);
  }
}

void SceneBatches::AddOpaque(const Engine::RenderingData& data, BatchList& list) {
  for (const auto& [place, drawable] : data.shown->Opaque()) {
    if (!drawable->IsActiveAndEnabled()) continue;
    m_renderers.Add(static_cast<Engine::Renderer&>(*drawable), data.camera, nullptr, list);
  }
}

void SceneBatches::AddTransparent(const Engine::RenderingData& data, BatchList& list) {
  for (const auto& [place, drawable] : data.shown->Transparent()) {
    if (!drawable->IsActiveAndEnabled()) continue;
    switch (place.kind) {
      case Engine::DrawPlace::Kind::Renderer:
        m_renderers.Add(static_cast<Engine::Renderer&>(*drawable), data.camera, nullptr, list);
        break;
      case Engine::DrawPlace::Kind::KitPanel:
        AddKitPanel(static_cast<Engine::KitPanel&>(*drawable), list);
        break;
      case Engine::DrawPlace::Kind::Canvas:
        AddCanvas(static_cast<Engine::Canvas&>(*drawable), list);
        break;
    }
  }
}

void SceneBatches::AddOverlay(BatchList& list) {
  for (Engine::Canvas* canvas : Engine::Canvas::All()) {
    if (canvas->IsShownBy(nullptr)) AddCanvas(*canvas, list);
  }
  AddGui(list);
}

}  // namespace Desktop
