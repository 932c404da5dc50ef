/*
 * Puts a native class through the script engine from registration to the closing of the state.
 * Depot describes its members under script names, is added to the registry before the state is
 * made, and is then used from short chunks whose first result Run turns into text. The other tests
 * read the list of exported members and count native calls through a global listener.
 */
#include <map>

#include "engine/script/ScriptFixture.h"
#include "engine/values/Callback.h"
#include "engine/values/TypeInfo.h"

using namespace Engine;

struct Depot {
  std::vector<std::string> m_goods{"corn", "wood"};
  Callback<int64_t(int64_t)> m_onCount;

  // Both functions are described as Add, so the kind of number picks one: 1 gives "whole" and 1.0
  // gives "part".
  static std::string AddWhole(int32_t) { return "whole"; }
  static std::string AddPart(float) { return "part"; }
  // A script passes the name alone; shelf and keeper come back as further results behind the bool,
  // here true, 7 and "corn's keeper".
  bool Find(std::string_view name, int32_t& shelf, std::string& keeper) const {
    shelf = 7;
    keeper = std::string(name) + "'s keeper";
    return true;
  }
  int64_t Count(int64_t count) const { return m_onCount(count); }
  void Burn() const { throw AccessDenied("the depot does not burn"); }

  static void Describe(TypeInfo<Depot>& type) {
    type.Field<&Depot::m_goods>("goods")
        .State<&Depot::m_onCount>("onCount")
        .Method<&Depot::AddWhole>("Add")
        .Method<&Depot::AddPart>("Add")
        .Method<&Depot::Find>("Find")
        .Method<&Depot::Count>("Count")
        .Method<&Depot::Burn>("Burn");
  }
};

// One object, from the first call of a script to the end of its state.
TEST_F(ScriptTest, AnObjectLivesWithTheScriptsThatKnowIt) {
  ClassRegistry::Instance().Add<Depot>();
  scripts = ScriptState::Make();
  const auto depot = std::make_shared<Depot>();
  scripts->SetGlobal("depot", Conversion<std::shared_ptr<Depot>>::To(depot));

  EXPECT_EQ(Run("return Depot.Add(1) .. ' ' .. Depot.Add(1.0)"), "whole part");
  EXPECT_EQ(Run("local found, shelf, keeper = depot:Find('corn') return tostring(found) .. shelf .. keeper"),
            "true7corn's keeper");
  EXPECT_EQ(Run("return depot.goods[0]"), "corn");
  // The number is 2^53 + 1, which a double cannot hold, so it comes back unchanged only if it
  // stays an integer on the whole way.
  EXPECT_EQ(Run("depot.onCount = function(count) return count end return depot:Count(9007199254740993)"),
            "9007199254740993");
  const std::string error = scripts->Load("return select(2, pcall(depot.Burn, depot))", "Fire")().Text();
  EXPECT_NE(error.find("the depot does not burn"), std::string::npos) << error;
  EXPECT_NE(error.find("stack traceback:"), std::string::npos) << error;

  std::string report;
  scripts->Close([&](const std::string& text) { report = text; });
  // The local pointer keeps the depot beyond the state, so its callback can still be asked: it is
  // dead and gives 0.
  EXPECT_TRUE(depot->m_onCount.IsDead());
  EXPECT_EQ(depot->m_onCount(3), 0);
  EXPECT_EQ(report, "function Test:1\n");
}

TEST_F(ScriptTest, EverythingExportedIsListed) {
  ClassRegistry::Instance().Add<Depot>();
  const std::string list = Run("return table.concat(Engine.ScriptState.ListMembers(), '\\n')");
  for (const char* line : {"Depot:Find(text, out int32, out text) -> bool\n", "Depot.goods: text[]\n",
                           "Depot.Add(int32) -> text\n", "Engine.Node : Engine.Object\n"}) {
    EXPECT_NE(list.find(line), std::string::npos) << line;
  }
}

TEST_F(ScriptTest, CallsCanBeCounted) {
  std::map<std::string, int> calls;
  SetCallListener([&](const ClassInfo& info, std::string_view member) {
    ++calls[std::string(info.FullName()) + "." + std::string(member)];
  });
  Run("local v = Engine.Vector2(3, 4) for i = 1, 5 do Engine.Vector2.Dot(v, v) end return v.length");
  // Taken off before the second script, so the length read there is not counted and its number
  // stays 1.
  SetCallListener({});
  Run("return Engine.Vector2(3, 4).length");
  EXPECT_EQ(calls, (std::map<std::string, int>{{"Engine.Vector2.Dot", 5}, {"Engine.Vector2.length", 1}}));
}
