#include <cstdlib>

#include "cardbattle/sim/battle/LogicBattleManager.h"
#include "cardbattle/sim/unit/LogicCharacter.h"

// After a wave the units that are left stand close to each other. Each looks whether there is more room one cell
// further up or down, before they walk to the next wave.

using enum EnumCharacterState;

void LogicCharacter::AdjustWhenWaveEnd(Callback callback) {
  const RPGBattleMapData& settings = RPGBattleConfig::GetMapConfig();
  const int32_t wave = mLogicBattleManager->m_cur_right_wave;
  const fp time = fp::_1 / m_card->m_outside_battle_move_speed + settings.wave_end_finish_adjust_wait_time;
  DelayOwn(settings.wave_end_begin_adjust_wait_time, [=, this] {
    if (!mLogicBattleManager->IsOnWayTo(wave)) return;
    SwitchState(WaveEndAdjust, [](LogicCharacter* unit) { unit->Spread(); });
    DelayOwn(time, [this, callback] { callback(this); });
  });
}

void LogicCharacter::Spread() {
  LogicBattleManager& battle = *mLogicBattleManager;
  const RPGBattleMapData& settings = RPGBattleConfig::GetMapConfig();
  std::vector<Candidate> candidates = GetPlacesAside();
  std::erase_if(candidates, [&](const Candidate& aside) { return !battle.JudgeCanMove(this, aside.place); });

  std::vector<Vector3Fix> friends;
  for (LogicCharacter* unit :
       battle.GetFriendsInDis(this, ShapeType::Rectangle, settings.adjust_find_friends_x_distance_limit + fp::_0_50,
                              settings.adjust_find_friends_y_distance_expect + fp::_1, false, true, false)) {
    friends.push_back(unit->m_pos_dic[Adjust]);
  }
  const auto too_close = [&](const Vector3Fix& place) {
    return RPGBattleMapUtil::CalVarianceByDisZBelowRange(settings, place, friends,
                                                         settings.adjust_find_friends_y_distance_expect, battle);
  };
  const auto too_far = [&](const Vector3Fix& place) {
    return RPGBattleMapUtil::CalVarianceByDisZOverRange(
        settings, place, friends, settings.adjust_find_friends_y_distance_expect_to_close, battle);
  };
  if (AdjustToBetter(candidates, too_close) || AdjustToBetter(candidates, too_far)) return;
  SwitchState(InAdjust);
  DelayOwn(fp::_1 / m_card->MoveSpeed(), [this] { AdjustToWaveEnd(); });
}

// One unit width up and down, but not off the map.
std::vector<LogicCharacter::Candidate> LogicCharacter::GetPlacesAside() const {
  const Vector3Fix anchor = *m_pos_dic.Find(Adjust);
  const fp width = mLogicBattleManager->GetUnitWidth();
  Vector3Fix up = anchor, down = anchor;
  up.z = fixmath::Min(anchor.z + width, mLogicBattleManager->GetMapMaxZ());
  down.z = fixmath::Max(anchor.z - width, mLogicBattleManager->GetMapMinZ());
  return {{up, EnumWalkActionType::MoveUp}, {down, EnumWalkActionType::MoveDown}};
}

// Takes the first position, from the last one on, that is clearly better than the unit's own. Clearly worse ones are
// out.
bool LogicCharacter::AdjustToBetter(std::vector<Candidate>& candidates,
                                    const std::function<int64_t(const Vector3Fix&)>& badness) {
  constexpr int64_t kSame = 100;
  const int64_t present = badness(m_pos_dic[Adjust]);
  for (size_t i = candidates.size(); i-- > 0;) {
    const Candidate candidate = candidates[i];
    const int64_t difference = badness(candidate.place) - present;
    if (std::abs(difference) < kSame) continue;
    if (difference > 0) {
      candidates.erase(candidates.begin() + i);
      continue;
    }
    m_pos_dic[Adjust] = candidate.place;
    DoMove([](LogicCharacter* unit) { unit->AdjustToWaveEnd(); },
           [](LogicCharacter* unit) { unit->SwitchState(InAdjust); }, false, candidate.action_type);
    return true;
  }
  return false;
}

// The way to the next wave may have begun before.
void LogicCharacter::AdjustToWaveEnd() {
  if (m_cur_state == WaveEndAdjust || m_cur_state == InAdjust) SwitchState(WaveOrBattleEnd);
}
