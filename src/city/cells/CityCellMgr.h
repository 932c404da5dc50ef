#pragma once

#include <memory>

#include "city/cells/CellOverlay.h"
#include "engine/scene/Component.h"
#include "engine/values/Dictionary.h"

// The edit cells under the scene's node "cell_item". It keeps the status of every cell; the scripts say which cells are
// valid and which invalid now, and all others are normal.
class CityCellMgr : public City::CellOverlay {
 public:
  // How a cell of the city's grid is shown.
  enum class EnumCellStatus : int32_t { None, Normal, Valid, Invalid };
  using IdSet = Engine::Dictionary<int32_t, bool>;  // only the keys count

  Engine::Dictionary<int32_t, EnumCellStatus> m_cell_item_list;

  static std::shared_ptr<CityCellMgr> Instatnce();  // made at its first use
  static void Clear();                              // the next use of Instatnce makes a new one

  Engine::Node* Cell_Item_Go();
  // Shows or hides the cells.
  void SetVisiable(bool active);

  // Makes a grid of that many cells, all of them normal.
  void Init(int32_t xSize, int32_t ySize) { InitItem(xSize, ySize); }
  void InitItem(int32_t xSize, int32_t ySize);  // the mesh, and every cell normal
  // The mesh alone. `size` is the side of a cell, and `gap` the part of it that the tile covers, such as 0.96.
  void InitEditCell(int32_t width, int32_t height, int32_t size, float gap);

  // By the keys of the tables, whatever the values. Valid wins over invalid. Where buildings can merge, an invalid cell
  // shows nothing.
  void UpdateEditCell(bool canMerge, const IdSet& valid, const IdSet& invalid);
  void SetEditCell();  // what UpdateEditCell has changed is normal again
  // Adds the ids of one table to another.
  static void MarkGidAsNeedUpdate(const IdSet& data, IdSet& update);

  static void Describe(Engine::TypeInfo<CityCellMgr>& type);

 private:
  struct Repaint;

  Engine::Ref<Engine::Node> m_Cell_Item_Go;
  IdSet last_invalid_dict, last_valid_dict;
};

// Passes its calls on to CityCellMgr.Instatnce, for scripts that have a component of the scene instead.
class CityCell final : public Engine::Component {
 public:
  static CityCell* Instatnce();  // the one that was created last

  int32_t GetGridIdByCoord(int32_t x, int32_t z) const { return City::CellMesh::GetGridIdByCoord(x, z); }
  void Init(int32_t xSize, int32_t ySize) const { CityCellMgr::Instatnce()->Init(xSize, ySize); }
  void UpdateEditCell(bool canMerge, const CityCellMgr::IdSet& valid, const CityCellMgr::IdSet& invalid) const {
    CityCellMgr::Instatnce()->UpdateEditCell(canMerge, valid, invalid);
  }

  void OnCreated() override;

  static void Describe(Engine::TypeInfo<CityCell>& type);
};
