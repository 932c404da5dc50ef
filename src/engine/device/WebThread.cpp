// The thread that serves all web requests at once. They share its connections, so that the next file from the same
// server needs no new handshake.

#include <curl/curl.h>

#include <algorithm>
#include <thread>

#include "engine/device/WebTransfer.h"

namespace Engine {
namespace {

// A transfer on the net, from its start to its end.
class Job {
 public:
  explicit Job(std::shared_ptr<WebTransfer> transfer) : m_transfer(std::move(transfer)), m_easy(curl_easy_init()) {
    const WebCall& call = m_transfer->call;
    Set(CURLOPT_PRIVATE, this);
    Set(CURLOPT_URL, call.address.c_str());
    Set(CURLOPT_PROTOCOLS_STR, "http,https");
    Set(CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
    Set(CURLOPT_FOLLOWLOCATION, 1L);
    Set(CURLOPT_MAXREDIRS, 10L);
    Set(CURLOPT_NOSIGNAL, 1L);
    Set(CURLOPT_TIMEOUT_MS, static_cast<long>(m_transfer->timeout * 1000));
    Set(CURLOPT_WRITEFUNCTION, &Job::OnContent);
    Set(CURLOPT_WRITEDATA, this);
    if (call.method == "POST") {
      Set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(call.body.size()));
      Set(CURLOPT_POSTFIELDS, call.body.data());
      // Otherwise a large body waits a second for servers that ignore "Expect: 100-continue".
      AddHeader("Expect:");
    } else if (call.method != "GET") {
      Set(CURLOPT_CUSTOMREQUEST, call.method.c_str());
    }
    for (const auto& [name, value] : call.headers) {
      AddHeader(value.empty() ? name + ";" : name + ": " + value);  // libcurl's notation for an empty value
    }
    Set(CURLOPT_HTTPHEADER, m_headers);
  }

  ~Job() {
    curl_easy_cleanup(m_easy);
    curl_slist_free_all(m_headers);
  }
  Job(const Job&) = delete;
  Job& operator=(const Job&) = delete;

  CURL* Easy() const { return m_easy; }
  WebTransfer& Transfer() const { return *m_transfer; }

  void End(CURLcode result) {
    if (result == CURLE_OK) {
      m_transfer->Finish(Status());
    } else {
      m_transfer->Fail(curl_easy_strerror(result));  // this text never contains the URL
    }
  }

 private:
  template <class Value>
  void Set(CURLoption option, Value value) {
    curl_easy_setopt(m_easy, option, value);
  }
  void AddHeader(const std::string& line) { m_headers = curl_slist_append(m_headers, line.c_str()); }

  int32_t Status() const {
    long status = 0;
    curl_easy_getinfo(m_easy, CURLINFO_RESPONSE_CODE, &status);
    return static_cast<int32_t>(status);
  }

  static size_t OnContent(const char* data, size_t, size_t size, Job* job) {
    curl_off_t length = 0;
    curl_easy_getinfo(job->m_easy, CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &length);
    job->m_transfer->Expect(length);
    const std::span piece(reinterpret_cast<const uint8_t*>(data), size);
    return job->m_transfer->Receive(piece, job->Status()) ? size : 0;
  }

  std::shared_ptr<WebTransfer> m_transfer;
  CURL* m_easy;
  curl_slist* m_headers = nullptr;
};

class WebThread {
 public:
  WebThread() {
    // On a short-lived thread: the libraries keep thread-local state for the thread that initialises them.
    std::thread([] { curl_global_init(CURL_GLOBAL_DEFAULT); }).join();
    m_multi = curl_multi_init();
    m_thread = std::thread([this] { Run(); });
    s_running = this;
  }
  ~WebThread() {
    s_running = nullptr;
    m_isEnding = true;
    Wake();
    m_thread.join();
    m_jobs.clear();
    curl_multi_cleanup(m_multi);
  }

  void Add(std::shared_ptr<WebTransfer> transfer) {
    {
      std::lock_guard lock(m_mutex);
      m_arrived.push_back(std::move(transfer));
    }
    Wake();
  }
  void Wake() { curl_multi_wakeup(m_multi); }

  // Null before the first request and when the program ends.
  static WebThread* Running() { return s_running; }

 private:
  void Run() {
    while (!m_isEnding) {
      StartArrived();
      int running = 0;
      curl_multi_perform(m_multi, &running);
      EndFinished();
      DropAborted();
      constexpr int kMinute = 60000;  // requests and their ends wake it sooner
      curl_multi_poll(m_multi, nullptr, 0, kMinute, nullptr);
    }
    // Fails the pending transfers, so that their owners don't wait for ever.
    for (const auto& transfer : m_arrived) transfer->Fail("The program is shutting down");
    for (const auto& job : m_jobs) {
      curl_multi_remove_handle(m_multi, job->Easy());
      job->Transfer().Fail("The program is shutting down");
    }
  }

  void StartArrived() {
    std::vector<std::shared_ptr<WebTransfer>> arrived;
    {
      std::lock_guard lock(m_mutex);
      arrived.swap(m_arrived);
    }
    for (std::shared_ptr<WebTransfer>& transfer : arrived) {
      if (IsFileAddress(transfer->call.address)) {
        ServeFile(*transfer);
      } else {
        m_jobs.push_back(std::make_unique<Job>(std::move(transfer)));
        curl_multi_add_handle(m_multi, m_jobs.back()->Easy());
      }
    }
  }

  void EndFinished() {
    int left = 0;
    while (const CURLMsg* message = curl_multi_info_read(m_multi, &left)) {
      if (message->msg != CURLMSG_DONE) continue;
      Job* job = nullptr;
      curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &job);
      job->End(message->data.result);
    }
  }

  // Those that have just ended as well.
  void DropAborted() {
    std::erase_if(m_jobs, [this](const std::unique_ptr<Job>& job) {
      if (!job->Transfer().IsDone()) return false;
      curl_multi_remove_handle(m_multi, job->Easy());
      return true;
    });
  }

  static inline std::atomic<WebThread*> s_running = nullptr;

  CURLM* m_multi;
  std::vector<std::unique_ptr<Job>> m_jobs;  // touched by the thread alone
  std::mutex m_mutex;
  std::vector<std::shared_ptr<WebTransfer>> m_arrived;
  std::atomic<bool> m_isEnding{false};
  std::thread m_thread;
};

}  // namespace

void Serve(std::shared_ptr<WebTransfer> transfer) {
  static WebThread thread;
  thread.Add(std::move(transfer));
}

void WakeServer() {
  if (WebThread* thread = WebThread::Running()) thread->Wake();
}

}  // namespace Engine
