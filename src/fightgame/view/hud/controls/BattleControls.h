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

  // Calls the function for each input on the stick for walking, with the stick.
  void SetMoveJoyStickEvent(MoveJoyStick::Handler controlEvent);
  // Calls the function for each input on the stick for shooting, with the stick.
  void SetShootJoyStickEvent(MoveJoyStick::Handler controlEvent);
  // Calls the function for each input on the free area at the right. Drags there are meant to turn the camera.
  void SetDragCameraEvent(const DragCallback& dragEvent) { Listen({m_DragListener}, dragEvent); }
  // Calls the function for each input on the button for shooting.
  void SetClickBtnShootEvent(const DragCallback& clickEvent) { Listen(ShootButtons(), clickEvent); }
  // Calls the function for each input on the button for using things.
  void SetClickBtnOperationEvent(const DragCallback& clickEvent) { Listen(OperationButtons(), clickEvent); }
  // Calls the function for each input on the button of the bag, which only the explore mode shows.
  void SetClickBtnBagEvent(const DragCallback& clickEvent) { Listen({m_BtnBagExplore}, clickEvent); }
  // Calls the function for each input on the button that changes between standing and squatting.
  void SetClickBtnMoveModeEvent(const DragCallback& clickEvent) { Listen({m_BtnMoveMode}, clickEvent); }
  // Calls the function for each input on the button of the pocket.
  void SetClickBtnPocketEvent(const DragCallback& clickEvent) { Listen({m_BtnPocket}, clickEvent); }
  // Calls the function for each input on the small button that shoots and collects.
  void SetShootCollectBtnEvent(const DragCallback& dragEvent) { Listen({mBtnSubShootBtn}, dragEvent); }
  // Calls the function when the player taps the button for the speed of the fight.
  void SetClickAccelerateEvent(const Action& action);

  // Changes to manual play and shows its controls, or lets the hero's AI play and hides them.
  void ShowOperationUI(bool show);
  // Changes between manual and automatic play, as a tap on its button does.
  void OnClickBtnAuto() { ShowOperationUI(isAutoPlay); }
  // Changes between free and automatic aim, as a tap on its button does.
  void OnClickBtnMode();
  // Shows or hides the stick for walking.
  void SetActiveMoveArea(bool bShow);
  // Puts the stick for walking back to rest, without an event. A finger that is still on it moves it no more.
  void ReleaseMove();
  // Shows or hides all controls.
  void SetDynamicActive(bool active);
  // Shows the explore mode's buttons for shooting and for the bag in place of those of a fight. False doesn't bring
  // these back.
  void SetExploreMode(bool isExplore);
  // Shows the explore mode's button for shooting but not that of the bag, and keeps the stick in its place.
  void SetCityExploreMode();
  // Shows the explore mode's button for shooting, or else the one for using things.
  void ToggleCityExploreButton(bool shootShow);

  // The cross-hair is shown in free mode, whatever is asked.
  void ShowCrossHair(bool toshow);
  // Remembers the creature at which the player aims; nil is none. The cross-hair stays where it is.
  void SetCrossHairPos(const CCreature* vObject);
  CCreature* LockedCreature() const;              // null once it has left its stage
  Engine::Vector3 GetCrossHairScreenPos() const;  // in pixels from the screen's centre

  // Gives the buttons their first looks: the bare fist, nothing to use, standing.
  void InitLDoEOperation();
  // Shows that picture on the buttons for shooting.
  void SetShootIcon(PanelBattleWeapon weapon);
  // Shows that picture on the buttons for using things.
  void SetOperationIcon(PanelbattleOperation operation);
  // Shows whether the hero stands or squats.
  void SetMoveModeIcon(bool stand);
  // Shows or hides the ring of the buttons for shooting. They can be pressed either way.
  void SetBtnShootEnable(bool enable);
  // Lights or dims the buttons for using things. In the explore mode the button pops in with its hint.
  void SetBtnOperationEnable(bool enable);
  // Shows the buttons for shooting pressed or released.
  void SetBtnShootStatus(bool isPress) { ShowPressed(ShootButtons(), isPress); }
  // Shows the buttons for using things pressed or released.
  void SetBtnOperationStatus(bool isPress) { ShowPressed(OperationButtons(), isPress); }
  // Shows the button of the bag pressed or released.
  void SetBtnClickBagStatus(bool isPress) { ShowPressed({m_BtnBagExplore}, isPress); }
  // Shows or hides the small button that shoots and collects. One that is hidden while the scripts have set
  // `BattleControlModule.isPressShootAndCollet` counts as released.
  void SetShootCollectBtnActive(bool active);

  // Grows a button of the explore mode to its full size.
  void ShowBtn(Node& trans);
  // Grows the explore mode's button for using things to its full size.
  void ShowBtnInteraction();
  // Grows the explore mode's button for shooting to its full size.
  void ShowBtnShoot();
  // Fades in the hint at the explore mode's button for using things.
  void ShowTextInteraction();
  // Stops whatever grows or fades in at the explore mode's buttons, also what is still to come. They keep the size of
  // that moment, even 0.
  void StopShow();

  // The names of the child nodes that show a weapon, by its kind.
  static Engine::Dictionary<int32_t, std::string> TYPE_2_TRANS_NAME();
  // Shows a weapon by its icon's name, and how much of it is left. Without a name it is the bare fist.
  void SetWeapon(const std::optional<std::string>& icon_name, int32_t num, int32_t maxDurability);
  // Shows a weapon by its kind (0 the fist, 1 a blade, 4 a gun), and how much of it is left.
  void SetWeapon(int32_t weaponType, int32_t num, int32_t maxDurability);
  // Shows a weapon on one button, as SetWeapon does on both.
  void _SetWeapon(Node& transform, const std::optional<std::string>& icon_name, int32_t num, int32_t maxDurability);
  // Loads the weapon's icon again.
  void RefreshWeaponIcon();
  // Loads the weapon's icon of one button again.
  void _RefreshWeaponIcon(Node& transform);
  // Shows or hides the button of the pocket.
  void SetBtnPocketActive(bool active);
  // Shows what is in the pocket, by its icon's name. Weapons have no number.
  void SetPocketItem(std::string_view icon_name, int32_t num, bool isWeapon);
  // Shows how many bullets are left.
  void SetBulletNum(int32_t curBulletNum, int32_t maxBulletNum);

  // Writes the speed of the fight on its button: "x2".
  void SetAccelerateValue(int32_t value);
  // Shows or hides the button for the speed of the fight.
  void ShowAccelerateBtn(bool isShow);
  // Pauses the fight and tells the scripts that the player wants to leave, as a tap on the button does.
  void OnLeaveBtnClicked();
  void ShowLeaveBtn(bool toShow);  // always hides it
  // Always false: the button for leaving is never shown.
  bool IsShowLeaveBtn() const { return false; }
  // Shows or hides a hint that covers the whole screen, for scripts that wait for a tap.
  void SetBlankForceGuideVisible(bool visible);
  // Tells the scripts of a tap on the hint that SetBlankForceGuideVisible shows.
  void OnBlankForceBtnClicked();
  // Has no effect.
  void ShowMoveCenterHintEffect(bool /*bShow*/) {}

  // Shows or hides the bar that stands over a thing of the scene while the hero uses it.
  void ShowInteractiveRoot(bool active, Engine::Vector3 offset, Node* master);
  // Fills a bar over a thing of the scene to that value (0 to 1) in so many seconds, then calls the function.
  void DoInteractiveSlider(float value, float duration, Engine::Vector3 offset, Node* master, Action callback);
  // Shows a speech bubble over a thing of the scene. HideChat ends it; nothing counts the seconds.
  void ShowChatStr(std::string_view str, float duration, Node* followTrans);
  // Puts the speech bubble over its thing again, for whoever calls it in each frame.
  void UpdateWorkerChatTransPos();
  // Hides the speech bubble.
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
