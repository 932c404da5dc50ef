/*
 * Drives widgets of the older kit, mostly through their script methods, and checks the nodes,
 * places, sizes and errors that come out. A test writes its widget as markup, BuildWidget
 * publishes the tested component as the script global "widget", and scripts then hand over data
 * and call methods such as UpdateView, which does the laying out. The rename function that scripts
 * pass along gives items distinct names, so that a path such as widget/panel/[1]line leads to one
 * of them. The reward test at the end runs on KitViewWorld instead, once for either generation of
 * scroll views.
 */
#include "engine/kit/KitDragRelay.h"
#include "engine/kit/KitPicture.h"
#include "engine/text/Text.h"
#include "ui/legacy/KitWorld.h"
#include "ui/legacy/widgets/MVTabGroup.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

class KitWidgets : public KitWorld {
 protected:
  // A node "widget" with that component, which becomes the global of that name.
  void BuildWidget(const std::string& kind, const std::string& attributes, const std::string& inner) {
    // The inner markup lands inside the widget's own node: components in it sit beside the tested
    // one, nodes in it become its children.
    BuildScreen("<Node name='widget'><" + kind + " " + attributes + "/>" + inner + "</Node>");
    world.SetGlobal("widget", At("widget")->Get(kind));
    // A callback for AddItems that puts the value before the node's name: 'line' with the value 1
    // becomes '[1]line'.
    world.Run("function rename(node, value) node.name = '[' .. value .. ']' .. node.name end");
  }
  // The templates are children of the same panel that receives the items. The widget starts 400
  // wide and the panel 300, so a test can tell whose width was taken over.
  void BuildList(const std::string& kind, const std::string& templates, const std::string& attributes = "") {
    BuildWidget(kind, "m_objects_panel_trans='widget/panel' " + attributes,
                "<RenderContainer m_size='400 50'/><Node name='panel'>"
                "<RenderContainer m_size='300 50' m_auto_height='true' m_pivot='CenterCenter'/>" +
                    templates + "</Node>");
  }
  // The group's list is a copy of the children at this moment, so the looks have to exist already,
  // and a child added later is not switched.
  static void LinkTabs(Node* group) {
    group->Add<MVTabGroup>()->m_trans_list.assign(group->Children().begin(), group->Children().end());
  }
  template <class Part = Engine::KitWidget>
  Part& PartAt(std::string_view path) const {
    return *Engine::Ref<Part>(Engine::Ref<Node>(At(path))->Get<Part>());
  }
  Vector2 OwnSize() const { return PartAt<RenderContainer>("widget").m_size; }
};

TEST_F(KitWidgets, AListTakesTheSizeOfItsItems) {
  BuildList("MVList", Box("line", 200, 40) + Box("gap", 200, 10));
  world.Run("widget:AddItems('line', { 1, 2 }, rename) widget:AddItems('gap', { 3 }, rename) widget:UpdateView()");
  EXPECT_THAT(ActiveChildren(At("widget/panel")), ElementsAre("[1]line", "[2]line", "[3]gap"));
  // 40 + 40 + 10 = 90 high, as both AddItems calls belong to one batch. The width follows the
  // panel's 300 instead of the widget's own 400.
  EXPECT_THAT(OwnSize(), IsAt(300, 90));

  // Items added after an UpdateView begin a new batch, so the height is 40 and not 130. With
  // m_auto_width the width comes from the item.
  world.Run("widget.m_auto_width = true widget:AddItems('line', { 4 }, rename) widget:UpdateView()");
  EXPECT_THAT(OwnSize(), IsAt(200, 40));
  // The place shifts by half of what the widget is narrower than the panel: (300 - 200) / 2 = 50.
  EXPECT_THAT(LocalAt("widget/panel"), IsAt(50, 0));
  world.Run("widget.m_auto_width = false widget:UpdateView() widget:ClearAllItems()");
  EXPECT_THAT(OwnSize(), IsAt(300, 0));
  world.Step();
  EXPECT_EQ(world.Run("widget:SetEditorItems('') return widget.m_editor_item_str_list"), "1:1,2:1");
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

TEST_F(KitWidgets, OptionsLieAtTheirOffsets) {
  BuildList("MVSelect", Box("option", 100, 40));
  // Offsets go by position: the first entry moves option 1 to 10, 5, while the second cannot be
  // read as numbers and leaves option 2 at 0, 0.
  world.Run(
      "widget:SetOffsetListData(2, '10:5:0,bad,-10:5') widget:AddItems('option', { 1, 2 }, rename) "
      "widget:UpdateView()");
  EXPECT_THAT(LocalAt("widget/panel/[1]option"), IsAt(10, 5));
  EXPECT_THAT(LocalAt("widget/panel/[2]option"), IsAt(0, 0));
  world.Run("widget:UpdateView()");
  EXPECT_THAT(OwnSize(), IsAt(0, 0));
}

TEST_F(KitWidgets, AGridBuildsItsRowsFromThePool) {
  BuildWidget("MVGrid",
              "m_objects_panel_trans='widget/rows' m_grid_root_trans='widget/rows' m_grid_pool_root='widget/pool' "
              "m_row_width='500' "
              "m_col_style='1:4' m_cell_tb_padding='5' m_row_min_height='20'",
              "<RenderContainer/><Node name='rows'><RenderContainer m_size='500 0' m_auto_height='true'/></Node><Node "
              "name='pool'>" +
                  Box("grid_list_item", 500, 40,
                      "<Node name='row_bg_status'>" + Box("header_bg", 2, 2) + Box("highlight_bg", 2, 2) +
                          Box("normal_bg", 2, 2) +
                          "</Node><Node name='cell_content'><Node name='cell_item_content'/><Node "
                          "name='cell_line_content'/></Node>") +
                  Box("row_line_item", 500, 2) + "<Node name='cell_item'/>" + Box("cell_line", 2, 2) +
                  Box("cell", 50, 30) + "</Node>");
  // The pool's row is the template for the rows, so its looks have to be linked before the first
  // UpdateView copies it.
  LinkTabs(At("widget/pool/grid_list_item/row_bg_status"));
  // Four cells for three columns. The last callback notes the width that a cell is given; on the
  // first run it can come no earlier than UpdateView, which brings the number of columns.
  const std::string fill =
      "widths = '' widget:AddItems('cell', { 1, 2, 3, 4 }, rename, function(_, w) widths = widths .. w .. ' ' end) ";
  // With the style 1:4 the first column takes a quarter of the row, 500 / 4 = 125, and the two
  // others share the rest, 375 / 2 = 187.5, cut to 187. The fourth cell opens the second row and
  // so is 125 again.
  EXPECT_EQ(world.Run(fill + "widget:UpdateView(3, 1) return widths"), "125 187 187 125 ");
  const std::string row = "widget/rows/grid_list_item[0]/", cells = row + "cell_content/cell_item_content/";
  // Places are middles counted from the middle of the row: -250 + 62.5 = -187.5, then -125 + 93.5
  // = -31.5 and 62 + 93.5 = 155.5, with the fraction dropped.
  EXPECT_THAT(std::vector({LocalAt(cells + "[1]cell_item").x, LocalAt(cells + "[2]cell_item").x,
                           LocalAt(cells + "[3]cell_item").x}),
              ElementsAre(-187, -31, 155));
  EXPECT_EQ(LocalAt(row + "cell_content/cell_line_content/[2]cell_line").x, 62);
  EXPECT_THAT(ActiveChildren(At(row + "row_bg_status")), ElementsAre("header_bg"));
  // A row is as high as the cell's 30 with 5 above and below, plus 2 for the line: 42, which is
  // over the minimum of 20. Two rows make 84.
  EXPECT_THAT(PartAt("widget/rows/grid_list_item[1]/row_bg_status/highlight_bg").LocalSize(), IsAt(500, 42));
  EXPECT_EQ(OwnSize().y, 84);

  // Filling the grid again has to reuse the nodes of the first time, so the count may not grow.
  const int nodes = World::NodeCount();
  world.Run(fill + "widget:UpdateView(3, 1)");
  EXPECT_EQ(World::NodeCount(), nodes);
  EXPECT_THAT(TakeErrors(), IsEmpty());

  // A share of 1:0 is reported, and the rows are built all the same: four cells in two columns
  // give two rows, and with a line for each the parent has 4 children.
  world.Run(fill + "widget.m_col_style = '1:0' widget:UpdateView(2, 0)");
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("1:0")));
  EXPECT_EQ(At("widget/rows")->ChildCount(), 4);
  world.Run("widget.m_col_style = '1:2' widget:UpdateView(0, 0)");
  EXPECT_EQ(At("widget/rows")->ChildCount(), 0);
  EXPECT_THAT(PartAt<RenderContainer>("widget/rows").m_size, IsAt(500, 0));
  world.Run("widget:SetEditorItems(2, 1, 3) widget:UseEditorItems()");
  EXPECT_EQ(At("widget/rows")->ChildCount(), 6);
}

TEST_F(KitWidgets, AMarqueePlaysItsRounds) {
  BuildList("MVMarquee", Box("news", 200, 40, "<Node name='text'><RenderContainer m_size='100 40'/><KitLabel/></Node>"),
            "m_editor_item_param='h:2'");
  // An UpdateView without items and one whose item came without a callback both have to pass. Item
  // 0 is gone once the next batch plays.
  world.Run("widget:UpdateView(0, -1) widget:AddItems('news', { 0 }) widget:UpdateView(0, -1)");
  world.Run("widget:AddItems('news', { 1, 2 }, rename) widget:UpdateView(1, 1)");
  // After one second the first item is still at 300, the width of the panel; another 1.5 seconds
  // take it to -150.
  world.Step(4, 0.25);
  EXPECT_THAT(ActiveChildren(At("widget/panel")), ElementsAre("[1]news"));
  EXPECT_THAT(LocalAt("widget/panel/[1]news"), IsAt(300, 0));
  world.Step(6, 0.25);
  EXPECT_THAT(LocalAt("widget/panel/[1]news"), IsAt(-150, 0));
  world.Step(30, 0.25);
  EXPECT_THAT(ActiveChildren(At("widget/panel")), ElementsAre("[2]news"));
  EXPECT_THAT(LocalAt("widget/panel/[2]news"), IsAt(0, 0));
  world.Run("widget:SetActiveIndex(2)");
  EXPECT_THAT(TakeErrors(), ElementsAre("select index error"));
}

TEST_F(KitWidgets, AProgressBarShowsItsGain) {
  BuildWidget("MVProgress", "",
              "<Node name='progress_before'><KitSlider/></Node><Node name='progress_after'><KitSlider/></Node>");
  // The second slider shows the value with its gain, (30 + 20) / 100 = 0.5. Without a gain it is
  // emptied instead of repeating the 0.3 of the first.
  for (const auto& [gain, after] : {std::pair{"20", 0.5f}, {"0", 0.0f}}) {
    world.Run(Engine::Format("widget:UpdateView(30, 100, {0})", gain));
    EXPECT_FLOAT_EQ(PartAt<Engine::KitSlider>("widget/progress_before").Value(), 0.3f);
    EXPECT_FLOAT_EQ(PartAt<Engine::KitSlider>("widget/progress_after").Value(), after);
  }
}

TEST_F(KitWidgets, AStepBarMarksItsThresholds) {
  BuildWidget("MVProgressStepBar", "",
              "<KitSlider foreground='widget/fill'/><Node name='fill'><KitSprite drawType='Filled' width='300'/></Node>"
              "<Node name='step_root'><Node name='step_item'><Node name='label_desc'><KitLabel/></Node><Node "
              "name='split_sp'/></Node></Node>");
  // The order counts, as 50 and -9 go on with the thresholds given before them. Three thresholds
  // are three equal parts of the bar: 400 fills two of them and a quarter of the third, (400 -
  // 200) / (1000 - 200), hence 2.25 / 3 = 0.75; 50 is half of the first part, 0.5 / 3 = 1 / 6. An
  // empty list gives a full bar.
  for (const auto& [arguments, value] : {std::pair{"2", 2 / 3.0f},
                                         {"5, {}", 1.0f},
                                         {"400, { 100, 200, 1000 }", 0.75f},
                                         {"50", 1 / 6.0f},
                                         {"-9", 0.0f}}) {
    world.Run(Engine::Format("widget:UpdateView({0})", arguments));
    EXPECT_FLOAT_EQ(PartAt<Engine::KitSlider>("widget").Value(), value) << arguments;
  }
  Texts markers;
  // The marks stand at the ends of the thirds of a bar of 300, the first at -150 + 100 = -50. The
  // one at the bar's end hides its split_sp.
  for (Node* marker : At("widget/step_root")->Children()) {
    if (!marker->IsActive()) continue;
    markers.push_back(Engine::Format("{0} {1} {2}", marker->LocalPosition().x,
                                     marker->GetBelow<Engine::KitLabel>()->Text(),
                                     marker->Find("split_sp")->IsActive()));
  }
  EXPECT_THAT(markers, testing::UnorderedElementsAre("-50 (100) True", "50 (200) True", "150 (1,000) False"));
}

TEST_F(KitWidgets, APercentBarFollowsItsChances) {
  const std::string looks = Box("selected_tab_status", 2, 2) + "<Node name='unselect_tab_status'/>";
  BuildWidget("MVPercent", "",
              "<RenderContainer m_size='400 40'/><Node name='grid_root'>" + Box("[0]equip_quality_btn", 2, 2, looks) +
                  Box("[1]equip_quality_btn", 2, 2, looks) + "</Node>");
  for (Node* segment : At("widget/grid_root")->Children()) {
    LinkTabs(segment);
    // Added after LinkTabs, so the caption is not one of the looks that the segment switches
    // between and stays active beside the chosen one.
    world.Make("desc", segment)->Add<Engine::KitLabel>();
  }
  const std::string first = "widget/grid_root/[0]equip_quality_btn", second = "widget/grid_root/[1]equip_quality_btn";
  // An UpdateView before SetData is reported. A chance may be a number or a text that holds one,
  // and the last argument counts from zero, so 1 chooses the second segment.
  world.Run("widget:UpdateView() widget:SetData(2, { 70, '30' }, 1) widget:UpdateView()");
  EXPECT_THAT(world.ErrorOf("widget:SetData(2, { 1, 'x' }, 0)"), HasSubstr("no number"));
  // One chance for two segments and a third segment without a node are both reported, and the bar
  // keeps its last good state, which the checks below read.
  world.Run("widget:SetData(2, { 1 }, 0) widget:UpdateView() widget:SetData(3, { 1, 2, 3 }, 0) widget:UpdateView()");
  EXPECT_THAT(TakeErrors(), ElementsAre("param error", HasSubstr("1 chances"), HasSubstr("[2]equip_quality_btn")));
  // The widths fit 120 for a segment plus its share of the remaining 160: 120 + 0.7 * 160 = 232
  // and 120 + 0.3 * 160 = 168. The middles on a bar of 400 are then -200 + 116 = -84 and 32 + 84 =
  // 116.
  EXPECT_THAT(Vector2(PartAt(first).Width(), LocalAt(first).x), IsAt(232, -84));
  EXPECT_THAT(Vector2(PartAt(second).Width(), LocalAt(second).x), IsAt(168, 116));
  EXPECT_EQ(PartAt<Engine::KitLabel>(second + "/desc").Text(), "30%");
  EXPECT_THAT(ActiveChildren(At(second)), ElementsAre("selected_tab_status", "desc"));
}

TEST_F(KitWidgets, AButtonGroupSwitchesItsPages) {
  const std::string looks = "<Node name='selected_tab_status'/><Node name='unselect_tab_status'/>";
  BuildWidget("MVButtonGroup", "",
              "<Node name='a_group_btn'>" + looks + "</Node><Node name='b_group_btn'>" + looks +
                  "</Node><Node name='pages'><Node name='a_tab_status'/><Node name='b_tab_status'/></Node>");
  // The node "pages" gets its tab group here too, which m_tab_group_list needs below.
  for (Node* child : At("widget")->Children()) LinkTabs(child);
  auto& group = PartAt<MVButtonGroup>("widget");
  group.m_trans_list = {At("widget/a_group_btn"), At("widget/b_group_btn")};
  group.m_tab_group_list = {&PartAt<MVTabGroup>("widget/pages")};
  world.Run("widget:Click('c')");
  EXPECT_THAT(TakeErrors(), ElementsAre("[Error! not exist button group]widget>c"));
  EXPECT_THAT(ActiveChildren(At("widget/pages")), ElementsAre("a_tab_status"));

  // A click on the button's own tab group reaches the MVButtonGroup, which shows the page with the
  // same prefix and turns the other button to its unselected look.
  PartAt<MVTabGroup>("widget/b_group_btn").OnHandleClick();
  EXPECT_THAT(ActiveChildren(At("widget/pages")), ElementsAre("b_tab_status"));
  EXPECT_THAT(ActiveChildren(At("widget/a_group_btn")), ElementsAre("unselect_tab_status"));
}

TEST_F(KitWidgets, ASwipeIsLongAndSideways) {
  BuildWidget("MVDrag", "", "<BoxCollider size='400 400 0'/>");
  world.Run("widget:SetCallback(function() heard = 'left' end, function() heard = 'right' end, 50)");
  // A swipe counts when it goes further than 50 sideways and is not steeper than that: -75, 100 is
  // too steep, and 50, 0 reaches the limit without passing it.
  for (const auto& [swipe, heard] :
       {std::pair{Vector2{-75, 25}, "left"}, {{-75, 100}, ""}, {{50, 0}, ""}, {{60, -15}, "right"}}) {
    world.Run("heard = ''");
    Press({640, 360});
    MoveTo(Vector2{640, 360} + swipe);
    Release(Vector2{640, 360} + swipe);
    EXPECT_EQ(world.Run("return heard"), heard);
  }
}

TEST_F(KitWidgets, AViewDocSetsTextsByPath) {
  // A line of the doc needs a path and an id. The line with a single word and the empty one give
  // no entry, which leaves two ids.
  BuildWidget("MVViewDoc", "m_doc='a 1001&#10;alone&#10;&#10;b 1002&#10;'",
              "<Node name='a'><Text/></Node><Node name='b'><Text/></Node>");
  EXPECT_EQ(world.Run("widget:Init() return table.concat(widget:GetIdList(), ' ')"), "1001 1002");
  // The third text has no path to go to and is ignored. A text with STRING0 becomes a pattern, and
  // a new pattern replaces the old one without a second MVDynDoc.
  world.Run("widget:SetTexts({ 'plain', 'old STRING0', 'surplus' }) widget:SetTexts({ 'plain', 'level STRING0' })");
  EXPECT_EQ(At("widget/b")->GetAll("MVDynDoc").size(), 1u);
  // A text for a path with a pattern fills its slot, giving "level 7"; a path without one shows
  // the text as it is.
  world.Run("widget:SetTexts({ 'plain', '7' })");
  EXPECT_EQ(PartAt<Engine::Text>("widget/a").GetText(), "plain");
  EXPECT_EQ(PartAt<Engine::Text>("widget/b").GetText(), "level 7");
}

TEST_F(KitWidgets, GreyGoesBackToTheFirstColours) {
  BuildWidget("RestoreGrayColor", "",
              "<KitSprite colour='#FF0000FF'/><BoxCollider/><Node name='text' active='false'><KitLabel/></Node>");
  // The second call must not take the grey for the first colours, or the red could not come back.
  world.Run("widget:SetGray() widget:SetGray()");
  EXPECT_EQ(PartAt("widget").GetColour(), Engine::Colour::Black);
  EXPECT_EQ(Engine::Colour32(PartAt("widget/text").GetColour()), Engine::Colour32(199, 200, 200));
  EXPECT_FALSE(PartAt<Engine::BoxCollider>("widget").IsEnabled());
  At("widget")->SetActive(false);
  EXPECT_EQ(PartAt("widget").GetColour(), Engine::Colour::Red);
  EXPECT_TRUE(PartAt<Engine::BoxCollider>("widget").IsEnabled());
}

using KitReward = KitViewWorld;

TEST_P(KitReward, CoversItsPlaceholderAndSurvivesAReload) {
  BuildView("MVScrollView", "Vertical", Box("slot", 120, 120, "<MVReward scale='2'/>"));
  world.SetGlobal("reward", At("view/content/slot")->Get("MVReward"));
  world.Run("reward:UpdateView('coin', function(icon) placed = icon.name end, function() clicked = true end)");
  world.Step();
  Press({640, 360});
  Release({640, 360});
  EXPECT_EQ(world.Run("return placed .. tostring(clicked) .. reward:GetDepth()"), "slottrue0");
  EXPECT_EQ(At("view/content/slot")->LocalScale(), Engine::Vector3(1.2f, 1.2f, 0));
  // Held by reference, because the path stops leading to the icon once it is put away.
  const Engine::Ref<Node> icon = At("view/content/slot/slot");
  // 60 times the scale of 2 covers the slot's 120.
  EXPECT_THAT(icon->Get<Engine::BoxCollider>()->Size(), IsAt(60, 60));
  EXPECT_TRUE(icon->Get<Engine::KitDragRelay>());

  // An unknown reward is reported, and the icon goes back under reward_root with the name coin
  // instead of slot.
  world.Run("reward:UpdateView('none')");
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("ContainsKey:none")));
  EXPECT_EQ(icon->Parent()->Name() + "/" + icon->Name(), "reward_root/coin");
  // Takes the stored icon away together with its root, as a reload would; the next UpdateView has
  // to make a new one.
  Engine::DestroyNow(icon->Parent());
  world.Run("reward:UpdateView('coin')");
  EXPECT_EQ(At("view/content/slot")->ChildCount(), 1);
}

INSTANTIATE_TEST_SUITE_P(Generation, KitReward, testing::Values(1, 2));

}  // namespace
