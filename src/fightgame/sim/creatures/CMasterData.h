#pragma once

#include <string>

#include "base/runtime/Singleton.h"
#include "fightgame/sim/stage/Enumerations.h"

namespace MavoGame {

// The local player's account values, by CreatureProp. The client hands a stage the actor id at its start; level, money
// and rating are for scripts, and 0 until they set them. All outlast the stages.
class CMasterData : public ServerSingleton<CMasterData> {
 public:
  int32_t GetPropNum(int32_t propType) const {
    const int32_t* value = m_dicCreaturePropNum.Find(propType);
    return value ? *value : 0;
  }
  void SetPropNum(int32_t propType, int32_t value) { m_dicCreaturePropNum.Set(propType, value); }
  void AddPropNum(int32_t propType, int32_t delta) { SetPropNum(propType, GetPropNum(propType) + delta); }
  // A change that comes from outside. It can set level, money, experience and rating, but not the actor id.
  void ApplyAttrs(int32_t id, int32_t value) {
    if (id >= CREATURE_PROPID_LEVEL && id <= CREATURE_PROPID_DAN) SetPropNum(id, value);
  }

  const std::string& GetName() const { return m_strName; }
  void SetName(std::string name) { m_strName = std::move(name); }

  static void Describe(Engine::TypeInfo<CMasterData>& type);

 private:
  std::string m_strName = "测试角色";
  Engine::Dictionary<int32_t, int32_t> m_dicCreaturePropNum;
};

}  // namespace MavoGame
