#include "cardbattle/buffs/calculator/ShieldKinds.h"

void AddShieldKinds(BuffRegistry&) {}
