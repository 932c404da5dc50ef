#include "desktop/drawing/SceneBatches.h"

#include <algorithm>
#include <tuple>
#include <variant>

#include "desktop/drawing/CanvasBatches.h"
#include "desktop/drawing/GuiBatches.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/CanvasPart.h"
#include "engine/kit/KitPanel.h"
#include "engine/scene/Scene.h"

namespace Desktop {
namespace {

// Whether the canvas draws its graphics itself, and none above it is switched off.
bool DrawsItself(const Engine::Canvas& canvas) {
  if (!canvas.IsRoot() && !canvas.HasOwnSorting()) return false;
  for (const Engine::Node* node = canvas.GetNode().Parent(); node; node = node->Parent()) {
    const Engine::Canvas* above = Engine::PartOf(*node, &Engine::CanvasParts::canvas);
    if (above && !above->IsEnabled()) return false;
  }
  return true;
}

// A null camera is the overlay over all cameras.
bool IsShownBy(const Engine::Canvas& canvas, const Engine::Camera* camera) {
  if (canvas.Root().Mode() == Engine::CanvasMode::BeforeCamera) return canvas.GetCamera() == camera;
  return camera && camera->Shows(canvas.GetNode().Layer());
}

Engine::DrawSettings AllOf(Engine::RenderQueueRange queues, Engine::DrawOrder order) {
  Engine::DrawSettings settings;
  settings.takesAnyShader = true;
  settings.queues = queues;
  settings.order = order;
  return settings;
}

struct TransparentThing {
  int32_t layer, order;
  std::variant<Engine::Renderer*, Engine::KitPanel*, Engine::Canvas*> thing;
};

std::vector<TransparentThing> FindTransparentThings(const Engine::RenderingData& data) {
  std::vector<TransparentThing> things;
  const auto add = [&](auto* thing) { things.push_back({thing->SortingLayer(), thing->SortingOrder(), thing}); };
  const Engine::DrawSettings settings = AllOf(Engine::RenderQueueRange::Transparent(), Engine::DrawOrder::Transparent);
  std::ranges::for_each(Engine::RenderContext(data).FindRenderers(settings), add);
  std::vector<Engine::KitPanel*> panels = Engine::Scene::FindAll<Engine::KitPanel>();
  std::ranges::stable_sort(panels, {}, &Engine::KitPanel::Depth);
  for (Engine::KitPanel* panel : panels) {
    if (data.camera.Shows(panel->GetNode().Layer())) add(panel);
  }
  for (Engine::Canvas* canvas : Engine::Canvas::All()) {
    if (DrawsItself(*canvas) && IsShownBy(*canvas, &data.camera)) add(canvas);
  }
  std::ranges::stable_sort(things, {},
                           [](const TransparentThing& thing) { return std::pair(thing.layer, thing.order); });
  return things;
}

}  // namespace

void SceneBatches::AddRenderers(const Engine::RenderingData& data, const Engine::DrawSettings& settings,
                                BatchList& list) {
  for (Engine::Renderer* renderer : Engine::RenderContext(data).FindRenderers(settings)) {
    m_renderers.Add(*renderer, data.camera, settings.overrideMaterial, list);
  }
}

void SceneBatches::AddOpaque(const Engine::RenderingData& data, BatchList& list) {
  AddRenderers(data, AllOf(Engine::RenderQueueRange::Opaque(), Engine::DrawOrder::Opaque), list);
}

void SceneBatches::AddTransparent(const Engine::RenderingData& data, BatchList& list) {
  for (const auto& [layer, order, thing] : FindTransparentThings(data)) {
    if (auto* renderer = std::get_if<Engine::Renderer*>(&thing))
      m_renderers.Add(**renderer, data.camera, nullptr, list);
    if (auto* panel = std::get_if<Engine::KitPanel*>(&thing)) AddKitPanel(**panel, list);
    if (auto* canvas = std::get_if<Engine::Canvas*>(&thing)) AddCanvas(**canvas, list);
  }
}

void SceneBatches::AddOverlay(BatchList& list) {
  for (Engine::Canvas* canvas : Engine::Canvas::All()) {
    if (DrawsItself(*canvas) && IsShownBy(*canvas, nullptr)) AddCanvas(*canvas, list);
  }
  AddGui(list);
}

}  // namespace Desktop
