#pragma once

#include <optional>
#include <vector>

#include "city/scene/CameraSteering.h"
#include "engine/scene/Component.h"
#include "engine/values/Callback.h"
#include "engine/values/TypeInfoFwd.h"

namespace Engine {
class SpriteRenderer;
class Template;
}  // namespace Engine

// A small city that the fight game's story shows over its own camera. The player pans and zooms, and buys two buildings
// by tapping them, led by a guide marker; then the scene fades out and the story's timeline goes on. The scene is one
// entity with this component on its root. Nothing is stored: a new load has both buildings to buy.
class MainCityManager final : public Engine::Component {
 public:
  static constexpr int32_t kResourceId = 200020;

  Engine::Ref<Engine::Camera> mainCamera;        // with a SceneCamera
  Engine::Ref<Engine::Node> bgBoxColliderTrans;  // its box collider spans the scene
  Engine::Ref<Engine::Template> clickBuildingEffect, buyBuildingEffect;

  static void Init();  // loads the scene, hidden, unless it is there or on its way
  // Both do nothing until it has loaded.
  static void Show(bool pauseGame);
  static void Hide(bool resumeGame);
  static MainCityManager* Instance();

  bool IsAllBuildingBought() const { return !FindFirstUnBoughtBuilding(); }

  void OnCreated() override;
  void OnFrame() override;

  static void Describe(Engine::TypeInfo<MainCityManager>& type);

 private:
  struct Building {
    Engine::Ref<Engine::Node> trans, bubble, collider;
    Engine::Ref<Engine::SpriteRenderer> sprite;
    bool hasBought = false;
  };

  void SetUpCamera();
  void SetUpBuildings();
  const Building* FindFirstUnBoughtBuilding() const;
  Building* FindBuildingByTrans(const Engine::Node* root);
  void PlaceGuide();

  void OnClick(Engine::Node* node);
  void Buy(const Engine::Node* root, Engine::Vector3 effectPoint);
  void Leave();
  Engine::Routine PlayEffect(Engine::Ref<Engine::Template> effect, Engine::Vector3 position, float delay, float life);
  Engine::Routine Delay(Engine::Callback<void()> action, float delay);

  std::optional<City::CameraSteering> m_steering;
  Engine::Ref<Engine::Node> _mainCityRoot, _weakGuideTrans;
  std::vector<Building> _toBuyBuildingList;
  int32_t _clickCount = 0;
};
