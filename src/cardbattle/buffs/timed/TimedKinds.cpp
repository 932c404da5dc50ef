/*
 * Registers all timed kinds by handing the same registry to each group's function in turn; a new
 * group needs its call here.
 */
#include "cardbattle/buffs/timed/TimedKinds.h"

void AddTimedKinds(BuffRegistry& kinds) {
  AddPeriodicKinds(kinds);
  AddGrowingBonusKinds(kinds);
  AddFormKinds(kinds);
  AddDrainKinds(kinds);
  AddTriggerWindowKinds(kinds);
  AddCooldownKinds(kinds);
  AddFollowedValueKinds(kinds);
  AddHpKinds(kinds);
  AddSurroundingsKinds(kinds);
  AddAreaKinds(kinds);
  AddFollowKinds(kinds);
  AddFieldObjectKinds(kinds);
  AddImprisonKind(kinds);
}
