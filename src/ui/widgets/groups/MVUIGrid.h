#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "ui/widgets/MVUIEditorInterface.h"
#include "ui/widgets/MissingPart.h"
#include "ui/widgets/groups/GridColumns.h"
#include "ui/widgets/list/ItemCallbacks.h"
#include "ui/widgets/list/ItemTemplates.h"
#include "ui/widgets/list/ListedItems.h"
#include "ui/widgets/list/OperationQueue.h"

// A table. The first column has its own share of the width and the others share the rest; each row is as tall as its
// tallest cell and shows one of four backgrounds. Each refresh builds all rows anew from the pending items, a cell
// each.
//
//   grid_root/item_pool          holds the templates: those of the items, and
//     grid_list_item             a row
//       cell_content/cell_item_content, cell_content/cell_line_content
//       row_bg_status            optional: header_bg, highlight_bg, normal_bg, dark_bg
//     row_line_item, cell_item, cell_line
class MVUIGrid final : public Engine::Component, public MVUIEditorInterface {
 public:
  using SetItemFunc = Widgets::SetItemFunc;
  // Fits a filled item to its column. Without one, its texts wrap within the column.
  using AdaptItemFunc = Engine::Callback<void(Engine::Node*, int32_t columnWidth)>;

  static void Describe(Engine::TypeInfo<MVUIGrid>& type);

  std::string m_col_style = "1:2";  // the first column's share
  // No row is lower than this.
  int32_t minRowHeight = 26;
  // The free space above and below the content of a row.
  int32_t rowVerticalPadding = 0;
  // Holds the rows.
  Engine::Ref<Engine::Node> objPanel;
  // The number of columns of the last refresh.
  int32_t columnNum = 0;
  // The index of the highlighted row, from 0; -1 is none.
  int32_t HighlightRow() const { return m_highlightRow; }

  // Adds a cell for each value, to be shown by the next UpdateView, row after row. `onSetItem(node, value, index)`
  // fills each cell, with an index from 0 that counts all cells; `onAdaptItem(node, columnWidth)` fits it to its
  // column. Without that its texts wrap within the column.
  void AddItems(std::string name, std::vector<Engine::Value> data_list, SetItemFunc onSetItem,
                AdaptItemFunc onAdaptItem);
  // Registers a function that fills cells, called with (node, index, index), and returns its id for the operations with
  // ByIndex in their names. The index begins at 0 and counts all cells. Register it once and not at each refresh.
  int32_t AddSetItemFunc(SetItemFunc func) { return m_setItemList.Add(std::move(func)); }
  // Registers a function that fits a cell to its column, called with (node, columnWidth), and returns its id.
  int32_t AddAdaptItemFunc(AdaptItemFunc func) { return m_adaptItemList.Add(std::move(func)); }
  // Adds cells of several templates, to be shown by the next UpdateView: so many of each, one after the other.
  void AddItemsByIndex(std::vector<std::string> itemNameList, std::vector<int32_t> numList, int32_t setItemFuncId,
                       std::vector<int32_t> adaptItemFuncIdList);
  // Adds `num` cells of one template, to be shown by the next UpdateView. The ids are those of AddSetItemFunc and
  // AddAdaptItemFunc; -1 lets texts wrap within their column.
  void AddItemsByIndexOneType(std::string itemName, int32_t num, int32_t setItemFuncId, int32_t adaptItemFuncId);
  // Builds the table anew from the cells that were added since the last call. `highlightRow` is an index from 0; -1
  // highlights none. Without a column, or with a column style that is no fraction, it logs an error and changes
  // nothing.
  void UpdateView(int32_t colNum, int32_t highlightRow);

  static void OnAdaptItemDefault(Engine::Node& trans, int32_t columnWidth);
  // What an editor shows in a preview of the table.
  void SetEditorValue(int32_t rowNum, int32_t highlight_row);
  static void EditorSetItem(Engine::Node& trans, const Engine::Value& data, int32_t idx);  // its texts show the data

  void OnCreated() override;

 private:
  struct Item {
    std::string itemName;
    Engine::Value data;
    SetItemFunc onSetItem;
    AdaptItemFunc onAdapt;
    Engine::Ref<Engine::Node> trans = {};
  };
  struct Row {
    Engine::Ref<Engine::Node> node;
    std::vector<Engine::Ref<Engine::Node>> cells;
  };

  bool CalCulateColumnWidth(int32_t columns);
  bool InitPool();
  void Rebuild();
  static Widgets::ListedItems Listed(std::vector<Item>& items);
  void RecycleRows();
  void Recycle(Engine::Node& node);
  Engine::Node* Take(const std::string& name, Engine::Node* parent);
  Row CreateRow(int32_t columns);
  void FillCell(Engine::Node* cell, Item& item, int32_t index, int32_t width);
  void AdjustCellSize(Engine::Node& row, int32_t rowIndex) const;

  int32_t m_highlightRow = -1, m_editorRowNum = 0;
  Widgets::GridColumns m_columns;
  std::vector<Item> m_itemDataList, m_curItemList;  // pending and shown
  Widgets::ItemTemplates m_templates{"[MVUIGrid]"};
  Widgets::CallbacksById<SetItemFunc> m_setItemList;
  Widgets::CallbacksById<AdaptItemFunc> m_adaptItemList;
  Widgets::OperationQueue m_operations{*this};
  Widgets::MissingPart m_missing;
};
