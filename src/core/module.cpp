#include "core/module.h"

#include "core/json/module.h"

void DescribeCore(Engine::ClassRegistry& registry) {
  DescribeJson(registry);
}
