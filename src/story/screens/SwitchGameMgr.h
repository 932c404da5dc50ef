#pragma once

#include <cstdint>
#include <vector>

#include "engine/scene/Component.h"
#include "engine/values/TypeInfoFwd.h"
#include "engine/values/Value.h"

// A testers' switch between story content and the fight game, whose camera and shadows it shows only during a stage
// that PlayFightGame has started. In development builds the key H starts stage 1.
class SwitchGameMgr final : public Engine::Component {
 public:
  static inline Engine::Ref<SwitchGameMgr> instance;
  std::vector<Engine::Ref<Engine::Node>> FightGameObjects;

  static SwitchGameMgr* GetInstance() { return instance; }
  void ShowFightGame(bool show);
  void PlayFightGame(int32_t mapId);
  void OnFightGameEnd(const Engine::Value& /*result*/) { ShowFightGame(false); }

  void OnStart() override;
  void OnFrame() override;
  void OnDestroyed() override;

  static void Describe(Engine::TypeInfo<SwitchGameMgr>& type);
};
