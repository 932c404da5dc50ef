#pragma once

class BuffRegistry;

// The buffs that act while they last: at each interval, or in each frame as the battle around them wants it.
void AddTimedKinds(BuffRegistry& kinds);

// The groups that it consists of
void AddPeriodicKinds(BuffRegistry& kinds);
void AddGrowingBonusKinds(BuffRegistry& kinds);
void AddFormKinds(BuffRegistry& kinds);
void AddDrainKinds(BuffRegistry& kinds);
void AddTriggerWindowKinds(BuffRegistry& kinds);
void AddCooldownKinds(BuffRegistry& kinds);
void AddFollowedValueKinds(BuffRegistry& kinds);
void AddHpKinds(BuffRegistry& kinds);
void AddSurroundingsKinds(BuffRegistry& kinds);
void AddAreaKinds(BuffRegistry& kinds);
void AddFollowKinds(BuffRegistry& kinds);
void AddFieldObjectKinds(BuffRegistry& kinds);
void AddImprisonKind(BuffRegistry& kinds);
