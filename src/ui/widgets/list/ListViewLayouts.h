#pragma once

#include <cstdint>
#include <vector>

#include "engine/canvas/LayoutSource.h"
#include "engine/values/TypeInfoFwd.h"
#include "ui/widgets/list/MVUIListViewItem.h"

// The padding of a list view.
struct RectVector {
  float left = 0, right = 0, top = 0, bottom = 0;
  static void Describe(Engine::TypeInfo<RectVector>& type);
};

// Turns the sizes of a list's items into rectangles. It knows no nodes, and places the items strictly in order, each
// once, only as far as the list asks; so it can go on from the last one, and take back all from some index on.
class IListViewLayout {
 public:
  static void Describe(Engine::TypeInfo<IListViewLayout>& type);
  virtual ~IListViewLayout() = default;

  // The most items in a row; 0 or less is no limit. A ListViewHorizontalLayout ignores it. Each refresh of the list
  // sets it to the list's MaxColumn.
  int32_t maxColumn = 0;
  // The list's AutoShrinkWidth, as of its last refresh. Setting it here has no effect.
  bool autoShrinkWidth = false;
  // The width of the widest row so far.
  float MaxWidth() const { return m_maxWidthList.empty() ? 0 : m_maxWidthList.back().value; }

  void InitLayout(Engine::Vector2 panelSize, const RectVector& padding);
  // Reads the item's size and margin; writes the corner of its rectangle and its view range.
  void OnLayout(int32_t idx, MVUIListViewItem& item);
  // Forgets the items from idx on. Returns the last index that is still placed.
  int32_t SetDirtyFrom(int32_t idx, const Widgets::ListItems& itemList);
  // The size of the content: along the scroll axis that of the items that are placed so far, with the padding, and
  // across it that of the viewport.
  virtual Engine::Vector2 GetTotalSize() const = 0;

  // The window is the part of the layout space whose items have nodes.
  virtual int32_t GetFirstIdxForGen(const Engine::Rectangle& viewRect, const Widgets::ListItems& itemList) const = 0;
  bool IsItemBeforeRect(const Engine::Rectangle& viewRect, int32_t idx, const MVUIListViewItem& item) const;
  bool CheckVisibleItemEnd(const Engine::Rectangle& viewRect, int32_t idx, const MVUIListViewItem& item) const;
  float GetAvgItemViewRange(const Widgets::ListItems& itemList) const;  // of a row

 protected:
  virtual Engine::Axis ScrollAxis() const = 0;
  virtual int32_t RowCount() const = 0;
  virtual void Restart() = 0;
  virtual float Place(int32_t idx, MVUIListViewItem& item) = 0;  // returns the width that it reaches
  // Back to the state after the first `count` items; that is at least one.
  virtual void Rewind(int32_t count, const Widgets::ListItems& itemList) = 0;
  int32_t PlacedCount(const Widgets::ListItems& itemList) const;

  Engine::Vector2 m_panelSize;
  RectVector m_padding;
  int32_t m_calculatedIdx = -1;

 private:
  // The widest extent grew to `value` at this item.
  struct ExpandValue {
    int32_t fromIdx;
    float value;
  };

  void SetMaxWidth(int32_t idx, float value);
  void ClearMaxWidth(int32_t fromIdx);

  std::vector<ExpandValue> m_maxWidthList;
};

// Items left to right in rows, rows from the top down.
class ListViewFlowLayout final : public IListViewLayout {
 public:
  static void Describe(Engine::TypeInfo<ListViewFlowLayout>& type);

  Engine::Vector2 GetTotalSize() const override;
  int32_t GetFirstIdxForGen(const Engine::Rectangle& viewRect, const Widgets::ListItems& itemList) const override;

 private:
  struct LineBreakInfo {
    int32_t startItemIdx;
    float offset;  // the row's top
  };

  Engine::Axis ScrollAxis() const override { return Engine::Axis::Vertical; }
  int32_t RowCount() const override { return static_cast<int32_t>(m_lines.size()); }
  void Restart() override;
  float Place(int32_t idx, MVUIListViewItem& item) override;
  void Rewind(int32_t count, const Widgets::ListItems& itemList) override;

  std::vector<LineBreakInfo> m_lines;
  Engine::Vector2 m_curRowEnd;  // the right end of the last row, and the lowest bottom so far
};

// All items in one row.
class ListViewHorizontalLayout final : public IListViewLayout {
 public:
  static void Describe(Engine::TypeInfo<ListViewHorizontalLayout>& type);

  Engine::Vector2 GetTotalSize() const override { return {m_curEndPoint + m_padding.right, m_panelSize.y}; }
  int32_t GetFirstIdxForGen(const Engine::Rectangle& viewRect, const Widgets::ListItems& itemList) const override;

 private:
  Engine::Axis ScrollAxis() const override { return Engine::Axis::Horizontal; }
  int32_t RowCount() const override { return m_calculatedIdx + 1; }
  void Restart() override { m_curEndPoint = m_padding.left; }
  float Place(int32_t idx, MVUIListViewItem& item) override;
  void Rewind(int32_t count, const Widgets::ListItems& itemList) override;

  float m_curEndPoint = 0;
};
