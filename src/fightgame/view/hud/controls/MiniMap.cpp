/*
 * Turns places of the map into places on the minimap's picture, and moves the hero's arrow, the
 * object icons and the picture itself by them. MapInit has to run first, since it finds the nodes
 * and collects the icon templates; MapInitData then replaces the picture's size and sets the
 * bounds that GetMapLocalPos works with. After that, events add, move and remove icons by uid,
 * while RefreshMapNew and RefreshMap both end in FollowHero.
 */
#include "fightgame/view/hud/controls/MiniMap.h"

#include <cmath>
#include <optional>

#include "engine/canvas/Image.h"
#include "engine/content/Instantiate.h"
#include "engine/device/ContentMistakes.h"
#include "engine/scene/NodeRectangle.h"
#include "engine/scene/Scene.h"
#include "engine/values/Conversion.h"
#include "engine/values/Numbers.h"
#include "fightgame/client/entry/StageStatics.h"
#include "fightgame/sim/creatures/CMonster.h"
#include "fightgame/view/hud/HudParts.h"
#include "fightgame/view/hud/controls/BattleControlModule.h"
#include "fightgame/view/panels/UIBase.h"
#include "fightgame/view/views/Placement.h"
#include "framework/config/stage/MapTables.h"
#include "framework/runtime/FightTable.h"

namespace MavoGame {

void MiniMap::MapInit() {
  Engine::Ref<Engine::Node> mask, templates;
  m_screen.FindParts({{"panel/dynamic/Map/Mask", mask},
                      {"panel/dynamic/Map/Mask/MapImage", MiniMapImage},
                      {"panel/dynamic/Map/Mask/MapImage/PlayerIcon", mainPlayerIcon},
                      {"panel/dynamic/Map/Mask/MapImage/IconTemplateRoot", templates}});
  MapImage = Hud::NodeOf(MiniMapImage);
  if (mask && mask->Rect()) MaskSize = mask->Rect()->Size();
  if (MiniMapImage) MapImageSize = MiniMapImage->Rect().Size();
  if (!templates) return;
  for (Engine::Node* icon : templates->Children()) {
    // The name of a template's node is its object type: a child named 3 serves objects of type 3.
    // Other names are reported and skipped.
    if (const std::optional<int32_t> objectType = Engine::ReadInt32(icon->Name())) {
      MapIconDic.Set(*objectType, icon);
    } else {
      Engine::ReportMistake("IconTemplateRoot下的节点名不为整数");
    }
  }
}

void MiniMap::MapInitData() {
  const BattleControlModule* module = BattleControlModule::Registered();
  // Without a module or a scene id nothing changes, and isInitMiniMap stays as it was, so the call
  // can be repeated later.
  const int32_t sceneId = module ? module->GetSceneId() : -1;
  if (sceneId == -1) return;
  isInitMiniMap = true;
  const auto map = FightTable<CsvMapCfg>(eAC_CsvMapCfg)->GetMapInfoCSV(sceneId);
  if (!map) return;
  MiniMapOriginalPoint = {map->Mini_MinPosX, map->Mini_MinPosY};
  MiniMapWorldSize = {map->Mini_SizeX, map->Mini_SizeY};
  // The table's size replaces the one that MapInit read from the node, and the node is resized to
  // match, so that picture and icons share one scale.
  MapImageSize = {static_cast<float>(map->m_MapWidth), static_cast<float>(map->m_MapHight)};
  if (MiniMapImage) MiniMapImage->Rect().SetSize(MapImageSize);
  Hud::LoadTexture(MiniMapImage.Get(), map->Mini_ResId);
}

void MiniMap::OnMiniMapInfo(const Engine::Value& obj) {
  const auto* info = static_cast<const MiniMapObjectInfo*>(RecordFrom(obj, Engine::ClassOf<MiniMapObjectInfo>()));
  if (info) OnMiniMapInfoNew(info->eventType, info->ObjectType, info->uid, info->curPos);
}

// Events that don't fit are ignored: a second arrival of a known uid keeps the first icon, and a
// move or departure of an unknown one does nothing.
void MiniMap::OnMiniMapInfoNew(int32_t eventType, int32_t objectType, int64_t uid, Engine::Vector2 curPos) {
  const Engine::Ref<Engine::Node>* icon = instantMapIconDic.Find(uid);
  if (eventType == MiniMapObjectInfo::kEntered && !icon) {
    AddIcon(objectType, uid, curPos);
  } else if (eventType == MiniMapObjectInfo::kLeft && icon) {
    // The pointer leads into the dictionary, so it is used before Remove drops the entry.
    Engine::Destroy(*icon);
    instantMapIconDic.Remove(uid);
  } else if (eventType == MiniMapObjectInfo::kMoved && icon) {
    PlaceIcon(*icon, curPos);
  }
}

void MiniMap::AddIcon(int32_t objectType, int64_t uid, Engine::Vector2 position) {
  const Engine::Ref<Engine::Node>* original = MapIconDic.Find(objectType);
  // An object without a template is not recorded, so its later moves are ignored too.
  if (!original || !*original || !MapImage) return;
  Engine::Node* icon = Engine::Instantiate(**original, MapImage);
  Hud::ShowByScale(icon, true);
  PlaceIcon(icon, position);
  instantMapIconDic.Set(uid, icon);
}

void MiniMap::PlaceIcon(Engine::Node* icon, Engine::Vector2 position) const {
  if (icon && IsFinite(position)) icon->SetLocalPosition(GetMapLocalPos(position));
}

// Halves the map units to get scene units, then scales them to the picture. With origin -50, size
// 100 and a picture 400 wide, 60 becomes 30 and lands at (30 + 50) / 100 * 400 = 320. A size of 0
// gives 0 and avoids the division; places outside the bounds are not clamped.
Engine::Vector3 MiniMap::GetMapLocalPos(Engine::Vector2 pos) const {
  const auto along = [](float mapUnits, float origin, float worldSize, float imageSize) {
    return worldSize == 0 ? 0 : (mapUnits * 0.5f - origin) / worldSize * imageSize;
  };
  return {along(pos.x, MiniMapOriginalPoint.x, MiniMapWorldSize.x, MapImageSize.x),
          along(pos.y, MiniMapOriginalPoint.y, MiniMapWorldSize.y, MapImageSize.y)};
}

void MiniMap::RefreshMapNew() {
  Engine::Vector2 position, direction;
  if (const BattleControlModule* module = BattleControlModule::Registered()) module->GetMasterInfo(position, direction);
  FollowHero(position, direction);
}

void MiniMap::RefreshMap() {
  const CPlayer* hero = isInitMiniMap ? CPlayerMgr::GetMaster() : nullptr;
  if (hero) FollowHero(hero->GetPos().ToVector2(), hero->GetDir().ToVector2());
}

void MiniMap::FollowHero(Engine::Vector2 position, Engine::Vector2 direction) {
  // A zero vector counts as no data, which is how RefreshMapNew arrives here without a module. The
  // map then stays where it was.
  for (const Engine::Vector2 vector : {position, direction}) {
    if (!IsFinite(vector) || vector == Engine::Vector2()) return;
  }
  const Engine::Vector3 onMap = GetMapLocalPos(position);
  if (mainPlayerIcon) {
    mainPlayerIcon->SetLocalPosition(onMap);
    mainPlayerIcon->SetLocalEuler({0, 0, std::atan2(direction.y, direction.x) * Engine::kDegrees});
  }
  // The arrow is a child of the picture, so this shift cancels its offset. With a mask of 200 by
  // 200 and the hero at (320, 100), the picture goes to (-220, 0) and the arrow appears at (100,
  // 100).
  if (MapImage) MapImage->SetLocalPosition(Engine::Vector3(MaskSize * 0.5f) - onMap);
}

}  // namespace MavoGame
