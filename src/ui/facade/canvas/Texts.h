#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/kit/KitHudText.h"
#include "ui/root/paths/Rows.h"
#include "ui/widgets/text/MVTypewriterEffect.h"
#include "ui/widgets/text/MVUIImgText.h"
#include "ui/widgets/text/SetText.h"

// Writing, reading and measuring canvas texts. Lengths count 16-bit units.
namespace UiFacade {

void ShowFirstString(Engine::Text& text, const std::vector<std::string>& strings);  // ignores an MVDynDoc
// What doesn't fit ends with an ellipsis, three units early, so that there is room for it in any font.
void ShowWithEllipsis(Engine::Text& text, std::string_view value);
std::string TextOrInput(Engine::Node& node);
int32_t InputOrTextLength(Engine::Node& node);
std::optional<std::string> UnderlinedAtTouch(MVUIImgText& text);

// The height that `units` would take in the text's rectangle, in the pixels of its canvas.
float MeasureHeight(const Engine::Text& text, std::u16string_view units);
int32_t WholeTextHeight(Engine::Text& text);  // of its own string, rounded up
Engine::Vector2 PreferredSize(Engine::Text& text);

void EnableOutlines(Engine::Node& node, bool enable);  // of the subtree, hidden nodes too
void SetHudOutline(Engine::KitHudText& text, bool enable);

}  // namespace UiFacade

namespace MVUINew {

inline constexpr At<Widgets::SetText> SetText;
inline constexpr At<Widgets::SetTextOneStr> SetTextOneStr;
inline constexpr At<UiFacade::ShowFirstString> SetUGUIText;
inline constexpr At<UiFacade::ShowWithEllipsis> SetUGUITextWithEllipsis;
inline constexpr At<UiFacade::TextOrInput> GetText;
int32_t GetTextFont(Engine::Node* root, std::string_view path = {});  // the font size; -1 without a text
inline constexpr At<UiFacade::InputOrTextLength> GetTextLength;
inline constexpr On<UiFacade::UnderlinedAtTouch> GetUnderLineString;
// Has no effect: a rich text decides that for itself. Scripts written for the older kit still call it.
inline void SetUseEmoji(bool /*active*/, Engine::Node* /*root*/, std::string_view /*path*/ = {}) {}

inline constexpr At<UiFacade::WholeTextHeight, "CalculateLabelHeight: trans is null, path = {path}",
                    "CalculateLabelHeight: text component is null">
    CalculateLabelHeight;
inline constexpr At<UiFacade::PreferredSize> GetUGUITextPreferredSize;

inline constexpr At<UiFacade::EnableOutlines> SetUGUITextOutline8Enable;
inline constexpr At<UiFacade::SetHudOutline> SetHudTextOutline8Enable;
inline constexpr At<&MVTypewriterEffect::ResetToBeginning> ResetTypeWriterEffect;
inline constexpr At<&MVTypewriterEffect::Finish> FinishTypeWriterEffect;

void SetAllTextUseUnitWord(bool useUnitWord);  // of the texts that are created from now on
bool GetTextUseUnitWord(MVUIImgText* text);
void SetTextUseUnitWord(MVUIImgText* text, bool useUnitWord);

}  // namespace MVUINew

namespace MVUI {

void SetUGUIText(const std::vector<std::string>& strings, Engine::Node* root, std::string_view path = {});
inline constexpr At<UiFacade::ShowWithEllipsis> SetUGUITextWithEllipsis;
inline constexpr At<UiFacade::PreferredSize> GetUGUITextPreferredSize;
inline constexpr At<UiFacade::EnableOutlines> SetUGUITextOutline8Enable;
inline constexpr At<UiFacade::SetHudOutline> SetHudTextOutline8Enable;

// The node that is to show the strings. When it is missing, the report has the path and the strings.
Engine::Node* LocateForText(const std::vector<std::string>& strings, Engine::Node* root, std::string_view path);

}  // namespace MVUI
