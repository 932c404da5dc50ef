#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <utility>
#include <vector>

namespace Engine {

// What a request asks.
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

// Answers to requests in place of the net, for tests.
class WebControl {
 public:
  // Asked inside Send. Without an answer the request stays open, and is asked for again whenever its owner looks.
  using Fake = std::function<std::optional<WebAnswer>(const WebCall&)>;
  // For all addresses that begin like this; of several the one given last counts.
  static void SetFake(std::string addressBeginning, Fake fake);
  static void SetFake(std::string addressBeginning, WebAnswer answer);
  static std::optional<Fake> FindFake(const std::string& address);
};

}  // namespace Engine
