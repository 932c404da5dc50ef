/*
 * These tests drive one head through its C++ calls or the script side and read the result back
 * from its nodes. The fixture's constructor loads the panel before a head is made, since the head
 * takes its node from it. Each test then sets a state, lets time pass and compares the nodes. Time
 * reaches a head in two ways: UpdatePos takes seconds for the delayed bar and the chat, while
 * world.Step runs the numbers, fades and loading.
 */
#include "HudTest.h"
#include "engine/animation/Animation.h"
#include "engine/canvas/Image.h"
#include "engine/controls/Slider.h"
#include "engine/motion/Tweens.h"
#include "engine/render/Material.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/text/Text.h"
#include "fightgame/client/entry/StageStatics.h"
#include "fightgame/sim/stage/Commands.h"
#include "fightgame/sim/stage/StageView.h"
#include "fightgame/view/hud/heads/CThingHead.h"
#include "fightgame/view/hud/heads/FightGameConfig.h"
#include "fightgame/view/hud/heads/UIHUD.h"
#include "fightgame/view/panels/LayoutMgr.h"
#include "fightgame/view/widgets/UIAnimationHelp.h"
#include "ui/widgets/pictures/MVIcon.h"

namespace MavoGame {
namespace {

using Engine::Vector3;
using testing::ElementsAre;

class FightHeads : public HudTest {
 protected:
  Engine::Node& Part(std::string_view path = "") { return At(head.GetHeadObjTran(), path); }
  float Bar() { return Part("HP").Get<Engine::Slider>()->Value(); }
  float DelayedBar() { return Part("HP/HPSlider2").Get<Engine::Image>()->FillAmount(); }
  // A number's outer node is at zero scale before it leaves and again when it is done, so the
  // scale tells which ones are in flight. The texts come in child order.
  static std::vector<std::string> Flying(eHUDType type) {
    std::vector<std::string> texts;
    for (const Engine::Node* number : Heads().GetHudTextRoot(static_cast<int32_t>(type))->Children()) {
      if (number->LocalScale().x > 0) texts.push_back(TextOf(*number));
    }
    return texts;
  }

  // Base classes are built first, so the panel is loaded by now. 7 is the id that the tap on the
  // lock button has to select.
  CThingHead head{eShowHeadType::Player_AllShow, 7};
};

// Hiding goes to the panel itself and outlasts the closing, so opening it again must undo it.
TEST_F(FightHeads, HeadsThatAFightHasHiddenAreBackInTheNextOne) {
  Heads().SetPanelActive(false);
  LayoutMgr::Required().CloseAllWidget(eLM_None);
  LayoutMgr::Required().OpenPanel(eLM_PanelHead);
  EXPECT_TRUE(Heads().GetNode().IsActive());
}

// A loss shows on the main bar at once and on the delayed bar only as UpdatePos passes time. A new
// head waits at y -4000 until it is given its first position.
TEST_F(FightHeads, TheDelayedBarDrainsDownAndJumpsUp) {
  EXPECT_LT(Vector3::Distance(Part().Position(), {0, -4000, 0}), 0.01f);
  head.SetHp(40, 100);
  EXPECT_FLOAT_EQ(Bar(), 0.4f);
  head.UpdatePos({1, 2, 3}, 0.6f);
  EXPECT_LT(Vector3::Distance(Part().Position(), {1, 2, 3}), 0.001f);
  // 0.6 seconds take 0.3 off the full bar, so 1 becomes 0.7 on its way to 0.4.
  EXPECT_FLOAT_EQ(DelayedBar(), 0.7f);
  // The position is refused for its NAN, but the 5 seconds still count. They are more than enough,
  // and the bar stops at 0.4 instead of running past it.
  head.UpdatePos({NAN, 0, 0}, 5);
  EXPECT_LT(Vector3::Distance(Part().Position(), {1, 2, 3}), 0.001f);
  EXPECT_FLOAT_EQ(DelayedBar(), 0.4f);
  head.SetHp(60, 100);
  // No time passes here, so a rise from 0.4 to 0.6 can't be a gradual one.
  head.UpdatePos({}, 0);
  EXPECT_FLOAT_EQ(DelayedBar(), 0.6f);
  head.SetHp(100, 100);
  EXPECT_EQ(DelayedBar(), 1);
  // A maximum of zero must give an empty bar. The quotient 0 / 0 would be NAN, which equals
  // nothing and would fail the check.
  head.SetHp(0, 0);
  EXPECT_EQ(Bar(), 0);
}

// While hidden, the head has zero scale and its bar is parked at y -4000. The 10 seconds given to
// it then move neither the delayed bar nor the chat's clock.
TEST_F(FightHeads, AHiddenHeadStandsStillUntilItIsRevived) {
  head.SetHp(40, 100);
  head.ShowChatStr("Help", 3);
  head.SetHeadShow(false);
  head.UpdatePos({1, 2, 3}, 10);
  EXPECT_EQ(Part().LocalScale(), Vector3());
  EXPECT_EQ(Part("HP").LocalPosition(), Vector3(0, -4000, 0));
  EXPECT_EQ(DelayedBar(), 1);

  head.SetHeadShow(true);
  // The chat was given 3 seconds. 2.9 leave it visible and 0.2 more make 3.1, so the 10 hidden
  // seconds were not counted.
  head.UpdatePos({}, 2.9f);
  EXPECT_EQ(Part("HP").LocalPosition(), Vector3());
  EXPECT_EQ(ActiveAmong(Part(), {"HP", "ChatNode(Clone)"}), "HP ChatNode(Clone)");
  EXPECT_EQ(TextOf(Part("ChatNode(Clone)")), "Help");
  head.UpdatePos({}, 0.2f);
  EXPECT_FALSE(Part("ChatNode(Clone)").IsActive());
}

TEST_F(FightHeads, EachTypesBarCanBeHidden) {
  for (const auto type : {eShowHeadType::Player_AllShow, eShowHeadType::Player_FriendShow}) {
    CThingHead fresh(type, 8);
    Engine::Node& bar = At(fresh.GetHeadObjTran(), "HP");
    EXPECT_TRUE(bar.IsActive() && fresh.isShowHp);
    fresh.ShowHp(false);
    EXPECT_FALSE(bar.IsActive());
  }
}

// A head has no node when its type is None, after RemoveHead, or once the panel has been reloaded.
// Scripts may still hold such a head, so each call has to return quietly, and the fixture's
// TearDown catches an exception. The script's `head` is a global of its own, apart from the
// fixture's member.
TEST_F(FightHeads, AHeadWithoutANodeIgnoresEveryCall) {
  const auto callAll = [&] {
    world.Run(R"(head:SetHp(1, 2) head:UpdatePos(Engine.Vector3(1, 1, 1), 1) head:ShowChatStr("a", 1)
                 head:SetHud("1", 4, 0, false) head:SetLockBtn(true) head:SetHeadShow(false) head:SetHeadAlpha(0)
                 head:SetStarList(1, 1) head:SetExclamationPoint(true) head:RemoveHead())");
    world.Step(10);
  };
  const int nodes = World::NodeCount();
  world.Run("head = MavoGame.CThingHead(MavoGame.eShowHeadType.None, 1)");
  callAll();
  world.Run("head = MavoGame.CThingHead(MavoGame.eShowHeadType.Explore_Camp, 1) head:RemoveHead()");
  callAll();
  // The count comes after the steps in callAll and before the reload, so it covers just the heads
  // of the first two cases.
  EXPECT_EQ(World::NodeCount(), nodes);
  LayoutMgr::Required().OnReload();
  world.Run("head = MavoGame.CThingHead(MavoGame.eShowHeadType.Player_AllShow, 1)");
  callAll();
  // The fixture's own head was made before the reload and has lost its node as well.
  head.SetHud("1", eHUDType::ENEMY_ONHIT, 0, false);
  EXPECT_EQ(head.GetHeadObjTran(), nullptr);
}

TEST_F(FightHeads, ATapOnTheOneLockButtonSelectsTheMonster) {
  StartStage();
  head.SetLockBtn(true);
  // Counted with the button already made, so that switching it off and on shows whether a second
  // one is added.
  const int children = Part().ChildCount();
  head.SetLockBtn(false);
  head.SetLockBtn(true);
  EXPECT_EQ(Part().ChildCount(), children);
  // Moves the head from its waiting place to the panel's own position, where a touch can reach the
  // button.
  head.UpdatePos(Heads().GetNode().Position(), 0);
  Tap(Part("LockIcon(Clone)"));
  EXPECT_EQ(CMonsterMgr::GetSelectedMonster(), 7);
}

// The first head is a player's, and both calls pass it over: 999 is missing from the errors below,
// so it was not even looked up. The camp head reports 998, and going back to the earlier icon
// still ends in a sprite.
TEST_F(FightHeads, OnlyACampHeadShowsLevelIconAndStars) {
  head.SetLevel(3, "Lv.3");
  head.SetCampIcon(999);
  head = CThingHead(eShowHeadType::Explore_Camp, 8);
  head.SetLevel(3, "Lv.3");
  head.SetCampIcon(1);
  head.SetCampIcon(998);
  head.RevertCampIcon();
  EXPECT_THAT(Errors(), ElementsAre("贴图id找不到:998"));
  EXPECT_EQ(TextOf(Part("level")), "Lv.3");
  EXPECT_EQ(Part("HP").LocalScale(), Vector3(-1, 1, 1));
  // The sprite isn't there at once, so the test steps until it is.
  StepUntil([&] { return Part("campicon").Get<Engine::SpriteRenderer>()->GetSprite(); });

  head.SetStarList(5, 0);
  // The row is rewritten in place and keeps its five icons: two full ones, one for the 3, and two
  // empty. The -1 that follows changes nothing.
  head.SetStarList(2, 3);
  head.SetStarList(-1, 3);
  std::vector<std::string> stars;
  for (const MVIcon* icon : Part("star_list").GetAllBelow<MVIcon>()) stars.push_back(icon->IconName());
  EXPECT_THAT(stars, ElementsAre("1284-6-0", "1284-6-0", "1284-3-0", "1284-0-0", "1284-0-0"));
}

TEST_F(FightHeads, TheCampsRimLightFadesAfterASecond) {
  auto* skin = world.Make("hero")->Add<Engine::SkinnedMeshRenderer>();
  skin->SetSharedMaterial(Engine::New<Engine::Material>());
  // Reads the renderer's own material, not the shared one it was given.
  const auto rim = [&] { return skin->OwnMaterial()->GetFloat("_SkillStateRimIntensity"); };
  Heads().SetCampEffect(*Heads().Create(eShowHeadType::Explore_Camp), &skin->GetNode(), 1);
  world.Step(40);
  EXPECT_EQ(rim(), 2);
  const Engine::Colour lit = skin->OwnMaterial()->GetColour("_SkillStateRimColor");
  // The light is still at 2 after 40 steps and gone after 70. The colour has to change too, not
  // just the intensity.
  world.Step(30);
  EXPECT_EQ(rim(), 0);
  EXPECT_NE(skin->OwnMaterial()->GetColour("_SkillStateRimColor"), lit);
}

TEST_F(FightHeads, FontSizesFollowTheFirstPairThatApplies) {
  world.Run(R"(
    local function Pair(damage, scale)
      local pair = MavoGame.Damage2ScalePair()
      pair.DamgePercent, pair.FontScale = damage, scale
      return pair
    end
    local config, rule = MavoGame.FightGameConfig.instance, MavoGame.DamgeFontSizeConfig()
    rule.PairList = { Pair(0.1, 1), Pair(0.5, 1.5) }
    config.NormalFontSize, config.CriticalFontSize, config.FontSizeConfigs = 40, 50, { rule })");
  // The first pair whose percentage is not below the damage applies. 0.3 passes over 0.1 and takes
  // 0.5, so 40 * 1.5 gives 60. 0.1 still belongs to the first pair, and 0.8 is beyond both and
  // stays at 40.
  EXPECT_EQ(Heads().GetFontSize(eHUDType::ENEMY_ONHIT, 0.3f, false), 60);
  EXPECT_EQ(Heads().GetFontSize(eHUDType::ENEMY_ONHIT, 0.1f, false), 40);
  EXPECT_EQ(Heads().GetFontSize(eHUDType::ENEMY_ONHIT, 0.8f, false), 40);
  // The flag switches the scaling off. A critical hit starts from 50 and isn't scaled by this
  // rule, or it would be 75.
  EXPECT_EQ(Heads().GetFontSize(eHUDType::ENEMY_ONHIT, 0.3f, true), 40);
  EXPECT_EQ(Heads().GetFontSize(eHUDType::ENEMY_ONCRIT, 0.3f, false), 50);
  EXPECT_EQ(Heads().GetFontSize(eHUDType::HERO_ONHIT, 0.3f, false), 96);
  FightGameConfig::instance->FontSizeConfigs.clear();
  EXPECT_EQ(Heads().GetFontSize(eHUDType::ENEMY_ONHIT, 0.3f, false), 40);
  // Without a configuration the size falls back to 96, the same as for a type that has no size
  // there.
  Engine::DestroyNow(FightGameConfig::instance);
  EXPECT_EQ(Heads().GetFontSize(eHUDType::ENEMY_ONHIT, 0.3f, false), 96);
}

TEST_F(FightHeads, NumbersLeaveOneByOneAndEndWithTheirHead) {
  for (const char* text : {"1", "2", "3"}) head.SetHud(text, eHUDType::ENEMY_ONHIT, 0, false);
  // These three types make no number, so one UIHUD serves the whole test.
  for (const auto type : {eHUDType::ENEMY_DIZZY, eHUDType::NONE, eHUDType::Max}) head.SetHud("no", type, 0, false);
  EXPECT_EQ(Part().GetAllBelow<UIHUD>().size(), 1u);
  head.UpdatePos({1, 2, 9}, 0);
  // Numbers wait in a queue. None has left after 0.06 seconds, and the first is out after 0.12.
  world.Step(1, 0.06);
  EXPECT_THAT(Flying(eHUDType::ENEMY_ONHIT), ElementsAre());
  world.Step(1, 0.06);
  EXPECT_THAT(Flying(eHUDType::ENEMY_ONHIT), ElementsAre("1"));

  head.UpdatePos({5, 2, 9}, 0);
  head.SetHeadShow(false);  // a deadly hit's number is still seen
  world.Step(4, 0.06);
  EXPECT_THAT(Flying(eHUDType::ENEMY_ONHIT), ElementsAre("1", "2", "3"));
  // The first number left while the head was at x 1, and it stays there though the head has moved
  // to 5.
  EXPECT_NEAR(Heads().GetHudTextRoot(4)->Child(0)->Position().x, 1, 0.001);

  head.RemoveHead();
  world.Step(3);
  EXPECT_EQ(Heads().GetHudTextRoot(4)->ChildCount(), 0);
  // A tween that outlived the head would go on moving a destroyed node.
  EXPECT_THAT(Engine::Tweens::Live(), testing::IsEmpty());
}

TEST_F(FightHeads, ANumberGrowsOnItsArc) {
  head.SetHud("+5", eHUDType::FIGHT_ADDBLOOD, 0, false);
  EXPECT_EQ(Part("hud_1").LocalPosition(), Vector3(50, -50, 0));
  Engine::Node& item = *world.Make("item");
  // Called directly to see a single point of the arc. At 0.2 the number is 16 to the left, a fifth
  // of the 80 that bounds the landing below.
  Part("hud_1").Get<UIHUD>()->OnItemMove(item, 0.2f);
  EXPECT_EQ(item.LocalPosition(), Vector3(-16, 60, -20));
  EXPECT_EQ(item.LocalScale(), Vector3(0.75f, 0.75f, 0.75f));
  world.Step(60);
  const Engine::Node& landed = At(Heads().GetHudTextRoot(1)->Child(0), "item");
  EXPECT_EQ(landed.LocalPosition().y, -100);
  EXPECT_LE(std::abs(landed.LocalPosition().x), 80);
  EXPECT_EQ(landed.LocalScale(), Vector3::One);
  // The inner item keeps its full scale after landing. It is the outer node that shrinks to zero,
  // and Flying looks at that one.
  EXPECT_THAT(Flying(eHUDType::FIGHT_ADDBLOOD), ElementsAre());
}

TEST_F(FightHeads, ANumberWithAClipEndsWithThatClip) {
  auto* clip = Engine::New<Engine::AnimationClip>();
  clip->SetName("rise");
  clip->length = 0.2f;
  // The clip goes into the panel's own node before the first SetHud, so that the number made from
  // it carries the clip.
  Engine::Node& movingPart = At(&Heads().GetNode(), "panel/dynamic/hud_9/item/item");
  movingPart.Add<Engine::Animation>()->AddClip(clip);
  movingPart.Add<UIAnimationHelp>()->m_animaList = {{"rise"}};
  head.SetHud("XP", eHUDType::HERO_EXP, 0, false);
  world.Step(10);
  EXPECT_THAT(Flying(eHUDType::HERO_EXP), ElementsAre("XP"));
  // No tween may run beside the clip, or both would move the same node.
  EXPECT_THAT(Engine::Tweens::Live(), testing::IsEmpty());
  world.Step(10);
  EXPECT_THAT(Flying(eHUDType::HERO_EXP), ElementsAre());
}

TEST_F(FightHeads, TenThousandNumbersNeedNoMoreNodesThanAHundred) {
  const auto emit = [&](int count) {
    for (int number = 0; number < count; ++number) {
      head.SetHud("12", eHUDType::ENEMY_ONHIT, 0, false);
      world.Step(1, 0.11);
    }
    return World::NodeCount();
  };
  // The first hundred numbers fill the stock of nodes. The 9900 after them must reuse it, so the
  // count has to be equal, not just close.
  const int nodes = emit(100);
  EXPECT_EQ(emit(9900), nodes);
}

}  // namespace
}  // namespace MavoGame
