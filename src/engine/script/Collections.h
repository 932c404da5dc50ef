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
  // How many there are.
  int64_t Count() const;

 protected:
  // For changes. Throws NullReference when the container is gone.
  void* Writable() const;
  ContainerView(const Type& type, const Place& place, Value shared = {})
      : m_type(&type), m_place(place), m_shared(std::move(shared)) {}
  // Returns the element at that key, whose current address is `address`.
  void ReturnElement(ScriptCall& call, const Value& key, void* address) const;
  // The element at that key becomes what the script passed, which is a table for lists, dictionaries and records.
  void SetElement(ScriptCall& call, size_t argument, const Value& key) const;

  const Type* m_type;
  Place m_place;
  Value m_shared;
};

// A list that C++ holds, as scripts get it. The index begins at 0: `list[0]` is the first item and
// `list[list.Count - 1]` the last; `ipairs` walks all. An index outside reads nil. Where C++ keeps the list, changes
// show there.
class ListView : public ContainerView {
 public:
  ListView(const Type& type, const Place& place) : ContainerView(type, place) {}
  explicit ListView(const List& list);

  void Add(ScriptCall& call) { AddItem(call, 0); }  // Add(item) appends.
  void Insert(ScriptCall& call);                    // Insert(index, item) moves the items from there on.
  // Takes the first item out that is equal. False when there is none.
  bool Remove(const Value& item);
  // Takes the item at an index from 0 out. Throws RangeError when there is none.
  void RemoveAt(int64_t index);
  void Clear();
  // The index of the first item that is equal, from 0; -1 when there is none.
  int64_t IndexOf(const Value& item) const;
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

// A dictionary that C++ holds, as scripts get it: `values[key]`, or `values:Get(key)` for a key that is named like a
// member. A missing key reads nil; `pairs` walks all in their order. Where C++ keeps the dictionary, changes show
// there.
class DictionaryView : public ContainerView {
 public:
  DictionaryView(const Type& type, const Place& place) : ContainerView(type, place) {}
  explicit DictionaryView(const Table& table);

  // A copy: entries may be removed while one walks through it.
  Array<Value> Keys() const;
  // Puts a new entry in. Throws DuplicateKey for a key that is there.
  void Add(ScriptCall& call);
  void Set(ScriptCall& call);  // Set(key, value) adds or replaces.
  // values[key] = value. As in a Lua table, nil takes the entry out; Set and Add store it.
  void WriteEntry(ScriptCall& call);
  // False for a missing key.
  bool Remove(const Value& key);
  void Clear();
  bool ContainsKey(const Value& key) const { return Find(key); }
  // The value of a key; nil for a missing one.
  void ReadEntry(ScriptCall& call, const Value& key) const;

  static void Describe(TypeInfo<DictionaryView>& type);

 private:
  void* Find(const Value& key) const;
};

// An event, as scripts get it. Assigning a function to the field that holds it replaces all listeners, nil removes
// them.
class EventView {
 public:
  EventView(const Type& type, const Place& place) : m_type(&type), m_place(place) {}
  // Calls the function from now on, each time the event happens.
  void Add(const ScriptFunction& function);
  // Takes back one Add of the function. Pass the same function, not another one that does the same.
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
