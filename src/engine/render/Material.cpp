#include "engine/render/Material.h"

#include "engine/content/AssetKinds.h"
#include "engine/content/Description.h"
#include "engine/content/Instantiate.h"
#include "engine/content/Resources.h"
#include "engine/render/PropertyLine.h"
#include "engine/render/Shader.h"
#include "engine/values/Error.h"
#include "engine/values/Numbers.h"

namespace Engine {
namespace {

constexpr int32_t kOpaqueQueue = 2000;

// The shared default materials come from the built-in resources. Without those they only have a name.
Material* FindCommon(Ref<Material>& material, const std::string& name) {
  if (material) return material;
  material = Resources::Load<Material>("Materials/" + name);
  if (!material) {
    material = New<Material>();
    material->SetName(name);
  }
  return material;
}

}  // namespace

Material* Material::Default() {
  static Ref<Material> material;
  return FindCommon(material, "default");
}
Material* Material::DefaultOfSprites() {
  static Ref<Material> material;
  return FindCommon(material, "Sprites-Default");
}
Material* Material::DefaultOfMeshes() {
  static Ref<Material> material;
  return FindCommon(material, "Meshes-Default");
}

Shader* Material::GetShader() const {
  return m_shader;
}
void Material::SetShader(Shader* shader) {
  m_shader = shader;
}

const PropertyValues* Material::Defaults() const {
  return m_shader ? &m_shader->Defaults() : nullptr;
}

int32_t Material::RenderQueue() const {
  if (m_renderQueue >= 0) return m_renderQueue;
  return m_shader ? m_shader->RenderQueue() : kOpaqueQueue;
}

bool Material::HasProperty(PropertyKey key) const {
  return m_shader ? m_shader->HasProperty(key) : IsSet(key);
}

Material* Material::Copy() const {
  return Instantiate(*this);
}

void Material::TakeFrom(const Material& other) {
  PropertyValues::operator=(other);
  m_shader = other.m_shader;
  m_renderQueue = other.m_renderQueue;
  m_keywords = other.m_keywords;
}

Asset* Material::Load(AssetFile file) {
  Material* material = New<Material>();
  ReadDescription(file, [&](const DescriptionLine& line) {
    if (ReadProperty(line, file, *material)) return;
    const std::string_view kind = line.Word(0), word = line.Word(1);
    if (kind == "shader") {
      material->SetShader(Shader::Find(word));
      if (!material->GetShader()) throw FormatError("there is no shader \"" + std::string(word) + "\"");
    } else if (kind == "queue") {
      material->SetRenderQueue(ToInteger(line.Number(1)));
    } else if (kind == "keyword") {
      material->EnableKeyword(std::string(word));
    } else {
      throw FormatError("a material has no \"" + std::string(kind) + "\"");
    }
  });
  return material;
}

}  // namespace Engine
