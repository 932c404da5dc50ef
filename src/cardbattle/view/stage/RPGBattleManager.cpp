/*
 * Runs a battle inside its scene, from the input text to the release. InitBattle has to succeed
 * before OpenMainView and StartBattle, which use its battle; frames reach the simulation through
 * the driver, while units, screen, map and pictures are kept by helpers. m_battle is null between
 * battles, and weak pointers to it tell callbacks and routines that arrive late whether their
 * battle is still there. ReleaseBattle takes one battle down so that another can be set up, and
 * Release also drops the map and the loaded models.
 */
#include "cardbattle/view/stage/RPGBattleManager.h"

#include <algorithm>
#include <utility>

#include "assets/audio/SoundManager.h"
#include "assets/resources/ResMgr.h"
#include "cardbattle/buffs/core/BSMBuffUtil.h"
#include "cardbattle/sim/core/LogicBattleUtil.h"
#include "cardbattle/sim/data/BattleConst.h"
#include "cardbattle/sim/data/BattleInput.h"
#include "cardbattle/view/WatchedBattle.h"
#include "cardbattle/view/effects/EffectComponents.h"
#include "cardbattle/view/effects/RPGBattleAttackDisplayerMgr.h"
#include "cardbattle/view/effects/RpgBattleEffectPool.h"
#include "cardbattle/view/sound/RPGBattleMusicManager.h"
#include "cardbattle/view/stage/EndDisplay.h"
#include "cardbattle/view/stage/RPGBattleMapCtl.h"
#include "cardbattle/view/unit/RPGBattleCharacter.h"
#include "core/bus/MsgManager.h"
#include "core/settings/Const.h"
#include "engine/canvas/Canvas.h"
#include "engine/device/Clock.h"
#include "engine/motion/Tweens.h"
#include "engine/render/Camera.h"
#include "engine/scene/FreshState.h"
#include "engine/scene/Routine.h"
#include "engine/scene/Scene.h"
#include "engine/values/Error.h"
#include "engine/values/Numbers.h"
#include "engine/values/Value.h"
#include "framework/runtime/entities/EntityMgr.h"
#include "ui/root/paths/Children.h"
#include "ui/widgets/hud/HUDTextRpgBattle.h"
#include "ui/widgets/hud/UIFollowTarget.h"
#include "worldmap/looks/GlobalColor.h"
#include "worldmap/looks/URPBaseCamera.h"

using Engine::Node;

namespace {

struct BattleManagerState {
  Engine::Ref<RPGBattleManager> instance;
};

// Null stands for a missing node as well as for a missing component, so callers test one result.
template <class T>
T* ComponentAt(Node& root, std::string_view path) {
  const Node* node = root.Find(path);
  return node ? node->Get<T>() : nullptr;
}

// Locked in SetUpBattle and unlocked in ReleaseBattle, so that models and effects aren't thrown
// out during a battle.
void SetPoolsMayEvict(bool mayEvict) {
  ResMgr::SetEffectCanRemove(mayEvict);
  ResMgr::SetCharactorCanRemove(mayEvict);
}

// The end of a hidden battle is shown, so that the scripts hear its result. Whoever has died meanwhile falls.
void ShowAgainAtEnd(LogicBattleManager& battle) {
  // The callback is stored in the very battle it refers to. It must be set before the battle runs
  // to its end, or the end would stay hidden.
  battle.m_battle_end_call_back = [&battle] {
    battle.m_skip_show = false;
    if (battle.IsOnHookBattle()) return;  // it keeps none of the dead
    for (const LogicCharacter* unit : CardView::UnitsOfAllWaves(battle)) {
      RPGBattleCharacter* view = unit->m_card->is_dead ? CardView::ViewOf(unit) : nullptr;
      if (view) view->FallUnseen();
    }
  };
}

}  // namespace

// -- The component

RPGBattleManager* RPGBattleManager::Instance() {
  return Engine::FreshState<BattleManagerState>().instance;
}

void RPGBattleManager::OnCreated() {
  // There is one battle at a time, and a reload of the scripts may have left one running in their old scene.
  if (RPGBattleManager* older = Instance()) older->Retire();
  Engine::FreshState<BattleManagerState>().instance = this;
  units.FindRoots(GetNode());
  m_ui_camera = ComponentAt<Engine::Camera>(GetNode(), "UI_Root/UICamera");
  if (auto* canvas = ComponentAt<Engine::Canvas>(GetNode(), "UI_Root"))
    canvas->SetMode(Engine::CanvasMode::BeforeCamera);
  ListenToActions();
}

void RPGBattleManager::OnFrame() {
  // What a slow frame has missed is played later. Otherwise a battle that takes longer to compute than to watch would
  // make each frame longer than the one before, until the game hangs.
  constexpr float kLongestFrame = 1.0f / 3;
  // With 0.5 seconds of unscaled time and a Delta of 0.1 the battle advances by 1/3; with 0.02 and
  // 0.04 it advances by 0.02.
  driver.Advance(std::min(Engine::Clock::UnscaledDelta(), std::max(Engine::Clock::Delta(), kLongestFrame)));
}

void RPGBattleManager::OnPaused(bool paused) {
  // Otherwise the time spent away would count as battle time.
  if (!paused) driver.SkipNextAdvance();
}

// A script may destroy it from inside a frame. Its memory lasts until that has returned.
void RPGBattleManager::Retire() {
  // The listeners go at once, so that no action reaches this manager while its release waits for
  // the frame to return.
  m_listeners.RemoveAll();
  driver.Run([this] { m_battle ? Release() : m_map.Release(); });
}

void RPGBattleManager::Run(Engine::Routine routine) {
  StartRoutine(std::move(routine), RoutineOptions::KeepWhileHidden);
}

void RPGBattleManager::InitPerfOption() {
  OpenFrame60 = OpenBloom = ResMgr::IsHighProfileDevice();
  OpenEffect = true;
}

void RPGBattleManager::SetByPerfOption() {
  if (!Const::IS_RELEASE && scene_camera) scene_camera->allowsHighRange = OpenBloom;
}

bool RPGBattleManager::IsTest() const {
  return m_battle && m_battle->mInput->is_test;
}

Engine::Camera* RPGBattleManager::HudCamera() const {
  return CardView::IsOnHook() ? m_ui_camera.Get() : screen.MainViewCamera();
}

// The camera depends on the kind of battle. One on hook has it from the start, so SetUpBattle
// calls this; the others get theirs when the screen is opened.
void RPGBattleManager::SetCanvasCamera() {
  if (auto* canvas = ComponentAt<Engine::Canvas>(GetNode(), "UI_Root")) canvas->SetCamera(HudCamera());
}

// -- Set-up

void RPGBattleManager::LoadMap(const Engine::Table& parameters) {
  const std::optional<int32_t> type = parameters.Get("battle_type").AsInt32();
  auto* camera = dynamic_cast<Engine::Camera*>(parameters.Get("scene_camera").AsObject());
  if (!type || !camera) throw Engine::ArgumentError("it needs an integer \"battle_type\" and a \"scene_camera\"");
  scene_camera = camera;
  if (auto* follower = ComponentAt<UIFollowTarget>(GetNode(), "UI_Root/model_heimu01")) follower->gameCamera = camera;
  SetActiveSelf(GetNode().Find("UI_Root/model_heimu01"), false);
  Node& parent = rpg_battle_map_control ? rpg_battle_map_control->GetNode() : GetNode();
  m_map.LoadMap(static_cast<EnumRPGBattleType>(*type), parameters, parent);
}

void RPGBattleManager::InitBattle(const std::string& input) {
  // Stands outside the try block, as the handler would release the battle that is still running.
  if (CardView::Battle()) throw Engine::ArgumentError("the last battle has not been released");
  try {
    SetUpBattle(input);
  } catch (...) {
    ReleaseBattle();
    throw;
  }
}

void RPGBattleManager::SetUpBattle(const std::string& input) {
  auto record = std::make_shared<RPGBattleInput>(LogicBattleUtil::FromJsonToBattleInput(input));
  LogicBattleManager& battle = *LogicBattleManager::Instance();
  // A refused input isn't an error here: the instance goes, m_battle stays null and no exception
  // is thrown.
  if (!battle.action_init_battle(std::move(record), input)) return LogicBattleManager::DestroyInstance();
  // The deleter is empty because DestroyInstance ends the battle's life. The pointer serves as its
  // sign of life: when m_battle is cleared, weak pointers to it expire.
  m_battle = std::shared_ptr<LogicBattleManager>(&battle, [](LogicBattleManager*) {});
  driver.Attach(&battle);
  if (battle.m_skip_show) ShowAgainAtEnd(battle);

  SetPoolsMayEvict(false);
  if (ResMgr::IsHighProfileDevice()) Engine::Clock::SetTargetFrameRate(60);
  SetActiveSelf(GetNode().Find("battle_state_root/map_root/OnHook_Car"), battle.IsOnHookBattle());
  if (battle.IsOnHookBattle()) {
    // Such a battle has no main view to wait for, so it is drawn with the camera below UI_Root.
    SetCanvasCamera();
    if (m_ui_camera) URPBaseCamera::AddOverlayCamera(*m_ui_camera);
  }
  if (rpg_battle_map_control) rpg_battle_map_control->InitMap(battle.m_map_model);
  RpgBattleEffectPool::InitBattle();
  HUDTextRpgBattle::Init();
  units.LoadCharacter(battle);
  if (IsTest()) LoadTestPanel();
}

void RPGBattleManager::LoadTestPanel() {
  // A panel that arrives after its battle was released is destroyed, even if a new battle has
  // begun by then.
  const auto arrive = [this, battle = std::weak_ptr(m_battle)](Engine::Value, Node* panel) {
    if (battle.expired() || !panel) return Engine::DestroyNow(panel);
    m_testPanel = panel;
    if (auto* camera = panel->GetBelow<Engine::Camera>()) {
      camera->depth = 2;
      URPBaseCamera::AddOverlayCamera(*camera);
    }
  };
  ResMgr::LoadPrefab("ui/scene/rpgbattle/rpg_battle_test_root", arrive, {}, &GetNode());
}

void RPGBattleManager::OpenMainView(Node& mainView) {
  screen.Open(mainView, *m_battle);
  SetCanvasCamera();
  ShowCurWaveInfo();
}

void RPGBattleManager::StartBattle() {
  // A second call does nothing until ReleaseBattle has cleared the flag.
  if (!std::exchange(m_isStartAsked, true)) Run(WaitMainViewReady());
}

Engine::Routine RPGBattleManager::WaitMainViewReady() {
  while (!m_battle->IsOnHookBattle() && !screen.IsOpen()) co_await Engine::NextFrame();
  // The driver may run this later, so the battle is tested again. One that has already begun, for
  // instance through SkipBattle, isn't started twice.
  driver.Run([this, battle = std::weak_ptr(m_battle)] {
    if (battle.expired() || m_battle->m_first_start_wave) return;
    InitCountDown();
    driver.Start();
  });
}

// -- Release

void RPGBattleManager::Release() {
  ReleaseBattle();
  units.Release();  // also the models for a battle that was refused
  m_map.Release();
  GlobalColor::SetGlobalColorDefault();
  // RPGTimeManager::speed is 0 during a guide and would stay so for the next battle.
  if (std::exchange(m_isInGuide, false)) RPGTimeManager::speed = 1;
  SoundManager::SetCanRemove(true);
  ResMgr::ClearEffectObjList();
  ResMgr::ClearCharactorObjList();
}

// A set-up that has failed may have got anywhere.
void RPGBattleManager::ReleaseBattle() {
  SetPoolsMayEvict(true);
  // Without m_battle the set-up stopped before anything was attached, so there is at most the
  // instance to drop.
  if (!m_battle) return LogicBattleManager::DestroyInstance();
  const bool isOnHook = m_battle->IsOnHookBattle();
  if (isOnHook) {
    for (LogicCharacter* unit : CardView::UnitsOfAllWaves(*m_battle))
      BSMBuffUtil::ClearAllBuff(unit, true, false, false);
  }
  // Routines and driver stop before the pictures and views are taken down, so that nothing steps
  // the battle meanwhile.
  StopAllRoutines();
  driver.Attach(nullptr);
  pictures.EndAll();
  units.Release();
  screen.Release();
  RPGBattleAttackDisplayerMgr::ForgetCasts();
  RpgBattleEffectPool::Clear();
  RPGBattleMusicManager::Unit();
  if (Node* effects = GetNode().Find("battle_state_root/eff_root")) UiRoot::DestroyChildrenLater(*effects);
  if (rpg_battle_map_control) rpg_battle_map_control->UnInitMap();
  Engine::Destroy(std::exchange(m_testPanel, nullptr));
  if (auto* entities = MavoGame::EntityMgr::Instance(); entities && isOnHook) entities->ClearCache();
  if (isOnHook) URPBaseCamera::RemoveOverlayCamera(m_ui_camera);

  // The clock belongs to the whole game, so it is put back to 1 if SetTimeScale has touched it.
  if (std::exchange(m_hasSetTimeScale, false)) Engine::Clock::SetTimeScale(1);
  HUDTextRpgBattle::SetHudNeedStop(false);
  m_isStartAsked = false;
  // Expires the weak pointers before the instance itself is destroyed.
  m_battle = nullptr;
  LogicBattleManager::DestroyInstance();
}

// -- Time

void RPGBattleManager::SetTimeScale(float time_scale) {
  // After the end the scale can't be changed here any more. The flag set below tells ReleaseBattle
  // to restore the clock.
  if (!m_battle || m_battle->m_battle_end) return;
  m_hasSetTimeScale = true;
  Engine::Clock::SetTimeScale(time_scale);
}

// Works the other way round from the overload above: it reads the clock's scale and passes it to
// the battle's time and to the views' animations.
void RPGBattleManager::SetTimeScale() {
  RPGBattleManager* manager = Instance();
  if (!manager || !manager->m_battle) return;
  manager->m_battle->m_time.SetTimeScale(fp(Engine::Clock::TimeScale()));
  manager->SetAllCharacterPlaySpeed(Engine::Clock::TimeScale());
}

void RPGBattleManager::PauseGame() {
  m_battle->m_time.Pause();
  m_battle->m_time.PauseCountDown();
  if (m_battle->m_skip_show) return;
  m_battle->StopAllCharacterHud();
  RPGBattleMusicManager::PauseAllMusicSource();
}

void RPGBattleManager::RestartGame() {
  m_battle->m_time.Resume();
  if (m_battle->m_skip_show) return;
  m_battle->RestartAllCharacterHud();
  RPGBattleMusicManager::RestarstAllMusicSource();
}

// Works without a battle as well. Tweens and the battle's time stop together, and m_isInGuide
// makes Release restore the speed if the guide is still on.
void RPGBattleManager::SetInGuide(bool inGuide) {
  m_isInGuide = inGuide;
  RPGTimeManager::speed = inGuide ? 0 : 1;
  inGuide ? Engine::Tweens::PauseAll() : Engine::Tweens::RestartAll();
  if (m_battle) inGuide ? m_battle->m_time.Pause() : m_battle->m_time.Resume();
}

void RPGBattleManager::InitCountDown() {
  // The time is turned into battle frames and divided by 60, so 5400 frames are shown as 90
  // seconds.
  UpdateCountDown(static_cast<float>(LogicBattleUtil::TimeToFrame(fp(RPGBattleConst::CountdownTime()))) / 60);
}

void RPGBattleManager::UpdateCountDown(float left_time) {
  MsgManager::BroadcastToLua("HeroBattleMain:action_set_count_down", Engine::ToText(left_time));
}

// -- Waves and ends

void RPGBattleManager::ShowCurWaveInfo() {
  Run(CardView::BattleScreen::ShowCurWaveInfo(m_battle->m_cur_right_wave, m_battle->m_right_waves));
}

void RPGBattleManager::WaveEnd(bool is_last_wave) {
  if (m_battle->m_is_first) {
    ForEachView(m_battle->m_cur_left_wave_character, [](auto& view) { view.avatar.ReleaseGuideAvatarEffect(); });
  }
  if (is_last_wave) return;
  ShowCurWaveInfo();
  ForEachView(*m_battle->m_cur_right_wave_character, &CardView::UnitBinder::ShowEnemy);
  FadeOutAllHudAndStatusBar(false);
}

// A pause is lifted and the driver started, so that the rest can be played at all. If
// SkipToKnownEnd doesn't settle it, the shows are removed and the remaining battle is computed
// unseen by RunToEnd.
void RPGBattleManager::SkipBattle() {
  LogicBattleManager& battle = *m_battle;
  if (battle.m_battle_end) return;
  RestartGame();
  driver.Start();
  SetTimeScale(1);
  if (battle.SkipToKnownEnd()) return;
  battle.RemoveAllCharacterShow();
  pictures.EndAll();
  battle.m_skip_show = battle.m_skip_battle = true;
  // Set before RunToEnd, because the end is reached inside that call.
  ShowAgainAtEnd(battle);
  driver.RunToEnd();
}

void RPGBattleManager::GiveUp(EnumRPGBattleResult result) {
  RestartGame();
  driver.Start();  // only frames bring the units to rest
  // Has to precede BattleEnd, since SetTimeScale is ignored once the battle has ended.
  SetTimeScale(1);
  m_battle->BattleEnd(false, result, false);
}

void RPGBattleManager::BattleEnd() {
  if (scene_camera) Engine::Tweens::Kill(&scene_camera->GetNode());
  FadeOutAllHudAndStatusBar(false);
  ShowBattleEnd();
}

void RPGBattleManager::ShowBattleEnd() {
  Run(CardView::ShowBattleEnd(m_battle));
}

// -- All views

void RPGBattleManager::ForEachView(const CharacterList& characters,
                                   const std::function<void(RPGBattleCharacter&)>& action) const {
  for (const LogicCharacter* unit : characters) {
    if (RPGBattleCharacter* view = CardView::ViewOf(unit)) action(*view);
  }
}

// The mask stays while somebody is in focus, so the end of one unit's focus doesn't uncover
// another's.
void RPGBattleManager::HideFocusMask() {
  if (!CardView::IsAnybodyInFocus()) GlobalColor::TweenGlobalColorDefault();
}

void RPGBattleManager::SetAllCharacterPlaySpeed(float speed) {
  ForEachView(m_battle->GetBothSides(), [speed](auto& view) { view.body.SetPlaySpeed(speed); });
}

void RPGBattleManager::FadeInAllHudAndStatusBar(bool unscaled_time) {
  ForEachView(m_battle->GetBothSides(), [=](auto& view) {
    // The dead keep their bars as they are.
    if (!view.CardData().is_dead) view.FadeInHudAndStatusBar(unscaled_time);
  });
}

void RPGBattleManager::FadeOutAllHudAndStatusBar(bool unscaled_time) {
  ForEachView(m_battle->GetBothSides(), [=](auto& view) {
    if (!view.CardData().is_dead) view.FadeOutHudAndStatusBar(unscaled_time);
  });
}

void RPGBattleManager::PlayShow(bool is_player) {
  ForEachView(m_battle->GetCharacters(is_player, false), [](auto& view) { view.body.PlayShowActionTwice(); });
}

// Units with m_in_active_skill_forpart set stay bright, and the map stays dark for them.
// SetDark(false) with one such unit brightens all units but leaves the map dark.
void RPGBattleManager::SetDark(bool dark) {
  bool isAnyWindingUp = false;
  ForEachView(m_battle->GetBothSides(), [&](auto& view) {
    const bool isWindingUp = view.GetLogicCharacter().m_in_active_skill_forpart;
    isAnyWindingUp |= isWindingUp;
    view.looks.SetDark(dark && !isWindingUp);
  });
  if (rpg_battle_map_control) rpg_battle_map_control->SetMapDark(dark || isAnyWindingUp);
}
