/*
 * Checks that what a test changes inside a GameWorld is undone when the world ends, that script
 * chunks meet in the globals LuaManager searches, and that a plugged port gives way to the one
 * before it.
 */
#include "support/GameWorld.h"

#include <gmock/gmock.h>

#include "core/files/CrashSink.h"
#include "core/lua/LuaManager.h"
#include "core/settings/Const.h"
#include "engine/scene/FreshState.h"
#include "engine/values/Conversion.h"

namespace {

struct VisitCount {
  int visits = 0;
};
static_assert(Engine::IsPrivateType<VisitCount>());
static_assert(!Engine::IsPrivateType<std::vector<VisitCount>>());

TEST(GameWorld, NothingOutlivesTheWorld) {
  const bool wasRelease = Const::IS_RELEASE;
  {
    GameWorld world;
    world.Run("Const.IS_RELEASE = not Const.IS_RELEASE");
    ++Engine::FreshState<VisitCount>().visits;
    EXPECT_NE(Const::IS_RELEASE, wasRelease);
  }
  EXPECT_EQ(Const::IS_RELEASE, wasRelease);
  EXPECT_EQ(Engine::FreshState<VisitCount>().visits, 0);
}

// base is 40 from the first chunk and Answer, from the second, adds 2, so the 42 needs both in one
// set of globals.
TEST(GameWorld, ChunksRunWhereTheGameLooksForFunctions) {
  GameWorld world;
  EXPECT_THAT(world.ErrorOf("error('no')"), testing::EndsWith(": no"));
  world.StartScripts("base = 40");
  world.Run("function Answer() return base + 2 end");
  EXPECT_EQ(LuaManager::GetLuaFunction("Answer").Invoke<int32_t>(), 42);
}

TEST(GameWorld, APortGoesBackToWhatItWas) {
  Plugged<CrashSink> outer;
  {
    Plugged<CrashSink> inner;
    EXPECT_EQ(&CrashSink::Current(), &inner);
  }
  EXPECT_EQ(&CrashSink::Current(), &outer);
}

}  // namespace
