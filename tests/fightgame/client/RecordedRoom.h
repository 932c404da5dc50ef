#pragma once

#include "base/containers/JGameStream.h"
#include "engine/device/Files.h"
#include "fightgame/sim/stage/FightStage.h"
#include "support/Repository.h"

namespace MavoGame {

// A room of the sample stage that the players 1 and 2 have won: its start record, then a replay record for each frame.
// When the sample's tables or the simulation's rules change, FightRoom.DISABLED_IsRecordedAnew makes a new one.
struct RecordedRoom {
  static constexpr uint64_t kHash = 0x4518f150eb8d18f8;  // after its last frame

  static std::string Path() { return InRepository("tests/fightgame/client/sample_room.bytes"); }
  static Engine::Bytes Bytes() { return Engine::Files::ReadBytes(Path()); }

  explicit RecordedRoom(Engine::Bytes bytes = Bytes()) {
    JGameStream stream(std::move(bytes));
    record.Read(stream);
    for (FSPFrame frame; stream.GetRest() > 0 && frame.ReadForReplay(stream);) {
      lastFrame = frame.frameId;
      frames.Set(frame.frameId, frame);
    }
  }

  // Plays it with the tables of the registry, and tells the hash.
  uint64_t Play(const StageOptions& options, StageHost& host, StageView& view) const {
    constexpr int32_t kMostFrames = 2000;
    const auto stage = FightStage::Create(StageTables::FromRegistry(), host, view);
    stage->Start(record, options);
    stage->MapLoaded(Engine::Files::ReadBytes(
        InRepository("content/packages/fightgame/fightgame/data/sd_arena.assetbundle/sd_arena.bytes")));
    stage->Executor().SetReplayFspFrameMap(frames);
    stage->Executor().SetReplayLockedFrame(std::clamp(lastFrame, 1, kMostFrames));
    while (stage->IsRunning() && stage->Executor().HasFrameToRun()) {
      stage->SetSwitches(options.switches);
      stage->FixedUpdate();
    }
    const uint64_t hash = stage->StateHash();
    stage->Release();
    return hash;
  }

  PVPStartParam record;
  FSPManager::FrameBuffer frames;
  int32_t lastFrame = 0;
};

}  // namespace MavoGame
