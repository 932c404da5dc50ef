#pragma once

#include <optional>
#include <type_traits>
#include <vector>

#include "engine/values/Conversion.h"

// A raw pointer to an engine object is good for one frame, but a script keeps what it gets for as long as it likes.
// So containers of such pointers are copied into containers of Refs on their way out.
namespace Engine {

template <class T>
constexpr bool kHoldsObjectPointers = false;
template <class T>
constexpr bool kHoldsObjectPointers<T*> = std::is_base_of_v<Object, T>;
template <class T>
constexpr bool kHoldsObjectPointers<std::optional<T>> = kHoldsObjectPointers<T>;
template <class T>
constexpr bool kHoldsObjectPointers<std::vector<T>> = kHoldsObjectPointers<T>;
template <class T>
constexpr bool kHoldsObjectPointers<Array<T>> = kHoldsObjectPointers<T>;
template <class K, class V>
constexpr bool kHoldsObjectPointers<Dictionary<K, V>> = kHoldsObjectPointers<K> || kHoldsObjectPointers<V>;

// A struct, so that the overloads see each other in nested containers.
struct WithRefs {
  template <class T>
  static Ref<std::remove_const_t<T>> Copy(T* object) {
    return const_cast<std::remove_const_t<T>*>(object);
  }
  template <class T>
  static auto Copy(const std::vector<T>& items) {
    std::vector<decltype(Copy(items.front()))> copy;
    copy.reserve(items.size());
    for (const T& item : items) copy.push_back(Copy(item));
    return copy;
  }
  template <class T>
  static auto Copy(const Array<T>& items) {
    using Item = decltype(Copy(items.front()));
    return Array<Item>(Copy(static_cast<const std::vector<T>&>(items)));
  }
  template <class K, class V>
  static auto Copy(const Dictionary<K, V>& entries) {
    static_assert(!kHoldsObjectPointers<K>, "a dictionary for scripts is keyed by the objects' ids, not by pointers");
    Dictionary<K, decltype(Copy(std::declval<V>()))> copy;
    for (const auto& [key, value] : entries) copy.Add(key, Copy(value));
    return copy;
  }
};

}  // namespace Engine
