#pragma once

#include <gtest/gtest.h>

#include "engine/content/Resources.h"
#include "support/EngineClasses.h"
#include "support/Repository.h"
#include "support/World.h"

// A scene with the program's own built-in resources.
class RenderTest : public testing::Test {
 protected:
  RenderTest() {
    EngineClasses();
    Engine::Resources::SetFolder(InRepository("content/resources"));
  }

  World world;
};
