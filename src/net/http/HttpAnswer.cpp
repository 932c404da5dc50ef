// How the answers to HTTP requests are parsed.

#include <algorithm>

#include "base/runtime/Debuger.h"
#include "core/bus/MsgManager.h"
#include "core/cipher/CryptCompress.h"
#include "core/json/JSONObject.h"
#include "engine/values/EnumInfo.h"
#include "engine/values/Error.h"
#include "engine/values/Format.h"
#include "engine/values/Numbers.h"
#include "engine/values/Text.h"
#include "net/http/NetHttp.h"

using Engine::Format;
using Bytes = std::span<const uint8_t>;

namespace {

// The view copies nothing, so it must not outlive the bytes. Its length is explicit, and zero
// bytes inside don't cut it short.
std::string_view TextOf(Bytes bytes) {
  return {reinterpret_cast<const char*>(bytes.data()), bytes.size()};
}

// ---- Sections ----

constexpr size_t kHeadFields = 5;
// Counted from the bracket itself: with the bracket at offset 10 the content begins at offset 20.
constexpr size_t kGap = 10;  // from the head's last bracket to the content

template <class Number>
Number ReadNumber(std::optional<Number> number) {
  // An optional without a value becomes the exception that the bracket version of ReadHead
  // catches.
  if (!number) throw Engine::FormatError("Input string was not in a correct format.");
  return *number;
}

// Throws when one of its numbers is invalid.
NetHttp::DataTableBrief ReadHead(std::span<const std::string_view> fields) {
  // The indices aren't checked here: the caller must pass at least kHeadFields fields. Further
  // ones are ignored.
  NetHttp::DataTableBrief section;
  section.m_table_name = fields[0];
  section.m_md5 = fields[1];
  section.m_timestamp = ReadNumber(Engine::ReadInt64(fields[2]));
  section.m_en_flag = ReadNumber(Engine::ReadInt32(fields[3]));
  section.m_data_len = ReadNumber(Engine::ReadInt64(fields[4]));
  return section;
}

// The section whose head lies between these two brackets, without its content.
NetHttp::SPLIT_ERROR ReadHead(std::string_view text, size_t open, size_t close, NetHttp::DataTableBrief& section) {
  // Both brackets are left out: with `open` 0 and `close` 10 the head is the nine characters from
  // 1 to 9.
  const std::string_view head = text.substr(open + 1, close - open - 1);
  const std::vector<std::string_view> fields = Engine::Split(head, ":");
  if (fields.size() < kHeadFields) {
    Debuger::LogError(Format("data header error:<{0}>, start_idx={1}, count={2}", head, open, close));
    Debuger::LogError("correct add key list = ");
    return NetHttp::FORMAT_ERR;
  }
  try {
    // Assigned only after all numbers were read, so a bad head leaves `section` as it was.
    section = ReadHead(fields);
    return NetHttp::NORMAL;
  } catch (const Engine::FormatError& error) {
    Debuger::LogError(Format("start_idx={0}, count={1}, str_tmp={2}", open, close, head) + error.Message());
    return NetHttp::FORMAT_ERR;
  }
}

// False when the content isn't all there.
bool TakeContent(Bytes rest, NetHttp::DataTableBrief& section) {
  // `rest` begins at the head's closing bracket. An enciphered section of length 12 gives the 10
  // bytes from offset 11 on, without the marks.
  const size_t marks = section.m_en_flag == 1 ? 1 : 0;  // the quotation mark on either side
  const int64_t length = section.m_data_len;
  // Must come before the subtractions, which would wrap around on unsigned values. It turns away
  // negative lengths, an enciphered length below 2, and data that ends within the gap.
  if (length < static_cast<int64_t>(2 * marks) || rest.size() < kGap) return false;
  if (static_cast<uint64_t>(length) > rest.size() - kGap) return false;
  const Bytes content = rest.subspan(kGap + marks, length - 2 * marks);
  section.m_byte_data.assign(content.begin(), content.end());
  return true;
}

// ---- What the sections hold ----

// Its length, or -1.
int32_t Decipher(const Engine::Bytes& content, CryptCompress::Output& plain) {
  // An exception is folded into the negative results, so that Open has a single failure path.
  try {
    return CryptCompress::DecryptContent(content, plain);
  } catch (const std::exception&) {
    return -1;
  }
}

// Numbers from the answer and its package that Open needs only for the text of its failure report.
struct Codes {
  int32_t ret;
  int32_t refresh;
  int32_t seq;
};

// The content as sections of their own; nothing when it cannot be restored. That is reported to the server.
std::optional<Engine::Bytes> Open(const NetHttp::DataTableBrief& section, const Codes& codes) {
  // Any flag other than 1 means plain content, which is copied unchanged.
  if (section.m_en_flag != 1) return section.m_byte_data;
  CryptCompress::Output plain;
  const int32_t result = Decipher(section.m_byte_data, plain);
  if (result >= 0) {
    // Success without output counts as empty content, in which StringSplit finds no sections and
    // no error.
    if (!plain) return Engine::Bytes();
    // The result is the length of the plain text, and the buffer may be longer. The minimum keeps
    // resize from ever growing it.
    plain->resize(std::min<size_t>(plain->size(), result));
    return Engine::Bytes(plain->begin(), plain->end());
  }
  Debuger::LogError(Format("decrypt failed: [{0}]  {1}", section.m_table_name, result));
  const std::string text = Format("[decrypt content error], code:{0}, refresh_code:{1}, seq:{2}, data_len:{3}, ret:{4}",
                                  codes.ret, codes.refresh, codes.seq, section.m_byte_data.size(), result);
  MsgManager::Broadcast(MsgHelper::Action("system", "action_send_operate_log"), {{"log_content", text}});
  return std::nullopt;
}

}  // namespace

NetHttp::SPLIT_ERROR NetHttp::StringSplit(Bytes bytes, Sections& sections, int32_t start,
                                          std::optional<int64_t> timestamp) {
  // A negative start would become a huge size_t below. One beyond the end is no error: the loop
  // doesn't run and nothing is added.
  if (start < 0) return HEADER_OUT_OF_INDEX;
  const std::string_view text = TextOf(bytes);
  size_t open = text.npos;
  // The zero byte is looked for only outside the contents, since these are jumped over; a content
  // may hold zeros itself.
  for (size_t place = start; place < text.size() && text[place] != 0; ++place) {
    // The latest opening bracket wins, so stray ones before a head do no harm. A closing bracket
    // without an opening one, or directly behind it, is passed over.
    if (text[place] == '[') open = place;
    if (text[place] != ']' || open == text.npos || place == open + 1) continue;
    DataTableBrief section;
    // On an error the sections added so far stay in the dictionary.
    if (const SPLIT_ERROR error = ReadHead(text, open, place, section); error != NORMAL) return error;
    if (!TakeContent(bytes.subspan(place), section)) return DATA_OUT_OF_INDEX;
    section.m_timestamp = timestamp.value_or(section.m_timestamp);
    // Stops on the content's last byte, as the loop adds one more. With the bracket at 10 and a
    // length of 3, the content is 20 to 22, `place` becomes 22, and the search goes on at 23.
    place += kGap + section.m_data_len - 1;
    open = text.npos;
    // Copied first, because the section is moved away in the call that also needs its name.
    const std::string name = section.m_table_name;
    sections.Set(name, std::move(section));
  }
  return NORMAL;
}

int32_t NetHttp::ParseData(Bytes bytes, HttpPackage& package) {
  if (bytes.empty()) return PARSE_NULL;
  const std::string_view text = TextOf(bytes);
  // The first closing brace and the nearest opening one before it enclose the header, so it has to
  // be a flat object. In x{"ret_code":0} they are at 14 and 1, which gives 14 characters.
  const size_t close = text.find('}');
  const size_t open = close == text.npos ? text.npos : text.rfind('{', close);
  if (open == text.npos || open == 0) return HEADER_NULL;
  const JSONObject header(text.substr(open, close + 1 - open));
  if (!JSONObject::IsObject(header)) return HEADER_NULL;
  const JSONObject code = header.GetField("ret_code");
  if (!code.IsInt()) return NO_RET_CODE;
  const JSONObject refresh = header.GetField("refresh_code");
  const Codes codes = {code.AsInt(), refresh.IsInt() ? refresh.AsInt() : 0, package.m_seq};
  // An error code ends the work before any table is read, unless the refresh code is 1: then the
  // tables are still taken and the code is returned with them.
  if (codes.ret != 0 && codes.refresh != 1) return codes.ret;
  // Only the field's presence counts; its value isn't read.
  if (!header.HasField("ret_time_s")) return NO_RET_TIME;

  Sections outer;
  // A failure here rejects the whole answer, while one inside a section, further down, is only
  // logged and the other sections still count.
  if (const SPLIT_ERROR error = StringSplit(bytes, outer, static_cast<int32_t>(close + 1)); error != NORMAL) {
    Debuger::LogError("string split failed: " + Engine::NameOf(error));
    return PARSE_NULL;
  }
  // Shared by all outer sections, so a table in a later one replaces a table of the same name from
  // an earlier one.
  Sections tables;
  for (const auto& [name, section] : outer) {
    const std::optional<Engine::Bytes> content = Open(section, codes);
    if (!content) continue;
    if (const SPLIT_ERROR error = StringSplit(*content, tables, 0, section.m_timestamp); error != NORMAL) {
      Debuger::LogError(Format("DataManager string split failed: [{0}]  {1}", name, Engine::NameOf(error)));
    }
  }
  for (auto& [name, table] : tables) package.m_data_list.push_back({name, std::move(table.m_byte_data)});
  return codes.ret;
}
