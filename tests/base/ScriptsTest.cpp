/*
 * Runs Lua snippets against the base classes and compares the text that Run returns. Where an
 * effect needs time, a first snippet sets things up and leaves its results in global variables,
 * C++ code then steps the world or the timer manager, and a second snippet or a C++ check reads
 * the outcome. This works because the script state lives on between the calls of Run within a
 * test. Managers that scripts fetch through Instance are created in C++ beforehand.
 */
#include "base/runtime/CFrameTimeMgr.h"
#include "base/runtime/TimeScaleMgr.h"
#include "engine/device/Clock.h"
#include "engine/script/ScriptFixture.h"
#include "support/World.h"

namespace {

// What scripts reach of this folder, as they write it.
class BaseScripts : public ScriptTest {
 protected:
  // The scripts hold motions that hold their functions, so letting go of them would not end them.
  ~BaseScripts() override {
    // This has to happen here and not in the base class: world is destroyed right after this body,
    // before the base destructor runs, and the motions still need it when the scripts close.
    if (scripts) scripts->Close();
  }

  World world;
};

TEST_F(BaseScripts, WholeNumbersAreRawValuesOfVectors) {
  // A number written with a point is scaled by 65536, one without is taken as raw. So V(3.0, 4.0)
  // has the length 5 * 65536 = 327680, V(65536, 0) equals V.right, and dividing by 131072 halves a
  // vector. A plain float comes from GetSinLua, 0.5, where GetSin gives the raw 32768.
  const struct {
    const char *code, *result;
  } cases[] = {
      {"V(3.0, 4.0):Magnitude()", "327680"},
      {"V(65536, 0) == V.right", "True"},
      {"(V(3.0, 4.0) * 65536 + V.one - V.up):ToString()", "(4, 4)"},
      {"(V(3.0, 4.0) / 131072):ToString()", "(1.5, 2)"},
      {"(V(4, 8) >> 1).y", "4"},
      {"V.right:Rotated(V.CreateRotation(90)).y", "-65536"},
      {"V.up.rotatedRight == V.right", "True"},
      {"V.Dot(V.one, V.one)", "131072"},
      {"V(2.0, 0.0):Normalize(nil)", "131072"},
      {"V.right:Angle(V.up)", "90"},
      {"M.CustomMath.GetSin(30)", "32768"},
      {"M.CustomMath.GetSinLua(30)", "0.5"},
      {"tostring(M.CustomMath.ClampAngle)", "nil"},
  };
  for (const auto& [code, result] : cases) {
    // M and V are set in front of each snippet, in the same chunk, so the cases can stay short.
    EXPECT_EQ(Run("M = MavoGame V = MavoGame.Vector2d return " + std::string(code)), result) << code;
  }
}

TEST_F(BaseScripts, AnArgumentAsksAStreamForTheCount) {
  // The writes take 4 + 4 + 6 + 8 = 22 of the 24 bytes; the text needs 6 because é is two bytes
  // behind a length of four. ReadVector2 reports 4, not 8. The last Read starts at the front
  // again, so its first byte is the lowest byte of the 1.
  EXPECT_EQ(Run(R"(
    local stream = MavoGame.JGameStream(24)
    stream:WriteInt(1) stream:WriteInt(2) stream:WriteString("é") stream:WriteVector2(1.5, 2)
    stream:Seek(0)
    local first, count, second = stream:ReadInt(), stream:ReadInt(nil)
    local isRead, text = stream:ReadString()
    local size, place = stream:ReadVector2()
    stream:Seek(0)
    local got, bytes = stream:Read("\0\0")
    return table.concat({first, count, second, tostring(isRead), text, size, place.x, got, bytes:byte(1)}, " ")
  )"),
            "1 4 2 true é 4 1.5 2 1");
}

TEST_F(BaseScripts, AListenerIsTheSameFunctionEachTime) {
  // The listener is added twice but heard once, as the result is 7 and not 77. Removing it works
  // because the same Lua function is recognised again, so the 8 goes unheard.
  EXPECT_EQ(Run(R"(
    local bus, key, heard = MavoGame.FG_EventSystemMgr.Instance, MavoGame.FG_GameEvent.GameOver, ""
    local function hear(para) heard = heard .. tostring(para) end
    bus:AddListener(key, hear) bus:AddListener(key, hear)
    bus:DispatchEvent(key, 7)
    bus:RemoveListener(key, hear)
    bus:DispatchEvent(key, 8)
    return heard
  )"),
            "7");
}

TEST_F(BaseScripts, TimersOfTheFight) {
  // The manager is shared by the whole process, so timers that other tests left behind are cleared
  // first.
  MavoGame::CFrameTimeMgr::CreateInstance(true)->ClearAllEvents();
  EXPECT_EQ(Run(R"(
    fired = 0
    local timers = MavoGame.CFrameTimeMgr.Instance
    local id = timers:RegisterEvent(126, function() fired = fired + 1 end)
    timers:PauseEvent(id) timers:ResumeEvent(id)
    return timers:GetEventData(id).maxTime
  )"),
            "126");
  for (int step = 0; step < 3; ++step) MavoGame::CFrameTimeMgr::Instance()->Step();
  EXPECT_EQ(Run("return fired"), "1");
}

TEST_F(BaseScripts, MotionsOfBothFamilies) {
  // The snippet looks the node up by its name, so it has to exist before Run.
  world.Make("list");
  EXPECT_EQ(Run(R"(
    node, calls = Engine.Scene.Find("list"), ""
    local function say(text) calls = calls .. text end
    local m, c = MVTweenExtend, cctween
    m.Tween.Run(node, m.Sequence.Create(m.Move.Create(0.25, Engine.Vector3(2, 0, 0), m.PosType.Local),
      {m.CallFunc.create("x", say), m.CallFunc.create(0.25, function() say("y") end)}), nil)
    local config = c.ccBezierConfig()
    config.endPosition = Engine.Vector3(0, 3, 0)
    c.Tween.Run(node, c.Spawn(c.Delay(1), {c.Callback(say, "z"), c.Callback(0.5, function() say("w") end),
      c.Scale(0.5, Engine.Vector3(3, 3, 3)):Smoothness(c.SmoothType.Sin)}), "tag")
    return tostring(m.Tween.IsRunning(node, "")) .. tostring(c.Tween.IsRunning(node, "other"))
  )"),
            "truefalse");
  // Eight steps make two seconds, longer than the delay of 1 and than the sequence of 0.25 + 0.25.
  // The order zwxy shows how the callbacks of both families mix while they run on one node.
  world.Step(8, 0.25);
  EXPECT_EQ(Run("return calls .. node.localPosition.x .. node.localScale.x"), "zwxy2.03.0");
}

TEST_F(BaseScripts, TheLogTakesAnyValue) {
  Run(R"(
    Debuger.LogError(1.5)
    Debuger.s_logerror_close = true
    Debuger.LogError("silent")
    Debuger.s_logerror_close = false
    Debuger.Log(nil)
  )");
  // The silenced text is missing, and nil is logged as an empty line.
  EXPECT_EQ(world.log.Texts(), (std::vector<std::string>{"1.5", ""}));
}

TEST_F(BaseScripts, SlowMotion) {
  MavoGame::TimeScaleMgr::CreateInstance(false);
  EXPECT_EQ(Run(R"(
    local manager = MavoGame.TimeScaleMgr.Instance
    manager:Init()
    return tostring(manager:TweenTimeScale(0.5, 1, 0, 1):IsAlive())
  )"),
            "true");
  // Four steps of 0.25 fill the duration of 1, after which the clock has to stand at the target
  // scale.
  world.Step(4, 0.25);
  EXPECT_EQ(Engine::Clock::TimeScale(), 0.5f);
}

TEST_F(BaseScripts, FlightsOfSkills) {
  // One update over the whole duration has to land exactly on the target.
  EXPECT_EQ(Run(R"(
    local curve = MavoGame.TweenCurve()
    curve.to, curve.duration = Engine.Vector3(4, 0, 0), 1
    curve:Play(true)
    return curve:OnUpdate(1).x
  )"),
            "4");
}

}  // namespace
