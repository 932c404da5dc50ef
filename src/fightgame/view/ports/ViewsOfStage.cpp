/*
 * Turns a stage's requests into views, effects, sounds, panel updates and camera moves. The
 * managers of views, effects, sounds and the camera are taken with Required, so they must exist
 * while a stage uses this class; the control and tip modules are optional and checked at each
 * call. The stage knows an effect only by its integer handle, which is resolved again each time,
 * so no node is kept here between calls.
 */
#include "fightgame/view/ports/ViewsOfStage.h"

#include <utility>

#include "fightgame/sim/creatures/CPlayer.h"
#include "fightgame/view/camera/CameraMgr.h"
#include "fightgame/view/hud/controls/BattleControlModule.h"
#include "fightgame/view/hud/controls/UIPanelBattleControl.h"
#include "fightgame/view/hud/tips/RotateTipModule.h"
#include "fightgame/view/hud/tips/UIPanelRotateTip.h"
#include "fightgame/view/panels/GUIMgr.h"
#include "fightgame/view/views/CViewCreature.h"
#include "fightgame/view/views/CViewObjectMgr.h"
#include "fightgame/view/views/CViewScene.h"
#include "fightgame/view/views/CViewSkillBase.h"
#include "framework/config/show/PresentationTables.h"
#include "framework/runtime/entities/CEffectMgr.h"
#include "framework/runtime/entities/SoundMgr.h"

namespace MavoGame {
namespace {

Engine::Node* LoadedEffectNode(int32_t handle) {
  // The effect may be gone, or may have no object yet. Both give null, and the callers then leave
  // it alone.
  const NewEntity* effect = EntityMgr::Required().Find(handle);
  return effect ? effect->GetObject() : nullptr;
}

}  // namespace

// ---- Views ----

std::shared_ptr<ThingView> ViewsOfStage::CreateCreatureView(const MtCreatureInfo& info, bool isLocalHero,
                                                            Engine::Callback<void()> onLoaded) {
  const auto view = CViewObjectMgr::Required().Create<CViewCreature>();
  // Set before Create, so the view already knows whether it is the local hero when its loading
  // begins.
  view->SetMaster(isLocalHero);
  // The view gets its own copy of the info, so the caller's object may change or end while the
  // view loads.
  view->Create(std::make_shared<MtCreatureInfo>(info), std::move(onLoaded));
  return view;
}

std::shared_ptr<ThingView> ViewsOfStage::CreateSkillView(eSkillShowType showType) {
  CViewObjectMgr& views = CViewObjectMgr::Required();
  switch (showType) {
    case eSkillShowType::SingleBullet:
      return views.Create<CViewSkillSingleBullet>();
    case eSkillShowType::MultiBullet:
      return views.Create<CViewSkillMultiBullet>();
    case eSkillShowType::Area:
      return views.Create<CViewSkillAoe>();
    case eSkillShowType::Curve:
      return views.Create<CViewSkillCurve>();
    default:
      // A show type without a case of its own gets the base view, not null.
      return views.Create<CViewSkillBase>();
  }
}

void ViewsOfStage::OnLocalHeroShown(const CPlayer& hero) {
  // Null when the hero has no view, or one of another class. The camera and the controls are then
  // both given null.
  const auto view = std::dynamic_pointer_cast<CViewCreature>(hero.GetMtBase());
  CameraMgr::Required().InitCamera(view);
  if (BattleControlModule* controls = BattleControlModule::Registered()) {
    // The hero is set before the controls are shown, so code run by the show already has him.
    controls->SetMaster(view ? view->GetEnt() : nullptr);
    controls->SetVisible(true);
  }
}

// ---- Effects and sounds ----

int32_t ViewsOfStage::CreateEffect(const EffectRequest& request) {
  EntityCallback loaded;
  // The stage wants only the handle, so the wrapper passes on the entity's m_hid. Without a
  // callback in the request, `loaded` stays empty instead of wrapping an empty one.
  if (request.onLoaded) loaded = [tell = request.onLoaded](std::shared_ptr<NewEntity> effect) { tell(effect->m_hid); };
  return CEffectMgr::Required().Create(request.effectId, request.pos, request.rotation, request.lifeTime, request.scale,
                                       std::move(loaded));
}

void ViewsOfStage::DestroyEffect(int32_t handle) {
  CEffectMgr::Required().Destroy(handle);
}

void ViewsOfStage::AimEffect(int32_t handle, Engine::Vector3 pos, Engine::Vector3 forward) {
  Engine::Node* node = LoadedEffectNode(handle);
  if (!node) return;
  node->SetPosition(pos);
  // When IsDirection refuses the vector, the effect still moves but keeps its facing.
  if (IsDirection(forward)) node->SetForward(forward);
}

void ViewsOfStage::ShapeEffect(int32_t handle, Engine::Vector3 localScale, Engine::Vector3 localAngles) {
  Engine::Node* node = LoadedEffectNode(handle);
  if (!node) return;
  node->SetLocalScale(localScale);
  node->SetLocalEuler(localAngles);
}

void ViewsOfStage::PlaySound(int32_t soundId, std::optional<Engine::Vector3> pos) {
  // A missing position becomes the default vector. The handle is needed to enter the sound with
  // the stage's scene; 0 counts as no sound and is not entered.
  const int32_t handle = SoundMgr::Required().PlaySound(soundId, pos.value_or(Engine::Vector3()), nullptr);
  // Sounds of the scene and loops never remove themselves.
  if (handle != 0 && CViewScene::OfStage()) CViewScene::OfStage()->AddEnt(handle);
}

void ViewsOfStage::RemoveSound(int32_t handle) {
  SoundMgr::Required().Remove(handle);
}

// ---- The battle controls ----

void ViewsOfStage::RefreshPlayerHP(const CPlayer& hero) {
  // There is no IsMaster test as in RefreshBulletNum: the news is passed on for whichever hero is
  // given.
  if (auto* controls = BattleControlModule::Registered()) controls->RefreshPlayerHP(&hero);
}

void ViewsOfStage::RefreshPlayerEnergy(const CPlayer& hero) {
  if (auto* controls = BattleControlModule::Registered()) controls->RefreshPlayerEnergy(&hero);
}

void ViewsOfStage::RefreshBulletNum(const CPlayer& hero) {
  // The counter stands on the local hero's shoot button.
  auto* controls = BattleControlModule::Registered();
  if (controls && hero.IsMaster()) controls->RefreshBulletNum(&hero);
}

void ViewsOfStage::UpdateSkillCd(int32_t heroId, int32_t cdId, float seconds) {
  if (auto* controls = BattleControlModule::Registered()) controls->UpdateSkillCd(heroId, cdId, seconds);
}

void ViewsOfStage::SetFirstJoyStick() {
  if (auto* controls = BattleControlModule::Registered()) controls->m_isFirstJoyStick = true;
}

void ViewsOfStage::SetCrossHairPos(const CCreature* target) {
  // Speaks to the screen, not to the module, so a registered module alone is not enough.
  if (auto* screen = BattleControlModule::RegisteredScreen()) screen->SetCrossHairPos(target);
}

void ViewsOfStage::SetPressShooting(bool isPressed) {
  // The flag is a static of the module, so it is kept even when no module is registered.
  // IsInCombat reads it, and ViewsOfClient::ReleaseScene clears it and, if it was set, plays the
  // camera's exit.
  BattleControlModule::isPressShooting = isPressed;
}

void ViewsOfStage::SetShootCollectBtnActive(bool active) {
  if (auto* screen = BattleControlModule::RegisteredScreen()) screen->SetShootCollectBtnActive(active);
}

void ViewsOfStage::UpdateMasterBattle(bool isAi) {
  if (auto* controls = BattleControlModule::Registered()) controls->UpdateMasterBattle(isAi);
}

bool ViewsOfStage::IsInCombat() {
  // Combat is judged by the shoot press alone; hits, targets and living enemies play no part.
  return BattleControlModule::isPressShooting;
}

// ---- Tips and captions ----

void ViewsOfStage::ShowWarning(bool toShow) {
  if (auto* tips = RotateTipModule::Registered()) tips->ShowWarning(toShow);
}

void ViewsOfStage::ShowEnemyWarning(bool clickToHide) {
  if (auto* tips = RotateTipModule::Registered()) tips->ShowEnemyWarning(clickToHide);
}

void ViewsOfStage::ShowBossWarning(bool stopGame) {
  if (auto* tips = RotateTipModule::Registered()) tips->ShowBossWarning(stopGame);
}

void ViewsOfStage::OnClickBossWarning() {
  // The module can be registered while its panel is not loaded, and m_ui is null then, so both are
  // checked.
  if (auto* tips = RotateTipModule::Registered(); tips && tips->m_ui) tips->m_ui->OnClickBossWarning();
}

void ViewsOfStage::ShowCaption(std::string_view text, int32_t milliseconds) {
  // Captions belong to GUIMgr and need no module. ViewsOfClient::ReleaseScene hides them, even
  // before their milliseconds are over.
  GUIMgr::Prepare().ShowCaption(text, milliseconds);
}

// ---- The camera ----

void ViewsOfStage::PlayEnterShoot(bool atOnce) {
  // The camera calls of a stage have no null case, unlike ViewsOfFramework::ShakeCamera, which may
  // come when there is no camera manager.
  CameraMgr::Required().PlayEnterShoot(atOnce);
}

void ViewsOfStage::PlayExitShoot(bool atOnce) {
  CameraMgr::Required().PlayExitShoot(atOnce);
}

void ViewsOfStage::SetPerspective(bool isOn) {
  CameraMgr::Required().SetPerspective(isOn);
}

}  // namespace MavoGame
