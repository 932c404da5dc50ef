// Images and particle effects.
#include "engine/canvas/Image.h"
#include "ui/legacy/xml/Attributes.h"
#include "ui/legacy/xml/TagTable.h"
#include "ui/root/windows/MVUIManager.h"
#include "ui/widgets/layout/ImageEffects.h"
#include "ui/widgets/pointer/MVUIEffect.h"
#include "ui/widgets/pointer/MVUIEvent.h"
#include "ui/widgets/status/MVUIStatusTrans.h"

namespace Xml2UPrefab {
namespace {

// Its "sp" is only the click sound, and the sprite of its default status.
class XmlImg final : public XmlBase {
 public:
  void OnParse(Element element) override {
    XmlBase::OnParse(element);
    pivot = XmlUtil::ReadPivot(element, "pt", {0.5f, 0.5f});
    click = XmlUtil::ReadBool(element, "clk");
    flip = XmlUtil::ReadString(element, "flip", "");
    removeImg = XmlUtil::ReadBool(element, "remove_img");
    angle = XmlUtil::ReadFloat(element, "angle");
    alpha = XmlUtil::ReadFloat(element, "alpha", 1);
    border = XmlUtil::ReadRectOffset(element, "border");
    // "st" is the first choice for the sound, with "sp" as the fallback.
    sound = ReadNonEmpty(element, "st", XmlUtil::ReadString(element, "sp", ""));
    press = PressEffect::Read(element, "cs");
    area = ClickArea::Read(element);
    extend = ExtendEnds::Read(element);
    display = DisplayStyle::Read(element);
  }

  void OnGenerate(Node& parent) override {
    // Only a clickable element can do without its image: remove_img without clk is ignored. The
    // bare node starts with an empty name, since the next line names both kinds, "ok_btn" or
    // "ok_img" for the name "ok".
    Node& node = removeImg && click ? PlainElement(parent, "") : GenerateImage(parent);
    node.SetName(name + (click ? "_btn" : "_img"));
    MVUIUtils::SetPivot(&node, pivot);
    node.SetLocalEuler({0, 0, angle});
    // Makes the node the rooter, which the decoration and the statuses work on, so it is done for
    // plain images too, before the early return.
    SetSizedTransform(node);
    if (!click) return;
    MVUIUtils::SetClickable(&node);
    area.Apply(node);
    MVUIEvent::Bind(node);
    press.Apply(node, node.Get<Engine::Graphic>());
  }

  void OnDecorate() override {
    XmlBase::OnDecorate();
    if (click) MVUIEvent::Bind(*rooter).clickSound = sound;
    MVUILayout& layout = AlignedLayout();
    // Padding and extension must be in the layout before LayoutView runs, or it would arrange the
    // node without them. The display style comes after it.
    layout.Padding() = border;
    extend.Apply(*this, layout);
    layout.LayoutView();
    display.Apply(*rooter);
  }

 private:
  // XmlBase::ParseStatus calls this when the element has statuses, and so hands them to a
  // component made for images.
  MVUIStatusTrans* GetStatus() override { return rooter->Add<MVUIStatusImg>(); }

  Node& GenerateImage(Node& parent) const {
    using Flip = MVUIImageFlip::EFlipType;
    Engine::Image& image = *MVUIManager::CreateElement<Engine::Image>(&parent);
    // White leaves the colours of the sprite as they are, so only the alpha shows.
    image.SetColour({1, 1, 1, alpha});
    // A picture that is not clickable takes no hits, so it does not catch those meant for
    // something behind it.
    image.SetTakesHits(click);
    // Any other value, the empty default included, adds no flip component at all.
    if (flip == "h" || flip == "v") {
      BindComponent<MVUIImageFlip>(image.GetNode()).SetFlipType(flip == "h" ? Flip::Horizontal : Flip::Vertical);
    }
    return image.GetNode();
  }

  Engine::Vector2 pivot;
  bool click = false, removeImg = false;
  float angle = 0, alpha = 1;
  RectOffset border;
  std::string flip, sound;
  PressEffect press;
  ClickArea area;
  ExtendEnds extend;
  DisplayStyle display;
};

class XmlEffect final : public XmlBase {
 public:
  void OnParse(Element element) override {
    XmlBase::OnParse(element);
    isPanel = WantsOwnCanvas(element);
    isUI = XmlUtil::ReadBool(element, "is_ui");
    // Here "st" is the path of the effect, not a UI style, so it does not go into the style field
    // of the base.
    effectPath = XmlUtil::ReadString(element, "st", "");
    order = XmlUtil::ReadInt(element, "order");
    angle = XmlUtil::ReadFloat(element, "angle");
    asyncLoad = XmlUtil::ReadBool(element, "async");
    display = DisplayStyle::Read(element);
  }

  void OnGenerate(Node& parent) override {
    Node& node = PlainElement(parent, name + "_eff");
    node.SetLocalEuler({0, 0, angle});
    auto& effect = BindComponent<MVUIEffect>(node);
    // Set before the name, so that the choice already holds when SetEffectName runs.
    effect.asyncLoad = asyncLoad;
    effect.SetEffectName(effectPath, true);
    effect.SetOrder(order);
    effect.SetIsUI(isUI);
    // The canvas goes on the effect's own node, which lets the effect sort apart from the canvas
    // around it.
    if (isPanel) AddNestedCanvas(node);
    SetSizedTransform(node);
  }

  void OnDecorate() override {
    XmlBase::OnDecorate();
    // An effect has no padding or extension to add, so alignment and layout can run in one step.
    AlignAndLayOut();
    display.Apply(*rooter);
  }

 private:
  bool isPanel = false, isUI = false, asyncLoad = false;
  std::string effectPath;
  int32_t order = 0;
  float angle = 0;
  DisplayStyle display;
};

}  // namespace

// Registers "img" and "effect", whose classes are not visible outside this file.
void AddPictureTags(TagTable& tags) {
  tags.Add<XmlImg, XmlEffect>();
}

}  // namespace Xml2UPrefab
