#pragma once

#include <string_view>

#include "engine/values/Callback.h"

namespace Engine {
class Node;
}

// The controls of the tools' panels, which may be built of canvas components or of the older kit's. A null node, or one
// without the control, is ignored.
namespace DevTools {

void SetLabel(Engine::Node* node, std::string_view text);
void SetChecked(Engine::Node* node, bool isOn);
void AddClickListener(Engine::Node* node, Engine::Callback<void()> listener);

}  // namespace DevTools
