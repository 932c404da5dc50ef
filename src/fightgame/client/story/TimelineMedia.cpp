/*
 * Plays the sounds and shows the subtitles that go with a timeline. TimelineSounds keeps one
 * handle per sound id, so a sound started by one row can be stopped by another. TimelineSubtitles
 * needs its panel preloaded and a list from Start; ShowAt, called with the player's time, then
 * moves through that list.
 */
#include "fightgame/client/story/TimelineMedia.h"

#include <cmath>

#include "core/scene/TemplateParts.h"
#include "engine/device/ContentMistakes.h"
#include "engine/device/Guarded.h"
#include "engine/device/Log.h"
#include "engine/values/Format.h"
#include "engine/values/Numbers.h"
#include "engine/values/Text.h"
#include "fightgame/client/FightScreens.h"
#include "fightgame/client/story/TimelineRun.h"
#include "framework/config/stage/TimelineTables.h"
#include "framework/runtime/FightTable.h"
#include "framework/runtime/bridge/FGDocmData.h"
#include "framework/runtime/entities/SoundMgr.h"

namespace MavoGame {

void TimelineSounds::Start(int32_t soundId, std::string_view source) {
  if (BGMDic.Contains(soundId)) {
    return Engine::Log::Error(Engine::Format("Timeline开始BGM  已经播放BGM:{0} 排查:{1}", soundId, source));
  }
  BGMDic.Add(soundId, SoundMgr::Required().PlaySound(soundId));
}

void TimelineSounds::Stop(int32_t soundId, std::string_view source) {
  const int32_t* handle = BGMDic.Find(soundId);
  if (!handle) return Engine::Log::Error(Engine::Format("Timeline结束BGM  没有BGM:{0} 排查:{1}", soundId, source));
  SoundMgr::Required().Remove(*handle);
  BGMDic.Remove(soundId);
}

void TimelineSounds::Apply(std::string_view bgmParam, int32_t mode,
                           void (TimelineSounds::*action)(int32_t, std::string_view)) {
  // From "0:12|1:12|0:7", mode 0 starts 12 and 7, and mode 1 stops 12. Items of another mode or
  // shape are skipped without a word; only an unreadable sound id is reported.
  for (const std::string_view item : Engine::Split(bgmParam, "|")) {
    const std::vector<std::string_view> parts = Engine::Split(item, ":");
    if (parts.size() != 2 || Engine::ReadInt32(parts[0]) != mode) continue;
    if (const std::optional<int32_t> soundId = Engine::ReadInt32(parts[1])) {
      (this->*action)(*soundId, bgmParam);
    } else {
      Engine::ReportMistake(Engine::Format("Timeline表中  BGMParam配置有问题:{0}", bgmParam));
    }
  }
}

void TimelineSubtitles::PreloadPanel(Engine::Callback<void()> loadEnd) {
  if (SubtitlePanel) return loadEnd();
  m_panelWaits.push_back(std::move(loadEnd));
  // Callers that come during the load join the queue and share it.
  if (m_resource.IsLoading()) return;
  m_resource.Load(SubtitlePanelResId, [this] {
    SubtitlePanel = m_resource.Instantiate(FightScreens::Current().PanelRoot());
    if (SubtitlePanel) {
      SubtitlePanel->SetLocalPosition({});
      SubtitlePanel->SetActive(false);
    }
    if (Engine::Node* text = FindPart(SubtitlePanel, "SubTitle")) FightScreens::Current().ReplaceFont(*text);
    // The list is emptied first, so a callback may call PreloadPanel again. The callbacks run even
    // when no panel could be made, so nobody waits forever.
    for (const Engine::Callback<void()>& wait : std::exchange(m_panelWaits, {})) Engine::Guarded(wait);
  });
}

void TimelineSubtitles::Start(int32_t timelineId) {
  curSubtitleList = FightTable<CsvTimelineSubtitleCfg>(eAC_CsvTimelineSubtitleCfg)->GetData(timelineId);
  curSubtitleData = nullptr;
  curSubtitleIndex = curSubtitleList ? 0 : -1;
}

void TimelineSubtitles::ShowAt(double seconds) {
  if (!SubtitlePanel || !curSubtitleList) return;
  const double frame = std::floor(seconds * TimelineRun::TimelineFrameRate);
  const std::shared_ptr<TLSubtitleData> next = curSubtitleList->GetTLSubtitleData(curSubtitleIndex);
  // At most one subtitle begins per call, and the index only moves forward, so a jump back in time
  // doesn't repeat earlier ones.
  if (next && frame >= next->FrameRegion.StartFrame) {
    curSubtitleData = next;
    ++curSubtitleIndex;
    SubtitlePanel->SetActive(true);
    std::string text = FGDocmData::GetLabelByCfg(next->TextID).value_or("");
    if (text.empty()) {
      text = next->Subtitle;
      Engine::ReportMistake("没找到对应的文本:" + text);
    }
    SetPartText(FindPart(SubtitlePanel, "SubTitle"), text);
    if (next->Voice != 0) SoundMgr::Required().PlaySound(next->Voice);
  }
  // The end frame is exclusive: a region from 10 to 40 is on view for frames 10 to 39.
  if (curSubtitleData && frame >= curSubtitleData->FrameRegion.EndFrame) SetActiveSelf(SubtitlePanel, false);
}

void TimelineSubtitles::Forget() {
  // Without a list ShowAt returns at once, so it no longer hides the panel either; Stop does that
  // itself.
  curSubtitleList = nullptr;
  curSubtitleData = nullptr;
  curSubtitleIndex = -1;
}

void TimelineSubtitles::Stop() {
  Forget();
  SetActiveSelf(SubtitlePanel, false);
}

}  // namespace MavoGame
