#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/motion/Ease.h"
#include "engine/values/Dictionary.h"
#include "fightgame/sim/stage/Enumerations.h"
#include "fightgame/view/hud/controls/MoveJoyStick.h"
#include "fightgame/view/panels/UIBase.h"
#include "ui/widgets/pointer/EventAreas.h"

namespace Engine {
class Button;
class Camera;
class Slider;
class Text;
class Toggle;
}  // namespace Engine

namespace MavoGame {

class CCreature;
class FightStage;

// A button shows the one of its children that is named like the member.
enum class PanelBattleWeapon { Punch, Gun };
// What the button for using things shows.
enum class PanelbattleOperation {
  Interact,
  PickAxe,
  Axe,
  GearWheel,
  KickDoor,
  Rescue,
  InteractYellow,
  Resume,
  AVG,
  LittleGame
};

// How the explore mode's interaction button and its hint pop in. It stands on the screen's node; times are seconds.
class ConfigUIPanelBattleConfig final : public Engine::Component {
 public:
  float BtnInteractionAnimDelay = 0.2f, BtnInteractionAnimTime = 0.23f;
  Engine::Ease BtnInteractionEase = Engine::Ease::OutBack;
  float TextInteractionAnimDelay = 0.2f, TextInteractionAnimTime = 0.16f;
  float TextInteractionStartAlpha = 0.3f, TextInteractionEndAlpha = 1;
  Engine::Ease TextInteractionEase = Engine::Ease::Linear;

  static void Describe(Engine::TypeInfo<ConfigUIPanelBattleConfig>& type);
};

// The sticks, buttons, cross-hair, interaction bar and speech bubble of UIPanelBattleControl. They show what they are
// told and report input to callbacks, which BattleControlModule installs; none of them sends a command.
class BattleControls : public UIBase {
 public:
  using Node = Engine::Node;
  using Action = Engine::Callback<void()>;
  using DragCallback = Engine::Callback<void(eDragEvent, Engine::Vector2)>;

  // Input. Each call replaces the earlier callback, on the explore twin too.
  void SetMoveJoyStickEvent(MoveJoyStick::Handler controlEvent);
  void SetShootJoyStickEvent(MoveJoyStick::Handler controlEvent);
  void SetDragCameraEvent(const DragCallback& dragEvent) { Listen({m_DragListener}, dragEvent); }
  void SetClickBtnShootEvent(const DragCallback& clickEvent) { Listen(ShootButtons(), clickEvent); }
  void SetClickBtnOperationEvent(const DragCallback& clickEvent) { Listen(OperationButtons(), clickEvent); }
  void SetClickBtnBagEvent(const DragCallback& clickEvent) { Listen({m_BtnBagExplore}, clickEvent); }
  void SetClickBtnMoveModeEvent(const DragCallback& clickEvent) { Listen({m_BtnMoveMode}, clickEvent); }
  void SetClickBtnPocketEvent(const DragCallback& clickEvent) { Listen({m_BtnPocket}, clickEvent); }
  void SetShootCollectBtnEvent(const DragCallback& dragEvent) { Listen({mBtnSubShootBtn}, dragEvent); }
  void SetClickAccelerateEvent(const Action& action);

  // Manual and automatic play, free aim, and the explore modes.
  void ShowOperationUI(bool show);  // hidden controls mean that the local hero's AI plays
  void OnClickBtnAuto() { ShowOperationUI(isAutoPlay); }
  void OnClickBtnMode();
  void SetActiveMoveArea(bool bShow);
  void ReleaseMove();
  void SetDynamicActive(bool active);
  void SetExploreMode(bool isExplore);
  void SetCityExploreMode();
  void ToggleCityExploreButton(bool shootShow);

  // The cross-hair is shown in free mode, whatever is asked.
  void ShowCrossHair(bool toshow);
  void SetCrossHairPos(const CCreature* vObject);
  CCreature* LockedCreature() const;              // null once it has left its stage
  Engine::Vector3 GetCrossHairScreenPos() const;  // in pixels from the screen's centre

  // The looks of the buttons.
  void InitLDoEOperation();
  void SetShootIcon(PanelBattleWeapon weapon);
  void SetOperationIcon(PanelbattleOperation operation);
  void SetMoveModeIcon(bool stand);
  void SetBtnShootEnable(bool enable);
  void SetBtnOperationEnable(bool enable);
  void SetBtnShootStatus(bool isPress) { ShowPressed(ShootButtons(), isPress); }
  void SetBtnOperationStatus(bool isPress) { ShowPressed(OperationButtons(), isPress); }
  void SetBtnClickBagStatus(bool isPress) { ShowPressed({m_BtnBagExplore}, isPress); }
  void SetShootCollectBtnActive(bool active);

  // Pop-ins of the explore buttons.
  void ShowBtn(Node& trans);
  void ShowBtnInteraction();
  void ShowBtnShoot();
  void ShowTextInteraction();
  void StopShow();

  // Weapon and pocket. An empty icon name is the bare fist.
  static Engine::Dictionary<int32_t, std::string> TYPE_2_TRANS_NAME();
  void SetWeapon(const std::optional<std::string>& icon_name, int32_t num, int32_t maxDurability);
  void SetWeapon(int32_t weaponType, int32_t num, int32_t maxDurability);
  void _SetWeapon(Node& transform, const std::optional<std::string>& icon_name, int32_t num, int32_t maxDurability);
  void RefreshWeaponIcon();
  void _RefreshWeaponIcon(Node& transform);
  void SetBtnPocketActive(bool active);
  void SetPocketItem(std::string_view icon_name, int32_t num, bool isWeapon);
  void SetBulletNum(int32_t curBulletNum, int32_t maxBulletNum);

  void SetAccelerateValue(int32_t value);
  void ShowAccelerateBtn(bool isShow);
  void OnLeaveBtnClicked();
  void ShowLeaveBtn(bool toShow);  // always hides it
  bool IsShowLeaveBtn() const { return false; }
  void SetBlankForceGuideVisible(bool visible);
  void OnBlankForceBtnClicked();
  void ShowMoveCenterHintEffect(bool /*bShow*/) {}

  // What stands over an object of the scene.
  void ShowInteractiveRoot(bool active, Engine::Vector3 offset, Node* master);
  void DoInteractiveSlider(float value, float duration, Engine::Vector3 offset, Node* master, Action callback);
  void ShowChatStr(std::string_view str, float duration, Node* followTrans);
  void UpdateWorkerChatTransPos();
  void HideChat();

  bool isAutoPlay = true;
  int32_t UsePlayer1SkilLCount = 0;  // for the scripts
  std::string _weaponIconName;
  float chatDruation = 0;

  // The cross-hair's lock is only recorded.
  float m_lockTweener = 0, m_NearestDis = 20, m_FarthestDis = 80, m_CrossScaleTime = 0.45f;

  Engine::Ref<MoveJoyStick> m_JoyStickMove, m_JoyStickShoot;
  Engine::Ref<UIDragListener> m_DragListener, m_BtnMoveMode, m_BtnPocket, mBtnSubShootBtn;
  Engine::Ref<UIDragListener> m_BtnShoot, m_BtnShootExplore, m_BtnOperation, m_BtnInteractionExplore, m_BtnBagExplore;
  Engine::Ref<Engine::Button> m_ModeBtn, m_BtnAuto;
  Engine::Ref<Engine::Toggle> _toggleRealtimeShadow;
  Engine::Ref<Engine::Slider> m_InteractiveSlider;
  Engine::Ref<Engine::Text> m_FpsText, m_BulletNum1, m_BulletNum2, AccelerateText;
  Engine::Ref<Node> m_dynamicRoot, m_InteractiveRoot, m_BtnMoveModeStand, m_BtnMoveModeSquat, mBtnSubRoot;
  Engine::Ref<Node> m_CrossHair, AccelerateBtn, _leaveBtnGO, ForceGuideGo, ForceGuideGo2, BlankForceGuideGo;
  std::vector<Engine::Ref<Node>> m_CrossParts;
  Engine::Ref<Node> mWorkerChatTrans, mChatFollowTrans;

 protected:
  void InitControls();

 private:
  // A button and its twin of the explore mode; either may be missing.
  using Twins = std::array<UIDragListener*, 2>;

  Twins ShootButtons() const { return {m_BtnShoot, m_BtnShootExplore}; }
  Twins OperationButtons() const { return {m_BtnOperation, m_BtnInteractionExplore}; }
  static void Listen(Twins buttons, const DragCallback& callback);
  static void ShowPressed(Twins buttons, bool isPress);

  void FindControls();
  void InitShadowToggle();
  void ShowAimMode();
  void EnableExploreInteraction(Node& button, bool enable);
  const ConfigUIPanelBattleConfig& PopInSettings();

  // By its ids, so that the screen keeps no stage in memory.
  struct Lock {
    std::weak_ptr<FightStage> stage;
    EThingType type = THINGCLASS_NONE;
    int64_t uid = 0;
  };

  Lock m_lockObject;
  bool m_isSettingShadowToggle = false;
};

}  // namespace MavoGame
