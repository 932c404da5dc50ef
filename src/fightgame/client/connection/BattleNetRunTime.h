#pragma once

#include <memory>
#include <optional>
#include <string>

#include "base/runtime/Singleton.h"
#include "engine/values/Listeners.h"
#include "fightgame/client/connection/RoomWait.h"
#include "fightgame/sim/frames/SocketStreams.h"

namespace MavoGame {

class BattleLink;

// The connection to the frame server, and the one way to send a frame-sync message: in a solo stage commands go into
// the next logic frame instead. Each fixed step applies what has come, in its order, and sends what waits.
//
// It has no heartbeat and never reconnects by itself: the scripts watch its state and call AutoConnect, until it has
// given up.
class BattleNetRunTime : public ServerSingleton<BattleNetRunTime> {
 public:
  // How the connection to the battle server stands.
  enum class NetState { Disconnected, Connecting, ConnSucc, ConnFail, Queue };

  ~BattleNetRunTime() override { Stop(); }

  // `connected` runs in the first fixed step of the connection.
  void Conn(std::string ip, int32_t port, Engine::Callback<void()> connected);
  void Stop();   // the state follows with the next offline check
  void Reset();  // as if it had never been connected
  // Does nothing while there is a connection or one is being made. It asks the server for the frames that were missed.
  void Reconnect(std::string ip, int32_t port, bool bShutConnect = false);
  void AutoConnect();  // to the last address, once in three seconds at most

  // Outside a solo stage it is dropped while there is no connection.
  void SendMessage(std::shared_ptr<NetMessage> msg);
  NetState GetState() const;
  bool IsConnected() const { return GetState() == NetState::ConnSucc; }
  // The server has sent no frames for some seconds, so the room stands still until the connection works again.
  bool IsInterrupted() const { return m_wait && m_wait->IsInterrupted(); }
  // Since Conn, the server or the other players have kept this one waiting for longer than anybody accepts. False after
  // Stop.
  bool HasGivenUp() const { return m_wait && m_wait->IsTooLong(); }

  void FixedUpdate() override;

  static void Describe(Engine::TypeInfo<BattleNetRunTime>& type);

  // Hears the start record and the lobby's answers once they have been applied, for a lobby that is made of scripts.
  Engine::Listeners<std::shared_ptr<NetMessage>> OnLobbyMessage;

 private:
  void Connect(std::string ip, int32_t port, Engine::Callback<void()> connected);
  void EndLink();
  RoomWait::Reason WaitReason() const;
  void Receive();
  void Apply(const std::shared_ptr<NetMessage>& message);
  void CheckOffline();
  void Rejoin(bool isPve);

  std::string m_ip;
  int32_t m_port = 0;
  std::optional<double> m_lastAutoConnect;  // in real time
  std::shared_ptr<BattleLink> m_link;
  NetState m_netState = NetState::Disconnected;  // while it says Connecting, the link knows better
  SocketInputStream m_input;
  SocketOutputStream m_output;
  NetMessages m_listSend;
  Engine::Callback<void()> m_connectedCb;
  std::optional<RoomWait> m_wait;  // from Conn to Stop
  bool m_isInLobby = false;        // has joined a room
  int32_t m_offlineCurTime = 0;    // milliseconds since the last check
};

}  // namespace MavoGame
