#pragma once

#include <memory>
#include <optional>
#include <string>
#include <typeinfo>
#include <vector>

#include "engine/scene/Node.h"
#include "ui/widgets/XmlUtil.h"
#include "ui/widgets/layout/MVUILayout.h"

class MVUIStatusTrans;

namespace Xml2UPrefab {

// One element of a UI description, and the base of all tags. XmlDriver runs three passes over the tree of them: each
// element parses its attributes, then generates its nodes, and when all nodes exist decorates them with layouts and
// components. A tag is made of the steps in the protected part.
class XmlBase {
 public:
  using Element = pugi::xml_node;
  using Node = Engine::Node;

  virtual ~XmlBase() = default;

  std::string name;
  XmlBase* xmlParent = nullptr;
  std::vector<std::unique_ptr<XmlBase>> xmlChildren;
  Engine::Ref<Node> rooter;      // its outermost node
  Engine::Ref<Node> header;      // where the nodes of its children go
  int32_t decoratePriority = 0;  // higher ones are decorated later

  // Tags that override the first and the last call these first.
  virtual void OnParse(Element element);
  virtual void OnGenerate(Node& parent) = 0;
  virtual void OnDecorate();

  void AddStatus(Element element, bool isDefault);
  void ParseStatus();      // after the generation; nothing without a status element
  void FillStatusGroup();  // when all groups exist

  // The first direct child of that name, or of exactly that class.
  XmlBase* Find(std::string_view childName) const;
  template <class Tag>
  XmlBase* Find() const {
    for (const auto& child : xmlChildren) {
      if (const XmlBase& tag = *child; typeid(tag) == typeid(Tag)) return child.get();
    }
    return nullptr;
  }

 protected:
  virtual MVUIStatusTrans* GetStatus();  // adds the kind of status component that fits the tag

  // Steps of the generation. Styles are the templates below "UI/Style/".
  static Node& PlainElement(Node& parent, std::string_view nodeName);
  static Node* FindStyleInstance(Node& parent, const std::string& styleName, std::string_view nodeName);
  static Node& StyleInstance(Node& parent, const std::string& styleName, std::string_view nodeName);  // or FormatError
  static Node& RequiredPart(Node& styleInstance, std::string_view path);                              // or FormatError
  static void AddNestedCanvas(Node& node);
  static void SetSize(Node& node, Engine::Vector2 size);  // negative sides become 0
  // The node becomes the rooter and gets a layout; without a panel it is the header too.
  void SetTransform(Node& node, Node* panel = nullptr);
  void SetSizedTransform(Node& node, Node* panel = nullptr);  // and takes the element's size
  void TakeSizeOf(const Engine::Bounds& bounds);              // on the axes that don't fill the room

  template <class Component>
  static Component& BindComponent(Node& node) {
    return *node.GetOrAdd<Component>();
  }

  // Steps of the decoration.
  MVUILayout& Layout() const { return BindComponent<MVUILayout>(*rooter); }
  MVUILayout& AlignedLayout() const;  // with the element's alignment and margin
  void AlignAndLayOut() const { AlignedLayout().LayoutView(); }
  static bool FollowsContent(MVUISizeType type, float length);

  Engine::Vector2 size;
  MVUISizeType widthType = MVUISizeType::Auto, heightType = MVUISizeType::Auto;
  MVUILayout::Align align = MVUILayout::Align::Auto;
  Engine::Vector2 margin;
  Vector2Bool marginByPercent;
  std::string style;

 private:
  void DecorateLayout(MVUILayout& layout);

  bool canvasGroup = false;
  std::string conrollerName, status;
  Element defaultStatusXml;
  std::optional<std::vector<Element>> statusXml;
};

}  // namespace Xml2UPrefab
