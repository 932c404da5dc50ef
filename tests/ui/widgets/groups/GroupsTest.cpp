/*
 * Checks the group widgets from outside: a test builds a node tree from markup, drives it through
 * C++ calls, Lua scripts or simulated touches, and compares active children, places, sizes, logged
 * errors and traced callbacks. Lists and grids collect items first and build them on UpdateView,
 * so the checks follow that call. The widgets stand below one window, whose UseGameObjectActive
 * flag decides how tabs are hidden. Reading the trace empties it, so a later check sees just what
 * happened since.
 */
#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/Image.h"
#include "engine/controls/Toggle.h"
#include "engine/text/Text.h"
#include "engine/values/Format.h"
#include "ui/widgets/WidgetWorld.h"
#include "ui/widgets/groups/MVUIButtonGroup.h"
#include "ui/widgets/groups/MVUIGrid.h"
#include "ui/widgets/groups/MVUIList.h"
#include "ui/widgets/groups/MVUIReward.h"
#include "ui/widgets/groups/MVUISlider.h"
#include "ui/widgets/groups/MVUITabGroup.h"
#include "ui/widgets/layout/MVUILayout.h"
#include "ui/widgets/layout/MVUIUtils.h"
#include "ui/widgets/pointer/MVUIEvent.h"
#include "ui/widgets/status/MVUIStatusTrans.h"
#include "ui/widgets/windows/ViewBase.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

class WidgetGroups : public WidgetWorld {
 protected:
  // Also publishes the widget to Lua as the global "widget". A second call in one test rebinds
  // that name, so later scripts reach the newer widget.
  template <class Widget>
  Widget* Make(const std::string& text) {
    Widget* widget = Build(text, window)->template Get<Widget>();
    world.SetGlobal("widget", widget);
    return widget;
  }
  // Joins name and x in child order, so one comparison covers count, order and place. It doesn't
  // filter by activity, as ActiveChildren does.
  static Texts Lefts(const Node* parent) {
    Texts places;
    for (const Node* child : parent->Children())
      places.push_back(child->Name() + " " + Engine::Value(PlaceOf(child).x).Text());
    return places;
  }

  // The name shows up in the list's error message, and the tab tests get their ViewBase from this
  // node. The button text below begins inside a node's tag and closes that node itself, so a
  // caller writes just the start of the tag with the name.
  Node* window = Build("<Node name='w_uiwindow' size='1334 750'><MVUIWindow/><ViewBaseLua/></Node>");
  // A button whose child "on" is active only while it is selected.
  const std::string statusButton = R"(size='50 40'><Image/><MVUIEvent/><MVUILayout m_align='Auto'/>
    <Node name='on' size='46 4'><MVUIStatusTrans maskActive='true'><keyList><Item value='_'/><Item value='!'/></keyList>
    <indexList><Item value='0'/><Item value='1'/></indexList><statusList><Item/><Item active='false'/></statusList>
    </MVUIStatusTrans></Node></Node>)";
};

// Follows one list through three updates, to show which items an update consumes, which ones
// RestoreItem brings back and which nodes are reused.
TEST_F(WidgetGroups, ASimpleListRebuildsFromItsPendingItemsAndShrinks) {
  const auto* list =
      Make<MVUIList>(R"(<Node name='list'><MVUIList objectPanel='panel' autoShrinkWidth='true' originWidth='300'/>
    <Node name='panel' size='300 1'><MVUILayout m_autoHeight='true'/>
    <Node name='star' size='100.1 20'><MVUILayout m_align='Auto'/></Node>
    <Node name='bar' size='298.5 10'><MVUILayout m_align='Auto'/></Node></Node></Node>)");
  // The function renames a node from its data and index, so the names reveal both. The counts 1,
  // 2, 1 give the items indices 0 to 3: the unknown type still uses up 1 and 2, which is why the
  // second star is 3.
  world.Run(
      R"(id = widget:AddSetItemFunc(function(node, data, index) node.name = "[" .. data .. index .. "]" .. node.name end)
    widget:AddItemsByIndex({"star", "none", "star"}, {1, 2, 1}, id) widget:UpdateView())");
  EXPECT_THAT(ActiveChildren(list->objectPanel), ElementsAre("[00]star", "[33]star"));
  // Two stars make 200.2, which is rounded up to 201, and the list shrinks from its 300 to that.
  EXPECT_THAT(SizeOf(&list->GetNode()), IsAt(201, 20));
  // One message, although two items of the unknown type were asked for.
  EXPECT_THAT(TakeErrors(),
              ElementsAre("[MVUIList] itemPool not contain none, viewName is w_uiwindow, itemPrefix is "));

  // RestoreItem queues the former items again behind the new bar, with their old data but shifted
  // indices: data 0 gets index 1 and data 3 gets index 4. The star that the bar's callback adds in
  // the middle of the update must wait for the next one.
  world.Run(
      "widget:AddItems('bar', {'x'}, function() widget:AddItemsByIndexOneType('star', 1, id) end) widget:RestoreItem() "
      "widget:UpdateView()");
  EXPECT_THAT(ActiveChildren(list->objectPanel), ElementsAre("bar", "[01]star", "[34]star"));
  // The bar fills the first row and the stars wrap below it: 10 + 20 = 30 high, with the width
  // back at 300.
  EXPECT_THAT(SizeOf(&list->GetNode()), IsAt(300, 30));
  // Nothing was restored this time, so just the star queued by the callback is left. Its name has
  // one prefix, which shows that a reused node gets its plain name back first.
  world.Run("widget:UpdateView()");
  EXPECT_THAT(ActiveChildren(list->objectPanel), ElementsAre("[00]star"));
  // The two templates plus one bar and two stars. Items out of use stay below the panel, inactive,
  // so three updates needed no more than three nodes.
  EXPECT_EQ(list->objectPanel->ChildCount(), 2 + 3);
}

// With tabs moved instead of deactivated, the current place of a hidden tab says nothing about
// where it belongs. The home place has to travel with the copy.
TEST_F(WidgetGroups, ACopiedTabGroupKnowsWhereItsHiddenTabsBelong) {
  window->Get<ViewBase>()->UseGameObjectActive = true;  // hidden tabs are moved off the screen
  auto* group = Make<MVUITabGroup>(R"(<Node name='tabs' size='100 40'><MVUITabGroup/>
    <Node name='a' size='9 9' place='-30 0'/><Node name='b' size='9 9' place='30 0'/></Node>)");
  group->AddAllChildAsTab();
  group->Active("b");
  // Copied while "a" is away, so the copy starts with "a" far to the left.
  Node* copy = Engine::Instantiate(group->GetNode(), window);
  EXPECT_LT(PlaceOf(copy->Find("a")).x, -1000);
  // The copy gets no AddAllChildAsTab call of its own: its tabs and their home places come from
  // the original.
  copy->Get<MVUITabGroup>()->Active("a");
  EXPECT_THAT(PlaceOf(copy->Find("a")), IsAt(-30, 0));
}

TEST_F(WidgetGroups, ASimpleListThatIsItsOwnPanelLinesItsItemsUp) {
  auto* list = Make<MVUIList>(R"(<Node name='list' size='300 20'><MVUIList/><MVUILayout/>
    <Node name='star' size='100 20'><MVUILayout m_align='Auto'/></Node></Node>)");
  // Panel and list are one node here, so the item template is a direct child of the list.
  list->objectPanel = &list->GetNode();
  std::vector<const Engine::Node*> stars;
  list->AddItems("star", {1, 2}, [&](Engine::Node* star, Engine::Value, int32_t) { stars.push_back(star); });
  list->UpdateView();
  // The distance is the width of one star, so the items stand side by side without a gap. The at()
  // calls throw if the callback didn't run twice.
  EXPECT_EQ(stars.at(1)->LocalPosition().x - stars.at(0)->LocalPosition().x, 100);
  // The markup leaves this flag off; the list turns it on, and layout passes then leave the
  // children to the list.
  EXPECT_TRUE(list->GetNode().Get<MVUILayout>()->ignoreChild);
}

// Ten texts in three columns give four rows. The style '1:5' makes the first of them a fifth of
// the width, 500 / 5 = 100, and the other two share the remaining 400.
TEST_F(WidgetGroups, AGridSharesItsWidthAndFitsItsRows) {
  auto* grid = Make<MVUIGrid>(R"(<Node name='grid' size='500 9'><MVUIGrid m_col_style='1:5' objPanel='grid_root/rows'/>
    <Node name='grid_root'><Node name='rows' size='500 1'><MVUILayout m_autoHeight='true'/></Node><Node name='item_pool'>
      <Node name='grid_list_item'><MVUILayout m_align='Auto'/>
        <Node name='row_bg_status'><Node name='header_bg'/><Node name='highlight_bg'/><Node name='normal_bg'/><Node name='dark_bg'/></Node>
        <Node name='cell_content'><Node name='cell_item_content' size='0 0'/><Node name='cell_line_content' size='0 0'/></Node></Node>
      <Node name='row_line_item' size='1 2'><MVUILayout m_align='Auto'/></Node><Node name='cell_item'><MVUILayout/></Node>
      <Node name='cell_line' size='2 1'><Image/></Node><Node name='text' size='10 10'><Text/></Node></Node></Node></Node>)");
  // The callback's index counts from 0, so index 4 is the middle cell of the second row, the one
  // that gets the taller text. The last argument of UpdateView picks row 3, also from 0, for the
  // highlight.
  const auto fill = [&] {
    world.Run(R"(widget:AddItemsByIndexOneType("text", 10, widget:AddSetItemFunc(function(node, index)
        node.size = Engine.Vector2(10, index == 4 and 31 or 10) end))
      widget:UpdateView(3, 3))");
  };
  fill();
  // Counted between two equal fills: the second has to reuse rows, cells, lines and texts without
  // creating a node.
  const int nodes = World::NodeCount();
  fill();
  EXPECT_EQ(World::NodeCount(), nodes);
  // Rows and row lines alternate below the panel, so child 2 is the second row.
  Node *panel = grid->objPanel, *second = panel->Child(2);
  // These are centres. The columns reach from -250 to -150, 50 and 250, so their middles are -200,
  // -50 and 150, and the cell lines stand on the two inner borders.
  EXPECT_THAT(Lefts(second->Find("cell_content/cell_item_content")),
              ElementsAre("[0]cell_item -200", "[1]cell_item -50", "[2]cell_item 150"));
  EXPECT_THAT(Lefts(second->Find("cell_content/cell_line_content")), ElementsAre("cell_line -150", "cell_line 50"));
  // The line is stretched from its height of 1 to that of the row, which the tall text has made
  // 32.
  EXPECT_THAT(SizeOf(second->Find("cell_content/cell_line_content/cell_line")), IsAt(2, 32));
  // The text is widened to its column less 20, 200 - 20 = 180, and keeps its own height.
  EXPECT_THAT(SizeOf(second->Find("cell_content/cell_item_content/[1]cell_item/text")), IsAt(180, 31));
  EXPECT_THAT(SizeOf(panel), IsAt(500, 26 * 3 + 32 + 2 * 4));
  Texts backgrounds;
  for (int row = 0; row < 4; ++row)
    backgrounds.push_back(ActiveChildren(panel->Child(row * 2)->Find("row_bg_status")).at(0));
  EXPECT_THAT(backgrounds, ElementsAre("header_bg", "normal_bg", "dark_bg", "highlight_bg"));
  EXPECT_THAT(TakeErrors(), IsEmpty());

  // No columns and a share of zero are both refused with an error, and the eight children of the
  // last good update stay.
  world.Run("widget:UpdateView(0, -1) widget.m_col_style = '1:0' widget:UpdateView(2, -1)");
  EXPECT_EQ(TakeErrors().size(), 2u);
  EXPECT_EQ(panel->ChildCount(), 8);
  // A valid update with no items waiting does empty the panel. Unlike a simple list, the grid
  // takes its rows out of the panel instead of leaving them there inactive.
  world.Run("widget.m_col_style = '1:1' widget:UpdateView(1, -1)");
  EXPECT_EQ(panel->ChildCount(), 0);
}

// The same markup is run with both settings of the window's flag: first hidden tabs are
// deactivated, then they are moved away while staying active.
TEST_F(WidgetGroups, TabsAreHiddenInTheWayOfTheirWindow) {
  const std::string text = R"(<Node name='tabs'><MVUITabGroup/><Node name='a_tab_status' place='5 6'><MVUILayout/>
    <Node name='inner' active='false'/></Node><Node name='b' place='7 8'/></Node>)";
  auto* group = Make<MVUITabGroup>(text);
  group->AddAllChildAsTab();
  Node* a = group->tabList[0];
  // Switches the tab itself and leaves its children alone, so "inner" remains inactive.
  group->ActiveSelf("a_tab_status");
  EXPECT_FALSE(a->Find("inner")->IsActive());
  // An unknown name hides the shown tab, yet the group still reports the last name that it found.
  group->Active("none");
  EXPECT_THAT(ActiveChildren(&group->GetNode()), IsEmpty());
  EXPECT_EQ(group->ActiveTabName(), "a_tab_status");
  // Activates the node together with the inactive tab above it; otherwise "inner" would still be
  // inactive in the hierarchy.
  MVUIUtils::ActiveExistTab(a->Find("inner"));
  EXPECT_TRUE(a->Find("inner")->IsActiveInHierarchy());

  window->Get<ViewBase>()->UseGameObjectActive = true;
  group = Make<MVUITabGroup>(text);
  group->AddAllChildAsTab();
  a = group->tabList[0];
  group->Active("b");
  // The tab stays active, so it has to be marked for layouts to skip; otherwise it would still
  // take up room among its siblings.
  EXPECT_TRUE(a->IsActive() && a->Get<MVUILayout>()->ignoreSelf);
  EXPECT_THAT(a->Position(), IsAt(-100, -100));
  // Works from the tab alone, without its group, and puts it back at the place from the markup.
  Widgets::SetTab(*a);
  EXPECT_THAT(a->LocalPosition(), IsAt(5, 6));
}

TEST_F(WidgetGroups, AlphaTabsFadeOutThenIn) {
  auto* group =
      Make<MVUIAlphaTabGroup>("<Node name='tabs'><MVUIAlphaTabGroup/><Node name='a'/><Node name='b'/></Node>");
  group->AddAllChildAsTab();
  // The markup gives the tabs no CanvasGroup; it is there once the group has taken them in, hence
  // the lookup after AddAllChildAsTab.
  const auto *a = group->tabList[0]->Get<Engine::CanvasGroup>(), *b = group->tabList[1]->Get<Engine::CanvasGroup>();
  group->Active("a", false, {}, {});
  // This fade is replaced before a frame has passed, and its end callback is dropped: "replaced"
  // doesn't appear in the trace.
  group->Active("a", true, {}, Notes("replaced"));
  group->Active("b", true, Notes("show"), Notes("end"));
  // The fades run one after the other. After 16 frames "a" is gone and the show callback has run;
  // 15 frames later "b" is fully visible. In between neither tab takes touches, so a tap can't hit
  // one that is half faded.
  world.Step(16);
  EXPECT_THAT(world.TakeTrace(), ElementsAre("show"));
  EXPECT_EQ(a->Alpha(), 0);
  EXPECT_FALSE(a->takesHits || b->takesHits);
  world.Step(15);
  EXPECT_THAT(world.TakeTrace(), ElementsAre("end"));
  EXPECT_TRUE(b->Alpha() == 1 && b->takesHits && !a->takesHits);
}

TEST_F(WidgetGroups, ATapSelectsAButtonOfTabs) {
  // The text closes its own node. With 80 wide buttons placed 100 apart, a tap on one can't hit
  // the other.
  const std::string looks =
      "size='80 80'><Image/><MVUIEvent/><Node name='selected_tab_status'/><Node name='unselect_tab_status'/></Node>";
  auto* original =
      Make<MVUIButtonGroup>("<Node name='group' active='false'><MVUIButtonGroup/><Node name='a' place='-100 0' " +
                            looks + "<Node name='b' " + looks + "</Node>");
  Node& node = original->GetNode();
  // The buttons are bound while the group is inactive. Activating it then selects the first one
  // without a tap.
  for (Node* child : node.Children()) original->BindTabGroup(*child);
  node.SetActive(true);
  EXPECT_EQ(original->SelectBtn(), "a");
  Tap(node.Find("b"));
  EXPECT_THAT(ActiveChildren(node.Find("a")), ElementsAre("unselect_tab_status"));
  EXPECT_THAT(ActiveChildren(node.Find("b")), ElementsAre("selected_tab_status"));
  // An unknown name is logged and leaves the selection as it was.
  original->SetSelectButton("c");
  EXPECT_EQ(original->SelectBtn(), "b");
  EXPECT_THAT(TakeErrors(), ElementsAre("MVUIButtonGroup: tab c not found!"));
}

TEST_F(WidgetGroups, AStaticGroupIsBuiltOnceAndItsCopiesAnswerTaps) {
  auto* original = Make<MVUIButtonGroup2>(
      "<Node name='group' size='301 40'><MVUIButtonGroup2 expand='true'/><MVUILayout/>"
      "<Node name='plain_tab_group' " +
      statusButton + "<Node name='red_tab_group' " + statusButton + "</Node>");
  // An entry may name its template before a colon, so "red:a" uses red_tab_group. There is no
  // blue_tab_group, so "lost" gets no button and no message, and the prefix doesn't carry over to
  // "c".
  original->SetStaticItem("red:a,b,blue:lost,c");
  // A static group refuses new items. This is the one error logged; the missing template adds
  // none.
  original->SetItem("d");
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("该ButtonGroup为静态")));
  // The copy goes through text, so buttons, selection states and the wiring of taps must all
  // survive being written and read.
  Node* copy = Build(Engine::WriteTemplate(original->GetNode()), window);
  EXPECT_THAT(ActiveChildren(copy), ElementsAre("a_group_btn", "b_group_btn", "c_group_btn"));
  // Each button gets 301 / 3, rounded down to 100. The child "on" grows by the same 50 as its
  // button, from 46 to 96.
  EXPECT_THAT(SizeOf(copy->Find("c_group_btn/on")), IsAt(96, 4));
  Tap(copy->Find("c_group_btn"));
  // The selected name is that of the node, suffix included.
  EXPECT_EQ(copy->Get<MVUIButtonGroup2>()->SelectBtn(), "c_group_btn");
  EXPECT_THAT(ActiveChildren(copy->Find("a_group_btn")), IsEmpty());
  EXPECT_THAT(ActiveChildren(copy->Find("c_group_btn")), ElementsAre("on"));
}

TEST_F(WidgetGroups, ADynamicGroupShowsNothingButItsPresentButtons) {
  auto* group = Make<MVUIButtonGroup2>(
      "<Node name='group' size='300 40'><MVUIButtonGroup2 expand='true'/><MVUILayout/>"
      "<Node name='plain_tab_group' " +
      statusButton + "</Node>");
  // The second call, from Lua, replaces the first set. Two of the three buttons are renamed and
  // shown again, and the third is hidden.
  group->SetItem("a,b,c");
  world.SetGlobal("group", group);
  world.Run("group:SetItem('d,e')");
  Node& node = group->GetNode();
  EXPECT_THAT(ActiveChildren(&node), ElementsAre("d_group_btn", "e_group_btn"));
  // The template and three buttons: the one not needed is kept for later.
  EXPECT_EQ(node.ChildCount(), 4);
  // The width is shared among the two visible buttons: 300 / 2 = 150.
  EXPECT_THAT(SizeOf(node.Find("e_group_btn")), IsAt(150, 40));
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

TEST_F(WidgetGroups, PlainTabsAndToggledComponents) {
  Node* node = Build(R"(<Node name='box'><Toggle/><MVUIToggledComponents><activate><Item value='a'/></activate>
    </MVUIToggledComponents><Node name='a'><Image/></Node><Node name='b'/></Node>)");
  // The toggle starts off, and the component of the listed node is switched, not the node itself.
  EXPECT_FALSE(node->GetBelow<Engine::Image>()->IsEnabled());
  node->Get<Engine::Toggle>()->SetOn(true);
  EXPECT_TRUE(node->GetBelow<Engine::Image>()->IsEnabled());
  world.SetGlobal("box", node);
  // SetTab takes a name as well as a node.
  world.Run("tabs = TabGroup() tabs:AddTab(box:Find('a')) tabs:AddTab(box:Find('b')) tabs:SetTab('b')");
  EXPECT_THAT(ActiveChildren(node), ElementsAre("b"));
  // SetTab(nil) hides the tabs that the group still has. Since "a" has been removed by then, it
  // stays visible.
  world.Run("tabs:SetTab(box:Find('a')) tabs:DelTab(box:Find('a')) tabs:SetTab(nil)");
  EXPECT_THAT(ActiveChildren(node), ElementsAre("a"));
}

TEST_F(WidgetGroups, ASliderFollowsPressesAndDragsAlongItsAxis) {
  // The front ignores touches and the thumb has no image, so presses land on the background. The
  // foreground's 200 reach from -100 to 100 around the centre, and a value is (x + 100) / 200.
  auto* slider = Make<MVUISlider>(R"(<Node name='slider' size='400 40'>
    <MVUISlider background='back' foreground='front' thumb='thumb' foregroundSize='200 20'/>
    <Node name='back'><Image/><MVUIEvent/></Node><Node name='front'><Image takesHits='false'/></Node><Node name='thumb' size='1 1'/></Node>)");
  Node& node = slider->GetNode();
  world.Step();
  slider->SetSubmitCallback(Notes("submit"));
  MVUISlider::SetOnAllChange([](Node* changed) { World::Note(changed->Name()); });
  Press(OnScreen(&node));
  EXPECT_NEAR(slider->Value(), 0.5, 1e-3);
  // Five units would be 0.525, but so short a move isn't a drag yet.
  MoveTo(OnScreen(&node, {5, 9}));
  EXPECT_NEAR(slider->Value(), 0.5, 1e-3);
  // Beyond the end the thumb stops at 100. The 9 units across the axis have no effect.
  MoveTo(OnScreen(&node, {150, 9}));
  Release(OnScreen(&node, {150, 9}));
  EXPECT_THAT(PlaceOf(slider->thumb), IsAt(100, 0));
  // The shared callback gets the node of the changed slider. A superset is enough, since the
  // number of changes along a drag isn't the point.
  EXPECT_THAT(world.TakeTrace(), testing::IsSupersetOf({"slider", "slider", "submit"}));

  // With the mouse, and without a thumb.
  slider->thumb = nullptr;
  world.Step();
  // The mouse gives the same result as a touch: (-50 + 100) / 200 = 0.25.
  Engine::InputControl::MoveMouse(OnScreen(&node, {-50, 0}));
  Engine::InputControl::SetButton(0, true);
  world.Step();
  EXPECT_NEAR(slider->Value(), 0.25, 1e-3);
  // A foreground without length gives nothing to divide by, so the value must stay. The call also
  // has to cope with a null event.
  slider->foregroundSize = {};
  slider->OnSliderDown(nullptr);
  EXPECT_NEAR(slider->Value(), 0.25, 1e-3);
}

TEST_F(WidgetGroups, ASliderSubmitsOnceAndFollowsItsOwnFinger) {
  auto* slider = Make<MVUISlider>(R"(<Node name='slider' size='400 40'>
    <MVUISlider background='back' foreground='front' thumb='thumb' foregroundSize='200 20'/>
    <Node name='back'><Image/><MVUIEvent/></Node><Node name='front'><Image takesHits='false'/></Node>
    <Node name='thumb' size='20 40'><Image/><MVUIEvent/></Node></Node>)");
  world.Step();
  slider->SetValue(0.5f);
  slider->SetSubmitCallback([&] { World::Note("submit " + Engine::Format("{0:0.00}", slider->Value())); });
  // The tap reaches the slider as press, release and click, but may submit just once.
  Tap(slider->thumb);  // which is a click, too
  EXPECT_THAT(world.TakeTrace(), ElementsAre("submit 0.50"));

  // Drives a second finger, one frame per call, while Press, MoveTo and Release drive the first.
  const auto second = [&](Engine::TouchPhase phase, Vector2 position) {
    Engine::InputControl::SetTouch(1, phase, position);
    world.Step();
  };
  const Vector2 middle = OnScreen(slider->thumb);
  Press(middle);
  second(Engine::TouchPhase::Began, {1200, 700});
  second(Engine::TouchPhase::Moved, {1100, 600});
  EXPECT_NEAR(slider->Value(), 0.5, 1e-3);
  // The first finger still leads: (50 + 100) / 200 = 0.75.
  MoveTo(OnScreen(&slider->GetNode(), {50, 2}));
  EXPECT_NEAR(slider->Value(), 0.75, 1e-2);
  // One on the track neither takes the slider nor ends the drag.
  second(Engine::TouchPhase::Ended, {1100, 600});
  world.TakeTrace();
  // Had this touch taken the slider, the value would be (-80 + 100) / 200 = 0.1, and lifting it
  // would have submitted.
  second(Engine::TouchPhase::Began, OnScreen(&slider->GetNode(), {-80, 2}));
  second(Engine::TouchPhase::Ended, OnScreen(&slider->GetNode(), {-80, 2}));
  EXPECT_NEAR(slider->Value(), 0.75, 1e-2);
  EXPECT_THAT(world.TakeTrace(), IsEmpty());
  Release(OnScreen(&slider->GetNode(), {50, 2}));
  world.TakeTrace();

  // Nor does one beside it on the same part, or anywhere else when the first has gone, also in a scroll view.
  for (const bool isInScrollView : {false, true}) {
    SCOPED_TRACE(isInScrollView);
    // The event is set to both scroll modes, and the same rules must hold in each.
    slider->background->GetNode().Get<MVUIEvent>()->compatibleScrollParent = isInScrollView;
    // Both fingers now press the background. The second, at -60, would set 0.2, but the drag goes
    // on with the first.
    Press(OnScreen(&slider->GetNode(), {-80, 2}));
    second(Engine::TouchPhase::Began, OnScreen(&slider->GetNode(), {-60, 2}));
    second(Engine::TouchPhase::Ended, OnScreen(&slider->GetNode(), {-60, 2}));
    EXPECT_THAT(world.TakeTrace(), IsEmpty());
    MoveTo(OnScreen(&slider->GetNode(), {0, 2}));
    EXPECT_NEAR(slider->Value(), 0.5, 1e-2);
    second(Engine::TouchPhase::Began, {1200, 700});
    // Lifting the first finger submits 0.5. The second is still down elsewhere and must not
    // inherit the drag when it moves.
    Release(OnScreen(&slider->GetNode(), {0, 2}));
    second(Engine::TouchPhase::Moved, {1100, 600});
    EXPECT_NEAR(slider->Value(), 0.5, 1e-2);
    EXPECT_THAT(world.TakeTrace(), ElementsAre("submit 0.50"));
    // Lifted so that the next round starts without a finger on the screen.
    second(Engine::TouchPhase::Ended, {1100, 600});
  }
}

TEST_F(WidgetGroups, TheThumbStandsAtTheGrowingEndOfTheForeground) {
  auto* slider =
      Make<MVUISlider>(R"(<Node name='slider'><MVUISlider foreground='front' thumb='thumb' foregroundSize='200 100'/>
    <Node name='front' size='200 100'><Image/></Node><Node name='thumb'/></Node>)");
  slider->SetChangeCallback(Notes("changed"));
  // 1.5 is cut to 1, so the 1.0 after it is no change, and NAN is ignored. The value ends at 0.25
  // after two reports.
  for (const float value : {1.5f, 1.0f, NAN, 0.25f}) slider->SetValue(value);
  EXPECT_THAT(world.TakeTrace(), ElementsAre("changed", "changed"));
  // A quarter of the way from each starting end: -100 + 50 and 100 - 50 along the width, -50 + 25
  // and 50 - 25 along the height.
  const Vector2 places[] = {{-50, 0}, {50, 0}, {0, -25}, {0, 25}};
  for (const Engine::ImageKind kind : {Engine::ImageKind::Filled, Engine::ImageKind::Sliced}) {
    slider->foreground->SetKind(kind);
    // Gives each kind the same full size to start from, whatever the former round left.
    slider->foreground->Rect().SetSize({200, 100});
    for (int direction = 0; direction < 4; ++direction) {
      slider->direction = MVUISlider::Direction(direction);
      // A new direction takes effect through Init.
      slider->Init();
      EXPECT_THAT(PlaceOf(slider->thumb), IsAt(places[direction].x, places[direction].y)) << direction;
    }
  }
}

TEST_F(WidgetGroups, RewardSlotsShareOnePoolOfItems) {
  // The children of this resource are the reward types, found by name. The size of a "bg" child
  // stands for that of the whole item.
  AddResource(
      "UI/Prefab/ugui_reward_root.template",
      "<Node name='r' size='0 0'><Node name='card'><Node name='bg' size='50 100'/></Node><Node name='coin'/></Node>");
  const std::string slot = "<Node name='slot' layer='5' size='200 100'><Image/><MVUIReward/></Node>";
  auto* first = Make<MVUIReward>(slot);
  world.Run("widget:UpdateView('card', function(item) card = item end, function(item) clicked = item end)");
  // The tap hits the slot, and the click callback receives the item in it.
  Tap(&first->GetNode());
  const Engine::Ref<Node> card = first->GetNode().Find("card");
  // The item takes on the slot's layer. Its 50 by 100 background is stretched to 200 by 100, a
  // scale of 4 and 1.
  EXPECT_EQ(world.Run("return clicked == card and card.layer"), "5");
  EXPECT_THAT(card->LocalScale(), IsAt(4, 1));
  // The item must outlive its slot. The reference turns false once its node is destroyed, so it
  // can be tested later.
  Engine::DestroyNow(&first->GetNode());

  auto* second = Make<MVUIReward>(slot);
  second->UpdateView("card", {}, {});
  ASSERT_TRUE(card);
  // The very same node is handed to the next slot.
  EXPECT_EQ(card->Parent(), &second->GetNode());
  second->UpdateView("coin", {}, {});
  // Without a "bg" the coin counts as 100 by 100, which gives 2 and 1. As child 0 it has also
  // replaced the card.
  EXPECT_THAT(second->GetNode().Child(0)->LocalScale(), IsAt(2, 1));
  // The default type isn't in the resource: the error is logged and the slot is left empty.
  second->UseEditorValue();
  EXPECT_EQ(second->GetNode().ChildCount(), 0);
  EXPECT_THAT(TakeErrors(), ElementsAre("MVUIReward: reward type [default_reward] not found"));
  // Ends the life of the pooled items, including the card, which has left its slot.
  MVUIReward::UnInit();
  EXPECT_FALSE(card);
}

}  // namespace
