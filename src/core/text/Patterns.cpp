/*
 * Searches UTF-8 text with PCRE2 for patterns from scripts. The three public functions share
 * MatchAll, which compiles the pattern on each call, walks through the text and hands every match
 * to a callback. The callback copies what it wants to keep and decides whether the search goes on.
 */
#include "core/text/Patterns.h"

// PCRE2 needs the code unit width before its header.
#define PCRE2_CODE_UNIT_WIDTH 8
#include <pcre2.h>

#include <memory>

#include "engine/device/Log.h"
#include "engine/values/Characters.h"
#include "engine/values/Error.h"

namespace {

std::string MessageOf(int error) {
  unsigned char text[256] = {};
  pcre2_get_error_message(error, text, sizeof text);
  return reinterpret_cast<const char*>(text);
}

PCRE2_SPTR BytesOf(std::string_view text) {
  return reinterpret_cast<PCRE2_SPTR>(text.data());
}

// Hands the text, its offset and the last group of each match to `take`, left to right, until that returns false.
template <class Take>
void MatchAll(std::string_view text, std::string_view pattern, const Take& take) {
  int error = 0;
  size_t offset = 0;
  const std::unique_ptr<pcre2_code, decltype(&pcre2_code_free)> code(
      pcre2_compile(BytesOf(pattern), pattern.size(), PCRE2_UTF | PCRE2_UCP, &error, &offset, nullptr),
      pcre2_code_free);
  if (!code) throw Engine::ArgumentError("Broken pattern " + std::string(pattern) + ": " + MessageOf(error));

  // Sized from the pattern, so it has room for all groups, and the count of pairs less one is the
  // number of the last group. Without groups that is 0, the whole match.
  const std::unique_ptr<pcre2_match_data, decltype(&pcre2_match_data_free)> match(
      pcre2_match_data_create_from_pattern(code.get(), nullptr), pcre2_match_data_free);
  // PCRE2_UTF demands valid UTF-8. The views given to `take` point into this copy and die with it,
  // and offsets count its bytes.
  const std::string whole = Engine::RepairText(text);
  uint32_t options = 0;  // UTF-8 validity is checked once, by the first search
  // The end of the text is a valid start too: "x*" on "ab" matches empty at 0, 1 and 2.
  for (size_t start = 0; start <= whole.size(); options |= PCRE2_NO_UTF_CHECK) {
    const int result = pcre2_match(code.get(), BytesOf(whole), whole.size(), start, options, match.get(), nullptr);
    // Matches handed over before the failure stay with the caller.
    if (result < 0 && result != PCRE2_ERROR_NOMATCH) {
      Engine::Log::Error("The pattern " + std::string(pattern) + " cannot be matched: " + MessageOf(result));
    }
    if (result < 0) return;
    const size_t* range = pcre2_get_ovector_pointer(match.get());
    const auto group = [&](uint32_t index) {
      const size_t first = range[2 * index], end = range[2 * index + 1];
      // A group that took no part in the match, such as (b) in "(a)(b)?" on "a", reads as empty.
      return first == PCRE2_UNSET ? std::string_view() : std::string_view(whole).substr(first, end - first);
    };
    if (!take(group(0), range[0], group(pcre2_get_ovector_count(match.get()) - 1))) return;
    // After an empty match the search goes on with the next character.
    start = range[1] > range[0] ? range[1] : range[1] + 1;
    while (start < whole.size() && (whole[start] & 0xC0) == 0x80) ++start;
  }
}

}  // namespace

bool RegexIsMatch(std::string_view text, std::string_view pattern) {
  bool isFound = false;
  MatchAll(text, pattern, [&](std::string_view, size_t, std::string_view) {
    // One match is enough, so returning false ends the search.
    isFound = true;
    return false;
  });
  return isFound;
}

std::vector<std::string> RegexMatches(std::string_view text, std::string_view pattern) {
  std::vector<std::string> matches;
  MatchAll(text, pattern, [&](std::string_view match, size_t, std::string_view) {
    if (!match.empty()) matches.emplace_back(match);
    return true;
  });
  return matches;
}

std::vector<RegexMatch> RegexFindAll(std::string_view text, std::string_view pattern) {
  std::vector<RegexMatch> matches;
  MatchAll(text, pattern, [&](std::string_view match, size_t start, std::string_view lastGroup) {
    matches.push_back({start, match.size(), std::string(lastGroup)});
    return true;
  });
  return matches;
}
