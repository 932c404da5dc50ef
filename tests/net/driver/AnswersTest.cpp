/*
 * Sends requests through the network driver to a game server held by the fixture and checks what
 * the answers do to the database, the queue, the listeners and the scripts. A test logs in, queues
 * a request whose parameters describe the answer it wants, and steps the world until a note
 * appears or a condition holds. Callbacks leave their notes in one shared trace; taking it also
 * empties it, so the tests discard the notes of the login before they compare an exact order.
 */
#include <gmock/gmock.h>

#include "core/bus/MsgManager.h"
#include "core/settings/Const.h"
#include "data/servertables/BinDatabase.h"
#include "engine/values/Error.h"
#include "net/driver/DriverWorld.h"
#include "net/driver/NetReqQueue.h"
#include "net/driver/OperateLog.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

struct ServerAnswers : testing::Test, DriverWorld {};

TEST_F(ServerAnswers, LogThePlayerIn) {
  Connect();
  const Request init = Make("init", "init");
  init->m_service_type = 2005;
  NetSocketProtocol::AddRequest(init);
  ASSERT_TRUE(UntilNoted("init ok"));
  EXPECT_THAT(TakeTrace(), ElementsAre("status 2", "init ok"));
  EXPECT_EQ(BinDatabase::UserId(), 1001);
  EXPECT_EQ(BinDatabase::ServerId(), 7);

  // The heartbeat went out in the frame that took the answer, before the player was stored.
  const auto received = server.WaitFor(2);
  ASSERT_EQ(received.size(), 2u);
  EXPECT_EQ(received[1].message.request_list(0).cmd(), "heart_beat");
  EXPECT_EQ(received[1].message.uid(), 0u);
  const auto heartbeat = static_cast<int32_t>(received[1].message.seq());
  ASSERT_TRUE(Until([&] { return NetSocketProtocol::HasRequestFinish(heartbeat); }));

  // The heartbeat is due every 40 seconds: after 39.9 nothing is on its way, and the next tenth
  // sends one. The first must have finished before this, or it would still be in the queue.
  world.Step(1, 39.9);
  EXPECT_THAT(NetReqQueue::Sending(), IsEmpty());
  world.Step(1, 0.1);
  EXPECT_EQ(NetReqQueue::Sending().size(), 1u);
  // By now the player is stored, so this heartbeat carries the id that the first one lacked.
  EXPECT_EQ(server.WaitFor(3).back().message.uid(), 1001u);
}

TEST_F(ServerAnswers, BringTables) {
  LogIn();
  std::vector<std::vector<std::string>> updates;
  NetSocketProtocol::onDataTableUpdates.Add([&](const std::vector<std::string>& names) { updates.push_back(names); });
  MsgManager::AddListener("data:action_hero_update",
                          MsgManager::TableListener([](const Engine::Table&) { World::Note("hero update"); }));
  TakeTrace();
  Ask("hero", R"({"tables":[{"name":"hero","type":0,"data":"x"}],"packet_seq":5})");
  ASSERT_TRUE(UntilNoted("hero update"));
  EXPECT_THAT(TakeTrace(), ElementsAre("hero ok", "hero update"));
  // A table of type 0 takes its number from the packet, multiplied by ten: 5 becomes 50.
  EXPECT_EQ(BinDatabase::GetSeqNo("hero"), 50);
  EXPECT_THAT(updates, ElementsAre(ElementsAre("hero")));

  // Two requests whose answers come in one packet, and so in one frame.
  Ask("first", R"({"hold":true,"tables":[{"name":"hero","data":"y"}]})");
  Ask("second", R"({"tables":[{"name":"hero","data":"z"}]})");
  ASSERT_TRUE(UntilNoted("second ok"));
  const std::vector<std::string> trace = TakeTrace();
  // The first two notes are those of the requests. The listener runs only after both, once for
  // each table, while the list of names arrives as one update that holds "hero" twice.
  ASSERT_EQ(trace.size(), 4u);
  EXPECT_EQ(trace[2] + ", " + trace[3], "hero update, hero update");
  EXPECT_THAT(updates.back(), ElementsAre("hero", "hero"));
}

TEST_F(ServerAnswers, CountWhateverACallbackDoes) {
  LogIn();
  TakeTrace();
  MsgManager::AddListener("data:action_hero_update",
                          MsgManager::TableListener([](const Engine::Table&) { World::Note("hero update"); }));
  const Request broken = Ask("broken", R"({"hold":true,"tables":[{"name":"hero","data":"x"}]})");
  // Replaces the callback that would note "broken ok". Its exception must neither stop the next
  // answer in the packet, nor keep its own table from being announced, nor leave the request in
  // the queue.
  broken->m_suc_callback = [](const Request&) { throw Engine::ArgumentError("broken callback"); };
  Ask("next", "{}");
  ASSERT_TRUE(UntilNoted("hero update"));
  EXPECT_THAT(TakeTrace(), ElementsAre("next ok", "hero update"));
  EXPECT_THAT(NetReqQueue::Sending(), IsEmpty());
}

TEST_F(ServerAnswers, GoToTheLastRequestOfTheirNumber) {
  LogIn();
  TakeTrace();
  const Request older = Ask("older", "{}");
  const Request newer = Make("newer", "sample_answer");
  newer->m_seq_num = older->m_seq_num;
  NetSocketProtocol::AddRequest(newer);
  ASSERT_TRUE(UntilNoted("newer ok"));
  // Twenty more seconds show that the older request is neither answered nor reported as failed.
  world.Step(200, 0.1);
  EXPECT_THAT(TakeTrace(), ElementsAre("newer ok"));
  EXPECT_FALSE(older->isDone());
}

TEST_F(ServerAnswers, PushTables) {
  LogIn();
  NetSocketProtocol::onReceivePushData.Add([](const std::string& names) {
    World::Note("push " + names);
    throw Engine::ArgumentError("broken listener");
  });
  NetSocketProtocol::onReceivePushData.Add([](const std::string&) { World::Note("next"); });
  // The names arrive as one string with a semicolon after each. The first listener throws after
  // its note, and the second must still be called.
  server.Push({2008, {{"a", "1"}, {"b", "2"}}});
  ASSERT_TRUE(UntilNoted("push a;b;"));
  EXPECT_THAT(TakeTrace(), ElementsAre("status 2", "push a;b;", "next"));
  EXPECT_NE(BinDatabase::GetSeqNo("b"), 0);
}

TEST_F(ServerAnswers, APushedMetaIsAnnouncedAsThatOfAnAnswer) {
  LogIn();
  for (const char* table : {"op_new_meta", "hero"}) {
    const std::string key = std::string("data:action_") + table + "_update";
    MsgManager::AddListener(key, MsgManager::TableListener([=](const Engine::Table&) { World::Note(key); }));
  }
  NetSocketProtocol::onReceivePushData.Add([](const std::string& names) { World::Note(names); });
  TakeTrace();
  server.Push({2008, {{"hero", "1"}, {"op_new_meta", "{}"}}});
  ASSERT_TRUE(UntilNoted("hero;op_new_meta;"));
  // Both tables have a listener, but of the pushed ones only op_new_meta calls it, and it does so
  // before the push itself is announced.
  EXPECT_THAT(TakeTrace(), ElementsAre("data:action_op_new_meta_update", "hero;op_new_meta;"));
}

TEST_F(ServerAnswers, AskForChangedDataWhenTheServerSaysSo) {
  LogIn();
  const std::pair<int32_t, std::string> cases[] = {
      {2014, R"({"all":0,"list":[],"login_get_type":"svr_push_2014"})"},
      {2015, R"({"all":1,"list":[],"login_get_type":"svr_push_2015"})"},
  };
  for (const auto& [type, parameters] : cases) {
    const size_t before = server.Received().size();
    server.Push({type, {}});
    ASSERT_TRUE(Until([&] { return server.Received().size() > before; }));
    // Compared as text, so the order of the keys counts too. The two types differ in "all" and in
    // the name they give as their origin.
    EXPECT_EQ(server.Received().back().message.request_list(0).request(),
              R"({"cmd":"login_get","param":)" + parameters + "}");
  }
}

TEST_F(ServerAnswers, FailWithTheServersCode) {
  LogIn();
  Ask("first", "{}");
  ASSERT_TRUE(UntilNoted("first ok"));
  const Request refused = Ask("refused", R"({"ret_code":32011,"err_msg":"what?","tables":[{"name":"hero"}]})");
  ASSERT_TRUE(UntilNoted("refused failed 32011"));
  EXPECT_EQ(refused->m_err_msg, "what?");
  EXPECT_EQ(BinDatabase::GetSeqNo("hero"), 0);
  Ask("next", "{}");
  ASSERT_TRUE(UntilNoted("next ok"));
  const auto received = server.Received();
  // The refused request followed a success and carries flag 1; the one after the failure goes back
  // to 0. The request "first" is there to provide that success.
  EXPECT_EQ(received[received.size() - 2].message.common_header_inc_flag(), 1);
  EXPECT_EQ(received.back().message.common_header_inc_flag(), 0);
}

TEST_F(ServerAnswers, WaitForTheirTime) {
  LogIn();
  const Request request = Make("slow", "sample_answer");
  request->m_wait_time = 2;
  NetSocketProtocol::AddRequest(request);
  ASSERT_TRUE(Until([&] { return request->m_status == NetSocketProtocol::RECEIVED; }));
  // 19 steps make 1.9 of the 2 seconds, so the answer is there but the request is not done until
  // the twentieth.
  world.Step(19, 0.1);
  EXPECT_FALSE(IsDone(request));
  world.Step(1, 0.1);
  EXPECT_TRUE(IsDone(request));
}

TEST_F(ServerAnswers, ThatAreHeldBackReplaceNoNewerTable) {
  LogIn();
  for (const char* kind : {"0", "1"}) {  // numbered by the server, and by the game
    // The server answers with the old table and also pushes the new one. The wait time set below
    // holds the answer back, so it ends after the push is stored and must not overwrite it.
    const Request request = Ask("slow", std::string(R"({"tables":[{"name":"hero","type":)") + kind + R"(,"data":"old"}],
                                        "push":[{"tables":[{"name":"hero","type":)" +
                                            kind + R"(,"data":"new"}]}]})");
    request->m_wait_time = 2;
    ASSERT_TRUE(Until([] { return BinDatabase::GetSeqNo("hero") != 0; }));
    EXPECT_FALSE(IsDone(request));
    world.Step(21, 0.1);
    ASSERT_TRUE(IsDone(request));
    EXPECT_EQ(world.Run("return Database.GetTable('hero', true).m_data"), "new");
  }
}

TEST_F(ServerAnswers, OfAnotherServerReplaceItsTables) {
  LogIn();
  const auto ask = [&](const std::string& text, int32_t number) {
    Ask(text, R"({"packet_seq":)" + std::to_string(number) + R"(,"tables":[{"name":"hero","type":0,"data":")" + text +
                  "\"}]}");
    EXPECT_TRUE(UntilNoted(text + " ok"));
    return world.Run("return Database.GetTable('hero', true).m_data");
  };
  EXPECT_EQ(ask("first", 900), "first");
  EXPECT_EQ(ask("late", 899), "first");
  GameServer other{InRepository("server")};  // which has the same name
  NetSocketProtocol::Connect("127.0.0.1", other.Port());
  // 5 would lose against the stored 900, as 899 did, but the new connection starts the comparison
  // afresh. Within it the rule holds again, so 4 loses against 5.
  EXPECT_EQ(ask("second", 5), "second");
  EXPECT_EQ(ask("later", 4), "second");
}

TEST_F(ServerAnswers, AreNotAwaitedByAll) {
  LogIn();
  OperateLog log;
  log.Send("say \"12\"", 0);
  const auto received = server.WaitFor(2).size();
  ASSERT_TRUE(Until([&] { return server.Received().size() > received; }));
  EXPECT_EQ(server.Received().back().message.request_list(0).request(),
            R"({"cmd":"operate_log","param":{"content":"say \"12\""}})");
  EXPECT_THAT(NetReqQueue::Sending(), IsEmpty());

  int32_t answered = 0;
  // The callback receives the number that Send returned, which lets a caller match the answer to
  // its message.
  const int32_t number = log.Send("", 60, [&](int32_t request) { answered = request; });
  EXPECT_TRUE(Until([&] { return answered == number; }));
}

TEST_F(ServerAnswers, TellOfARestartedServer) {
  LogIn();
  NetSocketProtocol::SetOnServerRestart([](uint32_t nodeType, const std::string& key, int64_t before, int64_t now) {
    World::Note(std::to_string(nodeType) + key + std::to_string(before) + std::to_string(now));
  });
  Ask("restart", R"({"then":"restart"})");
  ASSERT_TRUE(UntilNoted("status 3"));
  world.Step(3, 0.1);
  Ask("next", "{}");
  ASSERT_TRUE(UntilNoted("next ok"));
  // The parts are joined without separators: node type 1, key "sample", 1 before and 2 now. The
  // restart must be told once, not again with later answers.
  EXPECT_THAT(TakeTrace(), testing::Contains("1sample12").Times(1));
}

TEST_F(ServerAnswers, SayWhereTheyComeFromToDevelopers) {
  Const::IS_RELEASE = false;
  Const::ShowDocId = true;
  NetSocketProtocol::SetDebugResponseReceiveCallback([](const std::string& text) { World::Note(text); });
  LogIn();
  TakeTrace();
  Ask("hero", R"({"tables":[{"name":"hero","data":"x"}]})");
  ASSERT_TRUE(UntilNoted("hero ok"));
  server.Push({2008, {{"item", "1"}}});
  ASSERT_TRUE(UntilNoted("NOTE[::] RET[0] TYPE[2008]\n[TableName]:item\n"));
  // The two texts differ in the space before RET as well as in the type, and the one for an answer
  // comes after the request's own callback.
  EXPECT_THAT(TakeTrace(), ElementsAre("hero ok", "NOTE[::]RET[0] TYPE[2004]\n[TableName]:hero\n",
                                       "NOTE[::] RET[0] TYPE[2008]\n[TableName]:item\n"));
}

TEST_F(ServerAnswers, ReachScripts) {
  LogIn();
  const std::string error = world.Scripts().Run(R"(
    NetSocketProtocol.onDataTableUpdates:Add(function(names) updated = names.Count .. names[0] end)
    local request = NetReq('sample_answer', 2003, 0)
    request:AddJsonParam('{"tables":[{"name":"hero","data":"abc"}]}')
    request.m_suc_callback = function(done)
      bytes = done.m_socket_response_list[0].table_dom_data[0].dom_data
    end
    NetSocketProtocol.AddRequest(request)
    assert(NetSocketProtocol.GetWaitRequestByCommand('sample_answer') == request)
    assert(NetSocketProtocol.m_main_heartbeat.CanSend and NetSocketProtocol.NET_ERR == 10000))",
                                                "test");
  EXPECT_EQ(error, "");
  // Tables are announced after the request's callback, so once "updated" is set, "bytes" is set
  // too. "1hero" is the count of names joined to the first, at index 0.
  ASSERT_TRUE(Until([&] { return !world.Scripts().Global("updated").IsNull(); }));
  EXPECT_EQ(world.Run("return updated"), "1hero");
  EXPECT_EQ(world.Run("return bytes"), "abc");
}

}  // namespace
