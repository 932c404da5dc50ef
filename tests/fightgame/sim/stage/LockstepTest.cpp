// Peers of one room, joined by a frame server in miniature, play a stage that uses every kind of skill object.

#include "fightgame/sim/StageTest.h"
#include "fightgame/sim/ai/CAiMasterPlayer.h"
#include "fightgame/sim/ai/CAiMonster.h"
#include "fightgame/sim/frames/SocketStreams.h"
#include "fightgame/sim/map/CMapAreaObj.h"

namespace MavoGame {
namespace {

// Rows for a fight in three shots. The first shows area 4, with the monsters' AI off, and lasts
// until the area is gone; the second has spawners 1 and 2 and lasts until no monster is left; the
// third brings the boss. Each peer builds its own copy, so the stages have no tables in common.
class LockstepTables : public TestTables {
 public:
  LockstepTables() {
    AddHeroes();
    AddMonsters();
    Map().isMasterLockHP = true;
    Area(4, 26, 26);
    Event(10, GameEventType::ShowMapAreaObj, {"4"});
    Event(11, GameEventType::MonsterAiActive, {"false", "0"});
    Shot(1, ConditionalTypeId::NoMapAreaObj, {10, 11});
    Shot(2, ConditionalTypeId::NoMonster, {1, 2});
    Shot(3, ConditionalTypeId::WaitTrigger, {3});
  }

 private:
  // Hero 1 gets the shot, the barrier, the passive and the reload in slots 0 to 3; hero 2, whom
  // the robot plays, has kHit and the passive. The critical rate makes damage depend on random
  // draws, so peers that draw in a different order end up with different health.
  void AddHeroes() {
    for (int32_t id : {1, 2}) {
      Hero(id).CriticalRate = 300;
      Hero(id).CriticalAddPer = 50;
      Hero(id).TriggerPassiveCount = {4};
      Hero(id).FollowPos1 = {2.0f * id, 0, -3};
    }
    Flight(2, 24).endTime = 1000;  // a shot that costs bullets
    Skill(2).isEneterShoot = Data(2).IsNormalAttack = true;
    Skill(2).CostBulletNum = 1;
    Data(2).CdTime = 300;
    Flight(3, 30);  // the passive skill homes, and knocks away
    Skill(3).IsFlyReach = true;
    Skill(3).LogicId = CSkillLogic::CSkill004;
    Skill(3).Param = {4, 200};
    Skill(3).MaxRange = 30;
    SelfSkill(4, Impact(5, CImpactLogic::kReload).Id);
    Flight(5, 0).endTime = 900;
    Skill(5).isBarrierSkill = true;
    tables->initialSkills.m_mapOccupationInitSkills.Clear();
    for (int32_t slot : {0, 1, 2, 3}) Learn(1, std::array{2, 5, 3, 4}[slot], slot);
    Learn(2, kHit, 0);
    Learn(2, 3, 2);
  }

  // Monster 1 comes in a crowd of eight, monster 2 uses curves that poison, and monster 3 is the
  // boss, with the curve in its rotation and the fainting channel as its rage skill.
  void AddMonsters() {
    CImpactBuffCsvInfo& poison = Impact(6, CImpactLogic::kDamage, {}, 1000);
    poison.IsInterval = true;
    poison.Interval = 250;
    for (int step = 0; step < 3; ++step) Flight(6, 0);
    Skill(6).isFlyDelaySub = true;
    Skill(6).DelayTime = 400;
    Skill(6).Radius = 3;
    Skill(6).MaxRange = 14;
    Show(6).showType = eSkillShowType::Curve;
    Data(6).Param[1] = 6;
    Skill(7).Type = Type_Channel;
    Skill(7).TargetingLogic = Target_AeAroundSelf;
    Skill(7).Angle = 60;
    Skill(7).Radius = Skill(7).MaxRange = 20;
    Skill(7).ChargesOrInterval = 200;
    Data(7).ChannelTime = 700;
    Data(7).Param[1] = Impact(7, CImpactLogic::kState, {State_Faint}, 100).Id;

    for (int32_t id : {1, 2, 3}) {
      Ai(id);
      Monster(id).lMaxHp = id == 3 ? 5000 : 200;
      Monster(id).CanBeLock = true;
    }
    Monster(2).lSkill = {6};
    Boss(3).RageHpPercent = 80;
    Boss(3).RageSkillId = 7;
    Append(tables->rotations._bossSkillSeqDict[3]) = {3, CsvBossSkillSequence::Condition::Default, {6}};
    Ai(1).RandMoveTime = 300;
    Place(1, 34, 30);
    Spawner(1, 1, 8).SpawnArea = 1;
    Spawner(2, 2, 2, 20, 45).SpawnInterval = 500;
    Spawner(3, 3, 1);
  }
};

// One device in the room. It is the host of its own stage, so what the stage sends gathers in
// sent, and it keeps a state hash for each frame. The tests compare these lists.
class LockstepPeer : public RecordingHost {
 public:
  // The record is the same for all peers. Only localActorId, views and switches differ, and none
  // of them may influence the hashes. An id that no player has, such as 0, makes the peer a
  // watcher.
  LockstepPeer(int64_t localActorId, bool hasViews, StageSwitches switches = {})
      : stage(FightStage::Create(LockstepTables().tables, *this, hasViews ? view : StageView::None())) {
    stage->Start(StartRecord({PlayerOf(7), PlayerOf(8), PlayerOf(9, 2, true)}, 5),
                 {.localActorId = localActorId, .switches = switches});
    stage->SetSwitches(switches);
  }

  void OnFrameDone(int32_t frameIndex) override {
    RecordingHost::OnFrameDone(frameIndex);
    // Frame n is at index n - 1, which ExpectSameHashes counts on.
    hashes.push_back(stage->StateHash());
  }
  bool IsOver() const { return !Raised(FG_GameEvent::GameOver).empty(); }

  void Receive(std::span<const uint8_t> bytes) {
    NetMessages messages;
    input.Fill(bytes);
    input.GenMsg(messages);
    for (const auto& message : messages) stage->AddServerFrameMsg(*message);
  }

  // What a player does: only commands, and what concerns nobody else.
  void Play() {
    CMasterPlayer* hero = stage->Players().GetMaster();
    if (!hero || !stage->Context().isBeignControl) return;
    if (hero->GetAiMaster()) hero->GetAiMaster()->IsAiMode = true;
    // The selection here and the question about skill 99 below, which these tables do not define,
    // must stay on this device. If either touched the simulation, the hashes would part.
    if (stage->Frame() % 50 == 0) stage->Monsters().SetSelectMonster(stage->Monsters().LastUid());
    hero->GetTarDepParams(99);
    const CMapAreaObj* area = stage->Areas().GetByDataType(4);
    if (!hero->IsSteered()) return;
    // The first shot cannot end while the area is shown, so the heroes go there before they fight.
    if (area->IsShow()) return hero->SendMoveMessage({hero->DirTo(*area), MoveEnum::eFront});
    CCreature* target = hero->GetTarget(2, 60);
    if (!target || hero->PlayPassiveSkill()) return;
    if (hero->GetBulletNum() < 1) return hero->PlayReloadBullet();
    // A shot flies 24 units in its 1000 ms, so a target within 15 is in its reach.
    if (hero->DistanceTo(*target) > FixedMath::Create(15))
      return hero->SendMoveMessage({hero->DirTo(*target), MoveEnum::eLeft});
    hero->UpdateFaceToTarget();
    hero->SendSkill(stage->Frame() % 40 == 0 ? 5 : 2, hero->GetPos(), hero->DirTo(*target), nullptr);
  }

  // Has to stand before stage: members are built in this order, and the stage is handed view when
  // it is created.
  RecordingStageView view;
  const std::shared_ptr<FightStage> stage;
  SocketInputStream input;
  std::vector<uint64_t> hashes;
};

// Plays until all have seen the end, and tells all that the server has sent. The second peer loads late, and gets its
// frames in heaps.
Engine::Bytes PlayRoom(const std::vector<LockstepPeer*>& peers) {
  // One step is one FixedUpdate of each peer. On even steps the server puts all that the peers
  // have sent since the last frame into a new one and appends its bytes to broadcast; delivered
  // holds how far each peer has read. Play comes after the update, so a command travels in a later
  // server frame and reaches its sender the same way as the others.
  Engine::Bytes broadcast;
  std::vector<size_t> delivered(peers.size());
  SocketOutputStream output(Route::ToClient);
  for (int32_t step = 1; step < 4000 && !std::ranges::all_of(peers, &LockstepPeer::IsOver); ++step) {
    if (step % 2 == 0) {
      const auto message = FspPlayerFrame::CreateMessage();
      FSPFrame& frame = message->m_listframe.emplace_back(FSPFrame{step / 2, {}});
      // Emptying sent makes each command travel once. Within a frame the commands stand in the
      // order of peers, and all peers get that same order.
      for (LockstepPeer* peer : peers)
        std::ranges::move(std::exchange(peer->sent, {}), std::back_inserter(frame.vkeys));
      NetMessages batch = {message};
      std::ranges::copy(output.MakeBuffer(batch), std::back_inserter(broadcast));
    }
    for (size_t index = 0; index < peers.size(); ++index) {
      if (step == (index == 1 ? 30 : 7)) peers[index]->stage->MapLoaded();
      // The second peer takes what has piled up on every ninth step: frames 1 to 4 at step 9, 5 to
      // 9 at step 18. The others get each frame in the step that made it.
      if (index != 1 || step % 9 == 0)
        peers[index]->Receive(std::span(broadcast).subspan(std::exchange(delivered[index], broadcast.size())));
      peers[index]->stage->FixedUpdate();
      peers[index]->Play();
    }
  }
  return broadcast;
}

void ExpectSameHashes(const LockstepPeer& one, const LockstepPeer& other) {
  // One peer may have run fewer frames than the other, so the lists are compared over their common
  // length.
  const auto [first, second] = std::ranges::mismatch(one.hashes, other.hashes);
  EXPECT_TRUE(first == one.hashes.end() || second == other.hashes.end())
      << "They part in frame " << first - one.hashes.begin() + 1;
}

TEST(Lockstep, PeersAgreeInEveryFrameWhoeverIsLocalAndWhateverTheyShow) {
  const LogCapture log;
  const StageSwitches flipped{false, false, true, true, true};
  LockstepPeer first(7, true), second(8, false, flipped), robot(9, true, flipped), watcher(0, false);
  PlayRoom({&first, &second, &watcher, &robot});
  for (const LockstepPeer* peer : {&first, &second, &robot, &watcher}) {
    EXPECT_THAT(peer->Raised(FG_GameEvent::GameOver), ElementsAre(testing::EndsWith(":True")));
    ExpectSameHashes(first, *peer);
  }
  // Equal hashes prove little about skills that nobody used, so each of the seven must have been
  // released.
  for (int32_t skillId = 1; skillId <= 7; ++skillId) EXPECT_THAT(first.released, testing::Contains(skillId));
  EXPECT_THAT(log.Texts(Engine::LogType::Error), IsEmpty());
}

TEST(Lockstep, ARecordedRoomReplaysToItsKnownHash) {
  const LogCapture log;
  LockstepPeer first(7, false), second(8, false);
  PlayRoom({&first, &second});
  JGameStream record(1 << 20);
  for (auto [frameId, frame] : first.stage->Executor().GetReplayFspFrameMap()) frame.WriteForReplay(record);
  // The buffer is larger than the record, so reading has to stop at this offset and not at the end
  // of the stream.
  const int32_t end = record.GetOffset();

  FSPManager::FrameBuffer frames;
  record.Seek(0);
  for (FSPFrame frame; record.GetOffset() < end && frame.ReadForReplay(record);) frames.Add(frame.frameId, frame);
  // Local to nobody and with views, unlike the two that played: the recorded frames alone must
  // lead to the same hashes.
  LockstepPeer replay(0, true);
  replay.stage->MapLoaded();
  replay.stage->Executor().SetReplayFspFrameMap(frames);
  replay.stage->Executor().SetReplayLockedFrame(first.stage->Frame());
  while (replay.stage->Executor().HasFrameToRun()) replay.stage->FixedUpdate();
  EXPECT_EQ(replay.hashes, first.hashes);
  // The same in every build and on every device. It changes with a rule, and then old peers cannot play with new ones.
  EXPECT_EQ(replay.hashes.at(250), 8156963403198778488u);
}

TEST(Lockstep, DamagedBytesNeitherCrashNorHang) {
  const LogCapture log;
  LockstepPeer first(7, false), second(8, false);
  const Engine::Bytes broadcast = PlayRoom({&first, &second});
  Engine::Random random(1);
  for (int copy = 0; copy < 30; ++copy) {
    Engine::Bytes damaged = broadcast;
    // The first 200 bytes stay whole, so the damage falls on a stream that begins well. With its
    // fixed seed the generator damages the same bits in each run.
    for (int count = 0; count < 40; ++count) damaged[random.Below(200, std::ssize(damaged))] ^= 1 << random.Below(0, 8);
    LockstepPeer peer(7, true);
    peer.stage->MapLoaded();
    peer.Receive(damaged);
    for (int step = 0; step < 25; ++step) peer.stage->FixedUpdate();
  }
  EXPECT_THAT(log.Texts(Engine::LogType::Exception), IsEmpty());
}

// Bit flips seldom make the largest numbers that pass.
TEST(Lockstep, TheWildestCommandsThatPassDoNoHarm) {
  const LogCapture log;
  LockstepPeer peer(7, true);
  peer.stage->MapLoaded();
  Engine::Random random(2);
  const auto wild = [&] {
    // 0.00002 is about 1.3 of the 65536 parts of a unit, close to the smallest number above zero.
    constexpr double kNumbers[] = {-32768, -1, 0, 0.00002, 1, 30, 32768};
    return Vector2d(kNumbers[random.Below(0, 7)], kNumbers[random.Below(0, 7)]);
  };
  for (int32_t frame = 1; frame < 400; ++frame) {
    // The creature need not be the player's own, and the skill ids run from -1 to 8, past both
    // ends of the 1 to 7 that the tables define.
    if (CCreature* creature = peer.stage->GetCreature(random.Below(1, 10))) {
      creature->SendMoveMessage({wild(), MoveEnum::eBack});
      CmdFspLogicRotation turn(wild(), false, true);
      turn.m_needRato = frame % 2;
      creature->SendRotationMessage(turn);
      creature->SendSkill(random.Below(-1, 9), wild(), wild(), peer.stage->GetCreature(random.Below(1, 10)));
    }
    FspPlayerFrame message;
    message.m_listframe = {{frame, std::exchange(peer.sent, {})}};
    peer.stage->AddServerFrameMsg(message);
    for (int step = 0; step < 3; ++step) peer.stage->FixedUpdate();
  }
  EXPECT_GT(peer.stage->Frame(), 700);
  EXPECT_THAT(log.Texts(Engine::LogType::Exception), IsEmpty());
}

// A room in which player 7 sends what he likes.
class RoomCommands : public StageTest {
 protected:
  // Commands leave through host.sent and come back in PassFrame as server frames, as in PlayRoom.
  // Rows, Learn among them, have to be set before this.
  void StartRoom() {
    stage = FightStage::Create(tables, host, view);
    stage->Start(StartRecord({PlayerOf(7)}, 5), {.localActorId = 7});
    stage->MapLoaded(grid);
    PassFrame();  // control begins
    hero = stage->Players().GetMaster();
  }
  // Returns what has been sent since the last call as the next server frame, then lets the stage
  // run four updates. The ids count up from 1 without a gap, beginning with the call in StartRoom.
  void PassFrame() {
    FspPlayerFrame message;
    message.m_listframe = {{++m_lastFrame, std::exchange(host.sent, {})}};
    stage->AddServerFrameMsg(message);
    for (int step = 0; step < 4; ++step) stage->FixedUpdate();
  }
  // A release by any creature counts, so no other may cast while this runs.
  bool Uses(int32_t skillId) {
    host.released.clear();
    hero->SendSkill(skillId, hero->GetPos(), Vector2d::up, hero);
    PassFrame();
    return !host.released.empty();
  }

 private:
  int32_t m_lastFrame = 0;
};

TEST_F(RoomCommands, ALongDirectionMakesNobodyFaster) {
  StartRoom();
  const auto turnedTo = [&](Vector2d dir, bool isTurn = false) {
    CmdFspLogicRotation turn(dir, false, true);
    turn.m_needRato = isTurn;
    hero->SendRotationMessage(turn);
    PassFrame();
    return hero->GetDir();
  };
  const auto stepOf = [&](Vector2d dir) {
    Walk(dir);
    // Lets the walk come into force before the measuring begins.
    for (int frame = 0; frame < 3; ++frame) PassFrame();
    const Vector2d before = hero->GetPos();
    const int32_t frames = stage->Frame();
    PassFrame();
    PassFrame();
    return FixedMath::ToDouble(hero->GetPos().Distance(before)) / (stage->Frame() - frames);
  };
  const double usual = stepOf(Vector2d::right);
  EXPECT_NEAR(usual, 6 * 0.063, 0.01);
  // The last one is 2^31 in raw fixed point on each axis. Its squares are 2^62 each, and their sum
  // of 2^63 no longer fits a signed 64-bit number. The third is 1.27 long although neither part
  // passes 1.
  for (const Vector2d dir : {Vector2d(-10, 0), Vector2d(1.1, 0.0), Vector2d(0.9, -0.9), Vector2d(32768.0, 32768.0)}) {
    EXPECT_NEAR(stepOf(dir), usual, usual / 50) << dir.ToString();
    EXPECT_NEAR(FixedMath::ToDouble(turnedTo(dir).Magnitude()), 1, 0.01) << dir.ToString();
  }
  // Turns that are each a little too long.
  for (int turn = 0; turn < 50; ++turn) turnedTo({int64_t{65536 + 900}, int64_t{0}}, true);
  // Each turn is 900 / 65536 too long, about 1.4 percent. If the excess were kept, 50 of them
  // would almost double the length.
  EXPECT_NEAR(FixedMath::ToDouble(hero->GetDir().Magnitude()), 1, 0.02);
  // What rounding leaves of a direction passes as it is.
  for (const Vector2d honest : {Vector2d(int64_t{65536 + 300}, int64_t{7}), Vector2d(int64_t{46500}, int64_t{-46400})})
    EXPECT_EQ(turnedTo(honest), honest);
}

// Everybody would stand ahead of a hero who faces nowhere.
TEST_F(RoomCommands, ADirectionWithoutLengthTurnsNobody) {
  constexpr int32_t kLook = 2, kCone = 3;
  SelfSkill(kLook);
  Learn(1, kLook, 1);
  Learn(1, kCone, 2);
  SelfSkill(kCone, kHit).TargetingLogic = Target_AeAroundSelf;
  Skill(kCone).Angle = 30;
  Skill(kCone).Radius = 9;
  StartRoom();
  // Four units back is within the radius of 9, so only the hero's facing keeps this monster out of
  // the cone.
  const CMonster& behind = Spawn(1, X(*hero), Y(*hero) - 4);
  hero->SendRotationMessage({Vector2d::up, false, true});
  PassFrame();
  // Zero, one raw part on each axis, and a length of 0.01: none may change the facing, neither as
  // a turn nor as the aim of a cast.
  for (const Vector2d dir : {Vector2d(), Vector2d(int64_t{1}, int64_t{-1}), Vector2d(0.01, 0.0)}) {
    hero->SendRotationMessage({dir, false, true});
    hero->SendSkill(kLook, hero->GetPos(), dir, hero);
    PassFrame();
    EXPECT_EQ(hero->GetDir(), Vector2d::up) << dir.ToString();
  }
  for (int frame = 0; frame < 20; ++frame) PassFrame();
  EXPECT_TRUE(Uses(kCone));
  EXPECT_EQ(behind.GetHP(), behind.GetMaxHP());
}

TEST_F(RoomCommands, AHeroUsesOnlyTheSkillsThatHisButtonsOffer) {
  constexpr int32_t kEnergySkill = 2, kPassive = 3, kOfAnotherHero = 4;
  for (const int32_t skillId : {kEnergySkill, kPassive, kOfAnotherHero}) {
    SelfSkill(skillId);
    // Takes cooldowns out of play, so that they cannot be the reason for a refusal below.
    Data(skillId).CdTime = 0;
  }
  Learn(1, kEnergySkill, 1);
  Learn(1, kPassive, 2);
  Skill(kEnergySkill).isCostEnergy = true;
  Hero(1).TriggerPassiveCount = {2};
  StartRoom();
  EXPECT_FALSE(Uses(kOfAnotherHero));

  // One short of full, the cast is refused and the energy left alone. A cast at the full amount
  // uses it up, hence the refusal after it.
  hero->SetPropNum(CREATURE_PROPID_ENERGY, hero->GetEnergyMax() - 1);
  EXPECT_FALSE(Uses(kEnergySkill));
  EXPECT_EQ(hero->GetEnergy(), hero->GetEnergyMax() - 1);
  hero->AddPropNum(CREATURE_PROPID_ENERGY, 1);
  EXPECT_TRUE(Uses(kEnergySkill));
  EXPECT_FALSE(Uses(kEnergySkill));

  // TriggerPassiveCount is 2, so the passive opens with the second bullet spent and closes again
  // once it is used.
  hero->AddPropNum(CREATURE_PROPID_BULLETNUM, -1);
  EXPECT_FALSE(Uses(kPassive));
  hero->AddPropNum(CREATURE_PROPID_BULLETNUM, -1);
  EXPECT_TRUE(Uses(kPassive));
  EXPECT_FALSE(Uses(kPassive));

  // What the simulation starts by itself needs no button.
  host.released.clear();
  stage->QueueAiSkill(*hero, {kOfAnotherHero, hero, hero->GetPos(), Vector2d::up});
  PassFrame();
  EXPECT_THAT(host.released, ElementsAre(kOfAnotherHero));
}

using StageHash = StageTest;

// The lockstep tests find only differences that the hash sees. Each change here is made between
// two hashes without a step, on top of the changes before it, and has to show by itself.
TEST_F(StageHash, ChangesWithAllThatDecidesHowTheStageGoesOn) {
  Ai(1);
  Spawner(1, 1, 2);
  Impact(2, CImpactLogic::kDamage, {}, 1000);
  SelfSkill(2, 2);
  Start();
  CMonster& monster = Spawn(1, 40, 20);
  const std::function<void()> changes[] = {
      [&] { stage->GetRand(0, 1); },
      [&] { stage->Context().random.Rnd(); },
      [&] { stage->Timers().RegisterEvent(500, nullptr); },
      [&] { stage->Shots().SetWaitTrigger(false); },
      [&] {
        stage->Spawners().CreateGroup({1, 1, 1}, nullptr);
      },
      [&] {
        monster.SetPos({41, 20});
      },
      [&] {
        monster.MoveTo({50, 20}, 0, kMoveByAi);
      },
      [&] { monster.AddPropPercenet(CREATURE_SHIELD, 1); },
      [&] { monster.SetCooldown(1, 500, false); },
      [&] { monster.BeHit(hero, 1); },
      [&] { monster.GetAiMonster()->IsPause = true; },
      [&] { monster.GetAiMonster()->ObjUseSkill(1, hero, {}, {}); },
      [&] { hero->PushCommand(CmdFspLogicSendSkill(2, hero, Vector2d(), Vector2d::up)); },
      [&] { hero->ImpactOnDieDisplay(); },
      [&] { hero->SetActionTime(500); },
      [&] { hero->PushCommand(CmdFspLogicMove(Vector2d::up, MoveEnum::eFront)); }};
  for (const std::function<void()>& change : changes) {
    const uint64_t before = stage->StateHash();
    change();
    // The loop variable refers into the array, so this difference is the index of the change that
    // the hash missed.
    EXPECT_NE(stage->StateHash(), before) << &change - changes;
  }
}

}  // namespace
}  // namespace MavoGame
