/*
 * Adds up what each attacker has done to the monster and picks whom it is taunted by. Attackers
 * whose last hit is too old are dropped only when the next hit comes in.
 */
#include "fightgame/sim/creatures/TauntTable.h"

#include "fightgame/sim/stage/Enumerations.h"

namespace MavoGame {

void TauntTable::AddHit(int64_t attackerUid, int32_t amount, int32_t frame) {
  TauntInfo& hit = tauntDic[attackerUid];
  hit = {frame, hit.CurTaunt + amount};

  int64_t candidate = kNobody;
  const TauntInfo* most = nullptr;
  for (const auto& [uid, info] : tauntDic) {
    if ((frame - info.PreFrame) * kFrameMs > s_ClearTauntTime) {
      tauntDic.Remove(int64_t{uid});
    } else if (!most || info.CurTaunt > most->CurTaunt) {
      candidate = uid;
      most = &info;
    }
  }
  // The hit just stored has age 0 and stays, so most is set here. A holder with 100 loses the
  // taunt to 121 but not to 120; one who was just dropped loses it without a margin.
  const TauntInfo* current = tauntDic.Find(m_CurTauntId);
  if (!current ||
      static_cast<float>(current->CurTaunt) * (1 + s_ClearTauntPercent) < static_cast<float>(most->CurTaunt)) {
    m_CurTauntId = candidate;
  }
}

void TauntTable::Clear() {
  tauntDic.Clear();
  m_CurTauntId = kNobody;
}

void TauntTable::Clear(int64_t uid) {
  tauntDic.Remove(uid);
  if (m_CurTauntId == uid) m_CurTauntId = kNobody;
}

void TauntTable::AddTo(Hash& hash) const {
  if (tauntDic.IsEmpty()) return;
  hash.Add(m_CurTauntId);
  for (const auto& [uid, info] : tauntDic) hash.Add(uid, info.PreFrame, info.CurTaunt);
}

}  // namespace MavoGame
