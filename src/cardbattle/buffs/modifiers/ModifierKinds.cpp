/*
 * Registers the modifier kinds group by group; AddRows enters each row under its effect id as a
 * Modifier and passes on the row's address.
 */
#include "cardbattle/buffs/modifiers/ModifierKinds.h"

#include "cardbattle/buffs/core/BuffRegistry.h"
#include "cardbattle/buffs/modifiers/Modifier.h"

void AddModifierKinds(BuffRegistry& kinds) {
  AddAttributeKinds(kinds);
  AddFactorKinds(kinds);
  AddControlKinds(kinds);
  AddInstantKinds(kinds);
  AddSkillChangeKinds(kinds);
  AddUnitKinds(kinds);
  AddSummonKinds(kinds);
}

void AddRows(BuffRegistry& kinds, std::span<const ModifierRow> rows) {
  for (const ModifierRow& row : rows) kinds.Add<Modifier>(row.effect_id, &row);
}
