/*
 * Gives scripts arrays of C numbers under the name ffi. A text such as int[4] is parsed into an
 * entry of the type table and a count. The array keeps raw bytes, which that entry's two functions
 * convert from and to script values. Copying, measuring and reading as text count in bytes, while
 * indexing counts in elements. Names that stand for native access are present but throw
 * AccessDenied.
 */
#include <algorithm>
#include <cstring>

#include "engine/script/Modules.h"
#include "engine/script/ScriptObjects.h"
#include "engine/values/Numbers.h"
#include "engine/values/TypeInfo.h"

// The subset of a foreign-function interface that scripts may use: arrays of C number types.
// Everything native is refused, because scripts are downloaded.
namespace Engine {
namespace {

struct NumberType {
  std::string_view name;
  size_t size;
  Value (*read)(const uint8_t* place);
  void (*write)(uint8_t* place, const Value& value);  // wraps round as C does
};

// Builds the table entry for T. The lambdas capture nothing, so they convert to plain function
// pointers and the entry can be constexpr.
template <class T>
constexpr NumberType MakeNumberType(std::string_view name) {
  return {name, sizeof(T),
          [](const uint8_t* place) -> Value {
            T number;
            // Copied rather than read through a cast pointer, which the aliasing and alignment
            // rules for T would not allow.
            std::memcpy(&number, place, sizeof(T));
            if constexpr (std::is_integral_v<T>) return static_cast<int64_t>(number);
            return static_cast<double>(number);
          },
          [](uint8_t* place, const Value& value) {
            T number;
            if constexpr (std::is_integral_v<T>) {
              const std::optional<int64_t> whole = value.AsInt64();
              // An integer skips the detour through double, which can't hold 2^53 + 1 exactly. The
              // cast keeps the low bits: 300 written to a uint8_t becomes 44.
              number = static_cast<T>(whole ? *whole : ToInteger<int64_t>(DoubleFrom(value)));
            } else {
              number = static_cast<T>(DoubleFrom(value));
            }
            std::memcpy(place, &number, sizeof(T));
          }};
}

// Names must match exactly. The sizes are fixed here and not taken from the platform's compiler,
// so "long" has 8 bytes everywhere.
constexpr NumberType kTypes[] = {MakeNumberType<int8_t>("int8_t"),
                                 MakeNumberType<uint8_t>("uint8_t"),
                                 MakeNumberType<int16_t>("int16_t"),
                                 MakeNumberType<uint16_t>("uint16_t"),
                                 MakeNumberType<int32_t>("int32_t"),
                                 MakeNumberType<uint32_t>("uint32_t"),
                                 MakeNumberType<int64_t>("int64_t"),
                                 MakeNumberType<uint64_t>("uint64_t"),
                                 MakeNumberType<char>("char"),
                                 MakeNumberType<uint8_t>("unsigned char"),
                                 MakeNumberType<int16_t>("short"),
                                 MakeNumberType<uint16_t>("unsigned short"),
                                 MakeNumberType<int32_t>("int"),
                                 MakeNumberType<uint32_t>("unsigned int"),
                                 MakeNumberType<int64_t>("long"),
                                 MakeNumberType<int64_t>("long long"),
                                 MakeNumberType<uint64_t>("unsigned long"),
                                 MakeNumberType<uint64_t>("size_t"),
                                 MakeNumberType<float>("float"),
                                 MakeNumberType<double>("double")};

struct Declaration {
  // Points into kTypes, so it stays valid as long as the program runs.
  const NumberType* type;
  std::optional<int64_t> count;  // none for "[?]" and for a single number
};

// "int", "uint8_t[16]" or "double[?]".
Declaration Parse(std::string_view text) {
  // Without a bracket this is the length of the text, which marks a single number below.
  const size_t bracket = std::min(text.find('['), text.size());
  std::string_view name = text.substr(0, bracket);
  while (name.ends_with(' ')) name.remove_suffix(1);
  const auto type = std::ranges::find(kTypes, name, &NumberType::name);
  if (type == std::end(kTypes)) throw ArgumentError("unknown number type: " + std::string(text));
  if (bracket == text.size()) return {type, {}};
  // In "int[16]" the brackets are at 3 and 6, which leaves 6 - 3 - 1 = 2 characters, "16".
  const std::string_view count = text.substr(bracket + 1, text.find(']') - bracket - 1);
  if (count == "?") return {type, {}};
  const std::optional<int64_t> number = ReadInt64(count);
  if (!number) throw ArgumentError("invalid array length: " + std::string(text));
  return {type, number};
}

constexpr int64_t kMostBytes = int64_t{1} << 30;

}  // namespace

// Elements lie packed in one byte buffer, and the type entry alone says how to read them. The
// buffer gets its size in the constructor and keeps it.
class NumberArray {
 public:
  NumberArray(const NumberType& type, int64_t count) : m_type(&type) {
    // Divides the limit instead of multiplying the count, as the product could overflow. For
    // double the most is 2^30 / 8 = 2^27 elements.
    if (count < 0 || count > kMostBytes / static_cast<int64_t>(type.size)) throw RangeError("array too long");
    m_bytes.resize(count * type.size);
  }
  int64_t Count() const { return static_cast<int64_t>(m_bytes.size() / m_type->size); }
  Value Read(int64_t index) const { return m_type->read(&m_bytes[Offset(index)]); }
  void Write(int64_t index, const Value& value) { m_type->write(&m_bytes[Offset(index)], value); }
  // For access by bytes. Callers may change the content but not the size, from which Count() is
  // derived.
  Bytes& Content() { return m_bytes; }

  static void Describe(TypeInfo<NumberArray>& type) {
    type.Named("ffi.Array")
        .Method<&NumberArray::Read>("__index")
        .Method<&NumberArray::Write>("__newindex")
        .Method<&NumberArray::Count>("__len")
        .Property<&NumberArray::Count>("Count");
  }

 private:
  // The byte position of an element: index 2 of an int array is 8. Read and Write both come
  // through here, so a bad index throws before the buffer is touched.
  size_t Offset(int64_t index) const {
    if (index < 0 || index >= Count()) throw RangeError("array index " + std::to_string(index) + " is out of range");
    return index * m_type->size;
  }

  const NumberType* m_type;
  Bytes m_bytes;
};

namespace {

// new("int[?]", 3, 1, 2) is 1, 2, 0; new("int[3]", 7) is 7, 7, 7.
void MakeArray(void*, Call& call) {
  const Declaration wanted = Parse(call.Get<std::string_view>(0));
  // The argument that holds the first initial value: 1 when the text gives the length, 2 when the
  // length is an argument itself.
  size_t next = 1;
  const int64_t count = wanted.count ? *wanted.count : call.Has(1) ? call.Get<int64_t>(next++) : 1;
  auto array = std::make_shared<NumberArray>(*wanted.type, count);
  // True when exactly one initial value is left. For new("int[3]", 7) next is 1 and there are 2
  // arguments; for new("int[?]", 3, 1, 2) next is 2 and there are 4, so the values go in one by
  // one.
  const bool isOneForAll = call.Count() == next + 1;
  // Ends at the array's length, so surplus values are ignored, or at the first missing argument,
  // which leaves the rest as it was created.
  for (int64_t i = 0; i < count && (isOneForAll ? call.Has(next) : call.Has(next + i)); ++i) {
    array->Write(i, call.Get<Value>(isOneForAll ? next : next + i));
  }
  call.ReturnValue(Conversion<std::shared_ptr<NumberArray>>::To(array));
}

// "double[4]" gives 32. With "int" or "int[?]" there is no count, so the size of one element, 4,
// is returned.
int64_t SizeOf(std::string_view text) {
  const Declaration type = Parse(text);
  return static_cast<int64_t>(type.type->size) * type.count.value_or(1);
}

void CopyBytes(NumberArray& to, std::span<const uint8_t> from, std::optional<int64_t> length) {
  // The length is in bytes, not elements; without one the whole source is copied.
  const int64_t count = length.value_or(static_cast<int64_t>(from.size()));
  // Checked against both sides before anything is written, so a failed copy leaves the target
  // unchanged.
  if (count < 0 || count > static_cast<int64_t>(std::min(from.size(), to.Content().size()))) {
    throw RangeError("copying beyond the end of an array");
  }
  std::copy_n(from.begin(), count, to.Content().begin());
}

// The whole content, or up to the first zero like a C string.
std::string ToText(NumberArray& array, std::optional<int64_t> length) {
  const Bytes& bytes = array.Content();
  if (length && (*length < 0 || *length > static_cast<int64_t>(bytes.size()))) {
    throw RangeError("reading beyond the end of an array");
  }
  // The bytes 72, 105, 0, 33 give "Hi" without a length and all four bytes with a length of 4.
  // When no zero is found, the text runs to the end.
  return {bytes.begin(), length ? bytes.begin() + *length : std::ranges::find(bytes, 0)};
}

// Has no state; it only carries the functions of the module's table.
struct Arrays {
  static void Describe(TypeInfo<Arrays>& type) {
    type.Named("ffi")
        .Raw("new", MakeArray, true)
        .Method<&SizeOf>("sizeof")
        .Method<[](const NumberArray& array) { return static_cast<int64_t>(array.Count()); }>("length")
        .Method<[](NumberArray& to, NumberArray& from, std::optional<int64_t> length) {
          // Hands over raw bytes, so arrays of different number types exchange bit patterns and no
          // values are converted.
          CopyBytes(to, from.Content(), length);
        }>("copy")
        .Method<[](NumberArray& to, const Bytes& from, std::optional<int64_t> length) { CopyBytes(to, from, length); }>(
            "copy")
        .Method<&ToText>("string");
    // Registered under the names below so that a script gets a clear error and not a call to nil.
    const auto refuse = [](void*, Call&) { throw AccessDenied("scripts cannot load or call native code"); };
    for (const char* name : {"load", "cdef", "cast", "typeof", "metatype", "gc"}) type.Raw(name, refuse, true);
  }
};

}  // namespace

// Leaves the module's table on the Lua stack and returns 1, the number of results.
int OpenArrays(lua_State* lua) {
  ScriptObjects::Of(lua).ClassFor(lua, ClassOf<Arrays>()).PushTable(lua);
  return 1;
}

}  // namespace Engine
