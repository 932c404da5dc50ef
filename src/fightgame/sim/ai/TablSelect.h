#pragma once

#include <vector>

#include "base/math/Vector2d.h"
#include "fightgame/sim/stage/StagePart.h"

namespace MavoGame {

class CCreature;
class CMasterPlayer;
class CMonster;

// Chooses what the local hero aims at: the focus monster, or else the best of the enemies near it and ahead of it. The
// candidates are kept until the hero has moved two units or a second has passed. Only the local aim depends on it, so
// nothing here is hashed.
class TablSelect : public StagePart {
 public:
  using StagePart::StagePart;

  // With `nearMonster`, nearness counts even when the best so far lies off to the side.
  CCreature* OnFindNearMonster(float distance, bool nearMonster);
  void OnTable(float distance, bool nearMonster);  // makes that the hero's target
  void OnTableInteractBuild(float distance);       // the same among the monsters that it can interact with
  void ClearCandidates() { s_ListCreature.clear(); }

  void AddInteractMapMon(CMonster& monster);
  void RemoveInteractMapMon(const CMonster& monster);

  static double GetPriorityValue(const CCreature& creature);  // smaller is better

 private:
  static constexpr int32_t s_ScanMaxDis = 2, s_ReScanTime = 1000;

  void ReScan(const CMasterPlayer& master, float distance);
  CCreature* SelectNext(bool nearMonster) const;
  void UpdateBattleUi();

  Vector2d s_LastScanPoints;
  int64_t s_LastScanTime = 0;
  std::vector<CCreature*> s_ListCreature, s_ListInteractMapMon;
};

}  // namespace MavoGame
