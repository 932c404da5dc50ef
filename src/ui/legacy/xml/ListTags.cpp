// The widgets whose children are the templates of their items, and the scroll view.
#include <array>

#include "engine/canvas/Canvas.h"
#include "engine/canvas/RectangleMask.h"
#include "ui/legacy/xml/TagTable.h"
#include "ui/widgets/effects/MVUIMarquee.h"
#include "ui/widgets/groups/MVUIGrid.h"
#include "ui/widgets/groups/MVUIList.h"
#include "ui/widgets/list/MVUIListView.h"
#include "ui/widgets/pointer/EventAreas.h"

namespace Xml2UPrefab {
namespace {

class XmlList final : public XmlBase {
 public:
  void OnParse(Element element) override {
    XmlBase::OnParse(element);
    items = XmlUtil::ReadString(element, "items", "");
    autoShrinkWidth = XmlUtil::ReadBool(element, "auto_width");
  }

  void OnGenerate(Node& parent) override {
    Node& list = PlainElement(parent, name + "_list");
    // The second node becomes header, the panel that holds the items, while rooter is the outer
    // box.
    SetSizedTransform(list, &PlainElement(list, "objects_panel"));
  }

  void OnDecorate() override {
    XmlBase::OnDecorate();
    // When the width follows the content, both layouts below fit it by themselves, so "auto_width"
    // is dropped and the list component won't shrink as well.
    const bool shrinks = FollowsContent(widthType, size.x);
    if (shrinks) autoShrinkWidth = false;

    auto& panel = BindComponent<MVUILayout>(*header);
    panel.m_align = MVUILayout::Align::CenterCenter;
    panel.m_autoWidth = shrinks;
    panel.m_autoHeight = true;
    MVUIUtils::SetSize(header, size);
    // The inner panel is laid out before the outer box, because the box takes its height, and
    // perhaps its width, from it.
    panel.LayoutView();

    MVUILayout& layout = AlignedLayout();
    // With "auto_width" on a fixed width, only the outer box adapts: the panel keeps its width and
    // originWidth remembers size.x.
    layout.m_autoWidth = shrinks || autoShrinkWidth;
    layout.m_autoHeight = true;
    layout.LayoutView();

    auto& list = *rooter->Add<MVUIList>();
    list.objectPanel = header;
    list.autoShrinkWidth = autoShrinkWidth;
    list.originWidth = size.x;
    // Comes last, when the list already knows its panel and widths.
    list.SetEditorItems(items);
  }

 private:
  std::string items;
  bool autoShrinkWidth = false;
};

// What the list view and the scroll view share: a direction, and a mask whose edges fade along it.
class ScrollingTag : public XmlBase {
 public:
  void OnParse(Element element) override {
    XmlBase::OnParse(element);
    // Only "b" turns the direction round; any other text, or none, means forward.
    forward = XmlUtil::ReadString(element, "drag", "") != "b";
    // The pair of -1 stands for a missing "soft".
    const Engine::IntVector2 soft = XmlUtil::ReadVector2Int(element, "soft", {-1, -1});
    softness = {static_cast<float>(soft.x), static_cast<float>(soft.y)};
  }

 protected:
  using Direction = MVUIScrollView::Direction;

  // With Direction::None this is false for both axes.
  bool ScrollsAlong(Direction axis) const { return direction == axis || direction == Direction::Both; }

  Engine::RectangleMask& BindMask() const {
    const Engine::Vector2 usual = XmlUtil::defaultScrollSoftness;
    auto& mask = BindComponent<Engine::RectangleMask>(*rooter);
    // A given softness is used as it is, on both axes. Otherwise only the edges that content
    // scrolls across fade: a vertical view gets 0 for x and the usual value for y.
    mask.SetSoftness(softness != XmlUtil::emptyScrollSoftness
                         ? softness
                         : Engine::Vector2{ScrollsAlong(Direction::Horizontal) ? usual.x : 0,
                                           ScrollsAlong(Direction::Vertical) ? usual.y : 0});
    return mask;
  }

  // The view shows header through rooter. Both are in place before SetDirect is called.
  void Connect(MVUIScrollView& view) const {
    view.viewport = rooter;
    view.content = header;
    view.direction = direction;
    view.SetDirect(direction);
  }

  // The mask doesn't reach into nested canvases by itself.
  void ExtendMask(MVUIScrollView& view, Engine::RectangleMask& mask) const {
    // Only canvases that are already below header get a proxy, so both callers do this as their
    // last step.
    view.InitClipProxy();
    for (auto* canvas : header->GetAllBelow<Engine::Canvas>(true))
      canvas->GetNode().Add<RectMask2DEventProxy>()->mask = &mask;
  }

  Direction direction = Direction::Vertical;
  bool forward = true;

 private:
  Engine::Vector2 softness;
};

class XmlListView final : public ScrollingTag {
 public:
  void OnParse(Element element) override {
    ScrollingTag::OnParse(element);
    items = XmlUtil::ReadString(element, "items", "");
    // Any text but "h" leaves the list vertical; unlike the scroll view, it knows neither "b" nor
    // "none".
    if (XmlUtil::ReadString(element, "dir", "") == "h") direction = Direction::Horizontal;
    const std::vector<int32_t> given = XmlUtil::ReadIntList(element, "padding").value_or(std::vector<int32_t>());
    // The order is top, left, bottom, right. A padding of "8,4" sets top to 8 and left to 4 and
    // leaves the other two as they were; numbers after the fourth are ignored.
    const std::array sides{&padding.top, &padding.left, &padding.bottom, &padding.right};
    for (size_t i = 0; i < std::min(given.size(), sides.size()); ++i) *sides[i] = static_cast<float>(given[i]);
    autoShrinkWidth = XmlUtil::ReadBool(element, "auto_width");
    autoShrinkHeight = XmlUtil::ReadBool(element, "auto_height");
    autoScroll = XmlUtil::ReadBool(element, "auto_scroll");
    maxColumn = XmlUtil::ReadInt(element, "column");
  }

  void OnGenerate(Node& parent) override {
    Node& view = PlainElement(parent, name + "_list_view");
    AddNestedCanvas(view);
    SetSizedTransform(view, &PlainElement(view, "objects_panel"));
  }

  void OnDecorate() override {
    XmlBase::OnDecorate();
    // The box is laid out before the mask and the view are attached to it.
    AlignAndLayOut();
    Engine::RectangleMask& mask = BindMask();
    MVUIUtils::SetClickable(rooter);
    auto& view = *rooter->Add<MVUIListView>();
    Connect(view);
    view.padding = padding;
    view.AutoShrinkWidth = autoShrinkWidth;
    view.AutoShrinkHeight = autoShrinkHeight;
    view.AutoScroll = autoScroll;
    view.MaxColumn = maxColumn;
    // Both flags are set whatever the direction is.
    view.VerticalRevert = view.HorizontalRevert = !forward;
    // The items follow the settings, and the template is aligned once the items are set.
    view.SetEditorItems(items);
    view.AlignTemplateItem();
    ExtendMask(view, mask);
  }

 private:
  std::string items;
  RectVector padding;
  bool autoShrinkWidth = false, autoShrinkHeight = false, autoScroll = false;
  int32_t maxColumn = 0;
};

class XmlScrollView final : public ScrollingTag {
 public:
  void OnParse(Element element) override {
    ScrollingTag::OnParse(element);
    const std::string code = XmlUtil::ReadString(element, "dir", "");
    // An unknown code counts as vertical, just like a missing one.
    direction = code == "h"      ? Direction::Horizontal
                : code == "b"    ? Direction::Both
                : code == "none" ? Direction::None
                                 : Direction::Vertical;
  }

  void OnGenerate(Node& parent) override {
    Node& view = StyleInstance(parent, "View/ugui_scroll_view", name + "_scroll_view");
    AddNestedCanvas(view);
    // This panel comes from the style, so a style without "objects_panel" can't be used.
    SetSizedTransform(view, &RequiredPart(view, "objects_panel"));
    BindComponent<MVUILayout>(*header);
  }

  void OnDecorate() override {
    XmlBase::OnDecorate();
    SetSize(*rooter, size);
    AlignAndLayOut();

    auto& panel = BindComponent<MVUILayout>(*header);
    // The content grows only along the axes that scroll. With dir="h" its width is automatic and
    // its height stays that of the view; with "none" it keeps both.
    panel.m_align = MVUILayout::Align::None;
    panel.m_autoWidth = ScrollsAlong(Direction::Horizontal);
    panel.m_autoHeight = ScrollsAlong(Direction::Vertical);
    MVUIUtils::SetSize(header, size);
    panel.LayoutView();

    auto& view = BindComponent<MVUIScrollView>(*rooter);
    Connect(view);
    // Or-ing keeps a flag that is already set on the view, so "drag" can switch a reversal on but
    // never off.
    view.VerticalRevert |= !forward && ScrollsAlong(Direction::Vertical);
    view.HorizontalRevert |= !forward && ScrollsAlong(Direction::Horizontal);
    ExtendMask(view, BindMask());
  }
};

class XmlGrid final : public XmlBase {
 public:
  void OnParse(Element element) override {
    XmlBase::OnParse(element);
    colNum = XmlUtil::ReadInt(element, "col");
    rowVerticalPadding = XmlUtil::ReadInt(element, "padding");
    style = XmlUtil::ReadString(element, "st", "");
    // Without "col_st" the columns are configured as "1:1".
    widthConfig = XmlUtil::ReadString(element, "col_st", "1:1");
    editorRowNum = XmlUtil::ReadInt(element, "row");
    highlightRow = XmlUtil::ReadInt(element, "rhl", -1);
  }

  void OnGenerate(Node& parent) override {
    Node& node = StyleInstance(parent, "Grid/" + style, name + "_grid");
    // Here header is the item pool, where the templates lie, and not the panel of the rows, which
    // the grid gets as objPanel.
    SetSizedTransform(node, &RequiredPart(node, "grid_root/item_pool"));
    auto& grid = *node.Add<MVUIGrid>();
    grid.objPanel = &RequiredPart(node, kRowsPath);
    grid.columnNum = colNum;
    grid.rowVerticalPadding = rowVerticalPadding;
    grid.m_col_style = widthConfig;
    // Called after the column number, padding and column style are set on the grid.
    grid.SetEditorValue(editorRowNum, highlightRow);
  }

  void OnDecorate() override {
    XmlBase::OnDecorate();
    MVUILayout& layout = Layout();
    layout.m_align = align;
    layout.m_margin = margin;  // in units, also when it was written with "%"
    layout.m_autoHeight = true;
    // The inner parts need their sizes and alignments before the outer layout runs, since its
    // height is automatic.
    PrepareFrame(*rooter);
    layout.LayoutView();
  }

 private:
  using Align = MVUILayout::Align;

  static constexpr std::string_view kRowsPath = "grid_root/objects_panel";

  void PrepareFrame(Node& grid) const {
    const auto aligned = [](Node& part, Align place) -> MVUILayout& {
      auto& layout = BindComponent<MVUILayout>(part);
      layout.m_align = place;
      return layout;
    };
    // The style must have these two parts and the two templates below, whereas the backgrounds are
    // optional.
    Node &frame = RequiredPart(grid, "grid_root"), &rows = RequiredPart(grid, kRowsPath);
    aligned(frame, Align::TopCenter).m_autoHeight = true;
    aligned(rows, Align::Auto).m_autoHeight = true;
    // All three start with the tag's size; the automatic heights are worked out by the layout
    // afterwards.
    for (Node* part : {&grid, &frame, &rows}) MVUIUtils::SetSize(part, size);
    for (const std::string_view backgroundName : {"big_bg", "big_frame_bg"}) {
      Node* background = frame.Find(backgroundName);
      if (!background) continue;
      // Each background stretches from the rows to the whole grid, so it follows when rows change
      // the height.
      MVUILayout& layout = aligned(*background, Align::Extend);
      layout.m_extendSrc = &rows;
      layout.m_extendDst = &grid;
    }
    aligned(RequiredPart(grid, "grid_root/item_pool/grid_list_item"), Align::Auto);
    aligned(RequiredPart(grid, "grid_root/item_pool/row_line_item"), Align::Auto);
  }

  int32_t colNum = 0, rowVerticalPadding = 0, editorRowNum = 0, highlightRow = -1;
  std::string widthConfig;
};

class XmlMarquee final : public XmlBase {
 public:
  void OnParse(Element element) override {
    XmlBase::OnParse(element);
    interval = XmlUtil::ReadFloat(element, "interval");
    loop = XmlUtil::ReadInt(element, "loop");
    items = XmlUtil::ReadString(element, "items", "");
    itemParam = XmlUtil::ReadString(element, "item_param", "");
  }

  void OnGenerate(Node& parent) override {
    Node& marquee = PlainElement(parent, name + "_marquee");
    SetSizedTransform(marquee, &PlainElement(marquee, "panel"));
  }

  void OnDecorate() override {
    XmlBase::OnDecorate();
    // The panel gets the same size as the box that masks it.
    MVUIUtils::SetSize(header, size);
    AlignAndLayOut();
    rooter->Add<Engine::RectangleMask>()->SetSoftness({4, 4});
    auto& marquee = *rooter->Add<MVUIMarquee>();
    marquee.objectPanel = header;
    // The panel must be set before the items are handed over.
    marquee.SetEditorItems(interval, loop, items, itemParam);
    // Runs after SetEditorItems and puts whatever the panel holds by then at its origin, so the
    // items start from one common place.
    for (Node* item : header->Children()) MVUIUtils::SetLocalPos(item, {});
  }

 private:
  float interval = 0;
  int32_t loop = 0;
  std::string items, itemParam;
};

}  // namespace

// The one function here that other code can call; the tag classes themselves stay local.
void AddListTags(TagTable& tags) {
  tags.Add<XmlList, XmlListView, XmlScrollView, XmlGrid, XmlMarquee>();
}

}  // namespace Xml2UPrefab
