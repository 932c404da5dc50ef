/*
 * Finds creatures by walking the map zones around a position and testing those met there. The
 * overload of Scan is chosen by the struct passed in: the two area searches collect a list through
 * CollectAround, the projectile search stops at its first hit, and the enemy search keeps the
 * nearest so far. The zone radius only narrows the walk, and the exact shape or distance is tested
 * per creature. It must therefore be wide enough, as a creature outside the walked zones is never
 * tested.
 */
#include "fightgame/sim/skills/Scanners.h"

#include "engine/values/Numbers.h"
#include "fightgame/sim/creatures/CMonster.h"
#include "fightgame/sim/map/CMap.h"
#include "fightgame/sim/stage/SpecialCases.h"

namespace MavoGame {
namespace {

// Marks a rectangle and is not an angle, so a cone of exactly 180 cannot be asked for.
constexpr int32_t kRectangleAngle = 180;

// Rounds down and adds one, so that a radius shorter than a zone still reaches the neighbouring
// zones.
int32_t ZonesFor(int32_t units) {
  return units / ZoneGrid::ZONZE_SIZE + 1;
}

template <class Visitor>
void ScanAround(CMap& map, Vector2d pos, int32_t zoneRadius, const Visitor& visit) {
  map.Zones().ScanCreatures(ZoneGrid::CalcZoneId(pos), zoneRadius,
                            [&](CObject& obj) { return visit(static_cast<CCreature&>(obj)); });
}

// The dead are left out here, before isWanted is asked, so the conditions passed in need not test
// for them.
template <class Condition>
std::vector<CCreature*> CollectAround(CMap& map, Vector2d pos, int32_t zoneRadius, const Condition& isWanted) {
  std::vector<CCreature*> targets;
  ScanAround(map, pos, zoneRadius, [&](CCreature& creature) {
    if (!creature.IsDie() && isWanted(creature)) targets.push_back(&creature);
    return ScanRet_Continue;
  });
  return targets;
}

}  // namespace

std::vector<CCreature*> Scan(CMap& map, const TScanAeSkill& area) {
  const CCreature& me = *area.me;
  // Among friends, players reach players and others reach others. Unbreakable creatures are left
  // out on both sides, even for a skill meant to help.
  const auto isAffected = [&](const CCreature& other) {
    const bool isOfSide =
        area.findSelfCamp ? me.isFriend(&other) && me.IsPlayer() == other.IsPlayer() : me.isEnemy(&other);
    return isOfSide && !other.isUnbreakable();
  };
  // The unit of tolerance: a radius of 5 reaches creatures up to and including 6.
  const int64_t reach = area.radius + FixedMath::One;
  const int32_t radius = FixedMath::ToInt(area.radius);

  if (area.angle == kRectangleAngle) {
    const int32_t length = area.len + 1;
    const Quad rectangle = Quad::Along(area.pos, area.pos + area.dir * length, area.dir, reach);
    return CollectAround(map, area.pos, ZonesFor(std::max(radius, length)), [&](const CCreature& other) {
      return isAffected(other) && rectangle.Contains(other.GetPos());
    });
  }
  // The distance is measured from pos but the angle from the caster, so the two differ when pos is
  // not where the caster stands. Angles such as 0 or 360 skip the angle test and give a circle.
  const bool isCone = area.angle >= 1 && area.angle <= 359;
  return CollectAround(map, area.pos, ZonesFor(radius), [&](const CCreature& other) {
    return isAffected(other) && area.pos.Distance(other.GetPos()) <= reach &&
           (!isCone || CAlgo::angle(me.GetPos(), other.GetPos(), area.dir.x, area.dir.y) <= area.angle);
  });
}

// Camps are not compared, so friend and foe are both found. The radius has to cover the corners,
// since it sets how far the walk goes.
std::vector<CCreature*> Scan(CMap& map, const TScanAeSkillBarrier& barrier) {
  const Quad& quad = barrier.corners;
  return CollectAround(map, barrier.pos, ZonesFor(Engine::ToInteger(barrier.radius)), [&](const CCreature& other) {
    if (other.IsMonster() && other.getCampId() == 0) return false;
    return barrier.isTriangle ? CAlgo::isContain(quad.pos1, quad.pos2, quad.pos3, other.GetPos())
                              : quad.Contains(other.GetPos());
  });
}

// Returns the first match of the walk, which need not be the nearest. Sides are judged by the
// owner, distance from the projectile.
CCreature* Scan(CMap& map, const TScanAeSkillFly& flight) {
  const CCreature* owner = flight.me->GetOwner();
  if (!owner) return nullptr;
  // What it touches is within one zone; the zones beyond would only cost time.
  CCreature* target = nullptr;
  ScanAround(map, flight.me->GetPos(), std::min(ZonesFor(flight.Radians), 2), [&](CCreature& other) {
    if (!owner->isEnemy(&other) || other.IsDie() || flight.me->DistanceTo(other) > FixedMath::Create(flight.Radians)) {
      return ScanRet_Continue;
    }
    target = &other;
    return ScanRet_Return;
  });
  return target;
}

CCreature* Scan(CMap& map, const TScanEnemy& search) {
  const CCreature* owner = search.me->IsCreature() || search.me->IsFlySkill() ? search.me->GetOwner() : nullptr;
  if (!owner) return nullptr;
  const bool skipsPaused = SpecialCases::ScansSkipPausedMonsters(map.GetSceneId());
  CCreature* nearest = nullptr;
  // Starting from the radius makes one comparison serve both as limit and as search for the
  // minimum: a creature exactly at the radius is not found, and of two equally near the first one
  // met stays.
  int64_t nearestDistance = search.radius;
  ScanAround(map, search.me->GetPos(), ZonesFor(FixedMath::ToInt(search.radius)), [&](CCreature& other) {
    if (&other == search.notarget || (search.scanPlr && !other.IsPlayer()) || !owner->isEnemy(&other) ||
        other.IsDie() || other.isUnbreakable() || other.CheckState(State_InStealthMode) ||
        (skipsPaused && IsPausedMonster(other))) {
      return ScanRet_Continue;
    }
    if (const int64_t distance = search.me->DistanceTo(other); distance < nearestDistance) {
      nearest = &other;
      nearestDistance = distance;
    }
    return ScanRet_Continue;
  });
  return nearest;
}

}  // namespace MavoGame
