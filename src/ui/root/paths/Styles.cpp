/*
 * Applies a style text to images, texts and the older kit's widgets, singly or over a subtree.
 * Each call splits the text into a style name and an optional colour, then sets the colour.
 * Graphics other than texts also get or lose a grey material, which is loaded at first use and
 * shared.
 */
#include "ui/root/paths/Styles.h"

#include "engine/content/Resources.h"
#include "engine/kit/KitLabel.h"
#include "engine/render/Material.h"
#include "engine/scene/FreshState.h"
#include "engine/text/Text.h"
#include "engine/values/HtmlColour.h"
#include "engine/values/Text.h"
#include "ui/root/paths/Subtree.h"

using Engine::Material;

namespace {

constexpr std::string_view kDark = "#555555FF", kWhite = "#FFFFFFFF", kBlack = "#000000FF", kTextGrey = "#b7b7b7FF";

struct StyleMaterials {
  Engine::Ref<Material> Graphics_Grey;
};

Material* LoadGreyStyleMaterial() {
  Engine::Ref<Material>& grey = Engine::FreshState<StyleMaterials>().Graphics_Grey;
  // While the reference is empty, each call tries the load again.
  if (!grey) grey = Engine::Resources::Load<Material>("Materials/UGUI_Grey");
  return grey;
}

// A style text, taken apart.
class DisplayStyle {
 public:
  explicit DisplayStyle(std::string_view text) : m_parts(Engine::Split(text, ":")) {}
  bool Is(std::string_view name) const { return m_parts[0] == name; }

  // With the style's own colour, else with the usual one if there is one. More than two parts give no colour.
  template <class Target>
  void Paint(Target& target, std::string_view usual = {}) const {
    // "dark:#333333" has two parts and paints #333333; plain "dark" has one and paints the usual
    // colour. A colour that can't be read paints transparent black.
    if (m_parts.size() == 2) target.SetColour(UiRoot::ReadColour(m_parts[1]));
    if (m_parts.size() == 1 && !usual.empty()) target.SetColour(UiRoot::ReadColour(usual));
  }

 private:
  std::vector<std::string_view> m_parts;
};

}  // namespace

Engine::Colour UiRoot::ReadColour(std::string_view text) {
  return Engine::ReadHtmlColour(text).value_or(Engine::Colour::Clear);
}

void UiRoot::StyleGraphic(Engine::Graphic& graphic, std::string_view text) {
  const DisplayStyle style(text);
  if (style.Is("dark")) return style.Paint(graphic, kDark);
  if (!style.Is("gray") && !style.Is("default")) return;
  if (dynamic_cast<Engine::Text*>(&graphic)) return style.Paint(graphic, kTextGrey);

  Material* grey = LoadGreyStyleMaterial();
  if (style.Is("gray")) {
    // Without a colour in the style this paints nothing: the image keeps its colour and the
    // material does the greying.
    style.Paint(graphic);
    graphic.SetMaterial(grey);
  } else {
    style.Paint(graphic, kWhite);
    // Takes off the grey material alone, known by its name, so an image with another material
    // keeps it.
    if (grey && graphic.GetMaterial()->DisplayName() == grey->DisplayName()) graphic.SetMaterial(nullptr);
  }
}

void UiRoot::StyleGraphics(Engine::Node& node, std::string_view style) {
  ForEach<Engine::Graphic>(node, Scope::All, [&](auto& graphic) { StyleGraphic(graphic, style); });
}

void UiRoot::StyleWidget(Engine::KitWidget& widget, std::string_view text) {
  const DisplayStyle style(text);
  const bool isLabel = widget.GetNode().Get<Engine::KitLabel>();
  if (style.Is("dark")) style.Paint(widget, kDark);
  if (style.Is("gray")) style.Paint(widget, isLabel ? kTextGrey : kBlack);
  if (style.Is("default")) style.Paint(widget, isLabel ? kTextGrey : kWhite);
}

void UiRoot::StyleWidgets(Engine::Node& node, std::string_view style) {
  if (auto* widget = node.Get<Engine::KitWidget>()) StyleWidget(*widget, style);
  // Goes over the child list itself and not a copy, so styling must not add or remove nodes.
  for (Engine::Node* child : node.Children()) StyleWidgets(*child, style);
}
