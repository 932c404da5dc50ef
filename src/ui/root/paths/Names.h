#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

// Names that carry integer parameters in front, "[1][2]item", and the facades' small helpers for strings.

namespace MVUINew {

// Replaces the parameters that the name had.
std::string SetParams(std::string_view name, const std::vector<int32_t>& values);
std::string RemoveParams(std::string_view name);  // what follows the last "]"
// Throws FormatError when a pair of brackets holds no integer.
std::vector<int32_t> GetParams(std::string_view name);

// All matches of a regular expression but the empty ones. Throws ArgumentError for a broken pattern.
std::vector<std::string> Matches(std::string_view text, std::string_view pattern);
bool StringContains(std::string_view text, std::string_view part);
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
