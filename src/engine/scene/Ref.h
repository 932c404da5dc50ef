#pragma once

#include <cstddef>
#include <cstdint>
#include <string_view>
#include <type_traits>

namespace Engine {

class ClassInfo;
class Object;
template <class T>
const ClassInfo& ClassOf();

// Which object a slot holds now; its number is the generation. Only the main thread touches it.
struct ObjectSlot {
  Object* object = nullptr;
  uint32_t generation = 0;
};
inline ObjectSlot* g_objectSlots = nullptr;

[[noreturn, gnu::cold]] void ThrowEmptyRef();

// Names an object by slot and generation. It reads null from the moment the object is destroyed, whoever holds it.
// Copy it freely; never keep a raw pointer to an engine object across a frame.
template <class T>
class Ref {
 public:
  Ref() = default;
  Ref(std::nullptr_t) {}
  Ref(T* object) {
    if (object) {
      m_slot = object->Slot();
      m_generation = static_cast<uint32_t>(object->Id());
    }
  }
  template <class Derived>
  requires std::is_convertible_v<Derived*, T*> Ref(const Ref<Derived>& other) : Ref(static_cast<T*>(other.Get())) {}

  T* Get() const {
    // Generation 0 is never given to an object, so an empty reference finds nothing.
    if (m_generation == 0) return nullptr;
    const ObjectSlot& slot = g_objectSlots[m_slot];
    return slot.generation == m_generation ? static_cast<T*>(slot.object) : nullptr;
  }
  // Both throw NullReference when the reference is empty or its object was destroyed.
  T* operator->() const {
    T* object = Get();
    if (!object) ThrowEmptyRef();
    return object;
  }
  T& operator*() const { return *operator->(); }
  operator T*() const { return Get(); }

  // Two references to one object stay equal after its destruction; `== nullptr` tests whether it is gone.
  bool IsSame(const Ref& other) const { return m_slot == other.m_slot && m_generation == other.m_generation; }
  // Whether it ever referred to an object, alive or not.
  bool WasSet() const { return m_generation != 0; }

 private:
  uint32_t m_slot = 0;
  uint32_t m_generation = 0;
};

// Base of all that a Ref can name: nodes, components, assets.
// Make them with New<T>() or through their owner; destroy them with Destroy() and DestroyNow() (Scene.h), never with
// `delete`: the memory lives on until the end of the frame, so an object may destroy itself in the middle of its
// method.
class Object {
 public:
  Object();
  Object(const Object&) = delete;
  Object& operator=(const Object&) = delete;

  const ClassInfo& Class() const { return *m_class; }
  int32_t Id() const { return m_id; }  // unique in this run
  uint32_t Slot() const { return m_slot; }
  // The object is gone. A script may keep it all the same. As an argument it is nil; any other use is an error.
  bool IsDestroyed() const { return m_destroyed; }
  virtual std::string_view DisplayName() const { return {}; }  // for logs; unnamed objects have none

 protected:
  virtual ~Object();
  // Runs once, when the object is destroyed and after its hooks; every Ref still reads it then.
  virtual void AtDestruction() {}

 private:
  friend class ObjectMemory;
  friend class Destruction;
  template <class T, class... Args>
  friend T* New(Args&&... args);

  const ClassInfo* m_class = nullptr;
  int32_t m_id;
  uint32_t m_slot;
  bool m_destroyed = false;
  bool m_doomed = false;  // marked for destruction at the end of the frame
};

// A new object that nobody owns yet. Its class is known from here on, not inside its constructor.
template <class T, class... Args>
T* New(Args&&... args) {
  T* object = new T(static_cast<Args&&>(args)...);
  object->m_class = &ClassOf<T>();
  return object;
}

}  // namespace Engine
