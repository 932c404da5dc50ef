/*
 * Turns requests by name into players on the managers' node. A clip comes from s_music_pool or
 * else from ResMgr; StartTrack or StartEffect then makes a player and lists it in s_playing_dict.
 * Asynchronous requests wait in s_wait_async_play_dict until their clip comes, and taking an entry
 * out of it cancels the play. Fades run in SoundHelper, whose completions destroy the players that
 * have faded out. Init has to come first, since the calls that start sounds give up without the
 * helper.
 */
#include "assets/audio/SoundManager.h"

#include <algorithm>
#include <utility>

#include "assets/audio/Players.h"
#include "assets/audio/SoundHelper.h"
#include "assets/resources/Deliveries.h"
#include "assets/resources/ResMgr.h"
#include "base/containers/ObjectPool.h"
#include "engine/media/AudioListener.h"
#include "engine/scene/FreshState.h"
#include "engine/scene/Routine.h"
#include "engine/scene/Scene.h"

using Engine::AudioClip;
using Engine::AudioSource;
using Engine::Ref;

namespace {

constexpr int32_t kClipCapacity = 15;
// Fade times up to kNoTime count as none, and the change is immediate.
constexpr float kNoTime = 0.001f, kFadeInDelay = 0.1f, kLoweredMusic = 0.05f;

struct SoundData {
  // The reference turns empty when its player is destroyed elsewhere. FindSound skips such
  // entries, and ForgetPlayer drops them.
  std::string name;
  Ref<AudioSource> m_audio_source;
  bool m_is_bg;
};

// A play that waits for its clip. A load that fails is dropped by its pool, and so expires here.
struct WaitingPlay {
  std::string name;
  bool isTrack;
  std::weak_ptr<SafeLoadParam> load;
};

struct SoundState {
  bool s_has_init = false;
  bool s_music_switch = true, s_sound_switch = true, m_can_remove = true;
  Ref<SoundHelper> s_helper;
  Ref<Engine::AudioListener> _audioListener;
  ObjectPool<std::string, Ref<AudioClip>> s_music_pool{kClipCapacity};

  std::vector<SoundData> s_playing_dict;  // a name may have several players
  Engine::Dictionary<int64_t, WaitingPlay> s_wait_async_play_dict;
  // Gives each waiting play a key of its own, so that several plays of one name can wait side by
  // side.
  int64_t asyncPlays = 0;
  // While PlayBGAsync loads, s_cur_bgm is still the old track's player, but s_cur_bgm_name is
  // already the new track's name.
  Ref<AudioSource> s_cur_bgm, m_last_audio_source;
  std::string s_cur_bgm_name;  // the track that was asked for last, which may still be loading
};

SoundState& Sounds() {
  return Engine::FreshState<SoundState>();
}

// Gives the first living player of that name. The pointer leads into the list, so it holds only
// until the list changes.
const SoundData* FindSound(std::string_view name) {
  const auto& sounds = Sounds().s_playing_dict;
  const auto sound =
      std::ranges::find_if(sounds, [&](const SoundData& data) { return data.name == name && data.m_audio_source; });
  return sound == sounds.end() ? nullptr : &*sound;
}

void UnloadMusic(const std::string& name, AudioClip*) {
  ResMgr::UnLoadMusic(name);
}

// By any player, because those of AsyncGetAudioSource and those that Stop fades out aren't listed.
bool IsInUse(const AudioClip* clip) {
  return std::ranges::any_of(Assets::ManagerNode().GetAll<AudioSource>(),
                             [clip](const AudioSource* player) { return clip && player->clip.Get() == clip; });
}

// Keeps a clip in the pool as long as a player on the node holds it, or for as long as
// SetCanRemove(false) is in force.
bool CheckCanRemove(const std::string&, AudioClip* clip) {
  return Sounds().m_can_remove && !IsInUse(clip);
}

// Takes the player off the list, and gives the name that it played under.
std::string ForgetPlayer(const AudioSource* player) {
  std::string name;
  // Entries whose player is gone are dropped along the way. For null or an unlisted player the
  // name is "".
  std::erase_if(Sounds().s_playing_dict, [&](const SoundData& sound) {
    if (player && sound.m_audio_source.Get() == player) name = sound.name;
    return !sound.m_audio_source || sound.m_audio_source.Get() == player;
  });
  return name;
}

void DestroyPlayer(AudioSource* player) {
  if (!player) return;
  SoundState& state = Sounds();
  // The name is cleared only if it is still this player's. If "a" plays and "b" has been asked
  // for, the end of "a" leaves "b" in place, and the load of "b" goes on counting as the current
  // request.
  if (ForgetPlayer(player) == state.s_cur_bgm_name && state.s_cur_bgm.Get() == player) state.s_cur_bgm_name.clear();
  if (state.s_helper) state.s_helper->StopTween(player);
  Engine::DestroyNow(player);
}

void FadeOut(AudioSource& player, float duration, Engine::Callback<void()> completion) {
  Sounds().s_helper->StopTween(&player);  // a later fade back would take this one's place
  Sounds().s_helper->TweenVolume(player, 0, duration, 0, std::move(completion));
}

// Runs before a new request is compared with the current one. Otherwise a track whose load failed
// would keep its name in s_cur_bgm_name, and asking for it again would be taken for a repeat and
// do nothing.
void ForgetFailedLoads() {
  SoundState& state = Sounds();
  for (const auto& [number, play] : state.s_wait_async_play_dict) {
    if (!play.load.expired()) continue;
    if (play.isTrack && play.name == state.s_cur_bgm_name) state.s_cur_bgm_name.clear();
    state.s_wait_async_play_dict.Remove(int64_t{number});
  }
}

template <class Condition>
void CancelWaitingPlays(const Condition& isCancelled) {
  // The load itself isn't aborted. When its clip comes, the callback in AsyncLoadMusic still puts
  // it into the pool, but finds no entry and plays nothing.
  for (const auto& [number, play] : Sounds().s_wait_async_play_dict) {
    if (isCancelled(play)) Sounds().s_wait_async_play_dict.Remove(int64_t{number});
  }
}

// Runs `play` with the clip: at once for a pooled one, else when it has come, unless the play was cancelled meanwhile.
std::shared_ptr<SafeLoadParam> AsyncLoadMusic(const std::string& name, bool isTrack,
                                              Engine::Callback<void(AudioClip&)> play) {
  SoundState& state = Sounds();
  if (AudioClip* pooled = state.s_music_pool[name]) {
    play(*pooled);
    return nullptr;
  }
  const int64_t number = ++state.asyncPlays;
  // Entered before the load starts, as the callback may run inside SafeLoadMusic. It then finds
  // its entry and removes it, and the Find below gives null.
  state.s_wait_async_play_dict.Add(number, {name, isTrack, {}});
  const auto load = ResMgr::SafeLoadMusic(name, [name, number, play](Engine::Asset* asset) {
    auto* clip = dynamic_cast<AudioClip*>(asset);
    // The entry stays in the list here; ForgetFailedLoads removes it once the load has expired.
    if (!clip) return;
    // Another load of the same name may have filled the pool in the meantime.
    if (!Sounds().s_music_pool[name]) Sounds().s_music_pool.AddObject(name, clip);
    if (Sounds().s_wait_async_play_dict.Remove(number) && Sounds().s_helper) play(*clip);
  });
  if (WaitingPlay* waiting = state.s_wait_async_play_dict.Find(number)) waiting->load = load;
  return load;
}

AudioSource& InstantiateAudioSource(AudioClip& clip, const std::string& name, bool loop, float volume, bool isMusic) {
  AudioSource& player = Assets::MakePlayer(clip, loop, volume);
  // This can move the list in memory, so a pointer from FindSound must not be used after it.
  Sounds().s_playing_dict.push_back({name, &player, isMusic});
  return player;
}

// With a `fadeTime` of 2, the old track falls to 0 in 2 s and is then destroyed, while the new one
// rises from 0 to 1 between 0.1 s and 2.1 s. Without a fade time, or with music off, the old one
// is destroyed at once.
void StartTrack(AudioClip& clip, const std::string& name, float fadeTime, bool unloadsOldClip) {
  SoundState& state = Sounds();
  // One that is still fading out comes back.
  const SoundData* playing = FindSound(name);
  AudioSource& track = playing ? *playing->m_audio_source : InstantiateAudioSource(clip, name, true, 0, true);
  // With music off the track still plays, silently, so that SetSoundSwitch only has to raise its
  // volume.
  track.volume = state.s_music_switch ? 1 : 0;
  // For a track that comes back this also drops the completion of its fade-out, which would
  // otherwise destroy it.
  state.s_helper->StopTween(&track);

  // Exchanged before the old player ends, so that DestroyPlayer no longer takes it for the current
  // one.
  const Ref<AudioSource> old = std::exchange(state.s_cur_bgm, &track);
  if (old && old.Get() != &track && state.s_music_switch && fadeTime > kNoTime) {
    FadeOut(*old, fadeTime, [old, unloadsOldClip] {
      // The name is needed for the pool and is lost once the player is off the list. The clip can
      // be checked only after DestroyPlayer, because until then the old player itself holds it.
      const std::string oldName = ForgetPlayer(old);
      DestroyPlayer(old);
      if (unloadsOldClip && !IsInUse(Sounds().s_music_pool[oldName])) Sounds().s_music_pool.DeleteObject(oldName);
    });
    track.volume = 0;
    state.s_helper->TweenVolume(track, 1, fadeTime, kFadeInDelay);
  } else if (old.Get() != &track) {
    DestroyPlayer(old);
  }
  track.Play();
  state.s_cur_bgm_name = name;
}

Engine::Routine DestroyAtItsEnd(Ref<AudioSource> player, double length) {
  // The length is only the earliest end; after it each frame checks whether the player is still
  // playing. If it was stopped meanwhile, the reference is empty and nothing is left to do.
  co_await Engine::RealSeconds(length);
  while (player && player->IsPlaying()) co_await Engine::NextFrame();
  DestroyPlayer(player);
}

// With a clip of 5 s and a `loweringTime` of 1, the music falls to 0.05 in the first second, and
// rises back to 1 from 4 s to 5 s. If the clip lasts 1.5 s, the rise takes over after 0.5 s, at
// 0.525 for music that was at 1. For a clip shorter than `loweringTime` the delay is negative and
// counts as 0.
AudioSource& StartEffect(AudioClip& clip, const std::string& name, bool loop, float volume, float loweringTime) {
  SoundState& state = Sounds();
  AudioSource& effect = InstantiateAudioSource(clip, name, loop, state.s_sound_switch ? volume : 0, false);
  if (loweringTime > kNoTime && state.s_cur_bgm && state.s_sound_switch) {
    effect.volume = 0;
    state.s_helper->TweenVolume(effect, 1, loweringTime);
    if (state.s_music_switch) {
      state.s_helper->TweenVolume(*state.s_cur_bgm, kLoweredMusic, loweringTime);
      state.s_helper->TweenVolumeLater(*state.s_cur_bgm, 1, loweringTime,
                                       static_cast<float>(clip.Length()) - loweringTime);
    }
  }
  effect.Play();
  // A looped effect has no end to wait for, and stays until it is stopped.
  if (!loop) state.s_helper->StartRoutine(DestroyAtItsEnd(&effect, clip.Length()));
  return effect;
}

}  // namespace

void SoundManager::Init() {
  SoundState& state = Sounds();
  // Further calls do nothing until UnInit has reset the flag.
  if (std::exchange(state.s_has_init, true)) return;
  state.s_music_pool.Clear();
  state.s_music_pool.HandleRemove = &UnloadMusic;
  state.s_music_pool.CanRemove = &CheckCanRemove;
  state._audioListener = &Assets::EnsureHelper<Engine::AudioListener>();
  state.s_helper = &Assets::EnsureHelper<SoundHelper>();
  // After a reload they have ended with their node. Without one nobody could stop them any more.
  for (const SoundData& sound : std::exchange(state.s_playing_dict, {})) Engine::DestroyNow(sound.m_audio_source);
  // Loads that are under way find no entry when they arrive, and so don't play into the new state.
  state.s_wait_async_play_dict.Clear();
  // Otherwise PlayBG would take a request for the same track as already met.
  state.s_cur_bgm_name.clear();
}

void SoundManager::UnInit() {
  Sounds().s_has_init = false;
}

void SoundManager::SetAudioListenerEnable(bool enable) {
  if (Sounds()._audioListener) Sounds()._audioListener->SetEnabled(enable);
}

bool SoundManager::IsSoundOn() {
  return Sounds().s_sound_switch;
}

bool SoundManager::IsMusicOn() {
  return Sounds().s_music_switch;
}

void SoundManager::SetSoundSwitch(bool music_on, bool sound_on) {
  SoundState& state = Sounds();
  const auto set = [&](AudioSource* player, bool isOn) {
    Assets::SetVolume(player, isOn ? 1 : 0);
    // A fade that is still running would raise the volume again in the next frame.
    if (player && !isOn && state.s_helper) state.s_helper->StopTween(player);
  };
  // Effects that are playing stay silent when sound comes on again.
  if (std::exchange(state.s_sound_switch, sound_on) && !sound_on) {
    for (const SoundData& sound : state.s_playing_dict) {
      if (!sound.m_is_bg) set(sound.m_audio_source, false);
    }
  }
  // Acts only on a change, so that repeating the same setting doesn't disturb a track that is
  // lowered or fading.
  if (std::exchange(state.s_music_switch, music_on) != music_on) set(state.s_cur_bgm, music_on);
}

bool SoundManager::PlayBG(Text sound_name, float wait_time) {
  if (!Sounds().s_helper) return false;
  ForgetFailedLoads();
  if (sound_name == Sounds().s_cur_bgm_name) return true;
  // Loaded before anything is cancelled: if it fails, the current track and a track still loading
  // stay as they are. The result is also true when the same track is still being loaded by
  // PlayBGAsync.
  AudioClip* clip = LoadMusic(sound_name);
  if (!clip) return false;
  CancelWaitingPlays([](const WaitingPlay& play) { return play.isTrack; });
  StartTrack(*clip, std::string(sound_name), wait_time, true);
  return true;
}

void SoundManager::PlayBGAsync(Text sound_name, float wait_time) {
  if (!Sounds().s_helper) return;
  ForgetFailedLoads();
  if (sound_name == Sounds().s_cur_bgm_name) return;
  CancelWaitingPlays([](const WaitingPlay& play) { return play.isTrack; });
  const std::string name(sound_name);
  // Set before the clip is there, so that a second request during the load is recognised as a
  // repeat. The old track plays on until then.
  Sounds().s_cur_bgm_name = name;
  AsyncLoadMusic(name, true, [name, wait_time](AudioClip& clip) { StartTrack(clip, name, wait_time, false); });
}

bool SoundManager::Play(Text sound_name, bool reset, bool loop, float weak_bg_time, float volume) {
  if (!Sounds().s_helper) return false;
  // A sound that is switched off or already playing counts as a success, and its clip isn't
  // loaded.
  if (!IsSoundOn() || (!reset && FindSound(sound_name))) return true;
  AudioClip* clip = LoadMusic(sound_name);
  if (clip) Sounds().m_last_audio_source = &StartEffect(*clip, std::string(sound_name), loop, volume, weak_bg_time);
  return clip;
}

void SoundManager::PlayAsync(Text sound_name, bool reset, bool loop, float weak_bg_time) {
  if (!Sounds().s_helper || !IsSoundOn()) return;
  ForgetFailedLoads();
  const auto isNamed = [&](const auto& waiting) { return waiting.value.name == sound_name; };
  // Waiting plays count too, so two quick calls without `reset` start the sound once.
  if (!reset && (FindSound(sound_name) || std::ranges::any_of(Sounds().s_wait_async_play_dict, isNamed))) return;
  const std::string name(sound_name);
  AsyncLoadMusic(name, false, [=](AudioClip& clip) { StartEffect(clip, name, loop, 1, weak_bg_time); });
}

void SoundManager::Stop(Text sound_name, float weak_time) {
  SoundState& state = Sounds();
  // This also covers a waiting AsyncGetAudioSource of that name, whose callback then isn't called.
  CancelWaitingPlays([&](const WaitingPlay& play) { return play.name == sound_name; });
  if (sound_name == state.s_cur_bgm_name) state.s_cur_bgm_name.clear();
  while (const SoundData* sound = FindSound(sound_name)) {
    // Copied, because ForgetPlayer removes the entry that `sound` points to. It has to be removed
    // before a fade-out, or FindSound would return the same player again and the loop wouldn't
    // end.
    const Ref<AudioSource> player = sound->m_audio_source;
    ForgetPlayer(player);
    // A track that is fading out must not be found as the current one, or SetSoundSwitch and
    // StartEffect would still change its volume.
    if (player.IsSame(state.s_cur_bgm)) state.s_cur_bgm = nullptr;
    if (weak_time > kNoTime && state.s_helper) {
      FadeOut(*player, weak_time, [player] { DestroyPlayer(player); });
    } else {
      DestroyPlayer(player);
    }
  }
}

bool SoundManager::IsPlaying(Text music) {
  // Goes by the list, not by the player's own state. A sound that Stop is fading out no longer
  // counts, while a track that is giving way to another counts until its fade has ended.
  return !music.empty() && FindSound(music);
}

std::shared_ptr<SafeLoadParam> SoundManager::AsyncGetAudioSource(Text sound_name,
                                                                 Engine::Callback<void(AudioSource*)> callback) {
  if (!Sounds().s_helper) return nullptr;
  ForgetFailedLoads();
  return AsyncLoadMusic(std::string(sound_name), false, [callback](AudioClip& clip) {
    // This player isn't listed, so Stop, IsPlaying and SetSoundSwitch don't reach it, and the
    // receiver has to end it. Without a usable callback none is made.
    if (Assets::IsUsable(callback) && callback) callback(&Assets::MakePlayer(clip, false, 1));
  });
}

void SoundManager::StopAudioSource(AudioSource* audio_souce) {
  DestroyPlayer(audio_souce);
}

AudioSource* SoundManager::GetLastAudioSource() {
  return Sounds().m_last_audio_source;
}

AudioClip* SoundManager::LoadMusic(Text name) {
  const std::string key(name);
  if (AudioClip* pooled = Sounds().s_music_pool[key]) return pooled;
  AudioClip* clip = ResMgr::GetMusic(key);
  // A failed load isn't remembered, so the next call tries again.
  if (clip) Sounds().s_music_pool.AddObject(key, clip);
  return clip;
}

void SoundManager::ClearAll() {
  Sounds().s_music_pool.ClearObjList();
}

void SoundManager::SetCanRemove(bool state) {
  Sounds().m_can_remove = state;
}
