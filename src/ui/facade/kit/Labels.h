/*
 * Offers the label operations in two layers. The UiFacade functions do the work on a label or node
 * in hand, and the MVUI entries below bind them, or methods of the kit's own components, to a
 * lookup by root and path. The texts in an entry are its error messages: the first is for a
 * missing node, the second, where there is one, for a missing component. A change to a UiFacade
 * signature therefore also changes how the bound MVUI entry is called.
 */
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/kit/KitLabel.h"
#include "engine/kit/KitTypewriter.h"
#include "engine/motion/Tweens.h"
#include "ui/root/paths/Rows.h"

// The labels of the older kit. Positions and lengths count 16-bit units.
namespace UiFacade {

// Takes a node and not a label, because the text may come from an input instead.
int32_t KitInputOrLabelLength(Engine::Node& node);
std::string UnderlinedAtLastHit(Engine::KitLabel& label);
std::optional<std::string> ProcessedTextOf(Engine::KitLabel& label);
// Processes the label's text as part of measuring, so this is not a mere read.
int32_t ProcessedHeight(Engine::KitLabel& label);

void SetLabelShadow(Engine::KitLabel& label, bool hasShadow);
void SetLabelSpacing(Engine::KitLabel& label, int32_t x, int32_t y);
void SetLabelBold(Engine::KitLabel& label, bool isBold);  // an italic one stays italic
// Of the subtree, hidden nodes too. Switching them off removes shadows as well.
void SetLabelOutlines(Engine::Node& node, bool enable);
// The label jumps to `from` at once, before the tween moves it on to `to`.
Engine::TweenHandle TweenEffectColour(Engine::KitLabel& label, Engine::Colour from, Engine::Colour to, float duration);

}  // namespace UiFacade

namespace MVUI {

// Fills the placeholders of the node's MVDynDoc; without one its label shows the first string.
void SetText(const std::vector<std::string>& strings, Engine::Node* root, std::string_view path = {});
inline constexpr At<&Engine::KitLabel::Text, "Text trans null", "Text lbl null"> GetText;
// Has no message for a missing label, since a node without an input or a label simply has length
// 0.
inline constexpr At<UiFacade::KitInputOrLabelLength, "Text trans null"> GetTextLength;
inline constexpr At<UiFacade::ProcessedTextOf, "GetUILabelProcessedText Get trans null",
                    "GetUILabelProcessedText label null">
    GetUILabelProcessedText;
// The point is the last world position of the kit's event camera and not an argument, so the
// answer can change with the next hit. GetClickCharacterIndex takes its point from the caller
// instead.
inline constexpr On<UiFacade::UnderlinedAtLastHit, "Text trans null", "GetUnderLineString label null">
    GetUnderLineString;
// Both give -1 without a label.
int32_t GetTextFont(Engine::Node* root, std::string_view path = {});
int32_t GetClickCharacterIndex(Engine::Vector2 localPoint, Engine::Node* root, std::string_view path = {});

inline constexpr At<UiFacade::ProcessedHeight, "CalculateLabelHeight trans null", "CalculateLabelHeight label null">
    CalculateLabelHeight;
inline constexpr At<&Engine::KitLabel::PrintedSize, "GetLabelPrintedSize trans null"> GetLabelPrintedSize;

inline constexpr At<UiFacade::SetLabelShadow, "SetTextShadow trans null,path:{path}", "Text lbl null"> SetTextShadow;
inline constexpr At<UiFacade::SetLabelSpacing, "Text trans null", "Text lbl null"> SetTextSpace;
inline constexpr At<UiFacade::SetLabelBold, "SetTextBold trans null", "SetTextBold label null"> SetTextBold;
// Bound to a function that takes a node, so it reaches the labels of the whole subtree, while
// SetTextShadow changes a single label.
inline constexpr At<UiFacade::SetLabelOutlines> SetUILabelOutline8;
inline constexpr MVUINew::At<&Engine::KitLabel::SetUsesEmoji> SetUseEmoji;  // reports nothing
inline constexpr At<UiFacade::TweenEffectColour, "TweenLabelEffectColor trans null", "TweenLabelEffectColor label null">
    TweenLabelEffectColor;

// The typewriter entries call the component's own methods, with no UiFacade function between.
inline constexpr At<&Engine::KitTypewriter::Reset, "ResetTypeWriterEffect trans null"> ResetTypeWriterEffect;
inline constexpr At<&Engine::KitTypewriter::Finish, "FinishTypeWriterEffect trans null"> FinishTypeWriterEffect;
inline constexpr From<&Engine::KitTypewriter::SetCharactersPerSecond, "SetTypeWriterEffectCharPerSecond trans null">
    SetTypeWriterEffectCharPerSecond;

}  // namespace MVUI
