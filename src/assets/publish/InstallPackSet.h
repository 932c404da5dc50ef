#pragma once

#include <span>

#include "engine/content/Packer.h"

namespace Assets {

// Once a game has an install pack, it reads the bundles of all large packages from there alone. Throws FormatError when
// the folders that the packs are made of have a sibling that belongs to a large package and is in no pack.
void CheckInstallPacks(std::span<const Engine::Packer::Pack> packs);

}  // namespace Assets
