/*
 * Sets up the protocol with a local server and turns what happens into a list of short texts.
 * Callbacks and status messages leave notes in the world, and reconnects are read from the held
 * behaviour records. UntilNoted moves the world's notes into m_trace while it waits, and TakeTrace
 * joins both and empties them.
 */
#include "net/driver/DriverWorld.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <memory>
#include <utility>

#include "core/account/UtilUserData.h"
#include "core/bus/Manager.h"
#include "core/bus/MsgManager.h"
#include "core/settings/ConfigUtil.h"
#include "data/servertables/BinDatabase.h"
#include "net/selection/NetSelectionMgr.h"
#include "net/transport/Peer.h"
#include "telemetry/Recorded.h"

using MV::NetSelection::NetSelectionMgr;

DriverWorld::DriverWorld() {
  server.RecordRequests();
  // TakeTrace looks for endpoints in these records, so they have to be held from the start.
  HoldBehaviourRecords();
  ConfigUtil::Init();
  BinDatabase::Init();
  Manager::MakeManagerObj();
  NetSocketProtocol::Init();
  NetSelectionMgr::m_result_obj = std::make_shared<MV::NetSelection::NetSelectionResultObj>();
  // The ranking's only entry is this server, so a reconnect comes back to it.
  NetSelectionMgr::m_result_obj->result_list = {{"", "127.0.0.1", server.Port()}};
  MsgManager::SetMsgToLuaCbk([](const std::string& key, const std::string& status) {
    EXPECT_EQ(key, "net:action_net_status_update");
    World::Note("status " + status);
  });
}

DriverWorld::~DriverWorld() {
  NetSocketProtocol::UnInit();
  Manager::DestroyManagerObj();
}

bool DriverWorld::Until(const std::function<bool()>& condition) {
  // The colons call the free function. Without them this member would call itself.
  return ::Until([&] {
    if (!condition()) world.Step(1, 0);
    return condition();
  });
}

// A text stays found until TakeTrace is called, so take the trace before waiting for a second
// "status 2". "endpoint" can't be awaited here, as only TakeTrace adds it.
bool DriverWorld::UntilNoted(const std::string& text) {
  return Until([&] {
    for (std::string& note : world.TakeTrace()) m_trace.push_back(std::move(note));
    return std::ranges::find(m_trace, text) != m_trace.end();
  });
}

std::vector<std::string> DriverWorld::TakeTrace() {
  std::vector<std::string> trace = std::exchange(m_trace, {});
  for (std::string& note : world.TakeTrace()) trace.push_back(std::move(note));
  for (const std::string& record : HeldBehaviourRecords()) {
    // Endpoints are added behind all notes, so their place in the list says nothing about when
    // they happened.
    if (record.find("choose host: 127.0.0.1") != record.npos) trace.push_back("endpoint");
  }
  // Otherwise the next call would report the same endpoints again.
  BehaviourQueue::Get().waiting.clear();
  return trace;
}

// Afterwards the server has received exactly two messages, on which the tests' counts rely. A
// failed ASSERT leaves only this function, and the test goes on.
void DriverWorld::LogIn() {
  Connect();
  const auto init = std::make_shared<NetReq>("init", 2005, 1);
  NetSocketProtocol::AddRequest(init);
  ASSERT_TRUE(Until([&] { return IsDone(init); }));
  const auto received = server.WaitFor(2);
  ASSERT_EQ(received.size(), 2u);
  const auto heartbeat = static_cast<int32_t>(received[1].message.seq());
  ASSERT_TRUE(Until([&] { return NetSocketProtocol::HasRequestFinish(heartbeat); }));
}

DriverWorld::Request DriverWorld::Make(const std::string& name, const std::string& command,
                                       const std::string& parameters) {
  auto request = std::make_shared<NetReq>(command, 2003, 0);
  request->AddJsonParam(parameters);
  // The name is captured by value because the callbacks run after Make has returned.
  request->m_suc_callback = [name](const Request&) { World::Note(name + " ok"); };
  request->m_fail_callback = [name](const Request& failed) {
    World::Note(name + " failed " + std::to_string(failed->m_err_code));
  };
  return request;
}

// The request is only queued when this returns, so a test can still replace its callbacks before
// the next frame.
DriverWorld::Request DriverWorld::Ask(const std::string& name, const std::string& answer) {
  Request request = Make(name, "sample_answer", answer);
  NetSocketProtocol::AddRequest(request);
  return request;
}

std::vector<std::string> DriverWorld::CommandsOf(int32_t connection) const {
  std::vector<std::string> commands;
  for (const GameServer::Request& request : server.Received()) {
    if (request.connection == connection) commands.push_back(request.message.request_list(0).cmd());
  }
  return commands;
}
