#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "engine/values/Vectors.h"

// The numbers are also the statuses of the overlay's tiles.
enum class CellType : uint8_t { CantBuild, CanBuild, Valid, Invalid };

namespace Story {

// The cells that a building covers, from (x, y) on. It may reach outside the grid.
struct Footprint {
  int32_t x = 0, y = 0, width = 0, height = 0;

  static Footprint Around(Engine::Vector2 centre, int32_t xSize, int32_t ySize);
};

// The ground's cells, and who stands on which. A holder's cells are remembered, so that it frees the same ones wherever
// it has moved since, and a cell is free only when nobody holds it. The index of the cell (x, y) is x + y * width.
class BuildGrid {
 public:
  void Resize(int32_t width, int32_t height);  // all cells are free then
  void Clear();                                // forgets the holders too
  int32_t Width() const { return m_width; }
  int32_t Height() const { return m_height; }
  int32_t CellCount() const { return m_width * m_height; }

  CellType At(int32_t index) const { return m_cells[index]; }
  std::optional<CellType> At(int32_t x, int32_t y) const;          // nothing outside
  std::vector<int32_t> CellsOf(const Footprint& footprint) const;  // those inside
  bool CanBuild(const Footprint& footprint) const;
  std::optional<Footprint> FindFreeNear(const Footprint& footprint) const;  // the place itself, if it is free
  bool HasRoomFor(const Footprint& footprint) const;                        // anywhere

  void Hold(int32_t holder, const Footprint& footprint);
  void Release(int32_t holder);
  void Forget(int32_t holder);  // leaves the cells as they are

  // The edit mode's view, which ignores the holders: a cell under a second building shows Invalid.
  void MarkAllFree();
  void MarkCovered(const Footprint& footprint);

 private:
  struct Holding {
    int32_t holder;
    Footprint footprint;
  };

  void Fill(const Footprint& footprint, CellType type);

  int32_t m_width = 0, m_height = 0;
  std::vector<CellType> m_cells;
  std::vector<Holding> m_holdings;
};

}  // namespace Story
