/*
 * Writes, reads and measures the texts of canvas nodes, and switches their outlines and line
 * breaking. Measuring takes a text's own settings and rectangle but lays the string out in a
 * separate generator, so trying a string doesn't change what the text shows. Shortening with an
 * ellipsis uses this repeatedly and writes to the text once, at the end. Functions that take a
 * root and a path find their component first and do nothing to a missing one.
 */
#include "ui/facade/canvas/Texts.h"

#include <cmath>
#include <utility>

#include "base/runtime/Debuger.h"
#include "engine/controls/InputField.h"
#include "engine/scene/FreshState.h"
#include "engine/scene/NodeRectangle.h"
#include "engine/scene/Scene.h"
#include "engine/text/Markup.h"
#include "engine/values/Characters.h"
#include "engine/values/Numbers.h"
#include "engine/values/Text.h"
#include "ui/root/paths/Subtree.h"
#include "ui/root/windows/MVUIManager.h"
#include "ui/widgets/effects/Outline8.h"

using Engine::InputField;
using Engine::Node;
using Engine::Text;

namespace {

// Shared by all measurements here. A result must be read before the next Populate, which replaces
// it.
Engine::TextGenerator& MeasuringGenerator() {
  struct State {
    Engine::TextGenerator generator;
  };
  return Engine::FreshState<State>().generator;
}

bool IsRichTextThere(const MVUIImgText* text) {
  if (!text) Debuger::LogError("[MVUINew] MVUIImgText is null!!!");
  return text;
}

}  // namespace

void UiFacade::ShowFirstString(Text& text, const std::vector<std::string>& strings) {
  // An empty list clears the text.
  text.SetText(strings.empty() ? std::string_view() : strings.front());
}

void UiFacade::ShowWithEllipsis(Text& text, std::string_view value) {
  const Engine::TextSettings settings = text.SettingsFor(text.Rect().Size());
  Engine::TextGenerator& generator = MeasuringGenerator();
  const auto fits = [&](const std::u16string& units) {
    generator.Populate(units, settings);
    // The string fits when the generator could place all of its units in the rectangle.
    return generator.VisibleCount() >= std::ssize(units);
  };
  const std::u16string units = Engine::ToUnits(value);
  if (fits(units)) return text.SetText(value);
  // This count still belongs to the failed attempt with the whole string, so it must be read
  // before fits runs again. With 12 units visible, 9 are kept; below 3, none.
  int32_t length = std::max(generator.VisibleCount() - 3, 0);
  std::vector<Engine::TextStretch> parts;
  // Read from the whole string, because a cut one could end in half a tag. Without markup the list
  // stays empty and leaveTag does nothing.
  if (settings.hasMarkup) parts = Engine::ReadMarkup(units, settings.style, settings.colour);
  const auto leaveTag = [&] {
    for (const Engine::TextStretch& part : parts) {
      // A cut strictly inside a tag would leave its beginning as visible letters, so it moves to
      // the tag's start: with a tag from 7 to 15, a length of 9 becomes 7. A cut at either edge
      // stays.
      const bool isTag = part.kind != Engine::TextStretch::Kind::Characters;
      if (isTag && part.begin < length && length < part.end) length = part.begin;
    }
  };
  const auto cut = [&] { return std::string(Engine::CutToUnits(value, length)) + "…"; };
  // Three narrow letters may leave too little room.
  for (leaveTag(); length > 0 && !fits(Engine::ToUnits(cut())); leaveTag()) --length;
  text.SetText(cut());
}

std::string UiFacade::TextOrInput(Node& node) {
  if (auto* text = node.Get<Text>()) return text->GetText();
  if (const auto* input = node.Get<InputField>()) return input->GetText();
  Debuger::LogError("Text Component null");
  return {};
}

int32_t UiFacade::InputOrTextLength(Node& node) {
  // The input field comes first here, while TextOrInput prefers the text; on a node with both, the
  // two answer for different strings.
  if (const auto* input = node.Get<InputField>()) return static_cast<int32_t>(input->Units().size());
  auto* text = node.Get<Text>();
  return text ? Engine::UnitCount(text->GetText()) : 0;
}

std::optional<std::string> UiFacade::UnderlinedAtTouch(MVUIImgText& text) {
  const Engine::Vector2 touch = MVUIManager::GetTouchScreenPos();
  return text.GetUnderlineStringAtScreenPos(touch.x, touch.y);
}

float UiFacade::MeasureHeight(const Text& text, std::u16string_view units) {
  // The rectangle's width decides where lines wrap, so the height holds only until the text is
  // resized.
  return MeasuringGenerator().PreferredHeight(units, text.SettingsFor(text.Rect().Size()));
}

int32_t UiFacade::WholeTextHeight(Text& text) {
  // Rounded up, so that a label of this height doesn't cut the last line: 40.2 gives 41.
  return Engine::ToInteger(std::ceil(MeasureHeight(text, text.Units())));
}

Engine::Vector2 UiFacade::PreferredSize(Text& text) {
  return {text.PreferredWidth(), text.PreferredHeight()};
}

void UiFacade::EnableOutlines(Node& node, bool enable) {
  UiRoot::ForEach<Outline8>(node, UiRoot::Scope::All, [enable](Outline8& outline) { outline.SetEnabled(enable); });
}

void UiFacade::SetHudOutline(Engine::KitHudText& text, bool enable) {
  // Switching off sets no effect at all, so it also removes an effect other than the outline.
  text.SetEffect(enable ? Engine::KitTextEffect::Outline8 : Engine::KitTextEffect::None);
}

int32_t MVUINew::GetTextFont(Node* root, std::string_view path) {
  const auto* text = Locate<Text>(root, path);
  return text ? text->FontSize() : -1;
}

void MVUINew::SetAllTextUseUnitWord(bool useUnitWord) {
  // Stores the new flag and compares the old one, so that an unchanged flag costs no search
  // through the scene. Otherwise the texts found must rebuild their geometry to break lines anew.
  if (std::exchange(MVUIImgText::UseUnitWord, useUnitWord) == useUnitWord) return;
  for (MVUIImgText* text : Engine::Scene::FindAll<MVUIImgText>()) text->MarkGeometry();
}

bool MVUINew::GetTextUseUnitWord(MVUIImgText* text) {
  return IsRichTextThere(text) && text->GetUseUnitWord();
}

void MVUINew::SetTextUseUnitWord(MVUIImgText* text, bool useUnitWord) {
  if (IsRichTextThere(text)) text->SetUseUnitWord(useUnitWord);
}

Node* MVUI::LocateForText(const std::vector<std::string>& strings, Node* root, std::string_view path) {
  if (Node* node = GetTrans(root, path)) return node;
  const std::string where = path.empty() ? "" : ",path:" + std::string(path);
  // For the path "title" and the strings "a" and "b", this reports "SetText trans
  // null,path:title,str:a,b".
  ReportError("SetText trans null" + where + ",str:" + Engine::Join(strings, ","));
  return nullptr;
}

void MVUI::SetUGUIText(const std::vector<std::string>& strings, Node* root, std::string_view path) {
  Node* node = LocateForText(strings, root, path);
  // The path is already resolved, so Require looks on the node itself.
  if (auto* text = Require<Text>(node, {}, "SetUGUIText Text null")) UiFacade::ShowFirstString(*text, strings);
}
