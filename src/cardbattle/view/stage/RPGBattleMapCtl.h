/*
 * Declares the map's holder, which loads the map, darkens it and moves the camera between waves,
 * and the component that shifts its background layers. The holder creates the second one on a node
 * it is given and fills in its settings, after which the two share nothing but the base camera.
 */
#pragma once

#include <vector>

#include "cardbattle/sim/core/BattleMap.h"
#include "cardbattle/view/OwnedTweens.h"
#include "engine/scene/Component.h"
#include "engine/values/Vectors.h"

namespace Engine {
class Camera;
}

// The parent of the battle's map.
class RPGBattleMapCtl final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<RPGBattleMapCtl>& type);

  void InitMap(const RPGBattleMapModel& map_model);
  void UnInitMap();

  void CameraMove(int32_t wave);  // from 1
  bool InCameraMoving() const { return m_is_camera_moving; }

  void LoadMap();
  void SetMapDark(bool dark);
  void AddBackgroundParallax(Engine::Node& trans);  // on PVE maps
  static void ResetBackground(Engine::Node& trans);

 private:
  RPGBattleMapModel m_map_model;
  Engine::Ref<Engine::Camera> m_sceneCamera;
  Engine::Ref<Engine::Node> m_map_trans;
  // True from the start of a camera move until its tween completes or UnInitMap ends it.
  bool m_is_camera_moving = false;
  CardView::OwnedTweens m_cameraMove;
};

// Shifts the layers of a background against the base camera's moves, the later ones more.
class BackgroundParallax final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<BackgroundParallax>& type);

  // The index of a layer decides its weight, and a missing layer may stand here as null.
  std::vector<Engine::Ref<Engine::Node>> backgrounds;
  float parallaxScale = 0, parallaxReductionFactor = 0, smoothing = 0;

  void OnStart() override;
  void OnFrame() override;

 private:
  Engine::Ref<Engine::Camera> m_camera;
  // Where the camera stood last frame; OnStart sets it, so that the first shift is not measured
  // from the origin.
  Engine::Vector3 m_previousCamPos;
};
