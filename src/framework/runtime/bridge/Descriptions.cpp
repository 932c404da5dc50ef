/*
 * Describes the classes between program and scripts: each Describe lists the members, constructors
 * and overloads that are reachable by name. The tables of heroes and monsters are included because
 * FGLua.h only declares their row types, which SetPlayer and AddMonster take.
 */
#include "framework/config/Members.h"
#include "framework/config/combat/HeroTables.h"
#include "framework/config/stage/MonsterTables.h"
#include "framework/runtime/bridge/FGDocmData.h"
#include "framework/runtime/bridge/FGLua.h"
#include "framework/runtime/bridge/StartGamePara.h"
#include "framework/runtime/bridge/UtilFGNotifyLua.h"

namespace MavoGame {

void StartHeroPara::Describe(Engine::TypeInfo<StartHeroPara>& type) {
  using T = StartHeroPara;
  // A hero can be made empty and filled field by field, or made at once from four numbers and the
  // array of skill levels.
  DescribeMembers<&T::HeroId, &T::Level, &T::StarNum, &T::HeroType, &T::SkillLv>(type)
      .Constructor<>()
      .Constructor<int32_t, int32_t, int32_t, int32_t, Engine::Array<int32_t>>();
}

void StartGamePara::Describe(Engine::TypeInfo<StartGamePara>& type) {
  using T = StartGamePara;
  DescribeMembers<&T::m_sceneId, &T::m_HeroPara>(type).Constructor<int32_t, Heroes>();
}

void FGLua::Describe(Engine::TypeInfo<FGLua>& type) {
  using T = FGLua;
  // The calls add to the same description: first the flags, then setup and lookups, then the
  // events that are passed on to the scripts.
  DescribeMembers<&T::MapId, &T::NormalId, &T::IsPause, &T::CurrentFrameIndex, &T::SpeedUpInLoading, &T::IsRunning,
                  &T::bPve>(type);
  DescribeMembers<&T::Init, &T::OnLuaDestroy, &T::OnBattleEnd, &T::GetRand, &T::GetLuaTable, &T::GetLuaFun>(type);
  DescribeMembers<&T::FixedUpdate, &T::LateUpdate, &T::PauseOrResume, &T::ForceLeaveMapDestroy, &T::EnterFightGame,
                  &T::BeginShot, &T::StartGame, &T::StartEditClient, &T::CurShotsOver, &T::SetPlayer, &T::AddMonster>(
      type);
}

void FGDocmData::Describe(Engine::TypeInfo<FGDocmData>& type) {
  using T = FGDocmData;
  // GetLabel has two overloads, so its bare address would be ambiguous. Pick chooses each by its
  // signature, and both are described under one name: by three numbers, or by two names and a
  // number.
  DescribeMembers<&T::Init, &T::GetLabelByCfg, &T::GetEscLabel>(type)
      .Method<Engine::Pick<Label(int32_t, int32_t, int32_t)>(&T::GetLabel)>("GetLabel")
      .Method<Engine::Pick<Label(std::string_view, std::string_view, int32_t)>(&T::GetLabel)>("GetLabel");
}

// Its numbers lie too far from 0 for the names to be found by themselves.
void Describe(Engine::EnumDescription<FGDocmData::CommonLabelText>& type) {
  using Text = FGDocmData::CommonLabelText;
  // A new enumerator needs its own entry here. The events in FGLua count up from 0 and do without
  // such a list.
  type.Name(Text::EnemyArrive, "EnemyArrive")
      .Name(Text::TapScreenToFight, "TapScreenToFight")
      .Name(Text::BossIncoming, "BossIncoming")
      .Name(Text::GetNewHero, "GetNewHero")
      .Name(Text::TapScreenToContinue, "TapScreenToContinue")
      .Name(Text::UnLockAutoFight, "UnLockAutoFight")
      .Name(Text::UnLockAcceX2, "UnLockAcceX2")
      .Name(Text::UnLockAcceX3, "UnLockAcceX3")
      .Name(Text::Auto, "Auto")
      .Name(Text::Manual, "Manual")
      .Name(Text::AccelerateOne, "AccelerateOne")
      .Name(Text::AccelerateTwo, "AccelerateTwo")
      .Name(Text::AccelerateThree, "AccelerateThree");
}

void UtilFGNotifyLua::Describe(Engine::TypeInfo<UtilFGNotifyLua>& type) {
  using T = UtilFGNotifyLua;
  DescribeMembers<&T::FgCheckPointId, &T::tpsBattleType, &T::NotifyLua, &T::InitListener, &T::PlayStartTimeline>(type)
      .Defaults(nullptr);
}

}  // namespace MavoGame
