/*
 * Lists the audio classes for the engine's registry, with the names and default arguments under
 * which scripts reach their methods. Each Describe covers one class, and DescribeAudio adds the
 * classes to the registry. Nothing here plays a sound; the calls lead straight to the methods,
 * except for one wrapper in MusicManager's part.
 */
#include "assets/module.h"

#include "assets/audio/AudioModel.h"
#include "assets/audio/MusicManager.h"
#include "assets/audio/SoundHelper.h"
#include "assets/audio/SoundManager.h"
#include "assets/resources/SafeLoadParam.h"
#include "engine/media/AudioClip.h"
#include "engine/scene/Node.h"
#include "engine/values/TypeInfo.h"

using Engine::TypeInfo;

// C++ default arguments don't belong to a function's type, so a method pointer doesn't carry them.
// Defaults therefore repeats the header's values for the last parameters, in their order, and both
// places have to be changed together.
void SoundManager::Describe(TypeInfo<SoundManager>& type) {
  type.Method<&SoundManager::Init>("Init");
  type.Method<&SoundManager::UnInit>("UnInit");
  type.Method<&SoundManager::SetAudioListenerEnable>("SetAudioListenerEnable");
  type.Method<&SoundManager::IsSoundOn>("IsSoundOn");
  type.Method<&SoundManager::IsMusicOn>("IsMusicOn");
  type.Method<&SoundManager::SetSoundSwitch>("SetSoundSwitch");
  type.Method<&SoundManager::PlayBG>("PlayBG").Defaults(0);
  type.Method<&SoundManager::PlayBGAsync>("PlayBGAsync").Defaults(0);
  // Stands for `reset`, `loop`, `weak_bg_time` and `volume`.
  type.Method<&SoundManager::Play>("Play").Defaults(false, false, 0, 1);
  type.Method<&SoundManager::PlayAsync>("PlayAsync").Defaults(false, false, 0);
  type.Method<&SoundManager::Stop>("Stop").Defaults(0);
  type.Method<&SoundManager::IsPlaying>("IsPlaying");
  // Here the callback may be left out, which the header doesn't allow. The clip is then loaded
  // into the pool, but no player is made.
  type.Method<&SoundManager::AsyncGetAudioSource>("AsyncGetAudioSource").Defaults(nullptr);
  type.Method<&SoundManager::StopAudioSource>("StopAudioSource");
  type.Method<&SoundManager::GetLastAudioSource>("GetLastAudioSource");
  type.Method<&SoundManager::LoadMusic>("LoadMusic");
  type.Method<&SoundManager::ClearAll>("ClearAll");
  type.Method<&SoundManager::SetCanRemove>("SetCanRemove");
}

// The strings are what scripts call, so a name such as "InitBackgoundMusic" can't be respelled
// here without changing the scripts too.
void MusicManager::Describe(TypeInfo<MusicManager>& type) {
  type.Base<Engine::Component>().Field<&music_source_path>("music_source_path");
  type.Method<&MusicManager::Init>("Init");
  type.Method<&MusicManager::UnInit>("UnInit");
  type.Method<&MusicManager::InitBackgoundMusic>("InitBackgoundMusic");
  type.Method<&MusicManager::InitMusicSwitch>("InitMusicSwitch");
  type.Method<&MusicManager::SetBackgoundSwitch>("SetBackgoundSwitch");
  type.Method<&MusicManager::SetSoundSwitch>("SetSoundSwitch");
  // Stands for `restart`, `volume` and `is_loop`. The order differs from SoundManager's Play,
  // where the loop flag comes before the volume.
  type.Method<&MusicManager::Play>("Play").Defaults(false, 1, false);
  type.Method<&MusicManager::Stop>("Stop");
  type.Method<&MusicManager::IsPlaying>("IsPlaying");
  type.Method<&MusicManager::IsLoop>("IsLoop");
  type.Method<&MusicManager::SetLoop>("SetLoop");
  type.Method<&MusicManager::SetMusicVolume>("SetMusicVolume");
  type.Method<&MusicManager::GetMusicVolume>("GetMusicVolume");
  type.Method<&MusicManager::GetCurPlayingBGM>("GetCurPlayingBGM");
  type.Method<&MusicManager::DelayChangeBGM>("DelayChangeBGM");
  type.Method<&MusicManager::DynamicAddMusicVolume>("DynamicAddMusicVolume").Defaults(0);
  type.Method<&MusicManager::StartPlayProminentMusic>("StartPlayProminentMusic");
  type.Method<&MusicManager::GetMusicManager>("GetMusicManager");
  type.Method<&MusicManager::GetPlayingDic>("GetPlayingDic");
  // This and the next three aren't static: they are called on a component, such as the one
  // GetMusicManager returns, and take their arguments in one table.
  type.Method<&MusicManager::RealDelayChangeBGM>("RealDelayChangeBGM");
  type.Method<&MusicManager::RealDynamicReduceMusicVolume>("RealDynamicReduceMusicVolume");
  type.Method<&MusicManager::RealDynamicAddMusicVolume>("RealDynamicAddMusicVolume");
  type.Method<&MusicManager::PlayProminentMusic>("PlayProminentMusic");
  // Scripts pass a callback that has no effect.
  constexpr auto reduce = [](Text music, float target, float duration, int32_t kind, Engine::Value) {
    // The wrapper captures nothing and is constexpr, so it can serve as a template argument like
    // the method pointers. Scripts see five parameters and may leave out the last two.
    DynamicReduceMusicVolume(music, target, duration, kind);
  };
  // Lowers the sound of that name to `target` (0 to 1) within `duration` seconds. Only with the `kind` 0.
  type.Method<reduce>("DynamicReduceMusicVolume").Defaults(0, nullptr);
}

void AudioData::Describe(TypeInfo<AudioData>& type) {
  // Of the classes described here only this one registers a constructor, so that scripts can make
  // their own objects and fill in the fields.
  type.Constructor<>();
  type.Field<&AudioData::m_music>("m_music");
  type.Field<&AudioData::m_restart>("m_restart");
  type.Field<&AudioData::m_volume>("m_volume");
}

void AudioModel::Describe(TypeInfo<AudioModel>& type) {
  type.Method<&AudioModel::Init>("Init");
  type.Method<&AudioModel::InitMusicData>("InitMusicData");
  type.Method<&AudioModel::MapAudioClip>("MapAudioClip");
  type.Method<&AudioModel::HandleClickAudio>("HandleClickAudio");
  type.Method<&AudioModel::GetAudioClipName>("GetAudioClipName");
  type.Method<&AudioModel::HandleMainUiwindowClickName>("HandleMainUiwindowClickName");
  type.Method<&AudioModel::GetBtnLabelText>("GetBtnLabelText");
}

void SoundHelper::Describe(TypeInfo<SoundHelper>& type) {
  // Names only the base class. The fades have no script names and are started through
  // SoundManager.
  type.Base<Engine::Component>();
}

void DescribeAudio(Engine::ClassRegistry& registry) {
  registry.Add<SoundManager>();
  registry.Add<MusicManager>();
  registry.Add<AudioData>();
  registry.Add<AudioModel>();
  registry.Add<Enum_Music>();
  registry.Add<SoundHelper>();
}
