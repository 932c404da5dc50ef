// Every label of the game is an MVUIImgText, so a plain one has to cost about what the platform's text costs.

#include <string>
#include <vector>

#include "engine/canvas/Canvas.h"
#include "engine/scene/FrameLoop.h"
#include "engine/scene/Node.h"
#include "engine/scene/NodeRectangle.h"
#include "engine/scene/SceneControl.h"
#include "engine/values/TypeInfo.h"
#include "support/Compare.h"
#include "ui/widgets/text/AtlasIndexAsset.h"
#include "ui/widgets/text/MVUIImgText.h"

namespace {

// Both kinds of label are built by the same code, on a canvas for each kind, so that only the
// class differs.
template <class Label>
std::vector<Label*> MakeChatLines() {
  Engine::Node* root = Engine::Node::Make("chat");
  root->Add<Engine::Canvas>();
  std::vector<Label*> lines;
  for (int i = 0; i < 1000; ++i) {
    lines.push_back(Engine::Node::Make("line", root)->Add<Label>());
    lines.back()->Rect().SetSize({400, 60});
  }
  return lines;
}

void PlainChatLinesChange(benchmark::State& state) {
  const std::vector<Engine::Text*> plain = MakeChatLines<Engine::Text>();
  const std::vector<MVUIImgText*> rich = MakeChatLines<MVUIImgText>();
  auto* emoji = Engine::New<AtlasIndexAsset>();
  for (const char* name : {"1f600", "2764", "31-20e3"}) emoji->AddImage({name, {}, {}});
  // The emoji are switched on and their images set before CreateRenderImage is called. The text
  // below has no emoji in it, so this measures what being ready for them costs.
  for (MVUIImgText* line : rich) {
    line->EnableEmoji = true;
    line->imgAsset = emoji;
    line->CreateRenderImage();
  }
  int frame = 0;
  const auto write = [&](const auto& lines) {
    // The counter makes each text a new one, so no label can skip it as unchanged.
    const std::string text =
        "Some player: who joins us at the northern gate tonight? 一起去 " + std::to_string(++frame);
    for (Engine::Text* line : lines) line->SetText(text);
    // The frame is timed too, so that work which a label puts off until then counts. Both chats
    // stay in the scene, so each side also pays for the thousand lines that it didn't change.
    Engine::FrameLoop::Run(0.02, 0.02);
  };
  Compare(
      state, "x Text", [&] { write(rich); }, [&] { write(plain); });
  Engine::SceneControl::Reset();
}
BENCHMARK(PlainChatLinesChange)->UseManualTime()->Unit(benchmark::kMillisecond);

}  // namespace
