// What a canvas with five thousand images costs in a frame.

#include <benchmark/benchmark.h>

#include <vector>

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/RectangleMask.h"
#include "engine/scene/FrameLoop.h"
#include "engine/scene/Node.h"
#include "engine/scene/NodeRectangle.h"
#include "engine/scene/SceneControl.h"

namespace {

using namespace Engine;

// Windows with rows of ten images, all below masks.
struct Screen {
  // Ten windows with 50 rows of ten images make 5,000. Rows lie 40 apart, down to -1960, while a
  // view is 400 high, so most of them fall outside their mask.
  Screen() {
    root->Add<Canvas>();
    for (int window = 0; window < 10; ++window) {
      Node* view = Node::Make("view", root);
      view->Rect()->SetSize({600, 400});
      view->Add<RectangleMask>();
      Node* content = Node::Make("content", view);
      contents.push_back(content);
      for (int row = 0; row < 50; ++row) {
        Node* line = Node::Make("row", content);
        line->Rect()->SetAnchoredPosition({0, static_cast<float>(row * -40)});
        for (int column = 0; column < 10; ++column) images.push_back(Node::Make("image", line)->Add<Image>());
      }
    }
    // Does the work of the first frame here, so that it does not count in the measurement.
    FrameLoop::Run(0.02, 0.02);
  }
  ~Screen() { SceneControl::Reset(); }

  Node* root = Node::Make("root");
  std::vector<Node*> contents;
  std::vector<Image*> images;
};

// The change runs inside the timed loop, so its own cost counts together with the frame it causes.
// Frames are numbered from 1.
template <class Change>
void Measure(benchmark::State& state, const Change& change) {
  Screen screen;
  int frame = 0;
  for (auto _ : state) {
    change(screen, ++frame);
    FrameLoop::Run(0.02, 0.02);
  }
}

void NothingChanges(benchmark::State& state) {
  Measure(state, [](Screen&, int) {});
}
void OneWindowScrolls(benchmark::State& state) {
  Measure(state, [](Screen& screen, int frame) {
    // Moves a single content node with its 500 images, and the other nine windows stay still. The
    // position differs from the last one in each frame and returns to 0 at every thousandth.
    screen.contents[0]->Rect()->SetAnchoredPosition({0, static_cast<float>(frame % 1000)});
  });
}
void OneImageComesAndGoes(benchmark::State& state) {
  // Odd frames show the image and even ones hide it. It starts out visible, so the first frame
  // changes nothing and each later one does.
  Measure(state, [](Screen& screen, int frame) { screen.images[7]->GetNode().SetActive(frame % 2); });
}
void AllImagesChangeTheirColour(benchmark::State& state) {
  Measure(state, [](Screen& screen, int frame) {
    // Runs through a hundred steps from 0 to 0.99, so each frame brings a colour that differs from
    // the one before and setting it is a real change.
    const float light = static_cast<float>(frame % 100) / 100;
    for (Image* image : screen.images) image->SetColour({light, light, light});
  });
}
BENCHMARK(NothingChanges)->Unit(benchmark::kMicrosecond);
BENCHMARK(OneWindowScrolls)->Unit(benchmark::kMicrosecond);
BENCHMARK(OneImageComesAndGoes)->Unit(benchmark::kMicrosecond);
BENCHMARK(AllImagesChangeTheirColour)->Unit(benchmark::kMicrosecond);

}  // namespace
