/*
 * Keeps the client's connection to the frame server and carries messages over it. Connect replaces
 * the current BattleLink, and FixedUpdate drives the rest: it settles the state, runs the
 * connected callback once, applies what has arrived, sends what is queued and checks whether the
 * link is still alive. Since callbacks and messages can replace the link midway, the code holds
 * its own pointer to the link and compares it with m_link before going on.
 */
#include "fightgame/client/connection/BattleNetRunTime.h"

#include "engine/device/Clock.h"
#include "engine/values/Format.h"
#include "fightgame/client/connection/BattleLink.h"
#include "fightgame/client/entry/ClientStageHost.h"
#include "fightgame/client/entry/GameServerManager.h"
#include "fightgame/sim/stage/FightStage.h"
#include "net/driver/NetSocketProtocol.h"

namespace MavoGame {

void BattleNetRunTime::Conn(std::string ip, int32_t port, Engine::Callback<void()> connected) {
  // A first connection starts a fresh wait and leaves the lobby. Reconnect calls Connect directly
  // and so keeps both as they are.
  m_wait.emplace();
  m_isInLobby = false;
  Connect(std::move(ip), port, std::move(connected));
}

void BattleNetRunTime::Connect(std::string ip, int32_t port, Engine::Callback<void()> connected) {
  EndLink();
  if (!m_wait) m_wait.emplace();
  m_wait->OnConnect();
  m_netState = NetState::Connecting;
  m_ip = std::move(ip);
  m_port = port;
  m_connectedCb = std::move(connected);
  // Bytes left over from the old connection must not be joined to those of the new one.
  m_input = SocketInputStream();
  m_listSend.clear();  // what the last connection didn't take would act in the next fight
  m_link = std::make_shared<BattleLink>(m_ip, m_port);
  m_link->Start();
}

void BattleNetRunTime::Stop() {
  EndLink();
  m_wait.reset();
}

void BattleNetRunTime::EndLink() {
  // The state is read before the link goes, because GetState takes a missing link for a failed
  // one. A link that has connected since the last step is thus still recorded as ConnSucc.
  m_netState = GetState();
  if (m_link) std::exchange(m_link, nullptr)->End();
}

void BattleNetRunTime::Reset() {
  Stop();
  // Must follow Stop, whose EndLink writes m_netState too.
  m_netState = NetState::Disconnected;
  m_listSend.clear();
  m_connectedCb = nullptr;
}

BattleNetRunTime::NetState BattleNetRunTime::GetState() const {
  // Only Connecting is looked up in the link; any other state stands until it is set anew. A link
  // that has already Ended counts as ConnSucc, so bytes received before its end are still applied,
  // and CheckOffline later turns the state into ConnFail.
  if (m_netState != NetState::Connecting) return m_netState;
  const BattleLink::Status status = m_link ? m_link->GetStatus() : BattleLink::Status::Failed;
  if (status == BattleLink::Status::Connecting) return NetState::Connecting;
  return status == BattleLink::Status::Failed ? NetState::ConnFail : NetState::ConnSucc;
}

void BattleNetRunTime::Reconnect(std::string ip, int32_t port, bool) {
  const NetState state = GetState();
  // An attempt under way or a standing connection is left alone.
  if (state != NetState::Disconnected && state != NetState::ConnFail) return;
  // The servers know who returns by the address from which the game server has heard him last.
  if (const auto& heartbeat = NetSocketProtocol::m_main_heartbeat) {
    heartbeat->UpdateLastSendTime(NetSocketHeartbeat::kNever);
  }
  // The mode is captured now, so the server hears the one that held when reconnecting began.
  Connect(std::move(ip), port, [this, isPve = GameServerManager::Instance()->m_bPve] { Rejoin(isPve); });
}

void BattleNetRunTime::Rejoin(bool isPve) {
  const GameServerManager& manager = *GameServerManager::Instance();
  FightStage* stage = manager.IsRunning() ? manager.Stage() : nullptr;
  const auto message = FspPlayerReConnect::CreateMessage();
  message->m_nActorID = ClientStageHost::Instance().GetLocalActorId();
  message->m_PveBattleing = isPve;
  // Without a stage, or with a negative frame number, the client reports 0.
  message->m_nCurFrameID = stage ? std::max(stage->Executor().GetServerFrameID(), 0) : 0;
  SendMessage(message);
  // The word that the scene has loaded may have been lost with the connection, and the whole room waits for it.
  if (stage && !stage->IsSolo() && stage->IsLoaded() && !stage->Context().isBeignControl) {
    SendMessage(FspControlStart::CreateMessage());
  }
}

void BattleNetRunTime::AutoConnect() {
  constexpr double kShortestInterval = 3;
  const double now = Engine::Clock::PreciseRealTime();
  // With calls at 0, 2 and 3 seconds, the second is dropped and the third passes. The time is
  // noted even if Reconnect then declines.
  if (m_lastAutoConnect && now - *m_lastAutoConnect < kShortestInterval) return;
  m_lastAutoConnect = now;
  Reconnect(m_ip, m_port);
}

void BattleNetRunTime::SendMessage(std::shared_ptr<NetMessage> msg) {
  GameServerManager& manager = *GameServerManager::Instance();
  const uint32_t id = msg->GetMsgId();
  // In a PvE fight other messages go to the local manager, while these two are queued even without
  // a connection. Outside PvE, whatever is sent while not connected is dropped.
  const bool isForServer = id == FspGameResult::kId || id == static_cast<uint32_t>(NetMessageDefine::CLGS_MAX);
  if (manager.m_bPve && !isForServer) return manager.SendMessage(std::move(msg));
  if (manager.m_bPve || IsConnected()) m_listSend.push_back(std::move(msg));
}

RoomWait::Reason BattleNetRunTime::WaitReason() const {
  const GameServerManager& manager = *GameServerManager::Instance();
  if (!manager.IsRunning()) return m_isInLobby ? RoomWait::Reason::Players : RoomWait::Reason::Answer;
  return manager.Stage()->Context().isBeignControl ? RoomWait::Reason::Frames : RoomWait::Reason::Loading;
}

void BattleNetRunTime::FixedUpdate() {
  if (m_wait) m_wait->Step(WaitReason());
  m_netState = GetState();
  if (m_netState != NetState::ConnSucc) return;
  // Each of these may end the connection or begin another.
  const std::shared_ptr<BattleLink> link = m_link;
  // The member is emptied before the callback runs, so it runs once and may itself set a new one
  // through Connect.
  Engine::Guarded(std::exchange(m_connectedCb, nullptr));
  if (link && link == m_link) Receive();
  if (link != m_link) return;
  // The next batch is handed over only when the link has no unsent bytes left; until then messages
  // wait in the list.
  if (link && !m_listSend.empty() && !link->IsSending()) link->Send(m_output.MakeBuffer(m_listSend));
  CheckOffline();
}

void BattleNetRunTime::Receive() {
  const std::shared_ptr<BattleLink> link = m_link;
  m_input.Fill(link->Receive(SocketInputStream::DEFAULTSOCKETMAXBUFFER));
  NetMessages messages;
  m_input.GenMsg(messages);
  // Connect fills m_wait along with the link and Stop clears both, so it exists here.
  if (!messages.empty()) m_wait->OnMessage();
  for (const std::shared_ptr<NetMessage>& message : messages) {
    // If a message ends or replaces the link, the rest of this batch is skipped.
    if (link == m_link) Engine::Guarded([&] { Apply(message); });
  }
}

void BattleNetRunTime::Apply(const std::shared_ptr<NetMessage>& message) {
  GameServerManager& manager = *GameServerManager::Instance();
  if (message->GetMsgId() == FspGameJoinRoom::kId) {
    m_isInLobby = static_cast<FspGameJoinRoom&>(*message).IsJoined(ClientStageHost::Instance().GetLocalActorId());
  }
  if (!message->IsFspMessage()) {
    if (!manager.Receive(*message)) Engine::Log::Warning(Engine::Format("消息处理失败----{0}", message->GetMsgId()));
    // Listeners hear a lobby message even when the manager did not take it.
    return Engine::TellAll(OnLobbyMessage, message);
  }
  try {
    manager.AddServerFrameMsg(*message);
  } catch (const std::exception& error) {
    Engine::Log::Error(
        Engine::Format("AddServerFrameMsg ERROR  id={0} error={1}！！！！！！", message->GetMsgId(), error.what()));
  }
}

void BattleNetRunTime::CheckOffline() {
  constexpr int32_t kOfflineMaxTime = 1000;
  // Time adds up only in steps that reach this point, and the check runs once the sum exceeds 1000
  // ms.
  if ((m_offlineCurTime += kFrameMs) <= kOfflineMaxTime) return;
  m_offlineCurTime = 0;
  // An ended link still counts as connected while received bytes wait. Silence alone is enough to
  // fail, and ConnFail is what lets Reconnect go ahead.
  if (m_link && m_link->IsConnected() && !m_wait->IsSilent()) return;
  Engine::Log::Info("大厅网络-本地通过m_socketClient.Connected检测离线，转为ConnFail");
  m_netState = NetState::ConnFail;
}

}  // namespace MavoGame
