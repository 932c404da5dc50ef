#pragma once

#include <span>

class BuffRegistry;
struct ModifierRow;

// The buffs that do their work when they are added, and mostly take it back when they are removed.
void AddModifierKinds(BuffRegistry& kinds);

// The groups that it consists of
void AddRows(BuffRegistry& kinds, std::span<const ModifierRow> rows);  // the rows must outlive the registry
void AddAttributeKinds(BuffRegistry& kinds);
void AddFactorKinds(BuffRegistry& kinds);
void AddControlKinds(BuffRegistry& kinds);
void AddInstantKinds(BuffRegistry& kinds);
void AddSkillChangeKinds(BuffRegistry& kinds);
void AddUnitKinds(BuffRegistry& kinds);
void AddSummonKinds(BuffRegistry& kinds);
