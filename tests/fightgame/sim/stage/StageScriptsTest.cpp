/*
 * Plays a fight stage through Lua scripts and checks what they read back from its heroes,
 * monsters, AIs, spawners and shots. The fixture is itself the source of the current stage, so the
 * scripts reach whatever stage it holds at that moment. Table rows are filled first, then
 * StartForScripts() starts the stage and hands the hero and map to the scripts, and Step() lets
 * their commands take effect before the next question.
 */
#include "fightgame/sim/StageTest.h"
#include "fightgame/sim/stage/CurrentStage.h"
#include "support/GameWorld.h"

namespace MavoGame {
namespace {

class StageScripts : public StageTest, public CurrentStage {
 protected:
  FightStage* Get() override { return stage.get(); }
  // Sets the hero and map globals anew for each stage, so after a second start they no longer hold
  // the first one. Scripts give positions as raw fixed-point numbers, hence One = 65536: 30 * One
  // stands for 30.
  void StartForScripts() {
    Start();
    world.SetGlobal("hero", ValueOf(*hero));
    world.SetGlobal("map", Engine::Conversion<CMap*>::To(&stage->Map()));
    world.Run("G = MavoGame; One = 65536");
  }

  GameWorld world;
  ScopedPort<CurrentStage> plug{this};
};

TEST_F(StageScripts, SteerTheHeroAndFight) {
  StartForScripts();
  world.Run(R"(
    monster = map:CreateMonster(1, 30 * One, 20 * One, 0, 0, function(loaded) seen = loaded end)
    hero:SendMoveMessage(G.CmdFspLogicMove(Engine.Vector3(1, 0, 0), 90)))");
  Step(10);
  // The raw x is 1558400 / 65536, about 23.78.
  EXPECT_EQ(world.Run("return hero:GetPos().x"), "1558400");
  world.Run("hero:PlayerUseSkillByIndex(0, hero:GetTarget(1, 20))");
  Step();
  EXPECT_EQ(world.Run("return monster:GetPropNum(G.CreatureProp.CREATURE_PROPID_HPCUR)"), "941");
  EXPECT_EQ(world.Run("return hero.m_target == monster and monster:GetMonsterID()"), "1");
  EXPECT_EQ(world.Run("return hero:GetSkillInfo(1):GetSkillObjectBase():GetOwner() == hero"), "True");
  EXPECT_EQ(world.Run("hero:GetAiMaster().IsAiMode = true; return map:GetObjList(2)[1]:IsMonster()"), "True");
}

TEST_F(StageScripts, AskTheMapAndTheAis) {
  Ai(1);
  StartForScripts();
  world.Run("ai = map:CreateMonster(1, 40 * One, 20 * One).m_AiMonster");
  Step(2);
  EXPECT_EQ(world.Run("return ai:GetSkills()[0] .. ' ' .. ai:GetSkillFromFixedSkillSeq()"), "1 0");
  // Adds up the use counts of all 32 directions: one is taken until resetUsedDir() clears the
  // counts.
  const auto users = "local n = 0; for i = 0, 31 do n = n + hero:GetAvoid():GetDirCount(i, false) end; return n";
  EXPECT_EQ(world.Run(users), "1");
  world.Run("hero:GetAvoid():resetUsedDir()");
  EXPECT_EQ(world.Run(users), "0");
  EXPECT_EQ(world.Run("local _, r = map:GetRectInRadius(Engine.Vector4(), 2, 27); return r.x == 0 and r.w == 3"),
            "True");
}

TEST_F(StageScripts, SpawnAndEndShots) {
  Spawner(5, 1, 2);
  EXPECT_EQ(world.Run("return MavoGame.SpawnMgr.Instance == nil"), "True");
  StartForScripts();
  world.Run(R"(
    local spawners = G.SpawnMgr.Instance
    group = spawners:SpawnGroup(spawners:CreateSpawnGroupInfo(5, 1, 1, 42), function(serial) done = serial end)
    G.GameShotMgr.Instance:SetWaitTrigger(false))");
  Step(6);
  EXPECT_EQ(
      world.Run("return done .. ' ' .. group.SpawnNumber .. ' ' .. tostring(G.GameShotMgr.Instance.CurShotsOver)"),
      "42 2 true");
}

TEST_F(StageScripts, KeepThingsBeyondTheirStageButCannotBringThemIntoTheNext) {
  Ai(1);
  StartForScripts();
  world.Run(R"(
    old = map:CreateMonster(1, 30 * One, 20 * One)
    old:RegisterPatrolEndEvent(function() return old end)
    ai, info = old.m_AiMonster, hero:GetSkillInfo(1))");
  // Held weakly, so that the check at the end sees whether anything still owns the first stage.
  const std::weak_ptr<FightStage> first = stage;
  stage->Release();
  StartForScripts();
  EXPECT_EQ(world.Run(R"(
    old:KillSelf()
    ai:InitTarget()
    hero:SetTarget(old)
    return info:GetSkillDataId() .. ' ' .. tostring(map:Enter(old)) .. ' ' .. tostring(hero.m_target))"),
            "-1 false nil");
  // The assignment clears all three names, as Lua fills missing values with nil. The second
  // collection frees objects whose finalizers ran in the first.
  world.Run("old, ai, info = nil; collectgarbage(); collectgarbage()");
  EXPECT_TRUE(first.expired());
}

TEST_F(StageScripts, BuildAStartRecord) {
  const Engine::Value record = world.Evaluate(R"(
    local message, player = MavoGame.FspPlayerData(), MavoGame.PlayerData()
    player.userId, player.occ, player.skillLv = 7, 1, {2, 3}
    player:SetName("Ann")
    message.startParam.gameParam.mapId = 1
    message.startParam.players:Add(player)
    message.startParam.playerCount = 1
    return message)");
  stage = FightStage::Create(tables, host, view);
  ASSERT_TRUE(stage->Start(Engine::Conversion<std::shared_ptr<FspPlayerData>>::From(record)->startParam, {}));
  EXPECT_EQ(stage->Players().Get(7)->GetName(), "Ann");
  // Index 2 gives 3, the second entry of the script's {2, 3}.
  EXPECT_EQ(stage->Players().Get(7)->GetSkillLvByIndex(2, 0), 3);
}

}  // namespace
}  // namespace MavoGame
