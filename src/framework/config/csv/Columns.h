#pragma once

#include "framework/config/Members.h"
#include "framework/config/csv/RecordLayout.h"

namespace MavoGame {

template <class Field>
void ReadCellAt(std::string_view text, const CellRule& rule, void* field) {
  ReadCell(text, rule, *static_cast<Field*>(field));
}
template <class Field>
std::string WriteCellAt(const void* field, const CellRule& rule) {
  return WriteCell(*static_cast<const Field*>(field), rule);
}

// The one list of a record's columns. Loading, saving and the fields that scripts see all come from it:
//
//   void SoundCsvData::Describe(Engine::TypeInfo<SoundCsvData>& type) {
//     using R = SoundCsvData;
//     Columns(type).Read<&R::csvId, &R::type, &R::ResourceID, &R::Loop>(0).Note<&R::describe>(4).Also<&R::Clone>();
//   }
//
// A field's type chooses how its cell is read (Cells.h). Columns are read in the order of the list.
template <class Record>
class Columns {
 public:
  explicit Columns(Engine::TypeInfo<Record>& type) : m_type(type) { type.template Constructor<>(); }

  // Fields of consecutive columns.
  template <auto... Members>
  Columns& Read(int32_t firstColumn, const CellRule& rule = {}) {
    (Add(Members, firstColumn++, rule, true), ...);
    return Also<Members...>();
  }
  // Saved like those of Read, but not read: a designer's note, or a field that ReadBy fills.
  template <auto... Members>
  Columns& Note(int32_t firstColumn) {
    (Add(Members, firstColumn++, {}, false), ...);
    return Also<Members...>();
  }
  // A column without a field, which is saved as a fixed text.
  Columns& Label(int32_t column, std::string_view text) {
    Storage().AddLabel(column, text);
    return *this;
  }
  // A list of numbers with one column for each element.
  template <auto Member>
  Columns& Elements(int32_t firstColumn, int8_t count) {
    for (int8_t element = 0; element < count; ++element) Add(Member, firstColumn + element, {.element = element}, true);
    return Also<Member>();
  }
  // A point on the ground in two columns: x and y of a Vector2, x and z of a Vector3.
  template <auto Member>
  Columns& Ground(int32_t firstColumn, const CellRule& rule = {}) {
    const std::ptrdiff_t first = OffsetOf(Member);
    const std::ptrdiff_t last = first + sizeof(std::declval<Record>().*Member) - sizeof(float);
    Storage().Add({firstColumn, first, &ReadCellAt<float>, &WriteCellAt<float>, rule});
    Storage().Add({firstColumn + 1, last, &ReadCellAt<float>, &WriteCellAt<float>, rule});
    return Also<Member>();
  }

  // For a column with a rule of its own: `void Parse(std::string_view, Record&)`, `std::string Print(const Record&)`.
  // They run after what the list has named before them.
  template <auto Parse>
  Columns& ReadBy(int32_t column) {
    const auto read = [](std::string_view text, const CellRule&, void* record) {
      Parse(text, *static_cast<Record*>(record));
    };
    Storage().Add({column, 0, read, nullptr, {}});
    return *this;
  }
  template <auto Print>
  Columns& SaveBy(int32_t column) {
    const auto write = [](const void* record, const CellRule&) { return Print(*static_cast<const Record*>(record)); };
    Storage().Add({column, 0, nullptr, write, {}});
    return *this;
  }
  // `void Derive(Record&)` fills fields from those read so far.
  template <auto Derive>
  Columns& Then() {
    const auto read = [](std::string_view, const CellRule&, void* record) { Derive(*static_cast<Record*>(record)); };
    Storage().Add({0, 0, read, nullptr, {}});
    return *this;
  }

  // Methods, and fields that none of the above has named.
  template <auto... Members>
  Columns& Also() {
    DescribeMembers<Members...>(m_type);
    return *this;
  }

  static const RecordLayout& Layout() {
    Engine::ClassOf<Record>();  // runs the description, once
    return Storage();
  }

 private:
  static RecordLayout& Storage() {
    static RecordLayout layout;
    return layout;
  }

  template <class Field>
  static std::ptrdiff_t OffsetOf(Field Record::*member) {
    return std::bit_cast<std::ptrdiff_t>(member);
  }

  template <class Field>
  static void Add(Field Record::*member, int32_t index, const CellRule& rule, bool isRead) {
    RecordLayout::Column column{index, OffsetOf(member), isRead ? &ReadCellAt<Field> : nullptr, nullptr, rule};
    // Some types of field occur only in tables that are never saved.
    if constexpr (requires(const Field& field) { WriteCell(field, rule); }) column.write = &WriteCellAt<Field>;
    Storage().Add(column);
  }

  Engine::TypeInfo<Record>& m_type;
};

}  // namespace MavoGame
