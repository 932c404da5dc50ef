/*
 * Turns the input of a battle into cards, and the cards into characters with a place on the field.
 * action_init_battle checks the input, then SetUp runs its steps in a fixed order: the plain
 * settings and the cards of both sides, the map, the characters, and last the battle data that
 * points at their lists. Later steps read what earlier ones have stored in the manager.
 * SpawnCharacter takes the same way from card to character for a single unit that joins the right
 * side later.
 */
#include <algorithm>

#include "base/runtime/GameMistakes.h"
#include "cardbattle/sim/battle/LogicBattleManager.h"
#include "cardbattle/sim/data/CardModels.h"
#include "cardbattle/sim/data/InputCheck.h"
#include "cardbattle/sim/data/TableRows.h"
#include "cardbattle/sim/skill/LogicSkillPlayerMgr.h"
#include "cardbattle/sim/unit/LogicCharacter.h"

// From the battle's input to units that stand on the field.

namespace {

std::vector<std::vector<int32_t>> SkillsOf(const std::vector<RPGBattleTreeSkill>& trees) {
  std::vector<std::vector<int32_t>> skills;
  // A tree without skills still gets its empty list, so the index of a list is the index of its
  // tree.
  for (const RPGBattleTreeSkill& tree : trees) skills.push_back(tree.tree_skill);
  return skills;
}

// By slot, then in the order of the input.
void SortCards(std::vector<RPGBattleCard*>& cards) {
  std::sort(cards.begin(), cards.end(), [](const RPGBattleCard* a, const RPGBattleCard* b) {
    // std::sort may swap equal elements, so the id decides between cards of one slot and the order
    // is the same each time. Cards with slots 2, 1, 2 and ids 5, 6, 7 come out as ids 6, 5, 7.
    return std::pair(a->m_pos, a->id) < std::pair(b->m_pos, b->id);
  });
}

}  // namespace

bool LogicBattleManager::action_init_battle(std::shared_ptr<RPGBattleInput> input, std::string input_str) {
  // The input is looked at only if there has been no set-up yet, and must not be null then. A
  // refusal leaves the manager as it was.
  const auto fault = m_has_inited ? "it has been set up before" : FindFault(*input);
  if (fault) {
    LogMistake("The battle cannot be set up: " + *fault);
    return false;
  }
  SetUp(std::move(input), std::move(input_str));
  return true;
}

void LogicBattleManager::SetUp(std::shared_ptr<RPGBattleInput> input, std::string input_str) {
  mInput = std::move(input);
  mInputStr = std::move(input_str);
  // From here on another action_init_battle is refused, even if one of the steps below throws.
  m_has_inited = true;
  m_time.Init();
  mSkillPlayerMgr = std::make_shared<LogicSkillPlayerMgr>(this);
  mSkillPlayerMgr->StartFrameUpdate();
  CalcBattleFieldRect(Vector3Fix::FromVector3(mInput->battleCenterPos), mInput->battleRotateAngle);
  // Sets the battle type and the number of waves that InitMap takes below, and makes the cards
  // that LoadCharacter needs.
  InitBattleInfo();
  mLogicCountDown.Init(this);
  m_map_model.InitMap(RPGBattleConfig::GetMapConfig(), GetMapType(m_battle_type),
                      RPGBattleMapUtil::GetMapId(m_battle_type, mInput->map_id), m_right_waves);
  LoadCharacter();
  InitBattleData();
  if (IsOnHookBattle()) m_arena.Recycle();
}

void LogicBattleManager::InitBattleInfo() {
  RPGBattleInput& input = *mInput;
  m_battle_type = static_cast<EnumRPGBattleType>(input.battle_type);
  // The flag must be set before the cards are made, because MakeCard looks a card up by it. It is
  // written into the shared input itself, so other holders of that input see it too.
  if (IsTitanBattle(m_battle_type)) {
    for (RPGBattleDataStruct& unit : input.players) unit.is_titan = true;
    for (RPGBattleInputWaveMonster& wave : input.enemies) {
      for (RPGBattleDataStruct& unit : wave.monster_list) unit.is_titan = true;
    }
  }
  m_is_win_already = input.is_win_already;
  mFinalResult = input.finalResult;
  play_win_anim = input.play_win_anim;
  m_camp_restrain_off = input.camp_restrain_off;
  m_not_time_countdown = input.not_time_countdown;
  _mEnergyRecoveryAddition = input.EnergyRecoveryAddition;
  mIsPvpTest = input.isPvpTest;
  m_relic_list = input.relic_list;
  m_skip_show = input.skip_show;
  m_is_record = input.is_record;
  // The seed comes with the input, so two set-ups from the same input start the generator alike.
  m_random_generator = RandomGeneraotr(input.random_seed);
  m_battle_index = input.battle_index;
  m_is_auto_battle = input.is_auto_battle;
  m_chapter_id = input.chapter_id;
  m_floor_id = input.floor_id;
  m_is_first = input.is_first;
  m_right_waves = static_cast<int32_t>(input.enemies.size());
  m_cur_right_wave = 1;
  // MakeCard reads both skill lists and the suppress ratios, so these must be filled before the
  // cards of either side are made.
  m_tree_skill_list = SkillsOf(input.tree_skill_list);
  m_enemy_tree_skill_list = SkillsOf(input.enemy_tree_skill_list);
  m_battle_force_suppress_ratio_list = CalBattleForceSuppressRatio(input.players, input.enemies);
  SetIsPVE();
  InitLeftCards();
  InitRightCards();
}

RPGBattleCard* LogicBattleManager::MakeCard(const RPGBattleDataStruct& data, bool is_player,
                                            bool attribute_factor_active) {
  // The first number of the data is the id to look up. With an empty list at() throws.
  RPGBattleCard* card = RPGBattleCardModel::GetCardById(data.a.at(0), data.is_titan, this);
  card->is_player = is_player;
  // Entry 0 is for the left side and entry 1 for the right. An empty list must not be indexed, so
  // minus one goes on in its place.
  const fp ratio = m_battle_force_suppress_ratio_list.empty() ? fp::minus_one
                                                              : m_battle_force_suppress_ratio_list[is_player ? 0 : 1];
  card->AssignAttributeByDataStruct(data, is_player ? m_tree_skill_list : m_enemy_tree_skill_list, ratio,
                                    attribute_factor_active);
  card->m_soldier_factor =
      TableRows::Scaled(is_player ? mInput->players_soldier_factor : mInput->enemies_soldier_factor);
  return card;
}

void LogicBattleManager::InitLeftCards() {
  for (const RPGBattleDataStruct& data : mInput->players) {
    m_left_card.push_back(MakeCard(data, true, mInput->attribute_factor_active));
    // Cleared after MakeCard, so a unit of the left side is not marked as a boss, whatever its
    // data says.
    m_left_card.back()->is_boss = false;
  }
  // Copied before the sort: this list keeps the order of the input, while m_left_card goes by
  // slot. Both point to the same cards.
  m_left_card_list_for_hack = m_left_card;
  SortCards(m_left_card);
}

void LogicBattleManager::InitRightCards() {
  for (const RPGBattleInputWaveMonster& wave : mInput->enemies) {
    // The reference holds only until the next emplace_back on m_right_card, which may move the
    // lists, so each round takes a new one.
    std::vector<RPGBattleCard*>& cards = m_right_card.emplace_back();
    for (const RPGBattleDataStruct& data : wave.monster_list) {
      const std::vector<int32_t>& a = data.a;
      RPGBattleCard* card = cards.emplace_back(MakeCard(data, false, mInput->attribute_factor_active));
      // Index 43 exists from 44 entries on. A shorter list leaves the type that MakeCard has
      // given.
      if (m_battle_type == EnumRPGBattleType::UndergroundCardBattle && a.size() > 43) {
        card->character_type = static_cast<EnumCharacterType>(a[43]);
      }
      // Zero or less leaves the energy that the card already has.
      if (m_battle_type == EnumRPGBattleType::Campaign && a.size() > 38 && a[38] > 0) card->m_cur_energy = a[38];
    }
    m_right_card_list_for_hack = cards;
    SortCards(cards);
  }
}

// The units of all waves are made now, so they step in this order for the whole battle.
void LogicBattleManager::LoadCharacter() {
  const auto load = [this](const std::vector<RPGBattleCard*>& cards, bool is_player) {
    CharacterList characters;
    for (RPGBattleCard* card : cards) {
      // A card that is dead from the start gets no character, so a wave's list can be shorter than
      // its cards, or even empty.
      if (!card->is_dead) characters.push_back(MakeCharacter(card, is_player));
    }
    return characters;
  };
  m_heroes = m_cur_left_wave_character = load(m_left_card, true);
  for (const std::vector<RPGBattleCard*>& wave : m_right_card) m_right_character.push_back(load(wave, false));
  // Wave 1 is at index 0. The pointer is taken after the loop, because each push_back could move
  // the lists and leave it dangling.
  m_cur_right_wave_character = &m_right_character.at(m_cur_right_wave - 1);
  CalCharacterInitAndAlertPosList();
  SetCharaterLocation();
}

void LogicBattleManager::InitBattleData() {
  // Only pointers are stored, so units that join a list later are seen here too. When another wave
  // becomes the current one, enemy_list stays on the old list until it is assigned again.
  m_battle_data.player_list = &m_cur_left_wave_character;
  m_battle_data.enemy_list = m_cur_right_wave_character;
}

bool LogicBattleManager::SpawnCharacter(const RPGBattleSpawnCharacter& input) {
  // The first fault found decides, so units are counted only once there is a battle. Exactly
  // kMostUnits units already leave no room.
  const auto fault = !m_has_inited                ? "there is no battle"
                     : CountUnits() >= kMostUnits ? "too many are alive"
                                                  : FindFault(input, m_battle_type);
  if (fault) {
    LogMistake("The unit cannot join the battle: " + *fault);
    return false;
  }

  // The card is made for the right side, with the attribute factor off whatever the battle's input
  // says about it.
  LogicCharacter* character =
      m_arena.NewFamily([&] { return MakeCharacter(MakeCard(input.monster, false, false), false); });
  RPGBattleCard* card = character->m_card;
  // A position that came with the card wins over the one from the character's own table.
  character->SetPosition(card->m_init_pos.value_or(character->m_pos_dic[EnumCharacterState::MoveInitPos]));
  RPGBattleSkill* first_cast = card->GetFirstCastSkill();
  // The wave's delays were given out at its start, so a latecomer needs its own. Order 1 is the
  // second entry of the enemies' delays, or the only one if there is just one.
  first_cast->m_init_cd = GetFirstAttackDelayTime(card->type_id, 1, false, card->is_titan);
  character->ResetCurWaveFirstAttackFlag();
  StartFirstCastInitCD(first_cast);
  m_cur_right_wave_character->push_back(character);
  ForgetAwake();
  // The view hears of the unit before the unit enters its first state, so whatever that state
  // shows concerns a unit the view has been told of.
  View().SpawnCharacter(input, character);
  character->SwitchState(EnumCharacterState::FindTarget);
  return true;
}
