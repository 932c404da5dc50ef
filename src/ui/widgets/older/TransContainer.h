#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/values/Callback.h"
#include "engine/values/Dictionary.h"
#include "engine/values/TypeInfoFwd.h"

namespace Engine {
class InputField;
class Node;
}  // namespace Engine

// A node as native windows use it. Getters read the first fitting component at or below the node, hidden ones too. A
// wrapper whose node is missing reads as empty and changes nothing.
class UITransform {
 public:
  static void Describe(Engine::TypeInfo<UITransform>& type);
  explicit UITransform(Engine::Node* trans);

  // The node is missing or was destroyed.
  bool IsNULL() const;
  // The nearest node of that name, this one included; null when there is none.
  std::shared_ptr<UITransform> operator[](std::string_view name) const;

  // The node itself.
  Engine::Node* transform() const;
  Engine::Node* rectTransform() const;  // null unless the node has a rectangle
  // Setting it moves the node to the new parent's origin.
  Engine::Node* parent() const;
  void SetParent(Engine::Node* parent);
  // Whether the node itself is switched on. True shows all below it, too.
  bool active() const;
  void SetActive(bool active);
  // Setting it reaches all nodes below.
  int32_t layer() const;
  void SetLayer(int32_t layer);

  // The text of the first canvas text at or below the node.
  std::string text() const;
  void SetText(const std::string& text);
  // From 0 to 1.
  float sliderValue() const;
  void SetSliderValue(float value);
  // nil without an input field.
  Engine::InputField* input() const;

  // Widgets of the older kit, and renderers. The setters reach all of them below the node.
  void AddInputChange(Engine::Callback<void()> callback);
  int32_t depth() const;
  // Also sets the sorting order.
  void SetDepth(int32_t depth);
  // Of the first renderer at or below the node. Setting it reaches all of them, and the older kit's panels.
  int32_t sortingOrder() const;
  void SetSortingOrder(int32_t order);
  // Of the older kit's panels.
  int32_t PanelSortingLayerID() const;
  void SetPanelSortingLayerID(int32_t id);
  // Of the first renderer at or below the node. Setting it reaches all of them, and the older kit's panels.
  int32_t sortingLayerID() const;
  void SetSortingLayerID(int32_t id);
  // Plays the node's KitPlayTween forwards or backwards, and calls the function at its end. Without one nothing
  // happens, and the function is not called.
  void PlayTween(bool dir, Engine::Callback<void()> callback = {});

 private:
  template <class T>
  T* First() const;
  template <class T>
  std::vector<T*> All() const;

  Engine::Ref<Engine::Node> m_trans;
};

// The nodes of a window by their names. A window prepares the names that it uses, and then finds its nodes by them.
//
//   m_nodes["title"]->SetText("Loading");
class TransContainer {
 public:
  static void Describe(Engine::TypeInfo<TransContainer>& type);
  explicit TransContainer(Engine::Node* root = nullptr);

  void Init(Engine::Node* root, const std::vector<std::string>& need_names);
  // Remembers the nearest node of each name. A name that is known keeps its wrapper.
  void Prepare(const std::vector<std::string>& need_names) { GetAllTrans(need_names); }
  void GetAllTrans(const std::vector<std::string>& need_names);

  // A name that was not prepared is searched each time, and wraps nothing when no node has it. Null for the empty name.
  std::shared_ptr<UITransform> GetTrans(std::string_view name) const;
  std::shared_ptr<UITransform> operator[](std::string_view name) const { return GetTrans(name); }
  std::shared_ptr<UITransform> Wrap(Engine::Node* node) const;  // null for no node
  std::shared_ptr<UITransform> operator[](Engine::Node* node) const { return Wrap(node); }

 private:
  Engine::Dictionary<std::string, std::shared_ptr<UITransform>> m_hash;
  Engine::Ref<Engine::Node> m_root;
};
