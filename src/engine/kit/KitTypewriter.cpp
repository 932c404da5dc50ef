/*
 * Reveals a label's text by counting characters in real time. Reset hides the text and starts the
 * count, OnFrame raises it, and Finish shows everything and tells the listeners, whether time or a
 * caller brought it about.
 */
#include "engine/kit/KitTypewriter.h"

#include "engine/device/Clock.h"
#include "engine/kit/KitLabel.h"
#include "engine/scene/Node.h"

namespace Engine {

void KitTypewriter::Reset() {
  auto* label = GetNode().Get<KitLabel>();
  if (!label) return;
  m_written = 0;
  m_isWriting = true;
  label->SetRevealedCount(0);
}

void KitTypewriter::Finish() {
  if (!m_isWriting) return;
  // Cleared before the listeners run, so a second Finish does nothing and a Reset made by a
  // listener stays in force.
  m_isWriting = false;
  if (auto* label = GetNode().Get<KitLabel>()) label->SetRevealedCount(-1);
  m_finished();
}

void KitTypewriter::OnFrame() {
  auto* label = m_isWriting ? GetNode().Get<KitLabel>() : nullptr;
  if (!label) return;
  // The fraction is kept between frames: at 20 a second a frame of 0.016 seconds adds only 0.32,
  // so the first character appears in the fourth frame. An empty text finishes in the first.
  m_written += static_cast<double>(Clock::UnscaledDelta()) * m_charactersPerSecond;
  if (m_written >= label->CharacterCount()) return Finish();
  label->SetRevealedCount(static_cast<int32_t>(m_written));
}

}  // namespace Engine
