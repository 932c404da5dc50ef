#pragma once

#include "engine/scene/Node.h"
#include "engine/values/Conversion.h"

namespace MavoGame {

// What an entity of the fight game is.
enum class eEntityType { eNone, eBoneEntity, eBattleEntity, eSceneEntity, eEffectEntity, eSoundEntity, eSpriteEntity };

// The layers of the scene that the fight game uses.
enum KedriLayer : int32_t {
  eEL_Default = 0,
  eEL_Dynamic = 4,
  eEL_UI = 5,
  eEL_Effect = 10,
  eEL_Sound = 11,
  eEL_Static = 12,
  eEL_Floor = 14,
  eEL_Photo = 15,
  eEL_Timeline1 = 16,
  eEL_Timeline2 = 17,
  eMainCity = 18
};

// What an entity shows and where. The entity keeps this very object and writes into it, so each needs its own.
struct EntityBaseInfo {
  int32_t m_resID = 0;
  std::string m_strName;  // when it is given, the resource is loaded by this name
  Engine::Vector3 m_vPos;
  Engine::Vector3 m_vRotate;  // degrees
  Engine::Vector3 m_vScale{1, 1, 1};

  // Only kept for the scripts.
  bool m_bStatic = false;
  int32_t m_lightMapIndexNum = 0;
  std::optional<Engine::Array<int32_t>> m_lightMapIndex;
  std::optional<Engine::Array<Engine::Vector4>> m_lightMapScaleOffset;
  int32_t m_envSoundNum = 0;
  std::optional<Engine::Array<int32_t>> m_envSoundResId;

  Engine::Ref<Engine::Node> m_parent;
  int32_t m_ilayer = 0;
  int32_t m_order = 0;  // added to each renderer's own sorting order
  bool m_active = true;
  float m_soundVolume = 0;
  int32_t m_soundType = 0;  // a SoundType
  bool m_soundLoop = false;

  static void Describe(Engine::TypeInfo<EntityBaseInfo>& type);
};

}  // namespace MavoGame
