/*
 * Answers HTTP requests on a loopback port with whatever the handler returns. One thread accepts
 * connections, and each connection gets a thread that reads a request, records it, calls the
 * handler and sends the answer, until the client leaves. The mutex guards the lists that these
 * threads share with the test. Shutting down the sockets is what wakes blocked threads at the end.
 */
#include "support/HttpServer.h"

#include <arpa/inet.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <cstdlib>
#include <stdexcept>

namespace {

// A socket on a free port of loopback.
int Bind(uint16_t& port) {
  // The address below leaves the port at 0, so bind picks a free one and getsockname tells which.
  const int socket = ::socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
  sockaddr_in address{};
  address.sin_family = AF_INET;
  address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
  socklen_t size = sizeof address;
  auto* plain = reinterpret_cast<sockaddr*>(&address);
  if (bind(socket, plain, size) != 0 || getsockname(socket, plain, &size) != 0) {
    throw std::runtime_error("no free port on loopback");
  }
  port = ntohs(address.sin_port);
  return socket;
}

std::string AddressOf(uint16_t port) {
  return "http://127.0.0.1:" + std::to_string(port);
}

// Reads until `text` holds `size` bytes, or the client is gone.
bool ReadUntil(int client, std::string& text, size_t size) {
  char buffer[4096];
  while (text.size() < size) {
    const ssize_t count = recv(client, buffer, sizeof buffer, 0);
    if (count <= 0) return false;
    text.append(buffer, count);
  }
  return true;
}

// Without a header of this spelling the length is 0, and the request counts as having no body.
size_t LengthIn(const std::string& headers) {
  const std::string name = "Content-Length: ";
  const size_t place = headers.find(name);
  return place == headers.npos ? 0 : std::strtoul(headers.c_str() + place + name.size(), nullptr, 10);
}

// Takes the next request off `text`, which keeps what came after it.
bool ReadRequest(int client, std::string& text, HttpRequest& request) {
  size_t end;
  while ((end = text.find("\r\n\r\n")) == text.npos) {
    // Asking for one byte more than there is forces at least one recv, which may bring many bytes.
    if (!ReadUntil(client, text, text.size() + 1)) return false;
  }
  const size_t firstLine = text.find("\r\n");
  request.method = text.substr(0, text.find(' '));
  // For "GET /a HTTP/1.1" the method is "GET"; the path starts at 4 and has 6 - 3 - 1 = 2
  // characters, "/a".
  request.path =
      text.substr(request.method.size() + 1, text.find(' ', request.method.size() + 1) - request.method.size() - 1);
  // The count reaches two characters past `end`, so the last header keeps its line break too.
  request.headers = text.substr(firstLine + 2, end - firstLine);
  text.erase(0, end + 4);
  const size_t length = LengthIn(request.headers);
  if (!ReadUntil(client, text, length)) return false;
  request.body = text.substr(0, length);
  text.erase(0, length);
  return true;
}

// Doubles the body to at least 65536 bytes so that each send carries much: 1000 bytes become
// 128000. Ends when the client is gone or the destructor shuts the socket down; an empty body ends
// it at once, as send then returns 0.
void SendWithoutEnd(int client, std::string body) {
  while (!body.empty() && body.size() < 65536) body += body;
  while (send(client, body.data(), body.size(), MSG_NOSIGNAL) > 0) continue;
}

}  // namespace

// Bind fills in m_port while m_listener is initialized. The thread starts last, when all members
// that it uses exist.
HttpServer::HttpServer(Handler handler) : m_handler(std::move(handler)), m_listener(Bind(m_port)) {
  listen(m_listener, 16);
  m_accepting = std::thread([this] { Accept(); });
}

HttpServer::~HttpServer() {
  shutdown(m_listener, SHUT_RDWR);
  // After this join nobody adds clients or threads, so the loops below need no lock. Taking it
  // while joining could block a thread that still has to record its request.
  m_accepting.join();
  for (const int client : m_clients) shutdown(client, SHUT_RDWR);
  for (std::thread& thread : m_threads) thread.join();
  // Closed only after the joins, so no thread can use a descriptor number that has been given out
  // again.
  for (const int client : m_clients) close(client);
  close(m_listener);
}

void HttpServer::Accept() {
  for (;;) {
    const int client = accept(m_listener, nullptr, nullptr);
    if (client < 0) return;
    std::lock_guard lock(m_mutex);
    m_clients.push_back(client);
    m_threads.emplace_back([this, client] { Serve(client); });
  }
}

void HttpServer::Serve(int client) {
  // Lives as long as the connection, since one recv may already bring the start of the next
  // request.
  std::string text;
  HttpRequest request;
  while (ReadRequest(client, text, request)) {
    {
      std::lock_guard lock(m_mutex);
      m_requests.push_back(request);
    }
    // Called without the lock: handlers of several connections may run at once, and may ask the
    // server for its requests, which include this one.
    const HttpResponse response = m_handler(request);
    // With a body of 10 bytes and 5 missing, 15 are announced and 10 sent.
    const std::string length =
        "Content-Length: " + std::to_string(response.body.size() + response.missingBytes) + "\r\n";
    const std::string answer = "HTTP/1.1 " + std::to_string(response.status) + " Status\r\n" +
                               (response.isEndless ? "" : length) + response.headers + "\r\n" + response.body;
    // MSG_NOSIGNAL turns a lost client into an error here; otherwise SIGPIPE could end the test
    // program.
    if (send(client, answer.data(), answer.size(), MSG_NOSIGNAL) < 0) return;
    if (response.isEndless) return SendWithoutEnd(client, response.body);
    if (response.closesEarly) shutdown(client, SHUT_RDWR);
  }
}

std::string HttpServer::Address(const std::string& path) const {
  return AddressOf(m_port) + path;
}
std::vector<HttpRequest> HttpServer::Requests() const {
  std::lock_guard lock(m_mutex);
  return m_requests;
}
int HttpServer::Connections() const {
  std::lock_guard lock(m_mutex);
  return static_cast<int>(m_clients.size());
}

// The port was free a moment ago and is released without ever listening, so connecting to it is
// refused.
std::string ClosedAddress() {
  uint16_t port;
  close(Bind(port));
  return AddressOf(port);
}
