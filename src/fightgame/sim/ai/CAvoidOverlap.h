#pragma once

#include <array>

#include "base/math/Hash.h"
#include "engine/values/Dictionary.h"
#include "engine/values/TypeInfoFwd.h"
#include "engine/values/Vectors.h"
#include "fightgame/sim/stage/StagePart.h"

namespace MavoGame {

// Spreads the attackers of one hero around it. It counts the users of 32 directions, in a near and a far ring, and
// gives each attacker the least used one near the side that it comes from. An attacker keeps its direction until it
// asks again, also beyond its death. It computes in 32-bit floats.
class CAvoidOverlap : public StagePart {
 public:
  static constexpr int32_t MAX_FRACTION = 32, MAX_USEDTIMES = 255, FAR_MONSTER_LENGTH = 10;

  using StagePart::StagePart;

  // At maxDist from the hero; in a direction that is shared, at a random distance down to minDist.
  Engine::Vector2 getDirPos(Engine::Vector2 monsterPos, Engine::Vector2 playerPos, float minDist, float maxDist,
                            int32_t monsetObjID);
  void resetUsedDir();

  int32_t GetDirCount(int32_t index, bool bFar) const;  // 0 outside the circle
  bool haveMonsterNearly(int32_t index) const;
  // The direction nearest to an angle in radians, when all around it are free; else, and beyond the last one, -1.
  int32_t getPosIfNoMonster(float angle) const;
  static int32_t getIndex(float angle);  // the first direction that is not below it
  static float getCos(int32_t index);
  static float getSin(int32_t index);

  void AddTo(Hash& hash) const;

  static void Describe(Engine::TypeInfo<CAvoidOverlap>& type);

 private:
  using Ring = std::array<uint8_t, MAX_FRACTION>;
  struct Held {
    int32_t index;
    bool isFar;
  };

  // Both count their choice as used.
  static int32_t getBestPos(Ring& ring, int32_t start, int32_t end);
  static int32_t getMinIndex(Ring& ring, int32_t start, int32_t end, int32_t middle);
  static void Release(Ring& ring, int32_t index);
  void ToggleInDigest(int32_t attacker, Held held);

  std::array<Ring, 2> m_rings{};  // near, far
  Engine::Dictionary<int32_t, Held> m_MonsterObjID2UsedID;
  uint64_t m_heldDigest = 0;
};

}  // namespace MavoGame
