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

  static inline std::string music_source_path = "Music/";

  static void Init();
  static void UnInit();  // forgets the players without destroying them
  static void InitBackgoundMusic(const std::vector<std::string>& music_list);  // appends
  static void InitMusicSwitch(bool backgound_switch, bool sound_switch);       // leaves the players as they are
  static void SetBackgoundSwitch(bool turn_on);
  static void SetSoundSwitch(bool turn_on);

  // A name that is playing starts once more beside itself only with `restart`.
  static bool Play(Text music, bool restart = false, float volume = 1, bool is_loop = false);
  static void Stop(Text music);
  static bool IsPlaying(Text music);
  static bool IsLoop(Text music);  // these two throw KeyMissing for a name that is not playing
  static void SetLoop(Text music, bool flag);
  static void SetMusicVolume(Text music, float volume);
  static float GetMusicVolume(Text music);
  static std::string GetCurPlayingBGM();

  // Ramps the playing track down to 0, where it plays on, and the new one up.
  static void DelayChangeBGM(Text music, float reduce_duration, float add_duration);
  // These three only while the music switch is on. Ramps of another type than 0 don't move.
  static void DynamicReduceMusicVolume(Text music, float target, float duration, int32_t type = 0);
  static void DynamicAddMusicVolume(Text music, float start, float duration, int32_t type = 0);
  // Keeps the background music down while this and all other prominent pieces play.
  static void StartPlayProminentMusic(Text music, float reduce_duration, float add_duration);

  static MusicManager* GetMusicManager();
  static Engine::Dictionary<std::string, Players> GetPlayingDic();

  // The routines of the four above, with their arguments by name.
  Engine::Routine RealDelayChangeBGM(Engine::Table hash_param);
  Engine::Routine RealDynamicReduceMusicVolume(Engine::Table hash_param);
  Engine::Routine RealDynamicAddMusicVolume(Engine::Table hash_param);
  Engine::Routine PlayProminentMusic(Engine::Table hash_param);

  static void Describe(Engine::TypeInfo<MusicManager>& type);
};
