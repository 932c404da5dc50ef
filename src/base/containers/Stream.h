#pragma once

#include <cstdint>
#include <memory>
#include <span>

#include "engine/values/Value.h"

namespace MavoGame {

// Bytes that are read and written at a position.
class Stream {
 public:
  virtual ~Stream() = default;
  // Reads as many bytes as are left, up to the span's size, and returns the count.
  virtual int32_t Read(std::span<uint8_t> data) = 0;
  virtual void Write(std::span<const uint8_t> data) = 0;
  virtual int64_t Length() const = 0;
  virtual int64_t Position() const = 0;
  virtual void SetPosition(int64_t position) = 0;
  virtual void Close() {}
};

// A stream over an array that others may hold as well. It cannot grow: writing past the end throws RangeError and
// writes nothing.
class MemoryStream final : public Stream {
 public:
  explicit MemoryStream(std::shared_ptr<Engine::Bytes> bytes) : m_bytes(std::move(bytes)) {}

  int32_t Read(std::span<uint8_t> data) override;
  void Write(std::span<const uint8_t> data) override;
  int64_t Length() const override { return static_cast<int64_t>(m_bytes->size()); }
  int64_t Position() const override { return m_position; }
  void SetPosition(int64_t position) override;

 private:
  int64_t Rest() const { return m_position < Length() ? Length() - m_position : 0; }

  std::shared_ptr<Engine::Bytes> m_bytes;
  int64_t m_position = 0;
};

}  // namespace MavoGame
