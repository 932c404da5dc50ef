/*
 * Turns the compact texts of table cells into vectors, colours and number arrays, and some of them
 * back into text. The vector and colour parsers handle empty text themselves and leave the rest to
 * ReadFirstParts, which applies a strict reader to each part. The integer parsers go through
 * CellAs instead, which is more lenient.
 */
#include "framework/config/csv/StringCfgUtility.h"

#include <array>

#include "engine/values/Format.h"
#include "engine/values/Text.h"
#include "framework/config/csv/Cells.h"

namespace MavoGame {
namespace {

// Parts beyond Count are passed over without being read: with a Count of 3, "1;2;3;x" gives 1, 2
// and 3, while "1;2" throws. The reader passed in also settles the number type of the result.
template <size_t Count, class Number>
std::array<Number, Count> ReadFirstParts(std::string_view text, Number (*read)(std::string_view)) {
  std::array<Number, Count> numbers{};
  size_t count = 0;
  ForEachPart(text, StringCfgUtility::SystemStructSplit, true, [&](std::string_view part) {
    if (count < Count) numbers[count++] = read(part);
  });
  if (count < Count) throw Engine::FormatError(Engine::Format("\"{0}\" has fewer than {1} parts", text, Count));
  return numbers;
}

uint8_t ReadStrictByte(std::string_view text) {
  // The number is read as a full int first, because a direct cast would wrap: 256 would become 0
  // instead of being refused.
  const int32_t number = ReadStrictInt(text);
  if (!std::in_range<uint8_t>(number)) throw Engine::FormatError(Engine::Format("{0} is not within 0 to 255", number));
  return static_cast<uint8_t>(number);
}

}  // namespace

Engine::Vector2 StringCfgUtility::ParseVector2(std::string_view text) {
  if (text.empty()) return {};
  const auto [x, y] = ReadFirstParts<2>(text, ReadStrictFloat);
  return {x, y};
}

Engine::Vector3 StringCfgUtility::ParseVector3(std::string_view text) {
  if (text.empty()) return {};
  const auto [x, y, z] = ReadFirstParts<3>(text, ReadStrictFloat);
  return {x, y, z};
}

Engine::Quaternion StringCfgUtility::ParseQuaternion(std::string_view text) {
  // The identity needs a w of 1; four zeros would be no rotation at all.
  if (text.empty()) return {0, 0, 0, 1};
  const auto [x, y, z, w] = ReadFirstParts<4>(text, ReadStrictFloat);
  return {x, y, z, w};
}

Engine::Colour StringCfgUtility::ParseColor(std::string_view text) {
  if (text.empty()) return {0, 0, 0, 1};
  const auto [r, g, b, a] = ReadFirstParts<4>(text, ReadStrictFloat);
  return {r, g, b, a};
}

Engine::Colour32 StringCfgUtility::ParseColor32(std::string_view text) {
  if (text.empty()) return {0, 0, 0, 0};
  const auto [r, g, b, a] = ReadFirstParts<4>(text, ReadStrictByte);
  return {r, g, b, a};
}

std::string StringCfgUtility::ReverseParseVector3(Engine::Vector3 vector) {
  return WriteCell(vector, {.separator = SystemStructSplit});
}

std::optional<Engine::Array<int32_t>> StringCfgUtility::ParseIntArray(std::string_view text) {
  // Only the whole text counts here: "0" gives no array, but "0;0" gives two zeros. Callers must
  // tell a missing array from one without elements.
  if (text.empty() || text == "0" || text == "NULL") return std::nullopt;
  return CellAs<Engine::Array<int32_t>>(text, {.separator = DataArraySeparators});
}

int32_t StringCfgUtility::ConvertInt(std::string_view text) {
  return CellAs<int32_t>(text);
}

std::string StringCfgUtility::JoinArray(std::string_view split, const std::optional<Engine::Array<int32_t>>& array,
                                        std::string_view defualtNullReturn) {
  // The numbers 3 and 5 with the split "|" give "3|5". With "0" as the default, a missing array is
  // written as "0", which ParseIntArray reads as missing again.
  if (!array || array->empty()) return std::string(defualtNullReturn);
  std::vector<std::string> parts;
  for (const int32_t number : *array) parts.push_back(std::to_string(number));
  return Engine::Join(parts, split);
}

std::string StringCfgUtility::JoinArray(std::string_view split, const std::optional<Engine::Array<std::string>>& array,
                                        std::string_view defualtNullReturn) {
  // Only a missing array gives the default, so a caller that wants it for an empty one has to
  // check beforehand, as the script form of JoinArray does.
  return array ? Engine::Join(*array, split) : std::string(defualtNullReturn);
}

}  // namespace MavoGame
