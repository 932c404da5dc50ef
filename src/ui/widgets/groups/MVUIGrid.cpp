/*
 * Lays out queued items as a table, filling rows from left to right. AddItems and its index
 * variants append to m_itemDataList, and UpdateView checks the columns and templates before
 * Rebuild takes over that list. Rebuild returns the old rows to the pool, makes and fills new
 * ones, and sets their heights once the contents are laid out. Changes to the list run through
 * m_operations, as do the item callbacks. Items therefore have to be added before UpdateView, and
 * anew for each rebuild.
 */
#include "ui/widgets/groups/MVUIGrid.h"

#include <algorithm>

#include "base/runtime/GameMistakes.h"
#include "core/text/Parameters.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Layout.h"
#include "engine/scene/NodeRectangle.h"
#include "engine/scene/Scene.h"
#include "engine/text/Text.h"
#include "engine/values/Format.h"
#include "engine/values/Numbers.h"
#include "ui/root/paths/Subtree.h"
#include "ui/widgets/layout/MVUILayout.h"
#include "ui/widgets/layout/MVUIUtils.h"
#include "ui/widgets/layout/Sizing.h"
#include "ui/widgets/list/HeldRows.h"

using Engine::Node;
using Engine::Value;

namespace {

// These names are the keys of the templates. RecycleRows also looks for the two row names in the
// children of the panel to tell what to give back.
constexpr const char* ITEM_ROW = "grid_list_item";
constexpr const char* ITEM_ROW_LINE = "row_line_item";
constexpr const char* ITEM_CELL = "cell_item";
constexpr const char* ITEM_CELL_LINE = "cell_line";
constexpr std::string_view kGridPoolPath = "grid_root/item_pool";
constexpr std::string_view kCellsPath = "cell_content/cell_item_content";
constexpr std::string_view kCellLinesPath = "cell_content/cell_line_content";
constexpr Engine::Vector3 kFlatScale{1, 1, 0};

// A copy, so that the walk may take them away.
std::vector<Engine::Ref<Node>> ChildrenLastFirst(const Node* parent) {
  // A path that was not found counts as an empty list, so callers can pass the result of Find
  // directly.
  if (!parent) return {};
  return {parent->Children().rbegin(), parent->Children().rend()};
}

std::string_view BackgroundOfRow(int32_t rowIndex, int32_t highlightRow) {
  // The highlight is tested first, so a highlightRow of 0 replaces the header's look. Below the
  // header, rows 1 and 3 are normal and row 2 is dark.
  if (rowIndex == highlightRow) return "highlight_bg";
  if (rowIndex == 0) return "header_bg";
  return rowIndex % 2 == 1 ? "normal_bg" : "dark_bg";
}

}  // namespace

void MVUIGrid::OnCreated() {
  if (MVUILayout* layout = GetNode().Get<MVUILayout>()) layout->ignoreChild = true;
}

void MVUIGrid::AddItems(std::string name, std::vector<Value> data_list, SetItemFunc onSetItem,
                        AdaptItemFunc onAdaptItem) {
  // The lambda owns its copies of the arguments, so it does not depend on the caller's data.
  m_operations.Run([=, this, data_list = std::move(data_list)] {
    for (const Value& data : data_list) m_itemDataList.push_back({name, data, onSetItem, onAdaptItem});
  });
}

void MVUIGrid::AddItemsByIndex(std::vector<std::string> itemNameList, std::vector<int32_t> numList,
                               int32_t setItemFuncId, std::vector<int32_t> adaptItemFuncIdList) {
  const size_t count = Widgets::CommonLength({{"itemNameList", itemNameList.size()},
                                              {"numList", numList.size()},
                                              {"adaptItemFuncIdList", adaptItemFuncIdList.size()}});
  for (size_t i = 0; i < count; ++i) {
    // Entry i of the three lists describes one kind of item, while the set function is shared by
    // all kinds.
    AddItemsByIndexOneType(itemNameList[i], numList[i], setItemFuncId, adaptItemFuncIdList[i]);
  }
}

void MVUIGrid::AddItemsByIndexOneType(std::string itemName, int32_t num, int32_t setItemFuncId,
                                      int32_t adaptItemFuncId) {
  // The ids are resolved in the capture, when the call is made, so a later change of the function
  // lists does not affect this operation.
  m_operations.Run(
      [=, this, onSetItem = m_setItemList.Get(setItemFuncId), onAdapt = m_adaptItemList.Get(adaptItemFuncId)] {
        Widgets::CheckItemCount(m_itemDataList.size(), num);
        for (int32_t i = 0; i < num; ++i) {
          // The data is the item's position in the whole list. After 3 queued items, the next two
          // get 3 and 4.
          m_itemDataList.push_back({itemName, static_cast<int32_t>(m_itemDataList.size()), onSetItem, onAdapt});
        }
      });
}

void MVUIGrid::UpdateView(int32_t colNum, int32_t highlightRow) {
  Widgets::CheckItemCount(0, colNum);
  m_operations.Run([=, this] {
    // On failure columnNum and the highlight keep their values, the present rows stay, and the
    // queued items wait for the next call.
    if (!CalCulateColumnWidth(colNum) || !InitPool()) return;
    columnNum = colNum;
    m_highlightRow = highlightRow;
    Rebuild();
  });
}

bool MVUIGrid::CalCulateColumnWidth(int32_t columns) {
  const auto widths =
      Widgets::GridColumns::Of(m_col_style, Engine::ToInteger(MVUIUtils::GetSize(&GetNode()).x), columns);
  // GridColumns::Of accepts a count of 0, so it is refused here; Rebuild takes a remainder by this
  // number.
  if (columns < 1 || !widths) {
    LogMistake(Engine::Format("[MVUIGrid] \"{0}\" cannot have {1} columns of the style \"{2}\".", DisplayName(),
                              columns, m_col_style));
    return false;
  }
  m_columns = *widths;
  return true;
}

bool MVUIGrid::InitPool() {
  Node* pool = GetNode().Find(kGridPoolPath);
  if (!m_missing.Check(objPanel, *this, "objPanel") || !m_missing.Check(pool, *this, kGridPoolPath)) return false;
  if (!m_templates.IsReady()) {
    for (const std::string_view holder : {kCellsPath, kCellLinesPath}) {
      const std::string path = std::string(ITEM_ROW).append("/").append(holder);
      if (!m_missing.Check(pool->Find(path), *this, path)) return false;
    }
    UiRoot::ForEachChild(*pool, [](const Node& child) {
      // CreateRow places the cells from the column widths, so the cell template must lose its own
      // layout before rows are made from it.
      if (child.Name() == ITEM_CELL) Engine::DestroyNow(child.Get<MVUILayout>());
    });
    m_templates.Init(*pool, false);
  }
  pool->SetActive(false);
  return true;
}

void MVUIGrid::Rebuild() {
  // Compares the old list with the new one, so it has to be built before the exchange below
  // overwrites the old.
  const Widgets::HeldRows heldRows(Listed(m_curItemList), Listed(m_itemDataList), m_operations);
  m_curItemList = std::exchange(m_itemDataList, {});
  // The rows go to the pool without them.
  for (const int32_t index : heldRows.Indices()) {
    // The indices apply to the new list, which m_curItemList holds since the exchange.
    if (Node* cell = m_curItemList[index].trans) cell->SetParent(&GetNode(), false);
  }
  RecycleRows();
  m_templates.BeginRefresh(false);
  const int32_t columns = columnNum;  // callbacks can write the field
  std::vector<Row> rows;
  for (int32_t i = 0; i < std::ssize(m_curItemList); ++i) {
    const int32_t column = i % columns;
    // With 7 items and 3 columns, rows begin at items 0, 3 and 6, and item 5 goes to column 2 of
    // the second row. The last row still gets 3 cells.
    if (column == 0) rows.push_back(CreateRow(columns));
    FillCell(rows.back().cells[column], m_curItemList[i], i, m_columns.Width(column));
  }
  const auto refill = [&](int32_t i) {
    // The rows exist by now, so the item is filled again in the cell that already holds it.
    FillCell(m_curItemList[i].trans->Parent(), m_curItemList[i], i, m_columns.Width(i % columns));
  };
  heldRows.Settle(Listed(m_curItemList), refill, m_operations);
  // AdjustCellSize measures the contents, so pending canvas and layout changes have to be applied
  // first. The panel's own layout follows, once the row heights are known.
  Engine::Canvas::UpdateAll();
  Engine::Layout::UpdateHidden(*objPanel);
  for (int32_t i = 0; i < std::ssize(rows); ++i) {
    if (rows[i].node) AdjustCellSize(*rows[i].node, i);
  }
  if (MVUILayout* layout = objPanel->Get<MVUILayout>()) layout->UpdateView();
  for (const Item& item : m_curItemList) {
    if (Widgets::IsHeld(item.trans)) Widgets::KeepHold(*item.trans);
  }
}

Widgets::ListedItems MVUIGrid::Listed(std::vector<Item>& items) {
  // The function refers to the vector itself, not to a copy, so it must not outlive it and reads
  // whatever the vector holds when called.
  return {static_cast<int32_t>(items.size()), [&items](int32_t index) {
            Item& item = items[index];
            return Widgets::ListedItem{item.itemName, {}, &item.data, &item.trans};
          }};
}

void MVUIGrid::RecycleRows() {
  for (Node* child : ChildrenLastFirst(objPanel)) {
    if (!child) continue;
    const bool isRow = child->Name().find(ITEM_ROW) != std::string::npos;
    if (isRow) {
      // Emptied from the inside out: lines, the content of a cell, the cell, then the row.
      // Otherwise a row would enter the pool with its old cells still in it.
      for (Node* line : ChildrenLastFirst(child->Find(kCellLinesPath))) Recycle(*line);
      for (Node* cell : ChildrenLastFirst(child->Find(kCellsPath))) {
        if (cell->ChildCount() > 0) Recycle(*cell->Child(0));
        Recycle(*cell);
      }
    }
    if (isRow || child->Name().find(ITEM_ROW_LINE) != std::string::npos) {
      Recycle(*child);
    } else {
      Engine::DestroyNow(child);
    }
  }
}

void MVUIGrid::Recycle(Node& node) {
  // Cells carry their column as a parameter in the name, which has to come off to get the
  // template's key.
  m_templates.GiveBack(MVUIUtils::RemoveParam(node.Name()), node);
}

Node* MVUIGrid::Take(const std::string& name, Node* parent) {
  // Gives null when the parent or the template is absent, so callers check the result.
  const Engine::Ref<Node> node = parent && m_templates.Find(name, {}) ? m_templates.Take(name) : nullptr;
  if (node) node->SetParent(parent, false);
  return node;
}

MVUIGrid::Row MVUIGrid::CreateRow(int32_t columns) {
  // The cells are sized even when the row's node is missing, so Rebuild can index them by column
  // and finds null there.
  Row row{Take(ITEM_ROW, objPanel), std::vector<Engine::Ref<Node>>(columns)};
  if (!row.node) return row;
  row.node->SetLocalScale(kFlatScale);
  row.node->SetLocalPosition({});
  if (Node* line = Take(ITEM_ROW_LINE, objPanel)) {
    line->SetLocalScale(kFlatScale);
    line->Rect()->SetSizeDelta({static_cast<float>(m_columns.rowWidth), line->Rect()->Size().y});
  }
  for (int32_t i = 0; i < columns; ++i) {
    if (Node* cell = row.cells[i] = Take(ITEM_CELL, row.node->Find(kCellsPath))) {
      cell->SetName(AddParam(i) + ITEM_CELL);
      cell->Rect()->SetSizeDelta({});
      // In a row of 400 with a first column of 100 and others of 100, the first two centres are
      // -150 and -50.
      cell->Rect()->SetAnchoredPosition({static_cast<float>(m_columns.Centre(i)), 0});
    }
    const auto right = static_cast<float>(m_columns.RightEdge(i));
    // Lines stand between columns, so 4 columns get 3 lines and the last right edge stays bare.
    if (i + 1 < columns) MVUIUtils::SetLocalPos(Take(ITEM_CELL_LINE, row.node->Find(kCellLinesPath)), {right, 0});
  }
  return row;
}

void MVUIGrid::FillCell(Node* cell, Item& item, int32_t index, int32_t width) {
  if (item.trans && cell) {
    // Recycle finds the template by the node's name, so a node that is kept gets the name of its
    // new item.
    item.trans->SetName(item.itemName);
    item.trans->SetParent(cell, false);
  } else {
    item.trans = Take(item.itemName, cell);
  }
  const Engine::Ref<Node> node = item.trans;
  if (!node) return;
  node->Rect()->SetAnchoredPosition({});
  node->SetLocalScale(kFlatScale);
  m_operations.Call(item.onSetItem, node.Get(), item.data, index);
  // The callback may have destroyed the node, so the reference is tested again before it is used.
  if (!node) return;
  if (item.onAdapt) {
    m_operations.Call(item.onAdapt, node.Get(), width);
  } else {
    OnAdaptItemDefault(*node, width);
  }
  MVUILayout::UpdateView(node);
}

void MVUIGrid::AdjustCellSize(Node& row, int32_t rowIndex) const {
  const int32_t cells = Engine::ToInteger(MVUIUtils::CalculateRelativeBounds(row.Find(kCellsPath)).Size().y);
  const int32_t height = std::max(cells + 2 * rowVerticalPadding, minRowHeight);
  // An odd height is raised by one: contents of 41 with a padding of 5 make 51, which becomes 52
  // if the minimum is lower.
  const Engine::Vector2 size{static_cast<float>(m_columns.rowWidth), static_cast<float>(height + (height & 1))};
  MVUIUtils::SetSize(&row, size);
  if (const Node* lines = row.Find(kCellLinesPath)) {
    UiRoot::ForEach<Engine::Image>(*lines, UiRoot::Scope::Measured, [&](auto& line) { line.Rect().SetHeight(size.y); });
  }
  const Node* backgrounds = row.Find("row_bg_status");
  if (!backgrounds) return;
  UiRoot::ForEachChild(*backgrounds, [&](Node& background) {
    // The background whose name fits the row is sized and shown, and its siblings are hidden.
    const bool isChosen = background.Name() == BackgroundOfRow(rowIndex, m_highlightRow);
    if (isChosen) MVUIUtils::SetSize(&background, size);
    background.SetActive(isChosen);
  });
}

void MVUIGrid::OnAdaptItemDefault(Node& trans, int32_t columnWidth) {
  UiRoot::ForEach<Engine::Text>(trans, UiRoot::Scope::Measured, [&](Engine::Text& text) {
    text.SetHorizontal(Engine::HorizontalOverflow::Wrap);
    text.SetVertical(Engine::VerticalOverflow::Overflow);
    if (auto* autoSize = text.GetNode().Get<MVUITextAutoSize>()) autoSize->Init();
    // A column of 200 leaves the text 180. The width is fixed and the text may overflow downwards,
    // so long text adds to the measured row height.
    text.Rect().SetWidth(static_cast<float>(columnWidth) * 0.9f);
  });
}

void MVUIGrid::SetEditorValue(int32_t rowNum, int32_t highlight_row) {
  m_editorRowNum = rowNum;
  // UpdateView writes the same field, so its highlight replaces this one.
  m_highlightRow = highlight_row;
}

void MVUIGrid::EditorSetItem(Node& trans, const Value& data, int32_t) {
  // Each text in the item shows the same data; the index is not used.
  UiRoot::ForEach<Engine::Text>(trans, UiRoot::Scope::Measured, [&](Engine::Text& text) { text.SetText(data.Text()); });
}
