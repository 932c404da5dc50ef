#include <utility>

#include "base/runtime/Debuger.h"
#include "cardbattle/buffs/calculator/TargetPicks.h"
#include "cardbattle/buffs/core/BSMBuffUtil.h"
#include "cardbattle/buffs/core/BuffRegistry.h"
#include "cardbattle/buffs/timed/TimedBuff.h"
#include "cardbattle/buffs/timed/TimedKinds.h"
#include "cardbattle/sim/data/BattleConfig.h"

namespace {

// A cage that takes its holder out of the fight. It opens when its time is up, when its giver has nobody else left to
// fight, or when the giver dies. The giver first ends its cast, and opens the cage with a move of its own if it lives.
//
// A cage for the giver's only enemy stays empty: the buff is listed and does nothing.
class BSMBuffImprison : public TimedBuff {
 public:
  void OnAdded(const BuffEvent& event) override {
    Buff::OnAdded(event);
    if (SelectableEnemies() <= 1) {
      isIgnore = true;
      BSMBuffUtil::RemoveBuff(this, target_card);
      return;
    }
    target_card->StopByControlled(false);
    BSMBuffImpact& impact = Impact();
    impact.m_forbid_selected = impact.m_imprison = impact.m_cant_move = impact.m_cant_attack = true;
    delayFrame = Buffs::FramesOf(fp(effect_value));
    startFrame = giver_card->m_cur_frame;
    m_hidesBody = !mLogicBattleManager->m_skip_show;
    View().SetBodyShown(target_card, false);
    m_cage = ShowEffect(target_card, "loop");
  }

  void OnFrameUpdate() override {
    Buff::OnFrameUpdate();
    if (IsGiverDead()) {
      is_death = to_be_deleted = true;
    } else if (!isIgnore && !isRelease) {
      const bool is_over = giver_card->m_cur_frame - startFrame >= delayFrame;
      if (is_over || SelectableEnemies() == 0) to_be_deleted = true;
    }
  }
  void OnDead(const BuffEvent& event) override {
    if (IsGiver(event.dead_character) && !isRelease) is_death = to_be_deleted = true;
  }
  void OnRemoved(const BuffEvent& event) override {
    Buff::OnRemoved(event);
    if (!isIgnore && !std::exchange(isRelease, true)) ReleaseEnemy(event.is_challenge_again.value_or(false));
  }

 private:
  bool IsGiverDead() const { return giver_card->m_card->is_dead; }
  size_t SelectableEnemies() const {
    return FilterOutForbidSelectedCharacter(mLogicBattleManager->GetEnemyCampCharacterList(giver_card, false)).size();
  }

  void ReleaseEnemy(bool is_challenge_again) {
    if (IsGiverDead()) return ToRelease();
    AfterCast(giver_card, [this] { ToRelease(); });
    challenge_again_id = mLogicBattleManager->mLogicExcuteBattleEnd.WaitUnitlBattleEnd([this] { challenge_again(); });
    if (is_challenge_again) challenge_again();
  }

  void ToRelease() {
    Debuger::LogError("--------------------------- ToRelease");
    if (!is_death && !IsGiverDead()) giver_card->PlayAnimation("skill03_release");
    const fp delay = RPGBattleConfig::GetAttackConfig().ultimateSkillCharacterImprisonDelay;
    mLogicBattleManager->mLogicFrameTimer->DelayFrame(LogicBattleUtil::TimeToFrame(delay), [this] { Open(); });
  }

  void Open() {
    ShowHolder();
    if (!is_death && !IsGiverDead()) ShowEffect(giver_card, "extra");
    ShowEffect(target_card, "extra2");
    Free();
    Impact().m_imprison = false;
    mLogicBattleManager->mLogicExcuteBattleEnd.RemoveWaitUnitBattleEnd(challenge_again_id);
  }

  // The battle is over: the holder stands free at once.
  void challenge_again() {
    ShowHolder();
    Free();
  }
  void Free() const { Impact().m_forbid_selected = Impact().m_cant_move = Impact().m_cant_attack = false; }
  void ShowHolder() {
    if (std::exchange(m_hidesBody, false)) View().SetBodyShown(target_card, true);
    if (const Shown cage = std::exchange(m_cage, nullptr)) View().ReturnEffect(cage);
  }

  bool isIgnore = false, isRelease = false;
  bool is_death = false;  // the giver's
  int32_t startFrame = 0, delayFrame = 0;
  int32_t challenge_again_id = 0;
  bool m_hidesBody = false;
  Shown m_cage;
};

}  // namespace

void AddImprisonKind(BuffRegistry& kinds) {
  kinds.Add<BSMBuffImprison>(EnumBSMBuffType::Imprison);
}
