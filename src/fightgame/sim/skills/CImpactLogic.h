#pragma once

#include <cstdint>

namespace MavoGame {

class CCreature;
class CImpact;

// What an impact does, by the LogicId of its row. A logic has no state; `me` is the creature that holds the impact.
class CImpactLogic {
 public:
  enum Kind : int32_t {
    kDamage = 1,    // by the combat formula, computed when the impact is made
    kHeal = 2,      // the caster's attack × the skill's cure factor / 100
    kProperty = 3,  // adds parameter 1 to the property of parameter 0; a lasting one takes it back
    kState = 4,     // sets the state of parameter 0 until it fades
    kReload = 5     // fills a hero's magazine
  };

  virtual ~CImpactLogic() = default;
  virtual int32_t getLogicId() const { return -1; }

  virtual bool initFromData(CImpact& /*impact*/) const { return true; }
  virtual void onActive(CImpact& /*impact*/, CCreature& /*me*/) const {}
  virtual void OnIntervalOver(CImpact& /*impact*/, CCreature& /*me*/) const {}
  virtual void onFadeOut(CImpact& /*impact*/, CCreature& /*me*/) const {}
  virtual bool specialHeartbeatCheck(CImpact& /*impact*/, CCreature& /*me*/) const { return true; }  // false fades it
  // Its holder takes damage, or deals it.
  virtual void onDamage(CImpact& /*impact*/, CCreature& /*me*/, CCreature* /*attacker*/, int32_t& /*damage*/,
                        int32_t /*skillId*/, CImpact* /*damageImpact*/) const {}
  virtual void onDamageTarget(CImpact& /*impact*/, CCreature& /*me*/, CCreature* /*target*/, int32_t& /*damage*/,
                              int32_t /*skillId*/) const {}

  virtual bool IsDamagesImpact() const { return false; }
  virtual int32_t GetDamageNew(const CImpact& /*impact*/) const { return 0; }
  virtual void SetDamageNew(CImpact& /*impact*/, int32_t /*damage*/) const {}

  // Once in each frame: the intervals and the time of a lasting impact.
  void EnterFrame(CImpact& impact, CCreature& me) const;
  // Makes a lasting impact longer by that many percent.
  static void refixContinuanceByRate(CImpact& impact, int32_t rate);

 private:
  void IntervalCalc(CImpact& impact, CCreature& me) const;
  static void ContinuanceCalc(CImpact& impact, CCreature& me);
};

}  // namespace MavoGame
