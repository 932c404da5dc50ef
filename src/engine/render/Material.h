#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/content/Asset.h"
#include "engine/render/PropertyValues.h"

namespace Engine {

class Shader;

// How a surface looks: a shader and the values that it reads. Whoever changes one that several use changes it for all
// of them, and for the asset; a renderer gives out a copy of its own as `material`.
//
// A value that isn't set comes from the shader's defaults. A material without a shader is legal and keeps its values,
// as does one whose shader changes.
class Material final : public Asset, public PropertyValues {
 public:
  static void Describe(TypeInfo<Material>& type);
  explicit Material(Shader* shader = nullptr) { SetShader(shader); }

  // The shared material that the UI is drawn with unless it says otherwise.
  static Material* Default();
  // The same for pictures and for meshes in the scene.
  static Material* DefaultOfSprites();
  static Material* DefaultOfMeshes();

  // The program that draws the surface.
  Shader* GetShader() const;
  void SetShader(Shader* shader);

  // Transparent things have 2501 and more. The shader's own until it is set; -1 restores that.
  int32_t RenderQueue() const;
  void SetRenderQueue(int32_t queue) { m_renderQueue = queue; }

  // Whether the shader reads it; without a shader, whether it was set.
  bool HasProperty(PropertyKey key) const;
  // The colour "_Color".
  Colour MainColour() const { return GetColour("_Color"); }
  void SetMainColour(const Colour& colour) { SetColour("_Color", colour); }
  // The texture "_MainTex".
  Texture* MainTexture() const { return GetTexture("_MainTex"); }
  void SetMainTexture(Texture* texture) { SetTexture("_MainTex", texture); }

  // Switches on a variant of the shader.
  void EnableKeyword(const std::string& keyword) { m_keywords.Enable(keyword); }
  // Switches off a variant of the shader. One that ShaderGlobals has switched on stays.
  void DisableKeyword(const std::string& keyword) { m_keywords.Disable(keyword); }
  // Whether this material has switched on a variant of the shader.
  bool IsKeywordEnabled(const std::string& keyword) const { return m_keywords.Has(keyword); }
  // The variants that this material has switched on.
  const std::vector<std::string>& EnabledKeywords() const { return m_keywords.Names(); }

  // Whether it is a renderer's own copy.
  bool HasOwner() const { return m_owner.WasSet(); }
  void SetOwner(Object* renderer) { m_owner = renderer; }

  // A copy, with "(Clone)" appended to its name.
  Material* Copy() const;
  // Takes shader, queue, keywords and values of another one.
  void TakeFrom(const Material& other);
  void TakeContent(const Asset& original) override { TakeFrom(static_cast<const Material&>(original)); }

  static Asset* Load(AssetFile file);

 private:
  const PropertyValues* Defaults() const override;

  Ref<Shader> m_shader;
  Ref<Object> m_owner;
  int32_t m_renderQueue = -1;
  Keywords m_keywords;
};

}  // namespace Engine
