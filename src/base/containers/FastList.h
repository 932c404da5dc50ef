#pragma once

#include <algorithm>
#include <cstdint>
#include <string>
#include <type_traits>
#include <utility>
#include <vector>

#include "base/containers/SlotWalk.h"
#include "base/runtime/Shortcuts.h"
#include "engine/values/Value.h"

namespace MavoGame {

template <class T>
class FastList;

// A collection that can append its items to a list.
template <class T>
class FastEnumerable {
 public:
  virtual ~FastEnumerable() = default;
  virtual void Enumerate(FastList<T>& output) = 0;
};

// A growable list that shows its storage and takes whole ranges. The items are the first Count() slots of `innerArray`.
template <class T>
class FastList : public FastEnumerable<T> {
 public:
  static constexpr int32_t DefaultCapacity = 8;

  std::vector<T> innerArray;
  int32_t Capacity;  // the reported capacity; growth goes by the actual storage

  FastList() : FastList(DefaultCapacity) {}
  explicit FastList(int32_t StartCapacity)
      : innerArray(StartCapacity),
        Capacity(StartCapacity),
        m_isValueType(std::is_trivially_destructible_v<T> && !std::is_pointer_v<T>) {}
  explicit FastList(std::vector<T> StartArray)
      : innerArray(std::move(StartArray)), Capacity(static_cast<int32_t>(innerArray.size())), m_count(Capacity) {}
  // All slots of the other list become items of this one, its empty ones too.
  explicit FastList(const FastList& CopyList) : FastList(CopyList.innerArray) {}
  FastList& operator=(const FastList&) = delete;

  int32_t Count() const { return m_count; }
  bool IsValueType() const { return m_isValueType; }
  T& operator[](int32_t index) { return SlotAt(innerArray, index); }

  void EnsureCapacity(int32_t min) {
    const auto length = static_cast<int32_t>(innerArray.size());
    if (length >= min) return;
    Capacity = std::max(2 * length, min);
    innerArray.resize(Capacity);
  }

  void Add(T item) {
    EnsureCapacity(m_count + 1);
    innerArray[m_count++] = std::move(item);
  }
  void AddRange(const FastList& items) { AddRange(items.innerArray, 0, items.m_count); }
  void AddRange(const std::vector<T>& items) { AddRange(items, 0, static_cast<int32_t>(items.size())); }
  void AddRange(const std::vector<T>& items, int32_t startIndex, int32_t count) {
    if (startIndex < 0 || count < 0 || int64_t{startIndex} + count > static_cast<int64_t>(items.size())) {
      throw Engine::RangeError();
    }
    EnsureCapacity(m_count + count + 1);
    // By index, because the items may be the list's own.
    for (int32_t index = 0; index < count; ++index) innerArray[m_count + index] = items[startIndex + index];
    m_count += count;
  }

  bool Contains(const T& item) const { return FindSlot(innerArray, m_count, item) >= 0; }
  bool Remove(const T& item) {
    const int32_t index = FindSlot(innerArray, m_count, item);
    if (index >= 0) RemoveAt(index);
    return index >= 0;
  }
  void RemoveAt(int32_t index) {
    if (index < 0 || index >= m_count) throw Engine::RangeError();
    innerArray[index] = T();
    Shortcuts::Shift(innerArray, index + 1, m_count, -1);
    --m_count;
  }

  void Reverse() { std::reverse(innerArray.begin(), innerArray.begin() + m_count); }
  void Clear() {
    if (!m_isValueType) Shortcuts::ClearArray(innerArray);
    FastClear();
  }
  void FastClear() { m_count = 0; }

  std::vector<T> ToArray() const { return {innerArray.begin(), innerArray.begin() + m_count}; }
  std::vector<T> TrimmedArray() const { return ToArray(); }
  // The target must have the room already; it takes over this list's count and capacity.
  void CopyTo(FastList& target) const {
    if (static_cast<int32_t>(target.innerArray.size()) < m_count) throw Engine::ArgumentError();
    std::copy_n(innerArray.begin(), m_count, target.innerArray.begin());
    target.m_count = m_count;
    target.Capacity = Capacity;
  }
  void Enumerate(FastList& output) override {
    output.FastClear();
    output.AddRange(*this);
  }

  std::string ToString() const {
    std::string text = "FastList";
    for (int32_t index = 0; index < m_count; ++index) {
      text += index == 0 ? ": " : ", ";
      text += Engine::Value(innerArray[index]).Text();
    }
    return text;
  }

  SlotWalk<T> begin() { return {innerArray, m_count}; }
  typename SlotWalk<T>::End end() { return {}; }

 private:
  int32_t m_count = 0;
  bool m_isValueType = false;  // its slots hold nothing that Clear would have to release
};

}  // namespace MavoGame
