#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/values/Callback.h"
#include "engine/values/TypeInfoFwd.h"

class SafeLoadParam;

namespace Engine {
class AudioClip;
class AudioSource;
}  // namespace Engine

// Music and sound effects of the main game. One background track plays at a time and cross-fades to the next; effects
// play once or in a loop and may lower the music meanwhile. A sound is named like its clip, which comes from ResMgr's
// pool "Music". Every player is a component of the managers' node; before Init nothing plays. Times are real seconds.
class SoundManager {
 public:
  using Text = std::string_view;

  static void Init();
  static void UnInit();

  static void SetAudioListenerEnable(bool enable);
  static bool IsSoundOn();
  static bool IsMusicOn();
  static void SetSoundSwitch(bool music_on, bool sound_on);

  // False only when there is no such clip. The track that was asked for last is not restarted.
  static bool PlayBG(Text sound_name, float wait_time = 0);
  static void PlayBGAsync(Text sound_name, float wait_time = 0);
  // An effect that is playing starts once more beside itself only with `reset`. The music takes weak_bg_time to fall
  // and to rise again.
  static bool Play(Text sound_name, bool reset = false, bool loop = false, float weak_bg_time = 0, float volume = 1);
  static void PlayAsync(Text sound_name, bool reset = false, bool loop = false, float weak_bg_time = 0);
  static void Stop(Text sound_name, float weak_time = 0);  // all players of the name
  static bool IsPlaying(Text music);

  // Makes a player that has not started; the caller ends it with StopAudioSource.
  // The handle is null when the clip was pooled.
  static std::shared_ptr<SafeLoadParam> AsyncGetAudioSource(Text sound_name,
                                                            Engine::Callback<void(Engine::AudioSource*)> callback);
  static void StopAudioSource(Engine::AudioSource* audio_souce);
  static Engine::AudioSource* GetLastAudioSource();  // of the last Play

  // The pool keeps 15 clips, and more while they play or eviction is off.
  static Engine::AudioClip* LoadMusic(Text name);
  static void ClearAll();
  static void SetCanRemove(bool state);

  static void Describe(Engine::TypeInfo<SoundManager>& type);
};
