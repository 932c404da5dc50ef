#pragma once

#include "framework/config/csv/CsvExWrapper.h"
#include "framework/config/show/BindType.h"

// How the fight looks and sounds: the staging of skills, effects, sounds, animations and sprites.
namespace MavoGame {

// What a skill looks like on its way.
enum class eSkillShowType { Default = 0, SingleBullet = 1, MultiBullet = 2, Area = 3, Curve = 6 };

// What is seen of a skill. Its steps are the rows of CsvSkillShowStepCfg with the same id.
struct SkillShowCsvData {
  int32_t skillID = 0;  // the ShowId of a skill
  std::string skillName;
  eSkillShowType showType = eSkillShowType::Default;
  int32_t lifeTime = 0;

  std::shared_ptr<SkillShowCsvData> Clone() const { return std::make_shared<SkillShowCsvData>(*this); }

  static void Describe(Engine::TypeInfo<SkillShowCsvData>& type);
};

// What is seen of skills.
class CsvSkillShowCfg : public CsvTable<CsvSkillShowCfg> {
 public:
  std::shared_ptr<SkillShowCsvData> GetData(int32_t csvId) const { return FindRecord(&m_dicData, csvId); }
  void _Save() override;
  static void Describe(Engine::TypeInfo<CsvSkillShowCfg>& type);

  RecordsByKey<SkillShowCsvData> m_dicData;

 private:
  void _Load() override;
};

// A part of what is seen of a skill: at the caster, in flight, or where it hits.
struct SkillShowStepCsvData {
  static constexpr int32_t kCaster = 1, kHit = 2, kFlight = 3, kFlightHit = 4;  // the values of step

  int32_t skillID = 0;
  std::string name, skillName;
  int32_t step = 0;
  std::string animId;
  int32_t effectId = 0;
  eBindType bindPoint{};
  int32_t startTime = 0, endTime = 0, flySpeed = 0;
  std::string angle;
  Engine::Vector3 vAngle;
  bool server_needFly = false;
  int32_t stayTime = 0;
  float curveVal = 0;
  bool mustPlayAni = false;
  int32_t effectIdOnMetal = 0;
  bool correctPos = false;
  Engine::Dictionary<int32_t, int32_t> effectDic;  // not in the table

  std::shared_ptr<SkillShowStepCsvData> Clone() const { return std::make_shared<SkillShowStepCsvData>(*this); }

  static void Describe(Engine::TypeInfo<SkillShowStepCsvData>& type);
};

// The steps of all skills in one list. No lookup depends on the skin.
class CsvSkillShowStepCfg : public CsvTable<CsvSkillShowStepCfg> {
 public:
  // Every call refills the same list, so this is for the main thread only.
  RecordList<SkillShowStepCsvData>& GetStep(int32_t skillId);
  std::shared_ptr<SkillShowStepCsvData> GetCasterData(int32_t skillId, int32_t skin = 0) const;
  std::shared_ptr<SkillShowStepCsvData> GetHitData(int32_t skillId, int32_t skin = 0) const;
  std::shared_ptr<SkillShowStepCsvData> GetFlyHitData(int32_t skillId, int32_t skin = 0) const;
  // The first empties the list before it fills it, the second appends.
  RecordList<SkillShowStepCsvData>& GetFlyData(RecordList<SkillShowStepCsvData>& list, int32_t skillId,
                                               int32_t skin = 0) const;
  std::vector<int32_t>& GetEffectResBySkillId(std::vector<int32_t>& list, int32_t skillId, int32_t skin = 0) const;
  void _Save() override;
  static void Describe(Engine::TypeInfo<CsvSkillShowStepCfg>& type);

  RecordList<SkillShowStepCsvData> m_dicData;

 private:
  void _Load() override;
  std::shared_ptr<SkillShowStepCsvData> FindStep(int32_t skillId, int32_t step) const;

  RecordList<SkillShowStepCsvData> temp_list;
};

// An effect: a row of CsvEffectCfg.
struct EffectCsvData {
  int32_t Id = 0, resId = 0;
  std::string resName;
  float lifeTime = 0;  // 0: until it is removed
  int32_t soundId = 0, shakeCamera = 0;
  std::string remark;

  std::shared_ptr<EffectCsvData> Clone() const { return std::make_shared<EffectCsvData>(*this); }

  static void Describe(Engine::TypeInfo<EffectCsvData>& type);
};

// The effects of the fight game, with their assets and sounds.
class CsvEffectCfg : public CsvTable<CsvEffectCfg> {
 public:
  std::shared_ptr<EffectCsvData> GetData(int32_t csvId) const { return FindRecord(&m_dicData, csvId); }
  void _Save() override;
  static void Describe(Engine::TypeInfo<CsvEffectCfg>& type);

  RecordsByKey<EffectCsvData> m_dicData;

 private:
  void _Load() override;
};

// A sound: a row of CsvSoundCfg.
struct SoundCsvData {
  int32_t csvId = 0, type = 0, ResourceID = 0;
  bool Loop = false;
  std::string describe;

  std::shared_ptr<SoundCsvData> Clone() const { return std::make_shared<SoundCsvData>(*this); }

  static void Describe(Engine::TypeInfo<SoundCsvData>& type);
};

// The sounds of the fight game.
class CsvSoundCfg : public CsvTable<CsvSoundCfg> {
 public:
  std::shared_ptr<SoundCsvData> GetData(int32_t csvId) const { return FindRecord(&m_dicData, csvId); }
  void _Save() override;
  static void Describe(Engine::TypeInfo<CsvSoundCfg>& type);

  RecordsByKey<SoundCsvData> m_dicData;

 private:
  void _Load() override;
};

// The animator parameter behind an animation id, and the states that it leads to.
struct AnimatorParaCSV {
  uint32_t AnimaId = 0;
  std::string ParaName;
  int32_t ParaType = 0;
  bool CanInterrupt = false;
  Engine::Array<std::string> StateNames;
  int32_t StateNamesType = 0;
  std::string Remark;

  static void Describe(Engine::TypeInfo<AnimatorParaCSV>& type);
};

// How animations are started: by which parameter of the animator.
class CsvAnimatorParaCfg : public CsvTable<CsvAnimatorParaCfg> {
 public:
  std::shared_ptr<AnimatorParaCSV> GetCSV(uint32_t key) const { return FindRecord(&m_CSV, key); }
  void Clear() override;
  static void Describe(Engine::TypeInfo<CsvAnimatorParaCfg>& type);

  RecordsByKey<AnimatorParaCSV, uint32_t> m_CSV;

 private:
  void _Load() override;
};

// An animation that consists of pictures. Only kept for the scripts.
struct SpriteAnimationCsv {
  int32_t animationID = 0;
  std::string name;
  bool loop = false;

  static void Describe(Engine::TypeInfo<SpriteAnimationCsv>& type);
};

// The animations that consist of pictures. Only kept for the scripts.
class CsvSpriteAnimation : public CsvTable<CsvSpriteAnimation> {
 public:
  std::shared_ptr<SpriteAnimationCsv> GetAnimationCsvById(int32_t animId) const { return FindRecord(&_dict, animId); }
  static void Describe(Engine::TypeInfo<CsvSpriteAnimation>& type);

  RecordsByKey<SpriteAnimationCsv> _dict;

 private:
  void _Load() override;
};

// A picture: a sprite of an atlas.
struct TextureCsvData {
  int32_t Index = 0;
  std::string AtlasName, SpriteName;

  static void Describe(Engine::TypeInfo<TextureCsvData>& type);
};

// The pictures of the fight game's screens.
class CsvTextureCfg : public CsvTable<CsvTextureCfg> {
 public:
  std::shared_ptr<TextureCsvData> GetData(int32_t csvId) const { return FindRecord(&m_dicData, csvId); }
  static void Describe(Engine::TypeInfo<CsvTextureCfg>& type);

  RecordsByKey<TextureCsvData> m_dicData;

 private:
  void _Load() override;
};

}  // namespace MavoGame
