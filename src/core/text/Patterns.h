#pragma once

#include <string>
#include <string_view>
#include <vector>

// Whether the pattern is found anywhere in the text. Patterns come from scripts: one that is broken throws
// ArgumentError, one that takes too long matches nothing and is logged.
bool RegexIsMatch(std::string_view text, std::string_view pattern);
// The texts of all matches but the empty ones, left to right. A search that takes too long ends the list.
std::vector<std::string> RegexMatches(std::string_view text, std::string_view pattern);

struct RegexMatch {
  size_t start = 0, length = 0;  // in bytes of the text, with invalid UTF-8 repaired
  std::string lastGroup;         // the whole match for a pattern without groups
};
// The places of all matches, also of the empty ones.
std::vector<RegexMatch> RegexFindAll(std::string_view text, std::string_view pattern);
