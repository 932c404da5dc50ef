/*
 * Feeds battles from a folder on disk. The constructor parses the table file into records,
 * reshapes the titan rows, and then registers one object for tables and one for texts with the
 * simulation, which reloads its configuration through them. Only then are the loaded texts checked
 * for faults. The registration is shared by the whole program, so destroying one BattleFiles also
 * unplugs whatever another has registered.
 */
#include "cardbattle/sim/data/BattleFiles.h"

#include "cardbattle/sim/BattleHost.h"
#include "cardbattle/sim/BattleTables.h"
#include "cardbattle/sim/data/BattleConfig.h"
#include "cardbattle/sim/data/MisspeltMembers.h"
#include "cardbattle/sim/data/SkillShow.h"
#include "engine/device/ContentMistakes.h"
#include "engine/device/Files.h"
#include "engine/values/Error.h"
#include "engine/values/Fields.h"
#include "engine/values/RecordJson.h"

using Engine::DescribeFields;
using Engine::Dictionary;
using Engine::TypeInfo;

namespace {

// A row of "game_titan_cobra" with the names that the static tables give its fields.
struct TitanRow {
  struct Numbers {
    int32_t a3 = 0, a29 = 0, a30 = -1;

    static void Describe(TypeInfo<Numbers>& type) { DescribeFields<&Numbers::a3, &Numbers::a29, &Numbers::a30>(type); }
  };
  struct Skills {
    std::vector<int32_t> list;

    static void Describe(TypeInfo<Skills>& type) { DescribeFields<&Skills::list>(type); }
  };
  struct Sequence {
    std::vector<int32_t> a, d;

    static void Describe(TypeInfo<Sequence>& type) { DescribeFields<&Sequence::a, &Sequence::d>(type); }
  };
  int32_t id = 0;
  Numbers a;
  int32_t melee = 0;
  std::vector<Skills> s;
  Sequence initial_sequence;
  std::vector<int32_t> cooldown_init, cooldown;

  // The braces fill BattleTitan by position, so their order must follow its fields. The empty
  // braces stand for the skills, which the loop adds because each list is wrapped in a record of
  // its own.
  BattleTitan ForBattles() const {
    BattleTitan titan{a.a3, a.a29, a.a30, melee, cooldown_init, cooldown, {}, initial_sequence.a, initial_sequence.d};
    for (const Skills& skills : s) titan.skills.push_back(skills.list);
    return titan;
  }

  static void Describe(TypeInfo<TitanRow>& type) {
    using R = TitanRow;
    DescribeFields<&R::id, &R::a, &R::melee, &R::s, &R::initial_sequence, &R::cooldown_init, &R::cooldown>(type);
  }
};

struct TitanTable {
  std::vector<TitanRow> list;

  static void Describe(TypeInfo<TitanTable>& type) { DescribeFields<&TitanTable::list>(type); }
};

// The whole table file as one record. The field names are the keys of the JSON text, so renaming
// one here cuts it off from its table.
struct TableFile {
  Dictionary<int32_t, GameMaxHero> game_max_hero;
  std::vector<int32_t> game_basic_cobra;
  Dictionary<int32_t, SkillEffectCobra> game_skill_effect_cobra;
  Dictionary<int32_t, CardSkillCobra> game_card_skill_cobra;
  BattleConstCobra game_battle_const_cobra;
  TitanTable game_titan_cobra;

  static void Describe(TypeInfo<TableFile>& type) {
    using R = TableFile;
    DescribeFields<&R::game_max_hero, &R::game_basic_cobra, &R::game_skill_effect_cobra, &R::game_card_skill_cobra,
                   &R::game_battle_const_cobra, &R::game_titan_cobra>(type);
  }
};

// Errors in the format get the path put in front, since the parser sees only the text and cannot
// name the file.
TableFile ReadTables(const std::string& path) {
  const std::string text = Engine::Files::ReadText(path);
  try {
    auto tables = Engine::FromJson<TableFile>(text);
    // A misspelt member only causes a warning, and the tables are still used.
    for (const std::string& mistake : FindMisspeltMembers(text, Engine::TypeOf<TableFile>())) {
      Engine::WarnOfMistake(path + ": " + mistake);
    }
    return tables;
  } catch (const Engine::FormatError& error) {
    throw Engine::FormatError(path + ": " + error.Message());
  }
}

}  // namespace

class BattleFiles::Tables : public BattleTables {
 public:
  explicit Tables(const std::string& path) : m_file(ReadTables(path)) {
    // The titans are converted once, up front, because GetTitanByID hands out pointers and so
    // needs finished objects that stay in place.
    for (const TitanRow& row : m_file.game_titan_cobra.list) m_titans.Set(row.id, row.ForBattles());
  }

  const GameMaxHero* GetMaxHeroByID(int32_t id) const override { return m_file.game_max_hero.Find(id); }
  const BattleTitan* GetTitanByID(int32_t id) const override { return m_titans.Find(id); }
  const CardSkillCobra* GetCardSkillCobraByID(int32_t id) const override {
    return m_file.game_card_skill_cobra.Find(id);
  }
  const SkillEffectCobra* GetSkillEffectCobraByID(int32_t id) const override {
    return m_file.game_skill_effect_cobra.Find(id);
  }
  // This pointer and the next lead into m_file, so they are valid only as long as this object
  // lives.
  const std::vector<int32_t>* GetBasicCobra() const override { return &m_file.game_basic_cobra; }
  const BattleConstCobra* GetBattleConstCobra() const override { return &m_file.game_battle_const_cobra; }

 private:
  const TableFile m_file;
  Dictionary<int32_t, BattleTitan> m_titans;
};

class BattleFiles::Texts : public BattleHost {
 public:
  explicit Texts(std::string folder) : m_folder(std::move(folder)) {}

  // A text that does not exist is an answer, nullopt, and not an error. The file is read again at
  // every call, since only the folder is remembered.
  std::optional<std::string> ReadText(std::string_view name) override {
    const std::string path = Engine::Files::PathInside(m_folder, std::string(name) + ".txt");
    if (!Engine::Files::Exists(path)) return std::nullopt;
    return Engine::Files::ReadText(path);
  }

 private:
  const std::string m_folder;
};

// The tables are read before anything is registered, so a failure here leaves the registration as
// it was.
BattleFiles::BattleFiles(std::string content) : m_tables(std::make_unique<Tables>(content + "/battle/tables.json")) {
  const std::string folder = content + "/resources/UI/Scene/RpgBattle";
  m_texts = std::make_unique<Texts>(folder);
  // A constructor that throws gets no call of its destructor, so the catch block has to unplug the
  // two objects itself before the members are destroyed.
  try {
    PlugIn(m_tables.get(), m_texts.get());
    auto fault = RPGBattleConfig::FindFault();
    // The second check runs only if the first found nothing, so the exception names one fault at a
    // time.
    if (!fault) fault = RPGBattleSkillShowModel::FindFault();
    if (fault) throw Engine::FormatError(folder + "/" + *fault);
  } catch (...) {
    PlugIn(nullptr, nullptr);
    throw;
  }
}

// Unplugging comes first: the members are destroyed after this body, and the simulation would
// otherwise keep pointers to dead objects.
BattleFiles::~BattleFiles() {
  PlugIn(nullptr, nullptr);
}

// The reloads must follow both registrations, so that they work with the new sources and not the
// previous ones. The same holds when null is passed to unplug.
void BattleFiles::PlugIn(Tables* tables, Texts* texts) {
  BattleTables::PlugIn(tables);
  BattleHost::PlugIn(texts);
  RPGBattleConfig::ReloadConfig();
  RPGBattleSkillShowModel::ReloadData();
}
