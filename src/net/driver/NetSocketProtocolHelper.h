#pragma once

#include "engine/scene/Component.h"
#include "net/driver/NetSocketProtocol.h"

// Updates the protocol each frame, and shuts it down with the program.
class NetSocketProtocolHelper : public Engine::Component {
 public:
  void OnFrame() override { NetSocketProtocol::OnUpdate(); }
  void OnQuitting() override { NetSocketProtocol::UnInit(); }

  static void Describe(Engine::TypeInfo<NetSocketProtocolHelper>& type);
};
