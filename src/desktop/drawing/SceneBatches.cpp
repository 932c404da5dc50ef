/*
 * Sorts what is shown by its kind and hands it to the code that turns it into batches. The passes
 * of a camera differ only in where their things come from; they all go through Add, which leaves
 * out what is no longer active. A renderer gets the whole settings, a panel or canvas just the
 * replacement material. The overlay has no camera and bypasses Add.
 */
#include "desktop/drawing/SceneBatches.h"

#include "desktop/drawing/CanvasBatches.h"
#include "desktop/drawing/GuiBatches.h"
#include "engine/canvas/Canvas.h"
#include "engine/kit/KitPanel.h"

namespace Desktop {

void SceneBatches::Add(const Engine::ShownList::Thing& thing, const Engine::Camera& camera,
                       const Engine::DrawSettings* wanted, BatchList& list) {
  // The passes of a camera may call scripts, which may end or hide what the list still has.
  if (!thing.drawable->IsActiveAndEnabled()) return;
  const Engine::Material* replacement = wanted ? wanted->overrideMaterial.Get() : nullptr;
  // The casts are unchecked, so the kind must match the drawable's real type.
  switch (thing.place.kind) {
    case Engine::DrawPlace::Kind::Renderer:
      m_renderers.Add(static_cast<Engine::Renderer&>(*thing.drawable), camera, wanted, list);
      break;
    case Engine::DrawPlace::Kind::KitPanel:
      AddKitPanel(static_cast<Engine::KitPanel&>(*thing.drawable), list, replacement);
      break;
    case Engine::DrawPlace::Kind::Canvas:
      AddCanvas(static_cast<Engine::Canvas&>(*thing.drawable), list, replacement);
      break;
  }
}

// The settings are used twice: they pick the things, and then go along with each to be drawn.
void SceneBatches::AddWanted(const Engine::RenderingData& data, const Engine::DrawSettings& settings, BatchList& list) {
  for (const auto& thing : Engine::RenderContext(data).Find(settings)) Add(thing, data.camera, &settings, list);
}

void SceneBatches::AddOpaque(const Engine::RenderingData& data, BatchList& list) {
  for (const auto& thing : data.shown->Opaque()) Add(thing, data.camera, nullptr, list);
}

void SceneBatches::AddTransparent(const Engine::RenderingData& data, BatchList& list) {
  for (const auto& thing : data.shown->Transparent()) Add(thing, data.camera, nullptr, list);
}

void SceneBatches::AddOverlay(BatchList& list) {
  for (Engine::Canvas* canvas : Engine::Canvas::All()) {
    if (canvas->IsShownBy(nullptr)) AddCanvas(*canvas, list);
  }
  AddGui(list);
}

}  // namespace Desktop
