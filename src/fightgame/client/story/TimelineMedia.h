#pragma once

#include <string_view>
#include <vector>

#include "engine/scene/Node.h"
#include "engine/values/Callback.h"
#include "engine/values/Dictionary.h"
#include "fightgame/client/story/HeldResource.h"

// What is heard and read beside a timeline.
namespace MavoGame {

struct TimelineSubtitleList;
struct TLSubtitleData;

// The sounds that timelines have started, each at most once. `source` is the table's text, for the error line.
class TimelineSounds {
 public:
  void Start(int32_t soundId, std::string_view source);
  void Stop(int32_t soundId, std::string_view source);
  // A row's BGMParam: the items "0:id" start with the cutscene, the items "1:id" stop with it.
  void StartOfRow(std::string_view bgmParam) { Apply(bgmParam, 0, &TimelineSounds::Start); }
  void EndOfRow(std::string_view bgmParam) { Apply(bgmParam, 1, &TimelineSounds::Stop); }

 private:
  void Apply(std::string_view bgmParam, int32_t mode, void (TimelineSounds::*action)(int32_t, std::string_view));

  Engine::Dictionary<int32_t, int32_t> BGMDic;  // entity handles
};

// Shows the subtitles of a cutscene, with their voices, as its time goes by. Without its panel it shows none.
class TimelineSubtitles {
 public:
  static constexpr int32_t SubtitlePanelResId = 116;

  void PreloadPanel(Engine::Callback<void()> loadEnd);
  void Start(int32_t timelineId);
  void ShowAt(double seconds);
  void Forget();
  void Stop();  // hides the panel too

 private:
  HeldResource m_resource;
  std::vector<Engine::Callback<void()>> m_panelWaits;
  Engine::Ref<Engine::Node> SubtitlePanel;
  std::shared_ptr<TimelineSubtitleList> curSubtitleList;
  std::shared_ptr<TLSubtitleData> curSubtitleData;
  int32_t curSubtitleIndex = -1;  // the next one
};

}  // namespace MavoGame
