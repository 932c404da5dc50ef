/*
 * Turns the attribute strings of UI description elements into typed values, and applies overflow
 * and click codes to components. The composite readers wrap the string in an Attribute, which
 * strips blanks, return the fallback if nothing is left, then split it and convert each part, with
 * a FormatError that names the element on failure. Alignment, pivot, anchor and input codes go
 * through Decode and a constant table, where an unknown word gives a default instead of an error.
 * The functions are static and keep nothing between calls.
 */
#include "ui/widgets/XmlUtil.h"

#include <algorithm>
#include <cmath>

#include "engine/scene/Node.h"
#include "engine/values/Error.h"
#include "engine/values/Format.h"
#include "engine/values/HtmlColour.h"
#include "engine/values/Numbers.h"
#include "engine/values/Text.h"
#include "ui/widgets/pointer/MVUIButtonScale.h"
#include "ui/widgets/text/MVUIImgText.h"

namespace Xml2UPrefab {
namespace {

using Engine::FormatError;
using Engine::Vector2;
using Align = MVUILayout::Align;

template <class T>
struct Code {
  std::string_view text;
  T value;
};

// The first exact match wins, and case counts. Empty text matches no entry in these tables, so it
// gives the fallback too.
template <class T, size_t Count>
T Decode(const Code<T> (&codes)[Count], std::string_view text, T fallback) {
  const auto code = std::ranges::find(codes, text, &Code<T>::text);
  return code == std::end(codes) ? fallback : code->value;
}

// Both letter orders are listed because Decode compares whole words.
constexpr Code<Align> kAlignCodes[] = {
    {"none", Align::None},     {"ext", Align::Extend},    {"cc", Align::CenterCenter}, {"c", Align::CenterCenter},
    {"cl", Align::CenterLeft}, {"lc", Align::CenterLeft}, {"cr", Align::CenterRight},  {"rc", Align::CenterRight},
    {"tc", Align::TopCenter},  {"ct", Align::TopCenter},  {"bc", Align::BottomCenter}, {"cb", Align::BottomCenter},
    {"tl", Align::TopLeft},    {"lt", Align::TopLeft},    {"tr", Align::TopRight},     {"rt", Align::TopRight},
    {"bl", Align::BottomLeft}, {"lb", Align::BottomLeft}, {"br", Align::BottomRight},  {"rb", Align::BottomRight},
};

// (0, 0) is the bottom left corner and (1, 1) the top right; a single letter means the middle of
// that edge. The centre has no entry: "c" and "cc" reach it through the default in ReadPivot.
constexpr Code<Vector2> kPivotCodes[] = {
    {"tl", {0, 1}},    {"lt", {0, 1}},    {"tc", {0.5f, 1}}, {"ct", {0.5f, 1}}, {"t", {0.5f, 1}},
    {"tr", {1, 1}},    {"rt", {1, 1}},    {"cl", {0, 0.5f}}, {"lc", {0, 0.5f}}, {"l", {0, 0.5f}},
    {"cr", {1, 0.5f}}, {"rc", {1, 0.5f}}, {"r", {1, 0.5f}},  {"bl", {0, 0}},    {"lb", {0, 0}},
    {"bc", {0.5f, 0}}, {"cb", {0.5f, 0}}, {"b", {0.5f, 0}},  {"br", {1, 0}},    {"rb", {1, 0}},
};

std::string WithoutBlanks(std::string_view text) {
  return Engine::Replace(text, " ", "");
}

// The value of one attribute without its blanks, and the numbers in it.
class Attribute {
 public:
  // The key is kept as a pointer and must outlive this object, while the text is an owned copy.
  Attribute(pugi::xml_node node, const char* key)
      : m_node(node), m_key(key), m_text(WithoutBlanks(node.attribute(key).value())) {}

  const std::string& Text() const { return m_text; }
  bool IsEmpty() const { return m_text.empty(); }

  // The parts are views into m_text, so they must not outlive this Attribute. Surplus parts are
  // let through: a vector "1,2,3" reads as 1 and 2.
  std::vector<std::string_view> Parts(size_t needed) const {
    std::vector<std::string_view> parts = Engine::Split(m_text, ",");
    if (parts.size() < needed) Refuse(Engine::Format("needs {0} parts", needed));
    return parts;
  }

  // An empty part takes ifEmpty, which must be finite as well, since the check below covers it
  // too.
  float Float(std::string_view part, float ifEmpty = 0) const {
    const std::optional<float> number = part.empty() ? ifEmpty : Engine::ReadFloat(part);
    if (!number || !std::isfinite(*number)) Refuse("holds something that is not a finite number");
    return *number;
  }

  int32_t Int(std::string_view part, int32_t ifEmpty = 0) const {
    const std::optional<int32_t> number = part.empty() ? ifEmpty : Engine::ReadInt32(part);
    if (!number) Refuse("holds something that is not an integer");
    return *number;
  }

  // One axis of a size. An empty part leaves it as it is.
  void Length(std::string_view part, bool isWidth, float& length, MVUISizeType& type) const {
    if (part.empty()) return;
    // A width of "100p" gives FillParent with 100, "20f" gives ExpandFill with 20, and "f" alone
    // ExpandFill with 0. The "p" is looked for in widths only, so a height of "100p" counts as a
    // constant and is refused as a number.
    const bool fillsParent = isWidth && part.find('p') != part.npos;
    const bool expands = !fillsParent && part.find('f') != part.npos;
    type = fillsParent ? MVUISizeType::FillParent : expands ? MVUISizeType::ExpandFill : MVUISizeType::Constant;
    const std::string number = Engine::Replace(part, fillsParent ? "p" : "f", "");
    // Without this check a bare "p" would pass as a width of 0, because Float accepts an empty
    // part.
    if (fillsParent && number.empty()) throw FormatError(Tag() + ": sz的大小不能直接填p, 需要写上大小");
    length = Float(fillsParent || expands ? number : part);
    // Only an expanding size may be negative, so "-5" throws while "-5f" passes.
    if (length < 0 && !expands) throw FormatError(Tag() + ": sz不能为负：" + m_text);
  }

 private:
  std::string Tag() const { return m_node.name(); }
  [[noreturn]] void Refuse(std::string_view reason) const {
    throw FormatError(Engine::Format("{0}: {1}=\"{2}\" {3}", Tag(), m_key, m_text, reason));
  }

  pugi::xml_node m_node;
  const char* m_key;
  std::string m_text;
};

}  // namespace

const Vector2Bool Vector2Bool::allTrue{true, true}, Vector2Bool::allFalse{false, false};

std::optional<std::string> XmlUtil::ReadString(Element node, Key key) {
  // The test is for the attribute, not its text: key="" gives an empty string, a missing key gives
  // nullopt.
  return HasAttr(node, key) ? std::optional<std::string>(node.attribute(key).value()) : std::nullopt;
}

std::string XmlUtil::ReadString(Element node, Key key, std::string_view fallback) {
  return ReadString(node, key).value_or(std::string(fallback));
}

int32_t XmlUtil::ReadInt(Element node, Key key, int32_t fallback) {
  return Engine::ReadInt32(node.attribute(key).value()).value_or(fallback);
}

float XmlUtil::ReadFloat(Element node, Key key, float fallback) {
  const std::string_view text = node.attribute(key).value();
  // Text that is no number gives the fallback, but a number too large for a float, such as 1e60,
  // passes the test as a double and then throws in Float.
  return Engine::ReadDouble(text) ? Attribute(node, key).Float(text) : fallback;
}

bool XmlUtil::ReadBool(Element node, Key key, bool fallback) {
  if (!HasAttr(node, key)) return fallback;
  const std::string text = Engine::ToLower(node.attribute(key).value());
  // Once the attribute exists the fallback no longer counts: "1" or an empty value is false even
  // if the fallback is true.
  return text == "t" || text == "true";
}

Align XmlUtil::ReadAlign(Element node, Key key) {
  return Decode(kAlignCodes, Attribute(node, key).Text(), Align::Auto);
}

Vector2 XmlUtil::ReadPivot(Element node, Key key, Vector2 fallback) {
  const Attribute attribute(node, key);
  return attribute.IsEmpty() ? fallback : Decode(kPivotCodes, attribute.Text(), {0.5f, 0.5f});
}

XmlUtil::TransSize XmlUtil::ReadTransSize(Element node, Key key) {
  const Attribute attribute(node, key);
  TransSize result;
  // The result still has DEFAULT_TRANS_SIZE and Auto on both axes here. Length changes only the
  // axes that are given, so ",30" leaves the width at Auto and makes the height a constant 30.
  if (attribute.IsEmpty()) return result;
  const auto parts = attribute.Parts(2);
  attribute.Length(parts[0], true, result.size.x, result.widthType);
  attribute.Length(parts[1], false, result.size.y, result.heightType);
  return result;
}

XmlUtil::Margin XmlUtil::ReadMargin(Element node, Key key, Vector2 fallback) {
  const Attribute attribute(node, key);
  if (attribute.IsEmpty()) return {fallback, {}};
  const auto parts = attribute.Parts(2);
  const auto number = [&](std::string_view part, float ifEmpty) {
    // Drops one trailing percent sign before reading. "10%,5" gives the margin (10, 5) with
    // byPercent (true, false): the number stays 10 and is not divided by 100. A lone "%" takes the
    // fallback's number but is still marked as a percentage.
    return attribute.Float(part.substr(0, part.size() - part.ends_with('%')), ifEmpty);
  };
  return {{number(parts[0], fallback.x), number(parts[1], fallback.y)},
          {parts[0].ends_with('%'), parts[1].ends_with('%')}};
}

Engine::Colour XmlUtil::ReadColor(Element node, Key key, const Engine::Colour& fallback) {
  std::string text = Attribute(node, key).Text();
  if (text.empty()) return fallback;
  // Supplies the sign that the colour reader is given in every case, so "ff0000" and "#ff0000"
  // read alike.
  if (!text.starts_with('#')) text.insert(0, "#");
  if (const std::optional<Engine::Colour> colour = Engine::ReadHtmlColour(text)) return *colour;
  throw FormatError("颜色格式错误:" + std::string(node.name()) + ", value=" + text);
}

Vector2 XmlUtil::ReadVector2(Element node, Key key, Vector2 fallback) {
  const Attribute attribute(node, key);
  if (attribute.IsEmpty()) return fallback;
  const auto parts = attribute.Parts(2);
  return {attribute.Float(parts[0], fallback.x), attribute.Float(parts[1], fallback.y)};
}

Engine::IntVector2 XmlUtil::ReadVector2Int(Element node, Key key, Engine::IntVector2 fallback) {
  const Attribute attribute(node, key);
  if (attribute.IsEmpty()) return fallback;
  const auto parts = attribute.Parts(2);
  return {attribute.Int(parts[0], fallback.x), attribute.Int(parts[1], fallback.y)};
}

RectOffset XmlUtil::ReadRectOffset(Element node, Key key, const RectOffset& fallback) {
  const Attribute attribute(node, key);
  if (attribute.IsEmpty()) return fallback;
  const auto parts = attribute.Parts(4);
  RectOffset offset;
  // An empty part is 0 here, not the fallback's value: "5,,5," gives top 5, left 0, bottom 5,
  // right 0.
  offset.top = attribute.Int(parts[0]);
  offset.left = attribute.Int(parts[1]);
  offset.bottom = attribute.Int(parts[2]);
  offset.right = attribute.Int(parts[3]);
  return offset;
}

std::optional<std::vector<int32_t>> XmlUtil::ReadIntList(Element node, Key key) {
  const Attribute attribute(node, key);
  if (attribute.IsEmpty()) return std::nullopt;
  const std::string& text = attribute.Text();
  std::vector<int32_t> numbers;
  // One colon anywhere makes the colon the separator, so "1,2:3" splits into "1,2" and "3" and the
  // first part throws. An empty part counts as 0: "10,,20" gives 10, 0, 20.
  for (const std::string_view part : Engine::Split(text, text.find(':') != text.npos ? ":" : ",")) {
    numbers.push_back(attribute.Int(part));
  }
  return numbers;
}

Engine::TextAnchor XmlUtil::ReadTextAnchor(std::string_view horizontal, Vector2 pivot, Engine::TextAnchor fallback) {
  constexpr Code<int32_t> kColumns[] = {{"l", 0}, {"c", 1}, {"r", 2}};
  const int32_t column = Decode(kColumns, WithoutBlanks(horizontal), -1);
  // A pivot at the top edge or above gives row 0, at the bottom edge or below row 2, and anything
  // between row 1. The cast relies on TextAnchor running row by row from the upper left: "r" with
  // a pivot y of 0.5 is 1 * 3 + 2 = 5.
  const int32_t row = pivot.y >= 1 ? 0 : pivot.y <= 0 ? 2 : 1;
  return column < 0 ? fallback : static_cast<Engine::TextAnchor>(row * 3 + column);
}

Engine::TextAnchor XmlUtil::ReadTextAnchor(Element node, Key key, Vector2 pivot, Engine::TextAnchor fallback) {
  // A missing attribute means left; the fallback serves only a code that is present but unknown.
  return ReadTextAnchor(ReadString(node, key, "l"), pivot, fallback);
}

Engine::InputLines XmlUtil::ParseInputLineType(std::string_view code, Engine::InputLines fallback) {
  using enum Engine::InputLines;
  constexpr Code<Engine::InputLines> kCodes[] = {{"d", Single}, {"s", SeveralWithSubmit}, {"n", SeveralWithLineBreaks}};
  return Decode(kCodes, code, fallback);
}

bool XmlUtil::ParseOverFlow(std::string_view code, OverFlow& overflow) {
  // These four codes keep the font size. "cc" wraps and truncates, "rh" wraps and may overflow
  // downwards, "rf" may overflow both ways, and "ce" is "cc" with an ellipsis.
  const bool hasFixedFontSize = code == "cc" || code == "rh" || code == "rf" || code == "ce";
  overflow.horizontal = code == "rf" ? Engine::HorizontalOverflow::Overflow : Engine::HorizontalOverflow::Wrap;
  overflow.vertical =
      code == "rf" || code == "rh" ? Engine::VerticalOverflow::Overflow : Engine::VerticalOverflow::Truncate;
  overflow.bestFit = !hasFixedFontSize;
  if (code == "ce") overflow.ellipsis = true;
  return hasFixedFontSize || code == "sc";
}

void XmlUtil::SetOverFlow(MVUIImgText& text, std::string_view code) {
  // A fresh OverFlow has the ellipsis off, so any code but "ce" clears it on the text. The result
  // of the parse is dropped, and an unknown code is applied as best fit.
  OverFlow overflow;
  ParseOverFlow(code, overflow);
  text.SetHorizontal(overflow.horizontal);
  text.SetVertical(overflow.vertical);
  text.SetHasBestFit(overflow.bestFit);
  text.Ellipsis = overflow.ellipsis;
  text.MarkGeometry();
}

MVUIButtonScale* XmlUtil::SetClickEffect(Engine::Node& rect, std::string_view code, float scale,
                                         const Engine::Colour& colour, Engine::Graphic* target) {
  // An existing component is reused. An unknown code switches both effects off, and the values of
  // an effect that is off stay as they were.
  auto* effect = rect.GetOrAdd<MVUIButtonScale>();
  const bool hasBoth = code == "cs" || code == "sc";
  effect->enableScale = hasBoth || code == "s";
  effect->enableGrey = hasBoth || code == "c";
  if (effect->enableScale) effect->tweenScaleRate = {scale, scale, scale};
  if (effect->enableGrey) effect->pressedColor = colour;
  if (target) {
    effect->target = target;
    // The colour is taken at the time of this call, so the target should be showing its normal
    // colour by then. Without a target the component keeps the one it had.
    effect->rawColor = target->GetColour();
  }
  return effect;
}

}  // namespace Xml2UPrefab
