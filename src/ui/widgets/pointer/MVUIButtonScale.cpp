/*
 * Answers pointer events with a scale tween and a change of colours. The first enable records the
 * node's scale, from which presses shrink it and to which releases return it. Press and hover set
 * two flags, and UpdateColor folds them into one state and writes colours only when that state
 * changes.
 */
#include "ui/widgets/pointer/MVUIButtonScale.h"

#include "engine/canvas/Graphic.h"
#include "engine/motion/Moves.h"
#include "engine/motion/Tweens.h"
#include "engine/scene/Node.h"

using Engine::Graphic;
using Engine::Vector3;

void MVUIButtonScale::OnCreated() {
  if (auto* recycler = GetNode().GetAbove<IMVUIRecycler>(true)) recycler->AddUIRecycleListener(*this, *this);
}

void MVUIButtonScale::OnEnabled() {
  enableGrey = false;
  // Taken once: a later enable may find the node still shrunk by a press, which would then become
  // its rest.
  if (!m_rawScale) m_rawScale = GetNode().LocalScale();
  if (enableScale) {
    Engine::EndScaling(GetNode());  // one that slides or fades into view goes on
    GetNode().SetLocalScale(*m_rawScale);
  }
  if (m_isPressed || m_isHover) RestoreColor();
}

void MVUIButtonScale::OnUIRecycle() {
  if (IsActiveAndEnabled()) OnEnabled();
}

void MVUIButtonScale::Press(bool isPressed) {
  if (enableScale) {
    if (m_scaleTween) m_scaleTween->Kill();
    // With a rest of 2 and a rate of 0.85 a press aims at 1.7, however far an unfinished tween has
    // got.
    const Vector3 rest = m_rawScale.value_or(Vector3::One);
    m_scaleTween =
        Engine::Tweens::ScaleTo(&GetNode(), isPressed ? Vector3::Scale(rest, tweenScaleRate) : rest, scaleDuration);
  }
  if (!enableGrey) return;
  m_isPressed = isPressed;
  UpdateColor();
}

void MVUIButtonScale::Hover(bool isHover) {
  if (!enableGrey) return;
  m_isHover = isHover;
  UpdateColor();
}

void MVUIButtonScale::UpdateColor() {
  const ColorState state = m_isPressed ? ColorState::pressed : m_isHover ? ColorState::hover : ColorState::normal;
  if (std::exchange(m_colorState, state) == state) return;
  if (state == ColorState::normal) return RestoreColor();
  SetColor(state == ColorState::pressed ? pressedColor : hoverColor);
}

void MVUIButtonScale::SetColor(const Engine::Colour& colour) {
  if (target) return target->SetColour(colour);
  // Saved before the loop below overwrites them, as RestoreColor has no other source without a
  // target.
  if (!m_rawColors) {
    m_rawColors.emplace();
    for (Graphic* graphic : GetNode().GetAllBelow<Graphic>(true))
      m_rawColors->push_back({graphic, graphic->GetColour()});
  }
  for (const RestColour& rest : *m_rawColors) {
    // Alpha is kept, so a half-transparent graphic stays so.
    if (rest.graphic) rest.graphic->SetColour({colour.r, colour.g, colour.b, rest.graphic->GetColour().a});
  }
}

void MVUIButtonScale::RestoreColor() {
  if (target) return target->SetColour(rawColor);
  if (!m_rawColors) return;
  for (const RestColour& rest : *m_rawColors) {
    if (rest.graphic) rest.graphic->SetColour(rest.colour);
  }
}
