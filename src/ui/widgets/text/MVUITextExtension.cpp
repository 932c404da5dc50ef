/*
 * Refits the text whenever its geometry changes: blanks become non-breaking, the generator counts
 * what is visible, and a text that is cut gets dots.
 */
#include "ui/widgets/text/MVUITextExtension.h"

#include "engine/scene/Node.h"
#include "engine/scene/NodeRectangle.h"
#include "engine/text/CharacterKinds.h"
#include "engine/text/Text.h"
#include "ui/widgets/MissingPart.h"
#include "ui/widgets/ScopedFlag.h"
#include "ui/widgets/text/TextProcessing.h"

void MVUITextExtension::OnCreated() {
  m_text = GetNode().Get<Engine::Text>();
  if (!Widgets::MissingPart().Check(m_text, *this, "Text")) return;
  m_text->GeometryChanged().Add(this, &MVUITextExtension::FitText);
}

void MVUITextExtension::FitText() {
  if (!m_isSettingText) SetTextWithEllipsis(Widgets::WithNonBreakingSpaces(m_text->WrittenUnits()));
}

void MVUITextExtension::SetTextWithEllipsis(std::u16string_view value) {
  if (!m_text) m_text = GetNode().Get<Engine::Text>();
  if (!m_text) return;
  // SetUnits changes the geometry, which would call FitText again.
  const Widgets::ScopedFlag setting(m_isSettingText);
  Engine::TextGenerator generator;
  generator.Populate(value, m_text->SettingsFor(m_text->Rect().Size()));
  const int32_t visible = generator.VisibleCount();
  if (visible <= 1 || visible >= std::ssize(value)) return m_text->SetUnits(value);
  // Steps back by a whole character, so a surrogate pair isn't split. With 5 visible units and an
  // ordinary character at index 3, 4 are kept; if a pair starts there, 3.
  const int32_t kept = visible - Engine::UnitsOf(Engine::CharacterAt(value, visible - 2));
  m_text->SetUnits(std::u16string(value.substr(0, kept)) + u"...");
}
