#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "ui/widgets/IMoveActive.h"
#include "ui/widgets/MVUIEditorInterface.h"
#include "ui/widgets/MissingPart.h"
#include "ui/widgets/list/ItemCallbacks.h"
#include "ui/widgets/list/ItemTemplates.h"
#include "ui/widgets/list/ListedItems.h"
#include "ui/widgets/list/OperationQueue.h"

// A short list in which every item has a node. Each refresh gives all nodes back to the pool and builds the list anew
// from the pending items; the panel's own layout arranges them. Templates are the children that the panel has at first.
class MVUIList final : public Engine::Component, public IMoveActive, public MVUIEditorInterface {
 public:
  using SetItemFunc = Widgets::SetItemFunc;

  static void Describe(Engine::TypeInfo<MVUIList>& type);

  // Holds the items, and at first the templates. Its layout arranges them.
  Engine::Ref<Engine::Node> objectPanel;
  bool autoShrinkWidth = false;  // the panel takes the width of its items
  float originWidth = 0;         // with `autoShrinkWidth`, the width at which the items wrap
  std::string itemPrefix;        // of the templates that are loaded on demand
  // What an editor shows in a preview of the list.
  std::vector<EditorItem> editorItemList;

  // Adds an item for each value, to be shown by the next UpdateView. `itemName` is a template below the panel;
  // `onInitItem(node, value, index)` fills each item, with an index from 0.
  void AddItems(std::string itemName, std::vector<Engine::Value> dataList, SetItemFunc onInitItem);
  // Registers a function that fills items, called with (node, index, index), and returns its id for the operations with
  // ByIndex in their names. The index begins at 0. Register it once and not at each refresh.
  int32_t AddSetItemFunc(SetItemFunc func) { return m_setItemList.Add(std::move(func)); }
  // Adds items of several templates, to be shown by the next UpdateView: so many of each, one after the other.
  void AddItemsByIndex(std::vector<std::string> itemNameList, std::vector<int32_t> numList, int32_t setItemFuncId);
  // Adds `num` items of one template, to be shown by the next UpdateView. `setItemFuncId` is the id from
  // AddSetItemFunc, which fills them.
  void AddItemsByIndexOneType(std::string itemName, int32_t num, int32_t setItemFuncId);
  // Adds the items that are shown now, so that the next UpdateView keeps them. Call it before you add more.
  void RestoreItem();
  // Shows the items that were added since the last call, in place of those before.
  void UpdateView();

  // The items of a preview in an editor: "1:3,2" is three of the first template and one of the second.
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

  static Widgets::ListedItems Listed(std::vector<ItemData>& items);
  bool HasPanel();
  void Rebuild();
  void FillItem(int32_t index);
  void RecycleItem();
  void ShrinkPanel();

  std::vector<ItemData> m_itemDataList, m_curItemList;  // pending and shown
  Widgets::ItemTemplates m_templates{"[MVUIList]"};
  Widgets::CallbacksById<SetItemFunc> m_setItemList;
  Widgets::OperationQueue m_operations{*this};
  Widgets::MissingPart m_missing;
};
