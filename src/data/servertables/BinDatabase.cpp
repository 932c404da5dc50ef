#include "data/servertables/BinDatabase.h"

#include <algorithm>
#include <cstdlib>
#include <utility>

#include "base/runtime/Debuger.h"
#include "core/account/UtilUserData.h"
#include "core/clocks/TimerManager.h"
#include "core/lua/LuaManager.h"
#include "engine/device/Clock.h"
#include "engine/device/Guarded.h"
#include "engine/scene/FreshState.h"
#include "engine/values/Dictionary.h"
#include "engine/values/Numbers.h"
#include "telemetry/ProfileMgr.h"

using Engine::ToText;

namespace {

using Versions = std::vector<std::shared_ptr<BinTableItem>>;  // oldest first, never empty

// How the versions of a table are numbered.
struct Numbering {
  // What a process has sent of the generation.
  struct Sent {
    int64_t starts, highest;
  };

  int32_t generation = 0;
  int32_t count = 0;   // the latest that the table has come with
  int64_t newest = 0;  // the highest number of the generation
  bool isOwn = false;
  Engine::Dictionary<std::string, Sent> processes;

  // A version with that number is the next to arrive. Returns the generation to which it belongs.
  int32_t Take(int64_t number, bool isDevices, const TableSender& sender) {
    const bool isFromServer = sender.count > 0;
    const Sent* before = isFromServer ? processes.Find(sender.process) : nullptr;
    const bool isFromThisCount = isDevices == isOwn && sender.count <= count;
    if (isFromThisCount && before && sender.starts < before->starts) return 0;
    // A process that is alone may begin again when it restarts. Those that number a table together go on.
    const bool beginsAgain =
        before && sender.starts > before->starts && (processes.Count() == 1 || number <= before->highest);
    // The server's numbers begin again at their end.
    const bool hasWrapped = newest - number > BinDatabase::kNumbers / 2;
    if (!isFromThisCount || beginsAgain || hasWrapped) {
      ++generation;
      newest = 0;
      processes.Clear();
    }
    isOwn = isDevices;
    count = std::max(count, sender.count);
    newest = std::max(newest, number);
    if (isFromServer) {
      Sent& sent = processes[sender.process];
      sent = {sender.starts, std::max(sent.highest, number)};
    }
    return generation;
  }
};

struct Tables {
  Engine::Dictionary<std::string, Versions> versions;
  // Of the oldest version of each table. Tables whose numbers were cleared have versions, but none here.
  Engine::Dictionary<std::string, int64_t> numbers;
  Engine::Dictionary<std::string, uint32_t> nodeTypes;  // where each table came from last
  Engine::Dictionary<std::string, Numbering> numberings;
  int64_t lastOwnNumber = 0;

  void ResetForTests() { BinDatabase::Init(); }  // also the fields of the class
};
Tables& Stored() {
  return Engine::FreshState<Tables>();
}

std::vector<std::string> NamesFrom(uint32_t nodeType) {
  std::vector<std::string> names;
  for (const auto& [name, from] : Stored().nodeTypes) {
    if (from == nodeType) names.push_back(name);
  }
  return names;
}

// The server's sequence numbers are multiplied by this, which leaves room for local ones between them.
constexpr int64_t kStep = 10;

// A clock that differs from the server's by less than this is never wrong. Part of it may have come with the hours,
// since no two devices' clocks run equally fast.
constexpr int64_t kMostLag = 2000, kMostDrift = 1000;

}  // namespace

void BinDatabase::Init() {
  const auto listener = std::exchange(m_set_table_seq_cbk, {});
  UnInit();
  m_set_table_seq_cbk = listener;
  Stored() = {};
  m_need_update_table_list.clear();
  s_curr_sid = -1;
  s_curr_uid = 0;
  s_login_over = false;
}

void BinDatabase::UnInit() {
  funcParsePb = {};
  funcParseJson = {};
  set_json_table.clear();
  onDataTableUpdate.Clear();
  m_set_table_seq_cbk = {};
  m_sync_precise_game_time_func = {};
  Stored().nodeTypes.Clear();
  m_sync_precise_time_cost = kNoSample;
}

// ---- Versions ----

void BinDatabase::AddTable(const std::string& name, int32_t updateType, Engine::Bytes bytes, int64_t seqNo,
                           uint32_t nodeType) {
  Store(Receive(name, updateType, std::move(bytes), seqNo, nodeType));
}

ReceivedTable BinDatabase::Receive(const std::string& name, int32_t updateType, Engine::Bytes bytes, int64_t seqNo,
                                   uint32_t nodeType, const TableSender& sender) {
  const bool isOwn = seqNo == 0;
  if (isOwn) seqNo = ++Stored().lastOwnNumber;
  Numbering& numbering = Stored().numberings[name];
  const int32_t generation = numbering.Take(seqNo, isOwn, sender);
  if (generation < numbering.generation || seqNo < numbering.newest) {
    Debuger::LogWarning("[BinDatabase]The table " + name + " with the number " + ToText(seqNo) +
                        " is taken for late, because " + ToText(numbering.newest) + " has come before.");
  }
  return {name, nodeType,
          std::make_shared<BinTableItem>(BinTableItem{
              seqNo * kStep, updateType, std::make_shared<const Engine::Bytes>(std::move(bytes)), generation})};
}

void BinDatabase::Store(const ReceivedTable& table) {
  const auto& [name, nodeType, item] = table;
  const int64_t number = item->m_data_seq;
  ProfileMgr::GetInstance().RecordNetMsgInfo(ProfileMgr::ReceivePkg, name, static_cast<int64_t>(item->m_data->size()));
  Stored().nodeTypes.Set(name, nodeType);

  Versions& versions = Stored().versions[name];
  // Most come in order, so the insertion point is searched from the end.
  const auto older = std::find_if(versions.rbegin(), versions.rend(),
                                  [&](const auto& version) { return AgeOf(*version) < AgeOf(*item); });
  versions.insert(older.base(), item);

  if (!Stored().numbers.Find(name) || versions.front() == item) Stored().numbers.Set(name, number);
  if (AgeOf(*versions.back()) == AgeOf(*item)) Engine::Guarded([&] { m_set_table_seq_cbk(name, number); });
  if (std::ranges::find(m_need_update_table_list, name) == m_need_update_table_list.end()) {
    m_need_update_table_list.push_back(name);
  }
}

std::shared_ptr<BinTableItem> BinDatabase::PopTable(std::string_view name) {
  Versions* versions = Stored().versions.Find(name);
  if (!versions) return nullptr;
  const std::shared_ptr<BinTableItem> oldest = versions->front();
  versions->erase(versions->begin());
  if (versions->empty()) {
    Stored().versions.Remove(name);
    Stored().numbers.Remove(name);
  } else {
    Stored().numbers.Set(std::string(name), versions->front()->m_data_seq);
  }
  return oldest;
}

std::shared_ptr<BinTableItem> BinDatabase::GetTable(std::string_view name) {
  const Versions* versions = Stored().versions.Find(name);
  if (versions) return versions->front();
  Debuger::Log("[BinDatabase]:no data, " + std::string(name));
  return nullptr;
}

int64_t BinDatabase::GetSeqNo(std::string_view name) {
  const int64_t* number = Stored().numbers.Find(name);
  return number ? *number : 0;
}

std::shared_ptr<BinTableItem> BinDatabase::FindNewest(std::string_view name) {
  const Versions* versions = Stored().versions.Find(name);
  if (!versions) return nullptr;
  // Of two with the same number the first came last.
  return *std::ranges::max_element(*versions, {}, [](const auto& version) { return AgeOf(*version); });
}

void BinDatabase::SetTableSeqCbk(Engine::Callback<void(std::string, int64_t)> callback) {
  if (callback.IsEmpty()) return;
  m_set_table_seq_cbk = callback;
  for (const auto& [name, number] : Stored().numbers) callback(name, number);
}

std::vector<std::string> BinDatabase::RemoveTableNameListByNodeType(uint32_t nodeType) {
  const std::vector<std::string> names = ClearTableNameListSeqByNodeType(nodeType);
  for (const std::string& name : names) Stored().versions.Remove(name);
  return names;
}

std::vector<std::string> BinDatabase::ClearTableNameListSeqByNodeType(uint32_t nodeType) {
  const std::vector<std::string> names = NamesFrom(nodeType);
  for (const std::string& name : names) Stored().numbers.Remove(name);
  return names;
}

// ---- What the scripts do with them ----

Engine::Value BinDatabase::ParseTable(const std::string& name, std::string_view bytes) {
  if (set_json_table.contains(name)) return funcParseJson(bytes);
  return funcParsePb(name, bytes);
}

void BinDatabase::UpdateJsonTableName(const std::vector<std::string>& names) {
  set_json_table.insert(names.begin(), names.end());
}

void BinDatabase::FinishOneNetProtocol() {
  if (LuaManager::Instance) Engine::TellAll(onDataTableUpdate);
}

// ---- The server's time and the player ----

void BinDatabase::SyncGameTime(const std::string& command, int64_t serverTime, int64_t sendTime) {
  const int64_t cost = TimerManager::AccUnixTime() - sendTime;
  // A negative one means that the device's clock was set back meanwhile.
  if (cost >= 0) TakeServerTime(command, serverTime, cost);
}

void BinDatabase::TakeServerTime(const std::string& command, int64_t serverTime, int64_t cost) {
  const int64_t time = serverTime / 1000 + cost / 2;
  const int64_t gameTime = TimerManager::GameTimeMs();
  const int64_t difference = std::abs(time - gameTime);
  const bool hasSample = m_sync_precise_time_cost != kNoSample;
  const int64_t explained = hasSample ? (cost + m_sync_precise_time_cost) / 2 + kMostDrift : 0;
  if (difference >= std::max(kMostLag, explained)) {
    m_sync_precise_time_cost = kNoSample;
    Debuger::LogError("[BinDatabase]SyncGameTime:lost precise:" + command + "," + ToText(time) + ", " +
                      ToText(gameTime) + ", " + ToText(cost));
  }
  if (cost >= m_sync_precise_time_cost) return;

  m_sync_precise_time_cost = cost;
  TimerManager::SetGameTime(time);
  m_sync_precise_time = time;
  m_sync_precise_timestamp = Engine::ToInteger<int64_t>(Engine::Clock::PreciseRealTime() * 1000);
  Debuger::LogWarning("[BinDatabase]SyncGameTime: command:" + command + ", cost_time:" + ToText(cost) +
                      ", precise_time:" + ToText(time) + ", svr_time_us:" + ToText(serverTime) +
                      ", unix_time_ms:" + ToText(TimerManager::AccUnixTime()));
  Engine::Guarded([&] { m_sync_precise_game_time_func(time, m_sync_precise_timestamp); });
}

int32_t BinDatabase::UserId() {
  return UtilUserData::PlayerBehind(s_curr_uid, s_login_over);
}
