/*
 * Checks how layouts place and size nodes, and the helpers around them for alignment, bounds,
 * click areas, screen size and names. Trees are built from markup, a layout pass is started by
 * hand, and the results are compared as top left corners and sizes. Changes to properties need
 * such a pass to show, while labels and fitters react by themselves.
 */
#include "engine/canvas/Image.h"
#include "engine/device/Screen.h"
#include "engine/scene/ReusableList.h"
#include "ui/widgets/WidgetWorld.h"
#include "ui/widgets/layout/ImageEffects.h"
#include "ui/widgets/layout/MVUILayout.h"
#include "ui/widgets/layout/MVUIUtils.h"
#include "ui/widgets/layout/Sizing.h"
#include "ui/widgets/text/MVUIImgText.h"

namespace {

using testing::ElementsAre;

class WidgetLayout : public WidgetWorld {
 protected:
  // A child that takes its place in the rows, in contrast to one pinned by its alignment.
  static std::string Flowed(const std::string& name, const std::string& size, const std::string& more = "") {
    return "<Node name='" + name + "' size='" + size + "'><MVUILayout m_align='Auto' " + more + "/></Node>";
  }
  // The top left corner from that of the parent, y downward.
  static Vector2 CornerOf(const Node* node) {
    // Both rectangles are relative to their own pivots, so the result doesn't depend on pivots or
    // anchors. A 20 by 10 child at (-134, 88) in a centred 300 by 200 parent gives x = -134 - 10 +
    // 150 = 6 and y = 100 - 88 - 5 = 7.
    const Engine::Rectangle own = node->Rect()->Rect(), parent = node->Parent()->Rect()->Rect();
    return {node->LocalPosition().x + own.x - parent.x, parent.Max().y - node->LocalPosition().y - own.Max().y};
  }
};

TEST_F(WidgetLayout, ChildrenFlowInRowsAndTheHeightFollowsWithoutThePadding) {
  Node* box = Build(
      "<Node name='box' size='300 500'><MVUILayout m_autoHeight='true' m_childSpacing='8 4'>"
      "<m_padding left='10' right='10' top='10' bottom='10'/></MVUILayout>" +
      Flowed("a", "140 30") + Flowed("skipped", "90 90", "ignoreSelf='true'") + Flowed("b", "130 50") +
      Flowed("c", "60 20") + "</Node>");
  // The inner width ends at 290. "b" starts at 10 + 140 + 8 = 158 and ends at 288, so it fits; "c"
  // wraps below the taller of the two, at 10 + 50 + 4 = 64. The skipped child takes neither room
  // nor spacing.
  MVUILayout::UpdateView(box);
  EXPECT_THAT(CornerOf(box->Find("a")), IsAt(10, 10));
  EXPECT_THAT(CornerOf(box->Find("b")), IsAt(158, 10));
  EXPECT_THAT(CornerOf(box->Find("c")), IsAt(10, 64));
  // 50 + 4 + 20 = 74: the padding moves the children but isn't part of the automatic height.
  EXPECT_THAT(SizeOf(box), IsAt(300, 74));
}

TEST_F(WidgetLayout, AnchoredChildrenArePinnedInsideThePadding) {
  Node* box = Build(
      "<Node name='box' size='300 200'><MVUILayout><m_padding left='1' right='2' top='3' bottom='8'/>"
      "</MVUILayout><Node name='a' size='20 10'><MVUILayout m_margin='5 4'/></Node></Node>");
  auto* child = box->Find("a")->Get<MVUILayout>();
  using enum MVUILayout::Align;
  // At the edges padding and margin add up: 1 + 5 = 6 on the left, 300 - 2 - 5 - 20 = 273 on the
  // right. In the centre padding doesn't count and the margin is a shift: (300 - 20) / 2 + 5 =
  // 145.
  const std::pair<MVUILayout::Align, Vector2> corners[] = {
      {TopLeft, {6, 7}},      {TopCenter, {145, 7}},      {TopRight, {273, 7}},
      {CenterLeft, {6, 99}},  {CenterCenter, {145, 99}},  {CenterRight, {273, 99}},
      {BottomLeft, {6, 178}}, {BottomCenter, {145, 178}}, {BottomRight, {273, 178}}};
  for (const auto& [align, corner] : corners) {
    child->m_align = align;
    box->Get<MVUILayout>()->LayoutView();
    EXPECT_THAT(CornerOf(box->Find("a")), IsAt(corner.x, corner.y)) << static_cast<int>(align);
  }
  child->m_align = TopLeft;
  child->m_margin = {50, 0};
  // The margin of 50 is now a percentage of the parent's width: 1 + 150 = 151.
  child->marginByPercent.x = true;
  box->Get<MVUILayout>()->LayoutView();
  EXPECT_THAT(CornerOf(box->Find("a")), IsAt(151, 3));
}

TEST_F(WidgetLayout, TheLastFillingChildTakesWhatIsLeft) {
  // Two children ask to fill, but just the later one does. It gets 300 - 50 - 40 - 2 * 10 = 190
  // less its fill padding of 5. Its own 999 doesn't count, or it would wrap.
  Node* box =
      Build("<Node name='box' size='300 100'><MVUILayout m_childSpacing='10 0'/>" +
            Flowed("first", "50 20", "fillWidth='true'") +
            Flowed("rest", "999 20", "fillWidth='true' fillPadding='5 0'") + Flowed("last", "40 20") + "</Node>");
  MVUILayout::UpdateView(box);
  EXPECT_THAT(SizeOf(box->Find("first")), IsAt(50, 20));
  EXPECT_THAT(SizeOf(box->Find("rest")), IsAt(185, 20));
  // 50 + 10 + 185 + 10: the next child follows the reduced width.
  EXPECT_THAT(CornerOf(box->Find("last")), IsAt(255, 0));
}

TEST_F(WidgetLayout, AnExtendingChildCoversItsSourceAndSizesTheContainer) {
  Node* box = Build(R"(<Node name='box' size='9 9'><MVUILayout m_autoWidth='true'/>
    <Node name='back' size='1 1'><MVUILayout m_align='Extend' m_extendSrc='text' m_extendDst='.'>
      <m_padding left='10' right='30' top='2' bottom='6'/></MVUILayout></Node>)" +
                    Flowed("text", "100 40") + "</Node>");
  // The back is the text plus its padding, 100 + 10 + 30 by 40 + 2 + 6, and the destination '.'
  // passes that size to the box. So the height changes too, although just the width is automatic.
  MVUILayout::UpdateView(box);
  EXPECT_THAT(SizeOf(box), IsAt(140, 48));
  EXPECT_THAT(CornerOf(box->Find("text")), IsAt(10, 2));
  EXPECT_THAT(CornerOf(box->Find("back")), IsAt(0, 0));
}

TEST_F(WidgetLayout, APassReachesTheAncestorsThatDependOnItAndNoIgnoredChildren) {
  Node* top = Build(R"(<Node name='top' size='500 500'><MVUILayout/>
    <Node name='mid' size='1 1'><MVUILayout m_align='Auto' m_autoWidth='true' m_autoHeight='true'/>)" +
                    Flowed("leaf", "70 30") + R"(<Node name='plain' size='400 400'/></Node>
    <Node name='closed' size='50 50'><MVUILayout m_align='Auto' ignoreChild='true' m_autoWidth='true'/>)" +
                    Flowed("inner", "10 10") + "</Node></Node>");
  // Started at the leaf, the pass climbs: "mid" becomes 70 wide, and "top" therefore moves
  // "closed" to 70. The plain child isn't measured here, or "mid" would be 400 wide.
  top->Find("mid/leaf")->Get<MVUILayout>()->UpdateView();
  EXPECT_THAT(CornerOf(top->Find("closed")), IsAt(70, 0));

  // Over a tree, children without a layout are measured too.
  MVUILayoutTree tree;
  // The tree is collected before the leaf is destroyed, so the update has to get along with an
  // entry whose node is gone.
  MVUILayout::GetLayoutTree(top, tree);
  Engine::DestroyNow(top->Find("mid/leaf"));
  MVUILayout::UpdateView(tree);
  EXPECT_THAT(SizeOf(top->Find("mid")), IsAt(400, 400));
  // Its automatic width would be 10, but a layout that ignores its children keeps its size.
  EXPECT_THAT(SizeOf(top->Find("closed")), IsAt(50, 50));
}

TEST_F(WidgetLayout, AligningKeepsTheRectangleWhereItIs) {
  Node* node = Build("<Node name='box' size='400 200'><Node name='a' size='100 50' place='30 20'/></Node>")->Find("a");
  // Each turn starts from the anchors that the former left, and the node mustn't move: 200 + 30 -
  // 50 = 180 and 100 - 20 - 25 = 55.
  for (const int code : {0, 3, 2, 1}) {
    MVUIUtils::SetAlign(node, HorizontalAlignMode(code), VerticalAlignMode(code), true);
    EXPECT_THAT(CornerOf(node), IsAt(180, 55)) << code;
    EXPECT_THAT(SizeOf(node), IsAt(100, 50)) << code;
    if (code == 3) {
      // Mode 3 stretches the anchors over the parent, so the size is stored as the difference: 100
      // - 400 and 50 - 200.
      EXPECT_THAT(node->Rect()->SizeDelta(), IsAt(-300, -150));
    }
    if (code == 2) {
      EXPECT_THAT(node->Rect()->Pivot(), IsAt(1, 0));
    }
  }
}

TEST_F(WidgetLayout, BoundsLeaveOutWhatIsHiddenOrDrawsNothing) {
  Node* box = Build(R"(<Node name='box' size='10 10'>
    <Node name='empty' size='200 2'><Node name='picture' size='20.5 30' place='50 0'><Image/></Node></Node>
    <Node name='hidden' active='false' size='2 400'><Image/></Node>
    <Node name='away' size='2 300'><MVUILayout ignoreSelf='true'/></Node></Node>)");
  // By default the inactive child counts, with its height of 400, and so does the empty one, with
  // its width of 200.
  EXPECT_THAT(MVUIUtils::CalculateRelativeBounds(box).Size(), IsAt(200, 400));
  // With the first flag off the hidden child drops out, and so does the one that layouts ignore:
  // 30 is the picture's height.
  EXPECT_THAT(MVUIUtils::CalculateRelativeBounds(box, box, false, true, true).Size(), IsAt(200, 30));
  // With the second flag off nothing is measured, not even the box's own 10 by 10.
  EXPECT_THAT(MVUIUtils::CalculateRelativeBounds(box, box, true, false, true).Size(), IsAt(0, 0));
  // Here just what draws counts, so the wide empty node is gone and the bounds are those of the
  // picture, in whole units.
  const Engine::Bounds drawn = MVUIUtils::GetUIBounding(box, box, false, false);
  EXPECT_THAT(drawn.Size(), IsAt(20, 30));
  EXPECT_THAT(drawn.centre, IsAt(50, 0));
}

TEST_F(WidgetLayout, AClickAreaIsAPaddingOfTheGraphic) {
  Node* node = Build("<Node name='a' size='100 40'/>");
  // The padding belongs to a graphic, which the bare node gets here.
  MVUIUtils::SetClickable(node);
  // A negative padding enlarges. The 40 extra in width are 20 per side, and the offset of 10 makes
  // that 10 on the left and 30 on the right.
  MVUIUtils::SetClickArea(node, {140, 60}, {10, 0});
  EXPECT_EQ(node->Get<Engine::Graphic>()->HitPadding(), (Engine::Vector4{-10, -10, -30, -10}));
  EXPECT_THAT(MVUIUtils::GetClickSize(node), IsAt(140, 60));
  // A size of zero keeps the graphic's own size and just shifts the area: 10 less on the left, 10
  // more on the right.
  MVUIUtils::SetClickArea(node, {0, 0}, {10, 0});
  EXPECT_EQ(node->Get<Engine::Graphic>()->HitPadding(), (Engine::Vector4{10, 0, -10, 0}));
}

TEST_F(WidgetLayout, TheVisibleSizeFollowsTheScreen) {
  Engine::Screen& screen = Engine::Screen::current;
  screen.safeArea = {0, 0, 2400, 1080};
  std::tie(screen.width, screen.height) = std::pair(2400, 1080);
  // A wide screen keeps the height of 750: 2400 * 750 / 1080 = 1666.67. The fit size widens in the
  // same ratio to 1334, and the height stays.
  EXPECT_THAT(MVUIUtils::GetVisibleRect(), IsAt(1666.67, 750));
  EXPECT_THAT(MVUIUtils::GetFitSize({667, 10}), IsAt(833.33, 10));
  std::tie(screen.width, screen.height) = std::pair(1024, 768);
  // A narrow screen keeps the width instead: 1334 * 768 / 1024 = 1000.5.
  EXPECT_THAT(MVUIUtils::GetVisibleRect(), IsAt(1334, 1000.5));
  EXPECT_THAT(MVUIUtils::GetFitSize({667, 10}), IsAt(667, 10));
  std::tie(screen.width, screen.height) = std::pair(1024, 600);
  // Slightly narrower than 1334 by 750, this one still keeps the height, so the visible width
  // drops to 1024 * 750 / 600 = 1280.
  EXPECT_THAT(MVUIUtils::GetVisibleRect(), IsAt(1280, 750));
}

TEST_F(WidgetLayout, PathsAndNames) {
  Node* window = Build("<Node name='Main_uiwindow'><Node name='panel'><Node name='btn'/></Node></Node>");
  const Node* button = window->Find("panel/btn");
  EXPECT_EQ(MVUIUtils::GetTransPath(button), "Main_uiwindow/panel/btn");
  // No ancestor matches the ending, so the path runs up to the root, while GetTransPath stops at
  // the window.
  EXPECT_EQ(MVUIUtils::GetTransPathUntil(window, "_none"), "MVUIManager/Closed/Main_uiwindow");
  EXPECT_EQ(MVUIUtils::GetRelativePath(window, button), "panel/btn");
  // Empty when the second node isn't below the first.
  EXPECT_EQ(MVUIUtils::GetRelativePath(button, window), std::nullopt);
  EXPECT_EQ(MVUIUtils::RemoveParam("[1][2]name"), "name");
  EXPECT_EQ(MVUIUtils::RemoveParam("name"), "name");
  EXPECT_EQ(MVUIUtils::Camel2Under("HeroList"), "hero_list");
  EXPECT_EQ(MVUIUtils::Under2Camel("hero__list"), "HeroList");
  Texts folders;
  // The extension and the last part go, so "bg_city_01.png" belongs to "bg_city". Names made of
  // hexadecimal codes count as emoji, and a name without a separator falls to "others".
  for (const char* name : {"bg_city_01.png", "bg_city", "hero_01", "1f600", "2764-fe0f.png", "_a-b", "plain"}) {
    folders.push_back(MVUIUtils::GetPngDirName(name));
  }
  EXPECT_THAT(folders, ElementsAre("bg_city", "bg", "hero", "emoji", "emoji", "_a", "others"));
}

TEST_F(WidgetLayout, ATreeGivesBackTheListsThatItTook) {
  Node* top = Build("<Node name='a'><Node name='b'><Node name='c'/></Node><Node name='d'/></Node>");
  // Counts the pooled lists by taking them until one has no capacity, which means that it is new.
  // That one is dropped and the others go back, so counting leaves the pool as it was.
  const auto pooled = [] {
    std::vector<std::vector<MVUILayoutTree>> taken;
    do {
      taken.push_back(Engine::ListPool<MVUILayoutTree>::Take());
    } while (taken.back().capacity() > 0);
    taken.pop_back();
    const size_t count = taken.size();
    for (auto& list : taken) Engine::ListPool<MVUILayoutTree>::GiveBack(std::move(list));
    return count;
  };
  const auto makeAndRecycle = [&] {
    MVUILayoutTree tree;
    MVUILayout::GetLayoutTree(top, tree);
    tree.Recycle();
  };
  // Fills the pool once. After that, equal trees must leave the count unchanged: lists not
  // returned would lower it or be made anew, and lists returned twice would raise it.
  makeAndRecycle();
  const size_t count = pooled();
  for (int window = 0; window < 5; ++window) makeAndRecycle();
  EXPECT_EQ(pooled(), count);
}

TEST_F(WidgetLayout, ALabelKeepsThePreferredSizeOfItsText) {
  auto* label = Build(R"(<Node name='label' size='50 5'><MVUIImgText fontSize='20' verticalOverflow='Overflow'/>
    <MVUITextAutoSize/></Node>)")
                    ->Get<MVUIImgText>();
  label->SetFont(Engine::Font::TestFont());
  // The test font's letters are 10 wide at this size, so each word takes 40 of the 50 and the text
  // needs two lines of 20.
  label->SetText("abcd efgh");
  EXPECT_THAT(label->Rect().Size(), IsAt(50, 40));
  // Widening alone is enough to refit the height to one line.
  label->Rect().SetWidth(200);
  EXPECT_THAT(label->Rect().Size(), IsAt(200, 20));
  // With horizontal overflow the width follows the text as well: three letters are 30.
  label->SetHorizontal(Engine::HorizontalOverflow::Overflow);
  label->SetText("abc");
  EXPECT_THAT(label->Rect().Size(), IsAt(30, 20));
}

TEST_F(WidgetLayout, AFitterPassesItsHeightOnAndAScaleAddsUp) {
  Node* box = Build(R"(<Node name='box'><Node name='back' size='70 1'/>
    <Node name='a' size='10 10'><UIContentSizeFitter m_synHeightRect='back' m_extraHight='0 8'/>
    <ScaleController Scale='2'/></Node></Node>)");
  // Passed on with the extra height: 42 + 8 = 50. The other node's width stays.
  box->Find("a")->Rect()->SetHeight(42);
  EXPECT_THAT(SizeOf(box->Find("back")), IsAt(70, 50));
  world.SetGlobal("scaler", box->Find("a")->Get<ScaleController>());
  // The second call builds on the scale that the first left, so the result is 4, not 2 again.
  world.Run("scaler:SetScale() scaler:SetScale()");
  EXPECT_THAT(box->Find("a")->LocalScale(), IsAt(4, 4));
}

TEST_F(WidgetLayout, ImagesAreFlippedAndMirrored) {
  Node* node = Build("<Node name='a' size='100 60' pivot='0 0'><Image/></Node>");
  // The reference stays in use across the rebuilds, which happen in the steps below.
  const Engine::MeshBuilder& mesh = node->Get<Engine::Image>()->GetMesh();
  auto* mirror = node->Add<MVUIImageMirror>();
  mirror->SetHorizontal(true);
  mirror->SetVertical(true);
  world.Step();
  ASSERT_EQ(mesh.VertexCount(), 16);
  EXPECT_EQ(mesh.Indices().size(), 24u);
  // The picture shrinks to the upper left quarter and is repeated towards the middle at (50, 30).
  // Mirrored quads keep their vertex order, so their first corners lie at the right edge, and
  // their second ones at the bottom.
  const Vector2 firstCorners[] = {{0, 30}, {100, 30}, {0, 30}, {100, 30}},
                secondCorners[] = {{0, 60}, {100, 60}, {0, 0}, {100, 0}};
  for (int quad = 0; quad < 4; ++quad) {
    EXPECT_EQ(Vector2(mesh.Vertex(quad * 4).position), firstCorners[quad]) << quad;
    EXPECT_EQ(Vector2(mesh.Vertex(quad * 4 + 1).position), secondCorners[quad]) << quad;
  }
  // Removed first, so that the flip works on a single quad. Its first vertex then moves from the
  // bottom to the top, at 60.
  Engine::DestroyNow(mirror);
  node->Add<MVUIImageFlip>()->SetFlipType(MVUIImageFlip::EFlipType::Vertical);
  world.Step();
  EXPECT_THAT(mesh.Vertex(0).position, IsAt(0, 60));
}

}  // namespace
