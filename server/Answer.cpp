/*
 * Turns JSON into ServerAnswer values, and hands single members of answers.json to callers.
 * ReadAnswer takes the members one at a time; a missing one keeps the struct's default, so an
 * empty object gives code 0 and no tables. Tables have the same form in an answer and in its
 * pushes, so ReadTables serves both.
 */
#include "server/Answer.h"

#include "core/json/JsonFile.h"
#include "engine/values/Error.h"

namespace {

// Each overload sets the value when the member is present.
void Read(const JSONObject& json, int32_t& value) {
  if (json) value = json.n1();
}
void Read(const JSONObject& json, bool& value) {
  if (json) value = json.b();
}
void Read(const JSONObject& json, std::string& value) {
  if (json) value = json.str();
}

std::vector<ServerTable> ReadTables(const JSONObject& json) {
  std::vector<ServerTable> tables;
  // `json` is tested first, so a missing list gives no tables instead of an error.
  for (int32_t place = 0; json && place < json.list_count(); ++place) {
    const JSONObject table = json.GetListAt(place);
    ServerTable& read = tables.emplace_back();
    Read(table.GetField("name"), read.name);
    Read(table.GetField("type"), read.type);
    Read(table.GetField("file"), read.file);
    const JSONObject data = table.GetField("data");
    // A string is taken as it is; an object such as {"a": 1} is printed back to JSON text.
    if (data) read.data = data.IsString() ? data.str() : data.print();
  }
  return tables;
}

}  // namespace

ServerAnswer ReadAnswer(const JSONObject& json) {
  ServerAnswer answer;
  Read(json.GetField("ret_code"), answer.code);
  Read(json.GetField("err_msg"), answer.message);
  answer.tables = ReadTables(json.GetField("tables"));
  if (const JSONObject number = json.GetField("packet_seq")) answer.tableNumber = number.l();
  Read(json.GetField("delay_ms"), answer.delay);
  Read(json.GetField("silent"), answer.isSilent);
  Read(json.GetField("hold"), answer.isHeld);
  Read(json.GetField("compress"), answer.isCompressed);
  const JSONObject pushes = json.GetField("push");
  for (int32_t place = 0; pushes && place < pushes.list_count(); ++place) {
    ServerPush& push = answer.pushes.emplace_back();
    Read(pushes.GetListAt(place).GetField("type"), push.type);
    push.tables = ReadTables(pushes.GetListAt(place).GetField("tables"));
  }
  Read(json.GetField("then"), answer.afterwards);
  return answer;
}

void ReadSetting(const std::string& folder, const std::string& member,
                 const std::function<void(const JSONObject&)>& read) {
  const std::string file = folder + "/answers.json";
  // Read anew at each call. This stands outside the try, so what ReadJsonFile throws passes on
  // without the member's name.
  const JSONObject setting = ReadJsonFile(file).GetField(member);
  if (!setting) return;
  try {
    read(setting);
  } catch (const Engine::Error& error) {
    throw Engine::FormatError(file + ", \"" + member + "\": " + error.Message());
  }
}
