/*
 * Plays one clip at a time. Play chooses the clip and sets the cursor to its beginning; each frame
 * Move advances the cursor, blends the pose at that time, writes it to the node and calls the
 * events passed. The speed is read from the clip's AnimationState, which scripts can change while
 * it plays.
 */
#include "engine/animation/Animation.h"

#include <algorithm>
#include <utility>

namespace Engine {

void Animation::OnEnabled() {
  AnimatedComponent::OnEnabled();
  PlayAtStart();
}

void Animation::OnDisabled() {
  AnimatedComponent::OnDisabled();
  // When only the component is disabled, the clip stays chosen and goes on from the same time once
  // it is enabled again.
  if (IsEnabled()) Stop();  // its node was hidden
}

void Animation::PlayAtStart() {
  if (m_playsAtStart && !m_playing) Play();
}

AnimationClip* Animation::Clip(std::string_view name) const {
  const auto clip = std::ranges::find_if(
      m_clips, [name](const Ref<AnimationClip>& clip) { return clip && (name.empty() || clip->Name() == name); });
  return clip == m_clips.end() ? nullptr : clip->Get();
}

void Animation::AddClip(AnimationClip* clip) {
  if (clip && std::ranges::find(m_clips, clip, &Ref<AnimationClip>::Get) == m_clips.end()) m_clips.emplace_back(clip);
}

const std::vector<std::shared_ptr<AnimationState>>& Animation::States() {
  // Scripts may change the list of clips at any time. A clip keeps its state.
  std::vector<std::shared_ptr<AnimationState>> old = std::exchange(m_states, {});
  for (const Ref<AnimationClip>& clip : m_clips) {
    const auto known = std::ranges::find_if(old, [&](const auto& state) { return state && state->clip.IsSame(clip); });
    // A state is taken out of the old list when it is reused, so a clip listed twice gets two
    // states.
    m_states.push_back(known == old.end() ? std::make_shared<AnimationState>() : std::exchange(*known, nullptr));
    AnimationState& state = *m_states.back();
    state.clip = clip;
    state.name = clip ? clip->Name() : "";
    state.length = clip ? clip->length : 0;
  }
  return m_states;
}

std::shared_ptr<AnimationState> Animation::State(std::string_view name) {
  const auto& states = States();
  const auto state = std::ranges::find(states, name, [](const auto& state) { return std::string_view(state->name); });
  return state == states.end() ? nullptr : *state;
}

bool Animation::Play(std::string_view name) {
  AnimationClip* clip = Clip(name);
  if (!clip) return false;
  if (m_playing == clip) return true;
  m_playing = clip;
  m_pose.End();
  m_playingState = State(clip->Name());
  // Backwards play starts at the end: a clip of 2 seconds at speed -1 runs from 2 to 0.
  m_cursor.Jump(m_playingState->speed < 0 ? clip->length : 0);
  if (IsActiveAndEnabled()) NoteBeginning();
  return true;
}

void Animation::Stop() {
  m_playing = nullptr;
}

bool Animation::IsPlaying(std::string_view name) const {
  return m_playing && (name.empty() || m_playing->Name() == name);
}

void Animation::Move(const FrameTimes& times) {
  AnimationClip* clip = m_playing;
  const double rate = clip ? m_playingState->speed : 0;
  // A frame without length is skipped only once the pose is bound, so a clip started while the
  // game's time stands still shows its first pose.
  if (rate == 0 || (times.game == 0 && m_pose.IsBound())) return;
  PassedEvents events;
  m_cursor.Move(times.game * rate, clip->length, clip->isLooping);
  // Events are passed only in forward play.
  if (rate > 0) m_cursor.PassEvents(*clip, clip->isLooping, rate, times.game, events);
  m_pose.Begin(GetNode(), clip, m_blend);
  m_blend.BeginFrame();
  m_pose.Add(m_cursor.time, clip->isLooping, 1, 1, m_blend);
  m_blend.Write();
  const bool isOver = rate > 0 ? m_cursor.time >= clip->length - ClipCursor::kClose : m_cursor.time <= 0;
  if (isOver && !clip->isLooping) Stop();
  // Called last, as an event's method may call Play or Stop. Since a finished clip has been
  // stopped already, playing it again from its own last event starts it anew.
  events.Call(*this);
}

}  // namespace Engine
