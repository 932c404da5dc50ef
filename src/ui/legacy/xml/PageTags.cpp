// The frame of a screen: the window, its pages, and their head, body and foot.

#include "engine/canvas/Image.h"
#include "ui/legacy/xml/TagTable.h"
#include "ui/root/MVUISettings.h"
#include "ui/root/paths/Owners.h"
#include "ui/root/paths/Searches.h"
#include "ui/widgets/pictures/MVIcon.h"
#include "ui/widgets/pictures/MVUITextureIndex.h"

namespace Xml2UPrefab {
namespace {

// The screens take this size and the bands its width, and the body's height is what the head and
// foot leave of this height.
constexpr Engine::Vector2 kDesignSize{MVUISettings::DesignSize.x, MVUISettings::DesignSize.y};

// A node that covers its parent and is placed by nobody.
class ScreenTag : public XmlBase {
 public:
  // The base turns the automatic size on for an Auto side whose length is 0 or less. It is
  // switched off after the base call, so the screen does not shrink to its content.
  void OnDecorate() override {
    XmlBase::OnDecorate();
    MVUILayout& layout = Layout();
    layout.m_align = MVUILayout::Align::None;
    layout.m_autoWidth = layout.m_autoHeight = false;
    layout.LayoutView();
  }

 protected:
  // The written size of the element is not used here. SetTransform makes the new node both rooter
  // and header, so the children go straight into it.
  Node& GenerateScreen(Node& parent, const std::string& nodeName) {
    Node& screen = PlainElement(parent, nodeName);
    SetSize(screen, kDesignSize);
    MVUIUtils::SetAlign(&screen, HorizontalAlignMode::Stretch, VerticalAlignMode::Stretch, false);
    SetTransform(screen);
    return screen;
  }

  // A null image is accepted because a style need not contain the one looked for. Only the alpha
  // changes; the colour of the style stays.
  static void SetAlpha(Engine::Image* image, float alpha) {
    if (!image) return;
    Engine::Colour colour = image->GetColour();
    colour.a = alpha;
    image->SetColour(colour);
  }
};

class XmlWin final : public ScreenTag {
 public:
  void OnGenerate(Node& parent) override {
    // The ending is a constant of UiRoot, so a change there renames the generated windows too.
    GenerateScreen(parent, MVUIUtils::Under2Camel(name).append(UiRoot::kWindowEnding));
  }
};

class XmlPage final : public ScreenTag {
 public:
  void OnParse(Element element) override {
    XmlBase::OnParse(element);
    // The base declares this field but does not read it, so each tag picks its own attribute and
    // default.
    style = XmlUtil::ReadString(element, "st", "win_bg_icon_root");
    alpha = XmlUtil::ReadFloat(element, "alpha", 1);
    bg = XmlUtil::ReadString(element, "bg", "");
    bgDefault = XmlUtil::ReadString(element, "bg_default", "");
  }

  void OnGenerate(Node& parent) override {
    Node& page = GenerateScreen(parent, name + "_full_page");
    // Without a style there is no background, and then alpha, bg and bg_default have no effect.
    if (style.empty()) return;
    // A page insists on its style: a missing template throws a FormatError, while XmlPop goes on
    // without a background.
    Node& background = StyleInstance(page, "PageBackground/" + style, style);
    SetAlpha(ImageNamed(background, "black_bg_sp"), alpha);
    if (Engine::Image* picture = ImageNamed(background, "bg_icon")) ReplaceBackground(*picture);
  }

 private:
  static Engine::Image* ImageNamed(Node& background, std::string_view nodeName) {
    const Node* node = MVUINew::FindTrans(&background, nodeName);
    return node ? node->Get<Engine::Image>() : nullptr;
  }

  // The picture shows bg if its sprite loads, else bg_default, else what the style brought,
  // provided bg is empty. An MVIcon on the same node is told both names, so that it agrees with
  // the picture.
  void ReplaceBackground(Engine::Image& picture) const {
    auto* icon = picture.GetNode().Get<MVIcon>();
    Engine::Sprite* sprite = nullptr;
    if (!bg.empty()) {
      picture.SetSprite(sprite = MVUITextureIndex::LoadSprite(bg));
      if (icon) icon->SetIconName(bg, false, true);
    }
    if (bgDefault.empty()) return;
    if (icon) icon->SetDefaultIconName(bgDefault);
    // With a loaded bg the default goes to the icon only. With an empty bg, or one that gave no
    // sprite, it becomes the picture itself.
    if (!sprite) picture.SetSprite(MVUITextureIndex::LoadSprite(bgDefault));
  }

  float alpha = 1;
  std::string bg, bgDefault;
};

class XmlPop final : public ScreenTag {
 public:
  void OnParse(Element element) override {
    XmlBase::OnParse(element);
    style = XmlUtil::ReadString(element, "st", "win_bg_transparent_root");
    alpha = XmlUtil::ReadFloat(element, "alpha", 1);
  }

  void OnGenerate(Node& parent) override {
    Node& page = GenerateScreen(parent, name + "_pop_page");
    // A missing style is no error for a popup: the page is still generated, only bare.
    if (const Node* background = FindStyleInstance(page, "PageBackground/" + style, style)) {
      SetAlpha(background->GetBelow<Engine::Image>(), alpha);
    }
  }

 private:
  float alpha = 1;
};

// A band across a page. Its name is fixed.
class BandTag : public XmlBase {
 public:
  void OnParse(Element element) override {
    XmlBase::OnParse(element);
    // Replaces the name that the base read from "n": a head element with n="top" still generates a
    // node called "head".
    name = element.name();
  }

 protected:
  Node& GenerateBand(Node& parent) {
    Node& band = PlainElement(parent, name);
    // The height starts at 0. The head and the foot get theirs from their content during
    // decoration, the body from what is left.
    SetSize(band, {kDesignSize.x, 0});
    SetTransform(band);
    return band;
  }

  // Returns the layout without running it, because the body must still set its position and size
  // first. The height follows the content for any place but None, which is the body's.
  MVUILayout& DecorateBand(MVUILayout::Align place) {
    XmlBase::OnDecorate();
    MVUILayout& layout = Layout();
    layout.m_align = place;
    layout.m_margin = {};
    layout.m_autoWidth = false;
    layout.m_autoHeight = place != MVUILayout::Align::None;
    return layout;
  }
};

class XmlHead final : public BandTag {
 public:
  void OnGenerate(Node& parent) override { GenerateBand(parent); }
  void OnDecorate() override { DecorateBand(MVUILayout::Align::TopCenter).LayoutView(); }
};

class XmlFoot final : public BandTag {
 public:
  // Positions count from the centre of the page with y upwards, so this is its lower edge.
  void OnGenerate(Node& parent) override { MVUIUtils::SetLocalPos(&GenerateBand(parent), {0, -kDesignSize.y / 2}); }
  void OnDecorate() override { DecorateBand(MVUILayout::Align::BottomCenter).LayoutView(); }
};

// Takes the height that the head and the foot leave, so it is decorated after them.
class XmlBody final : public BandTag {
 public:
  // The default priority is 0. Decorated together with the others, the body could still read the
  // height of 0 from GenerateBand and cover them.
  XmlBody() { decoratePriority = 1; }

  void OnGenerate(Node& parent) override { GenerateBand(parent); }

  void OnDecorate() override {
    MVUILayout& layout = DecorateBand(MVUILayout::Align::None);
    const float head = HeightOfSibling<XmlHead>(), foot = HeightOfSibling<XmlFoot>();
    // With a design height of 1000, a head of 100 and a foot of 60, the body is 840 high and
    // centred at -20. It then reaches from 400 down to -440, exactly between the two.
    MVUIUtils::SetLocalPos(rooter, {0, (foot - head) / 2});
    SetSize(*rooter, {kDesignSize.x, kDesignSize.y - head - foot});
    layout.LayoutView();
  }

 private:
  template <class Tag>
  float HeightOfSibling() const {
    // Looks only among the direct children of the same parent and by exact class. A page without a
    // head or foot counts 0 for it, and the body takes that room.
    const XmlBase* sibling = xmlParent ? xmlParent->Find<Tag>() : nullptr;
    return sibling ? MVUIUtils::GetSize(sibling->rooter).y : 0;
  }
};

}  // namespace

// The classes are local to this file, so other files reach them only through the table, under
// names such as "win" and "page".
void AddPageTags(TagTable& tags) {
  tags.Add<XmlWin, XmlPage, XmlPop, XmlHead, XmlBody, XmlFoot>();
}

}  // namespace Xml2UPrefab
