// File URLs: file://<path>, and jar:file://<archive>!/<entry> for what lies inside the installed package.

#include <zip.h>

#include <array>
#include <filesystem>
#include <fstream>

#include "engine/device/WebTransfer.h"
#include "engine/values/Text.h"

namespace Engine {
namespace {

constexpr std::string_view kFile = "file://";
constexpr std::string_view kArchive = "jar:file://";
constexpr int32_t kSuccess = 200;

// Hands on what `read` puts into the buffer, until it puts nothing. False when it reports an error by -1.
template <class Read>
bool ReceiveAll(WebTransfer& transfer, const Read& read) {
  std::array<uint8_t, 65536> buffer;
  for (;;) {
    const int64_t count = read(buffer.data(), buffer.size());
    if (count <= 0) return count == 0;
    if (!transfer.Receive({buffer.data(), static_cast<size_t>(count)}, kSuccess)) return true;
  }
}

void ServePlainFile(WebTransfer& transfer, const std::string& path) {
  std::error_code error;
  const auto size = std::filesystem::file_size(path, error);
  std::ifstream file(path, std::ios::binary);
  if (error || !file) return transfer.Fail("The file cannot be read");
  transfer.Expect(static_cast<int64_t>(size));
  const bool isWhole = ReceiveAll(transfer, [&](uint8_t* place, size_t room) {
    file.read(reinterpret_cast<char*>(place), static_cast<std::streamsize>(room));
    return file.bad() ? -1 : static_cast<int64_t>(file.gcount());
  });
  if (!isWhole) return transfer.Fail("The file cannot be read");
  transfer.Finish(kSuccess);
}

// The archive that was read last stays open: the game reads thousands of entries of its package, and to open it takes
// far longer than to read one.
class LastArchive {
 public:
  // Null when it cannot be read.
  zip_t* Open(const std::string& path) {
    std::error_code ignored;
    const auto changed = std::filesystem::last_write_time(path, ignored);
    if (!m_archive || path != m_path || changed != m_changed) {
      m_archive.reset(zip_open(path.c_str(), ZIP_RDONLY, nullptr));
      m_path = path;
      m_changed = changed;
    }
    return m_archive.get();
  }

 private:
  struct Discard {
    void operator()(zip_t* archive) const { zip_discard(archive); }
  };
  std::string m_path;
  std::filesystem::file_time_type m_changed;
  std::unique_ptr<zip_t, Discard> m_archive;
};

void ServeEntry(WebTransfer& transfer, const std::string& archivePath, const std::string& name) {
  thread_local LastArchive last;
  zip_t* archive = last.Open(archivePath);
  if (!archive) return transfer.Fail("The archive cannot be read");
  zip_int64_t index = zip_name_locate(archive, name.c_str(), 0);
  if (index < 0) index = zip_name_locate(archive, UrlDecode(name).c_str(), 0);
  if (index < 0) return transfer.Fail("The archive has no such entry");

  zip_stat_t status;
  if (zip_stat_index(archive, index, 0, &status) == 0) transfer.Expect(static_cast<int64_t>(status.size));
  const std::unique_ptr<zip_file_t, decltype(&zip_fclose)> entry(zip_fopen_index(archive, index, 0), &zip_fclose);
  const auto read = [&](uint8_t* place, size_t room) { return zip_fread(entry.get(), place, room); };
  if (!entry || !ReceiveAll(transfer, read)) return transfer.Fail("The archive is damaged");
  transfer.Finish(kSuccess);
}

}  // namespace

bool IsFileAddress(std::string_view address) {
  return address.starts_with(kFile) || address.starts_with(kArchive);
}

void ServeFile(WebTransfer& transfer) {
  const std::string& address = transfer.call.address;
  if (address.starts_with(kFile)) {
    // Asset names contain a literal "%", so the path is tried as written; other callers percent-encode it.
    const std::string path = address.substr(kFile.size());
    std::error_code none;
    return ServePlainFile(transfer, std::filesystem::exists(path, none) ? path : UrlDecode(path));
  }
  const size_t separator = address.find("!/");
  if (separator == address.npos) return transfer.Fail("The URL names no archive entry");
  const std::string archive = address.substr(kArchive.size(), separator - kArchive.size());
  const std::filesystem::path name = address.substr(separator + 2);
  ServeEntry(transfer, archive, name.lexically_normal());  // joined paths double their slashes
}

}  // namespace Engine
