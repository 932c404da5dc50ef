/*
 * Prepares the input field at its start: switches emoji on in a suitable label and passes a
 * positive line limit on.
 */
#include "ui/widgets/text/EmojiInputField.h"

#include "engine/scene/Node.h"
#include "ui/widgets/text/MVUIImgText.h"
#include "ui/widgets/text/MVUIInputField.h"

void EmojiInputField::OnStart() {
  if (auto* label = dynamic_cast<MVUIImgText*>(Label())) {
    label->EnableEmoji = true;
    label->CreateRenderImage();
    SetLabel(label);  // shows the text anew
  }
  if (MaxLine > 0) GetNode().GetOrAdd<MVUIInputMaxLine>()->MaxLine = MaxLine;
}
