/*
 * Writes strings to whatever shows text on a node. An MVDynDoc takes precedence and gets the whole
 * list, while a plain text or label shows only the first string. SetKitText also reports what
 * happened.
 */
#include "ui/widgets/text/SetText.h"

#include "core/settings/ConfigUtil.h"
#include "engine/kit/KitLabel.h"
#include "engine/scene/Node.h"
#include "engine/text/Text.h"
#include "ui/widgets/text/MVDynDoc.h"

namespace Widgets {
namespace {

constexpr int32_t kChineseLanguageId = 6;

// The bold font has no Chinese glyphs, and those that stand in for them are bold only through markup.
bool NeedsBoldMarkup(const Engine::KitLabel& label) {
  const Engine::Font* font = label.TrueTypeFont();
  return font && font->Name() == "Helvetica Bold" &&
         ConfigUtil::GetIntField(ConfigType::LanguageId) == kChineseLanguageId;
}

}  // namespace

void SetText(Engine::Node& node, const std::vector<std::string>& strs) {
  if (auto* doc = node.Get<MVDynDoc>()) return doc->SetLocalText(strs);
  // An empty list clears the text; strs[0] would not exist.
  if (auto* text = node.Get<Engine::Text>()) text->SetText(strs.empty() ? std::string_view() : strs[0]);
}

void SetTextOneStr(Engine::Node& node, const std::string& str) {
  if (auto* doc = node.Get<MVDynDoc>()) return doc->SetLocalTextOneStr(str);
  if (auto* text = node.Get<Engine::Text>()) text->SetText(str);
}

// With an MVDynDoc the result is Shown even for an empty list. NoStrings comes only from a label,
// which is emptied first.
KitTextResult SetKitText(Engine::Node& node, const std::vector<std::string>& strs) {
  if (auto* doc = node.Get<MVDynDoc>()) {
    doc->SetLocalText(strs);
    return KitTextResult::Shown;
  }
  auto* label = node.Get<Engine::KitLabel>();
  if (!label) return KitTextResult::NoLabel;
  if (strs.empty()) {
    label->SetText("");
    return KitTextResult::NoStrings;
  }
  if (NeedsBoldMarkup(*label)) {
    // The tags carry the weight here, so the label's own style goes back to normal. Markup must be
    // on, or the tags would show as letters.
    label->SetStyle(Engine::FontStyle::Normal);
    label->SetText("[b]" + strs[0] + "[/b]");
    label->SetHasMarkup(true);
  } else {
    label->SetText(strs[0]);
  }
  return KitTextResult::Shown;
}

}  // namespace Widgets
