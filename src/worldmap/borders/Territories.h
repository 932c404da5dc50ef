#pragma once

#include <optional>
#include <string>
#include <variant>
#include <vector>

#include "engine/values/Dictionary.h"
#include "engine/values/IntVector2.h"
#include "worldmap/borders/BorderShapes.h"

namespace WorldMap {

// One message of the scripts about who holds what.
struct TerritoryUpdate {
  struct Area {
    int32_t x, y, size;
    BlockValue value;
  };
  struct AllianceColour {
    int64_t alliance;
    std::string colour;
  };

  ServerMapPlace place;
  bool replacesAll = false;
  std::vector<Engine::IntVector2> removed;
  std::vector<Area> areas;
  std::vector<AllianceColour> colours;
  std::optional<float> overviewWidth;  // a new width: it rebuilds the overview, whatever the look is
};

// The base view has a line for each loop; the overview has a band, and leaves out what is unowned or under
// construction.
struct BorderLook {
  bool isBaseView = false;
  float width = 0;
};

struct BorderDrawing {
  struct Loop {
    std::variant<std::vector<Engine::Vector3>, OverviewMeshData> shape;
    std::string colour;
    DisplayType displayType;
  };

  bool isBaseView = false;
  std::vector<Loop> loops;
};

// The blocks and the colours of the alliances. It knows no scene, and belongs to whichever thread applies an update.
class Territories {
 public:
  static constexpr const char* DefaultColor = "#FFFFFFFF";

  // An update that takes the store beyond the expected number of blocks logs an error.
  explicit Territories(int32_t expectedBlocks) : m_expectedBlocks(expectedBlocks) {}

  // Gives the new borders; nothing when the overview's blocks have stayed the same.
  std::optional<BorderDrawing> Apply(const TerritoryUpdate& update, BorderLook look);

 private:
  bool Store(const TerritoryUpdate& update);
  BorderDrawing Draw(ServerMapPlace place, BorderLook look) const;

  int32_t m_expectedBlocks;
  BlockDict m_blocks;
  Engine::Dictionary<int64_t, std::string> _colorDict;
};

}  // namespace WorldMap
