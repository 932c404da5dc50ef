#pragma once

#include <algorithm>
#include <utility>
#include <vector>

#include "engine/values/Dictionary.h"
#include "engine/values/TypeInfoFwd.h"

// A dictionary that is stored as two lists, keys and values, because plain records hold lists only.
// Derive a record from it, or use it as it stands.
template <class K, class V>
class Serialization {
 public:
  using Dictionary = Engine::Dictionary<K, V>;

  Serialization() = default;
  explicit Serialization(Dictionary target) : m_target(std::move(target)) {}

  Dictionary& _Dict() { return m_target; }
  const Dictionary& _Dict() const { return m_target; }
  void Clear() { m_target.Clear(); }

  // The record writer and reader call these two.
  void OnBeforeSerialize() {
    m_keys = m_target.Keys();
    m_values = m_target.Values();
  }
  // Items without a partner are dropped. Throws DuplicateKey for a key that comes twice.
  void OnAfterDeserialize() {
    Dictionary target;
    const size_t count = std::min(m_keys.size(), m_values.size());
    for (size_t index = 0; index < count; ++index) target.Add(m_keys[index], m_values[index]);
    m_target = std::move(target);
  }

  static void Describe(Engine::TypeInfo<Serialization>& type) {
    type.template Field<&Serialization::m_keys>("keys")
        .template Field<&Serialization::m_values>("values")
        .template Method<&Serialization::OnBeforeSerialize>("OnBeforeSerialize")
        .template Method<&Serialization::OnAfterDeserialize>("OnAfterDeserialize");
  }

 private:
  std::vector<K> m_keys;
  std::vector<V> m_values;
  Dictionary m_target;
};
