#pragma once

#include <cstdint>
#include <map>
#include <utility>

namespace MavoGame {

class CCreature;
class CMonster;

// Turns the news of the story's stages into events of the new-player funnel (Stat).
class StageStatistics {
 public:
  void BeginStage() { m_releaseCounts.clear(); }
  void OnMonsterDied(const CMonster& monster);
  void OnSkillReleased(const CCreature& caster, int32_t skillId);

 private:
  bool m_hasKilled = false;                                        // since the program started
  std::map<std::pair<int32_t, int64_t>, int32_t> m_releaseCounts;  // by class id and uid; all counted skills share one
};

}  // namespace MavoGame
