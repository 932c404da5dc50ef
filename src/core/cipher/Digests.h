#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

namespace MavoGame {
class Stream;
}

// MD5 as 32 lower-case hexadecimal digits.
std::string GetMd5(std::span<const uint8_t> bytes);
std::string GetMd5(std::string_view text);
// These two throw InputOutputError.
std::string GetFileMd5(const std::string& path);
std::string GetStreamMd5(MavoGame::Stream& stream);  // from its position on
