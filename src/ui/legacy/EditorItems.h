#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "ui/widgets/list/ItemTemplates.h"

// The preview strings of the older lists: "2:3,1:1" is three of the panel's second child and one of its first.
namespace Legacy {

// The text itself; for the empty text, one item of each child.
std::string EditorItemsOrDefault(std::string_view text, const Engine::Node* panel);

// Entries that are malformed or name no child are skipped, with a line in the log. The empty text has none.
std::vector<EditorItem> ReadEditorItems(std::string_view text, const Engine::Node* panel);

}  // namespace Legacy
