#pragma once

#include <algorithm>
#include <array>
#include <span>
#include <vector>

#include "base/math/Vector2d.h"
#include "fightgame/sim/stage/Enumerations.h"

namespace MavoGame {

class CObject;

// A visitor's answer in a scan.
enum ScanResult {
  ScanRet_Continue,
  ScanRet_Break,  // on with the zone's next list
  ScanRet_Return  // the same, and no further zone
};

// The objects in a square of the map: a list for each class, in the order in which the classes first came.
class CZone {
 public:
  struct ClassList {
    EThingType classId;
    std::vector<CObject*> objects;
  };

  void OnObjectEnter(CObject& obj);
  void OnObjectLeave(CObject& obj);
  std::vector<CObject*> GetObjList(int32_t objType) const;
  std::span<const ClassList> Lists() const { return mLstObjects; }

  static void Describe(Engine::TypeInfo<CZone>& type);

 private:
  std::vector<ClassList> mLstObjects;
};

// 26 × 26 zones of 10 units, so that a scan looks only at what is near. What lies outside counts to the nearest zone.
class ZoneGrid {
 public:
  static constexpr int32_t kSide = 26, kCount = kSide * kSide, ZONZE_SIZE = 10;

  // Columns and rows, the last ones included.
  struct Window {
    int32_t left, top, right, bottom;
  };

  static int32_t CalcZoneId(Vector2d pos) { return Line(pos.x) + Line(pos.y) * kSide; }
  static Window GetRectInRadius(int32_t depth, int32_t zoneId);
  CZone& operator[](int32_t zoneId) { return m_zones[zoneId]; }

  // Row by row. The visitor takes a CObject& and must not move anything.
  template <class Visitor>
  void ScanCreatures(int32_t zoneId, int32_t zoneRadius, Visitor&& visit) const {
    const Window window = GetRectInRadius(zoneRadius, zoneId);
    for (int32_t row = window.top; row <= window.bottom; ++row) {
      for (int32_t column = window.left; column <= window.right; ++column) {
        if (!ScanZone(m_zones[column + row * kSide], visit)) return;
      }
    }
  }

 private:
  static int32_t Line(int64_t coordinate) {
    return static_cast<int32_t>(std::clamp<int64_t>(coordinate / ZONZE_SIZE >> FixedMath::SHIFT_AMOUNT, 0, kSide - 1));
  }

  template <class Visitor>
  static bool ScanZone(const CZone& zone, Visitor& visit) {
    bool goesOn = true;
    for (const CZone::ClassList& list : zone.Lists()) {
      if (list.classId != THINGCLASS_ACTOR && list.classId != THINGCLASS_MONSTER) continue;
      for (CObject* obj : list.objects) {
        const ScanResult result = visit(*obj);
        if (result == ScanRet_Return) goesOn = false;
        if (result != ScanRet_Continue) break;
      }
    }
    return goesOn;
  }

  std::array<CZone, kCount> m_zones;
};

}  // namespace MavoGame
