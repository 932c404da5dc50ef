#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/values/Callback.h"
#include "engine/values/Dictionary.h"
#include "net/transport/BaseConnection.h"

class TCPConnection;

// The game's connections by number, and timers for those who wait to connect again. Everything happens in Update, on
// the main thread; the three functions below are called from there.
class NetClient {
 public:
  Engine::Callback<void(int32_t id)> onConnected;
  Engine::Callback<void(int32_t id)> onDisconnected;
  Engine::Callback<void(int32_t id, std::shared_ptr<NetPacket> packet)> onReceived;

  bool CreateConnection(EConnType type, int32_t id);  // only TCP ones can be made
  // Begins to connect the connection of that number. False when there is none, the endpoint is invalid, or it leads
  // there already.
  bool Connect(int32_t id, const std::string& host, int32_t port);
  // False also when there is no connection of that number.
  bool IsConnected(int32_t id) const;
  // False when the connection of that number is not connected, or the packet is empty.
  bool Send(int32_t id, std::shared_ptr<NetPacket> packet);
  // An empty packet for Send; null without such a connection.
  std::shared_ptr<NetPacket> NewPacket(int32_t id);
  // Where the connection of that number leads. False when there is none.
  bool GetHostAndPort(int32_t id, std::string& host, int32_t& port) const;
  // The port of the connection of that number; 0 when there is none.
  int32_t GetPort(int32_t id) const;
  // Ends all connections without their callbacks, and cancels all timers.
  void DisconnectAll();
  // DisconnectAll, and forgets the connections.
  void Cleanup();

  // Calls the function once, after so many seconds. A second timer with the same tag replaces the first, unless the tag
  // is empty.
  void WaitTime(float seconds, Engine::Callback<void()> callback, const std::string& tag);
  // Asks `condition` every `interval` seconds, and calls the function once when that is true. A second timer with the
  // same tag replaces the first, unless the tag is empty.
  void WaitUntil(float interval, Engine::Callback<bool()> condition, Engine::Callback<void()> callback,
                 const std::string& tag);

  // While a server is away the game tries to connect several times a second. Only the attempts 1, 2, 4, 8 and so on
  // since the last packet are tracked, with the number of those in between.
  bool IsTracked(int32_t id) const;

  // Delivers what has arrived, and runs the timers. Call it in each frame: the program only does so for its own client.
  void Update();
  bool HasUnread() const;  // whether anything has arrived that is delivered in a later frame

  static void Describe(Engine::TypeInfo<NetClient>& type);

 private:
  // A timer: at the end of its duration, or as soon as its condition is true, it is removed and calls its callback.
  struct WaitEnent {
    float interval;  // between two checks
    float duration;  // seconds left
    Engine::Callback<bool()> condition;
    Engine::Callback<void()> callback;
    std::string tag;
    float ticker = 0;  // since the last check
  };
  BaseConnection* Find(int32_t id) const;
  void Wait(WaitEnent timer);
  void Track(const char* event, const TCPConnection& connection) const;
  void NoteAttempt(int32_t id);
  void NotePacket(int32_t id);
  void CheckTimers();

  Engine::Dictionary<int32_t, std::shared_ptr<BaseConnection>> m_connDict;
  Engine::Dictionary<int32_t, uint32_t> m_attempts;  // of each connection, since its last packet
  std::vector<std::shared_ptr<WaitEnent>> m_waitEvents;
};
