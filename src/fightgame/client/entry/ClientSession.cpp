/*
 * Answers the framework's questions and requests by forwarding them to the client's singletons. It
 * keeps no state: each call looks its target up anew, so a manager that is created later is picked
 * up without any registration. Where a target is tested and absent, commands are dropped and
 * queries return false or None. ClientCurrentStage does the same kind of forwarding for the stage.
 */
#include "fightgame/client/entry/ClientSession.h"

#include "fightgame/client/entry/CGlobalCommonMgr.h"
#include "fightgame/client/entry/Client.h"
#include "fightgame/client/entry/GameServerManager.h"
#include "fightgame/client/entry/ResPreloadChecker.h"
#include "fightgame/client/story/GameArchiveMgr.h"
#include "fightgame/client/story/TimelineManager.h"

namespace MavoGame {

bool ClientSession::isFightScene() const {
  return Client::Inst() && Client::Inst()->isFightScene;
}

void ClientSession::SetNeedPlayStartTimeline(bool needPlayStartTimeline) {
  if (Client* client = Client::Inst()) client->needPlayStartTimeline = needPlayStartTimeline;
}

bool ClientSession::OpenRealtimeShadow() const {
  return Client::Inst() && Client::Inst()->OpenRealtimeShadow;
}

// A static member of Client, so the answer does not depend on an instance, unlike the flags above.
bool ClientSession::UseLocalAB() const {
  return Client::UseLocalAB;
}

void ClientSession::ClearLuaFG_Config_Cache() {
  if (Client* client = Client::Inst()) client->ClearLuaFG_Config_Cache();
}

// The editor counts as present as soon as its instance exists, whatever procedure it is in.
bool ClientSession::HasEditClient() const {
  return EditClient::Instance() != nullptr;
}

void ClientSession::StatisticResId(int32_t resId) {
  if (ResPreloadChecker* checker = ResPreloadChecker::GetInstance()) checker->StatisticResId(resId);
}

// Goes to a static function without testing for a client first, so the call is passed on in every
// state.
void ClientSession::SwitchGameScene(bool isSLG, int32_t lastMapId) {
  CGlobalCommonMgr::SwitchGameScene(isSLG, lastMapId);
}

void ClientSession::PlayTimeLine(int32_t id, bool isSLG) {
  if (TimelineManager* timelines = TimelineManager::Instance()) timelines->PlayTimeLine(id, nullptr, isSLG);
}

void ClientSession::PlayTimeLineByLua(int32_t id, Engine::Vector3 position, Engine::Vector3 rotation) {
  if (TimelineManager* timelines = TimelineManager::Instance()) timelines->PlayTimeLineByLua(id, position, rotation);
}

void ClientSession::CloseTimelineByLua(int32_t id) {
  if (TimelineManager* timelines = TimelineManager::Instance()) timelines->CloseTimelineByLua(id);
}

void ClientSession::ContinueTimeline() {
  if (TimelineManager* timelines = TimelineManager::Instance()) timelines->ContinueTimeline();
}

void ClientSession::OnGuideInfo(int32_t guideId) {
  if (TimelineManager* timelines = TimelineManager::Instance()) timelines->OnGuideInfo(guideId);
}

void ClientSession::SetArchiveNode(GameArchiveNode node) {
  if (GameArchiveMgr* archive = GameArchiveMgr::Instance()) archive->SetArchiveNode(node);
}

// None stands both for a missing archive manager and for whatever case the manager itself reports
// as None.
GameArchiveNode ClientSession::TargetLoadGameArchiveNode() const {
  const GameArchiveMgr* archive = GameArchiveMgr::Instance();
  return archive ? archive->TargetLoadGameArchiveNode() : GameArchiveNode::None;
}

void ClientSession::Play_JiuGuanJiaoTan() {
  if (GameArchiveMgr* archive = GameArchiveMgr::Instance()) archive->Play_JiuGuanJiaoTan();
}

// The pointer is borrowed from the manager. Code that must keep the stage alive across callbacks
// needs a shared_ptr, as RunningStage in ClientStageHost.cpp takes.
FightStage* ClientCurrentStage::Get() {
  return GameServerManager::Instance()->Stage();
}

}  // namespace MavoGame
