#include "story/graph/MediaNodes.h"

#include <algorithm>

#include "engine/device/ContentMistakes.h"
#include "engine/media/AudioClip.h"
#include "engine/values/Numbers.h"
#include "story/graph/StoryGraph.h"

// ---- Videos ----

void AVProVideoNode::OnEnter() {
  StoryBaseNode::OnEnter();
  m_listeners.Add(GameEvent::AVPROVIDEO_PLAYEND, {this, &AVProVideoNode::OnPlayEnd});
  if (!data) return Engine::ReportMistake("视频数据不存在");
  curGraph->PlayAVProVideo(data->path, data->loop);
}

void AVProVideoNode::UpdateNode(float) {
  if (!data) return;
  if (!curGraph->HasVideo()) return OnFinish();  // its end will never be reported
  data->progress = std::clamp(Engine::ToInteger(curGraph->VideoTime() * 100), 0, 100);
}

void AVProVideoNode::OnPlayEnd(const Engine::Value&) {
  if (HideVideoOnEnd) curGraph->HideVideo();
  OnFinish();
}

void AVProVideoNode::Reset() {
  if (data) data->progress = 0;
}

void AVProVideoNode::OnFinish() {
  m_listeners.Clear();
  Reset();
  StoryBaseNode::OnFinish();
}

void VideoPlayNode::OnEnter() {
  StoryBaseNode::OnEnter();
  curGraph->SetPlayBackSpeed(Speed);
  OnFinish();
}

void VideoLoopNode::OnEnter() {
  StoryBaseNode::OnEnter();
  curGraph->SetVideoLoop(Loop);
  OnFinish();
}

// ---- Sounds ----

Engine::AudioClip* SoundEffectData::GetClip() const {
  return clip;
}

void SoundEffectData::SetClip(Engine::AudioClip* sound) {
  clip = sound;
  Duration = sound ? sound->Length() : 0;
}

void SoundEffectNode::OnEnter() {
  StoryBaseNode::OnEnter();
  m_countdown.Start();
  if (!data) return Engine::ReportMistake("音频数据不存在");
  curGraph->PlaySoundEffect(data->clip);
}

void SoundEffectNode::UpdateNode(float deltaTime) {
  if (!data || !m_countdown.isPlaying) return;
  if (m_countdown.Advance(deltaTime, data->Duration)) return OnFinish();
  data->progress = m_countdown.Percent(data->Duration);
}

void SoundEffectNode::Reset() {
  m_countdown.playingTime = 0;
  if (data) data->progress = 0;
}

void SoundEffectNode::OnFinish() {
  Reset();
  StoryBaseNode::OnFinish();
}

std::string SoundEffectNode::ToString() const {
  return "节点:SoundEffectNode " + (data && data->clip ? data->clip->Name() : "音频为空");
}

void EventSoundNode::OnEnter() {
  const uint32_t run = curGraph->RunNumber();
  BaseEventNode::OnEnter();
  if (curGraph && curGraph->RunNumber() == run) curGraph->PlayBGM(Clip);
}

void EventSoundNode::OnFinish() {
  curGraph->StopBGM();
  BaseEventNode::OnFinish();
}
