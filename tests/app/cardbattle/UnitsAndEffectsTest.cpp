#include "app/cardbattle/BattleGame.h"
#include "cardbattle/sim/BSMBuffBase.h"
#include "cardbattle/sim/data/SkillShow.h"
#include "cardbattle/view/effects/ParabolaMove.h"
#include "cardbattle/view/effects/RPGBattleAttackDisplayerMgr.h"
#include "cardbattle/view/effects/RpgBattleEffectPool.h"
#include "cardbattle/view/sound/RPGBattleMusicManager.h"
#include "cardbattle/view/unit/RPGBattleHudTextCtl.h"
#include "engine/animation/Animator.h"
#include "engine/media/AudioSource.h"
#include "engine/scene/Scene.h"
#include "ui/widgets/bars/MVUIProgressBar.h"

namespace {

// A duel that is set up, and in which nobody acts.
struct StandingBattle : BattleGame {
  StandingBattle() {
    Prepare(Read("duel"));
    world.Step();
    spark.id = "spark";
    spark.fileName = "sample/fx_hit";
    spark.duration = 20000;
  }

  void Wait(double seconds) { world.Step(static_cast<int>(std::lround(seconds * 100)), 0.01); }
  static void Hurt(int32_t hp) { Hero().DecreaseHP(hp, &Hero(), EnumRPGBattleHudType::PhysicalDamage); }
  static float Fill(const char* bar) {
    return Engine::Scene::Find("health_root")->Find(bar)->Get<MVUIProgressBar>()->Value();
  }

  RPGBattleEffectInfo spark;
};

TEST_F(StandingBattle, TheBackBarCatchesUpAndTheBarFades) {
  Hurt(300);
  EXPECT_FLOAT_EQ(Fill("hp_progress_bar"), 0.7f);
  Wait(0.2);
  Hurt(100);
  EXPECT_FLOAT_EQ(Fill("hp_progress_bar"), 0.6f);
  Wait(0.28);
  EXPECT_FLOAT_EQ(Fill("bg_progress_bar"), 1);
  Wait(0.12);
  EXPECT_NEAR(Fill("bg_progress_bar"), 0.8f, 0.05);
  Wait(0.12);
  EXPECT_FLOAT_EQ(Fill("bg_progress_bar"), 0.6f);
  Wait(1.7);
  EXPECT_TRUE(Engine::Scene::Find("health_root"));
  Wait(0.05);
  EXPECT_FALSE(Engine::Scene::Find("health_root"));
}

TEST_F(StandingBattle, TextsKeepToTheCapOfTheirLayerAndStandStillInAPause) {
  for (int i = 0; i < 5; ++i) Hurt(1);
  const RPGBattleHudTextCtl& texts = *View().texts.DamageHUDText();
  Send("pause_game");
  Wait(1.5);
  EXPECT_EQ(texts.CountOnLayer(1), 3);
  Send("restart_game");
  Wait(1.5);
  EXPECT_EQ(texts.CountOnLayer(1), 0);
}

TEST_F(StandingBattle, ASharedIconStaysUntilItsLastBuffGoes) {
  BSMBuffBase buff;
  buff.show_icon = true;
  buff.buff_icon_list = {1};
  for (int i = 0; i < 2; ++i) View().buffs.AddShowIconBuff(buff);
  View().buffs.RemoveShowIconBuff(buff);
  EXPECT_TRUE(Engine::Scene::Find("bg_img"));
  View().buffs.RemoveShowIconBuff(buff);
  EXPECT_FALSE(Engine::Scene::Find("bg_img"));
}

TEST_F(StandingBattle, StatesAreNamedForTheFormAndAPauseHoldsTheAnimator) {
  Hero().m_card->m_deform = "b";
  EXPECT_EQ(View().body.GetAnimationName("idle"), "idle_b");
  Hero().m_card->round_buff_impact.m_form = 2;
  EXPECT_EQ(View().body.GetAnimationName("idle"), "idle2");
  Send("pause_game");
  world.Step(2);
  EXPECT_EQ(View().body.GetAnimatorSpeed(), 0);
}

TEST_F(StandingBattle, ALateReturnLeavesTheNextHolderAlone) {
  RPGBattleAttackDisplayer cast(Hero());
  const CardView::HeldEffect first = cast.PlayEffectOnCharacter(&Hero(), &spark, false);
  const CardBattleEntity* entity = first.Get();
  Wait(0.5);
  ASSERT_TRUE(first.GetNode());
  cast.DestroyAllEffects();
  Wait(0.5);
  const CardView::HeldEffect second = cast.PlayEffectOnCharacter(&Hero(), &spark, false);
  EXPECT_EQ(second.Get(), entity);
  first.SetShow(false);
  Wait(2.05);
  EXPECT_TRUE(second.GetNode() && second.GetNode()->IsActive());
  Wait(0.1);
  EXPECT_FALSE(second);
  EXPECT_EQ(RpgBattleEffectPool::GetReuseId(*entity), 2);
}

TEST_F(StandingBattle, ThePoolHandsOutNoEffectThatDiedWithItsParent) {
  Engine::Node* parent = world.Make("parent");
  const CardView::HeldEffect first = RpgBattleEffectPool::LoadEffect("Other/FX_hit", *parent);
  StepUntil([&] { return first.GetNode(); });
  first.Return();
  Engine::DestroyNow(parent);
  const CardView::HeldEffect second = RPGBattleAttackDisplayerMgr::PlayEffectOnWorld({1, 2, 3}, &spark);
  StepUntil([&] { return second.GetNode(); });
  EXPECT_EQ(second.GetNode()->Position(), Engine::Vector3(1, 2, 3));
  Release();
  EXPECT_FALSE(second);
}

TEST_F(StandingBattle, ANormalAttackCutsOffItsLastSoundAndAStopAllOfTheUnit) {
  const int before = World::CountOf<Engine::AudioSource>();
  for (const int32_t skill : {0, 0, 1, 1}) RPGBattleMusicManager::Play("rpg_battle_skill/hit", false, 1, 7, skill);
  EXPECT_EQ(World::CountOf<Engine::AudioSource>(), before + 3);
  RPGBattleMusicManager::StopCurCharacterMusicSource(7);
  EXPECT_EQ(World::CountOf<Engine::AudioSource>(), before);

  RPGBattleCard card(&Battle());
  card.type_id = 2001;
  RPGBattleMusicManager::PlayBattleSound(BattleSound::SkillHit, card, 0);
  StepUntil([&] { return World::CountOf<Engine::AudioSource>() == before + 1; }, 0.01);
  StepUntil([&] { return World::CountOf<Engine::AudioSource>() == before; });
}

TEST(ParabolaPath, RisesForHalfItsTimeAndEndsAtOnceWithoutGravity) {
  EXPECT_EQ(ParabolaPath({}, {4, 0, 0}, 2, 16).GetPosition(1), Engine::Vector3(2, 16, 0));
  EXPECT_NEAR(ParabolaPath({}, {0, -8, 0}, 2, 8).TotalTime(), 2.414, 1e-3);
  EXPECT_EQ(ParabolaPath({}, {4, 0, 0}, 2, 0).Position(), Engine::Vector3(4, 0, 0));
  EXPECT_EQ(ParabolaPath({}, {4, 0, 0}, 0, 5).TotalTime(), 0);
}

}  // namespace
