/*
 * Turns the attributes that all elements share into fields, nodes and components, so that a tag
 * adds only what is special to it. Parsing fills the fields, the generation steps create nodes and
 * record the outermost one as rooter, and the decoration relies on both. Style templates pass
 * through one shared pool and are loaded when their key is first missing there. Statuses take a
 * path of their own: they are collected while parsing, handed to a component once the rooter
 * exists, and grouped after the decoration.
 */
#include "ui/legacy/xml/XmlBase.h"

#include <algorithm>

#include "base/runtime/GameMistakes.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/content/Resources.h"
#include "engine/content/Template.h"
#include "engine/pointer/Receivers.h"
#include "engine/values/Error.h"
#include "engine/values/Format.h"
#include "ui/root/windows/MVUIManager.h"
#include "ui/widgets/layout/MVUIUtils.h"
#include "ui/widgets/layout/Sizing.h"
#include "ui/widgets/older/MVUIStylePool.h"
#include "ui/widgets/pointer/MVUIController.h"
#include "ui/widgets/status/MVUIStatusTrans.h"

namespace Xml2UPrefab {

using Engine::Node;
using Engine::Vector2;

namespace {
// Put before a style's name for loading and in error messages; the pool gets the name without it.
constexpr std::string_view kStyleFolder = "UI/Style/";
}

void XmlBase::OnParse(Element element) {
  name = XmlUtil::ReadString(element, "n", "");
  canvasGroup = XmlUtil::ReadBool(element, "canvas_group");
  const XmlUtil::TransSize written = XmlUtil::ReadTransSize(element, "sz");
  size = written.size;
  widthType = written.widthType;
  heightType = written.heightType;
  conrollerName = XmlUtil::ReadString(element, "ctl", "");
  status = XmlUtil::ReadString(element, "status", "");
  const XmlUtil::Margin gaps = XmlUtil::ReadMargin(element, "m");
  margin = gaps.margin;
  marginByPercent = gaps.byPercent;
  align = XmlUtil::ReadAlign(element, "align");
  // With "st_name" the element itself serves as its own default status.
  if (!XmlUtil::ReadString(element, "st_name", "").empty()) AddStatus(element, true);
}

XmlBase* XmlBase::Find(std::string_view childName) const {
  for (const auto& child : xmlChildren) {
    if (child->name == childName) return child.get();
  }
  return nullptr;
}

// Statuses.

void XmlBase::AddStatus(Element element, bool isDefault) {
  if (element.type() != pugi::node_element) return LogMistake("node type error: " + std::string(element.name()));
  // Created for a default status too, so ParseStatus has to test only the list.
  if (!statusXml) statusXml.emplace();
  if (isDefault) {
    // A later default replaces an earlier one. These are handles into the XML document, which must
    // therefore live until ParseStatus has run.
    defaultStatusXml = element;
  } else {
    statusXml->push_back(element);
  }
}

MVUIStatusTrans* XmlBase::GetStatus() {
  return rooter->Add<MVUIStatusTrans>();
}

void XmlBase::ParseStatus() {
  // Without a default status the first argument is an empty node, and the list may be empty when
  // there is only a default.
  if (statusXml) GetStatus()->ParseStatus(defaultStatusXml, *statusXml);
}

void XmlBase::FillStatusGroup() {
  // A node made from a style can bring groups of its own, so the last one is taken. OnDecorate
  // adds one whenever status is set, so the list is not empty after it.
  if (!status.empty()) rooter->GetAll<MVUIStatusGroup>().back()->AddDirectChildStatus();
}

// Generation.

Node& XmlBase::PlainElement(Node& parent, std::string_view nodeName) {
  Node& node = *MVUIManager::CreateElement<Node>(&parent);
  node.SetName(nodeName);
  return node;
}

Node* XmlBase::FindStyleInstance(Node& parent, const std::string& styleName, std::string_view nodeName) {
  MVUIStylePool& pool = *MVUIStylePool::instance();
  // The template is loaded only if the pool lacks it, so further elements with the same style
  // reuse the prepared one.
  if (const std::string key = MVUIStylePool::Name2Key(styleName); !pool.Has(key)) {
    const auto* original = Engine::Resources::Load<Engine::Template>(std::string(kStyleFolder) + styleName);
    if (original) pool.Prepare(key, &original->Root(), 1, false);
  }
  Node* instance = pool.LoadStyle(styleName, &parent);
  // Lets the caller decide what a missing style means: StyleInstance throws, other callers go on
  // without it.
  if (!instance) return nullptr;
  instance->SetName(nodeName);
  instance->MakeRect();
  // The instance joins the layer of its new parent instead of staying on that of the template.
  MVUIUtils::SetLayer(instance, parent.Layer());
  return instance;
}

Node& XmlBase::StyleInstance(Node& parent, const std::string& styleName, std::string_view nodeName) {
  Node* instance = FindStyleInstance(parent, styleName, nodeName);
  if (!instance) throw Engine::FormatError(Engine::Format("There is no style \"{0}{1}\".", kStyleFolder, styleName));
  return *instance;
}

Node& XmlBase::RequiredPart(Node& styleInstance, std::string_view path) {
  Node* part = styleInstance.Find(path);
  if (!part)
    throw Engine::FormatError(Engine::Format("The style of \"{0}\" has no \"{1}\".", styleInstance.Name(), path));
  return *part;
}

// Both components are bound rather than added, so a node that already has them keeps them.
void XmlBase::AddNestedCanvas(Node& node) {
  BindComponent<Engine::Canvas>(node).SetOwnSorting(true);
  BindComponent<Engine::CanvasReceiver>(node);
}

void XmlBase::SetSize(Node& node, Vector2 size) {
  // Only the node is limited to 0. The size field keeps its negative values, which still mean
  // padding or overflow in the decoration: {-1, 30} gives a node of {0, 30}.
  MVUIUtils::SetSize(&node, {std::max(size.x, 0.0f), std::max(size.y, 0.0f)});
}

void XmlBase::SetTransform(Node& node, Node* panel) {
  rooter = &node;
  // A panel is an inner node that takes the children, while the layout still goes on the outer
  // one.
  header = panel ? panel : &node;
  BindComponent<MVUILayout>(node);
}

void XmlBase::SetSizedTransform(Node& node, Node* panel) {
  SetSize(node, size);
  SetTransform(node, panel);
}

void XmlBase::TakeSizeOf(const Engine::Bounds& bounds) {
  // On a filling side the written length is needed later as padding, so it must not be overwritten
  // here.
  if (widthType != MVUISizeType::ExpandFill) size.x = bounds.Size().x;
  if (heightType != MVUISizeType::ExpandFill) size.y = bounds.Size().y;
}

// Decoration.

void XmlBase::OnDecorate() {
  Node& node = *rooter;
  // Comes first among these steps and may replace the size, so overrides that read it after this
  // call see the final lengths.
  if (auto* layout = node.Get<MVUILayout>()) DecorateLayout(*layout);
  if (canvasGroup) BindComponent<Engine::CanvasGroup>(node);
  if (!conrollerName.empty()) BindComponent<MVUIController>(node).SetControllerName(conrollerName, false);
  if (widthType == MVUISizeType::FillParent) node.Add<MVUIFillParent>()->FillWidth = true;
  if (!status.empty()) node.Add<MVUIStatusGroup>();
}

void XmlBase::DecorateLayout(MVUILayout& layout) {
  if (widthType == MVUISizeType::ExpandFill) {
    layout.fillWidth = true;
    // On a filling side the written length is a padding with its sign turned. With -20 in a parent
    // 400 wide, the padding becomes 20 and then size.x 400, so this must be read before the size
    // is replaced.
    layout.fillPadding.x = -size.x;
  }
  if (heightType == MVUISizeType::ExpandFill) {
    layout.fillHeight = true;
    layout.fillPadding.y = -size.y;
  }
  // Also applies when a style's layout already fills. It takes the length the parent has now, so a
  // parent that fills must be decorated before its children.
  if (layout.fillWidth && xmlParent) size.x = xmlParent->size.x;
  if (layout.fillHeight && xmlParent) size.y = xmlParent->size.y;
  layout.m_autoWidth = FollowsContent(widthType, size.x);
  layout.m_autoHeight = FollowsContent(heightType, size.y);
}

bool XmlBase::FollowsContent(MVUISizeType type, float length) {
  // An Auto side follows its content at a length of 0 or less and is fixed at 120, say. ExpandFill
  // follows at any length, and the other types do not.
  return type == MVUISizeType::ExpandFill || (type == MVUISizeType::Auto && length <= 0);
}

// Does not run the layout, so callers can still set padding and the like before LayoutView.
MVUILayout& XmlBase::AlignedLayout() const {
  MVUILayout& layout = Layout();
  layout.m_align = align;
  layout.m_margin = margin;
  layout.marginByPercent = {marginByPercent.x, marginByPercent.y};
  return layout;
}

}  // namespace Xml2UPrefab
