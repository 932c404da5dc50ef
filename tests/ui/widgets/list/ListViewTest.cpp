/*
 * Exercises a recycling list view both through its C++ interface and through Lua scripts that know
 * it as `list`. A test usually builds a list with MakeList, queues records with one of the Add
 * calls and applies them with UpdateView. It then scrolls, steps frames or changes records, and
 * compares nodes, places, filled rows and logged errors with fixed numbers. A refresh can hand a
 * node from one row to another, so many tests look at what must follow the row, such as a held
 * press or the focus, and what must not stick to the node. Errors, traces and filled indices are
 * emptied when they are taken, so an expectation sees what happened since the last take.
 */
#include "engine/canvas/CanvasGroup.h"
#include "engine/controls/InputField.h"
#include "ui/widgets/list/ListWorld.h"
#include "ui/widgets/pointer/MVUIButtonScale.h"
#include "ui/widgets/pointer/MVUIEvent.h"

namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

class ListView : public ListWorld {
 protected:
  // Rows whose data and hash are the letters.
  void ShowLetters(const std::string& letters, bool needAnim) {
    MVUIListView::Values data;
    for (const char letter : letters) data.emplace_back(std::string(1, letter));
    // A "-" gives an empty hash, which lets a test mix in a record that cannot be matched with its
    // former self.
    const auto hash = [](Engine::Value letter) { return letter.Text() == "-" ? "" : letter.Text(); };
    const auto name = [](Node* node, Engine::Value letter, int32_t) { node->SetName(AddParam(letter) + "row"); };
    list->AddItems("row", true, data, name, hash);
    // AddItems only queues the records; this call puts them in place of the old ones. The false
    // keeps the scroll position.
    list->UpdateView(false, needAnim);
  }
  std::string States() const {
    std::string states;
    // The numeric value of animState picks the letter, so the string has to follow the order of
    // the enum. A dot is value 0, a row at rest.
    for (const auto& item : list->Items()) states += ".NAMR"[static_cast<int>(item->animState)];
    return states;
  }
};

TEST_F(ListView, NineNodesServeAHundredThousandRows) {
  MakeList();
  world.Run("list:AddItemsByIndexOneType('row', true, 100000, 0) list:UpdateView(true)");
  // The viewport of 600 shows rows 0 to 5, and two more are filled ahead.
  EXPECT_EQ(TakeFilled(), Range(0, 7));
  // The content is not as long as all rows together. It reaches 300 past the end of the viewport
  // and grows with the scroll position: 0 + 600 + 300 here, 2000 + 600 + 300 after the forty steps
  // of 50.
  EXPECT_EQ(list->ContentHeight(), 900);
  for (int frame = 0; frame < 40; ++frame) {
    list->ScrollRelative(0, 50);
    world.Step();
  }
  // Each row that came near was filled once: 2000 of way are 20 rows, and none of the first eight
  // is filled again.
  EXPECT_EQ(TakeFilled(), Range(8, 27));
  EXPECT_EQ(list->ContentHeight(), 2900);
  world.Run("list:PreviewIndex(50000, true, nil)");
  EXPECT_EQ(TakeFilled(), Range(49996, 50004));
  // The middle of row 50000 lies at 5,000,050, and half a viewport less puts it in the centre. The
  // view then cuts through rows 49997 and 50003, and one more row is filled on each side.
  EXPECT_EQ(list->GetScrollPos().y, 4'999'750);
  // The one is the template, which stays a child of the content beside the nine nodes of the rows.
  EXPECT_EQ(list->content->ChildCount(), 1 + 9);
  // Row 50003 starts at 5,000,300, before the view ends at 5,000,350. Row 50004 has a node but
  // starts at 5,000,400, so having a node is not the same as being in view.
  EXPECT_EQ(world.Run("return tostring(list:IsPreviewIndex(50003)) .. tostring(list:IsPreviewIndex(50004))"),
            "truefalse");
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

TEST_F(ListView, ALayoutThatIsSetBeforeTheFirstRefreshKnowsTheViewport) {
  MakeList("direction='Vertical'", "<Node name='cell' size='100 40'/>");
  // The layout manager comes before any items, so it has to learn the width of the viewport by
  // itself. With 300 of width, three cells of 100 fit on a line, and four cells need two lines of
  // 40.
  world.Run(R"(list.layoutManager = ListViewFlowLayout()
    list:AddItemsByIndexOneType('cell', true, 4, 0) list:UpdateView(true))");
  EXPECT_EQ(list->ContentWidth(), 300);
  EXPECT_EQ(list->ContentHeight(), 80);
}

TEST_F(ListView, RowsHaveColumnsMarginsAndPadding) {
  MakeList(
      "direction='Vertical' MaxColumn='3' _verticalRevert='true' AutoShrinkWidth='true' AutoShrinkHeight='true' "
      "AutoScroll='true'",
      "<Node name='cell' size='50 40'><MVUILayout m_margin='2 1'><marginByPercent x='true'/></MVUILayout></Node>"
      "<Node name='wide' size='200 10'/>");
  // The padding is left 5, right 7, top 20 and bottom 30, as the places below show. The rows are
  // stacked from the bottom because the list is vertically reverted.
  world.Run(R"(list.padding = RectVector(5, 7, 20, 30)
    list:AddItemsByIndex({"cell", "wide", "cell"}, {true, false, true}, {4, 1, 1}, 0) list:UpdateView(true))");
  // The margin across is 2 percent of the width of 300, which is 6, so x is 5 + 6 + 25. The margin
  // along is a plain 1, so y is 30 + 1 + 20.
  EXPECT_THAT(PlaceOf(NodeOf(0)), IsAt(36, 51));
  EXPECT_THAT(PlaceOf(NodeOf(3)), IsAt(36, 92));
  // The wide item has no margin. It begins at 61, where cell 3 ends, and at the base of the second
  // line, 71, so its centre is at 61 + 100 and 71 + 5.
  EXPECT_THAT(PlaceOf(NodeOf(4)), IsAt(161, 76));
  // The wide item ends at 261 and a cell needs 56 more, which is over 300. So this one opens a
  // third line although the second has only two of its three columns in use.
  EXPECT_THAT(PlaceOf(NodeOf(5)), IsAt(36, 133));
  // The list shrinks to its content: 261 + 7 across, and three lines of 41 between the paddings of
  // 30 and 20.
  EXPECT_THAT(SizeOf(&list->GetNode()), IsAt(268, 173));
  // AutoScroll turns scrolling off when all rows fit.
  EXPECT_FALSE(list->isVertical);
  // The indices of the cells are 0, 1, 2, 3 and 5. The returned list counts from 0, so entry 4 is
  // the last one.
  EXPECT_EQ(world.Run("local cells = list:GetIdxList('cell') return cells.Count .. ' ' .. cells[4]"), "5 5");

  world.Run("list:RemoveItems({4})");
  // Without the wide item the longest line is three cells of 56 between the paddings of 5 and 7.
  EXPECT_EQ(list->LayoutManager()->MaxWidth(), 180);
}

TEST_F(ListView, ScriptsChangeSingleItems) {
  MakeList();
  const auto names = [&] { return ActiveChildren(list->content); };
  // The extra items appear without an UpdateView. For the last two, which are added by index, the
  // data given to callback 0 is the index itself, hence [3] and [4].
  world.Run(R"(function Name(node, data) node.name = "[" .. tostring(data.id or data) .. "]row" end
    list:AddExtraItems("row", true, {{id = "a"}, {id = "b"}, {id = "c"}}, Name, function() end)
    list:AddExtraItemsByIndex("row", false, 2, 0))");
  EXPECT_THAT(names(), ElementsAre("[a]row", "[b]row", "[c]row", "[3]row", "[4]row"));
  // UpdateItem keeps the callback that the item came with, while UpdateItemByIndex names another
  // one and makes the index the data. ReplaceItems reports that two indices got three records,
  // still replaces item 3 with the first one, and reports 9 as out of range.
  world.Run(
      "list:UpdateItem(0, {id = 'x'}) list:UpdateItemByIndex(1, 0) list:ReplaceItems({3, 9}, 'row', true, {'y', 'z', "
      "'w'}, Name)");
  EXPECT_THAT(names(), ElementsAre("[x]row", "[1]row", "[c]row", "[y]row", "[4]row"));
  // An index that is given twice removes one item, and -1 and 100 are passed over without an
  // error. The last row keeps its data 4 although it now has index 3.
  world.Run("list:RemoveItems({1, 1, -1, 100}) list:ReplaceItemsByIndex({0}, 'row', true, 0) list:UpdateItem(7, 0)");
  EXPECT_THAT(names(), ElementsAre("[0]row", "[c]row", "[y]row", "[4]row"));
  // There are two names but one static flag, so the list reports it and adds just the first kind,
  // five rows. The numbers 2 and 5 place the hashes on the second and the fifth row, and the third
  // hash has no number and is dropped.
  world.Run("list:AddItemsByIndex({'row', 'row'}, {true}, {5, 2}, 0, {'p', 'q', 'r'}, {2, 5}) list:UpdateView(false)");
  Texts hashes;
  for (const auto& item : list->Items()) hashes.push_back(item->hash);
  EXPECT_THAT(hashes, ElementsAre("", "p", "", "", "q"));
  EXPECT_THAT(
      TakeErrors(),
      ElementsAre("Error: idxs and dataList has different size", "Error: index out of range",
                  "Error: MVUIListView.UpdateItem idx out of range",
                  "Error: AddItemsByIndex Length Not Consistent: itemNameList: 2, isStaticSizeList: 1, numList: 2"));
}

TEST_F(ListView, AnItemIsFoundByTheNameThatItsCallbackGives) {
  MakeList();
  world.Run("list:AddItemsByIndexOneType('row', true, 50, 0) list:UpdateView(true)");
  // A name that no row gets returns false and leaves the scroll position alone.
  EXPECT_EQ(world.Run("return list:PreviewTrans('[99]row', true)"), "False");
  EXPECT_EQ(list->GetScrollPos().y, 0);
  // Row 30 is far below the view and has no node yet, so its name can only come from running its
  // callback. The false asks for a movement instead of a jump, and the function runs when it has
  // arrived.
  EXPECT_EQ(world.Run("return list:PreviewTrans('[30]row', false, function() done = true end, Engine.Vector2(0, 20))"),
            "True");
  world.Step(150);
  EXPECT_EQ(world.Run("return done"), "True");
  // The middle of row 30 is at 3050. Less half a viewport that is 2750, and the offset of 20 takes
  // it back to 2730.
  EXPECT_THAT(list->GetScrollPos(), IsAt(0, 2730));
  EXPECT_THAT(PlaceOf(NodeOf(30)), IsAt(150, -3050));
}

TEST_F(ListView, AFastDragLeavesNoGap) {
  MakeList();
  world.Run(
      "list:AddItemsByIndexOneType('row', true, 1000, 0) list:UpdateView(true)"
      "list:SetDragInViewCallback(0, function(isInView) firstInView = isInView end)");
  // Walks over the rows that the viewport touches, from the one at its upper edge down. A failed
  // ASSERT leaves only this lambda; the test itself goes on.
  const auto expectCovered = [&] {
    const float top = list->GetScrollPos().y;
    for (int32_t i = static_cast<int32_t>(top / 100); i * 100 < top + 600; ++i)
      ASSERT_TRUE(list->IsPreviewIndex(i)) << top;
  };
  Vector2 finger = OnScreen(&list->GetNode(), {0, -280});
  Press(finger);
  // The ways of 900 and 1500 are longer than the viewport, so no row that was shown before them is
  // still in view afterwards. The rows are checked right after the move, before any frame has run.
  for (const float way : {20, 900, 30, 1500}) {
    MoveTo(finger = finger + Vector2{0, way});
    expectCovered();
  }
  Release(finger);
  for (int frame = 0; frame < 100; ++frame) {
    world.Step();
    expectCovered();
  }
  // The finger has moved by 2450 in all, so a position beyond 2500 shows that the list went on by
  // itself after the release.
  EXPECT_GT(list->GetScrollPos().y, 2500);
  EXPECT_EQ(world.Run("return firstInView"), "False");
}

TEST_F(ListView, OneThatScrollsOnlyWhenItIsLongComesBackToItsRows) {
  // Three ways to get from twenty rows to three: removal, a refresh that keeps the position, and
  // removal followed by a scroll to a place that no longer exists.
  for (const char* shorten :
       {"list:RemoveItems(late)", "list:AddItemsByIndexOneType('row', true, 3, 0) list:UpdateView(false)",
        "list:RemoveItems(late) list:ScrollTo(Engine.Vector2(0, 900))"}) {
    MakeList("direction='Vertical' AutoScroll='true'");
    world.Run("late = {} for i = 3, 19 do late[#late + 1] = i end");
    // The view is at the end, 1400, when the rows go. The three that stay are 300 long, half a
    // viewport, so the list has to return to the start and then stop scrolling.
    world.Run("list:AddItemsByIndexOneType('row', true, 20, 0) list:UpdateView(true) list:PreviewIndex(19, true)");
    world.Step();
    world.Run(shorten);
    world.Step(100);
    EXPECT_TRUE(list->IsPreviewIndex(0) && list->IsPreviewIndex(2)) << shorten;
    EXPECT_FALSE(list->isVertical) << shorten;
  }
}

TEST_F(ListView, WhatACallbackAsksOfItsListRunsAfterTheOperation) {
  MakeList();
  world.Run(R"(calls = {}
    list:AddItems("row", true, {"a", "b", "c"}, function(node, data, index)
      calls[#calls + 1] = data .. index
      if #calls == 1 then list:RemoveItems({0}) list:UpdateItem(0, "x") end
      if data == "c" then error("no c") end
    end)
    list:UpdateView(true))");
  // After the three fills the removal gives b and c new indices and fills them again. Only then
  // does the update run, and its index 0 means b, the first row by that time.
  EXPECT_EQ(world.Run("return table.concat(calls, ' ')"), "a0 b1 c2 b0 c1 x0");
  // The callback fails for c in both rounds, and each time the list carries on with what is left
  // to do.
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("no c"), HasSubstr("no c")));

  // A refresh callback that asks for another refresh would never end. The list gives up after a
  // while with a single error.
  world.Run("list:SetOnRefresh(function() list:UpdateView(true) end) list:UpdateView(true) list:SetOnRefresh(nil)");
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("keep changing it")));

  // The first fill asks for a refresh and then destroys the list itself. Neither the two other
  // rows nor the waiting refresh may run after that.
  world.Run(R"(calls = 0
    list:AddItems("row", true, {1, 2, 3}, function() calls = calls + 1 list:UpdateView(true) Engine.Scene.DestroyNow(list.node) end)
    list:UpdateView(true))");
  EXPECT_EQ(world.Run("return calls"), "1");
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

TEST_F(ListView, TemplatesAreLoadedOnDemandAndMissingOnesTakeNoRoom) {
  // The file is found by the name of the window and by the item name with the prefix, so the item
  // `gift` loads mail_gift.
  AddResource("ui/View/Mail_uiwindow/mail_gift.template", "<Node name='mail_gift' size='300 50'/>");
  MakeList("direction='Vertical' itemPrefix='mail_'");
  // The second round shows that a template that could not be loaded is reported again by the next
  // refresh, once for its three items and not once for each.
  for (int refresh = 0; refresh < 2; ++refresh) {
    world.Run("list:AddItemsByIndex({'gift', 'none', 'row'}, {true, false, true}, {1, 3, 1}, 0) list:UpdateView(true)");
    EXPECT_THAT(TakeFilled(), ElementsAre(0, 4));
    // The gift takes 50, the three missing items take nothing, and half the row is another 50. The
    // missing ones still count as indices, so the row is number 4.
    EXPECT_THAT(PlaceOf(NodeOf(4)), IsAt(150, -100));
    EXPECT_THAT(
        TakeErrors(),
        Contains("[MVUIListView] Load item failed, viewName is Mail_uiwindow, item name is mail_none").Times(1));
  }
}

TEST_F(ListView, NodesAndTemplatesThatWereDestroyedElsewhereAreDropped) {
  MakeList();
  world.Run("list:AddItemsByIndexOneType('row', true, 100, 0) list:UpdateView(true, true)");
  // Row 3 will be in view after the scroll and row 0 will not. The first must get a new node and
  // the second must simply be without one.
  Engine::DestroyNow(NodeOf(3));
  Engine::DestroyNow(NodeOf(0));
  list->ScrollTo({0, 200});
  world.Step(20);
  EXPECT_THAT(PlaceOf(NodeOf(3)), IsAt(150, -350));
  EXPECT_FALSE(NodeOf(0));
  // The animated first show looks for a resource with curves that this test does not provide. That
  // is the one error; the destroyed nodes cause none.
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("city_anim_curve")));

  // The first child of the content is the template. RestoreItem brings the same records back for
  // the next refresh, which then finds nothing to make rows from, reports it and leaves no old
  // nodes behind.
  Engine::DestroyNow(list->content->Child(0));
  world.Run("list:RestoreItem() list:UpdateView(true)");
  world.Step();
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("itemPool not contain row")));
  EXPECT_EQ(list->content->ChildCount(), 0);
}

TEST_F(ListView, AReusedNodeIsResetAndItsListenersAreTold) {
  MakeList("direction='Vertical'",
           "<Node name='row' size='300 100'><CanvasGroup takesHits='false'/><Node name='b'><MVUIButtonScale "
           "enableScale='true'/></Node></Node>");
  world.Run("list:SetReuseByHash()");
  ShowLetters("abc", false);
  Node *a = NodeOf(0), *b = NodeOf(1);
  // The alpha is set through the list and belongs to the row as it is shown, so the next use of
  // the node has to start from 1 again.
  list->SetItemAlpha(0, 0.3f);
  for (Node* row : {a, b}) row->Find("b")->Get<MVUIButtonScale>()->enableGrey = true;
  ShowLetters("cab", false);
  // The row has moved from index 0 to 1 and its node went with it, because the nodes are matched
  // by hash.
  EXPECT_EQ(NodeOf(1), a);
  EXPECT_EQ(a->Get<Engine::CanvasGroup>()->Alpha(), 1);
  // The reset touches the alpha only. What the template sets on its group, here takesHits, has to
  // survive.
  EXPECT_FALSE(a->Get<Engine::CanvasGroup>()->takesHits);

  // Parked nodes stay active, so only the list can tell.
  list->RemoveUIRecycleListener(*b->GetBelow<MVUIButtonScale>());
  list->AddExtraItemsByIndex("row", true, 50, 0);
  // The scale stands for a button that is left in the middle of its effect. The jump to row 40
  // takes both nodes out of use, and the button that still listens puts its scale back while the
  // other keeps 3.
  for (Node* row : {a, b}) row->Find("b")->SetLocalScale({3, 3, 3});
  list->PreviewIndex(40, true, {});
  EXPECT_THAT(a->Find("b")->LocalScale(), IsAt(1, 1));
  EXPECT_THAT(b->Find("b")->LocalScale(), IsAt(3, 3));
}

TEST_F(ListView, AnAnimatedRefreshAddsMovesAndRemovesByHash) {
  MakeList();
  ShowLetters("abcd-fghijkl", false);
  // Row b leaves in the next refresh. The reference still reaches its node when no item points to
  // it any more.
  const Engine::Ref<Node> gone = NodeOf(1);
  ShowLetters("acxd-lfaghij", true);
  // Rows a and d keep their index and rest. The second a is an addition, because the first has
  // used up the hash, and so is the record without a hash. Rows i and j have moved too, but they
  // had no node before and are outside the view now, so there is nothing to animate.
  EXPECT_EQ(States(), ".MA.AMMAMM..");
  // Row c starts from its old place at index 2.
  EXPECT_THAT(PlaceOf(NodeOf(1)), IsAt(150, -250));
  // The new row x starts at its upper edge, -200, and its final centre is at -250.
  EXPECT_THAT(PlaceOf(NodeOf(2)), IsAt(150, -200));
  // Row l was out of view at index 11. It comes in from just below the viewport, whose end is at
  // 600, and goes to -550.
  EXPECT_THAT(PlaceOf(NodeOf(5)), IsAt(150, -650));  // it had no place before
  EXPECT_EQ(gone->Name(), "[b]row");
  world.Step(7);
  EXPECT_LT(gone->LocalScale().x, 0.5f);
  // Together with the seven frames before, sixteen frames complete the animation. The node of b is
  // put away only then.
  world.Step(9);
  EXPECT_EQ(States(), "............");
  EXPECT_FALSE(gone->IsActive());
  EXPECT_THAT(PlaceOf(NodeOf(9)), IsAt(150, -950));

  // The record without a hash is removed and added at once.
  world.Run("list:RestoreItem() list:UpdateView(false, true)");
  world.Step(16);
  ASSERT_TRUE(NodeOf(4));
  EXPECT_TRUE(NodeOf(4)->IsActive());
}

TEST_F(ListView, TheFirstShowSlidesRowsInOneAfterTheOther) {
  MakeList();
  // The second number limits how many rows slide in. Six rows are in view, but only the first five
  // are animated.
  world.Run(
      "list:SetHorizontalAnimValue(0, 5) list:AddItemsByIndexOneType('row', true, 7, 0) list:UpdateView(true, true)");
  EXPECT_EQ(States(), "NNNNN..");
  // A row that waits for its turn stands 50 to the left of its place.
  EXPECT_THAT(PlaceOf(NodeOf(4)), IsAt(100, -450));
  world.Step(9);
  // The rows start one after the other, so after nine frames the first two have arrived and three
  // are still under way.
  EXPECT_EQ(States(), "..NNN..");
  // Disabling the list ends the animations at once, without another frame.
  list->SetEnabled(false);
  EXPECT_EQ(States(), ".......");
}

TEST_F(ListView, TheHorizontalFirstShowFollowsTheLoadedCurves) {
  // The curve is a straight line from 0 to 1, so the scale of a row tells directly how far its
  // animation has come.
  AddResource("UI/Scene/MainCity/city_anim_curve.template", R"(<Node name='curves'>
    <Node name='list_view_scale_curve'><AnimCurve><curve><keys><Key time='0' value='0' outTangent='1'/>
    <Key time='1' value='1' inTangent='1'/></keys></curve></AnimCurve></Node></Node>)");
  MakeList("direction='Horizontal'", "<Node name='row' size='100 600'/>");
  world.Run(
      "list:SetHorizontalAnimValue(0.5, -1) list:AddItemsByIndexOneType('row', true, 2, 0) list:UpdateView(true, "
      "true)");
  world.Step(50);
  // After 50 frames the first row is at 0.5 and the second at 0.25, so the second is 25 frames
  // behind. The factor of ten makes the comparison stricter.
  EXPECT_THAT(Vector2(NodeOf(0)->LocalScale().x, NodeOf(1)->LocalScale().x) * 10, IsAt(5, 2.5));
  // At this rate a row needs 100 frames, and the second one is complete after 125. The total is
  // 130 now.
  world.Step(80);
  EXPECT_THAT(PlaceOf(NodeOf(1)), IsAt(150, -300));
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

TEST_F(ListView, RowsThatStayKeepTheirNodesThroughARefresh) {
  // Rows whose size is measured after the fill take a different way through a refresh than static
  // ones, so both are tried.
  for (const char* isStatic : {"true", "false"}) {
    MakeList();
    world.Run(std::string("function Refresh(anew) list:AddItemsByIndexOneType('row', ") + isStatic +
              ", 100, 0) list:UpdateView(anew) end Refresh(true) list:PreviewIndex(50, true)");
    // Row 50 is centred and the view goes from 4750 to 5350, so rows 48 and 52 are in view on both
    // sides of it. They are compared by address: equal content in another node would not do.
    const Node *first = NodeOf(48), *last = NodeOf(52);
    for (const char* change :
         {"Refresh(false)", "list:UpdateItem(50, 'x')", "list:RemoveItems({60})", "Refresh(false)"}) {
      world.Run(change);
      EXPECT_EQ(NodeOf(48), first) << change << isStatic;
      EXPECT_EQ(NodeOf(52), last) << change << isStatic;
    }
  }
}

// They go on with their own item, and end when that leaves the list.
TEST_F(ListView, HoldsAndTypingStayWithTheirRow) {
  MVUIEvent::SetPressCallback([](const std::string&, const Node* node, bool isLong) {
    if (isLong) World::Note(node->Parent()->Name() + " held");
  });
  for (const bool staysInList : {true, false}) {
    MakeList("direction='Vertical'",
             "<Node name='row' size='300 100'><Node name='hold' size='80 80'><Image/><MVUIEvent/></Node>"
             "<Node name='field' size='80 80' place='100 0'><Image/><InputField/></Node></Node>");
    // Row c goes from index 2 to 1 in two steps, a refresh and a removal, or it drops out in the
    // refresh. In that case other rows take over the places, and none of them may go on with the
    // press.
    const auto change = [&] {
      ShowLetters(staysInList ? "bdc" : "bdef", false);
      list->RemoveItems({0});
    };
    ShowLetters("abcdef", false);
    const Vector2 finger = OnScreen(NodeOf(2)->Find("hold"));
    // The handler sits on the node and names the row that the node shows when it is called, so a
    // node that was given to another row would give itself away in the trace.
    NodeOf(2)->Find("hold")->Get<MVUIEvent>()->onDrag = [](const Node* node, Vector2) {
      World::Note(node->Parent()->Name() + " dragged");
    };
    Press(finger);
    change();
    // Half a second passes with the finger down, which makes the press a long one.
    world.Step(5, 0.1);
    MoveTo(finger + Vector2{5, 0});
    EXPECT_EQ(world.TakeTrace(), staysInList ? Texts({"[c]row held", "[c]row dragged"}) : Texts());
    Release(finger);

    ShowLetters("abcdef", false);
    Tap(NodeOf(2)->Find("field"));
    world.Step();
    ASSERT_TRUE(Engine::InputField::Focused());
    change();
    // Row c ends at index 1, and the focus has to be in its field and not in some other one. When
    // c has left, nothing has the focus.
    EXPECT_EQ(Engine::InputField::Focused(), staysInList ? NodeOf(1)->GetBelow<Engine::InputField>() : nullptr);
  }
}

TEST_F(ListView, ARowThatShrinksAwayGivesNoTapToTheNextItemOfItsNode) {
  MakeList("direction='Vertical'", "<Node name='row' size='300 100'><Image/><MVUIEvent/></Node>");
  world.Run(R"(
    heard = ''
    function Show(names, anim)
      list:AddItems('row', true, names, function(row, name)
        row:GetComponent('MVUIEvent').onClick = function() heard = heard .. name end
      end, tostring)
      list:UpdateView(false, anim)
    end
    Show({'a', 'b', 'c'}, false))");
  // The place is noted while c is at rest, because its node is about to shrink.
  const Vector2 last = OnScreen(NodeOf(2));
  world.Run("Show({'a', 'b'}, true)");
  world.Step(3);
  Press(last);
  // The finger is on the node of c when d comes to the same place. The press belonged to c, so the
  // release must not click d.
  world.Run("Show({'a', 'b', 'd'}, false)");
  Release(last);
  EXPECT_EQ(world.Run("return heard"), "");
  // A new press at the same place is meant for d and works. The names are appended to one another,
  // so a late click for c would show up as well.
  Press(last);
  Release(last);
  EXPECT_EQ(world.Run("return heard"), "d");
}

TEST_F(ListView, AnItemThatChangesAloneIsTypedIntoUntilItIsAnother) {
  MakeList("direction='Vertical'", "<Node name='row' size='300 100'><Image/><InputField/></Node>");
  // The items have no hash, and each call makes a new table. Whether two of them are the same item
  // has to come from their content.
  world.Run(R"(
    function Item(id, count) return {id = id, count = count} end
    local function Fill() end
    list:AddItems('row', true, {Item(1, 5), Item(2, 6), Item(3, 7)}, Fill, nil)
    list:UpdateView(true)
    function Replace(id, count) list:ReplaceItems({1}, 'row', true, {Item(id, count)}, Fill, nil) end
    function Update(id, count) list:UpdateItem(1, Item(id, count), nil, nil) end)");
  for (const std::string change : {"Replace", "Update"}) {
    // Puts back the item that the round before has replaced by number 4, so both rounds start
    // alike.
    world.Run("Replace(2, 6)");
    Tap(NodeOf(1));
    world.Step();
    // The id is still 2 and only the count has changed, so the typing goes on. In the second
    // change the count is the same and the id is not, which makes it another item.
    world.Run(change + "(2, 7)");
    EXPECT_TRUE(Engine::InputField::Focused()) << change;
    world.Run(change + "(4, 7)");
    EXPECT_FALSE(Engine::InputField::Focused()) << change;
  }
}

TEST_F(ListView, ASearchFieldInARowStaysWhileItFiltersTheList) {
  const std::string text = "<Node name='text'><Text takesHits='false'/></Node>";
  // Once the row with the field has nothing that changes, and once it also shows the number of
  // results, so that it looks different after each search.
  for (const std::string& results : {std::string(), text}) {
    MakeList("direction='Vertical'", "<Node name='search' size='300 60'><Node name='field'><InputField/></Node>" +
                                         results + "</Node><Node name='row' size='300 100'>" + text + "</Node>");
    world.Run(R"(
      function Show(count)
        local fill = list:AddSetItemFunc(function(row)
          local text = row:Find('text')
          if text then text:GetComponent('Text').text = count .. ' found' end
        end)
        list:AddItemsByIndex({'search', 'row'}, {true, true}, {1, count}, fill)
        list:UpdateView(false)
      end
      Show(5))");
    NodeOf(0)->GetBelow<Engine::InputField>()->Activate();
    world.Step();
    // The counts go down, to none at all and up again, with the field at index 0 throughout.
    for (const char* change : {"Show(3)", "Show(0)", "Show(5)"}) {
      world.Run(change);
      EXPECT_TRUE(Engine::InputField::Focused()) << change << results;
    }
  }
}

// The scroll view has taken the drag, and the row has left the view before the press is a long one.
TEST_F(ListView, ALongPressDuringAScrollIsThatOfTheTouchedRow) {
  MVUIEvent::SetPressCallback([](const std::string&, const Node* node, bool isLong) {
    if (isLong) World::Note(node->Parent()->Name());
  });
  for (const bool isRefreshed : {false, true}) {
    MakeList("direction='Vertical'",
             "<Node name='row' size='300 100'><Node name='hold' size='80 80'><Image/><MVUIEvent "
             "compatibleScrollParent='true' timePressDuration='0.5'/></Node></Node>");
    ShowLetters("abcdefghijklmnopqrstuvwxyz", false);
    // Row f is at index 5, the last one that is completely in view.
    const Vector2 finger = OnScreen(NodeOf(5)->Find("hold"));
    Press(finger);
    // The finger moves in small steps, so the scroll view can recognise a drag.
    for (int step = 1; step <= 10; ++step) MoveTo(finger + Vector2{0, 50.0f * static_cast<float>(step)});
    list->ScrollTo({0, 1800});
    // Without a, row f has index 4. The press has to follow the row even though it is out of view
    // during the refresh.
    if (isRefreshed) ShowLetters("bcdefghijklmnopqrstuvwxyz", false);
    // The sixty frames are meant to last longer than the half second that the press needs. The
    // note has to name f and not a row that has taken over its node.
    world.Step(60);
    EXPECT_EQ(world.TakeTrace(), Texts({"[f]row"}));
    Release(finger);
    world.Step();
  }
}

// Each text is a row that shows it. What is done has another template. The first row is held.
TEST_F(ListView, AnItemByIndexIsTheOneWhoseRowLooksTheSame) {
  struct Case {
    // `heard` is the text of the row that the click reaches. An empty one means that the click
    // must be dropped, because the held row cannot be told for certain or has changed too much.
    const char *what, *before, *now, *heard;
  };
  const Case cases[] = {
      {"a button counts it up", "{'5', '2', '7'}", "{'6', '2', '7'}", "6"},
      {"all count down", "{'5', '2', '7'}", "{'4', '1', '6'}", "4"},
      {"sorted by numbers", "{'5', '2', '7'}", "{'7', '5', '2'}", ""},
      {"sorted by names", "{'Ada 5', 'Bo 2', 'Cleo 7'}", "{'Cleo 7', 'Ada 5', 'Bo 2'}", "Ada 5"},
      {"a mark goes to the next", "{'1 in use', '2', '3'}", "{'1', '2 in use', '3'}", ""},
      {"another mark", "{'Slot 1, in use', 'Slot 2', 'Slot 3'}", "{'Slot 1', 'Slot 2, in use', 'Slot 3'}", ""},
      {"another is done", "{'Day 1', 'Day 2', 'Day 3'}", "{'Day 1', 'Day 2 done', 'Day 3'}", "Day 1"},
      {"it is done", "{'Day 1', 'Day 2', 'Day 3'}", "{'Day 1 done', 'Day 2', 'Day 3'}", ""},
      {"it is done and sinks", "{'Day 1', 'Day 2', 'Day 3'}", "{'Day 2', 'Day 3', 'Day 1 done'}", ""},
      {"the only done one moves", "{'More done', 'Ada'}", "{'Bo', 'More done', 'Ada'}", "More done"},
      {"only one is not done", "{'Day 1', 'Day 2 done'}", "{'Day 1 done', 'Day 2'}", ""},
      {"the next one gets its number", "{'March 9'}", "{'March 8', 'March 9'}", ""},
      {"the next one done, too", "{'March 9 done', 'Free'}", "{'March 8 done', 'March 9 done'}", ""},
  };
  const std::string parts = "<Image/><MVUIEvent/><Node name='text'><Text takesHits='false'/></Node></Node>";
  MakeList("direction='Vertical'",
           "<Node name='row' size='300 100'>" + parts + "<Node name='done' size='300 60'>" + parts);
  world.Run(R"(
    function Show(texts)
      heard = ''
      local fill = list:AddSetItemFunc(function(row, _, index)
        row:Find('text'):GetComponent('Text').text = texts[index + 1]
        row:GetComponent('MVUIEvent').onClick = function() heard = texts[index + 1] end
      end)
      for _, text in ipairs(texts) do list:AddItemsByIndexOneType(text:match('done') or 'row', true, 1, fill) end
      list:UpdateView(false)
    end)");
  for (const Case& change : cases) {
    world.Run(std::string("Show(") + change.before + ")");
    // The finger stays at the first place during the change, even when the row that has to hear
    // the click has moved away from it.
    const Vector2 finger = OnScreen(NodeOf(0));
    Press(finger);
    world.Run(std::string("Show(") + change.now + ")");
    Release(finger);
    EXPECT_EQ(world.Run("return heard"), change.heard) << change.what;
  }
  // One that was removed before has moved the others.
  world.Run("mails = {'Mail 1', 'Mail 2', 'Mail 3'} Show(mails) table.remove(mails, 1) list:RemoveItems({0})");
  const Vector2 finger = OnScreen(NodeOf(0));
  Press(finger);
  world.Run("Show(mails)");
  Release(finger);
  EXPECT_EQ(world.Run("return heard"), "Mail 2");
}

TEST_F(ListView, ItemsOfStrictClassesAreRefreshedUnderAFinger) {
  MakeList("direction='Vertical'", "<Node name='row' size='300 100'><Image/><MVUIEvent/></Node>");
  world.Run(R"(
    local strict = {__index = function(_, key) error("no field " .. key) end}
    function Refresh()
      local items = {setmetatable({title = "Friends"}, strict), setmetatable({id = 1}, strict)}
      list:AddItems('row', true, items, function(row, item)
        row:GetComponent("MVUIEvent").onClick = function() heard = item.id end
      end, nil)
      list:UpdateView(false)
    end
    Refresh()
  )");
  // The held row is the second one, whose item has an id. Its handler reads the id only on a
  // click, and so the 1 arrives only if the refresh has recognised the new table as the same item.
  const Vector2 finger = OnScreen(NodeOf(1));
  Press(finger);
  world.Run("Refresh()");
  Release(finger);
  EXPECT_EQ(world.Run("return heard"), "1");
}

// A chat that is refreshed while its end is shown: what isn't seen is as large as it was, until it comes into view.
TEST_F(ListView, RowsOutOfViewAreMeasuredWhenTheyAreSeen) {
  MakeList();
  std::vector<float> heights(500);
  // The heights run from 40 to 129 in a mixed order: row 1 has 77, row 2 has 114 and row 3 has 61.
  for (size_t i = 0; i < heights.size(); ++i) heights[i] = 40 + static_cast<float>(i * 37 % 90);
  const auto show = [&] {
    MVUIListView::Values ids;
    for (int32_t i = 0; i < std::ssize(heights); ++i) ids.emplace_back(i);
    const auto fill = [&](Node* node, Engine::Value id, int32_t index) {
      filled.push_back(index);
      // The height is looked up by the id in the data. The index would be wrong after the first
      // two rows are removed.
      node->Rect()->SetHeight(heights[*id.AsInt32()]);
    };
    list->AddItems("row", false, ids, fill, {});
    list->UpdateView(false);
  };
  show();
  list->PreviewIndex(499, true, {});
  // Drops the indices from the first fill and the jump, so that the count below is that of the
  // second refresh and the removal alone.
  TakeFilled();
  for (float& height : heights) height += 10;  // all have changed
  show();
  list->RemoveItems({0, 1});
  // Out of about 500 rows only those near the view may be filled, although each one has changed
  // its height.
  EXPECT_LT(TakeFilled().size(), 40u);

  for (int step = 0; step < 300; ++step) {
    // Takes the first shown row that starts more than 60 below the upper edge. It moves down when
    // the list scrolls up, and it serves as the mark for a jump.
    const auto isSeen = [&](const auto& item) { return item->isShown && item->rect.y > list->GetScrollPos().y + 60; };
    const auto row = std::ranges::find_if(list->Items(), isSeen);
    ASSERT_NE(row, list->Items().end());
    const float before = (*row)->rect.y - list->GetScrollPos().y;
    list->ScrollRelative(0, -50);
    world.Step();
    // With less than 50 left, the next step could not be a full one.
    if (list->GetScrollPos().y < 50) break;
    // Rows above the mark get their real height as they come in, which shifts its rect. The scroll
    // position has to shift by the same amount, so that on the screen the row moves by exactly 50.
    ASSERT_NEAR((*row)->rect.y - list->GetScrollPos().y, before + 50, 0.1) << "it jumps at step " << step;
    float end = -1;
    for (const auto& item : list->Items()) {
      if (!item->isShown) continue;
      ASSERT_EQ(item->rect.height, item->trans->Rect()->Size().y);
      if (end >= 0) {
        // A shown row begins where the one before it ends, so there is neither a gap nor an
        // overlap.
        ASSERT_NEAR(item->rect.y, end, 0.1);
      }
      end = item->rect.y + item->rect.height;
    }
  }
}

TEST_F(ListView, RowsThatHaveGrownOutOfViewLeaveNoGapWhenTheyComeIntoView) {
  MakeList();
  // The rows grow from 40 to 700, more than the viewport, while those out of view still count with
  // 40.
  world.Run(R"(
    height = 40
    fill = list:AddSetItemFunc(function(row) row.sizeDelta = Engine.Vector2(300, height) end)
    function Refresh() list:AddItemsByIndexOneType('row', false, 300, fill) list:UpdateView(false) end
    Refresh() list:PreviewIndex(150, true)
    height = 700
    Refresh())");
  for (int frame = 0; frame < 100; ++frame) {
    // The position is read again in each frame, because measuring a row above can shift it. A
    // running total would drift away from it.
    const float top = list->GetScrollPos().y - 20;
    list->ScrollTo({0, top});
    world.Step();
    // One row can fill the whole viewport, so the test asks for a shown row across its middle and
    // not for a number of rows.
    const float middle = list->GetScrollPos().y + list->ViewPortHeight() / 2;
    ASSERT_TRUE(std::ranges::any_of(list->Items(), [&](const auto& item) {
      return item->isShown && item->viewRange.x <= middle && middle <= item->viewRange.y;
    })) << frame;
  }
}

TEST_F(ListView, RowsThatGrowInAnAnimatedRefreshLieInOrderWhereverItScrollsMeanwhile) {
  MakeList();
  world.Run(R"(
    height = 40
    fill = list:AddSetItemFunc(function(row) row.sizeDelta = Engine.Vector2(300, height) end)
    function Refresh(anim) list:AddItemsByIndexOneType('row', false, 300, fill) list:UpdateView(false, anim) end
    Refresh(false) list:PreviewIndex(150, true))");
  for (int32_t row = 130; row < 170; ++row) {
    world.Run("height = height + 30 Refresh(true)");
    // Three frames leave the animation unfinished, and the jump then happens in the middle of it.
    // The thirty frames after it let everything come to rest.
    world.Step(3);
    list->PreviewIndex(row, true, {});
    world.Step(30);
    for (const auto& item : list->Items()) {
      if (item->isShown) {
        // The node has to be exactly where its item says. An animation that still aimed at the
        // place from before the jump would leave it elsewhere.
        ASSERT_EQ(PlaceOf(item->trans), item->pos) << row;
      }
    }
  }
}

// However the script tells of them.
TEST_F(ListView, APreviewFindsItsPlaceAmongRowsThatHaveGrownOutOfView) {
  for (const std::string items :
       {"list:AddItemsByIndexOneType('row', false, 300, fill)",
        "list:AddItems('row', false, Tables(), function(row, item) Fill(row, item.id) end, nil)"}) {
    // The rows get their heights in a mixed order again, so a place that is estimated from an
    // average would be off.
    MakeList();
    world.Run(R"(
      height, fills = 40, 0
      function Fill(row, index) fills = fills + 1 row.sizeDelta = Engine.Vector2(300, height + index * 37 % 90) end
      function Tables() local all = {} for i = 0, 299 do all[i + 1] = {id = i} end return all end
      fill = list:AddSetItemFunc(Fill)
      function Refresh() )" +
              items + R"( list:UpdateView(false) end
      Refresh() list:PreviewIndex(299, true)
      height, fills = 60, 0
      Refresh()
    )");
    // The refresh happens at the end of the list and fills only what is near there. The previews
    // below therefore have to cross rows whose old heights are still on record.
    EXPECT_LT(world.Evaluate("return fills").AsInt32(), 40) << items;
    // Tells how far the middle of a row is from the middle of the viewport. At 0 the row is
    // centred.
    const auto offset = [&](int32_t index) {
      const float middle = list->Items()[index]->rect.Centre().y - list->GetScrollPos().y;
      return middle - list->ViewPortHeight() / 2;
    };
    world.Run("list:PreviewIndex(150, true)");
    EXPECT_NEAR(offset(150), 0, 0.1) << items;
    world.Run("list:PreviewIndex(20, false, nil, Engine.Vector2(0, 0), 0.5)");
    world.Step(40);
    EXPECT_NEAR(offset(20), 0, 0.1) << items;
    EXPECT_EQ(NodeOf(20)->Rect()->Size().y, list->Items()[20]->rect.height);
    world.Run("list:PreviewIndex(250, false, nil, Engine.Vector2(0, 0), 0.5)");
    world.Step(10);
    // The heights change again while the list is still moving. The preview has to arrive at row
    // 250 and not at the position where that row was when it started.
    world.Run("height = 80 Refresh()");
    world.Step(40);
    EXPECT_NEAR(offset(250), 0, 0.1) << items;
  }
}

TEST_F(ListView, AListThatGrowsIsFullAtOnce) {
  MakeList();
  world.Run("list:AddItemsByIndexOneType('row', true, 100, 0) list:UpdateView(true) list:SetSize(300, 1500)");
  // Row 14 spans 1400 to 1500, the end of the new size. SetSize fills it without a frame, while a
  // change to the rectangle from outside is noticed in the next one.
  EXPECT_TRUE(NodeOf(14));
  // Also when somebody else resizes it.
  list->GetNode().Rect()->SetHeight(2500);
  world.Step();
  EXPECT_TRUE(NodeOf(24));
}

TEST_F(ListView, RowsComeToRestWhenTheirListIsHidden) {
  MakeList();
  ShowLetters("abcd", false);
  ShowLetters("axbd", true);
  world.Step(5);
  // Makes sure that the added row really is in the middle of its animation when the list is
  // hidden.
  EXPECT_LT(NodeOf(1)->LocalScale().x, 0.9f);
  list->GetNode().SetActive(false);
  list->GetNode().SetActive(true);
  for (int32_t row = 0; row < 4; ++row) {
    // Nothing is stepped after the list is shown again, so the rows must have been brought to rest
    // by the hiding or the showing itself.
    EXPECT_THAT(PlaceOf(NodeOf(row)), IsAt(150, -50 - 100 * row));
    EXPECT_EQ(NodeOf(row)->LocalScale().x, 1);
    // A row need not have a group. If it has one, a fade that was cut short must not leave it half
    // visible.
    const auto* group = NodeOf(row)->Get<Engine::CanvasGroup>();
    EXPECT_TRUE(!group || group->Alpha() == 1);
  }
}

TEST_F(ListView, RowsStayInViewWhenSomeAreRemovedDuringAPreview) {
  MakeList();
  const auto isAnyInView = [&] {
    for (int32_t row = 0; row < std::ssize(list->Items()); ++row) {
      if (list->IsPreviewIndex(row)) return true;
    }
    return false;
  };
  // Down to a row that goes, and up from one.
  for (const bool isUp : {false, true}) {
    world.Run("list:AddItemsByIndexOneType('row', true, 100, 0) list:UpdateView(true)");
    if (isUp) world.Run("list:PreviewIndex(99, true)");
    list->PreviewIndex(isUp ? 0 : 99, false, Notes("arrived"), {}, 2);
    // On the way up only ten frames pass, so that the view is still among the rows that are about
    // to go.
    world.Step(isUp ? 10 : 60);
    world.Run("local gone = {} for i = 20, 99 do gone[#gone + 1] = i end list:RemoveItems(gone)");
    for (int frame = 0; frame < 130; ++frame) {
      world.Step();
      ASSERT_TRUE(isAnyInView()) << frame << isUp;
    }
    // The callback runs exactly once, also when the row that the preview was heading for has been
    // removed.
    EXPECT_THAT(world.TakeTrace(), ElementsAre("arrived"));
    // Twenty rows are left. Upwards the preview still ends at row 0; downwards it ends at the last
    // position there is, 2000 - 600.
    EXPECT_EQ(list->GetScrollPos().y, isUp ? 0 : 1400);
  }
}

TEST_F(ListView, RowsStayInViewWhenTheListGetsShorterThanItsPlace) {
  MakeList();
  // Each script runs with the view at the end of ninety rows. No frame is stepped before the
  // check, so the position and the last row have to be right as soon as the script returns.
  const auto placeAfter = [&](const std::string& script) {
    world.Run("list:AddItemsByIndexOneType('row', true, 90, 0) list:UpdateView(true) list:PreviewIndex(89, true, nil)");
    world.Run(script);
    EXPECT_TRUE(NodeOf(19));
    return list->GetScrollPos().y;
  };
  const float end = 20 * 100 - list->ViewPortHeight();
  EXPECT_EQ(placeAfter("list:AddItemsByIndexOneType('row', true, 20, 0) list:UpdateView(false)"), end);
  EXPECT_EQ(placeAfter("local gone = {} for i = 20, 89 do gone[i - 19] = i end list:RemoveItems(gone)"), end);
}

TEST_F(ListView, EditorItemsNameTheTemplates) {
  MakeList("direction='Vertical'", "<Node name='a' size='300 100'/><Node name='b' size='300 40'/>");
  // An entry is the number of a template, counted from 1, and how often it is repeated: 2:3 is b
  // three times. There is no ninth template, so 9:2 falls back to the first. Only one of the two
  // entries in between leaves an item.
  list->SetEditorItems("2:3,1,x:1,9:2");
  Texts entries;
  for (const EditorItem& item : list->editorItemList) entries.push_back(item.name + std::to_string(item.num));
  EXPECT_THAT(entries, ElementsAre("b3", "a1", "a2"));
  list->AlignTemplateItem();
  // The templates are lined up like rows: b lies below the 100 of a, with its centre 20 further
  // down.
  EXPECT_THAT(PlaceOf(list->content->Find("b")), IsAt(150, -120));
}

}  // namespace
