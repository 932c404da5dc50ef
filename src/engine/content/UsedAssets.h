#pragma once

#include <vector>

#include "engine/content/Asset.h"

namespace Engine {

class Node;

// The assets in the stored fields of all components of a subtree: its pictures, fonts, materials, sounds.
std::vector<Ref<Asset>> UsedAssets(const Node& root);

}  // namespace Engine
