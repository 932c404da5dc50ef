/*
 * Reads and sets widgets by their nodes, fits sizes to the screen, and builds node paths and
 * resource names. The window helpers accept a null node or one without a window, and then do
 * nothing or return 0. The path functions share JoinNames, which needs its first node to be the
 * second or an ancestor of it, and they make sure of that before the call.
 */
#include "ui/widgets/layout/MVUIUtils.h"

#include "base/runtime/Debuger.h"
#include "core/device/ScreenFit.h"
#include "core/scene/ComponentSearch.h"
#include "engine/device/Input.h"
#include "engine/device/Screen.h"
#include "engine/text/Text.h"
#include "engine/values/Text.h"
#include "ui/root/MVUISettings.h"
#include "ui/root/paths/Owners.h"
#include "ui/root/paths/Subtree.h"
#include "ui/widgets/bars/MVUIProgressBar.h"
#include "ui/widgets/groups/MVUITabGroup.h"
#include "ui/widgets/pointer/MVUIEvent.h"
#include "ui/widgets/windows/MVUIWindow.h"

using Engine::Input;
using Engine::Node;
using Engine::Vector2;
using Engine::Vector3;

namespace {

constexpr double kWideAspect = 1.8;
constexpr Vector2 kDesignSize{MVUISettings::DesignSize.x, MVUISettings::DesignSize.y};

float ScreenAspect() {
  return static_cast<float>(Engine::Screen::current.width) / static_cast<float>(Engine::Screen::current.height);
}

MVUIProgressBar* SliderOf(const Node* node) {
  auto* bar = GetOneWidget<MVUIProgressBar>(node);
  // Reading and setting both come through here, so a missing slider is logged either way;
  // GetSlider then returns 0.
  if (!bar) Debuger::LogError("[SetSliderValue]: slider not exist.");
  return bar;
}

// The names from `top` down to the node.
std::string JoinNames(const Node& top, const Node& node) {
  return &node == &top ? node.Name() : JoinNames(top, *node.Parent()) + "/" + node.Name();
}

}  // namespace

Vector2 Widgets::FitToScreen(Vector2 size) {
  const float aspect = ScreenAspect();
  // Keeps the width on a narrow screen and the height on others. If an aspect of 2 isn't narrow,
  // {1280, 720} becomes 1440 wide there, before WidthWithoutNotch.
  if (aspect < MVUISettings::NarrowAspect) {
    size.y = size.x / aspect;
  } else {
    size.x = size.y * aspect;
  }
  size.x = WidthWithoutNotch(size.x);
  return size;
}

namespace MVUIUtils {

std::string GetLabel(Node* node) {
  auto* label = GetOneWidget<Engine::Text>(node);
  return label ? label->GetText() : "";
}

void SetLabel(Node* node, const std::string& text) {
  if (auto* label = GetOneWidget<Engine::Text>(node)) label->SetText(text);
}

float GetSlider(Node* node) {
  const MVUIProgressBar* bar = SliderOf(node);
  return bar ? bar->Value() : 0;
}

void SetSlider(Node* node, float value) {
  if (MVUIProgressBar* bar = SliderOf(node)) bar->SetValue(value);
}

void SetClickSound(const std::string& sound, Node* node) {
  // An empty sound changes nothing, so this call can't clear one.
  if (!node || sound.empty()) return;
  UiRoot::ForEach<MVUIEvent>(*node, UiRoot::Scope::All, [&](MVUIEvent& event) { event.clickSound = sound; });
}

Vector2 GetVisibleRect() {
  return Widgets::FitToScreen(kDesignSize);
}

Vector2 GetFitSize(Vector2 originSize) {
  // Only the width changes, and only above the wide aspect. When the visible width is 1.25 times
  // the design width, 200 becomes 250.
  if (ScreenAspect() > kWideAspect) originSize.x = GetVisibleRect().x * originSize.x / kDesignSize.x;
  return originSize;
}

Vector3 GetFirstTouchPos() {
  // No touch gives zero, just as a touch at the origin does; the result of GetAllTouchPos tells
  // them apart.
  return Input::Touches().empty() ? Vector2() : Input::Touches().front().position;
}

Vector3 GetLastTouchPos() {
  return Input::Touches().empty() ? Vector2() : Input::Touches().back().position;
}

bool GetAllTouchPos(std::vector<Vector3>& positions) {
  positions.clear();
  for (const Engine::Touch& touch : Input::Touches()) positions.emplace_back(touch.position);
  return !positions.empty();
}

void SetWinDepth(Node* window, int32_t depth) {
  if (MVUIWindow* found = window ? window->Get<MVUIWindow>() : nullptr) found->SetStaticDepth(depth);
}

void SetWinAutoDepth(Node* window, int32_t min, int32_t max) {
  if (MVUIWindow* found = window ? window->Get<MVUIWindow>() : nullptr) found->SetAutoDepth(min, max);
}

int32_t GetWinSortingOrder(const Node* window) {
  MVUIWindow* found = window ? window->Get<MVUIWindow>() : nullptr;
  return found ? found->SortingOrder() : 0;
}

int32_t GetWinDepthByChild(Node* node) {
  return node ? Widgets::GetWinDepth(UiRoot::PluginOfWindowAbove(*node)) : 0;
}

int32_t GetSiblingIndex(const Node* node) {
  return node ? node->SiblingIndex() : 0;
}

void SetLayer(Node* node, int32_t layer) {
  // The leading colons choose the global function; without them this overload would call itself.
  if (node) ::SetLayer(node, layer);
}

void SetLayer(Node* node, std::string_view layerName) {
  MVUIUtils::SetLayer(node, Engine::Scene::LayerByName(layerName));
}

std::string GetTransPath(const Node* node) {
  return GetTransPathUntil(node, UiRoot::kWindowEnding);
}

// The node with the ending is part of the path. When no ancestor has it, the path starts at the
// topmost node.
std::string GetTransPathUntil(const Node* node, std::string_view postfix) {
  if (!node) return {};
  const Node* top = node;
  while (top->Parent() && !top->Name().ends_with(postfix)) top = top->Parent();
  return JoinNames(*top, *node);
}

std::optional<std::string> GetRelativePath(const Node* relativeTo, const Node* node) {
  if (!relativeTo || !node || !node->IsBelow(*relativeTo)) return std::nullopt;
  // Cuts off the first name and its slash: "list/item/icon" relative to "list" loses 5 characters
  // and gives "item/icon".
  return node == relativeTo ? "" : JoinNames(*relativeTo, *node).substr(relativeTo->Name().size() + 1);
}

void ActiveExistTab(Node* node) {
  // Goes outward from the node, so nested tabs are set from the innermost to the outermost. The
  // window's own node ends the loop unexamined.
  for (; node && !node->Name().ends_with(UiRoot::kWindowEnding); node = node->Parent()) {
    if (node->Name().ends_with("_tab_status")) Widgets::SetTab(*node);
  }
}

std::string RemoveParam(std::string_view name) {
  // "row[2]icon" gives "icon". Without brackets the search returns npos, which wraps to 0 and
  // keeps the whole name.
  return std::string(name.substr(name.find_last_of("[]") + 1));
}

std::string Camel2Under(std::string_view name) {
  std::string result;
  for (const char letter : name) {
    // Each capital after the start gets its own underscore, so "HPBar" becomes "h_p_bar".
    if (letter >= 'A' && letter <= 'Z' && !result.empty()) result += '_';
    result += letter;
  }
  return Engine::ToLower(result);
}

std::string Under2Camel(std::string_view name) {
  std::string result;
  for (const std::string_view part : Engine::Split(name, "_")) {
    if (!part.empty()) result.append(Engine::ToUpper(part.substr(0, 1))).append(part.substr(1));
  }
  return result;
}

std::string GetPngDirName(std::string_view fileName) {
  if (fileName.ends_with(".png")) fileName.remove_suffix(4);
  if (fileName.starts_with("1f") || fileName.ends_with("-fe0f") || fileName.ends_with("-20e3")) return "emoji";
  if (fileName.starts_with("bg_")) {
    // The search starts behind "bg_": "bg_shop_1" gives "bg_shop", but "bg_shop" gives "bg".
    const size_t end = fileName.find('_', 3);
    return end == fileName.npos ? "bg" : std::string(fileName.substr(0, end));
  }
  // An underscore anywhere goes before a hyphen, so "a-b_c" gives "a-b". A name that starts with
  // the separator gets no empty folder name.
  for (const char separator : {'_', '-'}) {
    const size_t end = fileName.find(separator);
    if (end != fileName.npos && end > 0) return std::string(fileName.substr(0, end));
  }
  return "others";
}

}  // namespace MVUIUtils
