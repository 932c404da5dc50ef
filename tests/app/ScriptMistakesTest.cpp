/*
 * Feeds short Lua chunks to script states that know the game's classes. A chunk has to give an
 * exact error, a sound result, or a state that can be freed completely afterwards. The first two
 * tests work in the state of a GameWorld; the last makes a state of its own for each chunk,
 * because it has to end it.
 */
#include <gtest/gtest.h>

#include "engine/device/ClockControl.h"
#include "support/GameWorld.h"

// Mistakes of scripts that need the game's own classes. The rules behind them are tested in engine/script.
namespace {

TEST(ScriptMistakes, GetAnErrorOrASoundResult) {
  GameWorld world;
  // The chunks of both tables use the globals n and M, and the last result needs the node "a"
  // below n.
  world.Run("n = Engine.Scene.MakeNode('n') Engine.Scene.MakeNode('a', n) M = MVTweenExtend");
  const std::pair<const char*, const char*> errors[] = {
      {"TimerManager.AddTimer(nil)", "argument 1: TimerInfo expected, got nil or a destroyed object"},
      {"NetReq('ping_network', 2005)", "no overload of the constructor takes (text, int)"},
      {"M.Tween.Run(n, M.Repeat())", "The Repeat has no motion to repeat."},
      {"M.Repeat():Update(1)", "The Repeat has no motion to repeat."},
      {"local r = M.Repeat() r:Init(r, 2)", "A motion cannot contain itself."},
      {"local s = M.Sequence() s:Init(1, {M.Repeat.Create(s, 2)})", "A motion cannot contain itself."},
  };
  for (const auto& [chunk, error] : errors) EXPECT_EQ(world.ErrorOf(chunk), std::string("test:1: ") + error);
  // One more frame gives objects left by the failed chunks, such as the empty Repeat, a chance to
  // complain late. The log has to stay empty.
  world.Step();
  EXPECT_EQ(world.log.Texts(), std::vector<std::string>());

  // The rows run in order in one state. The last one destroys n, which earlier rows use, so it has
  // to stay last.
  const std::pair<const char*, const char*> results[] = {
      {"Database.GetTable('a', true).m_data_seq = -1 Database.GetTable('a', false) "
       "return Database.GetTable('a', true).m_data_seq",
       "-1"},
      {"return JSONObject('abc', false):print() == ''", "True"},
      {"return tostring(Engine.KitEventRelay.Of(n))", "Engine.KitEventRelay: n"},
      {"return Engine.CameraClear and Engine.RotateMode and Engine.TextureFormat and Engine.SkeletonPlayer and true",
       "True"},
      {"return tostring(n:AddComponent('KitWidget'):WorldCorners()[2])", "(50, 50, 0)"},
      {"for _, line in ipairs(Engine.ScriptState.ListMembers()) do if line:find('<') then return line end end "
       "return 'no C++ type'",
       "no C++ type"},
      {"local r = Util.GetAllTrans(n, 'a') Engine.Scene.DestroyNow(n) return r.Count == 1 and r[0] == nil", "True"},
  };
  for (const auto& [chunk, result] : results) EXPECT_EQ(world.Run(chunk), result) << chunk;
}

TEST(ScriptMistakes, AHugeTimeScaleIsCappedButNotBelowTheStep) {
  GameWorld world;
  world.Run("Engine.Clock.timeScale = 1e9");
  // 0.02 times 1e9 is cut to a third of a second. A step of 1 is already longer than that cap and
  // stays 1 instead of shrinking. With a scale of 2, 0.02 becomes 0.04, which the cap doesn't
  // touch.
  EXPECT_EQ(Engine::ClockControl::ScaledLength(0.02), 1.0 / 3);
  EXPECT_EQ(Engine::ClockControl::ScaledLength(1), 1);
  world.Run("Engine.Clock.timeScale = 2");
  EXPECT_EQ(Engine::ClockControl::ScaledLength(0.02), 0.04);
}

TEST(ScriptMistakes, TheOldStateEndsWhateverItsScriptsHaveMade) {
  GameWorld world;
  // Several chunks tie an object and a script function into a ring: t has a function that returns
  // t and a parameter that holds t. Counting references alone would never free such a ring.
  for (const std::string chunk : {
           "TimerInfo(1, function() end)",
           "t = TimerInfo(1, function() return t end) t:AddParam('self', {t})",
           "cctween.Callback(function() end)",
           "s = MVTweenExtend.Sequence.Create(MVTweenExtend.CallFunc.create(function() s:Stop() end), {})",
           "q = NetReq('ping_network', 2005, 1) q.m_suc_callback = function() return q end",
       }) {
    auto scripts = Engine::ScriptState::Make();
    const auto witness = std::make_shared<int>();
    // The loader's copy of the witness lives as long as the state. A count of 1 after the state
    // was dropped means that the loader is gone too; a ring that held on to the state would keep
    // the count higher.
    scripts->AddLoader([witness](std::string&) { return std::nullopt; });
    ASSERT_EQ(scripts->Run(chunk, "test"), "");
    scripts = nullptr;
    EXPECT_EQ(witness.use_count(), 1) << chunk;
  }
}

}  // namespace
