#pragma once

#include <string>
#include <string_view>

#include "core/text/Times.h"
#include "ui/root/paths/Rows.h"

// The table of labels by id, and strings that scripts have made for them.
namespace MVUINew {

// Replaces the label table by a JSON object of texts by id. A key that is no number is the id 0, and a text that is no
// object an empty table. Two keys of one id throw DuplicateKey, and the old table stays.
void SetDocLabelData(std::string_view json);
// Binds texts below the node to labels. Each line is "child/path 1001", or "child/path:status 1001" for the text of one
// status of the node's MVUIStatusText.
void SetTextsEditor(std::string_view lines, Engine::Node* node);

std::string InsertColorForString(std::string_view colour, std::string_view text);
// The characters of hexadecimal code points joined by "-". Throws FormatError for anything else.
std::string GetConvertedString(std::string_view codePoints);
inline std::string GetMonthDayTimeTelve(int64_t unixSeconds) {
  return GetFormatTime(unixSeconds);
}
using ::GetTimeString;

}  // namespace MVUINew

namespace MVUI {

using MVUINew::SetDocLabelData;
void SetTextsEditor(std::string_view lines, Engine::Node* node);  // knows no statuses: a colon is part of the path

std::string InsertColorForString(std::string_view colour, std::string_view text);  // ends with the older kit's "[-]"
using MVUINew::GetMonthDayTimeTelve;
using MVUINew::GetTimeString;

}  // namespace MVUI
