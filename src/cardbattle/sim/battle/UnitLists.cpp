#include "cardbattle/sim/battle/UnitLists.h"

#include <algorithm>

#include "cardbattle/sim/battle/LogicBattleManager.h"
#include "cardbattle/sim/data/CardModels.h"
#include "cardbattle/sim/unit/LogicCharacter.h"

namespace {

void Remove(CharacterList& list, const LogicCharacter* character) {
  const auto place = std::find(list.begin(), list.end(), character);
  if (place != list.end()) list.erase(place);
}

CharacterList& SideOf(UnitLists& lists, const LogicCharacter* character) {
  return character->m_card->is_player ? lists.m_cur_left_wave_character : *lists.m_cur_right_wave_character;
}

}  // namespace

// -- Units that join and leave

size_t UnitLists::CountUnits() const {
  const auto isAlive = [](const LogicCharacter* unit) { return !unit->m_card->is_dead; };
  return std::ranges::count_if(m_cur_left_wave_character, isAlive) +
         std::ranges::count_if(*m_cur_right_wave_character, isAlive) + m_cur_left_wave_character_object.size() +
         m_cur_right_wave_character_object.size();
}

bool UnitLists::HasRoomForUnit() {
  if (CountUnits() >= kMostUnits) m_is_overcrowded = true;
  return !m_is_overcrowded;
}

LogicCharacter* UnitLists::MakeCharacter(RPGBattleCard* card, bool looks_right) {
  auto* character = m_battle.m_arena.New<LogicCharacter>(&m_battle);
  character->SetCard(card);
  character->Init();
  character->InitTargetDirection(looks_right);
  character->StartFrameUpdate();
  return character;
}

// It looks to the right on either side, until it has looked for a target.
LogicCharacter* UnitLists::AddCharacter(RPGBattleCard* card) {
  LogicCharacter* character = MakeCharacter(card, true);
  CharacterList& side = SideOf(*this, character);
  side.push_back(character);
  SortByPos(side);
  return character;
}

LogicCharacter* UnitLists::AddCharacter(LogicCharacter* source_character, const Vector3Fix& position) {
  LogicCharacter* copy =
      m_battle.m_arena.NewFamily([&] { return AddCharacter(AddCardModel(source_character->m_card)); });
  m_battle.View().LoadSingleCharacter(copy);
  m_battle.View().InitCharacterBar(copy);
  JoinFight(copy, source_character, position);
  return copy;
}

void UnitLists::JoinFight(LogicCharacter* character, LogicCharacter* source_character, const Vector3Fix& position) {
  character->SwitchState(EnumCharacterState::FindTarget);
  character->SetPosition(position);
  AddWaveEndToClear(character);
  StartFirstCastInitCD(character->m_card->m_normal_attack);
  character->m_pos_dic[EnumCharacterState::AttackPoint] = source_character->m_pos_dic[EnumCharacterState::AttackPoint];
}

// A unit that can change its form is copied in the other one.
RPGBattleCard* UnitLists::AddCardModel(RPGBattleCard* source) {
  return AddCardModel(source, source->HasTwin() ? source->m_twin_id : source->type_id);
}

RPGBattleCard* UnitLists::AddCardModel(RPGBattleCard* source, int32_t type_id) {
  RPGBattleCard* card = RPGBattleCardModel::GetCardById(type_id, source->is_titan, &m_battle);
  card->is_player = source->is_player;
  card->CloneFrom(*source);
  card->is_boss = false;
  return card;
}

RPGBattleCard* UnitLists::AddCharacterObject(RPGBattleCard* source) {
  RPGBattleCard* card = AddCardModel(source, source->type_id);
  card->character_type = EnumCharacterType::SpecialObject;
  return card;
}

void UnitLists::add_new_character_object(LogicCharacter* character, bool is_player) {
  (is_player ? m_cur_left_wave_character_object : m_cur_right_wave_character_object).push_back(character);
}

void UnitLists::remove_new_character_object(LogicCharacter* character, bool is_player) {
  Remove(is_player ? m_cur_left_wave_character_object : m_cur_right_wave_character_object, character);
}

// An on-hook battle goes on for hours, so nothing may keep stepping or counting for those who are gone.
void UnitLists::RemoveCharacter(LogicCharacter* character) {
  Remove(SideOf(*this, character), character);
  Remove(m_cur_wave_die_character, character);
  character->EndFrameUpdate();
  m_battle.mLogicFrameTimer->RemoveObjectAllDelayFrame(character);
  m_battle.View().Play(character, UnitCue::Destroy);
  m_battle.ForgetStatus(character);
  RetireUnit(character);
}

void UnitLists::RetireUnit(LogicCharacter* character) {
  Remove(m_wave_end_to_clear_character, character);
  for (BSMBuffBase* buff : character->m_card->buff_list) m_battle.m_arena.Retire(buff);
  m_battle.m_arena.Retire(character);
}

// Buffs last longer than anything else that remembers a unit.
void UnitLists::SweepRetired() {
  std::unordered_set<const void*> needed;
  for (const LogicCharacter* unit : GetBothSides()) {
    needed.insert({unit->m_cur_target, unit->GetFollowTarget()});
    for (const BSMBuffBase* buff : unit->m_card->buff_list) {
      needed.insert(
          {buff->giver_card, buff->target_card, buff->source_skill, buff->source_skill_segment, buff->source_effect});
    }
  }
  m_battle.m_arena.Sweep(needed);
}

void UnitLists::RemoveAllCharacterShow() {
  ForEachAlive([this](LogicCharacter* character) {
    m_battle.View().Play(character, UnitCue::StopFocusEffect);
    m_battle.Rules().ClearAllBuffEffect(character);
  });
}

void UnitLists::ClearWaveEndToClearCharacters() {
  const CharacterList leaving = std::exchange(m_wave_end_to_clear_character, {});
  for (auto character = leaving.rbegin(); character != leaving.rend(); ++character) {
    Remove(SideOf(*this, *character), *character);
    m_battle.View().ReleaseCharacter(*character);
  }
}

void UnitLists::SortByPos(CharacterList& characters) {
  std::sort(characters.begin(), characters.end(), [](const LogicCharacter* a, const LogicCharacter* b) {
    return std::pair(a->m_card->m_pos, a->m_card->id) < std::pair(b->m_card->m_pos, b->m_card->id);
  });
}

CharacterList UnitLists::GetBothSides() const {
  CharacterList both = m_cur_left_wave_character;
  both.insert(both.end(), m_cur_right_wave_character->begin(), m_cur_right_wave_character->end());
  return both;
}

void UnitLists::ForEachAlive(const std::function<void(LogicCharacter*)>& action) const {
  for (LogicCharacter* character : GetBothSides()) {
    if (!character->m_card->is_dead) action(character);
  }
}

// -- Moves

void UnitLists::MoveBeforeAttack(const CharacterList& characters) {
  for (LogicCharacter* character : characters) MoveAttackPoint(character);
}

void UnitLists::MoveAttackPoint(LogicCharacter* character) {
  character->SwitchState(EnumCharacterState::AttackPoint, [](LogicCharacter* unit) {
    unit->m_pos_dic[EnumCharacterState::Adjust] = unit->m_pos_dic[EnumCharacterState::AttackPoint];
    unit->DoMove([](LogicCharacter* arrived) { arrived->FindOrFollowTarget(); }, nullptr, false,
                 EnumWalkActionType::Walk);
  });
}

void UnitLists::RestSecondThenFindTarget(LogicCharacter* character, LogicFrameTimer& timer) {
  constexpr int32_t kRestFrames = 40;
  character->mLogicBattleManager->View().Play(character, UnitCue::Idle);
  timer.DelayFrame(kRestFrames, [character] {
    character->mLogicBattleManager->View().PlayWalkAction(character, EnumWalkActionType::Walk);
    character->FindOrFollowTarget();
  });
}

bool UnitLists::JudgeCanMove(LogicCharacter* ch, const Vector3Fix& target) {
  return CanMoveTargetByArea(ch, target) && CanMoveTargetByRange(ch, target);
}

// No unit steps into an area that a teammate holds, alive or dead.
bool UnitLists::CanMoveTargetByArea(LogicCharacter* ch, const Vector3Fix& target) {
  return std::ranges::none_of(SideOf(*this, ch), [&](const LogicCharacter* other) {
    return other->m_card->id != ch->m_card->id &&
           RPGBattleMapUtil::InSameArea(RPGBattleConfig::GetMapConfig(), other->GetPosition(), target,
                                        m_battle.m_map_model.m_map_coordinate_origin);
  });
}

// A unit that reaches an enemy only steps where it still reaches one.
bool UnitLists::CanMoveTargetByRange(LogicCharacter* ch, const Vector3Fix& target) {
  const auto reachesEnemy = [&](const Vector3Fix& place) {
    const RPGBattleCard& card = *ch->m_card;
    return !m_battle
                .GetEnemiesInDis(place, card.is_player, card.m_normal_attack->range_type, card.MoveAttackRangeX(),
                                 card.MoveAttackRangeZ(), false, false, ch->m_cur_target_dir)
                .empty();
  };
  return !reachesEnemy(ch->GetPosition()) || reachesEnemy(target);
}

fp UnitLists::GetMapMinZ() const {
  return m_battle.m_map_model.m_map_coordinate_origin.z;
}

fp UnitLists::GetMapMaxZ() const {
  return GetMapMinZ() + m_battle.m_map_model.m_unit_width * fp(RPGBattleConfig::GetMapConfig().map_vertical_unit_num);
}

fp UnitLists::GetCameraCenterX() const {
  return m_battle.m_map_model.GetCameraPosXByIndex(m_battle.m_cur_right_wave - 1);
}

// -- First casts

bool UnitLists::IsFirstEnterAttackStatePlayer(LogicCharacter* character) {
  if (!character->m_card->is_player) return false;
  return !std::exchange(m_has_first_enter_atk_state_player, true);
}

void UnitLists::BeginFirstCastSkillInitCD() {
  ForEachAlive([](LogicCharacter* character) { StartFirstCastInitCD(character->m_card->GetFirstCastSkill()); });
}

void UnitLists::StartFirstCastInitCD(RPGBattleSkill* skill) {
  skill->m_cur_cd = skill->FinalInitCD();
  skill->m_in_cast_first_cast_init_cd = true;
  skill->m_start_cd = true;
}

bool UnitLists::CheckNewhandAllCanCastSkill() const {
  return m_battle.m_is_first && !m_left_has_cast_skill;
}

bool UnitLists::CheckAllCanCastSkill() const {
  return std::ranges::all_of(m_cur_left_wave_character,
                             [](const LogicCharacter* character) { return character->m_card->IsEnergyFull(); });
}
