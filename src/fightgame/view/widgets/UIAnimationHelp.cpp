/*
 * Plays a randomly chosen clip on a node and reports its end through a callback. Init finds the
 * components and must come before Play, which otherwise returns at once. While playing, OnFrame
 * keeps the outline and shadow as transparent as the text and counts the time.
 */
#include "fightgame/view/widgets/UIAnimationHelp.h"

#include <algorithm>
#include <utility>

#include "engine/animation/Animation.h"
#include "engine/canvas/Graphic.h"
#include "engine/canvas/Shadow.h"
#include "engine/device/Clock.h"
#include "engine/values/Numbers.h"

namespace MavoGame {

void UIAnimationHelp::Init() {
  if (anima) return;
  m_txt = GetNode().GetBelow<Engine::Graphic>(true);
  m_outLine = GetNode().Get<Engine::Outline>();
  for (Engine::Shadow* shadow : GetNode().GetAll<Engine::Shadow>()) {
    if (!m_shadow && shadow != m_outLine.Get()) m_shadow = shadow;  // an outline is a shadow too
  }
  anima = GetNode().Get<Engine::Animation>();
}

void UIAnimationHelp::Play(AnimationHelpEnd end) {
  if (!anima) return;
  m_animationHelpEnd = std::move(end);
  m_bPlay = true;
  m_curTime = 0;
  // With 3 clips and 2 names, the choice is between the 2 names.
  const int32_t choices = std::min(anima->ClipCount(), static_cast<int32_t>(m_animaList.size()));
  if (choices == 0) return;
  const std::string& name = m_animaList[Engine::Random::Shared().Below(0, choices)];
  if (const auto state = anima->State(name)) {
    m_maxTime = state->length;
    anima->Play(name);
  }
}

void UIAnimationHelp::OnFrame() {
  if (!m_bPlay) return;
  if (m_txt) {
    // Black, with only the alpha taken from the text, so that they fade together.
    m_outLineColor = {0, 0, 0, m_txt->GetColour().a};
    if (m_outLine) m_outLine->SetEffectColour(m_outLineColor);
    if (m_shadow) m_shadow->SetEffectColour(m_outLineColor);
  }
  m_curTime += Engine::Clock::Delta();
  // Without a callback m_bPlay stays set and the colours go on following the text.
  if (m_curTime <= m_maxTime || !m_animationHelpEnd) return;
  if (anima) anima->Stop();
  m_bPlay = false;  // first, since the callback may play again
  m_animationHelpEnd(Engine::Value(m_param));
}

}  // namespace MavoGame
