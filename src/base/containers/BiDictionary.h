#pragma once

#include <utility>

#include "engine/values/Dictionary.h"

namespace MavoGame {

// A dictionary whose pairs can be found from either side. Only the operations on both items keep the two sides
// together; those of the plain dictionary change the forward one alone.
template <class T1, class T2>
class BiDictionary : public Engine::Dictionary<T1, T2> {
  using Forward = Engine::Dictionary<T1, T2>;

 public:
  // Throws DuplicateKey when either item is known, and changes nothing then.
  void Add(T1 item1, T2 item2) {
    if (m_reverseMap.Contains(item2)) throw Engine::DuplicateKey();
    Forward::Add(item1, item2);
    m_reverseMap.Add(std::move(item2), std::move(item1));
  }

  using Forward::Remove;
  void Remove(T1 item1, T2 item2) {  // copies, because they may refer into the dictionary
    Forward::Remove(item1);
    m_reverseMap.Remove(item2);
  }

  const T1& GetReversed(const T2& key) const { return m_reverseMap.At(key); }  // throws KeyMissing
  bool TryGetValueReversed(const T2& key, T1& value) const {
    const T1* found = m_reverseMap.Find(key);
    value = found ? *found : T1();
    return found;
  }

 private:
  Engine::Dictionary<T2, T1> m_reverseMap;
};

}  // namespace MavoGame
