/*
 * Works out map positions from the configured formations and moves the units between them.
 * Positions are stored per state in each unit's m_pos_dic, and the later steps read what the
 * earlier ones put there: SetCharaterLocation and the attack points both need MoveInitPos to be
 * filled. Waves count from 1, while the origins in the map model are indexed from 0. Moves are
 * started by delayed callbacks, which remember their wave and do nothing if the battle has ended
 * or another wave has become current by then.
 */
#include <algorithm>

#include "cardbattle/sim/battle/LogicBattleManager.h"
#include "cardbattle/sim/core/LogicBattleUtil.h"
#include "cardbattle/sim/unit/LogicCharacter.h"

// Where the units of a wave stand, and their paths: to the next wave's positions and from there into the fight.

using RPGBattleMapUtil::ConvertArmyPosToMapPos;

namespace {

const RPGBattleMapData& Settings() {
  return RPGBattleConfig::GetMapConfig();
}

// Slots count from 1, so the unit with m_pos 1 gets entry 0. A position of 0 or one beyond the
// list makes at() throw instead of reading a wrong entry.
template <class Entry>
const Entry& OfSlot(const std::vector<Entry>& slots, const LogicCharacter* character) {
  return slots.at(character->m_card->m_pos - 1);
}

// Lays a formation out from its origin.
void SetInitPos(const CharacterList& characters, const std::vector<RPGBattleArmyPos>& formation,
                const Vector3Fix& origin) {
  for (LogicCharacter* character : characters) {
    // The card's own offset shifts the unit along the x axis of the map only. It is added after
    // the conversion, so it is in map units.
    const Vector3Fix offset(character->m_card->GetInitialPosOffsetX(), fp::_0, fp::_0);
    character->m_pos_dic[EnumCharacterState::MoveInitPos] =
        ConvertArmyPosToMapPos(Settings(), OfSlot(formation, character), origin) + offset;
  }
}

}  // namespace

// The origin depends on the current wave, so this has to run again after m_cur_right_wave changes.
// In wave 2 the left side uses origin 1.
void LogicBattleManager::CalCurLeftCharacterInitAndAlertPosList() {
  SetInitPos(m_cur_left_wave_character, Settings().left_initial_position,
             m_map_model.m_left_init_coordinate_origin.at(m_cur_right_wave - 1));
}

void LogicBattleManager::CalCharacterInitAndAlertPosList() {
  CalCurLeftCharacterInitAndAlertPosList();
  const auto& formation = m_battle_type == EnumRPGBattleType::AllianceHunt
                              ? Settings().alliance_hunt_right_initial_position
                              : Settings().right_initial_position;
  // The right side is laid out for all waves at once, each from its own origin, so later waves
  // need no new calculation.
  for (size_t wave = 0; wave < m_right_character.size(); ++wave) {
    SetInitPos(m_right_character[wave], formation, m_map_model.m_right_init_coordinate_origin.at(wave));
  }
}

void LogicBattleManager::SetCharaterLocation() {
  const auto place = [](LogicCharacter* character) {
    character->SetPosition(
        character->m_card->m_init_pos.value_or(character->m_pos_dic[EnumCharacterState::MoveInitPos]));
  };
  std::ranges::for_each(m_cur_left_wave_character, place);
  for (size_t wave = 0; wave < m_right_character.size(); ++wave) {
    for (LogicCharacter* enemy : m_right_character[wave]) {
      if (!enemy->m_card->is_boss) {
        place(enemy);
        continue;
      }
      // A boss ignores both the formation and m_init_pos. Its place is measured from the attack
      // origin of its wave, not from the initial one.
      const std::vector<fp>& boss = Settings().boss_appear_pos;
      enemy->SetPosition(ConvertArmyPosToMapPos(Settings(), {boss.at(0), boss.at(1)},
                                                m_map_model.m_right_attack_coordinate_origin.at(wave)));
    }
  }
}

// -- The way to the next wave

bool LogicBattleManager::IsOnWayTo(int32_t wave) const {
  // False again as soon as the units are sent into the fight, since CoroutineMoveBeforeAttack
  // clears m_wave_end. A callback that comes late then no longer pulls a unit out of it.
  return m_wave_end && m_cur_right_wave == wave && !m_battle_end;
}

// They spread out first. Then each sets out so late that all arrive together.
void LogicBattleManager::MoveToNextInitPos() {
  struct Way {
    LogicCharacter* character;
    fp duration, extra_wait;
  };
  std::vector<Way> ways;
  fp longest;
  for (LogicCharacter* character : GetLeftCharacters(false, false)) {
    Way& way = ways.emplace_back(character);
    character->ModifyInitPos(way.duration, way.extra_wait);
    // The longest way has to be known before any wait can be worked out, hence the two loops.
    longest = fixmath::Max(longest, way.duration);
  }
  for (const Way& way : ways) {
    // With ways of 3 and 5 and no extra wait, the first unit waits 2 and the second 0, and both
    // arrive after 5. An extra wait of 1 lets its unit arrive that much later than the others.
    const fp wait = longest + way.extra_wait - way.duration;
    const bool has_time = Settings().wave_end_play_show_action_wait_time < way.extra_wait + way.duration;
    // Everything is captured by value, because the list of ways is gone when the callback runs
    // after this method.
    way.character->AdjustWhenWaveEnd([this, wait, has_time, wave = m_cur_right_wave](LogicCharacter* character) {
      if (!IsOnWayTo(wave)) return;
      m_time.ResumeSpeedUp();
      character->SwitchState(EnumCharacterState::MoveInitPos);
      const auto arrive = [](LogicCharacter* arrived) { arrived->SwitchState(EnumCharacterState::MoveAlertPos); };
      character->DelayDoMove(wait, arrive, true);
      if (has_time) View().Play(character, UnitCue::ShowAction);
    });
  }
}

// -- Into the fight

// Nothing empties the lists, so from the second wave on they hold the earlier entries as well.
void LogicBattleManager::CountBattleLineCharacter() {
  const auto count = [](const CharacterList& characters, LineLists& lines) {
    for (LogicCharacter* character : characters) {
      // The dead are left out, so they do not count toward the size of a line that decides about
      // new attack points.
      if (!character->m_card->is_dead) lines[character->m_card->m_battle_line].push_back(character);
    }
  };
  count(m_cur_left_wave_character, m_cur_left_characters_of_line);
  count(*m_cur_right_wave_character, m_cur_right_characters_of_line);
}

void LogicBattleManager::ClearBattleLine() {
  for (LineLists* lines : {&m_cur_left_characters_of_line, &m_cur_right_characters_of_line}) {
    // Only the lists are emptied. The lines stay in the dictionary as keys.
    for (auto& line : *lines) line.value.clear();
  }
}

void LogicBattleManager::CalCurWaveCharacterAttackPoint(const LineLists& dic, const Vector3Fix& origin, bool is_player,
                                                        bool need_update_all) {
  const std::vector<fp>& right_offsets = m_battle_type == EnumRPGBattleType::AllianceHunt
                                             ? Settings().allianceHuntAttackPointOffsetRight
                                             : Settings().attackPointOffsetRight;
  for (const auto& [line, characters] : dic) {
    const int32_t count = static_cast<int32_t>(characters.size());
    // A partial update skips a line as a whole if it has more units than its limit. With a limit
    // of 2, a line of three keeps its earlier attack points, and a line of two gets new ones.
    if (!need_update_all && count > Settings().GetNeedUpdateNum(line)) continue;
    for (LogicCharacter* character : characters) {
      const RPGBattleCard& card = *character->m_card;
      const fp x = OfSlot(card.is_player ? Settings().attackPointOffsetLeft : right_offsets, character);
      Vector3Fix point = ConvertArmyPosToMapPos(Settings(), {x, fp::_0}, origin);
      // Taking z from the initial position keeps each unit in its own lane, so that only x comes
      // from the attack offsets.
      point.z = character->m_pos_dic[EnumCharacterState::MoveInitPos].z;
      point.x += card.GetFindTargetPosOffsetX();
      character->m_pos_dic[EnumCharacterState::AttackPoint] = card.mFindTargetPos.value_or(point);
      character->m_pos_dic[EnumCharacterState::Adjust] = character->GetPosition();
      // This overwrites the flag, also with false. Only a partial update for the player's side
      // sets it, and only on the player's own units.
      character->m_need_break = is_player && card.is_player && !need_update_all;
    }
  }
}

// From the second wave on the left side comes from a fight, and a cast of that may still hold a unit.
void LogicBattleManager::CoroutineMoveBeforeAttack(CharacterList chs, fp wait_time) {
  // The list is moved into the callback, which keeps its own copy of the pointers until the delay
  // is over.
  const auto move = [this, chs = std::move(chs), wave = m_cur_right_wave] {
    if (m_cur_right_wave != wave || m_battle_end) return;
    m_wave_end = false;
    if (wave > 1) {
      // The or keeps a flag that is already set, unlike the assignment in
      // CalCurWaveCharacterAttackPoint.
      for (LogicCharacter* character : chs) character->m_need_break |= character->m_card->is_player;
    }
    MoveBeforeAttack(chs);
  };
  mLogicFrameTimer->DelayFrame(LogicBattleUtil::TimeToFrame(wait_time), move);
}

void LogicBattleManager::DelayClearCurWaveDieCharacter() {
  const RPGBattleMapModel& map = m_map_model;
  // The delay covers the camera's wait and its move for the current wave, so the dead stay in view
  // until the camera has moved on.
  const fp wait = Settings().GetCurCameraWaitTime(map.m_map_type, m_cur_right_wave) +
                  map.m_camera_move_interval.at(m_cur_right_wave - 1);
  mLogicFrameTimer->DelayFrame(LogicBattleUtil::TimeToFrame(wait), [this] {
    View().HideDieCharacter();
    m_cur_wave_die_character.clear();
  });
}
