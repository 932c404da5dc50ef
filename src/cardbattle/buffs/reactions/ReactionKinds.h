#pragma once

class BuffRegistry;

// The buffs that wait for something to happen: a hit, a cast, a death, a heal. Some only answer what the damage formula
// asks.
void AddReactionKinds(BuffRegistry& kinds);

// The groups that it consists of
void AddExtraDamageKinds(BuffRegistry& kinds);
void AddDamageFactorKinds(BuffRegistry& kinds);
void AddHitKinds(BuffRegistry& kinds);
void AddWatchedHitKinds(BuffRegistry& kinds);
void AddSharedHitKinds(BuffRegistry& kinds);
void AddSkillTriggerKinds(BuffRegistry& kinds);
void AddCastKinds(BuffRegistry& kinds);
void AddDeathKinds(BuffRegistry& kinds);
void AddHealthKinds(BuffRegistry& kinds);
void AddLinkKinds(BuffRegistry& kinds);
void AddSegmentKinds(BuffRegistry& kinds);
void AddBeforeHurtKinds(BuffRegistry& kinds);
