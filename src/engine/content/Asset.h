#pragma once

#include <string>
#include <string_view>

#include "engine/scene/Ref.h"
#include "engine/values/TypeInfoFwd.h"

namespace Engine {

// Forward declarations are all that the headers of assets need.
struct AssetFile;
struct AssetKind;

// Something loaded from content that many may share: a text, a template, a texture, a sound.
// Packages that own a kind register its loader (AssetKinds.h).
class Asset : public Object {
 public:
  static void Describe(TypeInfo<Asset>& type);

  const std::string& Name() const { return m_name; }
  std::string_view DisplayName() const override { return m_name; }
  void SetName(std::string_view name) { m_name = name; }
  // Where templates find it: "UI/Foo/bar". Empty for one that was made while the game ran.
  const std::string& Path() const { return m_path; }
  void SetPath(std::string_view path) { m_path = path; }

  // A named sub-asset, such as a sprite of an atlas: "Atlas/Common#btn_red". Null when there is none.
  virtual Asset* FindPart(std::string_view /*name*/) { return nullptr; }
  // What a copy takes over beside the described fields.
  virtual void TakeContent(const Asset& /*original*/) {}

 protected:
  Asset() = default;

 private:
  std::string m_name, m_path;
};

}  // namespace Engine
