#pragma once

#include <cstdint>
#include <memory>

#include "base/containers/SafeQueue.h"
#include "net/transport/NetPacket.h"

// Packets that have done their work wait here for the next, because buffers that have grown needn't grow again.
// Connections may share them; any thread may call.
class SparePackets {
 public:
  static constexpr int32_t cMaxFreePacketNum = 100;

  std::shared_ptr<NetPacket> Take() {
    std::shared_ptr<NetPacket> packet = m_freeQueue.Pop();
    if (!packet) return std::make_shared<NetPacket>();
    packet->Reset();
    return packet;
  }
  // Not one that somebody else, a script perhaps, still reads.
  void Give(std::shared_ptr<NetPacket> packet) {
    if (packet.use_count() == 1) m_freeQueue.LimitPush(std::move(packet), cMaxFreePacketNum);
  }
  int32_t Count() const { return m_freeQueue.Count(); }

  static void Describe(Engine::TypeInfo<SparePackets>& type);

 private:
  SafeQueue<std::shared_ptr<NetPacket>> m_freeQueue;
};
