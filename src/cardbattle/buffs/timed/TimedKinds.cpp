#include "cardbattle/buffs/timed/TimedKinds.h"

void AddTimedKinds(BuffRegistry&) {}
