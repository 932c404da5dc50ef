/*
 * Checks how values, containers, functions and objects pass between Lua and C++, and which error a
 * script gets when they do not fit. The types at the top exist to be described to the registry,
 * and the BorderTest fixture registers them. Several tests are tables of chunks with the expected
 * result or error as text, while others hand a C++ object to Lua as a global and look at it from
 * both sides. Those run a chunk before they use `scripts`.
 */
#include <gmock/gmock.h>

#include "engine/scene/Routine.h"
#include "engine/scene/Scene.h"
#include "engine/script/ScriptFixture.h"
#include "engine/values/Listeners.h"
#include "engine/values/TypeInfo.h"
#include "support/World.h"

using namespace Engine;

// The numbers 0, 5 and 9 leave gaps, so a member's number cannot be mistaken for its position. One
// name is not ASCII and is looked up as Tone['高']. Numbers without a member, such as 77, are kept
// as they are.
enum class Tone { Low, High = 5, 高 = 9 };
// Spring shares the number 0 with Tone.Low and is accepted where a Tone is wanted. Autumn is 2,
// which no Tone has, so it is refused there; as a plain integer argument it passes.
enum class Season { Spring, Autumn = 2 };

// Contains a list of its own type, so a Lua table for it can be nested to any depth or even
// contain itself. The conversion has to end such a case with an error.
struct Item {
  int32_t count = 0;
  std::string name;
  std::vector<Item> parts = {};
  static void Describe(TypeInfo<Item>& type) {
    type.Constructor<>().Field<&Item::count>("count").Field<&Item::name>("name").Field<&Item::parts>("parts");
  }
};

// Everything that may cross the border, in one class.
class Desk {
 public:
  int32_t m_number = 7;
  // Holds 0 to 255. A script that assigns 300 gets an error, not the 44 that a plain C++
  // conversion would store.
  uint8_t m_small = 0;
  std::string m_text = "desk";
  Tone m_tone = Tone::Low;
  Item m_item;
  std::vector<int32_t> m_numbers{1, 2, 3};
  std::vector<Item> m_items{{1, "a"}, {2, "b"}};
  std::vector<std::vector<int32_t>> m_grid{{1}, {2}};
  // std::vector<bool> hands out proxies instead of references to its elements, so the binding
  // cannot treat it like the other lists.
  std::vector<bool> m_flags{true, false};
  Dictionary<std::string, int32_t> m_ages{{"Ann", 30}, {"Bob", 40}};
  Listeners<int32_t> m_onRing;
  Callback<int32_t(int32_t)> m_double;
  // One value for the whole class: scripts read and set it on Desk itself, and it keeps its value
  // after a chunk ends.
  static inline int32_t s_made = 0;

  // This and the five functions below are all registered as "Kind". Each returns the name of what
  // it takes, so the result shows which overload was chosen: 1 gives "int", 1.0 gives "float" and
  // '1' gives "text".
  static std::string Kind(int64_t) { return "int"; }
  static std::string KindOfDouble(double) { return "float"; }
  static std::string KindOfText(std::string_view) { return "text"; }
  static std::string KindOfTone(Tone) { return "tone"; }
  static std::string KindOfTable(ScriptTable) { return "table"; }
  static std::string KindOfClass(const ClassInfo* info) { return std::string(info->FullName()); }

  int32_t Read() const { return m_number; }
  // Returns 4 and writes m_number, 7 by default, so that result and out value can be told apart. A
  // script gets them in that order, "4 7".
  int32_t ReadInto(int32_t& value) const {
    value = m_number;
    return 4;
  }
  // Leaves `age` untouched when the name is missing. The pointer becomes the bool result, so Lua
  // gets true and 40 for Bob, and false for Eve.
  bool Find(std::string_view name, int32_t& age) const {
    const int32_t* found = m_ages.Find(name);
    if (found) age = *found;
    return found;
  }
  // Takes a Lua table as well as a list that belongs to a Desk; both arrive as the same vector
  // type.
  static int32_t Sum(const std::vector<int32_t>& numbers) {
    int32_t sum = 0;
    for (const int32_t number : numbers) sum += number;
    return sum;
  }
  // Both parameters are references that can be changed, so what is added here has to appear in the
  // caller's own tables. `lines` comes in with its old contents: {'old'} ends as 'old', 'new'.
  static void Fill(std::vector<std::string>& lines, Dictionary<std::string, bool>& seen) {
    lines.push_back("new");
    seen.Set("new", true);
  }
  // Works on bytes and not on text up to a zero: 'a\0b' has to come back as 'b\0a' with all three
  // bytes.
  static Bytes Reverse(const Bytes& bytes) { return {bytes.rbegin(), bytes.rend()}; }
  // Follows only the first part at each level. Forty tables around one named 'z' give forty times
  // ":0 " and then "z:0", which is 123 characters and shows that such a depth still passes.
  static std::string Describe(const Item& item) {
    return item.name + ":" + std::to_string(item.count) + (item.parts.empty() ? "" : " " + Describe(item.parts[0]));
  }
  // Shows the order in which a Lua table's entries arrive: in the test the numeric keys 1 and 2.5
  // come before the names a and b. A space follows each entry, the last one too.
  static std::string Keys(const Table& table) {
    std::string text;
    for (const auto& entry : table.Items()) text += entry.key + "=" + entry.value.Text() + " ";
    return text;
  }
  static Tone Next(Tone tone) { return tone == Tone::Low ? Tone::High : Tone::Low; }
  static Array<int32_t> Three() { return {1, 2, 3}; }
  // This is 2^53 + 1, which a double cannot hold. It comes out unchanged only if it stays an
  // integer all the way.
  static int64_t Big() { return 9007199254740993; }
  static void Fail() { throw FormatError("bad shape"); }
  // Sends the callback's first result back in as its next argument, so values cross in both
  // directions twice. Doubling 3 gives 6, then 12.
  static int32_t Twice(const Callback<int32_t(int32_t)>& callback) { return callback(callback(3)); }
  static bool IsSame(const ScriptFunction& a, const ScriptFunction& b) { return a == b; }
  static int32_t Area(int32_t width, int32_t height) { return width * height; }

  // Changes the item only when both arguments are there: {1, 2} sets the count to 3, while nil in
  // place of the numbers leaves a count of 5 alone. Without an item the result is empty and Lua
  // gets nil.
  static std::optional<Item> Pack(std::optional<std::vector<int32_t>> numbers, std::optional<Item> item) {
    if (numbers && item) item->count = Sum(*numbers);
    return item;
  }

  static void Describe(TypeInfo<Desk>& type) {
    // ReadOnly applies to the field just before it, so of these only `text` refuses to be set.
    type.Constructor<>()
        .Field<&Desk::m_number>("number")
        .Field<&Desk::m_tone>("tone")
        .Field<&Desk::m_small>("small")
        .Field<&Desk::m_text>("text")
        .ReadOnly()
        .Field<&Desk::m_item>("item")
        .Field<&Desk::m_numbers>("numbers")
        .Field<&Desk::m_items>("items")
        .Field<&Desk::m_grid>("grid")
        .Field<&Desk::m_flags>("flags")
        .Field<&Desk::m_ages>("ages")
        .State<&Desk::m_onRing>("onRing")
        .State<&Desk::m_double>("double")
        .Field<&Desk::s_made>("made");
    type.Method<&Desk::Kind>("Kind")
        .Method<&Desk::KindOfDouble>("Kind")
        .Method<&Desk::KindOfText>("Kind")
        .Method<&Desk::KindOfTone>("Kind")
        .Method<&Desk::KindOfTable>("Kind")
        .Method<&Desk::KindOfClass>("Kind");
    // Read is registered twice. A call without arguments takes the first form; a value in the
    // place of the out parameter, even nil, selects ReadInto. Describe needs Pick because this
    // function has the same name. Defaults(5) belongs to Area and fills its last parameter. Hidden
    // belongs to OnMessage alone, so Big stays visible under its own name.
    type.Method<&Desk::Read>("Read")
        .Method<&Desk::ReadInto>("Read")
        .Method<&Desk::Find>("Find")
        .Method<&Desk::Sum>("Sum")
        .Method<&Desk::Fill>("Fill")
        .Method<&Desk::Reverse>("Reverse")
        .Method<Pick<std::string(const Item&)>(&Desk::Describe)>("Describe")
        .Method<&Desk::Keys>("Keys")
        .Method<&Desk::Next>("Next")
        .Method<&Desk::Three>("Three")
        .Method<&Desk::Big>("Big")
        .Method<&Desk::Fail>("Fail")
        .Method<&Desk::Twice>("Twice")
        .Method<&Desk::IsSame>("IsSame")
        .Method<&Desk::Pack>("Pack")
        .Method<&Desk::Area>("Area")
        .Defaults(5)
        .Method<&Desk::Big>("OnMessage")
        .Hidden();
  }
};

// The virtual destructor makes the type polymorphic, so the real class of an object can be found
// through a pointer to Shape.
struct Shape {
  virtual ~Shape() = default;
  static void Describe(TypeInfo<Shape>&) {}
};
struct Square final : Shape {
  int32_t m_side = 4;
  // Declared to return a Shape although it makes a Square. The script can read `side` from the
  // result only if the binding goes by the object's real type.
  static std::shared_ptr<Shape> Make() { return std::make_shared<Square>(); }
  static void Describe(TypeInfo<Square>& type) {
    type.Base<Shape>().Field<&Square::m_side>("side").Method<&Square::Make>("Make");
  }
};

class Walker : public Component {
 public:
  int32_t m_steps = 0;
  // Counts in the member and not in a local variable, so a second walk goes on where the first one
  // ended: Walk(4) after two steps makes two more. Each step is counted after the wait, when the
  // routine is resumed.
  Routine Walk(int32_t steps) {
    for (; m_steps < steps; ++m_steps) co_await NextFrame();
  }
  static void Describe(TypeInfo<Walker>& type) {
    type.Base<Component>().Field<&Walker::m_steps>("steps").Method<&Walker::Walk>("Walk");
  }
};

namespace Game {
// The Lua name follows the nesting in C++, namespace first: Game.Lamp and Game.Lamp.Bulb. The
// class Lamp is therefore also the table in which Bulb is found.
struct Lamp {
  struct Bulb {
    static int32_t Watts() { return 40; }
    static void Describe(TypeInfo<Bulb>& type) { type.Method<&Bulb::Watts>("Watts"); }
  };
  static void Describe(TypeInfo<Lamp>& type) { type.Constructor<>(); }
};
}  // namespace Game

class BorderTest : public ScriptTest {
 protected:
  // Runs for each test against the one shared registry, so adding a class that is already there
  // has to be harmless.
  BorderTest() {
    ClassRegistry& registry = ClassRegistry::Instance();
    registry.Add<Desk>();
    registry.Add<Item>();
    registry.Add<Tone>();
    registry.Add<Season>();
    registry.Add<Shape>();
    registry.Add<Square>();
    registry.Add<Walker>();
    registry.Add<Game::Lamp>();
    registry.Add<Game::Lamp::Bulb>();
  }
};

// The result is compared as text, for errors with the prefix "Test:1:", the chunk's name and line.
struct Line {
  const char* script;
  const char* result;
};

TEST_F(BorderTest, ValuesCross) {
  // Errors must say where the trouble is. "argument 1: parts: 2: count:" leads through the first
  // argument to the second part, counted from 1 as in the Lua table, and to its field. Area(2) and
  // Area(2, nil) both take the default 5, so their sum is 20. Area(2.0, 3) passes because 2.0 is a
  // whole number, while 2.5 is refused.
  const Line lines[] = {
      // numbers keep their kind and are checked
      {"return Desk.Big()", "9007199254740993"},
      {"return math.type(Desk.Big())", "integer"},
      {"local d = Desk() d.small = 200 return d.small", "200"},
      {"local d = Desk() d.small = 300", "Test:1: 300 is outside the range 0 to 255"},
      {"return Desk.Area(2.0, 3)", "6"},
      {"return Desk.Area(2) + Desk.Area(2, nil)", "20"},
      {"return Desk.Area(2.5, 3)", "Test:1: argument 1: integer expected, got number"},
      // overloads
      {"return Desk.Kind(1)", "int"},
      {"return Desk.Kind(1.0)", "float"},
      {"return Desk.Kind('1')", "text"},
      {"return Desk.Kind(Tone.High)", "tone"},
      {"return Desk.Kind({})", "table"},
      {"return Desk.Kind(Game.Lamp)", "Game.Lamp"},
      {"return Desk.Kind(nil, nil)", "text"},
      // out values follow the result; a value in their place, nil too, picks the form that has one
      {"return Desk():Read()", "7"},
      {"return table.concat({Desk():Read(nil)}, ' ')", "4 7"},
      {"return select('#', Desk():Read())", "1"},
      {"return table.concat({select(2, Desk():Find('Bob'))})", "40"},
      {"return tostring(Desk():Find('Eve'))", "false"},
      // lists, records and tables of the caller
      {"return Desk.Sum({4, 5, 6})", "15"},
      {"return Desk.Sum(Desk().numbers)", "6"},
      {"local l, s = {'old'}, {} Desk.Fill(l, s) return l[1] .. l[2] .. tostring(s.new)", "oldnewtrue"},
      {"return Desk.Describe({name = 'pen', count = 2})", "pen:2"},
      {"local i = {name = 'z'} for n = 1, 40 do i = {parts = {i}} end return #Desk.Describe(i)", "123"},
      {"local i = {} i.parts = {i} return Desk.Describe(i)",
       "Test:1: The value is nested too deeply or contains itself."},
      {"return Desk.Describe({parts = {{}, {count = 'x'}}})",
       "Test:1: argument 1: parts: 2: count: integer expected, got Text x"},
      {"return Desk.Keys({b = 1, a = 'x', 9, [2.5] = true})", "1=9 2.5=True a=x b=1 "},
      {"return Desk.Reverse('a\\0b') == 'b\\0a'", "True"},
      {"local t = Desk.Three() return #t + t[3]", "6"},
      {"return Desk.Pack({1, 2}, {name = 'box'}).count", "3"},
      {"return Desk.Pack(nil, {count = 5}).count", "5"},
      {"return Desk.Pack({1}) == nil", "True"},
      // enumerations
      {"return Desk.Next(Tone.Low) == Tone.High", "True"},
      {"return Desk.Next(0) == Tone.High", "True"},
      {"return ({[Tone.High] = 'key'})[Desk.Next(Tone.Low)]", "key"},
      {"return Tone.High.number + Desk.Area(Tone.High, 1)", "10"},
      {"return tostring(Tone['高']) .. tostring(Tone(77))", "高77"},
      // a plain number is never refused, and a member of another enumeration only when its number means nothing
      {"local d = Desk() d.tone = 77 return d.tone.number", "77"},
      {"local d = Desk() d.tone = Tone.High d.tone = Season.Spring return d.tone == Tone.Low", "True"},
      {"Desk().tone = Season.Autumn", "Test:1: Tone expected, got Season.Autumn"},
      {"return Desk.Next(Season.Autumn)", "Test:1: argument 1: Tone expected, got Season.Autumn"},
      {"return Desk.Area(Season.Autumn, 3)", "6"},
      // functions
      {"return Desk.Twice(function(x) return x * 2 end)", "12"},
      {"local f = function() end return Desk.IsSame(f, f)", "True"},
      {"return Desk.IsSame(function() return 1 end, function() return 2 end)", "False"},
      // classes
      {"return Game.Lamp.Bulb.Watts()", "40"},
      {"return Square.Make().side", "4"},
      {"Desk.made = 3 return Desk.made", "3"},
      {"return Desk.OnMessage == nil and Desk().OnMessage == nil", "True"},
      {"return Desk.later == nil and Desk().later == nil", "True"},
      {"Desk().later = 1", "Test:1: Desk has no field 'later' to be set"},
      {"Desk.later = 1", "Test:1: Desk has no field 'later' to be set"},
      {"Desk().text = 'x'", "Test:1: text is read-only"},
      {"return Desk.Read()", "Test:1: Read is called with a colon, on a Desk"},
      {"Desk.Fail()", "Test:1: bad shape"},
      {"return select(2, pcall(Desk.Fail)):match('bad shape.*traceback') ~= nil", "True"},
  };
  // The chunk is added to the message, as a bare difference between two texts would not tell which
  // line failed.
  for (const Line& line : lines) EXPECT_EQ(Run(line.script), line.result) << line.script;
}

TEST_F(BorderTest, ContainersAndPartsAreLive) {
  // Lists of the engine count from 0, so ipairs over 1, 2, 3 gives v - i = 1 each time and the
  // result 111. Remove takes a value and not an index: without the 2 and with 8 in front the list
  // is 8, 1, 3, and the sum 11. In the line that ends in "3425", the counts 1, 2 become 1, 2, 5 by
  // Add, then 3, 2, 5 by assignment, then 3, 4, 2, 5 by Insert.
  const Line lines[] = {
      {"local d = Desk() d.numbers:Add(9) d.numbers[0] = 5 return d.numbers.Count * 10 + d.numbers[0]", "45"},
      {"local d = Desk() local n = 0 for i, v in ipairs(d.numbers) do n = n * 10 + v - i end return n", "111"},
      {"local d = Desk() return tostring(d.numbers[3]) .. #d.numbers", "nil3"},
      {"Desk().numbers[3] = 1", "Test:1: index 3 is out of range for a list of 3"},
      {"Desk().numbers:Add('x')", "Test:1: integer expected, got Text x"},
      {"local d = Desk() pcall(d.numbers.Add, d.numbers, 'x') return d.numbers.Count", "3"},
      {"local d = Desk() d.numbers:Remove(2) d.numbers:Insert(0, 8) return d.numbers[0] + d.numbers[2]", "11"},
      {"local d = Desk() d.item.count = 4 return d.item.count", "4"},
      {"local d = Desk() return d.item == d.item", "True"},
      // an element that stands by value is the list's own, also after the list has grown
      {"local d = Desk() local i = d.items[1] for n = 1, 99 do d.items:Add(Item()) end i.count = 6 return "
       "d.items[1].count",
       "6"},
      {"local d = Desk() local i = d.items[1] d.items:Clear() return i:IsNull()", "True"},
      {"local d = Desk() d.grid[1]:Add(3) return d.grid[1].Count", "2"},
      // elements with parts are set from tables
      {"local d = Desk() d.items:Add({count = 5}) d.items[0] = {count = 3} d.items:Insert(1, {count = 4}) "
       "return d.items[0].count .. d.items[1].count .. d.items[2].count .. d.items[3].count",
       "3425"},
      {"local d = Desk() d.grid:Add({8, 9}) d.grid[0] = {6} return d.grid[2][1] + d.grid[0][0]", "15"},
      {"local d = Desk() d.flags[1] = true return d.flags[0] and d.flags[1]", "True"},
      {"local d = Desk() d.numbers = {7, 7} return d.numbers.Count", "2"},
      {"local d = Desk() d.ages.Ann = 31 d.ages.Eve = 1 return d.ages.Ann + d.ages['Eve'] + d.ages.Count", "35"},
      {"local s = '' for k, v in pairs(Desk().ages) do s = s .. k .. v end return s", "Ann30Bob40"},
      {"local d = Desk() for name in pairs(d.ages) do d.ages[name] = nil end d.ages.Eve = nil return d.ages.Count",
       "0"},
      {"local d = Desk() d.ages:Remove('Ann') return tostring(d.ages.Ann) .. d.ages.Keys[1]", "nilBob"},
      // a list outlives the object that a script no longer holds
      {"local l = Desk().numbers collectgarbage() collectgarbage() return l[2]", "3"},
  };
  for (const Line& line : lines) EXPECT_EQ(Run(line.script), line.result) << line.script;
}

TEST_F(BorderTest, EventsKnowTheirFunctions) {
  // Shared between the test and the script, so the test can ring the event and call the callback
  // after the chunks have run.
  const auto desk = std::make_shared<Desk>();
  Run("rung = 0 function ring(n) rung = rung + n end");
  scripts->SetGlobal("desk", Conversion<std::shared_ptr<Desk>>::To(desk));
  // The same function is added twice and removed once, so one entry is left and ringing with 4
  // gives 4, not 8 or 0. For this, Remove has to recognize a Lua function that has crossed the
  // border before.
  Run("desk.onRing:Add(ring) desk.onRing:Add(ring) desk.onRing:Remove(ring)");
  desk->m_onRing(4);
  EXPECT_EQ(Run("return rung"), "4");
  Run("desk.double = function(x) return x * 2 end");
  EXPECT_EQ(desk->m_double(21), 42);
}

TEST_F(BorderTest, ADestroyedObjectReadsAsNil) {
  Node* node = Node::Make("door");
  Run("return 0");
  scripts->SetGlobal("door", node);
  EXPECT_EQ(Run("return door.name"), "door");
  // The key was stored through one reference and is looked up through another that Find returns,
  // so both have to be the same key for Lua.
  EXPECT_EQ(Run("local keys = {[door] = 1} return keys[Engine.Scene.Find('door')]"), "1");
  // Takes effect at once, without a step of a world. From here on IsNull and tostring still
  // answer, a lookup by name finds nothing, and reading a field raises an error that names the
  // class.
  DestroyNow(node);
  EXPECT_EQ(Run("return door:IsNull()"), "True");
  EXPECT_EQ(Run("return Engine.Scene.Find('door') == nil"), "True");
  EXPECT_EQ(Run("return door.name"), "Test:1: Engine.Node was destroyed");
  EXPECT_EQ(Run("return tostring(door)"), "Engine.Node (destroyed)");
}

TEST_F(BorderTest, VectorsHaveOperators) {
  const Line lines[] = {
      {"local v = Engine.Vector3(1, 2, 3) + Engine.Vector3(1, 1, 1) * 2 return v.x .. v.y .. v.z", "3.04.05.0"},
      {"return Engine.Vector3(0, 3, 4).length", "5"},
      {"return 2 * Engine.Vector2(1, 2) == Engine.Vector2(2, 4)", "True"},
      {"return Engine.Vector2(1, 2) == Engine.Vector3(1, 2)", "False"},
      {"local v = Engine.Vector3.one v.x = 5 return Engine.Vector3.one.x", "1"},
      {"return (Engine.Quaternion.AngleAxis(90, Engine.Vector3.up) * Engine.Vector3.forward).x > 0.99", "True"},
      {"return tostring(-Engine.Vector2(1, 2))", "(-1, -2)"},
  };
  for (const Line& line : lines) EXPECT_EQ(Run(line.script), line.result) << line.script;
}

// A routine that a script gets has not begun: the script starts it, or steps it in a coroutine of its own.
TEST_F(BorderTest, ScriptsRunRoutines) {
  World world;
  auto* walker = world.Make("walker")->Add<Walker>();
  Run("return 0");
  scripts->SetGlobal("walker", walker);
  // The call only makes the routine, so no step has been counted yet.
  EXPECT_EQ(Run("routine = walker:Walk(2) return walker.steps"), "0");
  EXPECT_EQ(Run("return walker:StartRoutine(routine).isRunning"), "True");
  world.Step(2);
  EXPECT_EQ(walker->m_steps, 2);
  // Starts from the two steps already made. The first two calls of walk() each end in a wait and
  // yield; the third counts the fourth step, Step returns false and the loop ends with 'there'.
  // That is why three rounds are enough below.
  Run("walk = coroutine.wrap(function() local r = walker:Walk(4) while r:Step() do coroutine.yield() end "
      "return 'there' end)");
  std::string last;
  for (int frame = 0; frame < 3; ++frame, world.Step()) last = Run("return walk()");
  EXPECT_EQ(last, "there");
  EXPECT_EQ(walker->m_steps, 4);
}

TEST_F(BorderTest, TheLogNamesARoutineThatAScriptDoesNotStart) {
  World world;
  auto* walker = world.Make("walker")->Add<Walker>();
  Run("return 0");
  scripts->SetGlobal("walker", walker);
  // A routine that is started leaves the log empty after a step. This is checked first, so that
  // the message below can only come from the second call.
  Run("walker:StartRoutine(walker:Walk(1))");
  world.Step();
  EXPECT_THAT(world.log.Texts(), testing::IsEmpty());
  // The routine is neither kept nor started, so its body never runs. One message that names class
  // and method is expected, since the script would otherwise see nothing happen and no error.
  Run("walker:Walk(1)");
  world.Step();
  EXPECT_THAT(world.log.Texts(), testing::ElementsAre(testing::StartsWith("Walker.Walk has done nothing yet")));
}
