/*
 * Keeps a status for every cell of the edit grid and repaints only the tiles whose status changes.
 * InitItem builds the mesh and the status table together; UpdateEditCell and SetEditCell then
 * change the table, collect the differences in a Repaint and upload them with one UpdateUV. The
 * manager and the latest CityCell are held in one EditCellState.
 */
#include "city/cells/CityCellMgr.h"

#include <utility>

#include "core/scene/NodeSearch.h"
#include "engine/device/Log.h"
#include "engine/scene/FreshState.h"
#include "engine/scene/Node.h"
#include "engine/scene/Scene.h"
#include "engine/values/Numbers.h"

namespace {

constexpr float kEditTileCover = 0.96f;

struct EditCellState {
  std::shared_ptr<CityCellMgr> m_cityEidt;
  Engine::Ref<CityCell> component;
};

EditCellState& EditCells() {
  return Engine::FreshState<EditCellState>();
}

// That of the shown city, even while SetVisiable hides it: a city before it may be hidden, or wait for its end.
Engine::Node* FindHolderOfShownCity() {
  for (Engine::Node* root : Engine::Scene::Roots()) {
    for (Engine::Node* holder : GetAllTrans(root, "cell_item")) {
      const Engine::Node* city = holder->Parent();
      if (!Engine::IsDoomed(*holder) && (!city || city->IsActiveInHierarchy())) return holder;
    }
  }
  return nullptr;
}

}  // namespace

// The cells whose status changes in one update.
struct CityCellMgr::Repaint {
  std::vector<int32_t> ids, statuses;

  // Stores the status and notes the tile only if it differs from the stored one, so the table and
  // the mesh stay in step as long as UpdateUV follows.
  void Change(int32_t id, EnumCellStatus& stored, EnumCellStatus status) {
    if (std::exchange(stored, status) == status) return;
    ids.push_back(id);
    statuses.push_back(static_cast<int32_t>(status));
  }
};

std::shared_ptr<CityCellMgr> CityCellMgr::Instatnce() {
  std::shared_ptr<CityCellMgr>& instance = EditCells().m_cityEidt;
  if (!instance) instance = std::make_shared<CityCellMgr>();
  return instance;
}

// Whoever still holds the old shared pointer keeps the old manager alive.
void CityCellMgr::Clear() {
  EditCells().m_cityEidt.reset();
}

Engine::Node* CityCellMgr::Cell_Item_Go() {
  if (!m_Cell_Item_Go) m_Cell_Item_Go = Engine::Scene::Find("cell_item");
  return m_Cell_Item_Go;
}

void CityCellMgr::SetVisiable(bool active) {
  if (Engine::Node* holder = Cell_Item_Go()) holder->SetActive(active);
}

// The mesh is built first, so a refused size leaves the status table as it was. Sides of 2 and 2
// add the ids 0, 1, 10000 and 10001.
void CityCellMgr::InitItem(int32_t xSize, int32_t ySize) {
  InitEditCell(xSize, ySize, 1, kEditTileCover);
  m_cell_item_list.Clear();
  for (int32_t x = 0; x < xSize; ++x) {
    for (int32_t z = 0; z < ySize; ++z) m_cell_item_list.Add(GetGridIdByCoord(x, z), EnumCellStatus::Normal);
  }
}

void CityCellMgr::InitEditCell(int32_t width, int32_t height, int32_t size, float gap) {
  // A newly shown city replaces the remembered node. If none is found, Cell_Item_Go falls back on
  // the remembered one or a search by name.
  if (Engine::Node* holder = FindHolderOfShownCity()) m_Cell_Item_Go = holder;
  Build(width, height, static_cast<float>(size), gap);
  ShowBelow(Cell_Item_Go());
}

// The ids of the last call are looked at too, so that cells which have left both sets become
// normal again. If valid goes from {1, 2} to {2, 3}, cell 1 turns normal, cell 3 turns valid and
// cell 2 isn't repainted.
void CityCellMgr::UpdateEditCell(bool canMerge, const IdSet& valid, const IdSet& invalid) {
  IdSet touched;
  // The list needs one pointer type, so the two members are made const like the parameters.
  for (const IdSet* ids : {&std::as_const(last_invalid_dict), &std::as_const(last_valid_dict), &valid, &invalid}) {
    MarkGidAsNeedUpdate(*ids, touched);
  }

  Repaint repaint;
  for (const int32_t id : touched.Keys()) {
    EnumCellStatus* stored = m_cell_item_list.Find(id);
    if (!stored) {
      Engine::Log::Error("不存在的节点:" + Engine::ToText(id));
    } else if (valid.Contains(id)) {
      repaint.Change(id, *stored, EnumCellStatus::Valid);
    } else if (invalid.Contains(id)) {
      repaint.Change(id, *stored, canMerge ? EnumCellStatus::None : EnumCellStatus::Invalid);
    } else {
      repaint.Change(id, *stored, EnumCellStatus::Normal);
    }
  }
  UpdateUV(repaint.ids, repaint.statuses);
  last_valid_dict = valid;
  last_invalid_dict = invalid;
}

// Goes through the whole table, not just the last sets, and forgets those sets so that the next
// UpdateEditCell starts from a normal grid.
void CityCellMgr::SetEditCell() {
  Repaint repaint;
  for (auto& [id, status] : m_cell_item_list) repaint.Change(id, status, EnumCellStatus::Normal);
  UpdateUV(repaint.ids, repaint.statuses);
  last_valid_dict.Clear();
  last_invalid_dict.Clear();
}

void CityCellMgr::MarkGidAsNeedUpdate(const IdSet& data, IdSet& update) {
  for (const auto& entry : data) update.Set(entry.key, true);
}

CityCell* CityCell::Instatnce() {
  return EditCells().component;
}

void CityCell::OnCreated() {
  EditCells().component = this;
}
