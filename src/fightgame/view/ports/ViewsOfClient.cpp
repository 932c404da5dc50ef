/*
 * Carries the fight client's requests to the view side's managers, panels and camera. Requests
 * through PanelManager, FightCamera or GUIMgr::Prepare need no earlier setup by the caller. Those
 * for a registered module, a found panel or the current scene do nothing, or return a neutral
 * value, while their target is missing. LoadScene and ReleaseScene share the one slot
 * CViewScene::OfStage, which holds the stage's current scene.
 */
#include "fightgame/view/ports/ViewsOfClient.h"

#include <utility>

#include "engine/render/Camera.h"
#include "engine/values/Numbers.h"
#include "fightgame/sim/stage/StageHost.h"
#include "fightgame/view/camera/CameraMgr.h"
#include "fightgame/view/field/BattleFieldMgr.h"
#include "fightgame/view/hud/controls/BattleControlModule.h"
#include "fightgame/view/hud/controls/UIPanelBattleControl.h"
#include "fightgame/view/hud/heads/HeadModule.h"
#include "fightgame/view/panels/GUIMgr.h"
#include "fightgame/view/panels/LayoutMgr.h"
#include "fightgame/view/screens/EntryScreens.h"
#include "fightgame/view/screens/LoadingScreens.h"
#include "fightgame/view/views/CViewObjectMgr.h"
#include "fightgame/view/views/CViewScene.h"
#include "fightgame/view/views/CViewSkillBase.h"
#include "fightgame/view/widgets/UIEventListener.h"

namespace MavoGame {
namespace {

// The client may ask before its loading has made the managers.
LayoutMgr& PanelManager() {
  return *LayoutMgr::CreateInstance(false);
}

CameraMgr& FightCamera() {
  // The flag is the same autoUpdate that CreateManager passes on: set for the camera, not for the
  // panels.
  return *CameraMgr::CreateInstance(true);
}

// Adding and removing must name the same overlay type, so both take it from here.
constexpr auto kCutsceneCameras = static_cast<int32_t>(OverlayCameraType::Timeline);

}  // namespace

// The names are compared exactly, so "battlefield" does not match "BattleField". An unknown name
// gives null, which the caller must expect.
BaseSingleton* ViewsOfClient::CreateManager(std::string_view name, bool autoUpdate) {
  if (name == "layout") return LayoutMgr::CreateInstance(autoUpdate);
  if (name == "mtManager") return CViewObjectMgr::CreateInstance(autoUpdate);
  if (name == "camera") return CameraMgr::CreateInstance(autoUpdate);
  if (name == "BattleField") return BattleFieldMgr::CreateInstance(autoUpdate);
  return nullptr;
}

void ViewsOfClient::LoadScene(const SceneRequest& request, Engine::Callback<void()> loaded) {
  // The earlier scene must go while OfStage still refers to it; after the assignment below it
  // could no longer be reached there.
  ReleaseScene();
  // The new scene is in the slot before its Create runs, so code called from there already finds
  // it. The local pointer keeps it alive if such code empties the slot.
  const std::shared_ptr<CViewScene> scene = CViewScene::OfStage() = CViewObjectMgr::Required().Create<CViewScene>();
  // An empty list is passed on as no value at all: {} becomes nullopt, while {7, 9} stays a list
  // of two.
  const auto monsters = request.monsterIds.empty() ? std::nullopt : std::optional(request.monsterIds);
  scene->Create(request.sceneId, std::move(loaded), request.heroIds, monsters);
}

// At once: in the next pass it would unload the scene of a stage that has started meanwhile.
void ViewsOfClient::ReleaseScene() {
  // The slot is emptied first, so a second call, even one made from the steps below, returns at
  // the check and the scene is destroyed once.
  const std::shared_ptr<CViewScene> scene = std::exchange(CViewScene::OfStage(), nullptr);
  if (!scene) return;
  // Skill views, the caption and the shooting camera are dealt with while the scene object is
  // still there; its Destroy comes last.
  CViewSkillBase::FinishAll();
  GUIMgr::Prepare().HideCaption();
  // A hero who goes in the middle of his shooting never says that it is over.
  if (std::exchange(BattleControlModule::isPressShooting, false)) FightCamera().PlayExitShoot(true);
  scene->Destroy();
}

void ViewsOfClient::SetBgm(bool play) {
  if (const std::shared_ptr<CViewScene> scene = CViewScene::OfStage()) scene->SetBgm(play);
}

void ViewsOfClient::SwitchCamera(bool isSLG) {
  FightCamera().SwitchCamera(isSLG);
}

void ViewsOfClient::SetAudioListenerEnable(bool enable) {
  FightCamera().SetAudioListenerEnable(enable);
}

void ViewsOfClient::AddOverlayCameras(std::span<Engine::Camera* const> cameras) {
  FightCamera().AddOverlayCamera(kCutsceneCameras, {cameras.begin(), cameras.end()});
}

void ViewsOfClient::RemoveOverlayCameras(std::span<Engine::Camera* const> cameras) {
  FightCamera().RemoveOverlayCamera(kCutsceneCameras, {cameras.begin(), cameras.end()});
}

void ViewsOfClient::OnLoadFristUI(Engine::Callback<void(int32_t, int32_t)> loaded) {
  PanelManager().OnLoadFristUI(std::move(loaded));
}

void ViewsOfClient::OnStartGame() {
  PanelManager().OnStartGame();
}

void ViewsOfClient::OnReload() {
  PanelManager().OnReload();
}

void ViewsOfClient::OpenPanel(int32_t index) {
  // The client knows panels as plain numbers. The cast checks nothing, so the caller must pass a
  // value of LogicModuleIndex.
  PanelManager().OpenPanel(static_cast<LogicModuleIndex>(index));
}

void ViewsOfClient::ClosePanel(int32_t index) {
  PanelManager().ClosePanel(static_cast<LogicModuleIndex>(index));
}

void ViewsOfClient::SetHeadPanelActive(bool active) {
  if (HeadModule* heads = HeadModule::Registered()) heads->SetPanelActive(active);
}

void ViewsOfClient::SetSilderProcess(float process) {
  if (const auto loading = LayoutMgr::Find<LoadingMoudle>(eLM_PanelLoading)) loading->SetSilderProcess(0, process);
}

void ViewsOfClient::SetRoomId(int32_t roomId) {
  if (const auto room = LayoutMgr::Find<RoomModule>(eLM_PanelRoom)) room->SetRoomId(Engine::ToText(roomId));
}

void ViewsOfClient::ShowResult() {
  PanelManager().OpenPanel(eLM_PanelResult);
}

void ViewsOfClient::ReplaceFont(Engine::Node& node) {
  LayoutMgr::ReplaceFont(&node);
}

bool ViewsOfClient::IsAutoPlay() {
  // Without a control screen the fight counts as not automatic.
  const UIPanelBattleControl* controls = BattleControlModule::RegisteredScreen();
  return controls && controls->isAutoPlay;
}

Engine::Vector3 ViewsOfClient::GetSkillWorldPos(int32_t heroType) {
  const UIPanelBattleControl* controls = BattleControlModule::RegisteredScreen();
  // The default vector is the only sign that there is no control screen, so the caller cannot tell
  // it from a real position of the same value.
  return controls ? controls->GetSkillWorldPos(heroType) : Engine::Vector3();
}

void ViewsOfClient::OnShowForceGuide() {
  if (UIPanelBattleControl* controls = BattleControlModule::RegisteredScreen()) controls->OnShowForceGuide();
}

void ViewsOfClient::UseSkillByHero(int32_t heroType) {
  if (UIPanelBattleControl* controls = BattleControlModule::RegisteredScreen()) controls->UseSkillByHero(heroType);
}

Engine::Node* ViewsOfClient::PanelRoot() {
  // Prepare runs before the root is read, as in Widget::GetRoot; reading m_PanelRoot directly
  // would skip that step.
  return GUIMgr::Prepare().m_PanelRoot;
}

Engine::Node* ViewsOfClient::TimelineRoot() {
  return GUIMgr::Prepare().m_TimelineRoot;
}

Engine::Vector2 ViewsOfClient::GetUIPosByWorldPos(Engine::Vector3 position, Engine::Camera& camera) {
  return GUIMgr::Prepare().GetUIPosByWorldPos(position, camera);
}

void ViewsOfClient::SetClickListener(Engine::Node& node, Engine::Callback<void()> onClick) {
  // The assignment replaces the listener that an earlier call set on this node. The wrapper drops
  // the node argument, which the client's callback does not take.
  UIEventListener::Get(node)->onClick = [onClick](Engine::Node*) { onClick(); };
}

Engine::Component* ViewsOfClient::CreateLoadingPanel() {
  // This screen is made by its own class and found again through OfClient, not through LayoutMgr,
  // so the two calls below need no panel manager.
  return UIPanelResInit::Create();
}

void ViewsOfClient::SetLoadingText(std::string_view text) {
  if (UIPanelResInit* screen = UIPanelResInit::OfClient()) screen->SetText(text);
}

void ViewsOfClient::SetLoadingProgress(float progress) {
  if (UIPanelResInit* screen = UIPanelResInit::OfClient()) screen->SetProgress(progress);
}

}  // namespace MavoGame
