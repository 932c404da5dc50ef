#include "assets/update/ContentAddresses.h"

#include <algorithm>
#include <string_view>

#include "assets/update/Catalogue.h"
#include "assets/update/DownloadHelper.h"
#include "base/runtime/Debuger.h"
#include "engine/device/Clock.h"
#include "engine/scene/FreshState.h"
#include "engine/values/Text.h"

namespace Assets {
namespace {

constexpr double kRetryInterval = 600;  // seconds

const Catalogue::BaseUrls& AddressesOf(const AssetInfo& asset) {
  return asset.IsPackage() ? Catalogue::Current().packageUrls : Catalogue::Current().fileUrls;
}

// Whether a file that was refused so often is asked for at the other address this time.
bool IsOthersTurn(const AssetInfo& asset, int32_t attemptsBefore) {
  const int32_t attempt = asset.m_retry_times - asset.m_unanswered;
  return attempt > attemptsBefore && (attempt - attemptsBefore) % 2 == 1;
}

// Percent-encodes all but the reserved and unreserved characters of RFC 3986; so also the "%" of asset names.
std::string EscapeUrl(std::string_view url) {
  constexpr std::string_view kMarks = "-._~:/?#[]@!$&'()*+,;=";
  std::string escaped;
  for (const char character : url) {
    const bool isLetter = (character | 0x20) >= 'a' && (character | 0x20) <= 'z';
    if (isLetter || (character >= '0' && character <= '9') || kMarks.find(character) != kMarks.npos) {
      escaped += character;
    } else {
      escaped += "%" + Engine::ToUpper(Engine::ToHexadecimal(Engine::BytesOf({&character, 1})));
    }
  }
  return escaped;
}

std::string UrlAt(const std::string& address, const AssetInfo& asset) {
  const std::string key = asset.IsPackage() ? asset.m_asset_name : Catalogue::Current().KeyOf(asset);
  const std::string url =
      EscapeUrl(address + "/" + asset.m_pkg_name + "/" + key + "." + std::to_string(asset.m_timestamp));
  Debuger::Log("download url = " + url);
  return url;
}

}  // namespace

ContentAddresses& ContentAddresses::Current() {
  struct Instance : ContentAddresses {};
  return Engine::FreshState<Instance>();
}

const std::string& ContentAddresses::AddressFor(const AssetInfo& asset) const {
  const Catalogue::BaseUrls& addresses = AddressesOf(asset);
  if (addresses.primary == m_failing) return IsOthersTurn(asset, 1) ? addresses.primary : addresses.backup;
  return IsOthersTurn(asset, 4) ? addresses.backup : addresses.primary;
}

std::string ContentAddresses::UrlOf(const AssetInfo& asset) const {
  return UrlAt(AddressFor(asset), asset);
}

std::string ContentAddresses::Choose(DownloadAssetInfo& transfer) {
  const AssetInfo& asset = *transfer.m_asset_info;
  transfer.m_address = AddressFor(asset);
  if (AddressesOf(asset).primary == m_failing && transfer.m_startedAt - m_failingSince > kRetryInterval) {
    m_failingSince = transfer.m_startedAt;
    transfer.m_address = m_failing;
  }
  return UrlAt(transfer.m_address, asset);
}

void ContentAddresses::NoteEnd(const DownloadAssetInfo& transfer) {
  if (transfer.m_isRefused && !transfer.m_isOverloaded) return;
  transfer.m_down_load_status == DownloadAssetInfo::kDone ? NoteFile(transfer) : NoteFailure(transfer);
}

void ContentAddresses::NoteFile(const DownloadAssetInfo& transfer) {
  const bool isNews = transfer.m_startedAt >= m_failingSince;
  if (isNews && transfer.m_address == AddressesOf(*transfer.m_asset_info).primary) m_failing.clear();
  if (Engine::Clock::AwakeTime() - transfer.m_startedAt <= kFirstPatience) m_patience = kFirstPatience;
}

void ContentAddresses::NoteFailure(const DownloadAssetInfo& transfer) {
  AssetInfo& asset = *transfer.m_asset_info;
  ++asset.m_unanswered;
  // Transfers that ran side by side tell the same.
  if (transfer.m_startedAt < m_failingSince) return;
  const Catalogue::BaseUrls& addresses = AddressesOf(asset);
  const std::string& other = transfer.m_address == addresses.primary ? addresses.backup : addresses.primary;
  const bool hasStalled = transfer.m_down_load_status == DownloadAssetInfo::kTransferring;
  if (hasStalled && other == m_failing) m_patience = std::min(2 * m_patience, kLongestPatience);
  m_failing = transfer.m_address;
  m_failingSince = Engine::Clock::AwakeTime();
}

}  // namespace Assets
