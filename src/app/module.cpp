#include "app/module.h"

#include "app/GameMain.h"
#include "engine/values/ClassInfo.h"
#include "engine/values/TypeInfo.h"

void DescribeApp(Engine::ClassRegistry& registry) {
  registry.Add<GameMain>();
}
