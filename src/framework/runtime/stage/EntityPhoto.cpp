/*
 * Builds a portrait from two entities that load independently, and takes it down again. Make
 * starts both loads; their answers and Show each end in ShowHero, which does nothing until the
 * last of the three has come, so their order is free. DestroyPhoto closes that gate, plays the
 * entrance dissolve backwards and ends in DestroyComplete, which gives everything back, calls the
 * waiting function and leaves the manager's list. Answers and dissolve steps hold the portrait
 * weakly, so a late one neither keeps it alive nor touches a dead one.
 */
#include "framework/runtime/stage/EntityPhoto.h"

#include "base/runtime/OverrideFunction.h"
#include "core/settings/Const.h"
#include "engine/animation/Animator.h"
#include "engine/canvas/Image.h"
#include "engine/device/ContentMistakes.h"
#include "engine/motion/Tweens.h"
#include "engine/render/Camera.h"
#include "engine/render/RenderTexture.h"
#include "engine/render/Renderer.h"
#include "engine/scene/NodeRectangle.h"
#include "engine/scene/Scene.h"
#include "framework/config/combat/HeroTables.h"
#include "framework/runtime/bridge/FightPresentation.h"
#include "framework/runtime/entities/EntityMgr.h"
#include "framework/runtime/entities/SoundMgr.h"
#include "framework/runtime/stage/HeroPhotoMgr.h"

namespace MavoGame {
namespace {

// Along x, so that no portrait's camera sees another.
float NextPhotoPosition() {
  constexpr int32_t kDistance = 100;
  struct State {
    int32_t m_photoPos = kDistance;
  };
  int32_t& next = Engine::FreshState<State>().m_photoPos;
  // The old value is handed out while the next is stored: 100, then 200, then 300. A place isn't
  // given back when its portrait goes.
  return static_cast<float>(std::exchange(next, next + kDistance));
}

// With the anchors in the parent's opposite corners and no size of its own to add, the rectangle
// follows the parent's size.
void StretchOverParent(Engine::Node& node) {
  Engine::NodeRectangle* rectangle = node.Rect();
  if (!rectangle) return;
  rectangle->SetAnchorMin({0, 0});
  rectangle->SetAnchorMax({1, 1});
  rectangle->SetAnchoredPosition({});
  rectangle->SetSizeDelta({});
}

void SetUpPhotoCamera(Engine::Camera& camera, const HeroShowCsvData& data) {
  constexpr int32_t kOrthographic = 2;
  camera.cullingMask = 1 << eEL_Dynamic | 1 << eEL_Default;
  camera.depth = -1;
  camera.farPlane = data.CamFarPlane;
  // Zero alpha leaves the picture transparent wherever neither model nor background is drawn.
  camera.background = {0, 0, 0, 0};
  camera.clear = Engine::CameraClear::Colour;
  camera.usesOcclusion = false;
  // A picture that a window shows would be covered by that window.
  if (!camera.Target()) FightPresentation::Current().AddUIOverlyCameraToCamera(camera);
  camera.isOrthographic = data.CamProjection == kOrthographic;
  camera.fieldOfView = data.CamFOV;
  camera.GetNode().SetLocalPosition(data.CamPos);
  camera.GetNode().SetLocalEuler(data.CamRotation);
  // Stays off until ShowHero, since the background may arrive before the model does or before Show
  // is called.
  camera.SetEnabled(false);
}

}  // namespace

// Counts from the present end to the other: 1 to 0 when far, 0 to 1 when near. The flag turns only
// on completion, so it names the end last reached. The tween holds a plain pointer to this view,
// so the owner must call Reset before the view goes.
void PhotoView::Change(float seconds, Engine::Callback<void(float)> step) {
  if (viewTweener && viewTweener->IsPlaying()) return;
  const float from = isNearView ? 0 : 1;
  viewTweener =
      Engine::Tweens::Count(from, 1 - from, seconds, std::move(step))->OnComplete([this] { isNearView = !isNearView; });
}

// Calls no step, so whoever stored the last value keeps it and has to set it back himself, as
// HeroPhotoMgr::Init does.
void PhotoView::Reset() {
  if (viewTweener) std::exchange(viewTweener, nullptr)->Kill();
  isNearView = false;
}

// ---- Staging ----

std::shared_ptr<EntityPhoto> EntityPhoto::Make(Engine::RawImage* image, std::shared_ptr<HeroShowCsvData> csvData) {
  if (!csvData) throw Engine::NullReference("a portrait needs a row of the hero-show table");
  // The constructor is private, out of reach of make_shared. The shared pointer must exist before
  // CreatePart, which takes weak_from_this.
  const std::shared_ptr<EntityPhoto> photo(new EntityPhoto());
  photo->m_data = csvData;
  photo->m_photoImage = image;
  if (image) StretchOverParent(image->GetNode());
  photo->m_photoObject = Engine::Node::Make("photo_" + std::to_string(csvData->ResId));
  photo->m_photoObject->SetPosition({NextPhotoPosition(), 0, 0});
  const int32_t modelLayer = Const::IsBVersion() ? eEL_UI : eEL_Dynamic;
  photo->m_ModelHandleId =
      photo->CreatePart(eEntityType::eBoneEntity, csvData->ResId, modelLayer, &EntityPhoto::OnModelReady);
  photo->m_BGHandleId =
      photo->CreatePart(eEntityType::eNone, csvData->BG_ResId, eEL_Default, &EntityPhoto::OnBackgroundReady);
  // The manager's list is an owner of the portrait until DestroyComplete removes it, and it lets
  // ResetData reach each one that is still there.
  HeroPhotoMgr::Required().Add(photo);
  return photo;
}

// Starts one load and returns its handle. Passing the handler as a member pointer lets both parts
// share one guard: the answer is dropped if the portrait is gone, or if it still exists but has
// been taken down.
int32_t EntityPhoto::CreatePart(eEntityType type, int32_t resId, int32_t layer,
                                void (EntityPhoto::*onReady)(NewEntity&)) {
  auto info = std::make_shared<EntityBaseInfo>();
  info->m_resID = resId;
  info->m_ilayer = layer;
  return EntityMgr::Required().CreateEntity(
      type, info, [weak = weak_from_this(), onReady](std::shared_ptr<NewEntity> entity) {
        if (const std::shared_ptr<EntityPhoto> photo = weak.lock(); photo && !photo->isDestoryed)
          ((*photo).*onReady)(*entity);
      });
}

void EntityPhoto::OnModelReady(NewEntity& model) {
  model.SetParent(m_photoObject, true);
  model.SetLocalPos(m_data->ResPosition);
  model.SetRot(Engine::Quaternion::FromEuler(m_data->ResRotation));
  model.SetScale(m_data->ResScale);
  if (model.m_object) {
    for (Engine::Renderer* renderer : model.m_object->GetAllBelow<Engine::Renderer>()) m_Renders.emplace_back(renderer);
  }
  // Starts wholly dissolved, so the model can't be seen before the entrance counts "_Clip" from 1
  // down to 0.
  SetDissolve(1);
  isLoadModel = true;
  ShowHero();
  for (const int32_t entranceSound : {400072, 400073}) SoundMgr::Required().PlaySound(entranceSound);
}

void EntityPhoto::OnBackgroundReady(NewEntity& background) {
  background.SetParent(m_photoObject, true);
  Engine::Node* cameraNode = background.m_object ? background.m_object->Find("Camera") : nullptr;
  m_photoCam = cameraNode ? cameraNode->Get<Engine::Camera>() : nullptr;
  if (m_photoCam) {
    SetUpPhotoCamera(*m_photoCam, *m_data);
  } else {
    Engine::ReportMistake("The portrait background " + std::to_string(m_data->BG_ResId) +
                          " has no child \"Camera\" with a camera");
  }
  // Set without a camera too; otherwise the portrait would wait for it forever and the model's
  // entrance would never start.
  isLoadScene = true;
  ShowHero();
}

// ---- Showing ----

void EntityPhoto::Show() {
  canShow = true;
  ShowHero();
}

// The gate for the entrance. Called after each of the three conditions may have become true, it
// passes on the last call, whichever that is.
void EntityPhoto::ShowHero() {
  if (isDestoryed || !canShow || !isLoadModel || !isLoadScene) return;
  if (m_photoImage) {
    m_photoImage->SetTexture(m_photoCam ? m_photoCam->Target() : nullptr);
    OverrideFunction::SetActiveNew(m_photoImage.Get(), true);
  }
  if (m_photoCam) m_photoCam->SetEnabled(true);
  // Looked up by handle each time, because a kept pointer could outlive the entity.
  const NewEntity* model = EntityMgr::Required().Find(m_ModelHandleId);
  if (auto* animator = model && model->m_object ? model->m_object->GetBelow<Engine::Animator>() : nullptr)
    animator->Play(m_data->EnterAnimaton);
  Dissolve(1, 0, m_data->EnterTime);
}

void EntityPhoto::Dissolve(float from, float to, float seconds) {
  // Two running tweens would write "_Clip" in turn, for instance when the exit begins before the
  // entrance is over.
  if (dissolveTweener) dissolveTweener->Kill();
  dissolveTweener = Engine::Tweens::Count(from, to, seconds, [weak = weak_from_this()](float value) {
    if (const std::shared_ptr<EntityPhoto> photo = weak.lock()) photo->SetDissolve(value);
  });
}

void EntityPhoto::SetDissolve(float value) {
  if (!EntityMgr::Required().Find(m_ModelHandleId)) return;  // the renderers may be somebody else's by now
  for (Engine::Renderer* renderer : m_Renders) {
    if (!renderer) continue;
    for (Engine::Material* material : renderer->OwnMaterials()) {
      if (material) material->SetFloat("_Clip", value);
    }
  }
}

// The offset is added to the present rotation about y: 0.25 turns the model by 90 degrees. Before
// the model is there, the call does nothing.
void EntityPhoto::RotateBoneEntity(float offsetX) {
  NewEntity* model = isLoadModel ? EntityMgr::Required().Find(m_ModelHandleId) : nullptr;
  if (model) model->SetRot(Engine::Quaternion::FromEuler(model->GetRotate() + Engine::Vector3(0, offsetX * 360, 0)));
}

// The step holds a plain pointer to the portrait; that holds because both DestroyComplete and the
// destructor reset the view.
void EntityPhoto::ChangeView() {
  m_view.Change(m_data->CamTurnDuration, {this, &EntityPhoto::SetViewInfoValue});
}

// Blends linearly: 1 is the far view, 0 the near one, and 0.25 a quarter far and three quarters
// near. Angles are blended as plain numbers, so halfway between 350 and 10 is 180, not 0; the
// table's two rotations should lie on the same side.
void EntityPhoto::SetViewInfoValue(float value) {
  if (!m_photoCam) return;
  m_photoCam->GetNode().SetLocalPosition(m_data->CamFarPos * value + m_data->CamNearPos * (1 - value));
  m_photoCam->GetNode().SetLocalEuler(m_data->CamFarRotation * value + m_data->CamNearRotation * (1 - value));
}

// ---- The end ----

void EntityPhoto::DestroyPhoto(Engine::Callback<void()> callBack, bool immediately) {
  if (isDestoryed) return;
  // A second call during the exit replaces the function of the first. ShowPhoto relies on this:
  // passing null keeps the earlier request from bringing up the next portrait.
  OnDestoryFinish = std::move(callBack);
  canShow = false;  // a background that arrives now would start the entrance in place of the exit
  if (immediately || !isLoadModel) return DestroyComplete();
  Dissolve(0, 1, m_data->ExitTime);
  // Attached to the tween that Dissolve has just made; the entrance tween it replaced was killed
  // there.
  dissolveTweener->OnComplete([weak = weak_from_this()] {
    if (const std::shared_ptr<EntityPhoto> photo = weak.lock()) photo->DestroyComplete();
  });
}

void EntityPhoto::DestroyComplete() {
  // The function called below may let go of curPhoto, and Remove drops the list's pointer. Without
  // this one the object could die in the middle of its own method.
  const std::shared_ptr<EntityPhoto> self = shared_from_this();
  // Set first, so that a part whose load answers from here on is ignored.
  isDestoryed = true;
  if (Engine::RawImage* image = std::exchange(m_photoImage, nullptr)) {
    OverrideFunction::SetActiveNew(image, false);
    image->SetTexture(nullptr);
  }
  if (Engine::Camera* camera = std::exchange(m_photoCam, nullptr)) camera->SetTarget(nullptr);
  Engine::Destroy(m_photoObject);
  // Pooling takes the model out from under the doomed root.
  EntityMgr::Required().RemoveEntity(std::exchange(m_ModelHandleId, 0), true, true);
  EntityMgr::Required().RemoveEntity(std::exchange(m_BGHandleId, 0), false, true);
  if (dissolveTweener) dissolveTweener->Kill();
  m_view.Reset();
  // Comes after the image was cleared, because the function may show the next portrait in that
  // same image, and clearing it later would wipe the new picture.
  std::exchange(OnDestoryFinish, nullptr)();
  HeroPhotoMgr::Required().Remove(self);
}

}  // namespace MavoGame
