#pragma once

#include "engine/scene/Component.h"
#include "net/driver/NetSocketProtocol.h"

// Gives the protocol its frames, and ends it with the program.
class NetSocketProtocolHelper : public Engine::Component {
 public:
  void OnFrame() override { NetSocketProtocol::OnUpdate(); }
  void OnQuitting() override { NetSocketProtocol::UnInit(); }

  static void Describe(Engine::TypeInfo<NetSocketProtocolHelper>& type);
};
