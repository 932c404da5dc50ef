#pragma once

#include <cstdint>
#include <fstream>
#include <string>

#include "base/containers/Stream.h"

// Reads one asset out of a pack file: positions count from the asset's first byte. Reading is not cut at the end of the
// window, so readers stop at Length.
class PartialStream final : public MavoGame::Stream {
 public:
  enum class SeekOrigin : int32_t { Begin, Current, End };

  // Throws InputOutputError for a file that cannot be opened.
  PartialStream(const std::string& path, int64_t startOffset, int64_t fileLength, std::string assetBundlePath);

  int32_t Read(std::span<uint8_t> data) override;
  void Write(std::span<const uint8_t> data) override;  // throws NotImplemented
  int64_t Length() const override { return fileLength; }
  int64_t Position() const override { return m_position; }
  void SetPosition(int64_t position) override;
  int64_t Seek(int64_t offset, SeekOrigin origin);  // gives the new position
  void Close() override { m_file.close(); }
  bool IsOpen() const { return m_file.is_open(); }

  const int64_t startOffset, fileLength;
  const std::string assetBundlePath;  // for diagnostics

 private:
  std::ifstream m_file;
  int64_t m_position = 0;
};
