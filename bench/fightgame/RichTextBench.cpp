// Chat lines and descriptions are rich texts, so one without tags has to cost about what the platform's text costs.

#include <string>

#include "engine/scene/Node.h"
#include "engine/scene/NodeRectangle.h"
#include "engine/scene/SceneControl.h"
#include "engine/text/Text.h"
#include "engine/values/TypeInfo.h"
#include "fightgame/view/richtext/UIRichText.h"
#include "support/Compare.h"

namespace {

void PlainRichTextIsSetAndMeshed(benchmark::State& state) {
  auto* plain = Engine::Node::Make("plain")->Add<Engine::Text>();
  auto* rich = Engine::Node::Make("rich")->Add<MavoGame::UIRichText>();
  plain->SetFontSize(28);
  plain->SetVertical(Engine::VerticalOverflow::Overflow);
  // Both labels share a font, so neither gains from cheaper glyphs.
  rich->SetFont(plain->GetFont());
  std::string text;
  while (text.size() < 1000) text += "Who joins us at the northern gate today?";
  // Generic, so that both kinds of label go through the very same steps.
  const auto write = [&](auto* label) {
    label->Rect().SetSize({600, 2000});
    // Two first letters in turn make each text differ from the one before, also from one call to
    // the next, so a label cannot skip the work as unchanged.
    for (const char first : {'a', 'b'}) {
      text[0] = first;
      label->SetText(text);
      label->UpdateMesh();
    }
  };
  Compare(
      state, "x Text", [&] { write(rich); }, [&] { write(plain); });
  // Only after Compare, as both labels are used until then.
  Engine::SceneControl::Reset();
}
BENCHMARK(PlainRichTextIsSetAndMeshed)->UseManualTime();

}  // namespace
