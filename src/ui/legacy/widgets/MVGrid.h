#pragma once

#include <string>

#include "engine/values/TypeInfoFwd.h"
#include "ui/legacy/widgets/PooledItems.h"
#include "ui/widgets/MissingPart.h"
#include "ui/widgets/groups/GridColumns.h"

// A table of the older kit. Each refresh builds all rows anew from the pending items, a cell each. A row is as tall as
// its tallest cell and shows one of four backgrounds.
//
//   m_grid_pool_root     holds the templates: those of the items, and
//     grid_list_item     a row
//       cell_content/cell_item_content, cell_content/cell_line_content
//       row_bg_status    optional, with an MVTabGroup: header_bg, highlight_bg, normal_bg, dark_bg
//     row_line_item, cell_item, cell_line
class MVGrid final : public Engine::Component {
 public:
  // Whether a cell's content is fitted by the table or by the caller. Only scripts use it: AddItems goes by its
  // `adapter`.
  enum class ADAPTER_TYPE : int32_t { DEFAULT, CUSTOM };
  // Fits a filled item to its column.
  using AdapterFunc = Engine::Callback<void(Engine::Node*, int32_t columnWidth)>;

  static constexpr std::string_view grid_row_item_name = "grid_list_item", grid_row_line_name = "row_line_item";

  static void Describe(Engine::TypeInfo<MVGrid>& type);

  Engine::Ref<Engine::Node> m_objects_panel_trans;  // holds the rows and their lines
  Engine::Ref<Engine::Node> m_grid_root_trans;      // the top of the containers that lay it out
  Engine::Ref<Engine::Node> m_grid_pool_root;
  // The number of columns.
  int32_t m_col_num = 0;
  bool m_interlace = false;  // only kept
  // The free space above a cell's content, and below it.
  int32_t m_cell_tb_padding = 0;
  // The least height of a row.
  int32_t m_row_min_height = 0;
  // The width of a row, which the columns share.
  int32_t m_row_width = 0;
  // The index of the highlighted row, from 0.
  int32_t m_highlight_row_idx = 0;
  std::string m_col_style;  // the first column's share: "1:4"
  // The highlighted row of an editor's preview, from 1.
  int32_t m_editor_rhl = 0;
  // The number of rows of an editor's preview.
  int32_t m_editor_row_num = 0;

  // Adds a cell for each value, to be shown by the next UpdateView. `name` is a template in the pool. `callback(node,
  // value, index)` fills the cell, with an index from 0 over all cells; then `adapter(node, columnWidth)` fits it to
  // its column. Without one its labels wrap there.
  void AddItems(std::string name, Legacy::ItemValues data_list, Widgets::SetItemFunc callback, AdapterFunc adapter);
  // With a style that is no fraction it logs an error and changes nothing. Without a column there are no rows.
  void UpdateView(int32_t col_num, int32_t highlight_row_idx);

  // What an editor shows in a preview of the table.
  void SetEditorItems(int32_t col_num, int32_t highlight_row, int32_t row_num);
  // Shows the preview.
  void UseEditorItems();

  static void ProcessCellDefaultStyle(Engine::Node& content, int32_t cell_width);  // its labels wrap within the column
  // The x of a cell's centre, or of the separator on its right. Cells count from 1.
  int32_t GetCellPositoin(int32_t cell_idx, bool is_separator) const;

 private:
  struct Item : Legacy::PooledItem {
    AdapterFunc m_adapter_func;
  };

  bool CalColsWidthByColstyle(int32_t columns);
  bool HasParts();
  void Rebuild();
  void Recollect();
  void Recycle(Engine::Node& node);
  Engine::Node* Take(std::string_view name, Engine::Node* parent, int32_t x = 0);
  Engine::Node* CreateRow(int32_t rowIndex, std::vector<Engine::Ref<Engine::Node>>& slots);
  void FillCell(Item& item, Engine::Node* slot, int32_t width);
  void StyleRow(Engine::Node& row, int32_t rowIndex) const;
  void LayOut();

  Legacy::PooledItems<Item> m_items{*this};
  Widgets::GridColumns m_columns;
  int32_t m_last_col_num = 0;
  Widgets::MissingPart m_missing;
};
