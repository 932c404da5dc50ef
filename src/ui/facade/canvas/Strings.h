#pragma once

#include <string>
#include <string_view>

#include "core/text/Times.h"
#include "ui/root/paths/Rows.h"

// The table of labels by id, and strings that scripts have made for them.
namespace MVUINew {

// Replaces the table of texts by id, given as JSON: {"1001": "Hello, STRING0"}. The last text of a repeated key counts.
// Two different keys of one id, such as "1" and "01", are an error, and the old table stays.
void SetDocLabelData(std::string_view json);
// Binds texts below the node to ids of the table of SetDocLabelData. Each line is "child/path 1001".
// "child/path:status 1001" binds the child and also gives the id to that status of the MVUIStatusText on the node
// itself. Missing children are passed over.
void SetTextsEditor(std::string_view lines, Engine::Node* node);

// The text in the markup that colours it, for a label. The colour is an HTML one.
std::string InsertColorForString(std::string_view colour, std::string_view text);
// The characters of hexadecimal code points joined by "-", such as "1F600" or "48-69". Anything else is an error.
std::string GetConvertedString(std::string_view codePoints);
// The date and time of a Unix time in seconds, in UTC: "2024-05-31 09:05 PM".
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
