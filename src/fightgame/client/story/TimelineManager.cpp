/*
 * Runs a cutscene from request to release. StartCutscene makes the one Cutscene record and
 * requests its object, while the scripts load the objects for its bindings and report each of
 * them. BeginWhenLoaded waits for both, then sets up cameras and tracks and starts playback;
 * EndCutscene takes it all down again. Hooks and events can release the cutscene in the middle of
 * these steps, so the longer methods hold their own shared_ptr and compare it with m_cutscene
 * before they go on. The steering methods act on whatever Current() returns.
 */
#include "fightgame/client/story/TimelineManager.h"

#include "base/runtime/FG_EventSystemMgr.h"
#include "core/scene/NodeWork.h"
#include "engine/animation/Animator.h"
#include "engine/animation/TimelinePlayer.h"
#include "engine/device/ContentMistakes.h"
#include "engine/device/Guarded.h"
#include "engine/render/Camera.h"
#include "engine/values/Numbers.h"
#include "fightgame/client/FightScreens.h"
#include "fightgame/client/entry/CGlobalCommonMgr.h"
#include "fightgame/client/entry/Client.h"
#include "fightgame/client/entry/GameServerManager.h"
#include "fightgame/client/entry/Stat.h"
#include "fightgame/client/story/ChatMgr.h"
#include "fightgame/client/story/GuideMgr.h"
#include "framework/config/stage/TimelineTables.h"
#include "framework/runtime/FightTable.h"
#include "framework/runtime/bridge/FGLua.h"
#include "framework/runtime/bridge/UtilFGNotifyLua.h"
#include "framework/runtime/entities/EntityMgr.h"
#include "framework/runtime/resources/ResourceFactory.h"
#include "framework/runtime/stage/MaskMgr.h"
#include "ui/root/SceneLooks.h"
#include "ui/root/paths/Searches.h"

namespace MavoGame {
namespace {

constexpr int32_t kTimelineWithoutPause = 1101;
constexpr int32_t kLoadLimitMs = 5000;
constexpr float kCityOverlayDepth = 4998;

constexpr std::pair<int32_t, StatEvent> kPhoneCallsByMap[] = {{3, StatEvent::VIDEO2_SHOT3_CALL_PHONE},
                                                              {5, StatEvent::THREAT_CALL_PHONE},
                                                              {6, StatEvent::WAREHOUSE_MEETING_CALL_PHONE}};

// An error of the scripts must not leave a cutscene half begun or half released.
void PauseScripts(bool isPause) {
  Engine::Guarded([isPause] { FGLua::PauseOrResume(isPause, false); });
}

// A forced guide keeps the fight paused until it is tapped.
void ResumeScripts() {
  if (const GuideMgr* guides = GuideMgr::Instance(); !guides || !guides->IsForcing()) PauseScripts(false);
}

// Takes inactive cameras too, and gives an empty list when the object hasn't been loaded, so a
// cutscene can be released at any point of its loading.
std::vector<Engine::Camera*> CamerasOf(const TimelineRun& run) {
  return run.timeLineGo ? run.timeLineGo->GetAllBelow<Engine::Camera>(true) : std::vector<Engine::Camera*>();
}

}  // namespace

void ReportGuideToScripts(std::string_view step) {
  UtilFGNotifyLua::NotifyLua(EnumFGNotifyLuaKey::user, EnumFGNotifyLuaAction::action_guidetolua, step);
}

void TimelineManager::Init() {
  using Listener = void (TimelineManager::*)(const Engine::Value&);
  FG_EventSystemMgr& bus = *FG_EventSystemMgr::Instance();
  // PlayTimeLine is overloaded, so the cast picks the version that takes an event's value.
  bus.AddListener(FG_GameEvent::PlayTimeline, {this, Listener(&TimelineManager::PlayTimeLine)});
  bus.AddListener(FG_GameEvent::TimelineEnd, {this, &TimelineManager::OnTimelineEnd});
  bus.AddListener(FG_GameEvent::TimelineEvent, {this, &TimelineManager::OnTimelineEvent});
}

void TimelineManager::LateUpdate(float, float) {
  if (m_cutscene && m_cutscene->run->director) m_subtitles.ShowAt(m_cutscene->run->director->Time());
}

void TimelineManager::RenewTimers() {
  if (!m_cutscene) return;
  m_cutscene->tlLoadErrTimer.Renew();
  m_cutscene->run->RenewTimers();
}

std::shared_ptr<TimelineCsvData> TimelineManager::RowOrLog(int32_t id) {
  std::shared_ptr<TimelineCsvData> row = FightTable<CsvTimelineCfg>(eAC_CsvTimelineCfg)->GetData(id);
  if (!row) Engine::ReportMistake("[TimelineManager] csv data is null: id " + Engine::ToText(id));
  return row;
}

// ---- Starting a cutscene ----

void TimelineManager::PlayTimeLine(int32_t id, Action endCallback, bool isSLG) {
  StartCutscene(id, std::move(endCallback), isSLG, -1);
}

void TimelineManager::PlayTimeLine(int32_t id, Action endCallback, Vector3 position, Vector3 rotation, Vector3 scale) {
  PlayTimeLineWithStartTime(id, std::move(endCallback), position, rotation, scale, 0);
}

// An event carries no place, so this one resets it to the origin with scale 1, replacing what an
// earlier call has left. Text that isn't a number becomes id 0.
void TimelineManager::PlayTimeLine(const Engine::Value& id) {
  PlayTimeLine(Engine::ReadInt32(id.Text()).value_or(0), nullptr, {}, {}, {1, 1, 1});
}

void TimelineManager::PlayTimeLineWithStartTime(int32_t id, Action endCallback, float startTime) {
  // Zero or less turns into -1, which BeginWhenLoaded reads as "begin where the row says". So 0
  // gives the row's own start, and 2.5 begins at 2.5 seconds.
  StartCutscene(id, std::move(endCallback), false, startTime > 0 ? startTime : -1);
}

void TimelineManager::PlayTimeLineWithStartTime(int32_t id, Action endCallback, Vector3 position, Vector3 rotation,
                                                Vector3 scale, float startTime) {
  // StartCutscene makes the same check, but too late for the place: OnCutsceneLoaded reads these
  // fields, so a refused request would move a cutscene that is still loading.
  if (m_cutscene) return;
  timelinePos = position;
  timelineRot = rotation;
  timelineScale = scale;
  PlayTimeLineWithStartTime(id, std::move(endCallback), startTime);
}

void TimelineManager::StartCutscene(int32_t id, Action endCallback, bool isSLG, double startTime) {
  if (m_cutscene) return;
  const std::shared_ptr<TimelineCsvData> row = RowOrLog(id);
  if (!row) return;
  // The city's timeline stays in SLGTLList, but its events stop and it is no longer the current
  // one, not even after this cutscene has ended.
  if (m_lastCityRun) std::exchange(m_lastCityRun, nullptr)->StopEvents();

  const auto cutscene = std::make_shared<Cutscene>();
  // Must come before m_cutscene is set. With a cutscene present, IsOfStage answers from that one's
  // flag, and the new record would only report its own default, false.
  cutscene->isOfStage = IsOfStage();
  m_cutscene = cutscene;
  cutscene->run = std::make_shared<TimelineRun>(row);
  cutscene->_endCallback = std::move(endCallback);
  cutscene->isSLGTimeline = isSLG;
  cutscene->_StartTime = startTime;
  // Each report from the scripts lowers this count. With two bindings it goes 2, 1, 0, and at 0
  // only the object itself can still hold up the start.
  cutscene->missingBindings = static_cast<int32_t>(row->BindList.size());
  cutscene->LoadBindEntities.resize(row->BindList.size());
  LoadBindGos.assign(row->BindList.size(), nullptr);
  // The limit covers the object and the bindings together, until BeginWhenLoaded cancels it.
  // Running out is an ordinary release, so the end callback is still called.
  cutscene->tlLoadErrTimer.Start(kLoadLimitMs, [this] { ReleaseTimeline(); });
  cutscene->run->Load({this, &TimelineManager::OnCutsceneLoaded});
  if (row->EnterBlackMask) MaskMgr::Required().ShowBlackMask();
  if (row->EnterHideHead) FightScreens::Current().SetHeadPanelActive(false);

  // The scripts come last, because they may release it.
  if (PausesFight()) PauseScripts(true);
  // Pausing may already have released this cutscene and let another begin, so the test is for this
  // very one and not just for null.
  if (m_cutscene == cutscene) Engine::Guarded(PlayTimeLineHandler);
}

void TimelineManager::OnCutsceneLoaded(NewEntity& entity) {
  entity.SetPos(timelinePos);
  entity.SetDirection(timelineRot);
  entity.SetScale(timelineScale);
  // Stays hidden until BeginWhenLoaded turns it on, because the bindings may take longer than the
  // object.
  SetActiveSelf(entity.GetObject(), false);
  if (!m_cutscene) return;
  m_cutscene->hasEntity = true;
  BeginWhenLoaded();
}

void TimelineManager::OnResLoad() {
  if (!m_cutscene) return;
  --m_cutscene->missingBindings;
  BeginWhenLoaded();
}

// Finds the binding by resource id; a handle of 0 marks a slot without an entity. ReleaseBindings
// uses the handles to remove the entities with the cutscene. The load is counted even when no
// binding matches, or the start would wait for the time limit.
void TimelineManager::OnEntityBindLoad(std::shared_ptr<NewEntity> entity) {
  if (!m_cutscene) return;
  const std::vector<TLBindData>& bindings = m_cutscene->run->row->BindList;
  std::vector<int32_t>& handles = m_cutscene->LoadBindEntities;
  for (size_t slot = 0; slot < std::min(bindings.size(), handles.size()); ++slot) {
    if (handles[slot] == 0 && bindings[slot].BindResId == entity->GetEntityBaseInfo()->m_resID) {
      handles[slot] = entity->m_hid;
    }
  }
  OnResLoad();
}

void TimelineManager::BeginWhenLoaded() {
  const std::shared_ptr<Cutscene> cutscene = m_cutscene;
  if (!cutscene->hasEntity || cutscene->missingBindings > 0 || cutscene->isEnding) return;
  // One report too many takes missingBindings to -1, which still passes the check above. This flag
  // keeps the cutscene from starting a second time.
  if (std::exchange(cutscene->hasBegun, true)) return;
  TimelineRun& run = *cutscene->run;
  const TimelineCsvData& row = *run.row;
  if (!run.FindPlayer()) return ReleaseTimeline();

  const double startTime = cutscene->_StartTime;
  cutscene->tlLoadErrTimer.Cancel();
  run.StartEndTimer(startTime);
  // Cameras and tracks are set up while the object is still inactive, so they are in place when it
  // first shows.
  AddTLCameras(*cutscene);
  BindTracks(run);
  // Hooks of the object and clips at the start may raise events that release it.
  run.timeLineGo->SetActive(true);
  // A start time from the caller is in seconds, the row's is in frames. At a rate of 30, say, 45
  // frames give 1.5 seconds; dividing as double keeps the half.
  if (run.director) run.director->SetTime(startTime >= 0 ? startTime : row.StartTime / double{run.TimelineFrameRate});
  if (run.director) run.director->Play();
  // Past this point a released cutscene would start events, subtitles and sounds after its ending
  // had already stopped them.
  if (m_cutscene != cutscene) return;

  if (row.EnterBlackMask) MaskMgr::Required().ShowFadeOutEffect(nullptr, 1);
  run.StartEvents(startTime);
  m_subtitles.Start(row.Index);
  m_sounds.StartOfRow(row.BGMParam);
  Engine::Guarded(AllResLoadedHandler);
}

void TimelineManager::AddTLCameras(const Cutscene& cutscene) {
  const std::vector<Engine::Camera*> cameras = CamerasOf(*cutscene.run);
  for (Engine::Camera* camera : cameras) camera->cullingMask = cutscene.run->row->CamCullMask;
  if (!cutscene.isSLGTimeline) return FightScreens::Current().AddOverlayCameras(cameras);
  for (Engine::Camera* camera : cameras) {
    camera->depth = kCityOverlayDepth;
    SceneLooks::Current().AddOverlayCamera(*camera);
  }
}

// Has to run before run.Release, since the cameras are found through the timeline's object. It
// chooses by the same flag as AddTLCameras, so they leave the list that they were added to.
void TimelineManager::RemoveTLCameras(const Cutscene& cutscene) {
  const std::vector<Engine::Camera*> cameras = CamerasOf(*cutscene.run);
  if (!cutscene.isSLGTimeline) return FightScreens::Current().RemoveOverlayCameras(cameras);
  for (Engine::Camera* camera : cameras) SceneLooks::Current().RemoveOverlayCamera(*camera);
}

// Needs run.director, which BeginWhenLoaded has checked through FindPlayer. A binding and its
// object share one index in BindList and LoadBindGos, so the scripts must fill the slots in the
// row's order.
void TimelineManager::BindTracks(TimelineRun& run) {
  const Engine::Timeline* timeline = run.director->GetTimeline();
  if (!timeline) return;
  const std::vector<TLBindData>& bindings = run.row->BindList;
  for (const Engine::Ref<Engine::TimelineTrack>& track : timeline->Tracks()) {
    // A track without a binding gives bindings.size(), which the range check below turns into
    // null. The smaller size counts because the scripts can reach LoadBindGos and may change its
    // length.
    const size_t slot = std::ranges::find(bindings, track->Name(), &TLBindData::BindingTrack) - bindings.begin();
    Engine::Node* bound = slot < std::min(bindings.size(), LoadBindGos.size()) ? LoadBindGos[slot].Get() : nullptr;
    if (!bound) continue;
    bound->SetParent(run.timeLineGo->Find(bindings[slot].ParentPath));
    // Cleared after the change of parent, so the object sits exactly on its parent node; its scale
    // is left alone.
    bound->SetLocalPosition({});
    bound->SetLocalRotation({});
    // The animator may sit on a deeper or inactive node, and that node is what the track drives.
    // An object without one is only moved under its parent.
    if (const auto* animator = bound->GetBelow<Engine::Animator>(true)) {
      run.director->Bind(track->Name(), &animator->GetNode());
    }
  }
}

// ---- Releasing it ----

// Whatever else raises the event ends the cutscene, but a timeline of the city only ends itself.
void TimelineManager::OnTimelineEnd(const Engine::Value& id) {
  const std::optional<int32_t> timelineId = Engine::ReadInt32(id.Text());
  // For example, while a cutscene plays over city timeline 1027, the event "1027" leaves the
  // cutscene alone. Text that isn't a number ends it.
  const bool isOfCity = timelineId && SLGTLList.Contains(*timelineId);
  if (!isOfCity || *timelineId == GetCurTimelineId()) ReleaseTimeline();
}

void TimelineManager::ReleaseTimeline(const Engine::Value&) {
  EndCutscene(false);
}

// Turns false as soon as the ending starts, although m_cutscene stays set until nearly the end of
// EndCutscene.
bool TimelineManager::PausesFight() const {
  return m_cutscene && !m_cutscene->isEnding && m_cutscene->run->row->Index != kTimelineWithoutPause;
}

bool TimelineManager::IsOfStage() {
  const auto cutscene = Instance() ? Instance()->m_cutscene : nullptr;
  // A running cutscene passes on its own origin. One that began before there was a map still gives
  // false once the map is there, so EndWithStage lets it play on.
  return GameServerManager::Instance()->HasMap() && (!cutscene || cutscene->isOfStage);
}

void TimelineManager::EndWithStage() {
  if (m_cutscene && m_cutscene->isOfStage) EndCutscene(true);
}

// With `isLeft` the stage is gone, so the scene switch, the closing chat and the end callback are
// left out; the rest of the release is the same.
void TimelineManager::EndCutscene(bool isLeft) {
  const std::shared_ptr<Cutscene> cutscene = m_cutscene;
  // The scripts and hooks called below may ask for a release again; the flag makes that call
  // return at once.
  if (!cutscene || std::exchange(cutscene->isEnding, true)) return;
  TimelineRun& run = *cutscene->run;
  const TimelineCsvData& row = *run.row;
  // Noted before run.Release. An arrival timeline whose object never loaded doesn't switch the
  // scene.
  const bool hadObject = run.timeLineGo;

  ResumeScripts();
  run.endTimer.Cancel();
  cutscene->tlLoadErrTimer.Cancel();
  RemoveTLCameras(*cutscene);
  ReleaseBindings(*cutscene);  // first, or they would go with the timeline's object
  run.Release();
  Engine::Guarded(ReleaseTimelineHandler);
  LoadBindGos.clear();
  if (!isLeft && hadObject && row.Index == kArrivalTimeline) {
    Engine::Guarded([] { CGlobalCommonMgr::SwitchGameScene(true); });
    ReportGuideToScripts("170");
  }
  m_subtitles.Stop();
  m_sounds.EndOfRow(row.BGMParam);
  if (row.EnterHideHead) FightScreens::Current().SetHeadPanelActive(true);
  if (!isLeft && row.EndChatIndex != 0) {
    Engine::Guarded([&] { ChatMgr::Required().ShowChat(row.EndChatIndex, &ResumeScripts); });
  }
  // Until here new requests are refused, so nothing can start in a half-released state. The mask
  // is hidden before the callback, or it would take away the black mask of a cutscene started
  // there.
  m_cutscene = nullptr;
  MaskMgr::Required().HideMask();
  if (!isLeft) cutscene->_endCallback();  // it may start the next one
}

void TimelineManager::ReleaseBindings(const Cutscene& cutscene) {
  for (const int32_t handle : cutscene.LoadBindEntities) EntityMgr::Required().RemoveEntity(handle, false, true);
  const Client* client = Client::Inst();
  // Moves the objects out of the timeline's tree so that they outlive it. The loop walks a copy,
  // so LoadBindGos may change meanwhile.
  for (Engine::Node* bound : std::vector(LoadBindGos)) {
    if (bound) bound->SetParent(client ? client->GetNode().Parent() : nullptr);
  }
}

void TimelineManager::CloseAllTimeline() {
  for (const int32_t id : SLGTLList.Keys()) CloseTimelineByLua(id);
  ReleaseTimeline();
}

// ---- Steering the current one ----

int32_t TimelineManager::GetCurTimelineId() const {
  return Current() ? Current()->row->Index : 0;
}

void TimelineManager::PauseCurTimeline(bool) {
  // The local shared_ptr keeps the run alive even if the call leads to its release; the two
  // methods below rely on the same.
  if (const auto run = Current()) run->Pause();
}

void TimelineManager::ContinueTimeline() {
  if (const auto run = Current()) run->Continue();
}

void TimelineManager::SkipCurTimelineByTime(float seconds) {
  if (const auto run = Current()) run->SkipTo(seconds);
}

bool TimelineManager::SetTimelinePlayBySecond(int32_t second) {
  const auto run = Current();
  if (!run || !run->director) return false;
  run->director->SetTime(second);
  // Checked again, because the jump may raise events that release the timeline.
  if (run->director) run->director->Resume();
  return true;
}

// 1001 shows the node PhoneGuide and 1003 only continues. 1002 hides the node, continues, and
// reports the call of the present map, such as THREAT_CALL_PHONE on map 5. Text that isn't a
// number becomes 0 and does nothing.
void TimelineManager::OnTimelineEvent(const Engine::Value& number) {
  const int32_t event = Engine::ReadInt32(number.Text()).value_or(0);
  if (event == kAnswerPhone) {
    for (const auto& [mapId, statistic] : kPhoneCallsByMap) {
      if (mapId == FGLua::MapId) Stat::TrackFacebookEvent(statistic);
    }
  }
  if ((event == kShowPhone || event == kAnswerPhone) && Current() && Current()->timeLineGo) {
    SetActiveSelf(MVUI::FindTrans(Current()->timeLineGo, "PhoneGuide"), event == kShowPhone);
  }
  if (event == kAnswerPhone || event == kContinue) ContinueTimeline();
}

void TimelineManager::PreloadTimelineAssset(int32_t id) {
  if (const auto row = RowOrLog(id)) ResourceFactory::Required().LoadResource(row->TimelineResId, nullptr);
}

}  // namespace MavoGame
