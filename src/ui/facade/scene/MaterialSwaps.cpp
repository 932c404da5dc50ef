/*
 * Exchanges materials and shaders on images, kit widgets and renderers. The UiFacade functions
 * work on a given component, apart from ShowAsLocked, which walks a node's active meshes. The
 * SetMaterial functions walk a node, with or without its children, and replace only materials that
 * pass a test on shader or name. SetShader wraps the shader in a new material and hands it to
 * SetMaterial, and PlayLightSweep builds on SetShader before it fills in the values.
 */
#include "ui/facade/scene/MaterialSwaps.h"

#include <cmath>

#include "assets/resources/ResMgr.h"
#include "engine/device/Clock.h"
#include "engine/render/Shader.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/scene/Scene.h"
#include "ui/facade/scene/ShaderReplacement.h"
#include "ui/root/paths/Subtree.h"

using Engine::Material;
using Engine::Node;
using Engine::Ref;
using Engine::Renderer;
using Engine::Shader;
using UiFacade::ShaderNameOf;
using UiRoot::ForEach;
using UiRoot::Scope;

namespace {

Scope SwapScope(bool withChildren) {
  // With children, inactive ones are left out.
  return withChildren ? Scope::Active : Scope::Own;
}

void SwapRendererMaterials(const Node& node, Material& material, bool withChildren) {
  ForEach<Renderer>(node, SwapScope(withChildren), [&](Renderer& renderer) {
    const Material* old = renderer.SharedMaterial();
    // Shader names are compared, not materials: a renderer that already uses this shader keeps its
    // own material and settings. One without a material is skipped. Those that change all share
    // the one material.
    if (old && ShaderNameOf(*old) != ShaderNameOf(material)) renderer.SetSharedMaterial(&material);
  });
}

// Gives the target a copy of the material when that arrives. A copy that nobody takes is destroyed.
template <class Target>
void LoadMaterialCopy(Target& target, std::string_view name) {
  // The target may be gone by the time the copy arrives, so a Ref is kept and tested then instead
  // of a plain reference. A loaded object that is not a material is destroyed as well.
  ResMgr::LoadObjectInstantiate(name, [waiting = Ref<Target>(&target)](Engine::Object* copy) {
    auto* material = dynamic_cast<Material*>(copy);
    waiting&& material ? waiting->SetMaterial(material) : Engine::DestroyNow(copy);
  });
}

}  // namespace

void UiFacade::LoadImageMaterial(Engine::Image& image, std::string_view name) {
  // An empty name takes the material off at once, without a load. For other names the image keeps
  // its present material until a real material arrives.
  if (name.empty()) return image.SetMaterial(nullptr);
  ResMgr::LoadObject(name, {&image, [&image](Engine::Asset* asset) {
                              if (auto* material = dynamic_cast<Material*>(asset)) image.SetMaterial(material);
                            }});
}

void UiFacade::LoadImageMaterialCopy(Engine::Image& image, std::string_view name) {
  LoadMaterialCopy(image, name);
}

void UiFacade::LoadKitTextureMaterial(Engine::KitTexture& texture, std::string_view name) {
  LoadMaterialCopy(texture, name);
}

void UiFacade::LoadKitPictureMaterialCopy(Engine::KitPicture& picture, std::string_view name) {
  LoadMaterialCopy(picture, name);
}

void UiFacade::SetMeshMaterial(Engine::MeshRenderer& renderer, Material* material) {
  renderer.SetSharedMaterial(material);
}

void UiFacade::LoadMeshMaterial(Engine::MeshRenderer& renderer, std::string_view bundlePath, std::string_view assetName,
                                Material* fallback) {
  Material* loaded = ResMgr::GetMaterial(bundlePath, assetName);
  // With neither a loaded material nor a fallback, the renderer is given null.
  renderer.SetSharedMaterial(loaded ? loaded : fallback);
}

void UiFacade::ShowAsLocked(Node& node, bool isLocked) {
  Shader* shader = Shader::Find(isLocked ? "Eff/MainTex-Gray" : "Legacy Shaders/Diffuse");
  ForEach<Engine::MeshRenderer>(node, Scope::Active, [&](Renderer& renderer) {
    // The change goes to the renderer's own material, not the shared one. If the shader is not
    // found, no material is asked for and the meshes stay as they are.
    Material* material = shader ? renderer.OwnMaterial() : nullptr;
    if (!material) return;
    material->SetShader(shader);
    if (isLocked) material->SetInt("_IsGray", 1);
  });
}

void MVUINew::SetMaterial(Material* material, Node* node, bool withChildren) {
  if (!material || !GetTrans(node)) return;
  // Images and renderers need separate walks because they hold their materials differently. Both
  // leave alone what already uses the material's shader.
  ForEach<Engine::Image>(*node, SwapScope(withChildren), [&](Engine::Image& image) {
    if (ShaderNameOf(*image.GetMaterial()) != ShaderNameOf(*material)) image.SetMaterial(material);
  });
  SwapRendererMaterials(*node, *material, withChildren);
}

void MVUINew::SetMaterial(std::string_view oldName, Material* material, Node* node, bool withChildren) {
  if (!material || !GetTrans(node)) return;
  ForEach<Engine::SpriteRenderer>(*node, SwapScope(withChildren), [&](Renderer& sprite) {
    const Material* old = sprite.SharedMaterial();
    // The name only has to begin with `oldName`, so "Sprites-Default" also matches
    // "Sprites-Default (Instance)". An empty `oldName` matches every sprite that has a material.
    if (old && old->Name().starts_with(oldName)) sprite.SetSharedMaterial(material);
  });
}

void MVUINew::SetMaterial(std::string_view name, Node* root, std::string_view path, bool withChildren) {
  // Only sprites whose material name still begins with "Sprites-Default" change. After one swap to
  // a material of another name, a second call passes them by. A material that is not found is
  // caught by the null check in the called overload.
  if (Node* node = GetTrans(root, path)) SetMaterial("Sprites-Default", ResMgr::GetMaterial(name), node, withChildren);
}

void MVUINew::SetShader(std::string_view shaderName, Node* root, std::string_view path, bool withChildren) {
  Node* node = GetTrans(root, path);
  Shader* shader = node ? Shader::Find(shaderName) : nullptr;
  // The material is made only once both node and shader are found. One new material serves all
  // images and renderers that take it.
  if (shader) SetMaterial(Engine::New<Material>(shader), node, withChildren);
}

void MVUI::SetMaterial(Material* material, Node* node, bool withChildren) {
  if (!Require(node, "SetMaterial trans null")) return;
  if (!material) return ReportError("SetMaterial material null");
  ForEach<Engine::KitTexture>(*node, SwapScope(withChildren), [&](Engine::KitTexture& texture) {
    const Shader* old = texture.GetShader();
    // A texture without a shader gets the material too, unlike a renderer without a material,
    // which is skipped.
    if (!old || old->Name() != ShaderNameOf(*material)) texture.SetMaterial(material);
  });
  SwapRendererMaterials(*node, *material, withChildren);
}

void MVUI::SetMaterial(std::string_view name, Node* root, std::string_view path, bool withChildren) {
  Node* node = Locate(root, path, "SetMaterial trans null");
  if (!node) return;
  // The node is found now, but the walk waits for the asset, so it meets the children as they are
  // at that time. The node is handed over beside the callback, which itself holds only a plain
  // pointer.
  ResMgr::LoadObject(name, {node, [node, withChildren](Engine::Asset* asset) {
                              if (auto* material = dynamic_cast<Material*>(asset))
                                SetMaterial(material, node, withChildren);
                            }});
}

void MVUI::SetShader(std::string_view shaderName, Node* root, std::string_view path, bool withChildren) {
  Node* node = Locate(root, path, "SetShader trans null");
  if (!node) return;
  Shader* shader = Shader::Find(shaderName);
  // A missing node and a missing shader are reported separately, and in both cases no material is
  // made.
  if (!shader) return ReportError("SetShader Shader null");
  SetMaterial(Engine::New<Material>(shader), node, withChildren);
}

void MVUI::PlayLightSweep(Node* node, float delay, float interval, float loop, float direction, float coverTime) {
  auto* texture = Require<Engine::KitTexture>(node, "PlayLightSweep trans null", "PlayLightSweep texture null");
  if (!texture) return;
  constexpr std::string_view kSweep = "Unlit/Light Sweep";
  // Gives the texture a new material only if it does not use the sweep shader yet. On a repeated
  // call the material stays and just its values are written again.
  SetShader(kSweep, node);
  Material* material = texture->GetMaterial();
  // SetShader returns nothing, so the result is checked here. If the shader was not found, the
  // texture still has its old material, which must not receive these values.
  if (!material || ShaderNameOf(*material) != kSweep) return;
  material->SetFloat("_FlashDelayTime", delay);
  material->SetFloat("_IntervalTime", interval);
  material->SetFloat("_FlashLoop", loop);
  // The time of this call, so a repeated call overwrites the earlier start.
  material->SetFloat("_StartTime", Engine::Clock::TimeSinceSceneLoaded());
  // Turns an angle in degrees into a direction of length 1: 0 gives (1, 0) and 90 gives about (0,
  // 1).
  material->SetFloat("_FlashDirX", std::cos(direction * Engine::kRadians));
  material->SetFloat("_FlashDirY", std::sin(direction * Engine::kRadians));
  material->SetFloat("_LightCoverTime", coverTime);
  // Comes last, when all the values are in the material.
  texture->MarkChanged();
}
