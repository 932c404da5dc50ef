#pragma once

#include <cstdint>
#include <memory>

#include "base/containers/SafeQueue.h"
#include "net/transport/NetPacket.h"

// A pool of used packets, so that their buffers needn't grow again. Connections may share it; any thread may call.
class SparePackets {
 public:
  static constexpr int32_t cMaxFreePacketNum = 100;

  std::shared_ptr<NetPacket> Take() {
    std::shared_ptr<NetPacket> packet = m_freeQueue.Pop();
    if (!packet) return std::make_shared<NetPacket>();
    packet->Reset();
    return packet;
  }
  // A packet that something else still holds, a script perhaps, is not pooled.
  void Give(std::shared_ptr<NetPacket> packet) {
    if (packet.use_count() == 1) m_freeQueue.LimitPush(std::move(packet), cMaxFreePacketNum);
  }
  int32_t Count() const { return m_freeQueue.Count(); }

  static void Describe(Engine::TypeInfo<SparePackets>& type);

 private:
  SafeQueue<std::shared_ptr<NetPacket>> m_freeQueue;
};
