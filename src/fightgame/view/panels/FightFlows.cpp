/*
 * Holds the LayoutMgr methods that change the screen as a fight starts, ends and gives way to what
 * follows. OnStartGame clears the loading screen and goes on to EnterFightGame, which opens the
 * controls. The game-over event stores the outcome in isWinGame, and OnFightGameEnd reads it later
 * to choose between leaving the map and the chat before a new hero. The cutscene methods hand a
 * callback to TimelineManager, and the work that follows a cutscene is done there.
 */
#include "engine/render/Camera.h"
#include "engine/values/Numbers.h"
#include "fightgame/client/entry/Client.h"
#include "fightgame/client/entry/ClientInit.h"
#include "fightgame/client/entry/ResPreloadChecker.h"
#include "fightgame/client/entry/Stat.h"
#include "fightgame/client/story/ChatMgr.h"
#include "fightgame/client/story/GameArchiveMgr.h"
#include "fightgame/client/story/TimelineManager.h"
#include "fightgame/view/camera/CameraMgr.h"
#include "fightgame/view/panels/FlowIds.h"
#include "fightgame/view/panels/LayoutMgr.h"
#include "fightgame/view/screens/LoadingScreens.h"
#include "framework/runtime/bridge/FGLua.h"
#include "framework/runtime/bridge/UtilFGNotifyLua.h"
#include "framework/runtime/stage/MaskMgr.h"

namespace MavoGame {
namespace {

MaskMgr& BlackMask() {
  return *MaskMgr::CreateInstance(false);
}

void HideFightLoadingScreen() {
  if (UIPanelResInit* screen = UIPanelResInit::OfClient()) screen->ShowPanel(false);
}

void OnGameEndTimelineOver() {
  for (const StatEvent event : FlowIds::kEndTimelineReports) Stat::TrackFacebookEvent(event);
  // Unlike OnFirstTimelineOver, this callback does not lift the black mask again.
  BlackMask().ShowBlackMask();
  Client::Required().Quit();
}

void OnFirstTimelineOver() {
  GameArchiveMgr::Required().SetArchiveNode(GameArchiveNode::Stage3_Timeline1);
  // The mask is hidden in the fade's own callback, because hiding it here at once would cut the
  // fade short.
  BlackMask().ShowFadeOutEffect([] { BlackMask().HideMask(); }, 1);
}

}  // namespace

void LayoutMgr::OnStartGame() {
  if (CameraMgr* camera = CameraMgr::Instance()) camera->SwitchCamera(false);
  if (EditClient::Instance()) {
    HideFightLoadingScreen();
    // EnterFightGame below opens the joystick and the heads again, so of these four only the
    // loading panel and the notices stay closed.
    for (const auto panel : {eLM_PanelLoading, eLM_PanelJoyStick, eLM_PanelHead, eLM_PanelRotateTip}) ClosePanel(panel);
  } else {
    ClientInit::OnPreloadEnd();
    // Maps 4 and 5 share one report and map 6 has its own; a map without a row reports nothing.
    for (const auto& [mapId, event] : FlowIds::kLoadingReports) {
      if (mapId == FGLua::MapId) Stat::TrackFacebookEvent(event);
    }
    HideFightLoadingScreen();
    OpenPanel(eLM_PanelRotateTip);
    FGLua::BeginShot();
  }
  EnterFightGame();
}

void LayoutMgr::EnterFightGame() {
  FGLua::EnterFightGame();
  OpenPanel(eLM_PanelJoyStick);
  OpenPanel(eLM_PanelHead);
}

void LayoutMgr::OnGameFinish() {
  ClosePanel(eLM_PanelHead);
  ClosePanel(eLM_PanelJoyStick);
  OpenPanel(eLM_PanelResult);
}

void LayoutMgr::OnGameOverEvent(const Engine::Value& payload) {
  using enum EnumFGNotifyLuaAction;
  // eLM_None stands for no panel, so only eLM_PanelSlg is spared. The result panel must be opened
  // after this event, or it would be closed here too.
  CloseAllWidget(eLM_None);
  // A payload that holds no bool counts as a win.
  isWinGame = payload.AsBool().value_or(true);
  UtilFGNotifyLua::NotifyLua(EnumFGNotifyLuaKey::user, isWinGame ? action_rpg_succeed : action_rpg_failed, "");
  // After a defeat the checkpoint keeps its value.
  if (isWinGame) UtilFGNotifyLua::FgCheckPointId = 0;
  if (const ResPreloadChecker* checker = ResPreloadChecker::Instance) checker->DisplayAllResInfo();
}

void LayoutMgr::OnCommonEvent(const Engine::Value& payload) {
  // For example, 300010 leaves the remainder 10 and the quotient 3, so it closes the panels and
  // fades. 200010 only closes them, and 300011 does nothing. A payload without a number becomes 0
  // and is ignored as well.
  const int32_t id = Engine::ToInteger(payload.AsDouble().value_or(0));
  if (id % FlowIds::kEventBlock != FlowIds::kClosingEvent) return;
  CloseAllWidget(eLM_None);
  if (id / FlowIds::kEventBlock == FlowIds::kFadingEventBlock) BlackMask().ShowFadeInEffect(nullptr, 0.5f);
}

void LayoutMgr::OnFightGameEnd() {
  // Relies on OnGameOverEvent having run for this fight, since isWinGame otherwise still holds the
  // outcome of an earlier one.
  if (FGLua::MapId == FlowIds::kHeroRevealMap && isWinGame) return OnMap5FightOver();
  FGLua::ForceLeaveMapDestroy(true, true);
}

// Despite its name it runs for map 4, the value of kHeroRevealMap. The callback uses this manager
// when the chat calls it, so the manager must still exist then.
void LayoutMgr::OnMap5FightOver() {
  GameArchiveMgr::Required().SetArchiveNode(GameArchiveNode::EnterSLG2);
  ChatMgr::Required().ShowChat(FlowIds::kHeroRevealChat, [this] {
    Stat::TrackFacebookEvent(FlowIds::kHeroRevealChatReport);
    OpenPanel(eLM_PanelGetHero);
  });
}

void LayoutMgr::OnMap5GetHero() {
  FGLua::ForceLeaveMapDestroy(true, true);
}

void LayoutMgr::OnMap6FightOver() {
  Client::Required().StatMotorPassEvent();
}

void LayoutMgr::PlayGameEndTimeline() {
  // Both cutscenes end in the same callback, so the reports and the quitting do not depend on the
  // test group.
  const int32_t timeline = Stat::IsBTest() ? FlowIds::kEndTimelineOfTestB : FlowIds::kEndTimeline;
  TimelineManager::Required().PlayTimeLine(timeline, OnGameEndTimelineOver, false);
}

void LayoutMgr::PlayTimeline1() {
  TimelineManager::Required().PlayTimeLine(FlowIds::kFirstTimeline, OnFirstTimelineOver, false);
  // Sent right after the cutscene is requested, not from the callback for its end.
  Client::Required().StatVideo1Event();
}

}  // namespace MavoGame
