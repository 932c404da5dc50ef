/*
 * Passes the requests for a stage's scene, music and map data on to SceneMgr, writes the fog into
 * the current scene settings, and shows the ground rectangle as an entity. CViewScene keeps no
 * copy of any of this, so two of its views would act on the same scene. Once a view is destroyed,
 * its requests do nothing and its getters return no value.
 */
#include "fightgame/view/views/CViewScene.h"

#include <utility>

#include "engine/render/SceneSettings.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/scene/FreshState.h"
#include "fightgame/view/views/Placement.h"
#include "framework/runtime/bridge/FGLua.h"
#include "framework/runtime/entities/SoundEntity.h"
#include "framework/runtime/stage/SceneMgr.h"
#include "ui/widgets/older/UiUtil.h"

namespace MavoGame {

// A reference to the stage's own slot, so the caller can also set or clear the view through it.
std::shared_ptr<CViewScene>& CViewScene::OfStage() {
  struct StageScene {
    std::shared_ptr<CViewScene> view;
  };
  return Engine::FreshState<StageScene>().view;
}

void CViewScene::Create(int32_t mapId, Engine::Callback<void()> loaded, std::optional<Ids> roleCsvId,
                        std::optional<Ids> npcCsvId) {
  if (IsDestroyed()) return;
  // Missing hero ids become an empty list, while missing monster ids are passed on as missing, so
  // LoadScene can tell them from an empty list.
  SceneMgr::Required().LoadScene(mapId, std::move(loaded), roleCsvId.value_or(Ids()), std::move(npcCsvId));
}

void CViewScene::CreateRes(int32_t mapId, Engine::Callback<void()> loaded) {
  if (!IsDestroyed()) SceneMgr::Required().LoadRescoue(mapId, std::move(loaded));
}

void CViewScene::OnDestroy() {
  // The manager may already be gone when the view is destroyed, so its absence is no error here.
  if (SceneMgr* scenes = SceneMgr::Instance()) scenes->UnLoadScene(true);
}

void CViewScene::SetBgm(bool bPlay) {
  // A request during the sped-up loading is dropped and not made up for later.
  if (IsDestroyed() || FGLua::SpeedUpInLoading) return;
  if (SoundEntity* music = SceneMgr::Required().GetMusic()) bPlay ? music->Play() : music->Stop(true);
}

std::optional<Engine::Bytes> CViewScene::GetStaticData() const {
  return IsDestroyed() ? std::nullopt : SceneMgr::Required().GetStaticData();
}

std::optional<Engine::Bytes> CViewScene::GetHeightData() const {
  return IsDestroyed() ? std::nullopt : SceneMgr::Required().GetHeightData();
}

void CViewScene::SetScenePos(Engine::Vector3 pos) {
  if (IsDestroyed() || !IsFinite(pos)) return;
  if (NewEntity* model = SceneMgr::Required().GetModel()) model->SetPos(pos);
}

void CViewScene::InitSceneFog(std::string_view fogColor, float fogStartDistance, float fogEndDistance) {
  if (IsDestroyed()) return;
  Engine::SceneSettings& settings = Engine::SceneSettings::current;
  settings.fog = true;
  // The start and end distances count only in linear mode.
  settings.fogMode = Engine::FogMode::Linear;
  settings.fogColour = UiUtil::IntToColor(fogColor);
  settings.fogStart = fogStartDistance;
  settings.fogEnd = fogEndDistance;
}

void CViewScene::UnitSceneFog() {
  if (!IsDestroyed()) Engine::SceneSettings::current.fog = false;
}

void CViewSceneArea::Create(int32_t padding, int32_t width, int32_t height, bool isRed) {
  constexpr int32_t kAreaResource = 200001;
  if (IsDestroyed()) return;
  const auto info = std::make_shared<EntityBaseInfo>();
  info->m_resID = kAreaResource;
  info->m_ilayer = LayerForBuild();
  // Turned flat, the sprite has its width along x and its height along z.
  info->m_vRotate = {90, 0, 0};
  // Padding 40 gives scale 2. A width of 10 then becomes a sprite size of 5, which the scale
  // brings back to 10, so only the border grows.
  const float scale = static_cast<float>(padding) / 20;
  const auto shape = [=](std::shared_ptr<NewEntity> area) {
    // The middle of the rectangle, slightly above height 0 so that it doesn't coincide with the
    // ground.
    area->SetPos({static_cast<float>(width) / 2, 0.01f, static_cast<float>(height) / 2});
    area->SetScale({scale, scale, scale});
    auto* sprite = area->m_object ? area->m_object->Get<Engine::SpriteRenderer>() : nullptr;
    if (!sprite) return;
    // Padding 0 would divide by zero.
    if (scale != 0) sprite->SetSize({static_cast<float>(width) / scale, static_cast<float>(height) / scale});
    sprite->colour = isRed ? Engine::Colour(1, 0, 0, 0.6f) : Engine::Colour(0, 1, 0, 0.2f);
  };
  AddEnt(EntityMgr::Required().CreateEntity(eEntityType::eNone, info, shape));
}

}  // namespace MavoGame
