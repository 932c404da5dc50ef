#pragma once

#include "fightgame/sim/Describing.h"
#include "framework/runtime/DescribeManager.h"

namespace MavoGame {

// Describes fields under their C++ names as running state: scripts reach them, templates and copies don't carry them.
template <auto... Members, class Class>
Engine::TypeInfo<Class>& DescribeState(Engine::TypeInfo<Class>& type) {
  (type.template State<Members>(Engine::MemberName<Members>()), ...);
  return type;
}

}  // namespace MavoGame
