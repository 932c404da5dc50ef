// The game's impact logics; CImpactLogic::Kind says what each does.

#include "fightgame/sim/creatures/CPlayer.h"
#include "fightgame/sim/skills/CImpact.h"
#include "fightgame/sim/stage/FightStage.h"

namespace MavoGame {
namespace {

// An instant one acts on its activation, a lasting one at each interval instead.
class RepeatingImpact : public CImpactLogic {
 public:
  void onActive(CImpact& impact, CCreature& me) const override {
    if (!impact.IsOvertimed()) OnIntervalOver(impact, me);
  }
};

// The damage is kept in the impact's own parameter 0. Combat writes it there through SetDamageNew,
// and OnIntervalOver reads it back, so this object holds nothing and can serve many impacts at
// once.
class DamageImpact : public RepeatingImpact {
 public:
  int32_t getLogicId() const override { return kDamage; }
  bool IsDamagesImpact() const override { return true; }
  int32_t GetDamageNew(const CImpact& impact) const override { return impact.GetOwnParamByIndex(0); }
  void SetDamageNew(CImpact& impact, int32_t damage) const override { impact.SetOwnParamByIndex(0, damage); }

  // Looks the caster up again at each application, while the damage stays the one stored at the
  // start.
  void OnIntervalOver(CImpact& impact, CCreature& me) const override {
    me.OnDamage(GetDamageNew(impact), CImpactMgr::getCaster(me, impact), impact.IsCriticalHit(), impact.m_skillId,
                &impact, false);
  }
};

class HealImpact : public RepeatingImpact {
 public:
  int32_t getLogicId() const override { return kHeal; }

  // Unlike damage, healing is worked out anew at each application, so a lasting one follows
  // changes in the caster's attack and ends its effect when the caster can no longer be found.
  // Attack 200 with a factor of 150 heals 300. The 64-bit factor keeps the product from
  // overflowing before the division, which truncates.
  void OnIntervalOver(CImpact& impact, CCreature& me) const override {
    CCreature* caster = CImpactMgr::getCaster(me, impact);
    const SkillDataCsvInfo* data = me.Stage().Tables().SkillData(impact.m_skillDataId);
    if (!caster || !data) return;
    const int64_t factor = data->GetCureFactorBySkillLv(caster->GetSkillLvBySkillId(impact.m_skillId));
    me.HealthIncrement(static_cast<int32_t>(caster->GetPropNum(CREATURE_PROPID_RUNE_ATTACK) * factor / 100), caster);
  }
};

// Parameter 0 names the property and parameter 1 is the amount added.
class PropertyImpact : public CImpactLogic {
 public:
  int32_t getLogicId() const override { return kProperty; }
  void onActive(CImpact& impact, CCreature& me) const override {
    me.AddPropNum(impact.GetImpactParam(0), impact.GetImpactParam(1));
  }
  // Takes the same amount off again rather than restoring an old value, so overlapping impacts may
  // end in either order: with +10 and +5 active, the end of the first leaves +5.
  void onFadeOut(CImpact& impact, CCreature& me) const override {
    me.AddPropNum(impact.GetImpactParam(0), -impact.GetImpactParam(1));
  }
};

class StateImpact : public CImpactLogic {
 public:
  int32_t getLogicId() const override { return kState; }

  void onActive(CImpact& impact, CCreature& me) const override {
    me.SetState(impact.GetImpactParam(0), true);
    // A stun that ends with a stun has faded before its state was set.
    if (impact.IsFadeOut()) onFadeOut(impact, me);
  }

  // The state stays while another impact holds it.
  void onFadeOut(CImpact& impact, CCreature& me) const override {
    // Another holder must be a state impact with the same state that has not faded. With two stuns
    // on a creature, the end of the first leaves it stunned until the second ends.
    const int32_t state = impact.GetImpactParam(0);
    const auto holdsIt = [&](const CImpact& other) {
      return !other.IsFadeOut() && other.GetLogicId() == kState && other.GetImpactParam(0) == state;
    };
    if (!FindFirst(&me.ImpactGetImpactList(), holdsIt)) me.SetState(state, false);
  }
};

class ReloadImpact : public CImpactLogic {
 public:
  int32_t getLogicId() const override { return kReload; }
  // A lasting one is the time that the reload takes.
  void onActive(CImpact& impact, CCreature& me) const override {
    if (!impact.IsOvertimed()) onFadeOut(impact, me);
  }
  void onFadeOut(CImpact&, CCreature& me) const override {
    // The check guards the cast: on a creature that is not a player the impact does nothing.
    if (me.IsPlayer()) static_cast<CPlayer&>(me).OnReloadFinish();
  }
};

}  // namespace

void CLogicMgr::RegisterImpactLogics() {
  registerLogic(std::make_unique<DamageImpact>());
  registerLogic(std::make_unique<HealImpact>());
  registerLogic(std::make_unique<PropertyImpact>());
  registerLogic(std::make_unique<StateImpact>());
  registerLogic(std::make_unique<ReloadImpact>());
}

}  // namespace MavoGame
