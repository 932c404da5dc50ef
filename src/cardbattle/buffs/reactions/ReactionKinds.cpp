/*
 * Fills the registry with all reacting buffs by passing it to the add function of one group after
 * another.
 */
#include "cardbattle/buffs/reactions/ReactionKinds.h"

void AddReactionKinds(BuffRegistry& kinds) {
  AddExtraDamageKinds(kinds);
  AddDamageFactorKinds(kinds);
  AddHitKinds(kinds);
  AddWatchedHitKinds(kinds);
  AddSharedHitKinds(kinds);
  AddSkillTriggerKinds(kinds);
  AddCastKinds(kinds);
  AddDeathKinds(kinds);
  AddHealthKinds(kinds);
  AddLinkKinds(kinds);
  AddSegmentKinds(kinds);
  AddBeforeHurtKinds(kinds);
}
