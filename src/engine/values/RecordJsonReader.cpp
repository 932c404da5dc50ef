/*
 * Parses JSON text straight into a described record, list, dictionary or other typed place,
 * without building a document first. ReadJson lets the parser send its tokens to RecordReader,
 * which keeps a stack of Levels, one for each open object or array. For a value, Next finds the
 * Target from the innermost level, and Write, Clear or a new level fills it. Lists without element
 * addresses are the exception: they are collected and written when the array ends. Errors are
 * thrown as FormatError with the path that the stack gives, and fields stored before stay changed.
 */
#include <rapidjson/error/en.h>
#include <rapidjson/memorystream.h>
#include <rapidjson/reader.h>

#include <algorithm>

#include "engine/values/Characters.h"
#include "engine/values/ClassInfo.h"
#include "engine/values/DepthGuard.h"
#include "engine/values/Error.h"
#include "engine/values/ParseJson.h"
#include "engine/values/RecordFormat.h"
#include "engine/values/RecordJson.h"

namespace Engine {

namespace {

// Where the next value goes. Without a type the value is skipped.
struct Target {
  const Type* type = nullptr;
  void* place = nullptr;
  // Lets {} stand for an empty list: ObjectFor then clears the field instead of failing.
  bool emptyObjectIsList = false;
};

// An object or array whose end has not come yet.
struct Level {
  // Says what a value inside belongs to: nothing, the field named by the key, a dictionary entry
  // of that key, the next list element, or one component of a vector or colour.
  enum class Shape : uint8_t { Ignored, Record, Entries, Items, Parts };

  Shape shape = Shape::Ignored;
  const Type* type = nullptr;  // of the dictionary, list or vector
  void* place = nullptr;       // the address of that container, or of the record
  const ClassInfo* info = nullptr;
  std::string key = {};
  // A list whose elements have no addresses is collected here and written at the end.
  List collected = nullptr;
  // Set only for a collected list; EndArray writes the list there.
  Target result = {};
};

// Takes tokens from RapidJSON's reader and stores each value in its field at once. It doesn't recurse, however deeply
// the text is nested.
class RecordReader : public rapidjson::BaseReaderHandler<rapidjson::UTF8<>, RecordReader> {
 public:
  // The stream must be the very one being parsed, because its Tell supplies the position for
  // errors, and it must outlive the reader.
  RecordReader(const rapidjson::MemoryStream& stream, Target root) : m_stream(stream), m_root(root) {}

  bool Null() {
    if (const Target target = Next(); target.type) Clear(target);
    return true;
  }
  bool Bool(bool value) { return Put(value, "Boolean"); }
  bool Int(int value) { return Put(value, "Integer"); }
  bool Uint(unsigned value) { return Int64(value); }
  bool Int64(int64_t value) {
    const auto narrow = static_cast<int32_t>(value);
    // Numbers that fit go in as int32: 5 does, while 3000000000 stays an int64.
    return Put(narrow == value ? Value(narrow) : Value(value), "Integer");
  }
  bool Uint64(uint64_t value) {
    // Above the int64 range an unsigned field gets the same bits, and all others get a double.
    const Target target = Next();
    const bool isUnsigned = target.type && target.type->size == 8 && !target.type->isSigned;
    const bool fits = value <= static_cast<uint64_t>(INT64_MAX);
    // 18446744073709551615 reaches an unsigned field of 8 bytes as the int64 -1, and RecordWriter
    // casts it back when writing.
    Write(target, fits || isUnsigned ? Value(static_cast<int64_t>(value)) : Value(static_cast<double>(value)),
          "Integer");
    return true;
  }
  bool Double(double value) { return Put(value, "Float"); }
  bool String(const char* text, rapidjson::SizeType length, bool) {
    const Target target = Next();
    if (target.type && target.type->isPlain && target.type->kind == Type::Kind::Text) {
      static_cast<std::string*>(target.place)->assign(text, length);
    } else {
      Write(target, std::string(text, length), "String");
    }
    return true;
  }

  bool StartObject() {
    const Target target = Next();
    // A skipped object gets a level too, so that the keys and values in it are skipped until its
    // end.
    Open(target.type ? ObjectFor(target) : Level());
    return true;
  }
  bool Key(const char* text, rapidjson::SizeType length, bool) {
    m_levels.back().key.assign(text, length);
    return true;
  }
  bool EndObject(rapidjson::SizeType) {
    const Level level = std::move(m_levels.back());
    m_levels.pop_back();
    // Inner records end first, so their OnAfterDeserialize runs before that of the record around
    // them.
    if (level.shape == Level::Shape::Record) RecordFormat::Tell(*level.info, level.place, "OnAfterDeserialize");
    return true;
  }

  bool StartArray() {
    const Target target = Next();
    Open(target.type ? ArrayFor(target) : Level());
    return true;
  }
  bool EndArray(rapidjson::SizeType) {
    const Level level = std::move(m_levels.back());
    m_levels.pop_back();
    // The level is already popped, so an error here names the array and not an element of it.
    if (level.result.type) Write(level.result, ListFor(*level.result.type, level.collected), "Array");
    return true;
  }

  [[noreturn]] void Fail(const std::string& message, size_t position) const {
    std::string path;
    for (const Level& level : m_levels) {
      if (level.shape == Level::Shape::Items) {
        // Next has already added the element being read, so with 3 elements the path says [2], as
        // in "items[2].name". An array without elements yet counts as [0].
        const size_t count = level.type->count(level.place);
        path += "[" + std::to_string(count == 0 ? 0 : count - 1) + "]";
      } else {
        path += (path.empty() ? "" : ".") + level.key;
      }
    }
    throw FormatError(message + (path.empty() ? "" : " at " + path) + ", " + PlaceOf(position));
  }

 private:
  using Kind = Type::Kind;

  // As an editor counts. A text of one line has only the position in it.
  std::string PlaceOf(size_t position) const {
    const std::string_view text(m_stream.begin_, m_stream.size_);
    const std::string_view before = text.substr(0, position);
    const auto breaks = std::ranges::count(before, '\n');
    if (breaks == 0 && text.find('\n') == text.npos) return "position " + std::to_string(position);
    return "line " + std::to_string(breaks + 1);
  }

  // Must be called exactly once for a value, skipped ones included, because in a list it appends
  // an element and in a dictionary it adds the key.
  Target Next() {
    if (m_levels.empty()) return m_root;
    Level& level = m_levels.back();
    switch (level.shape) {
      case Level::Shape::Ignored:
        break;
      case Level::Shape::Record: {
        const FieldInfo* field = level.info->FindField(level.key);
        // RecordWriter leaves out the same fields; the two conditions must stay alike.
        if (!field || !field->isStored || field->isStatic) break;
        return {field->type, field->PlaceIn(level.place), field->emptyObjectIsList};
      }
      case Level::Shape::Entries:
        // Adding may fail when the key text doesn't suit the dictionary's key type, hence the
        // guard.
        return Guarded([&]() -> Target { return {level.type->element, level.type->add(level.place, level.key)}; });
      case Level::Shape::Items: {
        const size_t index = level.type->count(level.place);
        // Growing may move the earlier elements. That is harmless, since the levels that pointed
        // into them were popped before the next element starts.
        level.type->resize(level.place, index + 1);
        return {level.type->element, level.type->at(level.place, index)};
      }
      case Level::Shape::Parts: {
        const size_t part = RecordFormat::PartsOf(level.type->kind).find(level.key);
        // The length is checked because find would also accept an empty key or "xy". For a
        // Vector3, "y" gives 1, the second float.
        if (level.key.size() != 1 || part == std::string_view::npos) break;
        return {&TypeOf<float>(), static_cast<float*>(level.place) + part};
      }
    }
    return {};
  }

  void Open(Level level) {
    // The stack takes the place of recursion, so the depth is limited here; skipped levels count
    // as well.
    if (m_levels.size() >= DepthGuard::kMaxDepth) Fail("The JSON text is nested too deeply", m_stream.Tell());
    m_levels.push_back(std::move(level));
  }

  Level ObjectFor(const Target& target) {
    const Type& type = *target.type;
    if (type.kind == Kind::Record) {
      const ClassInfo& info = type.classInfo();
      // A record in place keeps what the text doesn't mention, while a shared one is replaced by a
      // new record.
      return {Level::Shape::Record, &type, type.isShared ? MakeRecord(target, info) : target.place, &info};
    }
    if (type.kind == Kind::Dictionary) {
      // Old entries are dropped first, so reading replaces a dictionary and doesn't merge into it.
      Clear(target);
      return {Level::Shape::Entries, &type, target.place};
    }
    if (type.kind == Kind::Table || type.kind == Kind::Value) {
      const Table table;
      Write(target, table, "Object");
      // The table is stored first and filled afterwards through this address, which relies on
      // copies of a Table sharing their entries.
      return {Level::Shape::Entries, &TypeOf<Table::Entries>(), &table.Items()};
    }
    // References to engine objects can't be restored from text, so the content is skipped and the
    // field stays as it is.
    if (type.kind == Kind::Object) return {};
    if (!RecordFormat::PartsOf(type.kind).empty()) return {Level::Shape::Parts, &type, target.place};
    if (!target.emptyObjectIsList) FailAtToken("Object");
    Clear(target);
    return {};
  }

  // Creates a record behind the target pointer, which must be an owning one.
  void* MakeRecord(const Target& target, const ClassInfo& info) {
    // The size tells an owning pointer from a raw one, which is too small to hold a shared_ptr.
    if (!info.create || !info.destroy || target.type->size < sizeof(std::shared_ptr<void>)) FailAtToken("Object");
    const std::shared_ptr<void> record(info.create(), info.destroy);
    // Stored before its fields are read: the target then owns the record, and the raw address
    // returned stays good.
    Write(target, Record{&info, record}, "Object");
    return record.get();
  }

  Level ArrayFor(const Target& target) {
    const Type& type = *target.type;
    if (type.kind == Kind::List && type.at) {
      type.resize(target.place, 0);
      return {Level::Shape::Items, &type, target.place};
    }
    if (type.kind != Kind::List && type.kind != Kind::Value && type.kind != Kind::Bytes) FailAtToken("Array");
    const List list;
    // The elements go into this list by address, and the copy in the level keeps them until
    // EndArray.
    return {Level::Shape::Items, &TypeOf<std::vector<Value>>(), &list.Items(), nullptr, {}, list, target};
  }

  Value ListFor(const Type& type, const List& list) const {
    if (type.kind != Kind::Bytes) return list;
    Bytes bytes;
    for (const Value& item : list.Items()) {
      // Bytes are read from an array of numbers, as the writer puts them; a number that
      // IntegerFrom refuses becomes a FormatError.
      bytes.push_back(Guarded([&] { return static_cast<uint8_t>(IntegerFrom(item, 0, 255)); }));
    }
    return bytes;
  }

  bool Put(Value value, const char* token) {
    Write(Next(), value, token);
    return true;
  }

  void Write(const Target& target, const Value& value, const char* token) {
    if (!target.type || !target.type->write || target.type->kind == Kind::Object) return;
    const bool isOfParts = target.type->kind == Kind::List || target.type->kind == Kind::Dictionary;
    // A list or dictionary can't be made from a single value such as 5 or "a", so only a collected
    // list gets through.
    if (isOfParts && !value.Is<List>()) FailAtToken(token);
    Guarded([&] { target.type->write(target.place, value); });
  }

  void Clear(const Target& target) {
    const Type& type = *target.type;
    if (!type.write) return;
    try {
      type.write(target.place, Value());
    } catch (const InvalidCast&) {
      // The type has no null: numbers become 0, records and vectors are default-constructed.
      if (type.kind == Kind::Record) {
        const ClassInfo& info = type.classInfo();
        if (!info.create || !info.destroy) FailAtToken("Null");
        const std::shared_ptr<void> fresh(info.create(), info.destroy);
        type.copy(target.place, fresh.get());
      } else if (const size_t parts = RecordFormat::PartsOf(type.kind).size()) {
        // All components become 0, so a cleared quaternion has w = 0 too.
        std::fill_n(static_cast<float*>(target.place), parts, 0.0f);
      } else if (type.kind == Kind::Bytes) {
        type.write(target.place, Bytes());
      } else {
        type.write(target.place, type.kind == Kind::Bool ? Value(false) : Value(0));
      }
    }
  }

  [[noreturn]] void FailAtToken(const char* token) const {
    Fail(std::string("Unexpected token type ") + token, m_stream.Tell());
  }

  // Adds the field and the position to the error of a value that doesn't fit.
  template <class Step>
  auto Guarded(const Step& step) const -> decltype(step()) {
    try {
      return step();
    } catch (const Error& error) {
      // The path is made here, while the levels still show where the value was to go.
      Fail(error.Message(), m_stream.Tell());
    }
  }

  const rapidjson::MemoryStream& m_stream;
  const Target m_root;
  std::vector<Level> m_levels;
};

}  // namespace

void ReadJson(std::string_view text, const Type& type, void* place) {
  if (text.size() > RecordFormat::kLongest) throw FormatError("The text is too long.");
  // Positions in errors therefore count from behind the byte order mark.
  text = WithoutByteOrderMark(text);
  rapidjson::MemoryStream stream(text.data(), text.size());
  RecordReader target(stream, {&type, place});
  // Full precision makes the parser round decimals correctly, so a written double reads back the
  // same.
  if (const auto result = ParseJson<rapidjson::kParseFullPrecisionFlag>(stream, target); !result) {
    // Reached only for faults in the JSON itself; values that don't fit have thrown from within
    // the parser.
    target.Fail(rapidjson::GetParseError_En(result.Code()), result.Offset());
  }
}

}  // namespace Engine
