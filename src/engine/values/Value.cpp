/*
 * Implements a value of run-time kind and the two shared containers it can hold. Constructors turn
 * whatever arrives into one alternative of a variant, and empty handles (no table, no list, an
 * unset reference, a record without an object) all end up as Null. The readers go back through
 * Find, which matches the exact kind; the numeric ones then convert where the result still holds
 * the number. Table and List are handles to shared storage, so copying a Value never copies their
 * contents. Text and equality decide kind by kind whether content or identity counts.
 */
#include "engine/values/Value.h"

#include <cmath>
#include <iterator>

#include "engine/values/ClassInfo.h"
#include "engine/values/Dictionary.h"
#include "engine/values/Error.h"
#include "engine/values/Numbers.h"

namespace Engine {

Table::Table() : m_entries(std::make_shared<Entries>()) {}

Table::Table(std::initializer_list<std::pair<std::string_view, Value>> entries) : Table() {
  for (const auto& [key, value] : entries) Set(key, value);
}

// The pointer leads into the shared entries, so treat it as short-lived: use it before anyone
// changes the table.
const Value* Table::Find(std::string_view key) const {
  return m_entries ? m_entries->Find(key) : nullptr;
}

const Value& Table::Get(std::string_view key) const {
  // One shared null stands in for each missing key, so the returned reference stays valid. A key
  // stored with a null value reads the same; Find or Contains tells the two apart.
  static const Value none;
  const Value* value = Find(key);
  return value ? *value : none;
}

// This is const because only the handle stays unchanged; each Table that shares the storage sees
// the new entry.
void Table::Set(std::string_view key, Value value) const {
  Items().Set(std::string(key), std::move(value));
}

bool Table::Remove(std::string_view key) const {
  return m_entries && m_entries->Remove(key);
}

int32_t Table::Count() const {
  return m_entries ? m_entries->Count() : 0;
}

Table Table::Copy() const {
  // Starting from "no table" avoids allocating entries that would be replaced at once, and makes a
  // copy of "no table" stay one. Lists and tables inside the copy are still shared with the
  // source.
  Table copy(nullptr);
  if (m_entries) copy.m_entries = std::make_shared<Entries>(*m_entries);
  return copy;
}

Table::Entries& Table::Items() const {
  if (!m_entries) throw NullReference("There is no table.");
  return *m_entries;
}

List::List() : m_items(std::make_shared<std::vector<Value>>()) {}
List::List(std::initializer_list<Value> items) : m_items(std::make_shared<std::vector<Value>>(items)) {}
List::List(std::vector<Value> items) : m_items(std::make_shared<std::vector<Value>>(std::move(items))) {}

std::vector<Value>& List::Items() const {
  if (!m_items) throw NullReference("There is no list.");
  return *m_items;
}

Value::Value() noexcept = default;
Value::Value(std::nullptr_t) noexcept {}
Value::Value(FromBool, bool value) : m_value(value) {}
// The cast loses nothing, because the header picks FromInt32 just for int32_t and integers
// narrower than 4 bytes. A uint32_t goes to FromInt64, so 4000000000 stays positive.
Value::Value(FromInt32, int64_t value) : m_value(static_cast<int32_t>(value)) {}
Value::Value(FromInt64, int64_t value) : m_value(value) {}
Value::Value(float value) : m_value(value) {}
Value::Value(double value) : m_value(value) {}
// The text is immutable behind a shared pointer, so copies of the Value share one string.
Value::Value(std::string text) : m_value(std::make_shared<const std::string>(std::move(text))) {}
Value::Value(Engine::Bytes bytes) : m_value(std::make_shared<const Engine::Bytes>(std::move(bytes))) {}
Value::Value(Engine::Vector2 value) : m_value(value) {}
Value::Value(Engine::Vector3 value) : m_value(value) {}
Value::Value(Engine::Vector4 value) : m_value(value) {}
Value::Value(Engine::Quaternion value) : m_value(value) {}
Value::Value(Engine::Colour value) : m_value(value) {}
Value::Value(Ref<Engine::Object> object) {
  // The test is whether the reference was set, not whether its object still lives: a reference to
  // a destroyed object keeps the kind Object.
  if (object.WasSet()) m_value = object;
}
Value::Value(Engine::Record record) {
  // A record that has a type but no object becomes Null too, so a stored record has an object to
  // hand to its type's text function.
  if (record.object) m_value = std::make_shared<const Engine::Record>(std::move(record));
}
Value::Value(Engine::List list) {
  if (list) m_value = std::move(list);
}
Value::Value(Engine::Table table) {
  if (table) m_value = std::move(table);
}
Value::Value(Engine::ScriptFunction function) {
  if (!function.IsEmpty()) m_value = std::move(function);
}
Value::Value(Engine::ScriptTable table) {
  if (!table.IsEmpty()) m_value = std::move(table);
}

Value::Value(const Value& other) = default;
// A moved-from Value keeps its kind, but a text, bytes or record has given up its pointer. Assign
// a new value before reading it again.
Value::Value(Value&& other) noexcept = default;
Value& Value::operator=(const Value& other) = default;
Value& Value::operator=(Value&& other) noexcept = default;
Value::~Value() = default;

const char* Value::KindName() const {
  static constexpr const char* kNames[] = {"Null",    "Bool",       "Int32",          "Int64",      "Float",
                                           "Double",  "Text",       "Bytes",          "Vector2",    "Vector3",
                                           "Vector4", "Quaternion", "Colour",         "Object",     "Record",
                                           "List",    "Table",      "ScriptFunction", "ScriptTable"};
  // This checks the number of names, not their order. A new kind must take the same position in
  // the variant, in Kind and in this list.
  static_assert(std::size(kNames) == std::variant_size_v<decltype(m_value)>);
  return kNames[m_value.index()];
}

void Value::ThrowInvalidCast() const {
  throw InvalidCast(std::string("A value of kind ") + KindName() + " cannot be read as the requested type.");
}

std::optional<bool> Value::AsBool() const {
  const bool* value = Find<bool>();
  return value ? std::optional(*value) : std::nullopt;
}

namespace {

std::optional<int64_t> WholeNumber(double value) {
  constexpr double kEnd = 9223372036854775808.0;
  // NaN fails the first comparison, as it differs from itself, and infinities fail the range test.
  // The range is half open because 2^63 is a double but 2^63 - 1 is not. Testing comes first,
  // since casting a double out of range is undefined.
  if (std::trunc(value) != value || value < -kEnd || value >= kEnd) return std::nullopt;
  return static_cast<int64_t>(value);
}

// An integer as a float of either width, when that holds every digit.
template <class Float>
std::optional<Float> Exactly(int64_t integer) {
  const Float fraction = static_cast<Float>(integer);
  // Converting back shows whether digits were lost: 16777217 becomes 16777216 as a float and is
  // refused. The largest int64_t rounds up to 2^63, for which WholeNumber returns nothing, and
  // nothing is unequal to any integer.
  return WholeNumber(fraction) == integer ? std::optional(fraction) : std::nullopt;
}

}  // namespace

// A float or double of 3.0 reads as 3, while 3.5 gives nothing. Bools and texts are not converted.
std::optional<int64_t> Value::AsInt64() const {
  if (const auto* number = Find<int32_t>()) return *number;
  if (const auto* number = Find<int64_t>()) return *number;
  if (const auto* number = Find<float>()) return WholeNumber(*number);
  if (const auto* number = Find<double>()) return WholeNumber(*number);
  return std::nullopt;
}

std::optional<int32_t> Value::AsInt32() const {
  const std::optional<int64_t> wide = AsInt64();
  // Narrowing and comparing finds values that don't fit: 2147483648 turns into -2147483648,
  // differs, and gives nothing.
  if (!wide || *wide != static_cast<int32_t>(*wide)) return std::nullopt;
  return static_cast<int32_t>(*wide);
}

// The fractional kinds come first, because AsInt64 would turn down 0.5. Widening a float is exact,
// so nothing needs checking there.
std::optional<double> Value::AsDouble() const {
  if (const auto* number = Find<double>()) return *number;
  if (const auto* number = Find<float>()) return *number;
  const std::optional<int64_t> integer = AsInt64();
  return integer ? Exactly<double>(*integer) : std::nullopt;
}

std::optional<float> Value::AsFloat() const {
  if (const auto* number = Find<float>()) return *number;
  if (const auto* number = Find<double>()) {
    const float nearest = static_cast<float>(*number);
    // A finite double beyond the float range, such as 1e300, gives nothing instead of infinity,
    // while a real infinity passes. Other doubles are rounded, so a double of 16777217 reads as
    // 16777216, though the same Int32 is refused below.
    if (std::isinf(nearest) && !std::isinf(*number)) return std::nullopt;
    return nearest;
  }
  const std::optional<int64_t> integer = AsInt64();
  return integer ? Exactly<float>(*integer) : std::nullopt;
}

Object* Value::AsObject() const {
  const auto* object = Find<Ref<Engine::Object>>();
  return object ? object->Get() : nullptr;
}

namespace {

// The fold runs from left to right, and the still empty text marks the first number, which gets
// the bracket instead of a comma.
template <class... Numbers>
std::string Joined(Numbers... numbers) {
  std::string text;
  ((text += (text.empty() ? "(" : ", ") + ToText(numbers)), ...);
  return text + ")";
}

// Visitor for Value::Text. The overloads with exact types win over the generic one at the end,
// which therefore also takes bytes and any kind added without its own overload, and writes the
// kind's name.
struct Writer {
  std::string operator()(std::monostate) const { return {}; }
  std::string operator()(bool value) const { return ToText(value); }
  std::string operator()(int32_t value) const { return ToText(value); }
  std::string operator()(int64_t value) const { return ToText(value); }
  std::string operator()(float value) const { return ToText(value); }
  std::string operator()(double value) const { return ToText(value); }
  std::string operator()(const std::shared_ptr<const std::string>& text) const { return *text; }
  std::string operator()(const Vector2& v) const { return Joined(v.x, v.y); }
  std::string operator()(const Vector3& v) const { return Joined(v.x, v.y, v.z); }
  std::string operator()(const Vector4& v) const { return Joined(v.x, v.y, v.z, v.w); }
  std::string operator()(const Quaternion& q) const { return Joined(q.x, q.y, q.z, q.w); }
  std::string operator()(const Colour& c) const { return Joined(c.r, c.g, c.b, c.a); }
  std::string operator()(const Ref<Object>& reference) const {
    const Object* object = reference.Get();
    // A destroyed object gives the empty text, just as Null does.
    if (!object) return {};
    return std::string(object->DisplayName()) + " (" + std::string(object->Class().FullName()) + ")";
  }
  std::string operator()(const std::shared_ptr<const Record>& record) const {
    // The type may be absent, and so may its text function; the fallbacks are a fixed word and the
    // type's full name.
    if (!record->type) return "Record";
    return record->type->text ? record->type->text(record->object.get()) : std::string(record->type->FullName());
  }
  std::string operator()(const auto&) const { return owner.KindName(); }  // lists, tables, script functions
  const Value& owner;
};

}  // namespace

std::string Value::Text() const {
  return std::visit(Writer{*this}, m_value);
}

bool Value::operator==(const Value& other) const {
  // Equal kinds let the lines below dereference the other side's Find. It also means that an Int32
  // of 1 differs from an Int64 of 1.
  if (GetKind() != other.GetKind()) return false;
  // Texts and bytes sit behind shared pointers, which the variant would compare by address, so
  // their contents are compared here.
  if (const auto* text = Find<std::string>()) return *text == *other.Find<std::string>();
  if (const auto* bytes = Find<Engine::Bytes>()) return *bytes == *other.Find<Engine::Bytes>();
  if (const auto* record = Find<Engine::Record>()) return *record == *other.Find<Engine::Record>();
  if (const auto* object = Find<Ref<Engine::Object>>()) return object->IsSame(*other.Find<Ref<Engine::Object>>());
  // The variant applies each type's own ==: vectors and colours are equal within their tolerance,
  // lists and tables when they share storage.
  return m_value == other.m_value;
}

}  // namespace Engine
