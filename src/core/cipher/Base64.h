#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

std::string ToBase64(std::span<const uint8_t> bytes);
// White space is skipped. Throws FormatError for anything else that doesn't belong there, and for missing padding.
std::vector<uint8_t> FromBase64(std::string_view text);
