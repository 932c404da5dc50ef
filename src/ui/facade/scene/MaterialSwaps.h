#pragma once

#include <string_view>

#include "engine/canvas/Image.h"
#include "engine/kit/KitPicture.h"
#include "engine/render/MeshRenderer.h"
#include "ui/root/paths/Rows.h"

// Giving images, kit textures and renderers other materials. `withChildren` takes the active ones of the subtree in
// place of the node's own. SetMaterial passes over those whose shader has the name of the new material's already.

namespace UiFacade {

// An empty name gives the image its default material back, at once.
void LoadImageMaterial(Engine::Image& image, std::string_view name);
void LoadImageMaterialCopy(Engine::Image& image, std::string_view name);
void LoadKitTextureMaterial(Engine::KitTexture& texture, std::string_view name);  // it gets a copy
void LoadKitPictureMaterialCopy(Engine::KitPicture& picture, std::string_view name);

void SetMeshMaterial(Engine::MeshRenderer& renderer, Engine::Material* material);
void LoadMeshMaterial(Engine::MeshRenderer& renderer, std::string_view bundlePath, std::string_view assetName,
                      Engine::Material* fallback);
void ShowAsLocked(Engine::Node& node, bool isLocked);  // the active meshes, in grey

}  // namespace UiFacade

namespace MVUINew {

// Gives the node's picture and what it draws in the scene another material; with `withChildren` also the active ones
// below it. Those whose shader is the same already keep theirs.
void SetMaterial(Engine::Material* material, Engine::Node* node, bool withChildren = false);
// Gives a sprite in the scene another material when the name of its present one begins with `oldName`; with
// `withChildren` also the active ones below it.
void SetMaterial(std::string_view oldName, Engine::Material* material, Engine::Node* node, bool withChildren = false);
// Loads a material for a sprite in the scene that still has the default one; with `withChildren` also for the active
// ones below it.
void SetMaterial(std::string_view name, Engine::Node* root, std::string_view path = {}, bool withChildren = false);
// Gives the node's picture and what it draws in the scene a new material with the shader of that name; with
// `withChildren` also the active ones below it, which share it. An unknown shader changes nothing.
void SetShader(std::string_view shaderName, Engine::Node* root, std::string_view path = {}, bool withChildren = false);

// Gives the node's mesh another material.
inline constexpr At<UiFacade::SetMeshMaterial> SetMeshRenderMaterial;
// Gives the node's mesh the material `assetName` of a bundle, or `fallback` when that isn't there.
inline constexpr At<UiFacade::LoadMeshMaterial> GetAndSetMeshRenderMaterial;
// Loads a material for the node's image. An empty name gives it the default one back.
inline constexpr At<UiFacade::LoadImageMaterial> SetTextureMaterial;
// Loads a material for the node's image as a copy of its own, whose values can be changed without changing other
// images.
inline constexpr At<UiFacade::LoadImageMaterialCopy> SetTextureMaterialInstantiate;
// Only marks the meshes on and below the node as never moving: they are drawn as before.
inline constexpr On<Engine::Renderer::Batch> StaticBatchCombine;

}  // namespace MVUINew

namespace MVUI {

void SetMaterial(Engine::Material* material, Engine::Node* node, bool withChildren = false);
void SetMaterial(std::string_view name, Engine::Node* root, std::string_view path = {}, bool withChildren = false);
void SetShader(std::string_view shaderName, Engine::Node* root, std::string_view path = {}, bool withChildren = false);

inline constexpr At<UiFacade::SetMeshMaterial, "SetMeshRenderMaterial trans null"> SetMeshRenderMaterial;
inline constexpr At<UiFacade::LoadKitTextureMaterial, "SetTextureMaterial trans null"> SetTextureMaterial;
inline constexpr At<UiFacade::LoadKitPictureMaterialCopy, "SetTextureMaterialInstantiate trans null">
    SetTextureMaterialInstantiate;
inline constexpr On<Engine::Renderer::Batch, "StaticBatchCombine trans null"> StaticBatchCombine;
inline constexpr On<UiFacade::ShowAsLocked, "SetDungeonLockStatus trans null"> SetDungeonLockStatus;

// A gleam that runs over a kit texture again and again. The direction is in degrees, the times in seconds.
void PlayLightSweep(Engine::Node* node, float delay, float interval, float loop, float direction, float coverTime);

}  // namespace MVUI
