/*
 * Gives a window its depth, which is the sorting order of its own canvas, and picks the node's
 * place among its siblings. SetStaticDepth and SetAutoDepth look through the sibling windows, move
 * the node and finish with SetDepth, which stores the depth, writes it to the canvas and then
 * calls onDepthChange. Showing and hiding leave the depth alone: the node's adapter moves the
 * pieces between engine layers.
 */
#include "ui/widgets/windows/MVUIWindow.h"

#include <algorithm>

#include "base/runtime/Debuger.h"
#include "engine/canvas/Canvas.h"
#include "engine/pointer/Receivers.h"
#include "engine/scene/Scene.h"
#include "ui/root/windows/MVUIManager.h"
#include "ui/widgets/windows/MVUILayerAdapter.h"

using Engine::Node;

namespace {

constexpr int32_t kLastSibling = -1;

// A window goes through GetAdapter; any other node must carry an adapter itself. Without one the
// result is null and the callers do nothing.
MVUILayerAdapter* AdapterToShow(Node* node, std::string_view operation) {
  if (!node) Debuger::LogError("[MVUINew] " + std::string(operation) + " trans null");
  if (node && node->Get<MVUIWindow>()) return MVUILayerAdapter::GetAdapter(node);
  return node ? node->Get<MVUILayerAdapter>() : nullptr;
}

}  // namespace

void MVUIWindow::OnCreated() {
  GetCanvas();
}

Engine::Canvas& MVUIWindow::GetCanvas() {
  if (!m_canvas) {
    // Has to be read before the canvas is added, since afterwards the search would end at the new
    // canvas.
    const Engine::Canvas* around = Engine::Canvas::Of(GetNode());  // its own one when it has one already
    m_canvas = GetNode().GetOrAdd<Engine::Canvas>();
    m_canvas->SetOwnSorting(true);
    if (around) m_canvas->SetSortingLayer(around->SortingLayer());
    GetNode().GetOrAdd<Engine::CanvasReceiver>()->ignoresReversed = true;
  }
  return *m_canvas;
}

void MVUIWindow::SetDepth(int32_t depth) {
  m_depth = depth;
  GetCanvas().SetSortingOrder(depth);
  onDepthChange();
}

std::string MVUIWindow::SortingLayerName() {
  return GetCanvas().SortingLayerName();
}

int32_t MVUIWindow::SortingOrder() {
  return GetCanvas().SortingOrder();
}

void MVUIWindow::SetStaticDepth(int32_t depth) {
  const Node* parent = GetNode().Parent();
  if (!parent) return;
  const bool goesToBack = depth < 1;
  const auto next = std::ranges::find_if(parent->Children(), [&](const Node* sibling) {
    const MVUIWindow* window = sibling != &GetNode() ? sibling->Get<MVUIWindow>() : nullptr;
    return window && (goesToBack || (GetViewActive(*sibling) && window->m_depth > depth));
  });
  if (next == parent->Children().end()) {
    SetSiblingIndex(goesToBack ? 0 : kLastSibling);
  } else {
    const auto index = static_cast<int32_t>(next - parent->Children().begin());
    // Leaving its old place shifts the siblings behind it down by one. From index 1 to before a
    // window at 3 the target is 2; from 4 to before one at 1 it stays 1.
    SetSiblingIndex(index >= GetNode().SiblingIndex() ? index - 1 : index);
  }
  SetDepth(goesToBack ? 0 : depth);
}

void MVUIWindow::SetAutoDepth(int32_t min, int32_t max) {
  const Node* parent = GetNode().Parent();
  if (!parent) return;
  const int64_t lowest = int64_t{WINDOW_SPACING} * std::max(min, 0);
  const int64_t highest = int64_t{WINDOW_SPACING} * std::max(max, 0);
  int32_t index = kLastSibling, level = std::max(min, 0);
  for (int32_t i = 0; i < parent->ChildCount(); ++i) {
    const Node& sibling = *parent->Child(i);
    const MVUIWindow* window = &sibling != &GetNode() && GetViewActive(sibling) ? sibling.Get<MVUIWindow>() : nullptr;
    if (!window || window->m_depth < lowest || window->m_depth > highest) continue;
    index = i + 1;
    // The last match in child order wins, not the deepest, and the division drops the remainder: a
    // depth of 2,500 gives level 3 and so 3,000. A match at max itself leads one level above max.
    level = window->m_depth / WINDOW_SPACING + 1;
  }
  SetSiblingIndex(index);
  SetDepth(level * WINDOW_SPACING);
}

void MVUIWindow::SetSiblingIndex(int32_t index) {
  const Node* parent = GetNode().Parent();
  if (parent) GetNode().SetSiblingIndex(index < 0 ? std::max(parent->ChildCount() + index, 0) : index);
}

// A window hidden for a moment still counts, so others take it into account when they choose a
// depth.
bool MVUIWindow::GetViewActive(const Node& node) {
  return node.IsActive() && (node.Layer() == GetUIShowLayer() || node.Layer() == GetUIHideTempLayer());
}

bool MVUIWindow::IsHiddenByLayer(const Node& window) {
  return window.Layer() == GetUIHideLayer();
}

int32_t MVUIWindow::GetUIShowLayer() {
  static const int32_t layer = Engine::Scene::LayerByName("UI");
  return layer;
}

int32_t MVUIWindow::GetUIHideLayer() {
  static const int32_t layer = Engine::Scene::LayerByName("UI_HIDE");
  return layer;
}

int32_t MVUIWindow::GetUIHideTempLayer() {
  static const int32_t layer = Engine::Scene::LayerByName("UI_HIDE_TEMP");
  return layer;
}

bool MVUIWindow::IsViewLayer(int32_t layer) {
  return layer == GetUIShowLayer() || layer == GetUIHideLayer() || layer == GetUIHideTempLayer();
}

void MVUIWindow::SetAdaptLayerShow(Node* node, bool isShow) {
  if (MVUILayerAdapter* adapter = AdapterToShow(node, "SetAdaptLayerShow")) {
    adapter->SetAdaptLayer(isShow ? GetUIShowLayer() : GetUIHideLayer(), isShow, false);
  }
}

void MVUIWindow::SetAdaptLayerTempShow(Node* node, bool isShow) {
  MVUILayerAdapter* adapter = AdapterToShow(node, "SetAdaptLayerTempShow");
  // Acts only on a node that is on the opposite layer, so a window on UI_HIDE is not brought back
  // by the end of a short hiding.
  if (adapter && node->Layer() == (isShow ? GetUIHideTempLayer() : GetUIShowLayer())) {
    adapter->SetAdaptLayer(isShow ? GetUIShowLayer() : GetUIHideTempLayer(), isShow, true);
  }
}

int32_t Widgets::GetWinDepth(const Node* window) {
  const MVUIWindow* found = window ? window->Get<MVUIWindow>() : nullptr;
  return found ? found->Depth() : 0;
}

int32_t Widgets::GetWinDepth(std::string_view viewName) {
  return GetWinDepth(MVUIManager::GetViewTrans(viewName));
}

int32_t Widgets::GetLayeredWinDepth(Node* window) {
  // Layer 2 with depth 3,000 gives 2,003,000. The layers stay apart only while depths are below
  // this number.
  constexpr int32_t kViewLayerSpacing = 1'000'000;
  if (!window || !window->Get<MVUIWindow>()) return 0;
  return MVUIManager::GetViewLayer(window) * kViewLayerSpacing + GetWinDepth(window);
}
