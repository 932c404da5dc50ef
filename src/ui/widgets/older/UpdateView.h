#pragma once

namespace Engine {
class Node;
}

namespace Widgets {

// Lays out all containers of the generated screen at a node, dirty or not (RenderUtil.h).
void LayOutContainers(Engine::Node& node, bool usesBlockSpacing);

// The work of MVUI::UpdateView: the same with the spacing table. The topmost container stays dirty, so that the next
// pass over its parent takes in its new size.
void UpdateView(Engine::Node& node);

}  // namespace Widgets
