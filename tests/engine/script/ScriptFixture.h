#pragma once

#include <gtest/gtest.h>

#include <string>

#include "engine/script/ScriptState.h"
#include "engine/values/Error.h"
#include "support/EngineClasses.h"

// A script state with all classes of the platform and those that a test adds before.
class ScriptTest : public testing::Test {
 protected:
  ScriptTest() { EngineClasses(); }

  // The chunk's first result as text, or the first line of its error.
  std::string Run(const std::string& chunk) {
    if (!scripts) scripts = Engine::ScriptState::Make();
    try {
      return scripts->Load(chunk, "Test")().Text();
    } catch (const Engine::Error& error) {
      return error.Message().substr(0, error.Message().find('\n'));
    }
  }

  std::shared_ptr<Engine::ScriptState> scripts;
};
