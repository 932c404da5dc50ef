#pragma once

#include <optional>
#include <pugixml.hpp>
#include <string>
#include <string_view>
#include <vector>

#include "engine/text/InputRules.h"
#include "engine/text/TextSettings.h"
#include "engine/values/IntVector2.h"
#include "ui/widgets/layout/MVUILayout.h"

namespace Engine {
class Graphic;
}
class MVUIButtonScale;
class MVUIImgText;

namespace Xml2UPrefab {

// Where the size along one axis comes from.
enum class MVUISizeType : int32_t {
  Constant,    // "100"
  Auto,        // nothing given: the content or the style
  FillParent,  // "100p", for the width only
  ExpandFill,  // "f" or "20f"
};

struct Vector2Bool {
  bool x = false, y = false;

  bool operator==(const Vector2Bool&) const = default;
  static const Vector2Bool allTrue, allFalse;
};

// Reads the attributes of UI descriptions, for the generator, the font styles and the statuses. A missing element or
// attribute gives the default. So does a plain number that can't be read; a size, margin, vector, list or colour that
// can't be read throws FormatError, as does any number that isn't finite. Blanks in those and in codes don't count.
class XmlUtil {
 public:
  using Element = pugi::xml_node;
  using Key = const char*;

  static constexpr Engine::Colour defaultClkColor{0.58f, 0.58f, 0.58f, 1};
  static constexpr Engine::Vector2 DEFAULT_TRANS_SIZE{-0.0001f, -0.0001f};
  static constexpr Engine::Vector2 emptyScrollSoftness{-1, -1}, defaultScrollSoftness{10, 10};

  struct TransSize {
    Engine::Vector2 size = DEFAULT_TRANS_SIZE;
    MVUISizeType widthType = MVUISizeType::Auto, heightType = MVUISizeType::Auto;
  };
  struct Margin {
    Engine::Vector2 margin;
    Vector2Bool byPercent;
  };
  // The defaults are those of a text without a code.
  struct OverFlow {
    Engine::HorizontalOverflow horizontal = Engine::HorizontalOverflow::Wrap;
    Engine::VerticalOverflow vertical = Engine::VerticalOverflow::Truncate;
    bool bestFit = true, ellipsis = false;
  };

  static bool HasAttr(Element node, Key key) { return !node.attribute(key).empty(); }
  static std::optional<std::string> ReadString(Element node, Key key);  // tells an absent text from an empty one
  static std::string ReadString(Element node, Key key, std::string_view fallback);
  static int32_t ReadInt(Element node, Key key, int32_t fallback = 0);
  static float ReadFloat(Element node, Key key, float fallback = 0);
  static bool ReadBool(Element node, Key key, bool fallback = false);  // "t" or "true", in any case

  static MVUILayout::Align ReadAlign(Element node, Key key);  // "tl", "cc", "ext", "none"; all else is Auto
  static Engine::Vector2 ReadPivot(Element node, Key key, Engine::Vector2 fallback);  // an unknown code is the centre
  static TransSize ReadTransSize(Element node, Key key);                              // "100p,30f"
  static Margin ReadMargin(Element node, Key key, Engine::Vector2 fallback = {});     // "10%,5"
  static Engine::Colour ReadColor(Element node, Key key, const Engine::Colour& fallback);  // with or without "#"
  // "3,4"; an empty part keeps the default's.
  static Engine::Vector2 ReadVector2(Element node, Key key, Engine::Vector2 fallback = {});
  static Engine::IntVector2 ReadVector2Int(Element node, Key key, Engine::IntVector2 fallback = {});
  static RectOffset ReadRectOffset(Element node, Key key, const RectOffset& fallback = {});  // top, left, bottom, right
  static std::optional<std::vector<int32_t>> ReadIntList(Element node, Key key);             // "4:8" or "10,,20"

  // The column comes from the code, "l", "c" or "r", and the row from the pivot.
  static Engine::TextAnchor ReadTextAnchor(std::string_view horizontal, Engine::Vector2 pivot,
                                           Engine::TextAnchor fallback);
  static Engine::TextAnchor ReadTextAnchor(Element node, Key key, Engine::Vector2 pivot, Engine::TextAnchor fallback);
  static Engine::InputLines ParseInputLineType(std::string_view code, Engine::InputLines fallback);
  // False for an unknown code, which counts as "sc". Only "ce" touches the ellipsis.
  static bool ParseOverFlow(std::string_view code, OverFlow& overflow);
  static void SetOverFlow(MVUIImgText& text, std::string_view code);
  // "c" recolours the pressed node, "s" scales it, "cs" does both.
  static MVUIButtonScale* SetClickEffect(Engine::Node& rect, std::string_view code, float scale,
                                         const Engine::Colour& colour, Engine::Graphic* target = nullptr);
};

}  // namespace Xml2UPrefab
