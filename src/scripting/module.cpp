/*
 * Enters MVUtil and then Util in the class registry that is given.
 */
#include "scripting/module.h"

#include "engine/values/TypeInfo.h"
#include "scripting/MVUtil.h"
#include "scripting/Util.h"

void DescribeScripting(Engine::ClassRegistry& registry) {
  registry.Add<MVUtil>();
  registry.Add<Util>();
}
