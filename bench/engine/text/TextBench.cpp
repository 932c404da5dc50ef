// What a chat list of a thousand messages costs: writing them all anew, and fading one in.

#include <benchmark/benchmark.h>

#include <string>
#include <vector>

#include "engine/canvas/Canvas.h"
#include "engine/canvas/SizeFitter.h"
#include "engine/scene/FrameLoop.h"
#include "engine/scene/Node.h"
#include "engine/scene/NodeRectangle.h"
#include "engine/scene/SceneControl.h"
#include "engine/text/Text.h"

namespace {

using namespace Engine;

// A thousand texts under one canvas. The root is made by its initializer, before the constructor's
// body hangs the messages on it.
struct ChatList {
  ChatList() {
    root->Add<Canvas>();
    for (int i = 0; i < 1000; ++i) {
      auto* text = Node::Make("message", root)->Add<Text>();
      text->Rect().SetSize({400, 60});
      text->SetVertical(VerticalOverflow::Overflow);
      // The width stays 400, while the fitter sets the height by what the text prefers, so layout
      // is part of the cost.
      text->GetNode().Add<SizeFitter>()->SetVerticalFit(SizeFit::Preferred);
      texts.push_back(text);
    }
  }
  ~ChatList() { SceneControl::Reset(); }

  Node* root = Node::Make("root");
  std::vector<Text*> texts;
};

void AllMessagesChange(benchmark::State& state) {
  ChatList list;
  int frame = 0;
  for (auto _ : state) {
    // The number makes each frame's text differ from the last, so no message can be passed over as
    // unchanged.
    const std::string end = std::to_string(++frame);
    for (Text* text : list.texts) {
      text->SetText("<color=#FFCC00>Some player</color>: who joins us at the <b>northern gate</b> tonight? 一起去 " +
                    end);
    }
    FrameLoop::Run(0.02, 0.02);
  }
}
void AllMessagesFade(benchmark::State& state) {
  ChatList list;
  // Written once, before the loop, so that the frames change nothing but the colour.
  for (Text* text : list.texts) text->SetText("Some player: who joins us at the northern gate tonight?");
  int frame = 0;
  for (auto _ : state) {
    // Runs from 0.01 to 0.99, then 0 at frame 100 and up again, so each frame brings a new alpha.
    const float alpha = static_cast<float>(++frame % 100) / 100;
    for (Text* text : list.texts) text->SetColour({1, 1, 1, alpha});
    FrameLoop::Run(0.02, 0.02);
  }
}
BENCHMARK(AllMessagesChange)->Unit(benchmark::kMillisecond);
BENCHMARK(AllMessagesFade)->Unit(benchmark::kMillisecond);

}  // namespace
