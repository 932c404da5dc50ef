/*
 * Checks the table of buff types against what is built on it: the classes the factory makes, the
 * rows of the documentation page and the numbers that give no buff. BuffTypes.inc is included
 * twice with a different BUFF macro each time, so a new entry is covered without a change here.
 * The registry is a single shared instance, which the fixture and one test bind to RowBuff.
 */
#include <gmock/gmock.h>

#include <set>

#include "cardbattle/buffs/BuffBattle.h"
#include "engine/device/Files.h"
#include "engine/values/Error.h"
#include "engine/values/Text.h"
#include "support/Repository.h"

namespace {

struct RowBuff : Buff {
  // The defaults let the fixture register the class without arguments, while a test can pass its
  // own.
  explicit RowBuff(const int* row = nullptr, bool ends_with_giver = false) : row(row) {
    removed_when_giver_died = ends_with_giver;
  }
  const int* row;
};

struct Registry : BuffBattle {
  TestKind<RowBuff> kinds{{EnumBSMBuffType::SpeedUpSkill}};
};

}  // namespace

TEST_F(Registry, EveryTypeWithAClassGivesABuff) {
  struct Type {
    int32_t id;
    std::string_view name, class_name;
  };
  const Type types[] = {
#define BUFF(id, name, class_name) {id, #name, #class_name},
#include "cardbattle/buffs/core/BuffTypes.inc"
#undef BUFF
  };
  for (const Type& type : types) {
    const Buff* buff = BSMBuffFactory::GetBuffByEffectId(type.id, battle.get());
    // A type without a class has an empty third macro argument, which becomes an empty string, and
    // the factory must then return null.
    EXPECT_EQ(buff != nullptr, !type.class_name.empty()) << type.id << " " << type.name;
  }
}

// A row of docs/buffs.md begins with "| 22 | SpeedUpSkill | ".
TEST(BuffPage, DescribesEachTypeOnce) {
  // Each row found takes one entry out, so a second row for the same type finds none and fails.
  std::multiset<std::string> types = {
#define BUFF(id, name, class_name) #id " | " #name,
#include "cardbattle/buffs/core/BuffTypes.inc"
#undef BUFF
  };
  const std::string page = Engine::Files::ReadText(InRepository("docs/buffs.md"));
  for (const std::string_view line : Engine::Split(page, "\n")) {
    if (!line.starts_with("| ") || !isdigit(line[2])) continue;
    // Cuts from behind the first bar to the last " | ", so "| 22 | SpeedUpSkill | text |" gives
    // "22 | SpeedUpSkill". A description must not contain " | " itself.
    const std::string type(line.substr(2, line.rfind(" | ") - 2));
    const auto known = types.find(type);
    EXPECT_NE(known, types.end()) << type;
    if (known != types.end()) types.erase(known);
  }
  // What is left over are types that have no row.
  EXPECT_THAT(types, testing::IsEmpty());
}

TEST_F(Registry, AnIdGivesItsClassMadeWithItsArguments) {
  static constexpr int kRow = 1;
  BuffRegistry& registry = BuffRegistry::Instance();
  registry.Add<RowBuff>(EnumBSMBuffType::SpeedUpSkill, &kRow, true);
  const auto* buff =
      static_cast<RowBuff*>(BSMBuffFactory::GetBuffByEffectId(EnumBSMBuffType::SpeedUpSkill, battle.get()));
  EXPECT_EQ(buff->row, &kRow);
  EXPECT_TRUE(buff->removed_when_giver_died);
  EXPECT_EQ(buff->mLogicBattleManager, battle.get());
  // The factory sets the battle but not the id; that is up to whoever asked for the buff.
  EXPECT_EQ(buff->effect_id, 0);
  EXPECT_EQ(registry.Find(22)->name, "SpeedUpSkill");
  // Binding another class changes what is made, while both names still come from the table.
  EXPECT_EQ(registry.Find(22)->class_name, "BSMBuffSpeedUpSkill");
}

TEST_F(Registry, SomeNumbersGiveNoBuff) {
  for (const int32_t id : {0, 1, 101, 999, 1011, 9902, 9903, 9904}) {
    EXPECT_EQ(BSMBuffFactory::GetBuffByEffectId(id, battle.get()), nullptr) << id;
    EXPECT_THROW(BuffRegistry::Instance().Add<Buff>(id), Engine::ArgumentError) << id;
  }
}

TEST_F(Registry, AnIconIsLentByOneBuffForGood) {
  Buff* slot = nullptr;
  Buff* fake = BSMBuffFactory::GetFakeBuff(slot, EnumBSMBuffType::SpeedUpSkill, battle.get());
  EXPECT_EQ(fake->effect_id, 22);
  EXPECT_TRUE(fake->show_icon);
  // The first call fills the slot. A later call returns the same buff, even for another type.
  EXPECT_EQ(BSMBuffFactory::GetFakeBuff(slot, EnumBSMBuffType::Blind, battle.get()), fake);
}
