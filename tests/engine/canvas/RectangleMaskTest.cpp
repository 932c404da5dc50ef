/*
 * Checks what a mask tells the graphics below it: the rectangle they are clipped to, its softness,
 * and whether they are culled. Changes to the mask itself are passed on in the next frame, while a
 * mere move of the content shows in IsCulled at once. Clip rectangles are given as left, bottom,
 * width and height, counted from the middle of the canvas.
 */
#include "engine/canvas/RectangleMask.h"

#include "engine/canvas/CanvasWorld.h"
#include "engine/text/Text.h"
#include "engine/values/TypeInfo.h"

namespace Engine {
namespace {

// Tells what it hears from its mask.
class ClipTracer : public Graphic {
 public:
  static void Describe(TypeInfo<ClipTracer>& type) { type.Base<Graphic>(); }
  void Cull(const Rectangle& clip, bool isValid) override {
    Graphic::Cull(clip, isValid);
    // The note repeats the flag of the call, not whether the graphic is visible: "seen" can be
    // heard while IsCulled is true.
    World::Note(isValid ? "seen" : "culled");
  }
  void SetClip(const Rectangle& clip, bool isValid) override {
    Graphic::SetClip(clip, isValid);
    World::Note(isValid ? "clipped" : "free");
  }
  void SetClipSoftness(Vector2 softness) override {
    Graphic::SetClipSoftness(softness);
    World::Note("softness");
  }
};

class RectangleMaskTest : public CanvasWorld {
 protected:
  std::vector<std::string> Heard() {
    world.Step();
    return world.TakeTrace();
  }
  using Notes = std::vector<std::string>;

  // These three are made in the order they are declared in, as the mask and the content need the
  // view.
  Node* m_view = Make("view", {200, 100}, {50, 0});
  RectangleMask* m_mask = m_view->Add<RectangleMask>();
  Node* m_content = Make("content", {200, 400}, {}, m_view);
};

TEST_F(RectangleMaskTest, WhatIsDrawnBeyondItsOwnRectangleIsSeen) {
  auto* text = Show<Text>("text", {100, 20}, {0, 0}, m_content);
  text->SetFont(Font::TestFont());
  text->SetFontSize(20);
  text->SetVertical(VerticalOverflow::Overflow);
  text->SetText("a\nb\nc");  // down to 50 units below its middle
  world.Step();
  // The text's own rectangle now lies from 80 to 100, above the view's edge at 50, but its last
  // line reaches down to 40. At 110 it ends at 60, so nothing is left to see.
  m_content->Rect()->SetAnchoredPosition({0, 90});
  EXPECT_FALSE(text->IsCulled());
  m_content->Rect()->SetAnchoredPosition({0, 110});
  EXPECT_TRUE(text->IsCulled());
}

TEST_F(RectangleMaskTest, TellsOnlyWhatHasChanged) {
  auto* item = Show<ClipTracer>("item", {200, 20}, {0, 0}, m_content);
  EXPECT_EQ(Heard(), Notes({"seen", "clipped", "softness"}));
  EXPECT_EQ(item->Clip(), (Rectangle{-50, -50, 200, 100}));
  EXPECT_EQ(Heard(), Notes());

  // The item is 20 high, so its lower edge is at 49, just below the view's edge at 50; at 61 it is
  // at 51. Neither move sends a note.
  m_content->Rect()->SetAnchoredPosition({0, 59});
  EXPECT_FALSE(item->IsCulled());
  m_content->Rect()->SetAnchoredPosition({0, 61});
  EXPECT_TRUE(item->IsCulled());
  EXPECT_EQ(Heard(), Notes());

  m_mask->SetPadding({10, 0, 0, 20});
  m_mask->SetSoftness({3, 4});
  EXPECT_EQ(Heard(), Notes({"seen", "clipped", "softness"}));
  // 10 off the left side and 20 off the top: it starts at -40 and is 190 wide and 80 high.
  EXPECT_EQ(item->Clip(), (Rectangle{-40, -50, 190, 80}));
  EXPECT_EQ(item->ClipSoftness(), Vector2(3, 4));
  // Marking the state has everything told again, even though no value differs.
  m_mask->MarkState();
  EXPECT_EQ(Heard().size(), 3);

  m_mask->SetEnabled(false);
  // Losing the mask sends no word of softness, neither here nor when the item moves out of it.
  EXPECT_EQ(Heard(), Notes({"seen", "free"}));
  EXPECT_EQ(Heard(), Notes());
  m_mask->SetEnabled(true);
  EXPECT_EQ(Heard().size(), 3);
  item->GetNode().SetParent(m_root);
  EXPECT_EQ(Heard(), Notes({"seen", "free"}));
}

TEST_F(RectangleMaskTest, MasksInsideEachOtherIntersect) {
  Node* inner = Make("inner", {100, 100}, {100, 0}, m_content);
  inner->Add<RectangleMask>();
  Graphic* item = Show("item", {500, 500}, {}, inner);
  world.Step();
  // The view spans -50 to 150 and the inner mask 100 to 200, which leaves 100 to 150.
  EXPECT_EQ(item->Clip(), (Rectangle{100, -50, 50, 100}));
  EXPECT_FALSE(item->IsCulled());
  m_view->Rect()->SetAnchoredPosition({0, 0});  // both move; the inner one hears of the outer
  m_view->Rect()->SetSize({180, 100});
  world.Step();
  // Now -90 to 90 meets 50 to 150, which leaves 50 to 90.
  EXPECT_EQ(item->Clip(), (Rectangle{50, -50, 40, 100}));
  inner->Rect()->SetAnchoredPosition({200, 0});
  world.Step();
  EXPECT_TRUE(item->IsCulled());
}

TEST_F(RectangleMaskTest, ReachesUpToTheNextCanvas) {
  Node* part = Make("part", {100, 100}, {}, m_content);
  auto* canvas = part->Add<Canvas>();
  Graphic* item = Show("item", {10, 10}, {}, part);
  Graphic* own = m_view->Add<Graphic>();
  world.Step();
  EXPECT_TRUE(item->IsClipped());
  // A mask doesn't clip the graphic on its own node.
  EXPECT_FALSE(own->IsClipped());
  // With its own sorting the nested canvas is cut off from the mask; without it the mask reached
  // through.
  canvas->SetOwnSorting(true);
  world.Step();
  EXPECT_FALSE(item->IsClipped());

  // Somebody else may tell such a graphic what is seen. It needs no word of each move.
  item->Cull(m_mask->Clip(), true);
  EXPECT_FALSE(item->IsCulled());
  // The item now lies from 55 to 65, above the clip that was handed to it by hand.
  m_content->Rect()->SetAnchoredPosition({0, 60});
  EXPECT_TRUE(item->IsCulled());
  m_content->Rect()->SetAnchoredPosition({});
  EXPECT_FALSE(item->IsCulled());
}

TEST_F(RectangleMaskTest, RefusesHitsOutside) {
  // The view's middle, 50 units to the right, is 48 pixels from the centre. Half its height of 100
  // units is therefore 48 pixels too, and 49 is just outside.
  const Vector2 centre(640 + 48, 360);
  EXPECT_TRUE(m_mask->AcceptsHit(centre, m_camera));
  EXPECT_FALSE(m_mask->AcceptsHit(centre + Vector2(0, 49), m_camera));
}

}  // namespace
}  // namespace Engine
