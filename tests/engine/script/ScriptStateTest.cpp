/*
 * Checks how a script state loads, runs, reports errors, exchanges values with native code and
 * ends. The fixture makes a state before each test, and Run and Function reach into it. Much of it
 * is about lifetime: a function held outside keeps its state usable until the state is closed or
 * the last reference goes, and an end that falls into a running script is put off. Work put off
 * that way needs WorkControl's BeginFrame and RunPosted, in this order.
 */
#include "engine/script/ScriptState.h"

#include <algorithm>
#include <thread>

#include "engine/device/Log.h"
#include "engine/device/WorkControl.h"
#include "engine/script/ScriptFixture.h"
#include "engine/values/Listeners.h"
#include "engine/values/TypeInfo.h"

using namespace Engine;

// Tells when it ends, which may be with the state.
struct Bell {
  // Counts the living objects, so a test can see that the last one went with its state.
  static inline int s_count = 0;
  int32_t m_size = 3;
  Listeners<> m_onRing;
  Callback<int32_t()> m_answer;
  Bell() { ++s_count; }
  ~Bell() { --s_count; }
  static void Describe(TypeInfo<Bell>& type) {
    type.Constructor<>().Field<&Bell::m_size>("size").State<&Bell::m_onRing>("onRing").State<&Bell::m_answer>("answer");
  }
};

class ScriptStateTest : public ScriptTest {
 protected:
  // This state is made before the body of a test runs, so a test that adds a class to the registry
  // makes another one afterwards.
  ScriptStateTest() { scripts = ScriptState::Make(); }
  ScriptFunction Function(const std::string& name) { return scripts->Global(name).Get<ScriptFunction>(); }
};

TEST_F(ScriptStateTest, AnErrorComesBackWithPlaceAndStack) {
  EXPECT_EQ(scripts->Run("answer = 42", "first"), "");
  const std::string error = scripts->Run("local function fail() error('answer ' .. answer) end\nfail()", "second");
  EXPECT_NE(error.find("second:1: answer 42"), std::string::npos) << error;
  EXPECT_NE(error.find("stack traceback:"), std::string::npos) << error;
}

TEST_F(ScriptStateTest, ScriptsLoadTextAlone) {
  EXPECT_NE(scripts->Run("\x1bLua", "binary"), "");
  // load refuses the dumped function by returning nil before its message, and nil reads as an
  // empty text.
  EXPECT_EQ(Run("return load(string.dump(function() end))"), "");
  EXPECT_EQ(Run("return load('return a', 'x', 't', {a = 3})()"), "3");
  EXPECT_EQ(Run("os.execute('true')"), "Test:1: scripts cannot run programs or native code");
}

// Finalizers run in the reverse order of their objects' making, so that of the module's types comes first.
TEST_F(ScriptStateTest, AFinalizerMayCallTheModulesOfAClosingState) {
  std::vector<std::string> lines;
  const int listener = Log::AddMainListener([&](const LogLine& line) { lines.push_back(line.text); });
  scripts->AddNativeModule("pb");
  // The holder is made before the module is loaded, so its finalizer runs after that of the
  // module's types, when encode can no longer work. It looks up pb only when it runs, and pcall
  // turns the failure into a message, of which the first line is logged.
  Run(R"(
    holder = setmetatable({}, { __gc = function()
      Engine.Log.Info(select(2, pcall(pb.encode, 'google.protobuf.FileDescriptorSet', {})):match('[^\n]+'))
    end })
    pb = require('pb'))");
  scripts->Close();
  Log::RemoveListener(listener);
  EXPECT_EQ(lines, std::vector<std::string>{"the script state was closed"});
}

TEST_F(ScriptStateTest, WarningsReachTheLogOnceTheyAreOn) {
  std::vector<std::string> lines;
  const int listener = Log::AddMainListener([&](const LogLine& line) { lines.push_back(line.text); });
  // Warnings start switched off, so "a" is lost. Several arguments make one message, and "@off"
  // switches only when it stands alone: the second argument of the third call is plain text, which
  // gives "b@offc". The last "@off" silences "e".
  Run("warn('a') warn('@on') warn('b', '@off', 'c') warn('d') warn('@off') warn('e')");
  Log::RemoveListener(listener);
  EXPECT_EQ(lines, (std::vector<std::string>{"b@offc", "d"}));
}

TEST_F(ScriptStateTest, LoadersAreAskedInOrderAndRewriteNames) {
  std::vector<std::string> asked;
  scripts->AddLoader([&](std::string& name) -> std::optional<std::string> {
    // Noted before the name is rewritten, so the list holds the names as the script wrote them.
    asked.push_back(name);
    std::ranges::replace(name, '.', '/');
    if (name != "a/b") return {};
    return "return debug.traceback('', 1)";
  });
  scripts->AddLoader([&](std::string& name) { return std::optional<std::string>("return '" + name + "'"); });
  // The traceback names the chunk by the rewritten name, a/b, not by the one that was required.
  EXPECT_NE(Run("return require 'a.b'").find("a/b:1:"), std::string::npos);
  // The first loader has turned its name into c/d and then declined; the second still gets c.d, so
  // the rewriting of a loader that declines is dropped.
  EXPECT_EQ(Run("return require 'c.d'"), "c.d");
  // The second require takes the kept result without asking the loaders, which is why c.d stands
  // in the list once.
  EXPECT_EQ(Run("return require 'c.d'"), "c.d");
  EXPECT_EQ(asked, (std::vector<std::string>{"a.b", "c.d"}));
}

TEST_F(ScriptStateTest, FunctionsTakeAndGiveValues) {
  Run("function swap(a, b) return b, a, nil, 1.0 end");
  const Value arguments[] = {3, "x"};
  const std::vector<Value> results = Function("swap").Call(arguments);
  // The nil in the middle keeps its place, so there are four results. The 3 went in as a 32-bit
  // integer and comes back as a 64-bit one, while 1.0 stays a double and does not become an
  // integer.
  ASSERT_EQ(results.size(), 4u);
  EXPECT_EQ(results[0], Value("x"));
  EXPECT_EQ(results[1], Value(int64_t{3}));
  EXPECT_TRUE(results[2].IsNull());
  EXPECT_TRUE(results[3].Is<double>());
  EXPECT_EQ(Function("swap"), Function("swap"));
}

// The function is called on the main state: it must not be taken for a part of the coroutine that made it.
TEST_F(ScriptStateTest, AFunctionOutlivesTheCoroutineThatMadeIt) {
  // The coroutine has finished and nothing refers to it, so the collection can remove it before
  // the function is called; n lives on in the function.
  Run("coroutine.wrap(function() local n = 5 function made() return n end end)() collectgarbage()");
  EXPECT_EQ(Function("made")(), Value(int64_t{5}));
}

TEST_F(ScriptStateTest, ClosingWaitsForTheRunningScriptAndNamesWhatIsHeld) {
  Run("function stay() end");
  const ScriptFunction held = Function("stay");
  std::string report;
  // The script calls this while it runs, so the state cannot end inside the call: the script still
  // returns its 3, and after that the state is closed.
  const Callback<void()> close([&] { scripts->Close([&](const std::string& text) { report = text; }); });
  scripts->SetGlobal("close", Conversion<Callback<void()>>::To(close));
  EXPECT_EQ(Run("close() return 3"), "3");
  EXPECT_TRUE(report.starts_with("function Test:1\n")) << report;
  EXPECT_TRUE(held.IsDead());
  // A call of a dead function gives null and does not throw, while running a chunk in the closed
  // state gives a message.
  EXPECT_TRUE(held().IsNull());
  EXPECT_EQ(scripts->Run("stay()", "late"), "the script state was closed");
}

TEST_F(ScriptStateTest, ReferencesMayBeDroppedOnAnyThread) {
  Run("function stay() end");
  // The closure moves into the thread and ends there, and with it the reference to the function.
  std::thread([held = Function("stay")] {}).join();
  scripts->Tick();
  // Starts with a word, so that an empty report can be told from one that never came.
  std::string report = "none";
  scripts->Close([&](const std::string& text) { report = text; });
  EXPECT_EQ(report, "");
  // What the drop posted comes when the state has gone.
  scripts = nullptr;
  WorkControl::BeginFrame();
  WorkControl::RunPosted();
  EXPECT_EQ(WorkControl::PostedCount(), 0);
}

TEST_F(ScriptStateTest, AStateSetAsideWorksUntilTheLastReferenceGoes) {
  Run("local n = 0 function count() n = n + 1 return n end");
  ScriptFunction count = Function("count");
  // Watches without holding: from here on the function alone keeps the state, and emptying it ends
  // the state at once.
  const std::weak_ptr<ScriptState> watch = scripts;
  scripts = nullptr;
  EXPECT_EQ(count(), Value(int64_t{1}));
  EXPECT_EQ(count(), Value(int64_t{2}));
  count = {};
  EXPECT_TRUE(watch.expired());
}

// The finalizer changes the list out of which a script of another state drops the last reference to its own.
TEST_F(ScriptStateTest, AStateThatAScriptDropsEndsWhenNoScriptRuns) {
  for (const bool isHeldByFunction : {false, true}) {
    const List list({0, 2});
    scripts = ScriptState::Make();
    scripts->SetGlobal("list", list);
    Run("function stay() end "
        "armed = setmetatable({}, {__gc = function() list:Clear() for i = 1, 100 do list:Add(i) end end})");
    // The item becomes the second holder of the first state, once through a function and once
    // through the state itself. When the next line replaces the fixture's pointer, it is the last.
    list.Items()[0] = isHeldByFunction ? Value(Function("stay")) : Value(Record{&ClassOf<ScriptState>(), scripts});
    scripts = ScriptState::Make();
    scripts->SetGlobal("list", list);
    // The assignment drops the last reference in the middle of a write to the list. Were the
    // finalizer run here, it would change the list under that write; the count of 2 shows that it
    // has not run yet.
    EXPECT_EQ(Run("list[0] = nil return list.Count"), "2");
    // Now no script runs: the posted work ends the first state, whose finalizer empties the list
    // and adds 100 items.
    WorkControl::BeginFrame();
    WorkControl::RunPosted();
    EXPECT_EQ(Run("return list.Count"), "100");
  }
}

TEST_F(ScriptStateTest, NativeModules) {
  for (const char* name : {"rapidjson", "lpeg", "pb", "ffi"}) scripts->AddNativeModule(name);
  // Each pair is a chunk and the text of its first result or error. Of the tables, {'a', nil, 'c'}
  // is still an array with a null, while one with the keys 1 and 1001 becomes an object, as does
  // an empty table that was not made by array(). In the first ffi case 257 wraps to 1 in a byte,
  // so the sum is 1 + 2 + 1 and the length 3, which makes 7.
  const std::pair<const char*, const char*> lines[] = {
      {"return require('rapidjson').encode({b = {1, 2.5, true}, a = 9007199254740993})",
       R"({"a":9007199254740993,"b":[1,2.5,true]})"},
      {"local j = require 'rapidjson' return j.encode({j.array(), j.object(), {}, j.null})", "[[],{},{},null]"},
      {"return require('rapidjson').encode({[1] = 5, [1001] = 3})", R"({"1":5,"1001":3})"},
      {"return require('rapidjson').encode({'a', name = 'x'})", R"({"1":"a","name":"x"})"},
      {"return require('rapidjson').encode({'a', nil, 'c'})", R"(["a",null,"c"])"},
      {"local j = require 'rapidjson' for i = 1, 2000 do local x = math.random() * 10 ^ math.random(-300, 300) "
       "if j.decode(j.encode({x}))[1] ~= x then return x end end return 'exact'",
       "exact"},
      {"local j = require 'rapidjson' return j.encode(j.decode('[[],{},null,1]'))", "[[],{},null,1]"},
      {"return math.type(require('rapidjson').decode('9007199254740993'))", "integer"},
      {"local j, t = require 'rapidjson', {} t.t = t return select(2, j.encode(t))",
       "tables are nested too deeply, or one contains itself"},
      {"return tostring(require('rapidjson').decode('{\"a\":')) ", "nil"},
      {"return require('lpeg').match(require('lpeg').R'09'^1, '123a')", "4"},
      {"local f = require 'ffi' local a = f.new('uint8_t[?]', 3, 1, 2) a[2] = 257 return a[0] + a[1] + a[2] + #a", "7"},
      {"local f = require 'ffi' local a = f.new('char[4]') f.copy(a, 'hey') return f.string(a) .. f.sizeof('int[3]')",
       "hey12"},
      {"local f = require 'ffi' f.copy(f.new('char[2]'), 'hey')", "Test:1: copying beyond the end of an array"},
      {"local p = require 'pb' return p.load('nonsense')", "False"},
      {"return require('pb').encode('google.protobuf.FieldDescriptorProto', {name = 'a', number = 1, label = 3}) == "
       "'\\n\\1a\\x18\\1 \\3'",
       "True"},
      {"local d = require('pb').decode('.google.protobuf.FieldDescriptorProto', '\\n\\1a\\x18\\1 \\3') "
       "return d.name .. d.number .. d.label .. tostring(d.type)",
       "a1LABEL_REPEATEDnil"},
      {"require('pb').encode('google.protobuf.DescriptorProto', {field = {{name = 'a', number = 'x'}}})",
       "Test:1: google.protobuf.FieldDescriptorProto.number: integer expected, got Text x"},
      {"require('ffi').load('c')", "Test:1: scripts cannot load or call native code"},
  };
  // A boolean result reads "True" or "False" here, unlike the "true" of Lua's own tostring.
  for (const auto& [script, result] : lines) EXPECT_EQ(Run(script), result) << script;
}

// The usual circle: an object of the script's own holds functions that use the object.
TEST_F(ScriptStateTest, WhatScriptsAloneHoldKeepsNoStateThatWasSetAside) {
  ClassRegistry::Instance().Add<Bell>();
  scripts = ScriptState::Make();
  // The bell holds both functions, and they reach the bell through the globals of their state, so
  // neither side would ever let go by counting references.
  Run("bell = Bell() bell.onRing:Add(function() return bell end) bell.answer = function() return bell.size end");
  // Held from outside, the bell keeps its state working although the fixture's pointer is dropped:
  // the answer is still 3.
  Value bell = scripts->Global("bell");
  scripts = nullptr;
  EXPECT_EQ(static_cast<Bell*>(bell.Get<Record>().object.get())->m_answer(), 3);
  bell = {};
  // A Tick of an unrelated new state is enough to clear away the one set aside, and its bell with
  // it.
  ScriptState::Make()->Tick();
  EXPECT_EQ(Bell::s_count, 0);
}
