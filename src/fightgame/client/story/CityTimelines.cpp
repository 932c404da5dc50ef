// The share of TimelineManager that runs the main city's timelines and the guide timeline.

#include <algorithm>
#include <optional>

#include "base/runtime/FightDebuger.h"
#include "base/runtime/GameMistakes.h"
#include "core/device/DeviceManager.h"
#include "core/scene/NodeWork.h"
#include "engine/animation/TimelinePlayer.h"
#include "fightgame/client/story/GameArchiveMgr.h"
#include "fightgame/client/story/TimelineManager.h"
#include "framework/runtime/bridge/FGLua.h"
#include "framework/runtime/entities/NewEntity.h"

namespace MavoGame {
namespace {

constexpr float kCityTimelineScale = 1.5f;
// Step 1000 has no row in kGuideSteps. OnGuideInfo handles it separately, by pausing the timeline.
constexpr int32_t kHoldGuideStep = 1000, kFirstGuideStep = 1001, kShowingGuideStep = 1007, kLastGuideStep = 1013;

// A step plays the guide timeline from a time, and after its delay pauses it and reports.
struct GuideStep {
  int32_t id;
  std::optional<double> time;  // seconds; without it the timeline goes on where it is
  // Whether OffsetTL is added to time.
  bool isAfterOffset;
  int32_t delayMs;
  std::string_view report;
  // Followed only when isTest is set. The last step has 0, which is not looked up because that
  // step closes the timeline.
  int32_t next;
};
// The rows chain as 1001, 1005, 1007, 1009, 1011, 1013. The first seeks to 2.9 seconds, plays for
// 3.5 seconds, pauses and reports "1004".
constexpr GuideStep kGuideSteps[] = {
    {kFirstGuideStep, 2.9, false, 3500, "1004", 1005}, {1005, 8, false, 3000, "1006", kShowingGuideStep},
    {kShowingGuideStep, 0, true, 11000, "1008", 1009}, {1009, 16, true, 1600, "1010", 1011},
    {1011, {}, false, 2000, "1012", kLastGuideStep},   {kLastGuideStep, 23, true, 3600, "1014", 0},
};

const GuideStep* FindGuideStep(int32_t id) {
  const GuideStep* step = std::ranges::find(kGuideSteps, id, &GuideStep::id);
  return step == std::end(kGuideSteps) ? nullptr : step;
}

// Goes down the tree until it meets a node called "high" and switches that one; nothing below it
// is searched. The loop walks a copy of the child list, so switching a node cannot disturb it.
void ShowHighDetail(const Engine::Node& node, bool isShown) {
  for (Engine::Node* child : std::vector(node.Children())) {
    child->Name() == "high" ? child->SetActive(isShown) : ShowHighDetail(*child, isShown);
  }
}

}  // namespace

void TimelineManager::SetSLGTimelineRoot(Engine::Node* mainCityAxisParent, Engine::Node* battleAxisRoot) {
  _mainCityAxisParent = mainCityAxisParent;
  _battleAxisRoot = battleAxisRoot;
}

void TimelineManager::PlayTimeLineByLua(int32_t id, Vector3 position, Vector3 rotation) {
  // An id that is listed already is ignored, also while its timeline is still loading.
  if (SLGTLList.Contains(id)) return;
  const std::shared_ptr<TimelineCsvData> row = RowOrLog(id);
  if (!row) return;
  // The earlier run loses its events but stays in the list until it is closed by its id.
  if (m_lastCityRun) m_lastCityRun->StopEvents();
  // Listed before Load, because OnSLGTimelineLoad finds the run by its id and expects it to be
  // there.
  m_lastCityRun = SLGTLList.Set(id, std::make_shared<TimelineRun>(row));
  m_lastCityRun->Load([=, this](NewEntity& entity) { OnSLGTimelineLoad(id, entity, position, rotation); });
}

void TimelineManager::OnSLGTimelineLoad(int32_t id, NewEntity& entity, Vector3 position, Vector3 rotation) {
  const std::shared_ptr<TimelineRun> run = *SLGTLList.Find(id);
  if (!_mainCityAxisParent) Debuger::LogError("TimelineManager", "------>>>>_mainCityAxisParent = null!!!!!");
  entity.SetPos(_mainCityAxisParent ? _mainCityAxisParent->ToWorld(position) : Vector3());
  entity.SetScale(Vector3(1, 1, 1) * kCityTimelineScale);
  entity.SetDirection(rotation);
  if (run->timeLineGo) ShowHighDetail(*run->timeLineGo, DeviceManager::IsHighLevel());
  // Lets the guide play for a moment and then holds it until a guide step is asked for.
  if (id == kGuideTimeline) CFrameTimeMgr::Required().RegisterEvent(1000, [this] { OnGuideInfo(kHoldGuideStep); });
  SetActiveSelf(run->timeLineGo, true);
  // Without a player the object is still shown, but there are no events and no end timer.
  if (!run->FindPlayer()) return;
  // Another timeline may have been started during the load. Then that one is the last run, and
  // this one plays without events.
  if (run == m_lastCityRun) run->StartEvents(-1);
  run->StartEndTimer(-1);
}

void TimelineManager::CloseTimelineByLua(int32_t id) {
  const std::shared_ptr<TimelineRun>* found = SLGTLList.Find(id);
  if (!found) return Engine::Log::Error("需要释放的SLGTimeline不存在");
  // A copy, because found points into the list and the entry is about to be removed. It keeps the
  // run alive for Release.
  const std::shared_ptr<TimelineRun> run = *found;
  SLGTLList.Remove(id);
  if (run == m_lastCityRun) m_lastCityRun = nullptr;
  run->Release();
}

Engine::Node* TimelineManager::ShowSLGTimeline(int32_t id) {
  const std::shared_ptr<TimelineRun>* run = SLGTLList.Find(id);
  const Engine::Ref<Engine::Node> object = run ? (*run)->timeLineGo : nullptr;
  SetActiveSelf(object, true);
  return object;
}

// Null when the id is not listed or its run has no player. PauseTimeline and ContinueTimeline then
// return false.
Engine::TimelinePlayer* TimelineManager::GetDirectorByTimelineId(int32_t id) const {
  const std::shared_ptr<TimelineRun>* run = SLGTLList.Find(id);
  return run ? (*run)->director.Get() : nullptr;
}

bool TimelineManager::PauseTimeline(int32_t id) {
  Engine::TimelinePlayer* player = GetDirectorByTimelineId(id);
  if (player) player->Pause();
  return player != nullptr;
}

bool TimelineManager::ContinueTimeline(int32_t id) {
  Engine::TimelinePlayer* player = GetDirectorByTimelineId(id);
  if (player) player->Resume();
  return player != nullptr;
}

// Starts one guide step: seeks if the step has a time, resumes, and leaves the pause and the
// report to FinishGuideStep after the delay. An id without a row does nothing.
void TimelineManager::OnGuideInfo(int32_t guideId) {
  const std::shared_ptr<TimelineRun>* run = SLGTLList.Find(kGuideTimeline);
  if (!run || !(*run)->timeLineGo) return LogMistake("load ResEntity failed:", "1027");
  const Engine::Ref<Engine::TimelinePlayer> player = (*run)->director;
  if (player && guideId == kHoldGuideStep) return player->Pause();
  const GuideStep* step = FindGuideStep(guideId);
  if (!player || !step) return;

  if (guideId == kShowingGuideStep) ShowSLGTimeline(kGuideTimeline);
  // Step 1009 goes to 16 seconds plus OffsetTL and step 1005 to exactly 8, while step 1011 has no
  // time and plays on from where it was held.
  if (player && step->time) player->SetTime(*step->time + (step->isAfterOffset ? OffsetTL : 0));
  if (player) player->Resume();
  // The frame timer runs twice as fast under a stage that is not paused.
  const int32_t timeScale = FGLua::IsPause ? 1 : 2;
  CFrameTimeMgr& clock = CFrameTimeMgr::Required();
  // The first step reports twice: "1002" after 2000 ms on the way, and "1004" at its end after
  // 3500.
  if (guideId == kFirstGuideStep) clock.RegisterEvent(2000 * timeScale, [] { ReportGuideToScripts("1002"); });
  // Scaling keeps the real delay the same: for step 1001 under a running stage, 3500 * 2 = 7000 on
  // a clock of double speed is 3.5 seconds.
  clock.RegisterEvent(step->delayMs * timeScale, [this, guideId] { FinishGuideStep(guideId); });
}

void TimelineManager::FinishGuideStep(int32_t guideId) {
  // The row exists, because OnGuideInfo schedules this only for an id it has found.
  const GuideStep& step = *FindGuideStep(guideId);
  // The last step is not paused, as its timeline is closed below, after the report.
  if (guideId != kLastGuideStep) PauseTimeline(kGuideTimeline);
  ReportGuideToScripts(step.report);
  if (guideId == kLastGuideStep) {
    CloseTimelineByLua(kGuideTimeline);
    GameArchiveMgr::Required().SetArchiveNode(GameArchiveNode::FightWithABTEnd);
  } else if (isTest) {
    // In a test the steps run on by themselves. Otherwise the timeline stays paused until
    // OnGuideInfo is called again.
    OnGuideInfo(step.next);
  }
}

}  // namespace MavoGame
