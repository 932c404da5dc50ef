/*
 * Builds the same window twice from template text, fills one copy while it is inactive and the
 * other while it is active, and compares how they look afterwards. The look is a text that
 * Describe writes from the node tree, so a mismatch shows up as a readable difference in names,
 * sizes or places. The cases supply the widgets as template text and the filling as Lua, which
 * reaches the window through the global `window` and writes its labels through `SetText`.
 */
#include "engine/values/Format.h"
#include "ui/widgets/WidgetWorld.h"
#include "ui/widgets/windows/ViewBase.h"

namespace {

// Fills a window before it is shown, and another one while it is in view. They must come out alike.
class FilledWhileHidden : public WidgetWorld {
 protected:
  // The constructor of WidgetWorld has run by now, so the UI root exists before the resources are
  // switched. The templates below name a font by its path, which Build looks up in
  // Engine::Resources.
  FilledWhileHidden() { GameWorld::UseResourcesOfGame(); }

  // The two runs differ in just one thing: whether the window is active while the script and
  // UpdateView run. The rest has to stay the same for both, or the comparison would measure
  // something else.
  std::string Fill(const std::string& content, const std::string& script, bool isHidden) {
    Node* window =
        Build("<Node name='Mail_uiwindow' size='1334 750'><MVUIWindow/><ViewBaseLua/>" + content + "</Node>");
    // This frame passes before the window may be hidden, so both runs hide or fill a window that
    // has gone through the same start.
    world.Step();
    world.SetGlobal("window", window);
    window->SetActive(!isHidden);
    // The helper is defined in the same chunk, ahead of the script, so a script can hand `SetText`
    // to AddItems as its fill callback.
    world.Run("function SetText(node, text) node:GetComponent('Text').text = text end\n" + script);
    window->Get<ViewBase>()->UpdateView();
    window->SetActive(true);
    // Both runs get the same two frames after activation. Layout work that was put off while the
    // window was hidden has to be finished within them.
    world.Step(2);
    std::string look = Describe(*window, "");
    // The text has to be taken before this, since Describe reads the living nodes. Destroying the
    // window here means that the next run doesn't find it beside its own.
    Engine::DestroyNow(window);
    return look;
  }

  // An inactive node, or one without a rectangle, ends the descent: its children are left out too.
  // A node "text" two levels down with a size of 280 x 30 at 0, -40 gives "  text 280 x 30 at 0,
  // -40".
  static std::string Describe(const Node& node, const std::string& indent) {
    if (!node.IsActive() || !node.Rect()) return {};
    const Vector2 size = SizeOf(&node), place = PlaceOf(&node);
    std::string look =
        indent + Engine::Format("{0} {1} x {2} at {3}, {4}\n", node.Name(), size.x, size.y, place.x, place.y);
    // The indent grows by one space a level, so a node that ends up under another parent changes
    // the text even when its size and place are the same.
    for (const Node* child : node.Children()) look += Describe(*child, indent + " ");
    return look;
  }
};

// Each text sizes itself.
std::string SelfSizedLabel(const std::string& name, const std::string& size, const std::string& overflow) {
  // `overflow` is for the horizontal direction alone: "Wrap" breaks lines at the given width,
  // "Overflow" lets a line run on. Vertically the text may always exceed its rectangle.
  return "<Node name='" + name + "' size='" + size + "'><MVUIImgText font='fonts/DejaVuSans' fontSize='20' " +
         "horizontalOverflow='" + overflow +
         "' verticalOverflow='Overflow'/><MVUITextAutoSize/><MVUILayout m_align='Auto'/></Node>";
}

TEST_F(FilledWhileHidden, WidgetsLookAsIfFilledInView) {
  // `what` only names the case in failure messages, `content` goes inside the window node, and
  // `script` is Lua that runs after `window` is set.
  struct Case {
    std::string what, content, script;
  };
  // This is a line of Lua to put before a script. The blank inside the inner quotes keeps repeated
  // copies apart in `words:rep(n)`, and the one after them separates the statement from the script
  // that follows.
  const std::string words = "local words = 'many words that wrap over the lines of a row ' ";
  for (const Case& each : {
           // The repeat count `index % 4 + 1` runs through 1 to 4, so index 5 gets two copies of
           // the words and index 7 gets four. Rows therefore need different heights, which is what
           // a list filled out of view could get wrong. Here the callback has to find the child
           // 'text'; in the next case the row itself is the label, so SetText is passed directly.
           Case{"a list with wrapping rows",
                "<Node name='list' size='300 340'><RectangleMask/><MVUIListView content='list/content' "
                "direction='Vertical'/><Node name='content'><Node name='row' size='300 40'><MVUILayout "
                "m_autoHeight='true'/>" +
                    SelfSizedLabel("text", "280 30", "Wrap") + "</Node></Node></Node>",
                words + R"(local list = window:Find('list'):GetComponent('MVUIListView')
                list:AddItemsByIndexOneType('row', false, 20, list:AddSetItemFunc(function(row, index)
                  SetText(row:Find('text'), words:rep(index % 4 + 1))
                end))
                list:UpdateView(true))"},
           Case{"a list whose rows are labels",
                "<Node name='list' size='300 340'><RectangleMask/><MVUIListView content='list/content' "
                "direction='Vertical'/><Node name='content'><Node name='row' size='280 10'><MVUIImgText "
                "font='fonts/DejaVuSans' fontSize='20' verticalOverflow='Overflow'/><MVUITextAutoSize/></Node></Node>"
                "</Node>",
                words + R"(local list = window:Find('list'):GetComponent('MVUIListView')
                list:AddItems('row', false, { words, words:rep(3), words }, SetText)
                list:UpdateView(true))"},
           Case{"a list that is as wide as its items",
                "<Node name='list' size='300 100'><MVUIList objectPanel='list/panel' autoShrinkWidth='true' "
                "originWidth='600'/><Node name='panel' size='600 60'><MVUILayout m_autoHeight='true'/>" +
                    SelfSizedLabel("word", "100 30", "Overflow") + "</Node></Node>",
                R"(local list = window:Find('list'):GetComponent('MVUIList')
                list:AddItems('word', { 'a', 'some words', 'b' }, SetText)
                list:UpdateView())"},
           Case{"a marquee",
                "<Node name='marquee' size='400 60'><MVUIMarquee objectPanel='marquee/panel'/><Node name='panel'>"
                "<Node name='notice' size='400 40'>" +
                    SelfSizedLabel("label", "400 40", "Overflow") + "</Node></Node></Node>",
                words + R"(local marquee = window:Find('marquee'):GetComponent('MVUIMarquee')
                marquee:AddItems('notice', { words:rep(3) }, function(item, text) SetText(item:Find('label'), text) end, true)
                marquee:UpdateView(0, -1))"},
           Case{"a grid with texts, and with a node that fits its content",
                "<Node name='grid' size='400 300'><MVUIGrid objPanel='grid/grid_root/rows' m_col_style='2:5'/>"
                "<Node name='grid_root'><Node name='rows' size='400 0'><MVUILayout m_autoHeight='true'/></Node>"
                "<Node name='item_pool' active='false'><Node name='grid_list_item'><MVUILayout m_align='Auto'/>"
                "<Node name='row_bg_status'><Node name='header_bg'/><Node name='normal_bg'/></Node><Node "
                "name='cell_content'>"
                "<Node name='cell_item_content' size='0 0'/><Node name='cell_line_content' size='0 0'/></Node></Node>"
                "<Node name='row_line_item' size='1 2'><MVUILayout m_align='Auto'/></Node><Node name='cell_item'/>"
                "<Node name='cell_line' size='2 1'><Image/></Node>" +
                    SelfSizedLabel("text", "100 32", "Wrap") +
                    "<Node name='fitted' size='90 10'><Text font='fonts/DejaVuSans' fontSize='20'/>"
                    "<SizeFitter verticalFit='Preferred'/></Node></Node></Node></Node>",
                words + R"(local grid = window:Find('grid'):GetComponent('MVUIGrid')
                grid:AddItems('text', { 'a', words, 'b' }, SetText)
                grid:AddItems('fitted', { words }, SetText)
                grid:UpdateView(2, -1))"},
           Case{"labels in a layout",
                "<Node name='box' size='300 100'><MVUILayout m_autoHeight='true'/>" +
                    SelfSizedLabel("a", "200 10", "Wrap") + SelfSizedLabel("b", "200 10", "Wrap") + "</Node>",
                words + R"(SetText(window:Find('box/a'), words:rep(2))
                SetText(window:Find('box/b'), words))"},
       }) {
    // The window filled in view sets the standard; no sizes are written down here, so a change of
    // font or spacing affects both sides alike.
    const std::string inView = Fill(each.content, each.script, false);
    EXPECT_EQ(Fill(each.content, each.script, true), inView) << each.what;
    // A script that fails in both runs would leave two equally empty windows that match, so the
    // log has to be empty too. Reading it also clears it for the next case.
    EXPECT_THAT(TakeErrors(), testing::IsEmpty()) << each.what;
  }
}

}  // namespace
