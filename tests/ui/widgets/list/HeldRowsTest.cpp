/*
 * Plays HeldRowsGame on seven setups of a list, a grid and a list view. The test's parameter
 * decides which markup the constructor builds and how Show hands the model to the widget. The game
 * then works through the overrides: it asks where a button is and what lies in front there, sends
 * touches, and hears of taps through the handler that Bind has set. Change adds operations that
 * only the list view has.
 */
#include "engine/controls/InputField.h"
#include "engine/pointer/Pointers.h"
#include "engine/text/Text.h"
#include "ui/widgets/groups/MVUIGrid.h"
#include "ui/widgets/groups/MVUIList.h"
#include "ui/widgets/list/HeldRowsGame.h"
#include "ui/widgets/list/MVUIListView.h"
#include "ui/widgets/pointer/MVUIEvent.h"

namespace {

class HeldRows : public HeldRowsGame<WidgetWorld>, public testing::WithParamInterface<std::string> {
 protected:
  HeldRows() {
    const std::string& kind = GetParam();
    const std::string width = kind == "grid" ? "60 " : "300 ";
    const std::string rows = Row("row", width + "90") + Row("done", width + "70");
    std::string list = kind == "notes" ? Note("row", "60 20") + Note("done", "60 40") : rows;
    if (kind == "grid") {
      list = R"(<Node name='list' size='300 9'><MVUIGrid m_col_style='1:3' objPanel='list/grid_root/rows'/>
        <Node name='grid_root'><Node name='rows' size='300 1'><MVUILayout m_autoHeight='true'/></Node><Node name='item_pool'>
          <Node name='grid_list_item'><MVUILayout m_align='Auto'/><Node name='cell_content'>
            <Node name='cell_item_content' size='0 0'/><Node name='cell_line_content' size='0 0'/></Node></Node>
          <Node name='row_line_item' size='1 2'><MVUILayout m_align='Auto'/></Node><Node name='cell_item'><MVUILayout/></Node>
          <Node name='cell_line' size='2 1'/>)" +
             rows + "</Node></Node></Node>";
    } else if (kind == "short" || kind == "nested") {
      const std::string path = kind == "short" ? "list" : "list/content/outer/list";
      list = "<Node name='list' size='300 600'><MVUILayout/><MVUIList objectPanel='" + path + "'/>" + rows + "</Node>";
    }
    // The nested list is wrapped in its outer row first, then in the view, which gives the path
    // list/content/outer/list that was set above.
    if (kind != "grid" && kind != "short") {
      if (kind == "nested") list = "<Node name='outer' size='300 600'><Image/>" + list + "</Node>";
      list = "<Node name='list' size='300 600'><RectangleMask/><MVUIListView content='list/content' direction='" +
             std::string(kind == "sideways" ? "Horizontal" : "Vertical") + "'/><Node name='content'>" + list +
             "</Node></Node>";
    }
    const std::string hiding = kind == "sideways" ? "false" : "true";
    window =
        Build("<Node name='Mail_uiwindow' size='1334 750'><MVUIWindow/><Image/><ViewBaseLua UseGameObjectActive='" +
              hiding + "'/>" + list + "</Node>");
    // The grid and the short list have no view, so this may be null.
    if (View()) View()->Draggable(true);
    if (kind == "by hash") View()->SetReuseByHash();
  }

  static std::string Row(const std::string& name, const std::string& size) {
    return Template(name, size, "<MVUILayout m_align='Auto'/><Node name='text'><Text takesHits='false'/></Node>",
                    "60 60");
  }
  static std::string Note(const std::string& name, const std::string& buttonSize) {
    return Template(name, "300 0",
                    "<MVUILayout m_autoHeight='true'/><Node name='text' size='200 0'><MVUIImgText "
                    "verticalOverflow='Overflow' takesHits='false'/><MVUITextAutoSize/><MVUILayout m_align='Auto' "
                    "m_margin='0 10'/></Node>",
                    buttonSize);
  }
  static std::string Template(const std::string& name, const std::string& size, const std::string& parts,
                              const std::string& buttonSize) {
    // Button and field have to be direct children of the row, because the game compares the
    // button's parent with the field's parent to see which row is typed into.
    return "<Node name='" + name + "' size='" + size + "'><Image/>" + parts + "<Node name='button' size='" +
           buttonSize + "'><Image/><MVUIEvent/></Node><Node name='field'><InputField/></Node><Node name='" + name +
           "'/></Node>";
  }

  template <class List>
  List& Get() const {
    return *window->GetBelow<List>();
  }
  MVUIListView* View() const { return window->GetBelow<MVUIListView>(); }
  static bool IsStatic() { return GetParam() != "notes"; }

  void Show(bool resetPos) override {
    if (GetParam() == "short") {
      AddAll([&](const auto& name, const auto& value) { Get<MVUIList>().AddItems(name, value, fill); });
      Get<MVUIList>().UpdateView();
    } else if (GetParam() == "grid") {
      AddAll([&](const auto& name, const auto& value) {
        Get<MVUIGrid>().AddItems(name, value, fill, [](Node*, int32_t) {});
      });
      Get<MVUIGrid>().UpdateView(3, 0);
    } else if (GetParam() == "nested") {
      // The view has a single item with a constant value. Changes of the model reach the inner
      // list only when this callback runs, and it fills the list below the copy that it is given.
      View()->AddItems("outer", true, {"first"},
                       [this](Node* outer, Engine::Value, int32_t) {
                         auto& list = *outer->GetBelow<MVUIList>();
                         AddAll([&](const auto& name, const auto& value) { list.AddItems(name, value, fill); });
                         list.UpdateView();
                       },
                       {});
      View()->UpdateView(resetPos);
    } else {
      // GetHashFunc is a type, so the other choice is an empty function. The text of a value
      // identifies an item only if the value is its id; an index of 3 would give "3" for whichever
      // item is there.
      const auto hashOf = KnowsIds() && Below(2) ? hash : MVUIListView::GetHashFunc();
      AddAll([&](const auto& name, const auto& value) { View()->AddItems(name, IsStatic(), value, fill, hashOf); });
      View()->UpdateView(resetPos, Below(4) == 0);
    }
  }

  bool ShowsAllRows() const override { return GetParam() == "short" || GetParam() == "grid" || GetParam() == "nested"; }

  // Play calls this only while values are ids and the model isn't empty, so a bare id can serve as
  // the value. After true no Show follows, so a case that changes the model has to tell the view
  // too. After false Play refreshes the list instead.
  bool Change(int32_t index) override {
    if (ShowsAllRows()) return false;
    const auto way = static_cast<float>(Below(900));
    switch (Below(5)) {
      case 0:
        model.erase(model.begin() + index);
        View()->RemoveItems({index});
        return true;
      case 1:
        model.push_back(NewId());
        View()->AddExtraItems(TemplateOf(model.back()), IsStatic(), {model.back()}, fill, {});
        return true;
      case 2:
        ChangeModelAt(index);
        View()->ReplaceItems({index}, TemplateOf(model[index]), IsStatic(), {model[index]}, fill, {});
        return true;
      case 3:
        View()->ScrollTo(GetParam() == "sideways" ? Vector2{way, 0} : Vector2{0, way});
        return true;
      default:
        View()->PreviewIndex(index, Below(2), {});
        return true;
    }
  }

  Vector2 ScreenPlace(const Node* button) override { return OnScreen(button); }
  const Node* FrontAt(Vector2 screenPoint) override {
    const std::vector<Engine::PointerHit> hits = Engine::Pointers::HitsAt(screenPoint);
    return hits.empty() ? nullptr : hits[0].node.Get();
  }
  // Each fill replaces the handler, so a tap reports the id that the row was last filled with.
  void Bind(Node* button, int32_t id) override {
    button->Get<MVUIEvent>()->onClick = [this, id](Node*) { Hear(id); };
  }

  void SetText(Node& row, const std::string& text) override {
    std::string all = text;
    // Gives notes different heights. "Cf 57" gets 5 * 7 + 7 * 20 = 175 dots, "Ci 60" only 35. The
    // text has to end in a digit, as it does with an id.
    if (!IsStatic()) all.append(text.size() * 7 + static_cast<size_t>(text.back() - '0') * 20, '.');
    row.GetBelow<Engine::Text>()->SetText(all);
  }

  Engine::Rectangle ScreenAreaOf(const Node& row) override {
    const Engine::Rectangle area = row.Rect()->Rect();
    return Engine::Rectangle::FromMinMax(OnScreen(&row, area.Min()), OnScreen(&row, area.Max()));
  }

  void TypeInto(Node& row) override { row.GetBelow<Engine::InputField>()->Activate(); }
  const Node* TypedInto() const override {
    const auto* field = Engine::InputField::Focused();
    return field ? field->GetNode().Parent() : nullptr;
  }

  Node* window;
  const MVUIListView::GetHashFunc hash = [](Engine::Value data) { return data.Text(); };
};

// Typing comes first because it needs the mode to be Ids, as it is at the start; Play changes it
// at random.
TEST_P(HeldRows, HearTypingAndTaps) {
  TypeWhileItChanges();
  Play(300);
}

// A name that the code above doesn't mention, such as "upright", gets a vertical list view with
// plain rows.
INSTANTIATE_TEST_SUITE_P(Lists, HeldRows,
                         testing::Values("upright", "by hash", "sideways", "short", "grid", "nested", "notes"));

}  // namespace
