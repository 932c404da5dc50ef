/*
 * Keeps the objects of a zone in one list for each class id and works out which zones surround a
 * given one. Objects are held by plain pointer, so each must leave its zone before it ends.
 */
#include "fightgame/sim/map/ZoneGrid.h"

#include "fightgame/sim/map/CObject.h"

namespace MavoGame {

void CZone::OnObjectEnter(CObject& obj) {
  const auto list = std::ranges::find(mLstObjects, obj.GetClassId(), &ClassList::classId);
  if (list == mLstObjects.end()) {
    mLstObjects.push_back({obj.GetClassId(), {&obj}});
  } else {
    list->objects.push_back(&obj);
  }
}

void CZone::OnObjectLeave(CObject& obj) {
  const auto list = std::ranges::find(mLstObjects, obj.GetClassId(), &ClassList::classId);
  // Removes every entry of the object; an emptied list stays for the next of its class.
  if (list != mLstObjects.end()) std::erase(list->objects, &obj);
}

std::vector<CObject*> CZone::GetObjList(int32_t objType) const {
  const auto list = std::ranges::find(mLstObjects, objType, &ClassList::classId);
  return list == mLstObjects.end() ? std::vector<CObject*>() : list->objects;
}

ZoneGrid::Window ZoneGrid::GetRectInRadius(int32_t depth, int32_t zoneId) {
  // Limiting the depth first keeps the sums below from overflowing. Zone 0 with depth 2 gives
  // columns and rows 0 to 2, both ends included, if the side is at least 3.
  depth = std::clamp(depth, 0, kSide);
  const int32_t column = zoneId % kSide, row = zoneId / kSide;
  return {std::max(column - depth, 0), std::max(row - depth, 0), std::min(column + depth, kSide - 1),
          std::min(row + depth, kSide - 1)};
}

}  // namespace MavoGame
