#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {

class WebTransfer;

// A request to a web server, or for a file by its URL: file://<path>, or jar:file://<archive>!/<entry>.
//
// Once sent it goes on by itself, whether frames pass or not: its owner may block on it or poll once a frame.
// Server certificates are verified; redirects are followed. Any thread may own a request; the end of the request ends
// the transfer. Neither URLs nor headers are ever logged, so error texts don't hold them.
class WebRequest {
 public:
  explicit WebRequest(std::string address);  // GET
  static WebRequest Post(std::string address, std::string body);
  static WebRequest Delete(std::string address);
  WebRequest(WebRequest&&) noexcept;
  WebRequest& operator=(WebRequest&&) noexcept;
  ~WebRequest();

  // Before it is sent.
  void SetHeader(std::string_view name, std::string_view value);
  void SetTimeout(double seconds);  // for the whole transfer; 0 is no limit
  // An answer of more bytes fails. Without this call 1 MiB may come over the network; files are read whatever their
  // size.
  void SetLongestAnswer(int64_t bytes);
  // Takes the content of a successful answer piece by piece, with the answer's status, on a thread of the device that
  // serves all requests: it must not wait for anything. An error that it throws ends the request with the error's
  // message.
  using Receiver = std::function<void(std::span<const uint8_t>, int32_t)>;
  void SetReceiver(Receiver receiver);

  void Send();
  void Wait() const;
  // From any thread. When it returns the receiver is not called any more, and nothing that it holds is touched.
  void Abort();

  bool IsDone() const;
  float Progress() const;  // 0 to 1; 0 as long as the length is unknown
  int64_t ReceivedBytes() const;

  // Valid once it is done. Without a status from 200 to 299 there is an error text: either the connection failed, or
  // the server answered with another status, and then its content is here too.
  bool HasFailed() const { return !ErrorText().empty(); }
  bool IsConnectionError() const { return HasFailed() && Status() == 0; }
  const std::string& ErrorText() const;
  int32_t Status() const;  // 0 without an answer
  const std::vector<uint8_t>& Data() const;
  std::string Text() const;  // without its byte-order mark

 private:
  explicit WebRequest(std::shared_ptr<WebTransfer> transfer);
  std::shared_ptr<WebTransfer> m_transfer;
};

}  // namespace Engine
