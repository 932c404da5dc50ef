/*
 * Plays a battle's sounds on audio sources that are filed by card id, so that they can be stopped,
 * paused and resumed. PlayBattleSound looks up the record's sound name, takes the clip from the
 * pool or loads it, and in both cases ends in InstantiateAudioSource. Tables, pool and the count
 * of ended battles share one BattleSoundState, which Unit resets between battles. Death sounds
 * take another way, through SoundManager, and are limited in number instead of being filed under a
 * card.
 */
#include "cardbattle/view/sound/RPGBattleMusicManager.h"

#include <algorithm>
#include <utility>

#include "assets/ManagerHelpers.h"
#include "assets/audio/SoundHelper.h"
#include "assets/audio/SoundManager.h"
#include "assets/resources/ResMgr.h"
#include "base/containers/ObjectPool.h"
#include "cardbattle/sim/data/SkillRecords.h"
#include "cardbattle/sim/data/SkillShow.h"
#include "cardbattle/view/WatchedBattle.h"
#include "engine/content/Asset.h"
#include "engine/media/AudioClip.h"
#include "engine/media/AudioSource.h"
#include "engine/scene/FreshState.h"
#include "engine/scene/Routine.h"
#include "engine/scene/Scene.h"
#include "engine/values/Dictionary.h"

using Engine::AudioClip;
using Engine::AudioSource;

namespace {

constexpr int32_t kPooledBattleClips = 30;
constexpr int32_t kBuffSoundOwner = 1;  // the card id under which all sounds of buffs are filed
// TableOf sends every index but 0 to the table of other sounds, so a sound with -1 neither cuts
// off a normal attack nor is cut off by the next one.
constexpr int32_t kNoSkillIndex = -1;

// Playing sources and running loads, by the id of the card that they belong to.
class SourceTable {
 public:
  void Add(int32_t card, AudioSource& source) {
    // A source destroyed after its time leaves an empty reference behind. Without this step a
    // card's list would grow with each sound of the battle.
    std::erase_if(m_cards[card].sources, [](const AudioSource* filed) { return !filed; });
    m_cards[card].sources.emplace_back(&source);
  }

  // Loads that have finished or failed are dropped before the new one is filed. A null handle must
  // stay out, because both this filter and Stop dereference what is filed.
  void AddLoad(int32_t card, ResMgr::SafeLoadHandle load) {
    std::erase_if(m_cards[card].loads, [](const auto& filed) { return filed->_status != SafeLoadStatus::Loading; });
    if (load) m_cards[card].loads.push_back(std::move(load));
  }

  // Silences one card in this table; a card without an entry is passed over. The lists are swapped
  // out first, so the loops run over their own copies and the entry is already empty. Loads are
  // cancelled along with the sources, as a clip that arrived later would otherwise still start.
  void Stop(int32_t card) {
    Filed* filed = m_cards.Find(card);
    if (!filed) return;
    for (AudioSource* source : std::exchange(filed->sources, {})) Engine::DestroyNow(source);
    for (const auto& load : std::exchange(filed->loads, {})) load->Cancel();
  }

  void ForEachSource(void (AudioSource::*operation)()) {
    for (const auto& [card, filed] : m_cards) {
      for (AudioSource* source : filed.sources) {
        if (source) (source->*operation)();
      }
    }
  }

 private:
  struct Filed {
    std::vector<Engine::Ref<AudioSource>> sources;
    std::vector<ResMgr::SafeLoadHandle> loads;
  };

  Engine::Dictionary<int32_t, Filed> m_cards;
};

// What the sounds of a battle share. The pool's keys are the full paths given to ResMgr, because
// the pool hands the key of a removed clip to UnLoadMusic.
struct BattleSoundState {
  BattleSoundState() {
    clips.HandleRemove = [](const std::string& name, const Engine::Ref<AudioClip>&) { ResMgr::UnLoadMusic(name); };
  }

  // Skill index 0 is the normal attack. It has its own table so that Stop can cut off a card's
  // last attack and leave the rest: if card 7 attacks twice while its skill 2 sounds, the second
  // attack ends the first, and the skill goes on.
  SourceTable& TableOf(int32_t skillIndex) { return skillIndex == 0 ? normalAttacks : others; }

  SourceTable normalAttacks, others;
  ObjectPool<std::string, Engine::Ref<AudioClip>> clips{kPooledBattleClips};
  std::vector<std::string> deathSounds;
  int32_t endedBattles = 0;  // tells a load that its battle is over
};

BattleSoundState& BattleSounds() {
  return Engine::FreshState<BattleSoundState>();
}

// Which field of which record names a sound.
struct SoundField {
  BattleSound sound;
  // One of the two member pointers is set in each row, and PlayBattleSound tells a buff's sound
  // from a skill's by ofBuff being set.
  std::string SkillMusic::*ofSkill;
  std::string BuffMusicData::*ofBuff;
};

// A new BattleSound needs a row here, because PlayBattleSound uses the row it finds without
// testing for the end of the table.
constexpr SoundField kSoundFields[] = {{BattleSound::SkillStart, &SkillMusic::start, nullptr},
                                       {BattleSound::SkillFire, &SkillMusic::fire, nullptr},
                                       {BattleSound::SkillForepartEnd, &SkillMusic::forepart_end, nullptr},
                                       {BattleSound::SkillHit, &SkillMusic::hit, nullptr},
                                       {BattleSound::BuffStart, nullptr, &BuffMusicData::start},
                                       {BattleSound::BuffNormal, nullptr, &BuffMusicData::normal},
                                       {BattleSound::BuffSpecial, nullptr, &BuffMusicData::special}};

// False without a battle, too. Play doesn't ask this, so its callers decide for themselves.
bool IsBattleHeard() {
  return CardView::Battle() && !CardView::Battle()->m_skip_show;
}

// Read when a sound is asked for, so a clip that arrives later keeps the volume of that moment.
float GetSoundVolume() {
  return CardView::IsOnHook() ? 0.25f : 1.0f;
}

std::string GetMusicPath(const std::string& name) {
  return "rpg_battle_skill/" + name;
}

// A paused source is not playing, so it is lost when its time is over.
Engine::Routine DelayDestroyAudioSource(Engine::Ref<AudioSource> source, double length) {
  // Stop may destroy the source during this wait, so the reference is tested before it is asked
  // anything. A looping source still plays afterwards and stays until it is stopped.
  co_await Engine::RealSeconds(length);
  while (source && source->IsPlaying()) co_await Engine::EndOfFrame();
  Engine::DestroyNow(source);
}

void InstantiateAudioSource(AudioClip& clip, bool loop, float volume, int32_t card, int32_t skillIndex) {
  SoundHelper& helper = Assets::EnsureHelper<SoundHelper>();
  AudioSource& source = *helper.GetNode().Add<AudioSource>();
  source.clip = &clip;
  source.loop = loop;
  source.volume = volume;
  source.Play();
  helper.StartRoutine(DelayDestroyAudioSource(&source, clip.Length()));
  SourceTable& table = BattleSounds().TableOf(skillIndex);
  // This has to come before Add, or the new source would be destroyed together with the old one.
  if (skillIndex == 0) table.Stop(card);
  table.Add(card, source);
}

// An empty field means that the record has no such sound. A pooled clip plays at once; another one
// plays when its load arrives, unless the battle has ended.
void PlayBattleClipAsync(const std::string& field, int32_t card, int32_t skillIndex) {
  if (field.empty() || !SoundManager::IsSoundOn()) return;
  const std::string name = GetMusicPath(field);
  const float volume = GetSoundVolume();
  if (AudioClip* clip = BattleSounds().clips[name])
    return InstantiateAudioSource(*clip, false, volume, card, skillIndex);

  // Remembers the count of ended battles at the time of the request. If it was 3 and Unit has made
  // it 4, the clip still goes into the pool for later use but is not played.
  const auto arrive = [=, battle = BattleSounds().endedBattles](Engine::Asset* asset) {
    auto* clip = dynamic_cast<AudioClip*>(asset);
    if (!clip) return;
    // Two requests for one name can be loading at the same time; the second to arrive finds the
    // name taken.
    if (!BattleSounds().clips.ContainsKey(name)) BattleSounds().clips.AddObject(name, clip);
    if (battle == BattleSounds().endedBattles) InstantiateAudioSource(*clip, false, volume, card, skillIndex);
  };
  ResMgr::SafeLoadHandle load = ResMgr::SafeLoadMusic(name, arrive);
  // The load goes into the table that its source will use, so stopping the card reaches the sound
  // in either state.
  BattleSounds().TableOf(skillIndex).AddLoad(card, std::move(load));
}

}  // namespace

void RPGBattleMusicManager::Init() {
  BattleSounds().clips.Clear();  // after a restart their bundles are gone
  BattleSounds().deathSounds.clear();
  Unit();
}

// The tables are replaced without calling Stop, so playing sources are merely forgotten: their own
// routines destroy them, and pausing or stopping no longer reaches them.
void RPGBattleMusicManager::Unit() {
  BattleSoundState& sounds = BattleSounds();
  sounds.normalAttacks = {};
  sounds.others = {};
  sounds.clips.ClearObjList();
  ++sounds.endedBattles;
}

void RPGBattleMusicManager::PlayBattleSound(BattleSound sound, const RPGBattleCard& card, int32_t id) {
  if (!IsBattleHeard()) return;
  const SoundField& field = *std::ranges::find(kSoundFields, sound, &SoundField::sound);
  if (field.ofBuff) {
    const BuffMusicData* record = RPGBattleSkillShowModel::GetBuffMusicById(card.type_id, id);
    if (record) PlayBattleClipAsync(record->*field.ofBuff, kBuffSoundOwner, kNoSkillIndex);
    return;
  }
  // The key of a skill's record joins both ids: type 1203 with skill 2 gives "1203-2".
  const std::string musicId = std::to_string(card.type_id) + "-" + std::to_string(id);
  if (const SkillMusic* record = RPGBattleSkillShowModel::GetSkillMusicById(card.type_id, musicId, card.is_titan)) {
    // A hit gives up its skill index, since with index 0 it would cut off the sound of the very
    // attack that it belongs to.
    PlayBattleClipAsync(record->*field.ofSkill, card.id, sound == BattleSound::SkillHit ? kNoSkillIndex : id);
  }
}

void RPGBattleMusicManager::PlayDieMusic(int32_t card_type_id, bool is_titan) {
  if (!IsBattleHeard()) return;
  const CharacterMusic* record = RPGBattleSkillShowModel::GetCharacterMusicById(card_type_id, is_titan);
  if (!record || record->die.empty()) return;
  std::vector<std::string>& playing = BattleSounds().deathSounds;
  // Finished sounds make room before the limit is tested. With a limit of 2 and two names filed,
  // one of them finished, the new sound plays.
  std::erase_if(playing, [](const std::string& name) { return !SoundManager::IsPlaying(name); });
  if (std::ssize(playing) >= RPGBattleSkillShowModel::GetMusicConfig().max_die_music) return;
  playing.push_back(GetMusicPath(record->die));
  // This sound has no source in the tables, so stopping a card or pausing the sources here doesn't
  // touch it.
  SoundManager::Play(playing.back(), true, false, 0, GetSoundVolume());
}

// Takes the full resource name, without the folder that GetMusicPath adds, and leaves the clip out
// of the pool.
void RPGBattleMusicManager::Play(const std::string& sound_name, bool loop, float volume, int32_t card_unique_id,
                                 int32_t skill_index) {
  AudioClip* clip = SoundManager::IsSoundOn() ? ResMgr::GetMusic(sound_name) : nullptr;
  if (clip) InstantiateAudioSource(*clip, loop, volume, card_unique_id, skill_index);
}

void RPGBattleMusicManager::StopCurCharacterMusicSource(int32_t card_unique_id) {
  BattleSounds().normalAttacks.Stop(card_unique_id);
  BattleSounds().others.Stop(card_unique_id);
}

void RPGBattleMusicManager::PauseAllMusicSource() {
  BattleSounds().normalAttacks.ForEachSource(&AudioSource::Pause);
  BattleSounds().others.ForEachSource(&AudioSource::Pause);
}

// Sources that ran out of time during the pause are empty references by now and are passed over.
void RPGBattleMusicManager::RestarstAllMusicSource() {
  BattleSounds().normalAttacks.ForEachSource(&AudioSource::GoOn);
  BattleSounds().others.ForEachSource(&AudioSource::GoOn);
}
