/*
 * Checks web requests against a local HTTP server, files, zip archives and fakes. Answer is the
 * server's whole site; Sent and Done start a request and hand it back, Done after waiting for its
 * end. Requests finish without help from the main thread's frames, so a result that belongs on
 * that thread goes through Post. The fixture also demands after every test that nothing was
 * logged, since failures are told through the request alone.
 */
#include "engine/device/WebRequest.h"

#include <gtest/gtest.h>
#include <zip.h>

#include <atomic>
#include <future>

#include "engine/device/ClockControl.h"
#include "engine/device/Files.h"
#include "engine/device/WebControl.h"
#include "engine/device/WorkControl.h"
#include "engine/scene/SceneControl.h"
#include "engine/values/Error.h"
#include "support/HttpServer.h"
#include "support/LogCapture.h"
#include "support/TemporaryFolder.h"

using namespace Engine;

namespace {

// Answers by path: a plain page, a redirection to it, one that leads to a local file, a body of
// 3,000,000 bytes, and one with 9 bytes missing, which keeps its request open until it times out
// or is aborted. Other paths get a 404 with a body.
HttpResponse Answer(const HttpRequest& request) {
  if (request.path == "/ok") return {.body = "fine"};
  if (request.path == "/moved") return {.status = 302, .body = "elsewhere", .headers = "Location: /ok\r\n"};
  if (request.path == "/local") return {.status = 302, .headers = "Location: file:///etc/hostname\r\n"};
  if (request.path == "/large") return {.body = std::string(3'000'000, 'x')};
  if (request.path == "/slow") return {.body = "beginning", .missingBytes = 9};
  return {.status = 404, .body = "no page"};
}

class WebRequestTest : public testing::Test {
 protected:
  ~WebRequestTest() override {
    EXPECT_TRUE(log.Lines().empty());  // nothing is told of any request
    SceneControl::Reset();
  }

  static WebRequest Sent(WebRequest request) {
    // The request is returned while it runs, so moving it must not disturb the transfer.
    request.Send();
    return request;
  }
  static WebRequest Done(WebRequest request) {
    request.Send();
    request.Wait();
    return request;
  }
  void MakeArchive(const std::string& path, const std::string& entry, const std::string& content) {
    zip_t* archive = zip_open(path.c_str(), ZIP_CREATE, nullptr);
    // With 0 as its last argument libzip does not take over the buffer; content has to stay alive
    // until zip_close, which is what writes the archive.
    zip_file_add(archive, entry.c_str(), zip_source_buffer(archive, content.data(), content.size(), 0), 0);
    ASSERT_EQ(zip_close(archive), 0);
  }

  LogCapture log;
  TemporaryFolder folder;
  HttpServer server{Answer};
};

TEST_F(WebRequestTest, AWorkerFetchesAndPostsItsResultToTheNextFrame) {
  std::string result;
  WorkControl::BeginFrame();
  RunOnWorker([&] {
    std::string text = Done(WebRequest(server.Address("/ok"))).Text();
    // The text is copied into the action, because the worker's variable is gone by the time the
    // action runs; result outlives both.
    Post([&result, text] { result = text; });
  });
  WorkControl::WaitForWorkers();
  // The action was posted after this frame began, so it has to wait for the next one.
  WorkControl::RunPosted();
  EXPECT_EQ(result, "");
  WorkControl::BeginFrame();
  WorkControl::RunPosted();
  EXPECT_EQ(result, "fine");
}

TEST_F(WebRequestTest, TellsAFailedConnectionFromAnHttpError) {
  const WebRequest missing = Done(WebRequest(server.Address("/missing")));
  EXPECT_TRUE(missing.HasFailed());
  // An HTTP error is still an answer: it has a status and a body. Without an answer the status is
  // 0.
  EXPECT_FALSE(missing.IsConnectionError());
  EXPECT_EQ(missing.Status(), 404);
  EXPECT_EQ(missing.Text(), "no page");

  const WebRequest closed = Done(WebRequest(ClosedAddress() + "/secret"));
  EXPECT_TRUE(closed.IsConnectionError());
  EXPECT_EQ(closed.Status(), 0);
  // The error text may be shown or logged, so it must not name the host.
  EXPECT_EQ(closed.ErrorText().find("127.0.0.1"), std::string::npos);
}

TEST_F(WebRequestTest, ReadsInsideTheInstalledPackageWhileTheMainThreadWaits) {
  const std::string archive = folder / "app.zip";
  MakeArchive(archive, "assets/config/game_config.txt", "settings");
  // The doubled slash has to find the entry that is stored with a single one.
  WebRequest request("jar:file://" + archive + "!/assets//config/game_config.txt");
  request.Send();
  // No frame runs in this loop, so the request must finish without any work on the main thread.
  while (!request.IsDone()) {
  }
  EXPECT_EQ(request.Text(), "settings");
  EXPECT_FALSE(request.HasFailed());
  EXPECT_TRUE(Done(WebRequest("jar:file://" + archive + "!/assets/other.txt")).IsConnectionError());

  // A new archive takes the same path, as after an update; entries remembered from the old one
  // would give a wrong answer.
  Files::Delete(archive);
  MakeArchive(archive, "assets/other.txt", "updated");
  EXPECT_EQ(Done(WebRequest("jar:file://" + archive + "!/assets/other.txt")).Text(), "updated");
  EXPECT_TRUE(Done(WebRequest("jar:file:///missing.zip!/a")).IsConnectionError());
}

TEST_F(WebRequestTest, ReadsFiles) {
  // The name itself contains "%ba", which is also a valid escape. The path as written and its
  // escaped form, where %25 stands for the percent sign, must both find the file.
  const std::string path = folder / "ui%ba r";
  Files::Write(path, std::string("\xEF\xBB\xBFtext"));
  for (const std::string& written : {path, std::string(folder / "ui%25ba%20r")}) {
    const WebRequest request = Done(WebRequest("file://" + written));
    EXPECT_EQ(request.Text(), "text") << written;
    // Data keeps the byte order mark that Text drops: 3 + 4 = 7 bytes.
    EXPECT_EQ(request.Data().size(), 7u);
    EXPECT_EQ(request.Progress(), 1);
  }
  EXPECT_TRUE(Done(WebRequest("file://" + path + "x")).HasFailed());
  EXPECT_TRUE(Done(WebRequest("file://" + path + std::string(300, 'x'))).HasFailed());  // no system has such names
}

TEST_F(WebRequestTest, SendsWhatItIsTold) {
  // The length is given because a zero byte would otherwise end the body after "a".
  WebRequest request = WebRequest::Post(server.Address("/ok"), std::string("a\0b", 3));
  request.SetHeader("Content-Type", "application/json");
  request.SetHeader("X-Empty", "");
  // A line break in a value would start another header. The refused call leaves the request
  // usable, as the next line sends it.
  EXPECT_THROW(request.SetHeader("X", "a\r\nInjected: b"), ArgumentError);
  request = Done(std::move(request));
  Done(WebRequest::Delete(server.Address("/ok")));
  Done(WebRequest(server.Address("/ok")));

  const std::vector<HttpRequest> requests = server.Requests();
  ASSERT_EQ(requests.size(), 3u);
  EXPECT_EQ(requests[0].method, "POST");
  EXPECT_EQ(requests[0].body, std::string("a\0b", 3));
  EXPECT_NE(requests[0].headers.find("Content-Type: application/json\r\n"), std::string::npos);
  EXPECT_NE(requests[0].headers.find("X-Empty:"), std::string::npos);
  EXPECT_EQ(requests[1].method, "DELETE");
  EXPECT_EQ(requests[2].method, "GET");
  // Three separate request objects share one kept-open connection.
  EXPECT_EQ(server.Connections(), 1) << "a new connection for each request";
}

TEST_F(WebRequestTest, FollowsRedirectionsButNotToFiles) {
  EXPECT_EQ(Done(WebRequest(server.Address("/moved"))).Text(), "fine");
  // A server must not be able to turn a web request into a look at local files.
  EXPECT_TRUE(Done(WebRequest(server.Address("/local"))).IsConnectionError());
  EXPECT_TRUE(Done(WebRequest("ftp://127.0.0.1/a")).IsConnectionError());
}

TEST_F(WebRequestTest, StreamsToAReceiver) {
  size_t received = 0;
  WebRequest request(server.Address("/large"));
  request.SetReceiver([&](std::span<const uint8_t> piece, int32_t) { received += piece.size(); });
  request = Done(std::move(request));
  EXPECT_EQ(received, 3'000'000u);
  EXPECT_EQ(request.ReceivedBytes(), 3'000'000);
  // With a receiver the pieces are handed on and not gathered, though they are still counted.
  EXPECT_TRUE(request.Data().empty());

  WebRequest full(server.Address("/ok"));
  // An exception from the receiver ends the request and lends it its message.
  full.SetReceiver([](std::span<const uint8_t>, int32_t) { throw InputOutputError("Disk full"); });
  EXPECT_EQ(Done(std::move(full)).ErrorText(), "Disk full");
}

TEST_F(WebRequestTest, TouchesNothingAfterAnAbort) {
  for (int round = 0; round < 20; ++round) {
    // The promise lives on the heap so that it can be destroyed right after Abort, where a late
    // call of the receiver would touch freed memory.
    auto received = std::make_unique<std::promise<void>>();
    std::atomic<bool> isFirst = true;
    WebRequest request(server.Address(round % 2 ? "/slow" : "/large"));
    request.SetReceiver([&, receiver = received.get()](std::span<const uint8_t>, int32_t) {
      // Further pieces may follow the first, and setting a promise twice throws.
      if (isFirst.exchange(false)) receiver->set_value();
    });
    request.Send();
    received->get_future().wait();
    // The wait above can end while set_value is still returning on the other thread, so Abort must
    // not return before the receiver has.
    request.Abort();
    received.reset();
    EXPECT_TRUE(request.IsDone());
  }
}

TEST_F(WebRequestTest, HoldsNoMoreOfAnAnswerThanIsExpected) {
  WebControl::SetFake("http://game/", WebAnswer{.content = std::string(5000, 'x')});
  // The limit is inclusive: 5000 bytes fit into 5000, while 4999 makes the request fail and keep
  // nothing of the answer.
  for (const auto& [longest, length] : {std::pair(4999, 0u), {5000, 5000u}}) {
    WebRequest request("http://game/endless");
    request.SetLongestAnswer(longest);
    request = Done(std::move(request));
    EXPECT_EQ(request.HasFailed(), length == 0);
    EXPECT_EQ(request.Data().size(), length);
  }
}

TEST_F(WebRequestTest, GivesUpAfterItsTime) {
  WebRequest request(server.Address("/slow"));
  request.SetTimeout(0.05);
  request = Done(std::move(request));
  EXPECT_TRUE(request.IsConnectionError());
}

TEST_F(WebRequestTest, FakesAnswerByAddress) {
  WebControl::SetFake("http://game/", WebAnswer{.status = 500, .content = "broken"});
  WebControl::SetFake("http://game/a", WebAnswer{.content = "a"});
  EXPECT_EQ(Done(WebRequest("http://game/b")).Status(), 500);
  // This address begins with both prefixes, and the more exact one answers; the query does not
  // matter.
  EXPECT_EQ(Done(WebRequest("http://game/a?b=c")).Text(), "a");

  bool isReady = false;
  WebControl::SetFake("http://late/", [&](const WebCall& call) {
    // An empty optional means "not yet"; asking IsDone again consults the fake anew.
    return isReady ? std::optional(WebAnswer{.content = call.body}) : std::nullopt;
  });
  const WebRequest late = Sent(WebRequest::Post("http://late/", "body"));
  EXPECT_FALSE(late.IsDone());
  isReady = true;
  EXPECT_TRUE(late.IsDone());
  EXPECT_EQ(late.Text(), "body");

  isReady = false;
  // For fakes the timeout follows the settable clock: sent at 0 with 5 allowed, the request is
  // open at 4.9 and has failed at exactly 5.
  ClockControl::SetRealTime(0);
  WebRequest slow("http://late/");
  slow.SetTimeout(5);
  slow.Send();
  ClockControl::SetRealTime(4.9);
  EXPECT_FALSE(slow.IsDone());
  ClockControl::SetRealTime(5);
  EXPECT_TRUE(slow.IsConnectionError());
}

}  // namespace
