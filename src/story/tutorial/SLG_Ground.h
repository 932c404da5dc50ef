#pragma once

#include <cstdint>
#include <string_view>

#include "engine/scene/Component.h"
#include "engine/values/TypeInfoFwd.h"
#include "engine/values/Vectors.h"

namespace Engine {
class Template;
}

// The settings of a tutorial's scene. When it is created it lays the grid and puts the main camera at its start; the
// keys Q and E turn the camera.
class SLG_Ground final : public Engine::Component {
 public:
  static constexpr std::string_view SceneClickTag = "SceneClickObject";
  static inline Engine::Ref<SLG_Ground> instance;

  int32_t GroundWidth = 0, GroundHeight = 0;  // in cells
  Engine::Ref<Engine::Node> BuildingRoot;
  bool canDragCamera = false;
  Engine::Vector3 StartPosition, StartRotation;
  Engine::Vector2 ViewLeftBotton, ViewRightUp;  // the limits of the camera's focus, as x and z
  // The pop-ups that confirm an operation.
  Engine::Ref<Engine::Template> CommonBuildUpLevelUI, CommonBuildBattleUI, CommonBuildDestoryUI, CommonBuildBuildUI;

  static SLG_Ground* GetInstance() { return instance; }
  void ResetCameraData() const;
  Engine::Vector2 GetUIScreenSize() const;  // of the canvas on which the pop-ups appear

  void OnCreated() override;
  void OnFrame() override;

  static void Describe(Engine::TypeInfo<SLG_Ground>& type);
};
