/*
 * Runs the story's city from loading to leaving. Init creates the entity, whose callback stores
 * the instance and hides it; Show and Hide then switch the root and its cameras. OnCreated finds
 * the parts of the scene by path and connects the input to the camera steering and to OnClick. A
 * tap on a building or its bubble leads to Buy, which marks the building, starts the effects and
 * moves the guide. When no building is left, Leave hides the city behind a black mask and lets the
 * timeline go on.
 */
#include "city/scene/MainCityManager.h"

#include <algorithm>

#include "city/input/SceneCamera.h"
#include "city/scene/CameraRules.h"
#include "core/scene/NodeWork.h"
#include "engine/content/Instantiate.h"
#include "engine/content/Template.h"
#include "engine/motion/Tweens.h"
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/scene/FreshState.h"
#include "engine/scene/Routine.h"
#include "engine/scene/Scene.h"
#include "fightgame/client/entry/GameServerManager.h"
#include "fightgame/client/entry/Stat.h"
#include "fightgame/client/story/TimelineManager.h"
#include "framework/runtime/entities/EntityMgr.h"
#include "framework/runtime/entities/SoundMgr.h"
#include "framework/runtime/stage/MaskMgr.h"
#include "worldmap/looks/URPBaseCamera.h"

using Engine::Node;
using Engine::Vector2;
using Engine::Vector3;

namespace {

constexpr float kCityCameraDepth = 1;
constexpr float kCityMaskSeconds = 1;
constexpr Vector3 kAboveBubble(0, 150, 0);
constexpr int32_t kBuildingTapSound = 400056, kBuildingBoughtSound = 400057;
constexpr float kBoughtEffectDelay = 0.5f;

struct StoryCityState {
  Engine::Ref<MainCityManager> instance;
  int32_t loadingHandle = 0;  // of the entity, until it is ready
};

StoryCityState& StoryCity() {
  return Engine::FreshState<StoryCityState>();
}

// Turns a missing part into an error that names it, so a changed scene fails during set-up and not
// at a later tap.
template <class T>
T& CityScenePart(T* part, std::string_view what) {
  if (!part) throw Engine::NullReference("The city scene has no " + std::string(what) + ".");
  return *part;
}

Node& CitySceneNode(Node& parent, std::string_view path) {
  return CityScenePart(parent.Find(path), path);
}

// Null for a null node or one with too few ancestors, so OnClick needs a single check for both.
Node* AncestorOfTapped(Node* node, int levels) {
  while (node && levels-- > 0) node = node->Parent();
  return node;
}

void PlayCitySound(int32_t id) {
  if (auto* sounds = MavoGame::SoundMgr::Instance()) sounds->PlaySound(id);
}

MavoGame::MaskMgr& CityMask() {
  return *MavoGame::MaskMgr::CreateInstance(false);
}

}  // namespace

void MainCityManager::Init() {
  MavoGame::EntityMgr& entities = MavoGame::EntityMgr::Required();
  // The handle covers the time between the request and onReady, when there is no instance yet;
  // without it a second call would load the city twice.
  if (Instance() || entities.Find(StoryCity().loadingHandle)) return;

  const auto description = std::make_shared<MavoGame::EntityBaseInfo>();
  description->m_resID = kResourceId;
  description->m_ilayer = MavoGame::eEL_Static;
  const auto onReady = [](const std::shared_ptr<MavoGame::NewEntity>& entity) {
    const Node* root = entity->GetObject();
    // Assigning the whole state also sets loadingHandle back to 0. It has to come before Hide,
    // which looks the instance up. A Show made before this point is not remembered, so the city
    // stays hidden until the next one.
    StoryCity() = {root ? root->Get<MainCityManager>() : nullptr};
    Hide(false);
  };
  StoryCity().loadingHandle = entities.CreateEntity(MavoGame::eEntityType::eNone, description, onReady);
}

MainCityManager* MainCityManager::Instance() {
  return StoryCity().instance;
}

void MainCityManager::Show(bool pauseGame) {
  if (!Instance()) return;
  Node& root = Instance()->GetNode();
  root.SetActive(true);
  for (Engine::Camera* camera : root.GetAllBelow<Engine::Camera>(true)) {
    camera->depth = kCityCameraDepth;
    URPBaseCamera::AddOverlayCamera(*camera);
  }
  CityMask().ShowFadeOutEffect(nullptr, kCityMaskSeconds);
  if (pauseGame) MavoGame::GameServerManager::Instance()->PauseOrResume(true);
}

void MainCityManager::Hide(bool resumeGame) {
  if (!Instance()) return;
  Node& root = Instance()->GetNode();
  root.SetActive(false);
  for (Engine::Camera* camera : root.GetAllBelow<Engine::Camera>(true)) URPBaseCamera::RemoveOverlayCamera(camera);
  if (resumeGame) MavoGame::GameServerManager::Instance()->PauseOrResume(false);
}

void MainCityManager::OnCreated() {
  // The order counts: the buildings are looked up below _mainCityRoot, and PlaceGuide needs both
  // the marker and the filled list.
  _mainCityRoot = &CitySceneNode(GetNode(), "position_root");
  _weakGuideTrans = &CitySceneNode(*_mainCityRoot, "WeakGuide");
  SetUpCamera();
  SetUpBuildings();
  PlaceGuide();
}

void MainCityManager::OnFrame() {
  if (m_steering) m_steering->SpringBack();
}

void MainCityManager::SetUpCamera() {
  SceneCamera& input = CityScenePart(mainCamera->GetNode().Get<SceneCamera>(), "SceneCamera");
  const auto& backdrop = CityScenePart(bgBoxColliderTrans->Get<Engine::BoxCollider>(), "box collider on its backdrop");
  // Bounds takes the half size, so a backdrop 20 wide is passed on as 10.
  m_steering.emplace(input, *mainCamera, Engine::Bounds{backdrop.Centre(), backdrop.Size() / 2});

  input.onDragStart.Add(this, [this](Node*) { m_steering->OnDragStart(); });
  input.onDrag.Add(this, [this](Node*, Vector2) { m_steering->OnDrag(); });
  input.onDragEnd.Add(this, [this](Node*) { m_steering->OnDragEnd(); });
  input.onScaleStart.Add(this, [this](Node*, Vector2 point) { m_steering->OnScaleStart(point); });
  input.onScale.Add(this, [this](Node*, float pixels) { m_steering->Zoom(pixels); });
  input.onScroll.Add(this,
                     [this](Node*, float notches) { m_steering->Zoom(notches * City::CameraRules::kPixelsPerNotch); });
  input.onClick.Add(this, &MainCityManager::OnClick);
}

void MainCityManager::SetUpBuildings() {
  const Node& buildings = CitySceneNode(*_mainCityRoot, "Buildings");
  for (const int index : {1, 2}) {  // the first one is the player's already
    Node& root = *buildings.Child(index);
    auto& sprite = CityScenePart(root.GetBelow<Engine::SpriteRenderer>(true), "sprite of a building");
    sprite.colour = {0.5f, 0.5f, 0.5f, 1};
    // Appends, so it must run just once. FindBuildingByTrans hands out pointers into this list,
    // which would dangle if it grew later.
    _toBuyBuildingList.push_back({&root, &CitySceneNode(root, "operateRoot/bubbleRoot"),
                                  &CitySceneNode(root, "operateRoot/BuildingCollider"), &sprite});
  }
}

// Goes by the order of the list, not of the taps: if the second building is bought first, the
// guide stays at the first. Null means that all are bought.
const MainCityManager::Building* MainCityManager::FindFirstUnBoughtBuilding() const {
  const auto found = std::ranges::find(_toBuyBuildingList, false, &Building::hasBought);
  return found == _toBuyBuildingList.end() ? nullptr : &*found;
}

MainCityManager::Building* MainCityManager::FindBuildingByTrans(const Node* root) {
  for (Building& building : _toBuyBuildingList) {
    if (root && building.trans.Get() == root) return &building;
  }
  return nullptr;
}

void MainCityManager::PlaceGuide() {
  const Building* next = FindFirstUnBoughtBuilding();
  if (!next) return _weakGuideTrans->SetActive(false);
  // First onto the bubble in world space, then 150 up in the marker's local space; the other way
  // round the offset would be overwritten.
  _weakGuideTrans->SetPosition(next->bubble->Position());
  _weakGuideTrans->SetLocalPosition(_weakGuideTrans->LocalPosition() + kAboveBubble);
}

void MainCityManager::OnClick(Node* node) {
  // Two levels above BuildingCollider, past operateRoot, is the building's root.
  const Node* grandparent = AncestorOfTapped(node, 2);
  if (!grandparent) return;
  if (node->Name() == "BuildingCollider") {
    Buy(grandparent, node->Position());
  } else if (node->Name() == "bubble") {
    // A bubble lies deeper: its grandparent is bubbleRoot, above which the effect appears, and the
    // building's root is four levels up.
    Buy(AncestorOfTapped(node, 4), grandparent->ToWorld(kAboveBubble));
  }
}

void MainCityManager::Buy(const Node* root, Vector3 effectPoint) {
  // Sounds before the checks, so a building that is already bought still answers a tap.
  PlayCitySound(kBuildingTapSound);
  Building* building = FindBuildingByTrans(root);
  if (!building || building->hasBought) return;
  building->sprite->colour = Engine::Colour::White;
  Engine::Tweens::ScaleTo(building->bubble, {}, 0.25f)->SetEase(Engine::Ease::Linear);
  // Must be set before PlaceGuide and IsAllBuildingBought below, which both look for a building
  // without it. It also keeps a second tap from buying again.
  building->hasBought = true;

  StartRoutine(PlayEffect(clickBuildingEffect, effectPoint, 0, 0.5f));
  StartRoutine(PlayEffect(buyBuildingEffect, building->collider->Position(), kBoughtEffectDelay, 2));
  StartRoutine(Delay([] { PlayCitySound(kBuildingBoughtSound); }, kBoughtEffectDelay));
  using MavoGame::Stat;
  // Counts purchases, not taps, so whichever building is bought first is tracked as
  // BUY_BUILDING_1.
  Stat::TrackFacebookEvent(++_clickCount == 1 ? Stat::BUY_BUILDING_1 : Stat::BUY_BUILDING_2);

  PlaceGuide();
  // The fade starts 1 s after the last purchase, half a second after its second effect and sound.
  if (IsAllBuildingBought()) StartRoutine(Delay({this, &MainCityManager::Leave}, 1));
}

void MainCityManager::Leave() {
  // Runs once the mask covers the screen, so the player doesn't see the city vanish. Hide(false)
  // doesn't resume a game that Show has paused.
  const auto whenBlack = [] {
    Hide(false);
    if (auto* timelines = MavoGame::TimelineManager::Instance()) timelines->ContinueTimeline();
    CityMask().ShowFadeOutEffect(nullptr, kCityMaskSeconds);
  };
  CityMask().ShowFadeInEffect(whenBlack, kCityMaskSeconds);
}

// The parameters are taken by value because the routine outlives the call that starts it; a
// reference could dangle after the wait.
Engine::Routine MainCityManager::PlayEffect(Engine::Ref<Engine::Template> effect, Vector3 position, float delay,
                                            float life) {
  co_await Engine::Seconds(delay);
  // Checked after the wait, since the template may be unset or gone by then.
  if (!effect) co_return;
  Node* copy = Engine::Instantiate(*effect, _mainCityRoot);
  copy->SetPosition(position);
  SetLayer(copy, _mainCityRoot->Layer());
  Engine::Destroy(copy, life);
}

Engine::Routine MainCityManager::Delay(Engine::Callback<void()> action, float delay) {
  co_await Engine::Seconds(delay);
  action();
}
