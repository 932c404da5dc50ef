#pragma once

#include "engine/scene/Routine.h"
#include "net/http/NetHttp.h"

// Updates NetHttp each frame, and asks for the player's IP address from time to time.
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
