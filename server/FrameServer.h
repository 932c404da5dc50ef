#pragma once

#include <atomic>
#include <chrono>
#include <deque>
#include <map>
#include <memory>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

#include "fightgame/sim/frames/Messages.h"
#include "fightgame/sim/frames/SocketStreams.h"
#include "server/ServerSockets.h"

// The frame server of the fight game, on a thread of its own and for this machine only. It simulates nothing: it
// gathers players in rooms, gives them one start record, and from then on sends everybody's commands to all in numbered
// frames.
//
// A client opens a room or knows its id, joins, selects a hero and says that it is ready. Joining room 0 leads into one
// that waits for players, or into a new one. When its scene has loaded it asks for the control start. After a lost
// connection it names its last frame and gets the rest. The server knows no accounts and believes whoever names a
// player, since all are on this machine.
//
// A room whose players don't all get ready, or don't all load, would keep the others waiting for ever. It is given up:
// those who are there get a FspGameJoinRoom without a user, like everybody whose room doesn't exist. One that is
// empty before the fight ends with the connection that opened it. When there are too many rooms, the fight that all
// players left longest ago is given up.
//
// What is no message ends the connection.
class FrameServer {
 public:
  // In answers.json they stand under "frames", with the names given in the comments.
  struct Settings {
    int32_t port = 0;                  // "port"; 0 is any free one
    int32_t mapId = 1;                 // "map"
    int32_t seed = 1;                  // "seed"
    int32_t players = 2;               // "players": how many fill a room
    std::vector<int32_t> robots = {};  // "robots": their heroes
    int32_t frameMs = 126;             // "frame_ms"
    int32_t emptyRoomMs = 60'000;      // how long a room outlives its last connection
    int32_t startMs = 75'000;          // how long a full room waits until all are ready, and then until all have loaded
    int32_t rejoinMs = 30'000;         // how much of that it waits for a player without a connection
  };
  // For tests: a bad connection to one player.
  struct Delivery {
    size_t pieceSize = 0;     // bytes in one write; 0 is no limit
    size_t heapSize = 1;      // frames are held back until there are so many
    size_t breakAtFrame = 0;  // the connection ends once, instead of sending this frame
  };

  explicit FrameServer(Settings settings);  // throws InputOutputError when the port is taken
  ~FrameServer();
  FrameServer(const FrameServer&) = delete;
  FrameServer& operator=(const FrameServer&) = delete;

  static Settings ReadSettings(const std::string& folder);
  int32_t Port() const { return m_port; }
  void SetDelivery(int64_t userId, Delivery delivery);  // before that player joins

 private:
  using Clock = std::chrono::steady_clock;

  struct Member {
    int64_t userId = 0;
    int32_t connection = 0;  // 0 while it has none
    Delivery delivery;
    int32_t hero = 1;
    bool isReady = false, hasLoaded = false;
    Clock::time_point lastConnected = {};
    size_t sentFrames = 0, waitingCommands = 0;

    uint32_t ShortId() const { return static_cast<uint32_t>(userId); }  // by which commands and a return name him
  };
  struct Command {
    int64_t userId;  // 0 for the server's own
    std::shared_ptr<MavoGame::NetMessage> message;
  };
  struct Room {
    int32_t opener = 0;           // the connection for which it was made
    std::vector<Member> members;  // in the order of joining
    bool hasStarted = false;
    Clock::time_point waitsSince;   // for what startMs limits
    std::vector<Command> commands;  // for the next frames, in the order of arrival
    std::vector<MavoGame::FSPFrame> frames;
    Clock::time_point nextFrame, lastConnected;

    bool IsEmpty() const { return !hasStarted && members.empty(); }
  };
  struct Peer {
    MavoGame::SocketInputStream input{MavoGame::Route::ToServer};
    std::deque<uint8_t> output;
    int32_t roomId = 0;  // in which it plays
  };

  void Run();
  void ReadFrom(ServerConnection& connection);
  void Handle(ServerConnection& connection, const std::shared_ptr<MavoGame::NetMessage>& message);
  int32_t MakeRoom(int32_t opener);  // its id; 0 when there are too many
  void DropAbandonedFight();
  void Open(int32_t connection);
  void Join(int32_t connection, MavoGame::FspGameJoinRoom& message);
  int32_t WaitingRoom(int64_t userId) const;  // 0 for none
  enum class Return { Done, TooEarly, Unknown };
  Return Rejoin(int32_t connection, const MavoGame::FspPlayerReConnect& message);
  void StartWhenReady(int32_t roomId, Room& room);
  void NoteLoaded(Room& room, Member& member);
  void ForgetEnded();

  Clock::time_point EndOf(const Room& room) const;  // when it is given up, as things are
  void Refuse(int32_t connection, int32_t roomId);
  int32_t StepRooms();  // returns the milliseconds until the next thing to do; -1 is none
  void AddFrame(Room& room);
  void SendFrames(const Room& room, Member& member);
  void Send(int32_t connection, MavoGame::NetMessage& message);
  void Flush(ServerConnection& connection);
  Member* MemberOf(int32_t connection);

  const Settings m_settings;
  int32_t m_port = 0;

  // These belong to the server's thread.
  ServerSockets m_sockets;
  MavoGame::SocketOutputStream m_writer{MavoGame::Route::ToClient};
  std::map<int32_t, Peer> m_peers;  // by connection
  std::map<int32_t, Room> m_rooms;
  int32_t m_lastRoomId = 0;

  std::mutex m_mutex;  // guards the deliveries
  std::map<int64_t, Delivery> m_deliveries;

  std::atomic<bool> m_isEnding = false;
  std::thread m_thread;
};
