/*
 * Carries the player's input from the battle screen to script handlers, and the state of the
 * battle back to the screen. Init loads the screen and hangs relays on it; a relay runs an On...
 * method, which may filter or convert the event before Hud::Tell hands it to the scripts. In the
 * other direction, the Refresh methods write to m_ui once Init has filled it. GetSceneId and
 * GetMasterInfo ask the scripts for values, and GetIdByShootRay turns the cross-hair's place on
 * the screen into the id of a monster.
 */
#include "fightgame/view/hud/controls/BattleControlModule.h"

#include <optional>

#include "city/scene/EntityData.h"
#include "engine/device/Screen.h"
#include "engine/physics/Rays.h"
#include "engine/render/Camera.h"
#include "fightgame/sim/creatures/CCreature.h"
#include "fightgame/view/hud/HudParts.h"
#include "fightgame/view/hud/controls/UIPanelBattleControl.h"
#include "fightgame/view/panels/GUIMgr.h"
#include "fightgame/view/panels/LayoutMgr.h"
#include "fightgame/view/views/CViewBase.h"
#include "fightgame/view/views/Placement.h"
#include "framework/config/combat/HeroTables.h"
#include "framework/runtime/FightTable.h"
#include "framework/runtime/entities/BattleEntity.h"
#include "framework/runtime/entities/EntityMgr.h"

namespace MavoGame {
namespace {

constexpr float kShootRayLength = 1000;
// The mask has one bit set, so the ray meets objects of layer 13 and passes through the others.
constexpr int32_t kShootRayLayers = 1 << 13;

// A hero's sixth skill shares the fifth slot; later ones have none.
std::optional<int32_t> SlotOfSkill(int32_t heroType, int32_t skillId) {
  const int32_t index =
      FightTable<CsvPlayerInitSkillCfg>(eAC_CsvPlayerInitSkillCfg)->GetPlayeSkillIndexBySkillId(heroType, skillId);
  // A negative index or one above 5 gives no slot, and the callers then drop the update. Index 3
  // gives slot 3; index 5 gives slot 4, which index 4 also uses.
  if (index < 0 || index > 5) return std::nullopt;
  return index == 5 ? 4 : index;
}

}  // namespace

BattleControlModule* BattleControlModule::Registered() {
  return LayoutMgr::Find<BattleControlModule>(eLM_PanelJoyStick).get();
}

UIPanelBattleControl* BattleControlModule::RegisteredScreen() {
  const BattleControlModule* module = Registered();
  return module ? module->m_ui.Get() : nullptr;
}

// The screen may outlive the module, so the relay touches `this` only after locking a weak
// pointer. The lock also keeps the module alive during the call, in case a handler replaces it.
// This needs a module owned by a shared_ptr, as CreateLogicModule makes it, so it cannot work in
// the constructor.
template <class... Args>
Engine::Callback<void(Args...)> BattleControlModule::Relay(void (BattleControlModule::*method)(Args...)) {
  return [this, method, module = weak_from_this()](Args... args) {
    if (const auto alive = module.lock()) (this->*method)(args...);
  };
}

void BattleControlModule::Init() {
  using Module = BattleControlModule;
  using Screen = BattleControls;
  static constexpr std::pair<void (Screen::*)(const Screen::DragCallback&),
                             void (Module::*)(eDragEvent, Engine::Vector2)>
      kRelays[] = {{&Screen::SetDragCameraEvent, &Module::OnDragCamera},
                   {&Screen::SetClickBtnShootEvent, &Module::OnClickShoot},
                   {&Screen::SetClickBtnOperationEvent, &Module::OnClickOperation},
                   {&Screen::SetClickBtnBagEvent, &Module::OnClickBag},
                   {&Screen::SetClickBtnMoveModeEvent, &Module::OnClickMoveMode},
                   {&Screen::SetClickBtnPocketEvent, &Module::OnClickPocket},
                   {&Screen::SetShootCollectBtnEvent, &Module::OnClickShootCollectBtn}};
  m_ui = GetUI<UIPanelBattleControl>();
  m_ui->SetMoveJoyStickEvent(Relay(&Module::OnMoveStick));
  // The stick gets the handler itself and not a relay to OnShootEvent, so a handler that the
  // scripts set after Init does not reach it.
  m_ui->SetShootJoyStickEvent(OnShootEventHandler);
  for (const auto& [install, relay] : kRelays) (*m_ui.*install)(Relay(relay));
  m_listeners.Add(FG_GameEvent::PlayTimeline, {this, &Module::OnTimelineStarts});
}

void BattleControlModule::UnInit() {
  Widget::UnInit();
  Hud::Tell(UnInitHandler);
}

void BattleControlModule::SetVisible(bool toShow) {
  const auto self = weak_from_this().lock();  // a handler may register another module in its place
  Widget::SetVisible(toShow);
  Hud::Tell(SetVisibleHandler);
}

void BattleControlModule::UpdateUI(float /*fTime*/, float /*fDTime*/) {
  // In auto play the calls per frame stop; ShowOperationUI sets that flag.
  if (IsShow() && m_ui && !m_ui->isAutoPlay) UpdateMasterBattle(false);
}

void BattleControlModule::UpdateSkill() {
  Hud::Tell(UpdateSkillHandler);
}

void BattleControlModule::UpdateMasterBattle(bool flag) {
  Hud::Tell(UpdateMasterBattleHandler, flag);
}

void BattleControlModule::ChangeMaster(const CCreature& master) {
  const auto view = std::dynamic_pointer_cast<CViewBase>(master.GetMtBase());
  // A creature without a fitting view clears the entity, so the former hero's does not linger.
  // This comes before InitData, because the handler told there may read it.
  m_battleEnt = view ? std::dynamic_pointer_cast<BattleEntity>(view->GetEnt(0)) : nullptr;
  InitData();
}

void BattleControlModule::OnMoveEvent(eJoyStickEvent jsEvent, MoveJoyStick& move) {
  Hud::Tell(OnMoveEventHanlder, jsEvent, move.m_delta);
}

void BattleControlModule::OnShootEvent(eJoyStickEvent jsEvent, MoveJoyStick& move) {
  Hud::Tell(OnShootEventHandler, jsEvent, &move);
}

void BattleControlModule::OnSkillEvent(int32_t index, eJoyStickEvent jsEvent, Engine::Vector2 m_delta, bool bCancel) {
  Hud::Tell(OnSkillEventHandler, index, jsEvent, m_delta, bCancel);
}

void BattleControlModule::OnClickShoot(eDragEvent eventName, Engine::Vector2 offset) {
  Hud::Tell(OnClickShootHandler, eventName, offset);
}

void BattleControlModule::OnClickOperation(eDragEvent eventName, Engine::Vector2 offset) {
  Hud::Tell(OnClickOperationHandler, eventName, offset);
}

void BattleControlModule::OnClickShootCollectBtn(eDragEvent eventName, Engine::Vector2 offset) {
  Hud::Tell(OnClickShootCollectBtnHandler, eventName, offset);
}

void BattleControlModule::OnClickBag(eDragEvent eventName, Engine::Vector2 offset) {
  const bool isPress = eventName == eDragEvent::Down;
  // Drag events are left out: isPress is false for them, and the button would look released with
  // the finger still on it.
  if (m_ui && (isPress || eventName == eDragEvent::Up)) m_ui->SetBtnClickBagStatus(isPress);
  Hud::Tell(OnClickBagHandler, eventName, offset);
}

void BattleControlModule::OnClickMoveMode(eDragEvent eventName, Engine::Vector2) {
  // Acts on the release alone, so one touch switches the mode once.
  if (eventName == eDragEvent::Up) Hud::Tell(OnClickMoveModeHandler);
}

void BattleControlModule::OnClickPocket(eDragEvent eventName, Engine::Vector2) {
  if (eventName == eDragEvent::Up) Hud::Tell(OnClickPocketHandler);
}

void BattleControlModule::OnDragCamera(eDragEvent eventName, Engine::Vector2 offset) {
  if (eventName != eDragEvent::Drag || isPressShooting) return;
  // In screen heights, a swipe counts the same at different resolutions: 108 of 1080 and 72 of 720
  // are both 0.1. A height of zero gives an infinite or undefined result, which the next line
  // drops.
  const Engine::Vector2 inScreenHeights = offset / GUIMgr::m_screenHeight;
  if (IsFinite(inScreenHeights)) Hud::Tell(OnDragCameraHandler, inScreenHeights);
}

void BattleControlModule::OnEventStopOperation(const Engine::Value&) {
  // The scripts get the same Up event as from a finger, with a zero offset, even when nobody was
  // pressing.
  OnClickShoot(eDragEvent::Up, {});
}

// A module that has been replaced is unloaded, but may wait long for the scripts' collector.
void BattleControlModule::OnTimelineStarts(const Engine::Value& obj) {
  if (m_ui) OnEventStopOperation(obj);
}

void BattleControlModule::UpdateSkillCd(int32_t occ, int32_t skillId, float cd) {
  if (const auto slot = SlotOfSkill(occ, skillId); slot && m_ui) m_ui->SetCD(*slot, cd);
}

void BattleControlModule::UpdateSkillIcon(int32_t occ, int32_t skillId, int32_t resid) {
  if (const auto slot = SlotOfSkill(occ, skillId); slot && m_ui) m_ui->SetIcon(*slot, resid, false);
}

void BattleControlModule::SetSlience(int32_t index, bool bTrue) {
  if (m_ui) m_ui->SetSilence(index, bTrue);
}

void BattleControlModule::RefreshPlayerHP(const CCreature* player) {
  if (player) RefreshPlayerHP(player->GetUid(), player->GetHP(), player->GetMaxHP());
}

void BattleControlModule::RefreshPlayerHP(int64_t playerId, int32_t curHP, int32_t maxHP) {
  if (m_ui) m_ui->SetIconHP(playerId, curHP, maxHP);
}

void BattleControlModule::RefreshPlayerEnergy(const CCreature* player) {
  if (player) RefreshPlayerEnergy(player->GetUid(), player->GetEnergy(), player->GetEnergyMax());
}

void BattleControlModule::RefreshPlayerEnergy(int64_t playerId, int32_t curEnergy, int32_t maxEnergy) {
  if (m_ui) m_ui->SetEnergyNum(playerId, curEnergy, maxEnergy);
}

void BattleControlModule::RefreshBulletNum(const CCreature* player) {
  if (player) RefreshBulletNum(player->GetBulletNum(), player->GetBulletMax());
}

void BattleControlModule::RefreshBulletNum(int32_t curBulletNum, int32_t maxBulletNum) {
  if (m_ui) m_ui->SetBulletNum(curBulletNum, maxBulletNum);
}

void BattleControlModule::OnMipMapInfo(int32_t eventType, int32_t objectType, int64_t uid, Engine::Vector2 curPos) {
  if (m_ui) m_ui->OnMiniMapInfoNew(eventType, objectType, uid, curPos);
}

int32_t BattleControlModule::GetSceneId() const {
  // A failing handler and a missing one both give -1, so callers need one test.
  return GetSceneIdHandler ? Engine::Guarded(-1, GetSceneIdHandler) : -1;
}

void BattleControlModule::GetMasterInfo(Engine::Vector2& pos, Engine::Vector2& rot) const {
  if (!GetMasterInfoHandler) return;
  // The caller's own values are the fallback, so a failing handler leaves both vectors as they
  // were, just as a missing one does.
  const Engine::Vector4 info = Engine::Guarded(Engine::Vector4{pos.x, pos.y, rot.x, rot.y}, GetMasterInfoHandler);
  pos = {info.x, info.y};
  rot = {info.z, info.w};
}

int64_t BattleControlModule::GetIdByShootRay() const {
  const Engine::Camera* camera = Engine::Camera::Main();
  if (!m_ui || !camera || !EntityMgr::Instance()) return -1;
  const Engine::Vector3 aim = m_ui->GetCrossHairScreenPos();
  const Engine::Screen& screen = Engine::Screen::current;
  // The aim is counted from the centre of the screen, but the ray needs pixels from the corner. At
  // 1920 by 1080, an aim of (100, -40) becomes pixel (1060, 500).
  const Engine::Vector3 pixel(aim.x + static_cast<float>(screen.width / 2),
                              aim.y + static_cast<float>(screen.height / 2));
  const Engine::RayHit hit = Engine::Rays::Nearest(camera->ScreenRay(pixel), kShootRayLength, kShootRayLayers);
  // The nearest hit decides: if something else on that layer stands in front of a monster, the
  // result is -1.
  const EntityData* data = hit && hit.node->Tag() == "Fight_Monster" ? FindEntityDataFromParent(*hit.node) : nullptr;
  return data ? EntityMgr::Instance()->GetObjIdByEntityId(data->Hid) : -1;
}

EntityData* BattleControlModule::FindEntityDataFromParent(Engine::Node& trans) const {
  // The ray may strike a node below the one that carries the data, so the search goes up the
  // parents.
  return trans.GetAbove<EntityData>(true);
}

}  // namespace MavoGame
