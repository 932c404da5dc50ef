#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace Assets {

struct MadeBundle {
  std::string package, name;
  std::vector<uint8_t> bytes;
};

// The fight game's bundles "allcsvinfo" and "allresinfo", from the designers' files "tables/<class name>.csv" and
// "resources.csv" in a folder. Throws FormatError, which names file and row, for a table that does not load and for a
// resource whose bundle is not published.
std::vector<MadeBundle> MakeFightBundles(
    const std::string& folder, const std::function<bool(std::string_view package, std::string_view name)>& isPublished);

}  // namespace Assets
