/*
 * Gives MusicManager the data of this game and chooses the sounds of buttons. A click goes through
 * HandleClickAudio, which looks for a sound by the node's name and window and passes its name to
 * MusicManager::Play. Play in turn calls MapAudioClip, so the two classes depend on each other.
 * The bus listeners from Init change the switches later on, while InitMusicData just stores their
 * first values.
 */
#include "assets/audio/AudioModel.h"

#include <algorithm>

#include "assets/AssetsUi.h"
#include "assets/audio/MusicManager.h"
#include "core/bus/MsgHelper.h"
#include "core/bus/MsgManager.h"
#include "core/settings/ConfigUtil.h"
#include "engine/kit/KitLabel.h"
#include "engine/scene/Node.h"
#include "engine/values/EnumInfo.h"

namespace {

struct ButtonSound {
  std::string_view button;
  Enum_Music sound;
};

constexpr ButtonSound kMainWindowSounds[] = {
    {"server_map_btn", Enum_Music::Click_Map},
    {"main_scene_btn", Enum_Music::Click_Map},
    {"kindom_server_btn", Enum_Music::Click_Map},
    {"world_map_btn", Enum_Music::Click_Map},
    {"server_btn", Enum_Music::Click_Map},
    {"main_items_btn", Enum_Music::Click_Menu},
    {"main_alliance_btn", Enum_Music::Click_Menu},
    {"main_more_btn", Enum_Music::Click_Menu},
    {"main_quests_btn", Enum_Music::Click_Menu},
    {"main_mail_btn", Enum_Music::Click_Menu},
    {"iap_promote_box", Enum_Music::Click_Gems},
    {"gems_info_root", Enum_Music::Click_Gems},
    {"vip_btn", Enum_Music::Click_VIP},
};

// The listener outlives this call, so it holds its own copy of the function pointer.
void ListenForSwitch(std::string_view action, void (*setSwitch)(bool)) {
  const auto listener = [setSwitch](Engine::Table parameters) { setSwitch(parameters.Get("turn_on").Get<bool>()); };
  MsgManager::AddListener(MsgHelper::Action("music", action), MsgManager::TableListener(listener));
}

}  // namespace

void AudioModel::Init() {
  ListenForSwitch("action_background_switch_update", MusicManager::SetBackgoundSwitch);
  ListenForSwitch("action_sound_switch_update", MusicManager::SetSoundSwitch);
}

void AudioModel::InitMusicData() {
  MusicManager::InitBackgoundMusic(
      {"main_scene1", "main_scene2", "o_comming_attack", "start_music", "world_scene", "dragon_scene"});
  MusicManager::InitMusicSwitch(ConfigUtil::GetBoolField(ConfigType::MusicOn),
                                ConfigUtil::GetBoolField(ConfigType::SoundOn));
}

std::string AudioModel::MapAudioClip(std::string_view old_clip_name) {
  return std::string(old_clip_name == "a_normal_click" ? "Click_Common" : old_clip_name);
}

// The volume comes from the button's data even when the given sound is played; it is then the
// default 1. With `none` on both sides nothing is played.
void AudioModel::HandleClickAudio(Engine::Node& btn_trans, Enum_Music music) {
  const AudioData own = GetAudioClipName(btn_trans);
  const Enum_Music sound = own.m_music != Enum_Music::none ? own.m_music : music;
  if (sound != Enum_Music::none) MusicManager::Play(Engine::NameOf(sound), true, own.m_volume, false);
}

// The check for "gem_btn" comes last and holds in every window, whereas the table is consulted for
// "Main" alone.
AudioData AudioModel::GetAudioClipName(Engine::Node& btn_trans) {
  AudioData data =
      AssetsUi::Current().WindowName(btn_trans) == "Main" ? HandleMainUiwindowClickName(btn_trans) : AudioData();
  if (btn_trans.Name() == "gem_btn") data.m_music = Enum_Music::Click_Gems;
  return data;
}

AudioData AudioModel::HandleMainUiwindowClickName(Engine::Node& btn_trans) {
  // The first row with the name wins, so a second row for the same button would have no effect.
  const ButtonSound* row = std::ranges::find(kMainWindowSounds, btn_trans.Name(), &ButtonSound::button);
  if (row == std::end(kMainWindowSounds)) return {};
  return {row->sound, row->sound == Enum_Music::Click_Map};
}

std::string AudioModel::GetBtnLabelText(Engine::Node& btn_trans) {
  const auto* label = btn_trans.GetBelow<Engine::KitLabel>(true);
  return label ? label->Text() : std::string();
}
