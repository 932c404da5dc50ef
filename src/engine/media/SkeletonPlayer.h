#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/media/SkeletonData.h"
#include "engine/values/Listeners.h"

namespace Engine {

// An animation that plays on a track.
struct SkeletonTrack {
  std::string name;
  bool loop = false;
  double time = 0;                             // grows on from pass to pass
  float animationStart = 0, animationEnd = 0;  // the part that is played
  float Length() const { return animationEnd - animationStart; }
  static void Describe(TypeInfo<SkeletonTrack>& type);
};

// Runs the animations of a skeleton, one on each track. They only have times and ends: the bones are nodes, and no
// animation moves them. Base of all components for skeletons.
class SkeletonPlayer {
 public:
  static void Describe(TypeInfo<SkeletonPlayer>& type);

  Ref<SkeletonData> skeleton;
  std::string firstAnimation;  // plays as soon as the component is first shown, unless another one does
  bool loop = false;           // of what `firstAnimation` and `animationName` start

  const std::string& AnimationName() const;  // on the first track
  // Starts it there, from its beginning; an empty name ends what plays.
  void SetAnimationName(const std::string& name);
  // An unknown animation changes nothing, with a warning in the log.
  void SetAnimation(int32_t track, const std::string& name, bool loop);
  // What was started last on that track, from 0, even when it has come to its end; or nil.
  std::shared_ptr<SkeletonTrack> Track(int32_t index = 0) const;

  void Advance(float seconds);
  // An animation came to its end, once for each pass.
  Listeners<const SkeletonTrack&> completed;

 protected:
  void StartFirstAnimation();

 private:
  void TellPasses(const std::shared_ptr<SkeletonTrack>& track, size_t index, float seconds);
  std::vector<std::shared_ptr<SkeletonTrack>> m_tracks;
};

}  // namespace Engine
