#pragma once

#include <memory>
#include <vector>

#include "engine/values/Callback.h"
#include "fightgame/sim/stage/Commands.h"
#include "fightgame/view/views/CViewObject.h"

namespace MavoGame {

class CViewCreature;
class TweenCurve;
struct SkillShowStepCsvData;
enum class eSkillShowType;

// One timed event of a cast.
struct SkillStep {
  int32_t index = 0;     // of the flying step
  float fBeginTime = 0;  // seconds after the start
  Engine::Callback<void(int32_t index)> eventEnd;
  bool bEnd = false;  // it has fired

  static void Describe(Engine::TypeInfo<SkillStep>& type);
};

// Shows one cast of a skill by the rows of CsvSkillShowStepCfg: the caster's animation and effect, the effects that fly
// or spread, and the hits. The cast record starts a small timeline of events; the view's entities are the flying
// effects, which the logic's skill objects move by the move data of the same index.
//
// The classes below differ in their Style alone. In the skill editor there is no logic, and bullets fly and hit by
// themselves.
class CViewSkillBase : public CViewObject {
 public:
  using Row = std::shared_ptr<SkillShowStepCsvData>;
  enum class Style { Plain, SingleBullet, MultiBullet, Area, Curve };

  static inline bool m_skillEditer = false;

  explicit CViewSkillBase(eMtType type = eMtType::None) : CViewObject(type) {}

  // For the end of a stage: a cast that was refused, or that made no skill object, has nobody to end its view.
  static void FinishAll();

  void DoCmd(const IFspCmdType& cmd) override;  // dropped while the loading is sped up
  void Init();                                  // looks the cast record's steps up, and starts
  // Starts the caster's animation and the times at which the effects appear.
  void Start();

  // Calls the function of a step when its time has come.
  void AddEvent(std::shared_ptr<SkillStep> step);
  void AddEffectEnt();  // an event for each flying step
  // Calls what is due. The program calls it in each frame.
  void _UpdateEvent(float fTime, float fDTime);
  // Shows the flying effect of that index, from 0, on its way to a position.
  void CreateEffectEnt(int32_t index, Engine::Vector3 tarPos, EntityCallback loaded);
  void RemoveEffectEnt(int32_t index);  // the view is finished with the last one

  using CViewObject::_UpdateMove;
  // Moves the flying effects. The program calls it in each frame.
  void _UpdateMove(float fTime, float fDTime);
  // Halts its projectile where it is.
  void StopMove() override;
  // Where the caster aims.
  void SetSkillDir(Engine::Vector3 dir);
  void SetSkillStart(Engine::Vector3 startPos, Engine::Vector3 dir) override;

  // So many milliseconds, shortened by the cast record's m_accelerateTime, which only scripts set.
  int32_t GetAccelerateTime(int32_t time) const;
  bool IsDynamicEffect() const { return m_mtType == eMtType::MtSkill_MultiBullet; }  // the logic says when they appear
  // Whether the caster is shown as a hero or monster.
  bool IsBattleEntity() const;
  // The entity of the caster; nil when it is gone.
  std::shared_ptr<NewEntity> GetCasterEnt() const;
  // Has the boss's bar show the time of this skill, when its row says so.
  void CheckShowCastProgress() const;

  static void Describe(Engine::TypeInfo<CViewSkillBase>& type);

  std::shared_ptr<CViewCreature> m_casterMt;
  CmdFspSendSkill m_curSkillCmd;
  Row m_casterData, m_hitData, m_flyHitData;
  std::vector<Row> m_flyData;
  eSkillShowType m_showType{};
  float m_curSkillTime = 0;
  bool m_Move = true;              // the flying effects follow their move data
  int32_t m_dynimacEffectNum = 0;  // flying effects that have not been removed
  int32_t m_casterHid = 0;         // of the caster's effect

 protected:
  explicit CViewSkillBase(Style style);

 private:
  struct EditorBullet {
    int32_t index = 0;
    bool hasArrived = false;
  };

  void OnCommand(const IFspCmdType& cmd) override;
  bool OnUpdate(float fTime, float fDTime) override;
  void OnDestroy() override;

  int32_t SkillTableId() const;
  void PlayCasterAnimation() const;
  void AddEventOfStep(const SkillShowStepCsvData& step, int32_t index, Engine::Callback<void(int32_t)> fire);
  void CreateCasterEffect();
  const SkillShowStepCsvData* FlyingStep(int32_t index) const;
  void CreateFlyingEffect(int32_t stepIndex, EntityCallback loaded);
  void CountEffectAsRemoved();
  void StartCurve(Engine::Vector3 target);
  void MoveAlongCurves(float fDTime);
  void MoveEditorBullets(float fDTime);
  void OnHit(const CmdFspHit& hit);
  void HitTargetInEditor();

  Style m_style = Style::Plain;
  std::vector<std::shared_ptr<SkillStep>> m_events;
  std::vector<std::shared_ptr<TweenCurve>> m_LstTweencurve;
  std::vector<EditorBullet> m_flyEnt;
};

// Shows a skill with one projectile.
class CViewSkillSingleBullet final : public CViewSkillBase {
 public:
  CViewSkillSingleBullet() : CViewSkillBase(Style::SingleBullet) {}
  static void Describe(Engine::TypeInfo<CViewSkillSingleBullet>& type);
};

// Shows a skill with several projectiles.
class CViewSkillMultiBullet final : public CViewSkillBase {
 public:
  CViewSkillMultiBullet() : CViewSkillBase(Style::MultiBullet) {}
  static void Describe(Engine::TypeInfo<CViewSkillMultiBullet>& type);
};

// Its effect lies at the aimed position.
class CViewSkillAoe final : public CViewSkillBase {
 public:
  CViewSkillAoe() : CViewSkillBase(Style::Area) {}
  static void Describe(Engine::TypeInfo<CViewSkillAoe>& type);
};

// Its effects go from the caster to their targets at the pace of an arc, on the ground.
class CViewSkillCurve final : public CViewSkillBase {
 public:
  CViewSkillCurve() : CViewSkillBase(Style::Curve) {}
  static void Describe(Engine::TypeInfo<CViewSkillCurve>& type);
};

}  // namespace MavoGame
