#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "story/graph/BaseEventNode.h"
#include "story/graph/Countdown.h"

namespace Engine {
class AudioClip;
}

// The nodes that play videos and sounds. A record's `progress` is the percentage that has been played.

// A video of a story, and how much of it has been played, in percent.
struct AVProVideoData {
  std::string path;
  bool loop = false;
  int32_t progress = 0;

  int32_t Progress() const { return progress; }
  std::shared_ptr<AVProVideoData> Clone() const { return std::make_shared<AVProVideoData>(*this); }
  static void Describe(Engine::TypeInfo<AVProVideoData>& type);
};

// Plays a video, and finishes at the end of any video, when the next video node is entered, or when something else
// takes the screen: a timeline, a fight or loaded content. A video that can't be played is over.
class AVProVideoNode final : public StoryBaseNode {
 public:
  // The video and whether it begins again at its end.
  std::shared_ptr<AVProVideoData> data;
  // The video's picture is taken away at its end.
  bool HideVideoOnEnd = false;

  void OnEnter() override;
  void UpdateNode(float deltaTime) override;
  void Reset() override;
  void OnFinish() override;
  std::string WaitsForScripts() const override;
  std::string ToString() const override { return "节点:AVProVideoNode " + (data ? data->path : ""); }

  static void Describe(Engine::TypeInfo<AVProVideoNode>& type);

 private:
  void OnPlayEnd(const Engine::Value& url);
};

// Changes how fast the video player runs, and finishes at once.
class VideoPlayNode final : public StoryBaseNode {
 public:
  // How fast the video plays from now on; 1 is normal.
  float Speed = 1;

  void OnEnter() override;

  static void Describe(Engine::TypeInfo<VideoPlayNode>& type);
};

// Says whether the running video begins again at its end.
class VideoLoopNode final : public StoryBaseNode {
 public:
  // Whether the video begins again at its end from now on.
  bool Loop = false;

  void OnEnter() override;

  static void Describe(Engine::TypeInfo<VideoLoopNode>& type);
};

// A sound of a story, and how much of its duration has passed, in percent.
struct SoundEffectData {
  Engine::Ref<Engine::AudioClip> clip;
  double Duration = 0;
  int32_t progress = 0;

  Engine::AudioClip* GetClip() const;
  void SetClip(Engine::AudioClip* sound);  // and the duration to its length
  int32_t Progress() const { return progress; }
  static void Describe(Engine::TypeInfo<SoundEffectData>& type);
};

// Plays a sound once, and finishes after the stored duration.
class SoundEffectNode final : public StoryBaseNode {
 public:
  // The sound and how long the step takes.
  std::shared_ptr<SoundEffectData> data;

  void OnEnter() override;
  void UpdateNode(float deltaTime) override;
  void Reset() override;
  void OnFinish() override;
  std::string ToString() const override;

  static void Describe(Engine::TypeInfo<SoundEffectNode>& type);

 private:
  Story::Countdown<double> m_countdown;
};

// Loops its clip as music from the entry until the gate opens. Without events it finishes before the music starts,
// which then plays on. It doesn't end music that another node has started since.
class EventSoundNode final : public BaseEventNode {
 public:
  // The music.
  Engine::Ref<Engine::AudioClip> Clip;

  void OnEnter() override;
  void OnEnterConditionMet() override { OnFinish(); }
  void Reset() override { m_music = 0; }
  void OnFinish() override;

  static void Describe(Engine::TypeInfo<EventSoundNode>& type);

 private:
  int32_t m_music = 0;  // its number, while it plays
};
