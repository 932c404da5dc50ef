/*
 * Sets and reads what decides the drawing order: sorting layers and orders, render queues, camera
 * depths and the engine layer of UI scenes. The UiFacade functions work on a node, canvas or
 * camera that is already found; the header wraps them into the operations that callers use with a
 * root and a path. Those for a whole subtree walk it with ForEach and write straight to the engine
 * objects, and nothing is stored here. The functions after them find their node themselves or pass
 * the question on to the window code or the engine.
 */
#include "ui/facade/scene/Sorting.h"

#include <bit>

#include "core/scene/SortingOrder.h"
#include "engine/canvas/Image.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Scene.h"
#include "engine/values/Error.h"
#include "engine/values/Numbers.h"
#include "ui/root/paths/Layers.h"
#include "ui/root/paths/Subtree.h"
#include "ui/root/windows/MVUIManager.h"
#include "ui/widgets/windows/MVUIWindow.h"

using Engine::Canvas;
using Engine::Node;
using Engine::Renderer;
using UiRoot::ForEach;
using UiRoot::Scope;

namespace {

// The operation is a template parameter because MVUI and MVUINew each pass a SetRenderLayerOrder
// object of a different type.
template <class Operation>
void SortListed(const Operation& sort, const std::vector<int32_t>& layers, const std::vector<int32_t>& orders,
                const std::vector<Engine::Ref<Node>>& roots, const std::vector<std::string>& paths) {
  // Checked before the first call, so a short list throws with nothing sorted yet. With 3 layers
  // and 2 paths the minimum is 2 and the call fails; entries beyond the number of layers are
  // ignored.
  if (std::min({orders.size(), roots.size(), paths.size()}) < layers.size()) {
    throw Engine::ArgumentError("SetListRenderLayerOrder needs an order, a node and a path for each layer.");
  }
  for (size_t index = 0; index < layers.size(); ++index) sort(layers[index], orders[index], roots[index], paths[index]);
}

// Turns a missing node into an exception, so callers can use the reference without a null check.
Node& SortedNode(Node* root, std::string_view path) {
  if (Node* node = MVUINew::GetTrans(root, path)) return *node;
  throw Engine::ArgumentError("No node found at path " + std::string(path));
}

Canvas* CanvasOfParent(const Node& node) {
  return node.Parent() ? node.Parent()->Get<Canvas>() : nullptr;
}

}  // namespace

namespace UiFacade {

// `firstOrder` is the function's own copy and serves as the counter: from 10, three renderers get
// 10, 11 and 12 in the order of the walk.
void SortRenderersInRow(Node& node, int32_t layer, int32_t firstOrder) {
  const std::string layerName = Engine::ToText(layer);
  ForEach<Renderer>(node, Scope::All, [&](Renderer& renderer) {
    renderer.SetSortingLayerName(layerName);
    renderer.SetSortingOrder(firstOrder++);
  });
}

void SetRenderersLayer(Node& node, std::string_view layerName) {
  const int32_t layer = Engine::Scene::SortingLayerByName(layerName);
  ForEach<Renderer>(node, Scope::All, [&](Renderer& renderer) { renderer.SetSortingLayer(layer); });
}

void SetRenderersOrder(Node& node, int32_t order) {
  ForEach<Renderer>(node, Scope::All, [&](Renderer& renderer) { renderer.SetSortingOrder(order); });
}

void SetRenderersAndPanelsOrder(Node& node, int32_t order) {
  RealAdjustSortingOrder(&node, order);
}

void SetFirstRendererOrder(Node& node, int32_t order) {
  if (auto* renderer = node.GetBelow<Renderer>(true)) renderer->SetSortingOrder(order);
}

void SetRenderersQueue(Node& node, int32_t queue) {
  ForEach<Renderer>(node, Scope::All, [&](Renderer& renderer) {
    // A renderer without a material gives null here and is passed over.
    if (Engine::Material* material = renderer.OwnMaterial()) material->SetRenderQueue(queue);
  });
}

void SetRenderersAndImagesQueue(Node& node, int32_t queue) {
  SetRenderersQueue(node, queue);
  ForEach<Engine::Image>(node, Scope::All, [&](Engine::Image& image) { image.GetMaterial()->SetRenderQueue(queue); });
}

void SetCanvasLayer(Canvas& canvas, int32_t layer) {
  canvas.SetSortingLayerName(Engine::ToText(layer));
}

void SetDepthOfCamera(Engine::Camera& camera, int32_t depth) {
  camera.depth = static_cast<float>(depth);
}

int32_t LowestLayerOf(Engine::Camera& camera) {
  // The lowest set bit is the lowest layer drawn: a mask of 40 has bits 3 and 5 and gives 3. An
  // empty mask gives 32, which fails the test below and becomes 0. `countr_zero` takes only
  // unsigned types, hence the cast.
  const int32_t lowest = std::countr_zero(static_cast<uint32_t>(camera.cullingMask));
  return lowest < Node::kLastLayer ? lowest : 0;
}

void MoveToUiSceneLayer(Node& node, Engine::Camera* camera) {
  UiRoot::SetLayerForScripts(node, MVUINew::GetUISceneLayer());
  if (camera) camera->cullingMask = 1 << MVUINew::GetUISceneLayer();
}

}  // namespace UiFacade

void MVUI::SetListRenderLayerOrder(const std::vector<int32_t>& layers, const std::vector<int32_t>& orders,
                                   const std::vector<Engine::Ref<Node>>& roots, const std::vector<std::string>& paths) {
  // Inside a function of MVUI this name means MVUI::SetRenderLayerOrder; the twin below picks the
  // one of MVUINew.
  SortListed(SetRenderLayerOrder, layers, orders, roots, paths);
}

void MVUINew::SetListRenderLayerOrder(const std::vector<int32_t>& layers, const std::vector<int32_t>& orders,
                                      const std::vector<Engine::Ref<Node>>& roots,
                                      const std::vector<std::string>& paths) {
  SortListed(SetRenderLayerOrder, layers, orders, roots, paths);
}

int32_t MVUINew::GetSortingOrder(Node* root, std::string_view path) {
  const Node& node = SortedNode(root, path);
  if (const auto* renderer = node.Get<Renderer>()) return renderer->SortingOrder();
  const Canvas* canvas = CanvasOfParent(node);
  // A result of 0 can be a real order or mean that neither was found.
  return canvas ? canvas->SortingOrder() : 0;
}

void MVUINew::SetSortingOrder(Node* root, std::string_view path, int32_t order, bool orChildRenderers,
                              bool orParentCanvas) {
  Node& node = SortedNode(root, path);
  if (auto* renderer = node.Get<Renderer>()) {
    renderer->SetSortingOrder(order);
  } else if (orChildRenderers) {
    UiFacade::SetRenderersOrder(node, order);
  }
  // Runs whatever happened above, so a node with both a renderer and a canvas gets the order on
  // both.
  auto* canvas = node.Get<Canvas>();
  if (!canvas && orParentCanvas) canvas = CanvasOfParent(node);
  if (canvas) canvas->SetSortingOrder(order);
}

std::string MVUINew::GetUIPanelSortingLayerId(Node* root, std::string_view path) {
  const auto* canvas = Locate<Canvas>(root, path);
  return canvas ? canvas->SortingLayerName() : "1";
}

void MVUINew::SetViewLayer(Node* window, int32_t layer) {
  MVUIManager::SetViewLayer(window, layer);
}

int32_t MVUINew::GetWinDepth(std::string_view viewName) {
  return Widgets::GetWinDepth(viewName);
}

int32_t MVUINew::GetWinDepth(Node* window) {
  return Widgets::GetWinDepth(window);
}

int32_t MVUINew::GetLayeredWinDepth(Node* window) {
  return Widgets::GetLayeredWinDepth(window);
}

int32_t MVUINew::GetLayerByName(std::string_view name) {
  return Engine::Scene::LayerByName(name);
}

int32_t MVUINew::GetUISceneLayer() {
  return GetLayerByName("UI_19");
}
