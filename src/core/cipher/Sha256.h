#pragma once

#include <string>
#include <string_view>

// SHA-256 as 64 small hexadecimal digits.
std::string GetSha256(std::string_view text);
