#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/media/AudioSource.h"
#include "engine/scene/Routine.h"
#include "engine/values/Dictionary.h"
#include "engine/values/TypeInfoFwd.h"
#include "engine/values/Value.h"

// The older player of music and sounds, which only scripts start. The names given to InitBackgoundMusic obey the music
// switch, all others the sound switch; a name may have any number of players. Clips come from ResourceManager. Its
// component runs the volume ramps, in steps of 0.02 s of game time; switching the music off ends them.
class MusicManager final : public Engine::Component {
 public:
  using Text = std::string_view;
  using Players = std::vector<Engine::Ref<Engine::AudioSource>>;

  // The folder of the sounds.
  static inline std::string music_source_path = "Music/";

  // Gets this older player ready. The program uses SoundManager.
  static void Init();
  static void UnInit();  // forgets the players without destroying them
  // Names the tracks that the switch for music governs; all others obey that for sounds.
  static void InitBackgoundMusic(const std::vector<std::string>& music_list);
  // Sets both switches without changing what plays.
  static void InitMusicSwitch(bool backgound_switch, bool sound_switch);
  // Switches the music.
  static void SetBackgoundSwitch(bool turn_on);
  // Switches the sounds.
  static void SetSoundSwitch(bool turn_on);

  // Plays a sound. One that is playing starts once more beside itself only with `restart`.
  static bool Play(Text music, bool restart = false, float volume = 1, bool is_loop = false);
  // Stops all sounds of that name.
  static void Stop(Text music);
  // Whether a sound of that name is playing.
  static bool IsPlaying(Text music);
  // Whether the sound of that name begins again at its end. One that isn't playing is an error.
  static bool IsLoop(Text music);
  // Whether the sound of that name begins again at its end. One that isn't playing is an error.
  static void SetLoop(Text music, bool flag);
  // How loud the sound of that name is, from 0 to 1.
  static void SetMusicVolume(Text music, float volume);
  // How loud the sound of that name is, from 0 to 1.
  static float GetMusicVolume(Text music);
  // The name of the track that is playing, or "". Those that DelayChangeBGM has faded out don't count.
  static std::string GetCurPlayingBGM();

  // Fades the playing track out and another one in, each within so many seconds. The old one plays on silently, so that
  // a change back to it goes on where it is then.
  static void DelayChangeBGM(Text music, float reduce_duration, float add_duration);
  // Lowers the sound of that name to `target` (0 to 1) within `duration` seconds. Only with the `type` 0.
  static void DynamicReduceMusicVolume(Text music, float target, float duration, int32_t type = 0);
  // Raises the sound of that name from `start` (0 to 1) within `duration` seconds. Only with the `type` 0.
  static void DynamicAddMusicVolume(Text music, float start, float duration, int32_t type = 0);
  // Plays a piece and silences the music until it has ended. The music falls and rises within so many seconds. While
  // music is switched off the piece isn't played either.
  static void StartPlayProminentMusic(Text music, float reduce_duration, float add_duration);

  // The component that runs the changes of volume.
  static MusicManager* GetMusicManager();
  // The players of all sounds, by their names.
  static Engine::Dictionary<std::string, Players> GetPlayingDic();

  // The routine behind DelayChangeBGM.
  Engine::Routine RealDelayChangeBGM(Engine::Table hash_param);
  // The routine behind DynamicReduceMusicVolume.
  Engine::Routine RealDynamicReduceMusicVolume(Engine::Table hash_param);
  // The routine behind DynamicAddMusicVolume.
  Engine::Routine RealDynamicAddMusicVolume(Engine::Table hash_param);
  // The routine behind StartPlayProminentMusic.
  Engine::Routine PlayProminentMusic(Engine::Table hash_param);

  static void Describe(Engine::TypeInfo<MusicManager>& type);
};
