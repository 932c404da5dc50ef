/*
 * Checks both directions of the bridge between the fight code and the Lua scripts. Outgoing calls
 * land in a script table that writes down what it hears, and label texts come back from a script
 * function by document, field and id. Incoming messages are broadcast by key with a text, and the
 * fixture, which implements the session, presentation and story ports itself, notes in the world's
 * trace which port or event they reach. Init has to run before fight calls are heard, and both
 * Heard() and the trace are emptied by reading, so an expectation covers only what happened since
 * the last one.
 */
#include <gmock/gmock.h>

#include "base/runtime/CFrameTimeMgr.h"
#include "base/runtime/FG_EventSystemMgr.h"
#include "core/bus/MsgManager.h"
#include "core/lua/LuaManager.h"
#include "engine/values/Format.h"
#include "engine/values/TypeInfo.h"
#include "framework/config/show/TextTables.h"
#include "framework/config/stage/MonsterTables.h"
#include "framework/runtime/FightTable.h"
#include "framework/runtime/bridge/FGDocmData.h"
#include "framework/runtime/bridge/FGLua.h"
#include "framework/runtime/bridge/FightPresentation.h"
#include "framework/runtime/bridge/FightSession.h"
#include "framework/runtime/bridge/StartGamePara.h"
#include "framework/runtime/bridge/StoryPlayer.h"
#include "framework/runtime/bridge/UtilFGNotifyLua.h"
#include "support/GameWorld.h"

namespace MavoGame {
namespace {

using Engine::Format;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

// The __index function makes a recorder for whatever name is asked, except LateUpdate, which stays
// nil so that a missing script function is covered too. A nil first argument leaves the bare name
// in the list, and an object is written as its ID. Recorders return the global answer, which a
// test can set. GetFieldCustom notes the id before it decides, so even id 3, which has no text,
// shows up as asked.
constexpr const char* kHearingScripts = R"(
  heard = {}
  FGCSharpCallLua = setmetatable({}, {__index = function(_, name)
    if name == "LateUpdate" then return nil end
    return function(first, second)
      if type(first) == "userdata" then first = first.ID end
      heard[#heard + 1] = name .. (first == nil and "" or (" " .. tostring(first) .. " " .. tostring(second)))
      return answer
    end
  end})
  DataDocm = {GetFieldCustom = function(document, id, field)
    heard[#heard + 1] = id
    if id == 2 then return "STRING1 STRING10 STRING11" end
    if id ~= 3 then return document .. "." .. field end
  end}
)";

class FightBridge : public testing::Test {
 protected:
  FightBridge() { world.StartScripts(kHearingScripts); }
  std::string Heard() { return world.Run("local text = table.concat(heard, ', ') heard = {} return text"); }
  GameWorld world;
};

TEST_F(FightBridge, TheScriptsTableHearsEachEvent) {
  // Called before Init, this leaves no entry in the list below, while GetRand throws because it
  // has a result to deliver.
  FGLua::StartGame();
  EXPECT_THROW(FGLua::GetRand(0, 1), Engine::NullReference);
  world.Run("MavoGame.FGLua.Init()");
  const auto monster = std::make_shared<MonsterCSV>();
  monster->ID = 7;
  FGLua::FixedUpdate();
  // The scripts have no LateUpdate, so the call must pass quietly and add nothing to the list.
  FGLua::LateUpdate();
  FGLua::PauseOrResume(true, false);
  FGLua::ForceLeaveMapDestroy(false, true);
  FGLua::EnterFightGame();
  FGLua::BeginShot();
  FGLua::StartGame();
  FGLua::StartEditClient();
  // The null player arrives as nil, so the recorder writes no arguments, not even the 1.
  FGLua::SetPlayer(nullptr, 1, {});
  FGLua::AddMonster(monster, 50, {});
  EXPECT_EQ(Heard(),
            "FixedUpdate, PauseOrResume true false, ForceLeaveMapDestroy false true, EnterFightGame, BeginShot, "
            "StartGame, StartEditClient, SetPlayer, AddMonster 7 50");
  // Only true and a number other than zero count as over. The string 'yes' does not, although Lua
  // itself would treat it, and also 0, as true.
  for (const auto& [answer, isOver] :
       {std::pair{"true", true}, {"2", true}, {"0", false}, {"nil", false}, {"'yes'", false}}) {
    world.Run(std::string("answer = ") + answer);
    EXPECT_EQ(FGLua::CurShotsOver(), isOver) << answer;
  }
  // Equal bounds are a valid range with one result; bounds in the wrong order are an error.
  EXPECT_EQ(FGLua::GetRand(4, 4), 4);
  EXPECT_THROW(FGLua::GetRand(4, 3), Engine::RangeError);
}

TEST_F(FightBridge, InitRunsOnceInEachScriptState) {
  FGLua::Init();
  EXPECT_THROW(FGLua::Init(), Engine::DuplicateKey);
  // This cuts the link: the BeginShot that follows is not heard, and Init is accepted again
  // instead of raising DuplicateKey.
  FGLua::OnLuaDestroy();
  FGLua::BeginShot();
  FGLua::Init();
  EXPECT_EQ(FGDocmData::GetLabel(0, 0, 1), "doc_fightgame.name");
  EXPECT_EQ(Heard(), "1");

  LuaManager::Instance->LuaDispose();
  LuaManager::LuaNeedDispose = true;
  LuaManager::ReleaseCachedLuaEnv();
  Engine::DestroyNow(Engine::Scene::Find("Game"));
  FGLua::BeginShot();
  // Id 1 was answered before the scripts were disposed of. The empty text shows that the earlier
  // answer is not served once its script state is gone.
  EXPECT_EQ(FGDocmData::GetLabel(0, 0, 1), "");
  world.StartScripts(kHearingScripts);
  FGLua::Init();
  FGLua::BeginShot();
  EXPECT_EQ(FGDocmData::GetLabel(0, 0, 4), "doc_fightgame.name");
  EXPECT_EQ(Heard(), "BeginShot, 4");
}

TEST_F(FightBridge, TablesAndFunctionsAreCachedButNotTheirAbsence) {
  // A does not exist yet. The same path succeeds further down, so a failed lookup must not be
  // remembered.
  EXPECT_FALSE(FGLua::GetLuaTable("A:GetB", true));
  EXPECT_FALSE(FGLua::GetLuaTable("A", false));
  world.Run("A = {name = 'a', GetB = function(self) heard[#heard + 1] = self.name return {F = function() end} end}");
  const Engine::ScriptTable table = FGLua::GetLuaTable("A:GetB", true);
  // GetB builds a new table on each call, so equality, together with the single "a" heard, proves
  // that the second lookup did not call it.
  EXPECT_EQ(FGLua::GetLuaTable("A:GetB", true), table);
  EXPECT_EQ(Heard(), "a");
  const Engine::ScriptFunction function = FGLua::GetLuaFun(table, "F");
  // The function is removed from the Lua table, yet the next lookup must still return the one
  // fetched before.
  table.Set("F", nullptr);
  EXPECT_TRUE(function && FGLua::GetLuaFun(table, "F") == function);
  EXPECT_FALSE(FGLua::GetLuaFun(table, "G"));
  EXPECT_THROW(FGLua::GetLuaTable("A:", true), Engine::NullReference);
  EXPECT_THAT(world.log.Texts(Engine::LogType::Error),
              ElementsAre(HasSubstr("GetLuaTable::Lua中不存A table"), HasSubstr("DoLuaFun::Lua中不存A类"),
                          HasSubstr("Lua中 不存G函数")));
}

TEST_F(FightBridge, TextsAreCachedByDocumentFieldAndId) {
  // Row 9 points at document 1, field 1, id 1, so GetLabelByCfg(9) and GetLabel(1, 1, 1) share one
  // cached text and the scripts are asked once.
  FightTable<CsvTextInfoCfg>(eAC_CsvTextInfoCfg)->m_dicData[9] = std::make_shared<TextCsvData>(9, 1, 1, 1);
  EXPECT_EQ(FGDocmData::GetLabelByCfg(9), "doc_guider.content");
  EXPECT_EQ(FGDocmData::GetLabel(1, 1, 1), "doc_guider.content");
  EXPECT_EQ(FGDocmData::GetLabel(1, 0, 1), "doc_guider.name");
  // Here a missing text is remembered: id 3 is asked for twice but heard once. The unknown
  // document 3 and the absent row 8 do not reach the scripts.
  EXPECT_FALSE(FGDocmData::GetLabel(0, 0, 3) || FGDocmData::GetLabel(0, 0, 3) || FGDocmData::GetLabel(3, 0, 1) ||
               FGDocmData::GetLabelByCfg(8));
  // STRINGn takes the argument at index n, counted from 0. STRING1 becomes "5%%" with each percent
  // sign doubled, STRING10 is read as index 10 and not as STRING1 followed by 0, and STRING11
  // stays because the list ends at 10.
  EXPECT_EQ(FGDocmData::GetEscLabel(0, 0, 2, {0, "5%%", 2, 3, 4, 5, 6, 7, 8, 9, "ten"}), "5%%%% ten STRING11");
  EXPECT_EQ(Heard(), "1, 1, 3, 2");

  for (int32_t id = 100; id < 149; ++id) FGDocmData::GetLabel(0, 0, id);
  Heard();
  // After 49 more ids the newest, 148, is still cached, but 100 has to be fetched again. The text
  // of document 1, field 1 is older than both and survives, so filling one document and field does
  // not push out another's texts.
  for (const int32_t id : {148, 100}) FGDocmData::GetLabel(0, 0, id);
  FGDocmData::GetLabel(1, 1, 1);
  EXPECT_EQ(Heard(), "100");

  // While the session reports a fight scene, even a text that is already cached comes back empty.
  struct InFight : FightSession {
    bool isFightScene() const override { return true; }
  };
  Plugged<InFight> fight;
  EXPECT_EQ(FGDocmData::GetLabel(1, 1, 1), "");
}

class FightNotifications : public FightBridge, public FightSession, public FightPresentation, public StoryPlayer {
 protected:
  FightNotifications() {
    // Registering twice must not double the listeners; otherwise each trace below would show its
    // entries twice.
    UtilFGNotifyLua::InitListener();
    UtilFGNotifyLua::InitListener();
    MsgManager::SetMsgToLuaCbk([](std::string key, std::string text) { World::Note(key + " " + text); });
    FG_EventSystemMgr::Instance()->AddListener(FG_GameEvent::StartGame, [](const Engine::Value& value) {
      const auto start = Engine::Conversion<std::shared_ptr<StartGamePara>>::From(value);
      // " with" marks a hero list that is present, even an empty one, which tells "start 6 with"
      // from "start 7".
      std::string text = Format("start {0}{1}", start->m_sceneId, start->m_HeroPara ? " with" : "");
      for (const auto& hero : start->m_HeroPara.value_or(StartGamePara::Heroes::value_type())) {
        text += Format(" {0}/{1}/{2}/{3}/{4}", hero->HeroId, hero->Level, hero->StarNum, hero->HeroType,
                       hero->SkillLv.at(1));
      }
      World::Note(text);
    });
  }

  // What the message sets off, with the number of the fight's step before what comes later.
  std::string Send(const std::string& key, const Engine::Value& text) {
    MsgManager::Broadcast(key, {{"str", text}});
    std::string trace;
    // Step 0 collects what the broadcast did at once and carries no prefix. Later entries carry
    // the number of steps taken before they appeared, so "[29]" means after the 29th step;
    // anything later than step 100 is missed.
    for (int step = 0; step <= 100; ++step) {
      for (const std::string& line : world.TakeTrace()) trace += (step ? Format("[{0}] ", step) : "") + line + "; ";
      if (CFrameTimeMgr::Instance()) CFrameTimeMgr::Instance()->Step();
    }
    return trace;
  }

  void SetNeedPlayStartTimeline(bool need) override { World::Note(Format("need timeline {0}", need)); }
  void ClearLuaFG_Config_Cache() override { World::Note("clear cache"); }
  void SwitchGameScene(bool isSLG, int32_t lastMapId) override {
    World::Note(Format("switch {0} {1}", isSLG, lastMapId));
  }
  void PlayTimeLine(int32_t id, bool isSLG) override { World::Note(Format("timeline {0} {1}", id, isSLG)); }
  void PlayTimeLineByLua(int32_t id, Engine::Vector3 position, Engine::Vector3) override {
    World::Note(Format("timeline {0} at {1}", id, position.z));
  }
  void CloseTimelineByLua(int32_t id) override { World::Note(Format("close {0}", id)); }
  void ContinueTimeline() override { World::Note("continue"); }
  void OnGuideInfo(int32_t guideId) override { World::Note(Format("guide {0}", guideId)); }
  // The node is kept so that TargetLoadGameArchiveNode can return it, which is how a repeated
  // guide order comes to change nothing.
  void SetArchiveNode(GameArchiveNode node) override {
    World::Note(Format("node {0}", static_cast<int>(archive = node)));
  }
  GameArchiveNode TargetLoadGameArchiveNode() const override { return archive; }
  void Play_JiuGuanJiaoTan() override { World::Note("tavern"); }
  void OnFightGameEnd() override { World::Note("end"); }
  void HideMaskPanel() override { World::Note("hide panel"); }
  void Play(std::string_view path) override { World::Note(Format("story {0}", path)); }
  void ShowSkipBtn() override { World::Note("skip button"); }

  // Members are initialised before the constructor body, so the ports are in place when
  // InitListener runs.
  ScopedPort<FightSession> session{this};
  ScopedPort<FightPresentation> presentation{this};
  ScopedPort<StoryPlayer> story{this};
  GameArchiveNode archive = GameArchiveNode::EnterSLG1;
};

TEST_F(FightNotifications, EachReachesItsPortOrTheEventBusOnce) {
  FGLua::Init();
  const std::string heroes =
      R"("hero_list":[null,{"m_id":1,"m_level":2,"m_star":3,"m_hero_func_type":4,"m_skill_lv":[0,5]}]})";
  // The rows run in order and share state, as with guide order 1, which sets node 7 the first time
  // and does nothing the second. The null hero in the first row is dropped before the event. The
  // recruit row expects its fields in another order than it sent them, so the text is written
  // anew, not passed on.
  const std::tuple<std::string, std::string, std::string> cases[] = {
      {"SLGMainCity:action_attck_building", R"({"m_id":5,)" + heroes,
       "timeline 1020 at -25; [29] switch False -1; [29] start 5 with 1/2/3/4/5; "},
      {"SLGMainCity:action_attck_building", R"({"m_id":6,"m_battle_type":1,"hero_list":[]})",
       "switch False -1; start 6 with; "},
      {"SLGMainCity:action_attck_Betabuilding", R"({"m_id":104})", "switch False -1; start 7; "},
      {"SLGMainCity:action_attck_Betabuilding", R"({"m_id":103})", ""},
      {"SLGMainCity:action_recruit_building", R"({"m_pos":2,"m_building_id":3,"m_id":199})",
       R"(timeline 1026 True; [96] MainCity:OnCopyRecruitFight {"m_id":199,"m_pos":2,"m_building_id":3}; )"},
      {"SLGMainCity:action_click_chat", "7", "timeline 1025 at -25; close 1023; [64] switch False -1; [64] tavern; "},
      {"SLGMainCity:action_click_chat", "8", ""},
      {"SLGMainCity:action_clear_building_cache", "", "clear cache; "},
      {"user:action_guidetocsharp", R"({"m_param":{"param":4}})", "guide 4; "},
      {"SLGMainCity:action_load_enemy", "1022", "timeline 1022 at 0; "},
      {"SLGMainCity:action_guide_order", "1", "node 7; "},
      {"SLGMainCity:action_guide_order", "1", ""},
      {"SLGMainCity:action_guide_order", "2", "node 9; "},
      {"SLGMainCity:action_guide_order", "3", "node 11; "},
      {"RPGMainCity:action_rpg_finished", "", "end; "},
      {"user:action_show_areafight", "x", "[48] MainCity:OnRegionCheckpointFight x; "},
      {"user:action_playstart_timeline", "", "need timeline True; start 3; "},
      {"RPGMainCity:action_close_leave_attention", "", "hide panel; "},
      {"RPGMainCity:action_temp_leave", "", "hide panel; switch True -1; "},
      {"RPGMainCity:action_give_up", "", "hide panel; switch True -1; "},
      {"user:action_play_story_graph", "a/b", "story a/b; "},
      {"user:action_show_skip_story_btn", "", "skip button; "},
  };
  for (const auto& [key, text, trace] : cases) EXPECT_EQ(Send(key, text), trace) << key << ' ' << text;
  EXPECT_EQ(Heard(), "PauseOrResume false false");
  // The id comes from the Betabuilding row that set off nothing else, and the recruit row's 199
  // has not replaced it.
  EXPECT_EQ(world.Run("return MavoGame.UtilFGNotifyLua.FgCheckPointId"), "103");
  EXPECT_EQ(UtilFGNotifyLua::tpsBattleType, EnumTPSBattleType::WorldMap);
  EXPECT_THAT(world.log.Texts(Engine::LogType::Error),
              ElementsAre(HasSubstr("CopyRecruit::救援副本id未配置 默认播放中")));

  // This one does not depend on the frame manager's steps: Send sees nothing, and the call arrives
  // during one second of world time.
  EXPECT_EQ(Send("user:action_continue_timeline", ""), "");
  world.Step(4, 0.25);
  EXPECT_THAT(world.TakeTrace(), ElementsAre("continue"));

  // UnInit drops the listeners, so InitListener must register them again, and again only once.
  MsgManager::UnInit();
  UtilFGNotifyLua::InitListener();
  EXPECT_EQ(Send("RPGMainCity:action_rpg_finished", ""), "end; ");
}

TEST_F(FightNotifications, AMisfitRaisesItsErrorAndStartsNothing) {
  // The misfits are broken JSON, missing fields, a value of the wrong type, a fraction where a
  // whole number is needed, and no text at all.
  const std::pair<std::string, Engine::Value> cases[] = {
      {"SLGMainCity:action_attck_building", "no JSON"},
      {"SLGMainCity:action_attck_building", R"({"m_id":5})"},
      {"SLGMainCity:action_attck_building", R"({"m_id":5,"hero_list":[{"m_id":1}]})"},
      {"SLGMainCity:action_attck_Betabuilding", R"({"m_id":"a"})"},
      {"SLGMainCity:action_recruit_building", R"({"m_id":200,"m_pos":1})"},
      {"SLGMainCity:action_click_chat", "7.5"},
      {"user:action_guidetocsharp", R"({"m_param":4})"},
      {"user:action_show_areafight", nullptr},
  };
  for (const auto& [key, text] : cases) {
    // Without clearing, the count of one exception would include those of earlier rows.
    world.log.Clear();
    EXPECT_EQ(Send(key, text), "") << key;
    EXPECT_EQ(world.log.Texts(Engine::LogType::Exception).size(), 1u) << key << ' ' << text.Text();
  }
}

}  // namespace
}  // namespace MavoGame
