#pragma once

#include <string>
#include <vector>

namespace Assets {

// What the fight game passes over without a word, although the designers cannot have meant it: numbers of rows and
// resources that don't exist, unknown kinds of events and conditions, rows that are listed twice or stand behind an
// empty line. Each text names file, line and column. Scripts may add rows before a stage starts, so none of this is
// refused.
std::vector<std::string> FindSuspectRows(const std::string& folder);

}  // namespace Assets
