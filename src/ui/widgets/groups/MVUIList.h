#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "ui/widgets/IMoveActive.h"
#include "ui/widgets/MVUIEditorInterface.h"
#include "ui/widgets/MissingPart.h"
#include "ui/widgets/list/ItemCallbacks.h"
#include "ui/widgets/list/ItemTemplates.h"
#include "ui/widgets/list/OperationQueue.h"

// A short list in which every item has a node. Each refresh gives all nodes back to the pool and builds the list anew from
// the pending items; the panel's own layout arranges them. Templates are the children that the panel has at first.
class MVUIList final : public Engine::Component, public IMoveActive, public MVUIEditorInterface {
 public:
  using SetItemFunc = Widgets::SetItemFunc;

  static void Describe(Engine::TypeInfo<MVUIList>& type);

  Engine::Ref<Engine::Node> objectPanel;
  bool autoShrinkWidth = false;  // the panel takes the width of its items
  float originWidth = 0;         // at which their rows wrap
  std::string itemPrefix;        // of the templates that are loaded on demand
  std::vector<EditorItem> editorItemList;

  // Pending items. Those that are added by count have their position as their data.
  void AddItems(std::string itemName, std::vector<Engine::Value> dataList, SetItemFunc onInitItem);
  int32_t AddSetItemFunc(SetItemFunc func) { return m_setItemList.Add(std::move(func)); }
  void AddItemsByIndex(std::vector<std::string> itemNameList, std::vector<int32_t> numList, int32_t setItemFuncId);
  void AddItemsByIndexOneType(std::string itemName, int32_t num, int32_t setItemFuncId);
  void RestoreItem();  // the items of the last refresh become pending too
  void UpdateView();

  void SetEditorItems(std::string_view itemConfig);
  // A callback for previews: the tab groups of the node show one tab after the other, from item to item.
  static void EditorSetItemValue(Engine::Node& trans, const Engine::Value& data, int32_t idx);

  void OnCreated() override;

 private:
  struct ItemData {
    std::string itemName;
    Engine::Value data;
    SetItemFunc onInitItem;
    Engine::Ref<Engine::Node> trans = {};
  };

  bool HasPanel();
  void Rebuild();
  void RecycleItem();
  void ShrinkPanel();

  std::vector<ItemData> m_itemDataList, m_curItemList;  // pending and shown
  Widgets::ItemTemplates m_templates{"[MVUIList]"};
  Widgets::CallbacksById<SetItemFunc> m_setItemList;
  Widgets::OperationQueue m_operations{*this};
  Widgets::MissingPart m_missing;
};
