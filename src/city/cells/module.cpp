#include "city/module.h"

#include "city/cells/CityCellMgr.h"
#include "city/cells/CityEditCell.h"
#include "engine/scene/Node.h"
#include "engine/values/TypeInfo.h"

using Engine::TypeInfo;
using Engine::Value;

namespace {

// Scripts call everything on an instance. Each class has its own type for a status.
template <class Status, class Cells>
void DescribeCellOverlay(TypeInfo<Cells>& type) {
  type.template State<&Cells::Vertices>("Vertices")
      .template State<&Cells::Triangles>("Triangles")
      .template State<&Cells::UV>("UV")
      .template Method<&Cells::InitEditCell>("InitEditCell")
      // Places the tile of an index, which is x + z * width, in the arrays of this object alone. What is shown stays,
      // but the next UpdateUV shows the tile as normal. The last three arguments have no effect.
      .template Extension<[](Cells& cells, int32_t index, int32_t x, int32_t z, const Value&, const Value&,
                             const Value&) { cells.AddSquare(index, x, z); }>("AddSquare")
      .Defaults(nullptr, nullptr, nullptr)
      // Gives the tile of an index another status, which is seen after the next UpdateUV.
      .template Extension<[](Cells& cells, int32_t index, Status status) {
        cells.SetUvs(index, static_cast<int32_t>(status));
      }>("SetUvs")
      // Shows other statuses on cells, by their ids. Those outside the grid are passed over.
      .template Extension<[](Cells& cells, const std::vector<int32_t>& ids, const std::vector<Status>& statuses) {
        std::vector<int32_t> numbers;
        for (const Status status : statuses) numbers.push_back(static_cast<int32_t>(status));
        cells.UpdateUV(ids, numbers);
      }>("UpdateUV")
      // The corners of the quarter of the texture that shows a status.
      .template Extension<[](Cells&, Status status) {
        const auto corners = Cells::GetUvsByType(static_cast<int32_t>(status));
        return Engine::Array<Engine::Vector2>(corners.begin(), corners.end());
      }>("GetUvsByType")
      // The colour of a status.
      .template Extension<[](Cells&, Status status) { return Cells::GetColorByType(static_cast<int32_t>(status)); }>(
          "GetColorByType");
}

}  // namespace

void CityEditCell::Describe(TypeInfo<CityEditCell>& type) {
  DescribeCellOverlay<int32_t>(type.Base<Engine::Component>());
  // The coordinate that is written in a cell's id.
  type.Extension<[](CityEditCell&, int32_t head) { return HeadNumToNormal(head); }>("HeadNumToNormal");
}

void CityCellMgr::Describe(TypeInfo<CityCellMgr>& type) {
  using M = CityCellMgr;
  DescribeCellOverlay<EnumCellStatus>(type);
  type.Property<&M::Instatnce>("Instatnce")
      .Method<&M::Clear>("Clear")
      .Property<&M::Cell_Item_Go>("Cell_Item_Go")
      .State<&M::m_cell_item_list>("m_cell_item_list")
      .ExtensionProperty<[](M&) { return kIdFactor; }>("m_grid_id_x_offset")
      .ExtensionProperty<[](M&) { return kNegativeOffset; }>("m_grid_id_head_offset")
      .Method<&M::Init>("Init")
      .Method<&M::InitItem>("InitItem")
      .Method<&M::UpdateEditCell>("UpdateEditCell")
      .Method<&M::SetEditCell>("SetEditCell")
      .Method<&M::SetVisiable>("SetVisiable")
      // The id of a cell: x * 10000 + z, with a negative coordinate n written as 1000 - n.
      .Extension<[](M&, int32_t x, int32_t z) { return GetGridIdByCoord(x, z); }>("GetGridIdByCoord")
      // A coordinate as it is written in a cell's id.
      .Extension<[](M&, int32_t n) { return NormalToHeadNum(n); }>("NormalToHeadNum")
      // Adds the ids of one table to another.
      .Extension<[](M&, const IdSet& data, IdSet& update) { MarkGidAsNeedUpdate(data, update); }>(
          "MarkGidAsNeedUpdate");
}

void CityCell::Describe(TypeInfo<CityCell>& type) {
  type.Base<Engine::Component>()
      .Property<&CityCell::Instatnce>("Instatnce")
      .Method<&CityCell::GetGridIdByCoord>("GetGridIdByCoord")
      .Method<&CityCell::Init>("Init")
      .Method<&CityCell::UpdateEditCell>("UpdateEditCell");
}

void DescribeCityCells(Engine::ClassRegistry& registry) {
  registry.Add<CityEditCell>();
  registry.Add<CityCellMgr>();
  registry.Add<CityCell>();
}
