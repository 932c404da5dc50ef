/*
 * Picks the targets of a segment, mostly from what the earlier segments of the cast left behind:
 * the units they reached, kept by segment index in the query's dictionaries, and the random or
 * bumped unit stored on a segment or skill. The results therefore depend on earlier segments
 * having been recorded first. The rules mainly read, but LastSkillSegmentDamageRandom also writes
 * to the current segment.
 */
#include "cardbattle/buffs/calculator/HistoryRules.h"

#include <algorithm>

#include "cardbattle/buffs/calculator/TargetPicks.h"

namespace {

const CharacterList* ReachedBy(const SegmentTargets* history, int32_t segment) {
  return history ? history->Find(segment) : nullptr;
}

// The segment before the one that asks; null when there is none.
const BSMSkillSegment* LastSegment(const TargetQuery& query, int32_t index) {
  const RPGBattleSkill* skill = query.SourceSkill();
  // An index equal to the size is allowed because the element read is one lower: with three
  // segments, 3 reads the last one and 4 gives null.
  if (!skill || index < 1 || index > static_cast<int32_t>(skill->normal_skill.size())) return nullptr;
  return skill->normal_skill[index - 1];
}

CharacterList NearestNotReached(const TargetQuery& query, const SegmentTargets* history) {
  CharacterList left = Buffs::Where(query.Enemies(), [&](const LogicCharacter* unit) {
    // The current index is included, so units already recorded for this segment are passed over as
    // well.
    return !HistoryRules::WasReached(history, query.cur_skill_seg_index, unit);
  });
  SortByRange(left, query.card->GetPosition());
  return Buffs::First(left);
}

}  // namespace

bool HistoryRules::WasReached(const SegmentTargets* history, int32_t last_segment, const LogicCharacter* unit) {
  return history && std::ranges::any_of(*history, [&](const SegmentTargets::Entry& reached) {
           // Entries with negative keys are skipped, and the last segment itself is included.
           return reached.key >= 0 && reached.key <= last_segment && Buffs::Contains(reached.value, unit);
         });
}

CharacterList HistoryRules::RandomExcludeLastSkillSegmentTargets(const TargetQuery& query) {
  const CharacterList* last = ReachedBy(query.skill_segment_targets_dict, query.cur_skill_seg_index - 1);
  // Without a record of the previous segment, all enemies stay in the draw.
  const auto is_left = [last](const LogicCharacter* unit) { return !last || !Buffs::Contains(*last, unit); };
  return Buffs::One(DrawCard(Buffs::Where(query.Enemies(), is_left), query.Battle()));
}

CharacterList HistoryRules::NearestExcludeAllFrontSkillSegmentTargets(const TargetQuery& query) {
  return NearestNotReached(query, query.skill_segment_targets_dict);
}

CharacterList HistoryRules::NearestExcludeAllFrontSkillSegmentOneTargets(const TargetQuery& query) {
  return NearestNotReached(query, query.skill_segment_one_targets_dict);
}

// Used only while the player has set a priority target: picks the unit next to it.
CharacterList HistoryRules::NearestExcludeAllFrontSkillSegmentTargetsWithPriority(const TargetQuery& query) {
  const CharacterList first = query.Battle().GetAliveEnemiesWithPriority(query.card, false);
  CharacterList enemies = query.Enemies();
  if (first.empty() || enemies.size() < 2) return {};
  // Sorting by distance from the priority unit puts that unit first, at distance zero, and its
  // closest neighbour at index 1, hence the need for two enemies.
  SortByRange(enemies, first.front()->GetPosition());
  return {enemies[1]};
}

// Spreads the segments over the nearest enemies: the one that was hit most often waits until the others have caught up.
CharacterList HistoryRules::NearestCycle(const TargetQuery& query) {
  // Counts segments, not entries: a unit listed twice by one segment still scores one.
  const auto times_reached = [&query](const LogicCharacter* unit) {
    int32_t times = 0;
    for (int32_t segment = 0; segment < query.cur_skill_seg_index; ++segment) {
      const CharacterList* reached = ReachedBy(query.skill_segment_targets_dict, segment);
      if (reached && Buffs::Contains(*reached, unit)) ++times;
    }
    return times;
  };
  int32_t most = 0;
  for (int32_t segment = 0; segment < query.cur_skill_seg_index; ++segment) {
    const CharacterList* reached = ReachedBy(query.skill_segment_targets_dict, segment);
    for (const LogicCharacter* unit : reached ? *reached : CharacterList()) most = std::max(most, times_reached(unit));
  }
  return Buffs::First(Buffs::Preferring(query.EnemiesByDistance(), [&](const LogicCharacter* unit) {
    // If A was reached by segments 0 and 2, B by 1 and C by none, most is 2, so B and C pass and A
    // waits. The test for zero is needed in the first segment, where most is 0 and nobody can be
    // below it.
    const int32_t times = times_reached(unit);
    return times == 0 || times < most;
  }));
}

CharacterList HistoryRules::SkillSegmentDamageRandom(const TargetQuery& query) {
  if (!query.skill_seg) return {};
  return query.skill_seg->random_target ? Buffs::One(query.skill_seg->random_target)
                                        : query.skill_seg->random_target_list;
}

CharacterList HistoryRules::LastSkillSegmentDamageRandom(const TargetQuery& query) {
  const BSMSkillSegment* last = query.skill_seg ? LastSegment(query, query.skill_seg->index) : nullptr;
  if (!last || !last->random_target) return {};
  // Hands the unit on through the current segment, so that the next segment using this rule finds
  // it there and a chain of them keeps one target.
  query.skill_seg->random_target = last->random_target;
  return {last->random_target};
}

CharacterList HistoryRules::LastSkillSegmentBumpTarget(const TargetQuery& query) {
  const BSMSkillSegment* last = LastSegment(query, query.cur_skill_seg_index);
  LogicCharacter* bumped = last ? last->bump_target : nullptr;
  return bumped && !bumped->m_card->is_dead ? Buffs::One(bumped) : Buffs::First(query.EnemiesByDistance());
}

CharacterList HistoryRules::LastSkillSegmentTargetList(const TargetQuery& query) {
  if (query.SourceSkill() && query.SourceSkill()->random_target) return {query.SourceSkill()->random_target};
  const CharacterList* last = ReachedBy(query.skill_segment_targets_dict, query.cur_skill_seg_index - 1);
  if (!last || query.cur_skill_seg_index < 1) return {};
  // Sorts a copy by card id, so the history keeps its order and the result does not depend on the
  // order of the hits.
  CharacterList reached = *last;
  std::ranges::sort(reached, {}, [](const LogicCharacter* unit) { return unit->m_card->id; });
  return reached;
}
