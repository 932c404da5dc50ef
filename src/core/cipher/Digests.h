#pragma once

#include <cstdint>
#include <functional>
#include <span>
#include <string>
#include <string_view>

namespace MavoGame {
class Stream;
}

// MD5 as 32 lower-case hexadecimal digits.
std::string GetMd5(std::span<const uint8_t> bytes);
std::string GetMd5(std::string_view text);
// The MD5 digest of a file, as 32 hexadecimal digits. Throws InputOutputError when it cannot be read.
std::string GetFileMd5(const std::string& path);
// The same for a file that may be large; also throws when it is interrupted.
std::string GetLargeFileMd5(const std::string& path, const std::function<bool()>& isInterrupted);
// The MD5 digest of what a stream has from its position on.
std::string GetStreamMd5(MavoGame::Stream& stream);
