/*
 * Tests a pointer and logs its absence once per MissingPart object, whichever name comes first;
 * later calls still return false, but log nothing.
 */
#include "ui/widgets/MissingPart.h"

#include <utility>

#include "base/runtime/GameMistakes.h"
#include "engine/scene/Component.h"
#include "engine/values/ClassInfo.h"
#include "engine/values/Format.h"

namespace Widgets {

bool MissingPart::Check(const void* part, const Engine::Component& widget, std::string_view name) {
  if (!part && !std::exchange(m_isReported, true)) {
    LogMistake(Engine::Format("{0} on \"{1}\" has no {2}.", widget.Class().Name(), widget.DisplayName(), name));
  }
  return part;
}

}  // namespace Widgets
