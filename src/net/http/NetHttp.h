#pragma once

#include <cstdint>
#include <deque>
#include <memory>
#include <optional>
#include <span>
#include <string>

#include "engine/scene/Ref.h"
#include "engine/values/Callback.h"
#include "engine/values/Dictionary.h"
#include "engine/values/Value.h"
#include "net/http/HttpPackage.h"

namespace Engine {
class Routine;
}
class NetHttpHelper;

// Requests that go over HTTP instead of the game's own connection. The scripts put packages into the waiting list; one
// leaves it each frame, and comes back to the receive callback with the tables of its answer.
//
// An answer is a JSON object, before which stands at least one character, and sections behind it. Each of those begins
// with its head, "[name:md5:time:1 when enciphered:length]", and nine characters that are ignored. An enciphered
// content stands in quotation marks, which the length counts. Inside the sections lie those of the tables, in the same
// form.
class NetHttp {
 public:
  using Receiver = Engine::Callback<void(int32_t seq, std::shared_ptr<HttpPackage> package)>;

  // One section.
  struct DataTableBrief {
    std::string m_table_name;
    std::string m_md5;  // not checked
    int64_t m_timestamp = 0;
    int32_t m_en_flag = 0;
    int64_t m_data_len = 0;
    Engine::Bytes m_byte_data;
    int32_t m_dom_type = 1;

    // For the scripts' own use.
    int64_t m_seq_num = 0;
    int32_t m_update_type = 0;
    bool m_is_bin_json = false;
    int32_t m_uid = 0;
    int32_t m_sid = 0;

    static void Describe(Engine::TypeInfo<DataTableBrief>& type);
  };
  using Sections = Engine::Dictionary<std::string, DataTableBrief>;

  // Why an answer over HTTP cannot be read.
  enum DATA_ERROR : int32_t {
    PARAM_NULL = -1,
    PARSE_NULL = -2,
    HEADER_NULL = -3,
    NO_RET_CODE = -4,
    NO_RET_TIME = -5,
    NO_DATD = -6,
  };
  // Why the sections of an answer over HTTP cannot be told apart.
  enum SPLIT_ERROR : int32_t { NORMAL = 0, HEADER_OUT_OF_INDEX = -1, DATA_OUT_OF_INDEX = -2, FORMAT_ERR = -3 };

  // Starts the work with HTTP. The program calls it.
  static void Init();
  // Called with each package that has ended, also when it has failed.
  static void SetPackageReceiveCallback(Receiver callback) { m_receive_call_back = std::move(callback); }
  // Sends a package over HTTP. One starts in each frame, whether or not those before it have their answers.
  static void AddPackage(std::shared_ptr<HttpPackage> package);
  // Has no effect.
  static void RemovePackage(int32_t /*seq*/) {}
  // Drops all packages, also those in flight, without the callback.
  static void ClearPackage();
  static bool HasPackage() { return !m_waiting_list.empty(); }
  // Always "0". `m_time_cost` of a package has its seconds.
  static std::string GetLastNetCost();

  // Sends the first package that waits.
  static Engine::Routine SendRequest();
  // Asks for the player's public IP address.
  static Engine::Routine SendUrlReq();

  // Puts the answer's tables into the package. The server's code, or a DATA_ERROR.
  static int32_t ParseData(std::span<const uint8_t> bytes, HttpPackage& package);
  // Adds the sections from `start` on, each replacing an earlier one of the same name. They end with the data or at a
  // zero byte. With a time it counts for all of them.
  static SPLIT_ERROR StringSplit(std::span<const uint8_t> bytes, Sections& sections, int32_t start,
                                 std::optional<int64_t> timestamp = {});

  static void Describe(Engine::TypeInfo<NetHttp>& type);

 private:
  static inline Engine::Ref<NetHttpHelper> m_netHelper;
  static inline Receiver m_receive_call_back;
  static inline int64_t m_last_request_cost = 0;  // seconds
  static inline std::deque<std::shared_ptr<HttpPackage>> m_waiting_list;
};
