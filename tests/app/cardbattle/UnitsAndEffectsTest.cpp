/*
 * Checks what the view shows of a battle: health bars, damage texts, buff icons, animators, pooled
 * effects, bullets and sounds. Most tests use a duel that is prepared but not played, so that only
 * the test's own blows and calls change anything and times can be measured in hundredths of a
 * second. The effect tests share one short effect and turn on handles: an effect goes back to a
 * pool and is handed out again, and an old handle must then have no power over it.
 */
#include <algorithm>
#include <cmath>

#include "app/cardbattle/BattleGame.h"
#include "cardbattle/sim/BSMBuffBase.h"
#include "cardbattle/sim/data/SkillShow.h"
#include "cardbattle/view/effects/ParabolaMove.h"
#include "cardbattle/view/effects/RPGBattleAttackDisplayerMgr.h"
#include "cardbattle/view/effects/RPGBattleFlyBulletSpwan.h"
#include "cardbattle/view/effects/RpgBattleEffectPool.h"
#include "cardbattle/view/sound/RPGBattleMusicManager.h"
#include "cardbattle/view/unit/RPGBattleHudTextCtl.h"
#include "engine/animation/Animator.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/Image.h"
#include "engine/media/AudioSource.h"
#include "engine/motion/Tweens.h"
#include "engine/scene/NodeRectangle.h"
#include "engine/scene/Scene.h"
#include "ui/widgets/bars/MVUIProgressBar.h"
#include "ui/widgets/hud/HUDTextRpgBattle.h"

namespace {

// A duel that is set up, and in which nobody acts.
struct StandingBattle : BattleGame {
  StandingBattle() {
    Prepare(Read("duel"));
    world.Step();
    spark.id = "spark";
    spark.fileName = "sample/fx_hit";
    // Comes to about two seconds: one test finds the effect alive after 2.05 seconds and gone
    // after 2.15.
    spark.duration = 20000;
  }

  // Rounded and not cut, because 2.05 * 100 lies just below 205 in doubles and would lose a step.
  void Wait(double seconds) { world.Step(static_cast<int>(std::lround(seconds * 100)), 0.01); }
  void Hurt(int32_t hp) {
    Hero().DecreaseHP(hp, &Hero(), EnumRPGBattleHudType::PhysicalDamage);
    // A step without time lets the view take in the new HP, while fades and delays stay where they
    // are.
    world.Step(1, 0);  // which moves the bars
  }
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
  // The first blow is now 0.48 seconds ago and the back bar has not moved. At 0.6 it is about
  // halfway from 1 to 0.6, that is 0.8, and by 0.72 it has arrived, in one move for both blows.
  Wait(0.28);
  EXPECT_FLOAT_EQ(Fill("bg_progress_bar"), 1);
  Wait(0.12);
  EXPECT_NEAR(Fill("bg_progress_bar"), 0.8f, 0.05);
  Wait(0.12);
  EXPECT_FLOAT_EQ(Fill("bg_progress_bar"), 0.6f);
  Wait(1.7);
  ASSERT_TRUE(Engine::Scene::Find("health_root"));
  EXPECT_LT(Engine::CanvasGroup::AlphaOf(*Engine::Scene::Find("health_root")), 0.2f);
  Wait(0.05);
  EXPECT_FALSE(Engine::Scene::Find("health_root"));
  // A blow after the bar has gone brings it back fully visible, with nothing left of the fade.
  Hurt(1);
  EXPECT_EQ(Engine::CanvasGroup::AlphaOf(*Engine::Scene::Find("health_root")), 1);
}

TEST_F(StandingBattle, TextsKeepToTheCapOfTheirLayerAndStandStillInAPause) {
  for (int i = 0; i < 5; ++i) Hurt(1);
  const RPGBattleHudTextCtl& texts = *View().texts.DamageHUDText();
  Send("pause_game");
  Wait(1.5);
  // Five blows leave a single text on the layer, and 1.5 seconds of pause do not age it. The same
  // time after the pause removes it.
  EXPECT_EQ(texts.CountOnLayer(1), 1);
  Send("restart_game");
  Wait(1.5);
  EXPECT_EQ(texts.CountOnLayer(1), 0);

  // A text that the widget refuses would never give its place back.
  for (auto* widget : texts.GetNode().GetAllBelow<HUDTextRpgBattle>()) widget->SetEnabled(false);
  Hurt(1);
  EXPECT_EQ(texts.CountOnLayer(1), 0);
}

TEST_F(StandingBattle, ASkipEndsThePauseOfTheTexts) {
  Hurt(1);
  const RPGBattleHudTextCtl& texts = *View().texts.DamageHUDText();
  Send("pause_game");
  // No restart_game follows, so the skip alone has to set the texts going again.
  Send("skip_battle");
  Wait(1.5);
  EXPECT_EQ(texts.CountOnLayer(1), 0);
}

TEST_F(BattleGame, TheSamplesBuffShowsItsIconWhileItLasts) {
  Play(Read("armoured"));
  StepUntil([] { return !Hero().m_card->buff_list.empty(); });
  // The picture is loaded after the icon's node is there, so the test waits for the sprite and not
  // just for the node.
  StepUntil([] {
    const Engine::Node* icon = Engine::Scene::Find("bg_img");
    return icon && icon->Get<Engine::Image>()->GetSprite();
  });
  StepUntil([] { return Hero().m_card->buff_list.empty(); });
  // The battle must still be running, or the icon might have gone with the battle and not with its
  // buff.
  EXPECT_FALSE(Battle().m_battle_end || Engine::Scene::Find("bg_img"));
  EXPECT_THAT(Errors(), testing::IsEmpty());
}

TEST_F(StandingBattle, ASharedIconStaysUntilItsLastBuffGoes) {
  BSMBuffBase buff;
  buff.show_icon = true;
  buff.buff_icon_list = {1};
  // The same icon is asked for twice, so it is counted, and the first removal must leave it
  // standing.
  for (int i = 0; i < 2; ++i) View().buffs.AddShowIconBuff(buff);
  View().buffs.RemoveShowIconBuff(buff);
  EXPECT_TRUE(Engine::Scene::Find("bg_img"));
  View().buffs.RemoveShowIconBuff(buff);
  EXPECT_FALSE(Engine::Scene::Find("bg_img"));
}

TEST_F(StandingBattle, ManyIconsRiseAboveTheUnit) {
  BSMBuffBase buff;
  buff.show_icon = true;
  buff.buff_icon_list = {1, 2, 3, 4, 5, 6, 7, 8, 9};  // four in a row
  View().buffs.AddShowIconBuff(buff);
  world.Step(2);
  // The row list is three levels above an icon. Nine icons make rows of four, four and one, and 48
  // is the height of all three.
  const Engine::Node& row = *Engine::Scene::Find("bg_img")->Parent()->Parent()->Parent();
  EXPECT_EQ(row.Name(), "buff_list");
  EXPECT_EQ(row.Rect()->Size().y, 48);
}

TEST_F(StandingBattle, StatesAreNamedForTheForm) {
  Hero().m_card->m_deform = "b";
  EXPECT_EQ(View().body.GetAnimationName("idle"), "idle_b");
  // The deform "b" is still set, so this also shows that the form's number goes before it.
  Hero().m_card->round_buff_impact.m_form = 2;
  EXPECT_EQ(View().body.GetAnimationName("idle"), "idle2");
}

TEST_F(BattleGame, APauseHoldsTheAnimatorsWhateverIsChosenMeanwhile) {
  const auto speeds = [this] {
    // The animators take over a new speed in a step, so two are made before reading.
    world.Step(2);
    std::vector<float> speeds;
    for (const LogicCharacter* unit : Battle().m_cur_left_wave_character) {
      speeds.push_back(CardView::NodeOf(unit)->GetBelow<Engine::Animator>(true)->speed);
    }
    return speeds;
  };
  Play(Read("two_waves"));
  StepUntil([] { return Hero().m_cur_state == EnumCharacterState::Attack; });
  Send("pause_game");
  EXPECT_EQ(speeds(), std::vector<float>(5, 0));
  // Choosing a hero and changing the speed both set animator speeds, and neither may wake them
  // during the pause. The new speed of 20000, twice the normal, shows only after the restart.
  Send("hero_click", "0");
  ASSERT_TRUE(Hero().m_in_focus);
  Send("set_btn_speed_up", R"({"speed_up": 20000, "time_speed": 2})");
  EXPECT_EQ(speeds(), std::vector<float>(5, 0));
  Send("restart_game");
  EXPECT_EQ(Battle().m_time.GetCurTimeScale(), fp::_2);
  EXPECT_EQ(speeds(), (std::vector<float>{2, 1, 1, 1, 1}));  // the others run on the game's time, which stands still
}

// Some buffs write HP themselves, and a thousand blows can fall in a frame.
TEST_F(StandingBattle, BarsFollowTheHPOnceAFrame) {
  int32_t moves = 0;
  // The first blow creates the bar, which must exist before its changes can be counted.
  Hurt(100);
  Engine::Scene::Find("health_root")->Find("hp_progress_bar")->Get<MVUIProgressBar>()->changed.Add([&](float) {
    ++moves;
  });
  const size_t tweens = Engine::Tweens::Live().size();
  for (int i = 0; i < 100; ++i) Hero().DecreaseHP(1, &Hero(), EnumRPGBattleHudType::PhysicalDamage);
  world.Step();
  EXPECT_EQ(moves, 1);
  EXPECT_LT(Engine::Tweens::Live().size(), tweens + 5);

  // Writes the HP without a blow, so the bar can only follow by reading the card: 1800 of 2000 is
  // 0.9.
  Hero().m_card->m_real_max_hp = 2000;
  Hero().m_card->m_real_cur_hp = 1800;
  world.Step();
  EXPECT_FLOAT_EQ(Fill("hp_progress_bar"), 0.9f);
}

TEST_F(StandingBattle, ALateReturnLeavesTheNextHolderAlone) {
  RPGBattleAttackDisplayer cast(Hero());
  const CardView::HeldEffect first = cast.PlayEffectOnCharacter(&Hero(), &spark, false);
  const CardBattleEntity* entity = first.Get();
  Wait(0.5);
  ASSERT_TRUE(first.GetNode());
  // Gives the effect back after half a second, long before its two seconds are over. Its own end
  // then falls into the life of the second holder, which gets the same entity from the pool.
  cast.DestroyAllEffects();
  Wait(0.5);
  const CardView::HeldEffect second = cast.PlayEffectOnCharacter(&Hero(), &spark, false);
  EXPECT_EQ(second.Get(), entity);
  // The old handle must not hide the effect, which now belongs to the second.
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
  // The returned effect still hangs below this parent and dies with it while it lies in the pool.
  // The next order must get a living one.
  Engine::DestroyNow(parent);
  const CardView::HeldEffect second = RPGBattleAttackDisplayerMgr::PlayEffectOnWorld({1, 2, 3}, &spark);
  StepUntil([&] { return second.GetNode(); });
  EXPECT_EQ(second.GetNode()->Position(), Engine::Vector3(1, 2, 3));
  Release();
  EXPECT_FALSE(second);
}

TEST_F(StandingBattle, NothingThatABattleHasOrderedArrivesInTheNext) {
  const CardView::HeldEffect timed = RPGBattleAttackDisplayerMgr::PlayEffectOnWorld({}, &spark);
  StepUntil([&] { return timed.GetNode(); }, 0.01);
  const CardBattleEntity* old = timed.Get();
  // Still loading when the battle is released, while the other effect is shown and waits for its
  // end. Neither may reach the next battle, and 2.5 seconds are enough for both to have shown up.
  const CardView::HeldEffect loading = RpgBattleEffectPool::LoadEffect("fx_shot", *world.Make("parent"));
  ASSERT_FALSE(loading.GetNode());
  Release();
  Prepare(Read("duel"));
  Wait(2.5);
  EXPECT_FALSE(Engine::Scene::Find("ball"));
  const CardView::HeldEffect next = RPGBattleAttackDisplayerMgr::PlayEffectOnWorld({}, &spark);
  EXPECT_NE(next.Get(), old);
  StepUntil([&] { return next.GetNode(); }, 0.01);
}

TEST_F(StandingBattle, TheGuidesHandMovesAndIsLoadedAgainWhenItHasDied) {
  Engine::Node *first = world.Make("first"), *second = world.Make("second");
  CardView::UnitAvatar::LoadWeakGuideHand(*first);
  CardView::UnitAvatar::LoadWeakGuideHand(*second);
  // There is one hand for all: the second call takes it away from the first node. Once it has died
  // with its parent, the next call has to make a new one.
  EXPECT_TRUE(first->ChildCount() == 0 && second->ChildCount() == 1);
  Engine::DestroyNow(second);
  CardView::UnitAvatar::LoadWeakGuideHand(*first);
  EXPECT_EQ(first->ChildCount(), 1);
}

TEST_F(StandingBattle, ASpawnerReusesItsBulletsAndLeavesTheBattlesDiceAlone) {
  Engine::Node* effect = world.Make("volleys");
  // Switched off until the spawner has all its fields, so that it does not start with half of
  // them.
  effect->SetActive(false);
  Engine::Node* bullets = world.Make("bullets", effect);
  auto* spawner = effect->Add<RPGBattleFlyBulletSpwan>();
  world.Make(spawner->bullet_name, bullets)->SetActive(false);
  spawner->bullet_trans_root = bullets;
  spawner->spward_root_list = {effect};
  spawner->IsPlayer = true;
  spawner->start_wait_time = 0;
  const auto seed = Battle().m_random_generator.m_seed;
  effect->SetActive(true);
  world.Step(60, 0.05);
  // Bullets are only for show. A draw from the battle's generator would change the course of the
  // battle, and a replay without a view would come to something else.
  EXPECT_EQ(Battle().m_random_generator.m_seed, seed);
  EXPECT_LE(bullets->ChildCount(), 6);
  const float toEnemy = Battle().m_right_character[0][0]->GetPosition().ToVector3().x;
  // Dividing by the enemy's place makes this hold on either side: above 0.5 the bullet is past
  // half the way.
  EXPECT_TRUE(
      std::ranges::any_of(bullets->Children(), [&](auto* bullet) { return bullet->Position().x / toEnemy > 0.5f; }));
}

TEST_F(StandingBattle, ANormalAttackCutsOffItsLastSoundAndAStopAllOfTheUnit) {
  const int before = World::CountOf<Engine::AudioSource>();
  // Skill 0 is the normal attack, whose second sound replaces the first, while both sounds of
  // skill 1 stay: one and two make three. The 7 names the unit whose sounds are stopped below.
  Lua("for _, skill in ipairs({0, 0, 1, 1}) do RPGBattleMusicManager.Play('rpg_battle_skill/hit', false, 1, 7, skill) "
      "end");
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
  // The height is gravity times the square of the time. One second of rise gives 8, and the fall
  // from there to -8 is 16, which takes the root of 2, so the whole is 2.414.
  EXPECT_NEAR(ParabolaPath({}, {0, -8, 0}, 2, 8).TotalTime(), 2.414, 1e-3);
  EXPECT_EQ(ParabolaPath({}, {4, 0, 0}, 2, 0).Position(), Engine::Vector3(4, 0, 0));
  EXPECT_EQ(ParabolaPath({}, {4, 0, 0}, 0, 5).TotalTime(), 0);
}

}  // namespace
