#pragma once

#include <cstdint>
#include <optional>
#include <string_view>
#include <vector>

#include "city/cells/CellOverlay.h"
#include "engine/values/Dictionary.h"
#include "engine/values/TypeInfoFwd.h"
#include "story/tutorial/BuildGrid.h"

class SceneEventListener2;

// The building tutorial's register: the buildings by id, the cells that they hold, and the overlay that shows those
// cells while a building is placed. The overlay is drawn by the mesh renderer on or below the scene's node "cell_root".
class SLG_GameMgr {
 public:
  // Any building can be dragged, taps are ignored, and no cells are held.
  bool isEditorMode = false;

  // The only one.
  static SLG_GameMgr* GetInstance();

  // A side outside 1 to 1,000 is an error, and leaves no grid.
  void SetWorldSize(int32_t sizeX, int32_t sizeY);
  // Frees all cells.
  void ResetCellData() { CellData.Clear(); }
  // CantBuild for a held cell, CanBuild for a free one; nil outside the grid.
  std::optional<CellType> GetCell(int32_t x, int32_t y) const { return CellData.At(x, y); }

  // Several buildings may share an id. An empty name finds the first one.
  void RegisterObject(int32_t id, Engine::Node& object);
  // Takes a building out of the register.
  void UnRegisterObject(int32_t id, Engine::Node& object);
  // The building of that id, and of that name when one is given; nil when there is none.
  Engine::Node* GetObjectById(int32_t id, std::string_view name = {}) const;
  // Marks the cells below a building as held, or frees those that it holds.
  void SetCellInfo(const Engine::Node& object, bool isAdd);
  // Whether all cells below the building are free.
  bool CheckCanBuild(const SceneEventListener2& building) const;
  // Whether there are enough free cells side by side, wherever the building is now.
  bool HasRoomFor(const SceneEventListener2& building) const;
  // Moves a building that holds no cells yet to the nearest free ones. False when there are none.
  bool MoveToFreePlace(SceneEventListener2& building) const;

  // Makes the overlay that shows the cells.
  void InitGrid();
  // Places the tile of an index that the overlay has. The mesh in the scene keeps its shape.
  void AddSquare(int32_t index, int32_t x, int32_t z);
  // Shades a cell of the overlay, which shows with the next SetBuildInfo.
  void SetUvs(int32_t index, CellType type) { m_overlay.SetUvs(index, static_cast<int32_t>(type)); }
  // The part of the overlay's picture for that kind of cell.
  std::vector<Engine::Vector2> GetUvsByType(int32_t type) const;
  // Shows the overlay.
  void StartShowGrid();
  // Hides the overlay.
  void StopShowGrid();
  // Shades the building's footprint in place of the one shaded before.
  void SetBuildInfo(const SceneEventListener2& building);

  // Shows the overlay for an editor.
  void ShowGridOnEditorMode();
  // Marks the cells below a building as held, for an editor, and those that were held as Invalid.
  void SetCellInfoInEditor(const Engine::Node& object);

  // Turns the main camera around what it shows, by so many degrees.
  void RotateCameraView(float degrees) const;

  static void Describe(Engine::TypeInfo<SLG_GameMgr>& type);

 private:
  void UploadUvs() { m_overlay.UpdateUV({}, {}); }

  Engine::Dictionary<int32_t, std::vector<Engine::Ref<Engine::Node>>> allSLGObjects;
  Story::BuildGrid CellData;
  City::CellOverlay m_overlay;
  Engine::Ref<Engine::MeshRenderer> m_meshRender;
  std::vector<int32_t> shadeMaskList;
};
