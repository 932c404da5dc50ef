#pragma once

#include <cstdint>
#include <vector>

namespace DynamicAtlas {

// "bottom" is the larger y. Each setter moves one edge and leaves the opposite one.
struct IntegerRectangle {
  int32_t x = 0, y = 0, width = 0, height = 0;
  int32_t id = 0;

  int32_t right() const { return x + width; }
  int32_t bottom() const { return y + height; }
  void SetLeft(int32_t left) { *this = {left, y, right() - left, height, id}; }
  void SetRight(int32_t newRight) { width = newRight - x; }
  void SetTop(int32_t top) { *this = {x, top, width, bottom() - top, id}; }
  void SetBottom(int32_t newBottom) { height = newBottom - y; }

  bool operator==(const IntegerRectangle&) const = default;
};

// Places rectangles in a fixed area, as far to the left as they fit, and takes them back.
//
// It keeps the free room as a list of the largest free rectangles, which overlap each other. Placing one cuts every
// free area that it touches into the pieces around it; returning one lets it and its neighbours grow into each other.
class RectanglePacker {
 public:
  RectanglePacker(int32_t width, int32_t height, int32_t padding) { Reset(width, height, padding); }
  void Reset(int32_t width, int32_t height, int32_t padding);

  // Queues a size for the next PackRectangles, which drops those that find no room and returns RectangleCount. The last
  // one queued is placed first; with `sort`, the widest.
  void InsertRectangle(int32_t width, int32_t height, int32_t id) { m_insertList.push_back({width, height, id}); }
  int32_t PackRectangles(bool sort = true);
  // Does nothing unless the rectangle is one of those that are placed.
  void ReturnArea(IntegerRectangle rect);

  // In the order of placing.
  int32_t RectangleCount() const { return static_cast<int32_t>(m_insertedRectangles.size()); }
  IntegerRectangle GetRectangle(int32_t index) const { return m_insertedRectangles.at(index); }
  int32_t GetRectangleId(int32_t index) const { return GetRectangle(index).id; }

  // How far rectangles have ever reached.
  int32_t PackedWidth() const { return m_packedWidth; }
  int32_t PackedHeight() const { return m_packedHeight; }
  int32_t Padding() const { return m_padding; }
  int64_t FilledArea() const { return m_curFillArea; }  // with the padding
  float GetFillRate() const;

 private:
  struct SortableSize {
    int32_t width, height, id;
  };
  using Areas = std::vector<IntegerRectangle>;

  void Place(const SortableSize& size);
  int32_t GetFreeAreaIndex(int32_t width, int32_t height) const;
  void GenerateNewFreeAreas(const IntegerRectangle& target);
  static void GenerateDividedAreas(const IntegerRectangle& divider, const IntegerRectangle& area, Areas& results);
  static void FilterSelfSubAreas(Areas& areas);
  IntegerRectangle WithPadding(IntegerRectangle rect) const;
  int32_t AddFreeArea(IntegerRectangle area);
  void ExpandRect(IntegerRectangle& area) const;
  void CombineRect(IntegerRectangle area);

  int32_t m_width = 0, m_height = 0, m_padding = 0;
  int32_t m_packedWidth = 0, m_packedHeight = 0;
  int64_t m_curFillArea = 0;
  std::vector<SortableSize> m_insertList;
  Areas m_insertedRectangles;
  Areas m_freeAreas;  // their ids tell them apart while the list changes
  int32_t m_lastFreeId = 0;
};

}  // namespace DynamicAtlas
