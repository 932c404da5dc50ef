#pragma once

#include "base/runtime/Singleton.h"
#include "framework/runtime/entities/NewEntity.h"

namespace MavoGame {

// Each is also the id of the shader's resource.
enum class eShaderRes {
  eAlphaDiffuse = 21,
  eNihility = 22,
  eRim = 23,
  eAlphaMask = 31,
  eButtonDark = 32,
  eButtonGray = 33,
  eButtonLight = 34,
  eUIMatAnim = 35,
  eTwinkle = 36,
  eMax = 37
};

// Those from eColorToBlack to eStone change nothing; only their time runs. eTwinkle changes only surfaces whose own
// shader has "_TwinkleColor" and "_TwinkleBlendValue".
enum class eShaderType {
  eAlphaToHalf,
  eAlphaToHide,
  eNihility,
  eRim,
  eColorToBlack,
  eOutLine,
  eDissolve,
  eStone,
  eTwinkle
};

struct EntityShaderInfo {
  std::shared_ptr<NewEntity> entity;
  eShaderType type = eShaderType::eAlphaToHalf;
  Engine::Colour color;
  bool bAutoEnd = false;  // it is forgotten when its time is up; the surface stays as it is then
  float showTime = 0, curTime = 0;
  Engine::Callback<void()> showEnd;
};

// Keeps the fight game's special shaders loaded, and drives the materials of entities that have a timed shader effect.
// Start and end an effect through NewEntity::SetShader and RemoveShader, which also restore the entity's own shaders.
class ShaderMgr : public ServerSingleton<ShaderMgr> {
 public:
  // `loaded` hears how many of how many are there. A missing shader counts too.
  void LoadAllShader(Engine::Callback<void(int32_t, int32_t)> loaded = nullptr);
  Engine::Shader* GetShader(eShaderRes res) const;

  void AddShader(EntityShaderInfo info);  // in place of the entity's running effect
  void RemoveShader(int32_t entHid) { m_entityMap.Remove(entHid); }
  void Update(float fTime, float fDTime) override;

  static void Describe(Engine::TypeInfo<ShaderMgr>& type);

 private:
  void OnShaderLoaded(const std::shared_ptr<Resource>& res);
  void Advance(int32_t handle, float seconds);

  Engine::Dictionary<int32_t, Engine::Ref<Engine::Shader>> m_dicShaer;
  std::vector<std::shared_ptr<Resource>> m_resources;
  Engine::Callback<void(int32_t, int32_t)> m_onShaderLoaded;
  int32_t m_curNum = 0, m_maxNum = 0;
  int32_t m_loadNumber = 0;  // tells the answers to an earlier LoadAllShader
  Engine::Dictionary<int32_t, std::shared_ptr<EntityShaderInfo>> m_entityMap;
};

}  // namespace MavoGame
