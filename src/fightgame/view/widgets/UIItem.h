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

// How a text is aligned.
enum class eItemAlignType : int32_t { Left, Center, Top, VCenter };
// Whether a picture is half transparent.
enum class eImageEffect : int32_t { normal, halfAlpha };

// Operations on the parts of a UI template, named by a node and a child's path. With a missing node, child or component
// they do nothing and give null. Nodes are shown and hidden by their scale (OverrideFunction.h); setting a text shows its
// node. The items of a list are children named by their index: "0", "1".
class UIItem {
 public:
  using Node = Engine::Node;
  using Path = std::string_view;

  static inline Engine::Ref<Node> m_choice;  // the mark that SetItemChoice has taken last

  // Texts.
  static Node* SetText(Node* trans, Path child, std::string_view text) { return SetText(GetChild(trans, child), text); }
  static Node* SetText(Node* trans, std::string_view text);
  static void SetText(Engine::Text* label, std::string_view text);
  static Node* SetRichText(Node* trans, Path child, std::string_view text);
  static Engine::InputField* SetInput(Node* trans, Path child, std::string_view text);
  static void SetTxtColor(Node* trans, Path child, std::string_view text, Engine::Colour colour);
  static void SetTxtColor(Node* trans, Path child, Engine::Colour colour);
  static void SetTxtLength(Node* trans, Path child, std::string_view text, float margin);  // fits the child "bg" to it
  static void SetStarLevel(Node* trans, Path child, int32_t level);
  static std::optional<std::string> GetText(Node* trans, Path child);
  static std::string InterceptString(std::string_view text, int32_t n);

  // Images and bars. An icon id of 0 hides the node; that of a picture resource is loaded into it.
  static Node* SetImage(Node* trans, Path child, int32_t iconId);
  static Node* SetImage(Node* object, int32_t iconId);
  static void SetImage(Engine::Image* image, int32_t iconId);
  static Node* SetImage(Node* trans, Path child, std::string_view iconName);
  static void SetImage(Engine::Image* image, std::string_view iconName);
  static void SetRawImage(Node* trans, Path child, int32_t resId, UIBase* screen = nullptr);
  static void SetRawImage(Node* trans, int32_t resId, UIBase* screen = nullptr);  // -1 disables the raw image
  static void SetUIMatAnimation(Node* trans, int32_t resId, bool enable);
  static Node* SetCD(Node* trans, Path child, float current, float maximum);  // empty with a maximum of 0
  static void SetSliderValue(Node* trans, Path child, float value);
  static void SetImageEffect(Node* object, eImageEffect effect);

  // Marks.
  static void SetMark(Node* trans, Path child, bool show);
  static void SetActiveNew(Node* trans, Path child, bool show) { SetMark(trans, child, show); }
  static void SetItemUnlocking(Node* trans, bool show) { SetMark(trans, "unlocking", show); }
  static void SetItemUnlocked(Node* trans, bool show) { SetMark(trans, "unlocked", show); }
  static void SetItemLock(Node* trans, bool show) { SetMark(trans, "lock", show); }
  static void SetRedPoint(Node* trans, bool show) { SetMark(trans, "red", show); }
  static void SetItemMask(Node* trans, std::optional<std::string> text);
  static void SetStarNum(Node* trans, int32_t n);
  static void ShowArrow(Node* /*object*/, bool /*show*/) {}
  static void SetItemChoice(Node* trans);
  static void SetItemChoice(Node* trans, bool show);
  static void SetChoice(Node* trans, bool on);
  static bool GetChoice(Node* trans);

  // Grey, order and nodes. SetItemIsGray adds a UIGray and shows or hides the node; only SetGray greys.
  static void SetGray(Node* object, bool gray, bool keepActive);
  static void SetItemIsGray(bool show, Node* object);
  static void SetItemIsGray(Node* trans, Path child, bool show) { SetItemIsGray(show, GetChild(trans, child)); }
  static void SetOrder(Node* object, int32_t order);
  static void SetSiblingIndex(Node* trans, Path child, int32_t index);
  static Node* GetChild(Node* trans, Path child) { return trans ? trans->Find(child) : nullptr; }
  static Node* GetBtn(Node* trans, Path child) { return GetChild(trans, child); }
  static Node* GetBtn(Node* trans, int32_t index) { return GetItem(trans, index); }
  static Node* GetList(Node* trans, Path child) { return GetChild(trans, child); }
  static Node* GetChildObj(Node* trans, Path child);
  static int32_t GetIndex(Node* object);  // the `parameter` of its UIEventListener
  static bool IsInt(std::string_view text);
  static UIBase* GetParentUI(Node* trans);
  static std::string GetHierarchyPath(Node* trans, int32_t depth = 0);  // below 1 with all ancestors

  // Lists.
  static Node* CreateItem(Node* parent, Node* itemTemplate, int32_t index);
  static Node* CreateItem(Node* parent, Node* itemTemplate, std::string_view name);
  static Node* GetItem(Node* parent, int32_t index);
  static Node* GetOrInstantChild(Node* parent, Path child, Node* itemTemplate);
  static void InitList(Node* parent) { ClearList(parent); }
  static void ClearList(Node* parent);  // hides
  static void DestoryList(Node* parent);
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
