/*
 * Builds the default preview text from a panel's children, and reads such a text into items whose
 * counts are checked as they add up.
 */
#include "ui/legacy/EditorItems.h"

#include <algorithm>

#include "engine/scene/Node.h"
#include "engine/values/Numbers.h"
#include "engine/values/Text.h"
#include "ui/widgets/list/ItemCallbacks.h"

std::string Legacy::EditorItemsOrDefault(std::string_view text, const Engine::Node* panel) {
  if (!text.empty() || !panel) return std::string(text);
  std::vector<std::string> entries;
  // Three children give "1:1,2:1,3:1"; none give an empty text.
  for (int32_t number = 1; number <= panel->ChildCount(); ++number) entries.push_back(Engine::ToText(number) + ":1");
  return Engine::Join(entries, ",");
}

std::vector<EditorItem> Legacy::ReadEditorItems(std::string_view text, const Engine::Node* panel) {
  if (text.empty() || !panel) return {};
  std::vector<EditorItem> items = Widgets::ReadEditorItems(text, *panel, Widgets::UnknownChild::IsSkipped);
  size_t total = 0;
  for (EditorItem& item : items) {
    // Raised to 0 first, so that a negative count can't lower the total being checked.
    item.num = std::max(item.num, 0);
    Widgets::CheckItemCount(total, item.num);
    total += item.num;
  }
  return items;
}
