#pragma once

#include <cstdint>
#include <memory>

#include "engine/scene/Component.h"
#include "engine/scene/Node.h"
#include "engine/values/TypeInfoFwd.h"

namespace MavoGame {

class Resource;

bool IsPictureResource(int32_t resId);  // a miss is not logged

// Loads a picture of the resource list into its node's image or raw image, and holds it until the node gets another one
// or goes. The last request wins.
class ItemPicture final : public Engine::Component {
 public:
  // An id that is no picture only gives the one before it back.
  static void Show(Engine::Node& node, int32_t resId);

  void OnCreated() override;  // the copy of an item holds the picture too
  static void Describe(Engine::TypeInfo<ItemPicture>& type);

 private:
  void AtDestruction() override { Release(); }
  void Load();
  void Release();
  void Put(const Resource* picture);

  int32_t m_resId = 0;
  std::shared_ptr<Resource> m_resource;
};

}  // namespace MavoGame
