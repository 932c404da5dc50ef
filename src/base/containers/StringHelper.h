#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

#include "engine/values/Value.h"

namespace MavoGame {

// The widths of what a JGameStream writes, and small string and byte helpers.
class StringHelper {
 public:
  static constexpr int32_t s_IntSize = 4, s_UIntSize = 4, s_LongSize = 8, s_DoubleSize = 8, s_ShortSize = 2;
  static constexpr int32_t s_FloatSize = 4, s_Float2Size = 8, s_Float3Size = 12, s_Float4Size = 16;
  static constexpr int32_t s_CharSize = 1, s_ByteSize = 1, s_BoolSize = 1;

  // Takes out returns, tabs, blanks, line feeds, "<", ">" and quotes, each when its flag is set.
  static void Strip(std::string& strOut, bool bR, bool bT, bool bSpace, bool bN, bool bLK, bool bRK, bool bC);
  // Lower case with backslashes, and one at the end of what looks like a folder.
  static void StandardPath(std::string& strPath);

  static std::string GetUnicodeStringByBytes(std::span<const uint8_t> by);  // two bytes for each unit
  static std::string GetUTF8StringByBytes(std::span<const uint8_t> byArray);
  static std::string GetString(std::string_view str);  // up to the first NUL
  static Engine::Bytes GetBytesByStr(std::string_view str);
  static void GetBytesByBytes(std::span<uint8_t> lastBytes, std::span<const uint8_t> preBytes);

  static Engine::Bytes GetMD5(std::span<const uint8_t> bytes);
  static Engine::Bytes GetMD5(std::string_view str);
};

}  // namespace MavoGame
