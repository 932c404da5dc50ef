// Plain boxes, and the groups that show one of their children at a time.
#include "engine/values/Error.h"
#include "ui/legacy/xml/Attributes.h"
#include "ui/legacy/xml/TagTable.h"
#include "ui/widgets/groups/MVUITabGroup.h"
#include "ui/widgets/pointer/MVUIEvent.h"

namespace Xml2UPrefab {
namespace {

// A box with nothing of its own but a size and a place.
class XmlEmpty final : public XmlBase {
 public:
  void OnGenerate(Node& parent) override { SetSizedTransform(PlainElement(parent, name + "_empty")); }
  void OnDecorate() override {
    XmlBase::OnDecorate();
    AlignAndLayOut();
  }
};

class XmlDiv final : public XmlBase {
 public:
  void OnParse(Element element) override {
    XmlBase::OnParse(element);
    style = XmlUtil::ReadString(element, "st", "");
    click = XmlUtil::ReadBool(element, "clk");
    isPanel = WantsOwnCanvas(element);
    press = PressEffect::Read(element, "");
    display = DisplayStyle::Read(element);
    // Needs the style read above: a div with st="panel" and no sound, or an empty one, clicks with
    // the sound "panel".
    sound = ReadNonEmpty(element, "sound", style);
  }

  void OnGenerate(Node& parent) override {
    Node& box = PlainElement(parent, name + "_root");
    // The style becomes a child of the box instead of the box itself, so the box keeps its own
    // name and size. Without a style there is no click sound either, even if "sound" is given.
    if (!style.empty()) {
      StyleInstance(box, "View/" + style, style);
      MVUIUtils::SetClickSound(sound, &box);
    }
    if (isPanel) AddNestedCanvas(box);
    SetSizedTransform(box);
    // Only a clickable div gets the event component and the press effect.
    if (!click) return;
    MVUIUtils::SetClickable(&box);
    MVUIEvent::Bind(box);
    press.Apply(box);
  }

  void OnDecorate() override {
    XmlBase::OnDecorate();
    AlignAndLayOut();
    display.Apply(*rooter);
  }

 private:
  bool click = false, isPanel = false;
  PressEffect press;
  DisplayStyle display;
  std::string sound;
};

class XmlItem final : public XmlBase {
 public:
  void OnParse(Element element) override {
    XmlBase::OnParse(element);
    click = XmlUtil::ReadBool(element, "clk");
    // Unlike a div, an item looks at "single_panel" alone and not at "float_window".
    isPanel = XmlUtil::ReadBool(element, "single_panel");
    press = PressEffect::Read(element, "c");
    // An item has no style, so its "st" names the click sound, which goes straight to the event
    // component.
    sound = XmlUtil::ReadString(element, "st", "");
  }

  void OnGenerate(Node& parent) override {
    Node& item = PlainElement(parent, name + "_item");
    SetSizedTransform(item);
    if (click) {
      MVUIUtils::SetClickable(&item);
      MVUIEvent::Bind(item).clickSound = sound;
      press.Apply(item);
    }
    if (isPanel) AddNestedCanvas(item);
  }

  void OnDecorate() override {
    XmlBase::OnDecorate();
    AlignAndLayOut();
  }

 private:
  bool click = false, isPanel = false;
  PressEffect press;
  std::string sound;
};

// Its children are its tabs.
class TabsTag : public XmlBase {
 public:
  void OnParse(Element element) override {
    XmlBase::OnParse(element);
    activeTab = XmlUtil::ReadString(element, "active_tab", "");
  }

  void OnGenerate(Node& parent) override { SetSizedTransform(PlainElement(parent, name + "_tab_group")); }

  void OnDecorate() override {
    XmlBase::OnDecorate();
    // Without "active_tab" the first child is the active one. With no children the name stays
    // empty.
    if (activeTab.empty() && !xmlChildren.empty()) activeTab = xmlChildren.front()->name;
    // Only the nodes are renamed. The tags keep their plain names, and those are what LayOutWith
    // compares.
    for (const auto& child : xmlChildren) child->rooter->SetName(child->name + "_tab_status");
  }

 protected:
  // Called after OnDecorate above has renamed the children, so the group meets them under their
  // final names.
  void TakeTabs(MVUITabGroup& group) const {
    group.AddAllChildAsTab();
    group.editorActiveTabName = activeTab;
  }

  std::string activeTab;
};

class XmlTab final : public TabsTag {
 public:
  void OnParse(Element element) override {
    TabsTag::OnParse(element);
    click = XmlUtil::ReadBool(element, "clk");
  }

  void OnGenerate(Node& parent) override {
    TabsTag::OnGenerate(parent);
    if (!click) return;
    MVUIUtils::SetClickable(rooter);
    MVUIEvent::Bind(*rooter);
  }

  // Each tab is laid out while it is the only one.
  void OnDecorate() override {
    TabsTag::OnDecorate();
    // With tabs a and b, and b active, the order is a, b, then the group component, then b again.
    // The last pass leaves the active tab showing, whichever was laid out last in the loop.
    for (const auto& child : xmlChildren) LayOutWith(child->name);
    TakeTabs(*rooter->Add<MVUITabGroup>());
    LayOutWith(activeTab);
  }

 private:
  void LayOutWith(const std::string& tabName) const {
    // A name that matches no child switches all of them off.
    for (const auto& child : xmlChildren) child->rooter->SetActive(child->name == tabName);
    AlignAndLayOut();
  }

  bool click = false;
};

class XmlAnimTab final : public TabsTag {
 public:
  void OnParse(Element element) override {
    TabsTag::OnParse(element);
    const std::string animType = XmlUtil::ReadString(element, "anim", "");
    // The animation has no default, and "alpha" is the only one known; anything else stops the
    // parsing with an error that names the tag.
    if (animType.empty()) throw Engine::FormatError("anim_tab needs the attribute anim, name=" + name);
    if (animType != "alpha") throw Engine::FormatError("anim_tab doesn't know anim=" + animType + ", name=" + name);
    duration = XmlUtil::ReadFloat(element, "duration", 0.3f);
  }

  void OnDecorate() override {
    TabsTag::OnDecorate();
    // Laid out just once, with the children as they are, whereas XmlTab lays out once for each
    // tab.
    AlignAndLayOut();
    auto& group = *rooter->Add<MVUIAlphaTabGroup>();
    group.animDuration = duration;
    TakeTabs(group);
  }

 private:
  float duration = 0;
};

}  // namespace

// The classes above are local to their unnamed namespace, so this is the way for the table to get
// them.
void AddBoxTags(TagTable& tags) {
  tags.Add<XmlEmpty, XmlDiv, XmlItem, XmlTab, XmlAnimTab>();
}

}  // namespace Xml2UPrefab
