#pragma once

#include <gtest/gtest.h>

#include <string>

#include "engine/content/Resources.h"
#include "engine/module.h"
#include "engine/values/ClassInfo.h"
#include "support/World.h"

// A scene with the program's own built-in resources.
class RenderTest : public testing::Test {
 protected:
  RenderTest() {
    Engine::ClassRegistry& registry = Engine::ClassRegistry::Instance();
    if (registry.Classes().empty()) Engine::DescribeEngine(registry);
    Engine::Resources::SetFolder(std::string(REPOSITORY) + "/content/resources");
  }

  World world;
};
