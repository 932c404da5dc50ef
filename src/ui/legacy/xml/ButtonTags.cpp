// The controls that are instances of a style: button, check box, progress bar and reward slot.
#include "engine/text/Text.h"
#include "engine/values/Error.h"
#include "ui/legacy/xml/Attributes.h"
#include "ui/legacy/xml/TagTable.h"
#include "ui/widgets/bars/MVUIProgressBar.h"
#include "ui/widgets/groups/MVUIReward.h"
#include "ui/widgets/pointer/MVUIButtonScale.h"
#include "ui/widgets/pointer/MVUIEvent.h"

namespace Xml2UPrefab {
namespace {

class XmlBtn final : public XmlBase {
 public:
  void OnParse(Element element) override {
    XmlBase::OnParse(element);
    // The attribute must be there but may be empty: st="" asks for an invisible button that only
    // takes clicks.
    if (!XmlUtil::HasAttr(element, "st")) throw Engine::FormatError("style 不能为空: " + name);
    style = XmlUtil::ReadString(element, "st", "");
    title = XmlUtil::ReadString(element, "txt", "");
    sound = XmlUtil::ReadString(element, "sound", style);
    press = PressEffect::Read(element, "cs");
    area = ClickArea::Read(element);
    extend = ExtendEnds::Read(element);
    display = DisplayStyle::Read(element);
  }

  void OnGenerate(Node& parent) override {
    Node& button = style.empty() ? GenerateInvisible(parent) : GenerateStyled(parent);
    // A style without a text below it just ignores "txt".
    if (auto* label = button.GetBelow<Engine::Text>()) label->SetText(title);
    SetSizedTransform(button);
    // "clk_size" and "clk_center" count for invisible buttons only; a styled one keeps the click
    // area of its style.
    if (style.empty()) area.Apply(button);
  }

  void OnDecorate() override {
    XmlBase::OnDecorate();
    // AlignedLayout comes first because Apply checks the layout's alignment, and LayoutView comes
    // after because it needs the two ends.
    extend.Apply(*this, AlignedLayout());
    Layout().LayoutView();
    display.Apply(*rooter);
  }

 private:
  Node& GenerateInvisible(Node& parent) const {
    Node& button = PlainElement(parent, name + "_btn");
    MVUIUtils::SetClickable(&button);
    press.Apply(button);
    MVUIEvent::Bind(button).clickSound = sound;
    return button;
  }

  // Fixes the automatic lengths before OnGenerate passes them on to the transform, which is why it
  // isn't const like GenerateInvisible.
  Node& GenerateStyled(Node& parent) {
    Node& button = StyleInstance(parent, "Button/" + style, name + "_btn");
    MVUIUtils::SetClickSound(sound, &button);
    const Engine::Vector3 natural = MVUIUtils::GetUIBounding(&button).Size();
    // Each axis is settled by itself. With a natural size of 120 by 40, a width given as 200 and
    // an automatic height, the button becomes 200 by 40, and its height is constant from then on.
    const auto settle = [](MVUISizeType& type, float& length, float naturalLength) {
      if (type != MVUISizeType::Auto) return;
      type = MVUISizeType::Constant;
      length = naturalLength;
    };
    settle(widthType, size.x, natural.x);
    settle(heightType, size.y, natural.y);
    // The scale and the colour reach a styled button only if its style has this component. The
    // "option" isn't used here, as the style decides on the kind of effect.
    if (auto* effect = button.Get<MVUIButtonScale>()) {
      effect->tweenScaleRate = Engine::Vector3::One * press.btnScale;
      effect->pressedColor = press.clickColor;
    }
    return button;
  }

  std::string title, sound;
  PressEffect press;
  ClickArea area;
  ExtendEnds extend;
  DisplayStyle display;
};

// Shared by the controls that read "st" and need nothing special when they are laid out. Each
// subclass generates its own node.
class StyledTag : public XmlBase {
 public:
  void OnParse(Element element) override {
    XmlBase::OnParse(element);
    style = XmlUtil::ReadString(element, "st", "");
  }

  void OnDecorate() override {
    XmlBase::OnDecorate();
    AlignAndLayOut();
  }
};

class XmlCheckBox final : public StyledTag {
 public:
  void OnParse(Element element) override {
    StyledTag::OnParse(element);
    sound = XmlUtil::ReadString(element, "sound", style);
  }

  void OnGenerate(Node& parent) override {
    Node& box = StyleInstance(parent, "Checkbox/" + style, name + "_check_box");
    MVUIUtils::SetClickSound(sound, &box);
    // The style's bounds must be taken before SetSizedTransform, which works with the tag's size.
    TakeSizeOf(MVUIUtils::GetUIBounding(&box));
    SetSizedTransform(box);
  }

 private:
  std::string sound;
};

class XmlProgressBar final : public StyledTag {
 public:
  void OnGenerate(Node& parent) override {
    Node& node = StyleInstance(parent, "ProgressBar/" + style, name + "_progress_bar");
    // The bars are resized before the bounds are measured, so that the measured size already
    // includes the new lengths.
    for (const auto* bar : node.GetAllBelow<MVUIProgressBar>()) Resize(*bar);
    TakeSizeOf(MVUIUtils::GetUIBounding(&node, &node, true, true));
    MVUIUtils::SetSize(&node, size);
    SetTransform(node);
  }

 private:
  // The slide area keeps its inset from the background.
  void Resize(const MVUIProgressBar& bar) const {
    // Without a slide area there is no inset to keep, and the bar stays as the style made it.
    if (!bar.slideArea) return;
    const Engine::Vector2 area = MVUIUtils::GetSize(bar.slideArea);
    const Engine::Vector2 outer = bar.background ? MVUIUtils::GetSize(bar.background) : area;
    // A length of 0 or less means that the style's own length stays.
    const Engine::Vector2 wanted{size.x > 0 ? size.x : outer.x, size.y > 0 ? size.y : outer.y};
    MVUIUtils::SetSize(bar.background, wanted);
    // With a background of 200 by 20, a slide area of 190 by 14 and a wanted width of 300, the
    // background becomes 300 by 20. The slide area becomes 290 by 14, as the difference of -10 and
    // -6 is added back.
    MVUIUtils::SetSize(bar.slideArea, wanted + (area - outer));
  }
};

// Its "st" only chooses the reward that a preview shows.
class XmlReward final : public StyledTag {
 public:
  void OnParse(Element element) override {
    StyledTag::OnParse(element);
    // Read again with another default, so that a slot without "st" still has a reward to preview.
    editorRewardStyle = XmlUtil::ReadString(element, "st", "default_reward");
  }

  void OnGenerate(Node& parent) override {
    // The prefab is the same for all slots, whatever "st" says.
    Node& slot = StyleInstance(parent, "Reward/default_reward", name + "_reward");
    SetSizedTransform(slot);
    BindComponent<MVUIReward>(slot).editorRewardStyle = editorRewardStyle;
    MVUIEvent::Bind(slot);
  }

 private:
  std::string editorRewardStyle;
};

}  // namespace

// Makes the classes, which are local to their unnamed namespace, known to the table.
void AddButtonTags(TagTable& tags) {
  tags.Add<XmlBtn, XmlCheckBox, XmlProgressBar, XmlReward>();
}

}  // namespace Xml2UPrefab
