#pragma once

#include <cstdint>
#include <deque>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/values/EnumInfo.h"
#include "engine/values/Vectors.h"

namespace MavoGame {

class JGameStream;

// The rows of one CSV text. Three header lines (keys, captions, type names) come before the data, which ends at the
// first empty line. Cells are split at every comma, without quoting or trimming, and are views into the one text.
//
// Rows and columns count from 0. A cell outside the table reads as 0, false or empty.
class CsvEx {
 public:
  enum eTypes { TypeUnknown, Typedouble, Typefloat, TypeInt, TypeUint, TypeBool, TypeString, TypeEnum };

  CsvEx() = default;
  CsvEx(const CsvEx&) = delete;
  CsvEx& operator=(const CsvEx&) = delete;

  // False for missing or repeated headers and for rows of different lengths; the rows that were read stay.
  bool Load(std::span<const uint8_t> text);
  bool Load(const std::string& path);
  // Both give false and write nothing when a cell holds a comma or a line end. Without bNewCreate the file must exist.
  bool Save(JGameStream& stream) const;
  bool Save(const std::string& path, bool bNewCreate) const;

  int32_t GetRows() const { return static_cast<int32_t>(m_dt.size()); }
  std::span<const std::string_view> GetRow(int32_t row) const;
  int32_t AddRow();  // one empty cell for each column key
  void SetData(int32_t row, int32_t col, std::string text);
  void Clear();  // the headers stay
  void SetCNameENameType(std::vector<std::string> captions, std::vector<std::string> keys, std::vector<eTypes> types);
  eTypes GetType(int32_t /*col*/) const { return TypeUnknown; }  // the type names steer nothing

  std::string_view GetData(int32_t row, int32_t col) const;
  int32_t GetIntData(int32_t row, int32_t col) const;
  uint32_t GetUIntData(int32_t row, int32_t col) const;
  float GetFloatData(int32_t row, int32_t col) const;
  bool GetBoolData(int32_t row, int32_t col) const;  // only "1" is true
  Engine::Vector2 GetVector2Data(int32_t row, int32_t col, char splitChar) const;
  Engine::Vector3 GetVector3Data(int32_t row, int32_t col, char splitChar) const;
  std::optional<std::vector<Engine::Vector2>> GetVector2ArrData(int32_t row, int32_t col, char splitChar) const;
  std::vector<int32_t> GetIntArrayData(int32_t row, int32_t col, char splitChar) const;
  Engine::Colour GetColorData(int32_t row, int32_t col) const;
  // Throws ArgumentError when the cell names no member.
  template <class Enumeration>
  void GetEnumData(int32_t row, int32_t col, Enumeration& result) const {
    result = static_cast<Enumeration>(GetMember(row, col, Engine::EnumOf<Enumeration>()));
  }

 private:
  struct RowCells {
    size_t first, count;  // in m_cells
  };

  void AddLine(std::string_view line);
  bool CheckCSV() const;
  std::optional<std::string> ToText() const;
  int64_t GetMember(int32_t row, int32_t col, const Engine::EnumInfo& enumeration) const;

  static bool NoSame(std::span<const std::string> names);
  static eTypes String2Type(std::string_view text);
  static std::string_view Type2String(eTypes type);
  static bool IsEmptyOrSpace(std::string_view text);

  std::vector<RowCells> m_dt;
  std::vector<std::string_view> m_cells;
  std::deque<std::string> m_texts;  // what the cells look into: loaded texts and those of SetData
  std::vector<std::string> m_strArrCName;
  std::vector<std::string> m_strArrEName;
  std::vector<eTypes> m_IndexType;
};

}  // namespace MavoGame
