/*
 * Matches deaths and skill releases against two tables and reports the rows that fit through Stat.
 * OnMonsterDied covers the first kill, cleared shots and some special monsters, and
 * OnSkillReleased counts releases for each creature. The first-kill flag outlives a stage, while
 * the release counts start again with BeginStage.
 */
#include "fightgame/client/entry/StageStatistics.h"

#include <optional>

#include "fightgame/client/entry/Stat.h"
#include "fightgame/sim/creatures/CMonster.h"
#include "fightgame/sim/stage/FightStage.h"

namespace MavoGame {
namespace {

// The last monster of a shot has died.
constexpr struct {
  int32_t mapId, shotId;
  StatEvent event;
  // Reported in addition to event, when the monster that died last is a boss. On map 5, shot 0, a
  // boss dying last gives both RPG2_CLEAR_WAVE_1 and RPG2_CLEAR_BOSS.
  std::optional<StatEvent> forBoss = {};
} kClearedShots[] = {
    {3, 2, StatEvent::RPG_CLEAR_WAVE_1},
    {3, 3, StatEvent::RPG_CLEAR_WAVE_2},
    {3, 7, StatEvent::RPG_CLEAR_WAVE_3},
    {3, 10, StatEvent::RPG_CLEAR_WAVE_4},
    {4, 13, StatEvent::RPG2_CLEAR_WAVE_3},
    {4, 6, StatEvent::RPG2_CLEAR_WAVE_2},
    {4, 0, StatEvent::RPG2_CLEAR_WAVE_1},
    {5, 0, StatEvent::RPG2_CLEAR_WAVE_1, StatEvent::RPG2_CLEAR_BOSS},
    {7, 0, StatEvent::RPG2_CLEAR_WAVE_1, StatEvent::RPG2_CLEAR_BOSS},
    {6, 0, StatEvent::RPG3_CLEAR_WAVE_1, StatEvent::RPG3_CLEAR_BOSS},
};

// The events of a creature's first three releases follow each other in StatEvent. Map 7 counts as map 5.
constexpr int32_t kCountedReleases = 3;
constexpr struct {
  int32_t mapId, skillId;
  StatEvent first;
  // Reported at each release of the skill, also after the counted ones are used up.
  std::optional<StatEvent> always = {};
} kReleasedSkills[] = {
    {5, 1000032, StatEvent::RPG2_RELEASE_ASSISTANT_ENERGY_1, StatEvent::RPG2_CURE_RELEASE_ENERGY},
    {5, 1000012, StatEvent::RPG2_RELEASE_ATTACK_ENERGY_1},
    {5, 1000022, StatEvent::RPG2_RELEASE_DEFENCE_ENERGY_1},
    {6, 1000032, StatEvent::RPG3_RELEASE_ASSISTANT_ENERGY_1},
    {6, 1000012, StatEvent::RPG3_RELEASE_ATTACK_ENERGY_1},
    {6, 1000022, StatEvent::RPG3_RELEASE_DEFENCE_ENERGY_1, StatEvent::RPG3_WILL_RELEASE_ENERGY},
};

}  // namespace

void StageStatistics::OnMonsterDied(const CMonster& monster) {
  const int32_t mapId = monster.Stage().Context().param.mapId;
  const MonsterRegistry& monsters = monster.Stage().Monsters();
  // The exchange reads and sets the flag in one step, so a second kill reports nothing here.
  if (!std::exchange(m_hasKilled, true)) Stat::TrackFacebookEvent(StatEvent::RPG_KILL_MONSTER_1);
  if (mapId == 3 && monster.ShotId == 0) Stat::TrackFacebookEvent(StatEvent::RPG_KILL_LAST_POLICECAR);
  for (const auto& row : kClearedShots) {
    // The shot counts as cleared when no monster of it is found any more. This relies on the dead
    // monster being left out of that lookup by the time of the call.
    if (row.mapId != mapId || row.shotId != monster.ShotId || monsters.IsExistMonsterByShotId(row.shotId)) continue;
    Stat::TrackFacebookEvent(row.event);
    if (row.forBoss && monster.IsBoss()) Stat::TrackFacebookEvent(*row.forBoss);
  }
  constexpr int32_t kDog = 140008;
  if (mapId == 5 && monster.GetMonsterID() == kDog && !monsters.IsExistMonsterByMonsterId(kDog)) {
    Stat::TrackFacebookEvent(StatEvent::RPG2_CLEAR_DOGS);
  }
}

void StageStatistics::OnSkillReleased(const CCreature& caster, int32_t skillId) {
  const int32_t mapId = caster.Stage().Context().param.mapId;
  for (const auto& row : kReleasedSkills) {
    if (row.mapId != (mapId == 7 ? 5 : mapId) || row.skillId != skillId) continue;
    // A new creature starts at 0. The count is shared between skills: on map 5, a creature that
    // releases 1000022 and then 1000012 has earlier = 1 at the second, which reports the event
    // after RPG2_RELEASE_ATTACK_ENERGY_1.
    const int32_t earlier = m_releaseCounts[{caster.GetClassId(), caster.GetUid()}]++;
    if (earlier < kCountedReleases) Stat::TrackFacebookEvent(StatEvent(static_cast<int32_t>(row.first) + earlier));
    if (row.always) Stat::TrackFacebookEvent(*row.always);
  }
}

}  // namespace MavoGame
