#pragma once

#include "engine/script/ScriptCall.h"
#include "engine/values/TypeInfoFwd.h"

namespace Engine {

// Lists and dictionaries as scripts hold them: the views work on the C++ container in place. A container whose object
// was destroyed reads as an empty one, and changing it is an error.
class ContainerView {
 public:
  // The shared List or Table itself, else a copy of the content; null when the container is gone.
  Value ToValue() const;
  void SetAll(const Value& content);
  int64_t Count() const;

 protected:
  // For changes. Throws NullReference when the container is gone.
  void* Writable() const;
  ContainerView(const Type& type, const Place& place, Value shared = {})
      : m_type(&type), m_place(place), m_shared(std::move(shared)) {}
  // Returns the element at that key, whose current address is `address`.
  void ReturnElement(ScriptCall& call, const Value& key, void* address) const;
  // The element at `address` becomes what the script passed, which is a table for lists, dictionaries and records.
  void FillElement(ScriptCall& call, size_t argument, void* address) const;

  const Type* m_type;
  Place m_place;
  Value m_shared;
};

class ListView : public ContainerView {
 public:
  ListView(const Type& type, const Place& place) : ContainerView(type, place) {}
  explicit ListView(const List& list);

  void Add(ScriptCall& call) { AddItem(call, 0); }
  void Insert(ScriptCall& call);
  bool Remove(const Value& item);  // the first one that is equal
  void RemoveAt(int64_t index);
  void Clear();
  int64_t IndexOf(const Value& item) const;  // -1 when there is none
  bool Contains(const Value& item) const { return IndexOf(item) >= 0; }

  static void Describe(TypeInfo<ListView>& type);

 private:
  bool IsIndex(const Value& key) const;
  void ReadItem(ScriptCall& call);
  void WriteItem(ScriptCall& call);
  void AddItem(ScriptCall& call, size_t argument);
  void SetItem(ScriptCall& call, size_t argument, size_t index);
  std::vector<Value> Items() const;
};

class DictionaryView : public ContainerView {
 public:
  DictionaryView(const Type& type, const Place& place) : ContainerView(type, place) {}
  explicit DictionaryView(const Table& table);

  Array<Value> Keys() const;
  void Add(ScriptCall& call);  // throws DuplicateKey
  void Set(ScriptCall& call);
  bool Remove(const Value& key);
  void Clear();
  bool ContainsKey(const Value& key) const { return Find(key); }
  // Pushes nil for a missing key.
  void ReadEntry(ScriptCall& call, const Value& key) const;

  static void Describe(TypeInfo<DictionaryView>& type);

 private:
  void* Find(const Value& key) const;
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

// Replaces the content of the list or dictionary behind the handle; does nothing for other objects.
void FillView(const Handle& handle, const Value& content);

// The iterators behind `pairs` and `ipairs`: of lists and all that has `Count` and an index from 0; of dictionaries.
int IterateItems(lua_State* lua);
int IterateEntries(lua_State* lua);

}  // namespace Engine
