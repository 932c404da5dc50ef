#pragma once

#include "base/math/Hash.h"
#include "engine/values/Dictionary.h"

namespace MavoGame {

// Who has hurt a monster how much, and whom it is taunted by: the one who has hurt it most, where a newcomer has to
// beat the present one by a fifth.
class TauntTable {
 public:
  static constexpr int64_t kNobody = -1;
  static constexpr int32_t s_ClearTauntTime = 30000;  // after an attacker's last hit
  static constexpr float s_ClearTauntPercent = 0.2f;

  int64_t Current() const { return m_CurTauntId; }
  void AddHit(int64_t attackerUid, int32_t amount, int32_t frame);
  void Clear();
  void Clear(int64_t uid);
  void AddTo(Hash& hash) const;

 private:
  struct TauntInfo {
    int32_t PreFrame = 0, CurTaunt = 0;
  };

  int64_t m_CurTauntId = kNobody;
  Engine::Dictionary<int64_t, TauntInfo> tauntDic;
};

}  // namespace MavoGame
