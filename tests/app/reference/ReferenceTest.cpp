/*
 * Checks the reference of script members that is made from type descriptions and from comments in
 * the sources. Much of the code is a sample: Task, Errand and their helpers are commented and
 * described in many forms, and one test compares the text made of them word for word. The comments
 * and names of the sample are therefore test data, and a change there needs the same change in the
 * expected text. Other tests run the definitions as Lua, divide shared comments and search a
 * written reference.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <limits>

#include "app/SetUp.h"
#include "app/reference/Comments.h"
#include "app/reference/DefinitionFiles.h"
#include "app/reference/PlainText.h"
#include "engine/device/Application.h"
#include "engine/script/Listing.h"
#include "engine/script/ScriptState.h"
#include "engine/values/Callback.h"
#include "engine/values/Fields.h"
#include "engine/values/Flag.h"
#include "engine/values/Text.h"
#include "support/GameWorld.h"
#include "support/Repository.h"
#include "support/TemporaryFolder.h"

using Engine::TypeInfo;
using testing::HasSubstr;

namespace {

TEST(Reference, FindsTheSourceOfEveryMember) {
  SetUpGame();
  // Members that a table names are found by that name; app/reference/Descriptions.h shows the other forms.
  EXPECT_THAT(Reference::MakePages(InRepository("src")).missing, testing::IsEmpty());
}

TEST(Reference, NeedsSources) {
  const TemporaryFolder folder;
  EXPECT_THROW(Reference::MakePages(folder / ""), Engine::FormatError);
}

TEST(Reference, IsLuaForEditors) {
  SetUpGame();
  const auto scripts = Engine::ScriptState::Make();
  const auto files = Reference::DefinitionFiles(Reference::MakePages(InRepository("src")));
  EXPECT_GT(files.size(), 50u);
  for (const auto& [name, text] : files) EXPECT_EQ(scripts->Run(text, name), "") << name;
}

// ---- A class that is described in all the ways ----

enum class Pace { Slow, Fast = 5 };  // how somebody goes

int32_t Count(std::string_view /*text*/) {
  return 0;
}

// The base of all errands.
struct Task {
  virtual ~Task() = default;
  int32_t m_cost = 0;  // in gold
  // Ends it at once.
  void Stop() {}
  // Begins anew.
  virtual void Restart() {}
  static void Describe(TypeInfo<Task>& type) { type.Field<&Task::m_cost>("cost").Method<&Task::Stop>("Stop"); }
};

// Whose members have nothing to do with an errand.
struct Clerk {
  // Serves a guest.
  void Serve() {}
};

// A way to a shop
// and back:
//
//   Errand errand("bakery");
struct Errand : Task {
  explicit Errand(std::string_view shop) : m_shop(shop) {}

  // Without a comment of its own it is expected to show that of Task::Restart.
  void Restart() override {}
  // Where it leads.
  const std::string& Shop() const { return m_shop; }

  // Takes its description from the comment of the getter Shop, which returns it.
  std::string m_shop;
  std::vector<std::string> m_goods;  // what to buy,
                                     // in that order

  using Arrival = Engine::Callback<void(int32_t minutes)>;
  // Sets out. `end` is called
  // at home: see Errand::Stop.
  bool Go(float delay, const Arrival& end, Pace pace) { return delay > 0 && end && pace == Pace::Slow; }
  // The reference to number counts as a result, not as an argument: the expected text gives it as
  // a second value after the boolean.
  bool Find(std::string_view name, int32_t& number) const { return name.size() == static_cast<size_t>(number); }
  // Leaves the goods behind.
  void Drop() { m_goods.clear(); }
  // Engine::Array is told as a list that counts from 1, while the vector m_goods counts from 0.
  static Engine::Array<int32_t> Prices() { return {}; }
  // doesn't end before "closed"
  static void Rest(float /*seconds*/) {}
  // Pays for all.
  static void Pay(std::string_view shop, int32_t gold) { Count(shop.substr(static_cast<size_t>(gold))); }
  // Pays what is left. The shop is held by a shared_ptr.
  static void Pay(std::string_view shop) { Count(shop); }

  // How long the way is, and how often it is walked.
  int32_t m_length = 0, m_times = 0;
  // For errands by night.
  int32_t m_lamps = 0;  // yyyy is their year

  static void Describe(TypeInfo<Errand>& type);
};

// Here the member is known but not its name in scripts, which stands only in the call in
// Errand::Describe. The two have to be brought together for goods and Drop to get their comments.
template <class Kind>
void DescribeGoods(TypeInfo<Kind>& type, std::string_view name, std::string_view end) {
  type.template Field<&Kind::m_goods>(name).template Method<&Kind::Drop>(end);
}

// The parameter is called like Clerk::Serve, but stands for whatever method the caller passes.
// Find must not get the comment of Clerk::Serve, so the expected text shows it without a
// description.
template <auto Serve, class Kind>
void DescribeMethod(TypeInfo<Kind>& type, std::string_view name) {
  type.template Method<Serve>(name);
}

void Errand::Describe(TypeInfo<Errand>& type) {
  using E = Errand;
  DescribeGoods(type.Base<Task>().Constructor<std::string_view>(), "goods", "Drop");
  Engine::DescribeFields<&E::m_shop, &E::m_length, &E::m_times, &E::m_lamps>(type);
  DescribeMethod<&E::Find>(type, "Find");
  // Defaults belong to the last parameters of the method before them: nullptr for end and 5 for
  // pace, told as nil and Pace.Fast, because Fast is 5. Pay exists twice, so Pick chooses each
  // overload by its signature.
  type.Method<&E::Go>("Go")
      .Defaults(nullptr, 5)
      .Method<&E::Rest>("Rest")
      .Defaults(std::numeric_limits<float>::infinity())
      // Looks away.
      .Extension<[](Errand&, const Engine::Flag& long_, int32_t until) { return long_ && until; }>("Wait")
      .Method<&E::Restart>("Restart")
      .Method<&E::Prices>("Prices")
      .Method<&Count>("Count")
      .Method<Engine::Pick<void(std::string_view, int32_t)>(&E::Pay)>("Pay")
      .Method<Engine::Pick<void(std::string_view)>(&E::Pay)>("Pay");
}

TEST(Reference, TellsWhatTheSourcesSay) {
  Engine::ClassRegistry::Instance().Add<Errand>();
  const Reference::Pages pages = Reference::MakePages(InRepository("tests/app/reference"));
  // Only this folder is searched, so members of other registered classes may be missing; those of
  // Errand must all be found.
  EXPECT_THAT(pages.missing, testing::Each(testing::Not(testing::StartsWith("Errand"))));

  const std::string text = Reference::PlainText(pages);
  const auto section = [&](std::string_view name) { return Engine::Join(Engine::FindInReference(text, name), "\n"); };
  // Some of it differs from the sources: end becomes end_, since it is a keyword in Lua, first
  // letters become capitals, full stops are added, and the sentence about the shared_ptr is left
  // out. The one comment for m_length and m_times is divided between them.
  EXPECT_EQ(section("errand"), R"(Errand : Task
    A way to a shop
    and back.
  Errand(shop: string)
  Errand.goods: Engine.List<string> (index from 0)
      What to buy,
      in that order.
  Errand.m_shop: string
      Where it leads.
  Errand.m_length: integer
      How long the way is.
  Errand.m_times: integer
      How often it is walked.
  Errand.m_lamps: integer
      For errands by night.
      yyyy is their year.
  Errand:Drop()
      Leaves the goods behind.
  Errand:Find(name: string) -> boolean, number: integer
  Errand:Go(delay: number, end_: fun(minutes: integer) = nil, pace: Pace = Pace.Fast) -> boolean
      Sets out. `end_` is called
      at home: see Errand.Stop.
  Errand:Restart()
      Begins anew.
  Errand:Wait(long_: boolean|number, until_: integer) -> boolean
      Looks away.
  Errand.Count(text: string) -> integer
  Errand.Pay(shop: string, gold: integer)
      Pays for all.
  Errand.Pay(shop: string)
      Pays what is left.
  Errand.Prices() -> integer[] (index from 1)
  Errand.Rest(number: number = math.huge)
      Doesn't end before "closed".)");
  EXPECT_EQ(section("pace"), R"(Pace
    How somebody goes.
  Pace.Slow = 0
  Pace.Fast = 5)");
  const std::string definitions = Reference::DefinitionFiles(pages).at("others.lua");
  // Cutting at the class keeps the search near Errand instead of the whole file. If the class is
  // absent, find gives npos and substr throws.
  EXPECT_THAT(definitions.substr(definitions.find("Errand : Task"), 2000), HasSubstr(R"(
--- Sets out. `end_` is called
--- at home: see Errand.Stop.
---@param delay number
---@param end_? fun(minutes: integer)
---@param pace? Pace|integer Pace.Fast by default
---@return boolean
function object:Go(delay, end_, pace) end
)"));
}

TEST(Reference, TellsVariablesWithOneCommentApart) {
  using Reference::PartOf;
  // Parts are counted from 0, so 2 is the third, and the line break within it becomes a space.
  EXPECT_EQ(PartOf("Its name; its place; and what\nit costs", 2, 3), "What it costs.");
  EXPECT_EQ(PartOf("The smallest and the largest", 1, 2), "The smallest and the largest. This is the second of two.");
  // Here the semicolon doesn't divide the comment: it stays whole and the position is added, as
  // for the one above without a semicolon.
  EXPECT_EQ(PartOf("What went wrong; empty after a success.", 0, 2),
            "What went wrong; empty after a success. This is the first of two.");
  EXPECT_EQ(PartOf("In seconds.", 1, 2), "In seconds.");
}

TEST(Reference, AnswersScripts) {
  GameWorld world;
  const std::string search = "return table.concat(Engine.ScriptState.ListMembers('%'), '|')";
  const auto ask = [&](std::string_view word) { return world.Run(Engine::Replace(search, "%", word)); };
  Engine::Application::current.dataPath = world.folder / "content";
  EXPECT_THAT(world.ErrorOf(Engine::Replace(search, "%", "desk")),
              HasSubstr("The build has not written the reference"));
  world.Write("content/reference/members.txt", R"(Office.Desk : Task
    Stands in a room.
  Office.Desk:Find(name: string)
      Looks in all
      drawers.
  Office.Desk.width: number
Room
  Room.Open(desk: Office.Desk)
)");
  // A class is found whatever the case of its letters, and comes with its members. The empty entry
  // at the end comes from the line break that ends the file.
  EXPECT_EQ(ask("room"), "Room|  Room.Open(desk: Office.Desk)|");
  EXPECT_EQ(ask("Office.Desk"), ask("desk"));
  EXPECT_THAT(ask("desk"), testing::EndsWith("|  Office.Desk.width: number"));
  // The words stand on two lines of the description and in other letters, and the answer is the
  // member with its whole comment.
  EXPECT_EQ(ask("all DRAWER"), "  Office.Desk:Find(name: string)|      Looks in all|      drawers.");
  EXPECT_EQ(ask("window"), "");
}

}  // namespace
