#pragma once

#include <string_view>

#include "engine/scene/Component.h"
#include "engine/values/TypeInfoFwd.h"

// Short messages for player analytics: each is one datagram, which nobody acknowledges or sends again.
//
// Any thread may queue a message. One leaves in a frame at most, when the last one has left. Until the collector's
// address is known they wait; of more than a thousand the oldest go.
class UDPSender {
 public:
  static void Init();  // looks the collector up

  // With the player, the device, the time and the build appended, or with device and app alone.
  static void sendMessage(std::string_view message);
  static void sendMessageOnlyDeviceid(std::string_view message);

  static void RealSendMessage();  // once a frame
};

// Updates the sender each frame.
class UDPSenderHelper : public Engine::Component {
 public:
  void OnFrame() override { UDPSender::RealSendMessage(); }

  static void Describe(Engine::TypeInfo<UDPSenderHelper>& type);
};
