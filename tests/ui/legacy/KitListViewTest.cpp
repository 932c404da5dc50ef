/*
 * Checks the scrolling list view in both of its generations: which records have instances, where
 * these lie, and what scrolling, animation, callbacks and bad input do to them. A test builds a
 * view with MakeList, feeds it through script functions such as show, lets frames pass with
 * world.Step, and then reads positions from the nodes or the visible range from InView. AddItems
 * only gathers records; UpdateView makes them the shown list. Errors pile up in the world until
 * TakeErrors fetches them, so a test that expects some takes them before it goes on.
 */
#include "engine/kit/KitDragRelay.h"
#include "engine/values/Numbers.h"
#include "ui/legacy/KitWorld.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

// Its fill names each instance after its value: "[7]row". A value of 1000 or more is also its height less 1000.
class KitListView : public KitViewWorld {
 protected:
  // Builds a fresh view and sets the script's counter of fills back to 0, so a test may call it
  // again inside a loop. The template "row" is 100 high and "card" 100 wide and 600 high. The
  // script's range(count) gives 0 to count - 1, so a value equals its index. Its show passes true
  // for rows of a fixed size, which need no filling to be measured, and tostring as the function
  // that gives each record its id.
  void MakeList(std::string_view direction = "Vertical", std::string_view attributes = "") {
    BuildView("MVListView", direction, Box("row", 300, 100, "<BoxCollider size='10 10 0'/>") + Box("card", 100, 600),
              attributes);
    world.Run(R"(
      fills = 0
      function fill(row, value)
        fills = fills + 1
        row.name = '[' .. value .. ']row'
      end
      function resize(row, value)
        fill(row, value)
        row:GetComponent('RenderContainer').m_size = Engine.Vector2(300, value - 1000)
      end
      function range(count) local values = {} for i = 1, count do values[i] = i - 1 end return values end
      function show(values, ...) view:AddItems('row', true, values, fill, tostring) view:UpdateView(...) end
    )");
  }
  void MakeBackwardList() { MakeList("Vertical", "m_drag_forward='false'"); }

  // The two templates, "row" and "card", are children of the content as well and are not counted.
  int InstanceCount() const { return At("view/content")->ChildCount() - 2; }
  // Finds active instances only, by the name that fill gave them. Null if the record has no
  // instance at the moment.
  Node* Row(int value) const {
    for (Node* row : At("view/content")->Children()) {
      if (row->IsActive() && row->Name() == Engine::Format("[{0}]row", value)) return row;
    }
    return nullptr;
  }
  // NAN for a record without an instance equals nothing, so the expectation fails instead of the
  // test crashing. In a list that begins at its top, record i lies at 250 - 100 * i while all rows
  // are 100 high: record 0 at 250, record 5 at -250.
  float HeightOf(int value) const { return Row(value) ? Row(value)->LocalPosition().y : NAN; }
  float AlphaOf(int value) const { return Row(value)->Get<Engine::KitPanel>()->Alpha(); }
  // Gives first, last and count, as "10-15:6", or "none". The count shows gaps: without any it is
  // last - first + 1. Indices up to 1100 are asked, so that ones past the end of a list of 1000
  // would show up too.
  std::string InView() {
    return world.Run(
        "local seen = {} for i = 0, 1100 do if view:IsPreviewIndex(i, Engine.Vector2(-2, -2)) then seen[#seen + 1] = i "
        "end end "
        "return #seen == 0 and 'none' or seen[1] .. '-' .. seen[#seen] .. ':' .. #seen");
  }
};

TEST_P(KitListView, InstancesDependOnTheViewAlone) {
  MakeList();
  world.Run("show(range(1000), true)");
  EXPECT_EQ(InstanceCount(), 11);
  EXPECT_EQ(world.Run("return fills"), "11");
  // The view is 600 high and the content 1000 * 100, and 600 / 100000 is 0.006.
  EXPECT_NEAR(Bar().BarSize(), 0.006, 1e-4);
  EXPECT_NEAR(Bar().Value(), 0, 1e-4);
  // 20 moves of 50 make 1000, which is ten rows, so record 10 comes to the top.
  for (int frame = 0; frame < 20; ++frame) {
    MoveView({0, -50});
    world.Step();
  }
  EXPECT_EQ(InstanceCount(), 14);
  // 18 fills with 14 instances: some instances were filled again for other records instead of new
  // ones being made.
  EXPECT_EQ(world.Run("return fills"), "18");
  EXPECT_EQ(InView(), "10-15:6");

  // An index past the end is taken as the last one, and the view stops at the end of the content.
  world.Run("view:PreviewIndex(5000, true)");
  EXPECT_EQ(InView(), "994-999:6");
  EXPECT_EQ(world.Run("return view:GetMaxIdxInScreen(Engine.Vector2(0, 0))"), "999");
  EXPECT_NEAR(Bar().Value(), 1, 1e-3);
  EXPECT_LE(InstanceCount(), 14);
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

TEST_P(KitListView, AnchoredAtItsEnd) {
  MakeBackwardList();
  world.Run("view:SetCameraLeaveStableRectCallback(function(index) centre = index end) show(range(1000), true, true)");
  EXPECT_EQ(InstanceCount(), 11);
  EXPECT_NEAR(Bar().Value(), 1, 1e-4);
  world.Step(20);
  EXPECT_EQ(AlphaOf(994), 1) << "the entry's delays count from the last record";
  // Here places count from the last record: record i lies at -250 + 100 * (999 - i), so 999 is at
  // -250 and 990 at 650.
  EXPECT_EQ(HeightOf(999), -250);

  world.Run("view:ReplaceItems({ 999, 990 }, 'row', true, { 2001, 2002 }, fill)");
  world.Step();
  EXPECT_EQ(HeightOf(2002), 650);
  // Record 998 grows from 100 to 140, which lifts all those before it by 40: 993 from 350 to 390
  // and 991 from 550 to 590.
  world.Run("view:UpdateItem(998, 1140, resize)");
  EXPECT_EQ(HeightOf(993), 390) << "placed again";
  EXPECT_EQ(HeightOf(991), 590) << "raised";

  // The new record takes the lowest place at -250 and pushes the one before it up by its height of
  // 100.
  world.Run("view:AddExtraItems('row', true, { 3000 }, fill)");
  world.Step();
  EXPECT_EQ(HeightOf(3000), -250);
  EXPECT_EQ(HeightOf(2001), -150);
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

// As a chat does it: every row is filled to be measured.
TEST_P(KitListView, AnchoredAtItsEndItMeasuresOnlyUpToTheView) {
  MakeBackwardList();
  world.Run("function chat(count, anew) view:AddItems('row', false, range(count), fill) view:UpdateView(anew) end");
  // The second call does not reset the view, yet the view follows the new end, as it stood at the
  // old one.
  world.Run("chat(1000, true) chat(1020, false)");
  EXPECT_EQ(InView(), "1014-1019:6");
  // 1500 is 15 rows, so the range of 1014-1019 becomes 999-1004.
  MoveView({0, 1500});
  world.Step();
  EXPECT_EQ(InView(), "999-1004:6");
  // The two calls bring 2020 records. Filling each to measure it would take at least that many
  // fills.
  EXPECT_LT(std::stoi(world.Run("return fills")), 200);
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

// Each row is as high as its text, which only a filled instance tells.
TEST_P(KitListView, RowsThatAreFilledWhileHiddenHaveTheirSizes) {
  BuildView("MVListView", "Vertical",
            "<Node name='row'><RenderContainer m_size='300 1' m_auto_height='true' m_pivot='CenterCenter'/>"
            "<KitLabel fontSize='20' overflow='ResizeHeight' width='300'/></Node>");
  // Fills the view, hidden or not, then shows it and lists the name and height of each active row
  // in the order of the children. The two results can be compared as plain text, even though two
  // records have the same value and so the same name.
  const auto places = [&](bool isHidden) {
    At("view")->SetActive(!isHidden);
    world.Run(R"(view:AddItems('row', false, { 1, 3, 2, 1 }, function(row, lines)
        row.name = lines .. 'row'
        row:GetComponent('KitLabel'):SetText(('line\n'):rep(lines - 1) .. 'line')
      end)
      view:UpdateView(true))");
    At("view")->SetActive(true);
    world.Step(2);
    std::string found;
    for (const Node* row : At("view/content")->Children()) {
      if (row->IsActive()) found += row->Name() + Engine::Format(" {0} ", row->LocalPosition().y);
    }
    return found;
  };
  const std::string inView = places(false);
  EXPECT_THAT(inView, testing::Not(HasSubstr("3row 300 "))) << "all lie on one spot";
  EXPECT_EQ(places(true), inView);
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

// As a list does that is refreshed each second, while a finger rests on it.
TEST_P(KitListView, RowsThatStayKeepTheirInstances) {
  for (const bool isStatic : {true, false}) {
    MakeList();
    world.SetGlobal("isStatic", isStatic);
    // Unlike show, this passes no id function, so the rows have to be kept without ids.
    world.Run("function refresh() view:AddItems('row', isStatic, range(100), fill) view:UpdateView(false) end");
    world.Run("show(range(100), true) view:PreviewIndex(50, true)");
    const Node *first = Row(48), *last = Row(52);
    for (int refresh = 0; refresh < 3; ++refresh) {
      world.Run("refresh()");
      EXPECT_EQ(Row(48), first) << refresh;
      EXPECT_EQ(Row(52), last) << refresh;
    }
  }
}

TEST_P(KitListView, ChangesOfSingleRecords) {
  MakeList();
  world.Run("show(range(100), true) view:UpdateItem(1, 1140, resize)");
  // Record 1 grows by 40, so all below it sink by 40: record 2 from 50 to 10, record 9 from -650
  // to -690.
  EXPECT_EQ(HeightOf(2), 10);
  EXPECT_EQ(HeightOf(9), -690);

  EXPECT_THAT(world.ErrorOf("view:ReplaceItems({ 0, 1 }, 'row', true, { 5 }, fill)"),
              HasSubstr("1 values for 2 indices"));
  // Index 100 lies past the last record, 99, and is passed over without an error. Record 0 shrinks
  // to 50, so its centre is at 300 - 25 = 275, and those below rise by 50: record 5 from -290 to
  // -240.
  world.Run("view:ReplaceItems({ 0, 100 }, 'row', false, { 1050, 7 }, resize)");
  world.Step();
  EXPECT_EQ(HeightOf(1050), 275);
  EXPECT_EQ(HeightOf(5), -240);
  EXPECT_EQ(HeightOf(6), -340) << "more than five further on";

  // The first two records keep the sizes they had, 50 and 140, although the list is given anew.
  // Record 1 thus lies at 300 - 50 - 70 = 180 and not at 150.
  world.Run("view:SetReUseItemIdx(2) show(range(100), true)");
  EXPECT_EQ(HeightOf(1), 180);
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

TEST_P(KitListView, IsShownByItsFirstRefreshHoweverThatIsCalled) {
  for (const bool isAnimated : {false, true}) {
    MakeList();
    world.SetGlobal("isAnimated", isAnimated);
    world.Run("show(range(1000), false, isAnimated)");
    world.Step(30);
    EXPECT_EQ(InView(), "0-5:6");
  }
}

TEST_P(KitListView, ShowsItsRowsWhenItGetsShorterWhileItScrolls) {
  constexpr const char* kFling = "view:PreviewIndex(12, true)";
  for (const char* scroll :
       {kFling, "view:PreviewIndex(900, false)", "view:PreviewIndex(900, true) view:PreviewIndex(100, false)"}) {
    for (const int frames : {0, 10, 40}) {
      MakeList();
      world.Run("show(range(1000), true) ");
      world.Run(scroll);
      // Compares pointers, not text. That works because the list above holds kFling itself.
      if (scroll == kFling) {
        Press({640, 200});
        for (float y = 240; y < 500; y += 40) MoveTo({640, y});
        Release({640, 500});
      }
      world.Step(frames);
      world.Run("show(range(20), false)");
      // A view of 600 shows six rows of 100 if they line up with its edges and seven if not. It is
      // checked at once and again after 120 frames, when a scroll that was still running might
      // have carried the view off the shorter list.
      EXPECT_THAT(InView(), testing::ContainsRegex(":[67]$")) << scroll << frames;
      world.Step(120);
      EXPECT_THAT(InView(), testing::ContainsRegex(":[67]$")) << scroll << frames;
    }
  }
}

// Each row lies right below the one before, whichever of them change and whether they are in view.
TEST_P(KitListView, RowsNeverOverlap) {
  MakeList();
  // Heights run from 40 to 129, with 1000 added as resize expects: the first is 1000 + 40 + 37 =
  // 1077, so 77 high.
  world.Run(
      "heights = {} for i = 1, 60 do heights[i] = 1000 + 40 + i * 37 % 90 end view:AddItems('row', false, heights, "
      "resize) view:UpdateView(true)");
  Engine::Random random(3);
  for (int step = 0; step < 300; ++step) {
    world.SetGlobal("index", random.Below(0, 60));
    world.SetGlobal("height", 1000 + random.Below(30, 200));
    const int choice = random.Below(0, 4);
    // The script's table counts from 1 and the view from 0, hence index + 1. The table is kept in
    // step with the view's own values.
    if (choice == 0) world.Run("heights[index + 1] = height view:UpdateItem(index, height, resize)");
    if (choice == 1)
      world.Run("heights[index + 1] = height view:ReplaceItems({ index }, 'row', false, { height }, resize)");
    if (choice == 2) world.Run("view:PreviewIndex(index, true)");
    if (choice == 3) MoveView({0, static_cast<float>(random.Below(-300, 300))});
    world.Step();
    std::vector<std::pair<float, float>> rows;  // top and bottom
    for (const Node* row : At("view/content")->Children()) {
      const float y = row->LocalPosition().y, half = row->Get<RenderContainer>()->m_size.y / 2;
      // Signs are turned so that values grow downwards and sorting puts the rows from top to
      // bottom. Active rows at 50000 or higher are left out.
      if (row->IsActive() && y < 50000) rows.emplace_back(-y - half, -y + half);
    }
    std::ranges::sort(rows);
    ASSERT_GT(rows.size(), 3u) << step;
    for (size_t i = 1; i < rows.size(); ++i)
      ASSERT_GE(rows[i].first, rows[i - 1].second - 0.1) << step << " choice " << choice;
  }
}

TEST_P(KitListView, ShrinksEmptiesAndGrowsAgain) {
  MakeList();
  // The view stood at record 500 when the list shrank to 20, so it is drawn back to the new end.
  world.Run("show(range(1000), true) view:PreviewIndex(500, true) show(range(20), false)");
  EXPECT_EQ(InView(), "14-19:6");
  world.Run("view:ReplaceItems({ 3 }, 'row', true, { 3 }, fill) show({}, true)");
  world.Step();
  EXPECT_EQ(Bar().BarSize(), 1);
  world.Run("show(range(1000), true) show({ 1 }, true)");
  EXPECT_EQ(Bar().BarSize(), 1) << "one record has bounds of its own";
  world.Run("show({}, true)");
  world.Run("view:AddExtraItems('row', true, range(3), fill)");
  MoveView({0, 1});  // out of the stable area, which lies ahead: only that refreshes the window
  world.Step();
  EXPECT_EQ(InView(), "0-2:3");

  world.Run("show(range(1000), true) view:PreviewIndex(900, true) view:ClearAllItems()");
  world.Step();
  EXPECT_EQ(InstanceCount(), 0);
  world.Run("view:AddExtraItems('row', true, range(3), fill) view:PreviewIndex(0, true)");
  EXPECT_EQ(InView(), "0-2:3");
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

TEST_P(KitListView, AnAnimatedSwapMovesAddsAndRemoves) {
  MakeList();
  world.Run("show({ 1, 2, 3 }, true)");
  // Held by reference, since Row(1) no longer finds the instance once it is being removed and has
  // its template's name back. The reference turns false when the node is destroyed.
  const Engine::Ref<Node> removed = Row(1);
  world.Run("show({ 3, 2, 4 }, false, true)");
  // Half of a move that takes 0.3 seconds. Record 3 is on its way from 50 to 250 and so at 150.
  // Record 4 is half grown, with an alpha halfway between 0.01 and 1.
  world.Step(1, 0.15);
  EXPECT_NEAR(HeightOf(3), 150, 0.1);
  EXPECT_NEAR(HeightOf(4), 75, 0.1);
  EXPECT_NEAR(Row(4)->LocalScale().x, 0.5, 0.01);
  EXPECT_NEAR(AlphaOf(4), 0.505, 0.01);
  EXPECT_NEAR(removed->LocalPosition().y, 275, 0.1);
  EXPECT_EQ(removed->Name(), "row");
  EXPECT_FALSE(removed->Get<Engine::BoxCollider>()->IsEnabled());

  // The same records again must not restart the animation. After 0.225 of 0.3 seconds record 3 has
  // done three quarters of its way: 50 + 150 = 200.
  world.Run("show({ 3, 2, 4 }, false, true)");
  world.Step(1, 0.075);
  EXPECT_NEAR(HeightOf(3), 200, 0.1) << "the running move goes on";
  world.Step(1, 0.1);
  EXPECT_FALSE(removed);
  EXPECT_EQ(HeightOf(3), 250);
  EXPECT_EQ(AlphaOf(4), 1);
}

TEST_P(KitListView, ARowThatIsPressedWhileItGrowsInIsWholeAfterARefresh) {
  MakeList();
  world.Run("show({ 1, 2 }, true) show({ 1, 2, 3 }, false, true)");
  world.Step(1, 0.1);
  const auto* camera = At(IsFirst() ? "view/mover" : "camera")->Get<Engine::Camera>();
  Press(Vector2(camera->WorldToScreen(Row(3)->Position())));
  // Makes sure that the press met the row while it was still growing; otherwise the rest would
  // prove nothing.
  ASSERT_LT(Row(3)->LocalScale().x, 1);
  world.Run("show({ 1, 2, 3 }, false)");
  world.Step();
  EXPECT_EQ(Row(3)->LocalScale().x, 1);
  EXPECT_EQ(AlphaOf(3), 1);
}

TEST_P(KitListView, AHorizontalEntryFollowsTheCurves) {
  MakeList("Horizontal");
  world.Run(
      "view:SetHorizontalAnimValue(0.24, 2) view:AddItems('card', true, range(9), fill) view:UpdateView(true, true)");
  world.Step(1, 0.24);
  // The cards enter one after another: the first has already grown past its full size while the
  // second is still at 0.
  EXPECT_NEAR(Row(0)->LocalScale().x, 1.08, 0.01);
  EXPECT_NEAR(Row(1)->LocalScale().x, 0, 0.01);
  EXPECT_GT(HeightOf(1), 9);
  EXPECT_EQ(Row(2)->LocalScale().x, 1);
  world.Step(1, 2);
  EXPECT_THAT(Row(1)->LocalPosition(), IsNear(0, 0));
}

TEST_P(KitListView, PreviewsTravelAndSearch) {
  MakeList();
  world.Run("show(range(100), true) done = 0 function count() done = done + 1 end view:PreviewIndex(10, true, count)");
  EXPECT_THAT(Middle(), IsNear(0, -750));
  // After an immediate jump the second generation calls back at once and the first has not yet
  // done so. After a travelled preview, below, both have called exactly once.
  EXPECT_EQ(world.Run("return done"), IsFirst() ? "0" : "1");

  world.Run("done = 0 view:PreviewIndex(50, false, count, Engine.Vector2(0, 20))");
  EXPECT_THAT(Middle(), IsNear(0, -750));
  world.Step(80);
  // Record 50 lies at 250 - 5000 = -4750, and the offset adds 20. The view then spans -4430 to
  // -5030 and cuts through records 47 and 53, which makes seven in view.
  EXPECT_THAT(Middle(), IsNear(0, -4730));
  EXPECT_EQ(InView(), "47-53:7");
  EXPECT_EQ(world.Run("return done"), "1");

  // Record 30 is far out of view here, so the search by name has to reach records that are not
  // shown. A name that is not found gives False and leaves the view where it is.
  EXPECT_EQ(world.Run("return view:PreviewTrans('[30]row', true)"), "True");
  EXPECT_THAT(Middle(), IsNear(0, -2750));
  EXPECT_EQ(world.Run("return view:PreviewTrans('none', true, nil, Engine.Vector2(0, 0))"), "False");
  EXPECT_THAT(Middle(), IsNear(0, -2750));
  EXPECT_EQ(InView(), "27-33:7");
}

TEST_P(KitListView, AListThatCannotBeDraggedShowsNoItemThatCan) {
  MakeList();
  world.Run("show(range(100), true) view:Draggable(false) view:PreviewIndex(50, true)");
  Drag({0, 100});
  EXPECT_THAT(Middle(), IsNear(0, -4750));
  // Rows that were made while dragging was off may be used again after it is on, so each drag
  // relay among them has to be enabled by then.
  world.Run("view:PreviewIndex(0, true) view:Draggable(true) view:PreviewIndex(50, true)");
  for (const Node* row : At("view/content")->Children()) {
    const auto* relay = row->Get<Engine::KitDragRelay>();
    EXPECT_TRUE(!relay || relay->IsEnabled()) << row->Name();
  }
}

TEST_P(KitListView, TellsOfPressesAndPulls) {
  MakeList();
  world.Run(R"(show(range(100), true) heard = ''
    view:SetPressCallback(function(pressed) heard = heard .. (pressed and 'down ' or 'up ') end)
    view:SetDragTopCallback(function() heard = heard .. 'top' end, 50)
    view:SetDragInViewCallback(7, function(isInView) seventh = isInView end))");
  Drag({0, -100});
  // Record 7 lies at -450, below the view's lower edge at -300. Pulling up by 300 later brings it
  // in. The script's tostring writes "false", while Run itself returns a boolean as "True".
  EXPECT_EQ(world.Run("return heard .. tostring(seventh)"), "down up topfalse");
  world.Step(60);
  Drag({0, 300});
  EXPECT_EQ(world.Run("return seventh"), "True");
}

TEST_P(KitListView, CallbacksMayChangeOrDestroyTheList) {
  MakeList();
  world.Run(R"(
    view:AddItems('row', true, range(50), function(row, value)
      if value == 1 then error('bad row') end
      if value == 3 then view:ClearAllItems() show({ 7, 8 }, true) end
    end)
    view:UpdateView(true))");
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("bad row")));
  EXPECT_EQ(InView(), "0-1:2");
  EXPECT_EQ(HeightOf(8), 150);

  world.Run(
      "view:AddItems('row', false, range(50), function() Engine.Scene.DestroyNow(screen) end) view:UpdateView(true)");
  world.Step();
  EXPECT_FALSE(view);
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

TEST_P(KitListView, BadInput) {
  MakeList();
  world.Run("view:AddItems('row', true, { 1 }, fill) view:AddItems('none', true, { 2, 3 }) show({ 4 }, true, nil)");
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("need_anim is null: True"), HasSubstr("ContainsKey:none")));
  // Records gather until UpdateView: 1 comes first and 4 second, at 150. Those of the unknown
  // template take no place.
  EXPECT_EQ(HeightOf(4), 150);

  // Each entry is a template's number, counted from 1, and how many records to make of it. "9:1"
  // and "x" give one warning each, "2:2" makes two cards and "1:1" then a row.
  world.Run("view:OnStart() view:SetEditorItems('2:2,9:1,x,1:1') view:UseEditorItems() view:UpdateView()");
  EXPECT_EQ(world.log.Texts(Engine::LogType::Warning).size(), 2u);
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("re_position is null: True")));
  // Two numbers joined as text: two cards, at 0 and 1, and the first row at index 2.
  EXPECT_EQ(world.Run("return view:GetIdxList('card').Count .. view:GetIdxList('row')[0]"), "22");

  world.SetGlobal("bare", world.Make("bare")->Add(IsFirst() ? "MVListView" : "MVListView2"));
  world.Run("bare:AddItems('row', true, { 1 }) bare:UpdateView(true)");
  world.Step(3);
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("\"bare\" has no m_objects_panel_trans")));
}

INSTANTIATE_TEST_SUITE_P(Generation, KitListView, testing::Values(1, 2));

}  // namespace
