#pragma once

#include <vector>

#include "fightgame/sim/map/CAlgo.h"

// The four searches for creatures. Each walks the zones near its position, and lists come in the order of that walk.
// A scan changes nothing.
namespace MavoGame {

class CCreature;
class CMap;
class CObject;

// The living, vulnerable enemies (or own people) in the area of a skill, with one unit of tolerance.
struct TScanAeSkill {
  CCreature* me;
  bool findSelfCamp;
  Vector2d pos, dir;
  int64_t radius;
  int32_t len;    // of a rectangle
  int32_t angle;  // 180: a rectangle ahead of pos; another one from 1 to 359: a cone from the caster; else a circle
};
std::vector<CCreature*> Scan(CMap& map, const TScanAeSkill& area);

// All living creatures in a barrier, but for neutral monsters.
struct TScanAeSkillBarrier {
  Vector2d pos;
  float radius;
  Quad corners;
  bool isTriangle = false;  // only the first three corners
};
std::vector<CCreature*> Scan(CMap& map, const TScanAeSkillBarrier& barrier);

// A living enemy of its owner that a projectile touches.
struct TScanAeSkillFly {
  CObject* me;
  int32_t Radians = 1;  // the distance of contact
};
CCreature* Scan(CMap& map, const TScanAeSkillFly& flight);

// The nearest enemy that can be attacked, strictly within the radius.
struct TScanEnemy {
  CObject* me;  // a creature, or a straight projectile
  int64_t radius;
  const CCreature* notarget = nullptr;
  bool scanPlr = false;  // heroes only
};
CCreature* Scan(CMap& map, const TScanEnemy& search);

}  // namespace MavoGame
