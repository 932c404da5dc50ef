#pragma once

#include <memory>
#include <vector>

#include "base/runtime/Singleton.h"
#include "engine/values/Value.h"
#include "fightgame/client/story/TimelineMedia.h"
#include "fightgame/client/story/TimelineRun.h"

namespace MavoGame {

// Sends the scripts "user:action_guidetolua".
void ReportGuideToScripts(std::string_view step);

// Plays the rows of the timeline table, in two ways.
//
// A cutscene takes the screen: one at a time, with the fight paused, with its own cameras, subtitles and sounds,
// until its time is over. The scripts load what is bound to its tracks (TimelineManager.cpp).
//
// A main-city timeline is placed by the scripts and stays until they close it; many can run. One of them is the guide
// timeline, which the tutorial steps through (CityTimelines.cpp).
//
// The current timeline, which Pause, Continue and Skip act on, is the cutscene, or else the city's that was started
// last, unless a cutscene has come since.
class TimelineManager : public ServerSingleton<TimelineManager> {
 public:
  using Action = Engine::Callback<void()>;
  using Vector3 = Engine::Vector3;
  static constexpr int32_t kArrivalTimeline = 1017, kGuideTimeline = 1027;
  // Values of the event TimelineEvent.
  static constexpr int32_t kShowPhone = 1001, kAnswerPhone = 1002, kContinue = 1003;

  void Init() override;
  void LateUpdate(float fTime, float fDTime) override;
  void RenewTimers();  // the start of a stage has cleared the frame timer

  // Plays a cutscene, and calls the function when it has ended, but not when its stage was left. Ignored while another
  // one loads or plays. With `isSLG` its cameras draw over the city's.
  void PlayTimeLine(int32_t id, Action endCallback, bool isSLG = false);
  // Plays a cutscene at that place, which also stays for later ones. The rotation is in degrees.
  void PlayTimeLine(int32_t id, Action endCallback, Vector3 position, Vector3 rotation, Vector3 scale);
  void PlayTimeLine(const Engine::Value& id);  // plays a cutscene, as the event PlayTimeline does
  // Plays a cutscene from that second on; 0 is where its row begins. Ignored while another one plays.
  void PlayTimeLineWithStartTime(int32_t id, Action endCallback, float startTime);
  void PlayTimeLineWithStartTime(int32_t id, Action endCallback, Vector3 position, Vector3 rotation, Vector3 scale,
                                 float startTime);
  // The scripts call it for each object that they have put into LoadBindGos, or else OnEntityBindLoad.
  void OnResLoad();
  // In place of OnResLoad, for an entity's object. The entity then goes with the cutscene.
  void OnEntityBindLoad(std::shared_ptr<NewEntity> entity);
  // Ends the cutscene now.
  void ReleaseTimeline(const Engine::Value& /*ignored*/ = {});
  void EndWithStage();  // releases a cutscene of the stage that is left; nothing follows it
  // Ends the cutscene and all timelines of the city.
  void CloseAllTimeline();

  // A cutscene loads or plays.
  bool IsPlaying() const { return m_cutscene != nullptr; }
  bool PausesFight() const;
  // Whether what begins now goes with the stage on view. What a cutscene shows belongs to where that has begun.
  static bool IsOfStage();
  int32_t GetCurTimelineId() const;  // 0 for none
  std::shared_ptr<TimelineCsvData> CurCsvData() const { return Current() ? Current()->row : nullptr; }
  // Stops the present timeline where it is. `isHide` has no effect.
  void PauseCurTimeline(bool isHide = false);
  // Lets the present timeline go on.
  void ContinueTimeline();
  // Puts the present timeline to that second, and plays it from there.
  void SkipCurTimelineByTime(float seconds);
  // Puts the player of the present timeline to that second and lets it go on. The scripted events and the end don't
  // follow. False when there is none.
  bool SetTimelinePlayBySecond(int32_t second);

  // Loads a cutscene without playing it.
  void PreloadTimelineAssset(int32_t id);
  // Loads the panel for subtitles, and then calls the function; at once when the panel is there.
  void PreloadSubtitlePanel(Action loadEnd) { m_subtitles.PreloadPanel(std::move(loadEnd)); }
  // Hides the subtitle, and shows no more of this cutscene's.
  void StopShowSubTitle() { m_subtitles.Stop(); }
  // Shows no more subtitles of this cutscene. One that is on view stays until the cutscene ends.
  void ResetSubTitleData() { m_subtitles.Forget(); }
  TimelineSounds& Sounds() { return m_sounds; }
  // Converts frames of a timeline into milliseconds.
  static int32_t Frame2MilliSecond(int32_t frames) { return TimelineRun::Frame2MilliSecond(frames); }

  // PlayTimeLineByLua places the city's timelines in the space of the first node. The second one has no effect.
  void SetSLGTimelineRoot(Engine::Node* mainCityAxisParent, Engine::Node* battleAxisRoot);
  // Plays a timeline of the city at that place. It stays until CloseTimelineByLua.
  void PlayTimeLineByLua(int32_t id, Vector3 position, Vector3 rotation);
  // Ends a timeline of the city.
  void CloseTimelineByLua(int32_t id);
  // Has no effect.
  void CloseAllLuaTimeline() {}
  // Shows a timeline of the city that is loaded, and returns its node; nil when there is none.
  Engine::Node* ShowSLGTimeline(int32_t id);
  // What plays that timeline of the city; nil when it isn't there.
  Engine::TimelinePlayer* GetDirectorByTimelineId(int32_t id) const;
  // Stops a timeline of the city where it is, but not its scripted events. False when it isn't there.
  bool PauseTimeline(int32_t id);
  // Lets a timeline of the city go on that PauseTimeline has stopped. False when it isn't there.
  bool ContinueTimeline(int32_t id);
  // Has the guide's timeline show that step.
  void OnGuideInfo(int32_t guideId);

  static void Describe(Engine::TypeInfo<TimelineManager>& type);

  // The scripts' hooks: the cutscene has been requested, has begun, is being released. In the first they load one
  // object for each of the row's bindings.
  Action PlayTimeLineHandler, AllResLoadedHandler, ReleaseTimelineHandler;
  std::vector<Engine::Ref<Engine::Node>> LoadBindGos;

  int32_t OffsetTL = 20;  // the second at which the later guide steps begin
  bool isTest = false;    // each guide step goes on to the next by itself

 private:
  struct Cutscene {
    std::shared_ptr<TimelineRun> run;
    Action _endCallback;
    bool isSLGTimeline = false;
    double _StartTime = -1;
    int32_t missingBindings = 0;
    bool hasEntity = false, hasBegun = false, isEnding = false, isOfStage = false;
    std::vector<int32_t> LoadBindEntities;  // handles
    FrameTimer tlLoadErrTimer;
  };

  std::shared_ptr<TimelineRun> Current() const { return m_cutscene ? m_cutscene->run : m_lastCityRun; }
  static std::shared_ptr<TimelineCsvData> RowOrLog(int32_t id);
  void StartCutscene(int32_t id, Action endCallback, bool isSLG, double startTime);
  void EndCutscene(bool isLeft);
  void OnCutsceneLoaded(NewEntity& entity);
  void BeginWhenLoaded();
  void AddTLCameras(const Cutscene& cutscene);
  void RemoveTLCameras(const Cutscene& cutscene);
  void BindTracks(TimelineRun& run);
  void ReleaseBindings(const Cutscene& cutscene);
  void OnTimelineEvent(const Engine::Value& number);
  void OnTimelineEnd(const Engine::Value& id);

  void OnSLGTimelineLoad(int32_t id, NewEntity& entity, Vector3 position, Vector3 rotation);
  void FinishGuideStep(int32_t guideId);

  std::shared_ptr<Cutscene> m_cutscene;
  Vector3 timelinePos, timelineRot, timelineScale{1, 1, 1};
  TimelineSounds m_sounds;
  TimelineSubtitles m_subtitles;

  Engine::Dictionary<int32_t, std::shared_ptr<TimelineRun>> SLGTLList;
  std::shared_ptr<TimelineRun> m_lastCityRun;  // only its scripted events run
  Engine::Ref<Engine::Node> _mainCityAxisParent, _battleAxisRoot;
};

}  // namespace MavoGame
