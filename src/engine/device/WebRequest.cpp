/*
 * Turns the owner's calls into work on a transfer that is shared with the serving thread. The
 * setters fill it in before Send, which looks for a fake first and otherwise queues the transfer
 * for the thread. From then on both sides hold it, so it outlives a request that is destroyed
 * early. Results are read only after IsDone, since until then the thread may still be writing
 * them.
 */
#include "engine/device/WebRequest.h"

#include <algorithm>

#include "engine/device/WebTransfer.h"
#include "engine/values/Characters.h"
#include "engine/values/Error.h"

namespace Engine {
namespace {

std::shared_ptr<WebTransfer> MakeTransfer(std::string method, std::string address, std::string body = {}) {
  auto transfer = std::make_shared<WebTransfer>();
  transfer->call = {std::move(method), std::move(address), {}, std::move(body)};
  return transfer;
}

}  // namespace

WebRequest::WebRequest(std::shared_ptr<WebTransfer> transfer) : m_transfer(std::move(transfer)) {}
WebRequest::WebRequest(std::string address) : WebRequest(MakeTransfer("GET", std::move(address))) {}
WebRequest::WebRequest(WebRequest&&) noexcept = default;

// The old transfer goes to the other request, whose destructor aborts it; until then it goes on.
WebRequest& WebRequest::operator=(WebRequest&& other) noexcept {
  std::swap(m_transfer, other.m_transfer);
  return *this;
}

WebRequest::~WebRequest() {
  // Null after the request was moved into a new one.
  if (m_transfer) m_transfer->Abort();
}

WebRequest WebRequest::Post(std::string address, std::string body) {
  return WebRequest(MakeTransfer("POST", std::move(address), std::move(body)));
}
WebRequest WebRequest::Delete(std::string address) {
  return WebRequest(MakeTransfer("DELETE", std::move(address)));
}

void WebRequest::SetHeader(std::string_view name, std::string_view value) {
  // The length 3 takes the zero byte into the set. A line break in a value would begin another
  // header, and a zero byte would end the line early for libcurl.
  const std::string_view lineEnds("\r\n\0", 3);
  if (name.find_first_of(lineEnds) != name.npos || value.find_first_of(lineEnds) != value.npos) {
    throw ArgumentError("A web request header must not contain a line break.");
  }
  m_transfer->call.headers.emplace_back(name, value);
}
void WebRequest::SetTimeout(double seconds) {
  m_transfer->timeout = seconds;
}
void WebRequest::SetLongestAnswer(int64_t bytes) {
  m_transfer->longest = bytes;
}
void WebRequest::SetReceiver(Receiver receiver) {
  m_transfer->receiver = std::make_shared<const Receiver>(std::move(receiver));
}

void WebRequest::Send() {
  if (m_transfer->Start()) Serve(m_transfer);
}
void WebRequest::Wait() const {
  m_transfer->Wait();
}
void WebRequest::Abort() {
  m_transfer->Abort();
}

bool WebRequest::IsDone() const {
  return m_transfer->IsDone();
}
int64_t WebRequest::ReceivedBytes() const {
  return m_transfer->Received();
}
// 512 of 2048 bytes give 0.25. A finished request gives 1 even if it failed.
float WebRequest::Progress() const {
  if (IsDone()) return 1;
  const int64_t expected = m_transfer->Expected();
  return expected <= 0 ? 0 : std::min(1.0f, static_cast<float>(ReceivedBytes()) / static_cast<float>(expected));
}

const std::string& WebRequest::ErrorText() const {
  static const std::string none;
  return IsDone() ? m_transfer->Error() : none;
}
int32_t WebRequest::Status() const {
  return IsDone() ? m_transfer->Status() : 0;
}
// Until the end an empty vector stands in, because the thread may still be growing the real one.
const std::vector<uint8_t>& WebRequest::Data() const {
  static const std::vector<uint8_t> none;
  return IsDone() ? m_transfer->Data() : none;
}
std::string WebRequest::Text() const {
  const std::vector<uint8_t>& data = Data();
  return std::string(WithoutByteOrderMark({reinterpret_cast<const char*>(data.data()), data.size()}));
}

}  // namespace Engine
