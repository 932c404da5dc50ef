#pragma once

#include <memory>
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

  // Gets the players ready. The program calls it.
  static void Init();
  // Has the next Init end all sounds. The program calls it.
  static void UnInit();

  // Whether the sounds in the scene are heard from the managers' node. A fight switches that off and listens from the
  // local hero instead. Nothing falls silent by it.
  static void SetAudioListenerEnable(bool enable);
  // Whether the player's settings allow sound effects.
  static bool IsSoundOn();
  // Whether the player's settings allow music.
  static bool IsMusicOn();
  // Switches music and sound effects, as the player's settings say.
  static void SetSoundSwitch(bool music_on, bool sound_on);

  // Plays a background track in place of the one before. One fades into the other within `wait_time` seconds.
  // The track that was asked for last is not restarted. False when the sound isn't at hand now.
  static bool PlayBG(Text sound_name, float wait_time = 0);
  // PlayBG, but the track is loaded over several frames.
  static void PlayBGAsync(Text sound_name, float wait_time = 0);
  // Plays a sound effect, again and again with `loop`. One that is playing starts once more beside itself only with
  // `reset`. With `weak_bg_time` the music is lowered for one round of the sound, and takes so many seconds to fall and
  // to rise again; the sound itself rises to its full volume, whatever `volume` says. False when the sound isn't at
  // hand now.
  static bool Play(Text sound_name, bool reset = false, bool loop = false, float weak_bg_time = 0, float volume = 1);
  // Play, but the sound is loaded over several frames.
  static void PlayAsync(Text sound_name, bool reset = false, bool loop = false, float weak_bg_time = 0);
  // Stops all sounds of that name, fading them out within `weak_time` seconds.
  static void Stop(Text sound_name, float weak_time = 0);
  // Whether a sound of that name is playing.
  static bool IsPlaying(Text music);

  // Hands a player for the sound to the callback, which hasn't started yet. End it with StopAudioSource. Returns nil
  // for a sound that is loaded already, whose player comes at once.
  static std::shared_ptr<SafeLoadParam> AsyncGetAudioSource(Text sound_name,
                                                            Engine::Callback<void(Engine::AudioSource*)> callback);
  // Ends a player of AsyncGetAudioSource or GetLastAudioSource.
  static void StopAudioSource(Engine::AudioSource* audio_souce);
  // The player of the last sound effect that Play has started.
  static Engine::AudioSource* GetLastAudioSource();

  // Loads a sound so that it starts without delay later, and returns it or nil.
  static Engine::AudioClip* LoadMusic(Text name);
  // Releases all loaded sounds that aren't playing, unless SetCanRemove forbids it.
  static void ClearAll();
  // Whether unused sounds are released: by ClearAll, and when more than 15 are loaded.
  static void SetCanRemove(bool state);

  static void Describe(Engine::TypeInfo<SoundManager>& type);
};
