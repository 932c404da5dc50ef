/*
 * Writes, tweens and switches the values that shaders read, on renderers and on canvas images.
 * Work on renderers mostly ends in SetValue or TweenValue, which either rewrite the renderer's
 * property block or write to the material that MaterialIn picks. The UiFacade functions choose
 * which renderers of a subtree take part and pass each one on. The MVUI functions near the end
 * first check the node and report what is lacking, then do the same work. The templates are
 * defined here and not in the header, so other files depend on the explicit instantiations below.
 */
#include "ui/facade/scene/MaterialValues.h"

#include "core/json/JSONObject.h"
#include "engine/device/Log.h"
#include "engine/kit/KitPicture.h"
#include "engine/values/Numbers.h"
#include "ui/root/paths/Styles.h"

using Engine::Colour;
using Engine::Material;
using Engine::Node;
using Engine::PropertyKey;
using Engine::PropertyValues;
using Engine::Renderer;
using Engine::TweenHandle;
using UiRoot::ForEach;
using UiRoot::Scope;

namespace UiFacade {
namespace {

// The type of the value alone picks the setter, so callers must pass exactly the type that the
// shader property has. Materials are accepted as well as blocks, which lets one set of overloads
// serve each store.
void WriteProperty(PropertyValues& values, PropertyKey key, float value) {
  values.SetFloat(key, value);
}
void WriteProperty(PropertyValues& values, PropertyKey key, int32_t value) {
  values.SetInt(key, value);
}
void WriteProperty(PropertyValues& values, PropertyKey key, Engine::Vector4 value) {
  values.SetVector(key, value);
}
void WriteProperty(PropertyValues& values, PropertyKey key, Colour value) {
  values.SetColour(key, value);
}

// Meant for float and Colour only: any type but float takes the colour branch.
template <class T>
T ReadProperty(const PropertyValues& values, PropertyKey key) {
  if constexpr (std::is_same_v<T, float>) {
    return values.GetFloat(key);
  } else {
    return values.GetColour(key);
  }
}

// Asking for Own may create the renderer's copy, so call this only when something will be written.
// Block isn't told apart from Shared here; callers deal with it beforehand.
Material* MaterialIn(Renderer& renderer, Store store) {
  return store == Store::Own ? renderer.OwnMaterial() : renderer.SharedMaterial();
}

// A colour that the block lacks is the material's; a float that it lacks is 0.
template <class T>
T ValueSeenThroughBlock(const Renderer& renderer, PropertyKey key) {
  // With neither a block value nor a material the block is read after all, so the material is
  // never dereferenced when it is null.
  const bool fallsBack = std::is_same_v<T, Colour> && !renderer.Block().IsSet(key) && renderer.SharedMaterial();
  return ReadProperty<T>(fallsBack ? *renderer.SharedMaterial() : renderer.Block(), key);
}

// Asks the shared material, so that the question alone doesn't give the renderer a copy of its
// own.
bool MaterialKnows(const Renderer& renderer, PropertyKey key) {
  return renderer.SharedMaterial() && renderer.SharedMaterial()->HasProperty(key);
}

// A bracket anywhere in the material's name counts as the mark of a copy. Such a material is
// written to in place, so repeated calls don't pile up copies.
template <class T>
void SetOnImageCopies(const Node& node, PropertyKey key, T value) {
  ForEach<Engine::Image>(node, Scope::All, [&](Engine::Image& image) {
    // Copies have a suffix in brackets.
    if (image.GetMaterial()->Name().find('(') == std::string::npos) image.SetMaterial(image.GetMaterial()->Copy());
    // The material is fetched again because the line before may have replaced it.
    WriteProperty(*image.GetMaterial(), key, value);
  });
}

// Numbers stay double until they are written: a whole number such as 16777217 would lose its last
// digit as a float.
struct ShaderValue {
  std::string key;
  double number;
};

std::vector<ShaderValue> ReadShaderValues(const JSONObject& description, std::string_view list) {
  std::vector<ShaderValue> values;
  // A description that isn't a table gives a value that is no array, and the loop then ends before
  // it asks for a count.
  const JSONObject elements = description.IsTable() ? description.GetField(list) : JSONObject(nullptr);
  for (int32_t index = 0; elements.IsArray() && index < elements.list_count(); ++index) {
    const JSONObject element = elements.GetListAt(index);
    // A bad element is logged and left out, while the good ones around it still count.
    if (element.IsTable() && element.GetField("key").IsString() && element.GetField("value").IsNumber()) {
      values.push_back({element.GetField("key").str(), element.GetField("value").n()});
    } else {
      Engine::Log::Error("SetShaderValues: " + element.print() + " needs a key and a value.");
    }
  }
  return values;
}

}  // namespace

template <class T>
void SetValue(Renderer& renderer, Store store, PropertyKey key, T value) {
  if (store == Store::Block) {
    // The block is taken whole, changed under one key and set again. Setting a fresh block instead
    // would drop the values stored under other keys.
    PropertyValues block = renderer.Block();
    WriteProperty(block, key, value);
    renderer.SetBlock(block);
  } else if (Material* material = MaterialIn(renderer, store)) {
    WriteProperty(*material, key, value);
  }
}
// A further value type needs a line here as well as a WriteProperty overload, or its users in
// other files won't link.
template void SetValue(Renderer&, Store, PropertyKey, float);
template void SetValue(Renderer&, Store, PropertyKey, int32_t);
template void SetValue(Renderer&, Store, PropertyKey, Engine::Vector4);
template void SetValue(Renderer&, Store, PropertyKey, Colour);

template <class T>
TweenHandle TweenValue(Renderer& renderer, Store store, PropertyKey key, T end, float duration) {
  // A block belongs to its renderer, so the tween runs on the renderer, and each step goes through
  // SetValue to keep the other values of the block. This way needs no material.
  if (store == Store::Block) {
    const Channel<Renderer, T> block = {
        [key](Renderer& target) { return ValueSeenThroughBlock<T>(target, key); },
        [key](Renderer& target, T value) { SetValue(target, Store::Block, key, value); }};
    return TweenOne(renderer, block, end, duration);
  }
  const Channel<Material, T> property = {[key](Material& target) { return ReadProperty<T>(target, key); },
                                         [key](Material& target, T value) { WriteProperty(target, key, value); }};
  // For Own the copy is made now, when the tween is created, and not at its first step. Without a
  // material the result is null.
  Material* material = MaterialIn(renderer, store);
  return material ? TweenOne(*material, property, end, duration) : nullptr;
}
template TweenHandle TweenValue(Renderer&, Store, PropertyKey, float, float);
template TweenHandle TweenValue(Renderer&, Store, PropertyKey, Colour, float);

void SetIntAsBlockFloat(Renderer& renderer, std::string_view property, int32_t value) {
  // The cast chooses SetFloat: 3 is stored as 3.0. Without it the value would go to SetInt.
  SetValue(renderer, Store::Block, property, static_cast<float>(value));
}

template <Store Where>
void SetAllFloats(Node& node, std::string_view property, float value) {
  // The name is turned into a key once, not again for each renderer.
  const PropertyKey key = property;
  ForEach<Renderer>(node, Scope::Active, [&](Renderer& renderer) { SetValue(renderer, Where, key, value); });
}
template void SetAllFloats<Store::Block>(Node&, std::string_view, float);
template void SetAllFloats<Store::Own>(Node&, std::string_view, float);

template <Store Where>
void SetAllColours(Node& node, std::string_view property, std::string_view colour) {
  // The colour text is read once, before any renderer is visited, and captured by value.
  const auto paint = [key = PropertyKey(property), value = UiRoot::ReadColour(colour)](Renderer& renderer) {
    SetValue(renderer, Where, key, value);
  };
  // An active node paints the active renderers of its subtree. A hidden one paints only its own,
  // so its children keep their colours.
  ForEach<Renderer>(node, node.IsActiveInHierarchy() ? Scope::Active : Scope::Own, paint);
}
// The Own form isn't listed, since its use in MVUI::SetMaterialColor below instantiates it.
template void SetAllColours<Store::Block>(Node&, std::string_view, std::string_view);

template <Store Where>
void SwitchKeyword(Node& node, std::string_view keyword, bool enable) {
  const std::string name(keyword);
  ForEach<Renderer>(node, Scope::Active, [&](Renderer& renderer) {
    // `Where` has to be Own or Shared. For Block, MaterialIn would return the shared material and
    // the switch would reach all its users.
    Material* material = MaterialIn(renderer, Where);
    if (material) enable ? material->EnableKeyword(name) : material->DisableKeyword(name);
  });
}
template void SwitchKeyword<Store::Own>(Node&, std::string_view, bool);
template void SwitchKeyword<Store::Shared>(Node&, std::string_view, bool);

void SetKnownBlockFloats(Node& node, std::string_view property, float value) {
  const PropertyKey key = property;
  ForEach<Renderer>(node, Scope::Active, [&](Renderer& renderer) {
    if (MaterialKnows(renderer, key)) SetValue(renderer, Store::Block, key, value);
  });
}

template <Store Where>
TweenHandle TweenFloat(Renderer& renderer, std::string_view property, float end, float duration) {
  // Null doesn't mean failure: with the duration 0 the value has been set and there is no tween to
  // return.
  if (duration != 0) return TweenValue(renderer, Where, property, end, duration);
  SetValue(renderer, Where, property, end);
  return nullptr;
}
template TweenHandle TweenFloat<Store::Block>(Renderer&, std::string_view, float, float);
template TweenHandle TweenFloat<Store::Own>(Renderer&, std::string_view, float, float);

TweenList TweenOwnFloats(Node& node, std::string_view property, float end, float duration) {
  TweenList tweens;
  ForEach<Renderer>(node, Scope::Active, [&](Renderer& renderer) {
    // Null handles are left out, so the list can be shorter than the number of renderers, and it
    // is empty with the duration 0.
    if (TweenHandle tween = TweenFloat<Store::Own>(renderer, property, end, duration)) tweens.push_back(tween);
  });
  return tweens;
}

TweenList TweenKnownBlockFloats(Node& node, std::string_view property, float end, float duration) {
  const PropertyKey key = property;
  TweenList tweens;
  ForEach<Renderer>(node, Scope::Active, [&](Renderer& renderer) {
    // This check also keeps out renderers without a material, which a tween on the block would
    // accept.
    if (!MaterialKnows(renderer, key)) return;
    if (duration == 0) return SetValue(renderer, Store::Shared, key, end);
    tweens.push_back(TweenValue(renderer, Store::Block, key, end, duration));
  });
  return tweens;
}

TweenHandle FadeOwnMaterial(Renderer& renderer, float alpha, float duration) {
  // AlphaOf makes a float channel out of the colour channel, so the tween has a single number to
  // move.
  const Channel<Material, Colour> mainColour = {&Material::MainColour, &Material::SetMainColour};
  Material* material = renderer.OwnMaterial();
  return material ? TweenOne(*material, AlphaOf(mainColour), alpha, duration) : nullptr;
}

template <Store Where>
void FadeTints(Node& node, float alpha, float duration) {
  const PropertyKey tint = "_TintColor";
  ForEach<Renderer>(node, Scope::Active, [&](Renderer& renderer) {
    // Needed before the colour is read, because the Own form dereferences the shared material.
    if (!renderer.SharedMaterial()) return;
    // The end is the present tint with another alpha: (0.2, 0.4, 0.6, 1) faded to 0 ends at (0.2,
    // 0.4, 0.6, 0). The Block form reads it just as the tween reads its start, so red, green and
    // blue stay put.
    Colour end = Where == Store::Block ? ValueSeenThroughBlock<Colour>(renderer, tint)
                                       : renderer.SharedMaterial()->GetColour(tint);
    end.a = alpha;
    // The handle is dropped, so callers can't stop or await the fade.
    TweenValue(renderer, Where, tint, end, duration);
  });
}
template void FadeTints<Store::Block>(Node&, float, float);
template void FadeTints<Store::Own>(Node&, float, float);

// The colour comes before the property, unlike in the other functions. Both are string views, so
// the compiler won't notice a swap.
TweenHandle TweenSharedColour(Engine::MeshRenderer& renderer, std::string_view colour, std::string_view property,
                              float duration) {
  return TweenValue(renderer, Store::Shared, property, UiRoot::ReadColour(colour), duration);
}

TweenHandle BlendSkins(Node& node, std::string_view property, Colour start, Colour end, float duration, Engine::Ease) {
  // Only the setter is filled in; the start is passed along and needn't be read from the
  // materials.
  Channel<Renderer, Colour> own;
  own.set = [key = PropertyKey(property)](Renderer& renderer, Colour value) {
    SetValue(renderer, Store::Own, key, value);
  };
  const auto skins = Gather<Engine::SkinnedMeshRenderer>(node, Scope::Active);
  // All skins jump to `start` before the tween is made, whatever colour they had. Both steps use
  // the same gathered list.
  SetAll(skins, own, start);
  return TweenTogether(skins, own, start, end, duration);
}

void SetFloatOfImage(Engine::Image& image, std::string_view property, float value) {
  image.GetMaterial()->SetFloat(property, value);
}

void SetFloatOfImageCopies(Node& node, std::string_view property, float value) {
  SetOnImageCopies(node, property, value);
}

void SetColourOfImageCopies(Node& node, std::string_view property, std::string_view colour) {
  SetOnImageCopies(node, property, UiRoot::ReadColour(colour));
}

void ApplyShaderValues(Node& node, std::string_view json, bool withChildren) {
  const JSONObject description(json);
  const std::vector<ShaderValue> floats = ReadShaderValues(description, "floatValues");
  const std::vector<ShaderValue> integers = ReadShaderValues(description, "intValues");
  // Leaves before OwnMaterial is called, so a description without usable values copies no
  // material.
  if (floats.empty() && integers.empty()) return;
  // With children, hidden renderers are included too, unlike in the functions that use
  // Scope::Active.
  ForEach<Renderer>(node, withChildren ? Scope::All : Scope::Own, [&](Renderer& renderer) {
    Material* material = renderer.OwnMaterial();
    if (!material) return;
    for (const auto& [key, number] : floats) {
      if (key == "renderQueue") {
        // The number is an offset: a queue of 3000 and a value of 10 give 3010, and applying the
        // same description again adds 10 more. In "intValues" this key has no special meaning.
        material->SetRenderQueue(material->RenderQueue() + Engine::ToInteger(number));
      } else {
        material->SetFloat(key, static_cast<float>(number));
      }
    }
    for (const auto& [key, number] : integers) material->SetInt(key, Engine::ToInteger(number));
  });
}

}  // namespace UiFacade

namespace {

// The first active one of the subtree, if it has a material; else null after a report.
Renderer* RequireMaterialRenderer(Node* node, const std::string& operation) {
  if (!MVUI::Require(node, operation + " trans null")) return nullptr;
  auto* renderer = node->GetBelow<Renderer>();
  // Only the first renderer is tried. If it has no material, later ones aren't searched.
  if (renderer && renderer->SharedMaterial()) return renderer;
  // One message serves both cases, no renderer and a renderer without a material.
  MVUI::ReportError(operation + " renderer null");
  return nullptr;
}

// False without the node. Each renderer without a material is reported, and passed over by the work.
bool CheckMaterialsBelow(Node* node, const std::string& operation) {
  if (!MVUI::Require(node, operation + " trans null")) return false;
  ForEach<Renderer>(*node, Scope::Active, [&](const Renderer& renderer) {
    if (!renderer.SharedMaterial()) MVUI::ReportError(operation + " material null");
  });
  // True even after reports: of three renderers, one without a material, that one is reported and
  // the other two are still changed.
  return true;
}

}  // namespace

TweenHandle MVUINew::TweenSkinMaterialPropertyBlockColor(Node* node, std::string_view property, Colour start,
                                                         Colour end, float duration, Engine::Ease ease) {
  // Without a skinned mesh the caller gets null, not a tween over an empty list. The node is
  // tested first because the second test dereferences it.
  if (!GetTrans(node) || !node->GetBelow<Engine::SkinnedMeshRenderer>()) return nullptr;
  return UiFacade::BlendSkins(*node, property, start, end, duration, ease);
}

// Stores a real integer in the own material, whereas the MVUINew function of this name stores a
// float in the block. SetValue is found through its Store argument, which belongs to UiFacade.
void MVUI::SetMaterialInt(Node* node, std::string_view property, int32_t value) {
  if (Renderer* renderer = RequireMaterialRenderer(node, "SetMaterialInt"))
    SetValue(*renderer, Store::Own, property, value);
}

void MVUI::SetMaterialFloat(Node* node, std::string_view property, float value) {
  Renderer* renderer = RequireMaterialRenderer(node, "SetMaterialFloat");
  if (renderer) SetValue(*renderer, Store::Own, property, value);
}

void MVUI::SetMaterialVector4(Node* node, std::string_view property, Engine::Vector4 value) {
  Renderer* renderer = RequireMaterialRenderer(node, "SetMaterialVector4");
  if (renderer) SetValue(*renderer, Store::Own, property, value);
}

void MVUI::SetMaterialColor(Node* node, std::string_view property, std::string_view colour) {
  // The check looks at active renderers only, so a hidden node's own renderer can be painted, or
  // passed over for lack of a material, without a report.
  if (CheckMaterialsBelow(node, "SetMaterialColor")) UiFacade::SetAllColours<Store::Own>(*node, property, colour);
}

void MVUI::EnableMaterialProperty(Node* node, std::string_view keyword, bool enable) {
  if (CheckMaterialsBelow(node, "EnableMaterialProperty")) UiFacade::SwitchKeyword<Store::Own>(*node, keyword, enable);
}

void MVUI::EnableMaterialPropertyOrigin(Node* node, std::string_view keyword, bool enable) {
  if (!CheckMaterialsBelow(node, "EnableMaterialPropertyOrigin")) return;
  UiFacade::SwitchKeyword<Store::Shared>(*node, keyword, enable);
}

TweenHandle MVUI::TweenMaterialFade(Node* node, float alpha, float duration) {
  Renderer* renderer = RequireMaterialRenderer(node, "TweenMaterialFade");
  return renderer ? UiFacade::FadeOwnMaterial(*renderer, alpha, duration) : nullptr;
}

void MVUI::SetTextureMaterialFloat(Node* node, std::string_view property, float value) {
  if (!Require(node, "SetTextureMaterialFloat trans null")) return;
  auto* picture = node->GetBelow<Engine::KitPicture>();
  // Reported alike when there is no picture and when the picture has no material; nothing is
  // written in either case.
  if (!picture || !picture->GetMaterial()) return ReportError("SetTextureMaterialFloat renderer null");
  picture->GetMaterial()->SetFloat(property, value);
}
