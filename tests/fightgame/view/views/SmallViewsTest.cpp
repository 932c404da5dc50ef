/*
 * Covers the small views: coins that drop and fly to a target, an object that flies to a node, the
 * marked area and the scene. The coin tests share Drop(), which takes a show up to the point where
 * its coins lie on the ground, and ExpectNothingLeft(), which checks that a finished show leaves
 * no coins, tweens or view. The scene tests work mostly through scripts, as the game's own scripts
 * would.
 */
#include "ViewWorld.h"
#include "engine/motion/Tweens.h"
#include "engine/render/SceneSettings.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/scene/Scene.h"
#include "fightgame/view/views/CViewDropCoins.h"
#include "framework/runtime/entities/BattleEntity.h"

namespace MavoGame {
namespace {

using testing::IsEmpty;
using testing::SizeIs;

class CoinShow : public ViewTest {
 protected:
  static constexpr int32_t kCoin = 150001;

  // Until all coins lie on the ground.
  std::shared_ptr<CViewDropCoins> Drop(std::shared_ptr<NewEntity> target) {
    // The source is passed by reference and the target as shared ownership, which may be null for
    // a show without a target.
    const auto show = Views().Create<CViewDropCoins>();
    show->Init(*source, std::move(target));
    EXPECT_THAT(EntitiesOf(kSparks).at(0)->GetPos(), IsAt(2, 1.1f, 2));
    FinishLoads();
    // After 0.75 s there are no coins yet, and after 1.5 s there are three or four. They lie
    // within 0.6 of the source, and the extra 0.001 allows for rounding.
    world.Step(3, 0.25);
    EXPECT_THAT(EntitiesOf(kCoin), IsEmpty());
    world.Step(3, 0.25);
    FinishLoads();
    EXPECT_THAT(EntitiesOf(kCoin).size(), testing::AnyOf(3u, 4u));
    for (const NewEntity* coin : EntitiesOf(kCoin))
      EXPECT_LE(Engine::Vector3::Distance(coin->GetPos(), {2, 0, 2}), 0.601f);
    return show;
  }
  void ExpectNothingLeft() {
    EXPECT_THAT(EntitiesOf(kCoin), IsEmpty());
    EXPECT_THAT(Engine::Tweens::Live(), IsEmpty());
    // The two views left are the source and the hero.
    EXPECT_THAT(Views().GetList(), SizeIs(2));
  }

  const std::shared_ptr<CViewCreature> source = Creature({2, 0, 2}), hero = Creature({10, 0, 2});
};

TEST_F(CoinShow, CoinsFlyToTheirTargetWithOneEffect) {
  const auto show = Drop(hero->GetEnt());
  world.Step(6, 0.25);
  // Coins lie at x 2.6 at most, so a value above 3 shows that they have left for the hero at x 10.
  EXPECT_GT(EntitiesOf(kCoin).at(0)->GetPos().x, 3) << "a flight is stepped in the frame that makes it";
  StepUntil([&] { return show->IsDestroyed(); });
  // The sparks of the drop are over by now. The one left belongs to the arrival, however many
  // coins flew.
  EXPECT_THAT(EntitiesOf(kSparks), SizeIs(1));
  ExpectNothingLeft();
}

TEST_F(CoinShow, EndsWithoutTheEffectWhenTheTargetGoes) {
  Drop(hero->GetEnt());
  world.Step(6, 0.25);
  // Takes away the entity the coins fly to, while the hero's view stays in the list.
  hero->RemoveEnt(0);
  world.Step(2);
  EXPECT_THAT(EntitiesOf(kSparks), IsEmpty());
  ExpectNothingLeft();
}

TEST_F(CoinShow, WithoutATargetItWaitsToBeDestroyed) {
  const auto show = Drop(nullptr);
  world.Step(40, 0.25);
  // Even after 10 s each coin still has its one tween, so the show has not ended by itself.
  EXPECT_EQ(Engine::Tweens::Live().size(), EntitiesOf(kCoin).size());
  show->Destroy();
  world.Step();
  ExpectNothingLeft();
}

using SceneViews = ViewTest;

TEST_F(SceneViews, AFlightEndsOnArrivalOrWithItsTarget) {
  world.SetGlobal("mover", world.Make("mover"));
  world.SetGlobal("target", world.Make("target"));
  world.Run(R"(function Fly(speed)
                 views:Create("MavoGame.CViewMoveToTarget"):Init(mover, target, V(0, 3, 0), speed, 0, function() n = n + 1 end)
               end
               n = 0 Fly(1000))");
  // At speed 1000 one frame is enough to arrive. The mover stops at the offset (0, 3, 0) from the
  // target, which stands at the origin.
  world.Step();
  EXPECT_THAT(Engine::Scene::Find("mover")->Position(), IsAt(0, 3, 0));
  world.Run("Fly(1000)");
  // The target goes before the second flight is stepped. That view ends without its callback, so n
  // stays 1.
  Engine::DestroyNow(Engine::Scene::Find("target"));
  world.Step();
  EXPECT_EQ(world.Run("return n"), "1");
  EXPECT_THAT(Views().GetList(), IsEmpty());
}

TEST_F(SceneViews, AnAreaCoversItsRectangle) {
  world.Run("views:Create('MavoGame.CViewSceneArea'):Create(10, 5, 3, true)");
  FinishLoads();
  const Engine::Node& area = *EntitiesOf(200001).at(0)->m_object;
  // The area of 5 by 3 starts at the origin, so its centre is (2.5, 1.5). The sprite measures 10
  // by 6 and is scaled by 0.5, which gives the same 5 by 3.
  EXPECT_THAT(area.Position(), IsAt(2.5f, 0.01f, 1.5f));
  EXPECT_THAT(area.LocalScale(), IsAt(0.5f, 0.5f, 0.5f));
  EXPECT_EQ(area.Get<Engine::SpriteRenderer>()->Size(), Engine::Vector2(10, 6));
  EXPECT_EQ(area.Get<Engine::SpriteRenderer>()->colour, Engine::Colour(1, 0, 0, 0.6f));
}

TEST_F(SceneViews, ScriptsReachTheSceneOfTheStage) {
  world.Run("Fight.PlaySolo()");
  StepUntil(
      [&] { return world.Evaluate("return MavoGame.GameServerManager.Instance.Context.isBeignControl") == true; });
  world.Run(R"(scene = MavoGame.CMapMgr.Get():GetSceneMt()
               scene:SetScenePos(V(0, -2, 0)) scene:InitSceneFog("#ff0000", 3, 9))");
  EXPECT_THAT(EntitiesOf(211001).at(0)->GetPos(), IsAt(0, -2, 0));
  EXPECT_EQ(Engine::SceneSettings::current.fogColour, Engine::Colour::Red);

  // The global still holds the view of the first stage when the second has begun, and destroying
  // it must not take the new scene along.
  world.Run("Fight.PlaySolo() scene:Destroy()");
  world.Step(5);
  EXPECT_THAT(EntitiesOf(211001), SizeIs(1)) << "the old view leaves the next stage's scene alone";
}

}  // namespace
}  // namespace MavoGame
