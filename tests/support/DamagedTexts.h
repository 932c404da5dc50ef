#pragma once

#include <string>
#include <string_view>

#include "engine/values/Error.h"

// Hands the text to a reader again and again, each time with something missing or changed at another place. Answers how
// often it was refused with a FormatError; any other error is the test's.
template <class Reader>
int CountRefused(std::string_view text, const Reader& read) {
  constexpr std::string_view kOthers = "<>\"/ #0-[]";
  int refused = 0;
  for (size_t i = 0; i < text.size(); ++i) {
    std::string damaged(text);
    if (i % 3 == 0) {
      damaged.erase(i, 1 + i % 40);
    } else {
      damaged[i] = kOthers[i % kOthers.size()];
    }
    try {
      read(damaged);
    } catch (const Engine::FormatError&) {
      ++refused;
    }
  }
  return refused;
}
