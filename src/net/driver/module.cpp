/*
 * Registers the network driver's classes with the engine's type descriptions. Each Describe
 * function fills the TypeInfo it is handed with the fields, constructors, base or methods of one
 * class, and DescribeDriver adds the types to the ClassRegistry. Methods are bound to names given
 * as strings, so these lists have to be kept in step with the class declarations by hand. The
 * functions keep no state of their own.
 */
#include "net/module.h"

#include "engine/values/Fields.h"
#include "net/driver/NetReqQueue.h"
#include "net/driver/NetSocketProtocolHelper.h"

// No constructor is registered for the queue, unlike for the two heartbeats below.
void NetReqQueue::Describe(Engine::TypeInfo<NetReqQueue>& type) {
  using Q = NetReqQueue;
  Engine::DescribeFields<&Q::MAX_SENDING_LIST_SIZE, &Q::MAX_TOTAL_LIST_SIZE, &Q::MAX_REQUEST_QUEUE_COUNT,
                         &Q::needNetReqQueueLock>(type);
  // The compiler checks the member pointer but not the string beside it. When a method is renamed
  // in C++, its registered name stays the old one until the string is changed too.
  type.Method<&Q::CanSendRequest>("CanSendRequest")
      .Method<&Q::CanWaitRequest>("CanWaitRequest")
      .Method<&Q::HaveWaitRequest>("HaveWaitRequest")
      .Method<&Q::AddSendRequest>("AddSendRequest")
      .Method<&Q::RemoveSendRequest>("RemoveSendRequest")
      .Method<&Q::AddWaitingRequest>("AddWaitingRequest")
      .Method<&Q::RemoveWaitingRequest>("RemoveWaitingRequest")
      .Method<&Q::RemoveLowPriorityWaitingRequest>("RemoveLowPriorityWaitingRequest")
      .Method<&Q::CheckWaitingList>("CheckWaitingList")
      .Method<&Q::CheckWaitingRequestLinkedList>("CheckWaitingRequestLinkedList")
      .Method<&Q::CheckLowPriorityWaitingRequestLinkedList>("CheckLowPriorityWaitingRequestLinkedList")
      .Method<&Q::ClearAllRequests>("ClearAllRequests")
      .Method<&Q::ClearRequestsByCommand>("ClearRequestsByCommand")
      .Method<&Q::GetAndClearMaxCount>("GetAndClearMaxCount")
      .Method<&Q::SetMaxSendingListSize>("SetMaxSendingListSize")
      .Method<&Q::SetMaxTotalListSize>("SetMaxTotalListSize");
}

void NetSocketHeartbeat::Describe(Engine::TypeInfo<NetSocketHeartbeat>& type) {
  using H = NetSocketHeartbeat;
  type.Constructor<>();
  Engine::DescribeFields<&H::CanSend>(type);
  type.Method<&H::Init>("Init")
      .Method<&H::UpdateLastSendTime>("UpdateLastSendTime")
      .Method<&H::CheckSendHeartBeat>("CheckSendHeartBeat");
}

void NetSocketPushHeartbeat::Describe(Engine::TypeInfo<NetSocketPushHeartbeat>& type) {
  // Only the base and a constructor are named; CanSend, Init and the other shared members are
  // described once, for NetSocketHeartbeat.
  type.Base<NetSocketHeartbeat>().Constructor<>();
}

// The body is empty, so the type gets no fields or methods here, although DescribeDriver adds it
// to the registry.
void NetSocketProtocolHelper::Describe(Engine::TypeInfo<NetSocketProtocolHelper>&) {}

void NetSocketProtocol::Describe(Engine::TypeInfo<NetSocketProtocol>& type) {
  using P = NetSocketProtocol;
  // Static members go through the same call as those of an object: NET_ERR, for one, is read as
  // NetSocketProtocol::NET_ERR without an instance.
  Engine::DescribeFields<&P::onReceivePushData, &P::onDataTableUpdates, &P::onServerRestart, &P::m_main_heartbeat,
                         &P::m_push_heartbeat, &P::NET_ERR, &P::NEED_RECONNECT_ERROR, &P::NEED_RESEND_HEADER_ERROR,
                         &P::NEED_RESEND_EXTRA_INFO_ERROR>(type);
  // Connect is overloaded, so its bare address would be ambiguous; Pick selects one by its
  // signature. Both overloads share one registered name and differ in the leading bool.
  type.Method<&P::Init>("Init")
      .Method<&P::UnInit>("UnInit")
      .Method<Engine::Pick<void(const std::string&, int32_t)>(&P::Connect)>("Connect")
      .Method<Engine::Pick<void(bool, const std::string&, int32_t)>(&P::Connect)>("Connect")
      .Method<&P::HeartBeatStart>("HeartBeatStart")
      .Method<Engine::Pick<void()>(&P::Reconnect)>("Reconnect")
      .Method<&P::IsConnected>("IsConnected")
      .Method<&P::Disconnect>("Disconnect");
  type.Method<&P::AddRequest>("AddRequest")
      .Method<&P::GetWaitRequestByCommand>("GetWaitRequestByCommand")
      .Method<&P::PopWaitRequestByCommand>("PopWaitRequestByCommand")
      .Method<&P::RemoveRequest>("RemoveRequest")
      .Method<&P::HasRequestFinish>("HasRequestFinish")
      .Method<&P::ClearRequest>("ClearRequest")
      .Method<&P::SetAllReqTimeOut>("SetAllReqTimeOut")
      .Method<&P::AddLowPriorityCmd>("AddLowPriorityCmd")
      .Method<&P::RemoveLowPriorityCmd>("RemoveLowPriorityCmd")
      .Method<&P::IsLowPriorityCmd>("IsLowPriorityCmd");
  type.Method<&P::OnUpdate>("OnUpdate")
      .Method<&P::SendPkg>("SendPkg")
      .Method<&P::HandleCanProcessReq>("HandleCanProcessReq")
      .Method<&P::HandleReceivePkg>("HandleReceivePkg")
      .Method<&P::ProcessReqTimeOut>("ProcessReqTimeOut")
      .Method<&P::SetSession>("SetSession")
      .Method<&P::SetOnServerRestart>("SetOnServerRestart")
      .Method<&P::SetDebugResponseReceiveCallback>("SetDebugResponseReceiveCallback");
}

void DescribeDriver(Engine::ClassRegistry& registry) {
  registry.Add<NetReqQueue>();
  registry.Add<NetSocketHeartbeat>();
  registry.Add<NetSocketPushHeartbeat>();
  registry.Add<NetSocketProtocol>();
  // Nested types get entries of their own beside that of the class around them.
  registry.Add<NetSocketProtocol::REQUEST_STATUS>();
  registry.Add<NetSocketProtocol::NetChannel>();
  registry.Add<NetSocketProtocolHelper>();
}
