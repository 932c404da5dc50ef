#pragma once

#include <cstdint>
#include <string_view>

#include "engine/canvas/Image.h"
#include "engine/render/MeshRenderer.h"
#include "ui/facade/tweens/Channels.h"
#include "ui/root/paths/Rows.h"

// Setting and tweening the values that shaders read. Each operation is a choice of renderers (the first active one of a
// subtree, or all of them) and of a store. Colours are HTML colours. A tween of the duration 0 sets the float at once
// and is not made.

namespace UiFacade {

enum class Store {
  Block,   // the renderer's property block: this renderer alone, and nothing is copied
  Own,     // its own material, which is copied from the shared one at the first use
  Shared,  // its shared material, and with it every other user of that
};

// For float, int32_t, Vector4 and Colour. Without the material that the store needs nothing happens.
template <class T>
void SetValue(Engine::Renderer& renderer, Store store, Engine::PropertyKey key, T value);
// For float and Colour.
template <class T>
Engine::TweenHandle TweenValue(Engine::Renderer& renderer, Store store, Engine::PropertyKey key, T end, float duration);

template <Store Where, class T>
void SetProperty(Engine::Renderer& renderer, std::string_view property, T value) {
  SetValue(renderer, Where, property, value);
}
void SetIntAsBlockFloat(Engine::Renderer& renderer, std::string_view property, int32_t value);
template <Store Where>
void SetAllFloats(Engine::Node& node, std::string_view property, float value);
// The node's own renderer counts even when it is hidden.
template <Store Where>
void SetAllColours(Engine::Node& node, std::string_view property, std::string_view colour);
template <Store Where>
void SwitchKeyword(Engine::Node& node, std::string_view keyword, bool enable);
// Only in the blocks of renderers whose material has the property.
void SetKnownBlockFloats(Engine::Node& node, std::string_view property, float value);

template <Store Where>
Engine::TweenHandle TweenFloat(Engine::Renderer& renderer, std::string_view property, float end, float duration);
TweenList TweenOwnFloats(Engine::Node& node, std::string_view property, float end, float duration);
// Like SetKnownBlockFloats, but with the duration 0 it writes to the shared materials.
TweenList TweenKnownBlockFloats(Engine::Node& node, std::string_view property, float end, float duration);
Engine::TweenHandle FadeOwnMaterial(Engine::Renderer& renderer, float alpha, float duration);
template <Store Where>
void FadeTints(Engine::Node& node, float alpha, float duration);  // the alpha of "_TintColor"
Engine::TweenHandle TweenSharedColour(Engine::MeshRenderer& renderer, std::string_view colour,
                                      std::string_view property, float duration);
// On the own materials of skinned meshes, always with the default ease.
Engine::TweenHandle BlendSkins(Engine::Node& node, std::string_view property, Engine::Colour start, Engine::Colour end,
                               float duration, Engine::Ease ease);

void SetFloatOfImage(Engine::Image& image, std::string_view property, float value);  // for all users of its material
// Each image of the subtree, hidden ones too, first gets a copy of its material, unless that is a copy already.
void SetFloatOfImageCopies(Engine::Node& node, std::string_view property, float value);
void SetColourOfImageCopies(Engine::Node& node, std::string_view property, std::string_view colour);

// {"floatValues": [{"key": "_Cut", "value": 0.5}], "intValues": [...]} on own materials. The float "renderQueue" is
// added to the render queue.
void ApplyShaderValues(Engine::Node& node, std::string_view json, bool withChildren);

}  // namespace UiFacade

namespace MVUINew {

using UiFacade::Store;

// Sets a whole number that the shader reads, for the first active thing on or below the node that is drawn in the
// scene. Others with its material stay as they are.
inline constexpr OnFirst<UiFacade::SetIntAsBlockFloat> SetMaterialInt;
// Sets a number that the shader reads, for the first active thing on or below the node that is drawn in the scene.
// Others with its material stay as they are.
inline constexpr OnFirst<UiFacade::SetProperty<Store::Own, float>> SetMaterialFloat;
// Sets four numbers that the shader reads, for the first active thing on or below the node that is drawn in the scene.
// Others with its material stay as they are.
inline constexpr OnFirst<UiFacade::SetProperty<Store::Own, Engine::Vector4>> SetMaterialVector4;
// Sets a number that the shaders read, for all active things on and below the node that are drawn in the scene.
inline constexpr On<UiFacade::SetAllFloats<Store::Block>> SetAllMaterialFloat;
// Sets an HTML colour that the shaders read, for all active things on and below the node that are drawn in the scene.
inline constexpr On<UiFacade::SetAllColours<Store::Block>> SetMaterialColor;
// Like SetAllMaterialFloat, but passes over those whose material doesn't know the property.
inline constexpr On<UiFacade::SetKnownBlockFloats> SetMaterialPropertyBlockFloat;
// Switches a variant of the shaders, by its keyword, for all active things on and below the node that are drawn in the
// scene.
inline constexpr On<UiFacade::SwitchKeyword<Store::Own>> EnableMaterialProperty;
// The same as EnableMaterialProperty.
inline constexpr On<UiFacade::SwitchKeyword<Store::Own>> SetAllMaterialvariant;
// Like EnableMaterialProperty, but in the shared materials, and so for everything in the game that uses them.
inline constexpr On<UiFacade::SwitchKeyword<Store::Shared>> EnableMaterialPropertyOrigin;

// Moves a number that the shader reads to `end` within `duration` seconds, for the first active thing on or below the
// node that is drawn in the scene. It begins at what this function, SetAllMaterialFloat or
// SetMaterialPropertyBlockFloat has set before, else at 0, whatever the material says. With the duration 0 it is set at
// once, and nil returned.
inline constexpr OnFirst<UiFacade::TweenFloat<Store::Block>> TweenMaterialFloat;
// Moves a number that the shaders read from each material's own value to `end` within `duration` seconds, for all
// active things on and below the node that are drawn in the scene. Returns a tween for each; with the duration 0 it
// sets them at once and returns none.
inline constexpr On<UiFacade::TweenOwnFloats> TweenAllMaterialFloat;
// Like TweenAllMaterialFloat, but begins where TweenMaterialFloat does, and passes over those whose material doesn't
// know the property. With the duration 0 it changes everything in the game that uses their materials.
inline constexpr On<UiFacade::TweenKnownBlockFloats> TweenAllMaterialPropertyFloat;
// Fades the first active thing on or below the node that is drawn in the scene to `alpha` (0 to 1), by its material's
// colour.
inline constexpr OnFirst<UiFacade::FadeOwnMaterial> TweenMaterialFade;
// Fades the active effects on and below the node to `alpha` (0 to 1), by the colour "_TintColor" of their materials.
inline constexpr At<UiFacade::FadeTints<Store::Block>> DOParticleFade;
// Blends a colour that the shader of the node's mesh reads into an HTML colour, for everything in the game that uses
// its material.
inline constexpr On<UiFacade::TweenSharedColour> MatrerialDOColor;
// Blends a colour that the shaders read from `start` to `end`, for the active animated models on and below the node.
// `ease` has no effect. Nil without such a model.
Engine::TweenHandle TweenSkinMaterialPropertyBlockColor(Engine::Node* node, std::string_view property,
                                                        Engine::Colour start, Engine::Colour end, float duration,
                                                        Engine::Ease ease = {});

// Sets a number that the shader reads, for the first active image on or below the node and all others with its
// material.
inline constexpr OnFirst<UiFacade::SetFloatOfImage> SetTextureMaterialFloat;
// Sets a number that the shaders read, for all images on and below the node, hidden ones too, and no others.
inline constexpr On<UiFacade::SetFloatOfImageCopies> SetImageMaterialFloat;
// Sets an HTML colour that the shaders read, for all images on and below the node, hidden ones too, and no others.
inline constexpr On<UiFacade::SetColourOfImageCopies> SetImageMaterialColor;

}  // namespace MVUINew

namespace MVUI {

using UiFacade::Store;

// All on own materials, but for EnableMaterialPropertyOrigin. A renderer without a material is reported.
void SetMaterialInt(Engine::Node* node, std::string_view property, int32_t value);
void SetMaterialFloat(Engine::Node* node, std::string_view property, float value);
void SetMaterialVector4(Engine::Node* node, std::string_view property, Engine::Vector4 value);
void SetMaterialColor(Engine::Node* node, std::string_view property, std::string_view colour);
void EnableMaterialProperty(Engine::Node* node, std::string_view keyword, bool enable);
void EnableMaterialPropertyOrigin(Engine::Node* node, std::string_view keyword, bool enable);
Engine::TweenHandle TweenMaterialFade(Engine::Node* node, float alpha, float duration);

inline constexpr On<UiFacade::SetAllFloats<Store::Own>, "SetAllMaterialFloat trans null"> SetAllMaterialFloat;
inline constexpr On<UiFacade::SetKnownBlockFloats, "SetMaterialPropertyBlockFloat trans null">
    SetMaterialPropertyBlockFloat;
inline constexpr On<UiFacade::SwitchKeyword<Store::Own>, "SetAllMaterialvariant trans null"> SetAllMaterialvariant;
inline constexpr On<UiFacade::ApplyShaderValues> SetShaderValues;

inline constexpr OnFirst<UiFacade::TweenFloat<Store::Own>, "TweenMaterialFloat trans null"> TweenMaterialFloat;
inline constexpr On<UiFacade::TweenOwnFloats, "TweenAllMaterialFloat trans null"> TweenAllMaterialFloat;
inline constexpr On<UiFacade::TweenKnownBlockFloats, "TweenAllMaterialPropertyFloat trans null">
    TweenAllMaterialPropertyFloat;
inline constexpr At<UiFacade::FadeTints<Store::Own>, "TweenParticleAlpha trans null"> DOParticleFade;
inline constexpr On<UiFacade::TweenSharedColour, "MatrerialDOColor trans null", "MatrerialDOColor MeshRenderer null">
    MatrerialDOColor;
inline constexpr On<UiFacade::BlendSkins, "TweenSkinMaterialPropertyBlockColor trans null">
    TweenSkinMaterialPropertyBlockColor;

// On the material of the first active kit sprite or texture, for all its users.
void SetTextureMaterialFloat(Engine::Node* node, std::string_view property, float value);

}  // namespace MVUI
