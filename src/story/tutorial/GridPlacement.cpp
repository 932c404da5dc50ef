/*
 * Keeps an object's centre on the grid, moves its node there and tells whether two placed objects
 * overlap. The centre's y is the node's z, since the ground is level.
 */
#include "story/tutorial/GridPlacement.h"

#include <cmath>

#include "engine/scene/Node.h"
#include "engine/values/Numbers.h"

namespace Story {
namespace {

float SnapToGrid(float centre, int32_t size) {
  // An odd size is centred within a cell, an even one on a line: 4.7 becomes 4.5 for size 3 and 4
  // for size 2.
  return std::floor(centre) + (size % 2 != 0 ? 0.5f : 0);
}

bool OverlapAlongAxis(float distance, int32_t size, int32_t otherSize) {
  // Touching is no overlap: two objects of size 2 at distance 2 give 2 < 2.
  return std::abs(distance) < static_cast<float>((size + otherSize) / 2);
}

}  // namespace

void GridPlacement::SetCenterPos(float x, float y) {
  CenterPos = {x, y};
  OnCenterPosChanged();
}

void GridPlacement::OnCenterPosChanged() {
  CenterPos = {SnapToGrid(CenterPos.x, xSize), SnapToGrid(CenterPos.y, ySize)};
  GetNode().SetLocalPosition({CenterPos.x, 0, CenterPos.y});
}

void GridPlacement::SavePosData() {
  const Engine::Vector3 position = GetNode().LocalPosition();
  CenterPos = {static_cast<float>(Engine::RoundHalfEven(position.x)),
               static_cast<float>(Engine::RoundHalfEven(position.z))};
}

bool GridPlacement::CheckIsOverlap(const GridPlacement& other) const {
  return OverlapAlongAxis(CenterPos.x - other.CenterPos.x, xSize, other.xSize) &&
         OverlapAlongAxis(CenterPos.y - other.CenterPos.y, ySize, other.ySize);
}

}  // namespace Story
