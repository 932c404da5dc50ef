#pragma once

#include "fightgame/sim/map/CObject.h"

// What a skill puts on the map. All five kinds may wait before they become active, and end when their age is above
// their life time; times are milliseconds. They all start at the aimed position, projectiles too.
namespace MavoGame {

struct SkillCsvInfo;
struct SkillShowCsvData;
struct SkillShowStepCsvData;

// One use of a skill, as its objects need it.
struct SkillCast {
  CCreature& me;
  const SkillCsvInfo& skill;
  const SkillShowCsvData& show;
  std::shared_ptr<ThingView> view;  // shared by all its objects; may be null
  Vector2d pos, dir;
};

// What a skill has put on the map, of any kind. The plain one is a marker that carries the view of an instant or
// channelled skill until its time is over.
class CSkillObjectBase : public CObject {
 public:
  // `step` gives the speed and the times of its flight, and may be null; `index` is its part of the view.
  CSkillObjectBase(const SkillCast& cast, const SkillShowStepCsvData* step, int32_t index);

  virtual void CreateData(CCreature& /*me*/) {}  // before it enters the map
  bool EnterFrame(int32_t frameIndex) final;
  void Destory() override;
  void AddTo(Hash& hash) const override;

  CCreature* GetOwner() override;  // null when the caster has left the map
  // The kind of the creature whose skill it is.
  EThingType GetOwnTypeId() const { return m_ownerType; }
  // The id of the creature whose skill it is.
  int64_t GetOwnId() const { return m_ownerId; }
  int32_t GetSkillId() const;
  // Whether its time is over in that logic frame.
  bool IsCanOver(int32_t frameIndex) const { return AgeIn(frameIndex) > m_liveTime; }

  // They show a hit, on a creature or on the ground.
  void BeHit(const CCreature& receiver) const;
  void BeHit(Vector2d pos) const;

  static void Describe(Engine::TypeInfo<CSkillObjectBase>& type);

 protected:
  virtual void OnWaitOver() {}
  // A frame in which it is active. False ends it.
  virtual bool Step(int32_t frameIndex) { return Advance(frameIndex); }
  bool Advance(int32_t frameIndex);  // moves it, unless its life is over
  int32_t AgeIn(int32_t frameIndex) const { return (frameIndex - m_beginFrameIndex) * kFrameMs; }
  bool IsFlightOver(int32_t frameIndex) const {
    return m_endFlyTime > 0 && AgeIn(frameIndex) > m_beginFlyTime + m_endFlyTime;
  }
  void ShowPart(Engine::Vector3 pos = {}) const;
  void HitTarget(CCreature& owner, CCreature& target);

  const SkillCsvInfo& m_skill;
  int32_t m_beginFlyTime = 0, m_endFlyTime = 0, m_stayTime = 0;
  bool m_hit = false;

 private:
  EThingType m_ownerType;
  int64_t m_ownerId;
  int32_t m_beginFrameIndex, m_liveTime;
  bool m_hasParts;  // its view ends with the last of its parts
  bool m_isCreate = false;
};

// Flies straight, through walls, and is spent on the first enemy within a unit. After its flight it may stay for a
// while. At more than two units a frame it can pass through its target.
class CSkillObjectFly : public CSkillObjectBase {
 public:
  using CSkillObjectBase::CSkillObjectBase;
  bool IsFlySkill() const override { return true; }
  void CreateData(CCreature& me) override;
  bool IsHit() const { return m_hit; }
  void SetHit() { m_hit = true; }

 private:
  void OnWaitOver() override { ShowPart(); }
  bool Step(int32_t frameIndex) override;

  bool m_FlyEnd = false;
};

// Homes on one creature, and hits it within three units. Walls hold it up.
class CSkillObjectFlyReach : public CSkillObjectBase {
 public:
  using CSkillObjectBase::CSkillObjectBase;
  bool IsFlyReach() const override { return true; }
  void CreateData(CCreature& me) override;
  void AddTo(Hash& hash) const override;

 private:
  void OnWaitOver() override { ShowPart(); }
  bool Step(int32_t frameIndex) override;

  CCreature* m_target = nullptr;
};

// Goes off at its place after the skill's delay, and again at each interval while the channel time lasts.
class CSkillObjectFlyDelay : public CSkillObjectBase {
 public:
  using CSkillObjectBase::CSkillObjectBase;
  bool IsDelaySkill() const override { return true; }
  void CreateData(CCreature& me) override;
  void AddTo(Hash& hash) const override;

  bool m_isCriticalFlag = false;

 private:
  void OnWaitOver() override;
  bool Step(int32_t frameIndex) override;
  bool IsDelayEnd();

  int32_t m_delayTime = 0, m_intervalTime = 0, m_channelTime = 0;
  bool m_isContinue = true;
};

// A rectangle that blocks movement. It hits whoever stands in it when it is built.
class CSkillObjectBarrier : public CSkillObjectBase {
 public:
  using CSkillObjectBase::CSkillObjectBase;
  bool IsBarrierSkill() const override { return true; }

 private:
  bool Step(int32_t frameIndex) override;
  float CreateBarrier(CCreature& owner);  // tells half its length
  void CreateBarrierEnd(CCreature& owner, float radius);

  bool m_isCreateBarrier = false;
};

// Makes the objects of a use, by the skill's row and the steps of its show, and enters them into the map. Answers the
// one that the skill's info keeps, or null.
std::shared_ptr<CSkillObjectBase> CreateSkillObject(const SkillCast& cast);

}  // namespace MavoGame
