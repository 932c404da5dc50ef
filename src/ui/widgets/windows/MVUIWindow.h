#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "engine/scene/Component.h"
#include "engine/values/Callback.h"
#include "engine/values/TypeInfoFwd.h"

namespace Engine {
class Canvas;
}  // namespace Engine

// The depth of a window: the sorting order of its own canvas, and its place among the sibling windows.
// It also knows the three engine layers on which UI is shown, hidden, and hidden for a moment.
class MVUIWindow final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<MVUIWindow>& type);

  static constexpr int32_t WINDOW_SPACING = 1000;  // the sorting orders of one window
  static constexpr int32_t CANVAS_SPACING = 20;    // the step between canvases inside it

  // The sorting order of the window, and with it its place among those of its view layer: a greater one is in front.
  // SetWinDepth of its ViewBase also moves its node.
  int32_t Depth() const { return m_depth; }
  void SetDepth(int32_t depth);
  Engine::Callback<void()> onDepthChange;  // the window's layer adapter sets it
  std::string SortingLayerName();
  int32_t SortingOrder();

  // Below 1: behind all sibling windows, with depth 0. Otherwise before the first visible one that is deeper.
  void SetStaticDepth(int32_t depth);
  // One level of 1,000 above the last visible window whose depth lies from `min` to `max` times 1,000.
  void SetAutoDepth(int32_t min, int32_t max);
  void SetSiblingIndex(int32_t index);  // a negative one counts from the end

  static bool GetViewActive(const Engine::Node& node);
  static bool IsHiddenByLayer(const Engine::Node& window);
  static int32_t GetUIShowLayer();
  static int32_t GetUIHideLayer();
  static int32_t GetUIHideTempLayer();
  static bool IsViewLayer(int32_t layer);

  // Move what the node's layer adapter has registered between the layers.
  static void SetAdaptLayerShow(Engine::Node* node, bool isShow);
  static void SetAdaptLayerTempShow(Engine::Node* node, bool isShow);

  void OnCreated() override;

 private:
  // Made on first use: a window gets its depth while it is still hidden.
  Engine::Canvas& GetCanvas();

  Engine::Ref<Engine::Canvas> m_canvas;
  int32_t m_depth = 0;
};

namespace Widgets {

// 0 when the node has no MVUIWindow, or the plugin no window.
int32_t GetWinDepth(const Engine::Node* window);
int32_t GetWinDepth(std::string_view viewName);
// Orders the windows of all view layers: the layer's index times 1,000,000, plus the depth.
int32_t GetLayeredWinDepth(Engine::Node* window);

}  // namespace Widgets
