#pragma once

#include "engine/values/StateFields.h"
#include "fightgame/sim/Describing.h"
#include "framework/runtime/DescribeManager.h"

namespace MavoGame {

using Engine::DescribeState;

}  // namespace MavoGame
