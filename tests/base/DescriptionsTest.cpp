/*
 * Calls the base classes the way scripts do, by name through a class registry, but without running
 * a script. DescribeBase fills the registry; Call then looks up a type, hands over a list of
 * Values and gets a list of results back. The tests check what this crossing adds to plain C++:
 * whole numbers taken as raw values, counts that are returned on request, and fields that act as
 * switches. Motions and log lines show their effect in the World of the fixture.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "base/containers/JGameStream.h"
#include "base/math/Vector2d.h"
#include "base/module.h"
#include "engine/values/TypeInfo.h"
#include "support/World.h"

using Engine::Value;
using MavoGame::JGameStream;
using MavoGame::Vector2d;
using testing::ElementsAre;

namespace {

// What scripts reach, by the names that they use.
struct DescriptionsTest : testing::Test {
  World world;
  Engine::ClassRegistry registry;
  DescriptionsTest() { DescribeBase(registry); }

  // The type has to be registered, because the result of Find is dereferenced unchecked. Static
  // methods go without an object; for the others the test passes the address of one that it keeps
  // itself.
  std::vector<Value> Call(std::string_view type, std::string_view method, std::vector<Value> arguments,
                          void* object = nullptr) {
    return Engine::CallMethod(*registry.Find(type), object, method, arguments);
  }
};

TEST_F(DescriptionsTest, ClassesAreFoundUnderTheirNames) {
  for (const char* name :
       {"Debuger", "MavoGame.CustomMath", "MavoGame.Vector2d", "MavoGame.JGameStream", "MavoGame.CFrameTimeMgr",
        "MavoGame.TimeScaleMgr", "MavoGame.FG_EventSystemMgr", "MavoGame.TweenCurve", "MavoGame.Bezier",
        "MVTweenExtend.Sequence", "MVTweenExtend.CallFunc", "MVTweenExtend.Tween", "cctween.Callback", "cctween.Jump",
        "cctween.Bezier", "cctween.ccBezierConfig"}) {
    const Engine::ClassInfo* info = registry.Find(name);
    ASSERT_TRUE(info) << name;
    EXPECT_EQ(info->FullName(), name);
  }
  EXPECT_EQ(registry.FindEnumeration("cctween.SmoothType")->Find("Quarters")->number, 3);
  EXPECT_EQ(registry.FindEnumeration("MavoGame.FG_GameEvent")->Find("EditClient_OnMapLoaded")->number, 23);
}

TEST_F(DescriptionsTest, WholeNumbersAreRawValuesOfVectors) {
  Vector2d v(3, 4);
  // The length comes back raw: 5 * 65536 = 327680.
  EXPECT_THAT(Call("MavoGame.Vector2d", "Magnitude", {}, &v), ElementsAre(Value(int64_t{327680})));
  const Value vector = Engine::Conversion<Vector2d>::To(v);
  // A whole factor is raw as well, so 65536 means one and leaves v unchanged. The raw factor 2
  // gives 3 * 65536 * 2 / 65536 = 6, so the expected vector is built from raw int64_t parts, too.
  const auto product = [&](Value factor) {
    return Engine::Conversion<Vector2d>::From(Call("MavoGame.Vector2d", "__mul", {vector, factor})[0]);
  };
  EXPECT_EQ(product(int64_t{65536}), v);
  EXPECT_EQ(product(int64_t{2}), Vector2d(int64_t{6}, int64_t{8}));
}

TEST_F(DescriptionsTest, AnArgumentAsksAStreamForTheCount) {
  JGameStream stream(Engine::Bytes{1, 0, 0, 0, 2, 0, 0, 0, 7, 8});
  EXPECT_THAT(Call("MavoGame.JGameStream", "ReadInt", {}, &stream), ElementsAre(Value(1)));
  // The argument's presence matters, not its value: even null puts the number of bytes read before
  // the result.
  EXPECT_THAT(Call("MavoGame.JGameStream", "ReadInt", {nullptr}, &stream), ElementsAre(Value(4), Value(2)));
  // Two bytes are left for an array of three, so the count is 2 and the last byte stays zero.
  EXPECT_THAT(Call("MavoGame.JGameStream", "Read", {Engine::Bytes(3)}, &stream),
              ElementsAre(Value(2), Value(Engine::Bytes{7, 8, 0})));
}

TEST_F(DescriptionsTest, MotionsArePutTogetherByName) {
  Engine::Node* node = world.Make("node");
  const Value place = registry.FindEnumeration("MVTweenExtend.PosType")->Find("Local")->number;
  const Value move = Call("MVTweenExtend.Move", "Create", {0.25, Engine::Vector3(2, 0, 0), place})[0];
  // The same move by 2 stands in the row twice, once by itself and once in a list, so x ends at 4.
  const Value row = Call("MVTweenExtend.Sequence", "Create", {move, Engine::List{move}})[0];
  Call("MVTweenExtend.Tween", "Run", {node, row, nullptr});
  EXPECT_THAT(Call("MVTweenExtend.Tween", "IsRunning", {node, ""}), ElementsAre(Value(true)));
  // Both moves take 0.5 together; the third step leaves room for the row to end.
  world.Step(3, 0.25);
  EXPECT_THAT(Call("MVTweenExtend.Tween", "IsRunning", {node}), ElementsAre(Value(false)));
  EXPECT_EQ(node->LocalPosition().x, 4);
}

TEST_F(DescriptionsTest, TheLogTakesAnyValueAndHasItsSwitches) {
  Call("Debuger", "LogError", {1.5});
  EXPECT_THAT(world.log.Texts(), ElementsAre("1.5"));
  const Engine::FieldInfo* off = registry.Find("Debuger")->FindField("s_logerror_close");
  // A null object means that the switch belongs to the class and outlasts this test, so it has to
  // be set back below.
  Engine::WriteField(*off, nullptr, true);
  Call("Debuger", "LogError", {1});
  Engine::WriteField(*off, nullptr, false);
  EXPECT_EQ(world.log.Lines().size(), 1u);
}

}  // namespace
