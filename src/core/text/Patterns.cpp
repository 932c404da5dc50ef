#include "core/text/Patterns.h"

// The library wants to know the width of a character first.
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

}  // namespace

bool RegexIsMatch(std::string_view text, std::string_view pattern) {
  int error = 0;
  size_t place = 0;
  const std::unique_ptr<pcre2_code, decltype(&pcre2_code_free)> code(
      pcre2_compile(BytesOf(pattern), pattern.size(), PCRE2_UTF | PCRE2_UCP, &error, &place, nullptr), pcre2_code_free);
  if (!code) throw Engine::ArgumentError("Broken pattern " + std::string(pattern) + ": " + MessageOf(error));

  const std::unique_ptr<pcre2_match_data, decltype(&pcre2_match_data_free)> match(
      pcre2_match_data_create_from_pattern(code.get(), nullptr), pcre2_match_data_free);
  const std::string whole = Engine::RepairText(text);
  const int result = pcre2_match(code.get(), BytesOf(whole), whole.size(), 0, 0, match.get(), nullptr);
  if (result < 0 && result != PCRE2_ERROR_NOMATCH) {
    Engine::Log::Error("The pattern " + std::string(pattern) + " cannot be matched: " + MessageOf(result));
  }
  return result >= 0;
}
