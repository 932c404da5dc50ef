/*
 * Adds text ids and font properties to the statuses of a label. ParseRecord reads a record,
 * replaces its look when a style is named, and compares it with the default record to find out
 * which masks to set. Apply later writes just the masked properties to the label and its effects.
 * Both walk the same table, kFontProperties, so what is compared and what is written can't drift
 * apart. Text ids don't come from the description but through SetTextId, which works out their
 * mask anew each time.
 */
#include "ui/widgets/status/MVUIStatusText.h"

#include <algorithm>

#include "engine/canvas/Shadow.h"
#include "engine/text/Text.h"
#include "engine/values/Text.h"
#include "ui/root/windows/MVUIManager.h"
#include "ui/widgets/XmlUtil.h"
#include "ui/widgets/text/MVDynDoc.h"
#include "ui/widgets/text/MVUIFontStyleMgr.h"
#include "ui/widgets/text/MVUIGradient.h"
#include "ui/widgets/text/TextEffects.h"

using Engine::Text;

namespace {

using TextStatus = MVUIStatusDataText;

// Enables the effect, which is added when missing, and returns it; or disables one that is there and returns null.
template <class Effect>
Effect* SwitchEffect(Engine::Node& node, bool isOn) {
  // Switching off only looks for an effect, so a label that never had one doesn't get one just to
  // disable it.
  Effect* effect = isOn ? &Widgets::FindOrAddEffect<Effect>(node) : Widgets::FindEffect<Effect>(node);
  if (effect) effect->SetEnabled(isOn);
  return isOn ? effect : nullptr;
}

// A font property of a label: a status that differs in it from the default one sets its mask.
struct FontProperty {
  // The three parts work together: ParseRecord sets `mask` when `differs` is true for some status,
  // and Apply calls `apply` in every seen status once the mask is set, the default one included.
  // That is how a label gets its old look back.
  bool MVUIStatusText::*mask;
  bool (*differs)(const TextStatus& a, const TextStatus& b);
  void (*apply)(Text& label, const TextStatus& status);
};

template <auto Member>
bool DiffersIn(const TextStatus& a, const TextStatus& b) {
  return a.*Member != b.*Member;
}

// Settings count only while the effect is on in `a`, the status being read. Two records with the
// shadow off are equal whatever their shadow colours; on against off differs by the flag alone.
template <auto Flag, auto... Settings>
bool DiffersInEffect(const TextStatus& a, const TextStatus& b) {
  return DiffersIn<Flag>(a, b) || (a.*Flag && (DiffersIn<Settings>(a, b) || ...));
}

template <auto Setter, auto Member>
void ApplyValue(Text& label, const TextStatus& status) {
  (label.*Setter)(status.*Member);
}

// Compares names first, so that a switch between statuses with the same font loads nothing.
void ApplyFont(Text& label, const TextStatus& status) {
  if (label.GetFont()->Name() != status.fontName) label.SetFont(MVUIManager::LoadFont(status.fontName));
}

void ApplyGradient(Text& label, const TextStatus& status) {
  if (auto* effect = SwitchEffect<MVUIGradient>(label.GetNode(), status.gradient)) {
    effect->SetColorArray(status.gradientColor);
  }
}

// Shadow and outline differ only in the effect class and the members, so one template makes both
// rows. The lambda captures nothing, which lets it become the plain function pointer that
// FontProperty holds.
template <class Effect, auto Flag, auto Offset, auto Colour>
constexpr FontProperty ShadowProperty(bool MVUIStatusText::*mask) {
  return {mask, DiffersInEffect<Flag, Offset, Colour>, [](Text& label, const TextStatus& status) {
            Effect* effect = SwitchEffect<Effect>(label.GetNode(), status.*Flag);
            if (!effect) return;
            effect->SetDistance(status.*Offset);
            effect->SetEffectColour(status.*Colour);
          }};
}

// A new font property needs a mask in the class and a row here, and a line in WithFontStyle if
// styles can set it.
constexpr FontProperty kFontProperties[] = {
    {&MVUIStatusText::maskFont, DiffersIn<&TextStatus::fontName>, ApplyFont},
    {&MVUIStatusText::maskFontSize, DiffersIn<&TextStatus::fontSize>,
     ApplyValue<&Text::SetFontSize, &TextStatus::fontSize>},
    {&MVUIStatusText::maskColor, DiffersIn<&TextStatus::color>, ApplyValue<&Text::SetColour, &TextStatus::color>},
    {&MVUIStatusText::maskFontStyle, DiffersIn<&TextStatus::fontStyle>,
     ApplyValue<&Text::SetStyle, &TextStatus::fontStyle>},
    {&MVUIStatusText::maskGradient, DiffersInEffect<&TextStatus::gradient, &TextStatus::gradientColor>, ApplyGradient},
    ShadowProperty<Engine::Shadow, &TextStatus::shadow, &TextStatus::shadowOffset, &TextStatus::shadowColor>(
        &MVUIStatusText::maskShadow),
    ShadowProperty<Engine::Outline, &TextStatus::outline, &TextStatus::outlineOffset, &TextStatus::outlineColor>(
        &MVUIStatusText::maskOutline),
};

// The record with the look of the style; an unknown style gives the default look.
TextStatus WithFontStyle(const TextStatus& status, std::string_view styleName) {
  // Starts from a fresh record and takes over only visibility, size and the literal text. A look
  // inherited from the default status is dropped, not mixed with the style: an outline of the
  // default is gone if the style has none.
  TextStatus styled;
  static_cast<MVUIStatusData&>(styled) = status;
  styled.text = status.text;
  const auto style = MVUIFontStyleMgr::GetFontInfo(styleName);
  if (!style) return styled;
  styled.fontName = style->fontName;
  styled.fontSize = style->fontSize;
  styled.color = style->fontColor;
  styled.fontStyle = style->fontStyle;
  styled.gradient = style->gradient;
  if (style->gradient) styled.gradientColor = {style->gradientFromColor, style->gradientToColor};
  styled.shadow = style->shadow;
  // The record counts y upwards, so the sign is turned: a style offset of (1, 2) becomes (1, -2),
  // a shadow to the right of the text and below it.
  styled.shadowOffset = {style->shadowOffset.x, -style->shadowOffset.y};
  styled.shadowColor = style->shadowColor;
  styled.outline = style->outline;
  styled.outlineOffset = style->outlineOffset;
  styled.outlineColor = style->outlineColor;
  return styled;
}

}  // namespace

void MVUIStatusText::ParseRecord(MVUIStatusData& status, pugi::xml_node node, const MVUIStatusData* defaultStatus) {
  using Xml2UPrefab::XmlUtil;
  MVUIStatusTrans::ParseRecord(status, node, defaultStatus);
  // The cast holds because Record and GetNewStatus are overridden to use m_textStatuses alone.
  auto& record = static_cast<TextStatus&>(status);
  record.text = XmlUtil::ReadString(node, "txt", record.text);
  // Read after "txt", since WithFontStyle carries the text over into the new record.
  if (const std::optional<std::string> style = XmlUtil::ReadString(node, "st")) record = WithFontStyle(record, *style);
  // The default element is what the others are compared with, so it sets no masks itself.
  if (!defaultStatus) return;
  maskText |= XmlUtil::HasAttr(node, "txt") && record.IsSeen();
  for (const FontProperty& property : kFontProperties) {
    this->*property.mask |= property.differs(record, static_cast<const TextStatus&>(*defaultStatus));
  }
}

void MVUIStatusText::Apply(const MVUIStatusData& status) {
  MVUIStatusTrans::Apply(status);
  if (!status.IsSeen()) return;
  const auto& record = static_cast<const TextStatus&>(status);
  // Looks the text up again only when the id really changes.
  if (MVDynDoc* doc = maskTextId ? GetNode().Get<MVDynDoc>() : nullptr; doc && doc->m_id != record.textId) {
    doc->m_id = record.textId;
    doc->LookUp();
  }
  Text* label = GetNode().Get<Text>();
  for (const FontProperty& property : kFontProperties) {
    if (this->*property.mask && m_missing.Check(label, *this, "Text")) property.apply(*label, record);
  }
}

void MVUIStatusText::SetTextId(std::string_view statusKey, int32_t id) {
  TextStatus* record = Record(RecordIndexOf(statusKey));
  if (!record) return;
  record->textId = id;
  // A switch has to write ids only if a seen status has another one. With two seen statuses at id
  // 0, setting "_" to 7 turns the mask on; setting "!" to 7 as well turns it off again.
  maskTextId =
      std::ranges::any_of(m_textStatuses, [&](const auto& other) { return other.IsSeen() && other.textId != id; });
}

std::vector<std::string> MVUIStatusText::NamesIfSeen(int32_t record) {
  std::vector<std::string> names;
  // Also covers index -1, which RecordIndexOf gives for an unknown name.
  if (!Record(record) || !Record(record)->IsSeen()) return names;
  for (const std::string& name : m_keyList) {
    if (RecordIndexOf(name) == record) names.push_back(name);
  }
  return names;
}

void MVUIStatusText::GetStatusNameList4DocId(std::vector<std::string>& names) {
  for (int32_t record = 0; record < std::ssize(m_textStatuses); ++record) {
    const std::vector<std::string> shared = NamesIfSeen(record);
    // A record named "!,locked" adds "!" and "!,locked"; one named only "_" adds "_" twice. The
    // caller's list is extended, not cleared.
    if (!shared.empty()) names.insert(names.end(), {shared.front(), Engine::Join(shared, ",")});
  }
}

std::optional<std::string> MVUIStatusText::GetCurStatusMainName() {
  // If "!" and "locked" share a record, the result is "!" for both.
  const std::vector<std::string> shared = NamesIfSeen(RecordIndexOf(CurStatus()));
  return shared.empty() ? std::nullopt : std::optional(shared.front());
}
