/*
 * Swaps the picture on a node and keeps the resource behind it balanced between loading and
 * unloading. Show clears and releases the old picture before it requests the new one, and the
 * answer arrives in a callback that fills whichever image component the node has. m_resId says
 * what is wanted, m_resource what is held.
 */
#include "fightgame/view/widgets/ItemPicture.h"

#include <utility>

#include "engine/canvas/Image.h"
#include "engine/render/Sprite.h"
#include "engine/render/Texture.h"
#include "framework/config/csv/ResourceList.h"
#include "framework/runtime/resources/ResourceFactory.h"

namespace MavoGame {

bool IsPictureResource(int32_t resId) {
  if (resId <= 0 || !ResourceFactory::Instance()) return false;
  const std::shared_ptr<ResInfo>* info = ResourceList::Table()->m_mapIDResInfo.Find(resId);
  return info && *info && ((*info)->iType == ResType::IconResource || (*info)->iType == ResType::TextureResource);
}

void ItemPicture::Show(Engine::Node& node, int32_t resId) {
  if (!IsPictureResource(resId)) resId = 0;
  // Clearing never adds the component to a node that has none.
  ItemPicture* picture = resId != 0 ? node.GetOrAdd<ItemPicture>() : node.Get<ItemPicture>();
  if (!picture || picture->m_resId == resId) return;
  // Has to run while m_resId is still the old id, since Put keeps the template's picture when it
  // is 0.
  picture->Put(nullptr);
  picture->Release();
  picture->m_resId = resId;
  picture->Load();
}

void ItemPicture::OnCreated() {
  if (!m_resource) Load();
}

void ItemPicture::Load() {
  if (!IsPictureResource(m_resId)) return;
  const auto onLoaded = [this](const std::shared_ptr<Resource>& resource) {
    // An answer to an earlier request no longer matches m_resource and is dropped.
    if (resource && resource == m_resource) Put(resource.get());
  };
  m_resource = ResourceFactory::Required().LoadResource(m_resId, {this, onLoaded});
}

void ItemPicture::Release() {
  if (m_resource && ResourceFactory::Instance())
    ResourceFactory::Instance()->UnLoadResource(std::exchange(m_resource, {}));
}

void ItemPicture::Put(const Resource* picture) {
  if (!picture && m_resId == 0) return;  // what the template shows stays until the first picture is there
  if (auto* image = GetNode().Get<Engine::Image>()) {
    image->SetSprite(picture ? picture->GetAsset<Engine::Sprite>() : nullptr);
  } else if (auto* rawImage = GetNode().Get<Engine::RawImage>()) {
    rawImage->SetTexture(picture ? picture->GetAsset<Engine::Texture2D>() : nullptr);
  }
}

}  // namespace MavoGame
