#pragma once

#include <cstdint>
#include <vector>

#include "engine/canvas/Layout.h"
#include "engine/values/TypeInfoFwd.h"
#include "engine/values/Vectors.h"

namespace Engine {

// Base of the components that place the children of their node, in their order, from the top left corner. Hidden
// children take no room.
class LayoutGroup : public LayoutComponent, public LayoutSource {
 public:
  static void Describe(TypeInfo<LayoutGroup>& type);

  Vector4 Padding() const { return m_padding; }  // left, bottom, right, top
  void SetPadding(Vector4 padding);
  Vector2 Spacing() const { return m_spacing; }
  void SetSpacing(Vector2 spacing);

  bool ArrangesChildren() const override { return true; }
  // Whether a group gives the node its size. What the node itself makes of its content then doesn't count, or the two
  // would resize it for ever.
  static bool GivesSizeTo(const Node& node);

 protected:
  virtual bool SizesChildren() const { return false; }
  static bool Places(const Node& child);
  std::vector<NodeRectangle*> PlacedChildren() const;
  // Positions a child by its upper left corner, measured from that of the area inside the padding, y downwards.
  void Place(NodeRectangle& child, Vector2 corner) const;

  Vector4 m_padding;
  Vector2 m_spacing;
};

// Lays children out in cells of one size, row by row.
class GridLayout final : public LayoutGroup {
 public:
  static void Describe(TypeInfo<GridLayout>& type);

  Vector2 CellSize() const { return m_cellSize; }
  void SetCellSize(Vector2 size);
  int32_t Columns() const { return m_columns; }  // 0 is as many as fit
  void SetColumns(int32_t columns);

  void Arrange(Axis axis) override;
  LayoutWish WishFor(Axis axis) override;

 protected:
  bool SizesChildren() const override { return true; }

 private:
  int32_t FittingColumns() const;

  Vector2 m_cellSize{100, 100};
  int32_t m_columns = 0;
};

// Lays children out in a row or a column, each at its own size.
class LineLayout final : public LayoutGroup {
 public:
  static void Describe(TypeInfo<LineLayout>& type);

  bool IsVertical() const { return m_isVertical; }
  void SetVertical(bool vertical);

  void Arrange(Axis axis) override;
  LayoutWish WishFor(Axis axis) override;

 private:
  bool m_isVertical = false;
};

}  // namespace Engine
