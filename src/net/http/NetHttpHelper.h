#pragma once

#include "engine/scene/Routine.h"
#include "net/http/NetHttp.h"

// Gives the packages their frames, and asks for the player's address from time to time.
class NetHttpHelper : public Engine::Component {
 public:
  void OnStart() override;
  void OnFrame() override {
    if (NetHttp::HasPackage()) StartRoutine(NetHttp::SendRequest());
  }
  void StartGetIp() { StartRoutine(NetHttp::SendUrlReq()); }
  void StopAll() { StopAllRoutines(); }

  static void Describe(Engine::TypeInfo<NetHttpHelper>& type);
};
