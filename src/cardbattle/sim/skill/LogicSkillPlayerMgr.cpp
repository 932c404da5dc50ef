/*
 * Starts casts, numbers them and keeps their players in a dictionary until they leave it.
 * DisplaySkill wires each player back to the manager: its end callback schedules its destruction
 * two seconds later and notifies the caster, and its destroy callback takes it out of the
 * dictionary. All players share one calculator, and the damage switch is copied to each. StopSkill
 * breaks casts at once instead of waiting.
 */
#include "cardbattle/sim/skill/LogicSkillPlayerMgr.h"

#include <algorithm>

#include "cardbattle/sim/battle/LogicBattleManager.h"
#include "cardbattle/sim/core/LogicBattleUtil.h"
#include "cardbattle/sim/skill/DuelCalculator.h"
#include "cardbattle/sim/unit/LogicCharacter.h"

LogicSkillPlayerMgr::LogicSkillPlayerMgr(LogicBattleManager* manager)
    : LogicFrameUpdateObject(manager), m_calculator(manager->Rules().MakeCalculator(manager)) {
  if (!m_calculator) m_calculator = std::make_unique<DuelCalculator>();
}

namespace {

// At a time, with those that have ended in the last two seconds. As many units as a battle can have don't reach it.
constexpr int32_t kMostCasts = 4 * LogicBattleManager::kMostUnits;

// What the caster waits for: permission to go on, or else the end of the cast.
struct CasterNotices {
  LogicSkillPlayer::EndCallback end, next_skill;
  bool is_sent = false;

  // Both callbacks of a cast share this flag, so the caster hears once: after permission to go on,
  // the end stays silent. An empty notice returns before the flag is set, so the other one can
  // still be sent.
  void Send(const LogicSkillPlayer::EndCallback& notice, bool has_bump) {
    if (!notice || std::exchange(is_sent, true)) return;
    notice(has_bump);
  }
};

}  // namespace

std::shared_ptr<LogicSkillPlayer> LogicSkillPlayerMgr::DisplaySkill(
    LogicCharacter* attacker, RPGBattleSkill* skill, LogicSkillPlayer::EndCallback end_callback,
    LogicSkillPlayer::EndCallback can_release_next_skill_callback, LogicSkillPlayer::ExtraData data) {
  if (!std::exchange(m_cur_wave_first_attack, true)) mLogicBattleManager->StartCountDown();

  if (m_displayer_dict.Count() >= kMostCasts) {
    mLogicBattleManager->GiveUp("more than " + std::to_string(kMostCasts) + " casts run at a time", skill,
                                "is cast again and again");
  }
  const auto player = std::make_shared<LogicSkillPlayer>(mLogicBattleManager);
  const int32_t id = m_displayer_assign_id++;
  player->Id = id;
  player->DestroyCallback = [this](int32_t destroyed) { m_displayer_dict.Remove(destroyed); };
  player->Calculator = m_calculator.get();
  player->m_damage_enabled = m_damage_enabled;
  m_displayer_dict.Add(id, player);

  const auto notices =
      std::make_shared<CasterNotices>(std::move(end_callback), std::move(can_release_next_skill_callback));
  // The callbacks capture the id, not the player, which would otherwise own itself and never be
  // freed.
  player->PlaySkill(
      attacker, skill,
      [this, id, notices](bool has_bump) {
        EndLater(id, &LogicSkillPlayer::Destroy);
        notices->Send(notices->end, has_bump);
      },
      [notices](bool has_bump) { notices->Send(notices->next_skill, has_bump); }, std::move(data));
  return player;
}

// Looks the player up by id when the time comes; if it has left by then, nothing happens. The
// copied pointer keeps it alive while its end removes it from the dictionary.
void LogicSkillPlayerMgr::EndLater(int32_t player_id, void (LogicSkillPlayer::*end)()) {
  const auto endIfStillThere = [this, player_id, end] {
    const auto* found = m_displayer_dict.Find(player_id);
    const auto player = found ? *found : nullptr;
    if (player) (player.get()->*end)();
  };
  mLogicBattleManager->mLogicFrameTimer->DelayFrame(LogicBattleUtil::TimeToFrame(fp::_2), endIfStillThere, this);
}

void LogicSkillPlayerMgr::SetDamageEnable(bool enable) {
  m_damage_enabled = enable;
  for (const auto& [id, player] : m_displayer_dict) player->m_damage_enabled = enable;
}

void LogicSkillPlayerMgr::StopSkill(LogicCharacter* card, RPGBattleSkill* skill) {
  // Works on a copy, because Break removes the player from the dictionary. Sorting by id breaks
  // the casts in the order they were started, whatever order the dictionary has.
  std::vector<std::shared_ptr<LogicSkillPlayer>> players = m_displayer_dict.Values();
  std::ranges::sort(players, {}, &LogicSkillPlayer::Id);
  for (const auto& player : players) {
    if (player->m_attacker->m_card->id != card->m_card->id || player->m_skill->skill_id != skill->skill_id) continue;
    player->Break();
    mLogicBattleManager->Rules().ClearBuffWhenSkillStop(player->m_attacker, player->m_skill);
  }
}
