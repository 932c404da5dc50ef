#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "engine/scene/Ref.h"
#include "engine/values/TypeInfoFwd.h"
#include "engine/values/Vectors.h"

namespace Engine {

class Texture;

// A property of shaders. Every name has an id for as long as the program runs; functions take either.
struct PropertyKey {
  int32_t id;
  PropertyKey(int32_t id) : id(id) {}
  PropertyKey(std::string_view name);
  PropertyKey(const char* name) : PropertyKey(std::string_view(name)) {}
  PropertyKey(const std::string& name) : PropertyKey(std::string_view(name)) {}
  const std::string& Name() const;  // empty for an unknown id
};

// Values that shaders read, by name: those of a material, of one renderer alone, or of all. What is not set reads 0, a
// colour (0, 0, 0, 0), a texture null. Colours and vectors are one kind. The scale and offset of a texture are the
// vector (scale x, scale y, offset x, offset y) that is named like it with the suffix "_ST".
class PropertyValues {
 public:
  PropertyValues() = default;
  PropertyValues(const PropertyValues&) = default;
  PropertyValues& operator=(const PropertyValues&) = default;
  virtual ~PropertyValues() = default;
  static void Describe(TypeInfo<PropertyValues>& type);

  // The number of that name; 0 when it isn't set. The name may also be its number from Engine.ShaderGlobals.IdOf, here
  // and below.
  float GetFloat(PropertyKey key) const;
  // The whole number of that name; 0 when it isn't set.
  int32_t GetInt(PropertyKey key) const;
  // The four numbers of that name; 0 when they aren't set.
  Vector4 GetVector(PropertyKey key) const;
  // The colour of that name; invisible black when it isn't set.
  Colour GetColour(PropertyKey key) const;
  // The texture of that name, or nil.
  Texture* GetTexture(PropertyKey key) const;
  Vector2 GetTextureScale(PropertyKey key) const;  // (1, 1) until it is set
  // By how much the texture of that name is moved; 1 is its whole size.
  Vector2 GetTextureOffset(PropertyKey key) const;
  // Sets the number of that name.
  void SetFloat(PropertyKey key, float value) { Place(key) = value; }
  // Sets the whole number of that name.
  void SetInt(PropertyKey key, int32_t value) { Place(key) = value; }
  // Sets the four numbers of that name.
  void SetVector(PropertyKey key, Vector4 value) { Place(key) = value; }
  // Sets the colour of that name.
  void SetColour(PropertyKey key, const Colour& value) { Place(key) = Vector4{value.r, value.g, value.b, value.a}; }
  // Sets the texture of that name.
  void SetTexture(PropertyKey key, Texture* texture);
  // How often the texture of that name fits into the surface.
  void SetTextureScale(PropertyKey key, Vector2 scale);
  // By how much the texture of that name is moved; 1 is its whole size.
  void SetTextureOffset(PropertyKey key, Vector2 offset);

  // Whether the texture of that name was destroyed.
  bool HasLostTexture(PropertyKey key) const;

  // Whether a value of that name was set here.
  bool IsSet(PropertyKey key) const { return FindOwn(key.id) != nullptr; }
  // Nothing is set here.
  bool HasNone() const { return m_entries.empty(); }
  // Forgets all values.
  void ClearValues() { m_entries.clear(); }

 protected:
  // Where a value comes from that is not set here.
  virtual const PropertyValues* Defaults() const { return nullptr; }

 private:
  using Stored = std::variant<float, int32_t, Vector4, Ref<Texture>>;
  struct Entry {
    int32_t id;
    Stored value;
  };
  const Stored* FindOwn(int32_t id) const;
  const Stored* Find(int32_t id) const;
  Stored& Place(PropertyKey key);
  Vector4 ScaleAndOffset(PropertyKey key) const;

  std::vector<Entry> m_entries;  // few enough to be searched linearly
};

// Switches that choose a variant of a shader.
class Keywords {
 public:
  void Enable(std::string_view keyword);
  void Disable(std::string_view keyword);
  bool Has(std::string_view keyword) const;
  const std::vector<std::string>& Names() const { return m_names; }

 private:
  std::vector<std::string> m_names;
};

// Values and keywords for all shaders.
class ShaderGlobals {
 public:
  static void Describe(TypeInfo<ShaderGlobals>& type);
  // What shaders read where neither the renderer, its material nor the shader itself has a value.
  static PropertyValues& Values();
  static Keywords& Switches();
};

}  // namespace Engine
