// Labels and input fields.
#include "base/runtime/Debuger.h"
#include "engine/canvas/Image.h"
#include "engine/scene/NodeRectangle.h"
#include "engine/values/Format.h"
#include "ui/legacy/xml/Attributes.h"
#include "ui/legacy/xml/TagTable.h"
#include "ui/root/paths/Measures.h"
#include "ui/root/windows/MVUIManager.h"
#include "ui/widgets/layout/Sizing.h"
#include "ui/widgets/pointer/MVUIEvent.h"
#include "ui/widgets/status/MVUIStatusText.h"
#include "ui/widgets/text/EmojiInputField.h"
#include "ui/widgets/text/MVUIFontStyleMgr.h"
#include "ui/widgets/text/MVUIImgText.h"
#include "ui/widgets/text/MVUIInputField.h"

namespace Xml2UPrefab {
namespace {

using Engine::HorizontalOverflow;
using Engine::VerticalOverflow;

// The style must be applied first, because fontName is copied from the font that it leaves in the
// label.
void ApplyFontStyle(MVUIImgText& label, std::string_view fontStyle) {
  MVUIFontStyleMgr::SetFontInfo(label, fontStyle);
  label.fontName = label.GetFont()->DisplayName();
}

// A text that is cut at its height and cannot shrink shows nothing in less than one line.
float AtLeastOneLine(MVUIImgText& label, float height) {
  // A text that overflows or shrinks to fit is still visible in a low box, so its height is left
  // alone.
  if (label.Vertical() != VerticalOverflow::Truncate || label.HasBestFit()) return height;
  // Measured on the label itself, so font and text must be set before. If a line needs 24, a
  // height of 18 is raised to 24 with a warning, and 30 stays 30.
  const float line = MVUINew::CalculateMinTextHeight(&label);
  if (height >= line) return height;
  // The message gives the path of the label in the tree, then the old and the new height, so that
  // the description can be corrected.
  Debuger::LogWarning(Engine::Format("警告: {0}的高度不正确，将从 {1} 调整为 {2}",
                                     MVUIUtils::GetTransPath(&label.GetNode()), height, line));
  return line;
}

class XmlLbl final : public XmlBase {
 public:
  void OnParse(Element element) override {
    XmlBase::OnParse(element);
    fontStyle = XmlUtil::ReadString(element, "st", "");
    pivot = XmlUtil::ReadPivot(element, "pt", {0.5f, 0.5f});
    text = XmlUtil::ReadString(element, "txt", "");
    // The pivot is passed in as well, so it has to be read before this line.
    textAnchor = XmlUtil::ReadTextAnchor(element, "am", pivot, Engine::TextAnchor::MiddleLeft);
    click = XmlUtil::ReadBool(element, "clk");
    overflow = XmlUtil::ReadString(element, "of", "");
    angle = XmlUtil::ReadFloat(element, "angle");
    enableEmoji = XmlUtil::ReadBool(element, "emoji");
    press = PressEffect::Read(element, "s");
    area = ClickArea::Read(element);
    display = DisplayStyle::Read(element);
  }

  void OnGenerate(Node& parent) override {
    MVUIImgText& label = *MVUIManager::CreateElement<MVUIImgText>(&parent);
    Node& node = label.GetNode();
    // Named before the height is checked, so that a warning shows a path that can be found.
    node.SetName(name + (click ? "_btn" : "_lb"));
    ApplyFontStyle(label, fontStyle);
    MVUIUtils::SetPivot(&node, pivot);
    label.EnableEmoji = enableEmoji;
    label.SetText(text);
    label.SetAnchor(textAnchor);
    XmlUtil::SetOverFlow(label, overflow);
    // Needs the font, text and overflow set above, and must come before SetSizedTransform, which
    // gives the node this size. A height of 0 or less is no fixed height, so it is not raised.
    if (size.y > 0) size.y = AtLeastOneLine(label, size.y);
    node.SetLocalEuler({0, 0, angle});
    SetSizedTransform(node);
    label.SetTakesHits(click);
    if (!click) return;
    area.Apply(node);
    MVUIEvent::Bind(node);
    press.Apply(node);
  }

  void OnDecorate() override {
    XmlBase::OnDecorate();
    MVUILayout& layout = AlignedLayout();
    // A label is fitted to its text by MVUITextAutoSize below, so the automatic size that the base
    // may have turned on in the layout is taken back.
    layout.m_autoWidth = layout.m_autoHeight = false;
    MVUIImgText& label = *rooter->Get<MVUIImgText>();
    // A negative length means no limit: {-1, 30} lets the text run on sideways and keeps the
    // height. For a side that fills its parent, the base has already put the parent's length here.
    if (size.x < 0) label.SetHorizontal(HorizontalOverflow::Overflow);
    if (size.y < 0) label.SetVertical(VerticalOverflow::Overflow);
    // Asks the label rather than the size, because "of" or the font style can have set an overflow
    // too.
    if (label.Horizontal() == HorizontalOverflow::Overflow || label.Vertical() == VerticalOverflow::Overflow) {
      rooter->Add<MVUITextAutoSize>()->Init();
    }
    layout.LayoutView();
    display.Apply(*rooter);
  }

 private:
  // Gives the statuses of a label a component made for texts instead of the general one.
  MVUIStatusTrans* GetStatus() override { return rooter->Add<MVUIStatusText>(); }

  std::string fontStyle, text, overflow;
  Engine::Vector2 pivot;
  Engine::TextAnchor textAnchor{};
  bool click = false, enableEmoji = false;
  float angle = 0;
  PressEffect press;
  ClickArea area;
  DisplayStyle display;
};

class XmlInput final : public XmlBase {
 public:
  void OnParse(Element element) override {
    XmlBase::OnParse(element);
    style = XmlUtil::ReadString(element, "st", "");
    border = XmlUtil::ReadRectOffset(element, "border");
    inputType = XmlUtil::ReadString(element, "input_type", "");
    keyBoardType = XmlUtil::ReadString(element, "type", "");
    validation = XmlUtil::ReadString(element, "valid", "");
    // The attribute "key" chooses the line type, while "type" above is the keyboard.
    lineType = XmlUtil::ParseInputLineType(XmlUtil::ReadString(element, "key", ""), Engine::InputLines::Single);
    overflow = XmlUtil::ReadString(element, "txt_of", "");
    characterLimit = XmlUtil::ReadInt(element, "limit");
    txt = XmlUtil::ReadString(element, "txt", "");
    labelStyle = XmlUtil::ReadString(element, "label_style", "");
    maxLine = XmlUtil::ReadInt(element, "max_line");
    // Used for the label inside the field; the pivot of the field's own node is not changed.
    pivot = XmlUtil::ReadPivot(element, "pivot", {0.5f, 0.5f});
    textAligment = XmlUtil::ReadTextAnchor(element, "txt_am", pivot, Engine::TextAnchor::MiddleCentre);
  }

  void OnGenerate(Node& parent) override {
    // A missing style is no error: an image with a plain input field stands in for it. Both kinds
    // get their name below.
    Node* node = FindStyleInstance(parent, "Input/" + style, "");
    if (!node) {
      node = &MVUIManager::CreateElement<Engine::Image>(&parent)->GetNode();
      node->Add<Engine::InputField>();
    }
    node->SetName(name + "_input");
    SetSizedTransform(*node);
  }

  void OnDecorate() override {
    XmlBase::OnDecorate();
    AlignedLayout().Padding() = border;
    if (auto* field = rooter->Get<Engine::InputField>()) {
      // The rules come before the label, since FitLabel reads the line type set here and may
      // change it.
      SetRules(*field);
      // The cast gives null for a field with no label or another kind of text, and then nothing is
      // fitted.
      if (auto* label = dynamic_cast<MVUIImgText*>(field->Label())) FitLabel(*field, *label);
      // A max_line of 0 or 1 adds no limit.
      if (maxLine > 1) LimitLines(*field);
    }
    Layout().LayoutView();
  }

 private:
  void SetRules(Engine::InputField& field) const {
    using Engine::InputKind, Engine::InputValidation;
    field.SetContent(Engine::InputContent::Custom);
    field.SetLines(lineType);
    // This is a copy that is changed and written back as a whole. Kind and validation are
    // overwritten in each case, but the keyboard keeps its value unless "type" is "n" or "e".
    Engine::InputRules rules = field.CustomRules();
    rules.kind = inputType == "pw"             ? InputKind::Password
                 : inputType == "auto_correct" ? InputKind::Autocorrected
                                               : InputKind::Standard;
    rules.validation = validation == "int"     ? InputValidation::Integer
                       : validation == "float" ? InputValidation::Decimal
                       : validation == "both"  ? InputValidation::Alphanumeric
                                               : InputValidation::None;
    if (keyBoardType == "n") rules.keyboard = Engine::InputKeyboard::NumberPad;
    if (keyBoardType == "e") rules.keyboard = Engine::InputKeyboard::Email;
    field.SetCustomRules(rules);
    // The limit is set before the text, so it is already in force when the text arrives.
    field.SetLimit(characterLimit);
    field.SetText(txt);
  }

  void FitLabel(Engine::InputField& field, MVUIImgText& label) const {
    constexpr float kTopInset = 10;
    Engine::NodeRectangle& rect = Engine::NodeRectangle::Of(label.GetNode());
    // The label gets the field without its border: a field of {300, 60} with 20 taken horizontally
    // and 10 vertically leaves {280, 50}.
    rect.SetSizeDelta({size.x - border.Horizontal(), AtLeastOneLine(label, size.y - border.Vertical())});

    XmlUtil::SetOverFlow(label, overflow);
    const bool wraps = label.Horizontal() == HorizontalOverflow::Wrap;
    // Single is the default line type, so a label that wraps would otherwise sit in a field that
    // has only one line.
    if (wraps && field.Lines() == Engine::InputLines::Single) field.SetLines(Engine::InputLines::SeveralWithLineBreaks);

    // Changing a pivot would move the label, so its position moves along by the same share of its
    // size. In a label 200 wide, going from 0.5 to 1 adds 100. This needs the old pivot and
    // position, so it is worked out before either is written.
    const Engine::Vector2 shift = pivot - rect.Pivot();
    Engine::Vector2 place = rect.AnchoredPosition() + Engine::Vector2{shift.x * rect.Size().x, shift.y * rect.Size().y};
    const bool growsDownward = wraps && label.Vertical() == VerticalOverflow::Overflow;
    // With the pivot on the top edge, new lines extend the label downwards only. In a field 60
    // high the top then stays at 60 / 2 - 10 = 20 above the centre.
    if (growsDownward) place.y = size.y / 2 - kTopInset;
    // A pivot of 0 puts the label at the left edge of the field, -150 for a width of 300, whatever
    // the shift above gave.
    if (pivot.x == 0) place.x = -size.x / 2;
    rect.SetPivot({pivot.x, growsDownward ? 1 : pivot.y});
    rect.SetAnchoredPosition(place);

    label.SetAnchor(textAligment);
    ApplyFontStyle(label, labelStyle);
  }

  void LimitLines(Engine::InputField& field) const {
    // An emoji field has a line limit of its own; other fields get a helper component that holds
    // it.
    if (auto* emojiField = dynamic_cast<EmojiInputField*>(&field)) {
      emojiField->MaxLine = maxLine;
    } else {
      field.GetNode().Add<MVUIInputMaxLine>()->MaxLine = maxLine;
    }
  }

  RectOffset border;
  std::string inputType, keyBoardType, validation, overflow, txt, labelStyle;
  Engine::InputLines lineType{};
  int32_t characterLimit = 0, maxLine = 0;
  Engine::Vector2 pivot;
  Engine::TextAnchor textAligment{};
};

}  // namespace

// Makes the two classes above known as "lbl" and "input".
void AddTextTags(TagTable& tags) {
  tags.Add<XmlLbl, XmlInput>();
}

}  // namespace Xml2UPrefab
