/*
 * Cuts a CSV text into rows of cells and writes such rows back as text. Load keeps the text in
 * m_texts, takes three header lines off its front and hands the rest line by line to AddLine,
 * which puts views of the cells into one flat m_cells and notes each row's start and length in
 * m_dt. The typed getters convert what GetData finds there. Load adds to the rows already present,
 * so a caller that wants only the new ones calls Clear first. Both forms of Save go through ToText
 * before they touch their target.
 */
#include "framework/config/csv/CsvEx.h"

#include <algorithm>
#include <filesystem>

#include "base/containers/JGameStream.h"
#include "engine/device/ContentMistakes.h"
#include "engine/device/Files.h"
#include "engine/device/Log.h"
#include "engine/values/Format.h"
#include "engine/values/Text.h"
#include "framework/config/csv/Cells.h"

namespace MavoGame {
namespace {

// The position of a name is its number in eTypes: "uint" stands at 4, which is TypeUint.
// String2Type and Type2String both rely on this, so the two lists must change together.
constexpr std::string_view kColumnTypeNames[] = {"", "double", "float", "int", "uint", "bool", "string", "enum"};

// Takes the next line off the text. A line ends at LF, CR or CR LF.
std::string_view TakeLine(std::string_view& text) {
  const auto end = std::ranges::find_if(text, [](char c) { return c == '\n' || c == '\r'; });
  const std::string_view line(text.begin(), end);
  text.remove_prefix(line.size());
  // CR LF must go as one line end: if only the CR went, the next call would return an empty line,
  // which Load takes for the end of the data. At the end of the text nothing is removed.
  text.remove_prefix(text.starts_with("\r\n") ? 2 : !text.empty());
  return line;
}

std::vector<std::string> HeaderCells(std::string_view line) {
  const std::vector<std::string_view> cells = Engine::Split(line, ",");
  return {cells.begin(), cells.end()};
}

std::string ListedCells(std::span<const std::string_view> cells) {
  std::string text;
  for (const std::string_view cell : cells) text.append(cell).append("、");
  return text;
}

}  // namespace

// ---- Loading ----

bool CsvEx::Load(std::span<const uint8_t> bytes) {
  // A deque does not move its strings when it grows at the end, so views into earlier texts stay
  // valid.
  std::string_view text = m_texts.emplace_back(Engine::TextOf(bytes));
  constexpr std::string_view kByteOrderMark = "\xEF\xBB\xBF";
  if (text.starts_with(kByteOrderMark)) text.remove_prefix(kByteOrderMark.size());

  const auto readNames = [&](std::vector<std::string>& names, std::string_view complaint) {
    const std::string_view line = TakeLine(text);
    if (line.empty()) return false;
    names = HeaderCells(line);
    if (NoSame(names)) return true;
    Engine::ReportMistake(std::string(complaint).append(line));
    return false;
  };
  if (!readNames(m_strArrEName, "表头第一行重复！读取失败!")) return false;
  if (!readNames(m_strArrCName, "表头第二行重复！读取失败!")) return false;
  const std::string_view types = TakeLine(text);
  if (types.empty()) return false;
  m_IndexType.clear();
  for (const std::string_view name : Engine::Split(types, ",")) m_IndexType.push_back(String2Type(name));

  for (std::string_view line = TakeLine(text); !line.empty(); line = TakeLine(text)) AddLine(line);
  return CheckCSV();
}

bool CsvEx::Load(const std::string& path) {
  Engine::Bytes bytes;
  try {
    bytes = Engine::Files::ReadBytes(path);
  } catch (const Engine::Error&) {
    return false;
  }
  return Load(bytes);
}

void CsvEx::AddLine(std::string_view line) {
  const size_t first = m_cells.size();
  ForEachPart(line, ',', true, [&](std::string_view cell) { m_cells.push_back(cell); });
  // A row with a blank first cell is taken back, so row numbers count kept rows and not lines of
  // the text. With 6 cells stored, the line "7,a,b" becomes the row {6, 3}, while " ,a,b" shrinks
  // m_cells to 6 again.
  if (IsEmptyOrSpace(m_cells[first])) {
    m_cells.resize(first);
  } else {
    m_dt.push_back({first, m_cells.size() - first});
  }
}

// Rows are compared only in pairs from both ends. Tables that pass this and no stricter check are in use.
bool CsvEx::CheckCSV() const {
  // Cell counts of 3, 2, 2, 3 pass, since row 0 meets row 3 and row 1 meets row 2; 3, 3, 3, 2 fail
  // at the first pair. With an odd number of rows the middle one is not compared.
  for (int32_t lo = 0, hi = GetRows() - 1; lo < hi; ++lo, --hi) {
    if (m_dt[lo].count == m_dt[hi].count) continue;
    Engine::WarnOfMistake(Engine::Format("表格行数：{0}", GetRows()));
    Engine::WarnOfMistake(Engine::Format("第{0}行：列数{1}，内容:{2}", lo, m_dt[lo].count, ListedCells(GetRow(lo))));
    Engine::WarnOfMistake(
        Engine::Format("行列不匹配，第{0}行：列数{1}，内容:{2}", hi, m_dt[hi].count, ListedCells(GetRow(hi))));
    Engine::WarnOfMistake("Csv文件检测到行列不匹配，检测是否使用了英文逗号','，如果使用了，请改成中文逗号'，'");
    return false;
  }
  return true;
}

// Stops at the first repeated name and reports both columns, counted from 0: for "id,name,id"
// these are 0 and 2. Two empty names count as a repetition too.
bool CsvEx::NoSame(std::span<const std::string> names) {
  for (auto name = names.begin(); name != names.end(); ++name) {
    const auto twin = std::find(name + 1, names.end(), *name);
    if (twin == names.end()) continue;
    Engine::ReportMistake(
        Engine::Format("第{0}列{1}和第{2}列{1}重复", name - names.begin(), *name, twin - names.begin()));
    return false;
  }
  return true;
}

CsvEx::eTypes CsvEx::String2Type(std::string_view text) {
  const auto found = std::ranges::find(kColumnTypeNames, text);
  return found == std::end(kColumnTypeNames) ? TypeUnknown : static_cast<eTypes>(found - kColumnTypeNames);
}

std::string_view CsvEx::Type2String(eTypes type) {
  // As size_t a negative number becomes a huge one, so one comparison covers both ends of the
  // table.
  return static_cast<size_t>(type) < std::size(kColumnTypeNames) ? kColumnTypeNames[type] : "";
}

bool CsvEx::IsEmptyOrSpace(std::string_view text) {
  return text.find_first_not_of(' ') == text.npos;
}

// ---- Saving ----

std::optional<std::string> CsvEx::ToText() const {
  std::vector<std::string> types;
  for (const eTypes type : m_IndexType) types.emplace_back(Type2String(type));
  std::string text = Engine::Join(m_strArrEName, ",") + '\n' + Engine::Join(m_strArrCName, ",") + '\n' +
                     Engine::Join(types, ",") + '\n';
  for (int32_t row = 0; row < GetRows(); ++row) {
    if (IsEmptyOrSpace(GetData(row, 0))) continue;
    // Row 0 sets the width for all. Where it has 3 cells, a row of "7,a" is written as "7,a,",
    // because GetData gives an empty text for the cell it lacks.
    for (int32_t column = 0; column < std::ssize(GetRow(0)); ++column) {
      const std::string_view cell = GetData(row, column);
      // Without quoting, such a cell would come back from the next load as two cells or two lines.
      if (cell.find_first_of(",\r\n") != cell.npos) {
        Engine::Log::Error(Engine::Format(
            "The table is not saved: data row {0}, column {1} holds a comma or a line end: {2}", row, column, cell));
        return std::nullopt;
      }
      text.append(column > 0 ? "," : "").append(cell);
    }
    if (row < GetRows() - 1) text += '\n';
  }
  return text;
}

bool CsvEx::Save(JGameStream& stream) const {
  const std::optional<std::string> text = ToText();
  if (!text) return false;
  stream.Write(Engine::BytesOf(*text));
  stream.Close();
  return true;
}

bool CsvEx::Save(const std::string& path, bool bNewCreate) const {
  if (path.empty()) return false;
  const std::optional<std::string> text = ToText();
  if (!text) return false;
  try {
    // Thrown inside the try, so that a missing file is logged and answered with false like a
    // failed write.
    if (!bNewCreate && !Engine::Files::Exists(path)) throw Engine::InputOutputError(path + " does not exist");
    const std::string folder = std::filesystem::path(path).parent_path();
    if (!folder.empty()) Engine::Files::CreateFolder(folder);
    Engine::Files::WriteSafely(path, *text);
  } catch (const Engine::Error& error) {
    Engine::Log::Error("Cann't Open csv  errinfo=" + error.Message());
    return false;
  }
  return true;
}

// ---- Rows and cells ----

std::span<const std::string_view> CsvEx::GetRow(int32_t row) const {
  if (row < 0 || row >= GetRows()) return {};
  // The span points into m_cells, so it must not be used after AddRow or Load has made that vector
  // grow, nor after Clear.
  return {m_cells.data() + m_dt[row].first, m_dt[row].count};
}

int32_t CsvEx::AddRow() {
  // Noted before the insert, while m_cells.size() is still the place where the new cells begin.
  // The width is the number of keys, so without headers the row has no cells and SetData changes
  // nothing in it.
  m_dt.push_back({m_cells.size(), m_strArrEName.size()});
  m_cells.insert(m_cells.end(), m_strArrEName.size(), "");
  return GetRows() - 1;
}

void CsvEx::SetData(int32_t row, int32_t col, std::string text) {
  // m_cells holds only a view, so the new text is kept in m_texts. The text it replaces stays
  // there until Clear.
  if (col >= 0 && col < std::ssize(GetRow(row))) m_cells[m_dt[row].first + col] = m_texts.emplace_back(std::move(text));
}

void CsvEx::Clear() {
  // Moved over, so that the memory goes too.
  m_dt = decltype(m_dt)();
  m_cells = decltype(m_cells)();
  m_texts.clear();
}

// Takes the captions before the keys, the reverse of their order in the text. Unlike Load, it does
// not look for repeated names.
void CsvEx::SetCNameENameType(std::vector<std::string> captions, std::vector<std::string> keys,
                              std::vector<eTypes> types) {
  m_strArrCName = std::move(captions);
  m_strArrEName = std::move(keys);
  m_IndexType = std::move(types);
}

std::string_view CsvEx::GetData(int32_t row, int32_t col) const {
  const std::span<const std::string_view> cells = GetRow(row);
  return col >= 0 && col < std::ssize(cells) ? cells[col] : std::string_view();
}

int32_t CsvEx::GetIntData(int32_t row, int32_t col) const {
  return CellAs<int32_t>(GetData(row, col));
}

uint32_t CsvEx::GetUIntData(int32_t row, int32_t col) const {
  return CellAs<uint32_t>(GetData(row, col));
}

float CsvEx::GetFloatData(int32_t row, int32_t col) const {
  return CellAs<float>(GetData(row, col));
}

bool CsvEx::GetBoolData(int32_t row, int32_t col) const {
  return CellAs<bool>(GetData(row, col));
}

Engine::Vector2 CsvEx::GetVector2Data(int32_t row, int32_t col, char splitChar) const {
  return CellAs<Engine::Vector2>(GetData(row, col), {.separator = splitChar});
}

Engine::Vector3 CsvEx::GetVector3Data(int32_t row, int32_t col, char splitChar) const {
  return CellAs<Engine::Vector3>(GetData(row, col), {.separator = splitChar});
}

std::optional<std::vector<Engine::Vector2>> CsvEx::GetVector2ArrData(int32_t row, int32_t col, char splitChar) const {
  return CellAs<std::optional<Engine::Array<Engine::Vector2>>>(GetData(row, col), {.separator = splitChar});
}

std::vector<int32_t> CsvEx::GetIntArrayData(int32_t row, int32_t col, char splitChar) const {
  return CellAs<std::vector<int32_t>>(GetData(row, col), {.separator = splitChar});
}

Engine::Colour CsvEx::GetColorData(int32_t row, int32_t col) const {
  return CellAs<Engine::Colour>(GetData(row, col));
}

int64_t CsvEx::GetMember(int32_t row, int32_t col, const Engine::EnumInfo& enumeration) const {
  // A cell outside the table arrives as an empty name, so unlike the numeric getters this one
  // throws for it unless a member matches.
  const std::string_view name = GetData(row, col);
  if (const Engine::EnumMember* member = enumeration.Find(name)) return member->number;
  throw Engine::ArgumentError(Engine::Format("\"{0}\" is no member of {1}", name, enumeration.FullName()));
}

}  // namespace MavoGame
