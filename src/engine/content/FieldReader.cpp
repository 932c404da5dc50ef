/*
 * Fills the stored fields of an object from XML with the help of its ClassInfo. ReadRecord sends
 * attributes to ReadValue and child elements to ReadElement, which comes back to ReadRecord for
 * nested records and for those in lists. References to objects are only queued, each with the
 * address of its field, and JoinReferences writes them afterwards. Until then nothing that holds
 * such a field may be moved, resized or freed.
 */
#include "engine/content/FieldReader.h"

#include <algorithm>
#include <memory>
#include <set>

#include "engine/content/Asset.h"
#include "engine/content/FieldText.h"
#include "engine/content/ReadPart.h"
#include "engine/values/ClassInfo.h"
#include "engine/values/DepthGuard.h"
#include "engine/values/Value.h"

namespace Engine {

pugi::xml_node FieldReader::Parse() {
  const pugi::xml_parse_result result = m_document.load_buffer(m_text.data(), m_text.size());
  if (!result) throw FormatError(At(result.offset) + result.description());
  return m_document.document_element();
}

std::string FieldReader::At(ptrdiff_t offset) const {
  const size_t end = std::min(static_cast<size_t>(std::max<ptrdiff_t>(offset, 0)), m_text.size());
  return m_file + ":" + std::to_string(std::count(m_text.begin(), m_text.begin() + end, '\n') + 1) + ": ";
}

void FieldReader::ReadFields(pugi::xml_node element, Object& object, std::string_view passedAttribute,
                             const ElementReader& readOther) {
  const ClassInfo& info = object.Class();
  ReadRecord(element, info, info.fromObject(&object), passedAttribute, readOther);
}

void FieldReader::ReadRecord(pugi::xml_node element, const ClassInfo& info, void* place,
                             std::string_view passedAttribute, const ElementReader& readOther) {
  const auto find = [&](std::string_view name) {
    // Scripts may know a stored field by another name, such as `VerticalRevert` for `_verticalRevert`.
    const auto other = std::ranges::find(info.Fields(), name, &FieldInfo::name);
    const auto field = std::ranges::find_if(info.Fields(), [&](const FieldInfo& field) {
      // A field that is not stored is refused here at once, whatever its name. A stored one
      // matches by its own name or its name in templates; failing that, the lines below accept it
      // if the field called `name` has the same type and lies at the same address.
      if (!field.isStored || field.name == name || NameInTemplates(field) == name) return field.isStored;
      return other != info.Fields().end() && !other->isProperty && other->type == field.type &&
             other->PlaceIn(place) == field.PlaceIn(place);
    });
    return field == info.Fields().end() ? nullptr : &*field;
  };
  const auto complain = [&](const char* name) {
    Complain(element, "\"" + std::string(info.Name()) + "\" has no field \"" + name + "\"");
  };
  for (const pugi::xml_attribute attribute : element.attributes()) {
    // The caller deals with this attribute itself, so it must not be reported as unknown.
    if (attribute.name() == passedAttribute) continue;
    if (const FieldInfo* field = find(attribute.name())) {
      ReadValue(element, attribute.name(), *field->type, field->PlaceIn(place), attribute.value());
    } else {
      complain(attribute.name());
    }
  }
  // A second element for the field would invalidate the addresses at which the first one's references are still
  // pending.
  std::set<const FieldInfo*> read;
  for (const pugi::xml_node child : element.children()) {
    if (child.type() != pugi::node_element) continue;
    const FieldInfo* field = find(child.name());
    if (!field) {
      // Only the outermost record gets `readOther`. Nested ones are read without it, so an unknown
      // element inside them is a mistake.
      readOther ? readOther(child) : complain(child.name());
    } else if (read.insert(field).second) {
      ReadElement(child, *field->type, field->PlaceIn(place));
    } else {
      Complain(child, field->name + " appears twice");
    }
  }
}

void FieldReader::ReadValue(pugi::xml_node element, std::string_view name, const Type& type, void* place,
                            const char* text) {
  if (type.kind == Type::Kind::Object) {
    // Empty text queues nothing, and the reference stays as it was.
    if (*text) m_references.push_back({&type, place, text, element.offset_debug()});
  } else if (HasTextForm(type)) {
    Guard(element, name, [&] { ReadText(type, place, text); });
  } else {
    Complain(element, std::string(name) + " is written as an element");
  }
}

// A list or record, or an item of a list.
void FieldReader::ReadElement(pugi::xml_node element, const Type& type, void* place) {
  // The mere presence of `none` empties a shared record, whatever its value says; for other types
  // it has no effect.
  if (const pugi::xml_attribute none = element.attribute("none"); none && type.isShared) {
    return type.write(place, Value());
  }
  if (type.kind == Type::Kind::List) return ReadList(element, type, place);
  if (type.kind != Type::Kind::Record) {
    // Items that are plain values or references carry their content in the attribute `value`.
    // Without it the text is empty.
    return ReadValue(element, element.name(), type, place, element.attribute("value").value());
  }
  if (m_depth == DepthGuard::kMaxDepth) return Complain(element, "records are nested too deeply");
  const DepthGuard guard(m_depth);
  const ClassInfo& info = type.classInfo();
  if (!type.isShared) return ReadRecord(element, info, place);
  // Never into the record that is there: it may be the default of the whole class.
  if (!info.create || !info.destroy)
    return Complain(element, "there is no default constructor for \"" + std::string(info.Name()) + "\"");
  const std::shared_ptr<void> record(info.create(), info.destroy);
  // The field shares ownership of the new record, so the addresses queued for references inside it
  // stay valid after this call.
  type.write(place, Record{&info, record});
  ReadRecord(element, info, record.get());
}

void FieldReader::ReadList(pugi::xml_node element, const Type& type, void* place) {
  const auto isItem = [](pugi::xml_node child) { return child.type() == pugi::node_element; };
  type.resize(place, 0);  // new items, which know nothing of those that a default or a nested template had
  // The list gets its full size before any item is read. Growing it item by item could move the
  // earlier ones, whose addresses may already be queued. Comments and text between the items are
  // not counted.
  type.resize(place, std::ranges::count_if(element.children(), isItem));
  size_t index = 0;
  if (!type.at) {  // the elements of a vector<bool> have no addresses
    List values;
    for (const pugi::xml_node item : element.children()) {
      if (isItem(item)) values.Items().push_back(item.attribute("value").as_bool());
    }
    // The values are gathered first and written as a whole; an item without `value` becomes false.
    return type.write(place, values);
  }
  for (const pugi::xml_node item : element.children()) {
    if (isItem(item)) ReadElement(item, *type.element, type.at(place, index++));
  }
}

// To be called once everything is read. Assets are looked up with m_find, all other objects with
// `findObject`. Each reference is a part of its own, so that a failure in one does not keep the
// rest from being joined; where nothing is found, the field keeps what it had.
void FieldReader::JoinReferences(const ObjectFinder& findObject) {
  for (const Reference& reference : m_references) {
    const ClassInfo& wanted = reference.type->classInfo();
    const std::string name = std::string(wanted.Name()) + " \"" + reference.path + "\"";
    const auto place = [&] { return At(reference.offset) + "the " + name + " cannot be used: "; };
    ReadPart(place, [&] {
      const bool isAsset = wanted.Is(ClassOf<Asset>());
      if (Object* object = isAsset ? m_find(reference.path, wanted) : findObject(reference.path, wanted)) {
        return reference.type->write(reference.place, Ref<Object>(object));
      }
      const std::string message = At(reference.offset) + "there is no " + name;
      isAsset ? WarnOfMistake(message) : ReportMistake(message);  // without an asset the default look is used
    });
  }
}

}  // namespace Engine
