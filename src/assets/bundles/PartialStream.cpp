/*
 * Serves a window of a larger file as a stream of its own. The cursor is m_position; Read places
 * the file by it and then advances it by the bytes it got. SetPosition and Seek change only that
 * number and refuse negative values, so a position past the end shows up first as a short read.
 */
#include "assets/bundles/PartialStream.h"

#include "engine/values/Error.h"

PartialStream::PartialStream(const std::string& path, int64_t startOffset, int64_t fileLength,
                             std::string assetBundlePath)
    : startOffset(startOffset),
      fileLength(fileLength),
      assetBundlePath(std::move(assetBundlePath)),
      m_file(path, std::ios::binary) {
  if (!m_file) throw Engine::InputOutputError("Cannot open " + path);
}

int32_t PartialStream::Read(std::span<uint8_t> data) {
  if (!IsOpen()) throw Engine::InputOutputError("The stream is closed: " + assetBundlePath);
  // A read that hit the end of the file leaves the fail bit set, and with it the seek below would
  // fail.
  m_file.clear();
  // With a startOffset of 1000, position 20 reads from byte 1020.
  m_file.seekg(startOffset + m_position);
  m_file.read(reinterpret_cast<char*>(data.data()), static_cast<std::streamsize>(data.size()));
  m_position += m_file.gcount();
  return static_cast<int32_t>(m_file.gcount());
}

void PartialStream::Write(std::span<const uint8_t>) {
  throw Engine::NotImplemented("禁用此方法");
}

void PartialStream::SetPosition(int64_t position) {
  if (position < 0) throw Engine::ArgumentError("Non-negative number required");
  m_position = position;
}

int64_t PartialStream::Seek(int64_t offset, SeekOrigin origin) {
  // From the End, offsets are normally negative: length 100 and offset -10 give 90.
  const int64_t target = offset + (origin == SeekOrigin::End       ? fileLength
                                   : origin == SeekOrigin::Current ? m_position
                                                                   : 0);
  if (target < 0) throw Engine::InputOutputError("PartialStream Seek位置为负数");
  return m_position = target;
}
