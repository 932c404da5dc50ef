#pragma once

#include <deque>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/scene/Component.h"
#include "engine/values/TypeInfoFwd.h"
#include "worldmap/BackgroundJob.h"
#include "worldmap/ParallelLists.h"
#include "worldmap/borders/Territories.h"

class MapItemPool;

// Draws the borders of the alliances' territories on one server map. Updates wait in a queue and run one at a time as a
// background job, which takes the Territories along and brings them back with the new borders. Each look keeps its
// latest borders until it is shown. They are drawn below the child "item_root", 100 loops a frame, and older ones stand
// until that is complete. Borders that arrive meanwhile wait for its end, so that a zoom, which sends some in every
// frame, shows some. The child "item_pool" has the templates "alliance_territory_border" and
// "alliance_territory_invalid_border".
//
// The lists of one call are parallel; a short one is an ArgumentError, and nothing changes.
class AllianceTerritoryBorderGenerator final : public Engine::Component {
 public:
  using Integers = WorldMap::Integers;
  using Longs = std::vector<int64_t>;
  using Texts = std::vector<std::string>;

  int32_t BlockItemSize = 0;  // how many blocks are expected, as of its creation
  int32_t LineItemSize = 0;   // only kept for the scenes
  // The map is seen from near: borders are lines. Else they are bands, and what is unowned or being built has none.
  bool IsBaseView = false;
  // How wide the next borders are, in the world. SetLineWidth also redraws those that are seen from afar.
  float LineWidth = 0;

  // Replaces all blocks and calls off the updates that still wait. The borders are computed inside this call.
  void SetData(int32_t row, int32_t col, const Integers& xs, const Integers& ys, const Longs& alliances,
               const Longs& sequences, const Integers& displayTypes, const Longs& aidList, const Texts& aidColorList);
  // Removes blocks first, when both of the last lists are given.
  void SetIncData(int32_t row, int32_t col, const Integers& xs, const Integers& ys, const Longs& alliances,
                  const Longs& sequences, const Integers& displayTypes, const Longs& aidList, const Texts& aidColorList,
                  std::optional<Integers> removeXs, std::optional<Integers> removeYs);
  // Replaces all blocks by the squares around buildings. Of two with one sequence the earlier keeps what they share.
  void SetBuildingData(int32_t row, int32_t col, const Integers& xs, const Integers& ys, const Integers& sizes,
                       const Longs& alliances, const Longs& sequences, const Longs& times, const Integers& displayTypes,
                       const Longs& aidList, const Texts& aidColorList);
  // Sets LineWidth and redraws the borders that are seen from afar, of the server map in that row and column.
  void SetLineWidth(float width, int32_t row, int32_t col);
  // Shows or hides all borders.
  void SetActive(bool isActive);

  void OnCreated() override;
  void OnFrame() override;

  static void Describe(Engine::TypeInfo<AllianceTerritoryBorderGenerator>& type);

 private:
  void AtDestruction() override;
  void DropUpdates();
  void Enqueue(WorldMap::TerritoryUpdate update);
  void HandleThreadQueue();
  std::unique_ptr<WorldMap::Territories> NewTerritories() const;
  void Publish(std::optional<WorldMap::BorderDrawing> drawing);

  void BeginDrawing(WorldMap::BorderDrawing drawing);
  void EndDrawing();
  void ReturnItem(Engine::Node& item);
  void DrawLoop(WorldMap::BorderDrawing::Loop& loop);

  std::optional<int32_t> m_expectedBlocks;
  std::unique_ptr<WorldMap::Territories> m_territories;  // null before the first update, and while the job has them
  std::deque<WorldMap::TerritoryUpdate> _dataQueue;
  BackgroundJob m_job;

  std::optional<WorldMap::BorderDrawing> m_published[2];  // by IsBaseView
  std::optional<WorldMap::BorderDrawing> m_undrawn;       // drawn from its end
  std::vector<Engine::Ref<Engine::Node>> m_drawn;         // its items
  bool m_hidesDrawn = false;                              // while older borders stand
  std::shared_ptr<MapItemPool> _itemPool;
  Engine::Ref<Engine::Node> _itemRoot;
};
