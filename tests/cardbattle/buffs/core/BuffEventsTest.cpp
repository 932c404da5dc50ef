/*
 * Raises battle events through BSMBuffUtil and reads from a shared log which buffs heard them and
 * in what order. HearingBuff writes one word per hook followed by its buff id, so an expected log
 * such as "attack2" names both the event and the listener. A callback that runs at each entry lets
 * a test add or remove buffs while an event is still on its way. Log and callback are static and
 * have to be reset for each test.
 */
#include "cardbattle/buffs/BuffBattle.h"

namespace {

constexpr int32_t kHearing = EnumBSMBuffType::SpeedUpSkill, kDeaf = EnumBSMBuffType::SlowDownSkill;

// Writes down which buff hears which event. `on_hearing` runs at each.
struct HearingBuff : Buff {
  // Static because the buffs are made by the factory, where a test has no way to hand them a log
  // of its own.
  static inline std::vector<std::string> log;
  static inline std::function<void(HearingBuff&)> on_hearing;
  void Hear(const char* event) {
    // Written before the callback runs, so a buff that removes itself is still on record.
    log.push_back(event + std::to_string(buff_id));
    if (on_hearing) on_hearing(*this);
  }
  void OnAttack(const BuffEvent&) override { Hear("attack"); }
  void OnAttackSpecial(EnumBSMAttackEffect, LogicCharacter*, LogicCharacter*, RPGBattleSkill*) override {
    Hear("outcome");
  }
  void OnCriticalStrike(const BuffEvent&) override { Hear("critical"); }
  void OnTeammateCastSkill(LogicCharacter*, RPGBattleSkill*) override { Hear("teammate"); }
  // Units other than the dying one hear of a death too, so the holder is compared to tell the two
  // apart.
  void OnDead(const BuffEvent& event) override { Hear(event.dead_character == target_card ? "own death" : "death"); }
  void OnHPChange(const BuffEvent& event) override { Hear(*event.change_hp < 0 ? "loss" : "gain"); }
  void OnKillEnemy(const BuffEvent&) override { Hear("kill"); }
  void OnAutoBattleChange(bool) override { Hear("auto"); }
};

struct Events : BuffBattle {
  Events() {
    HearingBuff::log.clear();
    HearingBuff::on_hearing = nullptr;
  }
  // The callbacks capture locals of the test body, which are gone by now, while the battle is only
  // torn down after this.
  ~Events() override { HearingBuff::on_hearing = nullptr; }
  // Buff 1 on the left, 2 on the right.
  void GiveBoth() {
    Give(Effect(kHearing), 0, Left());
    Give(Effect(kHearing), 0, Right());
  }
  TestKind<HearingBuff> hearing{{kHearing}};
  TestKind<Buff> deaf{{kDeaf}};
  const std::vector<std::string>& log = HearingBuff::log;
  using Log = std::vector<std::string>;
};

}  // namespace

TEST_F(Events, EachEventReachesTheSidesInItsOwnOrder) {
  GiveBoth();
  LogicCharacter *attacker = Left(), *target = Right();
  BSMBuffUtil::HandleBuffOnAttackSpeical(EnumBSMAttackEffect::Critical, attacker, target, skill);
  BSMBuffUtil::HandleBuffOnAttack({.attacker = attacker, .target = target});
  BSMBuffUtil::HandleBuffOnCriticalStrike(attacker, target);
  // Buff 1 sits on the attacker and buff 2 on the target. Outcome and attack reach the target
  // first, a critical strike the attacker first.
  EXPECT_EQ(log, (Log{"outcome2", "outcome1", "attack2", "attack1", "critical1", "critical2"}));
}

TEST_F(Events, TheDyingUnitsBuffsHearOfItsDeathButNotOfItsLastSkill) {
  GiveBoth();
  Give(Effect(kHearing), 0, Left(1));
  Left()->DecreaseHP(1000000, Right(), EnumRPGBattleHudType::PhysicalDamage);
  // Buff 3 is on a teammate of the dying unit, buff 2 on the other side. The last skill is cast
  // when the dying unit's buffs are already cleared, so buff 3 alone hears it.
  EXPECT_EQ(log, (Log{"loss1", "loss3", "loss2", "own death1", "death3", "death2", "teammate3"}));
  EXPECT_TRUE(BuffIds(Left()).empty());
}

TEST_F(Events, OnlyTheCastersSideHearsOfItsCasts) {
  GiveBoth();
  Give(Effect(kHearing), 0, Left(1));
  BSMBuffUtil::HandleBuffOnTeammateCastSkill(Left(1), skill);
  // The caster's own buff 3 hears the cast as well, not just those of its teammates.
  EXPECT_EQ(log, (Log{"teammate1", "teammate3"}));
}

TEST_F(Events, TheSwitchToAutoBattleReachesTheDeadOfTheLeftSideOnly) {
  GiveBoth();
  // Only the flag is set. A real death would clear the buffs and leave nothing to hear the event.
  for (LogicCharacter* unit : {Left(), Right()}) unit->m_card->is_dead = true;
  BSMBuffUtil::HandleBuffOnAutoBattleChange(true, battle.get());
  EXPECT_EQ(log, Log{"auto1"});
}

// Who is added or goes while the event is on its way depends on the walk.
TEST_F(Events, WalksDifferInWhatTheyMakeOfChanges) {
  // Declared out here because `add` gives the same effect again, and each fill makes a new one.
  BSMEffect* effect = nullptr;
  const auto fill = [&] {
    HearingBuff::log.clear();
    HearingBuff::on_hearing = nullptr;
    Prepare();
    effect = Effect(kHearing);
    effect->is_accumulation_with_same_skill = true;
    for (int i = 0; i < 3; ++i) Give(effect);
  };
  const auto heard = [this](auto raise) {
    raise();
    std::string ids;
    // The last character is the id, which holds as long as ids stay below 10. Each fill prepares a
    // new battle, so they start at 1 again.
    for (const std::string& line : log) ids += line.back();
    return ids;
  };
  // Left(1) carries no buffs, so the log shows the holder's alone.
  const auto fixed = [this] { BSMBuffUtil::HandleBuffOnAttack({.attacker = holder, .target = Left(1)}); };
  const auto live = [this] { BSMBuffUtil::HandleAttackerBuffOnKillEnemy(holder, skill); };
  const auto copy = [this] { BSMBuffUtil::HandleBuffOnCriticalStrike(holder, Left(1)); };

  const auto add = [&](HearingBuff& buff) {
    if (buff.buff_id == 1) Give(effect);
  };
  const auto remove = [&](HearingBuff& buff) {
    if (buff.buff_id == 1) BSMBuffUtil::RemoveBuff(&buff, holder);
  };
  // The callback is set after the fill. The fixed walk keeps to the count it began with and misses
  // buff 4, the live one reaches it, and the copy does not know it.
  fill(), HearingBuff::on_hearing = add;
  EXPECT_EQ(heard(fixed), "123");
  fill(), HearingBuff::on_hearing = add;
  EXPECT_EQ(heard(live), "1234");
  fill(), HearingBuff::on_hearing = add;
  EXPECT_EQ(heard(copy), "123");
  fill(), HearingBuff::on_hearing = remove;
  // Once buff 1 is gone, buff 2 moves into its place and the walk goes on at the second place,
  // which now holds buff 3. Buff 2 is passed over. The copy still hears all three.
  EXPECT_EQ(heard(fixed), "13");
  fill(), HearingBuff::on_hearing = remove;
  EXPECT_EQ(heard(copy), "123");
}

TEST_F(Events, ABuffHearsWhatItsClassOverrides) {
  static_assert(Buffs::HooksOf<Buff>() == 0);
  // The mask holds a bit for each hook the class overrides, so a plain Buff has none.
  const uint32_t hooks = Give(kHearing, 0)->hooks;
  EXPECT_TRUE(hooks & Buffs::BitOf(BuffHook::OnDead));
  EXPECT_FALSE(hooks & Buffs::BitOf(BuffHook::OnRevive));
  EXPECT_EQ(Give(kDeaf, 0)->hooks, 0u);
}
