/*
 * Hands out standing places on a circle round a hero by counting who uses each direction.
 * getDirPos gives back the attacker's old direction, turns its side into a window of directions,
 * lets getBestPos choose and count one, and computes the point. `m_MonsterObjID2UsedID` remembers
 * which count to give back, so the rings, this dictionary and `m_heldDigest` have to change
 * together.
 */
#include "fightgame/sim/ai/CAvoidOverlap.h"

#include <bit>

#include "base/math/PortableMath.h"
#include "fightgame/sim/map/CAlgo.h"
#include "fightgame/sim/stage/FightStage.h"

namespace MavoGame {
namespace {

// These roundings of π are part of where the attackers stand.
constexpr float kHalfTurn = 3.14159f, kFullTurn = 6.28318f, kHalfWindow = 0.19634938f;
constexpr double kQuarterTurn = 1.57;

float AngleOfDirection(int32_t index) {
  return static_cast<float>(2 * index) * kHalfTurn / CAvoidOverlap::MAX_FRACTION;
}

// From 0 to a full turn, anticlockwise from the x axis.
float SideOf(Engine::Vector2 offset, float distance) {
  // The arcsine covers just the right half, so the left is mirrored: the offset (-1, -1) gives
  // -0.785 and then 3.927.
  const auto angle = static_cast<float>(Portable::ArcSine(offset.y / distance));
  if (offset.x < 0) return kHalfTurn - angle;
  return angle < 0 ? angle + kFullTurn : angle;
}

}  // namespace

Engine::Vector2 CAvoidOverlap::getDirPos(Engine::Vector2 monsterPos, Engine::Vector2 playerPos, float minDist,
                                         float maxDist, int32_t monsetObjID) {
  // The old direction is freed first, so an attacker isn't crowded out by its own count.
  if (const Held* held = m_MonsterObjID2UsedID.Find(monsetObjID)) {
    Release(m_rings[held->isFar], held->index);
    ToggleInDigest(monsetObjID, *held);
    m_MonsterObjID2UsedID.Remove(monsetObjID);
  }
  const float distance = CAlgo::DistanceSq(monsterPos.x, monsterPos.y, playerPos.x, playerPos.y);
  if (distance < 0.001f) return playerPos;

  const float side = SideOf(monsterPos - playerPos, distance);
  // The window reaches one direction's width to either side. From side 1.0 it runs from 0.804 to
  // 1.196, which gives directions 5 to 7; from side 6.2 it crosses zero, from 31 to 1.
  const float low = side - kHalfWindow, high = side + kHalfWindow;
  const bool isFar = maxDist > FAR_MONSTER_LENGTH;
  const int32_t index = getBestPos(m_rings[isFar], getIndex(low <= 0 ? low + kFullTurn : low),
                                   getIndex(high > kFullTurn ? high - kFullTurn : high));
  ToggleInDigest(monsetObjID, m_MonsterObjID2UsedID.Add(monsetObjID, {index, isFar}));

  const bool isShared = GetDirCount(index, isFar) >= 2;
  // Drawn once for x and once for y, so a shared place can lie off the line of its direction.
  const auto reach = [&] {
    return isShared ? maxDist - static_cast<float>(m_stage.GetRand(0, Engine::ToInteger(maxDist - minDist))) : maxDist;
  };
  const float x = playerPos.x + getCos(index) * reach();
  return {x, playerPos.y + getSin(index) * reach()};
}

int32_t CAvoidOverlap::getBestPos(Ring& ring, int32_t start, int32_t end) {
  const int32_t width = end > start ? end - start : end - start + MAX_FRACTION;
  const int32_t middle = (start + width / 2) % MAX_FRACTION;
  if (end >= start) return getMinIndex(ring, start, end, middle);
  // Across zero both parts are searched, and both searches count a choice; the one with the higher
  // count is given back, on a tie the second.
  const int32_t first = getMinIndex(ring, 0, end, middle);
  const int32_t second = getMinIndex(ring, start, MAX_FRACTION - 1, middle);
  const bool takesSecond = ring[first] > ring[second];
  Release(ring, takesSecond ? first : second);
  return takesSecond ? second : first;
}

int32_t CAvoidOverlap::getMinIndex(Ring& ring, int32_t start, int32_t end, int32_t middle) {
  // The middle keeps its place on a tie. With counts 0, 1 and 0 for directions 5 to 7, the middle
  // 6 gives way to 5, and 7 is no lower than that.
  int32_t best = middle;
  for (int32_t from : {start, start + 1}) {
    for (int32_t index = from; index <= end; index += 2) {
      if (ring[index] < ring[best]) best = index;
    }
  }
  if (++ring[best] == MAX_USEDTIMES) ring[best] = 0;
  return best;
}

// A count that has wrapped round has more users than it says.
void CAvoidOverlap::Release(Ring& ring, int32_t index) {
  if (ring[index] > 0) --ring[index];
}

void CAvoidOverlap::resetUsedDir() {
  m_rings = {};
  m_MonsterObjID2UsedID.Clear();
  m_heldDigest = 0;
}

int32_t CAvoidOverlap::GetDirCount(int32_t index, bool bFar) const {
  return index >= 0 && index < MAX_FRACTION ? m_rings[bFar][index] : 0;
}

bool CAvoidOverlap::haveMonsterNearly(int32_t index) const {
  return GetDirCount(index - 1, false) >= 1 || GetDirCount(index, false) > 1 || GetDirCount(index + 1, false) > 0;
}

int32_t CAvoidOverlap::getPosIfNoMonster(float angle) const {
  if (angle > AngleOfDirection(MAX_FRACTION - 1)) return -1;
  const int32_t index = getIndex(angle);
  const auto wrapped = [&](int32_t offset) { return (index + offset + MAX_FRACTION) % MAX_FRACTION; };
  // Two directions on either side must be free: for angle 1.0 these are 4 to 7, and 5, at 0.982,
  // is nearer than 6, at 1.178.
  for (int32_t offset = -2; offset <= 1; ++offset) {
    if (GetDirCount(wrapped(offset), false) != 0) return -1;
  }
  return angle - AngleOfDirection(index - 1) < AngleOfDirection(index) - angle ? wrapped(-1) : index;
}

int32_t CAvoidOverlap::getIndex(float angle) {
  for (int32_t index = 0; index < MAX_FRACTION; ++index) {
    if (AngleOfDirection(index) >= angle) return index;
  }
  return 0;
}

float CAvoidOverlap::getCos(int32_t index) {
  return static_cast<float>(Portable::Sine(AngleOfDirection(index) + kQuarterTurn));
}

float CAvoidOverlap::getSin(int32_t index) {
  return static_cast<float>(Portable::Sine(AngleOfDirection(index)));
}

void CAvoidOverlap::ToggleInDigest(int32_t attacker, Held held) {
  Hash hash;
  hash.Add(attacker, held.index, held.isFar);
  // XOR makes a second toggle with the same values undo the first, and the order of the attackers
  // doesn't matter.
  m_heldDigest ^= hash.Result();
}

void CAvoidOverlap::AddTo(Hash& hash) const {
  for (uint64_t counts : std::bit_cast<std::array<uint64_t, sizeof(m_rings) / 8>>(m_rings)) hash.Add(counts);
  hash.Add(m_heldDigest);
}

}  // namespace MavoGame
