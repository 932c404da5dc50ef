#include <algorithm>
#include <pugixml.hpp>
#include <set>

#include "engine/content/FieldText.h"
#include "engine/content/Instantiate.h"
#include "engine/content/NodePath.h"
#include "engine/content/Template.h"
#include "engine/content/TemplateFormat.h"
#include "engine/device/Log.h"
#include "engine/scene/Assembly.h"
#include "engine/scene/Node.h"
#include "engine/values/ClassInfo.h"
#include "engine/values/Error.h"
#include "engine/values/Value.h"

namespace Engine {
namespace {

// Templates come from bundles, too. These bounds lie far above any window and far below what would hurt.
constexpr int kDeepest = 200;
constexpr size_t kMostNodes = 100'000;

class TemplateReader {
 public:
  TemplateReader(std::string_view text, const std::string& file, const AssetFinder& find)
      : m_text(text), m_file(file), m_find(find) {}

  Template* Read() {
    pugi::xml_document document;
    const pugi::xml_parse_result result = document.load_buffer(m_text.data(), m_text.size());
    if (!result) throw FormatError(At(result.offset) + result.description());
    const pugi::xml_node root = document.document_element();
    if (std::string_view(root.name()) != "Node") throw FormatError(At(0) + "a template begins with a Node");
    Assembly assembly(root.attribute("name").value());
    ReadNode(root, assembly.Root(), 0);
    for (const Reference& reference : m_references) Join(reference, assembly.Root());
    auto* content = New<Template>(assembly.KeepAside());
    content->SetName(content->Root().Name());
    content->nested = std::move(m_nested);
    content->nodeCount = m_nodeCount;
    return content;
  }

 private:
  // A field that waits until all nodes are there.
  struct Reference {
    const Type* type;
    void* place;
    std::string path;
    ptrdiff_t offset;
  };

  std::string At(ptrdiff_t offset) const {
    const size_t end = std::min(static_cast<size_t>(std::max<ptrdiff_t>(offset, 0)), m_text.size());
    return m_file + ":" + std::to_string(std::count(m_text.begin(), m_text.begin() + end, '\n') + 1) + ": ";
  }
  void Complain(pugi::xml_node element, const std::string& message) const {
    Log::Error(At(element.offset_debug()) + message);
  }
  // What fails in here is told and left out.
  template <class Action>
  void Guard(pugi::xml_node element, std::string_view name, const Action& act) {
    try {
      act();
    } catch (const Error& error) {
      Complain(element, std::string(name) + ": " + error.Message());
    }
  }

  void ReadNode(pugi::xml_node element, Node& node, int depth) {
    if (depth > kDeepest) throw FormatError(At(element.offset_debug()) + "nodes lie too deep inside each other");
    CountNodes(element, 1);
    if (const pugi::xml_attribute path = element.attribute("template")) ReadNested(element, node, path.value());
    for (const pugi::xml_attribute attribute : element.attributes()) ReadNodeAttribute(element, attribute, node);
    for (const pugi::xml_node child : element.children()) {
      if (child.type() != pugi::node_element) continue;
      if (std::string_view(child.name()) == "Node") {
        ReadNode(child, *Node::Make(child.attribute("name").value(), &node), depth + 1);
      } else {
        ReadComponent(child, node);
      }
    }
  }

  void CountNodes(pugi::xml_node element, size_t count) {
    m_nodeCount += count;
    if (m_nodeCount > kMostNodes) throw FormatError(At(element.offset_debug()) + "too many nodes");
  }

  void ReadNested(pugi::xml_node element, Node& node, const char* path) {
    const auto* content = static_cast<const Template*>(m_find(path, ClassOf<Template>()));
    if (!content) return Complain(element, "there is no template \"" + std::string(path) + "\"");
    CountNodes(element, content->nodeCount - 1);
    CopyOnto(content->Root(), node);
    if (node.Name().empty()) node.SetName(content->Name());
    m_nested.push_back({&node, &content->Root(), path, node.Components().size(), node.Children().size()});
  }

  void ReadNodeAttribute(pugi::xml_node element, pugi::xml_attribute attribute, Node& node) {
    const std::string_view name = attribute.name();
    if (name == "name" || name == "template") return;
    if (name == "rectangle") {
      if (attribute.as_bool()) node.MakeRect();
      return;
    }
    for (const auto& table : {NodeAttributes(), RectangleAttributes()}) {
      const auto found = std::ranges::find(table, name, &NodeAttribute::name);
      if (found == table.end()) continue;
      return Guard(element, name, [&] { found->read(node, attribute.value()); });
    }
    Complain(element, "a node has no \"" + std::string(name) + "\"");
  }

  void ReadComponent(pugi::xml_node element, Node& node) {
    const std::string name = element.name();
    const ClassInfo* info = ClassRegistry::Instance().Find(name);
    if (!info || !info->create || !info->Is(ClassOf<Component>())) {
      return Complain(element, "there is no component \"" + name + "\"");
    }
    Component* component = node.Add(*info);
    if (!component) return;  // told by the node
    if (!element.attribute("enabled").as_bool(true)) component->SetEnabled(false);
    ReadFields(element, *info, info->fromObject(component), true);
  }

  void ReadFields(pugi::xml_node element, const ClassInfo& info, void* object, bool isComponent) {
    const auto find = [&](const std::string& name) {
      const FieldInfo* field = info.FindField(name);
      if (field && field->isStored) return field;
      Complain(element, "\"" + std::string(info.Name()) + "\" has no field \"" + name + "\"");
      return static_cast<const FieldInfo*>(nullptr);
    };
    for (const pugi::xml_attribute attribute : element.attributes()) {
      const std::string name = attribute.name();
      if (isComponent && name == "enabled") continue;
      if (const FieldInfo* field = find(name)) {
        ReadValue(element, name, *field->type, field->PlaceIn(object), attribute.value());
      }
    }
    // A second element would take the places away to which references of the first still have to be written.
    std::set<const FieldInfo*> read;
    for (const pugi::xml_node child : element.children()) {
      if (child.type() != pugi::node_element) continue;
      const FieldInfo* field = find(child.name());
      if (!field) continue;
      if (read.insert(field).second) {
        ReadElement(child, *field->type, field->PlaceIn(object));
      } else {
        Complain(child, field->name + " is there twice");
      }
    }
  }

  void ReadValue(pugi::xml_node element, std::string_view name, const Type& type, void* place, const char* text) {
    if (type.kind == Type::Kind::Object) {
      if (*text) m_references.push_back({&type, place, text, element.offset_debug()});
    } else if (HasTextForm(type)) {
      Guard(element, name, [&] { ReadText(type, place, text); });
    } else {
      Complain(element, std::string(name) + " is written as an element");
    }
  }

  // A list or record, or an item of a list.
  void ReadElement(pugi::xml_node element, const Type& type, void* place) {
    if (const pugi::xml_attribute none = element.attribute("none"); none && type.isShared) {
      return type.write(place, Value());
    }
    if (type.kind == Type::Kind::List) return ReadList(element, type, place);
    if (type.kind != Type::Kind::Record) {
      return ReadValue(element, element.name(), type, place, element.attribute("value").value());
    }
    const ClassInfo& info = type.classInfo();
    if (!type.isShared) return ReadFields(element, info, place, false);
    // Never into the record that is there: it may be the default of the whole class.
    if (!info.create || !info.destroy)
      return Complain(element, "nobody can make a \"" + std::string(info.Name()) + "\"");
    const std::shared_ptr<void> record(info.create(), info.destroy);
    type.write(place, Record{&info, record});
    ReadFields(element, info, record.get(), false);
  }

  void ReadList(pugi::xml_node element, const Type& type, void* place) {
    const auto isItem = [](pugi::xml_node child) { return child.type() == pugi::node_element; };
    type.resize(place, std::ranges::count_if(element.children(), isItem));
    size_t index = 0;
    if (!type.at) {  // bools have no places of their own
      List values;
      for (const pugi::xml_node item : element.children()) {
        if (isItem(item)) values.Items().push_back(item.attribute("value").as_bool());
      }
      return type.write(place, values);
    }
    for (const pugi::xml_node item : element.children()) {
      if (isItem(item)) ReadElement(item, *type.element, type.at(place, index++));
    }
  }

  void Join(const Reference& reference, Node& root) {
    const ClassInfo& wanted = reference.type->classInfo();
    const bool isAsset = wanted.Is(ClassOf<Asset>());
    Object* object =
        isAsset ? static_cast<Object*>(m_find(reference.path, wanted)) : FollowPath(root, reference.path, wanted);
    if (object) return reference.type->write(reference.place, Ref<Object>(object));
    const std::string message =
        At(reference.offset) + "there is no " + std::string(wanted.Name()) + " \"" + reference.path + "\"";
    if (isAsset) {
      Log::Warning(message);  // the default look takes its place
    } else {
      Log::Error(message);
    }
  }

  std::string_view m_text;
  const std::string& m_file;
  const AssetFinder& m_find;
  std::vector<Reference> m_references;
  std::vector<Template::Nested> m_nested;
  size_t m_nodeCount = 0;
};

}  // namespace

Template* ReadTemplate(std::string_view text, const std::string& file, const AssetFinder& find) {
  return TemplateReader(text, file, find).Read();
}

}  // namespace Engine
