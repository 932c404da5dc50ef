/*
 * Answers the game client's packets and web requests from the files of a folder, on a thread of
 * its own. Run alternates between due work and reading: ReadPacket records a request, AnswerTo
 * finds its ServerAnswer, Answer packs it, and After schedules SendAnswer, which also remembers
 * the tables sent so that pushes can leave out unchanged files. Other threads queue their work
 * through RunSoon and read the records under m_mutex. StartFor sets up the ports and adds a
 * FrameServer.
 */
#include "server/GameServer.h"

#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <utility>

#include "core/json/JSONObject.h"
#include "engine/device/Clock.h"
#include "engine/device/ContentMistakes.h"
#include "engine/device/Files.h"
#include "engine/device/Log.h"
#include "engine/values/Error.h"
#include "engine/values/Text.h"
#include "net/protocol/BigEndian.h"
#include "server/FrameServer.h"

using namespace client_netio_protocol;
using Engine::Files;

namespace {

constexpr int32_t kUser = 1001, kServer = 7, kNodeType = 1;
constexpr int32_t kLongestPacket = 1 << 20;
// Limits on what one client can make the server store or log.
constexpr size_t kLongestWebHead = 1 << 14, kMostWaitingBytes = 16 << 20, kMostSentTables = 1000;
constexpr int32_t kMostMistakes = 1000;
constexpr std::string_view kPost = "POST";

constexpr std::string_view kAnswers = "answers.json", kWeb = "http/", kContent = "http/content/";

// The one of two folders that has the file; the first when none has it, so that an error names that one.
const std::string& FolderWith(std::string_view file, const std::string& first, const std::string& second) {
  const auto isIn = [file](const std::string& folder) { return Files::Exists(Files::PathInside(folder, file)); };
  return !isIn(first) && isIn(second) ? second : first;
}

// The server folder around a folder of published content.
std::string FolderAround(const std::string& content, const std::string& folder) {
  // `content` is the http/content folder without a slash at its end, so two steps up lead to the
  // server folder; a final slash would use up one of them.
  return content.empty() ? folder : std::filesystem::path(content).parent_path().parent_path().string();
}

JSONObject ReadCommands(const std::string& folder) {
  JSONObject commands;
  ReadSetting(folder, "commands", [&](const JSONObject& json) {
    if (!JSONObject::IsObject(json)) throw Engine::FormatError("it is not an object");
    commands = json;
  });
  return commands;
}

PackageType TypeOfAnswer(int32_t request) {
  // A new player's answer is that of any command.
  if (request == CLIENT__CREATE_NEW_PLAYER_REQ) return CLIENT__COMMAND_RSP;
  return static_cast<PackageType>(request + 1);
}

}  // namespace

GameServer::GameServer(const std::string& folder) : GameServer(folder, {Place()}) {}

// m_commands is read with the help of both folders while the members are initialised, so these
// must stay declared before it in the class.
GameServer::GameServer(const std::string& folder, std::vector<Place> places, const std::string& content)
    : m_folder(FolderAround(content, folder)),
      m_defaults(folder),
      m_commands(ReadCommands(FolderWith(kAnswers, m_folder, m_defaults))),
      m_places(std::move(places)) {
  // m_ports and the listener numbers of connections follow the order of m_places, so one index
  // serves for all three.
  for (const Place& place : m_places) m_ports.push_back(m_sockets.Listen(place.port));
  m_thread = std::thread([this] { Run(); });
}

GameServer::~GameServer() {
  m_isEnding = true;
  m_sockets.Wake();
  m_thread.join();
}

std::unique_ptr<GameServer> GameServer::StartFor(const std::string& host, int32_t port, const std::string& folder,
                                                 const std::string& content) {
  if (host != "127.0.0.1" && host != "localhost") return nullptr;
  std::vector<Place> places;
  ReadSetting(FolderWith(kAnswers, FolderAround(content, folder), folder), "ports", [&](const JSONObject& named) {
    for (int32_t i = 0; i < named.list_count(); ++i) {
      const JSONObject delay = named.GetListAt(i).GetField("delay_ms");
      places.push_back({named.GetListAt(i).GetField("port").n1(), delay ? delay.n1() : 0});
    }
  });
  auto first = std::ranges::find(places, port, &Place::port);
  // The asked port joins the list if it is missing, and moves to the front: 9002 among 9000, 9001,
  // 9002 gives 9002, 9001, 9000.
  if (first == places.end()) first = places.insert(first, {port});
  std::iter_swap(places.begin(), first);

  std::unique_ptr<GameServer> server;
  try {
    server = std::make_unique<GameServer>(folder, places, content);
  } catch (const Engine::InputOutputError& error) {
    Engine::Log::Info("The game server moves to free ports: " + error.Message());
    // If one port is taken, all places move: port 0 asks for a free one, and standsFor keeps the
    // old number so that WithOwnPorts can rewrite the tables. A second failure goes to the caller.
    for (Place& place : places) place.standsFor = std::exchange(place.port, 0);
    server = std::make_unique<GameServer>(folder, places, content);
  }
  server->StartFrameServer();
  return server;
}

void GameServer::StartFrameServer() {
  // An InputOutputError, such as a taken port, is only logged, and the game server runs on without
  // frames.
  try {
    m_frameServer =
        std::make_unique<FrameServer>(FrameServer::ReadSettings(FolderWith(kAnswers, m_folder, m_defaults)));
  } catch (const Engine::InputOutputError& error) {
    Engine::Log::Info("No frame server of our own: " + error.Message());
  }
}

// ---- For other threads ----

std::vector<GameServer::Request> GameServer::Received() const {
  const std::scoped_lock lock(m_mutex);
  return m_received;
}

std::vector<GameServer::Request> GameServer::WaitFor(size_t count) const {
  std::unique_lock lock(m_mutex);
  // Gives up after a minute even with fewer requests, so the caller has to look at the size.
  m_hasReceived.wait_for(lock, std::chrono::minutes(1), [&] { return m_received.size() >= count; });
  return m_received;
}

std::vector<GameServer::Post> GameServer::Posts() const {
  const std::scoped_lock lock(m_mutex);
  return m_posts;
}

void GameServer::Push(ServerPush push) {
  // SendPush takes its own copy for each connection, so tables left out for one still reach the
  // next.
  RunSoon([this, push = std::move(push)] {
    for (ServerConnection& connection : m_sockets.Connections()) SendPush(connection, push);
  });
}

void GameServer::CloseAll() {
  RunSoon([this] { EndAll(); });
}

void GameServer::RunSoon(Work work) {
  {
    const std::scoped_lock lock(m_mutex);
    m_posted.push_back(std::move(work));
  }
  m_sockets.Wake();
}

// ---- The server's thread ----

void GameServer::Run() {
  while (!m_isEnding) {
    m_sockets.Wait(RunDueWork());
    const auto hasEnded = [this](const auto& entry) { return !m_sockets.Find(entry.first); };
    std::erase_if(m_held, hasEnded);
    std::erase_if(m_waitingBytes, hasEnded);
    std::erase_if(m_sentTables, hasEnded);
    for (ServerConnection& connection : m_sockets.Connections()) ReadFrom(connection);
  }
}

void GameServer::After(int32_t milliseconds, Work work) {
  m_dueWork.emplace(Clock::now() + std::chrono::milliseconds(milliseconds), std::move(work));
}

int32_t GameServer::RunDueWork() {
  std::vector<Work> posted;
  {
    const std::scoped_lock lock(m_mutex);
    // Swapped out so that the work runs without the lock and can itself call RunSoon.
    posted.swap(m_posted);
  }
  for (const Work& work : posted) work();
  while (!m_dueWork.empty()) {
    const auto first = m_dueWork.begin();
    // Rounded up: 0.4 ms left counts as 1, since 0 would run the work early.
    const auto left = std::chrono::ceil<std::chrono::milliseconds>(first->first - Clock::now());
    if (left.count() > 0) return static_cast<int32_t>(left.count());
    // Taken out of the map before it runs, as the work may add to the map.
    m_dueWork.extract(first).mapped()();
  }
  return -1;
}

// Splits the received bytes into packets, whose first four bytes are the length of the whole,
// these four included. Web requests share the port: read as a length, "GET " would be
// 1,195,725,856, far above the limit, so the two can't be confused.
void GameServer::ReadFrom(ServerConnection& connection) {
  std::vector<uint8_t>& bytes = connection.received;
  while (bytes.size() >= sizeof(int32_t) && !connection.endsWhenSent) {
    const std::string_view begin(reinterpret_cast<const char*>(bytes.data()), sizeof(int32_t));
    if (begin == "GET " || begin == kPost) return AnswerWeb(connection);
    const auto length = ReadBigEndian<int32_t>(bytes.data());
    // An impossible length is refused without waiting for the rest of the packet.
    const bool isPossible = length > 0 && length <= kLongestPacket;
    const size_t used = isPossible ? length : bytes.size();
    if (bytes.size() < used) return;
    ReadPacket(connection, std::span(bytes).first(used));
    bytes.erase(bytes.begin(), bytes.begin() + static_cast<ptrdiff_t>(used));
  }
}

void GameServer::ReadPacket(ServerConnection& connection, std::span<const uint8_t> packet) {
  Request request = {connection.id, {}, {packet.begin(), packet.end()}, {}, {}};
  // `fault` is a text, and empty when the packet could be read; otherwise the connection ends once
  // its output is sent.
  request.fault = ReadRequest(packet, request.message);
  int32_t refusal = 0;
  if (request.fault.empty()) {
    refusal = m_headers.Take(request.message);
    request.headers = m_headers.Of(request.message.did());
  } else {
    connection.endsWhenSent = true;
  }
  if (m_isRecording) {
    const std::scoped_lock lock(m_mutex);
    m_received.push_back(request);
  }
  m_hasReceived.notify_all();

  // Without a command there is nothing to answer, and AnswerTo and Answer both need a first one.
  if (request.message.request_list().empty()) return;
  ServerAnswer answer;
  answer.code = refusal;
  // A refused request does not reach AnswerTo, so it uses up no turn and leaves the ledger alone.
  Answer(request, refusal ? answer : AnswerTo(request.message));
}

// Keeps the body of a web request. False as long as a part of it is missing.
bool GameServer::TakePost(std::string_view request) {
  const size_t headEnd = request.find("\r\n\r\n");
  const std::string head = Engine::ToLower(request.substr(0, headEnd));
  constexpr std::string_view kLength = "\r\ncontent-length:";
  const size_t length = head.find(kLength);
  // Without the header the size is 0, and any body counts as complete. strtoul skips the blanks
  // and stops at the line's end.
  const size_t size = length == head.npos ? 0 : std::strtoul(head.c_str() + length + kLength.size(), nullptr, 10);
  const std::string_view body = request.substr(headEnd + 4);
  // A body announced as longer than 1 MiB is taken as soon as its first 1 MiB is here.
  if (body.size() < std::min<size_t>(size, kLongestPacket)) return false;
  if (m_isRecording) {
    const size_t path = request.find('/');
    const std::scoped_lock lock(m_mutex);
    m_posts.push_back({std::string(request.substr(path, request.find(' ', path) - path)), std::string(body)});
  }
  return true;
}

void GameServer::AnswerWeb(ServerConnection& connection) {
  const std::string_view text(reinterpret_cast<const char*>(connection.received.data()), connection.received.size());
  const size_t headEnd = text.substr(0, kLongestWebHead).find("\r\n\r\n");
  if (headEnd == text.npos) {
    connection.isEnded = text.size() >= kLongestWebHead;
    return;
  }
  const size_t begin = std::min(text.find('/'), headEnd);
  // For "GET /content/a.bin?v=2 HTTP/1.1" this is "content/a.bin"; the query is left out.
  const std::string_view path = text.substr(begin + 1, text.find_first_of(" ?\r", begin) - begin - 1);
  const bool isPost = text.starts_with(kPost);
  if (isPost && !TakePost(text)) return;
  std::string status = "200 OK", body;
  try {
    // A post gets an empty 200. For a GET, an Engine::Error becomes a 404 and does not leave the
    // server's thread.
    if (!isPost) body = Engine::TextOf(Files::ReadBytes(FindWebFile(Engine::UrlDecode(path))));
  } catch (const Engine::Error&) {
    status = "404 Not Found";
  }
  const std::string answer = "HTTP/1.1 " + status +
                             "\r\nConnection: close\r\nContent-Length: " + std::to_string(body.size()) + "\r\n\r\n" +
                             body;
  connection.Send({reinterpret_cast<const uint8_t*>(answer.data()), answer.size()});
  connection.endsWhenSent = true;
}

// ---- Answers ----

std::string GameServer::FindFile(std::string_view file) const {
  // Nobody's packages are replaced by the sample's.
  const bool isOwn = file.starts_with(kContent);
  return Files::PathInside(isOwn ? m_folder : FolderWith(file, m_folder, m_defaults), file);
}

std::string GameServer::FindWebFile(std::string_view path) const {
  // The result starts with "http/", so FindFile recognises web paths below content/ as published
  // ones.
  return FindFile(Files::PathInside(std::string(kWeb), path));
}

// Files are read each time, so that content can be published while the server runs. False until then, as there is no
// such table yet.
bool GameServer::Complete(ServerTable& table) const {
  if (!table.file.empty()) {
    const std::string path = FindFile(table.file);
    // Only published files may be missing; for others the read is left to fail, and the caller
    // reports it.
    if (table.file.starts_with(kContent) && !Files::Exists(path)) return false;
    table.data = Engine::TextOf(Files::ReadBytes(path));
  }
  table.data = WithOwnPorts(std::move(table.data));
  return true;
}

// Tables say where to download from and which endpoints there are, and those are this server's.
std::string GameServer::WithOwnPorts(std::string text) const {
  const auto url = [](int32_t port) { return "//127.0.0.1:" + std::to_string(port) + "/"; };
  const auto value = [](int32_t port) { return "\"" + std::to_string(port) + "\""; };
  for (size_t place = 0; place < m_places.size(); ++place) {
    // Zero means that the place kept its port. If 8001 has moved to 50123, both "8001" in quotes
    // and local URLs with that port change; a bare 8001 stays.
    const int32_t old = m_places[place].standsFor;
    if (old == 0) continue;
    text = Engine::Replace(text, url(old), url(m_ports[place]));
    text = Engine::Replace(text, value(old), value(m_ports[place]));
  }
  return text;
}

ServerAnswer GameServer::AnswerTo(const ClientRequest& request) {
  const RequestData& command = request.request_list(0);
  ServerAnswer failure;
  failure.code = 1;
  try {
    if (Ledger::IsRecharge(command.cmd())) {
      return m_ledger.Recharge(JSONObject(command.request()).GetField("param"), request.uid());
    }
    // This command brings its answer along in its own parameter; others are looked up by name.
    JSONObject answer = command.cmd() == "sample_answer" ? JSONObject(command.request()).GetField("param")
                                                         : m_commands.GetField(command.cmd());
    // A list gives one answer per call and then repeats the last: of three, the calls get places
    // 0, 1, 2, 2. Turns are counted by command name, for all connections together.
    if (answer.IsArray()) answer = answer.GetListAt(std::min(m_turns[command.cmd()]++, answer.list_count() - 1));
    if (answer) {
      ServerAnswer read = ReadAnswer(answer);
      // Drops tables whose content is not published yet, and still answers with the rest.
      std::erase_if(read.tables, [this](ServerTable& table) { return !Complete(table); });
      return read;
    }
    failure.message = "unknown command: " + command.cmd();
  } catch (const Engine::Error& error) {
    failure.message = error.Message();
    ReportMistake("The server's answer to " + command.cmd() + ": " + error.Message());
  }
  return failure;
}

void GameServer::ReportMistake(const std::string& text) {
  if (++m_mistakes <= kMostMistakes) Engine::ReportMistake(text);
}

void GameServer::Answer(const Request& request, ServerAnswer answer) {
  // Even a silent answer can end connections; it does so at once, without the delay, and its
  // pushes are not sent.
  if (answer.isSilent) return DoAfterwards(*m_sockets.Find(request.connection), answer);
  const RequestData& command = request.message.request_list(0);
  PackedAnswer packed = {MakeResponse(TypeOfAnswer(command.service_type()), answer.tables), answer.isCompressed};
  packed.message.set_seq(request.message.seq());
  packed.message.set_ret_code(answer.code);
  if (!answer.message.empty()) packed.message.set_err_msg(answer.message);
  if (answer.tableNumber) packed.message.set_packet_seq(*answer.tableNumber);

  ServerConnection* connection = m_sockets.Find(request.connection);
  packed.bytes = packed.message.ByteSizeLong() + request.packet.size();
  size_t& unsent = m_waitingBytes[connection->id];
  // Answers that wait for their delay or are held count here until SendAnswer releases them; above
  // 16 MiB the connection ends.
  unsent += packed.bytes;
  if (unsent > kMostWaitingBytes) connection->isEnded = true;
  // The delays add up: 200 for the answer and 50 for the port give 250 ms. The work keeps the id
  // and not the pointer, since the connection may be gone by then.
  After(answer.delay + m_places[connection->listener].delay,
        [this, id = request.connection, packed, answer] { SendAnswer(id, packed, answer); });
}

void GameServer::SendAnswer(int32_t id, PackedAnswer message, const ServerAnswer& answer) {
  ServerConnection* connection = m_sockets.Find(id);
  if (!connection) return;
  std::vector<PackedAnswer>& held = m_held[id];
  // Held answers collect here; the first one that is not held sends them all in a single packet,
  // itself last.
  held.push_back(std::move(message));
  if (!answer.isHeld) {
    connection->Send(WriteAnswers(held));
    for (const PackedAnswer& sent : held) m_waitingBytes[id] -= sent.bytes;
    held.clear();
  }
  // Remembered for IsNews, so that a later push of the same content from a file is left out.
  for (const ServerTable& table : answer.tables) m_sentTables[id][table.name] = table.data;
  for (const ServerPush& push : answer.pushes) SendPush(*connection, push);
  DoAfterwards(*connection, answer);
}

void GameServer::DoAfterwards(ServerConnection& connection, const ServerAnswer& answer) {
  if (answer.afterwards == "forget") m_headers.Forget();
  if (answer.afterwards == "close") connection.endsWhenSent = true;
  if (answer.afterwards == "restart") {
    // MakeResponse sends this count as server_seq, so later responses show the new start.
    ++m_starts;
    EndAll();
  }
}

void GameServer::SendPush(ServerConnection& connection, ServerPush push) {
  // A push made without tables is always sent; one whose tables all turn out to be old is not.
  if (!push.tables.empty()) {
    std::erase_if(push.tables, [&](ServerTable& table) { return !IsNews(connection.id, table); });
    if (push.tables.empty()) return;
  }
  PackedAnswer message[] = {{MakeResponse(push.type, push.tables)}};
  connection.Send(WriteAnswers(message));
}

// Completes the table. It is no news when it comes from a file and is what the connection got last under its name.
bool GameServer::IsNews(int32_t connection, ServerTable& table) {
  try {
    if (!Complete(table)) return false;
  } catch (const Engine::Error& error) {
    ReportMistake("The server's push of " + table.name + ": " + error.Message());
    return false;
  }
  std::map<std::string, std::string>& sentTables = m_sentTables[connection];
  // Starting over only means that unchanged files are pushed once more.
  if (sentTables.size() >= kMostSentTables) sentTables.clear();
  const auto [sent, isFirst] = sentTables.try_emplace(table.name);
  const bool hasChanged = isFirst || sent->second != table.data;
  sent->second = table.data;
  return hasChanged || table.file.empty();
}

void GameServer::EndAll() {
  for (ServerConnection& connection : m_sockets.Connections()) connection.endsWhenSent = true;
}

ClientResponse GameServer::MakeResponse(int32_t type, const std::vector<ServerTable>& tables) {
  ClientResponse response;
  const int64_t now = Engine::Clock::UtcMilliseconds();
  response.set_service_type(type);
  response.set_uid(kUser);
  response.set_sid(kServer);
  response.set_login_time(now);
  response.set_game_time_us(now * 1000);
  // Counts over all connections, for answers and pushes alike.
  response.set_packet_seq(++m_lastNumber);
  response.set_service_node_type(kNodeType);
  response.set_server_key("sample");
  response.set_server_seq(m_starts);
  for (const ServerTable& table : tables) {
    TableDomData& data = *response.add_table_dom_data();
    data.set_table_name(table.name);
    data.set_data_type(table.type);
    data.set_dom_data(table.data);
  }
  return response;
}
