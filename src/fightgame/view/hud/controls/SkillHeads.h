#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/scene/Ref.h"
#include "engine/values/Callback.h"
#include "engine/values/Dictionary.h"
#include "engine/values/TypeInfoFwd.h"
#include "engine/values/Vectors.h"

namespace Engine {
class Button;
class Image;
class Material;
class Node;
class Slider;
}  // namespace Engine

namespace MavoGame {

class UIBase;

// Whether the automatic use of skills is not to be had yet, off or on.
enum class AutoFightEnum { Disabled, Close, Open };

// One hero's head in the skill root.
struct IconData {
  Engine::Ref<Engine::Node> trans;
  int32_t index = 0;
  int64_t playerId = 0;  // the creature's uid
  int32_t heroType = 0;  // its row of the hero table
  Engine::Ref<Engine::Image> Icon;
  Engine::Ref<Engine::Button> UseSkillBtn;
  Engine::Ref<Engine::Node> EnergyMax, HeroTypeIcon, DeadIcon;
  Engine::Ref<Engine::Slider> HP_Slider, Skill_Slider;

  static void Describe(Engine::TypeInfo<IconData>& type);
};

// The heroes' heads of UIPanelBattleControl, with their HP and energy bars. A head is ready when its hero lives and has
// full energy; a click on it, or the automatic mode, then asks the scripts to cast that hero's skill.
//
// The nodes stay from one show to the next and are reused by slot. Only a head that has been registered by SetSkillIcon
// since the last show stands for a hero.
class SkillHeads {
 public:
  static constexpr int32_t kLastSlot = 63;

  void SetSkillIcon(int32_t index, int64_t playerId, int32_t heroType);  // throws for an impossible slot
  // Makes the record of a head from its node, and loads the hero's picture.
  std::shared_ptr<IconData> GetIconData(Engine::Node& trans, int32_t index, int64_t playerId, int32_t heroType);
  // Shows a hero's picture, by his row in the hero table.
  void LoadIconSprite(Engine::Image& image, int32_t heroType);
  void SortSkillIcon(const std::vector<int32_t>& sortIndex);  // hero types, in the wanted order
  void SortOneSkillIcon(int32_t index);                       // moves a hero type's head to the end
  // Shows or hides the heroes' heads. They are never shown without `SkillOperationEnable`.
  void SwitchSkillRoot(bool on);

  // Shows so many of so many HP on the head of the hero with that id.
  void SetIconHP(int64_t playerId, int32_t curHP, int32_t maxHP);
  // Shows so much of so much energy on the head of the hero with that id. A full head is ready, and its skill is used
  // at once when the automatic use of skills is on.
  void SetEnergyNum(int64_t playerId, int32_t curEnergy, int32_t maxEnergy);
  // Shows again whether a head's hero is alive and ready.
  void RefreshIcon(IconData& data);

  void UseSkillByHero(int32_t heroType);  // ready or not
  // Uses the hero's skill when the automatic use of skills is on, whether it is ready or not.
  void CheckCanAutoUseSkill(int32_t heroType);
  // Switches the automatic use of skills on or off, and shows the button that belongs to it.
  void SwitchAutoUseSkill(AutoFightEnum status);
  // Calls the function when the player taps the button for automatic or manual use of skills.
  void SetClickAutoFightEvent(const Engine::Callback<void()>& action);

  // Where the head of a hero of that type is, in the UI's world; zero without one.
  Engine::Vector3 GetSkillWorldPos(int32_t heroType) const;
  // Hides the weak guide in favour of a forced one, until UseSkillByHero is called.
  void OnShowForceGuide();
  // In a fight with `needShowWeakGuide`, points the weak guide at the first head with full energy, or hides it.
  // GuideMgr's forced one goes first.
  void CheckCanShowWeakGuide();

  bool SkillOperationEnable = false;  // without it the heads are never shown
  AutoFightEnum AutoUseSkill = AutoFightEnum::Disabled;
  bool isShowForceGuide = false, isShowWeakGuide = false, needShowWeakGuide = false;
  std::vector<std::shared_ptr<IconData>> m_IconList;                 // by slot
  Engine::Dictionary<int64_t, std::shared_ptr<IconData>> m_IconDic;  // the registered ones, by playerId
  Engine::Ref<Engine::Material> GrayMat;
  Engine::Ref<Engine::Node> m_SkillRoot, skill_base, WeakGuideGo, AutoFightBtn, ManualBtn;

 protected:
  explicit SkillHeads(UIBase& screen) : m_screen(screen) {}
  ~SkillHeads() = default;

  void InitHeads();
  void OnHeadsShown();
  void OnHeadsHidden();
  void UnloadHeadSprites();

 private:
  std::shared_ptr<IconData> HeadOf(int64_t playerId) const;
  std::vector<std::shared_ptr<IconData>> HeadsOfType(int32_t heroType) const;  // registered ones, in slot order
  void HideWeakGuide();

  UIBase& m_screen;
};

}  // namespace MavoGame
