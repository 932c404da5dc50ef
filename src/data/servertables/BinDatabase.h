#pragma once

#include <cstdint>
#include <limits>
#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/values/Callback.h"
#include "engine/values/Listeners.h"
#include "engine/values/Value.h"

// A table's shared bytes. Null means no table, which differs from an empty one.
using TableBytes = std::shared_ptr<const Engine::Bytes>;

// One version of a table as it was received.
struct BinTableItem {
  int64_t m_data_seq = 0;
  int32_t m_update_type = 0;  // the scripts' own
  TableBytes m_data;
  int32_t m_generation = 0;  // of its number

  static void Describe(Engine::TypeInfo<BinTableItem>& type);
};

// Orders the versions of a table.
auto AgeOf(const auto& version) {
  return std::pair(version.m_generation, version.m_data_seq);
}

// Who has sent a version of a table.
struct TableSender {
  int32_t count = 0;    // of the connection's numbers, as ServerProcesses gives it; 0 stands for the table's latest
  std::string process;  // its key, for servers of several processes
  int64_t starts = 0;   // how often it has started
};

// A version of a table on its way into the store. An answer may be held back for a while, so its tables get their place
// among the others when they arrive.
struct ReceivedTable {
  std::string name;
  uint32_t nodeType = 0;  // the kind of server process that it came from
  std::shared_ptr<BinTableItem> version;
};

// The game's state comes from the server as named tables of bytes, in answers and in pushes; static data go the same
// way. This keeps the versions of each table in the order of their numbers until they are taken, oldest first, whatever
// order they came in. It also knows who plays on which server, and keeps the game's clock in step with the server's.
//
// Numbers are comparable only within a generation. A table's next one begins with a later count of the connection
// (ServerProcesses), when a process that has restarted counts it anew, and when it changes between the server's numbers
// and the device's own. What a process has sent before its restart never follows what it has sent since.
//
// Those who want the latest version of a table ask Database.
class BinDatabase {
 public:
  // Starts with no tables. The program calls it.
  static void Init();
  static void UnInit();  // the tables stay until the next Init

  // Stores a version of a table as if the server had sent it. With the number 0 it gets the next one of the device's
  // own.
  static void AddTable(const std::string& name, int32_t updateType, Engine::Bytes bytes, int64_t seqNo,
                       uint32_t nodeType);
  // Takes the oldest stored version of a table out and returns it, or nil. Scripts usually ask Database.GetTable for
  // the latest.
  static std::shared_ptr<BinTableItem> PopTable(std::string_view name);
  // The oldest stored version of a table, or nil.
  static std::shared_ptr<BinTableItem> GetTable(std::string_view name);
  // The number of the oldest stored version of a table, which is ten times that of AddTable; 0 is none.
  static int64_t GetSeqNo(std::string_view name);
  // The latest version of all that are held, which stay; or null.
  static std::shared_ptr<BinTableItem> FindNewest(std::string_view name);

  // Gives a version its place. The number is the server's, below kNumbers, and 0 for the next one of the device's own.
  static ReceivedTable Receive(const std::string& name, int32_t updateType, Engine::Bytes bytes, int64_t seqNo,
                               uint32_t nodeType, const TableSender& sender = {});
  static void Store(const ReceivedTable& table);
  static constexpr int64_t kNumbers = 100'000'000'000'000;

  // Calls the function with the name and number of each table: at once for those that are there, then whenever a newer
  // version comes.
  static void SetTableSeqCbk(Engine::Callback<void(std::string, int64_t)> callback);

  // Turns a table's bytes into values, by `funcParsePb` or `funcParseJson`. Nil until scripts have set them.
  static Engine::Value ParseTable(const std::string& name, std::string_view bytes);
  // Names the tables whose contents are JSON. All others are messages.
  static void UpdateJsonTableName(const std::vector<std::string>& names);

  // Tells that all tables of an answer are there.
  static void FinishOneNetProtocol();
  // Calls the function when the tables of an answer or a push are there.
  static void AddDataTableUpdate(Engine::Callback<void()> action) { onDataTableUpdate.Add(std::move(action)); }
  // Removes a function that AddDataTableUpdate was given.
  static void DelDataTableUpdate(const Engine::Callback<void()>& action) { onDataTableUpdate.Remove(action); }

  // Forgets all tables that came from such a process of the server, and returns their names.
  static std::vector<std::string> RemoveTableNameListByNodeType(uint32_t nodeType);
  // Forgets the numbers that GetSeqNo gives for the tables that came from such a process of the server, but keeps their
  // versions. Returns their names.
  static std::vector<std::string> ClearTableNameListSeqByNodeType(uint32_t nodeType);

  // The tables that came since the list was cleared.
  static std::vector<std::string>& GetUpdateTableNameList() { return m_need_update_table_list; }
  // Empties the list of GetUpdateTableNameList.
  static void ClearUpdateTableNameList() { m_need_update_table_list.clear(); }

  // Sets the clock from an answer to `command` that carried the server's time (microseconds) and took that many
  // milliseconds. A shorter round trip is more exact, so a longer one sets the clock again only when the clock is wrong
  // by more than the two can explain.
  static void TakeServerTime(const std::string& command, int64_t serverTime, int64_t cost);
  // Sets the game's clock by the answer to a command: `serverTime` is the server's time in it, in microseconds since
  // 1970, and `sendTime` the device's when the request was sent, in milliseconds. Nothing happens when an earlier
  // answer came as fast and still fits.
  static void SyncGameTime(const std::string& command, int64_t serverTime, int64_t sendTime);

  // The number of the server that the player is on.
  static int32_t ServerId() { return s_curr_sid; }
  static void SetServerId(int32_t server) { s_curr_sid = server; }
  // The number of the player, as the login gave it.
  static int32_t UserId();
  static void SetUserId(int32_t user) { s_curr_uid = user; }
  // The login has succeeded, and the loading after it is over.
  static bool LoginOver() { return s_login_over; }
  static void SetLoginOver(bool isOver) { s_login_over = isOver; }

  static constexpr int64_t kNoSample = std::numeric_limits<int64_t>::max();

  // Called when an answer of the server has set the game's clock: with the server's time in milliseconds since 1970,
  // and the moment at which it was received in milliseconds since the program's start.
  static inline Engine::Callback<void(int64_t time, int64_t timestamp)> m_sync_precise_game_time_func;
  // The function of SetTableSeqCbk.
  static inline Engine::Callback<void(std::string, int64_t)> m_set_table_seq_cbk;
  // Hears that the tables of an answer or a push are there.
  static inline Engine::Listeners<> onDataTableUpdate;
  static inline int64_t m_sync_precise_time = 0;               // the server's, in milliseconds
  static inline int64_t m_sync_precise_timestamp = 0;          // when it was received, in milliseconds since the start
  static inline int64_t m_sync_precise_time_cost = kNoSample;  // how long that answer took, in milliseconds
  // Turns the bytes of a table that is a protocol message into a value: called with the table's name and the bytes.
  static inline Engine::Callback<Engine::Value(std::string_view name, std::string_view bytes)> funcParsePb;
  // Turns the bytes of a table that is JSON into a value.
  static inline Engine::Callback<Engine::Value(std::string_view bytes)> funcParseJson;

  static void Describe(Engine::TypeInfo<BinDatabase>& type);

 private:
  static inline std::set<std::string, std::less<>> set_json_table;
  static inline std::vector<std::string> m_need_update_table_list;
  static inline int32_t s_curr_sid = -1;
  static inline int32_t s_curr_uid = 0;
  static inline bool s_login_over = false;
};
