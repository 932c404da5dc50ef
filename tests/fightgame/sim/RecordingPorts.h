/*
 * Implements the view and host interfaces that the simulation calls, and stores what arrives in
 * public containers for a test to read afterwards. RecordingStageView hands out a new
 * RecordingThingView for each creature or cast and keeps a shared pointer to it, so the record can
 * still be read when the simulation has let go of it. RecordingHost keeps messages, events and
 * released skills in order of arrival and dates an event by the frame that is still running.
 */
#pragma once

#include <functional>
#include <map>

#include "engine/values/Format.h"
#include "fightgame/sim/map/CObject.h"
#include "fightgame/sim/stage/FightStage.h"

namespace MavoGame {

class RecordingThingView : public ThingView {
 public:
  void DoCmd(const IFspCmdType& cmd) override {
    kinds.push_back(cmd.GetCmdType());
    const auto* head = dynamic_cast<const CmdFspUIHead*>(&cmd);
    // Both lists grow together here, so one index fits a text and its damage part. In contrast,
    // cast holds only the latest skill command, because each one overwrites it.
    if (head && head->type == CmdFspUIHead::kFloatingText) {
      texts.push_back(head->hudText);
      damageParts.push_back(head->damagePercent);
    }
    if (const auto* skill = dynamic_cast<const CmdFspSendSkill*>(&cmd)) cast = *skill;
  }
  void SetPos(Engine::Vector3 newPos, int32_t) override { pos = newPos; }
  int64_t Count(CmdFspEnum kind) const { return std::ranges::count(kinds, kind); }

  std::vector<CmdFspEnum> kinds;
  std::vector<std::string> texts;
  std::vector<float> damageParts;  // one for each text
  CmdFspSendSkill cast;
  Engine::Vector3 pos;
};

class RecordingStageView : public StageView {
 public:
  std::shared_ptr<ThingView> CreateCreatureView(const MtCreatureInfo&, bool isLocalHero,
                                                Engine::Callback<void()>) override {
    localHeroes += isLocalHero;
    return creatures.emplace_back(std::make_shared<RecordingThingView>());
  }
  std::shared_ptr<ThingView> CreateSkillView(eSkillShowType) override {
    return casts.emplace_back(std::make_shared<RecordingThingView>());
  }
  // Effects never finish loading.
  int32_t CreateEffect(const EffectRequest& request) override {
    // Handles count up from 1 and are not reused after DestroyEffect, so 0 never comes back as a
    // handle.
    return effects.emplace(++lastHandle, request.effectId).first->first;
  }
  void DestroyEffect(int32_t handle) override { effects.erase(handle); }
  bool IsInCombat() override { return true; }
  void ShowCaption(std::string_view text, int32_t) override { notes.emplace_back(text); }
  void ShowEnemyWarning(bool) override { notes.push_back("enemy warning"); }
  void ShowBossWarning(bool) override { notes.push_back("boss warning"); }
  void OnClickBossWarning() override { notes.push_back("boss warning ends"); }

  std::vector<std::shared_ptr<RecordingThingView>> creatures, casts;
  std::map<int32_t, int32_t> effects;  // ids by handle
  int32_t lastHandle = 0, localHeroes = 0;
  std::vector<std::string> notes;
};

class RecordingHost : public StageHost {
 public:
  struct Event {
    FG_GameEvent kind;
    int32_t frame;
    std::string parameter;
  };

  void SendMessage(std::shared_ptr<NetMessage> message) override { sent.push_back(std::move(message)); }
  void RaiseEvent(FG_GameEvent event, const Engine::Value& parameter) override {
    // OnFrameDone closes a frame, so an event raised during frame 4 still finds lastFrame at 3 and
    // is stored with 4. It is stored before the listener runs, so a listener that looks into
    // events finds it there.
    events.push_back({event, lastFrame + 1, parameter.Text()});
    // The listener is empty until a test sets one, and calling an empty std::function would throw.
    if (listener) listener(event, parameter);
  }
  void OnLoadingProgress(float value) override { progress = value; }
  void OnFrameDone(int32_t frameIndex) override { lastFrame = frameIndex; }
  void OnMonsterDied(const CMonster&) override { ++deaths; }
  void OnSkillReleased(const CCreature&, int32_t skillId) override { released.push_back(skillId); }

  // "frame:parameter" of each event of that kind.
  std::vector<std::string> Raised(FG_GameEvent kind) const {
    std::vector<std::string> found;
    for (const Event& event : events) {
      if (event.kind == kind) found.push_back(Engine::Format("{0}:{1}", event.frame, event.parameter));
    }
    return found;
  }

  NetMessages sent;
  std::vector<Event> events;
  std::vector<int32_t> released;
  std::function<void(FG_GameEvent, const Engine::Value&)> listener;
  int32_t lastFrame = 0, deaths = 0;
  float progress = 0;
};

}  // namespace MavoGame
