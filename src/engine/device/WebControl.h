#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <utility>
#include <vector>

namespace Engine {

// A web request as a fake sees it.
struct WebCall {
  std::string method;
  std::string address;
  std::vector<std::pair<std::string, std::string>> headers;
  std::string body;
};

struct WebAnswer {
  int32_t status = 200;  // 0 is a failed connection
  std::string content;   // or what the connection's error says
};

// Fake responses to web requests, for tests.
class WebControl {
 public:
  // Called inside Send. Without an answer the request stays open, and the fake is called again at each poll.
  using Fake = std::function<std::optional<WebAnswer>(const WebCall&)>;
  // Fakes all URLs with this prefix; of several matching fakes the one set last wins.
  static void SetFake(std::string addressBeginning, Fake fake);
  static void SetFake(std::string addressBeginning, WebAnswer answer);
  static std::optional<Fake> FindFake(const std::string& address);
};

}  // namespace Engine
