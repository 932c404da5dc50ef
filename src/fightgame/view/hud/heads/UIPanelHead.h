#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/motion/Tween.h"
#include "engine/values/Dictionary.h"
#include "fightgame/view/panels/UIBase.h"

namespace Engine {
class Renderer;
}

namespace MavoGame {

class UIHUD;
enum class eHUDType;
enum class eShowHeadType;

// A buff icon over a head. Only scripts use it.
struct UIHeadBuff {
  int32_t buffId = 0, icon = 0;
  float maxTime = 0, curTime = 0, pct = 0;

  static void Describe(Engine::TypeInfo<UIHeadBuff>& type);
};

// The screen that holds all heads and flying numbers. Its canvas is drawn by the scene camera, so a head is placed at a
// world position. It has the templates, and makes and changes the nodes for CThingHead; a part that a head lacks is
// passed over.
class UIPanelHead final : public UIBase {
 public:
  using Node = Engine::Node;
  using Renderers = std::vector<Engine::Ref<Engine::Renderer>>;

  static constexpr int32_t HEAD_STAR_NUM = 5, HEAD_STAGE_NUM = 6;
  static constexpr Engine::Vector2 kLockButtonPlace{0, 50};

  void Init() override;
  // Shows or hides all heads.
  void SetPanelActive(bool active);
  // The panel counts as shown while SetPanelActive hides its heads, so that whoever closes all panels closes it too.
  bool IsShow() const override { return isShow; }
  // The distance from the camera, in scene units, at which heads have their template's size. Nearer ones are larger.
  void SetPlaneDistance(float planeDistance);

  // Makes the bar for a head of that kind; nil without its template.
  Node* Create(eShowHeadType type);
  // Makes a speech bubble, which is hidden and has no parent yet; nil without its template.
  Node* CreateChat();
  // Adds the lock button, still hidden, to a head; nil without its template. Only CThingHead makes a tap on it choose
  // the target.
  Node* SetLockBtn(Node& head);
  // Takes a head away.
  void Remove(Node& head);
  static void Attach(Node& part, Node& parent, Engine::Vector3 localPosition);  // unrotated, at scale 1

  // Moves a head to a place in the scene.
  void UpdatePos(Node& head, Engine::Vector3 pos);
  // Shows so many of so many hit points.
  void SetHp(Node& head, int32_t cur, int32_t max);
  // Shows or hides the bar. `isTeamMate` has no effect.
  void ShowHp(Node& head, bool bShow, bool isTeamMate);
  // Fades a head; from 0 to 1. A camp's icon stays as it is.
  void ChangeAlpha(Node& head, float value);
  // The text in a speech bubble.
  void SetChatStr(Node* item, std::string_view chatStr);
  // Shows or hides the exclamation mark over a head.
  void SetExclamationPointActive(Node& head, bool active);
  // Shows or hides a head's label for a name, which only scripts fill.
  void SetNameEnable(Node& head, bool val);
  // Has no effect.
  void SetName(Node& /*head*/, std::string_view /*name*/, Engine::Vector2 /*offsetPos*/) {}
  // Has no effect.
  void SetTeam(Node& /*head*/, bool /*isTeamMate*/) {}

  // Shows `levelStr` as the level of a camp. The number has no effect.
  void SetLevel(Node& head, int32_t level, std::string_view levelStr);
  // Shows a camp's icon, by its row in the texture table.
  void SetCampIcon(Node& head, int32_t iconId);
  // Takes the camp's icon away and frees its picture.
  void ResetCampIcon(Node& head);
  void RevertCampIcon(Node& head);  // mirrors bar, icon and level
  // Shows or hides the stars of a camp.
  void ShowStarList(Node& head, bool bShow);
  // Shows a camp's stars: so many full ones, then one of that stage from 0 to 6, and empty ones up to five.
  void SetStarList(Node& head, int32_t starNum, int32_t stageNum);
  // The stages of the five stars that SetStarList shows.
  std::vector<int32_t> GetStageListByStage(int32_t starNum, int32_t stageNum) const;
  // The name of the icon for a star of that stage.
  std::string GetStarIconName(int32_t stage) const;
  // Plays the effects with which a camp comes alive, at its icon and on the model of `ent`.
  void SetCampEffect(Node& head, Node* ent, int32_t camp);
  // The camp's rim light, for a second; in a running fight for half of one.
  void CoFresnel(const Renderers& _renders, int32_t camp);
  // Fades the rim colour of a model to the bright one of a camp.
  void TweenLight(const Renderers& _renders, int32_t camp);
  // Fades the rim colour of a model back to its camp's usual one.
  void TweenNormal(const Renderers& _renders, int32_t camp);

  // Gets the texts ready that rise from heads.
  void InitBattleHud();
  // Lets a text rise from a head. `offsetPos` has no effect.
  void SetHud(Node* head, std::string_view str, eHUDType type, Engine::Vector2 offsetPos, float damagePercent,
              bool isSkillDamage);
  // Lets a number or word rise from a head. Some kinds (stunned, silenced, head shot) show nothing.
  void SetHUD(Node& head, eHUDType eType, std::string_view text, float damagePercent, bool isSkillDamage);
  // The size of a rising number: large hits are written larger.
  int32_t GetFontSize(eHUDType eType, float damagePercent, bool isSkillDamage) const;
  Node* GetHudTextRoot(int32_t type);  // the parent of all flying numbers of a type

  static void Describe(Engine::TypeInfo<UIPanelHead>& type);

 private:
  UIHUD* EmitterOf(Node& head, size_t type);
  void LoadCampBackground(Node& campHead);
  void TweenCampColours(const Renderers& renderers, int32_t camp, bool isLit);

  // The templates.
  Engine::Dictionary<int32_t, Engine::Ref<Node>> HeadDic;  // by head type
  std::vector<Engine::Ref<UIHUD>> m_hudList;               // by HUD type
  Engine::Ref<Node> chatObj, ExclamationPoint, m_LockBtn;

  Engine::Ref<Node> HPRoot;
  Engine::Dictionary<int32_t, Engine::Ref<Node>> HudRoots;
  std::vector<Engine::TweenHandle> m_color_tweener;
};

}  // namespace MavoGame
