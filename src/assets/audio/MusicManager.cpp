/*
 * Plays sounds by name, keeps their players until they end, and fades background tracks into one
 * another. Play loads a clip through the pool, records its player in m_playing_hash and starts
 * DestroyAudio, which clears up after it. The public fade methods pack their arguments into a
 * table and start a routine on the component that Init adds, so Init has to come first. Routines
 * sleep between steps while the shared state changes, so they compare numbers (ramps,
 * trackChanges) on waking to learn whether a later call has taken over.
 */
#include "assets/audio/MusicManager.h"

#include <algorithm>

#include "assets/audio/AudioModel.h"
#include "assets/audio/Players.h"
#include "assets/legacy/ResourceManager.h"
#include "base/containers/ObjectPool.h"
#include "engine/media/AudioListener.h"
#include "engine/scene/FreshState.h"
#include "engine/scene/Scene.h"

using Engine::AudioClip;
using Engine::AudioSource;
using Engine::Ref;
using Engine::Routine;
using Engine::Seconds;
using Engine::Table;

namespace {

constexpr float kRampStep = 0.02f;
constexpr double kMusicPoll = 0.1;

struct OlderMusicState {
  ObjectPool<std::string, Ref<AudioClip>> m_music_pool{10};
  // A name has an entry as long as it has players: DestroyAudio removes an entry with its last
  // player, so no list in here is empty.
  Engine::Dictionary<std::string, MusicManager::Players> m_playing_hash;
  Ref<MusicManager> music_manager;
  std::vector<std::string> m_scene_music_array;
  std::vector<std::string> leftTracks;  // that play on silently since a change of track
  int32_t trackChanges = 0;
  bool m_music_switch = true, m_sound_switch = true;
  Engine::Dictionary<std::string, int64_t> ramps;  // by sound, the number of its ramp; none while the music is off
  int64_t rampCount = 0;
  // How many PlayProminentMusic routines haven't finished their sound yet; the background comes
  // back at 0.
  int32_t m_cur_prominent_music_num = 0;
};

OlderMusicState& OlderMusic() {
  return Engine::FreshState<OlderMusicState>();
}

bool IsBackgroundMusic(std::string_view name) {
  return std::ranges::count(OlderMusic().m_scene_music_array, name) > 0;
}

bool IsLeft(std::string_view track) {
  return std::ranges::count(OlderMusic().leftTracks, track) > 0;
}

// A track that was left may still fade when the music goes off, but never comes back.
void ApplyMusicSwitch(bool ofBackground, bool isOn) {
  for (const auto& [name, players] : OlderMusic().m_playing_hash) {
    // Switching off silences left tracks too; switching on passes over them, as they must stay
    // silent. The others get volume 1, not the one they started with.
    if (IsBackgroundMusic(name) != ofBackground || (isOn && IsLeft(name))) continue;
    MusicManager::SetMusicVolume(name, isOn ? 1 : 0);
  }
}

// Throws for a name without an entry. Stop and SetMusicVolume ask IsPlaying first, but IsLoop and
// SetLoop let the exception through.
const MusicManager::Players& PlayersOf(std::string_view name) {
  if (const MusicManager::Players* players = OlderMusic().m_playing_hash.Find(name)) return *players;
  throw Engine::KeyMissing("\"" + std::string(name) + "\" is not playing.");
}

AudioSource* FirstPlayerOf(std::string_view name) {
  return MusicManager::IsPlaying(name) ? PlayersOf(name).front().Get() : nullptr;
}

// What isn't an AudioClip gives null and doesn't enter the pool. The fades look into the pool as
// well and do nothing for a name that isn't there.
AudioClip* LoadOlderClip(const std::string& name) {
  auto& pool = OlderMusic().m_music_pool;
  if (AudioClip* pooled = pool[name]) return pooled;
  auto* clip = dynamic_cast<AudioClip*>(ResourceManager::Load(MusicManager::music_source_path + name));
  if (clip) pool.AddObject(name, clip);
  return clip;
}

// Name and player are taken by value, since the routine outlives its caller. The entry is looked
// up after the wait because Stop, UnInit or Init may have removed it meanwhile.
Routine DestroyAudio(std::string name, Ref<AudioSource> player) {
  while (player && player->IsPlaying()) co_await Seconds(kMusicPoll);
  MusicManager::Players* players = OlderMusic().m_playing_hash.Find(name);
  if (!players) co_return;
  std::erase_if(*players, [&](const Ref<AudioSource>& other) { return other.IsSame(player); });
  if (players->empty()) OlderMusic().m_playing_hash.Remove(name);
  Engine::DestroyNow(player);
}

void StartMusicRoutine(Routine (MusicManager::*routine)(Table), Table arguments) {
  MusicManager* manager = OlderMusic().music_manager;
  if (!manager) throw Engine::NullReference("MusicManager.Init has not run.");
  manager->StartRoutine((manager->*routine)(std::move(arguments)));
}

float NumberIn(const Table& arguments, std::string_view name) {
  return arguments.Get(name).AsFloat().value_or(0);
}

// In place of the sound's ramp before.
int64_t BeginRamp(const std::string& music) {
  // Numbers aren't used twice, so an older ramp that wakes up finds another number than its own
  // and ends.
  return OlderMusic().ramps.Set(music, ++OlderMusic().rampCount);
}

bool IsRamping(const std::string& music, int64_t ramp) {
  const int64_t* latest = OlderMusic().ramps.Find(music);
  return latest && *latest == ramp;
}

// Moves the volume from one value to another in equal steps, until it is there, another ramp begins or the music is
// switched off.
Routine RampVolume(std::string music, float from, float to, float duration, int64_t ramp) {
  // From 1 to 0 in 1 second makes 1 / 0.02 = 50 steps of -0.02. A duration of 0 makes the step
  // infinite, and the clamp below then sets the target at once.
  const float rate = (to - from) / (duration / kRampStep), direction = to > from ? 1 : -1;
  for (float volume = from; (to - volume) * direction > 0 && IsRamping(music, ramp);) {
    const float next = volume + rate;
    // With a very long duration the step can vanish in float rounding, and with a negative one it
    // leads away from the target.
    if (!((next - volume) * direction > 0)) co_return;  // it would never arrive
    volume = (to - next) * direction > 0 ? next : to;
    MusicManager::SetMusicVolume(music, volume);
    co_await Seconds(kRampStep);
  }
}

}  // namespace

void MusicManager::Init() {
  OlderMusicState& state = OlderMusic();
  state.m_music_pool.Clear();
  // The path must be built as in LoadOlderClip, so that what was loaded there is unloaded here.
  state.m_music_pool.HandleRemove = [](const std::string& name, const Ref<AudioClip>&) {
    ResourceManager::UnLoad(music_source_path + name);
  };
  // Keeps the clip of a sound that still has players in the pool.
  state.m_music_pool.CanRemove = [](const std::string& name, const Ref<AudioClip>&) { return !IsPlaying(name); };
  state.m_playing_hash.Clear();
  // The routines that would have counted it down have ended with their component.
  if (!state.music_manager) state.m_cur_prominent_music_num = 0;
  state.music_manager = Assets::ManagerNode().Add<MusicManager>();
  Assets::ManagerNode().Add<Engine::AudioListener>();
}

void MusicManager::UnInit() {
  OlderMusic().m_playing_hash.Clear();
}

// Appends to the tracks that are there. Their order counts: GetCurPlayingBGM returns the first one
// that plays.
void MusicManager::InitBackgoundMusic(const std::vector<std::string>& music_list) {
  std::ranges::copy(music_list, std::back_inserter(OlderMusic().m_scene_music_array));
}

void MusicManager::InitMusicSwitch(bool backgound_switch, bool sound_switch) {
  // Ends the running fades at their next step. Otherwise they would turn the music up again after
  // SetBackgoundSwitch has silenced it.
  if (!backgound_switch) OlderMusic().ramps.Clear();
  OlderMusic().m_music_switch = backgound_switch;
  OlderMusic().m_sound_switch = sound_switch;
}

void MusicManager::SetBackgoundSwitch(bool turn_on) {
  InitMusicSwitch(turn_on, OlderMusic().m_sound_switch);
  ApplyMusicSwitch(true, turn_on);
}

void MusicManager::SetSoundSwitch(bool turn_on) {
  OlderMusic().m_sound_switch = turn_on;
  ApplyMusicSwitch(false, turn_on);
}

// A switched-off sound still starts, at volume 0, so that the switch can bring it in later.
// Without `restart` a playing sound is left as it is and counts as success. With it, a further
// player starts beside the earlier ones, which play on.
bool MusicManager::Play(Text music, bool restart, float volume, bool is_loop) {
  OlderMusicState& state = OlderMusic();
  const std::string name = AudioModel::MapAudioClip(music);
  if (!state.music_manager || name.empty()) return false;
  const float heard = (IsBackgroundMusic(name) ? state.m_music_switch : state.m_sound_switch) ? volume : 0;
  // A left track that is wanted again is still playing, so it becomes audible here; without
  // `restart` no second player is made.
  if (std::erase(state.leftTracks, name) > 0) SetMusicVolume(name, heard);
  if (IsPlaying(name) && !restart) return true;
  AudioClip* clip = LoadOlderClip(name);
  if (!clip) return false;
  AudioSource& player = Assets::MakePlayer(*clip, is_loop, heard);
  // Playing and recorded before DestroyAudio starts, since that routine takes a silent player for
  // a finished one and looks for its entry.
  player.Play();
  state.m_playing_hash[name].push_back(&player);
  state.music_manager->StartRoutine(DestroyAudio(name, &player));
  return true;
}

void MusicManager::Stop(Text music) {
  if (!IsPlaying(music)) return;
  for (AudioSource* player : PlayersOf(music)) Engine::DestroyNow(player);
  OlderMusic().m_playing_hash.Remove(music);
}

// Tells whether there is an entry. It can stay true for up to about 0.1 seconds after the sound
// has ended, until DestroyAudio wakes up.
bool MusicManager::IsPlaying(Text music) {
  return OlderMusic().m_playing_hash.Contains(music);
}

bool MusicManager::IsLoop(Text music) {
  return !music.empty() &&
         std::ranges::any_of(PlayersOf(music), [](const AudioSource* player) { return player && player->loop; });
}

void MusicManager::SetLoop(Text music, bool flag) {
  if (music.empty()) return;
  for (AudioSource* player : PlayersOf(music)) {
    if (player) player->loop = flag;
  }
}

void MusicManager::SetMusicVolume(Text music, float volume) {
  if (!IsPlaying(music)) return;
  for (AudioSource* player : PlayersOf(music)) Assets::SetVolume(player, volume);
}

// Reads the first player, though SetMusicVolume sets them all; 0 when nothing plays.
float MusicManager::GetMusicVolume(Text music) {
  const AudioSource* player = FirstPlayerOf(music);
  return player ? player->volume : 0;
}

std::string MusicManager::GetCurPlayingBGM() {
  const std::vector<std::string>& tracks = OlderMusic().m_scene_music_array;
  const auto playing =
      std::ranges::find_if(tracks, [](const std::string& track) { return IsPlaying(track) && !IsLeft(track); });
  return playing == tracks.end() ? std::string() : *playing;
}

// Runs with the music switched off too, unlike the fades below: the track still changes, and Play
// starts the new one at volume 0.
void MusicManager::DelayChangeBGM(Text music, float reduce_duration, float add_duration) {
  StartMusicRoutine(&MusicManager::RealDelayChangeBGM,
                    {{"music", music}, {"reduce_duration", reduce_duration}, {"add_duration", add_duration}});
}

void MusicManager::DynamicReduceMusicVolume(Text music, float target, float duration, int32_t type) {
  if (!OlderMusic().m_music_switch) return;
  StartMusicRoutine(&MusicManager::RealDynamicReduceMusicVolume,
                    {{"music", music}, {"target", target}, {"duration", duration}, {"type", type}});
}

void MusicManager::DynamicAddMusicVolume(Text music, float start, float duration, int32_t type) {
  if (!OlderMusic().m_music_switch) return;
  StartMusicRoutine(&MusicManager::RealDynamicAddMusicVolume,
                    {{"music", music}, {"start", start}, {"duration", duration}, {"type", type}});
}

void MusicManager::StartPlayProminentMusic(Text music, float reduce_duration, float add_duration) {
  if (!OlderMusic().m_music_switch) return;
  // Counted before the routine starts; PlayProminentMusic takes it back once its sound is over,
  // also for an empty name.
  ++OlderMusic().m_cur_prominent_music_num;
  StartMusicRoutine(&MusicManager::PlayProminentMusic, {{"bgm", GetCurPlayingBGM()},
                                                        {"music", music},
                                                        {"reduce_duration", reduce_duration},
                                                        {"add_duration", add_duration}});
}

MusicManager* MusicManager::GetMusicManager() {
  return OlderMusic().music_manager;
}

Engine::Dictionary<std::string, MusicManager::Players> MusicManager::GetPlayingDic() {
  return OlderMusic().m_playing_hash;
}

// Fades the current track out, marks it as left, then starts the new one faintly and fades it in.
// If both are the same track, it isn't marked and its player is kept.
Routine MusicManager::RealDelayChangeBGM(Table hash_param) {
  const std::string music = hash_param.Get("music").Text(), old = GetCurPlayingBGM();
  if (music.empty()) co_return;
  const int32_t change = ++OlderMusic().trackChanges;
  if (!old.empty()) {
    DynamicReduceMusicVolume(old, 0, NumberIn(hash_param, "reduce_duration"));
    co_await Seconds(NumberIn(hash_param, "reduce_duration"));
    // A later change has begun during the wait and takes over. With two calls in a row the first
    // wakes with 1, finds 2 and ends before it starts its track.
    if (change != OlderMusic().trackChanges) co_return;
    if (old != music) {
      OlderMusic().leftTracks.push_back(old);
      // The music switch may have ended its fade and turned it up again.
      if (!OlderMusic().ramps.Find(old)) SetMusicVolume(old, 0);
    }
  }
  constexpr float kFaint = 0.05f;
  // Play comes first because it puts the clip into the pool, without which the fade in would do
  // nothing. Both use kFaint, so the volume doesn't jump between them.
  Play(music, false, kFaint, true);
  DynamicAddMusicVolume(music, kFaint, NumberIn(hash_param, "add_duration"));
}

Routine MusicManager::RealDynamicReduceMusicVolume(Table hash_param) {
  const std::string music = hash_param.Get("music").Text();
  if (NumberIn(hash_param, "type") != 0 || !OlderMusic().m_music_pool.ContainsKey(music)) co_return;
  // Taken before the wait, so that an earlier ramp of this sound stops now and a later one can
  // replace this one during the wait. The volume is read after the wait, when the earlier ramp no
  // longer moves it.
  const int64_t ramp = BeginRamp(music);
  co_await Seconds(kMusicPoll);
  const float volume = GetMusicVolume(music), target = NumberIn(hash_param, "target");
  if (volume > target) co_await RampVolume(music, volume, target, NumberIn(hash_param, "duration"), ramp);
}

Routine MusicManager::RealDynamicAddMusicVolume(Table hash_param) {
  const std::string music = hash_param.Get("music").Text();
  const float start = NumberIn(hash_param, "start");
  if (!OlderMusic().m_music_pool.ContainsKey(music)) co_return;
  const int64_t ramp = BeginRamp(music);
  SetMusicVolume(music, start);
  co_await Seconds(kMusicPoll);
  // A `type` other than 0 thus sets the start volume without a fade, whereas in the routine above
  // it does nothing at all.
  if (NumberIn(hash_param, "type") != 0 || start >= 1) co_return;
  co_await RampVolume(music, start, 1, NumberIn(hash_param, "duration"), ramp);
}

// Fades the background out, waits for the sound to end, and fades the background in once no other
// such sound is left. When two overlap, the first to end lowers the count from 2 to 1 and keeps
// waiting; the second brings it to 0 and frees both.
Routine MusicManager::PlayProminentMusic(Table hash_param) {
  const std::string background = hash_param.Get("bgm").Text(), music = hash_param.Get("music").Text();
  if (!music.empty()) {
    DynamicReduceMusicVolume(background, 0, NumberIn(hash_param, "reduce_duration"));
    Play(music, false, 1, false);
    // Null when Play found no clip; the wait is then skipped and the background comes back.
    const Ref<AudioSource> player = FirstPlayerOf(music);
    while (player && player->IsPlaying()) co_await Seconds(kMusicPoll);
  }
  --OlderMusic().m_cur_prominent_music_num;
  while (OlderMusic().m_cur_prominent_music_num >= 1) co_await Seconds(kMusicPoll);
  // If the track was changed meanwhile, the old background is marked as left and must stay silent.
  if (!IsLeft(background)) DynamicAddMusicVolume(background, 0, NumberIn(hash_param, "add_duration"));
}
