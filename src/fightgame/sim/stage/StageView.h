#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "engine/values/Callback.h"
#include "engine/values/PluggedIn.h"
#include "engine/values/TypeInfoFwd.h"
#include "engine/values/Vectors.h"
#include "fightgame/sim/stage/Enumerations.h"

namespace MavoGame {

class CCreature;
class CPlayer;
class ThingView;
enum class eSkillShowType;

// What floats above a creature's head.
enum class eShowHeadType { None, Player_AllShow, Player_HEROShow, Player_FriendShow, Explore_Camp };

// What a creature's view is made from.
struct MtCreatureInfo {
  int32_t skinId = 0, resId = 0;
  int32_t layer = 4;
  Engine::Vector3 startPos, startDir, bodyScale;
  int32_t dAnimaId = 0;  // the entrance animation
  eShowHeadType headType = eShowHeadType::None;
  std::string name;
  float headPos = 0;  // the height of the head bar
  int64_t objId = 0;
  eMonsterType monsterType = eMonsterType::MONSTER_TYPE_NONE;
  int32_t entityType = 2;  // an eEntityType: the battle entity
  Engine::Vector3 blockPos;
  int32_t entHid = 0;  // an entity to adopt; below 1 a new one is made

  static void Describe(Engine::TypeInfo<MtCreatureInfo>& type);
};

// An effect at a place in the scene: the arguments of CEffectMgr::Create.
struct EffectRequest {
  int32_t effectId = 0;
  Engine::Vector3 pos = {}, rotation = {};
  float lifeTime = 0;  // seconds; 0 is the table's
  float scale = 1;
  Engine::Callback<void(int32_t handle)> onLoaded = {};
};

// The port from a stage to all that is seen and heard. The plain form shows nothing, and the stage plays the same:
// its answers (views, handles, a flag for the run animation) only ever go back to a view.
class StageView : public Engine::PluggedIn<StageView> {
 public:
  virtual ~StageView() = default;

  // Either may answer null. `isLocalHero` is for SetMaster; `onLoaded` runs when the entity is there.
  virtual std::shared_ptr<ThingView> CreateCreatureView(const MtCreatureInfo& /*info*/, bool /*isLocalHero*/,
                                                        Engine::Callback<void()> /*onLoaded*/) {
    return nullptr;
  }
  virtual std::shared_ptr<ThingView> CreateSkillView(eSkillShowType /*showType*/) { return nullptr; }
  // The camera follows its view, and the battle controls are shown for it.
  virtual void OnLocalHeroShown(const CPlayer& /*hero*/) {}

  // Effects go by handle, 0 for none. A handle may be stale, and only DestroyEffect concerns one that still loads.
  virtual int32_t CreateEffect(const EffectRequest& /*request*/) { return 0; }
  virtual void DestroyEffect(int32_t /*handle*/) {}
  virtual void AimEffect(int32_t /*handle*/, Engine::Vector3 /*pos*/, Engine::Vector3 /*forward*/) {}
  virtual void ShapeEffect(int32_t /*handle*/, Engine::Vector3 /*localScale*/, Engine::Vector3 /*localAngles*/) {}
  virtual void PlaySound(int32_t /*soundId*/, std::optional<Engine::Vector3> /*pos*/) {}
  virtual void RemoveSound(int32_t /*handle*/) {}

  // The battle controls.
  virtual void RefreshPlayerHP(const CPlayer& /*hero*/) {}
  virtual void RefreshPlayerEnergy(const CPlayer& /*hero*/) {}
  virtual void RefreshBulletNum(const CPlayer& /*hero*/) {}
  virtual void UpdateSkillCd(int32_t /*heroId*/, int32_t /*cdId*/, float /*seconds*/) {}
  virtual void SetFirstJoyStick() {}
  virtual void SetCrossHairPos(const CCreature* /*target*/) {}
  virtual void SetPressShooting(bool /*isPressed*/) {}
  virtual void SetShootCollectBtnActive(bool /*active*/) {}
  virtual void UpdateMasterBattle(bool /*isAi*/) {}
  virtual bool IsInCombat() { return false; }

  // Tips and captions.
  virtual void ShowWarning(bool /*toShow*/) {}  // the local hero was hit
  virtual void ShowEnemyWarning(bool /*clickToHide*/) {}
  virtual void ShowBossWarning(bool /*stopGame*/) {}
  virtual void OnClickBossWarning() {}
  virtual void ShowCaption(std::string_view /*text*/, int32_t /*milliseconds*/) {}

  // The camera.
  virtual void PlayEnterShoot(bool /*atOnce*/) {}
  virtual void PlayExitShoot(bool /*atOnce*/) {}
  virtual void SetPerspective(bool /*isOn*/) {}
};

}  // namespace MavoGame
