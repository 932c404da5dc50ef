#include "core/module.h"

#include "core/cipher/module.h"
#include "core/files/module.h"
#include "core/json/module.h"

void DescribeCore(Engine::ClassRegistry& registry) {
  DescribeCipher(registry);
  DescribeFiles(registry);
  DescribeJson(registry);
}
