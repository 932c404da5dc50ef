#include "net/driver/Ask.h"

#include <utility>

#include "net/driver/NetSocketProtocol.h"

namespace {

// Lives in the frame of a routine, so the request ends with it.
struct OwnRequest {
  explicit OwnRequest(std::shared_ptr<NetReq> request) : request(std::move(request)) {}
  ~OwnRequest() { NetSocketProtocol::Withdraw(request); }
  OwnRequest(const OwnRequest&) = delete;

  const std::shared_ptr<NetReq> request;
};

}  // namespace

Engine::Routine Ask(std::shared_ptr<NetReq> request) {
  const OwnRequest own(request);
  NetSocketProtocol::AddRequest(request);
  while (!NetSocketProtocol::HasRequestFinish(request->m_seq_num)) co_await Engine::NextFrame();
  if (!request->isDone()) request->m_err_code = NetSocketProtocol::NET_ERR;  // somebody has dropped it
}
