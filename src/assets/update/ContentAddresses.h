#pragma once

#include <cstdint>
#include <string>

struct AssetInfo;
struct DownloadAssetInfo;

namespace Assets {

// Content lies at two addresses, and this decides which one a file is asked from, and how long a silent transfer is
// waited for. What one transfer learns holds for all files: after one that was left without an answer, or whose server
// is overloaded, the other address is next, and every ten minutes a single file tries the first one again. Two silent
// addresses may just be slow, so patience grows until files arrive. Main thread only.
//
// A file that an address has refused for another reason, or has damaged, says nothing about the others. It alone is
// asked for at both in turn: from its fifth attempt on, or from the second one where the backup stands in for the first
// address, since that may not have the newest files yet.
class ContentAddresses {
 public:
  static ContentAddresses& Current();

  // Decides for a transfer that begins, and returns its URL.
  std::string Choose(DownloadAssetInfo& transfer);
  // From where the asset would be fetched now.
  std::string UrlOf(const AssetInfo& asset) const;
  // A transfer has stalled when it gets no byte for more seconds than this.
  int64_t Patience() const { return m_patience; }

  void NoteEnd(const DownloadAssetInfo& transfer);

 private:
  static constexpr int64_t kFirstPatience = 6, kLongestPatience = 60;

  const std::string& AddressFor(const AssetInfo& asset) const;
  void NoteFile(const DownloadAssetInfo& transfer);
  void NoteFailure(const DownloadAssetInfo& transfer);

  std::string m_failing;      // the address that had no answer for a transfer last, or none
  double m_failingSince = 0;  // in awake time; or when it was tried again
  int64_t m_patience = kFirstPatience;
};

}  // namespace Assets
