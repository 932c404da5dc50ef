/*
 * Turns the text of table cells into typed fields and back, with a CellRule for what differs
 * between columns. Signed integers and floats pass through IntOfPart and FloatOfPart, which decide
 * whether a wrong text becomes 0 or throws FormatError. That choice depends on the rule and on the
 * CellCheck of the current thread, so the same cell can read quietly in the game and throw in a
 * tool. ForEachPart splits a text at the rule's separator, and JoinParts puts parts together
 * again.
 */
#include "framework/config/csv/Cells.h"

#include <algorithm>
#include <array>

#include "engine/device/ContentMistakes.h"
#include "engine/values/Numbers.h"
#include "engine/values/Text.h"
#include "framework/config/csv/CellCheck.h"
#include "framework/config/csv/StringCfgUtility.h"

namespace MavoGame {
namespace {

constexpr std::string_view kCellDatePattern = "MM/dd/yyyy HH:mm:ss";

// An empty text is 0 for every table that isn't strict.
bool IsStrict(std::string_view text, const CellRule& rule) {
  return rule.isStrict || (!text.empty() && CellCheck::RefusesWrongTexts());
}

// For a text that the game reads as if the cell were empty.
void RefuseIfChecked(std::string_view text, std::string_view wanted) {
  // "0" passes as well as the empty text, because the fallback value is then what the cell says.
  if (text.empty() || text == "0" || !CellCheck::RefusesWrongTexts()) return;
  throw Engine::FormatError('"' + std::string(text) + "\" is not " + std::string(wanted));
}

int32_t IntOfPart(std::string_view text, const CellRule& rule) {
  if (IsStrict(text, rule)) return ReadStrictInt(text);
  return text.empty() ? 0 : Engine::ReadInt32(text).value_or(0);
}

float FloatOfPart(std::string_view text, const CellRule& rule) {
  // Under a strict rule an empty part goes on to ReadStrictFloat instead of becoming 0.
  if (text.empty() && !rule.isStrict) return 0;
  const float number = IsStrict(text, rule) ? ReadStrictFloat(text) : Engine::ReadFloat(text).value_or(0);
  // WriteCell halves such a number again: "1.5" is read as 3, and 3 is saved as "1.5".
  return rule.isDoubled ? 2 * number : number;
}

void ComplainOfParts(const CellRule& rule) {
  if (!rule.complaint.empty()) Engine::ReportMistake(rule.complaint);
}

template <class Fields>
std::string JoinParts(const Fields& fields, const CellRule& rule) {
  std::vector<std::string> parts;
  for (const auto& field : fields) parts.push_back(WriteCell(field, rule));
  // The separator is a single char without a terminating zero, so it is passed as a view of length
  // 1.
  return Engine::Join(parts, {&rule.separator, 1});
}

}  // namespace

int32_t ReadStrictInt(std::string_view text) {
  if (const std::optional<int32_t> number = Engine::ReadInt32(text)) return *number;
  throw Engine::FormatError('"' + std::string(text) + "\" is not an integer");
}

float ReadStrictFloat(std::string_view text) {
  if (const std::optional<float> number = Engine::ReadFloat(text)) return *number;
  throw Engine::FormatError('"' + std::string(text) + "\" is not a number");
}

bool ReadNumbers(std::string_view text, const CellRule& rule, std::span<float> numbers) {
  size_t count = 0;
  // Counts the parts in a pass of its own, so that a wrong count leaves the numbers untouched and
  // the second pass cannot write past their end. "1;;3" has three parts if empty ones are kept,
  // otherwise two.
  ForEachPart(text, rule.separator, rule.keepsEmptyParts, [&](std::string_view) { ++count; });
  if (count != numbers.size()) {
    // Comes before the complaint: while a record is checked, the exception takes the place of the
    // log entry.
    RefuseIfChecked(text, std::to_string(numbers.size()) + " numbers with \"" + rule.separator + "\" between them");
    ComplainOfParts(rule);
    return false;
  }
  auto number = numbers.begin();
  ForEachPart(text, rule.separator, rule.keepsEmptyParts,
              [&](std::string_view part) { *number++ = FloatOfPart(part, rule); });
  return true;
}

// ---- Reading ----

void ReadCell(std::string_view text, const CellRule& rule, int32_t& field) {
  field = IntOfPart(text, rule);
}

void ReadCell(std::string_view text, const CellRule&, uint32_t& field) {
  // Reads 64 bits so that numbers above the range of int32_t, such as 3000000000, still fit. A
  // text that is no number becomes -1 and so takes the same way to 0 as a negative one.
  const int64_t number = Engine::ReadInt64(text).value_or(-1);
  field = std::in_range<uint32_t>(number) ? static_cast<uint32_t>(number) : 0;
  if (!std::in_range<uint32_t>(number)) RefuseIfChecked(text, "a positive integer");
}

void ReadCell(std::string_view text, const CellRule& rule, float& field) {
  field = FloatOfPart(text, rule);
}

void ReadCell(std::string_view text, const CellRule& rule, bool& field) {
  if (rule.flag == CellRule::Flag::TextIsOne) {
    // Compares the text itself, so "2" is false here. As integers, 2 is false for IntegerIsOne and
    // true for IntegerIsNotZero.
    field = text == "1";
    if (!field) RefuseIfChecked(text, "0 or 1");
    return;
  }
  const int32_t number = IntOfPart(text, rule);
  field = rule.flag == CellRule::Flag::IntegerIsOne ? number == 1 : number != 0;
}

void ReadCell(std::string_view text, const CellRule&, std::string& field) {
  field = text;
}

void ReadCell(std::string_view text, const CellRule& rule, Engine::Vector2& field) {
  // A wrong count of parts leaves the field as it was, so a default set by the record survives.
  if (float xy[2]; ReadNumbers(text, rule, xy)) field = {xy[0], xy[1]};
}

void ReadCell(std::string_view text, const CellRule& rule, Engine::Vector3& field) {
  if (float xyz[3]; ReadNumbers(text, rule, xyz)) field = {xyz[0], xyz[1], xyz[2]};
}

void ReadCell(std::string_view text, const CellRule&, Engine::Colour& field) {
  // Opaque black stays when the cell is empty, has a wrong count of parts or holds a part that is
  // no number. "1_0_0" has three parts and gives black, "1_0_0_1" gives red.
  field = {0, 0, 0, 1};
  try {
    float rgba[4];
    if (ReadNumbers(text, kUnderscoreVector, rgba)) {
      field = {rgba[0], rgba[1], rgba[2], rgba[3]};
    }
  } catch (const Engine::FormatError& error) {
    // Passes the error on while a record is checked; otherwise it ends here as a warning and the
    // row goes on loading.
    if (CellCheck::RefusesWrongTexts()) throw;
    Engine::WarnOfMistake(error.Message());
  }
}

void ReadCell(std::string_view text, const CellRule&, Engine::DateTime& field) {
  // An empty text yields an optional that holds a default date, so it passes the test below. The
  // field changes only after that test.
  const auto date = text.empty() ? Engine::DateTime() : Engine::DateTime::Read(text, kCellDatePattern);
  if (!date) throw Engine::FormatError('"' + std::string(text) + "\" is not a date");
  field = *date;
}

void ReadCell(std::string_view text, const CellRule& rule, std::vector<int32_t>& field) {
  if (rule.element >= 0) {
    // Grows the list but never shrinks or clears it, because other columns may have filled their
    // elements already. If element 2 comes first, the list gets three elements, and the first two
    // are 0 until their columns are read.
    field.resize(std::max<size_t>(field.size(), rule.element + 1));
    field[rule.element] = IntOfPart(text, rule);
    return;
  }
  field.clear();
  // One more than the separators is the upper limit: "1;2;;3" reserves 4, and 3 numbers are added
  // when empty parts are dropped.
  if (!text.empty()) field.reserve(std::ranges::count(text, rule.separator) + 1);
  ForEachPart(text, rule.separator, rule.keepsEmptyParts,
              [&](std::string_view part) { field.push_back(IntOfPart(part, rule)); });
}

void ReadCell(std::string_view text, const CellRule& rule, std::vector<std::string>& field) {
  field.clear();
  ForEachPart(text, rule.separator, rule.keepsEmptyParts, [&](std::string_view part) { field.emplace_back(part); });
}

void ReadCell(std::string_view text, const CellRule&, std::optional<Engine::Array<int32_t>>& field) {
  // StringCfgUtility sets the format here and in the matching WriteCell, so the rule's separator
  // has no effect on these lists.
  field = StringCfgUtility::ParseIntArray(text);
}

void ReadCell(std::string_view text, const CellRule& rule, std::optional<Engine::Array<Engine::Vector2>>& field) {
  field.emplace();
  size_t count = 0;
  // Even parts open a new point with their x and odd parts fill its y: "1;2;3;4" gives (1, 2) and
  // (3, 4).
  ForEachPart(text, rule.separator, rule.keepsEmptyParts, [&](std::string_view part) {
    (count++ % 2 == 0 ? field->emplace_back().x : field->back().y) = FloatOfPart(part, rule);
  });
  // An odd count would leave a point without its y, so the whole list is dropped. A cell that the
  // row lacks gives no list, while an empty cell gives an empty list unless empty parts are kept.
  if (text.data() && count % 2 == 0) return;
  field.reset();
  RefuseIfChecked(text, "a list of pairs");
  ComplainOfParts(rule);
}

// ---- Writing ----

std::string WriteCell(int32_t field, const CellRule&) {
  return Engine::ToText(field);
}

std::string WriteCell(uint32_t field, const CellRule&) {
  // Widened first, since values above 2147483647 would not fit an int32_t.
  return Engine::ToText(int64_t{field});
}

std::string WriteCell(float field, const CellRule& rule) {
  return Engine::ToText(rule.isDoubled ? field / 2 : field);
}

std::string WriteCell(bool field, const CellRule&) {
  // These two texts read back correctly under all three kinds of Flag.
  return field ? "1" : "0";
}

std::string WriteCell(const std::string& field, const CellRule&) {
  return field;
}

std::string WriteCell(const Engine::Vector3& field, const CellRule& rule) {
  return JoinParts(std::array{field.x, field.y, field.z}, rule);
}

std::string WriteCell(const Engine::DateTime& field, const CellRule&) {
  return field.Text(kCellDatePattern);
}

std::string WriteCell(const std::vector<int32_t>& field, const CellRule& rule) {
  if (rule.element < 0) return JoinParts(field, rule);
  // An element past the end is saved as 0, the same value that reading gives to elements not yet
  // filled.
  return WriteCell(rule.element < std::ssize(field) ? field[rule.element] : 0, rule);
}

std::string WriteCell(const std::vector<std::string>& field, const CellRule& rule) {
  return JoinParts(field, rule);
}

std::string WriteCell(const std::optional<Engine::Array<int32_t>>& field, const CellRule&) {
  return StringCfgUtility::JoinArray(StringCfgUtility::DataArraySeparatorStr, field, "0");
}

}  // namespace MavoGame
