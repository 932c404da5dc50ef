/*
 * Turns a described value into JSON text by walking its Type. Write picks the form for a type
 * known beforehand, and WriteValue does so for a Value by the kind it holds, often by calling
 * Write again with the address inside. Both recurse through WriteObject and WriteArray, which
 * share one depth count, and the text gathers in m_buffer until WriteJson takes it. Tell, which
 * calls a record's own methods around writing and reading, is defined here and used by the reader
 * as well.
 */
#include <rapidjson/stringbuffer.h>
#include <rapidjson/writer.h>

#include "engine/values/Call.h"
#include "engine/values/Characters.h"
#include "engine/values/DepthGuard.h"
#include "engine/values/Numbers.h"
#include "engine/values/RecordFormat.h"
#include "engine/values/RecordJson.h"

namespace Engine {

namespace {

class RecordWriter {
 public:
  std::string Text() const { return {m_buffer.GetString(), m_buffer.GetSize()}; }

  void Write(const Type& type, const void* constPlace) {
    // The functions of Type take a mutable place, and OnBeforeSerialize may change the record, so
    // the caller's object must not be truly constant.
    void* place = const_cast<void*>(constPlace);
    const std::string_view parts = RecordFormat::PartsOf(type.kind);
    // Shared records go on to WriteValue instead, where a null one is written as null.
    if (type.kind == Type::Kind::Record && !type.isShared) {
      WriteRecord(type.classInfo(), place);
    } else if (type.kind == Type::Kind::List && type.at) {
      WriteArray([&] {
        for (size_t i = 0; i < type.count(place); ++i) Write(*type.element, type.at(place, i));
      });
    } else if (type.kind == Type::Kind::Dictionary) {
      WriteObject([&] {
        for (const Value& key : type.keys(place)) {
          // JSON keys are texts, so a dictionary keyed by numbers gets keys such as "5".
          WriteKey(key.Text());
          Write(*type.element, type.find(place, key));
        }
      });
    } else if (type.kind == Type::Kind::Text && type.isPlain) {
      WriteText(*static_cast<const std::string*>(place));
    } else if (type.kind == Type::Kind::Integer && type.size == 8 && !type.isSigned) {
      // read gives the bits as int64; the cast turns -1 back into 18446744073709551615.
      m_writer.Uint64(static_cast<uint64_t>(*type.read(place).AsInt64()));
    } else if (!parts.empty()) {
      WriteParts(parts, static_cast<const float*>(place));
    } else {
      WriteValue(type.read ? type.read(place) : Value());
    }
  }

 private:
  template <class Content>
  void WriteObject(const Content& content) {
    // Lives until the object is closed, so m_depth counts the objects and arrays that are open at
    // the moment.
    const DepthGuard guard(m_depth);
    m_writer.StartObject();
    content();
    m_writer.EndObject();
  }
  template <class Content>
  void WriteArray(const Content& content) {
    const DepthGuard guard(m_depth);
    m_writer.StartArray();
    content();
    m_writer.EndArray();
  }

  void WriteRecord(const ClassInfo& info, void* record) {
    // Comes before the fields are read, so that what the method sets is written.
    RecordFormat::Tell(info, record, "OnBeforeSerialize");
    WriteObject([&] {
      for (const FieldInfo& field : info.Fields()) {
        if (!field.isStored || field.isStatic) continue;
        WriteKey(field.name);
        Write(*field.type, field.PlaceIn(record));
      }
    });
  }

  void WriteParts(std::string_view names, const float* parts) {
    WriteObject([&] {
      for (size_t i = 0; i < names.size(); ++i) {
        WriteKey(names.substr(i, 1));
        WriteNumber(ToText(parts[i]));
      }
    });
  }

  // A value whose kind is known only now.
  void WriteValue(const Value& value) {
    switch (value.GetKind()) {
      case Value::Kind::Bool:
        m_writer.Bool(value.Get<bool>());
        break;
      case Value::Kind::Int32:
      case Value::Kind::Int64:
        m_writer.Int64(*value.AsInt64());
        break;
      case Value::Kind::Float:
      case Value::Kind::Double:
        WriteNumber(value.Text());
        break;
      case Value::Kind::Text:
        WriteText(value.Get<std::string>());
        break;
      case Value::Kind::Bytes:
        WriteArray([&] {
          for (const uint8_t byte : value.Get<Bytes>()) m_writer.Uint(byte);
        });
        break;
      case Value::Kind::Vector2:
        // Goes back to Write, which writes the components as an object with the keys x and y.
        return Write(TypeOf<Vector2>(), value.Find<Vector2>());
      case Value::Kind::Vector3:
        return Write(TypeOf<Vector3>(), value.Find<Vector3>());
      case Value::Kind::Vector4:
        return Write(TypeOf<Vector4>(), value.Find<Vector4>());
      case Value::Kind::Quaternion:
        return Write(TypeOf<Quaternion>(), value.Find<Quaternion>());
      case Value::Kind::Colour:
        return Write(TypeOf<Colour>(), value.Find<Colour>());
      case Value::Kind::List:
        return Write(TypeOf<std::vector<Value>>(), &value.Get<List>().Items());
      case Value::Kind::Table:
        return Write(TypeOf<Table::Entries>(), &value.Get<Table>().Items());
      case Value::Kind::Record:
        // Enumeration members arrive as records too. They are tested first and written as their
        // number.
        if (const EnumMember* member = MemberFrom(value)) {
          m_writer.Int64(member->number);
        } else {
          // The record's own class decides which fields are written, not the type declared for the
          // field.
          WriteRecord(*value.Get<Record>().type, value.Get<Record>().object.get());
        }
        break;
      default:
        m_writer.Null();
    }
  }

  void WriteKey(std::string_view name) { m_writer.Key(name.data(), static_cast<rapidjson::SizeType>(name.size())); }

  void WriteText(const std::string& text) {
    const std::string whole = RepairText(text);  // a name may be cut inside a character
    m_writer.String(whole.data(), static_cast<rapidjson::SizeType>(whole.size()));
  }

  // Writes a float with at least one decimal. JSON has no notation for NaN and infinity.
  void WriteNumber(std::string text) {
    // NaN, Infinity and -Infinity are the number texts with a capital N or I, and they become
    // null.
    if (text.find_first_of("NI") != std::string::npos) {
      m_writer.Null();
      return;
    }
    // 3 becomes 3.0, while 0.5 and 1E+15 stay. RawValue then keeps the shortest text instead of
    // having RapidJSON format the number anew.
    if (text.find_first_of(".E") == std::string::npos) text += ".0";
    m_writer.RawValue(text.data(), text.size(), rapidjson::kNumberType);
  }

  rapidjson::StringBuffer m_buffer;
  // Must be declared after m_buffer, which it is constructed with.
  rapidjson::Writer<rapidjson::StringBuffer> m_writer{m_buffer};
  int m_depth = 0;
};

}  // namespace

void RecordFormat::Tell(const ClassInfo& info, void* record, std::string_view method) {
  const auto forms = info.FindMethods(method);
  // Both methods are optional for a record. Of several forms the first described is run, without
  // arguments.
  if (forms.empty()) return;
  ValueCall call({});
  call.Run(forms.front(), record);
}

std::string WriteJson(const Type& type, const void* place) {
  RecordWriter writer;
  writer.Write(type, place);
  return writer.Text();
}

}  // namespace Engine
