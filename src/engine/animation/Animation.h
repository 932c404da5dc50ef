#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/animation/AnimationClip.h"
#include "engine/animation/ClipCursor.h"
#include "engine/animation/ClipPose.h"
#include "engine/animation/PoseBlend.h"
#include "engine/motion/AnimatedComponent.h"

namespace Engine {

// How one clip of an Animation is played.
struct AnimationState {
  std::string name;  // the clip's
  float length = 0;
  float speed = 1;
  static void Describe(TypeInfo<AnimationState>& type);
};

// Plays clips by their names, one at a time, without states and transitions: a simpler alternative to Animator. A clip
// that doesn't loop stops at its end. Hiding the node ends what plays; the first clip begins anew when it is shown again.
class Animation final : public AnimatedComponent {
 public:
  static void Describe(TypeInfo<Animation>& type);
  void OnEnabled() override;
  void OnStart() override { PlayAtStart(); }  // clips may have been added since
  void OnDisabled() override;

  int32_t ClipCount() const { return static_cast<int32_t>(m_clips.size()); }
  const std::vector<Ref<AnimationClip>>& Clips() const { return m_clips; }
  AnimationClip* Clip(std::string_view name) const;  // null when there is none
  void AddClip(AnimationClip* clip);
  // One for each clip, in their order; changes count at once.
  const std::vector<std::shared_ptr<AnimationState>>& States();
  std::shared_ptr<AnimationState> State(std::string_view name);

  // From the beginning, unless it plays already; without a name the first clip. False when there is no such clip.
  bool Play(std::string_view name = {});
  void Stop();
  bool IsPlaying(std::string_view name = {}) const;  // without a name, any
  float Time() const { return static_cast<float>(m_cursor.time); }

 private:
  void PlayAtStart();
  void Move(const FrameTimes& times) override;

  std::vector<Ref<AnimationClip>> m_clips;
  bool m_playsAtStart = true;
  std::vector<std::shared_ptr<AnimationState>> m_states;
  Ref<AnimationClip> m_playing;
  std::shared_ptr<AnimationState> m_playingState;
  ClipCursor m_cursor;
  ClipPose m_pose;
  PoseBlend m_blend;
};

}  // namespace Engine
