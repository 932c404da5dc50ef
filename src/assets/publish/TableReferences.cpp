/*
 * Reads the tables of a folder and its resource list, and collects a text for each row or cell
 * that breaks a rule. Search loads everything in its constructor; Run then goes through the
 * checks, most of which are driven by the constant lists at the top. The checks of single columns
 * share ForEachRow, which passes over missing tables and rows that are too short. Numbers that
 * name rows end in CheckNumber, which looks them up among the keys that KeysOf collects once for
 * each target. The findings come in the order of the checks, not of the files.
 */
#include "assets/publish/TableReferences.h"

#include <algorithm>
#include <map>
#include <set>

#include "assets/publish/DesignerTable.h"
#include "engine/device/Files.h"
#include "engine/values/Format.h"
#include "engine/values/Numbers.h"
#include "engine/values/Text.h"

namespace Assets {
namespace {

// The resource list stands among the tables under this name, though its file lies beside their
// folder, so that a reference can point at it as at a table.
constexpr std::string_view kResources = "resources";

// Tables whose rows are numbered anew for each stage: the first column has the stage, the second one the number.
constexpr std::string_view kTablesOfStages[] = {"CsvGameEventCfg", "CsvMonsterSpawnerCfg", "CsvMapAreaCfg"};

// A column whose cells name rows of another table. Columns count from 0, since the game reads them by position.
struct Reference {
  std::string_view table;
  size_t column;
  // Either a table's name or kResources. With a kind set, the column has to be at least 1, since
  // the kind is read from the cell before it.
  std::string_view target;
  // Only in rows that have this kind in the column before. Such a cell has further parameters behind the number.
  int32_t kind = 0;
};

// One column can stand here several times with different kinds: an event of kind 1 is looked up
// among the spawners, one of kind 2 among the timelines. A kind without an entry, such as 3, isn't
// looked up.
constexpr Reference kReferences[] = {
    {"CsvGameShotCfg", 4, "CsvGameEventCfg"},
    {"CsvGameShotCfg", 5, "CsvGameEventCfg"},
    {"CsvGameEventCfg", 3, "CsvMonsterSpawnerCfg", 1},
    {"CsvGameEventCfg", 3, "CsvTimelineCfg", 2},
    {"CsvGameEventCfg", 3, "CsvMapAreaCfg", 4},
    {"CsvMonsterSpawnerCfg", 2, "CsvMonsterCfg"},
    {"CsvMapMonCfg", 2, "CsvMonsterCfg"},
    {"CsvMonsterCfg", 5, "CsvMonsterAICfg"},
    {"CsvMonsterCfg", 7, kResources},
    {"CsvMonsterCfg", 10, "CsvSkillCfg"},
    {"CsvMonsterCfg", 18, "CsvSkillCfg"},
    {"CsvMonsterCfg", 28, "CsvSkillCfg"},
    {"CsvPlayerInitSkillCfg", 0, "CsvPlayerCfg"},
    {"CsvPlayerInitSkillCfg", 1, "CsvSkillCfg"},
    {"CsvSkillCfg", 4, "CsvSkillShowCfg"},
    {"CsvSkillCfg", 26, "CsvSkillDataCfg"},
    {"CsvSkillDataCfg", 13, "CsvStdImpactCfg"},
    {"CsvSkillDataCfg", 15, "CsvStdImpactCfg"},
    {"CsvSkillDataCfg", 17, "CsvStdImpactCfg"},
    {"CsvSkillDataCfg", 19, "CsvStdImpactCfg"},
    {"CsvSkillDataCfg", 21, "CsvStdImpactCfg"},
    {"CsvSkillDataCfg", 23, "CsvStdImpactCfg"},
    {"CsvMapCfg", 1, "CsvSceneCfg"},
    {"CsvSceneCfg", 1, kResources},
    {"CsvTimelineCfg", 1, kResources},
    {"CsvTimelineCfg", 12, "CsvChatCfg"},
    {"CsvChatCfg", 13, kResources},
    {"CsvEffectCfg", 1, kResources},
    {"CsvSoundCfg", 2, kResources},
};

// A column whose cells have one of a few numbers.
struct Choice {
  std::string_view table;
  size_t column;
  std::vector<int32_t> numbers;
};

// The vectors inside keep this list from being constexpr like the others, so it is built at the
// first call.
const std::vector<Choice>& Choices() {
  static const std::vector<Choice> kChoices = {
      {"CsvGameShotCfg", 2, {0, 1, 2, 3, 4, 5, 6, 7, 100}},
      {"CsvGameEventCfg", 2, {0, 1, 2, 3, 4, 30, 40, 50, 51}},
      {"CsvMonsterCfg", 3, {1, 2, 3, 4, 5, 6, 7}},
      {"CsvSkillCfg", 12, {1, 2, 3, 4}},
      {"CsvSkillCfg", 15, {1, 2, 3, 4, 5, 6}},
      {"CsvSkillCfg", 17, {1, 2, 3, 4, 5}},
      {"CsvSkillCfg", 34, {0, 1, 2, 3, 4, 5, 6}},
      {"CsvStdImpactCfg", 2, {1, 2, 3, 4, 5}},
  };
  return kChoices;
}

// How many monsters come, and how large an area is. With nobody and nothing, the stage goes on at once or never.
constexpr struct {
  std::string_view table;
  size_t column;
} kPositive[] = {{"CsvMonsterSpawnerCfg", 6}, {"CsvMapAreaCfg", 5}, {"CsvMapAreaCfg", 6}};

// The lines of dialogue and the guides in a cutscene's events, such as "1:0|2:1".
constexpr std::string_view kCutsceneEvents = "CsvTimelineEventCfg";
constexpr size_t kCutsceneColumn = 3;

// Gives an empty name for a kind whose number isn't looked up; the caller then checks no more than
// the form of the pair.
std::string_view TargetOfCutsceneEvent(int32_t kind) {
  return kind == 2 || kind == 12 ? "CsvChatCfg" : kind == 5 || kind == 7 ? "CsvGuideCfg" : std::string_view();
}

// Good for a single Run, which moves the findings out.
class Search {
 public:
  // A table is named by its file up to the last dot, so "CsvMapCfg.csv" is found as "CsvMapCfg",
  // the form that the lists above use.
  explicit Search(std::string folder) : m_folder(std::move(folder)) {
    for (const std::string& file : Engine::Files::ListFiles(m_folder + "/tables")) {
      m_tables.emplace(file.substr(0, file.rfind('.')), DesignerTable(m_folder + "/tables/" + file));
    }
    m_tables.emplace(kResources, DesignerTable(m_folder + "/resources.csv"));
  }

  std::vector<std::string> Run() {
    CheckEnds();
    for (const auto& [name, table] : m_tables) CheckLengths(table);
    for (const std::string_view table : kTablesOfStages) CheckRepetitions(table, 2);
    CheckRepetitions(kResources, 1);
    for (const Choice& choice : Choices()) CheckChoice(choice);
    for (const auto& [table, column] : kPositive) CheckPositive(table, column);
    for (const Reference& reference : kReferences) CheckReference(reference);
    CheckCutscenes();
    return std::move(m_found);
  }

 private:
  using Row = DesignerTable::Row;

  void Add(const std::string& place, const std::string& reason) { m_found.push_back(place + ": " + reason); }

  // Calls back with each row that has the column.
  template <class Check>
  void ForEachRow(std::string_view table, size_t column, const Check& check) {
    const auto found = m_tables.find(table);
    // The columns of a missing table raise nothing. References to it still do, since KeysOf then
    // has no keys for it.
    if (found == m_tables.end()) return;
    const std::vector<Row>& rows = found->second.Rows();
    for (size_t row = 0; row < rows.size(); ++row) {
      if (rows[row].cells.size() > column) check(rows[row], found->second.PlaceOfCell(row, column));
    }
  }

  static bool IsOfStage(std::string_view table) {
    return std::ranges::find(kTablesOfStages, table) != std::end(kTablesOfStages);
  }

  // The game reads " 7" and "07" as the number 7.
  static std::string NumberIn(const std::string& cell) {
    const auto number = Engine::ReadInt32(cell);
    // Text that isn't a number stays as it is, so such keys can be compared, too.
    return number ? std::to_string(*number) : cell;
  }

  // "2, 101" in a table of stages, else "101".
  static std::string KeyOf(const Row& row, size_t columns) {
    std::string key = NumberIn(row.cells[0]);
    // A row with a single cell gets the short key even in a table of stages, so no lookup with a
    // stage finds it.
    if (columns > 1 && row.cells.size() > 1) key += ", " + NumberIn(row.cells[1]);
    return key;
  }

  // The keys are collected at the first question for a table and then kept. Adding further tables
  // to the map doesn't move the set, so the returned reference stays valid.
  const std::set<std::string>& KeysOf(std::string_view table) {
    const auto [keys, isNew] = m_keys.try_emplace(table);
    if (isNew) {
      ForEachRow(table, 0, [&](const Row& row, const std::string&) {
        keys->second.insert(KeyOf(row, IsOfStage(table) ? 2 : 1));
      });
    }
    return keys->second;
  }

  void CheckEnds() {
    for (const auto& [name, table] : m_tables) {
      if (const auto line = table.LineBehindEnd()) {
        Add(table.PlaceOfLine(*line), "this row isn't read, because the table ends at the empty line before it");
      }
    }
  }

  // A decimal comma makes two cells of one, and moves all behind it.
  void CheckLengths(const DesignerTable& table) {
    for (size_t row = 0; row < table.Rows().size(); ++row) {
      const size_t cells = table.Rows()[row].cells.size();
      // Rows that are too short count as well. The checks of columns pass over a row that lacks
      // their column, so it has to be reported here.
      if (cells == table.ColumnCount()) continue;
      Add(table.PlaceOfRow(row),
          Engine::Format("the row has {0} cells, the table {1} columns", cells, table.ColumnCount()));
    }
  }

  void CheckRepetitions(std::string_view table, size_t columns) {
    std::set<std::string> keys;
    // Asking for the last column of the key leaves out rows without a full key. The first row of a
    // key passes, and each later one is reported.
    ForEachRow(table, columns - 1, [&](const Row& row, const std::string& place) {
      const std::string key = KeyOf(row, columns);
      if (!keys.insert(key).second) Add(place, "the key " + key + " is repeated");
    });
  }

  void CheckChoice(const Choice& choice) {
    ForEachRow(choice.table, choice.column, [&](const Row& row, const std::string& place) {
      const auto number = Engine::ReadInt32(row.cells[choice.column]);
      // A cell that can't be read as an integer passes; a number outside the list is reported.
      if (number && std::ranges::find(choice.numbers, *number) == choice.numbers.end()) {
        Add(place, Engine::Format("{0} has no meaning here", *number));
      }
    });
  }

  void CheckPositive(std::string_view table, size_t column) {
    ForEachRow(table, column, [&](const Row& row, const std::string& place) {
      const auto number = Engine::ReadFloat(row.cells[column]);
      // 0 and -1 are reported, 0.5 isn't, and neither is a cell that can't be read as a number.
      if (number && *number <= 0) Add(place, Engine::Format("{0} is not above 0", row.cells[column]));
    });
  }

  void CheckReference(const Reference& reference) {
    ForEachRow(reference.table, reference.column, [&](const Row& row, const std::string& place) {
      const std::string& cell = row.cells[reference.column];
      if (reference.kind != 0) {
        // A kind that can't be read is an empty optional, which equals no number, so the row is
        // passed over.
        if (Engine::ReadInt32(row.cells[reference.column - 1]) != reference.kind) return;
        // In a row of stage 2 with kind 1, the cell "7|3" gives 7, and "2, 7" is looked for among
        // the spawners. The 3 is a further parameter and isn't checked.
        const std::string_view number = Engine::Split(cell, "|")[0];
        // Text has to be caught here, because CheckNumber would take it for 0 and so for no
        // reference.
        if (!Engine::ReadInt32(number)) return Add(place, Engine::Format("\"{0}\" is not an integer", number));
        return CheckNumber(number, row, reference.target, place);
      }
      // "101;102|103" holds three numbers, and each is looked up by itself.
      for (const std::string_view part : Engine::Split(cell, "|")) {
        for (const std::string_view number : Engine::Split(part, ";"))
          CheckNumber(number, row, reference.target, place);
      }
    });
  }

  void CheckCutscenes() {
    ForEachRow(kCutsceneEvents, kCutsceneColumn, [&](const Row& row, const std::string& place) {
      // "1:0|2:1" holds two events. Kind 1 has no target, so its 0 only has to be a number; kind 2
      // asks for row 1 of CsvChatCfg.
      for (const std::string_view event : Engine::Split(row.cells[kCutsceneColumn], "|")) {
        const std::vector<std::string_view> pair = Engine::Split(event, ":");
        const auto kind = Engine::ReadInt32(pair[0]);
        // An event without text, such as a "|" at the end leaves behind, is no mistake.
        if (event.empty()) continue;
        if (pair.size() != 2 || !kind || !Engine::ReadInt32(pair[1])) {
          Add(place, Engine::Format("\"{0}\" is not a pair of numbers such as 2:1", event));
        } else if (const std::string_view target = TargetOfCutsceneEvent(*kind); !target.empty()) {
          CheckNumber(pair[1], row, target, place);
        }
      }
    });
  }

  // 0 and negative numbers stand for none.
  void CheckNumber(std::string_view text, const Row& row, std::string_view target, const std::string& place) {
    const int32_t number = Engine::ReadInt32(text).value_or(0);
    if (number <= 0) return;
    // For a target of stages, the first cell of the naming row is taken as the stage, so a table
    // that points at one needs the stage in its first column, too. Number 7 in a row of stage 2
    // becomes "2, 7", which has to match the form that KeyOf writes.
    const std::string key = (IsOfStage(target) ? NumberIn(row.cells[0]) + ", " : "") + std::to_string(number);
    if (!KeysOf(target).contains(key)) Add(place, Engine::Format("{0} has no row {1}", target, key));
  }

  const std::string m_folder;
  // The transparent comparison allows a lookup by string_view without making a string.
  std::map<std::string, DesignerTable, std::less<>> m_tables;
  // The names are views, so they have to come from the constants above, which outlive the search.
  std::map<std::string_view, std::set<std::string>> m_keys;
  std::vector<std::string> m_found;
};

}  // namespace

std::vector<std::string> FindSuspectRows(const std::string& folder) {
  return Search(folder).Run();
}

}  // namespace Assets
