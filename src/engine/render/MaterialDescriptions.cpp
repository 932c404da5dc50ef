#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/Shader.h"
#include "engine/render/Sprite.h"
#include "engine/render/Texture.h"
#include "engine/scene/Node.h"
#include "engine/values/Fields.h"

namespace Engine {
namespace {

// Scripts name a property by its name or its id.
template <class Key>
void DescribeValues(TypeInfo<PropertyValues>& type) {
  using Owner = PropertyValues;
  // The number of that property, by its name or its id (ShaderGlobals.IdOf).
  type.template Extension<[](Owner& owner, Key key) { return owner.GetFloat(key); }>("GetFloat")
      // The whole number of that property.
      .template Extension<[](Owner& owner, Key key) { return owner.GetInt(key); }>("GetInt")
      // The vector of that property.
      .template Extension<[](Owner& owner, Key key) { return owner.GetVector(key); }>("GetVector")
      // The colour of that property.
      .template Extension<[](Owner& owner, Key key) { return owner.GetColour(key); }>("GetColour")
      // The texture of that property, or nil.
      .template Extension<[](Owner& owner, Key key) { return owner.GetTexture(key); }>("GetTexture")
      // How often the property's texture is repeated on each axis.
      .template Extension<[](Owner& owner, Key key) { return owner.GetTextureScale(key); }>("GetTextureScale")
      // How far the property's texture is moved on each axis, in parts of its size.
      .template Extension<[](Owner& owner, Key key) { return owner.GetTextureOffset(key); }>("GetTextureOffset")
      // Whether the property was set here.
      .template Extension<[](Owner& owner, Key key) { return owner.IsSet(key); }>("IsSet");
  // Sets the number of that property, by its name or its id (ShaderGlobals.IdOf).
  type.template Extension<[](Owner& owner, Key key, float value) { owner.SetFloat(key, value); }>("SetFloat")
      // Sets the whole number of that property.
      .template Extension<[](Owner& owner, Key key, int32_t value) { owner.SetInt(key, value); }>("SetInt")
      // Sets the vector of that property.
      .template Extension<[](Owner& owner, Key key, Vector4 value) { owner.SetVector(key, value); }>("SetVector")
      // Sets the colour of that property.
      .template Extension<[](Owner& owner, Key key, Colour value) { owner.SetColour(key, value); }>("SetColour")
      // Sets the texture of that property; nil is none.
      .template Extension<[](Owner& owner, Key key, Texture* value) { owner.SetTexture(key, value); }>("SetTexture")
      // How often the property's texture is repeated on each axis.
      .template Extension<[](Owner& owner, Key key, Vector2 value) { owner.SetTextureScale(key, value); }>(
          "SetTextureScale")
      // Moves the property's texture on each axis, in parts of its size.
      .template Extension<[](Owner& owner, Key key, Vector2 value) { owner.SetTextureOffset(key, value); }>(
          "SetTextureOffset");
}

Material* MakeMaterial(Shader* shader) {
  return New<Material>(shader);
}
Material* CopyMaterial(const Material& original) {
  return original.Copy();
}
Texture2D* MakeTexture(int32_t width, int32_t height, TextureFormat format) {
  return New<Texture2D>(width, height, format);
}

}  // namespace

void PropertyValues::Describe(TypeInfo<PropertyValues>& type) {
  type.Constructor<>().Method<&PropertyValues::ClearValues>("Clear").Property<&PropertyValues::HasNone>("isEmpty");
  DescribeValues<std::string>(type);
  DescribeValues<int32_t>(type);
}

void ShaderGlobals::Describe(TypeInfo<ShaderGlobals>& type) {
  type.Property<&ShaderGlobals::Values>("values")
      // A number for the property of that name. It is faster than the name.
      .Method<[](const std::string& name) { return PropertyKey(name).id; }>("IdOf")
      // Switches a variant on in all shaders that know the keyword.
      .Method<[](const std::string& keyword) { Switches().Enable(keyword); }>("EnableKeyword")
      // Takes back EnableKeyword. Materials that have switched the variant on themselves keep it.
      .Method<[](const std::string& keyword) { Switches().Disable(keyword); }>("DisableKeyword")
      // Whether EnableKeyword has switched it on.
      .Method<[](const std::string& keyword) { return Switches().Has(keyword); }>("IsKeywordEnabled");
}

void Shader::Describe(TypeInfo<Shader>& type) {
  type.Base<Asset>()
      .Method<&Shader::Find>("Find")
      .Property<&Shader::RenderQueue>("renderQueue")
      .Property<&Shader::PassCount>("passCount");
}

void ShaderCollection::Describe(TypeInfo<ShaderCollection>& type) {
  type.Base<Asset>()
      .Method<&ShaderCollection::WarmUp>("WarmUp")
      .Property<&ShaderCollection::IsWarmedUp>("isWarmedUp")
      .Property<&ShaderCollection::ShaderNames>("shaderNames");
}

void Material::Describe(TypeInfo<Material>& type) {
  type.Base<Asset>()
      .Base<PropertyValues>()
      .Maker<&MakeMaterial>()
      .Maker<&CopyMaterial>()
      .Property<&Material::GetShader, &Material::SetShader>("shader")
      .Property<&Material::RenderQueue, &Material::SetRenderQueue>("renderQueue")
      .Property<&Material::MainColour, &Material::SetMainColour>("colour")
      .Property<&Material::MainTexture, &Material::SetMainTexture>("mainTexture")
      .Property<&Material::EnabledKeywords>("keywords");
  type.Method<&Material::Default>("Default")
      .Method<&Material::Copy>("Copy")
      .Method<&Material::TakeFrom>("TakeFrom")
      .Method<&Material::EnableKeyword>("EnableKeyword")
      .Method<&Material::DisableKeyword>("DisableKeyword")
      .Method<&Material::IsKeywordEnabled>("IsKeywordEnabled")
      .Extension<[](const Material& material, const std::string& name) { return material.HasProperty(name); }>(
          "HasProperty")
      .Extension<[](const Material& material, int32_t id) { return material.HasProperty(id); }>("HasProperty");
}

void Texture::Describe(TypeInfo<Texture>& type) {
  type.Base<Asset>().Property<&Texture::Width>("width").Property<&Texture::Height>("height");
  DescribeFields<&Texture::wrap, &Texture::filter, &Texture::mipmapBias, &Texture::anisotropy>(type);
}

void Texture2D::Describe(TypeInfo<Texture2D>& type) {
  type.Base<Texture>()
      .Maker<&MakeTexture>()
      .Defaults(static_cast<int32_t>(TextureFormat::Rgba32))
      .Property<&Texture2D::Format>("format")
      .Property<&Texture2D::HasMipmaps>("hasMipmaps")
      .Property<&Texture2D::IsLinear>("isLinear")
      .Method<&Texture2D::GetPixel>("GetPixel")
      .Method<&Texture2D::SetPixel>("SetPixel")
      .Method<&Texture2D::GetPixels>("GetPixels")
      .Extension<[](Texture2D& texture, const std::vector<Colour>& colours) { texture.SetPixels(colours); }>(
          "SetPixels");
  type.Method<&Texture2D::Upload>("Upload")
      .Property<&Texture2D::Uploads>("uploads")
      .Method<&Texture2D::CopyPart>("CopyPart")
      // Decodes the bytes of a PNG file, and shows them. False when they are invalid; the texture is unchanged then.
      .Extension<[](Texture2D& texture, const std::vector<uint8_t>& file) { return texture.LoadPicture(file); }>(
          "LoadPicture");
}

void Sprite::Describe(TypeInfo<Sprite>& type) {
  type.Base<Asset>()
      .Method<&Sprite::Make>("Make")
      .Defaults(Vector2{0.5f, 0.5f}, 100, Vector4())
      .Property<&Sprite::GetTexture>("texture")
      .Property<&Sprite::GetRectangle>("rectangle")
      .Property<&Sprite::Border>("border")
      .Property<&Sprite::Pivot>("pivot")
      .Property<&Sprite::PixelsPerUnit>("pixelsPerUnit")
      .Property<&Sprite::OuterCoordinates>("outerCoordinates")
      .Property<&Sprite::GetBounds>("bounds");
}

void SpriteAtlas::Describe(TypeInfo<SpriteAtlas>& type) {
  type.Base<Asset>()
      .Method<&SpriteAtlas::Find>("Find")
      .Method<&SpriteAtlas::CopyAll>("CopyAll")
      .Property<&SpriteAtlas::Count>("count");
}

void Mesh::Describe(TypeInfo<Mesh>& type) {
  type.Base<Asset>()
      .Maker<[] { return New<Mesh>(); }>()
      .Property<&Mesh::GetBounds, &Mesh::SetBounds>("bounds")
      .Method<&Mesh::MarkDynamic>("MarkDynamic")
      .Property<&Mesh::Vertices, &Mesh::SetVertices>("vertices")
      .Property<&Mesh::Triangles, &Mesh::SetTriangles>("triangles")
      .Property<&Mesh::TextureCoordinates, &Mesh::SetTextureCoordinates>("textureCoordinates")
      .Property<&Mesh::Colours, &Mesh::SetColours>("colours")
      .Property<&Mesh::Normals, &Mesh::SetNormals>("normals")
      .Property<&Mesh::VertexCount>("vertexCount")
      .Method<&Mesh::ComputeNormals>("ComputeNormals")
      .Method<&Mesh::ComputeBounds>("ComputeBounds")
      .Method<&Mesh::Clear>("Clear")
      .Method<&Mesh::MakeSphereNode>("MakeSphereNode");
}

}  // namespace Engine
