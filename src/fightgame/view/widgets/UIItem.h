#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "engine/scene/Node.h"
#include "engine/values/TypeInfoFwd.h"

namespace Engine {
class Image;
class InputField;
class Text;
}  // namespace Engine

namespace MavoGame {

class UIBase;

// How the items of a list are placed.
enum class eItemAlignType : int32_t { Left, Center, Top, VCenter };
// Whether a picture is dimmed.
enum class eImageEffect : int32_t { normal, halfAlpha };

// Operations on the parts of a UI template, named by a node and a child's path. With a missing node or child they do
// nothing, and give null in place of a node or component. Nodes are shown and hidden by their scale
// (OverrideFunction.h); setting a text shows its node. The items of a list are children named by their index: "0", "1".
class UIItem {
 public:
  using Node = Engine::Node;
  using Path = std::string_view;

  static inline Engine::Ref<Node> m_choice;  // the mark that SetItemChoice has taken last

  // Sets the text of a child, shows it, and returns its node; nil when there is none.
  static Node* SetText(Node* trans, Path child, std::string_view text) { return SetText(GetChild(trans, child), text); }
  static Node* SetText(Node* trans, std::string_view text);
  static void SetText(Engine::Text* label, std::string_view text);
  // Sets a text with tags, as UIRichText reads them.
  static Node* SetRichText(Node* trans, Path child, std::string_view text);
  // Sets the text of an input field.
  static Engine::InputField* SetInput(Node* trans, Path child, std::string_view text);
  // Sets the text of a child and its colour, and shows it.
  static void SetTxtColor(Node* trans, Path child, std::string_view text, Engine::Colour colour);
  // Sets the colour of a child's text, and shows it.
  static void SetTxtColor(Node* trans, Path child, Engine::Colour colour);
  // Sets the text of a child, and makes the child "bg" wider than it by `margin`.
  static void SetTxtLength(Node* trans, Path child, std::string_view text, float margin);
  // Writes the level as a number.
  static void SetStarLevel(Node* trans, Path child, int32_t level);
  // The text of a child; nil when it has none.
  static std::optional<std::string> GetText(Node* trans, Path child);
  // The first `n` characters, with "..." when there were more.
  static std::string InterceptString(std::string_view text, int32_t n);

  // Shows the icon of that id in a child's image; 0 hides it.
  static Node* SetImage(Node* trans, Path child, int32_t iconId);
  static Node* SetImage(Node* object, int32_t iconId);
  static void SetImage(Engine::Image* image, int32_t iconId);
  // Shows an icon whose id is written as a text in a child's image. Any other text changes nothing.
  static Node* SetImage(Node* trans, Path child, std::string_view iconName);
  static void SetImage(Engine::Image* image, std::string_view iconName);
  static void SetRawImage(Node* trans, Path child, int32_t resId, UIBase* screen = nullptr);
  static void SetRawImage(Node* trans, int32_t resId, UIBase* screen = nullptr);  // -1 disables the raw image
  // Starts or ends the animation of a node's raw image. Of the resource only the name is used, for the number of frames
  // (UIMatAnimation); the texture stays.
  static void SetUIMatAnimation(Node* trans, int32_t resId, bool enable);
  // Fills a child's image by what part `current` is of `maximum`, and empties it when that is 0.
  static Node* SetCD(Node* trans, Path child, float current, float maximum);
  // Fills a child's image by that part, from 0 to 1. Sliders of the engine are no images.
  static void SetSliderValue(Node* trans, Path child, float value);
  // Shows an image as usual, or darker and slightly transparent.
  static void SetImageEffect(Node* object, eImageEffect effect);

  // Shows or hides a child.
  static void SetMark(Node* trans, Path child, bool show);
  // Shows or hides a child.
  static void SetActiveNew(Node* trans, Path child, bool show) { SetMark(trans, child, show); }
  // Shows or hides the child "unlocking".
  static void SetItemUnlocking(Node* trans, bool show) { SetMark(trans, "unlocking", show); }
  // Shows or hides the child "unlocked".
  static void SetItemUnlocked(Node* trans, bool show) { SetMark(trans, "unlocked", show); }
  // Shows or hides the child "lock".
  static void SetItemLock(Node* trans, bool show) { SetMark(trans, "lock", show); }
  // Shows or hides the child "red".
  static void SetRedPoint(Node* trans, bool show) { SetMark(trans, "red", show); }
  // Covers the item with its child "fg_mask" and writes a text there; nil takes the cover away.
  static void SetItemMask(Node* trans, std::optional<std::string> text);
  // Shows so many of the item's seven stars.
  static void SetStarNum(Node* trans, int32_t n);
  // Has no effect.
  static void ShowArrow(Node* /*object*/, bool /*show*/) {}
  // Moves the mark for the chosen item to this one.
  static void SetItemChoice(Node* trans);
  static void SetItemChoice(Node* trans, bool show);
  // Switches the toggle on this node on or off.
  static void SetChoice(Node* trans, bool on);
  // Whether the toggle on this node is on. False without one.
  static bool GetChoice(Node* trans);

  // Shows a node grey or as usual. Without `keepActive` it takes no pointer hits then, grey or not.
  static void SetGray(Node* object, bool gray, bool keepActive);
  // Shows or hides the node, despite its name: only SetGray greys.
  static void SetItemIsGray(bool show, Node* object);
  static void SetItemIsGray(Node* trans, Path child, bool show) { SetItemIsGray(show, GetChild(trans, child)); }
  // Gives the node a sorting order of its own: higher ones are drawn above lower ones.
  static void SetOrder(Node* object, int32_t order);
  // Moves a child to a place among its siblings, from 0.
  static void SetSiblingIndex(Node* trans, Path child, int32_t index);
  // The child at a path; nil when there is none.
  static Node* GetChild(Node* trans, Path child) { return trans ? trans->Find(child) : nullptr; }
  // The child at a path; nil when there is none.
  static Node* GetBtn(Node* trans, Path child) { return GetChild(trans, child); }
  static Node* GetBtn(Node* trans, int32_t index) { return GetItem(trans, index); }
  // The child at a path; nil when there is none.
  static Node* GetList(Node* trans, Path child) { return GetChild(trans, child); }
  // The child at a path; nil when there is none. A missing `trans` is logged.
  static Node* GetChildObj(Node* trans, Path child);
  static int32_t GetIndex(Node* object);  // the number in the `parameter` of its UIEventListener
  // Whether the text is a whole number of 32 bits.
  static bool IsInt(std::string_view text);
  // The screen above a node; nil when there is none, so also for the node of a screen itself.
  static UIBase* GetParentUI(Node* trans);
  // The node's name behind those of so many ancestors, with slashes; of all when `depth` is below 1.
  static std::string GetHierarchyPath(Node* trans, int32_t depth = 0);

  // Makes an item of a list from a template, or takes the one that is there.
  static Node* CreateItem(Node* parent, Node* itemTemplate, int32_t index);
  static Node* CreateItem(Node* parent, Node* itemTemplate, std::string_view name);
  // The item of a list with that index, from 0; nil when there is none.
  static Node* GetItem(Node* parent, int32_t index);
  // The child of that name, or else a copy of the template, which gets the name.
  static Node* GetOrInstantChild(Node* parent, Path child, Node* itemTemplate);
  // Hides the items of a list.
  static void InitList(Node* parent) { ClearList(parent); }
  // Hides the items of a list.
  static void ClearList(Node* parent);
  // Destroys the items of a list at the end of the frame. Until then CreateItem takes them.
  static void DestoryList(Node* parent);
  // Places the shown items of a list side by side (Left, Center) or below each other (Top, VCenter).
  static void SetItemAlign(eItemAlignType type, Node* itemParent);

  // Components. A missing `trans` is logged as a warning.
  template <class T>
  static T* GetChildComp(Node* trans, Path child) {
    return Of<T>(ChildOrWarn(trans, child, kChildCompWarning));
  }
  template <class T>
  static T* GetComponent(Node* trans, Path child = {}) {
    return Of<T>(ChildOrWarn(trans, child, kComponentWarning));
  }
  template <class T>
  static T* GetOrCreateComp(Node* trans, Path child = {}) {
    Node* node = ChildOrWarn(trans, child, kCreateCompWarning);
    return node && !node->Get<T>() ? node->Add<T>() : Of<T>(node);
  }
  template <class T>
  static T* GetParentComp(Node* trans) {
    return trans ? trans->GetAbove<T>(true, true) : nullptr;
  }

  static void Describe(Engine::TypeInfo<UIItem>& type);

 private:
  static constexpr const char* kChildCompWarning = "GetChildComp parent is null !";
  static constexpr const char* kComponentWarning = "GetComponent trans is null !";
  static constexpr const char* kCreateCompWarning = "GetOrCreate trans is null !";

  static Node* ChildOrWarn(Node* trans, Path child, const char* warning);
  template <class T>
  static T* Of(Node* node) {
    return node ? node->Get<T>() : nullptr;
  }
  template <class T>
  static T* Shown(Node* node);
};

}  // namespace MavoGame
