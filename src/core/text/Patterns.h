#pragma once

#include <string_view>

// Whether the pattern is found anywhere in the text. Patterns come from scripts: one that is broken throws ArgumentError,
// one that takes too long matches nothing and leaves a line in the log.
bool RegexIsMatch(std::string_view text, std::string_view pattern);
