/*
 * Checks the layout of container trees, mostly by comparing local positions and sizes with values
 * worked out by hand. Box builds containers with a centred pivot, so a position is the middle of a
 * box and y grows upwards from the parent's middle. A pass is started by LayOutContainers or
 * UpdateView, or by UpdateUI on a generated tree; the later tests cover whole windows, repeated
 * passes and the removal of containers that do nothing.
 */
#include "ui/widgets/older/RenderUtil.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/kit/KitPicture.h"
#include "engine/values/TypeInfo.h"
#include "support/GameWorld.h"
#include "ui/widgets/older/UpdateView.h"
#include "ui/widgets/older/ViewPortOwner.h"

namespace {

using Engine::Node;
using Engine::Vector2;
using Engine::Vector3;
using MaVo::Xml2Prefab::RenderUtil;
using testing::ElementsAre;

// Keeps the corners it is told and destroys another node during that call, so a pass is tested
// against containers that vanish while it runs.
class NotedViewPort : public Engine::Component, public Widgets::ViewPortOwner {
 public:
  void UpdateViewPort(Vector3 topLeft, Vector3 bottomRight) override {
    corners = {topLeft, bottomRight};
    Engine::DestroyNow(victim);
  }
  std::vector<Vector3> corners;
  Engine::Ref<Node> victim;
};

class RenderTrees : public testing::Test {
 protected:
  using Anchor = RenderContainer::Anchor;
  using LayoutType = RenderContainer::LayoutType;

  static RenderContainer* Box(std::string_view id, Vector2 size, RenderContainer* parent = nullptr,
                              LayoutType type = LayoutType::Auto) {
    auto* box = Node::Make(id, parent ? &parent->GetNode() : nullptr)->Add<RenderContainer>();
    box->m_id = id;
    box->m_size = size;
    box->m_pivot = Anchor::CenterCenter;
    box->m_layout_type = type;
    return box;
  }
  static Vector3 At(const RenderContainer* box) { return box->GetNode().LocalPosition(); }
  static std::vector<Vector3> Places(const RenderContainer* parent) {
    std::vector<Vector3> places;
    for (const Node* child : parent->GetNode().Children()) places.push_back(child->LocalPosition());
    return places;
  }

  GameWorld world;
};

TEST_F(RenderTrees, ChildrenFlowIntoRows) {
  RenderContainer* parent = Box("parent", {300, 200});
  for (int i = 0; i < 3; ++i) Box("item", {100, 50}, parent)->m_margin = {10, 0};
  world.SetGlobal("parent", parent);
  world.Run("parent:ForceRefresh()");
  // The parent's left edge is -150 and its top 100. The first item is centred at -150 + 10 + 50 =
  // -90 and the second at 20, ending at 70. A third needs 110 more and would pass 150, so it
  // starts a new row, 50 lower.
  EXPECT_THAT(Places(parent), ElementsAre(Vector3(-90, 75), Vector3(20, 75), Vector3(-90, 25)));
  EXPECT_TRUE(parent->m_is_dirty);
  parent->m_size.x = 330;
  parent->GetNode().Child(2)->Get<RenderContainer>()->m_pivot = Anchor::TopLeft;
  Widgets::LayOutContainers(parent->GetNode(), false);
  // At 330 wide the row holds exactly 3 * 110. The third item has its pivot in the top left
  // corner, so its position is that corner: -165 + 220 + 10 = 65, at the top, 100.
  EXPECT_THAT(Places(parent), ElementsAre(Vector3(-105, 75), Vector3(5, 75), Vector3(65, 100)));
  EXPECT_FALSE(parent->m_is_dirty);
}

TEST_F(RenderTrees, TallChildLosesTheCornerBelowItsRow) {
  RenderContainer* parent = Box("parent", {200, 200});
  Box("short", {100, 20}, parent);
  Box("tall", {100, 50}, parent);
  RenderContainer* next = Box("next", {100, 20}, parent);
  Widgets::UpdateView(parent->GetNode());
  // The first two fill the row up to the right edge, 100. The third is not put below them: its
  // middle is at 100 + 50, outside the parent, and at the height of the short one, 100 - 10.
  EXPECT_EQ(At(next), Vector3(150, 90));
}

TEST_F(RenderTrees, AutomaticHeightFollowsShownChildrenAndTheirSpacing) {
  world.Write("resources/UI/Config/block_spacing_config.json", R"({"title-list": 12})");
  RenderContainer* parent = Box("parent", {100, 1});
  parent->m_auto_height = true;
  RenderContainer* title = Box("title", {100, 40}, parent);
  RenderContainer* list = Box("list", {100, 40}, parent);
  RenderContainer* badge = Box("badge", {10, 10}, parent, LayoutType::Aim);
  badge->m_align = Anchor::BottomRight;
  badge->m_margin = {2, 3};
  Widgets::LayOutContainers(parent->GetNode(), false);
  EXPECT_EQ(parent->m_size.y, 80);
  // The badge is aimed at a corner and adds nothing to the height of 40 + 40. From the bottom
  // right corner (50, -40) its margin and half its size give 50 - 2 - 5 = 43 and -40 + 3 + 5 =
  // -32.
  EXPECT_THAT(Places(parent), ElementsAre(Vector3(0, 20), Vector3(0, -20), Vector3(43, -32)));
  Widgets::UpdateView(parent->GetNode());
  // UpdateView adds the configured 12 between title and list, which LayOutContainers left out: 80
  // + 12.
  EXPECT_EQ(parent->m_size.y, 92);

  // Hiding makes a container dirty, so a pass that nobody forced finds it.
  parent->m_is_dirty = false;
  for (RenderContainer* box : {title, list, badge}) box->GetNode().SetActive(false);
  RenderUtil::UpdateUI(*RenderUtil::GenerateRenderTree(parent->GetNode()), false);
  // Without a shown child the automatic height falls to 0, while the width, which is not
  // automatic, stays 100.
  EXPECT_EQ(parent->m_size, (Vector2{100, 0}));
  EXPECT_FALSE(title->m_is_dirty);
}

TEST_F(RenderTrees, FramesWrapTheLastChild) {
  RenderContainer* parent = Box("parent", {1, 1});
  RenderContainer* frame = Box("frame", {}, parent, LayoutType::Extend);
  frame->m_border = {10, 20, 4, 8.5f};
  auto* sprite = frame->GetNode().Add<Engine::KitSprite>();
  RenderContainer* glow = Box("glow", {}, parent, LayoutType::Extend);
  glow->m_border = {2, 4, 6, 8};
  RenderContainer* content = Box("content", {}, parent);
  content->m_auto_width = true;
  content->GetNode().Add<Engine::KitWidget>()->SetSize(100, 50);
  Widgets::UpdateView(parent->GetNode());
  // The content takes 100 x 50 from its widget. The frame adds its borders, 100 + 10 + 20 and 50 +
  // 4 + 8.5, and the parent takes the frame's size, not the glow's.
  EXPECT_EQ(parent->m_size, (Vector2{130, 62.5f}));
  // The widget holds whole numbers, so 62.5 arrives as 62.
  EXPECT_EQ(sprite->LocalSize(), (Vector2{130, 62}));
  EXPECT_THAT(Places(parent), ElementsAre(Vector3(), Vector3(-4, 3.25f), Vector3(-5, 2.25f)));
  EXPECT_EQ(glow->m_size, (Vector2{106, 64}));
}

TEST_F(RenderTrees, BodyOfAPageFillsTheRestAndTellsItsScrollViews) {
  Node* window = world.Make("Bag_uiwindow");
  RenderContainer* page = Box("bag_page", {1334, 750});
  page->GetNode().SetParent(window);
  // The foot is created before the head on purpose: the parts are arranged by id, not by child
  // order, as the printed tree shows.
  Box("foot", {1334, 120}, page);
  Box("head", {1334, 90}, page);
  RenderContainer* body = Box("body", {1334, 10}, page);
  RenderContainer* holder = Box("holder", {}, body, LayoutType::Aim);
  holder->m_align = Anchor::CenterCenter;
  holder->m_is_child_ignore = true;
  RenderContainer* scroll = Box("scroll", {}, holder, LayoutType::BodyExtend);
  scroll->m_border = {-17, -17, 0, -40};
  auto* view = scroll->GetNode().Add<NotedViewPort>();
  view->victim = &Box("row", {10, 10}, body)->GetNode();
  Widgets::UpdateView(*window);
  // 750 - 120 - 90 leaves 540 for the body, whatever height it had. Its top is 375 - 90 = 285, so
  // its middle is at 285 - 270 = 15.
  EXPECT_EQ(body->m_size, (Vector2{1334, 540}));
  EXPECT_EQ(At(body), Vector3(0, 15));
  // The corners are in the page's coordinates. Negative borders shrink the area: 667 - 17 = 650 on
  // both sides, and the body's bottom of -255 rises by 40 to -215.
  EXPECT_THAT(view->corners, ElementsAre(Vector3(-650, 285), Vector3(650, -215)));
  // The scroll container is left out because its holder ignores children, and the row because it
  // was destroyed during the pass.
  EXPECT_EQ(RenderUtil::GenerateRenderTree(*window)->Print(""),
            "bag_page\n    head\n    body\n        holder\n    foot\n");

  world.log.Clear();
  Engine::DestroyNow(&body->GetNode());
  Widgets::UpdateView(*window);
  Widgets::UpdateView(*world.Make("bare"));
  EXPECT_THAT(world.log.Texts(),
              ElementsAre("[Error]: Check Your UI Window!", "[Error]: Check Your Trans RenderContainer!"));
}

TEST_F(RenderTrees, FramesOfABodyStayWhereTheFirstPassPutsThem) {
  Node* window = world.Make("Bag_uiwindow");
  RenderContainer* page = Box("bag_page", {1334, 750});
  page->GetNode().SetParent(window);
  for (const char* id : {"head", "foot"}) Box(id, {1334, 100}, page);
  RenderContainer* body = Box("body", {1334, 550}, page);
  RenderContainer* frame = Box("frame", {}, body, LayoutType::ScrollViewExtend);
  frame->m_border = {0, 0, 30, 10};
  frame->m_pivot = Anchor::TopLeft;
  // Repeated passes must not add the border again. The frame's corner stays at half the width,
  // -667, and at the body's top plus its border, 275 + 30 = 305.
  for (int pass = 0; pass < 3; ++pass) {
    Widgets::UpdateView(*window);
    EXPECT_EQ(At(frame), Vector3(-667, 305)) << pass;
  }
}

TEST_F(RenderTrees, CleanUpKeepsContainersThatDoWork) {
  RenderContainer* top = Box("", {});
  RenderContainer* holder = Box("", {}, top);
  Box("", {}, holder)->m_auto_width = true;
  Box("", {}, holder);
  Box("named", {}, top);
  Node& root = top->GetNode();
  // Two of the five containers are removed. The holder has no automatic size itself but contains a
  // child that has, and it must remain.
  EXPECT_EQ(RenderUtil::RemoveUnnecessaryRenderContainer(*RenderUtil::GenerateRenderTree(root)), 2);
  EXPECT_EQ(root.GetBelow<RenderContainer>(), holder);
}

}  // namespace
