#pragma once

#include <optional>

#include "engine/values/Conversion.h"

namespace MavoGame {

// The compact value texts of the tables, such as "1;0;2.5". The vector and colour parsers read the first parts they
// need, and throw FormatError when one is missing or no number, except for an empty text.
class StringCfgUtility {
 public:
  static constexpr char DataArraySeparators = ';';
  static constexpr char DataInnerSplit = '|';
  static constexpr char SystemStructSplit = ';';
  static constexpr std::string_view DataArraySeparatorStr = ";";
  static constexpr std::string_view DataInnerSplitStr = "|";
  static constexpr std::string_view SystemStructSplitStr = ";";

  // Empty text gives zeros, the identity, opaque black and transparent black.

  // "1;2.5"
  static Engine::Vector2 ParseVector2(std::string_view text);
  // "1;0;2.5"
  static Engine::Vector3 ParseVector3(std::string_view text);
  // "0;0;0;1"
  static Engine::Quaternion ParseQuaternion(std::string_view text);
  // Red, green, blue and alpha from 0 to 1: "1;0;0;1"
  static Engine::Colour ParseColor(std::string_view text);
  // Red, green, blue and alpha from 0 to 255: "255;0;0;255"
  static Engine::Colour32 ParseColor32(std::string_view text);
  // The text that ParseVector3 reads.
  static std::string ReverseParseVector3(Engine::Vector3 vector);

  // Nil for "", "0" and "NULL". Empty parts are dropped, and a part that is no number reads 0.
  static std::optional<Engine::Array<int32_t>> ParseIntArray(std::string_view text);
  static int32_t ConvertInt(std::string_view text);
  // An empty array of numbers gives the default too, an empty array of texts does not.
  static std::string JoinArray(std::string_view split, const std::optional<Engine::Array<int32_t>>& array,
                               std::string_view defualtNullReturn);
  static std::string JoinArray(std::string_view split, const std::optional<Engine::Array<std::string>>& array,
                               std::string_view defualtNullReturn);

  static void Describe(Engine::TypeInfo<StringCfgUtility>& type);
};

}  // namespace MavoGame
