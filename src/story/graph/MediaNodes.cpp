/*
 * Runs the steps that play videos and sounds, handing the media to the graph, which passes them to
 * the story player while a run is on. A video step ends by the play-end event or by what its
 * update finds out, a sound effect by its own countdown over the stored duration. Changes of speed
 * and loop finish within their entry.
 */
#include "story/graph/MediaNodes.h"

#include <algorithm>
#include <utility>

#include "engine/media/AudioClip.h"
#include "engine/values/Numbers.h"
#include "story/graph/StoryGraph.h"

// ---- Videos ----

void AVProVideoNode::OnEnter() {
  StoryBaseNode::OnEnter();
  if (!data) {
    LogError("has no data: 视频数据不存在");
    return OnFinish();
  }
  m_listeners.Add(GameEvent::AVPROVIDEO_PLAYEND, {this, &AVProVideoNode::OnPlayEnd});
  curGraph->PlayAVProVideo(data->path, data->loop);
}

void AVProVideoNode::UpdateNode(float) {
  if (!data) return;
  if (curGraph->HasVideoFailed()) {
    LogError("can't play its video \"" + data->path + "\"");
    // Takes the same way as a real end, so that HideVideoOnEnd also applies to a video that
    // failed.
    return OnPlayEnd({});
  }
  if (!curGraph->HasVideo()) return OnFinish();  // its end will never be reported
  // The time is taken as a fraction: 0.5 gives 50, and 1.02 is cut to 100.
  data->progress = std::clamp(Engine::ToInteger(curGraph->VideoTime() * 100), 0, 100);
}

std::string AVProVideoNode::WaitsForScripts() const {
  return curGraph->IsVideoEndless() ? "the end of a video that begins again and again or stands still" : "";
}

void AVProVideoNode::OnPlayEnd(const Engine::Value&) {
  // Hidden before the finish, because a successor may start a video whose picture must stay.
  if (HideVideoOnEnd) curGraph->HideVideo();
  OnFinish();
}

void AVProVideoNode::Reset() {
  if (data) data->progress = 0;
}

void AVProVideoNode::OnFinish() {
  // Removed before the successors are entered, so that a video end reported meanwhile can't finish
  // this node again.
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
  if (!data) {
    LogError("has no data: 音频数据不存在");
    return OnFinish();
  }
  m_countdown.Start();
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
  // The base entry may already have finished the node and entered its successors. If they stopped
  // or restarted the graph, the music would land in the wrong run.
  if (!curGraph || curGraph->RunNumber() != run) return;
  const int32_t music = curGraph->PlayBGM(Clip);
  // A node that has already finished keeps 0, so it won't end this music later.
  if (IsRunning()) m_music = music;
}

void EventSoundNode::OnFinish() {
  if (IsRunning()) curGraph->EndBGM(std::exchange(m_music, 0));
  BaseEventNode::OnFinish();
}
