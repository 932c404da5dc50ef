/*
 * Carries arguments and results between Values and described methods. CallMethod finds the
 * overloads of a name, chooses one and runs it on a ValueCall; the method then asks for its
 * arguments by parameter index, and nearly all of these requests end in ArgumentAt, which also
 * applies defaults. Results are appended to m_results, which the caller moves out. ReadField and
 * WriteField use the same route for properties, but reach plain fields directly through their
 * type.
 */
#include "engine/values/Call.h"

namespace Engine {
namespace {

// The Type::Kind for each Value::Kind, in the order of that enumeration.
constexpr Type::Kind kKinds[] = {
    Type::Kind::Void,    Type::Kind::Bool,       Type::Kind::Integer,  Type::Kind::Integer,    Type::Kind::Float,
    Type::Kind::Float,   Type::Kind::Text,       Type::Kind::Bytes,    Type::Kind::Vector2,    Type::Kind::Vector3,
    Type::Kind::Vector4, Type::Kind::Quaternion, Type::Kind::Colour,   Type::Kind::Object,     Type::Kind::Record,
    Type::Kind::List,    Type::Kind::Table,      Type::Kind::Function, Type::Kind::ScriptTable};

// Indices begin with 0 but messages count from 1, so index 0 is reported as "argument 1".
[[noreturn]] void ThrowNullArgument(size_t index, const ClassInfo& wanted) {
  throw ArgumentError("argument " + std::to_string(index + 1) + ": " + std::string(wanted.FullName()) +
                      " expected, got nil or a destroyed object");
}

}  // namespace

void Call::CheckNullAllowed(size_t index) const {
  // Without a method it is a property, which may be cleared like a field.
  if (m_method && m_method->RefusesNil(index)) ThrowNullArgument(index, m_method->parameters[index].type->classInfo());
}

// Serves parameters taken by reference, which RecordAt dereferences at once, so null has to end
// here.
void* Call::RequireRecord(size_t index, const ClassInfo& info) {
  if (void* record = GetRecord(index, info)) return record;
  ThrowNullArgument(index, info);
}

// Defaults belong to the last parameters. With three parameters and one default, first is 2: index
// 2 gets defaults[0], and index 1 gets null.
const Value* Call::DefaultOf(size_t index) const {
  if (!m_method) return nullptr;
  const size_t first = m_method->parameters.size() - m_method->defaults.size();
  return index >= first && index < m_method->parameters.size() ? &m_method->defaults[index - first] : nullptr;
}

void Call::ThrowMissing(size_t index) const {
  throw ArgumentError("argument " + std::to_string(index + 1) + " is missing");
}

std::string Call::GetString(size_t index) {
  return std::string(GetText(index));
}

const Value& ValueCall::ArgumentAt(size_t index) const {
  // A null argument gives way to a default if there is one; without a default it is passed on as
  // null.
  if (Has(index) && !(m_arguments[PlaceOf(index)].IsNull() && DefaultOf(index))) return m_arguments[PlaceOf(index)];
  if (const Value* value = DefaultOf(index)) return *value;
  // Static because the function returns a reference, which must outlive this call.
  static const Value nothing;
  if (m_method && index < m_method->parameters.size() && m_method->parameters[index].isOptional) return nothing;
  ThrowMissing(index);
}

bool ValueCall::GetBool(size_t index) {
  return Conversion<bool>::From(ArgumentAt(index));
}

int64_t ValueCall::GetInteger(size_t index, int64_t least, int64_t most) {
  return IntegerFrom(ArgumentAt(index), least, most);
}

double ValueCall::GetDouble(size_t index) {
  return DoubleFrom(ArgumentAt(index));
}

std::string_view ValueCall::GetText(size_t index) {
  const Value& value = ArgumentAt(index);
  if (const std::string* text = value.Find<std::string>()) return *text;
  // The view must last for the whole call, so the converted string is kept in m_texts. Each has
  // its own allocation because a growing vector would move the strings, and with them the
  // characters of short ones.
  return *m_texts.emplace_back(std::make_unique<std::string>(TextFrom(value)));
}

Object* ValueCall::GetObject(size_t index, const ClassInfo& info) {
  return ObjectFrom(ArgumentAt(index), info);
}

void* ValueCall::GetRecord(size_t index, const ClassInfo& info) {
  const Value& value = ArgumentAt(index);
  void* record = RecordFrom(value, info);
  // RecordFrom gives null for a wrong type as well as for null. Only the wrong type is an error
  // here; whether null is allowed is up to the caller, such as RequireRecord.
  if (!record && !value.IsNull()) ThrowMisfit(value, info);
  return record;
}

void ValueCall::Fill(size_t index, const Type& wanted, void* place) {
  wanted.write(place, ArgumentAt(index));
}

void ValueCall::PutBack(size_t index, const Type& type, const void* place) {
  // Without an argument, ArgumentAt would yield the method's shared default or throw, and there is
  // no container of the caller to update.
  if (!Has(index)) return;
  const Value& value = ArgumentAt(index);
  const Value filled = type.read(place);
  // The argument itself is const, so the items inside the caller's list are replaced instead of
  // the Value.
  if (const List* list = value.Find<List>()) list->Items() = filled.Get<List>().Items();
  if (const Table* table = value.Find<Table>()) table->Items() = filled.Get<Table>().Items();
}

void ValueCall::ReturnInteger(int64_t value, bool isWide) {
  // The cast loses nothing, because ReturnPlain asks for a wide result whenever 32 signed bits may
  // not do: for uint32_t it computes 4 + 1 > 4, for int32_t 4 + 0 > 4 is false.
  m_results.push_back(isWide ? Value(value) : Value(static_cast<int32_t>(value)));
}

void ValueCall::ReturnDouble(double value, bool isWide) {
  m_results.push_back(isWide ? Value(value) : Value(static_cast<float>(value)));
}

void ValueCall::ReturnObject(Object* object) {
  // A null object becomes a null Value, not a Value that holds a null pointer.
  m_results.push_back(object ? Value(object) : Value());
}

void ValueCall::ReturnMember(const EnumMember& member) {
  m_results.push_back(MemberValue(member));
}

void ValueCall::ReturnCopy(const Type& type, std::shared_ptr<void> copy) {
  // A record shares ownership of the copy. Any other kind is read into a Value, and this function
  // then lets go of the copy.
  m_results.push_back(type.kind == Type::Kind::Record ? Value(Record{&type.classInfo(), std::move(copy)})
                                                      : type.read(copy.get()));
}

void ValueCall::ReturnPlace(const Type& type, void* place) {
  // The owner keeps the object alive, so the record gets a non-owning pointer.
  ReturnCopy(type, std::shared_ptr<void>(std::shared_ptr<void>(), place));
}

// Takes the position among the given arguments, not a parameter index; Suits and IsNull translate
// with PlaceOf first.
GivenArgument ValueCall::Look(size_t place) const {
  const Value& value = m_arguments[place];
  GivenArgument given;
  given.kind = kKinds[static_cast<size_t>(value.GetKind())];
  // The kind stays as it is, so a Float with an integer value is still a Float and only gains
  // isWhole.
  if (const auto integer = value.AsInt64()) {
    given.integer = *integer;
    given.isWhole = true;
  }
  given.isWide = !value.Is<int32_t>() && !value.Is<float>();
  if (const Record* record = value.Find<Record>()) given.classInfo = record->type;
  if (const Object* object = value.AsObject()) given.classInfo = &object->Class();
  // kKinds has no entry for enumerations, so this must come after the lookup to replace the kind
  // found there.
  if (const EnumMember* member = MemberFrom(value)) {
    given.kind = Type::Kind::Enumeration;
    given.enumInfo = member->enumeration;
  }
  return given;
}

std::vector<Value> CallMethod(const ClassInfo& info, void* object, std::string_view method,
                              std::span<const Value> arguments) {
  const std::span<const MethodInfo> forms = info.FindMethods(method);
  if (forms.empty()) throw ArgumentError(std::string(info.FullName()) + " has no method " + std::string(method));
  ValueCall call(arguments);
  // A single form skips the choice, so arguments that don't fit it are noticed only when they are
  // converted.
  call.Run(forms.size() == 1 ? forms.front() : call.Choose(forms), object);
  return std::move(call.Results());
}

// ---- Fields ----

Value ReadField(const FieldInfo& field, void* object) {
  if (!field.isProperty) return field.type->read(field.PlaceIn(object));
  ValueCall call({});
  field.Read(object, call);
  // The getter must have returned something, since front() needs at least one result.
  return std::move(call.Results().front());
}

void WriteField(const FieldInfo& field, void* object, const Value& value) {
  if (field.isReadOnly) throw ArgumentError(field.name + " is read-only");
  if (!field.isProperty) return field.type->write(field.PlaceIn(object), value);
  // The span only views the caller's value. No MethodInfo is set on this call, so a property has
  // no defaults and may be given null.
  ValueCall call({&value, 1});
  field.Write(object, call);
}

}  // namespace Engine
