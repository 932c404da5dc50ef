#pragma once

#include <bitset>
#include <span>
#include <vector>

#include "engine/values/Vectors.h"
#include "worldmap/fog/LegaoGradual.h"

namespace WorldMap {

// A replacement rule. It fires on a hidden cell of a brick, when the bricks around look like the condition.
struct BrickRule {
  int32_t type = 0, relativeIndex = 0;
  Engine::IntVector2 relativeOffset;
  int32_t relativeDir = 0;
  std::vector<LegaoGradual> condition, result;
};

// The blocky edge of the fog around the city, from unlocked cells to pixels. Where a brick still hides an unlocked
// cell, rules replace it and its neighbours by other shapes. A pixel has the code of its former shape in red and green
// and that of the present one in blue and alpha, so that a shader can dissolve from one to the other.
class BrickLayer {
 public:
  using Point = Engine::IntVector2;

  static constexpr int32_t innerWidth = 75, innerHeight = 75;  // the area that can be unlocked, in cells
  static constexpr int32_t gridWidth = 24, gridHeight = 27;    // the layer in bricks
  static constexpr int32_t rectWidth = gridWidth * LegaoGradual::width, rectHeight = gridHeight * LegaoGradual::width;
  static constexpr int32_t rectStartX = 11, rectStartY = 23;  // where the area lies in the layer
  static constexpr int32_t offsetTextureWidth = rectWidth + 2, offsetTextureHeight = rectHeight + 2;

  static bool IsInArea(Point cell) { return cell.x >= 0 && cell.x < innerWidth && cell.y >= 0 && cell.y < innerHeight; }

  BrickLayer() { Reset(); }
  void SetRules(std::vector<BrickRule> rules) { m_rules = std::move(rules); }  // tried in this order
  void Reset();                                                                // the player's progress stays

  void Unlock(std::span<const Point> cells);  // of the area; others are passed over

  std::span<const Engine::Colour32> Pixels() const { return m_pixels; }
  const LegaoGradual& BrickAt(Point gridPos) const { return legaos[gridPos.y * gridWidth + gridPos.x]; }

  // How far the player has come. While the camp's area is the latest, the camp is drawn shifted.
  int32_t currentAreaID = 0;
  bool showCampOffset = false;

 private:
  void Record(std::span<const Point> cells);
  void RetireChanges();
  void ResolveCells();
  bool Resolve(Point cell);
  bool Matches(const LegaoGradual& brick, const BrickRule& rule, int32_t direction) const;
  void Apply(const LegaoGradual& brick);
  void Repaint();

  const LegaoGradual& BrickOver(Point cell) const;
  Engine::Colour32& PixelOf(Point cell) { return m_pixels[(cell.y + 1) * offsetTextureWidth + cell.x + 1]; }

  std::vector<BrickRule> m_rules;
  std::vector<LegaoGradual> legaos;
  std::bitset<innerWidth * innerHeight> fillRect;  // every cell that was unlocked
  std::vector<Point> visiChanges;                  // the layer's cells that the latest unlock changed, each once
  std::bitset<gridWidth * gridHeight> m_isBrickChanged;
  std::vector<Engine::Colour32> colorBufferCache;  // by cell of the layer
  std::vector<Engine::Colour32> m_pixels;
};

}  // namespace WorldMap
