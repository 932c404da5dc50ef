/*
 * Connects the scripts' message bus with the fight game in both directions. InitListener registers
 * the functions of one table on the bus; those that need an argument take it from the message's
 * text and then call the current FightSession, FightPresentation or StoryPlayer. Fights start
 * through the StartGame event, in some cases only after a timeline has had time to play. Answers
 * go back through NotifyLua, which builds its key from enumerator names.
 */
#include "framework/runtime/bridge/UtilFGNotifyLua.h"

#include "base/runtime/CFrameTimeMgr.h"
#include "base/runtime/FightDebuger.h"
#include "core/bus/Messenger.h"
#include "core/bus/MsgManager.h"
#include "core/json/JSONObject.h"
#include "engine/values/Format.h"
#include "framework/config/csv/Cells.h"
#include "framework/runtime/bridge/FGLua.h"
#include "framework/runtime/bridge/FightPresentation.h"
#include "framework/runtime/bridge/FightSession.h"
#include "framework/runtime/bridge/StartGamePara.h"
#include "framework/runtime/bridge/StoryPlayer.h"
#include "framework/runtime/stage/MaskMgr.h"

namespace MavoGame {
namespace {

using Engine::Table;

constexpr Engine::Vector3 kCityTimelinePosition{-25, 0, -25};
constexpr int32_t kNoLastMap = -1;

// An absent "str" and a null one are refused alike, while an empty text is handed on to the
// caller.
std::string MessageText(const Table& message) {
  const Engine::Value& text = message.Get("str");
  if (text.IsNull()) throw Engine::ArgumentError("the message has no \"str\"");
  return text.Text();
}

// The test for a table comes first, so that a bare number or text raises the same error as an
// object without the member.
JSONObject RequiredMember(const JSONObject& json, std::string_view name) {
  if (!json.IsTable() || !json.HasField(name)) {
    throw Engine::FormatError(Engine::Format("the message is no JSON object with the member \"{0}\"", name));
  }
  return json.GetField(name);
}

// Copies the elements out so that callers can use a range loop. An empty array gives an empty
// vector and no error.
std::vector<JSONObject> RequiredElements(const JSONObject& json, std::string_view name) {
  const JSONObject array = RequiredMember(json, name);
  if (!array.IsArray())
    throw Engine::FormatError(Engine::Format("the member \"{0}\" of the message is no array", name));
  std::vector<JSONObject> elements;
  for (int32_t index = 0; index < array.list_count(); ++index) elements.push_back(array.GetListAt(index));
  return elements;
}

// The step runs after the caller has returned, so it must own what it uses. The lambdas below
// capture by value for this reason.
void AfterFightTime(int32_t milliseconds, Engine::Callback<void()> step) {
  CFrameTimeMgr::CreateInstance(true)->RegisterEvent(milliseconds, std::move(step));
}

// The session is told to leave the city scene before the event goes out, so listeners of StartGame
// run after that request.
void StartFight(int32_t sceneId, StartGamePara::Heroes heroes = std::nullopt) {
  FightSession::Current().SwitchGameScene(false, kNoLastMap);
  StartGamePara::Dispatch(sceneId, std::move(heroes));
}

// Every member read here is required. The first one absent throws, so a half-filled hero is never
// returned.
std::shared_ptr<StartHeroPara> ReadStartHero(const JSONObject& json) {
  auto hero = std::make_shared<StartHeroPara>();
  hero->HeroId = RequiredMember(json, "m_id").AsInt();
  hero->Level = RequiredMember(json, "m_level").AsInt();
  hero->StarNum = RequiredMember(json, "m_star").AsInt();
  hero->HeroType = RequiredMember(json, "m_hero_func_type").AsInt();
  for (const JSONObject& level : RequiredElements(json, "m_skill_lv")) hero->SkillLv.push_back(level.AsInt());
  return hero;
}

// ---- The listeners ----

void ContinueTimeline(Table) {
  // The timeline goes on only in the callback of the fade-in, and the fade-out is started after
  // it.
  MaskMgr::CreateInstance(false)->ShowFadeInEffect(
      [] {
        FightSession::Current().ContinueTimeline();
        MaskMgr::Required().ShowFadeOutEffect(nullptr, 1);
      },
      1);
}

void AttackBuilding(Table message) {
  const JSONObject json(MessageText(message));
  const int32_t sceneId = UtilFGNotifyLua::FgCheckPointId = RequiredMember(json, "m_id").AsInt();
  // This member may be absent, unlike the others. The type is then 0, which is MainCity.
  const JSONObject battleType = json.GetField("m_battle_type");
  UtilFGNotifyLua::tpsBattleType = static_cast<EnumTPSBattleType>(battleType ? battleType.AsInt() : 0);

  std::vector<std::shared_ptr<StartHeroPara>> heroes;
  // Null entries are skipped, but the list itself must be there. An empty array is passed on as an
  // empty list, which is not the same as nullopt, the case with default heroes.
  for (const JSONObject& hero : RequiredElements(json, "hero_list")) {
    if (!hero.IsNull()) heroes.push_back(ReadStartHero(hero));
  }
  constexpr int32_t kSceneWithIntro = 5;
  // Scene 5 first shows timeline 1020 and starts its fight 1800 ms later; scene 6, for example,
  // starts at once. The delayed step keeps its own copy of the heroes.
  if (sceneId != kSceneWithIntro) return StartFight(sceneId, heroes);
  FightSession::Current().PlayTimeLineByLua(1020, kCityTimelinePosition, {});
  AfterFightTime(1800, [sceneId, heroes] { StartFight(sceneId, heroes); });
}

// Building 101 leads to scene 5 and 104 to scene 7. An id outside the table, such as 103, is
// stored in FgCheckPointId but starts no fight. No heroes are passed, so the stage uses its
// defaults, and scene 5 starts here without the intro of AttackBuilding.
void AttackBetaBuilding(Table message) {
  constexpr std::pair<int32_t, int32_t> kScenesOfBuildings[] = {{101, 5}, {102, 6}, {104, 7}, {106, 8}};
  const int32_t id = UtilFGNotifyLua::FgCheckPointId = RequiredMember(MessageText(message), "m_id").AsInt();
  for (const auto& [building, sceneId] : kScenesOfBuildings) {
    if (building == id) StartFight(sceneId);
  }
}

void CopyRecruit(Table message) {
  const JSONObject json(MessageText(message));
  const JSONObject answer(JSONObject::Type::OBJECT);
  // All three numbers are read before the timeline starts, so a message that lacks one throws
  // before anything plays.
  for (const char* name : {"m_id", "m_pos", "m_building_id"}) answer.AddField(name, RequiredMember(json, name).AsInt());
  const int32_t id = answer.GetField("m_id").AsInt();
  // An id outside 200 to 204 is only logged. The timeline still plays and the answer is still
  // sent.
  if (id < 200 || id > 204) Debuger::LogError("CopyRecruit", "救援副本id未配置 默认播放中");
  FightSession::Current().PlayTimeLine(1026, true);
  AfterFightTime(6000, [text = answer.print()] {
    UtilFGNotifyLua::NotifyLua(EnumFGNotifyLuaKey::MainCity, EnumFGNotifyLuaAction::OnCopyRecruitFight, text);
  });
}

void ClickChatBuilding(Table message) {
  constexpr int32_t kTavern = 7;
  // The text is a plain number here, not JSON. Any building but 7 is ignored.
  if (ReadStrictInt(MessageText(message)) != kTavern) return;
  FightSession::Current().PlayTimeLineByLua(1025, kCityTimelinePosition, {});
  FightSession::Current().CloseTimelineByLua(1023);
  AfterFightTime(4000, [] {
    FightSession::Current().SwitchGameScene(false, kNoLastMap);
    FightSession::Current().Play_JiuGuanJiaoTan();
  });
}

void ClearBuildingCache(Table) {
  FightSession::Current().ClearLuaFG_Config_Cache();
}

void GuideToCSharp(Table message) {
  // Unwraps two levels: {"m_param":{"param":12}} passes on 12. The text becomes a JSONObject by
  // implicit conversion in the call.
  FightSession::Current().OnGuideInfo(RequiredMember(RequiredMember(MessageText(message), "m_param"), "param").AsInt());
}

void LoadEnemy(Table message) {
  constexpr int32_t kEnemyTimeline = 1022;
  if (ReadStrictInt(MessageText(message)) == kEnemyTimeline)
    FightSession::Current().PlayTimeLineByLua(kEnemyTimeline, {}, {});
}

void OnGuideOrder(Table message) {
  FightSession& session = FightSession::Current();
  const int32_t order = ReadStrictInt(MessageText(message));
  if (order == 3) session.SetArchiveNode(GameArchiveNode::SLG3_GuideEnd);
  if (order == 2) session.SetArchiveNode(GameArchiveNode::SLG2_GuideEnd);
  // Order 1 must not turn the story back. A target up to EnterSLG1 moves to SLG1_GuideEnd, while
  // one at EnterSLG2 or beyond stays. Orders 2 and 3 are set without such a comparison.
  if (order == 1 && session.TargetLoadGameArchiveNode() <= GameArchiveNode::EnterSLG1) {
    session.SetArchiveNode(GameArchiveNode::SLG1_GuideEnd);
  }
}

void OnRPGFinished(Table) {
  FightPresentation::Current().OnFightGameEnd();
}

void OnFightArea(Table message) {
  // The text is read while the message is handled, so a bad message throws at once and not three
  // seconds later.
  AfterFightTime(3000, [text = MessageText(message)] {
    UtilFGNotifyLua::NotifyLua(EnumFGNotifyLuaKey::MainCity, EnumFGNotifyLuaAction::OnRegionCheckpointFight, text);
  });
}

void action_close_leave_attention(Table) {
  FightPresentation::Current().HideMaskPanel();
  FGLua::PauseOrResume(false, false);
}

// Also serves "action_give_up": both messages lead back to the city scene.
void action_temp_leave(Table) {
  FightPresentation::Current().HideMaskPanel();
  FightSession::Current().SwitchGameScene(true, kNoLastMap);
}

void PlayStoryGraph(Table message) {
  StoryPlayer::Current().Play(MessageText(message));
}

void ShowSkipStoryBtn(Table) {
  StoryPlayer::Current().ShowSkipBtn();
}

// Plugin and action are the two halves of the bus key. A new message from the scripts needs a line
// here to be heard.
constexpr struct {
  std::string_view plugin, action;
  void (*listener)(Table);
} kFightListeners[] = {
    {"user", "action_continue_timeline", ContinueTimeline},
    {"SLGMainCity", "action_attck_building", AttackBuilding},
    {"SLGMainCity", "action_attck_Betabuilding", AttackBetaBuilding},
    {"SLGMainCity", "action_recruit_building", CopyRecruit},
    {"SLGMainCity", "action_click_chat", ClickChatBuilding},
    {"SLGMainCity", "action_clear_building_cache", ClearBuildingCache},
    {"user", "action_guidetocsharp", GuideToCSharp},
    {"SLGMainCity", "action_load_enemy", LoadEnemy},
    {"SLGMainCity", "action_guide_order", OnGuideOrder},
    {"RPGMainCity", "action_rpg_finished", OnRPGFinished},
    {"user", "action_show_areafight", OnFightArea},
    {"user", "action_playstart_timeline", UtilFGNotifyLua::PlayStartTimeline},
    {"RPGMainCity", "action_close_leave_attention", action_close_leave_attention},
    {"RPGMainCity", "action_temp_leave", action_temp_leave},
    {"RPGMainCity", "action_give_up", action_temp_leave},
    {"user", "action_play_story_graph", PlayStoryGraph},
    {"user", "action_show_skip_story_btn", ShowSkipStoryBtn},
};

}  // namespace

// Enumerator names become the key, as in "MainCity:OnCopyRecruitFight". Renaming an enumerator
// therefore changes what the scripts have to listen for.
void UtilFGNotifyLua::NotifyLua(EnumFGNotifyLuaKey key, EnumFGNotifyLuaAction action, std::string_view param) {
  const std::string keyName = Engine::NameOf(key);
  const std::string actionName = Engine::NameOf(action);
  MsgManager::BroadcastToLua(MsgHelper::Action(keyName, actionName), param);
}

void UtilFGNotifyLua::InitListener() {
  tpsBattleType = EnumTPSBattleType::MainCity;
  for (const auto& [plugin, action, function] : kFightListeners) {
    const std::string key = MsgHelper::Action(plugin, action);
    const MsgManager::TableListener listener(function);
    // The test compares key and function, so a repeated call adds no second listener. It does set
    // tpsBattleType back to MainCity.
    if (!Messenger::HasListener(key, listener)) MsgManager::AddListener(key, listener);
  }
}

void UtilFGNotifyLua::PlayStartTimeline(Engine::Table) {
  constexpr int32_t kOpeningScene = 3;
  // Set before the event, so that listeners of StartGame already find the flag. The table
  // parameter is there only to fit the listener's signature.
  FightSession::Current().SetNeedPlayStartTimeline(true);
  StartGamePara::Dispatch(kOpeningScene);
}

}  // namespace MavoGame
