/*
 * Keeps the tutorial's buildings, the cells they hold and the overlay in step. SetWorldSize comes
 * first, since it sizes the cells and builds an overlay with one tile for each. Registering a
 * building lists it under its id and holds its cells. CellData is the truth about cells, and the
 * overlay is only a picture of it: a change of cells shows after StartShowGrid, or SetBuildInfo
 * for the cells it touches, has copied it over.
 */
#include "story/tutorial/SLG_GameMgr.h"

#include "engine/device/Log.h"
#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/FreshState.h"
#include "engine/scene/Scene.h"
#include "engine/values/Format.h"
#include "story/tutorial/GroundView.h"
#include "story/tutorial/SceneEventListener2.h"

SLG_GameMgr* SLG_GameMgr::GetInstance() {
  struct Kept {
    SLG_GameMgr instance;
  };
  return &Engine::FreshState<Kept>().instance;
}

void SLG_GameMgr::SetWorldSize(int32_t sizeX, int32_t sizeY) {
  constexpr int32_t kMaxSide = City::CellMesh::kMaxSide;
  if (sizeX < 1 || sizeX > kMaxSide || sizeY < 1 || sizeY > kMaxSide) {
    Engine::Log::Error(
        Engine::Format("A ground of {0} x {1} cells is refused: a side must be 1 to {2}.", sizeX, sizeY, kMaxSide));
    // An empty grid still goes through InitGrid, so no overlay of an earlier size stays behind.
    CellData.Resize(0, 0);
  } else {
    CellData.Resize(sizeX, sizeY);
    Engine::Log::Error("设置初始Mesh");
  }
  InitGrid();
}

// ---- Buildings ----

void SLG_GameMgr::RegisterObject(int32_t id, Engine::Node& object) {
  // Nothing here stops a node from being listed twice; SceneEventListener2::Register sees to that
  // with its flag.
  allSLGObjects[id].emplace_back(&object);
  SetCellInfo(object, true);
}

void SLG_GameMgr::UnRegisterObject(int32_t id, Engine::Node& object) {
  // Cells are freed by the node's own id, and before the lookup below can return.
  SetCellInfo(object, false);  // also when its id has changed since it was registered
  auto* objects = allSLGObjects.Find(id);
  if (!objects) return Engine::Log::Error("未注册的物体进行销毁:" + object.Name());
  // Also clears out entries whose node is already gone. The list stays when it becomes empty, so
  // its id still counts as known.
  std::erase_if(*objects, [&](const Engine::Node* listed) { return !listed || listed == &object; });
}

Engine::Node* SLG_GameMgr::GetObjectById(int32_t id, std::string_view name) const {
  const auto* objects = allSLGObjects.Find(id);
  if (!objects) return nullptr;
  for (Engine::Node* object : *objects) {
    if (object && (name.empty() || object->Name() == name)) return object;
  }
  return nullptr;
}

void SLG_GameMgr::SetCellInfo(const Engine::Node& object, bool isAdd) {
  if (!isAdd) return isEditorMode ? CellData.Forget(object.Id()) : CellData.Release(object.Id());
  const auto* building = object.Get<SceneEventListener2>();
  // An object that isn't a building has no footprint and holds nothing. In editor mode
  // ShowGridOnEditorMode marks the cells instead.
  if (building && !isEditorMode) CellData.Hold(object.Id(), building->GetFootprint());
}

bool SLG_GameMgr::CheckCanBuild(const SceneEventListener2& building) const {
  return CellData.CanBuild(building.GetFootprint());
}

bool SLG_GameMgr::HasRoomFor(const SceneEventListener2& building) const {
  return CellData.HasRoomFor(building.GetFootprint());
}

bool SLG_GameMgr::MoveToFreePlace(SceneEventListener2& building) const {
  const std::optional<Story::Footprint> place = CellData.FindFreeNear(building.GetFootprint());
  if (!place) return false;
  // The centre is the low corner plus half the side: a side of 2 cells that starts at 4 gets its
  // centre at 5.
  building.SetCenterPos(static_cast<float>(place->x + place->width / 2),
                        static_cast<float>(place->y + place->height / 2));
  return true;
}

// ---- The overlay ----

void SLG_GameMgr::InitGrid() {
  constexpr float kCellSize = 1, kDrawnPart = 0.96f;
  m_overlay.Build(CellData.Width(), CellData.Height(), kCellSize, kDrawnPart);
  for (int32_t cell = 0; cell < CellData.CellCount(); ++cell) SetUvs(cell, CellType::Valid);
  // These indices belong to the previous grid and could point to other cells, or to none, in the
  // new one.
  shadeMaskList.clear();

  const Engine::Node* root = Engine::Scene::Find("cell_root");
  // Without "cell_root" the register still works, but showing and hiding have no renderer to
  // switch.
  m_meshRender = root ? root->GetBelow<Engine::MeshRenderer>(true) : nullptr;
  m_overlay.ShowBelow(root);
  StopShowGrid();
}

void SLG_GameMgr::AddSquare(int32_t index, int32_t x, int32_t z) {
  m_overlay.AddSquare(index, x, z);
  SetUvs(index, CellType::Valid);
}

std::vector<Engine::Vector2> SLG_GameMgr::GetUvsByType(int32_t type) const {
  const auto quad = City::CellMesh::GetUvsByType(type);
  return {quad.begin(), quad.end()};
}

void SLG_GameMgr::StartShowGrid() {
  if (m_meshRender) m_meshRender->SetEnabled(true);
  for (int32_t cell = 0; cell < CellData.CellCount(); ++cell) SetUvs(cell, CellData.At(cell));
  UploadUvs();
  // Every cell has just been drawn from CellData, so SetBuildInfo has no old footprint to restore.
  shadeMaskList.clear();
}

void SLG_GameMgr::StopShowGrid() {
  if (m_meshRender) m_meshRender->SetEnabled(false);
}

void SLG_GameMgr::SetBuildInfo(const SceneEventListener2& building) {
  // The old footprint is restored before the new one is shaded. After a move by one cell the two
  // overlap, and the other order would wipe the shading of the cells they share.
  for (const int32_t cell : shadeMaskList) SetUvs(cell, CellData.At(cell));
  shadeMaskList = CellData.CellsOf(building.GetFootprint());
  for (const int32_t cell : shadeMaskList) {
    // Under the building a free cell turns Valid and a held one Invalid; a cell in another state
    // keeps its look. Both tests read CellData, which the shading doesn't change.
    if (CellData.At(cell) == CellType::CanBuild) SetUvs(cell, CellType::Valid);
    if (CellData.At(cell) == CellType::CantBuild) SetUvs(cell, CellType::Invalid);
  }
  UploadUvs();
}

void SLG_GameMgr::ShowGridOnEditorMode() {
  // Marking starts from free cells, or those marked by an earlier call would count as covered
  // twice and become Invalid. After this, Invalid means that buildings overlap.
  CellData.MarkAllFree();
  for (const auto& [id, objects] : allSLGObjects) {
    for (const Engine::Node* object : objects) {
      if (object) SetCellInfoInEditor(*object);
    }
  }
  StartShowGrid();
}

void SLG_GameMgr::SetCellInfoInEditor(const Engine::Node& object) {
  if (const auto* building = object.Get<SceneEventListener2>()) CellData.MarkCovered(building->GetFootprint());
}

// ---- The camera ----

void SLG_GameMgr::RotateCameraView(float degrees) const {
  const Engine::Camera* camera = Engine::Camera::Main();
  if (!camera) return;
  Engine::Node& node = camera->GetNode();
  // A level view has no point to turn around, and the camera then stays as it is.
  const std::optional<Story::CameraPose> turned = Story::TurnedCamera({node.Position(), node.Rotation()}, degrees);
  if (!turned) return;
  // Through the angles, so that rounding doesn't add up over many frames.
  node.SetEuler(turned->rotation.Euler());
  node.SetPosition(turned->position);
}
