/*
 * Converts script values to C++ types and back where the header's templates need shared code.
 * Integers, floats and texts go through readers that also accept neighbouring kinds, while records
 * and engine objects are matched against the requested class by its ClassInfo. A value of the
 * wrong kind ends in ThrowMisfit, except in RecordFrom and MemberFrom, which return null and leave
 * the decision to their caller.
 */
#include "engine/values/Conversion.h"

#include "engine/values/Callback.h"
#include "engine/values/ClassInfo.h"
#include "engine/values/Flag.h"
#include "engine/values/Numbers.h"
#include "engine/values/TypeInfo.h"

namespace Engine {

void ThrowMisfit(const Value& value, const char* wanted) {
  const std::string text = value.Text();
  throw InvalidCast(std::string(wanted) + " expected, got " + value.KindName() + (text.empty() ? "" : " " + text));
}

void ThrowMisfit(const Value& value, const ClassInfo& wanted) {
  // The temporary string lives until the call ends, so its characters stay valid while the message
  // is built.
  ThrowMisfit(value, std::string(wanted.FullName()).c_str());
}

void ThrowMisfit(const Value& value, Type::Kind wanted) {
  ThrowMisfit(value, KindName(wanted));
}

const char* KindName(Type::Kind kind) {
  // The kind's number is the index, so the names must keep the order of Type::Kind.
  constexpr const char* names[] = {"nothing",     "bool",         "int",     "float",   "text",       "bytes",
                                   "enumeration", "Vector2",      "Vector3", "Vector4", "Quaternion", "Colour",
                                   "object",      "record",       "any",     "list",    "dictionary", "table",
                                   "function",    "script table", "event",   "C++"};
  return names[static_cast<size_t>(kind)];
}

ScriptFunction FunctionFrom(const Value& value) {
  return Conversion<ScriptFunction>::From(value);
}

Flag Conversion<Flag>::From(const Value& value) {
  if (value.IsNull()) return false;
  if (const std::optional<int64_t> integer = value.AsInt64()) return *integer != 0;
  if (const std::optional<double> number = value.AsDouble()) return *number != 0;
  // Null and numbers are settled above; what is left must be a bool, or this throws.
  return Conversion<bool>::From(value);
}

int64_t IntegerFrom(const Value& value, int64_t least, int64_t most) {
  std::optional<int64_t> number = value.AsInt64();
  if (const EnumMember* member = MemberFrom(value)) number = member->number;
  // A text replaces any number found before, so one for which ReadInt64 gives nothing ends in the
  // misfit below.
  if (const std::string* text = value.Find<std::string>()) number = ReadInt64(*text);
  if (!number) ThrowMisfit(value, "integer");
  // Both limits are allowed: for an int8_t, 127 passes and 128 throws.
  if (*number < least || *number > most) {
    throw RangeError(std::to_string(*number) + " is outside the range " + std::to_string(least) + " to " +
                     std::to_string(most));
  }
  return *number;
}

double DoubleFrom(const Value& value) {
  std::optional<double> number = value.AsDouble();
  if (const std::string* text = value.Find<std::string>()) number = ReadDouble(*text);
  // The largest integers are not exact as doubles: the nearest double is used.
  if (!number && value.AsInt64()) number = static_cast<double>(*value.AsInt64());
  if (!number) ThrowMisfit(value, "number");
  return *number;
}

std::string TextFrom(const Value& value) {
  if (const std::string* text = value.Find<std::string>()) return *text;
  if (const Bytes* bytes = value.Find<Bytes>()) return {bytes->begin(), bytes->end()};
  if (!value.IsNull() && !value.AsDouble() && !value.AsInt64()) ThrowMisfit(value, "text");
  return value.Text();
}

void* RecordFrom(const Value& value, const ClassInfo& info) {
  if (const Record* record = value.Find<Record>()) return record->type->Cast(record->object.get(), info);
  // An engine object may be requested as an interface that doesn't derive from Object.
  if (Object* object = value.AsObject()) return object->Class().Cast(object->Class().fromObject(object), info);
  return nullptr;
}

Object* ObjectFrom(const Value& value, const ClassInfo& info) {
  if (value.IsNull()) return nullptr;
  if (!value.Is<Ref<Object>>()) ThrowMisfit(value, info);
  Object* object = value.AsObject();
  // A reference without an object passes as null. The static_cast in Conversion<T*> relies on this
  // class check.
  if (object && !object->Class().Is(info)) ThrowMisfit(value, info);
  return object;
}

Record RealRecord(const ClassInfo& known, const std::shared_ptr<void>& object, const std::type_info& real,
                  void* whole) {
  const ClassInfo* info = ClassRegistry::Instance().Find(real);
  // Type and address must belong together: without a registered class that fits, the known class
  // keeps the pointer it came with.
  if (!info || !info->Is(known)) return {&known, object};
  // Shares ownership with `object` but points to the complete object, which is the address that
  // `info` describes.
  return {info, std::shared_ptr<void>(object, whole)};
}

Value MemberValue(const EnumMember& member) {
  // The empty owner means that nothing is counted or deleted, so the member must outlive each
  // Value made from it.
  return Record{&ClassOf<EnumMember>(),
                std::shared_ptr<void>(std::shared_ptr<void>(), const_cast<EnumMember*>(&member))};
}

const EnumMember* MemberFrom(const Value& value) {
  const Record* record = value.Find<Record>();
  // Comparing the addresses works because ClassOf gives a reference to the class's one
  // description.
  return record && record->type == &ClassOf<EnumMember>() ? static_cast<const EnumMember*>(record->object.get())
                                                          : nullptr;
}

}  // namespace Engine
