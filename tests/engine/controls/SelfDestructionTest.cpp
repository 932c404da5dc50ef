// Windows close themselves in the middle of what they hear.

#include <gtest/gtest.h>

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/LayoutGroup.h"
#include "engine/canvas/MeshEffect.h"
#include "engine/controls/Button.h"
#include "engine/controls/ScrollRectangle.h"
#include "engine/controls/Slider.h"
#include "engine/controls/Toggle.h"
#include "engine/pointer/PointerEvent.h"
#include "engine/scene/NodeRectangle.h"
#include "engine/scene/Scene.h"
#include "engine/values/TypeInfo.h"
#include "support/World.h"

using namespace Engine;

namespace {

// Ends the whole window with its first mesh or its next size.
class Breaker : public MeshEffect {
 public:
  bool waitsForSize = false;
  void ChangeMesh(MeshBuilder&) override {
    // The node dies while its own mesh is being changed, so whoever called this goes on with a
    // component that has ended.
    if (!waitsForSize) DestroyNow(GetNode().Root());
  }
  void OnRectangleChanged() override {
    if (waitsForSize) DestroyNow(GetNode().Root());
  }
};

// The members are made in the order they stand in, so root has to come first. A World must exist
// before a Window does.
struct Window {
  Node* root = World::Make("window");
  Node* item = World::Make("item", root);
  Node* other = World::Make("other", root);
  std::function<void()> Close() const {
    // The Ref turns null when the node goes, where a plain pointer would dangle if the closure
    // were kept and run again.
    return [window = Ref<Node>(root)] { DestroyNow(window); };
  }
};

TEST(SelfDestructionTest, ACallbackMayEndItsWholeWindow) {
  const struct {
    const char* name;
    void (*run)(const Window& window);
  } cases[] = {
      {"button",
       [](const Window& window) {
         auto* button = window.item->Add<Button>();
         button->clicked.Add(window.Close());
         PointerEvent event;
         button->OnPointerClick(event);
       }},
      {"the toggle that gives way",
       [](const Window& window) {
         auto* group = window.root->Add<ToggleGroup>();
         auto *first = window.item->Add<Toggle>(), *second = window.other->Add<Toggle>();
         first->SetGroup(group);
         second->SetGroup(group);
         first->SetOn(true);
         // Listens only after the first toggle is on. Switching on the second turns the first one
         // off through the group, so the window ends in the middle of the second one's SetOn.
         first->changed.Add([close = window.Close()](bool) { close(); });
         second->SetOn(true);
       }},
      {"slider",
       [](const Window& window) {
         auto* slider = window.item->Add<Slider>();
         slider->SetFill(window.other);
         slider->changed.Add([close = window.Close()](float) { close(); });
         slider->SetMost(-1);
         slider->SetValue(3);
         slider->SetLeast(2);
       }},
      {"list",
       [](const Window& window) {
         auto* scroll = window.item->Add<ScrollRectangle>();
         scroll->content = World::Make("content", window.item);
         scroll->moved.Add([close = window.Close()](Vector2) { close(); });
         // The notice comes with the next frame, so the window ends inside world.Step and not
         // here.
         scroll->content->Rect()->SetAnchoredPosition({0, 5});
       }},
      {"notice of a graphic",
       [](const Window& window) {
         auto* image = window.item->Add<Image>();
         image->GeometryChanged().Add(window.Close());
         image->Rect().SetSize({7, 7});
       }},
      {"mesh",
       [](const Window& window) {
         // Gives the Breaker a mesh to change, which happens in a frame after this case has
         // returned.
         window.item->Add<Image>();
         window.item->Add<Breaker>();
       }},
      {"size inside a layout",
       [](const Window& window) {
         // The grid gives the item a new size of 30 by 30, and the Breaker answers by ending the
         // root that holds the grid itself.
         window.root->Add<GridLayout>()->SetCellSize({30, 30});
         window.item->Add<Breaker>()->waitsForSize = true;
       }},
  };
  for (const auto& c : cases) {
    World world;
    Window window;
    window.root->Add<Canvas>();
    window.item->MakeRect();
    window.other->MakeRect();
    // Window keeps plain pointers, so only this Ref can tell afterwards that the root is gone.
    const Ref<Node> root = window.root;
    c.run(window);
    world.Step(2);
    EXPECT_EQ(root, nullptr) << c.name;
    // An error caught and logged on the way would otherwise go unnoticed, since the window is gone
    // all the same.
    EXPECT_TRUE(world.log.Texts(LogType::Exception).empty()) << c.name;
  }
}

}  // namespace
