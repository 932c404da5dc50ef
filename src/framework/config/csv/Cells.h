#pragma once

#include <optional>
#include <span>

#include "engine/values/Conversion.h"
#include "engine/values/DateTime.h"

// How the text of a cell becomes a field and back: one pair of functions for each type of field, and a CellRule for
// what differs between columns of that type. A cell that does not parse reads as 0, unless the rule is strict.
namespace MavoGame {

struct CellRule {
  enum class Flag : uint8_t { TextIsOne, IntegerIsOne, IntegerIsNotZero };

  char separator = ';';
  bool isStrict = false;         // a part that is no number throws FormatError
  bool keepsEmptyParts = false;  // they count as parts, and an empty cell is one empty part
  bool isOptional = false;       // an empty cell is skipped, whatever the rest of the rule says
  bool isDoubled = false;        // the text is at half scale
  Flag flag = Flag::TextIsOne;
  int8_t element = -1;           // the cell is this element of a list that is spread over several columns
  std::string_view complaint{};  // logged when the cell has a wrong count of parts
};

// "1_0.5_-3"
inline constexpr CellRule kUnderscoreVector{.separator = '_', .isStrict = true, .keepsEmptyParts = true};

// Calls `visit` with each part of the text.
template <class Visit>
void ForEachPart(std::string_view text, char separator, bool keepsEmptyParts, Visit visit) {
  size_t start = 0;
  for (size_t end = 0; end <= text.size(); ++end) {
    if (end < text.size() && text[end] != separator) continue;
    if (keepsEmptyParts || end > start) visit(text.substr(start, end - start));
    start = end + 1;
  }
}

// These throw FormatError.
int32_t ReadStrictInt(std::string_view text);
float ReadStrictFloat(std::string_view text);

// Fills the numbers when the text has exactly as many parts; otherwise it gives false and leaves them.
bool ReadNumbers(std::string_view text, const CellRule& rule, std::span<float> numbers);

// The text of a cell that the row lacks has no data pointer.
void ReadCell(std::string_view text, const CellRule& rule, int32_t& field);
void ReadCell(std::string_view text, const CellRule& rule, uint32_t& field);
void ReadCell(std::string_view text, const CellRule& rule, float& field);
void ReadCell(std::string_view text, const CellRule& rule, bool& field);
void ReadCell(std::string_view text, const CellRule& rule, std::string& field);
void ReadCell(std::string_view text, const CellRule& rule, Engine::Vector2& field);
void ReadCell(std::string_view text, const CellRule& rule, Engine::Vector3& field);
void ReadCell(std::string_view text, const CellRule& rule, Engine::Colour& field);    // "r_g_b_a"
void ReadCell(std::string_view text, const CellRule& rule, Engine::DateTime& field);  // strict unless empty
void ReadCell(std::string_view text, const CellRule& rule, std::vector<int32_t>& field);
void ReadCell(std::string_view text, const CellRule& rule, std::vector<std::string>& field);
void ReadCell(std::string_view text, const CellRule& rule, std::optional<Engine::Array<int32_t>>& field);
void ReadCell(std::string_view text, const CellRule& rule, std::optional<Engine::Array<Engine::Vector2>>& field);

std::string WriteCell(int32_t field, const CellRule& rule);
std::string WriteCell(uint32_t field, const CellRule& rule);
std::string WriteCell(float field, const CellRule& rule);
std::string WriteCell(bool field, const CellRule& rule);
std::string WriteCell(const std::string& field, const CellRule& rule);
std::string WriteCell(const Engine::Vector3& field, const CellRule& rule);
std::string WriteCell(const Engine::DateTime& field, const CellRule& rule);
std::string WriteCell(const std::vector<int32_t>& field, const CellRule& rule);
std::string WriteCell(const std::vector<std::string>& field, const CellRule& rule);
std::string WriteCell(const std::optional<Engine::Array<int32_t>>& field, const CellRule& rule);

// Enumerations stand as their numbers.
template <class Enumeration>
requires std::is_enum_v<Enumeration>
void ReadCell(std::string_view text, const CellRule& rule, Enumeration& field) {
  int32_t number = 0;
  ReadCell(text, rule, number);
  field = static_cast<Enumeration>(number);
}
template <class Enumeration>
requires std::is_enum_v<Enumeration> std::string WriteCell(Enumeration field, const CellRule& rule) {
  return WriteCell(static_cast<int32_t>(field), rule);
}

// The cell as a new field of that type.
template <class Field>
Field CellAs(std::string_view text, const CellRule& rule = {}) {
  Field field{};
  ReadCell(text, rule, field);
  return field;
}

}  // namespace MavoGame
