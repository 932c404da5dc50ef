/*
 * Records what a battle tells its display and hands back made-up answers. The overrides first call
 * NullBattleView, which reports the name of the operation through Note, and then replace its
 * answer. The names gather in `operations` in the order of the calls, and Count looks them up
 * there. The view is plugged in for as long as the object lives.
 */
#pragma once

#include <algorithm>
#include <string>
#include <vector>

#include "cardbattle/sim/BattleView.h"
#include "support/ScopedPort.h"

// A picture that writes down what it is told and answers every question with nonsense. A battle must go the same way
// with it as without any. Make it before the battle that it shall watch.
class RecordingView : public NullBattleView {
 public:
  Shown DisplayEffect(LogicSkillPlayer* player, const RPGBattleEffectInfo* info, const CharacterList& targets,
                      bool is_bullet) override {
    // The comma runs the base call first for its note and drops its result, so the caller receives
    // the invented object.
    return NullBattleView::DisplayEffect(player, info, targets, is_bullet), Something();
  }
  Shown DisplayNextBullet(LogicSkillPlayer* player, const RPGBattleEffectBullet& info, const Shown& last) override {
    return NullBattleView::DisplayNextBullet(player, info, last), Something();
  }
  Shown GetLoadedEffect(LogicSkillPlayer* player, std::string_view name) override {
    return NullBattleView::GetLoadedEffect(player, name), Something();
  }
  Shown PlayEffectOnWorld(const Vector3Fix& position, const RPGBattleEffectInfo* info) override {
    return NullBattleView::PlayEffectOnWorld(position, info), Something();
  }
  Shown PlayEffectOnCharacter(LogicCharacter* unit, const RPGBattleEffectInfo* info, bool use_character_scale,
                              bool ignore_close_effect) override {
    return NullBattleView::PlayEffectOnCharacter(unit, info, use_character_scale, ignore_close_effect), Something();
  }
  std::vector<Shown> StaticDisplayLaser(LogicCharacter* attacker, const RPGBattleEffectInfo* info,
                                        const CharacterList& targets) override {
    // One object and one null, so a caller has to cope with both in the same list.
    return NullBattleView::StaticDisplayLaser(attacker, info, targets), std::vector<Shown>{Something(), nullptr};
  }
  Shown ShowPicture(BuffPicture picture, BSMBuffBase* buff, LogicCharacter* other, int32_t number) override {
    return NullBattleView::ShowPicture(picture, buff, other, number), Something();
  }
  // No real animator runs backwards at this speed, so a battle that used the number would go
  // visibly astray.
  float GetAnimatorSpeed(LogicCharacter* unit) override { return NullBattleView::GetAnimatorSpeed(unit), -17.0f; }

  // Counts exact names, over all units together, because Note does not keep the unit.
  int Count(std::string_view operation) const {
    return static_cast<int>(std::count(operations.begin(), operations.end(), operation));
  }

  std::vector<std::string> operations;

 protected:
  void Note(std::string_view operation, const LogicCharacter*) override { operations.emplace_back(operation); }

 private:
  // A new object for each call, so no two answers are the same one.
  static Shown Something() { return std::make_shared<ShownObject>(); }
  // Declared after `operations` and so destroyed before it: the list still exists as long as the
  // view is plugged in.
  ScopedPort<BattleView> m_plug{this};
};
