#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/values/TypeInfoFwd.h"

// Reads the consent string of the IAB's Transparency and Consent Framework, version 2.
namespace MV::Tcf {

// Base64 with "-" and "_" for "+" and "/", without padding.
class BriefBase64Converter {
 public:
  static std::string Encode(const std::vector<uint8_t>& value);
  static std::string Encode(const std::vector<uint8_t>& value, int32_t offset, int32_t length);  // throws RangeError
  static std::vector<uint8_t> Decode(std::string value);                                         // throws FormatError

  static void Describe(Engine::TypeInfo<BriefBase64Converter>& type);
};

// Reads bits, the most significant first. Behind the data come zeros.
class ConsentBitReader {
 public:
  explicit ConsentBitReader(std::vector<uint8_t> byteArray) : m_bytes(std::move(byteArray)) {}

  // The next bit.
  bool ReadBit();
  // Fills the elements from index `offset` to before index `length`, counted from 0. One that doesn't fit is an error.
  void ReadBits(std::vector<bool>& array, int32_t offset, int32_t length);
  // Fills all elements.
  void ReadBits(std::vector<bool>& array) { ReadBits(array, 0, static_cast<int32_t>(array.size())); }
  // The next `length` bits.
  std::vector<bool> ReadBits(int32_t length);
  // The number that the next `length` bits write; at most 64.
  int64_t ReadLong(int32_t length);
  // The number that the next `length` bits write; at most 32.
  int32_t ReadInt(int32_t length);
  // A Fibonacci-coded integer. Throws FormatError when it doesn't end within the data, or within 64 bits.
  int64_t ReadFib();

  bool IsPastEnd() const { return m_position > 8 * m_bytes.size(); }  // a bit was read that the data lacks

  static void Describe(Engine::TypeInfo<ConsentBitReader>& type);

 private:
  uint64_t ReadNumber(int32_t length, int32_t most);

  std::vector<uint8_t> m_bytes;
  size_t m_position = 0;  // in bits
};

}  // namespace MV::Tcf
