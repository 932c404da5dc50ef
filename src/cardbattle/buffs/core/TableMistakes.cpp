/*
 * Looks through the units, waves and relics of a battle's input, and through the table rows and
 * timelines that they lead to, for entries that are missing, out of range or without effect.
 * FindMistakes hands everything to one MistakeList, whose checks descend from unit to skill,
 * segment and effect. On the way down each passes on a name that grows into the path of the entry,
 * so a message says where to look. The input and the tables are only read, and the result is a
 * list of sentences, empty if nothing was found.
 */
#include "cardbattle/buffs/core/TableMistakes.h"

#include <algorithm>
#include <map>
#include <optional>

#include "cardbattle/buffs/calculator/TargetRules.h"
#include "cardbattle/buffs/core/BuffRegistry.h"
#include "cardbattle/buffs/modifiers/SummonedHero.h"
#include "cardbattle/sim/BattleTables.h"
#include "cardbattle/sim/data/CardModels.h"
#include "cardbattle/sim/data/InputCheck.h"
#include "cardbattle/sim/data/SkillShow.h"

namespace {

// Whether anything sets off the effects with this condition, in a segment or in a passive part.
bool IsEverMet(int32_t condition, bool is_passive, bool is_of_equipment) {
  // Mirrors which conditions the battle code fires, and where. A condition that is fired from a
  // new place has to be added here, otherwise its effects are reported as never met.
  switch (static_cast<BSMEffectTriggerCondition>(condition)) {
    using enum BSMEffectTriggerCondition;
    // In a passive part this is met only for equipment, and CheckRelic passes relics as such.
    case SkillUsed:
      return !is_passive || is_of_equipment;
    case RandomControll:
    case FlowerAlive:
      return !is_passive;
    case BattleBegin:
    case FlowerDie:
    case BeforeLargeDamage:
    case BeforeSkillUsed:
    case FriendDie:
    case WaveStart:
    case BeAttacked:
    case TriggerByAttackTriggerBuff:
    case NormalAttack:
    case BuffTigger:
    case SublethalDamage:
    case SelfDie:
    case KillEnemy:
    case AppointAttackTrigger:
    case CharacterDie:
    case EnemyDie:
    case RateTrigger:
    case SelfKillEnemy:
      return is_passive;
    default:
      return false;
  }
}

// Whether a buff of the same segment gives the effects with this condition, in a passive part as well.
bool IsMetByBuff(int32_t condition, const CardSkillCobra::SkillEffect& group) {
  using enum BSMEffectTriggerCondition;
  // Each condition is paired with the kind of buff that gives its effects, so a passive part may
  // hold these conditions if the buff stands beside them.
  constexpr std::pair<BSMEffectTriggerCondition, int32_t> kGivers[] = {{SkillUsed, EnumBSMBuffType::EnhanceCure},
                                                                       {SkillUsed, EnumBSMBuffType::EnhanceForbidCure},
                                                                       {RandomControll, EnumBSMBuffType::RandomControl},
                                                                       {FlowerAlive, EnumBSMBuffType::Flower}};
  return std::ranges::any_of(kGivers, [&](const auto& giver) {
    // Number 3 of an effect is its kind. An effect with RandomControll is thus accepted when any
    // effect of the same group is a RandomControl.
    const auto isIt = [&](const std::vector<int32_t>& effect) { return effect.at(3) == giver.second; };
    return condition == static_cast<int32_t>(giver.first) && std::ranges::any_of(group.e, isIt);
  });
}

int32_t CountSegments(const CardSkillCobra& row) {
  int32_t count = 0;
  // A group is played t times, and one with a t of 0 or less not at all: 2, 0, -1 and 3 make 5
  // segments.
  for (const CardSkillCobra::SkillEffect& group : row.n) count += std::max(group.t, 0);
  return count;
}

bool DealsDamage(const CardSkillCobra::SkillEffect& group) {
  constexpr int32_t kAttack = 1;
  return group.t > 0 && group.d.a2 == kAttack && !group.d.a1.empty();
}

// How many segments a timeline plays, if that follows from its actions alone.
std::optional<int32_t> CountStrikes(const RPGBattleSkillShow& show) {
  int32_t count = 0;
  for (const RPGBattleEffectAction& action : show.action_list) {
    using enum EnumRPGBattleEffectActionType;
    // How often these strike can't be told from the action, so the whole count is given up rather
    // than guessed, and CheckTimeline then stays silent.
    if (action.action_type == Bump || action.action_type == ReleaseSkill) return std::nullopt;
    if (action.action_type == Damage) ++count;
    if (action.action_type != Bullet || !action.bullet) continue;
    // Each hop or hit may take another segment.
    if (action.bullet->ejection_count != 0 || action.bullet->IsPenetrate()) return std::nullopt;
    // A plain bullet takes one segment, as a Damage action does: two of those and one bullet make
    // 3.
    if (!action.bullet->cant_damage) ++count;
  }
  return count;
}

// Most actions need a member that says how.
bool DoesAnything(const RPGBattleEffectAction& action) {
  // There is no default, so that compilers which warn of unhandled enumerators point here when a
  // type is added. A number outside the enumeration falls through to false.
  switch (action.action_type) {
    using enum EnumRPGBattleEffectActionType;
    case Effect:
    case Laser:
      return action.effect != nullptr;
    case Bullet:
      return action.bullet != nullptr;
    case Bump:
      return action.bump != nullptr;
    case Move:
      return action.move != nullptr;
    case ReleaseSkill:
      return action.release_skill != nullptr;
    case Teleport:
      return action.teleport != nullptr;
    case Damage:
    case CanReleaseNextSkill:
    case FaceSkillSegmentTarget:
      return true;
    case None:
      break;
  }
  return false;
}

// Gathers the messages in the order in which they are found. The checks add to the list and go on,
// so that one run shows as much as possible; they return early only where nothing is left to look
// at.
class MistakeList {
 public:
  void CheckUnit(const RPGBattleDataStruct& unit, bool is_titan) {
    // Titans are spared the checks of combos, of the hero's row and of timelines; their skills are
    // checked like those of others.
    if (!is_titan) {
      CheckCombos(unit.skill_id_list);
      CheckHero(unit);
    }
    for (const int32_t id : SkillIdsOf(unit, is_titan)) {
      // A skill that the unit has but that isn't in skill_id_list counts as equipment, which
      // decides whether SkillUsed is met in its passive part.
      CheckSkill(id, std::ranges::find(unit.skill_id_list, id) == unit.skill_id_list.end());
    }
  }

  void CheckSkill(int32_t id, bool is_equipment) {
    const CardSkillCobra* row = BattleTables::Current().GetCardSkillCobraByID(id);
    const std::string name = "game_card_skill_cobra " + std::to_string(id);
    // Without the row there is nothing further to check. CheckTimeline skips such a skill silently
    // because it is reported here.
    if (!row) return Add(name + " is missing, so a unit has a locked skill");
    if (CountSegments(*row) == 0 && row->p.t <= 0) Add(name + " has neither segments nor a passive part");
    CheckNumbers(*row, name);
    CheckGroup(row->p, name + ".p", [&](int32_t condition) { return IsEverMet(condition, true, is_equipment); });
    for (size_t i = 0; i < row->n.size(); ++i) {
      const std::string place = name + Numbered(".n", i);
      CheckGroup(row->n[i], place, [](int32_t condition) { return IsEverMet(condition, false, false); });
      // Only segments that are played have their strikes checked. The passive part goes through
      // CheckGroup alone.
      if (row->n[i].t > 0) CheckDamage(row->n[i].d, place + ".d");
    }
  }

  void CheckRelic(const RPGBattleRelic& relic, const std::string& name) {
    CheckSkill(relic.skill_id, true);
    CheckKind(name + ".camp_value", relic.camp_value, 0, 3);
    CheckKind(name + ".property_value", relic.property_value, 0, 3);
  }

  // The units of one side that fight at the same time.
  void CheckPlaces(const std::vector<RPGBattleDataStruct>& units, const std::string& name) {
    // Maps a position to the index of the first unit there. As emplace keeps the old entry, a
    // third unit at that position is also compared with the first.
    std::map<int32_t, size_t> slots;
    for (size_t i = 0; i < units.size(); ++i) {
      const std::string unit = Numbered(name, i);
      if (units[i].a.at(5) <= 0) Add(unit + ".a[5], its HP, is " + std::to_string(units[i].a[5]));
      // A unit with an init_pos of its own takes up no slot, so its m_pos may repeat another's.
      if (units[i].init_pos != Engine::Vector3()) continue;
      const auto [other, is_free] = slots.emplace(units[i].m_pos, i);
      if (!is_free) Add(unit + " has the same m_pos as " + Numbered(name, other->second));
    }
  }

  std::vector<std::string> found;

 private:
  static std::string Numbered(const std::string& list, size_t index) {
    return list + "[" + std::to_string(index) + "]";
  }
  void Add(std::string mistake) {
    // Units often share skills, so the same mistake turns up repeatedly; it is kept once.
    if (std::ranges::find(found, mistake) == found.end()) found.push_back(std::move(mistake));
  }
  void CheckHero(const RPGBattleDataStruct& unit) {
    const int32_t id = unit.a.at(0);
    // A hero without a row only skips these checks. Its timelines are still looked at below.
    if (const GameMaxHero* hero = BattleTables::Current().GetMaxHeroByID(id)) {
      const std::string name = "game_max_hero " + std::to_string(id);
      // 0 is a missing member.
      CheckKind(name + ".a.a1, the camp,", hero->a.a1, 1, 4, 0);
      CheckKind(name + ".rpg.a.a1, the line,", hero->rpg.a.a1, 1, 3, 0);
      CheckKind(name + ".rpg.a.a2, the main attribute,", hero->rpg.a.a2, 1, 3, 0);
      CheckKind(name + ".rpg.a.a12, the kind of attack,", hero->rpg.a.a12, 1, 2, 0);
      CheckKind(name + ".rpg.a.a17, the shape of the attack,", hero->rpg.a.a17, 0, 2);
    }
    const std::vector<MergedSkill> skills = SkillsOfUnit(unit.skill_id_list, false);
    // Timelines count skills from 1. The list is the merged one, so a combo is checked as the
    // skill that it becomes.
    for (size_t i = 0; i < skills.size(); ++i) CheckTimeline(id, static_cast<int32_t>(i) + 1, skills);
  }

  void CheckKind(const std::string& name, int32_t kind, int32_t first, int32_t last,
                 std::optional<int32_t> also = std::nullopt) {
    // An empty `also` equals no number, so it lets nothing more through. For the range 1 to 4 with
    // 0 allowed as well, 0 passes and 5 is reported as "is 5, not 1 to 4".
    if ((kind >= first && kind <= last) || kind == also) return;
    Add(name + " is " + std::to_string(kind) + ", not " + std::to_string(first) + " to " + std::to_string(last));
  }

  void CheckNumbers(const CardSkillCobra& row, const std::string& name) {
    constexpr size_t kAttribute = 6;
    CheckKind(name + ".a[0], its type,", row.a.at(0), 0, 4);
    // The kind of damage matters only if some segment attacks, so skills that merely heal or give
    // buffs may leave it out.
    if (std::ranges::any_of(row.n, DealsDamage)) CheckKind(name + ".a[3], the kind of damage,", row.a.at(3), 1, 2);
    CheckKind(name + ".a[10], the shape of its areas,", row.a.at(10), 0, 2);
    for (size_t i = 0; i < row.u.size(); ++i) {
      const std::vector<int32_t>& factors = row.u[i];
      // CalculateSkillSegmentValue leaves the attribute to its caller when a row is too short to
      // name one, and a ratio of 0 makes the attribute meaningless.
      if (factors.size() <= kAttribute || factors[0] == 0) continue;
      // The tens only say whose attribute it is, so 2 and 12 are the same one here.
      CheckKind(name + Numbered(".u", i) + "[6], the attribute without its tens,", factors[kAttribute] % 10, 1, 7);
    }
  }

  // A segment strikes, heals or revives by the attributes that it names.
  void CheckDamage(const CardSkillCobra::SkillEffect::SkillEffectD& damage, const std::string& name) {
    constexpr int32_t kHeal = 2, kRevival = 3, kLastAttribute = 6;
    using enum EnumBSMTargetType;
    const auto target = static_cast<EnumBSMTargetType>(damage.a0);
    // A kind of 0 means that the segment only carries effects. Then it needs neither targets nor
    // attributes, and the checks below let it pass.
    CheckKind(name + ".a2", damage.a2, 0, kRevival);
    if (damage.a2 != 0 && target == None) Add(name + ".a0 is 0, so the segment has no targets");
    if (damage.a2 == kRevival && target != RecentDeadFriend && target != Oneself) {
      Add(name + ".a0 is " + std::to_string(damage.a0) + ", but a revival needs 17 or 6");
    }
    if (damage.a2 != 0) {
      for (const std::vector<int32_t>& entry : damage.a1) CheckKind(name + ".a1", entry.at(0), 1, kLastAttribute);
    }
    // An attack may go without attributes, as DealsDamage allows for, but a heal or a revival
    // would have nothing to give.
    if (damage.a2 >= kHeal && damage.a1.empty()) Add(name + ".a1 is empty, so the segment gives no HP");
  }

  // Chooses the timeline as a cast does.
  void CheckTimeline(int32_t type_id, int32_t skill_index, const std::vector<MergedSkill>& skills) {
    using Shows = RPGBattleSkillShowModel;
    const MergedSkill& skill = skills[skill_index - 1];
    const CardSkillCobra* row = BattleTables::Current().GetCardSkillCobraByID(skill.skill_id);
    // A purely passive skill is never cast, so it needs no timeline.
    if (!row || row->a.at(0) == static_cast<int32_t>(EnumRPGBattleSkillType::PurePassive)) return;
    std::string id = Shows::GetSkillComboShowId(type_id, skill_index, skill.combo_skill_index);
    // Each step is taken only if the former id has no timeline: the skill's own, the one for index
    // 0 of the unit's type, a common one for first or other skills, and at last "0-1".
    if (!Shows::GetRPGBattleSkillShowById(id)) id = Shows::GetSkillShowId(type_id, 0);
    if (!Shows::GetRPGBattleSkillShowById(id)) id = skill_index == 1 ? "0-1" : "0-0";
    if (!Shows::GetRPGBattleSkillShowById(id)) id = "0-1";
    const auto show = Shows::GetRPGBattleSkillShowById(id);
    if (show) CheckActions(*show, skill_index, static_cast<int32_t>(skills.size()));
    const std::optional<int32_t> strikes = show ? CountStrikes(*show) : std::nullopt;
    // More strikes than segments do no harm, but with fewer some segments are never played. Groups
    // with a t of 1 and 2 under a timeline of 2 strikes give "plays 2 of the 3 segments".
    if (!strikes || *strikes >= CountSegments(*row)) return;
    Add("the timeline " + id + " plays " + std::to_string(*strikes) + " of the " + std::to_string(CountSegments(*row)) +
        " segments of game_card_skill_cobra " + std::to_string(skill.skill_id));
  }

  void CheckActions(const RPGBattleSkillShow& show, int32_t skill_index, int32_t skill_count) {
    for (size_t i = 0; i < show.action_list.size(); ++i) {
      const RPGBattleEffectAction& action = show.action_list[i];
      // Positions start at 1, so the 0 of an action that releases nothing matches neither
      // condition below.
      const int32_t released = action.release_skill ? action.release_skill->idx : 0;
      if (released == skill_index) Add("the timeline " + show.id + " plays its own skill again and again");
      if (released > skill_count) {
        Add("the timeline " + show.id + " plays the skill " + std::to_string(released) +
            ", which the unit doesn't have");
      }
      if (DoesAnything(action)) continue;
      Add("the timeline " + show.id + " has an action that does nothing: " + Numbered("action_list", i) +
          " of action_type " + std::to_string(static_cast<int32_t>(action.action_type)));
    }
  }

  void CheckCombos(const std::vector<int32_t>& skill_ids) {
    for (size_t i = 0; i < skill_ids.size(); ++i) {
      const CardSkillCobra* row = BattleTables::Current().GetCardSkillCobraByID(skill_ids[i]);
      // The partner is named by its position, counted from 1. A missing row and a combo of 0 or
      // less both mean that there is none.
      const size_t partner = row && row->combo > 0 ? row->combo : 0;
      // An ultimate further down the list is accepted only if it names a partner.
      if (row && row->a.at(5) == 1 && i > 0 && partner == 0) {
        Add("game_card_skill_cobra " + std::to_string(skill_ids[i]) +
            " is an ultimate, but not the unit's first skill");
      }
      // For the second of three skills 3 passes, 2 is its own position and 4 is past the end.
      // Having no partner, 0, passes as well.
      if (partner != i + 1 && partner <= skill_ids.size()) continue;
      Add("game_card_skill_cobra " + std::to_string(skill_ids[i]) + ".combo is " + std::to_string(partner) +
          (partner == i + 1 ? ", the skill's own position" : ", but the unit has fewer skills"));
    }
  }

  template <class IsMet>
  void CheckGroup(const CardSkillCobra::SkillEffect& group, const std::string& name, const IsMet& is_met) {
    // A group that is never played can hold no other mistake that matters, so leftover effects are
    // all that is reported.
    if (group.t <= 0) {
      if (!group.e.empty()) Add(name + " has effects, but its t is 0, so nobody gets them");
      return;
    }
    CheckTarget(group.d.a0, name);
    for (size_t i = 0; i < group.e.size(); ++i) {
      const std::vector<int32_t>& effect = group.e[i];
      const std::string place = name + Numbered(".e", i);
      // An effect is a row of numbers: its condition, target, chance and kind come first, in this
      // order. It must have these four, as at() throws on a shorter one.
      if (!is_met(effect.at(0)) && !IsMetByBuff(effect[0], group)) {
        Add(place + " has the condition " + std::to_string(effect[0]) + ", which is never met there");
      }
      if (effect.at(2) <= 0) Add(place + " has no chance to act: its number 2 is " + std::to_string(effect[2]));
      CheckTarget(effect.at(1), place);
      // Number 9 is a further target type, which shorter rows may lack.
      if (effect.size() > 9) CheckTarget(effect[9], place);
      if (!BuffRegistry::IsKnown(effect.at(3))) Add(place + " has the unknown effect " + std::to_string(effect[3]));
      if (effect[3] == EnumBSMBuffType::SummonNewHero) CheckSummonedHero(place);
    }
  }

  void CheckSummonedHero(const std::string& name) {
    const BattleTables& tables = BattleTables::Current();
    const auto miss = [&](const char* table, int32_t id) {
      Add(name + " summons a hero, but " + table + " " + std::to_string(id) + " is missing");
    };
    // The hero's type and skills are constants of the code, not part of the effect, so a table can
    // lack them although the effect itself is sound.
    if (!tables.GetMaxHeroByID(SummonedHero::kType)) miss("game_max_hero", SummonedHero::kType);
    for (const int32_t skill : SummonedHero::kSkills) {
      if (!tables.GetCardSkillCobraByID(skill)) miss("game_card_skill_cobra", skill);
    }
  }

  void CheckTarget(int32_t type, const std::string& name) {
    // 0 passes because not every group or effect names a target. Where a segment can't do without
    // one, CheckDamage reports it.
    if (type == 0 || IsTargetRule(static_cast<EnumBSMTargetType>(type))) return;
    Add(name + " has the unknown target type " + std::to_string(type));
  }
};

}  // namespace

std::vector<std::string> FindMistakes(const RPGBattleInput& input) {
  MistakeList mistakes;
  // In a battle of titans every unit counts as one, whatever its own flag says; elsewhere the flag
  // decides.
  const bool are_titans = LogicBattleManager::IsTitanBattle(static_cast<EnumRPGBattleType>(input.battle_type));
  const auto check = [&](const RPGBattleDataStruct& unit) { mistakes.CheckUnit(unit, are_titans || unit.is_titan); };
  std::ranges::for_each(input.players, check);
  mistakes.CheckPlaces(input.players, "players");
  for (size_t wave = 0; wave < input.enemies.size(); ++wave) {
    std::ranges::for_each(input.enemies[wave].monster_list, check);
    // Each wave is compared only within itself, so units of different waves may share a position.
    mistakes.CheckPlaces(input.enemies[wave].monster_list, "enemies[" + std::to_string(wave) + "].monster_list");
  }
  for (size_t i = 0; i < input.relic_list.size(); ++i) {
    mistakes.CheckRelic(input.relic_list[i], "relic_list[" + std::to_string(i) + "]");
  }
  return mistakes.found;
}
