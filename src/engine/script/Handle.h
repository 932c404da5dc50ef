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

// Where a C++ thing lies that a script holds, and who keeps it there.
struct Place {
  void* address;
  Ref<Object> guard;                       // the engine object that it belongs to, if any: the place ends with it
  std::shared_ptr<RecordKeeper> keeper;    // of records
  std::shared_ptr<const Element> element;  // when it must be found anew each time

  explicit Place(void* address = nullptr) : address(address) {}
  Place(void* address, Object* guard) : address(address), guard(guard) {}
  // A part of what lies at another place.
  Place(void* address, const Place& whole) : address(address), guard(whole.guard), keeper(whole.keeper) {}
  explicit Place(std::shared_ptr<void> record)
      : address(record.get()), keeper(std::make_shared<RecordKeeper>(RecordKeeper{std::move(record), nullptr})) {}

  // A field of the record that lies here now.
  Place FieldAt(void* fieldAddress) const;

  // Null once the object was destroyed.
  void* Get() const {
    if (guard.WasSet() && !guard.Get()) return nullptr;
    return element ? FindElement() : address;
  }

 private:
  void* FindElement() const;
};

// What a container keeps by value. It is looked for each time, so a script may hold it while the container grows; when
// it is gone, it reads as a destroyed object does.
struct Element {
  Place container;
  const Type* type;  // of the container; null for a field of an element, whose key is its offset
  Value key;
  void* Find() const;
};

// The block of memory behind each object of ours in a script state.
struct Handle {
  uint64_t mark;
  ScriptClass* scriptClass;
  Place place;
  bool hasWeakAnchors = false;  // its user value alone keeps them alive: see ScriptReferences
};

// Tells our blocks from those of other libraries; no script can know it.
inline uint64_t g_handleMark = 0;

}  // namespace Engine
