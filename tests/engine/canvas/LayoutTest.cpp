/*
 * Checks how sizes travel between content and containers: fitters size a node by what it holds,
 * lines and grids place and size their children. Most tests build a small tree, let a frame pass
 * and compare sizes and positions worked out by hand. Paragraph is the content, since its height
 * depends on its width and it counts how often it is asked. A count that stands still over idle
 * frames shows that the layout has come to rest.
 */
#include "engine/canvas/Layout.h"

#include <cmath>

#include "engine/canvas/CanvasWorld.h"
#include "engine/canvas/LayoutGroup.h"
#include "engine/canvas/SizeFitter.h"
#include "engine/values/TypeInfo.h"

namespace Engine {
namespace {

// As high as its letters need in its width, and counts how often it is asked.
class Paragraph : public Graphic, public LayoutSource {
 public:
  static void Describe(TypeInfo<Paragraph>& type) { type.Base<Graphic>(); }
  // The second number is the preferred size, and -1 states no wish. The height is worked out from
  // the present width, so the width has to be settled before the height is asked for.
  LayoutWish WishFor(Axis axis) override {
    ++asked;
    if (axis == Axis::Horizontal) return {0, letters, -1};
    // 250 letters in a width of 100 give 2.5 lines, rounded up to 3, so 30 high.
    return {0, 10 * std::ceil(letters / Rect().Size().x), -1};
  }
  void SetLetters(float count) {
    // MarkLayout has to follow the change, as the new count alone tells the layout nothing.
    letters = count;
    MarkLayout();
  }
  float letters = 250;
  int asked = 0;
};

class LayoutTest : public CanvasWorld {};

TEST_F(LayoutTest, NodesFitTheirContent) {
  auto* text = Show<Paragraph>("text", {100, 5});
  auto* fitter = text->GetNode().Add<SizeFitter>();
  fitter->SetVerticalFit(SizeFit::Preferred);
  world.Step();
  EXPECT_EQ(text->Rect().Size(), Vector2(100, 30));
  text->Rect().SetWidth(50);
  world.Step();
  EXPECT_EQ(text->Rect().Size(), Vector2(50, 50));
  text->SetLetters(70);
  fitter->SetHorizontalFit(SizeFit::Preferred);
  // Width comes first: 70 letters make it 70 wide, and in that width they fill one line of 10. In
  // the old width of 50 they would need two.
  Canvas::UpdateAll();
  EXPECT_EQ(text->Rect().Size(), Vector2(70, 10));
  const int asked = text->asked;
  world.Step(3);
  EXPECT_EQ(text->asked, asked);
}

TEST_F(LayoutTest, TheHighestPriorityWins) {
  auto* text = Show<Paragraph>("text", {100, 5});
  Node& node = text->GetNode();
  auto* element = node.Add<LayoutElement>();
  const auto preferred = [&] { return LayoutSource::WishOf(node, Axis::Horizontal).preferred; };
  EXPECT_EQ(preferred(), 250);
  element->SetWidth({-1, 40, -1});
  EXPECT_EQ(preferred(), 40);
  // At equal priority the larger wish counts, so the paragraph's 250 beats the element's 40, which
  // had won by its higher priority.
  element->SetLayoutPriority(0);
  EXPECT_EQ(preferred(), 250);
  // A least size of 300 lifts the preferred size to 300, though the element prefers nothing
  // itself.
  element->SetWidth({300, -1, -1});
  EXPECT_EQ(preferred(), 300);
  element->SetEnabled(false);
  EXPECT_EQ(preferred(), 250);
}

TEST_F(LayoutTest, GridsFillRows) {
  Node* list = Make("list", {230, 400});
  auto* grid = list->Add<GridLayout>();
  grid->SetCellSize({100, 50});
  grid->SetSpacing({10, 5});
  // In the order left, bottom, right, top.
  grid->SetPadding({5, 0, 5, 20});
  list->Add<SizeFitter>()->SetVerticalFit(SizeFit::Preferred);
  std::vector<Node*> items;
  for (const char* name : {"a", "b", "c"}) items.push_back(Make(name, {1, 1}, {}, list));
  world.Step();
  // Two cells of 100 with a gap of 10 fit in 230, three don't. Two rows of 50, a gap of 5 and 20
  // above make 125.
  EXPECT_EQ(list->Rect()->Size(), Vector2(230, 125));
  EXPECT_EQ(items[2]->Rect()->Size(), Vector2(100, 50));
  // Positions are those of the middles, counted from the upper left corner: 5 + 100 + 10 + 50 =
  // 165 across, 20 + 25 = 45 down.
  EXPECT_EQ(items[1]->Rect()->AnchoredPosition(), Vector2(165, -45));
  EXPECT_EQ(items[2]->Rect()->AnchoredPosition(), Vector2(55, -100));
  items[0]->SetActive(false);
  world.Step();
  // An inactive child gives up its cell, so the third item moves up into the second place and one
  // row is left.
  EXPECT_EQ(items[2]->Rect()->AnchoredPosition(), Vector2(165, -45));
  EXPECT_EQ(list->Rect()->Size(), Vector2(230, 70));
  items[2]->SetSiblingIndex(0);
  world.Step();
  EXPECT_EQ(items[2]->Rect()->AnchoredPosition(), Vector2(55, -45));
}

TEST_F(LayoutTest, LinesFollowWhatGrowsInThem) {
  Node* list = Make("list", {100, 10});
  auto* line = list->Add<LineLayout>();
  line->SetVertical(true);
  line->SetSpacing({0, 5});
  list->Add<SizeFitter>()->SetVerticalFit(SizeFit::Preferred);
  auto* text = Show<Paragraph>("text", {100, 1}, {}, list);
  text->GetNode().Add<SizeFitter>()->SetVerticalFit(SizeFit::Preferred);
  Node* last = Make("last", {100, 20}, {}, list);
  world.Step();
  // 30 for the text, a gap of 5 and 20 for the last node.
  EXPECT_EQ(list->Rect()->Size(), Vector2(100, 55));
  EXPECT_EQ(last->Rect()->AnchoredPosition(), Vector2(50, -45));
  text->SetLetters(900);
  world.Step();
  EXPECT_EQ(list->Rect()->Size(), Vector2(100, 115));
  last->Add<LayoutElement>()->SetIgnoresLayout(true);
  world.Step();
  // Nine lines of text remain; the gap goes together with the node that is left out.
  EXPECT_EQ(list->Rect()->Size(), Vector2(100, 90));
}

TEST_F(LayoutTest, AStretchedChildKeepsItsSizeInALine) {
  Node* line = &Show<Paragraph>("line", {400, 300})->GetNode();
  line->Add<LineLayout>()->SetVertical(true);
  Node* child = Node::Make("child", line);
  child->Rect()->SetAnchorMin({0, 0});
  child->Rect()->SetAnchorMax({1, 0});
  child->Rect()->SetSizeDelta({-20, 50});
  world.Step(2);
  // 400 across the anchors less 20. The second frame shows that a repeated layout doesn't take the
  // 20 off again.
  EXPECT_EQ(child->Rect()->Size(), Vector2(380, 50));
}

// Both would resize the node in turn, in every frame.
TEST_F(LayoutTest, AGridsSizeHoldsOverWhatItsChildrenMakeOfTheirContent) {
  Node* grid = &Show<Paragraph>("grid", {400, 300})->GetNode();
  grid->Add<GridLayout>()->SetCellSize({100, 40});
  Node* child = Node::Make("child", grid);
  auto* text = child->Add<Paragraph>();
  child->Add<SizeFitter>()->SetVerticalFit(SizeFit::Preferred);
  world.Step();
  // The fitter alone would make it 30 high, for three lines in a width of 100.
  EXPECT_EQ(child->Rect()->Size(), Vector2(100, 40));
  const int asked = text->asked;
  world.Step(3);
  EXPECT_EQ(text->asked, asked);
}

TEST_F(LayoutTest, AHiddenBranchIsLaidOutOnDemand) {
  Node* window = &Show<Paragraph>("window", {400, 300})->GetNode();
  window->SetActive(false);
  Node* child = Node::Make("child", window);
  child->Rect()->SetSize({100, 5});
  child->Add<Paragraph>();
  child->Add<SizeFitter>()->SetVerticalFit(SizeFit::Preferred);
  world.Step();
  // The frame passes over the inactive window, so the height stays as it was set until
  // UpdateHidden is called.
  EXPECT_EQ(child->Rect()->Size().y, 5);
  Layout::UpdateHidden(*window);
  EXPECT_EQ(child->Rect()->Size().y, 30);
}

}  // namespace
}  // namespace Engine
