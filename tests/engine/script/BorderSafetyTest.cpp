/*
 * Runs Lua chunks against registered C++ types and checks that wrong arguments, destroyed objects,
 * finalizers and growing lists end in a named error, in nil or in the right value. The fixture
 * registers Shelf, puts one on a node of a fresh GameWorld and gives it to Lua, so that the tests
 * can change one shelf from both sides. Chunks return text, and the globals that one chunk sets
 * are there for the next, which lets C++ change the world between two chunks. The Registration
 * tests at the end do without the fixture and work on registries directly.
 */
#include <gmock/gmock.h>

#include "engine/device/Files.h"
#include "engine/scene/Component.h"
#include "engine/script/Listing.h"
#include "engine/values/Flag.h"
#include "engine/values/Listeners.h"
#include "engine/values/TypeInfo.h"
#include "support/GameWorld.h"
#include "support/TemporaryFolder.h"

// A script's mistake gets a Lua error that names it: never a crash, another object or a silent success.
namespace Safety {
namespace {

using namespace Engine;

// Neither enumeration is added to the registry by hand. They get there because Shelf's members
// name them: Finish is a parameter of Paint, Alarm the argument of m_onAlarm.
enum class Finish { Matt, Gloss };
enum class Alarm { Fire, Flood };

// The counter is static and goes on from test to test, so a test sets it to 0 before it measures.
// Declaring the copy operations leaves the class without implicit moves, so moving a Label raises
// the counter too.
struct CopyCounter {
  static inline int s_copies = 0;
  CopyCounter() = default;
  CopyCounter(const CopyCounter&) { ++s_copies; }
  CopyCounter& operator=(const CopyCounter&) {
    ++s_copies;
    return *this;
  }
};

// Stands by value in Shelf's lists, so its address changes when such a list grows. Scripts can
// also make one of their own, as the type has a registered constructor.
struct Label {
  std::string m_text = "label";
  std::vector<int32_t> m_marks{1, 2};
  CopyCounter m_counter;
  std::string Text() const { return m_text; }
  std::string Join(std::string_view text) const { return m_text + std::string(text); }
  // The member is read after the callback, on purpose. If the callback grows the list that holds
  // this Label, `this` would point to freed memory unless the call was made on a copy.
  std::string Tell(const Callback<void()>& callback) const {
    callback();
    return m_text;
  }
  static void Describe(TypeInfo<Label>& type) {
    type.Constructor<>()
        .Field<&Label::m_marks>("marks")
        .Property<&Label::Text>("text")
        .Method<&Label::Text>("Text")
        .Method<&Label::Join>("Join")
        .Method<&Label::Tell>("Tell");
  }
};

// enable_shared_from_this lets a plain Tin* be turned back into a shared owner. FirstTin returns
// such a pointer, and a script can still read the size after the shelf is gone.
struct Tin : std::enable_shared_from_this<Tin> {
  int32_t m_size = 3;
  static void Describe(TypeInfo<Tin>& type) { type.Field<&Tin::m_size>("size"); }
};

struct Shelf : Component {
  // No test sets this reference, so OnFrame fails whenever an enabled shelf gets a frame.
  Ref<Node> m_lamp;
  // The inner braces make one default Label, so labels[0] exists from the start.
  std::vector<Label> m_labels{{}};
  Dictionary<std::string, Label> m_namedLabels;
  // Empty at first, which a script reads as nil. After `shelf.heights = {4}` it holds an array
  // whose element 1 is 4.
  std::optional<Array<int32_t>> m_heights;
  Listeners<Alarm> m_onAlarm;
  std::shared_ptr<Tin> m_tin = std::make_shared<Tin>();
  Value m_kept;

  void OnFrame() override { m_lamp->SetActive(true); }
  Node& Child() { return *GetNode().Child(0); }
  // Builds a new dictionary for each call, holding plain pointers to nodes. A script may keep it
  // longer than the nodes live, and its entries must then read as nil.
  Dictionary<std::string, std::vector<Node*>> Groups() { return {{"a", {&Child()}}}; }
  Tin* FirstTin() { return m_tin.get(); }
  // Registered under three names that differ only in how they treat nil. The result tells whether
  // a Label or a null pointer arrived.
  static bool Has(std::shared_ptr<Label> label) { return label != nullptr; }
  static std::string Paint(std::string_view name, Vector3 size, Finish) {
    return std::string(name) + Value(size).Text();
  }
  static bool Lit(Flag flag) { return flag; }
  void Keep(const Value& value) { m_kept = value; }
  static Value Read(const ScriptTable& table) { return table.Get("key"); }

  static void Describe(TypeInfo<Shelf>& type) {
    type.Base<Component>()
        .Field<&Shelf::m_lamp>("lamp")
        .State<&Shelf::m_labels>("labels")
        .State<&Shelf::m_namedLabels>("namedLabels")
        .State<&Shelf::m_heights>("heights")
        .State<&Shelf::m_onAlarm>("onAlarm")
        .State<&Shelf::m_kept>("kept")
        .Method<&Shelf::Keep>("Keep")
        .Method<&Shelf::Read>("Read")
        .Method<&Shelf::Child>("Child")
        .Method<&Shelf::Groups>("Groups")
        .Method<&Shelf::FirstTin>("FirstTin");
    // AllowsNil and Defaults apply to the method named just before them. So Needs refuses nil and
    // a missing argument, Allows passes nil on as a null pointer, and Defaults puts in null when
    // the argument is nil or missing.
    type.Method<&Has>("Needs").Method<&Has>("Allows").AllowsNil().Method<&Has>("Defaults").Defaults(nullptr);
    // One default for each parameter, the last being the number 0 for Finish. Paint(nil, nil, nil)
    // therefore gives "white(1, 2, 3)".
    type.Method<&Paint>("Paint").Defaults("white", Vector3(1, 2, 3), 0);
    type.Method<&Lit>("Lit").Method<&Lit>("LitByDefault").Defaults(true);
    // Two overloads that compete for similar arguments: the text '1' must reach the lambda and the
    // number 1 must reach Lit.
    type.Method<[](std::string_view) { return "text"; }>("Pick").Method<&Lit>("Pick");
  }
};

class BorderSafety : public testing::Test {
 protected:
  // The registry is shared by all tests in the process, so Shelf is added again for each one;
  // adding the same class twice is allowed. The shelf is disabled before any step because its
  // OnFrame would fail on the empty lamp.
  BorderSafety() {
    ClassRegistry::Instance().Add<Shelf>();
    shelf = world.Make("n")->Add<Shelf>();
    shelf->SetEnabled(false);
    // Child() takes the first child without checking for one, so the node needs this one.
    world.Make("a", &shelf->GetNode());
    world.SetGlobal("shelf", shelf);
    world.Run("n, Shelf, Label = shelf.node, Safety.Shelf, Safety.Label");
  }
  // The chunk's result or its error.
  std::string Outcome(const std::string& chunk) {
    // Only the engine's Error becomes text. Any other exception leaves this method and reaches the
    // test framework.
    try {
      return world.Run(chunk);
    } catch (const Error& error) {
      return error.Message();
    }
  }

  GameWorld world;
  // Not owned by the fixture. Once a chunk has destroyed n, C++ must no longer use this pointer.
  Shelf* shelf;
};

TEST_F(BorderSafety, WhatAScriptKeepsNeverBecomesAnotherObject) {
  // Keeps two lists from the engine, a dictionary of node lists, a node and a shared object, so
  // that each way of holding something is tried.
  world.Run(
      "roots, parts, groups = Engine.Scene.Roots(), n:GetComponents('Shelf'), shelf:Groups() "
      "child, tin = shelf:Child(), shelf:FirstTin()");
  EXPECT_EQ(world.Run("return roots[0] == n and parts[0] == shelf and groups.a[0] == child and child == n:Find('a')"),
            "True");
  world.Run("Engine.Scene.Destroy(n)");
  // Lets the destruction take effect before new objects are made.
  world.Step(2);
  // Twenty objects of the same types are likely to take over the freed memory. A kept address that
  // was not checked would then show one of them instead of nil.
  for (int i = 0; i < 20; ++i) world.Make("new")->Add<Shelf>()->SetEnabled(false);
  EXPECT_EQ(world.Run("return roots[0] or parts[0] or groups.a[0] or 'all nil'"), "all nil");
  // The node is gone but can still be named and asked for isDestroyed, while the tin lives on with
  // its size 3 because the script shares it.
  EXPECT_EQ(world.Run("return tostring(child) .. tostring(child.isDestroyed) .. tin.size"),
            "Engine.Node (destroyed)true3");
}

TEST_F(BorderSafety, AListWhoseObjectIsGoneCanBeReadButNotChanged) {
  world.Run("local c = n:AddComponent('Engine.Animation') clips = c.clips Engine.Scene.DestroyNow(c)");
  EXPECT_EQ(world.Run("return #clips"), "0");
  // Index 0 would be out of range for RemoveAt, as the list reads as empty, yet the expected
  // message is about the destroyed owner and not about the index.
  for (const char* change : {"clips:Insert(0, nil)", "clips:Add(nil)", "clips:RemoveAt(0)", "clips:Clear()"}) {
    EXPECT_THAT(Outcome(change), testing::HasSubstr("Engine.Animation was destroyed")) << change;
  }
}

TEST_F(BorderSafety, MistakesAreNamed) {
  // Each pair holds a chunk and its result or full error text, where "test:1:" is the chunk's name
  // and line. In the flag lines, the `and` chain is True only if each call is true, and the `or`
  // chain is False only if each is false. The number 0 counts as false here, although Lua itself
  // takes it for true.
  const std::pair<const char*, const char*> lines[] = {
      {"return Shelf.Needs(Label())", "True"},
      {"return Shelf.Needs(nil)", "test:1: argument 1: Safety.Label expected, got nil or a destroyed object"},
      {"return Shelf.Needs()", "test:1: argument 1: Safety.Label expected, got nil or a destroyed object"},
      {"return Shelf.Allows(nil) or Shelf.Defaults(nil) or Shelf.Defaults()", "False"},
      {"return Shelf.Paint(nil, nil, nil)", "white(1, 2, 3)"},
      {"return Shelf.Paint('red', 'big')", "test:1: argument 2: Vector3 expected, got Text big"},
      {"n.position = 5", "test:1: Vector3 expected, got Int64 5"},
      {"shelf:CancelCalls({})", "test:1: no overload of CancelCalls takes (script table)"},
      {"shelf:CancelCalls('Tick', 'surplus') return 'dropped'", "dropped"},
      {"return n.isDestroyed", "False"},
      // flags
      {"return Shelf.Lit(1) and Shelf.Lit(0.5) and Shelf.Lit(true) and Shelf.LitByDefault(nil)", "True"},
      {"return Shelf.Lit(0) or Shelf.Lit(nil) or Shelf.Lit() or Shelf.LitByDefault(0)", "False"},
      {"return Shelf.Pick('1') .. tostring(Shelf.Pick(1))", "texttrue"},
      {"return Shelf.Lit('yes')", "test:1: argument 1: bool expected, got Text yes"},
      // an optional array, and a field of an element while its list grows
      {"local before = shelf.heights shelf.heights = {4} return tostring(before) .. shelf.heights[1]", "nil4"},
      {"local m = shelf.labels[0].marks for i = 1, 99 do shelf.labels:Add({}) end return m[1]", "2"},
  };
  for (const auto& [chunk, outcome] : lines) EXPECT_EQ(Outcome(chunk), outcome) << chunk;
}

// Finalizers run in the reverse order of their objects' making, so the record goes first.
TEST_F(BorderSafety, AFinalizerFindsItsRecordDestroyed) {
  // The holder gets its finalizer before the label is made, so the label's record is destroyed
  // first. Text is called through pcall to catch its error as text. `pcall(ipairs(...))` takes one
  // step of the iteration, whose outcome is not compared. `seen` is global for the chunks that
  // follow.
  world.Run(R"(
    local holder = setmetatable({}, {__gc = function(self)
      seen = {self.label:IsNull(), select(2, pcall(self.label.Text, self.label)), pcall(ipairs(self.marks))}
    end})
    holder.label = Label()
    holder.marks = holder.label.marks
    holder = nil
    collectgarbage())");
  EXPECT_EQ(world.Run("return seen[1]"), "True");
  EXPECT_THAT(world.Run("return seen[2]"), testing::StartsWith("Safety.Label was destroyed"));
}

// The collector may run a finalizer whenever C++ makes something for Lua, also while it fills a dictionary or reads a
// file.
TEST_F(BorderSafety, FinalizersTakeNothingAwayThatCppUses) {
  const TemporaryFolder folder;
  // With the line break the file has 100001 characters, the length that both reads assert.
  Files::Write(folder / "file", std::string(100'000, 'x') + "\n");
  world.SetGlobal("file", std::string(folder / "file"));
  // Arm leaves an unreachable table whose finalizer arms the next one, so one is always waiting.
  // `inside` is set only during way(), which makes `disturbed` proof that a finalizer ran in the
  // middle of that very operation and tried to clear the dictionary or close the file. The garbage
  // grows from 30 to 9000 characters, so that the collector reaches different points. Were a file
  // closed too early, an assert on the read or on the later close would fail.
  EXPECT_EQ(world.Run(R"(
    local inside, disturbed, opened = nil, {}, nil
    local harm = {
      field = function() shelf.namedLabels:Clear() end,
      read = function() opened:close() end,
      input = function() io.input():close() end,
    }
    local function Arm()
      setmetatable({}, { __gc = function()
        if inside then disturbed[inside] = true harm[inside]() end
        Arm()
      end })
    end
    Arm()
    collectgarbage('incremental', 1, 1000, 1)
    local new = {}
    for i = 1, 50 do new[('long '):rep(20) .. i] = { text = 'new', marks = { 1, 2, 3 } } end
    local ways = {
      field = function() pcall(function() shelf.namedLabels = new end) end,
      read = function() assert(#opened:read('a') == 100001) end,
      input = function() assert(#io.read('a') == 100001) end,
    }
    for name, way in pairs(ways) do
      for i = 1, 300 do
        local garbage = ('x'):rep(i * 30)
        opened = io.open(file)
        io.input(file)
        inside = name
        way()
        inside = nil
        assert(opened:close())
        assert(io.input():close())
      end
    end
    return tostring(disturbed.field) .. tostring(disturbed.read) .. tostring(disturbed.input))"),
            "truetruetrue");
}

// What a list holds by value moves when the list grows.
TEST_F(BorderSafety, CppOwnsWhatItKeepsOfAList) {
  // Keep stores the element, then 99 additions force the vector to move. Adding 6 to the kept
  // marks makes them three, while the list's own element still has two, hence "3 2": the kept
  // value is separate from the list.
  EXPECT_EQ(world.Run(R"(
    shelf.labels = { { marks = { 4, 5 } } }
    shelf:Keep(shelf.labels[0])
    for i = 1, 99 do shelf.labels:Add({}) end
    shelf.kept.marks:Add(6)
    return shelf.kept.marks.Count .. ' ' .. shelf.labels[0].marks.Count)"),
            "3 2");
}

// It may be a message of a megabyte.
TEST_F(BorderSafety, AnElementOfAListIsCopiedOnlyWhereScriptsCouldMoveIt) {
  world.Run("label = shelf.labels[0]");
  // Drops the copies made by setting up the fixture and by earlier tests.
  CopyCounter::s_copies = 0;
  // None of these three calls hands a script function to C++, so no script code can grow the list
  // while they run, and no copy is needed.
  EXPECT_EQ(world.Run("return label.text .. label:Text() .. label:Join(5)"), "labellabellabel5");
  EXPECT_EQ(CopyCounter::s_copies, 0);
  // Here the callback grows the list by 99 in the middle of Tell, which reads its text only
  // afterwards.
  EXPECT_EQ(world.Run("return label:Tell(function() for i = 1, 99 do shelf.labels:Add({}) end end)"), "label");
  EXPECT_GT(CopyCounter::s_copies, 0);
}

// Lua calls the finalizers of such objects though a script still has them.
TEST_F(BorderSafety, AnObjectOutlivesTheMethodThatRunsItsFinalizer) {
  // The labels are held only as weak keys, so they can be collected while the loop still has one.
  // Each Join makes a new string and so keeps the collector going during the call. A refused call
  // is accepted; only a wrong text from a call that succeeded is counted.
  EXPECT_EQ(world.Run(R"(
    collectgarbage('incremental', 1, 1000, 1)
    local weak, wrong = setmetatable({}, { __mode = 'k' }), 0
    for round = 1, 50 do
      for i = 1, 30 do weak[Label()] = true end
      for label in next, weak do
        for i = 1, 20 do
          local isThere, text = pcall(label.Join, label, 1000000 + i)
          if isThere and text ~= 'label' .. 1000000 + i then wrong = wrong + 1 end
        end
      end
    end
    return wrong)"),
            "0");
}

TEST_F(BorderSafety, AFinalizerMayNeedTheClassThatIsBeingMade) {
  // The collector is stopped while the garbage is prepared, so the making of made[2] sets it off.
  // The finalizer then asks for the same type `int[1]` before its class is complete. Both arrays
  // must come out whole: the type name, then 5, then 6.
  EXPECT_EQ(world.Run(R"(
    local new, made = require('ffi').new, {}
    collectgarbage('incremental', 100, 1000, 30) -- a whole collection in one step
    collectgarbage('stop')
    setmetatable({}, { __gc = function() made[1] = new('int[1]', 5) end })
    collectgarbage('restart')
    made[2] = new('int[1]', 6) -- the first thing that is made since then
    return tostring(made[1]) .. made[1][0] .. made[2][0])"),
            "ffi.Array56");
}

// The main thread's stack would stay as the error has left it, and functions would see variables of others.
TEST_F(BorderSafety, AnErrorWhoseTextFailsEndsOnlyItsOwnCall) {
  // The error's __tostring raises the same kind of error again, so its text can never be had. Each
  // coroutine reads `own` after the failed call; had the stack been left shifted, another value
  // would appear. Each round adds "f", for the false from pcall, and its own number.
  EXPECT_EQ(world.Run(R"(
    local function Fail() error(setmetatable({}, { __tostring = Fail })) end
    local seen = ''
    for i = 1, 20 do
      local own = i
      coroutine.wrap(function()
        local isRead = pcall(Shelf.Read, setmetatable({}, { __index = function() local a, b, c = own, own, own Fail() end }))
        seen = seen .. tostring(isRead):sub(1, 1) .. own
      end)()
    end
    return seen)"),
            "f1f2f3f4f5f6f7f8f9f10f11f12f13f14f15f16f17f18f19f20");
}

// Each collection would take milliseconds.
TEST_F(BorderSafety, ManyChangesOfElementsCauseNoCollections) {
  // Each finalizer counts one collection and arms the next, and the full collection before the
  // loop counts as well. When there are ten or more, the number itself is returned, so the failure
  // shows how many.
  EXPECT_EQ(world.Run(R"(
    local collections = 0
    local function Arm() setmetatable({}, { __gc = function() collections = collections + 1 Arm() end }) end
    Arm()
    collectgarbage()
    for i = 1, 5000 do
      shelf.labels = { {} }
      local garbage = {}
    end
    return collections < 10 and 'few' or collections)"),
            "few");
}

TEST_F(BorderSafety, GarbageIsCollectedThoughItIsMadeWhileTheCollectorRests) {
  const TemporaryFolder folder;
  std::string lines;
  // About 5 MB in all. Read twenty times without any collection, it would come to some 100 MB.
  for (int i = 0; i < 5'000; ++i) lines += std::string(1'000, 'x') + "\n";
  Files::Write(folder / "file", lines);
  world.SetGlobal("file", std::string(folder / "file"));
  // The limit of 20000 is in kilobytes, room for about four copies of the file. It is checked
  // after whole reads mixed with assignments to a field, and again after reading by line.
  EXPECT_EQ(world.Run(R"(
    collectgarbage()
    local function IsSmall() return collectgarbage('count') < 20000 end
    local labels, opened = { {} }, io.open(file)
    for i = 1, 20 do
      opened:seek('set')
      opened:read('a')
      shelf.labels = labels
      local garbage = {}
    end
    local isSmallAfterReading, size = IsSmall(), 0
    for i = 1, 20 do
      for line in io.lines(file) do size = size + #line end
    end
    return tostring(isSmallAfterReading) .. ' ' .. tostring(IsSmall()))"),
            "true true");
}

TEST_F(BorderSafety, TheNullOfJsonIsNoKey) {
  world.Run("null, groups = require('rapidjson').null, shelf:Groups()");
  // The JSON null is a value and not Lua's nil, so it does arrive as a key. Reading with it finds
  // nothing in a list, a dictionary or an object.
  EXPECT_EQ(world.Run("return tostring(shelf.labels[null]) .. tostring(groups[null]) .. tostring(shelf[null])"),
            "nilnilnil");
  // Writing must not pass silently: the list reports a range error and the object a missing field.
  EXPECT_THAT(Outcome("shelf.labels[null] = {}"), testing::HasSubstr("out of range"));
  EXPECT_THAT(Outcome("shelf[null] = 1"), testing::HasSubstr("has no field"));
}

// They could be called with other values than Lua would give them.
TEST_F(BorderSafety, TheFunctionsBehindObjectsAreHidden) {
  // A class, an object, an enumeration, a member of one and a list each show false in place of
  // their metatable. The metatable of an lpeg pattern can be had, but shows no __gc.
  EXPECT_EQ(world.Run(R"(
    local seen = ''
    for _, value in ipairs({ Shelf, shelf, Safety.Finish, Safety.Finish.Matt, shelf.labels }) do
      seen = seen .. tostring(getmetatable(value))
    end
    return seen .. tostring(getmetatable(require('lpeg').P(1)).__gc))"),
            "falsefalsefalsefalsefalsenil");
}

TEST_F(BorderSafety, AnEmptyRefFailsItsHookAndTheFrameGoesOn) {
  // Undoes the fixture's disabling, so that OnFrame runs with its empty lamp.
  shelf->SetEnabled(true);
  world.Make("door")->Add<HookTracer>();
  world.Step();
  // The tracer's late hook comes in the same step as the shelf's failure, so the error has ended
  // one hook and not the frame.
  EXPECT_THAT(world.TakeTrace(), testing::Contains("door late frame"));
  EXPECT_THAT(world.log.Texts(), testing::Contains(testing::HasSubstr("An object reference is not set")));
}

TEST_F(BorderSafety, AssigningAnEventReplacesItsListeners) {
  world.Run(
      "heard = '' shelf.onAlarm:Add(function() heard = 'old' end) "
      "shelf.onAlarm = function(alarm) heard = heard .. alarm.name end");
  // Had the first listener stayed, `heard` would be "old" or "oldFlood", depending on the order of
  // the calls.
  shelf->m_onAlarm(Alarm::Flood);
  EXPECT_EQ(world.Run("return heard"), "Flood");
  // A refused value leaves the listeners as they were, so the count is still 1. Assigning nil
  // removes them.
  EXPECT_EQ(Outcome("shelf.onAlarm = 5"), "test:1: function expected, got Int64 5");
  EXPECT_EQ(shelf->m_onAlarm.Count(), 1);
  world.Run("shelf.onAlarm = nil");
  EXPECT_TRUE(shelf->m_onAlarm.IsEmpty());
}

TEST_F(BorderSafety, WhatAMemberNamesIsRegistered) {
  // Gloss and Flood are both 1, so the sum is 2.
  EXPECT_EQ(world.Run("return Safety.Finish.Gloss.number + Safety.Alarm.Flood.number"), "2");
  EXPECT_THAT(ListMembers(ClassRegistry::Instance()), testing::Contains("Safety.Tin.size: int32"));
}

struct Box {
  int32_t m_width = 4;
  static void Describe(TypeInfo<Box>& type) { type.Constructor<>(); }
};
// Box is the second base, so its part does not lie at the start of a Crate. A method of Box called
// on a Crate needs an adjusted pointer to find m_width.
struct Crate : Label, Box {
  static void Describe(TypeInfo<Crate>& type) { type.Base<Label>().Base<Box>().Constructor<>(); }
};
// Derives from Box in C++ but does not say so in its description, which the registry must notice.
struct ForgetfulBox : Box {
  static void Describe(TypeInfo<ForgetfulBox>&) {}
};
// Unrelated to Box but claims its Lua name.
struct OtherBox {
  static void Describe(TypeInfo<OtherBox>& type) { type.Named("Safety.Box"); }
};

TEST(Registration, RefusesANameTwiceAndAForgottenBase) {
  // Two registries, because the forgotten base can show at two moments: when the derived class
  // comes second, or when Box itself does. Until Box is known, adding ForgetfulBox succeeds.
  ClassRegistry baseFirst, baseLast;
  baseFirst.Add<Box>();
  baseFirst.Add<Box>();
  EXPECT_THROW(baseFirst.Add<OtherBox>(), ArgumentError);
  EXPECT_THROW(baseFirst.Add<ForgetfulBox>(), ArgumentError);
  baseLast.Add<ForgetfulBox>();
  EXPECT_THROW(baseLast.Add<Box>(), ArgumentError);
}

TEST(Registration, ALaterFolderAddsMethods) {
  GameWorld world;
  ClassRegistry& registry = ClassRegistry::Instance();
  registry.Add<Crate>();
  // Box was registered only as a base of Crate, and after the world was made. The added method
  // must still reach both classes: Box():Area(3) is 4 * 3 = 12, Crate():Area() takes the default 2
  // and gives 8, together 20.
  registry.Extend<Box>([](TypeInfo<Box>& type) {
    type.Extension<[](Box& box, int32_t height) { return box.m_width * height; }>("Area").Defaults(2);
  });
  EXPECT_EQ(world.Run("return Safety.Box():Area(3) + Safety.Crate():Area()"), "20");
}

}  // namespace
}  // namespace Safety
