#include "cardbattle/buffs/reactions/ReactionKinds.h"

void AddReactionKinds(BuffRegistry&) {}
