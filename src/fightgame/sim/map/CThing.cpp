/*
 * Wraps the address of a thing through the engine's pointer conversion.
 */
#include "fightgame/sim/map/CThing.h"

namespace MavoGame {

Engine::Value ValueOf(CThing& thing) {
  return Engine::Conversion<CThing*>::To(&thing);
}

}  // namespace MavoGame
