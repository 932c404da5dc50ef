#pragma once

#include <deque>

#include "fightgame/sim/frames/Messages.h"
#include "fightgame/sim/frames/SocketStreams.h"
#include "net/transport/Socket.h"

namespace MavoGame {

// A client of the frame server that is driven by hand.
class FramePeer {
 public:
  FramePeer(int32_t port, int32_t userId) : id(userId) {
    socket.Open({"127.0.0.1"}, {});
    socket.Connect(port, 60'000);
  }

  // Throws when the server has ended the connection.
  void SendBytes(std::span<const uint8_t> bytes) {
    while (!(bytes = bytes.subspan(socket.Write(bytes))).empty()) socket.Wait(Socket::ToReadAndWrite, 100);
  }
  // `fill` sets the fields of a new message.
  template <class Message, class Fill = void (*)(Message&)>
  void Send(Fill fill = [](Message&) {}) {
    const auto message = Message::CreateMessage();
    fill(*message);
    NetMessages batch{message};
    SendBytes(m_output.MakeBuffer(batch));
  }
  // The next message of that class; those before it are dropped. Null at the connection's end or after a minute.
  template <class Message>
  std::shared_ptr<Message> Await() {
    while (!m_received.empty() || ReadMore()) {
      if (m_received.empty()) continue;
      const auto message = std::dynamic_pointer_cast<Message>(m_received.front());
      m_received.pop_front();
      if (message) return message;
    }
    return nullptr;
  }

  int32_t Open() {
    Send<FspGameCreateRoom>();
    return Await<FspGameCreateRoom>()->m_roomId;
  }
  bool Join(int32_t roomId) {
    Send<FspGameJoinRoom>([&](FspGameJoinRoom& join) { join.m_roomId = roomId, join.m_userId = id; });
    return Await<FspGameJoinRoom>()->m_userId == id;
  }
  void Move(int64_t heroId, Vector2d dir) {
    Send<FspPlayerMove>([&](FspPlayerMove& move) {
      move.m_thingType = THINGCLASS_ACTOR;
      move.m_thingId = heroId;
      move.m_dir = dir;
    });
  }

  const int32_t id;
  Socket socket;

 private:
  bool ReadMore() {
    uint8_t piece[4096];
    if (!socket.Wait(Socket::ToRead, 60'000).canRead) return false;
    const std::optional<size_t> count = socket.Read(piece);
    if (count == size_t{0}) return false;
    m_input.Fill(std::span(piece).first(count.value_or(0)));
    NetMessages messages;
    m_input.GenMsg(messages);
    m_received.insert(m_received.end(), messages.begin(), messages.end());
    return true;
  }

  SocketInputStream m_input;
  SocketOutputStream m_output;
  std::deque<std::shared_ptr<NetMessage>> m_received;
};

}  // namespace MavoGame
