#pragma once

#include <string>
#include <string_view>

#include "assets/audio/EnumMusic.h"
#include "engine/values/TypeInfoFwd.h"

namespace Engine {
class Node;
}

// A sound for a button, and how it is played.
struct AudioData {
  Enum_Music m_music = Enum_Music::none;
  bool m_restart = false;  // has no effect: a click always starts its sound anew
  float m_volume = 1;

  static void Describe(Engine::TypeInfo<AudioData>& type);
};

// What MusicManager knows of this game: its background tracks, the two switches of the settings, and the sounds of
// buttons.
class AudioModel {
 public:
  static void Init();  // listens for the switches on the bus
  // Tells MusicManager which sounds are music, and what the player's settings allow.
  static void InitMusicData();
  // The clip for a name: "Click_Common" for "a_normal_click", any other name itself.
  static std::string MapAudioClip(std::string_view old_clip_name);

  // Plays the button's own sound, else the given one.
  static void HandleClickAudio(Engine::Node& btn_trans, Enum_Music music);
  // The sound that belongs to the button, by its name; `none` for most.
  static AudioData GetAudioClipName(Engine::Node& btn_trans);
  // The sound that belongs to a button of the window "Main", by its name; `none` for most.
  static AudioData HandleMainUiwindowClickName(Engine::Node& btn_trans);
  // The text of the first label of the older kit below the node, or "".
  static std::string GetBtnLabelText(Engine::Node& btn_trans);

  static void Describe(Engine::TypeInfo<AudioModel>& type);
};
