#pragma once

#include "engine/script/ScriptCall.h"

namespace Engine {

template <class Class>
class TypeInfo;

// Lists, dictionaries and events as scripts hold them: they work on the C++ container where it lies. A container that
// went with its object reads as an empty one.

class ListView {
 public:
  ListView(const Type& type, const Place& place) : m_type(&type), m_place(place) {}
  explicit ListView(const List& list);
  Value ToValue() const;
  void SetItems(const List& items);

  int64_t Count() const;
  void Add(const Value& item);
  void Insert(int64_t index, const Value& item);
  bool Remove(const Value& item);  // the first one that is equal
  void RemoveAt(int64_t index);
  void Clear();
  int64_t IndexOf(const Value& item) const;  // -1 when there is none
  bool Contains(const Value& item) const { return IndexOf(item) >= 0; }

  static void Describe(TypeInfo<ListView>& type);

 private:
  bool IsIndex(const Value& key) const;
  void ReadItem(ScriptCall& call) const;
  void WriteItem(const Value& key, const Value& item);

  const Type* m_type;
  Place m_place;
  List m_list = nullptr;  // when it is one that is shared by reference
};

class DictionaryView {
 public:
  DictionaryView(const Type& type, const Place& place) : m_type(&type), m_place(place) {}
  explicit DictionaryView(const Table& table);
  Value ToValue() const;
  void SetEntries(const Table& entries);

  int64_t Count() const;
  Array<Value> Keys() const;
  void Add(const Value& key, const Value& value);  // throws DuplicateKey
  void Set(const Value& key, const Value& value);
  bool Remove(const Value& key);
  void Clear();
  bool ContainsKey(const Value& key) const { return Find(key); }
  // Pushes nil for a missing key.
  void ReadEntry(ScriptCall& call, const Value& key) const;

  static void Describe(TypeInfo<DictionaryView>& type);

 private:
  void* Find(const Value& key) const;

  const Type* m_type;
  Place m_place;
  Table m_table = nullptr;
};

class EventView {
 public:
  EventView(const Type& type, const Place& place) : m_type(&type), m_place(place) {}
  void Add(const ScriptFunction& function);
  void Remove(const ScriptFunction& function);
  static void Describe(TypeInfo<EventView>& type);

 private:
  const Type* m_type;
  Place m_place;
};

// Another content for the list or dictionary behind the handle; nothing for other objects.
void FillView(const Handle& handle, const Value& content);

// The iterators behind `pairs` and `ipairs`: of lists and all that has `Count` and an index from 0; of dictionaries.
int IterateItems(lua_State* lua);
int IterateEntries(lua_State* lua);

}  // namespace Engine
