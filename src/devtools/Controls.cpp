/*
 * Changes labels and check boxes and adds click listeners by asking the node for the kit's
 * component and for the canvas one. The two lookups are independent, so a node that carries both
 * kinds has both changed.
 */
#include "devtools/Controls.h"

#include "engine/controls/Button.h"
#include "engine/controls/Toggle.h"
#include "engine/kit/KitButton.h"
#include "engine/kit/KitLabel.h"
#include "engine/kit/KitToggle.h"
#include "engine/scene/Node.h"
#include "engine/text/Text.h"

namespace DevTools {

void SetLabel(Engine::Node* node, std::string_view text) {
  if (!node) return;
  if (auto* label = node->Get<Engine::KitLabel>()) label->SetText(text);
  if (auto* label = node->Get<Engine::Text>()) label->SetText(text);
}

void SetChecked(Engine::Node* node, bool isOn) {
  if (!node) return;
  if (auto* box = node->Get<Engine::KitToggle>()) box->SetOn(isOn);
  if (auto* box = node->Get<Engine::Toggle>()) box->SetOn(isOn);
}

void AddClickListener(Engine::Node* node, Engine::Callback<void()> listener) {
  if (!node) return;
  if (auto* button = node->Get<Engine::KitButton>()) button->Clicked().Add(listener);
  if (auto* button = node->Get<Engine::Button>()) button->clicked.Add(listener);
}

}  // namespace DevTools
