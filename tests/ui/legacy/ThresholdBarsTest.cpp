/*
 * Checks bars with marks at their thresholds, and an animation that can fill a bar several times
 * over. The fixture gives a test a slider on the node "bar", 400 wide, whose foreground has a
 * border of 8 on one side. The bar tests add their component to that same node and read the marks
 * back as places and captions.
 */
#include "ui/legacy/bars/ThresholdBars.h"

#include "assets/legacy/ResourceManager.h"
#include "engine/kit/KitLabel.h"
#include "engine/kit/KitPicture.h"
#include "engine/kit/KitSlider.h"
#include "engine/values/Numbers.h"
#include "ui/facade/FacadeWorld.h"
#include "ui/legacy/bars/ProgressAnimation.h"
#include "ui/widgets/older/UiUtil.h"

namespace {

using Engine::Node;
using testing::ElementsAre;
using testing::FloatNear;

class ThresholdBars : public FacadeWorld {
 protected:
  ThresholdBars() {
    ResourceManager::Init();
    foreground->SetSize(400, 20);
    foreground->SetBorder({8, 0, 0, 0});
    slider->SetForeground(foreground);
    slider->SetBackground(AddAt<Engine::KitSprite>("back"));
    slider->Background()->SetSize(400, 20);
  }

  // Place and caption of each shown mark.
  void ReadMarks(const char* caption) {
    places.clear();
    captions.clear();
    for (Node* mark : NodeAt("bar")->Children()) {
      // The bar has other children too, such as exp_value; a child without the caption is no mark.
      if (!mark->IsActive() || !mark->Find(caption)) continue;
      places.push_back(mark->LocalPosition().x);
      captions.push_back(UiUtil::GetLabel(mark->Find(caption)));
    }
  }

  Engine::KitSlider* slider = AddAt<Engine::KitSlider>("bar");
  Engine::KitTexture* foreground = AddAt<Engine::KitTexture>("fore");
  std::vector<float> places;
  std::vector<std::string> captions;
};

TEST_F(ThresholdBars, MyProgressCountsFromZeroAndMovesTheThumbItself) {
  AddAt<Engine::KitLabel>("bar/exp_value");
  slider->SetThumb(NodeAt("thumb"));
  auto* bar = AddAt<MyProgress>("bar");
  world.SetGlobal("bar", bar);
  // The zero goes into the caller's own table, which therefore has three entries afterwards. 150
  // of 200 puts the thumb at 0.75 * 400 = 300.
  EXPECT_EQ(world.Run("local list = {100, 200} bar:InitProgress(list, 150) return table.concat(list, ' ')"),
            "0 100 200");
  ReadMarks("label");
  EXPECT_THAT(places, ElementsAre(0, 200, 400));
  EXPECT_THAT(captions, ElementsAre("0", "100", "200"));
  EXPECT_EQ(NodeAt("thumb")->LocalPosition().x, 300);
  EXPECT_EQ(UiUtil::GetLabel(NodeAt("bar/exp_value")), "150");

  // A value below zero stops at 0, and a list with nothing in it but the added zero counts as
  // full.
  for (auto [thresholds, value, rate] : {std::tuple{std::vector{100}, -5, 0.0f}, {{100}, 100, 1}, {{}, 0, 1}}) {
    bar->InitProgress(thresholds, value);
    EXPECT_EQ(slider->Value(), rate);
  }
}

TEST_F(ThresholdBars, MyOffsetProgressLeavesRoomForInsetAndBorder) {
  AddAt<Engine::KitLabel>("bar/mark/label_desc");
  NodeAt("bar/mark/split_sp");
  auto* bar = AddAt<MyOffsetProgress>("bar");
  bar->offset = 0.1f;
  // One call comes before InitProgress and the other brings no thresholds; both are reported.
  bar->SetSliderValue(1);
  bar->InitProgress({}, 1);
  EXPECT_THAT(TakeErrors(), ElementsAre(testing::EndsWith("before using!"), "MyOffsetProgress Values error!"));

  bar->InitProgress({100, 300, 6000}, 200);
  ReadMarks("label_desc");
  // The inset of 0.1 at both ends leaves 0.8 * 400 = 320, which three steps divide into 106.67
  // each, starting from -160.
  EXPECT_THAT(places, ElementsAre(FloatNear(-53.33, 0.01), FloatNear(53.33, 0.01), FloatNear(160, 0.01)));
  EXPECT_THAT(captions, ElementsAre("(100)", "(300)", "(6,000)"));
  EXPECT_FALSE(NodeAt("bar")->Child(2)->Find("split_sp")->IsActive());
  // 200 is halfway through the second of three steps, 1.5 / 3 = 0.5, and the border takes off 8 /
  // 400 = 0.02. The foreground moves by 40 * (1 - 0.48) = 20.8.
  EXPECT_FLOAT_EQ(slider->Value(), 0.48f);
  EXPECT_FLOAT_EQ(NodeAt("fore")->LocalPosition().x, 20.8f);

  // 1 / 1000 / 2 less the border falls below zero; InitProgress raises it to 0.01, while
  // SetSliderValue gives 0.
  bar->InitProgress({1000, 2000}, 1);
  EXPECT_EQ(slider->Value(), 0.01f);
  bar->SetSliderValue(1);
  EXPECT_EQ(slider->Value(), 0);
  // The border is not taken off in the last step, so 50 / 100 stays 0.5.
  bar->InitProgress({100}, 50);  // the only step is the last one
  EXPECT_EQ(slider->Value(), 0.5f);
}

TEST_F(ThresholdBars, AnAnimationPassesFullBars) {
  auto* animation = root->Add<ProgressAnimation>();
  animation->m_slider = slider;
  animation->onProgressAnimationChange = [&] { World::Note(Engine::ToText(slider->Value())); };
  animation->onProgressAnimationFinish = [] { World::Note("done"); };
  slider->SetValue(0.5f);
  // Goes to 1 after passing two full bars. A bar that fills up on the way is noted as the 0 of the
  // next one, and at the end the finish comes before the last change.
  animation->AddProgressAnimation(1, 2);
  world.Step(16, 0.25);
  EXPECT_THAT(world.TakeTrace(),
              ElementsAre("0.75", "0", "0.25", "0.5", "0.75", "0", "0.25", "0.5", "0.75", "done", "1"));

  slider->SetValue(0);
  world.SetGlobal("animation", animation);
  // The last step is cut off at the target: 0.4 and not 0.5.
  world.Run("animation:AddProgressAnimation(0.4, 0)");
  world.Step(4, 0.25);
  EXPECT_THAT(world.TakeTrace(), ElementsAre("0.25", "done", "0.4"));
}

}  // namespace
