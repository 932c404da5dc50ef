#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

// Names that carry integer parameters in front, "[1][2]item", and the facades' small helpers for strings.

namespace MVUINew {

// The name with these integers in front, in brackets: "item" with {1, 2} gives "[1][2]item". Those that it had are
// replaced.
std::string SetParams(std::string_view name, const std::vector<int32_t>& values);
// The name without the integers in front: "[1][2]item" gives "item".
std::string RemoveParams(std::string_view name);
// The integers in front of a name: "[1][2]item" gives 1 and 2. Brackets around anything else are an error.
std::vector<int32_t> GetParams(std::string_view name);

// All parts of the text that match a regular expression (not a Lua pattern), but for empty ones. A broken expression is
// an error.
std::vector<std::string> Matches(std::string_view text, std::string_view pattern);
// Whether the text contains the part, taken literally. An empty part is in every text.
bool StringContains(std::string_view text, std::string_view part);
// The text with each occurrence of `what`, taken literally, replaced.
std::string StringReplace(std::string_view text, std::string_view what, std::string_view by);

}  // namespace MVUINew

namespace MVUI {

using MVUINew::GetParams;
using MVUINew::Matches;
using MVUINew::RemoveParams;
using MVUINew::SetParams;
using MVUINew::StringContains;
using MVUINew::StringReplace;

}  // namespace MVUI
