#pragma once

#include <string>

#include "ui/legacy/xml/XmlBase.h"

// Groups of attributes that several tags share.
namespace Xml2UPrefab {

// "option", "btn_scale" and "clk_color".
struct PressEffect {
  static PressEffect Read(pugi::xml_node element, std::string_view defaultOption);
  void Apply(Engine::Node& node, Engine::Graphic* target = nullptr) const;

  std::string clickEffect;
  float btnScale = 0;
  Engine::Colour clickColor;
};

// "clk_size" and "clk_center".
struct ClickArea {
  static ClickArea Read(pugi::xml_node element);
  void Apply(Engine::Node& node) const;

  Engine::Vector2 clickSize, clickCenter;
};

// "ext_src" and "ext_dst", which name children of the element itself. Without them it covers its parent's last child
// and extends to its parent.
struct ExtendEnds {
  static ExtendEnds Read(pugi::xml_node element);
  void Apply(const XmlBase& tag, MVUILayout& layout) const;  // nothing unless the alignment is "ext"

  std::string extSrc, extDst;
};

// "display".
struct DisplayStyle {
  static DisplayStyle Read(pugi::xml_node element);
  void Apply(Engine::Node& node) const;

  std::string displayStyle;
};

// "single_panel" or "float_window".
bool WantsOwnCanvas(pugi::xml_node element);

// The attribute's text, unless it is absent or empty.
std::string ReadNonEmpty(pugi::xml_node element, const char* key, std::string_view fallback);

}  // namespace Xml2UPrefab
