#include "engine/render/Camera.h"
#include "engine/render/GuiControl.h"
#include "engine/render/Lines.h"
#include "engine/render/RenderRecord.h"
#include "engine/render/RenderWorld.h"
#include "engine/values/TypeInfo.h"

namespace Engine {
namespace {

// A small panel, as developers write them.
class Panel final : public Component {
 public:
  static void Describe(TypeInfo<Panel>& type) { type.Base<Component>(); }

  int saves = 0, removals = 0;
  bool isOpen = false;
  std::string name = "first";
  Rectangle window{100, 100, 200, 150};
  Vector2 scrolled;

  void OnGui() override {
    if (Gui::Button({0, 50, 100, 50}, "save")) ++saves;
    name = Gui::TextField({0, 100, 100, 50}, name, 4);
    isOpen = Gui::Toggle({10, 10, 80, 20}, isOpen, "open");
    if (isOpen) window = Gui::Window(window, "panel", [&] { ShowWindow(); });
  }

 private:
  void ShowWindow() {
    scrolled = Gui::BeginScroll(Rectangle{10, 20, 100, 60}, scrolled);
    for (int i = 0; i < 5; ++i) Gui::Label("line " + std::to_string(i), {Colour::Red, 20});
    if (Gui::Button("remove")) ++removals;
    Gui::EndScroll();
  }
};

class HandDrawingTest : public RenderTest {};

TEST_F(HandDrawingTest, ControlsAnswerInTheNextFrame) {
  auto* panel = world.Make("panel")->Add<Panel>();
  world.Step();
  EXPECT_EQ(GuiControl::Items().size(), 3u);
  GuiControl::Click({99, 60});
  world.Step(2);
  EXPECT_EQ(panel->saves, 1);
  GuiControl::Type({50, 120}, "a\nß中bcd");
  world.Step();
  EXPECT_EQ(panel->name, "aß中b");
  EXPECT_FALSE(GuiControl::Click("nothing"));
}

TEST_F(HandDrawingTest, WindowsMoveAndTheirContentScrolls) {
  auto* panel = world.Make("panel")->Add<Panel>();
  world.Step();
  EXPECT_TRUE(GuiControl::Click("open"));
  world.Step();
  ASSERT_TRUE(panel->isOpen);
  const auto* line = GuiControl::Find("line 1");
  ASSERT_NE(line, nullptr);
  EXPECT_EQ(line->place.Min(), (Vector2{110, 150}));
  EXPECT_EQ(line->style.colour, Colour::Red);

  // What is scrolled out of sight cannot be hit.
  EXPECT_EQ(GuiControl::Find("remove")->place.height, 0);
  GuiControl::Click("remove");
  world.Step();
  EXPECT_EQ(panel->removals, 0);
  GuiControl::Scroll({120, 130}, {0, 1000});
  world.Step();
  GuiControl::Click("remove");
  world.Step();
  EXPECT_EQ(panel->removals, 1);

  GuiControl::Drag({290, 240}, {5, -20});
  world.Step();
  EXPECT_EQ(panel->window, (Rectangle{105, 80, 200, 150}));
}

TEST_F(HandDrawingTest, LinesGoThroughTheMatricesInForce) {
  Lines::Draw({}, {1, 0, 0}, Colour::Red);
  EXPECT_TRUE(Lines::Drawn().empty());  // nobody looks

  RenderRecord::Begin();
  Lines::Use(Material::Default(), 1);
  Lines::Push(Matrix4::Transform({10, 0, 0}, {}, {2, 2, 2}));
  Lines::Push(Matrix4::Transform({1, 0, 0}, {}, {1, 1, 1}));
  Lines::Draw({}, {1, 0, 0}, Colour::Red);
  Lines::Pop();
  Lines::Pop();
  Lines::Draw({}, {1, 0, 0}, Colour::Red);
  ASSERT_EQ(Lines::Drawn().size(), 2u);
  EXPECT_EQ(Lines::Drawn()[0].from, Vector3(12, 0));
  EXPECT_EQ(Lines::Drawn()[0].to, Vector3(14, 0));
  EXPECT_EQ(Lines::Drawn()[0].pass, 1);
  EXPECT_EQ(Lines::Drawn()[1].to, Vector3(1, 0));
}

}  // namespace
}  // namespace Engine
