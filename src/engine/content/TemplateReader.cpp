/*
 * Builds a template from XML in one pass over the elements, then connects the references. ReadNode
 * handles a node in a fixed order: first the copy of a nested template, then the rectangle, the
 * attributes, and the components and children. Elements that fit a part of the copy change that
 * part, and others add new ones. Most mistakes are logged and passed over, while broken limits end
 * the reading with a FormatError. The node count and the list of nested copies gather in the
 * reader and move into the template at the end.
 */
#include <algorithm>
#include <pugixml.hpp>

#include "engine/content/FieldReader.h"
#include "engine/content/Instantiate.h"
#include "engine/content/NodePath.h"
#include "engine/content/ReadPart.h"
#include "engine/content/Template.h"
#include "engine/content/TemplateFormat.h"
#include "engine/scene/Component.h"
#include "engine/scene/Node.h"
#include "engine/scene/TreeBuilder.h"
#include "engine/values/ClassInfo.h"
#include "engine/values/Error.h"

namespace Engine {
namespace {

// Takes the first item that fits, or null.
template <class Item, class Match>
Item* TakeFirst(std::vector<Item*>& items, const Match& fits) {
  const auto found = std::ranges::find_if(items, fits);
  if (found == items.end()) return nullptr;
  Item* item = *found;
  // A part that was taken is gone from the list, so a second Image element gets the second Image
  // of the copy.
  items.erase(found);
  return item;
}

// Templates also come from downloaded bundles. These limits are far above any real window and far below what would
// hurt.
constexpr int kDeepest = 200;
// Counts the nodes that come from nested templates too, so a few short files that nest one another
// cannot get past it.
constexpr size_t kMostNodes = 100'000;

// Attributes of a node that scripts and clips call by another name; templates know both.
constexpr std::pair<std::string_view, std::string_view> kScriptNames[] = {
    {"localPosition", "position"}, {"localEuler", "rotation"}, {"localScale", "scale"},
    {"anchoredPosition", "place"}, {"sizeDelta", "size"},
};

// Gives "size" for "sizeDelta"; a name that isn't in the table comes back as it is.
std::string_view NameInTemplates(std::string_view attribute) {
  const auto other = std::ranges::find(kScriptNames, attribute, &std::pair<std::string_view, std::string_view>::first);
  return other == std::end(kScriptNames) ? attribute : other->second;
}

class TemplateReader {
 public:
  // The finder is kept by reference and has to live as long as the reader.
  TemplateReader(std::string_view text, const std::string& file, const AssetFinder& find)
      : m_fields(text, file, find), m_find(find) {}

  Template* Read() {
    const pugi::xml_node root = m_fields.Parse();
    if (std::string_view(root.name()) != "Node")
      throw FormatError(m_fields.At(0) + "a template must begin with a Node");
    TreeBuilder builder(root.attribute("name").value());
    ReadNode(root, builder.Root(), 0);
    // References are joined only when the whole tree exists, since one may name a node that comes
    // later in the text.
    m_fields.JoinReferences(
        [&](const std::string& path, const ClassInfo& wanted) { return FollowPath(builder.Root(), path, wanted); });
    auto* content = New<Template>(builder.KeepAside());
    content->SetName(content->Root().Name());
    content->nested = std::move(m_nested);
    content->nodeCount = m_nodeCount;
    return content;
  }

 private:
  // Those parts of a nested template that no element has named yet.
  struct NestedParts {
    std::vector<Component*> components;
    std::vector<Node*> children;
  };

  void ReadNode(pugi::xml_node element, Node& node, int depth, bool isNested = false) {
    if (depth > kDeepest) throw FormatError(m_fields.At(element.offset_debug()) + "nodes are nested too deeply");
    // Nodes that came with a nested template were counted along with it.
    if (!isNested) CountNodes(element, 1);
    if (const pugi::xml_attribute path = element.attribute("template")) {
      ReadNested(element, node, path.value());
    }
    // These are copies of the lists, taken after the nested template was copied in and before any
    // element adds something. New parts therefore never pass for parts of the template.
    NestedParts nested{node.Components(), node.Children()};
    if (HasRectangle(element)) node.MakeRect();  // first, since a rectangle changes what the position means
    for (const pugi::xml_attribute attribute : element.attributes()) ReadNodeAttribute(element, attribute, node);
    for (const pugi::xml_node child : element.children()) {
      // Passes over comments and text between the elements.
      if (child.type() != pugi::node_element) continue;
      if (std::string_view(child.name()) == "Node") {
        ReadChild(child, node, nested.children, depth + 1);
      } else {
        ReadComponent(child, node, nested.components);
      }
    }
  }

  void ReadChild(pugi::xml_node element, Node& parent, std::vector<Node*>& nested, int depth) {
    const std::string_view name = element.attribute("name").value();
    // A child without a name never fits a given one, so it becomes a new node.
    Node* given = TakeFirst(nested, [&](const Node* child) { return !name.empty() && child->Name() == name; });
    if (!given) return ReadNode(element, *Node::Make(name, &parent), depth);
    if (!element.attribute("template")) return ReadNode(element, *given, depth, true);
    m_fields.Complain(element, "\"" + std::string(name) +
                                   "\" is part of the nested template and cannot become a copy of another one");
  }

  void CountNodes(pugi::xml_node element, size_t count) {
    m_nodeCount += count;
    if (m_nodeCount > kMostNodes) throw FormatError(m_fields.At(element.offset_debug()) + "too many nodes");
  }

  void ReadNested(pugi::xml_node element, Node& node, const char* path) {
    const Template* content = nullptr;
    const std::string name = "template \"" + std::string(path) + "\"";
    // An error while the nested template loads is logged with this place, and the node is read on
    // without the copy.
    ReadPart([&] { return m_fields.At(element.offset_debug()) + "the " + name + " cannot be used: "; },
             [&] {
               content = static_cast<const Template*>(m_find(path, ClassOf<Template>()));
               if (!content) m_fields.Complain(element, "there is no " + name);
             });
    if (!content) return;
    // The node itself was counted in ReadNode, so a template of 10 nodes adds 9. This comes before
    // the copying, so that too large a tree isn't built, and outside ReadPart, which would only
    // log the error.
    CountNodes(element, content->nodeCount - 1);
    CopyOnto(content->Root(), node);
    if (node.Name().empty()) node.SetName(content->Name());
    // Keeps the copy together with its original, so that the writer can compare the two and write
    // only what differs.
    m_nested.push_back({&node, &content->Root(), path});
  }

  static bool HasRectangle(pugi::xml_node element) {
    // Any attribute from the rectangle table is enough. The flag "rectangle" serves nodes whose
    // rectangle has nothing but default values and so shows in no other attribute.
    return element.attribute("rectangle").as_bool() ||
           std::ranges::any_of(element.attributes(), [](pugi::xml_attribute attribute) {
             return std::ranges::count(RectangleAttributes(), NameInTemplates(attribute.name()), &NodeAttribute::name);
           });
  }

  void ReadNodeAttribute(pugi::xml_node element, pugi::xml_attribute attribute, Node& node) {
    const std::string_view name = attribute.name();
    // These three were dealt with before: the name when the node was made or found, the template
    // in ReadNested, the rectangle in HasRectangle.
    if (name == "name" || name == "template" || name == "rectangle") return;
    for (const auto& table : {NodeAttributes(), RectangleAttributes()}) {
      const auto found = std::ranges::find(table, NameInTemplates(name), &NodeAttribute::name);
      if (found == table.end()) continue;
      return m_fields.Guard(element, name, [&] { found->read(node, attribute.value()); });
    }
    m_fields.Complain(element, "a node has no \"" + std::string(name) + "\"");
  }

  void ReadComponent(pugi::xml_node element, Node& node, std::vector<Component*>& nested) {
    const std::string name = element.name();
    const ClassInfo* info = ClassRegistry::Instance().Find(name);
    if (!info || !info->create || !info->Is(ClassOf<Component>())) {
      return m_fields.Complain(element, "there is no component \"" + name + "\"");
    }
    // The class must be exactly the same; a component of a derived class isn't taken.
    Component* component = TakeFirst(nested, [&](const Component* given) { return &given->Class() == info; });
    if (!component) component = node.Add(*info);
    if (!component) return m_fields.Complain(element, "the node cannot have this \"" + name + "\"");
    // Without the attribute the component stays as it is, which matters for one that was disabled
    // in the nested template.
    if (const pugi::xml_attribute enabled = element.attribute("enabled")) component->SetEnabled(enabled.as_bool(true));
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
