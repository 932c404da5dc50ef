/*
 * Follows messages of the form "Plugin:action" through the bus to whoever answers them. Script
 * handlers, links to other keys and C++ listeners are registered for a key; without them the
 * default route takes the first part as a plugin and runs the action on its system class, script
 * table or window. The classes here note what reaches them in the world's trace, and scripts write
 * to a global named log. Scripts have to be started with RunScripts before they can hear anything.
 */
#include "core/bus/MsgManager.h"

#include <gmock/gmock.h>

#include "core/bus/Manager.h"
#include "core/bus/Messenger.h"
#include "core/bus/PluginManager.h"
#include "core/bus/PluginWindows.h"
#include "core/lua/LuaManager.h"
#include "engine/script/ScriptState.h"
#include "engine/values/ClassInfo.h"
#include "engine/values/Dictionary.h"
#include "engine/values/Error.h"
#include "engine/values/TypeInfo.h"
#include "support/GameWorld.h"

using Engine::LogType;
using Engine::Table;
using Engine::Value;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

// What the default route finds by name.
class MarketCtl {
 public:
  static void Init() { World::Note("market init"); }
  // Marks the message as handled and adds a value, which the sender gets from BroadcastWithReturn.
  LuaReturn sell(const Table& parameters) {
    World::Note("sell " + parameters.Get("what").Text());
    LuaReturn answer(true, false);
    answer.m_ret = 5;
    return answer;
  }
  void look(const Table& parameters) {
    for (const auto& [name, value] : parameters.Items()) World::Note(name + " " + value.KindName());
  }
  void fail(const Table&) { throw Engine::KeyMissing("gone"); }

  static void Describe(Engine::TypeInfo<MarketCtl>& type) {
    type.Method<&Init>("Init")
        .Method<&MarketCtl::sell>("sell")
        .Method<&MarketCtl::look>("look")
        .Method<&MarketCtl::fail>("fail");
  }
};

class ViewBase : public Engine::Component {
 public:
  // Notes the action, then param, then args, with an empty text for one that is missing. The
  // position of "hat" in the note therefore tells which of the two carried the table.
  void action_execute(const Table& message) {
    std::string text = "window";
    for (const char* name : {"action", "param", "args"}) {
      const Value& value = message.Get(name);
      text += " " + (value.Is<Table>() ? value.Get<Table>().Get("what").Text() : value.Text());
    }
    World::Note(text);
  }
  static void Describe(Engine::TypeInfo<ViewBase>& type) { type.Method<&ViewBase::action_execute>("action_execute"); }
};

// Hears beside the controller, when a message goes to the whole window.
class WindowPart : public ViewBase {
 public:
  static void Describe(Engine::TypeInfo<WindowPart>& type) { type.Base<ViewBase>(); }
};

namespace {

// The fixture is the PluginWindows port itself. The class registry outlives a test, so the classes
// are added only if an earlier test has not done so.
class BusTest : public testing::Test, PluginWindows {
 protected:
  BusTest() {
    Engine::ClassRegistry& registry = Engine::ClassRegistry::Instance();
    if (!registry.Find("MarketCtl")) {
      registry.Add<MarketCtl>();
      registry.Add<ViewBase>();
      registry.Add<WindowPart>();
    }
  }

  // Without force only a window that already exists is returned, so a message that may not open
  // one finds nobody.
  Engine::Node* CreateWindow(std::string_view, bool force) override { return force || window ? Window() : nullptr; }
  Engine::Node* Window() {
    if (!window) {
      window = World::Make("window");
      window->Add<ViewBase>();
    }
    return window;
  }

  // Main.lua defines an empty Main and then runs the test's own lines as it is loaded. Both files
  // must be written before LuaManager is added, since that starts the scripts.
  void RunScripts(const std::string& main) {
    world.Write("resources/Lua/MockLua.lua", "");
    world.Write("resources/Lua/Main.lua", "function Main() end " + main);
    World::Make("Game")->Add<LuaManager>();
  }
  static std::string Global(std::string_view name) { return LuaManager::GameLua()->Global(name).Text(); }

  GameWorld world;
  Engine::Ref<Engine::Node> window;
  ScopedPort<PluginWindows> plug{this};
};

// The script's second answer, true, makes Broadcast return true and keeps the message from the C++
// listener, yet the link is still followed. BroadcastWithReturn gives the third answer, 7, and
// leaves the link alone here.
TEST_F(BusTest, AMessageGoesFromScriptsOverLinksToListeners) {
  RunScripts(R"(
    log = ''
    MsgManager.AddListener('Shop:buy', function(t) log = log .. 'buy ' .. t.what .. ';' return true, true, 7 end)
    MsgManager.AddListener('Log:add', function(t) log = log .. 'add ' .. t.what .. ';' end))");
  MsgManager::AddListener("Shop:buy", "Log:add", true);
  MsgManager::AddListener("Shop:buy", [](const Table&) { World::Note("listener"); });

  EXPECT_TRUE(MsgManager::Broadcast("Shop:buy", {{"what", "hat"}}));
  EXPECT_EQ(Global("log"), "buy hat;add hat;");
  EXPECT_THAT(world.TakeTrace(), IsEmpty());

  const LuaReturn answer = MsgManager::BroadcastWithReturn("Shop:buy", {{"what", "coat"}});
  EXPECT_EQ(answer.m_ret.AsInt32(), 7);
  EXPECT_EQ(Global("log"), "buy hat;add hat;buy coat;");
}

// None of the four handlers of A:x returns true, and the broken one is only logged, so the DEFAULT
// handlers run. The first of them, d, answers true and so keeps e from being called. Its second
// answer, false, becomes the result and lets the C++ listener hear the message.
TEST_F(BusTest, DefaultHandlersStepInForThoseWhoDidNotHandleIt) {
  RunScripts(R"(
    log = ''
    local function Add(key, name, ...)
      local answers = {...}
      MsgManager.AddListener(key, function() log = log .. name return table.unpack(answers) end)
    end
    Add('A:x', 'a', false)
    Add('A:x', 'b')                    -- nothing counts as not handled
    Add('A:x', 'c', 1)                 -- and so does a number
    MsgManager.AddListener('A:x', function() error('broken') end)
    Add('A:x:DEFAULT', 'd', true, false)
    Add('A:x:DEFAULT', 'e', true))");
  MsgManager::AddListener("A:x", [] { World::Note("listener"); });

  EXPECT_FALSE(MsgManager::Broadcast("A:x"));
  EXPECT_EQ(Global("log"), "abcd");
  EXPECT_THAT(world.TakeTrace(), ElementsAre("listener"));
  EXPECT_THAT(world.log.Texts(LogType::Exception), ElementsAre(HasSubstr("broken")));
}

// The handlers are walked while the list may grow, so Second hears the very message that added it.
// It is in the list once, so taking it off a second time is an error in the log.
TEST_F(BusTest, HandlersAddedMeanwhileHearTheMessage) {
  RunScripts(R"(
    log = ''
    local function Second() log = log .. '2' end
    MsgManager.AddListener('A:x', function() log = log .. '1' MsgManager.AddListener('A:x', Second) end)
    function TakeOff() MsgManager.LuaRemoveListener('A:x', Second) MsgManager.LuaRemoveListener('A:x', Second) end)");
  MsgManager::Broadcast("A:x");
  EXPECT_EQ(Global("log"), "12");
  LuaManager::GetLuaFunction("TakeOff")();
  EXPECT_THAT(world.log.Texts(LogType::Error), ElementsAre("RemoveListener LuaFunction not exist: A:x"));
}

// Links are followed before a key's own listeners, so B:x is noted first. The link from B:x back
// to A:x is not followed again, and each listener hears the message once.
TEST_F(BusTest, ARingOfLinksEnds) {
  MsgManager::AddListener("A:x", "B:x", true);
  MsgManager::AddListener("B:x", "A:x", true);
  for (const char* key : {"A:x", "B:x"}) {
    MsgManager::AddListener(key, [key] { World::Note(key); });
  }
  MsgManager::Broadcast("A:x");
  EXPECT_THAT(world.TakeTrace(), ElementsAre("B:x", "A:x"));
}

// A message with a table, even an empty one, is another kind than one without. Each key gets both
// kinds, and its listener notes only its own.
TEST_F(BusTest, ListenersHearMessagesOfTheirKindAlone) {
  MsgManager::AddListener("A:x", [] { World::Note("plain"); });
  MsgManager::AddListener("B:x", [](const Table&) { World::Note("table"); });
  for (const char* key : {"A:x", "B:x"}) {
    MsgManager::Broadcast(key);
    MsgManager::Broadcast(key, {});
  }
  EXPECT_THAT(world.TakeTrace(), ElementsAre("plain", "table"));

  // A key keeps to the kind of its first listener: adding or removing the other kind throws.
  // Removing from a key nobody has used is merely logged.
  EXPECT_THROW(MsgManager::AddListener("A:x", [](const Table&) {}), Messenger::ListenerException);
  EXPECT_THROW(MsgManager::RemoveListener("A:x", [](const Table&) {}), Messenger::ListenerException);
  MsgManager::RemoveListener("C:x", MsgManager::Listener([] {}));
  EXPECT_TRUE(world.log.Has(LogType::Error,
                            "Attempting to remove listener for type \"C:x\" but Messenger doesn't know "
                            "about this event type."));
}

struct Ears {
  void Hear() { World::Note("heard"); }
};

// Object and method together identify a listener. Added twice it is held twice, so one removal
// leaves one of them.
TEST_F(BusTest, AListenerIsTakenOffByItsMethod) {
  Ears ears;
  MsgManager::AddListener("A:x", &ears, &Ears::Hear);
  MsgManager::AddListener("A:x", &ears, &Ears::Hear);
  MsgManager::RemoveListener("A:x", &ears, &Ears::Hear);
  MsgManager::Broadcast("A:x");
  EXPECT_THAT(world.TakeTrace(), ElementsAre("heard"));
  MsgManager::UnInit();
  MsgManager::Broadcast("A:x");
  EXPECT_THAT(world.TakeTrace(), IsEmpty());
}

// The plugin Market is answered by the class MarketCtl, whose Init runs before its first action,
// and Bank by the script table of that name. An exception from an action is logged and does not
// reach the sender.
TEST_F(BusTest, SystemsAndScriptTablesRunTheActionsOfTheirPlugins) {
  RunScripts("Bank = { pay = function(t) log = 'paid ' .. tostring(t and t.what) end }");
  PluginManager::RegistPlugin("Market", Plugin::SYSTEM);
  PluginManager::RegistPlugin("Bank", Plugin::LUA);

  EXPECT_EQ(MsgManager::BroadcastWithReturn("Market:sell", {{"what", "hat"}}).m_ret.AsInt32(), 5);
  EXPECT_THAT(world.TakeTrace(), ElementsAre("market init", "sell hat"));
  MsgManager::Broadcast("Market:fail");
  EXPECT_THAT(world.log.Texts(LogType::Exception), ElementsAre(HasSubstr("gone")));

  MsgManager::Broadcast("Bank:pay", {{"what", "hat"}});
  EXPECT_EQ(Global("log"), "paid hat");
  MsgManager::Broadcast("Bank:pay");
  EXPECT_EQ(Global("log"), "paid nil");
  // Nobody is there for these.
  for (const char* key : {"Bank:beg", "Market:buy", "Nobody:x", "Bank:pay:x", "Bank"}) MsgManager::Broadcast(key);
  EXPECT_EQ(Global("log"), "paid nil");
}

// The false of the link means that its message must not open the window. A message sent straight
// to the plugin does open it.
TEST_F(BusTest, AWindowIsOpenedUnlessALinkForbidsIt) {
  PluginManager::RegistPlugin("Shop", Plugin::UI);
  MsgManager::AddListener("A:x", "Shop:shy", false);
  MsgManager::Broadcast("A:x");
  EXPECT_FALSE(window);

  MsgManager::Broadcast("Shop:item[3]", {{"what", "hat"}});
  // The action's name is made fit for a method: the brackets become underscores and the digit a d,
  // so item[3] arrives as item_d_.
  EXPECT_THAT(world.TakeTrace(), ElementsAre("window item_d_ hat "));
  window->SetActive(false);
  // The window exists now but is hidden, and the message of the link neither reaches it nor shows
  // it.
  MsgManager::Broadcast("A:x");
  EXPECT_THAT(world.TakeTrace(), IsEmpty());
  MsgManager::BroadcastWithReturn("Shop:item[3]", {{"what", "coat"}});
  MsgManager::Broadcast("Shop:item");
  EXPECT_TRUE(window->IsActive());
}

// With a table both components of the window hear the message, without one only the controller
// does. BroadcastWithReturn asks the controller alone and passes the table as args and not as
// param.
TEST_F(BusTest, OnlyMessagesWithATableGoToTheWholeWindow) {
  PluginManager::RegistPlugin("Shop", Plugin::UI);
  Window()->Add<WindowPart>();
  MsgManager::Broadcast("Shop:x", {{"what", "hat"}});
  EXPECT_THAT(world.TakeTrace(), ElementsAre("window x hat ", "window x hat "));
  MsgManager::Broadcast("Shop:x");
  EXPECT_THAT(world.TakeTrace(), ElementsAre("window x  "));
  MsgManager::BroadcastWithReturn("Shop:x", {{"what", "hat"}});
  EXPECT_THAT(world.TakeTrace(), ElementsAre("window x  hat"));
}

TEST_F(BusTest, ScriptsBroadcastWithoutTellingSecrets) {
  PluginManager::RegistPlugin("Market", Plugin::SYSTEM);
  // Registering the plugin has already noted "market init", which would otherwise stand before the
  // notes compared below.
  world.TakeTrace();
  // The text #null# arrives as a null. The password reaches the action unchanged, and only its
  // value in the log is replaced by stars.
  RunScripts("MsgManager.LuaBroadcast('Market:look', { password = 'abc', none = '#null#', what = 'hat' })");
  EXPECT_THAT(world.TakeTrace(), ElementsAre("none Null", "password Text", "what Text"));
  EXPECT_THAT(world.log.Texts(LogType::Error), ElementsAre("none: null", "password: ***", "what: hat"));
}

// Before the scripts run, BroadcastToLua has nobody to call and does nothing. Later an error
// raised in the callback is dropped without a line in the log.
TEST_F(BusTest, ScriptsHearOfEventsThroughOneFunction) {
  MsgManager::BroadcastToLua("A:x", "nobody");
  RunScripts(R"(
    MsgManager.SetMsgToLuaCbk(function(key, text) log = key .. ' ' .. text error('ignored') end)
    MsgManager.AddListener('A:x', function(t) return true, true, t == nil end)
    MsgManager.AddListener('A:y', 'A:x', true)
    answer = MsgManager.LuaBroadcast('A:y').m_ret)");
  EXPECT_EQ(Global("answer"), "True");
  MsgManager::BroadcastToLua("A:x", "{}");
  EXPECT_EQ(Global("log"), "A:x {}");
  EXPECT_THAT(world.log.Texts(), IsEmpty());
}

// Five calls leave four lines: the empty key is passed over in silence. The number is reported as
// Int64, the type a whole number from a script has here.
TEST_F(BusTest, RegistrationsThatMakeNoSenseAreLogged) {
  RunScripts(R"(
    MsgManager.AddListener('', print)
    MsgManager.AddListener('A:x', nil)
    MsgManager.AddListener('A:x', 5)
    MsgManager.LuaRemoveListener('A:x', print)
    MsgManager.LuaRemoveListener('A:x', nil))");
  EXPECT_THAT(world.log.Texts(LogType::Error),
              ElementsAre("## Register LuaFunction null. ## key = A:x",
                          "[Register LuaFunction type error.] key = A:x  type = Int64",
                          "RemoveListener key not exist: A:x", "RemoveListener param error. "));
}

// A plugin name can hold several types at once, and LUA goes before UI. Registering a type twice
// is refused with an error, and -1 takes off all types.
TEST_F(BusTest, TheHighestTypeAnswersForAPlugin) {
  PluginManager::RegistPlugin("Shop", Plugin::UI);
  PluginManager::RegistPlugin("Shop", Plugin::LUA);
  PluginManager::RegistPlugin("Shop", Plugin::UI);
  EXPECT_EQ(PluginManager::GetPlugin("Shop")->GetPluginType(), Plugin::LUA);
  PluginManager::UnregisterPlugin("Shop", Plugin::LUA);
  EXPECT_EQ(PluginManager::GetPlugin("Shop")->GetPluginType(), Plugin::UI);
  PluginManager::UnregisterPlugin("Shop", -1);
  EXPECT_EQ(PluginManager::GetPlugin("Shop"), nullptr);
  EXPECT_THAT(world.log.Texts(LogType::Error), ElementsAre("[Plugin System not exist.]: Shop",
                                                           "[RegistPlugin]: plugin of this type has exist. Shop , UI"));
}

// Manager only gathers the names, and PluginRegister hands them on to PluginManager. A second
// entry for the same name is reported, and LUA is the type that answers in the end.
TEST_F(BusTest, PluginsAreCollectedUntilTheManagersStand) {
  Manager::RegistPlugin("Bank", Plugin::SYSTEM);
  Manager::RegistPlugin("Bank", Plugin::LUA);
  EXPECT_EQ(PluginManager::GetPlugin("Bank"), nullptr);
  Manager::PluginRegister();
  EXPECT_EQ(PluginManager::GetPlugin("Bank")->GetPluginType(), Plugin::LUA);
  EXPECT_THAT(world.log.Texts(LogType::Error), ElementsAre("[plugin: Bank is exist!!"));
}

// A key must name its type after the colon. The match is exact: 5.0 does not pass as Int32, and a
// null does not pass even where the key says Null.
TEST_F(BusTest, CheckedTablesNameTheTypesOfTheirValues) {
  EXPECT_TRUE(MsgManager::CheckParam({{"count:Int32", 5}, {"name:Text", "x"}}));
  EXPECT_FALSE(MsgManager::CheckParam({{"count", 5}}));
  EXPECT_FALSE(MsgManager::CheckParam({{"count:Int32", 5.0}}));
  EXPECT_FALSE(MsgManager::CheckParam({{"count:Null", nullptr}}));
}

}  // namespace
