/*
 * Wraps a log text as JSON under "content" in a request and queues it through NetSocketProtocol.
 * The number returned is the one that the callbacks get.
 */
#include "net/driver/OperateLog.h"

#include "net/driver/NetReqQueue.h"
#include "net/driver/NetSocketProtocol.h"

bool OperateLog::IsConnected() {
  return NetSocketProtocol::IsConnected();
}

int32_t OperateLog::Send(std::string_view content, int32_t seconds, const Answer& success, const Answer& failure) {
  const auto request = std::make_shared<NetReq>("operate_log", 2003, 12);
  const JSONObject parameters(JSONObject::Type::OBJECT);
  parameters.AddField("content", JSONObject::StringJson(content));
  request->AddJsonParam(parameters.print());
  // Zero or less keeps the time-out that the request was made with.
  if (seconds > 0) request->m_time_out = static_cast<float>(seconds);
  const auto answering = [](const Answer& answer) -> NetReq::Callback {
    if (answer.IsEmpty()) return {};
    return [answer](const std::shared_ptr<NetReq>& request) { answer(request->m_seq_num); };
  };
  request->m_suc_callback = answering(success);
  request->m_fail_callback = answering(failure);
  // Without callbacks nobody hears the outcome, so no answer is awaited and SendPkg frees the slot
  // once it is sent.
  request->m_need_response = !success.IsEmpty() || !failure.IsEmpty();
  NetSocketProtocol::AddRequest(request);
  return request->m_seq_num;
}

int32_t OperateLog::GetAndClearMaxCount() {
  return NetReqQueue::GetAndClearMaxCount();
}
