#include <gmock/gmock.h>

#include "cardbattle/sim/core/RandomGenerator.h"
#include "cardbattle/sim/data/Tables.h"
#include "core/bus/MsgManager.h"
#include "core/cipher/Coder.h"
#include "core/files/PackageFiles.h"
#include "core/lua/LuaManager.h"
#include "core/settings/ConfigUtil.h"
#include "engine/device/ClockControl.h"
#include "engine/device/Screen.h"
#include "engine/render/Camera.h"
#include "engine/render/PipelineSettings.h"
#include "engine/render/SceneSettings.h"
#include "engine/values/TypeInfo.h"
#include "scripting/Choose.h"
#include "support/GameWorld.h"
#include "telemetry/ServerLog.h"

using Engine::Node;
using Engine::Table;
using testing::ElementsAre;

namespace {

class FacadeTest : public testing::Test {
 protected:
  // Builds root, hall below it and door below that. Later tests rely on the layer 4 of root and on
  // door being switched off.
  FacadeTest() {
    root->SetLayer(4);
    world.Make("door", world.Make("hall", root))->SetActive(false);
    world.SetGlobal("root", root);
  }

  // What the script returns, as text.
  std::string Run(const std::string& script) {
    // An engine error becomes the result, so failures can be matched like values, and an expected
    // "" means that the script ran through and returned nothing.
    try {
      return world.Run(script);
    } catch (const Engine::Error& error) {
      return error.Message();
    }
  }
  // Notes the messages of a key with their parameters.
  void Hear(const std::string& key) {
    // Each parameter is written as name=Kind:text, so a test sees the type that a Lua value
    // arrived with and not just its value.
    MsgManager::AddListener(key, MsgManager::TableListener([key](const Table& parameters) {
                              std::string text = key;
                              for (const auto& [name, value] : parameters.Items()) {
                                text += " " + name + "=" + value.KindName() + ":" + value.Text();
                              }
                              World::Note(text);
                            }));
  }

  GameWorld world;
  Node* root = world.Make("root");
};

TEST_F(FacadeTest, OneScriptCallsAllOverTheGame) {
  // Several results are joined to check two things at once: "15" is a count of 1 followed by
  // element 0, which is 5. The regular expressions aren't Lua patterns, so '%d' finds no digit;
  // the four backslashes shrink to two in C++ and to one in Lua. SecToHMS lets hours run past a
  // day: 90061 = 25 * 3600 + 61. The action id 8294967296 doesn't fit in 32 bits.
  const std::pair<const char*, const char*> cases[] = {
      {"return table.concat(MVUtil.GetParamList('[12][34]ok'), ', ')", "12, 34, 34, 34"},
      {"return MVUtil.GetClientActionId(1, 0, 0)", "8294967296"},
      {"return MVUtil.AddParamList({1, 'x'}) .. MVUtil.AddParam(nil)", "[1][x]"},
      {"local l = Util.GetParamList('[5]') return l.Count .. l[0]", "15"},
      {"return MVUtil.GetVersion()", "1.0"},
      {"return MVUtil.FilterEmoji('é😀x')", "éx"},
      {"return tostring(MVUtil.RegexIsMatch('a1', '%d'))", "false"},
      {"return tostring(MVUtil.RegexIsMatch('a1', '\\\\d'))", "true"},
      {"return MVUtil.GetMd5('abc')", "900150983cd24fb0d6963f7d28e17f72"},
      {"return MVUtil.DecryptString(MVUtil.EncryptString('online'))", "online"},
      {"return tostring(MVUtil.EncryptString(' ')) .. tostring(MVUtil.DecryptString(nil))", "nilnil"},
      {"return MVUtil.GetDragonModelName(3, 2)", "dragon_3_2"},
      {"return MVUtil.GetCurLanguageString(4)", "spain"},
      {"return tostring(MVUtil.EnabledNotification())", "false"},
      {"return Util.SecToHMS(90061)", "25:01:01"},
      {"return Util.LongValueToString(1234567, 2)", "1.23m"},
      {"return Util.UnixTimeToDateTime(0).year", "1970"},
      {"return tostring(Util.UnixTimeToDateTime(0))", "01/01/1970 00:00:00"},
      {"return Util.Max({3, 9}) .. Util.GetPlatform()", "9android"},
      {"return tostring(Util.fileAccess)", "true"},
      {"local sb = Engine.TextBuilder() MVUtil.AddJsonInt(MVUtil.WriteString(sb, 'q\"'), 'a', 5) "
       "MVUtil.AddJsonBool(sb, 'b', true) return sb:ToString()",
       R"("q\"""a":5,"b":true,)"},
  };
  for (const auto& [script, expected] : cases) EXPECT_EQ(Run(script), expected) << script;
}

TEST_F(FacadeTest, ScriptsNameTheVersionsOfTheBattle) {
  TestTables tables;
  tables.basic[192] = 7;
  // The last part of the code is the 7 put into entry 192 of the basic table.
  EXPECT_EQ(Run("return MVUtil.GetClientBattleVersionCode()"), "0-6-0-0-0-7");
}

TEST_F(FacadeTest, PlacesAreDrawnByTheirWeight) {
  // Without any weight the last place is chosen, and an empty list gives -1.
  EXPECT_EQ(Scripting::Choose({0, 0, 0}, nullptr), 2);
  EXPECT_EQ(Scripting::Choose({}, nullptr), -1);
  // Places count from 0 even for Lua, so the only weight, in the second place, gives 1.
  EXPECT_EQ(Run("return MVUtil.Choose({0, 1.5, 0})"), "1");
  // Two generators with one seed must choose alike, which shows that a draw depends on nothing but
  // the weights and the generator.
  RandomGeneraotr generator(7), same(7);
  int counts[3] = {};
  for (int draw = 0; draw < 4000; ++draw) {
    const int32_t place = Scripting::Choose({1, 0, 3}, &generator);
    ++counts[place];
    ASSERT_EQ(place, Scripting::Choose({1, 0, 3}, &same));
  }
  // Weight 1 of 4 should win about 1,000 of 4,000 draws. The standard deviation is about 27, so
  // 150 leaves ample room, and a weight of 0 must never win.
  EXPECT_NEAR(counts[0], 1000, 150);
  EXPECT_EQ(counts[1], 0);
}

TEST_F(FacadeTest, ScriptsSeeTheSafeAreaAsFourNumbers) {
  // The screen is shared by the whole process, so its old values are put back at the end.
  const auto before = Engine::Screen::current;
  Engine::Screen::current.safeArea = {10, 20, 100, 200};
  // The script gets two corners instead of a corner and a size: 10 + 100 = 110 and 20 + 200 = 220.
  EXPECT_EQ(Run("return table.concat({MVUtil.GetScreenSafeArea()}, ' ')"), "10.0 20.0 110.0 220.0");
  Engine::Screen::current = before;
}

TEST_F(FacadeTest, ScriptsFindAndChangeNodes) {
  // The door is found although it is switched off and sits two levels down.
  EXPECT_EQ(Run("return Util.GetTrans(root, 'door').name"), "door");
  // A name that isn't found leaves no entry in the table and raises no error.
  EXPECT_EQ(Run("local found = {} Util.GetAllTrans(root, {'door', 'none'}, found) "
                "return found.door.name .. tostring(found.none)"),
            "doornil");
  EXPECT_EQ(Run("return Util.GetAllTrans(root, 'hall').Count"), "1");
  // Activating root reaches its descendants too; the door was off until now.
  EXPECT_EQ(Run("Util.SetActive(root, true) return tostring(Util.GetActive(Util.GetTrans(root, 'door')))"), "true");
  // The inner call adds an empty child to root, the outer one puts a copy of hall below it. The
  // copy takes on layer 4 from its new parent.
  EXPECT_EQ(Run("return Util.AddChild(Util.AddChild(root), Util.GetTrans(root, 'hall')).layer"), "4");
  // Counts root, hall, door, the empty child and the copies of hall and door, so it depends on the
  // line before.
  EXPECT_EQ(Run("return MVUtil.GetTransAllNodeCount(root)"), "6");
  // The script still holds a value for the destroyed node, and IsTransNull has to tell that from a
  // live one.
  EXPECT_EQ(Run("local hall = Util.GetTrans(root, 'hall') Engine.Scene.DestroyNow(hall) "
                "return tostring(MVUtil.IsTransNull(hall)) .. tostring(MVUtil.IsGameObjectNull(root)) .. "
                "tostring(MVUtil.IsComponentNull(nil))"),
            "truefalsetrue");
}

TEST_F(FacadeTest, ScriptsFindAndSetCameras) {
  auto* camera = World::Make("eye", root)->Add<Engine::Camera>();
  // The camera draws layer 3 alone. Asking for 35 finds it as well, because the layer wraps at 32
  // and 35 - 32 = 3.
  camera->cullingMask = 1 << 3;
  EXPECT_EQ(Run("return Util.FindCameraForLayer(35).node.name .. tostring(Util.FindCameraForLayer(4))"), "eyenil");
  EXPECT_EQ(Run("MVUtil.SetUrpBaseCameraPostProcessingActive(true, root, 'eye')"), "");
  EXPECT_TRUE(camera->postProcessing);
  // A node without a camera is passed over without an error.
  EXPECT_EQ(Run("MVUtil.SetUrpBaseCameraPostProcessingActive(true, root, 'hall')"), "");
}

TEST_F(FacadeTest, TheServerHearsOfMissingAnimators) {
  struct : ServerLog {
    // Notes the report instead of sending it and never calls either answer.
    int32_t Send(std::string_view content, int32_t, const Answer&, const Answer&) override {
      World::Note(std::string(content));
      return 1;
    }
  } server;
  const ScopedPort<ServerLog> plug(&server);
  Node* node = root;
  // Each node becomes the parent of the next, so the chain runs from root through a to e.
  for (const char* name : {"a", "b", "c", "d", "e"}) node = World::Make(name, node);
  world.SetGlobal("deep", node);
  EXPECT_EQ(Run("MVUtil.PlayAnimatorClip(deep, 'Open') MVUtil.PlayAnimatorClip(nil, 'Open') "
                "MVUtil.PlayAnimatorClip(deep, 'Open', 0.5)"),
            "");
  // The report holds the clip and five names from the node upwards, so root as the sixth is left
  // out. The third call asks for the same clip on the same node and adds no second report.
  EXPECT_THAT(world.TakeTrace(), ElementsAre("[bugtracker]Open>e:d:c:b:a:"));
  // The call with nil is logged as an error and sends nothing to the server.
  EXPECT_THAT(world.log.Texts(Engine::LogType::Error), ElementsAre("GetTrans trans null"));
}

TEST_F(FacadeTest, ScriptsSetHowThePictureIsDrawn) {
  // Starts from another value, so that the change made by the script can be seen.
  Engine::SceneSettings::current.anisotropicFiltering = Engine::AnisotropicFiltering::Enable;
  EXPECT_EQ(Run("MVUtil.SetQualitySettingAnisotropicFiltering(2)"), "");
  EXPECT_EQ(Engine::SceneSettings::current.anisotropicFiltering, Engine::AnisotropicFiltering::ForceEnable);

  const Engine::Ref<Engine::PipelineSettings> pipeline = Engine::New<Engine::PipelineSettings>();
  world.SetGlobal("pipeline", pipeline.Get());
  EXPECT_EQ(Run("DeviceManager.URPAssets = pipeline DeviceManager.ResetRenderScale(1280, 0) "
                "return DeviceManager.URPAssets.maximumWidth"),
            "1280");
  // The script side lets go of the settings before they are destroyed below.
  EXPECT_EQ(Run("DeviceManager.URPAssets = nil return tostring(DeviceManager.URPAssets)"), "nil");
  DestroyNow(pipeline);
}

TEST_F(FacadeTest, MessagesAreReadFromTheirText) {
  // The result joins the event, the count, the type and the value. The second "a" doesn't replace
  // the first, and "b" is dropped for its kind "vec", so one parameter is left.
  EXPECT_EQ(Run(R"(local text = '[{"event":"go","params":[["a","int","3"],["a","string","x"],["b","vec","1"]]}]'
                   local found
                   MVUtil.GetMsgParamsByString(text, function(event, params)
                     found = event .. params.Count .. math.type(params.a) .. params.a
                   end)
                   return found)"),
            "go1integer3");
  // The callback is error itself, so reaching the 1 proves that it was not called and that broken
  // text raises nothing.
  EXPECT_EQ(Run("MVUtil.GetMsgParamsByString('{}', error) MVUtil.GetMsgParamsByString('[', error) return 1"), "1");
  EXPECT_THAT(Run(R"(MVUtil.GetMsgParamsByString('[{"event":"go","params":[["a","int","x"]]}]', print))"),
              testing::HasSubstr("The parameter cannot be read: x"));
}

TEST_F(FacadeTest, FixedMessagesGoOutWithTheirParameters) {
  // Listens to both grid messages, although the script's update sends just the one for builds; the
  // six notes come from its six calls.
  for (const char* key :
       {"SLGBattle:action_start_battle", "SLGBattle:action_quit_battle", "Loading:action_check_progress",
        "MainCityNpc:action_update_grid_info_by_area", "MainCityNpc:action_update_grid_info_by_build", "Shop:buy"}) {
    Hear(key);
  }
  EXPECT_EQ(Run("MVUtil.StartSLGBattle('x') MVUtil.EndSLGBattle('y') MVUtil.UpdateLoadingProgress(0.5, 1) "
                "MVUtil.UpdateNpcGridInfo({1, 2}, {0, 1}, {}) MVUtil.BroadcastMsgToNative('Shop:buy', '{}') "
                "MVUtil.BroadcastMsgToNativeWithParam('Shop:buy', {count = 3})"),
            "");
  const std::vector<std::string> trace = world.TakeTrace();
  ASSERT_EQ(trace.size(), 6u);
  EXPECT_EQ(trace[0], "SLGBattle:action_start_battle battle_input=Text:x");
  EXPECT_EQ(trace[1], "SLGBattle:action_quit_battle");
  // The script passes 1 as an integer, yet it arrives as Float like 0.5. The lb_id is added on the
  // way, not given by the script.
  EXPECT_EQ(trace[2],
            "Loading:action_check_progress cur_min_progress=Float:0.5 cur_max_progress=Float:1 lb_id=Int32:62079");
  EXPECT_THAT(trace[3], testing::StartsWith("MainCityNpc:action_update_grid_info_by_build id_list=List"));
  // Plain text travels as a parameter named str, while the table in the next message keeps its own
  // names and its integer arrives as Int64.
  EXPECT_EQ(trace[4], "Shop:buy str=Text:{}");
  EXPECT_EQ(trace[5], "Shop:buy count=Int64:3");
}

TEST_F(FacadeTest, SettingsKeepTheKindOfTheirValue) {
  ConfigUtil::Init();
  Run("MVUtil.ModifyField('DeviceType', 1) MVUtil.ModifyField('VERSION', '1.10')");
  EXPECT_TRUE(ConfigUtil::GetField(ConfigType::DeviceType).IsInt());
  // Kept as text, the version retains its last zero; as a number it would become 1.1.
  EXPECT_EQ(ConfigUtil::GetStringField(ConfigType::VERSION), "1.10");
}

TEST_F(FacadeTest, LogLinesBeginWithTheTime) {
  // A fixed clock gives each line the same beginning, "2.5>".
  Engine::ClockControl::SetRealTime(2.5);
  Run("MVUtil.RecordView('Shop', 'Open') MVUtil.Log(nil) MVUtil.LogError('x') "
      "MVUtil.onRecordView = function(window, name) MVUtil.LogWarning(window .. name) end "
      "MVUtil.RecordView('Shop', 'Open') MVUtil.onRecordView = nil");
  // The first RecordView leaves no line because no listener was set yet, and Log(nil) leaves the
  // bare time. The script removes its listener at the end.
  EXPECT_THAT(world.log.Texts(), ElementsAre("2.5>", "2.5>x", "2.5>ShopOpen"));
}

// A content package with one enciphered file.
struct OnePackage : PackageFiles {
  std::optional<std::vector<uint8_t>> LoadBytes(std::string_view package, std::string_view asset) override {
    if (package != "static_files" || asset != "heroes") return {};
    // Compresses first and enciphers second, so the reader has to undo the two in the opposite
    // order.
    return Coder::SetBytes(Coder::Compress(Engine::Bytes{'a', 'b', 'c'}));
  }
  // Puts this object in place as the game's package files for as long as it lives.
  ScopedPort<PackageFiles> plug{this};
};

TEST_F(FacadeTest, ScriptsReadFilesOfTheGame) {
  const OnePackage package;
  // A file that the package doesn't have gives nil rather than an error.
  EXPECT_EQ(Run("return MVUtil.GetStaticFile('heroes') .. tostring(MVUtil.GetStaticFile('none'))"), "abcnil");

  // No LuaManager exists yet, so there are no game scripts for DoFile to load into.
  EXPECT_THAT(Run("MVUtil.DoFile('shop.prices')"), testing::HasSubstr("No scripts are running."));
  // The files have to be there before LuaManager is added, since adding it runs Main.
  world.Write("resources/Lua/MockLua.lua", "");
  world.Write("resources/Lua/Main.lua", "function Main() MVUtil.DoFile('shop.prices') end");
  world.Write("resources/Lua/shop/prices.lua", "price = 5");
  World::Make("Game")->Add<LuaManager>();
  // The dot in 'shop.prices' stood for a folder, and the price became a global of the game's own
  // Lua.
  EXPECT_EQ(LuaManager::GameLua()->Global("price").Text(), "5");
  EXPECT_THAT(Run("MVUtil.DoFile('shop.none')"), testing::HasSubstr("There is no module shop.none"));
}

}  // namespace
