// The view layers of MVUIManager: the children of the root that order its windows from back to front.

#include <algorithm>

#include "engine/canvas/Canvas.h"
#include "engine/scene/FreshState.h"
#include "engine/scene/NodeRectangle.h"
#include "engine/scene/Scene.h"
#include "engine/values/Numbers.h"
#include "ui/root/RootWidgets.h"
#include "ui/root/paths/Subtree.h"
#include "ui/root/windows/KeptWindows.h"
#include "ui/root/windows/MVUIManager.h"
#include "ui/root/windows/SystemLayer.h"

using Engine::Node;
using Engine::Ref;

namespace {

// The name list gives the order and the indices; the two tables hang on names alone. Two windows
// whose nodes have the same name therefore share one noted layer.
struct ViewLayerState {
  std::vector<std::string> m_layer_name_list;
  Engine::Dictionary<std::string, Ref<Node>> m_layer_trans_list;  // by layer name
  Engine::Dictionary<std::string, int32_t> m_view_layer_dict;     // the layer of each window, by its node's name
};

ViewLayerState& ViewLayers() {
  return Engine::FreshState<ViewLayerState>();
}

int32_t LayerOfWindow(std::string_view name) {
  const int32_t* layer = ViewLayers().m_view_layer_dict.Find(name);
  return layer ? *layer : 0;
}

// A layer of the old list stays in the new one, perhaps at another index.
void Renumber(Node& layerNode, int32_t layer) {
  // The windows are renumbered too, because each has its own sorting and its own note. If the list
  // A, B becomes B, A, the windows on B go from 1 to 0, and GetViewLayer then says 0.
  if (auto* canvas = layerNode.Get<Engine::Canvas>()) canvas->SetSortingLayer(layer);
  UiRoot::ForEachChild(layerNode, [&](Node& window) { MVUIManager::SetViewLayer(&window, layer); });
}

}  // namespace

void MVUIManager::InitViewLayer(const std::vector<std::string>& names) {
  // All names are checked before the state is touched, so an exception leaves the old list in
  // force. The search covers only the names before the current one, so a name doesn't collide with
  // itself.
  for (auto name = names.begin(); name != names.end(); ++name) {
    if (std::find(names.begin(), name, *name) != name) {
      throw Engine::DuplicateKey("The view layer \"" + *name + "\" is listed twice.");
    }
    if (name->empty()) throw Engine::ArgumentError("A view layer has no name.");
  }
  Node& top = Instance()->GetNode();
  ViewLayerState& state = ViewLayers();
  state.m_layer_name_list = names;
  // This forgets the nodes but destroys none. A layer that is no longer listed stays below the
  // root with its windows, and is found there again if a later list names it.
  state.m_layer_trans_list.Clear();

  int32_t siblingIndex = 2;  // behind the camera and the base templates
  for (int32_t layer = 0; layer < std::ssize(names); ++layer) {
    const std::string& name = names[layer];
    if (Node* kept = top.Find(name)) {
      kept->SetSiblingIndex(siblingIndex++);
      state.m_layer_trans_list.Set(name, kept);
      Renumber(*kept, layer);
    } else {
      Node* made = CreateViewLayer(Engine::Scene::LayerByName("UI"), name, Engine::ToText(layer), &top);
      // The index of the new node is taken without adding one. If A and B stand at 2 and 3 and the
      // list becomes C, A, then C is made at 4. Moving A to 4 shifts C down to 3, so A ends up in
      // front of it.
      siblingIndex = made->SiblingIndex();
      state.m_layer_trans_list.Set(name, made);
    }
  }
}

Node* MVUIManager::CreateViewLayer(int32_t engineLayer, std::string_view name, std::string_view sortingLayerName,
                                   Node* parent) {
  if (!parent) return nullptr;
  Node* node = Node::Make(name, parent);
  Engine::NodeRectangle& rect = node->MakeRect();
  // Anchors in opposite corners of the parent with no size of its own make the node follow each
  // change of the parent's size.
  rect.SetAnchorMin({0, 0});
  rect.SetAnchorMax({1, 1});
  rect.SetSizeDelta({});
  node->SetLayer(engineLayer);
  node->SetLocalPosition({});
  node->SetRotation({});
  auto* canvas = node->Add<Engine::Canvas>();
  canvas->SetOwnSorting(true);
  canvas->SetSortingLayerName(std::string(sortingLayerName));
  return node;
}

// Asking for the system layer makes it when there is none. The range is checked against the name
// list, so a listed layer whose node was destroyed gives null and not an exception.
Node* MVUIManager::LayerNode(int32_t layer) {
  if (layer == SystemLayer::kIndex) return &SystemLayer::GetOrMake();
  const ViewLayerState& state = ViewLayers();
  if (layer < 0 || layer >= std::ssize(state.m_layer_name_list)) {
    throw Engine::RangeError("There is no view layer " + Engine::ToText(layer) + ".");
  }
  const Ref<Node>* node = state.m_layer_trans_list.Find(state.m_layer_name_list[layer]);
  return node ? node->Get() : nullptr;
}

void MVUIManager::SetViewLayer(Node* node, int32_t layer) {
  if (!node) return;
  // A bad index throws here, before the window has changed. If the layer's node is gone, the
  // window keeps its parent but still gets the sorting and the note of the new layer.
  if (Node* layerNode = LayerNode(layer)) node->SetParent(layerNode);
  if (auto* canvas = node->Get<Engine::Canvas>()) {
    canvas->SetOwnSorting(true);
    canvas->SetSortingLayer(layer);
  }
  RootWidgets::Current().SortWithWindow(*node);
  ViewLayers().m_view_layer_dict.Set(node->Name(), layer);
}

int32_t MVUIManager::GetViewLayerByName(std::string_view name) {
  const std::vector<std::string>& names = ViewLayers().m_layer_name_list;
  const auto found = std::find(names.begin(), names.end(), name);
  return found == names.end() ? 0 : static_cast<int32_t>(found - names.begin());
}

int32_t MVUIManager::GetViewLayer(Node* node) {
  return node ? LayerOfWindow(node->Name()) : 0;
}

Node* MVUIManager::GetViewTrans(std::string_view plugin) {
  const std::string name = std::string(plugin) + std::string(WINDOW_END);
  // What was noted for a window may lie outside a list that has become shorter since.
  const int32_t layer = LayerOfWindow(name);
  // The system layer's index of 1000 would fail the test against the list, so it is let through
  // separately. With an empty list even the 0 of an unknown window fails, which gives null where
  // LayerNode would throw.
  const bool isKnown = layer == SystemLayer::kIndex || layer < std::ssize(ViewLayers().m_layer_name_list);
  Node* layerNode = isKnown ? LayerNode(layer) : nullptr;
  return layerNode ? layerNode->Find(name) : nullptr;
}

std::vector<Node*> MVUIManager::GetAllLayerTrans() {
  std::vector<Node*> nodes;
  for (const auto& [name, node] : ViewLayers().m_layer_trans_list) {
    // Destroyed layers are skipped, so a position in the result equals the layer's index only
    // while all nodes exist.
    if (node) nodes.push_back(node);
  }
  return nodes;
}

void MVUIManager::UnInit() {
  KeptWindows::NoteContent();
  std::vector<Node*> layers = GetAllLayerTrans();
  if (Node* systemLayer = SystemLayer::Find()) layers.push_back(systemLayer);
  for (const Node* layerNode : layers) {
    // The references are copied because hiding a window may run code that changes the children.
    // They turn null for windows destroyed meanwhile, hence a check before each use. The frontmost
    // window is hidden first.
    const std::vector<Ref<Node>> windows(layerNode->Children().rbegin(), layerNode->Children().rend());
    for (const Ref<Node>& window : windows) {
      if (window) window->SetActive(false);
      // The next scripts find it in the cache, and only activate it.
      if (window) RootWidgets::Current().ShowByLayer(*window);
    }
  }
}
