/*
 * Parses an XML text into a tree of tag objects and lets these build a tree of nodes in several
 * passes. Description parses in its constructor and keeps two orders of the same tags, parents
 * first and children first; its Generate runs the passes over them, below a node that Workbench
 * owns. Only a finished tree moves on to its real parent, so an error on the way takes the
 * half-built nodes with it.
 */
#include "ui/legacy/xml/XmlDriver.h"

#include <algorithm>

#include "engine/content/TemplateFormat.h"
#include "engine/scene/Scene.h"
#include "engine/values/DepthGuard.h"
#include "engine/values/Format.h"
#include "engine/values/TypeInfo.h"
#include "ui/legacy/xml/ButtonGroupTags.h"
#include "ui/legacy/xml/TagTable.h"
#include "ui/root/MVUISettings.h"
#include "ui/root/windows/MVUIManager.h"

namespace Xml2UPrefab {

using Engine::Node;

namespace {

// Filled on the first call and const from then on, so all descriptions share one table.
const TagTable& AllTags() {
  static const TagTable tags = [] {
    TagTable table;
    for (const auto add : {AddPageTags, AddBoxTags, AddListTags, AddButtonTags, AddPictureTags, AddTextTags})
      add(table);
    table.Add<XmlBtns, XmlBtns2>();
    return table;
  }();
  return tags;
}

// The parent of a tree while it is generated. It has the design size, so that the result doesn't depend on the screen,
// and takes a tree that failed with it.
class Workbench {
 public:
  Workbench() {
    MVUIManager::Init();
    m_node = MVUIManager::CreateElement<Node>();
    MVUIUtils::SetSize(m_node, {MVUISettings::DesignSize.x, MVUISettings::DesignSize.y});
  }
  ~Workbench() { Engine::DestroyNow(m_node); }
  Workbench(const Workbench&) = delete;
  Workbench& operator=(const Workbench&) = delete;

  Node& Top() const { return *m_node; }

 private:
  Engine::Ref<Node> m_node;
};

// A parsed description.
class Description {
 public:
  // Keeps only a view of the text, in which Fail counts the lines, so the text has to outlive this
  // object.
  explicit Description(std::string_view text) : m_text(text) {
    const pugi::xml_parse_result result =
        m_document.load_buffer(text.data(), text.size(), pugi::parse_default, pugi::encoding_utf8);
    if (!result) Fail(result.offset, result.description());
    // parse_default drops comments and processing instructions, so a next sibling can only be a
    // second root. A text without any element has already failed to load.
    if (const pugi::xml_node second = m_document.document_element().next_sibling();
        second.type() == pugi::node_element) {
      Fail(second.offset_debug(), "A description has one root element.");
    }
    m_root = Parse(m_document.document_element(), nullptr);
  }

  Node& Generate(Node& parent) {
    // Parents go first because a child is generated into its parent's header, which must exist by
    // then.
    Run(m_inOrder, [&](XmlBase& tag) { tag.OnGenerate(tag.xmlParent ? *tag.xmlParent->header : parent); });
    Run(m_inOrder, [](XmlBase& tag) { tag.ParseStatus(); });
    // Lower priorities go first, and the stable sort keeps children before parents among equals.
    // Children a and b with priorities 0 and 1 below a parent p with 0 run as a, p, b.
    std::ranges::stable_sort(m_childrenFirst, {}, [](const Entry& entry) { return entry.tag->decoratePriority; });
    Run(m_childrenFirst, [](XmlBase& tag) { tag.OnDecorate(); });
    Run(m_inOrder, [](XmlBase& tag) { tag.FillStatusGroup(); });
    XmlBtns2::PostprocessAll(*m_root->rooter);
    return *m_root->rooter;
  }

 private:
  // Doesn't own the tag: m_root does, through xmlChildren. Moving a unique_ptr leaves the tag
  // where it is, so the pointer stays good.
  struct Entry {
    XmlBase* tag;
    pugi::xml_node element;
  };

  std::unique_ptr<XmlBase> Parse(pugi::xml_node element, XmlBase* parent) {
    std::unique_ptr<XmlBase> tag = AllTags().Make(element.name());
    if (!tag) Fail(element.offset_debug(), Engine::Format("There is no tag <{0}>.", element.name()));
    // Emplaced inside At so that an error of the guard gets this element's line, but declared
    // outside so that it lasts through the recursion into the children.
    std::optional<Engine::DepthGuard> depth;
    At(element, [&] {
      depth.emplace(m_depth);
      tag->xmlParent = parent;
      tag->OnParse(element);
    });
    // Entered before the children here and after them below: a root r with children a and b gives
    // r, a, b in one list and a, b, r in the other.
    m_inOrder.push_back({tag.get(), element});
    for (const pugi::xml_node child : element.children()) {
      if (child.type() != pugi::node_element) continue;
      // A status gets no tag and no entry, so the passes don't visit it.
      if (std::string_view(child.name()) == "st") {
        tag->AddStatus(child, false);
      } else {
        tag->xmlChildren.push_back(Parse(child, tag.get()));
      }
    }
    m_childrenFirst.push_back({tag.get(), element});
    return tag;
  }

  template <class Pass>
  void Run(const std::vector<Entry>& entries, const Pass& pass) const {
    for (const Entry& entry : entries) At(entry.element, [&] { pass(*entry.tag); });
  }

  // Puts the element's line before the message of an Engine::Error. Parse recurses outside of it,
  // so a message gets its line only once.
  template <class Work>
  void At(pugi::xml_node element, const Work& work) const {
    try {
      work();
    } catch (const Engine::Error& error) {
      Fail(element.offset_debug(), error.Message());
    }
  }

  [[noreturn]] void Fail(ptrdiff_t offset, std::string_view message) const {
    const auto line = 1 + std::ranges::count(m_text.substr(0, std::max<ptrdiff_t>(offset, 0)), '\n');
    throw Engine::FormatError(Engine::Format("line {0}: {1}", line, message));
  }

  std::string_view m_text;
  pugi::xml_document m_document;
  int m_depth = 0;
  std::vector<Entry> m_inOrder, m_childrenFirst;
  std::unique_ptr<XmlBase> m_root;
};

}  // namespace

Node* XmlDriver::Generate(std::string_view text, Node* parent) {
  Description description(text);
  const Workbench workbench;
  Node& root = description.Generate(workbench.Top());
  // Has to happen before the return, where the workbench destroys its node.
  root.SetParent(parent ? parent : MVUIManager::root(), false);
  return &root;
}

std::string XmlDriver::Write(const Node& node) {
  return Engine::WriteTemplate(node);
}

}  // namespace Xml2UPrefab
