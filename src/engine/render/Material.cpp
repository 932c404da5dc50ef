/*
 * Settles what a surface is drawn with: a material's own queue goes before its shader's, and the
 * shader supplies the defaults for values. Load builds a material from a description file and
 * checks its properties against the shader at the end. The three shared defaults are looked up on
 * first use and then kept.
 */
#include "engine/render/Material.h"

#include <algorithm>
#include <cctype>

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
    // This one is kept in the caller's static Ref like a loaded one, so later calls return it
    // instead of searching again.
    material = New<Material>();
    material->SetName(name);
  }
  return material;
}

bool HasWord(std::string_view text, std::string_view word) {
  const auto isInWord = [&](size_t at) {
    return at < text.size() && (std::isalnum(static_cast<unsigned char>(text[at])) || text[at] == '_');
  };
  for (size_t at = text.find(word); at != text.npos; at = text.find(word, at + 1)) {
    // At the start of the text, at - 1 wraps round to the largest size_t, which isInWord takes as
    // outside. So "_Color" is found in "_Color * x" but not in "_ColorMask".
    if (!isInWord(at - 1) && !isInWord(at + word.size())) return true;
  }
  return false;
}

// Beside the properties that a shader describes, its functions may read others, and some count for every surface.
bool IsRead(const Shader& shader, const std::string& property) {
  constexpr std::string_view kAlwaysRead[] = {"_Color", "_MainTex", "_MainTex_ST", "_UIShaderZTest"};
  return shader.HasProperty(property) || std::ranges::count(kAlwaysRead, property) > 0 ||
         std::ranges::any_of(shader.Passes(),
                             [&](const Shader::Pass& pass) { return HasWord(pass.fragment, property); });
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
  // Any negative number counts as not set. Without a shader the answer is then 2000.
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
  // Just the PropertyValues part is assigned; the name and m_owner stay, so a renderer's copy
  // remains its own.
  PropertyValues::operator=(other);
  m_shader = other.m_shader;
  m_renderQueue = other.m_renderQueue;
  m_keywords = other.m_keywords;
}

Asset* Material::Load(AssetFile file) {
  Material* material = New<Material>();
  std::vector<DescriptionLine> properties;
  ReadDescription(file, [&](const DescriptionLine& line) {
    // Property lines are collected, because the shader line may come after them and they can be
    // checked only once it is known.
    if (ReadProperty(line, file, *material)) return properties.push_back(line);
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
  for (const DescriptionLine& line : properties) {
    const std::string name(line.Word(1));
    const Shader* shader = material->GetShader();
    if (!shader || IsRead(*shader, name)) continue;
    // Only a warning: the value stays set, and counts once the material gets a shader that reads
    // it.
    WarnOfLine(file, line, "the shader \"" + shader->Name() + "\" has no property \"" + name + "\"");
  }
  return material;
}

}  // namespace Engine
