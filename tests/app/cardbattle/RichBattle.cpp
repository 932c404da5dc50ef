/*
 * Lays tables and texts of its own over those of the sample's battles. The constructor stores
 * skills and titans under ids that the lookups at the end find first; skills and texts that are
 * not stored come from the base class. CrowdedWaves writes those ids into the units of an input,
 * so it needs a living fixture when it is played, while Give puts a buff on a unit without any
 * cast. The skill show and buff effect texts are loaded into models outside the fixture, so a
 * change reaches them only through ReloadTexts.
 */
#include "app/cardbattle/RichBattle.h"

#include "cardbattle/buffs/core/BSMBuffUtil.h"
#include "cardbattle/buffs/core/BuffTypes.h"
#include "cardbattle/sim/data/CardModels.h"
#include "cardbattle/sim/data/SkillRecords.h"
#include "cardbattle/sim/data/SkillShow.h"
#include "framework/config/csv/ResourceList.h"
#include "framework/config/csv/ResourceTables.h"

namespace {

constexpr int32_t kSummonedOrTitan = 3001, kTitansTwin = 3002;
constexpr int32_t kUltimateOfKind = 900000;  // plus the kind of the buff that it gives
// The place in this list is also the index of the player who gets the ultimate in CrowdedWaves.
// ChangeTwin has to stay fourth, because player 3 is the one made a titan.
constexpr int32_t kUltimateKinds[] = {EnumBSMBuffType::SummonNewHero, EnumBSMBuffType::Clone,
                                      EnumBSMBuffType::BombWillBoomInSometimeLater, EnumBSMBuffType::ChangeTwin};

}  // namespace

RichBattle::RichBattle() {
  constexpr int32_t kBombModel = 613020202, kCoin = 150001;
  // The bomb's id gets the resource of the coin, so that loading its model finds something that
  // exists.
  MavoGame::ResourceList::Table()->m_mapIDResInfo.Set(kBombModel, MavoGame::ResourceList::GetResInfo(kCoin));

  const CardSkillCobra plain = *m_tables.GetCardSkillCobraByID(200101);
  m_tables.skills[300111] = plain;  // a summoned hero's
  m_tables.skills[300121] = *m_tables.GetCardSkillCobraByID(200102);
  for (const int32_t kind : kUltimateKinds) {
    CardSkillCobra& skill = m_tables.skills[kUltimateOfKind + kind] = plain;
    skill.u.insert(skill.u.end(), 3, {0, 0, 15000});
    const int32_t interval = kind == EnumBSMBuffType::Clone ? 50000 : 0;  // a clone's life
    // Replaces the effects of the first segment, so the ultimate gives its one buff to the caster
    // and nothing of the plain skill's own.
    skill.n[0].e = {{1, static_cast<int32_t>(EnumBSMTargetType::Oneself), 10000, kind, 0, 0, 0, 0, 0, 0, 1, interval}};
  }
  const std::vector<int32_t> order(5, 5000), swap = {kUltimateOfKind + EnumBSMBuffType::ChangeTwin};
  // The third value names the twin: 3001 leads to 3002, which ends the chain with -1.
  m_tables.titans[kSummonedOrTitan] = {0, 1, kTitansTwin, 300001, {0, -1}, {10000, 0}, {swap}, order, order};
  m_tables.titans[kTitansTwin] = {1, 1, -1, 300001, {0, -1}, {10000, 0}, {swap}, order, order};
}

// The texts outlive the world.
RichBattle::~RichBattle() {
  // The texts must go first, so that the reload finds the base's again. Both happen in the body,
  // while the host is still plugged in, since members are destroyed only after it.
  m_host.texts.clear();
  ReloadTexts();
}

RichBattle::Input RichBattle::CrowdedWaves() {
  constexpr size_t kType = 0, kEnergy = 29;
  const Input input = Read("two_waves");
  for (size_t index = 0; index < std::size(kUltimateKinds); ++index) {
    input->players[index].skill_id_list[0] = kUltimateOfKind + kUltimateKinds[index];
    input->players[index].a[kEnergy] = 10000;
  }
  RPGBattleDataStruct& titan = input->players[3];
  titan.is_titan = true;
  titan.a[kType] = kSummonedOrTitan;
  // Keeps only the first skill, which the loop has just set to the twin's swap, and the levels are
  // cut to the same length.
  titan.skill_id_list.resize(1);
  titan.skill_level_list = {1};
  return input;
}

void RichBattle::Give(int32_t kind, LogicCharacter& giver, LogicCharacter& holder, int32_t value) {
  // The skill, its segment and the effect come from the battle's arena, because the buff goes on
  // using them after this method has returned. Nobody deletes them here.
  BattleArena& arena = giver.mLogicBattleManager->m_arena;
  auto* skill = arena.New<RPGBattleSkill>();
  skill->skill_level = 1;
  skill->skill_index = 2;
  skill->calc_mode = EnumBSMDamageCalculateMode::PhysicalDamage;
  for (int32_t factor : {10000, 5000, 3000, 2000, 10000, 1, 1}) skill->skill_factor_list.push_back({0, 0, factor});
  skill->normal_skill.push_back(arena.New<BSMSkillSegment>());
  skill->normal_skill[0]->source_skill = skill;
  auto* effect = arena.New<BSMEffect>();
  effect->effect_id = kind;
  effect->rate = 10000;
  effect->duration = 200;
  effect->take_effect_interval = 30;
  // Derived from the duration, which must be set before.
  effect->duration_type = GetEffectDurationType(effect->duration);
  effect->source_skill = skill;
  effect->source_skill_segment = skill->normal_skill[0];
  effect->show_icon = true;
  effect->buff_icon_list = {1};
  BSMBuffUtil::AddBuffToTarget(&giver, &holder, effect, value);
}

void RichBattle::UseText(const std::string& name, const std::string& text) {
  m_host.texts[name] = text;
  ReloadTexts();
}

void RichBattle::ReloadTexts() {
  RPGBattleSkillShowModel::InitSkillShow(true, false);
  RPGBattleSkillShowModel::InitBuffEffect(true, false);
}

const GameMaxHero* RichBattle::Tables::GetMaxHeroByID(int32_t id) const {
  // The made id has no hero of its own, so it borrows the record of 2001.
  return GameBattleTables::GetMaxHeroByID(id == kSummonedOrTitan ? 2001 : id);
}

const BattleTitan* RichBattle::Tables::GetTitanByID(int32_t id) const {
  // Only the titans added here exist, and any other id gives null. The pointers stay valid when
  // more are added, as a std::map does not move its entries.
  return titans.contains(id) ? &titans.at(id) : nullptr;
}

const CardSkillCobra* RichBattle::Tables::GetCardSkillCobraByID(int32_t id) const {
  return skills.contains(id) ? &skills.at(id) : GameBattleTables::GetCardSkillCobraByID(id);
}

std::optional<std::string> RichBattle::Host::ReadText(std::string_view name) {
  const auto own = texts.find(name);
  return own == texts.end() ? GameBattleHost::ReadText(name) : own->second;
}
