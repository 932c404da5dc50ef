#pragma once

#include <cstdint>
#include <string_view>

#include "engine/scene/Ref.h"
#include "engine/values/TypeInfoFwd.h"
#include "engine/values/Vectors.h"

namespace Engine {
class Image;
class Node;
class Slider;
}  // namespace Engine

namespace MavoGame {

class NewEntity;
class UIPanelHead;
enum class eHUDType;
enum class eShowHeadType;

// What floats over one creature: an HP bar with a delayed bar behind it and, by its type, stars, level, camp icon, lock
// button and speech bubble. The creature's view makes it, moves it in every frame and ends it with RemoveHead.
//
// The nodes belong to the head panel. Without that panel, without a template for the type, and after RemoveHead, the
// head has no node and shows nothing.
class CThingHead {
 public:
  static constexpr Engine::Vector2 s_headHidePos{0, -4000};
  static constexpr int32_t HpPreserveTime = 80;

  CThingHead(eShowHeadType type, int64_t creatureUid);

  // Follows the creature, drains the delayed bar and times the bubble out. A hidden head stands still.
  void UpdatePos(Engine::Vector3 wPos, float deltaTime);
  // Moves the head off the screen.
  void UpdatePosToHide();
  // Ends the head. It does nothing any more.
  void RemoveHead();

  // Shows so many of so many hit points. A head of the type Explore_Camp ignores it.
  void SetHp(int32_t cur, int32_t max);
  // Lets a text rise from the head.
  void SetHud(std::string_view text, eHUDType type, float damagePercent, bool isSkillDamage);
  // Shows a speech bubble for so many seconds.
  void ShowChatStr(std::string_view str, float duration);
  // Ends the speech bubble.
  void HideChat();
  // Shows or hides the button with which the player chooses its creature as the target.
  void SetLockBtn(bool toShow);
  // Chooses its creature as the target.
  void OnClickLockBtn() const;
  // Shows or hides an exclamation mark.
  void SetExclamationPoint(bool active);
  // Has no effect.
  void SetName(std::string_view /*name*/) {}
  // Has no effect.
  void SetTeam(bool bTeam);

  void SetHeadShow(bool bShow);   // for death and revival: with bars and stars
  void SetHeadShow2(bool bShow);  // for a speech bubble: bars and stars stay as they are
  // Shows or hides the bar.
  void ShowHp(bool bShow);
  // Shows or hides the stars of a camp.
  void ShowStarList(bool bShow);
  // Shows or hides the head.
  void SetHeadEnable(bool value);
  // From 0 to 1.
  void SetHeadAlpha(float val);

  // Shows `levelStr` as the level; only heads of the type Explore_Camp have one. The number has no effect.
  void SetLevel(int32_t level, std::string_view levelStr);
  // Shows a camp's icon, by its row in the texture table.
  void SetCampIcon(int32_t campId);
  // Mirrors bar, icon and level.
  void RevertCampIcon();
  // Shows a camp's stars: so many full ones, then one of that stage from 0 to 6, and empty ones up to five.
  void SetStarList(int32_t starNum, int32_t stageNum);
  // Plays the effects with which a camp comes alive, at its icon and on the model.
  void SetCampEffect(const NewEntity* ent, int32_t camp);

  // Its node, or nil.
  Engine::Node* GetHeadObjTran() const;
  // Where a place of the scene stands on the screen, in pixels.
  Engine::Vector2 GetHeadNameScreenPos(Engine::Vector3 wPos) const;

  static void Describe(Engine::TypeInfo<CThingHead>& type);

  bool m_showHp = true;  // HP updates are taken
  bool isShowHp = false, m_showHead = true, isShowLockBtn = false;
  eShowHeadType headType;
  int32_t lastUpdateFrame = -1;  // the logic frame of the last HP update
  float HPFollowSpeed = 0.5f;    // of the delayed bar, in bar lengths a second
  float chatDruation = 0;        // seconds left for the bubble
  int64_t m_uid;
  Engine::Vector2 m_namePos{0, 32}, m_levelPos{-73, -3}, m_hudPos{0, 90};

 private:
  UIPanelHead* Screen() const;  // null unless the head has its node
  UIPanelHead* CampScreen() const;
  void PlaceBarsAndStars(Engine::Vector2 position);

  Engine::Ref<UIPanelHead> m_screen;
  Engine::Ref<Engine::Node> m_headObj, m_LockBtn, chatTrans;
  Engine::Ref<Engine::Slider> m_Slider;
  Engine::Ref<Engine::Image> m_SubSlider;
};

}  // namespace MavoGame
