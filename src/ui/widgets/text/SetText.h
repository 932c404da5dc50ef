#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace Engine {
class Node;
}

// What the facades' SetText does to a node. In all forms a node with an MVDynDoc takes the strings for its
// placeholders.
namespace Widgets {

// Any other node shows the first string on its canvas text, and the empty text when there are no strings.
void SetText(Engine::Node& node, const std::vector<std::string>& strs);
void SetTextOneStr(Engine::Node& node, const std::string& str);

// The same for a label of the older kit. The path facade reports what was missing.
enum class KitTextResult : uint8_t { Shown, NoLabel, NoStrings };
KitTextResult SetKitText(Engine::Node& node, const std::vector<std::string>& strs);

}  // namespace Widgets
