/*
 * Checks what DataOp reads from the operators' JSON tables: client settings, service switches,
 * chances for questions, and notices. Send pushes a table, and the getters then work from it.
 * Client settings and switches follow each new push, while the maintenance notice keeps what was
 * first found. Tables and app id are static, so the fixture sets them anew for each test.
 */
#include "data/tables/DataOp.h"

#include <gmock/gmock.h>

#include <set>

#include "core/settings/Const.h"
#include "data/servertables/Database.h"
#include "support/GameWorld.h"

using Engine::LogType;
using testing::ElementsAre;

namespace {

struct OperatorsTables : testing::Test {
  OperatorsTables() {
    Const::APP_ID = "game1";
    Forget();
  }
  ~OperatorsTables() override { Forget(); }

  static void Forget() {
    BinDatabase::Init();
    Database::Init();
  }
  // A newer version of the table, as a push brings it.
  static void Send(const std::string& name, std::string_view json) {
    // With the number 0 the device numbers the versions itself, so each push counts as newer than
    // the last.
    BinDatabase::AddTable(name, 0, {json.begin(), json.end()}, 0, 1);
  }
  static void SendInfo(std::string_view info) {
    const JSONObject settings(JSONObject::Type::OBJECT), all(JSONObject::Type::OBJECT);
    // The settings are JSON text inside a JSON string, filed under the app's id. That is why an
    // APP_ID of game2 finds nothing later.
    settings.AddField("extra_info", JSONObject::StringJson(info));
    all.AddField("game1", settings);
    Send("op_client_conf", all.print());
  }

  GameWorld world;
};

TEST_F(OperatorsTables, SettingsOfTheClientAreReadAnew) {
  EXPECT_FALSE(DataOp::GetOpClientConfJson());
  EXPECT_EQ(DataOp::GetMaxInitLimitTime(), 5);
  EXPECT_FALSE(DataOp::GetCmpSwitch());
  EXPECT_EQ(DataOp::GetCmpSettingID(), std::nullopt);
  EXPECT_EQ(DataOp::GetIdfaUiSetting(), "");
  EXPECT_TRUE(DataOp::GetConfigSdkSwitchInfo().IsEmpty());

  SendInfo(R"({"max_init_limit_time":2.5,"show_cmp":{"android":1,"ios":0},"cmp_setting_id":{"android":"abc"},
               "ui_setting_conf":{"ui_setting_android_proportion":"0:0:100:0"}})");
  EXPECT_EQ(DataOp::GetMaxInitLimitTime(), 2.5f);
  EXPECT_TRUE(DataOp::GetCmpSwitch());
  EXPECT_EQ(DataOp::GetCmpSettingID(), "abc");
  EXPECT_EQ(DataOp::GetIdfaUiSetting(), "0:0:100:0");

  SendInfo("{}");
  EXPECT_EQ(DataOp::GetMaxInitLimitTime(), 5);
  Const::APP_ID = "game2";
  EXPECT_FALSE(DataOp::GetOpClientExtraInfo());
}

TEST_F(OperatorsTables, ServicesAreOnUnlessSwitchedOff) {
  const auto entries = [](const DataOp::Switches& switches) {
    std::string text;
    for (const auto& [name, isOn] : switches) text += name + (isOn ? "+" : "-");
    return text;
  };
  EXPECT_EQ(entries(DataOp::GetProjectSdkInitDict()), "max+adjust+");
  SendInfo(R"({"sdk_switch_new":{"adjust":3,"max":2,"other":1,"off":0,"odd":9}})");
  // 1 and 3 read as on; 0, 2 and 9 as off. The project's dictionary holds just max and adjust, in
  // that order, and both are on when nothing is configured.
  EXPECT_EQ(entries(DataOp::GetConfigSdkSwitchInfo()), "adjust+max-other+off-odd-");
  EXPECT_EQ(entries(DataOp::GetProjectSdkInitDict()), "max-adjust+");
}

TEST_F(OperatorsTables, QuestionsAreDrawnByTheirChances) {
  bool asksFirst = true, asksSystem = true;
  const auto draw = [&](std::string_view chances) {
    return DataOp::GetUiShowBySetting(chances, asksFirst, asksSystem);
  };
  // Three or five parts give 00 without being parsed, so letters don't throw here. Four zeros
  // leave nothing to draw and give 00 too.
  for (const char* usual : {"", "0:0:0:0", "0:0:100", "a:b:c:d:e"}) EXPECT_EQ(draw(usual), "00");
  EXPECT_FALSE(asksFirst || asksSystem);
  // Parts are parsed as the draw reaches them: 100 in third place settles it before the x, while
  // an x in second place throws.
  EXPECT_EQ(draw("0:0:100:x"), "10");
  EXPECT_TRUE(asksFirst && !asksSystem);
  EXPECT_THROW(draw("0:x:100:0"), Engine::FormatError);

  // Ends once each of the four outcomes has come up; an outcome that could not be drawn would make
  // this loop endless.
  std::set<std::string> drawn;
  while (drawn.size() < 4) drawn.insert(draw("25:25:25:25"));
  EXPECT_THAT(drawn, ElementsAre("00", "01", "10", "11"));
}

TEST_F(OperatorsTables, NoticesStayAsTheyWereFirstRead) {
  // A read that finds no table isn't remembered, so the table sent afterwards is still picked up.
  EXPECT_FALSE(DataOp::GetMaintainDict());
  EXPECT_EQ(DataOp::GetUserPrivacyValueByKey("ui1_title"), "");
  Send("op_new_maintain", R"({"a":1})");
  Send("op_client_doc_privacy_policy", R"({"ui1_title":"Hello"})");
  EXPECT_EQ(DataOp::GetMaintainDict().print(), R"({"a":1})");
  Send("op_new_maintain", R"({"a":2})");
  EXPECT_EQ(DataOp::GetMaintainDict().print(), R"({"a":1})");

  EXPECT_EQ(DataOp::GetUserPrivacyValueByKey("ui1_title"), "Hello");
  EXPECT_EQ(DataOp::GetUserPrivacyValueByKey("ui9_title"), "");
  EXPECT_THAT(world.log.Texts(LogType::Error), ElementsAre(R"(_userPrivacyJson = {"ui1_title":"Hello"})"));
}

TEST_F(OperatorsTables, ScriptsGetTheQuestionsApart) {
  // The two out parameters reach Lua as further results, and an id that isn't set arrives as nil.
  world.Run(
      "local text, first, system = DataOp.GetUiShowBySetting('0:0:100:0') "
      "result = text .. tostring(first) .. tostring(system) .. tostring(DataOp.GetCmpSettingID())");
  EXPECT_EQ(world.Run("return result"), "10truefalsenil");
}

}  // namespace
