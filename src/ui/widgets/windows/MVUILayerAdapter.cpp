/*
 * Keeps the sorting orders and layers of everything inside a window in step with the window. Each
 * canvas or renderer has a sort entry beside it that remembers its original order, and the adapter
 * on the window's node lists these entries. When the window's depth changes, OnDepthChange
 * computes each order anew from the window, the entry and, for renderers, the canvas above. The
 * static functions find or create the adapter for a node and do nothing when it has no window.
 * SetAdaptLayer moves the same pieces, and the registered models and cameras, when the window is
 * shown or hidden.
 */
#include "ui/widgets/windows/MVUILayerAdapter.h"

#include <algorithm>

#include "base/runtime/Debuger.h"
#include "base/runtime/GameMistakes.h"
#include "engine/canvas/Canvas.h"
#include "engine/pointer/Pointers.h"
#include "engine/render/Camera.h"
#include "engine/render/EffectRenderers.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/values/Format.h"
#include "ui/root/paths/Layers.h"
#include "ui/root/paths/Owners.h"
#include "ui/root/paths/Subtree.h"
#include "ui/widgets/layout/MVUIUtils.h"
#include "ui/widgets/windows/MVUIWindow.h"

using Engine::Canvas;
using Engine::Node;
using Engine::Ref;
using Engine::Renderer;

namespace {

template <class... Kinds>
bool IsRendererOf(const Renderer& renderer) {
  // A dynamic_cast also accepts classes derived from the listed kinds.
  return (dynamic_cast<const Kinds*>(&renderer) || ...);
}

bool IsAdapted(const Renderer& renderer) {
  using namespace Engine;
  return IsRendererOf<MeshRenderer, ParticleRenderer, SpriteRenderer, LineRenderer, TrailRenderer>(renderer);
}

// Hidden canvases count: windows and tabs get their depth before they are shown.
Canvas* CanvasAbove(const Renderer& renderer) {
  return renderer.GetNode().GetAbove<Canvas>(true);
}

template <class Action>
void VisitBranch(Node& node, const Action& act) {
  act(node);
  for (Node* child : node.Children()) VisitBranch(*child, act);
}

template <class T>
void AddToSet(std::vector<Ref<T>>& set, T* member) {
  // References whose object is gone are dropped on each addition, so the list doesn't grow with
  // pieces that come and go.
  std::erase_if(set, [](const T* known) { return !known; });
  if (std::ranges::find(set, member, &Ref<T>::Get) == set.end()) set.emplace_back(member);
}

}  // namespace

void MVUILayerSortEntry::OnStart() {
  // Entries that GetSortEntry made are listed already, and AddSortEntry passes over those.
  if (auto* adapter = GetNode().GetAbove<MVUILayerAdapter>()) adapter->AddSortEntry(this);
}

MVUILayerAdapter* MVUILayerAdapter::GetAdapter(Node* node) {
  Node* window = node ? UiRoot::WindowOf(*node) : nullptr;
  if (!window) return nullptr;
  auto* adapter = window->GetOrAdd<MVUILayerAdapter>();
  adapter->LinkWindow();
  return adapter;
}

void MVUILayerAdapter::LinkWindow() {
  // Linking happens once. While the node has no MVUIWindow, each later call tries again.
  if (m_mvUIWindow) return;
  m_mvUIWindow = GetNode().Get<MVUIWindow>();
  if (!m_mvUIWindow) return;
  m_mvUIWindow->onDepthChange = {this, &MVUILayerAdapter::OnDepthChange};
  // Must follow the assignment of m_mvUIWindow, with which RegisterAll compares the window of each
  // piece.
  RegisterAll();
}

// The orders in a template count from its window. Pieces that come later are registered by whoever brings them.
void MVUILayerAdapter::RegisterAll() {
  // Pieces of a window nested in this one are left out, since their nearest window is another.
  const auto isOwn = [this](Node& node) { return node.GetAbove<MVUIWindow>(true) == m_mvUIWindow; };
  UiRoot::ForEach<Canvas>(GetNode(), UiRoot::Scope::All, [&](Canvas& canvas) {
    if (canvas.HasOwnSorting() && &canvas.GetNode() != &GetNode() && isOwn(canvas.GetNode())) GetSortEntry(&canvas);
  });
  UiRoot::ForEach<Renderer>(GetNode(), UiRoot::Scope::All, [&](Renderer& renderer) {
    if (IsAdapted(renderer) && isOwn(renderer.GetNode())) GetSortEntry(&renderer);
  });
}

void MVUILayerAdapter::FollowWindow() {
  LinkWindow();
  // Applies the orders at once, without waiting for the next change of depth.
  OnDepthChange();
}

void MVUILayerAdapter::AdaptEffect(Node* node, int32_t overrideOrder) {
  if (MVUILayerAdapter* adapter = GetAdapter(node)) adapter->AddAdaptEffect(*node, overrideOrder);
}

void MVUILayerAdapter::AdaptEffectChildrenOffsetOrder(Node* node, int32_t offset) {
  if (MVUILayerAdapter* adapter = GetAdapter(node)) adapter->SetChildrenOffset(*node, offset);
}

void MVUILayerAdapter::AdaptModelTrans(Node* node) {
  // The model is only noted here; its layer changes with the next SetAdaptLayer.
  if (MVUILayerAdapter* adapter = GetAdapter(node)) AddToSet(adapter->m_modelTransSet, node);
}

void MVUILayerAdapter::AdaptModelCamera(Engine::Camera* camera) {
  MVUILayerAdapter* adapter = camera ? GetAdapter(&camera->GetNode()) : nullptr;
  if (adapter) AddToSet(adapter->m_modelCameraSet, camera);
}

void MVUILayerAdapter::RemoveSortEntryByTransform(Node* node) {
  Canvas* canvas = node ? node->Get<Canvas>() : nullptr;
  MVUILayerAdapter* adapter = canvas ? GetAdapter(node) : nullptr;
  // The lookup makes an entry if there is none. After removal the entry stays on the node,
  // disabled, and a later GetSortEntry returns it without listing it again.
  if (adapter) adapter->RemoveSortEntry(adapter->GetSortEntry(canvas));
}

void MVUILayerAdapter::AddAdaptEffect(Node& node, int32_t overrideOrder) {
  // Canvases go first, because SortRenderer starts from the current order of the canvas above.
  UiRoot::ForEach<Canvas>(node, UiRoot::Scope::All, [&](Canvas& canvas) {
    MVUILayerSortEntry& entry = *GetSortEntry(&canvas);
    entry.order = 0;
    SortCanvas(canvas, entry);
  });
  UiRoot::ForEach<Renderer>(node, UiRoot::Scope::All, [&](Renderer& renderer) {
    Canvas* canvas = CanvasAbove(renderer);
    if (!canvas || !IsAdapted(renderer)) return;
    MVUILayerSortEntry& entry = *GetSortEntry(&renderer);
    entry.order = overrideOrder;
    // An order this large is reported and replaced by 0, so the effect is still sorted, without
    // any steps of its own.
    if (overrideOrder >= MVUIWindow::WINDOW_SPACING) {
      LogMistake(Engine::Format("特效({0}/{1})的sortingOrder大于窗口间隔({2}),请使用菜单修复特效layer层级", node.Name(),
                                renderer.DisplayName(), MVUIWindow::WINDOW_SPACING));
      entry.order = 0;
    }
    renderer.GetNode().SetLayer(canvas->GetNode().Layer());
    SortRenderer(renderer, entry, *canvas);
  });
}

MVUILayerSortEntry* MVUILayerAdapter::CanvasEntryOf(Node& node) {
  Canvas* canvas = node.Get<Canvas>();
  if (!canvas) {
    LogMistake("The node has no canvas. Mark it with single_panel=\"t\" in its XML description: " +
               MVUIUtils::GetTransPath(&node));
  }
  // Null without a canvas, which both callers check.
  return GetSortEntry(canvas);
}

void MVUILayerAdapter::SetChildrenOffset(Node& node, int32_t offset) {
  // Only stored: renderers below this canvas take it up when they are next sorted.
  if (MVUILayerSortEntry* entry = CanvasEntryOf(node)) entry->childrenOffset = offset;
}

void MVUILayerAdapter::SetAdaptUI(Node& node, int32_t order) {
  MVUILayerSortEntry* entry = CanvasEntryOf(node);
  if (!entry) return;
  entry->originOrder = order;
  // Sets the order without that of the window, which SortCanvas adds when the entry is next
  // updated.
  node.Get<Canvas>()->SetSortingOrder(order * MVUIWindow::CANVAS_SPACING);
}

void MVUILayerAdapter::SetAdaptLayer(int32_t layer, bool isShow, bool adaptUILayer) {
  const auto remember = [&](Node& node) {
    // The layer given for hiding must itself be a view layer. A node can be reached more than
    // once, as a listed entry and as a drawable, and would otherwise be noted again with the
    // hiding layer, which would win when layers are restored.
    if (!isShow && !MVUIWindow::IsViewLayer(node.Layer())) m_layersBeforeHiding.emplace_back(&node, node.Layer());
  };
  const auto move = [&](Node& node) {
    if (adaptUILayer && !MVUIWindow::IsViewLayer(node.Layer())) return;
    remember(node);
    node.SetLayer(layer);
  };
  move(GetNode());
  RemoveInvalidEntry();
  for (const MVUILayerSortEntry* entry : m_sortEntryList) move(entry->GetNode());
  UiRoot::ForEach<Engine::Drawable>(GetNode(), UiRoot::Scope::All, [&](Component& piece) { move(piece.GetNode()); });
  // Over copies: the layer callback and the cameras' hooks may register more.
  for (Node* model : std::vector(m_modelTransSet)) {
    if (!model) continue;
    // Layers are noted before the call that changes them. Models don't heed adaptUILayer.
    VisitBranch(*model, remember);
    UiRoot::SetLayerForScripts(*model, layer);
  }
  if (isShow) {
    // Comes after the moves above, which put these nodes on the window's layer too. A node on some
    // other layer 9 is noted when hiding, moved with the rest when showing, and set back to 9
    // here. The exchange empties the list for the next hiding.
    for (const auto& [node, before] : std::exchange(m_layersBeforeHiding, {})) {
      if (node) node->SetLayer(before);
    }
  }
  for (Engine::Camera* camera : std::vector(m_modelCameraSet)) {
    if (camera) camera->SetEnabled(isShow);
  }
  // Nobody types into a field that he doesn't see.
  const Node* selected = Engine::Pointers::Selected();
  if (!isShow && selected && selected->IsBelow(GetNode())) Engine::Pointers::Select(nullptr);
}

// Finds the entry for this very component, since a node may carry one for its canvas and another
// for a renderer. A new entry takes the component's current order as its originOrder, and this
// happens only once. So the call must come before anything sorts the component, or a computed
// order would be taken for the original one.
MVUILayerSortEntry* MVUILayerAdapter::GetSortEntry(Component* component) {
  if (!component) return nullptr;
  Node& node = component->GetNode();
  for (Component* beside : node.Components()) {
    auto* entry = dynamic_cast<MVUILayerSortEntry*>(beside);
    if (entry && entry->renderComp == component) return entry;
  }
  auto* entry = node.Add<MVUILayerSortEntry>();
  entry->renderComp = component;
  if (const auto* canvas = dynamic_cast<Canvas*>(component)) entry->originOrder = canvas->SortingOrder();
  if (const auto* renderer = dynamic_cast<Renderer*>(component)) entry->originOrder = renderer->SortingOrder();
  List(*entry);
  return entry;
}

bool MVUILayerAdapter::IsListed(const MVUILayerSortEntry* entry) const {
  return std::ranges::find(m_sortEntryList, entry, &Ref<MVUILayerSortEntry>::Get) != m_sortEntryList.end();
}

void MVUILayerAdapter::List(MVUILayerSortEntry& entry) {
  // Canvases go to the front and renderers to the back, so a pass over the list settles each
  // listed canvas before the renderers that count from it.
  if (dynamic_cast<Canvas*>(entry.renderComp.Get())) {
    m_sortEntryList.emplace(m_sortEntryList.begin(), &entry);
  } else if (dynamic_cast<Renderer*>(entry.renderComp.Get())) {
    m_sortEntryList.emplace_back(&entry);
  }
}

void MVUILayerAdapter::AddSortEntry(MVUILayerSortEntry* entry) {
  if (!entry || !entry->renderComp || IsListed(entry)) return;
  List(*entry);
  // Without a linked window the entry waits for the first change of depth.
  if (m_mvUIWindow) UpdateEntry(*entry);
}

void MVUILayerAdapter::RemoveSortEntry(MVUILayerSortEntry* entry) {
  if (!entry) return;
  entry->SetEnabled(false);  // one that hasn't started would list itself again
  if (!IsListed(entry)) return;
  Debuger::LogError("RemoveSortEntry");
  std::erase_if(m_sortEntryList, [&](const MVUILayerSortEntry* listed) { return listed == entry; });
}

void MVUILayerAdapter::RemoveInvalidEntry() {
  std::erase_if(m_sortEntryList, [](const MVUILayerSortEntry* entry) { return !entry || !entry->renderComp; });
}

void MVUILayerAdapter::OnDepthChange() {
  // Has to come first, since the loop dereferences each entry.
  RemoveInvalidEntry();
  // Over a copy: a renderer may bring in the entry of its canvas.
  for (MVUILayerSortEntry* entry : std::vector(m_sortEntryList)) UpdateEntry(*entry);
}

void MVUILayerAdapter::UpdateEntry(MVUILayerSortEntry& entry) {
  if (auto* canvas = dynamic_cast<Canvas*>(entry.renderComp.Get())) SortCanvas(*canvas, entry);
  auto* renderer = dynamic_cast<Renderer*>(entry.renderComp.Get());
  // A renderer without a canvas above it keeps its order.
  if (Canvas* canvas = renderer ? CanvasAbove(*renderer) : nullptr) SortRenderer(*renderer, entry, *canvas);
}

void MVUILayerAdapter::SortCanvas(Canvas& canvas, const MVUILayerSortEntry& entry) {
  // The window's own canvas is what all others count from.
  if (!m_mvUIWindow || &canvas.GetNode() == &GetNode()) return;
  // With the window at 2000, order 0 and originOrder 3, the canvas gets 2000 plus three canvas
  // spacings.
  canvas.SetSortingOrder(m_mvUIWindow->SortingOrder() + (entry.order + entry.originOrder) * MVUIWindow::CANVAS_SPACING);
  canvas.SetSortingLayerName(m_mvUIWindow->SortingLayerName());
}

void MVUILayerAdapter::SortRenderer(Renderer& renderer, const MVUILayerSortEntry& entry, Canvas& canvas) {
  const bool isInside = canvas.GetNode().IsBelow(GetNode());
  const int32_t steps = entry.order + (isInside ? GetSortEntry(&canvas)->childrenOffset : 0);
  // Here originOrder is added as it is, while for canvases it is multiplied by the spacing. With
  // the canvas at 300, order 1, childrenOffset 2 and originOrder 4, the result is 300 plus three
  // spacings plus 4 plus BASE_SORTING_ORDER.
  renderer.SetSortingOrder(canvas.SortingOrder() + steps * MVUIWindow::CANVAS_SPACING + entry.originOrder +
                           BASE_SORTING_ORDER);
  renderer.SetSortingLayer(canvas.SortingLayer());
}
