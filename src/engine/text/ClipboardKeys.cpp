/*
 * Moves text between a field and the clipboard, leaving changes to the `type` callback.
 */
#include "engine/text/ClipboardKeys.h"

#include "engine/device/Clipboard.h"
#include "engine/device/Input.h"
#include "engine/text/EditedText.h"
#include "engine/values/Characters.h"

namespace Engine {

void PressWithControl(Key key, const EditedText& edited, const std::function<void(std::string_view text)>& type) {
  if (key == Key('v')) return type(Clipboard::Text());
  if ((key != Key('c') && key != Key('x')) || !edited.HasSelection()) return;
  if (edited.rules.kind == InputKind::Password) return;
  Clipboard::SetText(FromUnits(edited.Selection()));
  // Typing an empty text over a selection deletes it, as `EditedText::Type` does.
  if (key == Key('x')) type({});
}

}  // namespace Engine
