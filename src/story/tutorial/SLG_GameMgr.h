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

// The building tutorial's register: the buildings by id, the cells that they hold, and the overlay that shows those cells
// while a building is placed. The overlay is drawn by the mesh renderer on or below the scene's node "cell_root".
class SLG_GameMgr {
 public:
  // Any building can be dragged, taps are ignored, and no cells are held.
  bool isEditorMode = false;

  static SLG_GameMgr* GetInstance();

  // A side outside 1 to 1,000 is an error, and leaves no grid.
  void SetWorldSize(int32_t sizeX, int32_t sizeY);
  void ResetCellData() { CellData.Clear(); }
  std::optional<CellType> GetCell(int32_t x, int32_t y) const { return CellData.At(x, y); }

  // Several buildings may share an id. An empty name finds the first one.
  void RegisterObject(int32_t id, Engine::Node& object);
  void UnRegisterObject(int32_t id, Engine::Node& object);
  Engine::Node* GetObjectById(int32_t id, std::string_view name = {}) const;
  void SetCellInfo(const Engine::Node& object, bool isAdd);
  bool CheckCanBuild(const SceneEventListener2& building) const;

  void InitGrid();
  void AddSquare(int32_t index, int32_t x, int32_t z);
  void SetUvs(int32_t index, CellType type) { m_overlay.SetUvs(index, static_cast<int32_t>(type)); }
  std::vector<Engine::Vector2> GetUvsByType(int32_t type) const;
  void StartShowGrid();
  void StopShowGrid();
  // Shades the building's footprint in place of the one shaded before.
  void SetBuildInfo(const SceneEventListener2& building);

  void ShowGridOnEditorMode();
  void SetCellInfoInEditor(const Engine::Node& object);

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
