/*
 * Builds a table of rows and cells from pooled nodes. AddItems queues cells; UpdateView checks the
 * parts and column widths, then Rebuild takes over the queue, returns the old nodes to the pool
 * and fills new rows in item order. Rows are styled after their cells are filled, since their
 * height follows the content, and the layout comes after that. HasParts has to succeed first,
 * because later steps use the root nodes unchecked.
 */
#include "ui/legacy/widgets/MVGrid.h"

#include <algorithm>
#include <array>

#include "base/runtime/GameMistakes.h"
#include "core/text/Parameters.h"
#include "engine/kit/KitBounds.h"
#include "engine/kit/KitLabel.h"
#include "engine/kit/KitPicture.h"
#include "engine/values/Format.h"
#include "engine/values/Numbers.h"
#include "ui/legacy/widgets/MVTabGroup.h"
#include "ui/root/paths/Subtree.h"
#include "ui/widgets/older/RenderContainer.h"
#include "ui/widgets/older/UpdateView.h"

using Engine::Node;
using Engine::Ref;

namespace {

constexpr std::string_view kSlotName = "cell_item", kSeparatorName = "cell_line";
constexpr std::string_view kSlotsPath = "cell_content/cell_item_content",
                           kSeparatorsPath = "cell_content/cell_line_content";
// The grid's own templates in the pool root. HasParts requires each of them, and UseEditorItems
// leaves them out when it looks for item templates.
constexpr std::array kGridFrameNames{MVGrid::grid_row_item_name, MVGrid::grid_row_line_name, kSlotName, kSeparatorName};

// Null if the row has no backgrounds, not this one, or no such widget on it; callers then skip it.
template <class Widget>
Widget* RowBackground(Node& row, std::string_view name) {
  Node* backgrounds = row.Find("row_bg_status");
  const Node* background = backgrounds ? backgrounds->Find(name) : nullptr;
  return background ? background->Get<Widget>() : nullptr;
}

}  // namespace

void MVGrid::AddItems(std::string name, Legacy::ItemValues data_list, Widgets::SetItemFunc callback,
                      AdapterFunc adapter) {
  m_items.Add(std::move(name), std::move(data_list), std::move(callback), {{}, std::move(adapter)});
}

void MVGrid::UpdateView(int32_t col_num, int32_t highlight_row_idx) {
  Widgets::CheckItemCount(0, col_num);
  m_items.operations.Run([=, this] {
    // The argument counts when it differs from the previous call's; otherwise m_col_num decides,
    // which may have been assigned since. After UpdateView(3), setting m_col_num to 4 and calling
    // UpdateView(3) again builds 4 columns, while UpdateView(5) builds 5.
    const int32_t columns = col_num != m_last_col_num ? col_num : m_col_num;
    // Both checks come before the fields below are written and the pending items taken over, so a
    // failure leaves the rows as they were.
    if (!HasParts() || !CalColsWidthByColstyle(columns)) return;
    m_highlight_row_idx = highlight_row_idx;
    m_col_num = columns;
    m_last_col_num = col_num;
    Rebuild();
  });
}

bool MVGrid::CalColsWidthByColstyle(int32_t columns) {
  const std::optional<Widgets::GridColumns> widths = Widgets::GridColumns::Of(m_col_style, m_row_width, columns);
  if (widths) {
    m_columns = *widths;
  } else {
    LogMistake(
        Engine::Format("MVGrid on \"{0}\": the column style \"{1}\" is no fraction.", DisplayName(), m_col_style));
  }
  return widths.has_value();
}

int32_t MVGrid::GetCellPositoin(int32_t cell_idx, bool is_separator) const {
  // Cells count from 1 here but from 0 in m_columns.
  return is_separator ? m_columns.RightEdge(cell_idx - 1) : Engine::ToInteger(m_columns.Centre(cell_idx - 1));
}

bool MVGrid::HasParts() {
  if (!m_missing.Check(m_objects_panel_trans, *this, "m_objects_panel_trans") ||
      !m_missing.Check(m_grid_root_trans, *this, "m_grid_root_trans") ||
      !m_missing.Check(m_grid_pool_root, *this, "m_grid_pool_root")) {
    return false;
  }
  m_items.EnsurePool(*m_grid_pool_root);
  for (const std::string_view name : kGridFrameNames) {
    if (!m_missing.Check(m_grid_pool_root->Find(name), *this, name)) return false;
  }
  // The loop above has found this template, so it needs no check.
  Node* row = m_grid_pool_root->Find(grid_row_item_name);
  return m_missing.Check(row->Find(kSlotsPath), *this, kSlotsPath) &&
         m_missing.Check(row->Find(kSeparatorsPath), *this, kSeparatorsPath);
}

void MVGrid::Rebuild() {
  m_items.TakeOverPending();
  // The rows go to the pool without the cells that the player holds.
  for (const Item& item : m_items.m_item_list) {
    // Directly under the grid's node they are out of reach of Recollect, which walks the rows in
    // m_objects_panel_trans.
    if (item.m_trans) item.m_trans->SetParent(&GetNode(), false);
  }
  Recollect();
  const int32_t columns = m_col_num;  // a callback may assign to the field
  std::vector<Ref<Node>> rows, slots;
  for (Item& item : m_items.m_item_list) {
    // Without columns there are no rows, and the remainder below is not calculated with 0.
    if (columns < 1) break;
    // With 3 columns, item 7 goes to column 1 of row 2. Column 0 opens a row and replaces the
    // slots, so the items have to come in index order.
    const int32_t column = item.m_idx % columns;
    if (column == 0) {
      slots.assign(columns, nullptr);
      rows.emplace_back(CreateRow(item.m_idx / columns, slots));
    }
    FillCell(item, slots[column], m_columns.Width(column));
  }
  m_items.SettleHolds([&](int32_t index) {
    Item& item = m_items.m_item_list[index];
    // The cell's present parent serves as its slot, so it is filled again where it is.
    FillCell(item, item.m_trans->Parent(), m_columns.Width(index % columns));
  });
  for (int32_t i = 0; i < std::ssize(rows); ++i) {
    // A row that the pool could not supply stays in the list as null, so that the others keep
    // their row numbers.
    if (rows[i]) StyleRow(*rows[i], i);
  }
  m_items.m_item_pool.SetOtherDeactive();
  LayOut();
  m_items.KeepHolds();

  // The highlight reaches over the lines above and below its row.
  if (m_highlight_row_idx < 0 || m_highlight_row_idx >= std::ssize(rows) || !rows[m_highlight_row_idx]) return;
  if (auto* highlight = RowBackground<Engine::KitSprite>(*rows[m_highlight_row_idx], "highlight_bg")) {
    // Does not add up over refreshes, since StyleRow sets the height anew each time.
    highlight->SetHeight(highlight->Height() + 2);
  }
}

void MVGrid::Recollect() {
  // Last to first, because the pool hands out last what came first: so each cell gets its own nodes back.
  const auto forEachLastFirst = [](const Node* holder, const auto& act) {
    if (!holder) return;
    // A copy, because Recycle moves the children to another parent during the walk.
    const std::vector<Ref<Node>> children(holder->Children().rbegin(), holder->Children().rend());
    for (Node* child : children) {
      if (child) act(*child);
    }
  };
  const auto recycle = [this](Node& node) { Recycle(node); };
  forEachLastFirst(m_objects_panel_trans, [&](Node& row) {
    // From the inside out: separators, cell contents and slots leave before their row, so the row
    // goes to the pool without them. The lines between rows have no such paths and are just
    // recycled.
    forEachLastFirst(row.Find(kSeparatorsPath), recycle);
    const Node* slots = row.Find(kSlotsPath);
    forEachLastFirst(slots, [&](const Node& slot) { forEachLastFirst(&slot, recycle); });
    forEachLastFirst(slots, recycle);
    Recycle(row);
  });
}

void MVGrid::Recycle(Node& node) {
  node.SetParent(m_grid_pool_root, false);
  node.SetActive(false);
  m_items.m_item_pool.AddItem(&node);
}

Node* MVGrid::Take(std::string_view name, Node* parent, int32_t x) {
  // Without a parent nothing is taken from the pool, so a missing holder in a row costs no node.
  Node* node = parent ? m_items.m_item_pool.GetItem(name) : nullptr;
  if (!node) return nullptr;
  node->SetParent(parent, false);
  node->SetLocalPosition({static_cast<float>(x), 0});
  return node;
}

Node* MVGrid::CreateRow(int32_t rowIndex, std::vector<Ref<Node>>& slots) {
  Node* row = Take(grid_row_item_name, m_objects_panel_trans);
  if (!row) return nullptr;
  // Rows and lines get their index at the end of the name, from 0; slots and separators get theirs
  // in front, from 1.
  row->SetName(row->Name() + AddParam(rowIndex));
  if (Node* line = Take(grid_row_line_name, m_objects_panel_trans)) line->SetName(line->Name() + AddParam(rowIndex));

  const auto takeNumbered = [&](std::string_view name, std::string_view path, int32_t cell, bool isSeparator) {
    Node* node = Take(name, row->Find(path), GetCellPositoin(cell, isSeparator));
    if (node) node->SetName(AddParam(cell) + node->Name());
    return node;
  };
  for (int32_t cell = 1; cell <= std::ssize(slots); ++cell) {
    slots[cell - 1] = takeNumbered(kSlotName, kSlotsPath, cell, false);
    // Separators stand between cells, so 3 columns have 2 of them.
    if (cell < std::ssize(slots)) takeNumbered(kSeparatorName, kSeparatorsPath, cell, true);
  }
  return row;
}

void MVGrid::FillCell(Item& item, Node* slot, int32_t width) {
  // A node the item already has moves to its new slot; otherwise one is taken from the pool, which
  // may fail and leave the item without a node.
  if (item.m_trans && slot) {
    item.m_trans->SetName(item.m_name);
    item.m_trans->SetParent(slot, false);
  } else {
    item.m_trans = Take(item.m_name, slot);
  }
  m_items.Fill(item);
  if (!item.m_trans) return;
  if (item.m_adapter_func) {
    // Runs after Fill, because the adapter fits content that is already there.
    m_items.operations.Call(item.m_adapter_func, item.m_trans.Get(), width);
  } else {
    ProcessCellDefaultStyle(*item.m_trans, width);
  }
}

void MVGrid::ProcessCellDefaultStyle(Node& content, int32_t cell_width) {
  UiRoot::ForEach<Engine::KitLabel>(content, UiRoot::Scope::Measured, [&](Engine::KitLabel& label) {
    label.SetOverflow(Engine::KitOverflow::ResizeHeight);
    // A tenth of the column stays free: a column of 200 gives labels of 180.
    label.SetWidth(Engine::ToInteger(cell_width * 0.9));
  });
}

void MVGrid::StyleRow(Node& row, int32_t rowIndex) const {
  Node* slots = row.Find(kSlotsPath);
  const float content = slots ? Engine::KitBounds::InOwnSpace(*slots).Size().y : 0;
  // A content height of 41.5 with a padding of 5 gives 42 + 10 = 52; with a least height of 60 the
  // row is 60 high.
  const int32_t height =
      std::max(Engine::ToInteger(Engine::RoundHalfEven(content)) + 2 * m_cell_tb_padding, m_row_min_height);
  if (const Node* separators = row.Find(kSeparatorsPath)) {
    UiRoot::ForEach<Engine::KitWidget>(*separators, UiRoot::Scope::Measured,
                                       [&](Engine::KitWidget& line) { line.SetHeight(height); });
  }
  for (const std::string_view name : {"dark_bg", "highlight_bg", "normal_bg", "header_bg"}) {
    if (auto* background = RowBackground<Engine::KitWidget>(row, name)) background->SetSize(m_row_width, height);
  }
  const Node* backgrounds = row.Find("row_bg_status");
  if (auto* tabs = backgrounds ? backgrounds->Get<MVTabGroup>() : nullptr) {
    // The highlight goes before the header. Otherwise row 0 is the header, row 1 normal, row 2
    // dark, row 3 normal and so on.
    tabs->Active(rowIndex == m_highlight_row_idx ? "highlight_bg"
                 : rowIndex == 0                 ? "header_bg"
                 : rowIndex % 2 == 1             ? "normal_bg"
                                                 : "dark_bg");
  }
}

void MVGrid::LayOut() {
  const auto* root = m_grid_root_trans->Get<RenderContainer>();
  if (!m_missing.Check(root, *this, "RenderContainer on its root")) return;
  Widgets::LayOutContainers(*m_grid_root_trans, true);
  auto* own = GetNode().Get<RenderContainer>();
  // The root's height is compared after its layout. If it is unchanged, the outer container is not
  // marked for another layout.
  if (!m_missing.Check(own, *this, "RenderContainer") || own->m_size.y == root->m_size.y) return;
  own->m_size.y = root->m_size.y;
  if (auto* outer = GetNode().Parent() ? GetNode().Parent()->Get<RenderContainer>() : nullptr) outer->m_is_dirty = true;
}

void MVGrid::SetEditorItems(int32_t col_num, int32_t highlight_row, int32_t row_num) {
  m_col_num = col_num;
  m_editor_rhl = highlight_row;
  m_editor_row_num = row_num;
}

void MVGrid::UseEditorItems() {
  if (!HasParts()) return;
  // Multiplied as doubles, because the product of two int32_t values could overflow.
  const int32_t count = m_col_num > 0 ? Engine::ToInteger(static_cast<double>(m_col_num) * m_editor_row_num) : 0;
  Widgets::CheckItemCount(0, count);
  std::vector<std::string> names;
  for (const Node* child : m_grid_pool_root->Children()) {
    // Whatever else lies in the pool root counts as an item template.
    if (std::ranges::find(kGridFrameNames, child->Name()) == kGridFrameNames.end()) names.push_back(child->Name());
  }
  // Keeps cells queued earlier out of the preview.
  m_items.ClearPending();
  // The templates take turns: 2 templates and 5 cells give 0, 1, 0, 1, 0. Without templates no
  // cell is added.
  for (int32_t i = 0; i < count && !names.empty(); ++i)
    AddItems(names[i % names.size()], Legacy::ItemValues(1), {}, {});
  // The preview counts rows from 1, so 0 becomes -1, for which Rebuild highlights nothing.
  UpdateView(m_col_num, m_editor_rhl - 1);
}
