#pragma once

#include <optional>
#include <string_view>
#include <vector>

#include "engine/values/Callback.h"
#include "engine/values/Value.h"
#include "fightgame/view/views/CViewBase.h"

namespace MavoGame {

// The scene of a stage with its music and fog. SceneMgr holds scene and music; destroying the view unloads them.
class CViewScene : public CViewBase {
 public:
  using Ids = std::vector<int32_t>;

  static std::shared_ptr<CViewScene>& OfStage();  // that of the running stage, or null

  // The ids are those of the heroes and monsters whose resources are loaded with the scene (SceneMgr::LoadScene).
  void Create(int32_t mapId, Engine::Callback<void()> loaded, std::optional<Ids> roleCsvId,
              std::optional<Ids> npcCsvId);
  void CreateRes(int32_t mapId, Engine::Callback<void()> loaded);  // only the scene's preloads

  // Plays or stops the scene's music.
  void SetBgm(bool bPlay);
  // The scene's map of walls, as bytes; nil without one.
  std::optional<Engine::Bytes> GetStaticData() const;
  // The scene's heights, as bytes; nil without any.
  std::optional<Engine::Bytes> GetHeightData() const;
  // Moves the scene's model.
  void SetScenePos(Engine::Vector3 pos);
  // Fog of that colour, between two distances from the camera.
  void InitSceneFog(std::string_view fogColor, float fogStartDistance, float fogEndDistance);
  // Ends the fog.
  void UnitSceneFog();

  static void Describe(Engine::TypeInfo<CViewScene>& type);

 private:
  void OnDestroy() override;
};

// A red or green rectangle on the ground, from the origin to (width, height).
class CViewSceneArea : public CViewBase {
 public:
  void Create(int32_t padding, int32_t width, int32_t height, bool isRed);  // the padding scales the sprite's border

  static void Describe(Engine::TypeInfo<CViewSceneArea>& type);
};

}  // namespace MavoGame
