#pragma once

#include <lua.h>

#include <array>
#include <memory>
#include <vector>

#include "engine/script/Handle.h"
#include "engine/values/Call.h"

namespace Engine {

// A script's call of a described member: arguments from the Lua stack, results onto it.
class ScriptCall final : public Call {
 public:
  // `first` is the stack index of the first argument; `self` the handle of the object, if there is one.
  ScriptCall(lua_State* lua, int first, int count, Handle* self)
      : Call(static_cast<size_t>(count)), m_lua(lua), m_self(self ? &self->place : nullptr), m_first(first) {}
  ~ScriptCall() {
    while (m_usedCount > 0) --m_used[--m_usedCount]->uses;
  }
  ScriptCall(const ScriptCall&) = delete;
  ScriptCall& operator=(const ScriptCall&) = delete;
  int Results() const { return m_results; }

  bool GetBool(size_t index) override;
  int64_t GetInteger(size_t index, int64_t least, int64_t most) override;
  double GetDouble(size_t index) override;
  std::string_view GetText(size_t index) override;
  Object* GetObject(size_t index, const ClassInfo& info) override;
  void* GetRecord(size_t index, const ClassInfo& info) override;
  void Fill(size_t index, const Type& wanted, void* place) override;
  void PutBack(size_t index, const Type& type, const void* place) override;
  void ReturnBool(bool value) override;
  void ReturnInteger(int64_t value, bool isWide) override;
  void ReturnDouble(double value, bool isWide) override;
  void ReturnText(std::string_view value) override;
  void ReturnObject(Object* object) override;
  void ReturnMember(const EnumMember& member) override;
  void ReturnValue(const Value& value) override;
  void ReturnCopy(const Type& type, std::shared_ptr<void> copy) override;
  void ReturnPlace(const Type& type, void* place) override;
  GivenArgument Look(size_t place) const override;

  // Keeps the object of a handle alive and in its place until the call ends, because scripts may run meanwhile: in
  // callbacks, and in finalizers and hooks whenever C++ makes something for Lua. `object` is its address as any of its
  // classes.
  void* Use(Handle& handle, void* object) {
    if (handle.place.element) object = UseElement(handle, object);
    if (m_usedCount < m_used.size()) {
      ++handle.uses;
      m_used[m_usedCount++] = &handle;
    } else {
      KeepDuringCall(handle.place.keeper);
    }
    return object;
  }
  // Returns a reference into the object whose member was called.
  void ReturnInside(const Type& type, const Place& place);
  lua_State* Lua() const { return m_lua; }
  // The stack index of a parameter's argument, 0 when it was not given.
  int IndexOf(size_t index) const { return IsInPlace(index) ? m_first + static_cast<int>(index) : FindIndex(index); }

 private:
  bool IsInPlace(size_t index) const { return m_leftOut == 0 && index < m_count; }
  int FindIndex(size_t index) const;
  bool IsDefault(size_t index, int at) const;  // nil for a parameter that has a default
  void CheckMemberArgument(size_t index, int at) const;
  std::string_view KeptText(const Value& value);
  bool HasPlainArguments() const;
  [[gnu::cold]] void* UseElement(const Handle& handle, void* object);
  [[gnu::cold]] void KeepDuringCall(std::shared_ptr<void> made);
  [[gnu::cold]] double GetOtherDouble(size_t index);  // a default, or the number of an enumeration's member
  // Describes what was wrong with an argument.
  [[noreturn]] void ThrowMisfit(size_t index, std::string_view wanted) const;
  // Reads an argument, whose number begins the error for a value that doesn't fit.
  template <class Read>
  void NamingArgument(size_t index, const Read& read) const;
  // A default, as a call of its own.
  ValueCall Default(size_t index) const;

  lua_State* m_lua;
  const Place* m_self;
  char* m_copyOfSelf = nullptr;  // of an element
  int m_first;
  int m_results = 0;
  size_t m_usedCount = 0;
  std::array<Handle*, 6> m_used;  // whose finalizers wait for the end of the call
  // What else lives until then, such as records from tables. Few calls have any.
  std::unique_ptr<std::vector<std::shared_ptr<void>>> m_made;
};

}  // namespace Engine
