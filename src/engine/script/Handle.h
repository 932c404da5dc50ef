#pragma once

#include <cstdint>
#include <memory>

#include "engine/values/Type.h"

namespace Engine {

class ScriptClass;

// What keeps a record alive for all handles of a script state together. The record's own count then tells whether C++
// holds it as well.
struct RecordKeeper {
  std::shared_ptr<void> record;
  std::shared_ptr<RecordKeeper> container;  // when it only is a view of something in another record
};

struct Element;

// The address of a C++ value that a script holds, and what keeps it alive.
struct Place {
  void* address;
  // The owning engine object, if any: the address is invalid once that is destroyed.
  Ref<Object> guard;
  const ClassInfo* guardClass = nullptr;   // for error messages
  std::shared_ptr<RecordKeeper> keeper;    // of records
  std::shared_ptr<const Element> element;  // set when the address must be looked up at each use
  const Type* type = nullptr;              // of a value that is part of something larger, to copy it by

  explicit Place(void* address = nullptr) : address(address) {}
  Place(void* address, Object* guard) : address(address), guard(guard), guardClass(guard ? &guard->Class() : nullptr) {}
  // A value that lives as long as the one at `whole`.
  Place(void* address, const Type& type, const Place& whole)
      : address(address), guard(whole.guard), guardClass(whole.guardClass), keeper(whole.keeper), type(&type) {}
  explicit Place(std::shared_ptr<void> record)
      : address(record.get()), keeper(std::make_shared<RecordKeeper>(RecordKeeper{std::move(record), nullptr})) {}

  // A field of the object that is currently at this place.
  Place FieldAt(void* fieldAddress, const Type& fieldType) const;
  // An element of the container at this place. It is looked up again at each use, because the container may move it.
  Place ElementAt(const Type& container, const Value& key) const;
  // Whether its owner may drop or move the value while somebody else still keeps the address.
  bool IsLoose() const { return type && (element || guard.WasSet()); }

  // Null once the object was destroyed.
  void* Get() const {
    if (guard.WasSet() && !guard.Get()) return nullptr;
    return element ? FindElement() : address;
  }
  void* Find() const;  // the same, but throws NullReference

 private:
  void* FindElement() const;
};

// An element that a container holds by value. It is looked up each time, so a script may hold it while the container
// grows; when it is gone, it reads as a destroyed object does.
struct Element {
  Place container;
  const Type* type;  // of the container; null for a field of an element, whose key is its offset
  Value key;
  void* Find() const;
  static void* FindIn(void* container, const Type& type, const Value& key);  // null when it is gone
};

// The userdata block behind each C++ object in a script state.
struct Handle {
  uint64_t mark;
  ScriptClass* scriptClass;
  Place place;
  int32_t uses = 0;             // by calls that are running: the finalizer waits for their end
  bool hasWeakAnchors = false;  // its user value alone keeps them alive: see ScriptReferences
};

// Tells our userdata from that of other libraries; scripts cannot learn the value.
inline uint64_t g_handleMark = 0;

}  // namespace Engine
