/*
 * Turns lists of blocks into border items in the scene, in two stages that meet in m_published.
 * The setters build a TerritoryUpdate; SetData applies it at once, the others queue it for the
 * job, and Publish stores the result for its look. OnFrame then takes the drawing of the current
 * look and turns its loops into pooled items over several frames. m_territories moves into the
 * running task and back, so only one side can use it at a time.
 */
#include "worldmap/borders/AllianceTerritoryBorderGenerator.h"

#include <algorithm>
#include <numeric>
#include <utility>

#include "engine/render/EffectRenderers.h"
#include "engine/render/Mesh.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/Scene.h"
#include "ui/facade/scene/MaterialValues.h"
#include "worldmap/borders/MapItemPool.h"

using WorldMap::BorderDrawing;
using WorldMap::TerritoryUpdate;

namespace {

using BorderGenerator = AllianceTerritoryBorderGenerator;

// Owns all that the worker needs. When Run throws, `drawing` stays empty, yet the territories
// still come back through the completion.
struct BorderTask {
  std::unique_ptr<WorldMap::Territories> territories;
  TerritoryUpdate update;
  WorldMap::BorderLook look;
  std::optional<BorderDrawing> drawing;

  void Run() { drawing = territories->Apply(update, look); }
};

// Each block becomes an area of size 1.
TerritoryUpdate UpdateOfBlocks(WorldMap::ServerMapPlace place, const WorldMap::Integers& xs,
                               const WorldMap::Integers& ys, const BorderGenerator::Longs& alliances,
                               const BorderGenerator::Longs& sequences, const WorldMap::Integers& displayTypes,
                               const BorderGenerator::Longs& aidList, const BorderGenerator::Texts& aidColorList) {
  // xs sets the count for the block lists and aidList that for the colours. Longer lists pass and
  // their surplus is ignored. Both checks come before the callers change anything.
  WorldMap::RequireEntries(xs.size(), ys, alliances, sequences, displayTypes);
  WorldMap::RequireEntries(aidList.size(), aidColorList);
  TerritoryUpdate update;
  update.place = place;
  for (size_t i = 0; i < xs.size(); ++i) {
    update.areas.push_back({xs[i], ys[i], 1, {alliances[i], sequences[i], WorldMap::DisplayType{displayTypes[i]}}});
  }
  for (size_t i = 0; i < aidList.size(); ++i) update.colours.push_back({aidList[i], aidColorList[i]});
  return update;
}

// The renderer's own mesh, which ends with it. It can only make one as a copy of another.
Engine::Mesh& MeshOfBorderItem(Engine::MeshRenderer& renderer) {
  if (renderer.SharedMesh()) return *renderer.OwnMesh();
  auto* empty = Engine::New<Engine::Mesh>();
  renderer.SetMesh(empty);
  Engine::Mesh& own = *renderer.OwnMesh();
  Engine::DestroyNow(empty);
  return own;
}

// An item serves both looks, so each of these two also takes away what the other look has left on it.
void ShowBorderLine(const Engine::Node& item, std::vector<Engine::Vector3>* points, float width) {
  auto* line = item.Get<Engine::LineRenderer>();
  if (!line) return;
  line->widthMultiplier = width;
  line->SetPoints(points ? std::move(*points) : std::vector<Engine::Vector3>());
}

void ShowBorderBand(const Engine::Node& item, WorldMap::OverviewMeshData* band) {
  auto* renderer = item.Get<Engine::MeshRenderer>();
  // Without a band and without a mesh there is nothing to take away, so no mesh is made just to be
  // cleared.
  if (!renderer || (!band && !renderer->SharedMesh())) return;
  Engine::Mesh& mesh = MeshOfBorderItem(*renderer);
  // Cleared before the new vertices are set, so that triangles of the item's last use cannot refer
  // to vertices that are gone.
  mesh.Clear();
  if (!band) return;
  mesh.SetVertices(std::move(band->Vertices));
  mesh.SetTriangles(std::move(band->Triangles));
  mesh.SetTextureCoordinates(std::move(band->UV));
}

}  // namespace

void AllianceTerritoryBorderGenerator::OnCreated() {
  constexpr int32_t kKinds = 20, kFreeItemsOfKind = 100;
  // Fixed here, so that a later change of BlockItemSize has no effect. NewTerritories falls back
  // to the field when an update comes before this.
  m_expectedBlocks = BlockItemSize;
  _itemRoot = GetNode().Find("item_root");
  _itemPool = std::make_shared<MapItemPool>();
  if (Engine::Node* templates = GetNode().Find("item_pool")) _itemPool->Init(*templates, kKinds, kFreeItemsOfKind);
  _itemPool->SetOtherDeactive();
}

void AllianceTerritoryBorderGenerator::AtDestruction() {
  // The job's completion captures `this`, so it must not run once the component is going away.
  DropUpdates();
}

void AllianceTerritoryBorderGenerator::DropUpdates() {
  _dataQueue.clear();
  m_job.Abandon();
}

void AllianceTerritoryBorderGenerator::SetData(int32_t row, int32_t col, const Integers& xs, const Integers& ys,
                                               const Longs& alliances, const Longs& sequences,
                                               const Integers& displayTypes, const Longs& aidList,
                                               const Texts& aidColorList) {
  TerritoryUpdate update =
      UpdateOfBlocks({row, col}, xs, ys, alliances, sequences, displayTypes, aidList, aidColorList);
  update.replacesAll = true;
  // Only after the lists have passed their checks, so a call that throws leaves the waiting
  // updates alone.
  DropUpdates();
  // Null here also when a job was just abandoned, since that job took the territories with it.
  // This update replaces all blocks, so fresh ones lose nothing.
  if (!m_territories) m_territories = NewTerritories();
  Publish(m_territories->Apply(update, {IsBaseView, LineWidth}));
}

void AllianceTerritoryBorderGenerator::SetIncData(int32_t row, int32_t col, const Integers& xs, const Integers& ys,
                                                  const Longs& alliances, const Longs& sequences,
                                                  const Integers& displayTypes, const Longs& aidList,
                                                  const Texts& aidColorList, std::optional<Integers> removeXs,
                                                  std::optional<Integers> removeYs) {
  TerritoryUpdate update =
      UpdateOfBlocks({row, col}, xs, ys, alliances, sequences, displayTypes, aidList, aidColorList);
  if (removeXs && removeYs) {
    // Thrown before Enqueue, so a short list leaves the queue as it was.
    WorldMap::RequireEntries(removeXs->size(), *removeYs);
    for (size_t i = 0; i < removeXs->size(); ++i) update.removed.push_back({(*removeXs)[i], (*removeYs)[i]});
  }
  Enqueue(std::move(update));
}

void AllianceTerritoryBorderGenerator::SetBuildingData(int32_t row, int32_t col, const Integers& xs, const Integers& ys,
                                                       const Integers& sizes, const Longs& alliances,
                                                       const Longs& sequences, const Longs& times,
                                                       const Integers& displayTypes, const Longs& aidList,
                                                       const Texts& aidColorList) {
  WorldMap::RequireEntries(xs.size(), sizes, times);
  TerritoryUpdate update =
      UpdateOfBlocks({row, col}, xs, ys, alliances, sequences, displayTypes, aidList, aidColorList);
  update.replacesAll = true;
  std::vector<size_t> byTime(xs.size());
  std::iota(byTime.begin(), byTime.end(), 0);
  // Sorts indices instead of the lists: times 30, 10, 20 give the order 1, 2, 0. The sort is
  // stable, so buildings with equal times stay in the order of the lists.
  std::ranges::stable_sort(byTime, {}, [&](size_t i) { return times[i]; });
  // The areas of size 1 serve only for their values. There is one for each index of xs, so
  // centres[i] belongs to xs[i] after the sort as well.
  const std::vector<TerritoryUpdate::Area> centres = std::exchange(update.areas, {});
  for (const size_t i : byTime) update.areas.push_back({xs[i], ys[i], sizes[i], centres[i].value});
  Enqueue(std::move(update));
}

// A zoom sends a width in every frame. The one before is dropped when it would run next.
void AllianceTerritoryBorderGenerator::SetLineWidth(float width, int32_t row, int32_t col) {
  LineWidth = width;
  const auto isWidth = [](const TerritoryUpdate& queued) { return queued.overviewWidth.has_value(); };
  // With a width and then blocks waiting, the old width goes and the new one queues behind the
  // blocks. With blocks in front, nothing is dropped and both widths stay.
  if (!_dataQueue.empty() && isWidth(_dataQueue.front()) && std::ranges::count_if(_dataQueue, isWidth) == 1) {
    _dataQueue.pop_front();
  }
  TerritoryUpdate update;
  update.place = {row, col};
  update.overviewWidth = width;
  Enqueue(std::move(update));
}

void AllianceTerritoryBorderGenerator::SetActive(bool isActive) {
  // Looked up by name, so this does not depend on OnCreated having set _itemRoot.
  if (Engine::Node* root = GetNode().Find("item_root")) root->SetActive(isActive);
}

void AllianceTerritoryBorderGenerator::Enqueue(TerritoryUpdate update) {
  _dataQueue.push_back(std::move(update));
  HandleThreadQueue();
}

void AllianceTerritoryBorderGenerator::HandleThreadQueue() {
  // Called after each Enqueue and at the end of each job, so a waiting update starts as soon as
  // the one before is done.
  if (m_job.IsRunning() || _dataQueue.empty()) return;
  // The look is read at the start of the job, not when the update was queued, so an update that
  // has waited gets the current view and width. Moving the territories leaves m_territories null
  // until the completion.
  BorderTask task{m_territories ? std::move(m_territories) : NewTerritories(),
                  std::move(_dataQueue.front()),
                  {IsBaseView, LineWidth},
                  std::nullopt};
  _dataQueue.pop_front();
  m_job.Start(std::move(task), [this](BorderTask& done) {
    // The territories must be back before HandleThreadQueue, or the next update would start from
    // new, empty ones.
    m_territories = std::move(done.territories);
    Publish(std::move(done.drawing));
    HandleThreadQueue();
  });
}

std::unique_ptr<WorldMap::Territories> AllianceTerritoryBorderGenerator::NewTerritories() const {
  return std::make_unique<WorldMap::Territories>(m_expectedBlocks.value_or(BlockItemSize));
}

void AllianceTerritoryBorderGenerator::Publish(std::optional<BorderDrawing> drawing) {
  // Filed under the look it was computed for, which may no longer be the current one. It replaces
  // a drawing of that look that was not begun yet; an empty result leaves that one in place.
  if (drawing) m_published[drawing->isBaseView] = std::move(*drawing);
}

void AllianceTerritoryBorderGenerator::OnFrame() {
  constexpr int32_t kLoopsInFrame = 100;
  std::optional<BorderDrawing>& published = m_published[IsBaseView];
  // A drawing under way is cut short only by a change of view. Taking it out of its slot makes
  // sure it is begun once.
  if (published && (!m_undrawn || m_undrawn->isBaseView != IsBaseView)) {
    BeginDrawing(*std::exchange(published, std::nullopt));
  }
  if (!m_undrawn) return;
  // 250 loops take three frames, with 100, 100 and 50, and the last one also ends the drawing. A
  // drawing without loops ends in the frame it begins, which takes the older borders away.
  for (int32_t drawn = 0; drawn < kLoopsInFrame && !m_undrawn->loops.empty(); ++drawn) {
    BorderDrawing::Loop loop = std::move(m_undrawn->loops.back());
    m_undrawn->loops.pop_back();
    DrawLoop(loop);
  }
  if (m_undrawn->loops.empty()) EndDrawing();
}

void AllianceTerritoryBorderGenerator::BeginDrawing(BorderDrawing drawing) {
  // m_drawn still has items only when the last drawing was cut short. They go back first, so that
  // the children counted below are finished borders.
  for (Engine::Node* item : std::exchange(m_drawn, {})) {  // of a drawing for the other view
    if (item) ReturnItem(*item);
  }
  // When nothing stands yet, new items show as soon as they are drawn; otherwise they stay hidden
  // until EndDrawing swaps them in.
  m_hidesDrawn = !_itemRoot->Children().empty();
  m_undrawn = std::move(drawing);
}

void AllianceTerritoryBorderGenerator::EndDrawing() {
  m_undrawn.reset();
  const auto drawn = std::exchange(m_drawn, {});
  const std::vector<Engine::Node*> items = _itemRoot->Children();
  // With 7 children and 4 drawn, indices 0 to 2 are old. The min keeps the unsigned subtraction
  // from wrapping when fewer children are left than were drawn.
  const size_t oldItems = items.size() - std::min(items.size(), drawn.size());  // the new ones were added behind them
  if (!m_hidesDrawn) return;
  // `items` is a copy, so moving nodes to the pool's parent does not disturb the walk. The test
  // before the decrement ends it at index 0.
  for (size_t item = oldItems; item-- > 0;) ReturnItem(*items[item]);
  for (Engine::Node* item : drawn) {
    if (item) item->SetActive(true);
  }
}

void AllianceTerritoryBorderGenerator::ReturnItem(Engine::Node& item) {
  _itemPool->AddItem(&item);
  item.SetActive(false);
  item.SetParent(_itemPool->GetParent());
}

void AllianceTerritoryBorderGenerator::DrawLoop(BorderDrawing::Loop& loop) {
  // Seen from afar, every loop uses the ordinary template; from near, only occupied territory
  // does.
  const bool isValid = !m_undrawn->isBaseView || loop.displayType == WorldMap::DisplayType::Occupied;
  Engine::Node* item =
      _itemPool->GetItem(isValid ? "alliance_territory_border" : "alliance_territory_invalid_border", false);
  if (!item) return;
  item->SetParent(_itemRoot);
  // Recorded together with the new parent, because EndDrawing tells old items from new ones by
  // this count.
  m_drawn.emplace_back(item);
  MVUI::SetMaterialColor(item, "_Color", loop.colour);
  // get_if gives null for the shape the loop does not hold, and that call then clears the item's
  // other look. The held shape is moved out, so a loop can be drawn only once.
  ShowBorderLine(*item, std::get_if<std::vector<Engine::Vector3>>(&loop.shape), LineWidth);
  ShowBorderBand(*item, std::get_if<WorldMap::OverviewMeshData>(&loop.shape));
  if (m_hidesDrawn) item->SetActive(false);
}
