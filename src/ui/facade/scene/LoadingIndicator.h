#pragma once

#include <string_view>

#include "ui/root/paths/Rows.h"

// The small animation that stands in for content that is still loading. It is put beside the node, as high as that, in
// place of an earlier one. Null when its template is missing, and for a node without a parent.

namespace MVUINew {

// Puts the small loading animation beside the node, as high as that, at this position in the node's parent, and returns
// it. Destroy it when the content is there. Nil when the node has no parent.
Engine::Node* LoadWeakLoad(Engine::Node* root, Engine::Vector3 localPosition, std::string_view path = {});

}  // namespace MVUINew

namespace MVUI {

// Measures the node's kit widgets, and draws the indicator in front of the parent's first one.
Engine::Node* LoadWeakLoad(Engine::Node* root, Engine::Vector3 localPosition, std::string_view path = {});

}  // namespace MVUI
