#include "core/json/SecretMask.h"

#include <algorithm>

namespace {

constexpr std::string_view kSecretNames[] = {"passwd",       "password",       "email",          "rid",
                                             "account_key",  "purchase_token", "transaction_id", "receipt",
                                             "access_token", "login_time"};
constexpr std::string_view kMask = "***";

bool IsSecret(std::string_view name) {
  return std::ranges::find(kSecretNames, name) != std::end(kSecretNames);
}

size_t BackslashesBefore(std::string_view text, size_t position) {
  size_t count = 0;
  while (count < position && text[position - 1 - count] == '\\') ++count;
  return count;
}

// JSON inside a JSON text has backslashes in front of its quotation marks: one at the first level, three at the next.
// This finds the position after the closing quote of a string at the level with that many.
size_t EndOfText(std::string_view text, size_t begin, size_t backslashes) {
  for (size_t at = text.find('"', begin); at != text.npos; at = text.find('"', at + 1)) {
    // Unescaping a level halves the backslashes; an odd one left over escapes the quote, which then doesn't close the
    // string.
    size_t before = std::min(BackslashesBefore(text, at), at - begin);
    for (size_t level = backslashes; level > 0 && before % 2 == 1; level /= 2) before /= 2;
    if (before % 2 == 0) return at + 1;
  }
  return text.size();
}

// The position after a list or table, or of the character that ends a number or keyword.
size_t EndOfOther(std::string_view text, size_t begin) {
  int depth = 0;
  for (size_t at = begin; at < text.size(); ++at) {
    const char character = text[at];
    if (character == '"') {
      at = EndOfText(text, at + 1, BackslashesBefore(text, at)) - 1;
    } else if (character == '{' || character == '[') {
      ++depth;
    } else if (character == '}' || character == ']' || character == ',') {
      if (depth == 0) return at;
      if (character != ',' && --depth == 0) return at + 1;
    }
  }
  return text.size();
}

size_t SkipBlanks(std::string_view text, size_t at) {
  return std::min(text.find_first_not_of(" \t\r\n", at), text.size());
}

}  // namespace

std::string MaskSecrets(std::string_view name, std::string_view text) {
  if (IsSecret(name)) return std::string(kMask);
  std::string masked;
  size_t done = 0;
  // Every string is a candidate key; it is one only when a colon follows.
  for (size_t quote = text.find('"'); quote != text.npos; quote = text.find('"', quote + 1)) {
    const size_t backslashes = BackslashesBefore(text, quote);
    const size_t end = std::min(text.find_first_of("\\\"", quote + 1), text.size());
    if (!IsSecret(text.substr(quote + 1, end - quote - 1))) continue;
    const size_t colon = SkipBlanks(text, end + backslashes + 1);
    if (colon == text.size() || text[colon] != ':') continue;
    const size_t value = SkipBlanks(text, colon + 1);
    const std::string mark = std::string(backslashes, '\\') + '"';
    masked.append(text, done, value - done).append(mark).append(kMask).append(mark);
    done = text.substr(value).starts_with(mark) ? EndOfText(text, value + mark.size(), backslashes)
                                                : EndOfOther(text, value);
    quote = done - 1;
  }
  return masked.append(text, done);
}
