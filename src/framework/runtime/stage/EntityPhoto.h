#pragma once

#include "framework/runtime/entities/NewEntity.h"

namespace Engine {
class Camera;
class RawImage;
class Tween;
}  // namespace Engine

namespace MavoGame {

struct HeroShowCsvData;

// The glide of a portrait's camera between its far view (1) and its near view (0).
class PhotoView {
 public:
  // Nothing while the last glide runs.
  void Change(float seconds, Engine::Callback<void(float)> step);
  void Reset();  // stops, and counts as far again

 private:
  bool isNearView = false;
  std::shared_ptr<Engine::Tween> viewTweener;
};

// One live portrait of a hero: its model and a background with a camera, staged far from everything else and rendered
// into an image. It shows once both are loaded and Show was called. The model dissolves in and out by its materials'
// "_Clip".
class EntityPhoto : public std::enable_shared_from_this<EntityPhoto> {
 public:
  // Stages it and adds it to HeroPhotoMgr. The image may be null.
  static std::shared_ptr<EntityPhoto> Make(Engine::RawImage* image, std::shared_ptr<HeroShowCsvData> csvData);
  ~EntityPhoto() { m_view.Reset(); }

  void Show();
  void RotateBoneEntity(float offsetX);  // in turns
  void ChangeView();
  void SetViewInfoValue(float value);
  // Dissolves out first, unless it is to go at once or has no model yet.
  void DestroyPhoto(Engine::Callback<void()> callBack, bool immediately);
  void Update() {}

 private:
  EntityPhoto() = default;
  int32_t CreatePart(eEntityType type, int32_t resId, int32_t layer, void (EntityPhoto::*onReady)(NewEntity&));
  void OnModelReady(NewEntity& model);
  void OnBackgroundReady(NewEntity& background);
  void ShowHero();
  void Dissolve(float from, float to, float seconds);
  void SetDissolve(float value);
  void DestroyComplete();

  Engine::Ref<Engine::RawImage> m_photoImage;
  std::shared_ptr<HeroShowCsvData> m_data;
  Engine::Ref<Engine::Node> m_photoObject;
  Engine::Ref<Engine::Camera> m_photoCam;
  int32_t m_ModelHandleId = 0, m_BGHandleId = 0;
  bool isDestoryed = false, canShow = false, isLoadModel = false, isLoadScene = false;
  Engine::Callback<void()> OnDestoryFinish;
  std::vector<Engine::Ref<Engine::Renderer>> m_Renders;
  std::shared_ptr<Engine::Tween> dissolveTweener;
  PhotoView m_view;
};

}  // namespace MavoGame
