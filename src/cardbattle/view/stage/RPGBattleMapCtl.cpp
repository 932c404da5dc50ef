/*
 * Keeps the battle's map under its own node, slides the base camera to the place of a wave, tints
 * the map and gives its background a parallax. InitMap comes first, because loading, camera moves
 * and parallax read the model it stores. LoadMap takes the map in a callback, and SetMapDark has
 * no effect until that has run. BackgroundParallax then follows the base camera by itself, frame
 * by frame.
 */
#include "cardbattle/view/stage/RPGBattleMapCtl.h"

#include <algorithm>
#include <utility>

#include "assets/resources/ResMgr.h"
#include "base/runtime/GameMistakes.h"
#include "cardbattle/view/WatchedBattle.h"
#include "engine/device/Clock.h"
#include "engine/motion/Tweens.h"
#include "engine/render/Camera.h"
#include "engine/scene/Scene.h"
#include "engine/values/Value.h"
#include "ui/facade/scene/MaterialValues.h"
#include "worldmap/looks/URPBaseCamera.h"

using Engine::Node;

namespace {

Engine::Camera* BaseCameraOrNull() {
  const URPBaseCamera* base = URPBaseCamera::GetInstance();
  return base ? base->GetCamera() : nullptr;
}

}  // namespace

// A missing camera is logged but not fatal: the map can still load, and CameraMove returns early
// without raising its flag.
void RPGBattleMapCtl::InitMap(const RPGBattleMapModel& map_model) {
  m_map_model = map_model;
  m_sceneCamera = BaseCameraOrNull();
  if (!m_sceneCamera) LogMistake("The battle's map has no base camera");
}

void RPGBattleMapCtl::UnInitMap() {
  CancelCalls();
  m_cameraMove.Kill();
  // Cleared by hand, so that InCameraMoving does not depend on the completion of a tween that was
  // just killed.
  m_is_camera_moving = false;
}

void RPGBattleMapCtl::CameraMove(int32_t wave) {
  if (!m_sceneCamera) return;
  const float x = m_map_model.GetCameraPosXByIndex(wave - 1).AsFloat();
  const float seconds = CardView::EntryOf(m_map_model.m_camera_move_interval, wave).AsFloat();
  // Raised before the tween is made, so that the completion callback is the later write and the
  // flag cannot stay set.
  m_is_camera_moving = true;
  m_cameraMove.Replace(Engine::Tweens::MoveLocalAxisTo(&m_sceneCamera->GetNode(), 0, x, seconds)
                           ->SetEase(CardView::EaseNamed(CardView::EntryOf(m_map_model.m_camera_move_ease, wave)))
                           ->OnComplete([this] { m_is_camera_moving = false; }));
}

void RPGBattleMapCtl::LoadMap() {
  // The new map is stored before the one it replaces is destroyed, so a second load does not leave
  // two maps.
  const auto arrive = [this](Engine::Value, Node* map) { Engine::Destroy(std::exchange(m_map_trans, map)); };
  ResMgr::LoadPrefab(RPGBattleMapUtil::GetMapPrefabPath(m_map_model.m_map_type, m_map_model.m_map_id), {this, arrive},
                     {}, &GetNode());
}

void RPGBattleMapCtl::SetMapDark(bool dark) {
  if (!m_map_trans) return;
  MVUI::SetMaterialColor(m_map_trans, "_Color", dark ? CardView::AttackConfig().ultimateSkillDarkColor : "#FFFFFFFF");
}

void RPGBattleMapCtl::AddBackgroundParallax(Node& trans) {
  if (m_map_model.m_map_type != EnumMapType::PVE) return;
  BackgroundParallax& parallax = *trans.Add<BackgroundParallax>();
  // The order sets the strength, because OnFrame weighs a layer by its index: "far" at 1 moves
  // more than "middle" at 0 if the reduction factor is positive.
  parallax.backgrounds = {trans.Find("middle"), trans.Find("far")};
  const auto set = [&](fp scale, fp reduction, fp smoothing) {
    parallax.parallaxScale = scale.AsFloat();
    parallax.parallaxReductionFactor = reduction.AsFloat();
    parallax.smoothing = smoothing.AsFloat();
  };
  const RPGBattleMapData& config = CardView::MapConfig();
  // Another kind of PVE map keeps the component's zeros, and a scale of 0 shifts nothing.
  if (m_map_model.m_pve_map_type == EnumPVEMapType::Inside) {
    set(config.backgroud_parallax_scale_inside, config.backgroud_parallax_reduction_factor_inside,
        config.backgroud_parallax_smoothing_inside);
  } else if (m_map_model.m_pve_map_type == EnumPVEMapType::Outside) {
    set(config.backgroud_parallax_scale_outside, config.backgroud_parallax_reduction_factor_outside,
        config.backgroud_parallax_smoothing_outside);
  }
}

// The parallax adds up small relative shifts, so the layers are put back to the origin outright.
void RPGBattleMapCtl::ResetBackground(Node& trans) {
  for (const char* name : {"far", "middle", "front"}) {
    if (Node* layer = trans.Find(name)) layer->SetLocalPosition({});
  }
}

void BackgroundParallax::OnStart() {
  m_camera = BaseCameraOrNull();
  if (m_camera) m_previousCamPos = m_camera->GetNode().Position();
}

// With scale 0.5, reduction 0.2, smoothing 5 and a frame of 0.02 s, a camera going from x 10 to 12
// gives a shift of -1 and a blend of 0.1: layer 0 moves by -0.1 and layer 1 by -0.12.
void BackgroundParallax::OnFrame() {
  if (!m_camera) return;
  const Engine::Vector3 position = m_camera->GetNode().Position();
  const float shift = (std::exchange(m_previousCamPos, position).x - position.x) * parallaxScale;
  const float blend = std::clamp(smoothing * Engine::Clock::Delta(), 0.0f, 1.0f);
  for (size_t index = 0; index < backgrounds.size(); ++index) {
    const float weight = static_cast<float>(index) * parallaxReductionFactor + 1;
    if (Node* layer = backgrounds[index]) layer->Translate({shift * weight * blend, 0, 0}, false);
  }
}
