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
  Ref<AnimationClip> clip;
  // The clip's length in seconds.
  float length = 0;
  // How fast the clip plays; 1 is as it was made.
  float speed = 1;
  static void Describe(TypeInfo<AnimationState>& type);
};

// Plays clips by their names, one at a time, without states and transitions: a simpler alternative to Animator. A clip
// that doesn't loop stops at its end. Hiding the node ends what plays; with `playsAtStart` the first clip begins anew
// when it is shown again.
class Animation final : public AnimatedComponent {
 public:
  static void Describe(TypeInfo<Animation>& type);
  void OnEnabled() override;
  void OnStart() override { PlayAtStart(); }  // clips may have been added since
  void OnDisabled() override;

  // How many clips it can play.
  int32_t ClipCount() const { return static_cast<int32_t>(m_clips.size()); }
  // The clips, in their order.
  const std::vector<Ref<AnimationClip>>& Clips() const { return m_clips; }
  AnimationClip* Clip(std::string_view name) const;  // null when there is none
  // Adds a clip that can be played by its name.
  void AddClip(AnimationClip* clip);
  // One for each clip, in their order; changes count at once.
  const std::vector<std::shared_ptr<AnimationState>>& States();
  // How the clip of that name is played, or nil.
  std::shared_ptr<AnimationState> State(std::string_view name);

  // From the beginning, unless it plays already; without a name the first clip. False when there is no such clip.
  bool Play(std::string_view name = {});
  // Ends what plays, and leaves the node as it is.
  void Stop();
  bool IsPlaying(std::string_view name = {}) const;  // without a name, any
  // How much of the clip has been played, in seconds; it keeps growing through the passes of a looping one.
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
