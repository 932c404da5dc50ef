#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/render/Sprite.h"
#include "engine/scene/Component.h"
#include "engine/values/Callback.h"
#include "engine/values/TypeInfoFwd.h"

// One clip of a sprite animation.
struct SpriteArray {
  // The pictures of the clip in their order, whether it begins again at its end, and how many it shows a second.
  std::vector<Engine::Ref<Engine::Sprite>> sprites;
  bool loop = false;
  int32_t fps = 0;

  static void Describe(Engine::TypeInfo<SpriteArray>& type);
};

// Plays clips frame by frame on the sprite renderer of its node. A circle is a list of clips that follow each other for
// ever. A looping clip ends all the same when it has an end callback or plays in a circle.
class MVSpriteAnimation final : public Engine::Component {
 public:
  std::vector<std::string> clipNames;  // of the clips in `allSprites`, in their order
  // The clips.
  std::vector<SpriteArray> allSprites;
  std::string defaultClipName;  // plays when the component is created

  // Plays a clip by its name, from a share of its length (0 to 1), and calls `onEnd` at its end. An unknown name stops
  // what plays. `stopCircle` ends a circle of SetCircleAnim.
  void Play(std::string_view name, float normalizedTime = 0, Engine::Callback<void()> onEnd = {},
            bool stopCircle = true);
  // The name of the clip that plays, or nil.
  std::optional<std::string> GetPlayingAnimation() const { return m_playing; }
  float GetLength(std::string_view name) const;  // seconds at speed 1
  // The seconds that so many pictures take.
  static float GetLengthByFrameCount(int32_t fps, int32_t frameCount);

  // Lists the clips that PlayCircleAnim plays one after the other, again and again.
  void SetCircleAnim(std::vector<std::string> names);
  // Plays the clips of SetCircleAnim, beginning with the one at `position`, counted from 1.
  void PlayCircleAnim(int32_t position, float normalizedTime = 0);

  // How fast it plays; 1 is as the clips say.
  float speed() const { return m_speed; }
  void SetSpeed(float speed);

  void OnCreated() override;
  void OnFrame() override;

  static void Describe(Engine::TypeInfo<MVSpriteAnimation>& type);

 private:
  const SpriteArray* FindClip(std::string_view name) const;
  bool IsClipEmpty() const { return m_clip.sprites.empty() || m_clip.fps <= 0; }
  void ShowFrame(int32_t index);
  void ScheduleNextFrame();
  void EndClip();

  std::optional<std::string> m_playing;
  SpriteArray m_clip;  // a copy: scripts may change the list while it plays
  int32_t m_frame = 0;
  double m_nextFrameTime = 0;
  float m_speed = 1;
  Engine::Callback<void()> m_onEnd;

  std::vector<std::string> m_circle;
  size_t m_circleIndex = 0;
  bool m_isInCircle = false;
};
