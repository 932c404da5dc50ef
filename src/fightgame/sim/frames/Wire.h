#pragma once

#include <array>
#include <bit>
#include <concepts>
#include <cstdint>
#include <span>

#include "base/math/Vector2d.h"

namespace MavoGame {

class JGameStream;

// Three messages have other bodies on their way to the server than on their way back.
enum class Route { ToServer, ToClient, Replay };

// Reads, writes or counts the fields of a record, so that each record lists them once:
//
//   void GameParam::Fields(Wire& wire) { wire(id, mapId, randSeed, authId, bAidifficult); }
//
// Numbers are little-endian, a bool is a byte, a Vector2d two floats. A field that the stream does not hold reads 0.
class Wire {
 public:
  static Wire Reading(JGameStream& stream, Route route = Route::ToClient) { return {&stream, true, route}; }
  static Wire Writing(JGameStream& stream, Route route = Route::ToServer) { return {&stream, false, route}; }
  static Wire Counting(Route route) { return {nullptr, false, route}; }

  template <class... Fields>
  void operator()(Fields&... fields) {
    (Field(fields), ...);
  }
  // A field that is narrower on the wire than in memory.
  template <class OnWire, class InMemory>
  void As(InMemory& field) {
    auto narrow = static_cast<OnWire>(field);
    Field(narrow);
    if (m_isReading) field = static_cast<InMemory>(narrow);
  }

  bool IsReading() const { return m_isReading; }
  Route GetRoute() const { return m_route; }
  int64_t Count() const { return m_count; }  // of the bytes of all fields so far, also of those that were missing
  int64_t Rest() const;

  void Reject() { m_isRejected = true; }
  bool IsRejected() const { return m_isRejected; }
  bool IsGood() const { return !m_isRejected && !m_isShort; }
  // Whether a float since the last call was not finite or beyond ±32768.
  bool TakeBadNumber();

 private:
  Wire(JGameStream* stream, bool isReading, Route route) : m_stream(stream), m_isReading(isReading), m_route(route) {}

  void Field(std::span<uint8_t> bytes);
  void Field(bool& value) { As<uint8_t>(value); }
  void Field(float& value);
  void Field(Vector2d& vector);
  template <std::integral Integer>
  void Field(Integer& value) {
    auto bytes = std::bit_cast<std::array<uint8_t, sizeof(Integer)>>(value);
    Field(bytes);
    value = std::bit_cast<Integer>(bytes);
  }

  JGameStream* m_stream;
  bool m_isReading;
  Route m_route;
  int64_t m_count = 0;
  bool m_isRejected = false, m_isShort = false, m_hasBadNumber = false;
};

}  // namespace MavoGame
