/*
 * Takes units in, copies them, lets them rest, moves them and takes them out again. A new unit is
 * built in the arena, put on its side's list and sorted in by slot; a copy then goes through
 * JoinFight as well. GetAwake answers from a cached extract of a side, so whatever changes a side
 * or a unit's rest has to call ForgetAwake. RemoveCharacter retires a unit in the arena, and
 * SweepRetired names what is still referred to. The last part decides when the cooldowns before
 * the first casts start.
 */
#include <algorithm>

#include "cardbattle/sim/battle/LogicBattleManager.h"
#include "cardbattle/sim/battle/UnitWalk.h"
#include "cardbattle/sim/data/CardModels.h"
#include "cardbattle/sim/unit/LogicCharacter.h"

namespace {

// Keeps the order of the others. A unit that isn't on the list changes nothing, so callers needn't
// ask first.
void Remove(CharacterList& list, const LogicCharacter* character) {
  const auto place = std::find(list.begin(), list.end(), character);
  if (place != list.end()) list.erase(place);
}

// For the right side this is the current wave's list only; a unit of another wave isn't found
// there.
CharacterList& SideOf(LogicBattleManager& battle, const LogicCharacter* character) {
  return character->m_card->is_player ? battle.m_cur_left_wave_character : *battle.m_cur_right_wave_character;
}

}  // namespace

// -- Units that join and leave

size_t LogicBattleManager::CountUnits() const {
  // The dead of both sides don't count, but the objects do, whatever their state.
  const auto isAlive = [](const LogicCharacter* unit) { return !unit->m_card->is_dead; };
  return std::ranges::count_if(m_cur_left_wave_character, isAlive) +
         std::ranges::count_if(*m_cur_right_wave_character, isAlive) + m_cur_left_wave_character_object.size() +
         m_cur_right_wave_character_object.size();
}

// Two limits hold: the units present, and the requests counted in m_newUnits. With 499 present and
// 499 requests so far, this one makes 500 and passes; the next is refused. After GiveUp the answer
// stays false as long as IsGivenUp holds.
bool LogicBattleManager::HasRoomForUnit(const RPGBattleSkill* skill) {
  // Those who fall at once, as the oldest of too many summoned heroes does, never live at the same time.
  if (CountUnits() >= kMostUnits || ++m_newUnits > kMostUnits) {
    GiveUp("there are more than " + std::to_string(kMostUnits) + " units", skill, "multiplies them");
  }
  return !IsGivenUp();
}

LogicCharacter* LogicBattleManager::MakeCharacter(RPGBattleCard* card, bool looks_right) {
  auto* character = m_arena.New<LogicCharacter>(this);
  character->SetCard(card);
  character->Init();
  character->InitTargetDirection(looks_right);
  character->StartFrameUpdate();
  return character;
}

// It looks to the right on either side, until it has looked for a target.
LogicCharacter* LogicBattleManager::AddCharacter(RPGBattleCard* card) {
  // The cached extract is recognised by the address of the list, which stays the same when a unit
  // is added. Without ForgetAwake the newcomer would be missing from it.
  LogicCharacter* character = MakeCharacter(card, true);
  CharacterList& side = SideOf(*this, character);
  side.push_back(character);
  SortByPos(side);
  ForgetAwake();
  return character;
}

LogicCharacter* LogicBattleManager::AddCharacter(LogicCharacter* source_character, const Vector3Fix& position) {
  LogicCharacter* copy = m_arena.NewFamily([&] { return AddCharacter(AddCardModel(source_character->m_card)); });
  View().LoadSingleCharacter(copy);
  View().InitCharacterBar(copy);
  JoinFight(copy, source_character, position);
  return copy;
}

// The unit must be on the wave-end list before KeepLatecomersFew counts that list. The attack
// point comes from the source, as MoveAttackPoint will read it from the unit's own m_pos_dic.
void LogicBattleManager::JoinFight(LogicCharacter* character, LogicCharacter* source_character,
                                   const Vector3Fix& position) {
  character->SwitchState(EnumCharacterState::FindTarget);
  character->SetPosition(position);
  AddWaveEndToClear(character);
  if (IsOnHookBattle()) KeepLatecomersFew(character, source_character);
  StartFirstCastInitCD(character->m_card->m_normal_attack);
  character->m_pos_dic[EnumCharacterState::AttackPoint] = source_character->m_pos_dic[EnumCharacterState::AttackPoint];
}

// An on-hook battle has no wave's end that clears the field of clones, so the oldest ones make room.
void LogicBattleManager::KeepLatecomersFew(const LogicCharacter* latest, const LogicCharacter* source_character) {
  // The count includes the newest unit but not its source. With 20 others of its side alive it
  // comes to 21, and one has to go. Units are appended to the list, so the first match is the
  // oldest, and there is one whenever the count is above the limit.
  constexpr size_t kMost = 20;  // on a side
  const CharacterList& all = m_wave_end_to_clear_character;
  const auto fights = [=](const LogicCharacter* unit) {
    return !unit->m_card->is_dead && unit->m_card->is_player == latest->m_card->is_player && unit != source_character;
  };
  if (static_cast<size_t>(std::ranges::count_if(all, fights)) <= kMost) return;
  (*std::ranges::find_if(all, fights))->MakeRoom();
}

// A unit that can change its form is copied in the other one.
RPGBattleCard* LogicBattleManager::AddCardModel(RPGBattleCard* source) {
  return AddCardModel(source, source->HasTwin() ? source->m_twin_id : source->type_id);
}

RPGBattleCard* LogicBattleManager::AddCardModel(RPGBattleCard* source, int32_t type_id) {
  RPGBattleCard* card = RPGBattleCardModel::GetCardById(type_id, source->is_titan, this);
  card->is_player = source->is_player;
  card->CloneFrom(*source);
  // Comes after CloneFrom, so that the copy of a boss is no boss, whatever the clone brings along.
  card->is_boss = false;
  return card;
}

// Keeps the source's own type, without the change to the twin that AddCardModel(source) makes. It
// gives a card only; the unit and its place on an object list are up to the caller.
RPGBattleCard* LogicBattleManager::AddCharacterObject(RPGBattleCard* source) {
  RPGBattleCard* card = AddCardModel(source, source->type_id);
  card->character_type = EnumCharacterType::SpecialObject;
  return card;
}

void LogicBattleManager::add_new_character_object(LogicCharacter* character, bool is_player) {
  (is_player ? m_cur_left_wave_character_object : m_cur_right_wave_character_object).push_back(character);
}

void LogicBattleManager::remove_new_character_object(LogicCharacter* character, bool is_player) {
  Remove(is_player ? m_cur_left_wave_character_object : m_cur_right_wave_character_object, character);
}

// An on-hook battle goes on for hours, so nothing may keep stepping or counting for those who are gone.
void LogicBattleManager::RemoveCharacter(LogicCharacter* character) {
  // The unit leaves the lists and the cache first, then its frame updates and delayed calls end,
  // and only then is it retired. If a step were left out, something could still reach it after the
  // arena has let it go.
  Remove(SideOf(*this, character), character);
  ForgetAwake();
  Remove(m_cur_wave_die_character, character);
  character->EndFrameUpdate();
  mLogicFrameTimer->RemoveObjectAllDelayFrame(character);
  View().Play(character, UnitCue::Destroy);
  m_statistics.ForgetStatus(character);
  RetireUnit(character);
}

// Retires the unit and its buffs, but not the card. The buffs are read through the card, so they
// are handed over while the unit is still at hand.
void LogicBattleManager::RetireUnit(LogicCharacter* character) {
  Remove(m_wave_end_to_clear_character, character);
  for (BSMBuffBase* buff : character->m_card->buff_list) m_arena.Retire(buff);
  m_arena.Retire(character);
}

// Buffs last longer than anything else that remembers a unit.
void LogicBattleManager::SweepRetired() {
  const CharacterList& targets = m_cur_right_wave_character_priority_with_distance;
  // One set of plain addresses serves for units, cards, skills and effects alike. A new member
  // that keeps a pointer to something that can be retired has to be added here.
  std::unordered_set<const void*> needed(targets.begin(), targets.end());  // the first of a type stands for all
  for (const LogicCharacter* unit : GetBothSides()) {
    needed.insert({unit->m_cur_target, unit->GetFollowTarget()});
    needed.insert(unit->summon_hero.begin(), unit->summon_hero.end());
    for (const BSMBuffBase* buff : unit->m_card->buff_list) {
      needed.insert(
          {buff->giver_card, buff->target_card, buff->source_skill, buff->source_skill_segment, buff->source_effect});
    }
  }
  m_arena.Sweep(needed);
}

void LogicBattleManager::RemoveAllCharacterShow() {
  ForEachAlive([this](LogicCharacter* character) {
    View().Play(character, UnitCue::StopFocusEffect);
    Rules().ClearAllBuffEffect(character);
  });
}

void LogicBattleManager::ClearWaveEndToClearCharacters() {
  // The member is emptied first, so the loop works on a list that nobody else changes. The newest
  // go first. Units of the right side are sought in the current wave, so this has to run before
  // the next wave takes its place.
  const CharacterList leaving = std::exchange(m_wave_end_to_clear_character, {});
  for (auto character = leaving.rbegin(); character != leaving.rend(); ++character) {
    Remove(SideOf(*this, *character), *character);
    View().ReleaseCharacter(*character);
  }
  ForgetAwake();
}

// The id decides between units in the same slot, because std::sort doesn't keep the order of
// equals. Slot and id (2, 5), (1, 9), (1, 7) become (1, 7), (1, 9), (2, 5).
void LogicBattleManager::SortByPos(CharacterList& characters) {
  std::sort(characters.begin(), characters.end(), [](const LogicCharacter* a, const LogicCharacter* b) {
    return std::pair(a->m_card->m_pos, a->m_card->id) < std::pair(b->m_card->m_pos, b->m_card->id);
  });
}

CharacterList LogicBattleManager::GetBothSides() const {
  CharacterList both = m_cur_left_wave_character;
  both.insert(both.end(), m_cur_right_wave_character->begin(), m_cur_right_wave_character->end());
  return both;
}

// Death is tested at each unit's turn, not when the walk begins. Resting units are passed over
// unless one is woken during the walk.
void LogicBattleManager::ForEachAlive(const std::function<void(LogicCharacter*)>& action) const {
  for (LogicCharacter* character : UnitWalk(*this)) {
    if (!character->m_card->is_dead) action(character);
  }
}

// -- Those who rest

const CharacterList& LogicBattleManager::GetAwake(bool is_player) const {
  const CharacterList& side = is_player ? m_cur_left_wave_character : *m_cur_right_wave_character;
  // As long as nobody has been laid to rest, the side itself is the answer and nothing is copied.
  if (!m_hasResting) return side;
  AwakeUnits& awake = is_player ? m_awakeLeft : m_awakeRight;
  // Rebuilds the extract when it was forgotten or when the right side has moved on to another
  // wave's list. The returned reference changes with the next rebuild, so a caller that may alter
  // the sides has to copy it, as UnitWalk does.
  if (std::exchange(awake.side, &side) != &side) {
    awake.units.clear();
    std::ranges::copy_if(side, std::back_inserter(awake.units), std::not_fn(&LogicCharacter::is_resting));
  }
  return awake.units;
}

// A null address matches no side, so the next GetAwake filters anew.
void LogicBattleManager::ForgetAwake() {
  m_awakeLeft.side = m_awakeRight.side = nullptr;
}

void LogicBattleManager::LayToRest(LogicCharacter* character) {
  character->Rest();
  // Rest may leave the unit awake; then the cache still holds and is kept.
  if (!character->is_resting) return;
  m_hasResting = true;
  ForgetAwake();
}

void LogicBattleManager::Wake(LogicCharacter* character) {
  character->is_resting = false;
  // A UnitWalk under way compares this count after each unit and, when it has changed, goes on
  // with the full lists.
  ++m_wakings;
  ForgetAwake();
}

// -- Moves

void LogicBattleManager::MoveBeforeAttack(const CharacterList& characters) {
  for (LogicCharacter* character : characters) MoveAttackPoint(character);
}

// The attack point is copied to Adjust before the move starts, and the search for a target begins
// only on arrival.
void LogicBattleManager::MoveAttackPoint(LogicCharacter* character) {
  character->SwitchState(EnumCharacterState::AttackPoint, [](LogicCharacter* unit) {
    unit->m_pos_dic[EnumCharacterState::Adjust] = unit->m_pos_dic[EnumCharacterState::AttackPoint];
    unit->DoMove([](LogicCharacter* arrived) { arrived->FindOrFollowTarget(); }, nullptr, false,
                 EnumWalkActionType::Walk);
  });
}

void LogicBattleManager::RestSecondThenFindTarget(LogicCharacter* character, LogicFrameTimer& timer) {
  constexpr int32_t kRestFrames = 40;
  character->mLogicBattleManager->View().Play(character, UnitCue::Idle);
  timer.DelayFrame(kRestFrames, [character] {
    character->mLogicBattleManager->View().PlayWalkAction(character, EnumWalkActionType::Walk);
    character->FindOrFollowTarget();
  });
}

// The area is tested first, as the search for enemies runs only if the place is free.
bool LogicBattleManager::JudgeCanMove(LogicCharacter* ch, const Vector3Fix& target) {
  return CanMoveTargetByArea(ch, target) && CanMoveTargetByRange(ch, target);
}

// No unit steps into an area that a teammate holds, alive or dead.
bool LogicBattleManager::CanMoveTargetByArea(LogicCharacter* ch, const Vector3Fix& target) {
  return std::ranges::none_of(SideOf(*this, ch), [&](const LogicCharacter* other) {
    // The unit is told apart by card id, so its own area doesn't block a small step within it.
    return other->m_card->id != ch->m_card->id &&
           RPGBattleMapUtil::InSameArea(RPGBattleConfig::GetMapConfig(), other->GetPosition(), target,
                                        m_map_model.m_map_coordinate_origin);
  });
}

// A unit that reaches an enemy only steps where it still reaches one.
bool LogicBattleManager::CanMoveTargetByRange(LogicCharacter* ch, const Vector3Fix& target) {
  const auto reachesEnemy = [&](const Vector3Fix& place) {
    const RPGBattleCard& card = *ch->m_card;
    return !GetEnemiesInDis(place, card.is_player, card.m_normal_attack->range_type, card.MoveAttackRangeX(),
                            card.MoveAttackRangeZ(), false, false, ch->m_cur_target_dir)
                .empty();
  };
  // A unit that reaches nobody may go anywhere. One that does is refused a place from which it
  // would reach nobody.
  return !reachesEnemy(ch->GetPosition()) || reachesEnemy(target);
}

fp LogicBattleManager::GetMapMinZ() const {
  return m_map_model.m_map_coordinate_origin.z;
}

fp LogicBattleManager::GetMapMaxZ() const {
  // With an origin at -3, rows 1 wide and 6 of them, the upper edge is at 3.
  return GetMapMinZ() + m_map_model.m_unit_width * fp(RPGBattleConfig::GetMapConfig().map_vertical_unit_num);
}

fp LogicBattleManager::GetCameraCenterX() const {
  // Waves count from 1 and the index from 0, so wave 1 asks for entry 0.
  return m_map_model.GetCameraPosXByIndex(m_cur_right_wave - 1);
}

// -- First casts

// The enemies don't wait for ever for a left side that is held and never comes.
void LogicBattleManager::BeginFight(LogicCharacter* character) {
  constexpr int32_t kLongestWait = 600;
  if (m_has_first_enter_atk_state_player) return;
  if (IsFirstEnterAttackStatePlayer(character)) return BeginFirstCastSkillInitCD();
  mLogicFrameTimer->DelayFrame(kLongestWait, [this, wave = m_cur_right_wave] {
    // The wave is the one captured at the start, so a late timer does nothing in the next wave.
    // The exchange stands last: the flag is set only if the other tests let it pass, and of
    // several waiting timers only the first starts the cooldowns.
    if (m_cur_right_wave != wave || m_battle_end || std::exchange(m_has_first_enter_atk_state_player, true)) return;
    BeginFirstCastSkillInitCD();
  });
}

// True just for the left unit that finds the flag unset, and it sets it. Units of the right side
// leave it alone.
bool LogicBattleManager::IsFirstEnterAttackStatePlayer(LogicCharacter* character) {
  if (!character->m_card->is_player) return false;
  return !std::exchange(m_has_first_enter_atk_state_player, true);
}

void LogicBattleManager::BeginFirstCastSkillInitCD() {
  ForEachAlive([](LogicCharacter* character) { StartFirstCastInitCD(character->m_card->GetFirstCastSkill()); });
}

// The skill must not be null. JoinFight calls this for a latecomer's normal attack, since the
// common start may be over by then.
void LogicBattleManager::StartFirstCastInitCD(RPGBattleSkill* skill) {
  skill->m_cur_cd = skill->FinalInitCD();
  skill->m_in_cast_first_cast_init_cd = true;
  skill->m_start_cd = true;
}

bool LogicBattleManager::CheckNewhandAllCanCastSkill() const {
  return m_is_first && !m_left_has_cast_skill;
}

// The dead on the list count too, and an empty side gives true.
bool LogicBattleManager::CheckAllCanCastSkill() const {
  return std::ranges::all_of(m_cur_left_wave_character,
                             [](const LogicCharacter* character) { return character->m_card->IsEnergyFull(); });
}
