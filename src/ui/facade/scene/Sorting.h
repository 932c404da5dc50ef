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

inline constexpr At<UiFacade::SortRenderersInRow> SetRenderLayerOrder;
void SetListRenderLayerOrder(const std::vector<int32_t>& layers, const std::vector<int32_t>& orders,
                             const std::vector<Engine::Ref<Engine::Node>>& roots,
                             const std::vector<std::string>& paths);
inline constexpr On<UiFacade::SetRenderersLayer> SetSortLayer;
inline constexpr On<UiFacade::SetRenderersOrder> SetSortOrder;
inline constexpr On<UiFacade::SetFirstRendererOrder> SetFirstChildRenderOrder;
inline constexpr At<UiFacade::SetRenderersAndImagesQueue> SetRenderQueue;

// These two throw ArgumentError for a missing node. The order of the node's renderer, else of its parent's canvas.
int32_t GetSortingOrder(Engine::Node* root, std::string_view path = {});
// Of the node's renderer and canvas. The flags say whether the renderers below, and the parent's canvas, stand in for
// one that it lacks.
void SetSortingOrder(Engine::Node* root, std::string_view path, int32_t order, bool orChildRenderers = false,
                     bool orParentCanvas = false);

inline constexpr At<UiFacade::SetCanvasLayer> SetUIPanelSortingLayerId;
std::string GetUIPanelSortingLayerId(Engine::Node* root, std::string_view path = {});  // "1" without a canvas
inline constexpr At<&Engine::Canvas::SetSortingOrder, "[SetCanvasSortingOrder] Error: trans is null, path = {path}",
                    "[SetCanvasSortingOrder] Error: Canvas is null, path = {path}">
    SetCanvasSortingOrder;
inline constexpr At<&Engine::KitWidget::SetDepth> SetWidgetDepth;
inline constexpr At<&Engine::KitWidget::Depth> GetWidgetDepth;

void SetViewLayer(Engine::Node* window, int32_t layer);
int32_t GetWinDepth(std::string_view viewName);
int32_t GetWinDepth(Engine::Node* window);
int32_t GetLayeredWinDepth(Engine::Node* window);  // its view layer times 1,000,000, plus its depth

using MVUI::SetCameraDepth;  // a missing root is reported as in the other facade
inline constexpr At<UiFacade::LowestLayerOf> GetCameraLayer;
int32_t GetLayerByName(std::string_view name);  // -1 for an unknown one
int32_t GetUISceneLayer();
inline constexpr On<UiFacade::MoveToUiSceneLayer> SetUISceneLayer;

}  // namespace MVUINew
