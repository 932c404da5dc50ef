/*
 * Looks up parts by path and changes their label or position; a part without a text component or a
 * rectangle is left as it is, too.
 */
#include "core/scene/TemplateParts.h"

#include "engine/scene/Node.h"
#include "engine/scene/NodeRectangle.h"
#include "engine/text/Text.h"

using Engine::Node;

Node* FindPart(Node* root, std::string_view path) {
  return root ? root->Find(path) : nullptr;
}

void SetPartText(Node* part, std::string_view text) {
  if (auto* label = part ? part->Get<Engine::Text>() : nullptr) label->SetText(text);
}

void PlacePart(Node* part, Engine::Vector2 anchoredPosition) {
  if (part && part->Rect()) part->Rect()->SetAnchoredPosition(anchoredPosition);
}
