// The operations that hand a script's call on to a widget, each through a script and with the real widget.
#include "engine/canvas/Image.h"
#include "engine/controls/ScrollRectangle.h"
#include "engine/media/SkeletonAnimation.h"
#include "engine/render/RenderTexture.h"
#include "engine/render/Sprite.h"
#include "engine/text/Text.h"
#include "ui/legacy/handles/PointerHandles.h"
#include "ui/widgets/WidgetWorld.h"
#include "ui/widgets/effects/Outline8.h"
#include "ui/widgets/groups/MVUIButtonGroup.h"
#include "ui/widgets/groups/MVUITabGroup.h"
#include "ui/widgets/pictures/MVIcon.h"
#include "ui/widgets/scroll/MVUIScrollView.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

// Each test builds one window from markup with Open, runs scripts against it, and then checks the
// real widgets, the trace that `note` fills, or the logged errors.
class FacadeForwarders : public WidgetWorld {
 protected:
  // Scripts know the window as `w`, and write to the trace with `note`.
  Node* Open(const std::string& children) {
    Node* window = Build("<Node name='Test_uiwindow' size='600 400'><MVUIWindow/>" + children + "</Node>");
    world.SetGlobal("w", window);
    world.Scripts().SetGlobal("note", Engine::Conversion<Engine::Callback<void(std::string)>>::To(&World::Note));
    world.Step();
    // Only the first top-level node of `children` is returned; a test that gives several reaches
    // the others by their path from `w`.
    return window->Child(0);
  }
};

TEST_F(FacadeForwarders, EffectsAreLoadedByNameAndClearedWithoutOne) {
  AddResource(ResMgr::GetEffectPath("ui/fire") + ".template", "<Node name='fire'/>");
  Node* slot = Open("<Node name='slot'><MVUIEffect/></Node>");
  world.Run("MVUINew.SetEffect('ui/fire', w, 'slot', function(effect) note(effect.name) end)");
  EXPECT_THAT(world.TakeTrace(), ElementsAre("fire"));
  // A nil name empties the slot and does not call the callback, which would have left `cleared` in
  // the trace.
  world.Run("MVUINew.SetEffect(nil, w, 'slot', function() note('cleared') end)");
  world.Step();
  EXPECT_THAT(ActiveChildren(slot), IsEmpty());
  EXPECT_THAT(world.TakeTrace(), IsEmpty());
}

TEST_F(FacadeForwarders, AnIconComesBeforeTheImageOfItsNode) {
  GameWorld::UseResourcesOfGame();
  Node* icon = Open("<Node name='icon'><Image/><MVIcon/></Node><Node name='image'><Image/></Node>");
  world.Run("MVUINew.SetImg('icon_gem', w, 'icon')");
  world.Step(3);
  const auto* image = icon->Get<Engine::Image>();
  ASSERT_TRUE(image->GetSprite());
  EXPECT_EQ(image->GetSprite()->Name(), "icon_gem");
  world.Run("MVUINew.SetIcon(nil, w, 'icon')");
  EXPECT_EQ(image->GetSprite(), MVUIManager::noneSprite());

  // Errors logged up to here are dropped, so the check judges only the next script. Its first call
  // names no sprite that exists; its second has no path and therefore aims at the window itself.
  TakeErrors();
  world.Run("MVUINew.SetImg('none', w, 'image') MVUINew.SetImg('none', w)");
  EXPECT_THAT(TakeErrors(), testing::IsSupersetOf({HasSubstr("Error: cannot load sprite: none"),
                                                   HasSubstr("inExist!! transName = Test_uiwindow")}));
}

TEST_F(FacadeForwarders, AnAnimatedTabCallsBackOnlyWhenItIsAnimated) {
  Node* tabs = Open("<Node name='tabs'><Node name='a'/><Node name='b'/></Node>");
  tabs->Add<MVUIAlphaTabGroup>()->AddAllChildAsTab();
  const std::string callbacks = ", function() note('show') end, function() note('end') end)";
  world.Run("MVUINew.SetAnimTab(0, w, 'tabs/a'" + callbacks);
  // Eight frames of 0.25 make two seconds, time enough for an animation to call back if the flag 0
  // had started one.
  world.Step(8, 0.25);
  EXPECT_THAT(world.TakeTrace(), IsEmpty());
  world.Run("MVUINew.SetAnimTab(1, w, 'tabs/b'" + callbacks);
  world.Step(8, 0.25);
  EXPECT_THAT(world.TakeTrace(), ElementsAre("show", "end"));
  EXPECT_EQ(world.Run("return MVUINew.GetTabActiveName(w, 'tabs')"), "b");
}

TEST_F(FacadeForwarders, AButtonIsSelectedInTheGroupOfItsParent) {
  const std::string looks = "<MVUITabGroup/><Node name='selected_tab_status'/><Node name='unselect_tab_status'/>";
  Node* row = Open("<Node name='row'><Node name='a'>" + looks + "</Node><Node name='b'>" + looks + "</Node></Node>");
  auto* group = row->Add<MVUIButtonGroup>();
  // The buttons are bound to the group by hand. SetBtn is later given the path of a button, row/b,
  // and must find this group one node above it.
  for (Node* button : row->Children()) group->BindTabGroup(*button);
  world.Run("MVUINew.SetBtn(w, 'row/b')");
  EXPECT_EQ(group->SelectBtn(), "b");
}

TEST_F(FacadeForwarders, TextsAreTypedOutlinedAndMeasured) {
  Node* label = Open(R"(<Node name='t' size='100 30'><Text fontSize='20' text='one two three four five six'/>
                          <MVTypewriterEffect/><Node name='hidden' active='false'><Text/><Outline8/></Node></Node>)");
  const std::string shown = " return MVUINew.GetText(w, 't')";
  EXPECT_EQ(world.Run("MVUINew.FinishTypeWriterEffect(w, 't')" + shown), "one two three four five six");
  // At font size 20 the text is wider than its 100 units, so it wraps to more than two lines,
  // while its preferred width is measured without wrapping and exceeds 100.
  EXPECT_EQ(world.Run(R"(
    local line = MVUINew.CalculateMinTextHeight(MVUINew.GetComponent('Text', w, 't'))
    return MVUINew.CalculateLabelHeight(w, 't') > 2 * line and MVUINew.GetUGUITextPreferredSize(w, 't').x > 100)"),
            "True");
  // A reset starts the typing over, so fewer than 3 of the 27 characters count as text.
  EXPECT_EQ(world.Run("MVUINew.ResetTypeWriterEffect(w, 't') return MVUINew.GetTextLength(w, 't') < 3"), "True");

  // No path is given, so the search starts at the window and must reach the outline two levels
  // down, on a node that is inactive.
  world.Run("MVUINew.SetUGUITextOutline8Enable(0, w)");
  EXPECT_FALSE(label->Find("hidden")->Get<Outline8>()->IsEnabled());
}

TEST_F(FacadeForwarders, DragsArePassedToTheScrollViewAbove) {
  Node* list = Open(R"(<Node name='list' size='200 200'><MVUIScrollView viewport='list/port' content='list/port/rows'/>
                         <Node name='port' size='200 200'><Node name='rows' size='200 900'>
                           <Node name='row' size='200 50'><Image/><OnUIEventHandle/></Node></Node></Node></Node>)");
  // The row has an event handler of its own, so SetPassScrollEvent has to hand its drags on to the
  // scroll view. Both flags of the drag effect are off, which is why the rows must stay put after
  // the release.
  world.Run(R"(
    MVUINew.SetScrollView2Size(w, 'list', 200, 300)
    MVUINew.SetScrollView2DragEffect(w, 'list', false, 0)
    MVUINew.SetPassScrollEvent(w, 'list/port/rows/row'))");
  EXPECT_THAT(SizeOf(list->Find("port")), IsAt(200, 300));

  const Node* rows = list->Find("port/rows");
  const Vector2 start = OnScreen(rows->Child(0));
  const float before = PlaceOf(rows).y;
  Press(start);
  // The pointer moves 90 units in three steps, and the rows, 900 high in a view of 300, have room
  // to follow. The check asks for more than 40 of them, not the whole way.
  for (const float y : {30.0f, 60.0f, 90.0f}) MoveTo(start + Vector2(0, y));
  Release(start + Vector2(0, 90));
  const float released = PlaceOf(rows).y;
  EXPECT_GT(released, before + 40);
  world.Step(10);
  EXPECT_EQ(PlaceOf(rows).y, released) << "it has no momentum";
}

TEST_F(FacadeForwarders, SkeletonListenersAddUp) {
  AddResource("hero.skeleton", R"(<SkeletonData>
    <animations><item name="wave" length="2"/><item name="bow" length="0.5"/></animations></SkeletonData>)");
  auto* skeleton = Open("<Node name='hero'/>")->Add<Engine::SkeletonAnimation>();
  skeleton->skeleton = Engine::Resources::Load<Engine::SkeletonData>("hero");
  world.Run(R"(
    MVUINew.SetSkeletonAnimationByAnimationName('wave', 1, w, 'hero', note)
    MVUINew.SetSkeletonAnimationByAnimationName('bow', 0, w, 'hero', note))");
  world.Step(8, 0.25);
  // The longer wave comes first, so the trace follows the order in which the listeners were added
  // and not the lengths of 2 and 0.5 seconds.
  EXPECT_THAT(world.TakeTrace(), ElementsAre("wave", "bow"));
  // A replay is heard by both listeners again, once each: they are neither lost nor added a second
  // time.
  world.Run("MVUINew.ReplayAllEffect(w)");
  world.Step(8, 0.25);
  EXPECT_THAT(world.TakeTrace(), ElementsAre("wave", "bow"));
}

TEST_F(FacadeForwarders, ScenesAreRenderedIntoImages) {
  Node* picture = Open("<Node name='a' size='1 1'/><Node name='b' size='1 1'/>");
  Node* scene = world.Make("scene");
  world.SetGlobal("scene", scene);
  world.Run("MVUINew.RenderSceneToImage(scene, w:Find('a'))");
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("RenderSceneToImage Error: cant find camera")));

  const auto* camera = world.Make("eye", scene)->Add<Engine::Camera>();
  world.Run("MVUINew.RenderSceneToImage(scene, w:Find('a'))");
  ASSERT_TRUE(camera->Target());
  // The markup gives the node no RawImage, so the call has added one, and it shows the very
  // texture that the camera draws into.
  EXPECT_EQ(picture->Get<Engine::RawImage>()->GetTexture(), camera->Target());
  EXPECT_EQ(
      world.Run("return MVUINew.GetCameraLayer(MVUINew.RenderSceneToImageAtLayer(scene, w:Find('b'), 19, 1).node)"),
      "19");
}

}  // namespace
