/*
 * Lets scripts work on protobuf messages by field name, and prepares messages for sending. The
 * Describe functions at the end register each type with ReadMember and WriteMember, which look the
 * field up by reflection. Numbers and text go through the reflection calls, while nested messages
 * and lists are found through the table in PartAt and handled in place. The newer types also get
 * presence methods for optional fields. WriteMessage is separate from this: it completes the
 * message, down through its lists, and then serialises it.
 */
#include "net/protocol/Messages.h"

#include <array>

#include "engine/values/TypeInfo.h"

using google::protobuf::FieldDescriptor;
using google::protobuf::Message;
using google::protobuf::Reflection;
using google::protobuf::RepeatedPtrField;

// A repeated message field is a list for scripts.
template <class Part>
struct Engine::Conversion<RepeatedPtrField<Part>> {
  using Parts = RepeatedPtrField<Part>;
  static constexpr Type::Kind kind = Type::Kind::List;
  // Goes by way of a vector, so the conversion of vectors does the work for each element.
  static Value To(const Parts& parts) { return Conversion<std::vector<Part>>::To({parts.begin(), parts.end()}); }
  static Parts From(const Value& value) {
    const std::vector<Part> parts = Conversion<std::vector<Part>>::From(value);
    return {parts.begin(), parts.end()};
  }
  static constexpr void Fill(Type& type) {
    // The functions below take untyped pointers, so that code which knows only the Type can walk
    // and change the list. They must be given a list of exactly this element type.
    type.element = &TypeOf<Part>();
    type.count = [](const void* place) -> size_t { return static_cast<const Parts*>(place)->size(); };
    // The index has to be below the count; protobuf's Mutable doesn't grow the list.
    type.at = [](void* place, size_t index) -> void* {
      return static_cast<Parts*>(place)->Mutable(static_cast<int>(index));
    };
    // Shrinks or grows at the end, so the elements before it keep their contents. From 3 to 1, the
    // last two go; from 1 to 3, two empty messages are added.
    type.resize = [](void* place, size_t count) {
      auto& parts = *static_cast<Parts*>(place);
      while (parts.size() > static_cast<int>(count)) parts.RemoveLast();
      while (parts.size() < static_cast<int>(count)) parts.Add();
    };
  }
};

namespace {

// ---- What scripts see ----

// A nested message, or a list of them: scripts work on it in place.
struct Part {
  // The key by which PartAt finds the entry.
  const FieldDescriptor* field;
  const Engine::Type* type;
  // Gives the address of the part within the message, which must be of the type that the field
  // belongs to.
  void* (*find)(Message& message);
};
template <class Kind, class Held, Held* (Kind::*Find)()>
Part MakePart(const char* name) {
  // The accessor is a template argument, so the lambda captures nothing and can be stored as a
  // plain function pointer. Its cast holds because a field descriptor belongs to one message type
  // only.
  return {Kind::descriptor()->FindFieldByName(name), &Engine::TypeOf<Held>(),
          [](Message& message) -> void* { return (static_cast<Kind&>(message).*Find)(); }};
}

const Part& PartAt(const FieldDescriptor* field) {
  using namespace client_netio_protocol;
  namespace Old = client_netio_cobra_protocol;
  // Built at the first call. A nested message or list that scripts are to reach needs an entry
  // here; without one, reading or writing it throws.
  static const Part parts[] = {
      MakePart<ClientRequest, RepeatedPtrField<RequestData>, &ClientRequest::mutable_request_list>("request_list"),
      MakePart<RequestData, RepeatedPtrField<TableInfo>, &RequestData::mutable_table_info_list>("table_info_list"),
      MakePart<ClientResponse, RepeatedPtrField<TableDomData>, &ClientResponse::mutable_table_dom_data>(
          "table_dom_data"),
      MakePart<ClientResponse, RspModuleInfo, &ClientResponse::mutable_info>("info"),
      MakePart<Old::ClientResponse, RepeatedPtrField<Old::TableDomData>, &Old::ClientResponse::mutable_table_dom_data>(
          "table_dom_data"),
  };
  for (const Part& part : parts) {
    // Comparing descriptors rather than names keeps the two fields called table_dom_data apart,
    // one in each protocol.
    if (part.field == field) return part;
  }
  throw Engine::NotImplemented(field->full_name());
}

const FieldDescriptor* FieldNamedIn(const Message& message, Engine::Call& call) {
  return message.GetDescriptor()->FindFieldByName(call.Get<std::string>(0));
}

void ReadMember(Message& message, Engine::Call& call) {
  const FieldDescriptor* field = FieldNamedIn(message, call);
  // Reading an unknown name gives nil, whereas WriteMember throws for it.
  if (!field) return call.ReturnValue({});
  const Reflection& access = *message.GetReflection();
  switch (field->cpp_type()) {
    case FieldDescriptor::CPPTYPE_INT32:
      return call.Return(access.GetInt32(message, field));
    case FieldDescriptor::CPPTYPE_UINT32:
      return call.Return(access.GetUInt32(message, field));
    case FieldDescriptor::CPPTYPE_INT64:
      return call.Return(access.GetInt64(message, field));
    case FieldDescriptor::CPPTYPE_STRING: {
      // Text and bytes share one C++ type, so only type() tells them apart. An absent optional
      // text is returned as "", absent optional bytes as nil.
      const bool isMissing = field->is_optional() && !access.HasField(message, field);
      if (isMissing && field->type() == FieldDescriptor::TYPE_BYTES) return call.ReturnValue({});
      // The reference may point into this string, so it has to live until the text was returned.
      std::string scratch;
      return call.ReturnText(access.GetStringReference(message, field, &scratch));
    }
    default:
      // For a single nested message the mutable accessor creates it when it is absent. Merely
      // reading info therefore marks it as set.
      return call.ReturnPlace(*PartAt(field).type, PartAt(field).find(message));
  }
}

// Setting a field marks it as present, even when the value is 0 or "". Lists and nested messages
// are not handled here; WriteMember fills them in place.
void SetField(Message& message, const FieldDescriptor* field, const Engine::Value& value) {
  const Reflection& access = *message.GetReflection();
  switch (field->cpp_type()) {
    case FieldDescriptor::CPPTYPE_INT32:
      return access.SetInt32(&message, field, Engine::Conversion<int32_t>::From(value));
    case FieldDescriptor::CPPTYPE_UINT32:
      return access.SetUInt32(&message, field, Engine::Conversion<uint32_t>::From(value));
    case FieldDescriptor::CPPTYPE_INT64:
      return access.SetInt64(&message, field, Engine::Conversion<int64_t>::From(value));
    case FieldDescriptor::CPPTYPE_STRING:
      return access.SetString(&message, field, Engine::Conversion<std::string>::From(value));
    default:
      throw Engine::NotImplemented(field->full_name());
  }
}

void WriteMember(Message& message, Engine::Call& call) {
  const FieldDescriptor* field = FieldNamedIn(message, call);
  if (!field) throw Engine::ArgumentError(message.GetTypeName() + " has no field " + call.Get<std::string>(0));
  // Nil clears a field of whatever kind, lists and nested messages included, so this has to come
  // before the value is converted.
  if (call.IsNull(1)) return message.GetReflection()->ClearField(&message, field);
  // A list of messages has this C++ type as well, so both go through PartAt.
  const bool isPart = field->cpp_type() == FieldDescriptor::CPPTYPE_MESSAGE;
  if (isPart) return call.Fill(1, *PartAt(field).type, PartAt(field).find(message));
  SetField(message, field, call.Get<Engine::Value>(1));
}

using Method = void (*)(void* message, Engine::Call& call);

// The two presence methods for the field with that index in the message's descriptor.
template <class Kind, int Place>
constexpr std::pair<Method, Method> kPresence = {
    [](void* message, Engine::Call& call) {
      const auto& read = *static_cast<Kind*>(message);
      // The place is a template argument, since a plain function pointer can't carry it along.
      call.Return(read.GetReflection()->HasField(read, Kind::descriptor()->field(Place)));
    },
    [](void* message, Engine::Call&) {
      auto& changed = *static_cast<Kind*>(message);
      changed.GetReflection()->ClearField(&changed, Kind::descriptor()->field(Place));
    }};

template <class Kind, int... Place>
constexpr std::array<std::pair<Method, Method>, sizeof...(Place)> PresenceMethods(
    std::integer_sequence<int, Place...>) {
  // Makes a pair for each place up to the limit, even beyond the message's last field. That does
  // no harm, because a descriptor is looked up only when a method is called, and DescribeMessage
  // registers none for such places.
  return {kPresence<Kind, Place>...};
}

template <class Kind>
void DescribeMembers(Engine::TypeInfo<Kind>& type) {
  type.template Constructor<>()
      // A field by its name. One that was not set is 0, "" or an empty list; optional bytes are nil.
      .Raw("__index", [](void* message, Engine::Call& call) { ReadMember(*static_cast<Kind*>(message), call); })
      // Sets a field by its name.
      .Raw("__newindex", [](void* message, Engine::Call& call) { WriteMember(*static_cast<Kind*>(message), call); });
}

template <class Kind>
void DescribeMessage(Engine::TypeInfo<Kind>& type) {
  DescribeMembers(type);
  // Has to be at least the number of fields in the largest message. An optional field at place 20
  // or later would make methods.at throw during registration.
  constexpr int kMostFields = 20;
  constexpr auto methods = PresenceMethods<Kind>(std::make_integer_sequence<int, kMostFields>());
  for (int place = 0; place < Kind::descriptor()->field_count(); ++place) {
    const FieldDescriptor* field = Kind::descriptor()->field(place);
    // Repeated fields have no presence that HasField could report, and required ones are filled in
    // by Complete.
    if (!field->is_optional()) continue;
    // Whether the field was set, and so is sent.
    type.Raw("ShouldSerialize" + field->name(), methods.at(place).first);
    // Takes the field's value away, so that it is not sent.
    type.Raw("Reset" + field->name(), methods.at(place).second);
  }
}

// ---- Serialisation ----

bool IsDefault(const Message& message, const FieldDescriptor* field) {
  const Reflection& access = *message.GetReflection();
  switch (field->cpp_type()) {
    case FieldDescriptor::CPPTYPE_INT32:
      return access.GetInt32(message, field) == 0;
    case FieldDescriptor::CPPTYPE_INT64:
      return access.GetInt64(message, field) == 0;
    case FieldDescriptor::CPPTYPE_STRING:
      // A bytes field has no default value; it can only be absent.
      return field->type() == FieldDescriptor::TYPE_STRING && access.GetString(message, field).empty();
    default:
      // Everything else, nested messages included, counts as not default, so Complete keeps it.
      return false;
  }
}

// Works on the message itself, not on a copy: whoever holds it finds the required fields set and,
// in the older protocol, default values cleared.
void Complete(Message& message) {
  // All messages of one .proto file share its file descriptor, so this recognises the older
  // protocol without a list of its types.
  const bool isOld =
      message.GetDescriptor()->file() == client_netio_cobra_protocol::ClientRequest::descriptor()->file();
  const Reflection& access = *message.GetReflection();
  for (int place = 0; place < message.GetDescriptor()->field_count(); ++place) {
    const FieldDescriptor* field = message.GetDescriptor()->field(place);
    if (field->is_repeated()) {
      for (int i = 0; i < access.FieldSize(message, field); ++i) {
        // Takes each repeated field for a list of messages; protobuf rejects this call for lists
        // of numbers or text.
        Complete(*access.MutableRepeatedMessage(&message, field, i));
      }
    } else if (field->is_required() && !access.HasField(message, field)) {
      const bool isText = field->cpp_type() == FieldDescriptor::CPPTYPE_STRING;
      // The text case covers bytes, too. A required field that was set is left alone, whatever its
      // value.
      SetField(message, field, isText ? Engine::Value("") : Engine::Value(0));
    } else if (isOld && field->is_optional() && IsDefault(message, field)) {
      access.ClearField(&message, field);
    }
  }
}

}  // namespace

std::string WriteMessage(Message& message) {
  // Has to come first, since protobuf expects required fields to be set when it serialises.
  Complete(message);
  return message.SerializeAsString();
}

namespace client_netio_protocol {
void Describe(Engine::TypeInfo<TableInfo>& type) {
  DescribeMessage(type);
}
void Describe(Engine::TypeInfo<RequestData>& type) {
  DescribeMessage(type);
}
void Describe(Engine::TypeInfo<ClientRequest>& type) {
  DescribeMessage(type);
}
void Describe(Engine::TypeInfo<TableDomData>& type) {
  DescribeMessage(type);
}
void Describe(Engine::TypeInfo<RspModuleInfo>& type) {
  DescribeMessage(type);
}
void Describe(Engine::TypeInfo<ClientResponse>& type) {
  DescribeMessage(type);
}
void Describe(Engine::EnumDescription<PackageType>& type) {
  const auto& members = *PackageType_descriptor();
  for (int place = 0; place < members.value_count(); ++place) {
    // The place is only the position in the enum; the number is the value that is sent, and the
    // two can differ. Names come from the descriptor, so members added to the .proto need no
    // change here.
    type.Name(static_cast<PackageType>(members.value(place)->number()), members.value(place)->name());
  }
}
}  // namespace client_netio_protocol

namespace client_netio_cobra_protocol {
// The older types get access to their fields but no presence methods, so scripts can clear a field
// only by setting it to nil.
void Describe(Engine::TypeInfo<TableDomData>& type) {
  DescribeMembers(type);
}
void Describe(Engine::TypeInfo<ClientResponse>& type) {
  DescribeMembers(type);
}
void Describe(Engine::TypeInfo<ClientRequest>& type) {
  DescribeMembers(type);
}
}  // namespace client_netio_cobra_protocol
