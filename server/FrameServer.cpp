/*
 * Runs rooms of players on one thread, which owns the sockets, peers and rooms. Each pass of Run
 * reads what clients sent, drops ended connections, advances the rooms and flushes the output.
 * Messages change a room or wait in its command list; AddFrame moves them into numbered frames,
 * which stay as long as the room does, and SendFrames gives each member those it lacks. That
 * history lets a returning player catch up. The deliveries are shared with other threads, under
 * m_mutex.
 */
#include "server/FrameServer.h"

#include <algorithm>
#include <ranges>

#include "core/json/JSONObject.h"
#include "server/Answer.h"

namespace {

// Limits on what one client can make the server store.
constexpr size_t kMostRooms = 1024, kMostWaitingCommands = 4096, kMostUnsentBytes = 1 << 20;
// The largest frame has about 8 KB, so this many fit into one message.
constexpr size_t kFramesInMessage = 8;
constexpr size_t kCommandsInFrame = UINT8_MAX, kLastFrame = UINT16_MAX;

// Whether it is one of the commands that frames carry, for that player's own hero.
bool IsOwnCommand(const MavoGame::NetMessage& message, int64_t userId) {
  using namespace MavoGame;
  // The game has negative numbers for players above 2,147,483,647, also when it has joined with the server's own.
  const auto isOwn = [userId](EThingType type, int64_t id) {
    // A user id of 3,000,000,000 becomes -1,294,967,296 when it is cut to 32 signed bits, so both
    // forms count as his.
    return type == THINGCLASS_ACTOR && (id == userId || id == static_cast<int32_t>(userId));
  };
  if (auto* move = dynamic_cast<const FspPlayerMove*>(&message)) return isOwn(move->m_thingType, move->m_thingId);
  if (auto* turn = dynamic_cast<const FspPlayerRotation*>(&message)) return isOwn(turn->m_thingType, turn->m_thingId);
  if (auto* use = dynamic_cast<const FspPlayerSkill*>(&message)) return isOwn(use->m_senderType, use->m_senderId);
  if (auto* cancel = dynamic_cast<const FspPlayerCanelSkill*>(&message))
    return isOwn(cancel->m_ownerType, cancel->m_ownerId);
  auto* progress = dynamic_cast<const FspPlayerLoadingProcess*>(&message);
  return progress && isOwn(progress->m_thingType, progress->m_thingId);
}

}  // namespace

FrameServer::FrameServer(Settings settings) : m_settings(std::move(settings)) {
  // Listening comes before the thread starts, so a taken port throws to the caller while there is
  // no thread to end.
  m_port = m_sockets.Listen(m_settings.port);
  m_thread = std::thread([this] { Run(); });
}

FrameServer::~FrameServer() {
  // The flag is set before the wake-up; the other way round, the thread could wake, see no end and
  // wait again. The join must come before the members that Run uses are destroyed.
  m_isEnding = true;
  m_sockets.Wake();
  m_thread.join();
}

FrameServer::Settings FrameServer::ReadSettings(const std::string& folder) {
  Settings settings;
  // The pairs hold references into `settings`, so the loop below writes there directly, and an
  // absent name keeps its default.
  const std::pair<const char*, int32_t&> numbers[] = {{"port", settings.port},
                                                      {"map", settings.mapId},
                                                      {"seed", settings.seed},
                                                      {"players", settings.players},
                                                      {"frame_ms", settings.frameMs}};
  ReadSetting(folder, "frames", [&](const JSONObject& json) {
    for (const auto& [name, number] : numbers) {
      if (json.HasField(name)) number = json.GetField(name).n1();
    }
    const JSONObject robots = json.GetField("robots");
    for (int32_t i = 0; robots && i < robots.list_count(); ++i) settings.robots.push_back(robots.GetListAt(i).n1());
  });
  return settings;
}

void FrameServer::SetDelivery(int64_t userId, Delivery delivery) {
  const std::scoped_lock lock(m_mutex);
  m_deliveries[userId] = delivery;
}

void FrameServer::Run() {
  for (int32_t pause = -1; !m_isEnding;) {
    m_sockets.Wait(pause);
    for (ServerConnection& connection : m_sockets.Connections()) ReadFrom(connection);
    // Before StepRooms, so that a player whose connection has just ended counts as absent there,
    // and SendFrames finds the connection of each member that has one.
    ForgetEnded();
    pause = StepRooms();
    for (ServerConnection& connection : m_sockets.Connections()) Flush(connection);
  }
}

// ---- Client messages ----

void FrameServer::ReadFrom(ServerConnection& connection) {
  MavoGame::SocketInputStream& input = m_peers[connection.id].input;
  input.Fill(std::exchange(connection.received, {}));
  while (!connection.isEnded) {
    // Three results: nothing complete yet, a message, or a null pointer for bytes that are none.
    const auto message = input.Next();
    if (!message) return;
    if (*message) {
      Handle(connection, *message);
    } else {
      connection.isEnded = true;
    }
  }
}

// What a message can do depends on its sender. A return is only for a connection that plays
// nowhere. Except for opening and joining, the rest needs a member: before the start he selects a
// hero and gets ready, afterwards he reports loading or sends commands. Anything else is dropped
// without an answer.
void FrameServer::Handle(ServerConnection& connection, const std::shared_ptr<MavoGame::NetMessage>& message) {
  using namespace MavoGame;
  const uint32_t id = message->GetMsgId();
  Member* member = MemberOf(connection.id);
  if (id == FspGameCreateRoom::kId) return Open(connection.id);
  if (id == FspGameJoinRoom::kId) return Join(connection.id, static_cast<FspGameJoinRoom&>(*message));
  if (id == FspPlayerReConnect::kId && !member) {
    const Return result = Rejoin(connection.id, static_cast<FspPlayerReConnect&>(*message));
    // It sees its connection end, and tries again: its old one may be found dead by then.
    if (result == Return::TooEarly) connection.isEnded = true;
    if (result == Return::Unknown) Refuse(connection.id, 0);
    return;
  }
  if (!member) return;

  const int32_t roomId = m_peers[connection.id].roomId;
  Room& room = m_rooms.at(roomId);
  if (!room.hasStarted) {
    if (id == FspPlayerSelect::kId) member->hero = static_cast<FspPlayerSelect&>(*message).m_OccuptionId;
    if (id == FspPlayerReady::kId) member->isReady = true;
    StartWhenReady(roomId, room);
  } else if (id == FspControlStart::kId) {
    NoteLoaded(room, *member);
  } else if (IsOwnCommand(*message, member->userId) && member->waitingCommands < kMostWaitingCommands) {
    ++member->waitingCommands;
    room.commands.push_back({member->userId, message});
  }
}

int32_t FrameServer::MakeRoom(int32_t opener) {
  // Else one client could take all the rooms that there may be.
  std::erase_if(m_rooms,
                [opener](const auto& entry) { return entry.second.IsEmpty() && entry.second.opener == opener; });
  if (m_rooms.size() >= kMostRooms) DropAbandonedFight();
  if (m_rooms.size() >= kMostRooms) return 0;
  // Ids start at 1 and are not used twice, so 0 can mean no room, and a peer that still holds the
  // id of a removed room finds nothing.
  Room& room = m_rooms[++m_lastRoomId];
  room.opener = opener;
  room.lastConnected = Clock::now();
  return m_lastRoomId;
}

void FrameServer::DropAbandonedFight() {
  auto oldest = m_rooms.end();
  for (auto entry = m_rooms.begin(); entry != m_rooms.end(); ++entry) {
    const Room& room = entry->second;
    const bool isAbandoned = room.hasStarted && std::ranges::all_of(room.members, [](const Member& member) {
                               return member.connection == 0;
                             });
    if (isAbandoned && (oldest == m_rooms.end() || room.lastConnected < oldest->second.lastConnected)) oldest = entry;
  }
  if (oldest != m_rooms.end()) m_rooms.erase(oldest);
}

void FrameServer::Open(int32_t connection) {
  MavoGame::FspGameCreateRoom answer;
  answer.m_roomId = MakeRoom(connection);
  Send(connection, answer);
}

// Goes through the rooms by rising id, so the oldest waiting one fills first. Ids that agree in
// their lower 32 bits, such as 1 and 4,294,967,297, can't share a room, since commands and returns
// could not tell them apart.
int32_t FrameServer::WaitingRoom(int64_t userId) const {
  for (const auto& [roomId, room] : m_rooms) {
    const bool isWaiting = !room.hasStarted && !room.members.empty() && std::ssize(room.members) < m_settings.players;
    if (isWaiting && !std::ranges::count(room.members, static_cast<uint32_t>(userId), &Member::ShortId)) return roomId;
  }
  return 0;
}

// Edits the client's own message and sends it back as the answer: with the room filled in on
// success, with user 0 on refusal. When MakeRoom gives 0, the lookup finds no room, so that ends
// as a refusal too.
void FrameServer::Join(int32_t connection, MavoGame::FspGameJoinRoom& message) {
  const bool mayJoin = message.m_userId != 0 && !MemberOf(connection);
  if (message.m_roomId == 0 && mayJoin) message.m_roomId = WaitingRoom(message.m_userId);
  if (message.m_roomId == 0 && mayJoin) message.m_roomId = MakeRoom(connection);
  const auto found = m_rooms.find(message.m_roomId);
  Room* room = found == m_rooms.end() ? nullptr : &found->second;
  if (!room || room->hasStarted || std::ssize(room->members) >= m_settings.players || !mayJoin ||
      std::ranges::count(room->members, static_cast<uint32_t>(message.m_userId), &Member::ShortId)) {
    message.m_userId = 0;
  } else {
    const std::scoped_lock lock(m_mutex);
    const auto delivery = m_deliveries.find(message.m_userId);
    room->members.push_back(
        {message.m_userId, connection, delivery == m_deliveries.end() ? Delivery() : delivery->second});
    m_peers[connection].roomId = message.m_roomId;
    room->waitsSince = Clock::now();
  }
  Send(connection, message);
}

void FrameServer::Refuse(int32_t connection, int32_t roomId) {
  MavoGame::FspGameJoinRoom refusal;
  refusal.m_roomId = roomId;
  Send(connection, refusal);
}

FrameServer::Return FrameServer::Rejoin(int32_t connection, const MavoGame::FspPlayerReConnect& message) {
  // The message names no room, and a player is in the newest one that knows the id: the frames of an older one belong
  // to another fight.
  for (auto& [roomId, room] : std::views::reverse(m_rooms)) {
    const auto member = std::ranges::find(room.members, message.m_nActorID, &Member::ShortId);
    if (member == room.members.end()) continue;
    if (member->connection != 0) return Return::TooEarly;
    member->connection = connection;
    // Frame ids start at 1, so the last id seen equals the number of frames received: after frame
    // 40, index 40 is next, which holds frame 41. The clamp keeps sentFrames at or below the size,
    // on which the unsigned subtraction in SendFrames relies.
    member->sentFrames = std::clamp<int64_t>(message.m_nCurFrameID, 0, std::ssize(room.frames));
    m_peers[connection].roomId = roomId;
    return Return::Done;
  }
  return Return::Unknown;
}

void FrameServer::StartWhenReady(int32_t roomId, Room& room) {
  // Join lets in no more members than the setting, so this count is reached only when the room is
  // full and all are ready.
  if (std::ranges::count(room.members, true, &Member::isReady) < m_settings.players) return;
  MavoGame::FspPlayerData record;
  record.nGameState = static_cast<uint16_t>(MavoGame::GameServerState::GameBegin);
  record.startParam.gameParam = {
      .id = roomId, .mapId = m_settings.mapId, .randSeed = m_settings.seed, .authId = 1, .bAidifficult = 1};
  std::vector<MavoGame::PlayerData>& players = record.startParam.players;
  const auto add = [&](int64_t userId, int32_t hero, bool isRobot) {
    MavoGame::PlayerData& player = players.emplace_back();
    player.userId = userId;
    player.occ = hero;
    player.bRobot = isRobot;
    player.wCamp = 1;
    player.SetName((isRobot ? "Robot " : "Player ") + std::to_string(userId));
  };
  for (const Member& member : room.members) add(member.userId, member.hero, false);
  // Robots get the lowest free ids from 1: beside players 1 and 5, three robots become 2, 3 and 4.
  int64_t robotId = 0;
  for (const int32_t hero : m_settings.robots) {
    while (std::ranges::count(room.members, static_cast<uint32_t>(++robotId), &Member::ShortId)) continue;
    add(robotId, hero, true);
  }
  record.startParam.playerCount = static_cast<int32_t>(players.size());
  for (const Member& member : room.members) Send(member.connection, record);
  room.hasStarted = true;
  room.waitsSince = Clock::now();
  room.nextFrame = room.waitsSince + std::chrono::milliseconds(m_settings.frameMs);
}

// A repeated request changes nothing, so the control start is queued once, when the last member
// has loaded. It travels as a command of user 0, so everyone gets it in the same frame, and a
// returning player finds it in the history.
void FrameServer::NoteLoaded(Room& room, Member& member) {
  if (std::exchange(member.hasLoaded, true) || !std::ranges::all_of(room.members, &Member::hasLoaded)) return;
  room.commands.push_back({0, MavoGame::FspControlStart::CreateMessage()});
}

// Null for a connection in no room or in a removed one. The pointer leads into the room's vector,
// so it lasts only until members are added or removed there.
FrameServer::Member* FrameServer::MemberOf(int32_t connection) {
  const auto room = m_rooms.find(m_peers[connection].roomId);
  if (room == m_rooms.end()) return nullptr;
  const auto member = std::ranges::find(room->second.members, connection, &Member::connection);
  return member == room->second.members.end() ? nullptr : &*member;
}

void FrameServer::ForgetEnded() {
  const size_t before = m_peers.size();
  for (auto peer = m_peers.begin(); peer != m_peers.end();) {
    const ServerConnection* connection = m_sockets.Find(peer->first);
    if (connection && !connection->isEnded) {
      ++peer;
      continue;
    }
    // Must come before the peer is erased, as MemberOf looks up the room through it. In a started
    // fight the slot stays, without a connection, for Rejoin.
    if (Member* member = MemberOf(peer->first)) {
      member->connection = 0;
      Room& room = m_rooms.at(peer->second.roomId);
      room.lastConnected = member->lastConnected = Clock::now();
      // Before the start, a slot is not reserved.
      if (!room.hasStarted) std::erase_if(room.members, [](const Member& any) { return any.connection == 0; });
    }
    peer = m_peers.erase(peer);
  }
  if (m_peers.size() == before) return;
  std::erase_if(m_rooms,
                [this](const auto& entry) { return entry.second.IsEmpty() && !m_peers.contains(entry.second.opener); });
}

// ---- Frames ----

FrameServer::Clock::time_point FrameServer::EndOf(const Room& room) const {
  using std::chrono::milliseconds;
  // StepRooms renews lastConnected while anyone is connected, so this limit runs only after the
  // last has gone.
  Clock::time_point end = room.lastConnected + milliseconds(m_settings.emptyRoomMs);
  // It may wait longer for players who haven't joined yet.
  const bool isFull = std::ssize(room.members) >= m_settings.players;
  if (!isFull || std::ranges::all_of(room.members, &Member::hasLoaded)) return end;
  // With the defaults, a player lost 20 seconds into the loading ends the wait at 50 seconds
  // instead of 75, unless he returns or had loaded already.
  end = std::min(end, room.waitsSince + milliseconds(m_settings.startMs));
  for (const Member& member : room.members) {
    if (!member.hasLoaded) end = std::min(end, member.lastConnected + milliseconds(m_settings.rejoinMs));
  }
  return end;
}

int32_t FrameServer::StepRooms() {
  const Clock::time_point now = Clock::now();
  Clock::time_point due = Clock::time_point::max();
  for (auto entry = m_rooms.begin(); entry != m_rooms.end();) {
    Room& room = entry->second;
    for (Member& member : room.members) {
      if (member.connection != 0) room.lastConnected = member.lastConnected = now;
    }
    const Clock::time_point end = EndOf(room);
    if (end < now) {
      for (const Member& member : room.members) {
        if (member.connection != 0) Refuse(member.connection, entry->first);
      }
      entry = m_rooms.erase(entry);
      continue;
    }
    due = std::min(due, end);
    // Frame numbers have 16 bits, which is enough for two hours.
    for (; room.hasStarted && room.frames.size() < kLastFrame; AddFrame(room)) {
      // Each interval that has passed gets its own frame: being 300 ms late at 126 ms a frame
      // gives three, and the next is due in 78 ms.
      if (room.nextFrame <= now) continue;
      due = std::min(due, room.nextFrame);
      break;
    }
    for (Member& member : room.members) SendFrames(room, member);
    ++entry;
  }
  if (due == Clock::time_point::max()) return -1;
  // Rounded up, since a pause cut to 0 would make Run spin until the time comes.
  return static_cast<int32_t>(std::chrono::ceil<std::chrono::milliseconds>(due - now).count());
}

void FrameServer::AddFrame(Room& room) {
  MavoGame::FSPFrame& frame = room.frames.emplace_back();
  frame.frameId = static_cast<int32_t>(room.frames.size());
  // Everybody has the same share, and the server one for its own, so a flood holds up nobody but its sender.
  const size_t share = kCommandsInFrame / (room.members.size() + 1);
  std::map<int64_t, size_t> taken;
  // Commands beyond a share stay in the list in their order, for the next frame.
  std::erase_if(room.commands, [&](const Command& command) {
    if (taken[command.userId] == share) return false;
    ++taken[command.userId];
    frame.vkeys.push_back(command.message);
    return true;
  });
  for (Member& member : room.members) member.waitingCommands -= taken[member.userId];
  // Counted from the planned time and not from now, so that delays don't add up.
  room.nextFrame += std::chrono::milliseconds(m_settings.frameMs);
}

void FrameServer::SendFrames(const Room& room, Member& member) {
  if (member.connection == 0 || room.frames.size() - member.sentFrames < member.delivery.heapSize) return;
  // Cleared first, so that it happens once: the delivery belongs to the member and outlives the
  // connection.
  if (member.delivery.breakAtFrame != 0 && room.frames.size() >= member.delivery.breakAtFrame) {
    member.delivery.breakAtFrame = 0;
    m_sockets.Find(member.connection)->isEnded = true;
    return;
  }
  // For a client that does not read, the frames stay in the room.
  while (member.sentFrames < room.frames.size() && m_peers[member.connection].output.size() < kMostUnsentBytes / 2) {
    // Up to eight frames make one message. Queuing stops at half of the 1 MiB above which Flush
    // ends a connection, so frames alone, at about 64 KB a message, don't reach that limit.
    const auto first = room.frames.begin() + member.sentFrames;
    MavoGame::FspPlayerFrame message;
    message.m_listframe.assign(first, first + std::min(room.frames.size() - member.sentFrames, kFramesInMessage));
    member.sentFrames += message.m_listframe.size();
    Send(member.connection, message);
  }
}

void FrameServer::Send(int32_t connection, MavoGame::NetMessage& message) {
  // The list does not own the message.
  MavoGame::NetMessages batch = {{std::shared_ptr<void>(), &message}};
  const std::span<const uint8_t> bytes = m_writer.MakeBuffer(batch);
  std::deque<uint8_t>& output = m_peers[connection].output;
  output.insert(output.end(), bytes.begin(), bytes.end());
}

void FrameServer::Flush(ServerConnection& connection) {
  if (connection.isEnded) return;
  std::deque<uint8_t>& output = m_peers[connection.id].output;
  if (output.size() > kMostUnsentBytes) connection.isEnded = true;
  // The next piece waits until the last one is written, so a pieceSize of 300 cuts 1000 queued
  // bytes into 300, 300, 300 and 100.
  if (!connection.toSend.empty()) return;
  const Member* member = MemberOf(connection.id);
  const size_t pieceSize = member && member->delivery.pieceSize != 0 ? member->delivery.pieceSize : output.size();
  const auto end = output.begin() + std::min(output.size(), pieceSize);
  connection.toSend.assign(output.begin(), end);
  output.erase(output.begin(), end);
}
