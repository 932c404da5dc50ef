#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <vector>

class JSONObject;

struct ServerTable {
  std::string name;
  std::string data;
  int32_t type = 1;       // a DomDataType; JSON
  std::string file = {};  // in the server's folder: its content is sent instead of the data
};

// Tables that the server sends without being asked, or its call to ask for them.
struct ServerPush {
  int32_t type = 2008;  // a PackageType
  std::vector<ServerTable> tables;
};

// How the server answers a command. In JSON the members have the names given in the comments; all may be missing.
struct ServerAnswer {
  int32_t code = 0;     // "ret_code"
  std::string message;  // "err_msg"
  std::vector<ServerTable>
      tables;  // "tables": [{"name", "type", "data" or "file"}]; data that is not a string is sent as JSON
  std::optional<int64_t> tableNumber;  // "packet_seq"; counted when it is missing
  int32_t delay = 0;                   // "delay_ms"
  bool isSilent = false;               // "silent": never answers
  bool isHeld = false;                 // "hold": waits, and travels in one packet with the connection's next answer
  bool isCompressed = false;           // "compress"
  // "push": [{"type", "tables"}], which follow the answer. A file is pushed only when it has changed since the
  // connection got it last.
  std::vector<ServerPush> pushes;
  // "then": "close" ends the connection, "restart" ends all and counts a new start of the server, "forget" drops the
  // server's cached headers.
  std::string afterwards;
};

// Throws InvalidCast for members of another kind.
ServerAnswer ReadAnswer(const JSONObject& json);

// Hands `read` a member of the folder's answers.json, unless it is missing. A mistake in the member is a FormatError
// that names both.
void ReadSetting(const std::string& folder, const std::string& member,
                 const std::function<void(const JSONObject&)>& read);
