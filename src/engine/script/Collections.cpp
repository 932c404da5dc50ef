/*
 * Lets scripts read and change lists, dictionaries and events where C++ keeps them. The views hold
 * a Place and ask it for the container's address when they need it. When the container is gone,
 * reads act as if it were empty, while changes to lists and dictionaries go through Writable(),
 * which throws. Lists whose type can't address single items are copied, edited and written back as
 * a whole. The iterators at the end walk through the same members that scripts use.
 */
#include "engine/script/Collections.h"

#include <lauxlib.h>

#include <algorithm>

#include "engine/script/ScriptObjects.h"
#include "engine/script/ScriptValues.h"
#include "engine/values/TypeInfo.h"

namespace Engine {
namespace {

// A member that reads the call itself.
template <auto Member>
void Raw(void* view, Call& call) {
  // Takes the class from the member pointer, so one template serves both views. The casts need a
  // view of exactly that class and a call that is a ScriptCall.
  const auto run = [&]<class View>(void (View::*member)(ScriptCall&)) {
    (static_cast<View*>(view)->*member)(static_cast<ScriptCall&>(call));
  };
  run(Member);
}

}  // namespace

// Only for a place that has an element.
void* Place::FindElement() const {
  return element->Find();
}

// Like Get(), but throws instead of returning null.
void* Place::Find() const {
  if (void* found = Get()) return found;
  // A guard that was set and now gives nothing means that the owning object is gone, so the
  // message can name its class.
  const bool isObjectGone = guard.WasSet() && !guard.Get();
  throw NullReference((isObjectGone ? std::string(guardClass->FullName()) : "what holds it") + " was destroyed");
}

Place Place::FieldAt(void* fieldAddress, const Type& fieldType) const {
  Place field(fieldAddress, fieldType, *this);
  if (element) {
    // A field of something inside a container is remembered by its distance from the start: a
    // record at 1000 with the field at 1016 keeps 16. This place must be alive here, as the
    // distance is measured from its current address.
    const int64_t offset = static_cast<char*>(fieldAddress) - static_cast<char*>(Get());
    // The null type tells Element::Find that the key is such a distance.
    field.element = std::make_shared<Element>(Element{*this, nullptr, offset});
  }
  return field;
}

Place Place::ElementAt(const Type& container, const Value& key) const {
  // Has no address of its own: Element::Find looks the element up by container and key, so it is
  // still found after a growing list has moved its items.
  Place place(nullptr, *container.element, *this);
  place.element = std::make_shared<Element>(Element{*this, &container, key});
  return place;
}

void* Element::Find() const {
  void* place = container.Get();
  if (!place) return nullptr;
  // With a type the key is an index or a dictionary key; without one it is a byte offset into the
  // place.
  return type ? FindIn(place, *type, key) : static_cast<char*>(place) + *key.AsInt64();
}

void* Element::FindIn(void* container, const Type& type, const Value& key) {
  if (type.kind == Type::Kind::Dictionary) return type.find(container, key);
  // A negative index turns into a huge unsigned number, so the one comparison below rejects it
  // too. The key of a list must hold an integer, as it is read without a check.
  const auto index = static_cast<size_t>(*key.AsInt64());
  return index < type.count(container) ? type.at(container, index) : nullptr;
}

// ---- Both kinds of containers ----

Value ContainerView::ToValue() const {
  if (!m_shared.IsNull()) return m_shared;
  const void* place = m_place.Get();
  return place ? m_type->read(place) : Value();
}

void* ContainerView::Writable() const {
  // Keeps the type of the error but tells the script what it could not do.
  try {
    return m_place.Find();
  } catch (const NullReference& error) {
    throw NullReference("this list or table can't be changed: " + error.Message());
  }
}

void ContainerView::SetAll(const Value& content) {
  m_type->write(Writable(), content);
}

int64_t ContainerView::Count() const {
  const void* place = m_place.Get();
  return place ? static_cast<int64_t>(m_type->count(place)) : 0;
}

void ContainerView::ReturnElement(ScriptCall& call, const Value& key, void* address) const {
  const Type& type = *m_type->element;
  const bool hasParts = type.kind == Type::Kind::Record || type.kind == Type::Kind::List ||
                        type.kind == Type::Kind::Dictionary || type.kind == Type::Kind::Listeners;
  // A part that scripts may go on changing gets a place by key. After `local item = list[2]` it
  // stands for whatever is at index 2 when it is used. Other values need only the current address.
  call.ReturnInside(type, hasParts && !type.isShared ? m_place.ElementAt(*m_type, key) : Place(address));
}

// The key must be there already: AddItem grows the list and Set adds the entry before they come
// here.
void ContainerView::SetElement(ScriptCall& call, size_t argument, const Value& key) const {
  const int index = call.IndexOf(argument);
  if (index) return FillElement(call.Lua(), index, *m_type, m_place, key);
  // An argument without a stack index writes an empty value.
  m_type->element->write(Element::FindIn(m_place.Find(), *m_type, key), {});
}

// ---- Lists ----

ListView::ListView(const List& list) : ContainerView(TypeOf<std::vector<Value>>(), Place(&list.Items()), list) {}

// With 3 items, 0 to 2 pass; -1, 3 and keys that give no integer do not.
bool ListView::IsIndex(const Value& key) const {
  const std::optional<int64_t> index = key.AsInt64();
  return index && *index >= 0 && *index < Count();
}

void ListView::ReadItem(ScriptCall& call) {
  const auto key = call.Get<Value>(0);
  if (!IsIndex(key)) return call.ReturnValue({});
  const auto index = static_cast<size_t>(*key.AsInt64());
  // The type can't address single items, so this one is taken from a copy of all.
  if (!m_type->at) return call.ReturnValue(Items()[index]);
  ReturnElement(call, key, m_type->at(m_place.Get(), index));
}

void ListView::WriteItem(ScriptCall& call) {
  // Called first for its error: a list that is gone counts 0 items, and the script would be told
  // of a wrong index instead.
  Writable();
  const auto key = call.Get<Value>(0);
  // Writing at Count() does not append; it throws.
  if (!IsIndex(key))
    throw RangeError("index " + key.Text() + " is out of range for a list of " + std::to_string(Count()));
  SetItem(call, 1, static_cast<size_t>(*key.AsInt64()));
}

void ListView::SetItem(ScriptCall& call, size_t argument, size_t index) {
  if (m_type->at) return SetElement(call, argument, static_cast<int64_t>(index));
  // Without access to single items the whole list is copied, changed and written back, so the cost
  // grows with its length.
  std::vector<Value> items = Items();
  items[index] = call.Get<Value>(argument);
  SetAll(List(std::move(items)));
}

std::vector<Value> ListView::Items() const {
  const Value all = ToValue();
  return all.IsNull() ? std::vector<Value>() : all.Get<List>().Items();
}

void ListView::AddItem(ScriptCall& call, size_t argument) {
  void* place = Writable();
  const int64_t count = Count();
  // SetItem writes only to an index that exists. With 3 items the list grows to 4 and index 3 is
  // filled; if that throws an Error, it shrinks to 3 again.
  m_type->resize(place, count + 1);
  try {
    SetItem(call, argument, static_cast<size_t>(count));
  } catch (const Error&) {
    // Reading a table may have run scripts, which may have changed the list.
    if (Count() == count + 1) m_type->resize(Writable(), count);
    throw;
  }
}

void ListView::Insert(ScriptCall& call) {
  Writable();
  const auto index = call.Get<int64_t>(0);
  // The index may equal Count(), which appends.
  if (index < 0 || index > Count()) throw RangeError("list index " + std::to_string(index) + " is out of range");
  AddItem(call, 1);
  std::vector<Value> items = Items();
  // Moves the appended item to its index. Inserting x at 1 into a, b, c goes from a, b, c, x to a,
  // x, b, c.
  std::rotate(items.begin() + index, items.end() - 1, items.end());
  SetAll(List(std::move(items)));
}

void ListView::RemoveAt(int64_t index) {
  void* place = Writable();
  if (index < 0 || index >= Count()) throw RangeError("list index " + std::to_string(index) + " is out of range");
  // The last item goes by shrinking the list, which leaves the others untouched. Removing any
  // other item writes the whole list anew.
  if (index == Count() - 1) return m_type->resize(place, index);
  std::vector<Value> items = Items();
  items.erase(items.begin() + index);
  SetAll(List(std::move(items)));
}

bool ListView::Remove(const Value& item) {
  // Without this, a list that is gone would look empty and the answer would be false instead of an
  // error.
  Writable();
  const int64_t index = IndexOf(item);
  if (index >= 0) RemoveAt(index);
  return index >= 0;
}

void ListView::Clear() {
  m_type->resize(Writable(), 0);
}

// Items match when they are equal or give the same double, so an integer 3 is found by 3.0.
int64_t ListView::IndexOf(const Value& item) const {
  const std::vector<Value> items = Items();
  // Numbers of scripts are wider than those of most lists.
  const auto found = std::ranges::find_if(
      items, [&](const Value& own) { return own == item || (own.AsDouble() && own.AsDouble() == item.AsDouble()); });
  return found == items.end() ? -1 : found - items.begin();
}

void ListView::Describe(TypeInfo<ListView>& type) {
  type.Named("Engine.List")
      .Property<&ListView::Count>("Count")
      .Method<&ListView::Remove>("Remove")
      .Method<&ListView::RemoveAt>("RemoveAt")
      .Method<&ListView::Clear>("Clear")
      .Method<&ListView::IndexOf>("IndexOf")
      .Method<&ListView::Contains>("Contains")
      .Method<&ListView::Count>("__len")
      .Raw("Add", Raw<&ListView::Add>)
      .Raw("Insert", Raw<&ListView::Insert>)
      .Raw("__newindex", Raw<&ListView::WriteItem>)
      .Raw("__index", Raw<&ListView::ReadItem>);
}

// ---- Dictionaries ----

DictionaryView::DictionaryView(const Table& table)
    : ContainerView(TypeOf<Table::Entries>(), Place(&table.Items()), table) {}

Array<Value> DictionaryView::Keys() const {
  const void* place = m_place.Get();
  return place ? m_type->keys(place) : std::vector<Value>();
}

void* DictionaryView::Find(const Value& key) const {
  void* place = m_place.Get();
  // A null key counts as missing and is not handed to the container.
  if (!place || key.IsNull()) return nullptr;
  try {
    return m_type->find(place, key);
  } catch (const InvalidCast&) {
    return nullptr;  // the value cannot be converted to the key type
  }
}

void DictionaryView::ReadEntry(ScriptCall& call, const Value& key) const {
  void* found = Find(key);
  if (!found) return call.ReturnValue({});
  ReturnElement(call, key, found);
}

void DictionaryView::Add(ScriptCall& call) {
  Writable();
  const auto key = call.Get<Value>(0);
  if (Find(key)) throw DuplicateKey("the key " + key.Text() + " already exists");
  Set(call);
}

void DictionaryView::Set(ScriptCall& call) {
  void* place = Writable();
  const auto key = call.Get<Value>(0);
  // The entry must exist before SetElement, which looks it up by its key to fill it.
  m_type->add(place, key);
  SetElement(call, 1, key);
}

void DictionaryView::WriteEntry(ScriptCall& call) {
  if (!lua_isnil(call.Lua(), call.IndexOf(1))) return Set(call);
  Remove(call.Get<Value>(0));
}

bool DictionaryView::Remove(const Value& key) {
  void* place = Writable();
  // Find comes first because it answers a key of the wrong type with null, so the script gets
  // false and no conversion error.
  return Find(key) && m_type->remove(place, key);
}

void DictionaryView::Clear() {
  void* place = Writable();
  // Walks the copy that Keys() makes, as removing entries while walking the dictionary itself
  // could break the walk.
  for (const Value& key : Keys()) m_type->remove(place, key);
}

void DictionaryView::Describe(TypeInfo<DictionaryView>& type) {
  type.Named("Engine.Dictionary")
      .Property<&DictionaryView::Count>("Count")
      .Property<&DictionaryView::Keys>("Keys")
      .Method<&DictionaryView::Remove>("Remove")
      .Method<&DictionaryView::Clear>("Clear")
      .Method<&DictionaryView::ContainsKey>("ContainsKey")
      .Method<&DictionaryView::Count>("__len")
      .Raw("Add", Raw<&DictionaryView::Add>)
      .Raw("Set", Raw<&DictionaryView::Set>)
      .Raw("__newindex", Raw<&DictionaryView::WriteEntry>);
  // ReadEntry takes its key as a parameter because NextEntry calls it as well, so it needs this
  // adapter in place of Raw.
  const auto read = [](void* view, Call& call) {
    static_cast<DictionaryView*>(view)->ReadEntry(static_cast<ScriptCall&>(call), call.Get<Value>(0));
  };
  type.Raw("__index", read);
  // Get(key) also reaches the keys that are named like a member.
  type.Raw("Get", read);
}

// ---- Events ----

void EventView::Add(const ScriptFunction& function) {
  // Does nothing when the event is gone, unlike changes to lists and dictionaries, which throw.
  if (void* place = m_place.Get()) m_type->addListener(place, function);
}

void EventView::Remove(const ScriptFunction& function) {
  if (void* place = m_place.Get()) m_type->removeListener(place, function);
}

void EventView::Describe(TypeInfo<EventView>& type) {
  type.Named("Engine.Event").Method<&EventView::Add>("Add").Method<&EventView::Remove>("Remove");
}

// ---- For all ----

void FillView(const Handle& handle, const Value& content) {
  const ClassInfo& info = handle.scriptClass->Info();
  if (&info == &ClassOf<ListView>() || &info == &ClassOf<DictionaryView>()) {
    // The cast works because both views have ContainerView as their only base and so begin with
    // it.
    if (void* view = handle.place.Get()) static_cast<ContainerView*>(view)->SetAll(content);
  }
}

namespace {

// One step of `ipairs`. Upvalue 1 is the list and upvalue 2 the next index.
int NextItem(lua_State* lua) {
  const lua_Integer index = lua_tointeger(lua, lua_upvalueindex(2));
  // Asked at each step, so a list that shrinks or grows during the loop ends it at the right
  // place.
  lua_getfield(lua, lua_upvalueindex(1), "Count");
  if (index >= lua_tointeger(lua, -1)) return 0;
  lua_pushinteger(lua, index + 1);
  lua_replace(lua, lua_upvalueindex(2));
  // The index is the first result. Lua ends a loop when that one is nil, so an item that reads nil
  // doesn't stop the walk.
  lua_pushinteger(lua, index);
  lua_geti(lua, lua_upvalueindex(1), index);
  return 2;
}

// One step of `pairs`. Upvalue 1 is the dictionary, 2 the list of its keys and 3 the position in
// that list.
int NextEntry(lua_State* lua) {
  const lua_Integer index = lua_tointeger(lua, lua_upvalueindex(3));
  lua_pushinteger(lua, index + 1);
  lua_replace(lua, lua_upvalueindex(3));
  // Drops the loop's arguments so that the key lands at index 1, where it is read below and
  // returned as the first result.
  lua_settop(lua, 0);
  if (lua_geti(lua, lua_upvalueindex(2), index) == LUA_TNIL) return 0;
  Handle* handle = HandleAt(lua, lua_upvalueindex(1));
  void* const view = handle->place.Get();
  if (!view) return 0;
  ScriptCall call(lua, 1, 1, handle);
  // Looks the value up now, so an entry removed during the loop still yields its key, with nil.
  static_cast<DictionaryView*>(call.Use(*handle, view))->ReadEntry(call, ToValue(lua, 1));
  return 2;
}

}  // namespace

int IterateItems(lua_State* lua) {
  // Drops further arguments, so that the closure takes exactly the list and the index 0 as its
  // upvalues.
  lua_settop(lua, 1);
  lua_pushinteger(lua, 0);
  lua_pushcclosure(lua, Guarded<NextItem>, 2);
  return 1;
}

int IterateEntries(lua_State* lua) {
  lua_settop(lua, 1);
  // The keys are fetched once, so entries added during the loop are not visited.
  lua_getfield(lua, 1, "Keys");
  // The keys are counted from 1, unlike the lists in IterateItems. The three values must be pushed
  // in the order in which NextEntry numbers its upvalues.
  lua_pushinteger(lua, 1);
  lua_pushcclosure(lua, Guarded<NextEntry>, 3);
  return 1;
}

}  // namespace Engine
