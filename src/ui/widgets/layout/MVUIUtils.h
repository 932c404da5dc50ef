#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/values/Vectors.h"

namespace Engine {
class Node;
}

enum class HorizontalAlignMode : int32_t { Left, Center, Right, Stretch };
enum class VerticalAlignMode : int32_t { Top, Center, Bottom, Stretch };

// What widgets, windows, the facades and the UI generator share about nodes. A node that is missing, or lacks the
// rectangle that an operation needs, is left alone, and getters give zero for it.
namespace MVUIUtils {

// Sizes and positions.
void SetSize(Engine::Node* node, Engine::Vector2 size);  // around the pivot
Engine::Vector2 GetSize(const Engine::Node* node);
void SetPivot(Engine::Node* node, Engine::Vector2 pivot);
Engine::Vector2 GetPivot(const Engine::Node* node);
void SetLocalPos(Engine::Node* node, Engine::Vector2 position);  // the anchored position
Engine::Vector2 GetLocalPos(const Engine::Node* node);
void SetSameTransform(const Engine::Node* src, Engine::Node* dst);
// Changes the anchors, and the pivot when asked to. The rectangle stays where it is.
void SetAlign(Engine::Node* node, HorizontalAlignMode horizontal, VerticalAlignMode vertical, bool setPivot);

// Boxes around rectangles, in the space of `relativeTo`; the zero box when there is none. Nodes that are hidden or
// moved away count only with `considerInactive`.
Engine::Bounds CalculateRelativeBounds(const Engine::Node* content);
Engine::Bounds CalculateRelativeBounds(const Engine::Node* relativeTo, const Engine::Node* content,
                                       bool considerInactive, bool includeChild, bool excludeParent);
// Only nodes with a UI component count. GetUIBounding rounds the size.
Engine::Bounds GetUIBounding(const Engine::Node* content);
Engine::Bounds GetUIBounding(const Engine::Node* relativeTo, const Engine::Node* content, bool considerInactive,
                             bool excludeParent);
Engine::Bounds GetUIBoundingInner(const Engine::Node* relativeTo, const Engine::Node* content, bool considerInactive,
                                  bool excludeParent);
Engine::Bounds CalculateAbsoluteBounds(const Engine::Node* node);  // of the node alone, in the world
Engine::Vector2 Round(Engine::Vector2 vector);                     // halves to even
Engine::Vector3 Round(Engine::Vector3 vector);

// Click areas and content.
void SetClickable(Engine::Node* node);  // a node without a graphic gets an invisible one
// A size without area stands for the rectangle's.
void SetClickArea(Engine::Node* node, Engine::Vector2 size, Engine::Vector2 centre = {});
Engine::Vector2 GetClickSize(const Engine::Node* node);
// Of the first text or progress bar at or below the node.
std::string GetLabel(Engine::Node* node);
void SetLabel(Engine::Node* node, const std::string& text);
float GetSlider(Engine::Node* node);
void SetSlider(Engine::Node* node, float value);
void SetClickSound(const std::string& sound, Engine::Node* node);

// The width and height of the screen in UI units, without the notch.
Engine::Vector2 GetVisibleRect();
Engine::Vector2 GetFitSize(Engine::Vector2 originSize);
Engine::Vector3 GetFirstTouchPos();  // zero without a touch
Engine::Vector3 GetLastTouchPos();
bool GetAllTouchPos(std::vector<Engine::Vector3>& positions);

// Windows, layers and paths.
void SetWinDepth(Engine::Node* window, int32_t depth);
void SetWinAutoDepth(Engine::Node* window, int32_t min, int32_t max);
int32_t GetWinSortingOrder(const Engine::Node* window);
int32_t GetWinDepthByChild(Engine::Node* node);
int32_t GetSiblingIndex(const Engine::Node* node);
void SetLayer(Engine::Node* node, int32_t layer);  // of all below it, too
void SetLayer(Engine::Node* node, std::string_view layerName);
std::string GetTransPath(const Engine::Node* node);  // "Main_uiwindow/panel/btn"
std::string GetTransPathUntil(const Engine::Node* node, std::string_view postfix);
std::optional<std::string> GetRelativePath(const Engine::Node* relativeTo, const Engine::Node* node);
void ActiveExistTab(Engine::Node* node);         // selects every tab that the node lies in
std::string RemoveParam(std::string_view name);  // "[1][2]name" gives "name"

// Names and files.
std::string Camel2Under(std::string_view name);
std::string Under2Camel(std::string_view name);
std::string GetPngDirName(std::string_view fileName);

}  // namespace MVUIUtils

namespace Widgets {

// The size that fills the screen beside its notch, as the canvas of the windows does: a narrow screen, of an aspect
// ratio below 1.7, keeps the width, and any other one the height.
Engine::Vector2 FitToScreen(Engine::Vector2 size);

}  // namespace Widgets
