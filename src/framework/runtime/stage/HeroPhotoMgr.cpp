/*
 * Passes the screen from one portrait to the next. ShowPhoto makes the new one and sends the old
 * one away; the old one's end calls ShowNextPhoto, which moves the new one up and shows it. The
 * camera's view is one value kept here and handed to the current portrait on each update, so it
 * carries over to the next.
 */
#include "framework/runtime/stage/HeroPhotoMgr.h"

#include "engine/canvas/Image.h"
#include "framework/config/combat/HeroTables.h"

namespace MavoGame {

void HeroPhotoMgr::Init() {
  m_view.Reset();
  cameraDisValue = 1;
}

void HeroPhotoMgr::Update(float /*fTime*/, float /*fDTime*/) {
  if (curPhoto) curPhoto->SetViewInfoValue(cameraDisValue);
}

void HeroPhotoMgr::SetRawImage(Engine::RawImage* image) {
  rawImage = image;
}

void HeroPhotoMgr::ShowPhoto(std::shared_ptr<HeroShowCsvData> data) {
  if (!data) throw Engine::NullReference("a portrait needs a row of the hero-show table");
  camTurnDuration = data->CamTurnDuration;
  // Both set means the first is still dissolving. The null function replaces the one that would
  // have called ShowNextPhoto.
  if (curPhoto && nextPhoto) {
    for (std::shared_ptr<EntityPhoto>* photo : {&curPhoto, &nextPhoto})
      std::exchange(*photo, nullptr)->DestroyPhoto(nullptr, true);
  }
  nextPhoto = EntityPhoto::Make(rawImage, std::move(data));
  // nextPhoto must be set by now: without a loaded model the old portrait ends inside
  // DestroyPhoto, and ShowNextPhoto runs before that returns.
  if (const std::shared_ptr<EntityPhoto> shown = curPhoto) {
    shown->DestroyPhoto([this] { ShowNextPhoto(); }, false);
  } else {
    ShowNextPhoto();
  }
}

void HeroPhotoMgr::ShowNextPhoto() {
  curPhoto = std::exchange(nextPhoto, nullptr);
  if (curPhoto) curPhoto->Show();
}

void HeroPhotoMgr::RotatePhoto(float offsetX) {
  if (curPhoto) curPhoto->RotateBoneEntity(offsetX);
}

void HeroPhotoMgr::ChangePhotoView() {
  m_view.Change(camTurnDuration, [this](float value) { cameraDisValue = value; });
}

void HeroPhotoMgr::ResetData() {
  for (const std::shared_ptr<EntityPhoto>& photo : std::exchange(m_listPohot, {})) photo->DestroyPhoto(nullptr, true);
  curPhoto = nextPhoto = nullptr;
  rawImage = nullptr;
}

}  // namespace MavoGame
