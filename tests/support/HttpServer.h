#pragma once

#include <cstdint>
#include <functional>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

struct HttpRequest {
  std::string method;
  std::string path;
  std::string headers;  // all lines as they came
  std::string body;
};

struct HttpResponse {
  int status = 200;
  std::string body = {};
  std::string headers = {};  // "Name: value\r\n"
  size_t missingBytes = 0;   // announced but never sent: the client waits for them
  bool closesEarly = false;  // the connection ends in place of the missing bytes
  bool isEndless = false;    // no length is announced, and the body is sent again and again
};

// A web server on loopback, on a port of its own, for as long as it lives. The handler runs on the server's threads.
class HttpServer {
 public:
  using Handler = std::function<HttpResponse(const HttpRequest&)>;
  explicit HttpServer(Handler handler);
  ~HttpServer();
  HttpServer(const HttpServer&) = delete;
  HttpServer& operator=(const HttpServer&) = delete;

  std::string Address(const std::string& path) const;
  std::vector<HttpRequest> Requests() const;
  int Connections() const;

 private:
  void Accept();
  void Serve(int client);

  Handler m_handler;
  int m_listener;
  uint16_t m_port;
  mutable std::mutex m_mutex;
  std::vector<HttpRequest> m_requests;
  std::vector<int> m_clients;
  std::vector<std::thread> m_threads;
  std::thread m_accepting;
};

// An address of loopback where nobody listens.
std::string ClosedAddress();
