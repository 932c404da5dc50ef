/*
 * Moves UI between materials with and without the depth test. Both SwitchUIZTest functions make
 * sure of the three base materials, then walk the subtree. Graphics and kit textures take a base
 * material or null, labels take a twin made for their font, and other kit widgets go through
 * GetZTestSwitchMat. Base materials, font twins and pairs live in the facade's State(), so later
 * calls find them again.
 */
#include "ui/facade/scene/DepthTest.h"

#include "assets/resources/ResMgr.h"
#include "engine/canvas/Graphic.h"
#include "engine/device/Log.h"
#include "engine/kit/KitLabel.h"
#include "engine/kit/KitPicture.h"
#include "ui/root/paths/Subtree.h"

using Engine::Material;
using Engine::Node;
using Engine::Ref;
using UiRoot::DepthTestMaterials;

namespace {

constexpr const char* kDepthTestProperty = "_UIShaderZTest";  // 0 is off
constexpr const char* kTwinSuffix = "_CloseZTest";

// Whether all three are there.
bool LoadCloseZTestMat(DepthTestMaterials& materials) {
  // The callback writes through a reference into `materials`, which has to outlive the load. An
  // asset of another type leaves the place null, so the next call loads again.
  const auto load = [](std::string_view path, Ref<Material>& place) {
    ResMgr::LoadObject(path, [&place](Engine::Asset* asset) { place = dynamic_cast<Material*>(asset); });
  };
  const auto areThere = [&] {
    return materials.Font_CloseZTest && materials.Texture_CloseZTest && materials.UGUI_CloseZTest;
  };
  if (areThere()) return true;
  load("Materials/Font_CloseZTest", materials.Font_CloseZTest);
  load("Materials/Texture_CloseZTest", materials.Texture_CloseZTest);
  load("Materials/UGUI_CLoseZTest", materials.UGUI_CloseZTest);
  // Asked a second time because the answer depends on which callbacks have already run. If one is
  // still to come, this call gives false and a later one can succeed.
  return areThere();
}

void SwitchGraphics(const Node& node, const DepthTestMaterials& materials, bool isOn) {
  UiRoot::ForEach<Engine::Graphic>(node, UiRoot::Scope::All, [&](Engine::Graphic& graphic) {
    graphic.SetMaterial(isOn ? nullptr : materials.UGUI_CloseZTest.Get());
  });
}

// All labels of one font share a material.
void SwitchLabelOff(Engine::KitLabel& label, DepthTestMaterials& materials, const Node& start) {
  // A label without a font is reported under the name of the node where the walk began, and keeps
  // its material.
  const Engine::Font* font = label.TrueTypeFont();
  if (!font) return Engine::Log::Error("节点上有字体丢失:" + start.Name());
  // The lookup creates an empty entry for a new font name. The first label of that font fills it
  // and supplies the texture; later ones reuse the twin.
  Ref<Material>& twin = materials.FontZTestMatDic[font->Name()];
  if (!twin) {
    twin = materials.Font_CloseZTest->Copy();
    twin->SetName(font->Name() + kTwinSuffix);
    twin->SetMainTexture(label.GetTexture());
  }
  label.SetMaterial(twin);
}

void SwitchWidget(Engine::KitWidget& widget, DepthTestMaterials& materials, bool isOn, const Node& start) {
  if (auto* label = dynamic_cast<Engine::KitLabel*>(&widget)) {
    isOn ? label->SetMaterial(nullptr) : SwitchLabelOff(*label, materials, start);
  } else if (dynamic_cast<Engine::KitTexture*>(&widget)) {
    // Labels and textures are sorted out before this point, so the property test below is left for
    // the other widgets. They need it because GetZTestSwitchMat reads that property.
    widget.SetMaterial(isOn ? nullptr : materials.Texture_CloseZTest.Get());
  } else if (Material* old = widget.DrawnMaterial(); old && old->HasProperty(kDepthTestProperty)) {
    Material* wanted = MVUI::GetZTestSwitchMat(old, isOn);
    if (wanted != old) widget.SetMaterial(wanted);
  }
}

}  // namespace

void MVUINew::SwitchUIZTest(Node* node, bool, bool isOn) {
  // The load stands on the left of the "or", so it is also started when switching on. Switching on
  // goes ahead without the materials, since graphics then just get null.
  const bool canSwitch = LoadCloseZTestMat(State().depthTest) || isOn;
  if (canSwitch && GetTrans(node)) SwitchGraphics(*node, State().depthTest, isOn);
}

void MVUI::SwitchUIZTest(Node* node, bool, bool isOn) {
  DepthTestMaterials& materials = State().depthTest;
  const bool canSwitch = LoadCloseZTestMat(materials) || isOn;
  if (!Require(node, "SwitchUIZTest trans null") || !canSwitch) return;
  UiRoot::ForEach<Engine::KitWidget>(*node, UiRoot::Scope::All,
                                     [&](Engine::KitWidget& widget) { SwitchWidget(widget, materials, isOn, *node); });
  SwitchGraphics(*node, materials, isOn);
}

Material* MVUI::GetZTestSwitchMat(Material* origin, bool isOn) {
  // Returns early when the state already fits: a value of 0 with `isOn` false gives the origin
  // back, while a value of 1 with `isOn` false goes on to find or make a twin.
  if (!origin || (origin->GetFloat(kDepthTestProperty) != 0) == isOn) return origin;
  std::vector<DepthTestMaterials::Pair>& pairs = State().depthTest.ZTestMatPairs;
  // Pairs that have lost either side go first, so the search below cannot return null.
  std::erase_if(pairs, [](const auto& pair) { return !pair.source || !pair.copy; });
  for (const auto& [source, copy] : pairs) {
    // Either side of a pair may come in: on leads to the source, off to the copy.
    if (source == origin || copy == origin) return isOn ? source : copy;
  }
  // The test is off here and no pair knows the material, so there is no source to go back to.
  if (isOn) return origin;
  Material* twin = origin->Copy();
  twin->SetFloat(kDepthTestProperty, 0);
  twin->SetName(twin->Name() + kTwinSuffix);
  pairs.push_back({origin, twin});
  return twin;
}
