// The fight game as its players have it: in `game` processes of their own.

#include <gmock/gmock.h>

#include <future>

#include "app/GameProcess.h"
#include "app/ProgramRun.h"
#include "core/bus/MsgManager.h"
#include "core/lua/LuaManager.h"
#include "engine/device/Files.h"
#include "engine/scene/Scene.h"
#include "engine/script/ScriptState.h"
#include "engine/values/Format.h"
#include "fightgame/client/entry/GameServerManager.h"
#include "server/FramePeer.h"
#include "server/FrameServer.h"
#include "support/LogCapture.h"
#include "support/Repository.h"
#include "support/World.h"

namespace {

// Prints the hash after each logic frame, and the result.
constexpr std::string_view kReporter = R"(
  local server, isOver = MavoGame.GameServerManager.Instance
  server.OnFrameDone:Add(function(frame) if not isOver then print(frame, server:StateHash()) end end)
  local function Done(isWon) isOver = true print(isWon) Engine.Application.Quit() end
)";

// Both processes are started before either is read, so they run side by side. The story must print
// exactly two lines, of which the first is compared only by its beginning.
TEST(FightProgram, TheExamplesPlayToTheirEnd) {
  GameProcess solo(Engine::Files::ReadText(InRepository("content/examples/fight_solo.lua")));
  GameProcess story(Engine::Files::ReadText(InRepository("content/examples/fight_story.lua")));
  EXPECT_THAT(solo.ReadAll(), testing::Contains("won")) << solo.Log();
  EXPECT_THAT(story.ReadAll(), testing::ElementsAre(testing::StartsWith("Stay close!"), "the cutscene has ended"))
      << story.Log();
}

// In this process, because no script outlives a reload.
TEST(FightProgram, AStageIsTheSameAfterAReload) {
  World world;
  StartProgram(world);
  // Plays one stage up to its end or to mostFrames, then asks for a reload, and returns one hash
  // for each logic frame. The reload is worked off by the steps at the start of the next call.
  const auto play = [&](size_t mostFrames) {
    std::vector<uint64_t> hashes;
    MavoGame::GameServerManager& server = *MavoGame::GameServerManager::Instance();
    const auto listener = server.OnFrameDone.Add([&](int32_t) { hashes.push_back(server.StateHash()); });
    world.Step(5);
    EXPECT_EQ(LuaManager::GameLua()->Run("require('Fight').PlaySolo(function() Engine.Log.Info('over') end)", "test"),
              "");
    // Otherwise the "over" of an earlier round would end the loop below at once.
    world.log.Clear();
    // The limit turns a stage that never starts into a list that is too short, instead of a test
    // that hangs.
    for (int steps = 0; steps < 10'000 && hashes.size() < mostFrames && !world.log.Has(Engine::LogType::Log, "over");
         ++steps) {
      world.StepFixed();
      if (hashes.empty()) std::this_thread::sleep_for(std::chrono::milliseconds(1));  // the scene still loads
    }
    // The listener writes into the local list, which is gone after the return.
    server.OnFrameDone.Remove(listener);
    MsgManager::Broadcast("system:reload");
    EXPECT_THAT(world.log.Texts(Engine::LogType::Exception), testing::IsEmpty());
    return hashes;
  };
  const std::vector<uint64_t> whole = play(2000);
  // Fewer than 2000 shows that the stage ended by itself and was not cut off. More than 200 puts
  // frame 150 in its middle and makes the range up to begin() + 150 valid.
  ASSERT_THAT(whole.size(), testing::AllOf(testing::Gt(200u), testing::Lt(2000u)));
  EXPECT_EQ(play(150), std::vector(whole.begin(), whole.begin() + 150)) << "which is reloaded in the middle";
  // The round before was cut off after 150 frames, so this one also shows that a broken-off stage
  // leaves nothing that changes the next.
  EXPECT_EQ(play(2000), whole);
  world.Step(10);
  EXPECT_FALSE(Engine::Scene::Find("MVUIManager/_reload_bg")) << "The picture of the reload lies over the game.";
}

// The name becomes part of the test's name, where GoogleTest takes only letters, digits and
// underscores. first and second say how the server delivers to actors 1 and 2.
struct RoomLines {
  const char* name;
  FrameServer::Delivery first, second;
};

class TwoFightPrograms : public testing::TestWithParam<RoomLines> {};

// Two processes play one room and print frame and hash after each logic frame, so equal outputs
// mean equal states all along. Once the result is known the reporter falls silent, because how
// many frames still follow may differ between them.
TEST_P(TwoFightPrograms, WinOneRoomWithEqualHashes) {
  const LogCapture log;
  FrameServer server({.robots = {2}, .frameMs = 10});
  server.SetDelivery(1, GetParam().first);
  server.SetDelivery(2, GetParam().second);
  const auto play = [&](const std::string& room, int32_t actor) {
    return Engine::Format("{0} require('Fight').PlayRoom('127.0.0.1', {1}, {2}, {3}, Done)", kReporter, server.Port(),
                          room, actor);
  };
  // The first program also prints the number of its room, which the second one needs to join. The
  // flush sends the line at once. Without it the line could wait in the buffer while this test
  // waits for it.
  GameProcess first(play("0", 1) + R"(
    MavoGame.BattleNetRunTime.Instance.OnLobbyMessage:Add(function(message)
      if message:GetMsgId() == 16 then print(message.m_roomId) io.stdout:flush() end
    end))");
  GameProcess second(play(first.ReadLine(), 2));
  // Both outputs are read at the same time, because the two programs depend on each other until
  // the fight is over.
  auto ofSecond = std::async(std::launch::async, [&] { return second.ReadAll(); });
  const std::vector<std::string> lines = first.ReadAll();
  ASSERT_GT(lines.size(), 100u) << first.Log();
  EXPECT_EQ(lines.back(), "true");
  // The line with the room number was already taken by ReadLine, so both lists hold only frames
  // and the result.
  EXPECT_EQ(lines, ofSecond.get());
  // Compares two truths: the message must be in the log when the connection was broken, and must
  // be missing when it was not.
  EXPECT_EQ(second.Log().find("检测离线") != std::string::npos, GetParam().second.breakAtFrame != 0);
}

// The other player loads slowly, and the connection brings nothing for four seconds at a time.
TEST(FightProgram, WhoWaitsInARoomIsToldForWhat) {
  const LogCapture log;
  FrameServer server({.frameMs = 10});
  // 400 frames of 10 ms each make up the four seconds.
  server.SetDelivery(1, {.heapSize = 400});
  MavoGame::FramePeer other(server.Port(), 2);
  const int32_t room = other.Open();
  ASSERT_TRUE(other.Join(room));
  // The peer reports that it is ready but holds back its start, so the game has to stay on its
  // loading screen until the test has read the line about waiting.
  other.Send<MavoGame::FspPlayerReady>();
  // The script looks at the screen on each update and prints a text only when it differs from the
  // last one. It quits when the fight is back after the lost connection, or after 60 seconds, so
  // that the test cannot hang.
  GameProcess game(Engine::Format(R"(
    local lost, giveUp, shown = "The connection is lost. Trying again ...", os.time() + 60
    table.insert(OnUpdate, function()
      if os.time() > giveUp then return Engine.Application.Quit() end
      if not MavoGame.GameServerManager.Instance.IsRunning then return end
      local screen, tips = MavoGame.Client.Inst().m_uiResInit, require("FightHud").tips.m_ui
      local notice = tips and tips.node:Find("panel/dynamic/Notice")
      local text = "the fight"
      if notice and notice.isActiveInHierarchy then text = notice:Find("text"):GetComponent("Text").text end
      if screen:IsShow() then text = "loading screen: " .. screen.m_text.text end
      if text ~= shown then print(text) io.stdout:flush() end
      if shown == lost and text == "the fight" then Engine.Application.Quit() end
      shown = text
    end)
    require("Fight").PlayRoom("127.0.0.1", {0}, {1}, 1, Engine.Application.Quit))",
                                  server.Port(), room));
  std::string line;
  while ((line = game.ReadLine()) != "loading screen: Waiting for the other players") ASSERT_NE(line, "") << game.Log();
  other.Send<MavoGame::FspControlStart>();
  const std::vector<std::string> lines = game.ReadAll();
  // Needed before the last three lines are taken, since end() - 3 is not valid in a shorter list.
  // Earlier lines may be further texts of the loading screen and are not compared.
  ASSERT_GE(lines.size(), 3u) << game.Log();
  EXPECT_THAT(std::vector(lines.end() - 3, lines.end()),
              testing::ElementsAre("the fight", "The connection is lost. Trying again ...", "the fight"));
}

// The new server has no room 99. Lua's print puts a tab between the two arguments of the callback,
// hence the single line.
TEST(FightProgram, WhoIsNotLetIntoARoomHearsWhy) {
  const LogCapture log;
  FrameServer server({});
  GameProcess game(Engine::Format(R"(require('Fight').PlayRoom('127.0.0.1', {0}, 99, 1, function(isWon, reason)
    print(isWon, reason)
    Engine.Application.Quit()
  end))",
                                  server.Port()));
  EXPECT_THAT(game.ReadAll(), testing::ElementsAre("false\tThe room is closed")) << game.Log();
}

// The second player's client sends directions ten times as long, skills of others and his own without energy, and
// floods the room. The first one watches him until the boss comes, who would pull him about.
TEST(FightProgram, ACheaterGainsNothingInARoom) {
  const LogCapture log;
  FrameServer server({.robots = {2}, .frameMs = 10});
  // farthest is the longest way the second hero went between two frames, stolen counts signs of
  // skills he should not have had. The whole division by 6554 makes 5 of any distance from 32770
  // to 39323, so small differences do not matter, but a much longer step would.
  GameProcess honest(Engine::Format(R"(
    local place, farthest, stolen, energy = nil, 0, 0, 0
    MavoGame.GameServerManager.Instance.OnFrameDone:Add(function()
      local cheater = MavoGame.CPlayerMgr.Get(2)
      if not cheater or MavoGame.CMonsterMgr.GetBoss() then return end
      farthest = math.max(farthest, place and cheater:GetPos():Distance(place) or 0)
      place = cheater:GetPos()
      if not cheater:SkillIsSkillCooldowned(501) then stolen = stolen + 1 end
      -- A hit earns 80, and the same frame may then have the skill for which that is enough.
      if cheater:GetEnergy() < energy and energy < cheater:GetEnergyMax() - 200 then stolen = stolen + 1 end
      energy = cheater:GetEnergy()
    end)
    require('Fight').PlayRoom('127.0.0.1', {0}, nil, 3000000001, function(isWon)
      print(isWon, farthest // 6554, stolen)
      Engine.Application.Quit()
    end))",
                                    server.Port()));
  // Dividing by 6553.6 makes a length of 10 out of 65536. The doubled braces come out of Format as
  // single ones, so Lua sees a table of two skills, or an empty one while no monster is near.
  GameProcess cheater(Engine::Format(R"(
    MavoGame.GameServerManager.Instance.OnFrameDone:Add(function()
      local hero = MavoGame.CPlayerMgr.GetMaster()
      if not hero or hero:IsDie() then return end
      local monster = require('FightPilot').NearestMonster(hero)
      local facing = hero:GetDir()
      local long = MavoGame.Vector2d(facing.x / 6553.6, facing.y / 6553.6)
      for _ = 1, 50 do hero:SendMoveMessage(MavoGame.CmdFspLogicMove(long, MavoGame.MoveEnum.eFront)) end
      for _, skill in ipairs(monster and {{ 102, 501 }} or {{}}) do hero:SendSkill(skill, hero:GetPos(), long, monster) end
    end)
    require('Fight').PlayRoom('127.0.0.1', {0}, nil, 2, function() Engine.Application.Quit() end))",
                                     server.Port()));
  auto ofCheater = std::async(std::launch::async, [&] { return cheater.ReadAll(); });
  EXPECT_THAT(honest.ReadAll(), testing::ElementsAre("true\t5\t0")) << honest.Log();
  ofCheater.get();
}

// The second case cuts the stream into single bytes for one player and gathers it in heaps for the
// other. The third breaks only the second player's connection, at frame 90.
INSTANTIATE_TEST_SUITE_P(Lines, TwoFightPrograms,
                         testing::Values(RoomLines{"WholePackets", {}, {}},
                                         RoomLines{"SingleBytesAndHeaps", {.pieceSize = 1}, {.heapSize = 12}},
                                         RoomLines{"ALostConnection", {}, {.breakAtFrame = 90}}),
                         [](const auto& info) { return info.param.name; });

}  // namespace
