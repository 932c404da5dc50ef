/*
 * Writes a node tree as XML and leaves out what reading would bring back by itself. WriteNode goes
 * down the tree and, within a copy of a nested template, takes the matching node of the original
 * along. Attributes and fields are compared with that original, or else with the defaults of their
 * class. Comparison decides whether two values are the same, and RemoveUnchanged then takes out
 * elements that say nothing new. The comparison in use, the default objects and the record depth
 * are shared by the whole run.
 */
#include <algorithm>
#include <map>
#include <memory>
#include <pugixml.hpp>
#include <set>
#include <sstream>

#include "engine/content/FieldText.h"
#include "engine/content/NodePath.h"
#include "engine/content/Template.h"
#include "engine/content/TemplateFormat.h"
#include "engine/device/Log.h"
#include "engine/scene/Component.h"
#include "engine/scene/Node.h"
#include "engine/scene/Scene.h"
#include "engine/values/ClassInfo.h"
#include "engine/values/DepthGuard.h"
#include "engine/values/Value.h"

namespace Engine {
namespace {

// Two values are the same if they would read back the same from a template. References into a copy are the same as
// those to the same places in its original.
struct Comparison {
  // Both are null outside of nested templates, and then IsSamePlace finds no two objects the same.
  const Node *copy = nullptr, *original = nullptr;

  bool AreFieldsSame(const ClassInfo& info, void* a, void* b) const {
    return std::ranges::all_of(info.Fields(), [&](const FieldInfo& field) {
      return !field.isStored || IsSame(*field.type, field.PlaceIn(a), field.PlaceIn(b));
    });
  }
  bool IsSamePlace(const Type& type, Object* a, Object* b) const {
    // Two null references never get here as a difference to settle, since they are equal as
    // values; one null against an object is a difference.
    if (!copy || !original || !a || !b) return false;
    const std::string path = PathOf(*copy, *a, type.classInfo());
    // Compares paths, each from its own root: "list/item" in the copy is the same place as
    // "list/item" in the original. An object outside the copy has an empty path, which must not
    // pass for a match.
    return !path.empty() && path == PathOf(*original, *b, type.classInfo());
  }
  bool IsSame(const Type& type, void* a, void* b) const;
};

bool Comparison::IsSame(const Type& type, void* a, void* b) const {
  // Lists that give access to their items in place are compared item by item, so that references
  // and records in them follow the same rules as single fields.
  if (type.kind == Type::Kind::List && type.at) {
    const size_t count = type.count(a);
    if (count != type.count(b)) return false;
    for (size_t i = 0; i < count; ++i) {
      if (!IsSame(*type.element, type.at(a, i), type.at(b, i))) return false;
    }
    return true;
  }
  if (type.kind == Type::Kind::Record && !type.isShared) return AreFieldsSame(type.classInfo(), a, b);
  // A value that cannot be read counts as the same, so its field is left out wherever there is
  // something to compare with.
  if (!type.read) return true;
  const Value left = type.read(a), right = type.read(b);
  if (type.kind == Type::Kind::List) return left.Get<List>().Items() == right.Get<List>().Items();
  if (left == right) return true;
  if (type.kind == Type::Kind::Object) return IsSamePlace(type, left.AsObject(), right.AsObject());
  // Shared records are the same if they have the same class and equal fields, even when they are
  // two objects. A missing record differs from one that exists.
  const Record *first = left.Find<Record>(), *second = right.Find<Record>();
  return first && second && first->type == second->type && type.kind == Type::Kind::Record &&
         AreFieldsSame(*first->type, first->object.get(), second->object.get());
}

class TemplateWriter {
 public:
  TemplateWriter(const Node& root, std::vector<Template::Nested> nested) : m_root(root), m_nested(std::move(nested)) {}

  std::string Write() {
    pugi::xml_document document;
    WriteNode(m_root, document, false, nullptr);
    std::ostringstream text;
    document.save(text, "  ", pugi::format_indent | pugi::format_no_declaration);
    return text.str();
  }

 private:
  // What a class's objects hold before anything is set.
  struct Defaults {
    const ClassInfo& info;
    void* object;
    // A class that cannot be created has no default object. WriteFields then has nothing to
    // compare with and writes all its stored fields.
    explicit Defaults(const ClassInfo& info) : info(info), object(info.create ? info.create() : nullptr) {}
    ~Defaults() {
      if (object && info.asObject) DestroyNow(info.asObject(object));
      if (object && info.destroy) info.destroy(object);
    }
  };
  // Makes one default object for each class when it is first needed and keeps it until the writer
  // goes.
  void* DefaultsOf(const ClassInfo& info) {
    std::unique_ptr<Defaults>& defaults = m_defaults[&info];
    if (!defaults) defaults = std::make_unique<Defaults>(info);
    return defaults->object;
  }

  // `original` is the node of a nested template that this one is a copy of, if it is.
  pugi::xml_node WriteNode(const Node& node, pugi::xml_node parent, bool hasRectangle, const Node* original) {
    pugi::xml_node element = parent.append_child("Node");
    if (!node.Name().empty()) element.append_attribute("name") = node.Name().c_str();
    const auto copy =
        std::ranges::find(m_nested, &node, [](const Template::Nested& nested) { return nested.node.Get(); });
    const bool isCopy = copy != m_nested.end();
    if (isCopy) element.append_attribute("template") = copy->path.c_str();
    // Copies can lie within copies. The comparison around this node is put back after its
    // children, so that siblings are compared with the right template again.
    const Comparison around = m_comparison;
    if (isCopy) {
      original = copy->original.Get();
      m_comparison = {&node, original};
    }
    WriteAttributes(node, original, NodeAttributes(), element);
    if (node.Rect()) {
      const size_t before = std::distance(element.attributes_begin(), element.attributes_end());
      // If only the copy has a rectangle, the original has no values to compare with, so the
      // fallbacks serve instead.
      WriteAttributes(node, original && original->Rect() ? original : nullptr, RectangleAttributes(), element);
      const size_t after = std::distance(element.attributes_begin(), element.attributes_end());
      // No attribute was added, so the rectangle has only default values and would leave no trace
      // in the text. The flag keeps it, unless the parent has a rectangle or the node comes from a
      // nested template.
      if (before == after && !hasRectangle && !original) element.append_attribute("rectangle") = true;
    }
    std::vector<pugi::xml_node> nested;
    for (size_t i = 0; i < node.Components().size(); ++i) {
      Component& component = *node.Components()[i];
      Component* usual = original && i < original->Components().size() ? original->Components()[i] : nullptr;
      // Components are paired by their place in the list, and a pair of different classes is no
      // pair: such a component is written as a new one and is never removed as unchanged.
      if (usual && &usual->Class() != &component.Class()) usual = nullptr;
      const pugi::xml_node written = WriteComponent(component, element, usual);
      if (usual) nested.push_back(written);
    }
    for (size_t i = 0; i < node.Children().size(); ++i) {
      const Node* usual = original && i < original->Children().size() ? original->Children()[i] : nullptr;
      const pugi::xml_node written = WriteNode(*node.Children()[i], element, node.Rect() != nullptr, usual);
      if (usual) nested.push_back(written);
    }
    m_comparison = around;
    // The children have been through this already, so a child whose own elements all went is empty
    // by now and can go too.
    RemoveUnchanged(element, nested);
    return element;
  }

  // Loading brings back what came from a nested template, so only what differs is written. An element without content
  // stays where a later one of its class or name would be taken for it.
  static void RemoveUnchanged(pugi::xml_node parent, const std::vector<pugi::xml_node>& nested) {
    // Goes from the last element to the first, gathering the keys of those that stay. If only the
    // third of three Images changed, the first two stay as empty elements, because the reader
    // gives the first Image element to the first Image. If only the first changed, the other two
    // go.
    std::set<std::string> later;
    for (pugi::xml_node element = parent.last_child(); element;) {
      // Fetched before the element may be removed, since a removed element has no neighbours.
      const pugi::xml_node previous = element.previous_sibling();
      const bool isNode = std::string_view(element.name()) == "Node";
      const pugi::xml_attribute name = isNode ? element.attribute("name") : pugi::xml_attribute();
      const std::string key = element.name() + std::string("/") + name.value();
      // A node's name is written first, so if it is also the last attribute, it is the only one.
      // For components and unnamed nodes `name` is null, which equals the last attribute when
      // there is none.
      const bool hasContent = element.first_child() || element.last_attribute() != name;
      if (std::ranges::find(nested, element) == nested.end() || hasContent || later.contains(key)) {
        later.insert(key);
      } else {
        parent.remove_child(element);
      }
      element = previous;
    }
  }

  static void WriteAttributes(const Node& node, const Node* original, std::span<const NodeAttribute> attributes,
                              pugi::xml_node element) {
    for (const NodeAttribute& attribute : attributes) {
      const std::string text = attribute.write(node);
      // In a copy the original's text takes the place of the fallback, so a value set back to the
      // fallback is still written when the original has another.
      const std::string usual = original ? attribute.write(*original) : std::string(attribute.fallback);
      if (text != usual) element.append_attribute(std::string(attribute.name).c_str()) = text.c_str();
    }
  }

  pugi::xml_node WriteComponent(Component& component, pugi::xml_node parent, Component* original) {
    const ClassInfo& info = component.Class();
    // The short name is used only if the registry leads from it back to this very class; otherwise
    // the reader would make a component of another class or none.
    const bool isKnownByName = ClassRegistry::Instance().Find(info.Name()) == &info;
    const std::string name(isKnownByName ? info.Name() : info.FullName());
    pugi::xml_node element = parent.append_child(name.c_str());
    // A component without an original counts as enabled by default. An enabled copy of a disabled
    // original gets enabled="true".
    if (component.IsEnabled() != (!original || original->IsEnabled())) {
      element.append_attribute("enabled") = component.IsEnabled();
    }
    WriteFields(info, info.fromObject(&component), element, original ? info.fromObject(original) : nullptr);
    return element;
  }

  // Writes what differs from `usual`, which is the original of a copy; without one from the defaults of the class.
  void WriteFields(const ClassInfo& info, void* object, pugi::xml_node element, void* usual = nullptr) {
    const DepthGuard guard(m_depth);
    void* const defaults = usual ? usual : DefaultsOf(info);
    for (const FieldInfo& field : info.Fields()) {
      if (!field.isStored) continue;
      const Type& type = *field.type;
      void* const place = field.PlaceIn(object);
      if (defaults && m_comparison.IsSame(type, place, field.PlaceIn(defaults))) continue;
      const std::string name = NameInTemplates(field);
      if (type.kind == Type::Kind::Object || HasTextForm(type)) {
        WriteValue(type, place, name.c_str(), element);
      } else if (type.kind == Type::Kind::List || type.kind == Type::Kind::Record) {
        // Only within a copy is there a counterpart to pass on. Otherwise a record in this field
        // is compared with the defaults of its own class.
        WriteElement(type, place, element.append_child(name.c_str()), usual ? field.PlaceIn(usual) : nullptr);
      } else {
        Log::Error("Templates cannot keep \"" + field.name + "\" of \"" + std::string(info.Name()) + "\"");
      }
    }
  }

  void WriteValue(const Type& type, void* place, const char* name, pugi::xml_node element) {
    const std::string text = type.kind == Type::Kind::Object ? NameOf(type, place) : WriteText(type, place);
    element.append_attribute(name) = text.c_str();
  }

  // A null reference gives an empty text. It is still written when the original or the default
  // refers to something, as leaving it out would bring that back.
  std::string NameOf(const Type& type, void* place) {
    Object* object = type.read(place).AsObject();
    if (!object) return {};
    const auto* asset = dynamic_cast<const Asset*>(object);
    // Paths begin at the root of the whole tree, also within a nested copy. The class of the field
    // goes along because the number behind '#' counts components of that class.
    const std::string name = asset ? asset->Path() : PathOf(m_root, *object, type.classInfo());
    if (name.empty()) {
      Log::Error("\"" + std::string(object->DisplayName()) + "\" has no name that a template could keep");
    }
    return name;
  }

  void WriteElement(const Type& type, void* place, pugi::xml_node element, void* usual = nullptr) {
    if (type.kind == Type::Kind::List) return WriteList(type, place, element);
    // List items that are neither lists nor records keep their text in an attribute "value".
    if (type.kind != Type::Kind::Record) return WriteValue(type, place, "value", element);
    if (!type.isShared) return WriteFields(type.classInfo(), place, element, usual);
    // The value is held in a variable because `record` points into it.
    const Value value = type.read(place);
    if (const Record* record = value.Find<Record>()) {
      // No counterpart is passed on, so a shared record in a copy is written with all that differs
      // from its class's defaults.
      WriteFields(*record->type, record->object.get(), element);
    } else {
      // Tells a missing record from one with nothing but defaults, which would be an empty
      // element.
      element.append_attribute("none") = true;
    }
  }

  void WriteList(const Type& type, void* place, pugi::xml_node element) {
    // Lists that cannot give access to an item in place are read as a whole, and their items are
    // written as true or false.
    if (!type.at) {
      const Value values = type.read(place);
      for (const Value& value : values.Get<List>().Items()) {
        element.append_child("Item").append_attribute("value") = value.AsBool().value_or(false);
      }
      return;
    }
    // A list that differs is written with all its items: one changed item out of five gives five
    // elements.
    for (size_t i = 0; i < type.count(place); ++i) {
      WriteElement(*type.element, type.at(place, i), element.append_child("Item"));
    }
  }

  const Node& m_root;
  const std::vector<Template::Nested> m_nested;
  Comparison m_comparison;  // within the nested template that is being written
  std::map<const ClassInfo*, std::unique_ptr<Defaults>> m_defaults;
  int m_depth = 0;  // nesting depth of records
};

}  // namespace

std::string WriteTemplate(const Template& content) {
  return TemplateWriter(content.Root(), content.nested).Write();
}
std::string WriteTemplate(const Node& root) {
  // Without a list of copies, no node gets a "template" attribute and everything is compared with
  // the defaults.
  return TemplateWriter(root, {}).Write();
}

}  // namespace Engine
