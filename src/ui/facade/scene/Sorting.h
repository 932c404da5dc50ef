#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/canvas/Canvas.h"
#include "engine/kit/KitPanel.h"
#include "engine/kit/KitWidget.h"
#include "engine/render/Camera.h"
#include "ui/root/paths/Rows.h"

// What is drawn over what: sorting layers and orders, render queues, and the depths of windows, widgets and cameras.
// A sorting layer's name is its number. The operations on a subtree take hidden nodes too.

namespace UiFacade {

void SortRenderersInRow(Engine::Node& node, int32_t layer, int32_t firstOrder);  // each one order above the last
void SetRenderersLayer(Engine::Node& node, std::string_view layerName);
void SetRenderersOrder(Engine::Node& node, int32_t order);
void SetRenderersAndPanelsOrder(Engine::Node& node, int32_t order);
void SetFirstRendererOrder(Engine::Node& node, int32_t order);
void SetRenderersQueue(Engine::Node& node, int32_t queue);  // of their own materials
// An image's material changes for all its users.
void SetRenderersAndImagesQueue(Engine::Node& node, int32_t queue);
void SetCanvasLayer(Engine::Canvas& canvas, int32_t layer);

void SetDepthOfCamera(Engine::Camera& camera, int32_t depth);
int32_t LowestLayerOf(Engine::Camera& camera);  // of the layers 0 to 30 that it draws; 0 without one
// Puts the subtree on the layer of scenes that are shown in the UI, and lets the camera draw that layer alone.
void MoveToUiSceneLayer(Engine::Node& node, Engine::Camera* camera);

}  // namespace UiFacade

namespace MVUI {

inline constexpr At<UiFacade::SortRenderersInRow, "SetRenderLayerOrder trans null"> SetRenderLayerOrder;
// For each layer, with the order, the root and the path of its index. Throws ArgumentError when a list is too short.
void SetListRenderLayerOrder(const std::vector<int32_t>& layers, const std::vector<int32_t>& orders,
                             const std::vector<Engine::Ref<Engine::Node>>& roots,
                             const std::vector<std::string>& paths);
inline constexpr On<UiFacade::SetRenderersLayer, "SetSortLayer trans null"> SetSortLayer;
inline constexpr On<UiFacade::SetRenderersAndPanelsOrder, "SetSortOrder trans null"> SetSortOrder;
inline constexpr On<UiFacade::SetFirstRendererOrder, "SetFirstChildRenderOrder trans null"> SetFirstChildRenderOrder;
inline constexpr At<UiFacade::SetRenderersQueue, "SetRenderQueue trans null"> SetRenderQueue;

inline constexpr At<&Engine::KitPanel::SetSortingLayer, "SetUIPanelSortingLayerId trans null"> SetUIPanelSortingLayerId;
inline constexpr At<&Engine::Canvas::SetSortingOrder> SetCanvasSortingOrder;
inline constexpr At<&Engine::KitWidget::SetDepth, "SetWidgetDepth trans null"> SetWidgetDepth;
inline constexpr At<&Engine::KitWidget::Depth, "trans null"> GetWidgetDepth;

inline constexpr At<UiFacade::SetDepthOfCamera> SetCameraDepth;
inline constexpr At<UiFacade::LowestLayerOf, "GetTrans trans null", "GetCameraLayer camera null"> GetCameraLayer;

}  // namespace MVUI

namespace MVUINew {

// Puts what is drawn in the scene on and below the node on a sorting layer, each one order in front of the last, from
// `firstOrder` on.
inline constexpr At<UiFacade::SortRenderersInRow> SetRenderLayerOrder;
// SetRenderLayerOrder for several nodes at once. The four lists belong together by their indices; one that is shorter
// than `layers` is an error.
void SetListRenderLayerOrder(const std::vector<int32_t>& layers, const std::vector<int32_t>& orders,
                             const std::vector<Engine::Ref<Engine::Node>>& roots,
                             const std::vector<std::string>& paths);
// Puts what is drawn in the scene on and below the node on the sorting layer of that name, which is a number as text.
inline constexpr On<UiFacade::SetRenderersLayer> SetSortLayer;
// Gives what is drawn in the scene on and below the node the same order within its sorting layer; a greater one is in
// front.
inline constexpr On<UiFacade::SetRenderersOrder> SetSortOrder;
// SetSortOrder for only the first thing on or below the node that is drawn in the scene.
inline constexpr On<UiFacade::SetFirstRendererOrder> SetFirstChildRenderOrder;
// The order in which the materials on and below the node are drawn: 2000 for solid things, 3000 for transparent ones.
// An image's material changes for all that use it.
inline constexpr At<UiFacade::SetRenderersAndImagesQueue> SetRenderQueue;

// The order within its sorting layer of what the node draws in the scene, else that of the canvas on its parent, else
// 0. A missing node is an error.
int32_t GetSortingOrder(Engine::Node* root, std::string_view path = {});
// The order within their sorting layer of what the node draws in the scene and of its canvas. Without them
// `orChildRenderers` takes what is drawn below it, and `orParentCanvas` the parent's canvas. A missing node is an
// error.
void SetSortingOrder(Engine::Node* root, std::string_view path, int32_t order, bool orChildRenderers = false,
                     bool orParentCanvas = false);

// Puts the node's canvas on a sorting layer, by its number.
inline constexpr At<UiFacade::SetCanvasLayer> SetUIPanelSortingLayerId;
// The number of the sorting layer of the node's canvas, as text; "1" without a canvas.
std::string GetUIPanelSortingLayerId(Engine::Node* root, std::string_view path = {});
// The order of the node's canvas within its sorting layer; a greater one is in front. In a window the next change of
// its depth replaces it, unless RemoveCanvasAutoAdapter was called.
inline constexpr At<&Engine::Canvas::SetSortingOrder, "[SetCanvasSortingOrder] Error: trans is null, path = {path}",
                    "[SetCanvasSortingOrder] Error: Canvas is null, path = {path}">
    SetCanvasSortingOrder;
// The depth of an older kit's widget in its panel; a greater one is in front.
inline constexpr At<&Engine::KitWidget::SetDepth> SetWidgetDepth;
// The depth of an older kit's widget in its panel.
inline constexpr At<&Engine::KitWidget::Depth> GetWidgetDepth;

// Moves a window to another of the view layers that MVUIManager.InitViewLayer has listed, by its index from 0.
void SetViewLayer(Engine::Node* window, int32_t layer);
// The depth of a plugin's window, such as "Bag"; 0 without one. Of two windows on a view layer the greater is in front.
int32_t GetWinDepth(std::string_view viewName);
// The depth of a window, by its top node; 0 for any other node.
int32_t GetWinDepth(Engine::Node* window);
// A number that compares windows of different view layers: the layer's index times 1,000,000, plus the depth.
int32_t GetLayeredWinDepth(Engine::Node* window);

// The order in which cameras draw; a greater one draws over lesser ones. A missing root logs an error.
using MVUI::SetCameraDepth;
// The lowest engine layer that the node's camera draws; 0 without a camera.
inline constexpr At<UiFacade::LowestLayerOf> GetCameraLayer;
// The number of the engine layer of that name; -1 for an unknown one.
int32_t GetLayerByName(std::string_view name);
// The engine layer of scenes that are shown inside the UI.
int32_t GetUISceneLayer();
// Puts the node and all below it on the engine layer of scenes that are shown inside the UI, and lets the camera draw
// that layer alone.
inline constexpr On<UiFacade::MoveToUiSceneLayer> SetUISceneLayer;

}  // namespace MVUINew
