/*
 * Reads groups of attributes that several tags share, and applies them to the nodes built from
 * those tags. A tag reads a group while it is parsed, keeps it as plain values and applies it once
 * its node exists.
 */
#include "ui/legacy/xml/Attributes.h"

#include "base/runtime/GameMistakes.h"
#include "ui/root/paths/Styles.h"
#include "ui/widgets/layout/MVUIUtils.h"

namespace Xml2UPrefab {

// The caller picks the default option: a div passes "", an item "c" and a button "cs".
PressEffect PressEffect::Read(pugi::xml_node element, std::string_view defaultOption) {
  return {XmlUtil::ReadString(element, "option", defaultOption), XmlUtil::ReadFloat(element, "btn_scale", 0.85f),
          XmlUtil::ReadColor(element, "clk_color", XmlUtil::defaultClkColor)};
}

void PressEffect::Apply(Engine::Node& node, Engine::Graphic* target) const {
  XmlUtil::SetClickEffect(node, clickEffect, btnScale, clickColor, target);
}

ClickArea ClickArea::Read(pugi::xml_node element) {
  return {XmlUtil::ReadVector2(element, "clk_size"), XmlUtil::ReadVector2(element, "clk_center")};
}

void ClickArea::Apply(Engine::Node& node) const {
  MVUIUtils::SetClickArea(&node, clickSize, clickCenter);
}

ExtendEnds ExtendEnds::Read(pugi::xml_node element) {
  return {XmlUtil::ReadString(element, "ext_src", ""), XmlUtil::ReadString(element, "ext_dst", "")};
}

void ExtendEnds::Apply(const XmlBase& tag, MVUILayout& layout) const {
  // The alignment must already be in the layout when this runs, or the ends are ignored.
  if (layout.m_align != MVUILayout::Align::Extend) return;
  layout.m_autoWidth = layout.m_autoHeight = false;
  // A name that isn't found is logged and leaves the end as it was; it doesn't fall back to the
  // parent's side.
  const auto link = [&](Engine::Ref<Engine::Node>& end, const std::string& key, const std::string& childName,
                        const XmlBase* fallback) {
    if (const XmlBase* other = childName.empty() ? fallback : tag.Find(childName)) {
      end = other->rooter;
    } else if (!childName.empty()) {
      LogMistake("can not find " + key + "='" + childName + "'");
    }
  };
  link(layout.m_extendSrc, "ext_src", extSrc, tag.xmlParent ? tag.xmlParent->xmlChildren.back().get() : nullptr);
  link(layout.m_extendDst, "ext_dst", extDst, tag.xmlParent);
}

DisplayStyle DisplayStyle::Read(pugi::xml_node element) {
  return {XmlUtil::ReadString(element, "display", "normal")};
}

void DisplayStyle::Apply(Engine::Node& node) const {
  UiRoot::StyleGraphics(node, displayStyle);
}

bool WantsOwnCanvas(pugi::xml_node element) {
  // Any text in "float_window" counts, even "0" or "false".
  return XmlUtil::ReadBool(element, "single_panel") || !XmlUtil::ReadString(element, "float_window", "").empty();
}

std::string ReadNonEmpty(pugi::xml_node element, const char* key, std::string_view fallback) {
  // Reading with "" as the default makes an absent attribute and an empty one look alike.
  std::string text = XmlUtil::ReadString(element, key, "");
  return text.empty() ? std::string(fallback) : text;
}

}  // namespace Xml2UPrefab
