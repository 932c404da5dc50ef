#pragma once

#include <string>
#include <string_view>

#include "engine/scene/Ref.h"

namespace Engine {

// Something loaded from content that many may share: a text, a template, a texture, a sound.
// Packages that own a kind register its loader (AssetKinds.h).
class Asset : public Object {
 public:
  const std::string& Name() const { return m_name; }
  std::string_view DisplayName() const override { return m_name; }
  void SetName(std::string_view name) { m_name = name; }

 protected:
  Asset() = default;

 private:
  std::string m_name;
};

}  // namespace Engine
