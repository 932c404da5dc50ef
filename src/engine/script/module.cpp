/*
 * Adds the script state's type to a class registry.
 */
#include "engine/script/module.h"

#include "engine/script/ScriptState.h"
#include "engine/values/TypeInfo.h"

namespace Engine {

void DescribeScript(ClassRegistry& registry) {
  registry.Add<ScriptState>();
}

}  // namespace Engine
