#include "cardbattle/buffs/modifiers/ModifierKinds.h"

void AddModifierKinds(BuffRegistry&) {}
