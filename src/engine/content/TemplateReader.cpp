#include <algorithm>
#include <pugixml.hpp>

#include "engine/content/FieldReader.h"
#include "engine/content/Instantiate.h"
#include "engine/content/NodePath.h"
#include "engine/content/Template.h"
#include "engine/content/TemplateFormat.h"
#include "engine/scene/Node.h"
#include "engine/scene/TreeBuilder.h"
#include "engine/values/ClassInfo.h"
#include "engine/values/Error.h"

namespace Engine {
namespace {

// Templates also come from downloaded bundles. These limits are far above any real window and far below what would
// hurt.
constexpr int kDeepest = 200;
constexpr size_t kMostNodes = 100'000;

class TemplateReader {
 public:
  TemplateReader(std::string_view text, const std::string& file, const AssetFinder& find)
      : m_fields(text, file, find), m_find(find) {}

  Template* Read() {
    const pugi::xml_node root = m_fields.Parse();
    if (std::string_view(root.name()) != "Node")
      throw FormatError(m_fields.At(0) + "a template must begin with a Node");
    TreeBuilder builder(root.attribute("name").value());
    ReadNode(root, builder.Root(), 0);
    m_fields.JoinReferences(
        [&](const std::string& path, const ClassInfo& wanted) { return FollowPath(builder.Root(), path, wanted); });
    auto* content = New<Template>(builder.KeepAside());
    content->SetName(content->Root().Name());
    content->nested = std::move(m_nested);
    content->nodeCount = m_nodeCount;
    return content;
  }

 private:
  void ReadNode(pugi::xml_node element, Node& node, int depth) {
    if (depth > kDeepest) throw FormatError(m_fields.At(element.offset_debug()) + "nodes are nested too deeply");
    CountNodes(element, 1);
    if (const pugi::xml_attribute path = element.attribute("template")) ReadNested(element, node, path.value());
    if (HasRectangle(element)) node.MakeRect();  // first, since a rectangle changes what the position means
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
    if (m_nodeCount > kMostNodes) throw FormatError(m_fields.At(element.offset_debug()) + "too many nodes");
  }

  void ReadNested(pugi::xml_node element, Node& node, const char* path) {
    const auto* content = static_cast<const Template*>(m_find(path, ClassOf<Template>()));
    if (!content) return m_fields.Complain(element, "there is no template \"" + std::string(path) + "\"");
    CountNodes(element, content->nodeCount - 1);
    CopyOnto(content->Root(), node);
    if (node.Name().empty()) node.SetName(content->Name());
    m_nested.push_back({&node, &content->Root(), path, node.Components().size(), node.Children().size()});
  }

  static bool HasRectangle(pugi::xml_node element) {
    return element.attribute("rectangle").as_bool() ||
           std::ranges::any_of(RectangleAttributes(), [&](const NodeAttribute& attribute) {
             return !element.attribute(std::string(attribute.name).c_str()).empty();
           });
  }

  void ReadNodeAttribute(pugi::xml_node element, pugi::xml_attribute attribute, Node& node) {
    const std::string_view name = attribute.name();
    if (name == "name" || name == "template" || name == "rectangle") return;
    for (const auto& table : {NodeAttributes(), RectangleAttributes()}) {
      const auto found = std::ranges::find(table, name, &NodeAttribute::name);
      if (found == table.end()) continue;
      return m_fields.Guard(element, name, [&] { found->read(node, attribute.value()); });
    }
    m_fields.Complain(element, "a node has no \"" + std::string(name) + "\"");
  }

  void ReadComponent(pugi::xml_node element, Node& node) {
    const std::string name = element.name();
    const ClassInfo* info = ClassRegistry::Instance().Find(name);
    if (!info || !info->create || !info->Is(ClassOf<Component>())) {
      return m_fields.Complain(element, "there is no component \"" + name + "\"");
    }
    Component* component = node.Add(*info);
    if (!component) return;  // the node has logged the error
    if (!element.attribute("enabled").as_bool(true)) component->SetEnabled(false);
    m_fields.ReadFields(element, *component, "enabled");
  }

  FieldReader m_fields;
  const AssetFinder& m_find;
  std::vector<Template::Nested> m_nested;
  size_t m_nodeCount = 0;
};

}  // namespace

Template* ReadTemplate(std::string_view text, const std::string& file, const AssetFinder& find) {
  return TemplateReader(text, file, find).Read();
}

}  // namespace Engine
