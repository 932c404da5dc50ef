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
    const std::string row =
        "<Node name='row' size='300 90'><Image/><Node name='button' size='60 60'><Image/><MVUIEvent/></Node><Node "
        "name='text'><Text takesHits='false'/></Node><Node name='field'><InputField/></Node></Node>";
    const std::string note =
        "<Node name='row' size='300 0'><Image/><MVUILayout m_autoHeight='true'/><Node name='button' size='60 "
        "20'><Image/>"
        "<MVUIEvent/></Node><Node name='text' size='200 0'><MVUIImgText verticalOverflow='Overflow' takesHits='false'/>"
        "<MVUITextAutoSize/><MVUILayout m_align='Auto' m_margin='0 10'/></Node><Node "
        "name='field'><InputField/></Node></Node>";
    std::string list = kind == "notes" ? note : row;
    if (kind == "grid") {
      list = R"(<Node name='list' size='300 9'><MVUIGrid m_col_style='1:3' objPanel='list/grid_root/rows'/>
        <Node name='grid_root'><Node name='rows' size='300 1'><MVUILayout m_autoHeight='true'/></Node><Node name='item_pool'>
          <Node name='grid_list_item'><MVUILayout m_align='Auto'/><Node name='cell_content'>
            <Node name='cell_item_content' size='0 0'/><Node name='cell_line_content' size='0 0'/></Node></Node>
          <Node name='row_line_item' size='1 2'><MVUILayout m_align='Auto'/></Node><Node name='cell_item'><MVUILayout/></Node>
          <Node name='cell_line' size='2 1'/>)" +
             row + "</Node></Node></Node>";
    } else if (kind == "short" || kind == "nested") {
      const std::string path = kind == "short" ? "list" : "list/content/outer/list";
      list = "<Node name='list' size='300 600'><MVUILayout/><MVUIList objectPanel='" + path + "'/>" + row + "</Node>";
    }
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
    if (View()) View()->Draggable(true);
    if (kind == "by hash") View()->SetReuseByHash();
  }

  template <class List>
  List& Get() const {
    return *window->GetBelow<List>();
  }
  MVUIListView* View() const { return window->GetBelow<MVUIListView>(); }
  static bool IsStatic() { return GetParam() != "notes"; }

  void Show(bool resetPos) override {
    if (GetParam() == "short") {
      Get<MVUIList>().AddItems("row", Values(), fill);
      Get<MVUIList>().UpdateView();
    } else if (GetParam() == "grid") {
      Get<MVUIGrid>().AddItems("row", Values(), fill, [](Node*, int32_t) {});
      Get<MVUIGrid>().UpdateView(3, 0);
    } else if (GetParam() == "nested") {
      View()->AddItems("outer", true, {"first"},
                       [this](Node* outer, Engine::Value, int32_t) {
                         outer->GetBelow<MVUIList>()->AddItems("row", Values(), fill);
                         outer->GetBelow<MVUIList>()->UpdateView();
                       },
                       {});
      View()->UpdateView(resetPos);
    } else {
      View()->AddItems("row", IsStatic(), Values(), fill, KnowsIds() && Below(2) ? hash : MVUIListView::GetHashFunc());
      View()->UpdateView(resetPos, Below(4) == 0);
    }
  }

  bool ShowsAllRows() const override { return GetParam() == "short" || GetParam() == "grid" || GetParam() == "nested"; }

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
        View()->AddExtraItems("row", IsStatic(), {model.back()}, fill, {});
        return true;
      case 2:
        model[index] = NewId();
        View()->ReplaceItems({index}, "row", IsStatic(), {model[index]}, fill, {});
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
  void Bind(Node* button, int32_t id) override {
    button->Get<MVUIEvent>()->onClick = [this, id](Node*) { Hear(id); };
  }

  void SetText(Node& row, const std::string& text) override {
    std::string all = text;
    if (!IsStatic()) all.append(text.size() * 7 + static_cast<size_t>(text.back() - '0') * 20, '.');
    row.GetBelow<Engine::Text>()->SetText(all);
  }

  void TypeInto(Node& row) override { row.GetBelow<Engine::InputField>()->Activate(); }
  const Node* TypedInto() const override {
    const auto* field = Engine::InputField::Focused();
    return field ? field->GetNode().Parent() : nullptr;
  }

  Node* window;
  const MVUIListView::GetHashFunc hash = [](Engine::Value data) { return data.Text(); };
};

TEST_P(HeldRows, HearTypingAndTaps) {
  TypeWhileItChanges();
  Play(300);
}

INSTANTIATE_TEST_SUITE_P(Lists, HeldRows,
                         testing::Values("upright", "by hash", "sideways", "short", "grid", "nested", "notes"));

}  // namespace
