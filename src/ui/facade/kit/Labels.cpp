/*
 * Reads and changes the text, effect, spacing and style of the older kit's labels. The UiFacade
 * functions work on a label or node that has already been found and report nothing themselves. The
 * MVUI functions at the end start from a root and a path, look the node or label up first, and
 * then either report what is lacking or give a value that marks the failure. Nothing is stored
 * here: each call acts on the label directly.
 */
#include "ui/facade/kit/Labels.h"

#include "engine/kit/KitEventCamera.h"
#include "engine/kit/KitInput.h"
#include "engine/values/Characters.h"
#include "ui/facade/canvas/Texts.h"
#include "ui/facade/tweens/Channels.h"

using Engine::FontStyle;
using Engine::KitLabel;
using Engine::KitTextEffect;
using Engine::Node;

int32_t UiFacade::KitInputOrLabelLength(Node& node) {
  // An input comes before a label: on a node with both, the input's value is counted and the
  // label's text ignored. A node with neither counts as 0.
  if (const auto* input = node.Get<Engine::KitInput>()) return Engine::UnitCount(input->Value());
  const auto* label = node.Get<KitLabel>();
  return label ? Engine::UnitCount(label->Text()) : 0;
}

std::string UiFacade::UnderlinedAtLastHit(KitLabel& label) {
  return label.UnderlinedAtWorld(Engine::KitEventCamera::LastWorldPosition());
}

std::optional<std::string> UiFacade::ProcessedTextOf(KitLabel& label) {
  return label.ProcessedText();
}

int32_t UiFacade::ProcessedHeight(KitLabel& label) {
  // The text has to be processed before the height is read, or the height could still belong to an
  // earlier text.
  label.ProcessText();
  return label.Height();
}

void UiFacade::SetLabelShadow(KitLabel& label, bool hasShadow) {
  // A label holds one effect at a time, so false takes away an outline too, and true replaces it.
  label.SetEffect(hasShadow ? KitTextEffect::Shadow : KitTextEffect::None);
}

void UiFacade::SetLabelSpacing(KitLabel& label, int32_t x, int32_t y) {
  label.SetSpacing({static_cast<float>(x), static_cast<float>(y)});
}

void UiFacade::SetLabelBold(KitLabel& label, bool isBold) {
  // Bold changes while the italic half of the style is kept: Italic with true becomes
  // BoldAndItalic, BoldAndItalic with false goes back to Italic, and Bold with false becomes
  // Normal.
  if (label.Style() == FontStyle::Italic || label.Style() == FontStyle::BoldAndItalic) {
    label.SetStyle(isBold ? FontStyle::BoldAndItalic : FontStyle::Italic);
  } else {
    label.SetStyle(isBold ? FontStyle::Bold : FontStyle::Normal);
  }
}

void UiFacade::SetLabelOutlines(Node& node, bool enable) {
  const KitTextEffect effect = enable ? KitTextEffect::Outline8 : KitTextEffect::None;
  UiRoot::ForEach<KitLabel>(node, UiRoot::Scope::All, [effect](KitLabel& label) { label.SetEffect(effect); });
}

Engine::TweenHandle UiFacade::TweenEffectColour(KitLabel& label, Engine::Colour from, Engine::Colour to,
                                                float duration) {
  // The tween is given only the end colour and reads its start through the channel, so `from` must
  // be in the label before it begins.
  label.SetEffectColour(from);
  return TweenOne(label, Channel<KitLabel, Engine::Colour>{&KitLabel::EffectColour, &KitLabel::SetEffectColour}, to,
                  duration);
}

void MVUI::SetText(const std::vector<std::string>& strings, Node* root, std::string_view path) {
  Node* node = LocateForText(strings, root, path);
  if (!node) return;
  // A missing label is reported with the node's name, missing strings with the path. Other results
  // pass without a report.
  const Widgets::KitTextResult result = Widgets::SetKitText(*node, strings);
  if (result == Widgets::KitTextResult::NoLabel) ReportError("Text lbl null：" + node->Name());
  if (result == Widgets::KitTextResult::NoStrings) ReportError("doc param null:" + std::string(path));
}

int32_t MVUI::GetTextFont(Node* root, std::string_view path) {
  const auto* label = Locate<KitLabel>(root, path, "Text trans null", "Text lbl null");
  return label ? label->FontSize() : -1;
}

int32_t MVUI::GetClickCharacterIndex(Engine::Vector2 localPoint, Node* root, std::string_view path) {
  auto* label = Locate<KitLabel>(root, path, "GetClickCharacterIndex trans null", "GetClickCharacterIndex lbl null");
  return label ? label->CharacterAt(localPoint) : -1;
}
