#pragma once

#include <cstdint>

#include "engine/scene/Component.h"
#include "engine/values/Listeners.h"
#include "engine/values/TypeInfoFwd.h"

namespace Engine {

// Writes the text of its node's label character by character, each time it is enabled. Screens stay alive while the
// game stands still, so it runs on real time.
class KitTypewriter final : public Component {
 public:
  static void Describe(TypeInfo<KitTypewriter>& type);

  // Of real time.
  void SetCharactersPerSecond(int32_t count) { m_charactersPerSecond = count; }
  void Reset();   // begins again, with the text that the label has now
  void Finish();  // all of it at once
  // The whole text can be seen.
  Listeners<>& Finished() { return m_finished; }

  void OnEnabled() override { Reset(); }
  void OnFrame() override;

 private:
  int32_t m_charactersPerSecond = 20;
  double m_written = 0;
  bool m_isWriting = false;
  Listeners<> m_finished;
};

}  // namespace Engine
