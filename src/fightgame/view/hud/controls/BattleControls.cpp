// The set-up and the modes of the controls. The looks of their buttons are in BattleButtons.cpp.

#include "fightgame/view/hud/controls/BattleControls.h"

#include <utility>

#include "core/device/DeviceManager.h"
#include "core/scene/TemplateParts.h"
#include "engine/canvas/Canvas.h"
#include "engine/controls/Button.h"
#include "engine/controls/Slider.h"
#include "engine/controls/Toggle.h"
#include "engine/device/Guarded.h"
#include "engine/motion/Tweens.h"
#include "engine/render/Camera.h"
#include "engine/text/Text.h"
#include "fightgame/client/entry/Client.h"
#include "fightgame/client/entry/StageStatics.h"
#include "fightgame/sim/ai/CAiMasterPlayer.h"
#include "fightgame/sim/stage/FightStage.h"
#include "fightgame/view/camera/CameraMgr.h"
#include "fightgame/view/hud/HudParts.h"
#include "fightgame/view/hud/controls/BattleControlModule.h"
#include "fightgame/view/panels/GUIMgr.h"
#include "fightgame/view/panels/LayoutMgr.h"
#include "fightgame/view/views/Placement.h"
#include "framework/runtime/bridge/FGLua.h"
#include "framework/runtime/bridge/UtilFGNotifyLua.h"

namespace MavoGame {
namespace {

bool IsFreeAimOn() {
  // Without a client, aiming counts as free, so ShowAimMode shows the cross-hair and the shooting
  // stick.
  return !Client::Inst() || Client::Inst()->m_FreeMode;
}

std::string_view DeviceLevelCaption() {
  if (DeviceManager::IsHighLevel()) return "高端机";
  return DeviceManager::IsMediumLevel() ? "中端机" : "低端机";
}

// Puts a node of the UI where the scene camera shows an object.
void PlaceOverObject(Engine::Node* part, const Engine::Node* object, Engine::Vector3 offset) {
  const CameraMgr* cameras = CameraMgr::Instance();
  if (!part || !object || !cameras || !cameras->GetSceneCamera()) return;
  const Engine::Vector3 onScreen = cameras->GetSceneCamera()->WorldToScreen(object->Position());
  // A canvas without a camera has pixels as its world units.
  const Engine::Canvas* canvas = Engine::Canvas::Of(*part);
  const Engine::Camera* uiCamera = canvas ? canvas->GetCamera() : cameras->GetUICamera();
  // The offset is added after the conversion, so it is measured in the UI's units and does not
  // shrink with the object's distance.
  const Engine::Vector3 position = (uiCamera ? uiCamera->ScreenToWorld(onScreen) : onScreen) + offset;
  if (!IsFinite(position)) return;
  part->SetPosition(position);
  // The conversion brings a depth with it. Going through Vector2 sets the local z to zero and puts
  // the part back in the plane of its parent.
  part->SetLocalPosition(Engine::Vector2(part->LocalPosition()));
}

}  // namespace

void BattleControls::FindControls() {
  Engine::Ref<Engine::Text> deviceLabel;
  // The table below takes references to the four elements, so the vector must have its final size
  // before FindParts runs.
  m_CrossParts.resize(4);
  // The paths must match the template. Parts marked Optional may stay null, and code that uses
  // them has to allow for that.
  FindParts({{"panel/dynamic", m_dynamicRoot},
             {"panel/static/Interactive", m_InteractiveRoot},
             {"panel/static/Interactive/Slider", m_InteractiveSlider},
             {"panel/static/LeaveBtn", _leaveBtnGO},
             {"panel/dynamic/JoyStickMove", m_JoyStickMove},
             {"panel/dynamic/JoyStickShoot", m_JoyStickShoot},
             {"panel/dynamic/JoyStickShoot/JoyStick/BulletNum", m_BulletNum1},
             {"panel/dynamic/TouchEvent", m_DragListener},
             {"panel/dynamic/CrossHair", m_CrossHair},
             {"panel/dynamic/CrossHair/Right", m_CrossParts[0]},
             {"panel/dynamic/CrossHair/Top", m_CrossParts[1]},
             {"panel/dynamic/CrossHair/Left", m_CrossParts[2]},
             {"panel/dynamic/CrossHair/Down", m_CrossParts[3]},
             {"panel/dynamic/ShowFps", m_FpsText},
             {"panel/dynamic/ShowDeviceLevel", deviceLabel},
             {"panel/dynamic/ModeBtn", m_ModeBtn},
             {"panel/dynamic/BtnShoot", m_BtnShoot},
             {"panel/dynamic/BtnShoot/BulletNum", m_BulletNum2},
             {"panel/dynamic/BtnShootExplore", m_BtnShootExplore, ScreenPart::Optional},
             {"panel/dynamic/BtnOperation", m_BtnOperation},
             {"panel/dynamic/BtnInteractionExplore", m_BtnInteractionExplore, ScreenPart::Optional},
             {"panel/dynamic/BtnBagExplore", m_BtnBagExplore, ScreenPart::Optional},
             {"panel/dynamic/BtnMoveMode", m_BtnMoveMode},
             {"panel/dynamic/BtnMoveMode/Stand", m_BtnMoveModeStand},
             {"panel/dynamic/BtnMoveMode/Squat", m_BtnMoveModeSquat},
             {"panel/dynamic/BtnPocket", m_BtnPocket},
             {"panel/dynamic/BtnAuto", m_BtnAuto},
             {"panel/dynamic/BtnSub", mBtnSubRoot},
             {"panel/dynamic/BtnSub/ShootAndColletBtn", mBtnSubShootBtn},
             {"panel/dynamic/ToggleShadow", _toggleRealtimeShadow},
             {"panel/dynamic/ForceGuide", ForceGuideGo},
             {"panel/dynamic/ForceGuide2", ForceGuideGo2},
             {"panel/dynamic/AccelerateBtn", AccelerateBtn},
             {"panel/dynamic/AccelerateBtn/Text", AccelerateText},
             {"panel/dynamic/ChatNode", mWorkerChatTrans, ScreenPart::Optional},
             {"panel/dynamic/BlankForceGuide", BlankForceGuideGo, ScreenPart::Optional}});
  Hud::SetText(deviceLabel, DeviceLevelCaption());
}

// FindControls has to come before the other steps, which work on the parts it finds. ShowAimMode
// and ShowOperationUI both switch m_BtnShoot, so the later call decides how it starts.
void BattleControls::InitControls() {
  UsePlayer1SkilLCount = 0;
  FindControls();
  for (Node* part :
       {Hud::NodeOf(m_ModeBtn), Hud::NodeOf(m_BtnShootExplore), Hud::NodeOf(m_BtnInteractionExplore),
        Hud::NodeOf(m_BtnBagExplore), Hud::NodeOf(mBtnSubShootBtn), mWorkerChatTrans.Get(), BlankForceGuideGo.Get()}) {
    SetActiveSelf(part, false);
  }
  const std::pair<Node*, void (BattleControls::*)()> clicks[] = {
      {Hud::NodeOf(m_BtnAuto), &BattleControls::OnClickBtnAuto},
      {Hud::NodeOf(m_ModeBtn), &BattleControls::OnClickBtnMode},
      {_leaveBtnGO, &BattleControls::OnLeaveBtnClicked},
      {FindPart(BlankForceGuideGo, "Button"), &BattleControls::OnBlankForceBtnClicked}};
  for (const auto& [node, handler] : clicks) {
    BindClick(Hud::ComponentOf<Engine::Button>(node), {this, handler});
  }
  InitShadowToggle();
  ShowAimMode();
  ShowOperationUI(true);
  InitLDoEOperation();
}

void BattleControls::InitShadowToggle() {
  if (!_toggleRealtimeShadow || !Client::Inst()) return;
  // Old listeners are removed before the toggle gets its first value, so setting it flips nothing,
  // and a second run does not leave two listeners.
  _toggleRealtimeShadow->changed.Clear();
  _toggleRealtimeShadow->SetOn(Client::Inst()->OpenRealtimeShadow);
  _toggleRealtimeShadow->changed.Add(this, [this](bool) {
    // When a script has set the flag, correcting the toggle is another change, which must not flip it back.
    Client* client = Client::Inst();
    // The exchange marks a correction as running and tells whether one already was. A change
    // raised by SetOn below comes in here again and leaves at once.
    if (!client || std::exchange(m_isSettingShadowToggle, true)) return;
    // The client's flag is flipped and the toggle follows it. Suppose a script has set the flag to
    // true while the toggle is off: a click turns the toggle on, the flag becomes false, and
    // SetOn(false) brings the two together.
    client->OpenRealtimeShadow = !client->OpenRealtimeShadow;
    // Guarded lets the next line run even if a listener fails; otherwise the mark would stay set
    // and later clicks would be ignored.
    Engine::Guarded([&] { _toggleRealtimeShadow->SetOn(client->OpenRealtimeShadow); });
    m_isSettingShadowToggle = false;
  });
}

void BattleControls::SetMoveJoyStickEvent(MoveJoyStick::Handler controlEvent) {
  if (m_JoyStickMove) m_JoyStickMove->SetJoyStickEvent(std::move(controlEvent));
}

void BattleControls::SetShootJoyStickEvent(MoveJoyStick::Handler controlEvent) {
  if (m_JoyStickShoot) m_JoyStickShoot->SetJoyStickEvent(std::move(controlEvent));
}

void BattleControls::Listen(Twins buttons, const DragCallback& callback) {
  for (UIDragListener* button : buttons) {
    if (button) button->OnDragEvent = callback;
  }
}

void BattleControls::SetClickAccelerateEvent(const Action& action) {
  if (auto* button = Hud::ComponentOf<Engine::Button>(AccelerateBtn)) button->clicked.Set(action);
}

// Switches between manual and auto play. A living hero's AI gets the same flag, and
// BattleControlModule::UpdateUI reads isAutoPlay to stop its calls per frame. The shooting stick
// and the cross-hair are not touched here; they follow ShowAimMode.
void BattleControls::ShowOperationUI(bool show) {
  isAutoPlay = !show;
  const CPlayer* hero = CPlayerMgr::GetMaster();
  if (hero && !hero->IsDie() && hero->GetAiMaster()) hero->GetAiMaster()->IsAiMode = isAutoPlay;
  for (Node* part :
       {Hud::NodeOf(m_JoyStickMove), Hud::NodeOf(m_BtnShoot), Hud::NodeOf(m_BtnOperation), mBtnSubRoot.Get()}) {
    SetActiveSelf(part, show);
  }
}

void BattleControls::OnClickBtnMode() {
  if (Client* client = Client::Inst()) client->m_FreeMode = !client->m_FreeMode;
  SetPartText(FindPart(Hud::NodeOf(m_ModeBtn), "Text"), IsFreeAimOn() ? "模式:\n自由射击" : "模式:\n自动射击");
  ShowAimMode();
}

void BattleControls::ShowAimMode() {
  const bool isFree = IsFreeAimOn();
  SetActiveSelf(m_CrossHair, isFree);
  SetActiveSelf(Hud::NodeOf(m_JoyStickShoot), isFree);
  SetActiveSelf(Hud::NodeOf(m_BtnShoot), !isFree);
}

void BattleControls::SetActiveMoveArea(bool bShow) {
  Hud::ShowByScale(Hud::NodeOf(m_JoyStickMove), bShow);
}

void BattleControls::ReleaseMove() {
  if (m_JoyStickMove) m_JoyStickMove->ReleasePress();
}

void BattleControls::SetDynamicActive(bool active) {
  SetActiveSelf(m_dynamicRoot, active);
  if (active) RefreshWeaponIcon();
}

// With false no button changes, so those hidden by an earlier call stay hidden. The stick's
// isDynamicPos is set either way.
void BattleControls::SetExploreMode(bool isExplore) {
  if (isExplore) {
    for (const auto& button : {m_BtnShoot, m_BtnPocket, m_BtnOperation, m_BtnInteractionExplore}) {
      SetActiveSelf(Hud::NodeOf(button), false);
    }
    for (const auto& button : {m_BtnBagExplore, m_BtnShootExplore}) SetActiveSelf(Hud::NodeOf(button), true);
  }
  if (m_JoyStickMove) m_JoyStickMove->isDynamicPos = true;
}

// Starts from explore mode and then takes back two of its settings, the bag button and the stick's
// isDynamicPos, so SetExploreMode has to run first. The interaction button stays hidden until
// ToggleCityExploreButton(false) shows it.
void BattleControls::SetCityExploreMode() {
  SetExploreMode(true);
  SetActiveSelf(Hud::NodeOf(m_BtnBagExplore), false);
  RefreshWeaponIcon();
  if (m_JoyStickMove) m_JoyStickMove->isDynamicPos = false;
  Hud::ShowByScale(FindPart(Hud::NodeOf(m_BtnInteractionExplore), "eff_ui_jinenghuanrao"), true);
}

void BattleControls::ToggleCityExploreButton(bool shootShow) {
  // Both buttons are optional in the template. The two take turns, so if one is missing the other
  // is left as it is.
  if (!m_BtnShootExplore || !m_BtnInteractionExplore) return;
  m_BtnShootExplore->GetNode().SetActive(shootShow);
  m_BtnInteractionExplore->GetNode().SetActive(!shootShow);
  if (shootShow) RefreshWeaponIcon();
}

void BattleControls::ShowCrossHair(bool /*toshow*/) {
  // The aim mode alone decides; the argument is ignored.
  SetActiveSelf(m_CrossHair, IsFreeAimOn());
}

// Stores how to find the creature and not a pointer to it, so the lock cannot dangle when the
// creature or its stage goes; LockedCreature looks it up anew. Null clears the lock. The timer
// restarts on each call, even for the same target.
void BattleControls::SetCrossHairPos(const CCreature* vObject) {
  m_lockObject = vObject ? Lock{vObject->SharedStage(), vObject->GetClassId(), vObject->GetUid()} : Lock();
  m_lockTweener = m_CrossScaleTime;
}

CCreature* BattleControls::LockedCreature() const {
  const std::shared_ptr<FightStage> stage = m_lockObject.stage.lock();
  return stage ? stage->GetCreature(m_lockObject.type, m_lockObject.uid) : nullptr;
}

Engine::Vector3 BattleControls::GetCrossHairScreenPos() const {
  const Engine::Vector2 scale = GUIMgr::GetScale();
  // The zero vector avoids a division by zero and stands for the centre of the screen, since
  // GetIdByShootRay adds half the screen size to the result.
  if (!m_CrossHair || scale.x == 0 || scale.y == 0) return {};
  const Engine::Vector3 position = m_CrossHair->LocalPosition();
  // With a scale of 1.5, a cross-hair at 150 is 100 pixels from the centre.
  return {position.x / scale.x, position.y / scale.y, position.z};
}

void BattleControls::SetShootCollectBtnActive(bool active) {
  if (!mBtnSubShootBtn || mBtnSubShootBtn->GetNode().IsActive() == active) return;
  mBtnSubShootBtn->GetNode().SetActive(active);
  // A hidden button gets no release.
  BattleControlModule* module = BattleControlModule::Registered();
  // The scripts set this flag while the button is held. Without the event they would go on as if
  // it still were.
  if (!active && module && BattleControlModule::isPressShootAndCollet) {
    module->OnClickShootCollectBtn(eDragEvent::Up, {});
  }
}

void BattleControls::OnLeaveBtnClicked() {
  if (FGLua::CurShotsOver()) return;
  if (LayoutMgr* layout = LayoutMgr::Instance()) layout->OpenPanel(eLM_PanelMask);
  FGLua::PauseOrResume(true, false);
  UtilFGNotifyLua::NotifyLua(EnumFGNotifyLuaKey::user, EnumFGNotifyLuaAction::action_on_leave_btn_clicked, "");
}

void BattleControls::ShowLeaveBtn(bool /*toShow*/) {
  // Hides the button whatever the argument says.
  SetActiveSelf(_leaveBtnGO, false);
}

void BattleControls::SetBlankForceGuideVisible(bool visible) {
  SetActiveSelf(BlankForceGuideGo, visible);
}

void BattleControls::OnBlankForceBtnClicked() {
  // The handler is looked up at the click, so scripts may set it after the controls are built.
  if (const BattleControlModule* module = BattleControlModule::Registered())
    Hud::Tell(module->OnBlankForceGuideClicked);
}

void BattleControls::ShowInteractiveRoot(bool active, Engine::Vector3 offset, Node* master) {
  SetActiveSelf(m_InteractiveRoot, active);
  if (active) PlaceOverObject(m_InteractiveRoot, master, offset);
}

// Fills the slider from zero to `value`. The part is placed once and does not follow `master`
// afterwards. Nothing here hides it at the end, which is left to the callback or the caller;
// without a slider the callback is dropped.
void BattleControls::DoInteractiveSlider(float value, float duration, Engine::Vector3 offset, Node* master,
                                         Action callback) {
  ShowInteractiveRoot(true, offset, master);
  Engine::Slider* slider = m_InteractiveSlider;
  if (!slider) return;
  // An earlier run must go first, or it would keep writing its own values over the new ones.
  // SetTarget below is what lets Kill find it.
  Engine::Tweens::Kill(slider);
  slider->SetValue(0);
  Engine::Tweens::Count(0, value, duration, {slider, &Engine::Slider::SetValue})
      ->SetTarget(slider)
      ->OnComplete(std::move(callback));
}

void BattleControls::ShowChatStr(std::string_view str, float duration, Node* followTrans) {
  if (!mWorkerChatTrans) return;
  // The node has to be active before UpdateWorkerChatTransPos is called, since that skips a hidden
  // one.
  mWorkerChatTrans->SetActive(true);
  chatDruation = duration;
  SetPartText(mWorkerChatTrans->Find("Text"), str);
  mChatFollowTrans = followTrans;
  UpdateWorkerChatTransPos();
}

void BattleControls::UpdateWorkerChatTransPos() {
  if (mWorkerChatTrans && mWorkerChatTrans->IsActive()) PlaceOverObject(mWorkerChatTrans, mChatFollowTrans, {});
}

void BattleControls::HideChat() {
  // The text, the duration and the followed node are kept; being inactive is enough to stop the
  // placing above.
  SetActiveSelf(mWorkerChatTrans, false);
}

}  // namespace MavoGame
