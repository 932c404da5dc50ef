/*
 * Turns unlocked city cells into pixels that tell how the fog's edge looked before and after the
 * latest unlock. Unlock notes the new cells, settles the pixels of the previous change, lets rules
 * swap bricks until no open cell can be resolved any more, and then paints the swapped bricks. The
 * steps share visiChanges and m_isBrickChanged, which Apply fills and RetireChanges empties, so
 * their order matters. The bricks and colorBufferCache go by unshifted position; only m_pixels has
 * the margin and the camp's shift.
 */
#include "worldmap/fog/BrickLayer.h"

#include <algorithm>

namespace WorldMap {
namespace {

constexpr int32_t kCityAreaSide = 25;
constexpr int32_t areaIndexToId[3][3] = {{0, 1, 8}, {3, 2, 7}, {4, 5, 6}};  // by x, then y
constexpr int32_t kCampArea = 2, kLastRowBesideCamp = 20;

// By type. The two corner types get the same gradual offsets, and so do fogged and clear bricks,
// so this code is what tells them apart in a pixel: 71 from 72, and 60 from 71.
constexpr uint8_t kBrickCodeOfType[] = {71, 72, 71, 60, 71};
constexpr Engine::Colour32 kFoggedBrickPixel{255, 255, 255, kBrickCodeOfType[LegaoGradual::kFogged]};

bool IsInBrickGrid(Engine::IntVector2 place) {
  return place.x >= 0 && place.x < BrickLayer::gridWidth && place.y >= 0 && place.y < BrickLayer::gridHeight;
}

bool IsInCampBlock(Engine::IntVector2 cell) {
  // In cells of the layer, not of the area: the bricks 9 and 10 across and 5 and 6 down.
  return cell.x >= 36 && cell.x <= 43 && cell.y >= 20 && cell.y <= 27;
}

}  // namespace

void BrickLayer::Reset() {
  fillRect.reset();
  legaos.clear();
  // Row by row, because BrickAt looks a brick up at y * gridWidth + x.
  for (int32_t y = 0; y < gridHeight; ++y) {
    for (int32_t x = 0; x < gridWidth; ++x) legaos.push_back({.gridPos = {x, y}});
  }
  colorBufferCache.assign(rectWidth * rectHeight, kFoggedBrickPixel);
  m_pixels.assign(offsetTextureWidth * offsetTextureHeight, kFoggedBrickPixel);
}

void BrickLayer::Unlock(std::span<const Point> cells) {
  Record(cells);
  RetireChanges();
  ResolveCells();
  Repaint();
}

void BrickLayer::Record(std::span<const Point> cells) {
  for (const Point cell : cells) {
    if (!IsInArea(cell)) continue;
    fillRect.set(cell.y * innerWidth + cell.x);
    const int32_t area = areaIndexToId[cell.x / kCityAreaSide][cell.y / kCityAreaSide];
    // The area never goes back. From the camp's area, cells up to row 20 don't advance it: cell
    // (30, 10) lies in area 3 but leaves it at 2, while (30, 21) raises it to 3.
    if (area > currentAreaID && (cell.y > kLastRowBesideCamp || currentAreaID != kCampArea)) currentAreaID = area;
  }
  if (currentAreaID == kCampArea || currentAreaID == kCampArea + 1) showCampOffset = currentAreaID == kCampArea;
}

// The shape that the last unlock dissolved to becomes the settled one. This doesn't shift the camp's cells.
void BrickLayer::RetireChanges() {
  for (const Point cell : visiChanges) {
    const Engine::Colour32 last = colorBufferCache[cell.y * rectWidth + cell.x];
    PixelOf(cell) = {last.b, last.a, last.b, last.a};
  }
  visiChanges.clear();
  m_isBrickChanged.reset();
}

// A rule may only fit after another one has changed the neighbours, so the open cells are tried until none is resolved.
void BrickLayer::ResolveCells() {
  std::vector<Point> open;
  for (int32_t index = 0; index < innerWidth * innerHeight; ++index) {
    // From area to layer: index 80 is cell (5, 1) of the area and (16, 24) of the layer.
    if (fillRect[index]) open.push_back({index % innerWidth + rectStartX, index / innerWidth + rectStartY});
  }
  while (true) {
    std::vector<Point> recheckList;
    for (const Point cell : open) {
      if (!Resolve(cell)) recheckList.push_back(cell);
    }
    // A pass that resolves nothing ends the loop, as does an empty list. Any other pass shortens
    // the list, so this can't run forever.
    if (recheckList.size() == open.size()) return;
    open = std::move(recheckList);
  }
}

bool BrickLayer::Resolve(Point cell) {
  // A copy, since Apply may overwrite this very brick while later parts of the result are still
  // placed relative to it.
  const LegaoGradual brick = BrickOver(cell);
  const int32_t relativeIndex = brick.GetRelativeIndex(cell);
  if (brick.IsPosVisible(relativeIndex)) return true;
  const std::optional<int32_t> growth = LegaoGradual::TriggerDefaultMoveDir(brick.type, relativeIndex);
  if (!growth) return true;
  for (const BrickRule& rule : m_rules) {
    if (rule.type != brick.type || rule.relativeIndex != relativeIndex) continue;
    // The trigger's direction is that of an unturned brick, so the brick's rotation is added. The
    // mask wraps the sum to 0 to 3: 2 + 3 + 0 gives 1.
    const int32_t direction = (*growth + brick.rotate + rule.relativeDir) & 3;
    if (!Matches(brick, rule, direction)) continue;
    for (const LegaoGradual& part : rule.result) {
      Apply(brick.TransferLegaoFromPatternToReal(direction, part, rule.relativeOffset));
    }
    return true;
  }
  return false;
}

bool BrickLayer::Matches(const LegaoGradual& brick, const BrickRule& rule, int32_t direction) const {
  return std::ranges::all_of(rule.condition, [&](const LegaoGradual& part) {
    const LegaoGradual wanted = brick.TransferLegaoFromPatternToReal(direction, part, rule.relativeOffset);
    // The grid check has to come first, as BrickAt doesn't check its index.
    return IsInBrickGrid(wanted.gridPos) && BrickAt(wanted.gridPos).Equals(wanted);
  });
}

void BrickLayer::Apply(const LegaoGradual& brick) {
  if (!IsInBrickGrid(brick.gridPos)) return;
  const int32_t index = brick.gridPos.y * gridWidth + brick.gridPos.x;
  legaos[index] = brick;
  // A brick may be replaced several times in one unlock. Its cells are listed just once, or
  // Repaint would move the new shape into red and green and lose the former one.
  if (m_isBrickChanged[index]) return;
  m_isBrickChanged.set(index);
  // The order shows: a shifted cell of the camp may share its pixel with an unshifted one.
  for (int32_t x = 0; x < LegaoGradual::width; ++x) {
    for (int32_t y = 0; y < LegaoGradual::width; ++y) visiChanges.push_back(brick.minPos() + Point{x, y});
  }
}

void BrickLayer::Repaint() {
  for (const Point cell : visiChanges) {
    const LegaoGradual& brick = BrickOver(cell);
    const Point offset = brick.GetShaderGradualOffset(cell);
    Engine::Colour32& colour = colorBufferCache[cell.y * rectWidth + cell.x];
    // The cache still holds the shape from before this unlock in blue and alpha. Offsets run from
    // -3 to 5, so the third value stays within 24 to 120; the offset (-2, 5) gives 55 - 2 + 60 =
    // 113.
    colour = {colour.b, colour.a, static_cast<uint8_t>(offset.y * 11 + offset.x + 60), kBrickCodeOfType[brick.type]};
    PixelOf(showCampOffset && IsInCampBlock(cell) ? cell + Point{1, 2} : cell) = colour;
  }
}

const LegaoGradual& BrickLayer::BrickOver(Point cell) const {
  return BrickAt({cell.x / LegaoGradual::width, cell.y / LegaoGradual::width});
}

}  // namespace WorldMap
