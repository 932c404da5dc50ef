#pragma once

#include <cstdint>
#include <utility>
#include <vector>

#include "engine/scene/Component.h"
#include "engine/values/TypeInfoFwd.h"

namespace Engine {
class Camera;
class Canvas;
class Renderer;
}  // namespace Engine

class MVUIWindow;

// What a layer adapter remembers of one canvas or renderer. It stands on that component's node, so it is copied with
// it, and a copy lists itself when it starts.
class MVUILayerSortEntry final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<MVUILayerSortEntry>& type);

  Engine::Ref<Engine::Component> renderComp;
  int32_t order = 0;           // in steps of 20 (MVUIWindow::CANVAS_SPACING)
  int32_t originOrder = 0;     // the component's sorting order when the entry was made
  int32_t childrenOffset = 0;  // of a canvas: more steps for the renderers below it

  void OnStart() override;
};

// Keeps what sorts itself inside a window (nested canvases, effects, models and their cameras) within the window's
// range of sorting orders, and moves it between the show and hide layers together with the window.
class MVUILayerAdapter final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<MVUILayerAdapter>& type);

  static constexpr int32_t BASE_SORTING_ORDER = 1;  // a renderer lies so far in front of its canvas

  // These take any node inside a window. Outside of one they do nothing.
  static MVUILayerAdapter* GetAdapter(Engine::Node* node);
  static void AdaptEffect(Engine::Node* node, int32_t overrideOrder = 0);
  static void AdaptEffectChildrenOffsetOrder(Engine::Node* node, int32_t offset);
  static void AdaptModelTrans(Engine::Node* node);
  static void AdaptModelCamera(Engine::Camera* camera);
  static void RemoveSortEntryByTransform(Engine::Node* node);

  // Registers and orders the canvases and renderers of a subtree.
  void AddAdaptEffect(Engine::Node& node, int32_t overrideOrder);
  // These two need a canvas on the node. The offset counts from the next change of depth on.
  void SetChildrenOffset(Engine::Node& node, int32_t offset);
  void SetAdaptUI(Engine::Node& node, int32_t order);
  // Takes along all that the window draws, registered or not. With `adaptUILayer`, nodes that are on none of the view
  // layers keep theirs; without, they get them back when the window is shown again.
  void SetAdaptLayer(int32_t layer, bool isShow, bool adaptUILayer);

  MVUILayerSortEntry* GetSortEntry(Engine::Component* component);  // makes one when there is none
  void AddSortEntry(MVUILayerSortEntry* entry);
  void RemoveSortEntry(MVUILayerSortEntry* entry);
  void RemoveInvalidEntry();
  // Registers what the window has held from the start, once, and orders all pieces.
  void FollowWindow();
  void OnDepthChange();
  void UpdateEntry(MVUILayerSortEntry& entry);

  void OnStart() override { FollowWindow(); }

 private:
  void LinkWindow();
  void RegisterAll();
  bool IsListed(const MVUILayerSortEntry* entry) const;
  void List(MVUILayerSortEntry& entry);
  MVUILayerSortEntry* CanvasEntryOf(Engine::Node& node);
  void SortCanvas(Engine::Canvas& canvas, const MVUILayerSortEntry& entry);
  void SortRenderer(Engine::Renderer& renderer, const MVUILayerSortEntry& entry, Engine::Canvas& canvas);

  // Canvases stand before renderers, whose orders depend on theirs.
  std::vector<Engine::Ref<MVUILayerSortEntry>> m_sortEntryList;
  std::vector<Engine::Ref<Engine::Node>> m_modelTransSet;
  std::vector<Engine::Ref<Engine::Camera>> m_modelCameraSet;
  Engine::Ref<MVUIWindow> m_mvUIWindow;
  std::vector<std::pair<Engine::Ref<Engine::Node>, int32_t>> m_layersBeforeHiding;
};
