#pragma once

#include <memory>

#include "engine/values/Dictionary.h"
#include "fightgame/sim/skills/CImpactLogic.h"
#include "fightgame/sim/skills/CSkillDataLogic.h"
#include "fightgame/sim/skills/CSkillLogic.h"

namespace MavoGame {

// The logics that the LogicId columns of the skill, skill-data and impact tables name. It begins with the game's own:
// data logic 0, the skill logics of CSkillLogic::eCSkillLogicType and the impact logics of CImpactLogic::Kind.
// None of those draws a number.
class CLogicMgr {
 public:
  CLogicMgr();

  // Each replaces an earlier one of its id; not while a frame runs.
  void registerLogic(std::unique_ptr<CSkillLogic> logic) { Register(m_dicSkillLogics, std::move(logic)); }
  void registerLogic(std::unique_ptr<CSkillDataLogic> logic) { Register(m_dicSkillDataLogics, std::move(logic)); }
  void registerLogic(std::unique_ptr<CImpactLogic> logic) { Register(m_dicimpactLogics, std::move(logic)); }

  // Null for -1 and for an id without one.
  const CSkillLogic* GetSkillLogic(int32_t logicId) const { return Find(m_dicSkillLogics, logicId); }
  const CSkillDataLogic* GetSkillDataLogic(int32_t logicId) const { return Find(m_dicSkillDataLogics, logicId); }
  const CImpactLogic* getImpactLogic(int32_t logicId) const { return Find(m_dicimpactLogics, logicId); }

 private:
  template <class Logic>
  using Logics = Engine::Dictionary<int32_t, std::unique_ptr<Logic>>;

  template <class Logic>
  static void Register(Logics<Logic>& logics, std::unique_ptr<Logic> logic) {
    const int32_t logicId = logic->getLogicId();
    if (logicId != -1) logics.Set(logicId, std::move(logic));
  }
  template <class Logic>
  static const Logic* Find(const Logics<Logic>& logics, int32_t logicId) {
    const std::unique_ptr<Logic>* logic = logics.Find(logicId);
    return logic ? logic->get() : nullptr;
  }

  void RegisterSkillLogics();   // SkillKinds.cpp
  void RegisterImpactLogics();  // ImpactKinds.cpp

  Logics<CSkillLogic> m_dicSkillLogics;
  Logics<CSkillDataLogic> m_dicSkillDataLogics;
  Logics<CImpactLogic> m_dicimpactLogics;
};

inline CLogicMgr::CLogicMgr() {
  RegisterSkillLogics();
  RegisterImpactLogics();
}

}  // namespace MavoGame
