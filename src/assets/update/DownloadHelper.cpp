#include "assets/update/DownloadHelper.h"

#include <atomic>
#include <utility>

#include "assets/files/AssetNames.h"
#include "assets/update/ContentAddresses.h"
#include "assets/update/StorePaths.h"
#include "core/files/GuardedFiles.h"
#include "engine/device/Files.h"
#include "engine/device/Log.h"
#include "engine/device/WebRequest.h"
#include "engine/values/Error.h"

namespace Assets {

// A web request whose answer goes into a file, behind the bytes that are there already. Its end aborts the request and
// closes the file.
class Transfer {
 public:
  Transfer(const std::string& url, const std::string& path, int64_t begin, int64_t listedSize)
      : m_file(path, begin > 0 ? Start::AtEnd : Start::Empty),
        m_limit(listedSize + kSlack),
        m_awaitsRest(begin > 0),
        m_written(begin),
        m_request(url) {
    if (m_awaitsRest) m_request.SetHeader("Range", "bytes=" + std::to_string(begin) + "-");
    m_request.SetReceiver([this](std::span<const uint8_t> piece, int32_t status) { Receive(piece, status); });
    m_request.Send();
  }

  int64_t Written() const { return m_written; }

  bool IsRefused() const {
    return m_request.ReceivedBytes() > m_limit ||
           (m_request.IsDone() && m_request.HasFailed() && m_request.Status() != 0);
  }

  // Any other error of the server, such as 500, may be about this very file, and never end.
  bool IsOverloaded() const {
    constexpr int32_t kTooManyRequests = 429, kBadGateway = 502, kUnavailable = 503, kGatewayTimeout = 504;
    const int32_t status = m_request.IsDone() ? m_request.Status() : 0;
    return status == kTooManyRequests || status == kBadGateway || status == kUnavailable || status == kGatewayTimeout;
  }

  // Logs the reason of a failure, so it is asked until the answer is not kTransferring, and no more.
  DownloadAssetInfo::Status Poll() const {
    // The receiver doesn't see the body of an error page.
    if (m_request.ReceivedBytes() > m_limit) return Fail(kTooLong);
    if (!m_request.IsDone()) return DownloadAssetInfo::kTransferring;
    if (m_fileFailure != DownloadAssetInfo::kMade) return m_fileFailure;
    return m_request.HasFailed() ? Fail(m_request.ErrorText()) : DownloadAssetInfo::kDone;
  }

  static DownloadAssetInfo::Status StatusOfFileError(const std::exception& error) {
    return GuardedFiles::IsDiskFull(error) ? DownloadAssetInfo::kDiskFull : DownloadAssetInfo::kFailed;
  }

 private:
  using Start = Engine::FileWriter::Start;
  static constexpr int64_t kSlack = 1 << 20;  // an endless answer must not fill the disk
  static constexpr const char* kTooLong = "The answer is longer than the listed size.";

  static DownloadAssetInfo::Status Fail(const std::string& reason) {
    Engine::Log::Error("download fail" + reason);
    return DownloadAssetInfo::kFailed;
  }

  // On the network thread. What it throws ends the request.
  void Receive(std::span<const uint8_t> piece, int32_t status) {
    constexpr int32_t kPartialContent = 206;
    const bool beginsAnew = std::exchange(m_awaitsRest, false) && status != kPartialContent;
    if (beginsAnew) m_written = 0;
    if (m_written + static_cast<int64_t>(piece.size()) > m_limit) throw Engine::FormatError(kTooLong);
    try {
      if (beginsAnew) Engine::Files::Write(m_file.Path(), "");
      m_file.Write({piece.data(), piece.size()});
    } catch (const Engine::Error& error) {
      m_fileFailure = StatusOfFileError(error);
      throw;
    }
    m_written += static_cast<int64_t>(piece.size());
  }

  Engine::FileWriter m_file;
  const int64_t m_limit;
  bool m_awaitsRest;  // until the first bytes come, which may be those of the whole file
  std::atomic<int64_t> m_written;
  std::atomic<DownloadAssetInfo::Status> m_fileFailure = DownloadAssetInfo::kMade;
  Engine::WebRequest m_request;  // the last member: it ends before those that its receiver touches
};

}  // namespace Assets

void DownloadAssetInfo::Refresh() {
  if (!m_transfer) return;
  m_down_load_status = m_transfer->Poll();
  m_loaded_size = m_transfer->Written();
  m_isRefused = m_down_load_status == kFailed && m_transfer->IsRefused();
  m_isOverloaded = m_isRefused && m_transfer->IsOverloaded();
  if (m_down_load_status != kTransferring) m_transfer.reset();
}

const AssetInfoPtr& DownloadAssetInfo::AssetOf(const DownloadAssetInfo* transfer) {
  if (!transfer || !transfer->m_asset_info) throw Engine::NullReference("The transfer or its asset is missing.");
  return transfer->m_asset_info;
}

void DownloadHelper::BeginDownLoad(std::shared_ptr<DownloadAssetInfo> dai) {
  m_dai = std::move(dai);
  AsyDownLoad();
}

void DownloadHelper::AsyDownLoad() {
  const AssetInfoPtr asset = DownloadAssetInfo::AssetOf(m_dai.get());
  const std::shared_ptr<DownloadAssetInfo> dai = m_dai;
  dai->m_transfer.reset();
  dai->m_down_load_status = DownloadAssetInfo::kFailed;
  if (!Assets::CheckStoreNames(asset->m_pkg_name, asset->m_asset_name)) return;
  try {
    const std::string path = Assets::StoreFile(asset->m_pkg_name, asset->m_asset_name) + Assets::PERSIST_EXP;
    Assets::MakeRoomFor(path);
    const std::string url = Assets::ContentAddresses::Current().Choose(*dai);
    const int64_t begin = asset->m_isInterrupted ? Engine::Files::FindSize(path).value_or(0) : 0;
    dai->m_transfer = std::make_shared<Assets::Transfer>(url, path, begin, asset->m_size);
    dai->m_last_loaded_size = begin;
    dai->m_down_load_status = DownloadAssetInfo::kTransferring;
  } catch (const Engine::AccessDenied& error) {
    Engine::Log::Error("download fail" + error.Message());
    GuardedFiles::TellPlayer(error);
  } catch (const Engine::InputOutputError& error) {
    dai->m_down_load_status = Assets::Transfer::StatusOfFileError(error);
  }
}

void DownloadHelper::UnInit() {
  if (!m_dai || !m_dai->m_transfer) return;
  m_dai->m_transfer.reset();
  m_dai->m_down_load_status = DownloadAssetInfo::kFailed;
  Engine::Log::Error("download cancel!");
}
