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
// What doesn't fit ends with an ellipsis, three units early, or earlier if there is no room for it.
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

// Shows the first string on the node's text. When that is bound to a text id, the strings fill its places STRING0,
// STRING1 and so on instead. Write SetText({ "Hello" }, root, path).
inline constexpr At<Widgets::SetText> SetText;
// Like SetText, with a single string in place of the list.
inline constexpr At<Widgets::SetTextOneStr> SetTextOneStr;
// Shows the first string on the node's text as it is, also when the text is bound to an id.
inline constexpr At<UiFacade::ShowFirstString> SetUGUIText;
// Shows the string, cut with an ellipsis when it doesn't fit into the text's rectangle.
inline constexpr At<UiFacade::ShowWithEllipsis> SetUGUITextWithEllipsis;
// What the node's text shows, with a tag in place of each emoji, or what stands in its input field. A node with neither
// logs an error.
inline constexpr At<UiFacade::TextOrInput> GetText;
// The font size of the node's text; -1 without one.
int32_t GetTextFont(Engine::Node* root, std::string_view path = {});
// How long the text in the node's input field is, where an emoji counts as two, or else what GetText gives.
inline constexpr At<UiFacade::InputOrTextLength> GetTextLength;
// The underlined words under the last touch, such as a link, or nil. Ask in the handler of a tap on the text.
inline constexpr On<UiFacade::UnderlinedAtTouch> GetUnderLineString;
// Has no effect: a text shows emoji when its `EnableEmoji` is set. Scripts written for the older kit still call it.
inline void SetUseEmoji(bool /*active*/, Engine::Node* /*root*/, std::string_view /*path*/ = {}) {}

// The height that the node's whole text takes at its width, rounded up, in pixels of the screen and not in UI units:
// GetUGUITextPreferredSize gives those. A missing text logs an error.
inline constexpr At<UiFacade::WholeTextHeight, "CalculateLabelHeight: trans is null, path = {path}",
                    "CalculateLabelHeight: text component is null">
    CalculateLabelHeight;
// The width and height that the node's text would like to have; the width is that without wrapped lines.
inline constexpr At<UiFacade::PreferredSize> GetUGUITextPreferredSize;

// Switches the outlines of all texts on and below the node, hidden ones too. It adds none.
inline constexpr At<UiFacade::EnableOutlines> SetUGUITextOutline8Enable;
// Switches the outline of an older kit's text that floats over the scene.
inline constexpr At<UiFacade::SetHudOutline> SetHudTextOutline8Enable;
// Types the node's text from its beginning, by its MVTypewriterEffect.
inline constexpr At<&MVTypewriterEffect::ResetToBeginning> ResetTypeWriterEffect;
// Shows at once all that the node's MVTypewriterEffect was still typing.
inline constexpr At<&MVTypewriterEffect::Finish> FinishTypeWriterEffect;

// Whether texts break their lines at any character, and not only at blanks, as languages need that write none between
// words. Texts that fit themselves into their rectangle then shrink in even steps.
void SetAllTextUseUnitWord(bool useUnitWord);
// The flag that SetAllTextUseUnitWord has given this text, or that SetTextUseUnitWord gave it since.
// Nil logs an error.
bool GetTextUseUnitWord(MVUIImgText* text);
// Only changes what GetTextUseUnitWord answers: the text goes on as it is. Nil logs an error.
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
