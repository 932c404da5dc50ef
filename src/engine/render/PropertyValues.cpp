/*
 * Stores shader values under integer ids and looks them up by name or id. A name gets its id once,
 * from a table that the whole program shares. Each PropertyValues searches its own entries first
 * and then asks Defaults(), which may have defaults in turn. Setters write only to the object's
 * own entries, so a value set here hides the default without changing it.
 */
#include "engine/render/PropertyValues.h"

#include <algorithm>
#include <deque>
#include <functional>
#include <map>

#include "engine/render/Texture.h"
#include "engine/scene/FreshState.h"
#include "engine/values/Numbers.h"

namespace Engine {
namespace {

struct PropertyNames {
  std::map<std::string, int32_t, std::less<>> ids;
  // Name() hands out references to these strings; a deque keeps them valid when more names are
  // appended at the end.
  std::deque<std::string> names;  // indexed by id, from 1
};
PropertyNames& Names() {
  static PropertyNames names;
  return names;
}

PropertyKey ScaleKey(PropertyKey texture) {
  return texture.Name() + "_ST";
}

}  // namespace

PropertyKey::PropertyKey(std::string_view name) {
  PropertyNames& names = Names();
  const auto known = names.ids.find(name);
  if (known != names.ids.end()) {
    id = known->second;
    return;
  }
  names.names.emplace_back(name);
  // The size after appending is the id: the first name gets 1 and sits at index 0, which is why
  // Name() subtracts 1. No name ever gets 0.
  id = static_cast<int32_t>(names.names.size());
  names.ids.emplace(name, id);
}

const std::string& PropertyKey::Name() const {
  static const std::string none;
  const std::deque<std::string>& names = Names().names;
  return id > 0 && static_cast<size_t>(id) <= names.size() ? names[id - 1] : none;
}

const PropertyValues::Stored* PropertyValues::FindOwn(int32_t id) const {
  const auto entry = std::ranges::find(m_entries, id, &Entry::id);
  return entry == m_entries.end() ? nullptr : &entry->value;
}

// Walks the chain of defaults recursively, so the chain must not form a circle.
const PropertyValues::Stored* PropertyValues::Find(int32_t id) const {
  if (const Stored* own = FindOwn(id)) return own;
  const PropertyValues* defaults = Defaults();
  return defaults ? defaults->Find(id) : nullptr;
}

// Ignores defaults, as the result is about to be written. A new entry starts as the float 0, and
// the caller's assignment also replaces its type. The reference lasts only until another entry is
// added, which may move the vector.
PropertyValues::Stored& PropertyValues::Place(PropertyKey key) {
  if (const Stored* own = FindOwn(key.id)) return const_cast<Stored&>(*own);
  return m_entries.emplace_back(key.id, 0.0f).value;
}

float PropertyValues::GetFloat(PropertyKey key) const {
  const Stored* value = Find(key.id);
  if (!value) return 0;
  // Numbers convert in both directions: an int 2 reads as 2.0 here, and GetInt() converts a float.
  // A vector or texture of that name reads 0.
  if (const auto* integer = std::get_if<int32_t>(value)) return static_cast<float>(*integer);
  const auto* number = std::get_if<float>(value);
  return number ? *number : 0;
}

int32_t PropertyValues::GetInt(PropertyKey key) const {
  const Stored* value = Find(key.id);
  if (!value) return 0;
  if (const auto* integer = std::get_if<int32_t>(value)) return *integer;
  return ToInteger(GetFloat(key));
}

Vector4 PropertyValues::GetVector(PropertyKey key) const {
  const Stored* value = Find(key.id);
  const auto* vector = value ? std::get_if<Vector4>(value) : nullptr;
  return vector ? *vector : Vector4();
}

Colour PropertyValues::GetColour(PropertyKey key) const {
  const Vector4 value = GetVector(key);
  return {value.x, value.y, value.z, value.w};
}

Texture* PropertyValues::GetTexture(PropertyKey key) const {
  const Stored* value = Find(key.id);
  const auto* texture = value ? std::get_if<Ref<Texture>>(value) : nullptr;
  return texture ? texture->Get() : nullptr;
}

bool PropertyValues::HasLostTexture(PropertyKey key) const {
  const Stored* value = Find(key.id);
  const auto* texture = value ? std::get_if<Ref<Texture>>(value) : nullptr;
  return texture && texture->WasSet() && !texture->Get();
}

void PropertyValues::SetTexture(PropertyKey key, Texture* texture) {
  Place(key) = Ref<Texture>(texture);
}

Vector4 PropertyValues::ScaleAndOffset(PropertyKey key) const {
  const PropertyKey scale = ScaleKey(key);
  // Without a stored vector the scale must be 1, not the 0 that GetVector() would give.
  return Find(scale.id) ? GetVector(scale) : Vector4{1, 1, 0, 0};
}

Vector2 PropertyValues::GetTextureScale(PropertyKey key) const {
  const Vector4 value = ScaleAndOffset(key);
  return {value.x, value.y};
}

Vector2 PropertyValues::GetTextureOffset(PropertyKey key) const {
  const Vector4 value = ScaleAndOffset(key);
  return {value.z, value.w};
}

void PropertyValues::SetTextureScale(PropertyKey key, Vector2 scale) {
  // The vector is stored as a whole, so the offset is read first and written back. If the defaults
  // have (2, 2, 0.5, 0), setting the scale (3, 3) stores (3, 3, 0.5, 0) here, and later changes to
  // the default offset no longer show.
  const Vector4 value = ScaleAndOffset(key);
  SetVector(ScaleKey(key), {scale.x, scale.y, value.z, value.w});
}

void PropertyValues::SetTextureOffset(PropertyKey key, Vector2 offset) {
  const Vector4 value = ScaleAndOffset(key);
  SetVector(ScaleKey(key), {value.x, value.y, offset.x, offset.y});
}

void Keywords::Enable(std::string_view keyword) {
  // Keeps each keyword in the list once, however often it is enabled; one Disable() is then
  // enough.
  if (!Has(keyword)) m_names.emplace_back(keyword);
}
void Keywords::Disable(std::string_view keyword) {
  std::erase(m_names, keyword);
}
bool Keywords::Has(std::string_view keyword) const {
  return std::ranges::find(m_names, keyword) != m_names.end();
}

namespace {

struct Globals {
  PropertyValues values;
  Keywords keywords;
};
Globals& TheGlobals() {
  return FreshState<Globals>();
}

}  // namespace

PropertyValues& ShaderGlobals::Values() {
  return TheGlobals().values;
}
Keywords& ShaderGlobals::Switches() {
  return TheGlobals().keywords;
}

}  // namespace Engine
