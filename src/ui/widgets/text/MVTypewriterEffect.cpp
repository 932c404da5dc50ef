#include "ui/widgets/text/MVTypewriterEffect.h"

#include <algorithm>

#include "engine/device/Clock.h"
#include "engine/scene/Node.h"
#include "engine/text/CharacterKinds.h"
#include "engine/text/Text.h"
#include "engine/text/TextReveal.h"
#include "engine/values/Format.h"
#include "engine/values/Numbers.h"

namespace {

std::u16string FadingColourTag(Engine::Colour32 colour, float alpha) {
  const int32_t opacity = std::clamp(Engine::ToInteger(Engine::RoundHalfEven(alpha * 255)), 0, 255);
  return Engine::ToUnits(Engine::Format("<color=#{0:X2}{1:X2}{2:X2}{3:x2}>", colour.r, colour.g, colour.b, opacity));
}

// What is still to come would be seen in its own colours.
std::u16string WithoutColours(std::u16string_view text) {
  std::u16string result;
  while (!text.empty()) {
    const bool isColour = text.starts_with(u"<color=") || text.starts_with(u"</color>");
    const size_t end = isColour ? text.find(u'>') : text.npos;
    if (end == text.npos) result += text.front();
    text.remove_prefix(end == text.npos ? 1 : end + 1);
  }
  return result;
}

}  // namespace

void MVTypewriterEffect::OnEnabled() {
  m_reset = m_active = true;
}

void MVTypewriterEffect::ResetToBeginning() {
  // A text that the caller has just put on the label is the next one: finishing the last must not overwrite it.
  if (!ShowsOwnText()) m_reset = true;
  Finish();
  if (IsDestroyed()) return;
  m_reset = m_active = true;
  OnFrame();
}

void MVTypewriterEffect::Finish() {
  if (!m_active) return;
  m_active = false;
  if (!m_reset || ShowsOwnText()) {
    m_currentOffset = m_fullText.size();
    m_fade.clear();
    Show();
  }
  onFinished();
}

void MVTypewriterEffect::OnFrame() {
  if (!m_active || (m_reset && !Restart())) return;
  const bool hasGrown = RevealDueCharacters();
  const bool isFading = !m_fade.empty();
  if (isFading) AdvanceFades();
  if (hasGrown || isFading) Show();
  if (isFading || m_currentOffset < m_fullText.size() || !m_active) return;
  m_active = false;
  onFinished();
}

// What is enabled after the frame hooks would show its whole text until the next frame. That frame still takes the text
// that the label has by then.
void MVTypewriterEffect::ShowBeginning() {
  if (!m_active || !m_reset || !Restart()) return;
  Show();
  m_reset = true;
}

bool MVTypewriterEffect::ShowsOwnText() const {
  return m_text && m_written == m_text->WrittenUnits();
}

bool MVTypewriterEffect::Restart() {
  m_text = GetNode().Get<Engine::Text>();
  m_active = m_missing.Check(m_text, *this, "Text");
  if (!m_active) return false;
  // The raw text: in the processed one of an MVUIImgText the emoji and the underlines are gone.
  if (!ShowsOwnText()) m_fullText = m_text->WrittenUnits();
  m_currentOffset = BehindTags(0);
  m_nextChar.reset();
  m_fade.clear();
  m_reset = false;
  return true;
}

size_t MVTypewriterEffect::BehindTags(size_t offset) const {
  const std::u16string_view rest = std::u16string_view(m_fullText).substr(offset);
  return offset + (m_text && m_text->HasMarkup() ? Engine::LengthOfTags(rest) : 0);
}

bool MVTypewriterEffect::RevealDueCharacters() {
  constexpr double kTolerance = 1e-9;  // sums of frame times and of delays round differently
  const double now = Engine::Clock::AwakeTime();
  const size_t before = m_currentOffset;
  while (m_currentOffset < m_fullText.size() && m_nextChar.value_or(now) <= now + kTolerance) {
    const size_t character = m_currentOffset;
    const size_t length = Engine::UnitsOf(Engine::CharacterAt(m_fullText, character));
    m_currentOffset = BehindTags(character + length);
    m_nextChar = m_nextChar.value_or(now) + DelayAfter(character, m_currentOffset);
    if (fadeInTime > 0) m_fade.push_back({character, length, 0});
  }
  return m_currentOffset > before;
}

double MVTypewriterEffect::DelayAfter(size_t character, size_t next) {
  charsPerSecond = std::max(charsPerSecond, 1);
  const double delay = 1.0 / charsPerSecond;
  const char16_t unit = m_fullText[character];
  if (unit == u'\n') return delay + delayOnNewLine;
  const bool endsWord = next == m_fullText.size() || m_fullText[next] <= u' ';
  return endsWord && (unit == u'.' || unit == u'!' || unit == u'?') ? delay + delayOnPeriod : delay;
}

void MVTypewriterEffect::AdvanceFades() {
  const float step = fadeInTime > 0 ? Engine::Clock::UnscaledDelta() / fadeInTime : 1;
  for (FadeEntry& entry : m_fade) entry.alpha += step;
  while (!m_fade.empty() && m_fade.front().alpha >= 1) m_fade.pop_front();
}

void MVTypewriterEffect::Show() {
  if (!m_text) return;
  const std::u16string_view full = m_fullText;
  std::u16string shown;
  size_t end = 0;
  for (const FadeEntry& entry : m_fade) {
    shown.append(full.substr(end, entry.index - end));
    shown.append(FadingColourTag(m_text->GetColour(), entry.alpha));
    shown.append(full.substr(entry.index, entry.length)).append(u"</color>");
    end = entry.index + entry.length;
  }
  shown.append(full.substr(end, m_currentOffset - end));
  if (keepFullDimensions && m_currentOffset < full.size()) {
    shown.append(u"<color=#ffffff00>").append(WithoutColours(full.substr(m_currentOffset))).append(u"</color>");
  }
  m_text->SetUnits(shown);
  // Those who hear of the label may have changed it further.
  if (m_text) m_written = m_text->WrittenUnits();
}
