#pragma once

#include "base/runtime/Singleton.h"

namespace MavoGame {

// The registry of the managers that present the fight: views, resources, entities, camera, sound, timelines. The client
// updates it every frame, whether a stage runs or not.
class GameClientMgr : public SingletonManager<GameClientMgr> {
 public:
  // Creates and initialises all. It may run again: the managers stay the same ones.
  void InitClientLogic();
  void Update(float fTime, float fDTime) override;

  void Stop() { m_Destory = true; }  // UnClientLogice at the end of the next update
  void UnClientLogice();             // ends all views, and forgets the effects, which stay

  static void Describe(Engine::TypeInfo<GameClientMgr>& type);

 private:
  BaseSingleton* m_viewList = nullptr;
  bool m_Destory = false;
};

}  // namespace MavoGame
