/*
 * Loads the four texts about shows, sounds and animation times and answers lookups in them. Each
 * text is parsed into a struct shaped like its JSON, then rebuilt by a Read function into
 * dictionaries by key. Texts::All holds the four results, and both the loading functions and the
 * lookups go through it, so a reload replaces what later lookups see. Several lookups return
 * pointers into these dictionaries. A missing entry is reported by null, -1 or 0, depending on the
 * method.
 */
#include "base/runtime/GameMistakes.h"
#include "cardbattle/sim/BattleHost.h"
#include "cardbattle/sim/data/LoadedText.h"
#include "cardbattle/sim/data/SkillShow.h"
#include "engine/values/Fields.h"
#include "engine/values/RecordJson.h"

using Engine::DescribeFields;
using Engine::Dictionary;
using Engine::TypeInfo;

namespace {

// -- The texts as they are written

struct SkillShowData {
  std::vector<std::shared_ptr<RPGBattleSkillShow>> skill_show_list;
  int32_t version = 0;

  static void Describe(TypeInfo<SkillShowData>& type) {
    DescribeFields<&SkillShowData::skill_show_list, &SkillShowData::version>(type);
  }
};

struct BuffEffectData {
  std::vector<EffectInfo> buff_effect_list;
  int32_t version = 0;

  static void Describe(TypeInfo<BuffEffectData>& type) {
    DescribeFields<&BuffEffectData::buff_effect_list, &BuffEffectData::version>(type);
  }
};

struct CharacterMusicData {
  int32_t version = 0;
  RPGBattleMusicConfig music_config;
  // Two lists, so a hero and a titan may share a card_id without one hiding the other.
  std::vector<CharacterMusic> music_list, titan_music_list;
  std::vector<BuffMusic> buff_music_list;

  static void Describe(TypeInfo<CharacterMusicData>& type) {
    using R = CharacterMusicData;
    DescribeFields<&R::version, &R::music_config, &R::music_list, &R::titan_music_list, &R::buff_music_list>(type);
  }
};

struct AnimationLength {
  std::string name;
  int32_t length = 0;

  static void Describe(TypeInfo<AnimationLength>& type) {
    DescribeFields<&AnimationLength::name, &AnimationLength::length>(type);
  }
};

// Of each skill, in ten-thousandths of a second: the end of the attack's first part, then the whole animation.
struct ForpartEndTimeCard {
  int32_t id = 0;
  std::vector<int32_t> s0, s1, s2, s3, s4, die;
  std::vector<AnimationLength> anim_length_list;

  // The triggers are compared as text: "-1" is the die skill, and a trigger such as "5" or "01"
  // gives null.
  const std::vector<int32_t>* Find(std::string_view skill_trigger) const {
    const std::pair<std::string_view, const std::vector<int32_t>*> lists[] = {{"0", &s0}, {"1", &s1}, {"2", &s2},
                                                                              {"3", &s3}, {"4", &s4}, {"-1", &die}};
    for (const auto& [trigger, list] : lists) {
      if (trigger == skill_trigger) return list;
    }
    return nullptr;
  }

  static void Describe(TypeInfo<ForpartEndTimeCard>& type) {
    using R = ForpartEndTimeCard;
    DescribeFields<&R::id, &R::s0, &R::s1, &R::s2, &R::s3, &R::s4, &R::die, &R::anim_length_list>(type);
  }
};

struct ForpartEndTimeConfig {
  std::vector<ForpartEndTimeCard> c, t;  // heroes, titans
  int32_t version = 0;

  static void Describe(TypeInfo<ForpartEndTimeConfig>& type) {
    using R = ForpartEndTimeConfig;
    DescribeFields<&R::c, &R::t, &R::version>(type);
  }
};

// -- The same by their keys

void LogTwice(const std::string& key) {
  LogMistake("An entry of a battle text comes twice, the first one counts: " + key);
}

// This pair lets ByKey read a key from an item held by value or by shared pointer. For a shared
// pointer the second overload is the more specialised and wins; it dereferences, so the pointer
// must not be null.
template <class Item>
const Item& Plain(const Item& item) {
  return item;
}
template <class Item>
const Item& Plain(const std::shared_ptr<Item>& item) {
  return *item;
}

// Key is a member pointer, and the dictionary's key type follows from it. The items[0] is only
// looked at for its type, never evaluated, so an empty list is fine. Items are copied, and of
// those with equal keys the first stays.
template <auto Key, class Item>
auto ByKey(const std::vector<Item>& items) {
  using KeyType = std::remove_cvref_t<decltype(Plain(items[0]).*Key)>;
  Dictionary<KeyType, Item> found;
  for (const Item& item : items) {
    // Compiled in just for items that can be compared with nullptr, such as shared pointers. Null
    // entries have to go before Plain dereferences them.
    if constexpr (requires { item == nullptr; }) {
      if (item == nullptr) continue;
    }
    const KeyType& key = Plain(item).*Key;
    if (found.Contains(key)) {
      LogTwice(Engine::Value(key).Text());
    } else {
      found.Add(key, item);
    }
  }
  return found;
}

struct Shows {
  Dictionary<std::string, std::shared_ptr<RPGBattleSkillShow>> byId;
  int32_t version = 0;

  static Shows Read(std::string_view text) {
    const auto data = Engine::FromJson<SkillShowData>(text);
    // Copies the shared pointers, not the shows, so the shows live on when data is gone.
    return {ByKey<&RPGBattleSkillShow::id>(data.skill_show_list), data.version};
  }
};

struct BuffEffects {
  Dictionary<std::string, EffectInfo> byId;
  int32_t version = 0;

  static BuffEffects Read(std::string_view text) {
    const auto data = Engine::FromJson<BuffEffectData>(text);
    return {ByKey<&RPGBattleEffectInfo::id>(data.buff_effect_list), data.version};
  }
};

struct Sounds {
  Dictionary<int32_t, CharacterMusic> ofHeroes, ofTitans;
  Dictionary<int32_t, BuffMusic> ofBuffs;
  RPGBattleMusicConfig config;
  int32_t version = 0;

  static Sounds Read(std::string_view text) {
    const auto data = Engine::FromJson<CharacterMusicData>(text);
    // The values must stand in the order of the members of Sounds. Heroes and titans have the same
    // type, so swapping them would still compile.
    return {ByKey<&CharacterMusic::card_id>(data.music_list), ByKey<&CharacterMusic::card_id>(data.titan_music_list),
            ByKey<&BuffMusic::buff_id>(data.buff_music_list), data.music_config, data.version};
  }
};

struct SkillTimes {
  Dictionary<int32_t, ForpartEndTimeCard> byType;
  int32_t version = 0;

  static SkillTimes Read(std::string_view text) {
    auto data = Engine::FromJson<ForpartEndTimeConfig>(text);
    // Titans go behind the heroes, and ByKey keeps the first of equal ids. With heroes 10 and 20
    // and titans 20 and 30, the entry for 20 is the hero's and the clash is logged.
    data.c.insert(data.c.end(), data.t.begin(), data.t.end());
    return {ByKey<&ForpartEndTimeCard::id>(data.c), data.version};
  }
};

// Each member ties a text's name to its reader and to the type that the reader parses. Reader and
// type have to be changed together.
struct Texts {
  LoadedText<Shows> shows{"skill_show", &Shows::Read, Engine::TypeOf<SkillShowData>()};
  LoadedText<BuffEffects> buffEffects{"buff_effect", &BuffEffects::Read, Engine::TypeOf<BuffEffectData>()};
  LoadedText<Sounds> sounds{"rpg_battle_music", &Sounds::Read, Engine::TypeOf<CharacterMusicData>()};
  LoadedText<SkillTimes> times{"skill_animation_time", &SkillTimes::Read, Engine::TypeOf<ForpartEndTimeConfig>()};

  // Built at the first call, so it doesn't depend on the order in which static objects of the
  // program are set up.
  static Texts& All() {
    static Texts texts;
    return texts;
  }
};

const Shows& TheShows() {
  return Texts::All().shows.Get();
}
const Sounds& TheSounds() {
  return Texts::All().sounds.Get();
}
const SkillTimes& TheTimes() {
  return Texts::All().times.Get();
}

// A time of a skill in seconds; -1 when the text does not say.
fp SkillTime(int32_t type_id, bool is_titan, std::string_view skill_trigger, size_t position) {
  // The text's titans stand among the heroes. Battles count on it that asking for a titan's time finds none.
  const ForpartEndTimeCard* card = is_titan ? nullptr : TheTimes().byType.Find(type_id);
  // For a titan or an unknown type card is null, so times is null as well and the case ends in the
  // log entry below.
  const std::vector<int32_t>* times = card ? card->Find(skill_trigger) : nullptr;
  if (!times || times->empty()) {
    // An author can give the times of heroes only.
    LogMistake((is_titan ? "" : "skill_animation_time.txt: ") + std::string("No Forepart End Time!. type_id: ") +
               std::to_string(type_id) + ". skill_trigger: " + std::string(skill_trigger));
    return fp::minus_one;
  }
  // With {4000, 12000}, position 0 gives 0.4 and position 1 gives 1.2 seconds. With {4000} alone,
  // position 1 gives -1, without a log entry.
  return position < times->size() ? fp((*times)[position]) / fp::_10000 : fp::minus_one;
}

}  // namespace

void RPGBattleSkillShowModel::InitJsonConfig(std::string_view json_name, bool syn,
                                             std::function<void(std::string_view)> call_back) {
  // The callback is moved into the lambda because a later read may finish after this function has
  // returned. When there is no text, the callback isn't called at all.
  const auto handOn = [call_back = std::move(call_back)](const std::optional<std::string>& text) {
    // The view points into a text that may be gone after the call, so the callback must copy what
    // it wants to keep.
    if (text && call_back) call_back(*text);
  };
  if (syn) {
    handOn(BattleHost::Current().ReadText(json_name));
  } else {
    BattleHost::Current().ReadTextLater(json_name, handOn);
  }
}

// The second argument asks for loading later; mind that syn in InitJsonConfig has the opposite
// sense.
void RPGBattleSkillShowModel::InitData() {
  InitSkillShow(true, true);
  InitBuffEffect(true, true);
  InitSkillMusicEffect(true, true);
  InitForepartEndTimeConfig(true, true);
}
void RPGBattleSkillShowModel::InitSkillShow(bool force, bool Asyn) {
  Texts::All().shows.Load(force, Asyn);
}
void RPGBattleSkillShowModel::InitBuffEffect(bool force, bool Asyn) {
  Texts::All().buffEffects.Load(force, Asyn);
}
void RPGBattleSkillShowModel::InitSkillMusicEffect(bool force, bool Asyn) {
  Texts::All().sounds.Load(force, Asyn);
}
void RPGBattleSkillShowModel::InitForepartEndTimeConfig(bool force, bool Asyn) {
  Texts::All().times.Load(force, Asyn);
}

std::optional<std::string> RPGBattleSkillShowModel::FindFault() {
  Texts& texts = Texts::All();
  // The three faults are fetched before the loop starts. If several texts have one, the order here
  // decides which is returned.
  for (const auto& fault : {texts.shows.Fault(), texts.buffEffects.Fault(), texts.times.Fault()}) {
    if (fault) return fault;
  }
  return std::nullopt;
}

// Type 1001 with index 2 gives "1001-2"; index -1 gives "1001--1", with two dashes.
std::string RPGBattleSkillShowModel::GetSkillShowId(int32_t type_id, int32_t skill_index) {
  return std::to_string(type_id) + "-" + std::to_string(skill_index);
}

std::string RPGBattleSkillShowModel::GetSkillComboShowId(int32_t type_id, int32_t skill_index,
                                                         int32_t combo_skill_index) {
  const std::string id = GetSkillShowId(type_id, skill_index);
  // Without a combo the show text isn't needed, so it isn't touched.
  if (combo_skill_index <= 0) return id;
  const std::string combo = id + "-" + std::to_string(combo_skill_index);
  // For type 1001, skill 2 and combo 1 this is "1001-2-1" if such a show exists, else the plain
  // "1001-2". The result itself may still have no show.
  return TheShows().byId.Contains(combo) ? combo : id;
}

// Hands out the stored show itself, not a copy, so a change to it would reach everyone who uses
// that show. Holding the pointer keeps the show alive even when the texts are replaced.
std::shared_ptr<RPGBattleSkillShow> RPGBattleSkillShowModel::GetRPGBattleSkillShowById(std::string_view skill_id) {
  const auto* show = TheShows().byId.Find(skill_id);
  return show ? *show : nullptr;
}

EffectInfo RPGBattleSkillShowModel::GetBuffEffectInfoById(std::string_view buff_id) {
  const EffectInfo* effect = Texts::All().buffEffects.Get().byId.Find(buff_id);
  return effect ? *effect : nullptr;
}

const CharacterMusic* RPGBattleSkillShowModel::GetCharacterMusicById(int32_t card_id, bool is_titan) {
  // Both branches are references to stored dictionaries, so nothing is copied and the pointer
  // found stays valid after the return.
  return (is_titan ? TheSounds().ofTitans : TheSounds().ofHeroes).Find(card_id);
}

const SkillMusic* RPGBattleSkillShowModel::GetSkillMusicById(int32_t card_id, std::string_view music_id,
                                                             bool is_titan) {
  const CharacterMusic* music = GetCharacterMusicById(card_id, is_titan);
  if (!music) return nullptr;
  for (const SkillMusic& skill : music->skill) {
    if (skill.id == music_id) return &skill;
  }
  // Null stands for an unknown card as well as for a card without this music_id.
  return nullptr;
}

const BuffMusicData* RPGBattleSkillShowModel::GetBuffMusicById(int32_t card_id, int32_t buff_id) {
  // Static because its address is returned.
  static const BuffMusicData silence;
  const BuffMusic* music = TheSounds().ofBuffs.Find(buff_id);
  // Null means that the buff has no entries for cards at all, which callers can tell from the
  // silent entry.
  if (!music || music->custom.empty()) return nullptr;
  const BuffMusicData* ofAnyCard = &silence;
  // An entry for the card wins wherever it stands in the list. With entries for 0 and 7, card 7
  // gets its own and card 9 that of 0; with 7 alone, card 9 gets silence, a non-null entry with
  // empty names. Of several entries with 0 the last one counts.
  for (const BuffMusicData& data : music->custom) {
    if (data.id == card_id) return &data;
    if (data.id == 0) ofAnyCard = &data;
  }
  return ofAnyCard;
}

const RPGBattleMusicConfig& RPGBattleSkillShowModel::GetMusicConfig() {
  return TheSounds().config;
}

fp RPGBattleSkillShowModel::GetSkillForpartEndTime(int32_t type_id, bool is_titan, std::string_view skill_trigger) {
  // Position 0 is the end of the first part; GetAnimationTime passes 1 for the whole animation.
  return SkillTime(type_id, is_titan, skill_trigger, 0);
}

fp RPGBattleSkillShowModel::GetAnimationTime(int32_t type_id, bool is_titan, std::string_view skill_trigger) {
  return SkillTime(type_id, is_titan, skill_trigger, 1);
}

fp RPGBattleSkillShowModel::GetAnimatonLength(int32_t typeId, std::string_view animName) {
  // Has no titan flag, unlike SkillTime, so the entries of titans in the joined dictionary can be
  // found here. A miss isn't logged.
  const ForpartEndTimeCard* card = TheTimes().byType.Find(typeId);
  if (!card) return fp::_0;
  for (const AnimationLength& animation : card->anim_length_list) {
    if (animation.name == animName) return fp(animation.length) / fp::_10000;
  }
  return fp::_0;
}

int32_t RPGBattleSkillShowModel::GetSkillShowVersion() {
  return TheShows().version;
}
int32_t RPGBattleSkillShowModel::GetBuffEffectVersion() {
  return Texts::All().buffEffects.Get().version;
}
int32_t RPGBattleSkillShowModel::GetMusicConfigVersion() {
  return TheSounds().version;
}
int32_t RPGBattleSkillShowModel::GetSkillAnimationTimeVersion() {
  return TheTimes().version;
}

EnumBSMTargetType RPGBattleEffectBullet::GetTargetType(EnumBSMTargetType skill_target_type) const {
  switch (target_type) {
    case EnumBSMBulletTargetType::Forward:
    case EnumBSMBulletTargetType::EnemyCenter:
      return EnumBSMTargetType::CurrentTarget;
    case EnumBSMBulletTargetType::ClosestEnemy:
      return EnumBSMTargetType::ClosestEnemy;
    case EnumBSMBulletTargetType::FarestEnemy:
      return EnumBSMTargetType::FarestEnemy;
    // Covers SkillSegmentTarget, and also a number from the text that matches none of the
    // enumerators.
    default:
      return skill_target_type;
  }
}
