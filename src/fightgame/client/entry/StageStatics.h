#pragma once

#include "engine/values/TypeInfoFwd.h"
#include "fightgame/client/entry/GameServerManager.h"
#include "fightgame/sim/creatures/CMasterPlayer.h"
#include "fightgame/sim/creatures/CMonster.h"
#include "fightgame/sim/map/CMapAreaObj.h"
#include "fightgame/sim/skills/SkillObjects.h"
#include "fightgame/sim/stage/FightStage.h"

// How scripts and views reach the stage of GameServerManager: `CPlayerMgr::GetMaster()`. Each function is the method of
// the same name in sim/map/Registries.h or FightStage.h. Without a stage it does nothing and gives null, false, zero
// or an empty list.
//
// A pointer is good until the next stage starts; keep Share(thing) for longer.
namespace MavoGame {

// Call runs a method on the part of the current stage that `Part` selects.
template <auto Part, auto Method, class = decltype(Method)>
struct OnStage;

template <auto Part, auto Method, class Result, class Class, class... Parameters>
struct OnStage<Part, Method, Result (Class::*)(Parameters...)> {
  static Result Call(Parameters... arguments) {
    FightStage* stage = GameServerManager::Instance()->Stage();
    if (!stage) return Result();
    (RequireSameStage(*stage, arguments), ...);
    const auto keptAlive = stage->shared_from_this();
    Class& part = std::invoke(Part, *keptAlive);
    return (part.*Method)(arguments...);
  }

 private:
  template <class Argument>
  static void RequireSameStage(const FightStage& stage, const Argument& argument) {
    if constexpr (std::derived_from<Argument, StagePart>) {
      if (&argument.Stage() != &stage) throw Engine::ArgumentError("the thing belongs to an earlier stage");
    }
  }
};
template <auto Part, auto Method, class Result, class Class, class... Parameters>
struct OnStage<Part, Method, Result (Class::*)(Parameters...) const>
    : OnStage<Part, Method, Result (Class::*)(Parameters...)> {};

// What all four registries have.
template <auto Part, class Registry, class Thing>
struct StaticRegistry {
  template <auto Method>
  static constexpr auto Forward = &OnStage<Part, Method>::Call;

  static constexpr auto Get = Forward<&Registry::Get>;
  static constexpr auto Add = Forward<&Registry::Add>;
  static constexpr auto Remove = Forward<&Registry::Remove>;
  static constexpr auto CleanUp = Forward<&Registry::CleanUp>;

  template <auto Method, class Parameter>
  static std::vector<std::shared_ptr<Thing>> SharedList(Parameter argument) {
    return ShareAll(Forward<Method>(argument));
  }
  // A copy, which keeps the stage's memory.
  static Engine::Dictionary<int64_t, std::shared_ptr<Thing>> All() {
    Engine::Dictionary<int64_t, std::shared_ptr<Thing>> things;
    if (FightStage* stage = GameServerManager::Instance()->Stage()) {
      for (const auto& [uid, thing] : (stage->*Part)().All()) things.Add(uid, Share(*thing));
    }
    return things;
  }
};

// The map of the present fight.
struct CMapMgr {
  // The map of the fight on view, also of one that was stopped; nil when there is none.
  static CMap* Get();
  // Steps the map by one logic frame, beside those that the program steps by itself.
  static void EnterFrame(int32_t frameIndex);
  // Ends the fight and takes its map away.
  static void Destroy() { GameServerManager::Instance()->DestroyMap(); }

  static void Describe(Engine::TypeInfo<CMapMgr>& type);
};

// The heroes of the fight on view. Without one there are none.
struct CPlayerMgr : StaticRegistry<&FightStage::Players, PlayerRegistry, CPlayer> {
  static constexpr auto Create = Forward<&PlayerRegistry::Create>;
  static constexpr auto CreateMaster = Forward<&PlayerRegistry::CreateMaster>;
  static constexpr auto GetMaster = Forward<&PlayerRegistry::GetMaster>;
  static constexpr auto GetAllPlayers = &All;
  static constexpr auto GetPlayerByIndex = Forward<&PlayerRegistry::GetPlayerByIndex>;
  static constexpr auto GetMaxTauntPlayer = Forward<&PlayerRegistry::GetMaxTauntPlayer>;
  static constexpr auto GetAllPlayerCenterPos = Forward<&PlayerRegistry::GetAllPlayerCenterPos>;
  static constexpr auto ChangeFollow = Forward<&PlayerRegistry::ChangeFollow>;
  static constexpr auto StopPlayerAction = Forward<&PlayerRegistry::StopPlayerAction>;
  static constexpr auto PausePlayerAi = Forward<&PlayerRegistry::PausePlayerAi>;
  static constexpr auto GetFollowVecBySkinId = &PlayerRegistry::GetFollowVecBySkinId;
  static constexpr auto GetToFollowDisBySkinId = &PlayerRegistry::GetToFollowDisBySkinId;
  // Has no effect: heroes earn no experience in a fight.
  static void AddExp(int32_t /*exp*/, bool /*camp*/) {}

  static void Describe(Engine::TypeInfo<CPlayerMgr>& type);
};

// The monsters of the fight on view. Without one there are none.
struct CMonsterMgr : StaticRegistry<&FightStage::Monsters, MonsterRegistry, CMonster> {
  static CMonster* Create(int32_t typeId, std::optional<int64_t> uId = {});
  static constexpr auto GenerateUid = Forward<&MonsterRegistry::GenerateUid>;
  static constexpr auto GetMonstersDic = &All;
  static constexpr auto GetBoss = Forward<&MonsterRegistry::GetBoss>;
  static constexpr auto GetMonster = Forward<&MonsterRegistry::GetMonster>;
  static constexpr auto GetMonsters = SharedList<&MonsterRegistry::GetMonsters, int32_t>;
  static constexpr auto IsExistMonster = Forward<&MonsterRegistry::IsExistMonster>;
  static constexpr auto IsExistOilDrun = Forward<&MonsterRegistry::IsExistOilDrun>;
  static constexpr auto IsExistTreasureChest = Forward<&MonsterRegistry::IsExistTreasureChest>;
  static constexpr auto IsExistMonsterByUId = Forward<&MonsterRegistry::IsExistMonsterByUId>;
  static constexpr auto IsExistMonsterByCamp = Forward<&MonsterRegistry::IsExistMonsterByCamp>;
  static constexpr auto IsExistMonsterByGroupId = Forward<&MonsterRegistry::IsExistMonsterByGroupId>;
  static constexpr auto IsExistMonsterByShotId = Forward<&MonsterRegistry::IsExistMonsterByShotId>;
  static constexpr auto IsExistMonsterByMonsterId = Forward<&MonsterRegistry::IsExistMonsterByMonsterId>;
  static constexpr auto PauseMonsterAiByType = Forward<&MonsterRegistry::PauseMonsterAiByType>;
  static constexpr auto PauseMonsterAiByShot = Forward<&MonsterRegistry::PauseMonsterAiByShot>;
  static constexpr auto SetBorn = Forward<&MonsterRegistry::SetBorn>;
  static constexpr auto SetDoorOpen = Forward<&MonsterRegistry::SetDoorOpen>;
  static constexpr auto SetSelectMonster = Forward<&MonsterRegistry::SetSelectMonster>;
  static int64_t GetSelectedMonster();  // -1 until one is selected; it stays when that one dies

  static void Describe(Engine::TypeInfo<CMonsterMgr>& type);
};

// The areas of the present fight's map, which a steered hero hides by walking in.
struct CMapAreaObjMgr : StaticRegistry<&FightStage::Areas, MapAreaRegistry, CMapAreaObj> {
  static CMapAreaObj* Create(int32_t typeId, std::optional<int64_t> uId = {});
  static constexpr auto GenerateUid = Forward<&MapAreaRegistry::GenerateUid>;
  static constexpr auto GetAreaObjDic = &All;
  static constexpr auto GetByDataType = Forward<&MapAreaRegistry::GetByDataType>;
  static constexpr auto IsExistMapAreaObj = Forward<&MapAreaRegistry::IsExistMapAreaObj>;
  static constexpr auto IsExistShowMapAreaObj = Forward<&MapAreaRegistry::IsExistShowMapAreaObj>;

  static void Describe(Engine::TypeInfo<CMapAreaObjMgr>& type);
};

// What skills have put on the present fight's map: projectiles, barriers and the like.
struct CSkillObjectMgr : StaticRegistry<&FightStage::SkillObjects, SkillObjectRegistry, CSkillObjectBase> {
  // All of them by their ids.
  static constexpr auto GetSkillObjectList = &All;
  static constexpr auto GetEnemySkillObj = SharedList<&SkillObjectRegistry::GetEnemySkillObj, const CCreature&>;

  static void Describe(Engine::TypeInfo<CSkillObjectMgr>& type);
};

// The four registries by class id.
struct CThingMgr {
  static FightStage& Whole(FightStage& stage) { return stage; }

  static void AddThing(int32_t /*mtype*/, int64_t /*uid*/, CThing& obj) {  // under its own class and uid
    OnStage<&Whole, &FightStage::AddThing>::Call(obj);
  }
  // Takes a thing off the map and out of its registry, and ends its view, by its kind (EThingType) and id.
  static constexpr auto RemoveThing = &OnStage<&Whole, &FightStage::RemoveThing>::Call;
  // The thing of that kind (EThingType) and id; nil when there is none.
  static constexpr auto GetThing = &OnStage<&Whole, &FightStage::GetThing>::Call;
  // Takes all things off the map and out of the four, and ends their views.
  static constexpr auto CleanUp = &OnStage<&Whole, &FightStage::CleanUpThings>::Call;
  // The hero or monster of that kind (EThingType) and id; nil when there is none.
  static CCreature* GetCreature(int32_t mtype, int64_t uid);
  // The hero of that id, or else the monster; nil when there is neither.
  static CCreature* GetCreature(int64_t uid);

  static void Describe(Engine::TypeInfo<CThingMgr>& type);
};

}  // namespace MavoGame
