/*
 * Gives each text an age and drives its position, scale and alpha from three curves until the
 * longest has ended. Labels move between the shown and the unused list, so a node is made just
 * when no unused label is left. Both lists hold references that can turn null, so null entries are
 * dropped or passed over before use.
 */
#include "engine/kit/KitHudText.h"

#include <algorithm>

#include "engine/device/Clock.h"
#include "engine/kit/KitNodes.h"
#include "engine/scene/Node.h"

namespace Engine {
namespace {

constexpr float kSmallestScale = 0.001f;

std::shared_ptr<Curve> MakeCurve(CurveKey first, CurveKey last) {
  return std::make_shared<Curve>(std::vector<CurveKey>{first, last});
}

float ValueOf(const std::shared_ptr<Curve>& curve, float seconds, float otherwise) {
  return curve ? curve->At(seconds) : otherwise;
}

}  // namespace

KitHudText::KitHudText()
    : offsetCurve(MakeCurve({0, 0}, {3, 40})),
      alphaCurve(MakeCurve({1, 1}, {3, 0})),
      scaleCurve(MakeCurve({0, 0}, {0.25f, 1})) {}

KitLabel* KitHudText::TakeLabel() {
  std::erase(m_unused, nullptr);
  if (!m_unused.empty()) {
    KitLabel* label = m_unused.back();
    m_unused.pop_back();
    label->GetNode().SetActive(true);
    return label;
  }
  auto* label = AddKitChild(GetNode())->Add<KitLabel>();
  label->SetOverflow(KitOverflow::ResizeFreely);
  return label;
}

KitLabel* KitHudText::Add(std::string_view text, const Colour& colour, float stay) {
  if (!IsActiveAndEnabled()) return nullptr;
  KitLabel* label = TakeLabel();
  // A reused label still has the look of its last text, so all of it is set again.
  label->SetTrueTypeFont(font);
  label->SetFontSize(fontSize);
  label->SetStyle(fontStyle);
  label->SetColour(colour);
  label->SetEffect(m_effect);
  label->SetEffectColour(effectColour);
  label->SetText(text);
  m_shown.push_back({label, std::max(stay, 0.0f)});
  // Places the label for age 0; a reused one would otherwise keep the faded alpha and the raised
  // position it ended with.
  Follow(m_shown.back());
  return label;
}

void KitHudText::SetEffect(KitTextEffect effect) {
  m_effect = effect;
  for (const Entry& entry : m_shown) {
    if (entry.label) entry.label->SetEffect(effect);
  }
}

float KitHudText::Length() const {
  float length = 0;
  for (const auto& curve : {offsetCurve, alphaCurve, scaleCurve}) {
    if (curve && !curve->Keys().empty()) length = std::max(length, curve->Keys().back().time);
  }
  return length;
}

void KitHudText::Follow(const Entry& entry) const {
  // With a stay of 1 second and an age of 1.5, offset and alpha are read at 0.5, but the scale at
  // 1.5, so a text grows while it stands still.
  const float moving = std::max(entry.seconds - entry.stay, 0.0f);
  Node& node = entry.label->GetNode();
  node.SetLocalPosition({0, ValueOf(offsetCurve, moving, 0)});
  const float scale = std::max(ValueOf(scaleCurve, entry.seconds, 1), kSmallestScale);
  node.SetLocalScale({scale, scale, scale});
  entry.label->SetAlpha(ValueOf(alphaCurve, moving, 1));
}

void KitHudText::OnFrame() {
  const float length = Length(), delta = Clock::Delta();
  std::erase_if(m_shown, [&](Entry& entry) {
    if (!entry.label) return true;
    entry.seconds += delta;
    // With the curves of the constructor Length is 3, so a text with a stay of 1 goes once its age
    // passes 4 seconds.
    if (entry.seconds - entry.stay <= length) {
      Follow(entry);
      return false;
    }
    entry.label->GetNode().SetActive(false);
    m_unused.push_back(entry.label);
    return true;
  });
}

void KitHudText::OnDisabled() {
  for (const Entry& entry : m_shown) {
    if (!entry.label) continue;
    entry.label->GetNode().SetActive(false);
    m_unused.push_back(entry.label);
  }
  m_shown.clear();
}

}  // namespace Engine
