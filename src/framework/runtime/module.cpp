/*
 * Enters the fight runtime's classes in a class registry, in four groups: resources with their
 * factory and download helper, entities with their managers, the managers of the stage, and the
 * bridge. It keeps no state and only adds to the registry it is given.
 */
#include "framework/runtime/module.h"

#include "engine/values/TypeInfo.h"
#include "framework/runtime/bridge/FGDocmData.h"
#include "framework/runtime/bridge/FGLua.h"
#include "framework/runtime/bridge/GameArchiveNode.h"
#include "framework/runtime/bridge/StartGamePara.h"
#include "framework/runtime/bridge/UtilFGNotifyLua.h"
#include "framework/runtime/entities/BattleEntity.h"
#include "framework/runtime/entities/CEffectMgr.h"
#include "framework/runtime/entities/EffectEntity.h"
#include "framework/runtime/entities/EntityMgr.h"
#include "framework/runtime/entities/KeyMgr.h"
#include "framework/runtime/entities/SceneEntity.h"
#include "framework/runtime/entities/ShaderMgr.h"
#include "framework/runtime/entities/SoundMgr.h"
#include "framework/runtime/resources/DownLoadHelper.h"
#include "framework/runtime/resources/ResourceFactory.h"
#include "framework/runtime/resources/ResourceKinds.h"
#include "framework/runtime/stage/HeroPhotoMgr.h"
#include "framework/runtime/stage/MaskMgr.h"
#include "framework/runtime/stage/SceneMgr.h"

void DescribeFightRuntime(Engine::ClassRegistry& registry) {
  using namespace MavoGame;
  // The class list is the lambda's only input, so it can't be deduced and has to be written out as
  // add.operator()<...>(). The comma fold adds the classes from left to right, which puts Resource
  // before its kinds and NewEntity before SoundEntity.
  const auto add = [&]<class... Classes>() { (registry.Add<Classes>(), ...); };
  add.
  operator()<ResourceFactory, Resource, ResInfosResource, CsvListResource, PreloadShaderResource, ShaderResource,
             LightMapResource, ManifestResource, SceneDataResource, SoundResource, TextureResource, DownLoadHelper>();
  add.operator()<EntityMgr, NewEntity, BoneEntity, BoneEntity::AnimActionInfo, BattleEntity, EffectEntity, SceneEntity,
                 SoundEntity, KedriLayer, KeyMgr, SoundMgr, CEffectMgr, ShaderMgr>();
  add.operator()<SceneMgr, MaskMgr, HeroPhotoMgr>();
  // Nested types such as FGLua::EnumLuaFunction are listed by themselves, because an entry names
  // just one class.
  add.operator()<FGLua, FGLua::EnumLuaFunction, FGDocmData, FGDocmData::CommonLabelText, UtilFGNotifyLua, StartGamePara,
                 GameArchiveNode>();
}
