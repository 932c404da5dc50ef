#pragma once

#include <cstdint>

#include "engine/scene/Ref.h"
#include "engine/values/Dictionary.h"
#include "engine/values/Vectors.h"

namespace Engine {
class Image;
class Node;
class Value;
}  // namespace Engine

namespace MavoGame {

class UIBase;

// The minimap of UIPanelBattleControl: a picture that scrolls under a mask so that the local hero's arrow stays in the
// middle, and an icon for each tracked object. Icons stay until they are removed, also while the screen is hidden.
// Positions come in map units.
class MiniMap {
 public:
  // Finds the parts of the mini map. The program calls it.
  void MapInit();
  void MapInitData();  // takes bounds and picture from the row of the scripts' scene id

  void OnMiniMapInfo(const Engine::Value& obj);  // a MiniMapObjectInfo
  // Adds an object's icon (event 0), removes it (1) or moves it (2). `curPos` is in map units.
  void OnMiniMapInfoNew(int32_t eventType, int32_t objectType, int64_t uid, Engine::Vector2 curPos);
  // Where a place of the map, in map units, lies on the picture.
  Engine::Vector3 GetMapLocalPos(Engine::Vector2 pos) const;

  void RefreshMapNew();  // follows the hero that the scripts report; the program calls it in each frame
  void RefreshMap();     // moves the map to the stage's local hero once

  bool isInitMiniMap = false;
  Engine::Vector2 MaskSize, MapImageSize;
  Engine::Vector2 MiniMapOriginalPoint, MiniMapWorldSize;  // what the picture shows, in scene units
  Engine::Ref<Engine::Node> MapImage, mainPlayerIcon;
  Engine::Ref<Engine::Image> MiniMapImage;
  Engine::Dictionary<int32_t, Engine::Ref<Engine::Node>> MapIconDic;         // templates, by object type
  Engine::Dictionary<int64_t, Engine::Ref<Engine::Node>> instantMapIconDic;  // by uid

 protected:
  explicit MiniMap(UIBase& screen) : m_screen(screen) {}
  ~MiniMap() = default;

 private:
  void AddIcon(int32_t objectType, int64_t uid, Engine::Vector2 position);
  void PlaceIcon(Engine::Node* icon, Engine::Vector2 position) const;
  void FollowHero(Engine::Vector2 position, Engine::Vector2 direction);

  UIBase& m_screen;
};

}  // namespace MavoGame
