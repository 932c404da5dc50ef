/*
 * Checks how a node's rectangle follows from anchors, pivot, size delta and the parent's size, and
 * how it agrees with the node's placement. The fixture hangs a list into a 400 by 200 window,
 * anchored to its corners with 20 and 40 taken off, which gives 380 by 160. RectangleTracer notes
 * a node's name and new width, so that traces show who hears of a resize and in what order.
 */
#include "engine/scene/NodeRectangle.h"

#include <gtest/gtest.h>

#include "engine/scene/Component.h"
#include "engine/scene/Node.h"
#include "engine/values/Error.h"
#include "engine/values/TypeInfo.h"
#include "support/World.h"

namespace Engine {
namespace {

class RectangleTracer : public Component {
 public:
  void OnRectangleChanged() override {
    const Vector2 size = GetNode().Rect()->Size();
    World::Note(GetNode().Name() + " " + std::to_string(static_cast<int>(size.x)));
  }
};

class NodeRectangleTest : public testing::Test {
 protected:
  NodeRectangleTest() {
    m_window->MakeRect().SetSizeDelta({400, 200});
    m_list->Rect()->SetAnchorMin({0, 0});
    m_list->Rect()->SetAnchorMax({1, 1});
    m_list->Rect()->SetSizeDelta({-20, -40});
  }

  World world;
  Node* m_window = World::Make("window");
  // The window needs its rectangle before the list is made, since a child gets one only at birth.
  // This runs before the constructor's body.
  Node* m_list = [&] {
    m_window->MakeRect();
    return World::Make("list", m_window);
  }();
};

TEST_F(NodeRectangleTest, HangsInItsParent) {
  EXPECT_EQ(m_list->Rect()->Rect(), (Rectangle{-190, -80, 380, 160}));
  m_list->Rect()->SetPivot({0, 1});
  EXPECT_EQ(m_list->Rect()->Rect(), (Rectangle{0, -160, 380, 160}));
  EXPECT_EQ(m_list->LocalPosition(), Vector3(-200, 100));

  Node* corner = World::Make("corner", m_list);
  NodeRectangle& rectangle = *corner->Rect();
  rectangle.SetAnchorMin({1, 1});
  rectangle.SetAnchorMax({1, 1});
  rectangle.SetPivot({1, 1});
  rectangle.SetAnchoredPosition({-10, -10});
  // Around its new pivot the list spans 0 to 380 and -160 to 0, so its upper right corner is (380,
  // 0), less 10 each way.
  EXPECT_EQ(corner->LocalPosition(), Vector3(370, -10));
  m_window->SetLocalPosition({1000, 0, 5});
  const auto corners = rectangle.WorldCorners();
  // The pivot lies at 1000 - 200 + 370 = 1170 and 100 - 10 = 90, and a new rectangle is 100 by
  // 100. Corners go clockwise from the lower left.
  EXPECT_EQ(corners[0], Vector3(1070, -10, 5));
  EXPECT_EQ(corners[1], Vector3(1070, 90, 5));
  EXPECT_EQ(corners[2], Vector3(1170, 90, 5));
  EXPECT_EQ(corners[3], Vector3(1170, -10, 5));
}

TEST_F(NodeRectangleTest, PlaceAndAnchoredPositionAgree) {
  NodeRectangle& rectangle = *m_list->Rect();
  rectangle.SetAnchorMax({0, 0});
  EXPECT_EQ(m_list->LocalPosition(), Vector3(-200, -100));
  m_list->SetLocalPosition({-150, -90, 3});
  EXPECT_EQ(rectangle.AnchoredPosition3(), Vector3(50, 10, 3));
  m_window->SetLocalScale({2, 2, 2});
  m_list->SetPosition({0, 0, 0});
  EXPECT_EQ(rectangle.AnchoredPosition(), (Vector2{200, 100}));

  Node* other = World::Make("other");
  other->MakeRect().SetSizeDelta({10, 10});
  m_list->SetParent(other, false);
  EXPECT_EQ(rectangle.AnchoredPosition(), (Vector2{200, 100}));
  EXPECT_EQ(m_list->LocalPosition(), Vector3(195, 95));
  m_list->SetParent(m_window);
  EXPECT_EQ(m_list->Position(), Vector3(195, 95));
  // The window is scaled by two, so the world's (195, 95) is (97.5, 47.5) within it, and the
  // anchor at (-200, -100) adds 200 and 100.
  EXPECT_EQ(rectangle.AnchoredPosition(), (Vector2{297.5f, 147.5f}));
}

TEST_F(NodeRectangleTest, ResizingKeepsThePivotsPlace) {
  NodeRectangle& rectangle = *m_list->Rect();
  rectangle.SetPivot({0.25f, 0});
  const Vector2 low = rectangle.OffsetMin(), high = rectangle.OffsetMax();
  const Vector3 place = m_list->LocalPosition();
  rectangle.SetSize(rectangle.Size() + Vector2{40, 10});
  // A pivot at a quarter of the width sends 10 of the 40 to the left and 30 to the right; at
  // height 0 all growth goes up.
  EXPECT_EQ(rectangle.OffsetMin(), low - Vector2(10, 0));
  EXPECT_EQ(rectangle.OffsetMax(), high + Vector2(30, 10));
  EXPECT_EQ(m_list->LocalPosition(), place);

  rectangle.SetOffsetMin({5, 6});
  rectangle.SetOffsetMax({-7, -8});
  EXPECT_EQ(rectangle.OffsetMin(), Vector2(5, 6));
  EXPECT_EQ(rectangle.Size(), Vector2(388, 186));
}

TEST_F(NodeRectangleTest, ComponentsHearOfNewSizesOnlyWhenAllBelowHaveTheirs) {
  Node* fixed = World::Make("fixed", m_list);
  Node* wide = World::Make("wide", m_list);
  wide->Rect()->SetAnchorMax({1, 0.5f});
  for (Node* node : {m_window, m_list, fixed, wide}) node->Add<RectangleTracer>();
  m_window->Rect()->SetSize({500, 200});
  // Wide spans half its parent plus 100: 480 / 2 + 100 = 340. Fixed has its anchors in one point,
  // so it keeps its size and hears nothing.
  EXPECT_EQ(world.TakeTrace(), (std::vector<std::string>{"window 500", "list 480", "wide 340"}));
  m_window->Rect()->SetAnchoredPosition({5, 5});
  m_window->SetLocalScale({2, 2, 2});
  EXPECT_TRUE(world.TakeTrace().empty());
  m_list->SetParent(nullptr);
  // Without a parent rectangle only the size delta counts, -20, and wide gets -20 / 2 + 100 = 90.
  EXPECT_EQ(world.TakeTrace(), (std::vector<std::string>{"list -20", "wide 90"}));
}

TEST_F(NodeRectangleTest, HiddenOnesHearOfTheirNewSizeWhenTheyComeBack) {
  Node* wide = World::Make("wide", m_list);
  wide->Rect()->SetAnchorMax({1, 0.5f});
  for (Node* node : {m_window, m_list, wide}) node->Add<RectangleTracer>();
  m_list->SetActive(false);
  m_window->Rect()->SetSize({500, 200});
  m_window->Rect()->SetSize({600, 200});
  EXPECT_EQ(world.TakeTrace(), (std::vector<std::string>{"window 500", "window 600"}));
  m_list->SetActive(true);
  // One notice each, with the last size: 600 - 20 = 580 and 580 / 2 + 100 = 390.
  EXPECT_EQ(world.TakeTrace(), (std::vector<std::string>{"list 580", "wide 390"}));
  m_list->SetActive(false);
  m_list->SetActive(true);
  EXPECT_TRUE(world.TakeTrace().empty());
}

TEST_F(NodeRectangleTest, OnlyNodesWithOneCanBeAsked) {
  EXPECT_THROW(NodeRectangle::Of(*World::Make("plain")), InvalidCast);
  Node* late = World::Make("late");
  late->SetLocalPosition({3, 4, 5});
  EXPECT_EQ(late->MakeRect().AnchoredPosition3(), Vector3(3, 4, 5));
}

}  // namespace
}  // namespace Engine
