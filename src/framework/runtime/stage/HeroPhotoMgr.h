#pragma once

#include "base/runtime/Singleton.h"
#include "framework/runtime/stage/EntityPhoto.h"

namespace MavoGame {

// Decides which hero portrait is shown. A new one waits until the one before it has dissolved; a third that comes
// meanwhile replaces both at once.
class HeroPhotoMgr : public ServerSingleton<HeroPhotoMgr> {
 public:
  void Init() override;
  void Update(float fTime, float fDTime) override;
  void Destroy() override { ResetData(); }

  void SetRawImage(Engine::RawImage* image);  // in which new portraits show
  void ShowPhoto(std::shared_ptr<HeroShowCsvData> data);
  void RotatePhoto(float offsetX);  // in turns
  void ChangePhotoView();           // between far and near
  void ResetData();

  // For the portraits themselves.
  void Add(std::shared_ptr<EntityPhoto> p) { m_listPohot.push_back(std::move(p)); }
  void Remove(const std::shared_ptr<EntityPhoto>& p) { std::erase(m_listPohot, p); }

  static void Describe(Engine::TypeInfo<HeroPhotoMgr>& type);

  Engine::Ref<Engine::RawImage> rawImage;

 private:
  void ShowNextPhoto();

  std::vector<std::shared_ptr<EntityPhoto>> m_listPohot;
  std::shared_ptr<EntityPhoto> curPhoto, nextPhoto;
  PhotoView m_view;
  float cameraDisValue = 1;
  float camTurnDuration = 1;
};

}  // namespace MavoGame
