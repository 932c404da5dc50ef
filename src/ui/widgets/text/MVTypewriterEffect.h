#pragma once

#include <deque>
#include <optional>
#include <string>

#include "engine/scene/Component.h"
#include "engine/values/Listeners.h"
#include "engine/values/TypeInfoFwd.h"
#include "ui/widgets/MissingPart.h"

namespace Engine {
class Text;
}

// Reveals the text on its node character by character, in real time. It starts whenever it is enabled, and takes what
// the label shows then as the full text; a label that still shows what the effect wrote keeps its full text. Tags come
// with the character before them and take no time.
class MVTypewriterEffect final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<MVTypewriterEffect>& type);

  // How fast the text is typed.
  int32_t charsPerSecond = 20;
  float fadeInTime = 0;     // seconds over which each character fades in
  float delayOnPeriod = 0;  // more seconds after the end of a sentence
  // Extra seconds after a line break.
  float delayOnNewLine = 0;
  bool keepFullDimensions = false;  // the rest stands there unseen, so that lines don't break anew while they grow
  Engine::Listeners<> onFinished;   // the effect is inactive by then, so they may start the next text

  // The text is still being typed.
  bool isActive() const { return m_active; }
  // Finishes a running effect, and starts over at once.
  void ResetToBeginning();
  // Shows the whole text.
  void Finish();

  void OnEnabled() override;
  void OnStart() override { ShowBeginning(); }
  void OnFrame() override;
  void OnLateFrame() override { ShowBeginning(); }

 private:
  struct FadeEntry {
    size_t index, length;  // of the character in the full text
    float alpha;
  };

  bool ShowsOwnText() const;
  bool Restart();
  void ShowBeginning();
  size_t BehindTags(size_t offset) const;
  bool RevealDueCharacters();
  double DelayAfter(size_t character, size_t next);
  void AdvanceFades();
  void Show();

  Engine::Ref<Engine::Text> m_text;
  std::u16string m_fullText;
  std::optional<std::u16string> m_written;  // what the label held after the effect's last change
  size_t m_currentOffset = 0;
  std::optional<double> m_nextChar;  // the real time at which the next character is due
  std::deque<FadeEntry> m_fade;
  bool m_reset = true, m_active = false;
  Widgets::MissingPart m_missing;
};
