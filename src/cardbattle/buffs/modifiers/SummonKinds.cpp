/*
 * Creates units from a buff and enters them into the battle, after asking the manager whether
 * there is room. Clones start from the holder and carry a buff that wears them down; heroes get a
 * card computed from the summoner's attributes; bombs are objects of their own that a timer or the
 * end of the battle sets off. The summoner's summon_hero list links two of the kinds: SummonHero
 * appends to it, and SpeedUpSummoned gives its buff to the last entry. So a hero has to be
 * summoned before it can be sped up. Nothing is recorded through Keep.
 */
#include <algorithm>

#include "base/runtime/GameMistakes.h"
#include "cardbattle/buffs/calculator/TargetPicks.h"
#include "cardbattle/buffs/core/Amounts.h"
#include "cardbattle/buffs/core/BSMBuffUtil.h"
#include "cardbattle/buffs/core/BuffRegistry.h"
#include "cardbattle/buffs/modifiers/Modifier.h"
#include "cardbattle/buffs/modifiers/ModifierKinds.h"
#include "cardbattle/buffs/modifiers/SummonedHero.h"
#include "cardbattle/sim/BattleTables.h"
#include "cardbattle/sim/data/CardModels.h"
#include "cardbattle/sim/unit/LogicBossBomb.h"
#include "engine/values/Format.h"

// Buffs that bring further units onto the field: clones, summoned heroes and bombs. These outlive the buff.

using enum EnumBSMBuffType::Id;
using enum ModifierRow::Whom;

namespace {

constexpr int32_t kNoEnd = -1;

// -- Clones

// Other buffs of the holder say how many there are, and how hard they hit; without the latter they don't attack.
struct CloneOrder {
  int32_t count = 1;
  int32_t attack = 100;
};
CloneOrder ReadCloneOrder(const Modifier& buff, const LogicCharacter* holder) {
  CloneOrder order;
  const auto tryFor = [&](int32_t count, int32_t rate) {
    // Each clone buff rolls for itself, and the highest success counts instead of the sum. If the
    // kinds for 2 and for 4 both succeed, there are 4 clones, in whichever order the buffs are
    // listed.
    if (rate >= buff.Roll()) order.count = std::max(order.count, count);
  };
  for (const BSMBuffBase* other : holder->m_card->buff_list) {
    if (other->effect_id == Gen2Clone) tryFor(2, other->effect_value);
    if (other->effect_id == Gen4Clone) tryFor(4, other->effect_value);
    // With several of these buffs, the last in the list decides.
    if (other->effect_id == EnhanceClone) order.attack = other->effect_value;
  }
  return order;
}

void MakeClones(Modifier& buff, LogicCharacter* holder) {
  const CloneOrder order = ReadCloneOrder(buff, holder);
  // Room is asked for again before each clone, since the one before has taken some. An order of 4
  // with room for 2 ends with two clones.
  for (int32_t i = 0; i < order.count && buff.mLogicBattleManager->HasRoomForUnit(buff.source_skill); ++i) {
    LogicCharacter* clone = buff.mLogicBattleManager->AddCharacter(holder, holder->GetPosition());
    RPGBattleCard& card = *clone->m_card;
    auto& factors = card.m_normal_attack->skill_factor_list;
    card.m_normal_attack->m_start_cd = holder->HasBuff(EnhanceClone);
    // Only the very first factor is replaced. Both list levels are tested because either may be
    // empty, and indexing would then be undefined.
    if (card.m_normal_attack->m_start_cd && !factors.empty() && !factors[0].empty()) factors[0][0] = order.attack;
    // The clone starts unhurt with the holder's full HP, even if the holder itself is wounded.
    card.m_real_cur_hp = card.m_real_max_hp = holder->m_card->MaxHp();
    // The clone is both giver and target, and the value is its whole HP, so one full tick is
    // enough to finish it. The interval of the clone buff thereby sets how long it lasts.
    BSMBuffUtil::AddBuffToTargetNotBySkill({.type = PureDamage,
                                            .giver = clone,
                                            .target = clone,
                                            .duration = kNoEnd,
                                            .interval = buff.take_effect_interval,
                                            .effect_value = card.m_real_cur_hp,
                                            .effect_from = EnumBSMEffectFrom::PurePassiveSkill,
                                            .source_skill = buff.source_skill});
  }
}

// -- Summoned heroes

// As strong as shares of the summoner make it.
RPGBattleCard* MakeSummonedCard(const Modifier& buff, RPGBattleCard& source, const GameMaxHero& hero) {
  // The three rows are the shares for attack, defence and HP. Physical and magic values use the
  // same row, so the hero keeps the summoner's balance between them.
  const fp attack = buff.Row(0);
  const fp defence = buff.Row(1);
  const fp hp = buff.Row(2);
  RPGBattleCard* card = buff.mLogicBattleManager->AddCardModel(&source, SummonedHero::kType);
  card->is_auto_battle = card->is_summon_hero = true;
  AddSkills(*card, {{SummonedHero::kSkills[0]}, {SummonedHero::kSkills[1]}}, hero.rpg.cooldown_init, hero.rpg.cooldown);
  // The base is the summoner's maximum, not its current HP, and the hero starts with all of its
  // own.
  card->m_real_cur_hp = card->m_real_max_hp = Buffs::ShareOf(source.m_real_max_hp, hp);
  card->m_real_physical_attack = Buffs::ShareOf(source.m_real_physical_attack, attack);
  card->m_real_magic_attack = Buffs::ShareOf(source.m_real_magic_attack, attack);
  card->m_real_physical_defense = Buffs::ShareOf(source.m_real_physical_defense, defence);
  card->m_real_magic_defense = Buffs::ShareOf(source.m_real_magic_defense, defence);
  return card;
}

// With more than five alive, the oldest dies.
void KeepSummoned(LogicCharacter* summoner, LogicCharacter* hero) {
  constexpr size_t kMost = 5;
  CharacterList& heroes = summoner->summon_hero;
  // The dead leave the list first, so they don't count towards the limit. Newcomers go to the
  // back, which keeps the oldest at the front.
  std::erase_if(heroes, [](const LogicCharacter* unit) { return unit->m_card->is_dead; });
  heroes.push_back(hero);
  if (heroes.size() <= kMost) return;
  LogicCharacter* oldest = heroes.front();
  oldest->MakeRoom();
  // Removal is by value, so it does no harm if MakeRoom has already taken the unit off the list.
  std::erase(heroes, oldest);
}

void SummonHero(Modifier& buff, LogicCharacter* holder) {
  const GameMaxHero* row = BattleTables::Current().GetMaxHeroByID(SummonedHero::kType);
  if (!row)
    return LogMistake(Engine::Format("game_max_hero {0} is missing, so nobody is summoned", SummonedHero::kType));
  // This is asked before KeepSummoned runs, so the oldest hero is not given up to make the room.
  if (!buff.mLogicBattleManager->HasRoomForUnit(buff.source_skill)) return;
  const fp side = fp(5) / fp(10);
  // The sign turns the offset round for a holder that aims left: with a face direction of 1 along
  // x, the hero stands at x - 0.5 instead of x + 0.5.
  const fp offset = holder->m_cur_target_dir == EnumTarget::TargetLeft ? -side : side;
  const Vector3Fix place = holder->GetPosition() + holder->m_card->mFaceDir * offset;

  LogicBattleManager& battle = *buff.mLogicBattleManager;
  LogicCharacter* hero =
      battle.m_arena.NewFamily([&] { return battle.AddCharacter(MakeSummonedCard(buff, *holder->m_card, *row)); });
  battle.AnyView().LoadSingleCharacter(hero);
  battle.AnyView().InitCharacterBar(hero);
  buff.PlaySound(BattleSound::BuffNormal);
  battle.JoinFight(hero, holder, place);
  KeepSummoned(holder, hero);
}

void SpeedUpSummoned(Modifier& buff, LogicCharacter* holder) {
  if (holder->summon_hero.empty()) return;
  BSMBuffUtil::AddBuffToTargetNotBySkill({.type = SpeedUpSkill,
                                          .giver = buff.giver_card,
                                          .target = holder->summon_hero.back(),
                                          .duration = kNoEnd,
                                          .interval = 1000,
                                          .effect_value = buff.effect_value,
                                          .effect_from = EnumBSMEffectFrom::PurePassiveSkill});
}

// -- Bombs

// Somewhere among the units, off the edges of the rectangle that holds them.
Vector3Fix DrawPlaceAmong(const CharacterList& units, RandomGeneraotr& generator) {
  // The units must not be empty, as minmax needs an element. With units from 0 to 100 along an
  // axis, the draw runs from about 10 to 90. With a single unit the margin is 0 and both limits
  // coincide. The limits are cut to whole numbers.
  const auto draw = [&](fp Vector3Fix::*axis) {
    const auto [lowest, highest] =
        std::ranges::minmax(units, {}, [axis](const LogicCharacter* unit) { return unit->GetPosition().*axis; });
    const fp min = lowest->GetPosition().*axis, max = highest->GetPosition().*axis;
    const fp margin = (max - min) * fp::_0_10;
    return fp(generator.RandRangeInt((min + margin).AsInt(), (max - margin).AsInt()));
  };
  // x is drawn before z. The other order would turn the same random numbers into different places.
  const fp x = draw(&Vector3Fix::x);
  return {x, fp::_0, draw(&Vector3Fix::z)};
}

LogicBossBomb* MakeBomb(LogicCharacter* giver) {
  constexpr int32_t kBombType = 1000;
  LogicBattleManager& battle = *giver->mLogicBattleManager;
  auto* bomb = battle.m_arena.New<LogicBossBomb>(&battle);
  RPGBattleCard* card = battle.AddCharacterObject(giver->m_card);
  // The card comes from the giver's, so its type is replaced before SetCard and Init get to work
  // with it.
  card->type_id = kBombType;
  bomb->SetCard(card);
  bomb->Init();
  bomb->InitTargetDirection(false);
  bomb->StartFrameUpdate();
  return bomb;
}

// It goes off after its time, or when the battle ends before that.
void LayBomb(Modifier& buff, LogicCharacter*) {
  LogicBattleManager& battle = *buff.mLogicBattleManager;
  if (!battle.HasRoomForUnit(buff.source_skill)) return;
  LogicCharacter* giver = buff.giver_card;
  // Delay, damage and radius are read now, and the calls below capture the bomb, the giver and the
  // battle but not the buff. The bomb thus no longer needs the buff once it is laid, unlike the
  // delayed calls in BalanceHp.
  const int32_t delay = buff.Delay();
  const int32_t damage = buff.Parameter(1);
  const fp radius = buff.Share(2);

  LogicBossBomb* bomb = battle.m_arena.NewFamily([giver] { return MakeBomb(giver); });
  const CharacterList enemies = FilterOutForbidSelectedCharacter(battle.GetEnemyCampCharacterList(giver, false));
  // DrawPlaceAmong needs at least one unit. Without a selectable enemy the bomb keeps its initial
  // position and the fall isn't shown, but it is still laid.
  if (!enemies.empty()) {
    bomb->SetPosition(DrawPlaceAmong(enemies, battle.m_random_generator));
    if (const EffectInfo fall = BSMBuffUtil::GetBuffEffectInfoByBuff(&buff, "fall")) {
      battle.View().PlayEffectOnWorld(bomb->GetPosition(), fall.get());
    }
  }
  bomb->SetBombValue(damage, radius);
  bomb->SetDestroyEffect(BSMBuffUtil::GetBuffEffectInfoByBuff(&buff, "boom"));
  battle.add_new_character_object(bomb, bomb->m_card->is_player);
  battle.View().LoadBomb(bomb);

  // The loss of 0 HP serves only as the trigger; the real damage and radius were stored by
  // SetBombValue.
  const auto goOff = [bomb, giver] { bomb->DecreaseHP(0, giver, EnumRPGBattleHudType::PhysicalDamage); };
  // The bomb is registered for the end of the battle first, because the timer needs the returned
  // handle. When the timer fires, it withdraws that registration, so the end of the battle doesn't
  // set the bomb off again.
  const int32_t at_end = battle.mLogicExcuteBattleEnd.WaitUnitlBattleEnd(goOff);
  battle.mLogicFrameTimer->DelayFrame(delay, [&battle, goOff, at_end] {
    goOff();
    battle.mLogicExcuteBattleEnd.RemoveWaitUnitBattleEnd(at_end);
  });
}

constexpr ModifierRow kSummonRows[] = {
    {Clone, Holder, MakeClones},
    {SummonNewHero, Holder, SummonHero},
    {NewHeroImproveSpeed, Holder, SpeedUpSummoned},
    {BombWillBoomInSometimeLater, Holder, LayBomb},
};

}  // namespace

void AddSummonKinds(BuffRegistry& kinds) {
  AddRows(kinds, kSummonRows);
}
