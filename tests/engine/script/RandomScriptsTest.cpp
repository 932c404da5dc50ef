#include <gtest/gtest.h>

#include <algorithm>
#include <set>
#include <utility>

#include "app/tour/Environment.h"
#include "engine/device/Files.h"
#include "engine/scene/Component.h"
#include "engine/values/Listeners.h"
#include "engine/values/TypeInfo.h"
#include "support/GameWorld.h"
#include "support/TemporaryFolder.h"

// Scripts that change, drop and collect things at every moment at which one can run: in finalizers, hooks, callbacks,
// metamethods and in the texts of errors. What C++ uses meanwhile must stay alive and in its place. The sanitizers see
// when it doesn't: RUNS=1000 SEED=100 build/checked/test_engine --gtest_filter='RandomScripts.*'
namespace Disturbed {
namespace {

using namespace Engine;

// Lies in lists, in components and alone, and keeps what it gets.
struct Part {
  static inline std::set<Part*> s_living;

  std::string m_name = "a name that is too long to lie in the string itself";
  std::vector<int32_t> m_marks{1, 2, 3};
  std::vector<Part> m_parts;
  Value m_kept;
  Callback<void(int32_t)> m_done;

  Part() { s_living.insert(this); }
  Part(const Part& other)
      : m_name(other.m_name),
        m_marks(other.m_marks),
        m_parts(other.m_parts),
        m_kept(other.m_kept),
        m_done(other.m_done) {
    s_living.insert(this);
  }
  Part& operator=(const Part&) = default;
  ~Part() { s_living.erase(this); }

  std::string Join(std::string_view before, std::string_view after) {
    return std::string(before) + m_name + std::string(after);
  }
  void Rename(const std::string& name, const Callback<void(int32_t)>& tell) {
    m_name = name;
    tell(static_cast<int32_t>(m_marks.size()));
    m_name += "!";
    m_marks.push_back(static_cast<int32_t>(m_name.size()));
  }
  void Exchange(Part& other, const Callback<void(int32_t)>& tell) {
    m_name.swap(other.m_name);
    tell(1);
    m_marks.swap(other.m_marks);
  }
  std::vector<int32_t>& Marks() { return m_marks; }
  int32_t Count() const { return static_cast<int32_t>(m_marks.size()); }
  void SetCount(int32_t count) { m_marks.resize(std::clamp(count, 0, 100)); }

  static void Describe(TypeInfo<Part>& type) {
    type.Constructor<>()
        .Field<&Part::m_name>("name")
        .Field<&Part::m_marks>("marks")
        .Field<&Part::m_parts>("parts")
        .State<&Part::m_kept>("kept")
        .State<&Part::m_done>("done")
        .Property<&Part::Count, &Part::SetCount>("count")
        .Method<&Part::Join>("Join")
        .Method<&Part::Rename>("Rename")
        .Method<&Part::Exchange>("Exchange")
        .Method<&Part::Marks>("Marks");
  }
};

struct Chest : Component {
  Part m_part;
  std::vector<Part> m_parts;
  Dictionary<std::string, Part> m_named;
  std::vector<std::vector<Part>> m_rows;
  std::vector<Value> m_values;
  std::shared_ptr<Part> m_shared;
  Listeners<int32_t> m_onCount;
  Value m_kept;

  void Keep(const Value& value) { m_kept = value; }
  void Share(std::shared_ptr<Part> part) { m_shared = std::move(part); }
  Value Read(const ScriptTable& table, const Value& key) { return table.Get(key); }
  void Write(const ScriptTable& table, const Value& key, const Value& value) { table.Set(key, value); }
  int32_t CountEntries(const ScriptTable& table) { return static_cast<int32_t>(table.Entries().size()); }
  Value Run(const ScriptFunction& function, const Value& argument) { return function({&argument, 1}); }
  void Tell() { m_onCount(static_cast<int32_t>(m_parts.size())); }
  void Sort(std::vector<int32_t>& numbers) { std::ranges::sort(numbers); }

  static void Describe(TypeInfo<Chest>& type) {
    type.Base<Component>()
        .Field<&Chest::m_part>("part")
        .Field<&Chest::m_parts>("parts")
        .State<&Chest::m_named>("named")
        .State<&Chest::m_rows>("rows")
        .State<&Chest::m_values>("values")
        .State<&Chest::m_shared>("shared")
        .State<&Chest::m_onCount>("onCount")
        .State<&Chest::m_kept>("kept")
        .Method<&Chest::Keep>("Keep")
        .Method<&Chest::Share>("Share")
        .AllowsNil()
        .Method<&Chest::Read>("Read")
        .Method<&Chest::Write>("Write")
        .Method<&Chest::CountEntries>("CountEntries")
        .Method<&Chest::Run>("Run")
        .Method<&Chest::Tell>("Tell")
        .Method<&Chest::Sort>("Sort");
  }
};

constexpr std::string_view kScript = R"(
local seed, file = ...
math.randomseed(seed)
local random, lpeg, json, pb, ffi = math.random, require 'lpeg', require 'rapidjson', require 'pb', require 'ffi'
local Part, Chest, Node, Scene = Disturbed.Part, Disturbed.Chest, Engine.Node, Engine.Scene

local pool = {}
local weakKeys, weakValues = setmetatable({}, { __mode = 'k' }), setmetatable({}, { __mode = 'v' })
local depth, left = 0, 3000

local function Any() return pool[random(40)] end
local function Put(value)
  pool[random(40)] = value
  if value ~= nil and random(4) == 1 then weakKeys[value] = true end
  if random(4) == 1 then weakValues[random(20)] = value end
  return value
end
local function Text() return ('text '):rep(random(0, 300)) .. random(1000) end

-- An object of that kind from the pool, or a new one.
local function Of(kind)
  for _ = 1, 10 do
    local value = Any()
    if type(value) == 'userdata' and tostring(value):find(kind, 1, true) then return value end
  end
  if kind == 'Part' then return Part() end
  return Scene.MakeNode('node'):AddComponent('Disturbed.Chest')
end

local Act
-- What runs wherever a script can.
local function Disturb()
  if depth > 6 or left <= 0 then return end
  depth = depth + 1
  for _ = 1, random(3) do pcall(Act) end
  depth = depth - 1
  if random(10) == 1 then error(setmetatable({}, { __tostring = function() Disturb() error({}) end })) end
end
local function Callback() return function(...) Put((...)) Disturb() end end

local function Armed(content)
  return setmetatable(content, {
    __gc = function(self) Put(self[1]) Put(self.kept) Disturb() end,
    __index = function(_, key) Disturb() if random(3) == 1 then return key end end,
    __tostring = function(self) Disturb() return random(2) == 1 and 'armed' or self end,
    __close = Disturb, __len = function() Disturb() return 3 end,
  })
end
local function AnyTable()
  local choice = random(6)
  if choice == 1 then return Armed({ Any(), kept = Any(), name = Text() }) end
  if choice == 2 then return { name = Text(), marks = { 1, 2, random(9) }, parts = { {}, { name = Text() } } } end
  if choice == 3 then return { Any(), Any(), a = Any() } end
  if choice == 4 then return { { name = Text() }, Part(), { marks = { 'wrong' } } } end
  if choice == 5 then return { [Text()] = {}, [Text()] = { name = Text() }, b = {} } end
  return {}
end
local function Value()
  local choice = random(8)
  if choice == 1 then return AnyTable() end
  if choice == 2 then return Text() end
  if choice == 3 then return random(100) end
  if choice == 4 then return Callback() end
  return Any()
end
local function Lists()
  local chest, part = Of('Chest'), Of('Part')
  local lists = { chest.parts, chest.rows, chest.values, part.parts, part.marks, chest.part.parts, chest.named, part:Marks(),
    Any() }
  return lists[random(#lists)]
end
local function Element()
  local choice, chest = random(6), Of('Chest')
  if choice == 1 then return Put(Lists()[random(0, 2)]) end
  if choice == 2 then
    chest.named.b = { name = Text() }
    return Put(chest.named.b)
  end
  local list = choice == 3 and Of('Part').parts or choice == 4 and chest.part.parts or chest.parts
  if list.Count < 2 then list:Add({ name = Text() }) list:Add({}) end
  return Put(list[random(0, list.Count - 1)])
end
local partFields = { 'name', 'marks', 'parts', 'kept', 'done', 'count' }
local chestFields = { 'part', 'parts', 'named', 'rows', 'values', 'shared', 'onCount', 'kept' }
local opened = {}

local acts = {
  function() Put(Part()) end,
  function() Put(Of('Chest')) end,
  function() Put(Of('Part')[partFields[random(#partFields)] ]) end,
  function() Put(Of('Chest')[chestFields[random(#chestFields)] ]) end,
  function() Of('Part')[partFields[random(#partFields)] ] = Value() end,
  function() Of('Chest')[chestFields[random(#chestFields)] ] = Value() end,
  function() Element()[partFields[random(#partFields)] ] = Value() end,
  function() Put(Element()[partFields[random(#partFields)] ]) end,
  function() Lists():Add(Value()) end,
  function() Lists():Add({}) end,
  function() Lists():Insert(random(0, 3), Value()) end,
  function() Lists()[random(0, 3)] = Value() end,
  function() Of('Chest').named[random(3) == 1 and 'b' or Text()] = Value() end,
  function() Lists():Clear() end,
  function() Lists():RemoveAt(random(0, 3)) end,
  function() Lists():Remove(Any()) end,
  function() for _, value in (random(2) == 1 and pairs or ipairs)(Lists()) do Put(value) Disturb() end end,
  function() Put(Of('Part'):Join(random(1000), Text())) end,
  function() Put(Element():Join(random(1000), Text())) end,
  function() Of('Part'):Rename(Text(), Callback()) end,
  function() Element():Rename(Text(), Callback()) end,
  function() Of('Part'):Exchange(Element(), Callback()) end,
  function() Element():Exchange(Of('Part'), Callback()) end,
  function() Put(Element():Marks()) end,
  function() Of('Chest'):Keep(Value()) end,
  function() Of('Chest'):Share(Element()) end,
  function() Of('Chest'):Share(Of('Chest').part) end,
  function() Of('Chest').shared.name = Text() end,
  function() Put(Of('Chest'):Read(AnyTable(), Value())) end,
  function() Of('Chest'):Write(AnyTable(), Value(), Value()) end,
  function() Of('Chest'):CountEntries(AnyTable()) end,
  function() Put(Of('Chest'):Run(Callback(), Value())) end,
  function() Of('Chest').onCount:Add(Callback()) end,
  function() Of('Chest'):Tell() end,
  function() Of('Chest'):Sort({ 3, 1, random(9) }) end,
  function() Scene.Destroy(Of('Chest')) end,
  function() Scene.DestroyNow(Of('Chest')) end,

  function() for key in pairs(weakKeys) do Put(key) if random(3) == 1 then break end end end,
  function() -- Lua still finds some whose finalizers are due
    collectgarbage('incremental', 1, 1000, 1)
    for _ = 1, 50 do weakKeys[Part()] = true end
    for key in next, weakKeys do
      if random(3) == 1 then Put(key) end
      pcall(key.Join, key, random(1000000), random(1000000))
    end
  end,
  function() Put(weakValues[random(20)]) end,
  function() Armed({ Any(), kept = Any() }) end,
  function() Put(nil) end,
  function() collectgarbage('step', random(0, 100)) end,
  function() if random(10) == 1 then collectgarbage() end end,
  function() if random(20) == 1 then collectgarbage(random(2) == 1 and 'generational' or 'incremental') end end,
  function() collectgarbage('incremental', random(2) == 1 and 1 or 200, 1000, random(2, 13)) end,
  function() collectgarbage(random(5) == 1 and 'stop' or 'restart') end,
  function()
    if random(3) > 1 then return debug.sethook() end
    debug.sethook(Disturb, ({ 'c', 'r', 'l', 'cr', '' })[random(5)], random(20, 2000))
  end,

  function() opened[random(3)] = io.open(file) end,
  function() Put(opened[random(3)]:read(random(20000), random(5000), 'n', 'l')) end,
  function() Put(opened[random(3)]:read('a')) end,
  function() opened[random(3)]:seek('set', random(0, 1000)) end,
  function() opened[random(3)]:close() end,
  function() io.input(opened[random(3)]) Put(io.read(random(20000), 'a')) end,
  function() for line in io.lines(file) do Put(line) if random(3) == 1 then break end end end,
  function()
    local inner <close> = Armed({ Any() })
    local file <close> = io.open(file)
    Put(file:read(3000))
  end,

  function()
    local tell = lpeg.Cmt(lpeg.P(random(3)), function(_, place) Disturb() return place end)
    local pattern = lpeg.Ct((lpeg.C(tell) + lpeg.P(1) / Callback()) ^ random(0, 2))
    if random(2) == 1 then Armed({ pattern }) end
    weakKeys[Put(pattern)] = true
  end,
  function()
    local pattern = Any()
    if lpeg.type(pattern) == 'pattern' then Put(pattern:match(random(2) == 1 and random(1000000) or Text())) end
  end,
  function() Put(json.encode(random(2) == 1 and AnyTable() or { a = AnyTable(), { Text(), random(10) } })) end,
  function() Put(json.decode('[{"a":[1,2,{"b":"' .. Text() .. '"}]},null,3.5]')) end,
  function()
    Put(pb.encode('google.protobuf.FileDescriptorProto', setmetatable({ name = random(1000) }, {
      __index = function(_, key)
        Disturb()
        if key == 'dependency' then return { Text(), Text() } end
        if key == 'message_type' then return { { name = Text() }, random(3) == 1 and Armed({}) or nil } end
      end,
    })))
  end,
  function() Put(pb.decode('google.protobuf.FileDescriptorProto', Any())) end,
  function() if random(20) == 1 then package.loaded.pb, pb = nil, nil pb = require 'pb' end end,
  function() local array = Put(ffi.new('int[?]', random(0, 50))) array[random(0, 50)] = random(100) end,
  function() Put(ffi.string(ffi.new('char[?]', random(9), random(65, 90)))) end,

  function() Put(coroutine.wrap(function() Disturb() coroutine.yield(Any()) Disturb() end)()) end,
  function()
    local routine = coroutine.create(function() pcall(Act) coroutine.yield() Act() end)
    coroutine.resume(routine)
    Disturb()
    coroutine.resume(routine)
    coroutine.close(routine)
  end,
  function() Put(tostring(Any())) end,
  function() Put(('%s %s'):format(Any(), AnyTable())) end,
  function() Put(('a b c'):gsub('%w', Callback())) end,
  function() Put(load(Callback(), Text())) end,
  function() table.sort({ 3, 1, 2, 5, 4 }, function(a, b) Disturb() return a < b end) end,
  function() Disturb() end,
}

Act = function()
  left = left - 1
  acts[random(#acts)]()
end
return function() -- a hook may also fail in here
  while left > 0 do pcall(Act) end
  return 'finished'
end
)";

TEST(RandomScripts, FindEverythingAliveAndInItsPlace) {
  const TemporaryFolder folder;
  std::string lines;
  for (int line = 0; line < 300; ++line) lines += std::string(line, 'x') + std::to_string(line) + "\n";
  Files::Write(folder / "file", lines);

  const int first = NumberFromEnvironment("SEED", 1), end = first + NumberFromEnvironment("RUNS", 5);
  for (int seed = first; seed < end; ++seed) {
    SCOPED_TRACE("SEED=" + std::to_string(seed) + " RUNS=1");
    {
      GameWorld world;
      ClassRegistry::Instance().Add<Chest>();
      const std::vector<Value> arguments = {seed, std::string(folder / "file")};
      world.SetGlobal("Play", world.Scripts().Load(kScript, "random")(arguments));
      while (world.ErrorOf("Play()") != "") {
      }
      world.Step();
    }
    // Those that keep each other.
    for (Part* part : std::set<Part*>(Part::s_living)) {
      if (Part::s_living.contains(part)) std::exchange(part->m_kept, {});
    }
    EXPECT_TRUE(Part::s_living.empty());
  }
}

}  // namespace
}  // namespace Disturbed
