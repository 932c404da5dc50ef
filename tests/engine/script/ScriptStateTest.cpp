#include "engine/script/ScriptState.h"

#include <gtest/gtest.h>

using Engine::ScriptState;

TEST(ScriptState, AnErrorComesBackWithPlaceAndStack) {
  ScriptState scripts;
  EXPECT_EQ(scripts.Run("answer = 42", "first"), "");
  const std::string error = scripts.Run("local function fail() error('answer ' .. answer) end\nfail()", "second");
  EXPECT_NE(error.find("second:1: answer 42"), std::string::npos) << error;
  EXPECT_NE(error.find("stack traceback:"), std::string::npos) << error;
}

TEST(ScriptState, RefusesPrecompiledChunks) {
  ScriptState scripts;
  EXPECT_NE(scripts.Run("\x1bLua", "binary"), "");
}
