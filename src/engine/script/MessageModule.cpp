/*
 * Lets scripts load Protocol Buffers types and turn tables into message bytes and back. A
 * MessageTypes object finds a type by its name and makes an empty message of it. To encode,
 * FillMessage() goes through the type's fields and takes each from the table, while to decode,
 * PushMessage() builds a table from the parsed message; both call themselves for nested messages.
 * The writing functions read the value on top of the Lua stack and leave it there, and each
 * pushing function adds exactly one value. The module's functions share one MessageTypes, whose
 * finalizer empties the pointer to it.
 */
#include <google/protobuf/descriptor.pb.h>
#include <google/protobuf/descriptor_database.h>
#include <google/protobuf/dynamic_message.h>
#include <lauxlib.h>

#include "engine/script/Modules.h"
#include "engine/script/NamedMisfit.h"
#include "engine/script/ScriptObjects.h"
#include "engine/script/ScriptValues.h"
#include "engine/values/TypeInfo.h"

// Protocol Buffers messages as scripts' tables. The types come from descriptor sets that scripts load at run time.
namespace Engine {
namespace {

using google::protobuf::Descriptor;
using google::protobuf::FieldDescriptor;
using google::protobuf::Message;
using google::protobuf::Reflection;

// The types that one script state has loaded.
class MessageTypes {
 public:
  // Types that scripts loaded are looked up first, then those compiled into the program, so a
  // descriptor set may import the latter without bringing them along. The databases and the pool
  // keep each other's addresses, so the object must stay where it was made.
  MessageTypes()
      : m_own(*google::protobuf::DescriptorPool::generated_pool()), m_all(&m_loaded, &m_own), m_pool(&m_all) {}

  // False when the bytes are no descriptor set, or when a file of that name differs from one that is there.
  bool Load(std::string_view bytes) {
    google::protobuf::FileDescriptorSet files;
    if (!files.ParseFromArray(bytes.data(), static_cast<int>(bytes.size()))) return false;
    bool isGood = true;
    // A file that fails does not stop the loop: the others are still added, though the result is
    // false.
    for (const google::protobuf::FileDescriptorProto& file : files.file()) {
      google::protobuf::FileDescriptorProto known;
      if (m_loaded.FindFileByName(file.name(), &known)) {
        // Loading the same set twice is fine, as equal bytes count as good. A different file of
        // that name leaves the first in place.
        isGood &= known.SerializeAsString() == file.SerializeAsString();
      } else {
        // This stores the file's description; the pool builds the types when Make() first asks for
        // one. An import that is absent therefore shows there and not here.
        isGood &= m_loaded.Add(file);
      }
    }
    return isGood;
  }

  std::unique_ptr<Message> Make(std::string_view name) {
    // Descriptors write full names with a leading dot, as in ".game.Request", but the pool looks
    // them up without it.
    if (name.starts_with('.')) name.remove_prefix(1);
    const Descriptor* type = m_pool.FindMessageTypeByName(std::string(name));
    if (!type) throw ArgumentError("no message type " + std::string(name));
    // The message depends on the factory and on the pool's descriptors, so it has to be destroyed
    // before this object.
    return std::unique_ptr<Message>(m_factory.GetPrototype(type)->New());
  }

 private:
  // The order of these members matters: each is built from those above it, and they are destroyed
  // from the last to the first, so none outlives what it points to.
  google::protobuf::SimpleDescriptorDatabase m_loaded;
  google::protobuf::DescriptorPoolDatabase m_own;
  google::protobuf::MergedDescriptorDatabase m_all;
  google::protobuf::DescriptorPool m_pool;
  google::protobuf::DynamicMessageFactory m_factory;
};

// The outermost table has depth 0 and 100 is still allowed, so 101 nested tables pass. This also
// ends the descent into a table that contains itself.
constexpr int kMaxMessageDepth = 100;
constexpr lua_Integer kMostItems = 1 << 24;  // a metamethod can give items without end, and they are counted in 32 bits

// ---- From tables ----

void FillMessage(lua_State* lua, int index, Message& message, int depth);

// Takes a member's name or its number. A number is not compared with the enumeration's members
// here. lua_type is asked because lua_isstring would accept numbers as well.
int32_t EnumerationNumber(lua_State* lua, const FieldDescriptor& field) {
  if (lua_type(lua, -1) != LUA_TSTRING) return Conversion<int32_t>::From(ToValue(lua, -1));
  const auto* member = field.enum_type()->FindValueByName(lua_tostring(lua, -1));
  if (!member) throw InvalidCast(field.enum_type()->full_name() + " has no " + lua_tostring(lua, -1));
  return member->number();
}

void WriteScalar(lua_State* lua, Message& message, const FieldDescriptor* field) {
  const Reflection& access = *message.GetReflection();
  // The caller names both of the field's accessors, and the field decides which is called: a
  // repeated one gets another item, any other has its value replaced.
  const auto put = [&](auto set, auto add, auto value) {
    field->is_repeated() ? (access.*add)(&message, field, std::move(value))
                         : (access.*set)(&message, field, std::move(value));
  };
  // The argument serves just to name the type; its value is not used.
  const auto as = [&]<class T>(T) { return Conversion<T>::From(ToValue(lua, -1)); };
  switch (field->cpp_type()) {
    case FieldDescriptor::CPPTYPE_INT32:
      return put(&Reflection::SetInt32, &Reflection::AddInt32, as(int32_t()));
    case FieldDescriptor::CPPTYPE_INT64:
      return put(&Reflection::SetInt64, &Reflection::AddInt64, as(int64_t()));
    case FieldDescriptor::CPPTYPE_UINT32:
      return put(&Reflection::SetUInt32, &Reflection::AddUInt32, as(uint32_t()));
    case FieldDescriptor::CPPTYPE_UINT64:
      return put(&Reflection::SetUInt64, &Reflection::AddUInt64, as(uint64_t()));
    case FieldDescriptor::CPPTYPE_DOUBLE:
      return put(&Reflection::SetDouble, &Reflection::AddDouble, as(double()));
    case FieldDescriptor::CPPTYPE_FLOAT:
      return put(&Reflection::SetFloat, &Reflection::AddFloat, as(float()));
    case FieldDescriptor::CPPTYPE_BOOL:
      return put(&Reflection::SetBool, &Reflection::AddBool, as(bool()));
    case FieldDescriptor::CPPTYPE_ENUM:
      return put(&Reflection::SetEnumValue, &Reflection::AddEnumValue, EnumerationNumber(lua, *field));
    case FieldDescriptor::CPPTYPE_STRING:
      return put(&Reflection::SetString, &Reflection::AddString, as(std::string()));
    // WriteField() sends messages to FillMessage(), so none arrives here.
    case FieldDescriptor::CPPTYPE_MESSAGE:
      break;
  }
}

// Sets the field, or adds to it when it is repeated, from the value on top of the stack.
void WriteField(lua_State* lua, Message& message, const FieldDescriptor* field, int depth) {
  if (field->cpp_type() != FieldDescriptor::CPPTYPE_MESSAGE) {
    return NamingMisfit([&] { return field->full_name(); }, [&] { WriteScalar(lua, message, field); });
  }
  if (!lua_istable(lua, -1)) throw ArgumentError(field->full_name() + " must be a table");
  const Reflection& access = *message.GetReflection();
  // FillMessage() pushes values of its own, so it needs the table's position from the bottom,
  // which stays valid, and not -1.
  FillMessage(lua, lua_gettop(lua),
              field->is_repeated() ? *access.AddMessage(&message, field) : *access.MutableMessage(&message, field),
              depth + 1);
}

void FillMap(lua_State* lua, int index, Message& message, const FieldDescriptor* field, int depth) {
  // For reflection a map is a repeated field of small messages with a key and a value. For {[5] =
  // "x"} one such entry is added; the 5 is pushed and written as its key, lua_rawget puts "x" in
  // the place of the 5, and that is written as its value. The final pop leaves the stack as
  // before.
  for (const Value& key : SortedKeys(lua, index)) {
    Message& entry = *message.GetReflection()->AddMessage(&message, field);
    PushValue(lua, key);
    WriteField(lua, entry, field->message_type()->map_key(), depth);
    lua_rawget(lua, index);
    WriteField(lua, entry, field->message_type()->map_value(), depth);
    lua_pop(lua, 1);
  }
}

void FillMessage(lua_State* lua, int index, Message& message, int depth) {
  if (depth > kMaxMessageDepth || !lua_checkstack(lua, 8)) throw ArgumentError("tables are nested too deeply");
  const Descriptor& type = *message.GetDescriptor();
  // The type's fields lead, not the table's keys, so a key that names no field is not looked at.
  // Where a table sets several members of a oneof, the last declared one remains, as setting it
  // clears the others.
  for (int i = 0; i < type.field_count(); ++i) {
    const FieldDescriptor* field = type.field(i);
    lua_pushlstring(lua, field->name().data(), field->name().size());
    // Unlike lua_rawget this honours __index, so a field may come from a metatable.
    lua_gettable(lua, index);
    const int value = lua_gettop(lua);
    if (lua_isnil(lua, value)) {
      // Not set.
    } else if (!field->is_repeated()) {
      WriteField(lua, message, field, depth);
    } else if (!lua_istable(lua, value)) {
      throw ArgumentError(field->full_name() + " must be a table");
    } else if (field->is_map()) {
      FillMap(lua, value, message, field, depth);
    } else {
      // The list ends at its first nil: {1, nil, 3} gives one item. Here, too, __index may supply
      // the items.
      for (lua_Integer item = 1; lua_geti(lua, value, item) != LUA_TNIL; ++item) {
        // 16777216 items pass, and the next one throws.
        if (item > kMostItems) throw ArgumentError(field->full_name() + " has too many items");
        WriteField(lua, message, field, depth);
        lua_pop(lua, 1);
      }
    }
    // Removes the field's value and also the nil that ended a list, which the loop leaves on the
    // stack.
    lua_settop(lua, value - 1);
  }
}

// ---- To tables ----

void PushMessage(lua_State* lua, const Message& message);

void PushEnumeration(lua_State* lua, const FieldDescriptor& field, int number) {
  // A number may have no name here, for instance when the sender knows a newer enumeration. It is
  // then given as it is, and EnumerationNumber() takes it back.
  const auto* member = field.enum_type()->FindValueByNumber(number);
  member ? PushText(lua, member->name()) : lua_pushinteger(lua, number);
}

// The field's value, or that item of a repeated one.
void PushField(lua_State* lua, const Message& message, const FieldDescriptor* field, int item) {
  const Reflection& access = *message.GetReflection();
  // For a field that is not repeated the item plays no part, so callers pass 0.
  const auto get = [&](auto one, auto ofMany) {
    return field->is_repeated() ? (access.*ofMany)(message, field, item) : (access.*one)(message, field);
  };
  switch (field->cpp_type()) {
    case FieldDescriptor::CPPTYPE_INT32:
      return lua_pushinteger(lua, get(&Reflection::GetInt32, &Reflection::GetRepeatedInt32));
    case FieldDescriptor::CPPTYPE_INT64:
      return lua_pushinteger(lua, get(&Reflection::GetInt64, &Reflection::GetRepeatedInt64));
    case FieldDescriptor::CPPTYPE_UINT32:
      return lua_pushinteger(lua, get(&Reflection::GetUInt32, &Reflection::GetRepeatedUInt32));
    case FieldDescriptor::CPPTYPE_UINT64:
      // Lua's integers are signed, so values above 9223372036854775807 turn negative with the same
      // bits: 18446744073709551615 becomes -1.
      return lua_pushinteger(lua, static_cast<int64_t>(get(&Reflection::GetUInt64, &Reflection::GetRepeatedUInt64)));
    case FieldDescriptor::CPPTYPE_DOUBLE:
      return lua_pushnumber(lua, get(&Reflection::GetDouble, &Reflection::GetRepeatedDouble));
    case FieldDescriptor::CPPTYPE_FLOAT:
      return lua_pushnumber(lua, get(&Reflection::GetFloat, &Reflection::GetRepeatedFloat));
    case FieldDescriptor::CPPTYPE_BOOL:
      return lua_pushboolean(lua, get(&Reflection::GetBool, &Reflection::GetRepeatedBool));
    case FieldDescriptor::CPPTYPE_ENUM:
      return PushEnumeration(lua, *field, get(&Reflection::GetEnumValue, &Reflection::GetRepeatedEnumValue));
    case FieldDescriptor::CPPTYPE_STRING:
      return PushText(lua, get(&Reflection::GetString, &Reflection::GetRepeatedString));
    case FieldDescriptor::CPPTYPE_MESSAGE:
      return PushMessage(lua, field->is_repeated() ? access.GetRepeatedMessage(message, field, item)
                                                   : access.GetMessage(message, field));
  }
}

void PushMany(lua_State* lua, const Message& message, const FieldDescriptor* field) {
  const Reflection& access = *message.GetReflection();
  lua_newtable(lua);
  for (int i = 0; i < access.FieldSize(message, field); ++i) {
    // The key and the value of an entry are single fields, read without asking whether they were
    // set. One that the bytes left out gives its default, so the key is never nil, which
    // lua_rawset would refuse.
    if (field->is_map()) {
      const Message& entry = access.GetRepeatedMessage(message, field, i);
      PushField(lua, entry, field->message_type()->map_key(), 0);
      PushField(lua, entry, field->message_type()->map_value(), 0);
      lua_rawset(lua, -3);
    } else {
      PushField(lua, message, field, i);
      // Items count from 0 in the message and from 1 in Lua.
      lua_rawseti(lua, -2, i + 1);
    }
  }
}

void PushMessage(lua_State* lua, const Message& message) {
  // Each level keeps its table, a name and a value on the stack while the next is built, so room
  // is claimed again at each.
  luaL_checkstack(lua, 8, "messages are nested too deeply");
  const Descriptor& type = *message.GetDescriptor();
  const Reflection& access = *message.GetReflection();
  lua_newtable(lua);
  // Nested messages that are not set have to be skipped: reading one gives an empty default, and a
  // type that contains itself would then never come to an end.
  for (int i = 0; i < type.field_count(); ++i) {
    const FieldDescriptor* field = type.field(i);
    // A field without presence tracking gives its default.
    if (field->has_presence() && !access.HasField(message, field)) continue;
    PushText(lua, field->name());
    // Repeated fields have no presence, so an empty one still gives an empty table, and scripts
    // can loop over it without a test for nil.
    if (field->is_repeated()) {
      PushMany(lua, message, field);
    } else {
      PushField(lua, message, field, 0);
    }
    lua_rawset(lua, -3);
  }
}

// ---- The module ----

using OwnedTypes = std::shared_ptr<MessageTypes>;

// A running function holds them, too. The finalizers of older objects may still call the module after theirs.
OwnedTypes TypesOf(lua_State* lua) {
  // The first upvalue is the userdata that OpenMessages() made. After EndTypes() it holds an empty
  // pointer, which can still be tested.
  const OwnedTypes& types = *static_cast<OwnedTypes*>(lua_touserdata(lua, lua_upvalueindex(1)));
  if (!types) throw NullReference("the script state was closed");
  return types;
}

// The view points into Lua's own string, so the argument must stay on the stack while it is used.
// The length is taken from Lua because message bytes may contain zeros.
std::string_view TextAt(lua_State* lua, int index) {
  size_t length;
  const char* text = luaL_checklstring(lua, index, &length);
  return {text, length};
}

int Load(lua_State* lua) {
  lua_pushboolean(lua, TypesOf(lua)->Load(TextAt(lua, 1)));
  return 1;
}

// encode("game.Request", {id = 3})
int EncodeMessage(lua_State* lua) {
  // Declared before the message and so destroyed after it. The copy also keeps the types alive if
  // the finalizer runs while metamethods of the script's tables are being called.
  const OwnedTypes types = TypesOf(lua);
  const std::unique_ptr<Message> message = types->Make(TextAt(lua, 1));
  luaL_checktype(lua, 2, LUA_TTABLE);
  FillMessage(lua, 2, *message, 0);
  // Fields that the type calls required are checked once the whole tree is filled, and the error
  // names those that are absent.
  if (!message->IsInitialized()) {
    throw ArgumentError("required fields are missing: " + message->InitializationErrorString());
  }
  PushText(lua, message->SerializeAsString());
  return 1;
}

// Nil and a message for bytes that are no such message.
int DecodeMessage(lua_State* lua) {
  const OwnedTypes types = TypesOf(lua);
  const std::unique_ptr<Message> message = types->Make(TextAt(lua, 1));
  const std::string_view bytes = TextAt(lua, 2);
  // The partial parse accepts bytes without required fields, so a script gets what is there,
  // whereas encoding refuses such a message.
  if (message->ParsePartialFromArray(bytes.data(), static_cast<int>(bytes.size()))) {
    PushMessage(lua, *message);
    return 1;
  }
  lua_pushnil(lua);
  lua_pushfstring(lua, "no %s", message->GetDescriptor()->full_name().c_str());
  return 2;
}

// Empties the pointer instead of destroying it, so that TypesOf() can still read it later. The
// types themselves go with the last copy, which a running function may hold.
int EndTypes(lua_State* lua) {
  static_cast<OwnedTypes*>(lua_touserdata(lua, 1))->reset();
  return 0;
}

}  // namespace

int OpenMessages(lua_State* lua) {
  constexpr luaL_Reg functions[] = {{"load", Guarded<Load>},
                                    {"encode", Guarded<EncodeMessage>},
                                    {"decode", Guarded<DecodeMessage>},
                                    {nullptr, nullptr}};
  // Makes just the table. The functions follow at the end, since the value they share must first
  // lie above it on the stack.
  luaL_newlibtable(lua, functions);
  // Built before the metatable is set, so the finalizer cannot meet raw memory.
  new (lua_newuserdatauv(lua, sizeof(OwnedTypes), 0)) OwnedTypes(std::make_shared<MessageTypes>());
  lua_createtable(lua, 0, 1);
  lua_pushcfunction(lua, EndTypes);
  // Has to be in the metatable before lua_setmetatable, as Lua marks an object for finalization at
  // that moment and does not notice a __gc added later.
  lua_setfield(lua, -2, "__gc");
  lua_setmetatable(lua, -2);
  // Gives each function the same userdata as its upvalue and takes it off the stack, which leaves
  // the module's table on top. The functions then keep the userdata alive.
  luaL_setfuncs(lua, functions, 1);
  return 1;
}

}  // namespace Engine
