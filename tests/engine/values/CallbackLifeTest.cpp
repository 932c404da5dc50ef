#include <gtest/gtest.h>

#include "../script/ScriptFixture.h"
#include "engine/scene/Node.h"
#include "engine/scene/Scene.h"
#include "engine/values/Listeners.h"
#include "engine/values/TypeInfo.h"
#include "support/World.h"

// Callbacks and values whose objects and scripts come to their end.
namespace Engine {
namespace {

TEST(CallbackLife, DeadWithItsEngineObject) {
  World world;
  Node* node = World::Make("door");
  int calls = 0;
  Listeners<bool> event;
  event.Add(node, &Node::SetActive);
  const auto lambda = event.Add(node, [&calls](bool) { ++calls; });
  event(false);
  EXPECT_FALSE(node->IsActive());
  DestroyNow(node);
  EXPECT_TRUE(lambda.IsDead());
  EXPECT_FALSE(lambda.IsEmpty());
  event(true);
  EXPECT_EQ(calls, 1);
  EXPECT_TRUE(event.Remove(lambda));
}

TEST(CallbackLife, ValuesOfDestroyedObjectsReadAsNone) {
  World world;
  Node* node = World::Make("door");
  const Value value = node;
  EXPECT_EQ(value.Text(), "door (Engine.Node)");
  EXPECT_EQ(value.AsObject(), node);
  DestroyNow(node);
  EXPECT_EQ(value.AsObject(), nullptr);
  EXPECT_EQ(value.Text(), "");
  EXPECT_FALSE(value.IsNull());
}

class ScriptCallback : public ScriptTest {};

TEST_F(ScriptCallback, EqualByFunctionAndDeadWithItsState) {
  using Test = Callback<std::string(int32_t, std::string)>;
  Run("function f(number, text) return text .. number end  function g() end");
  const auto callback = [&](const char* name) {
    return Conversion<Test>::From(scripts->Load(std::string("return ") + name, "Test")());
  };
  const Test f = callback("f");
  EXPECT_EQ(f, callback("f"));
  EXPECT_NE(f, callback("g"));
  EXPECT_EQ(f(7, "no "), "no 7");
  EXPECT_EQ(callback("g")(7, "no "), "");  // nothing returned is the default
  EXPECT_TRUE(Conversion<Test>::To(f).Is<ScriptFunction>());
  scripts->Close();
  EXPECT_TRUE(f.IsDead());
  EXPECT_EQ(f(7, "no "), "");
}

}  // namespace
}  // namespace Engine
