/*
 * Gives the texts by which pools are found, and the three device levels. PoolTable matches a key
 * by its characters, so a constant and a plain text of the same spelling find the same pool. The
 * numbers of RESOURCE_LEVEL matter as well: ResMgr subtracts them from 2 to get the quality level,
 * so the order low, medium, high must stay.
 */
#pragma once

#include <cstdint>

#include "engine/values/TypeInfoFwd.h"

// The keys of ResMgr's pools. "Atlas" and "CityCommander" have no pool.
struct POOL_TYPE {
  static constexpr const char* View = "View";
  static constexpr const char* Prefab = "Prefab";
  static constexpr const char* Map = "Map";
  static constexpr const char* Effect = "Effect";
  static constexpr const char* Controller = "Controller";
  static constexpr const char* Charactor = "Charactor";
  static constexpr const char* Scene = "Scene";
  static constexpr const char* BattleScene = "BattleScene";
  // Build compares each row with this key and with CityBubble, to leave those two pools without a
  // remove_func.
  static constexpr const char* Texture = "Texture";
  static constexpr const char* UGUITexture = "UGUITexture";
  static constexpr const char* SLGCharactor = "SLGCharactor";
  static constexpr const char* GuideCharacter = "GuideCharacter";
  // GetPool returns null for this key, and Load logs an error and drops the callback.
  static constexpr const char* Atlas = "Atlas";
  static constexpr const char* Music = "Music";
  // The text differs from the constant's name: a lookup with "Character_Sketch" finds no pool.
  static constexpr const char* Character_Sketch = "CharSketch";
  static constexpr const char* Materials = "Materials";
  static constexpr const char* WalkPeople = "WalkPeople";
  static constexpr const char* MapData = "MapData";
  static constexpr const char* CityBubble = "CityBubble";
  static constexpr const char* SpriteAtlas = "SpriteAtlas";
  static constexpr const char* CityBuilding = "CityBuilding";
  static constexpr const char* CityCommander = "CityCommander";
  static constexpr const char* Soldier = "Soldier";
  static constexpr const char* Hero = "Hero";
  static constexpr const char* Commander = "Commander";
  static constexpr const char* BattleSkill = "BattleSkill";
  static constexpr const char* CommonAsset = "CommonAsset";
  static constexpr const char* MarchCommonAsset = "MarchCommonAsset";
  static constexpr const char* Commander3D = "Commander3D";
  static constexpr const char* RTSBattleEffect = "RTSBattleEffect";
  static constexpr const char* Video = "Video";
  static constexpr const char* Walker = "Walker";
  static constexpr const char* RPGCharactor = "RPGCharactor";

  static void Describe(Engine::TypeInfo<POOL_TYPE>& type);
};

// How much the device can take. It doesn't choose the assets that are loaded.
enum class RESOURCE_LEVEL : int32_t { low, medium, high };
