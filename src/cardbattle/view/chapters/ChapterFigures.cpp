/*
 * Loads, places, moves and animates the hero, the boss and the light as script messages ask. Each
 * figure has a root in the scene and a model that arrives through a callback, and posing the hero
 * or the boss needs that model to be there already. All motions go into one shared set of tweens.
 * A figure's model is destroyed before its assets are unloaded or another one is loaded in its
 * place.
 */
#include "cardbattle/view/chapters/ChapterFigures.h"

#include <algorithm>
#include <utility>

#include "assets/resources/ResMgr.h"
#include "cardbattle/view/WatchedBattle.h"
#include "engine/device/Clock.h"
#include "engine/motion/Tweens.h"
#include "engine/scene/Scene.h"
#include "engine/values/Error.h"
#include "engine/values/Format.h"
#include "engine/values/Numbers.h"
#include "engine/values/Text.h"
#include "engine/values/Value.h"
#include "ui/facade/scene/Animators.h"
#include "ui/root/paths/Children.h"

namespace CardView {
namespace {

constexpr float TIME_MOVE = 0.6f, TIME_ROTATION = 0.15f, TIME_SINK = 0.8f, ROLE_UP_POS = 20;
constexpr float kFigureDropSeconds = 0.25f, kSecondsBetweenCheers = 5;
constexpr int32_t kStandInBoss = 10021;
constexpr const char* ANIM_VICTORY_STATE_NAME = "Win";
constexpr const char* kLightEffect = "Eff_UI_guanqiaguangzhu";

// "1,2,3", a little above the ground.
Vector3 PositionIn(const MessageFields& fields, std::string_view key) {
  // "1,2,3" becomes (1, 2.2, 3).
  const std::string text = fields.Text(key);
  std::vector<std::optional<float>> numbers;
  for (const std::string_view piece : Engine::Split(text, ",")) numbers.push_back(Engine::ReadFloat(piece));
  // Two or four numbers, or a piece that does not read as a number, refuse the message. Callers
  // read their positions before they touch a figure, so a refused message leaves it where it was.
  if (numbers.size() != 3 || std::ranges::find(numbers, std::optional<float>()) != numbers.end()) {
    throw Engine::ArgumentError("\"" + text + "\" is no position");
  }
  return {*numbers[0], *numbers[1] + 0.2f, *numbers[2]};
}

Vector3 HighAbove(Vector3 place) {
  return {place.x, ROLE_UP_POS, place.z};
}

std::string DragonName(int32_t type, int32_t stage) {
  return Engine::Format("dragon_{0}_{1}", type, stage);
}

}  // namespace

void ChapterFigures::Figure::Clear() {
  // Dropping the token makes the receiver of a load still under way expire, so a late model is
  // destroyed instead of standing beside its successor.
  load = nullptr;
  if (root) UiRoot::DestroyChildrenNow(*root);
}

Engine::Callback<void(Engine::Value, Node*)> ChapterFigures::Figure::Receiver(const char* name) {
  // A new token replaces the last one, so of several loads just the latest can deliver. The
  // callback holds it weakly and tests it before touching the figure, which also covers a figure
  // that no longer exists.
  load = std::make_shared<char>();
  return [this, name, wanted = std::weak_ptr(load)](Engine::Value, Node* node) {
    if (wanted.expired() || !node) return Engine::DestroyNow(node);
    node->SetName(name);
    model = node;
  };
}

Node& ChapterFigures::Figure::Required() const {
  if (!model) throw Engine::ArgumentError("its model has not been loaded");
  return *model;
}

void ChapterFigures::FindRoots(Node& scene) {
  m_hero.root = scene.Find("model_root/hero_model_root");
  m_monster.root = scene.Find("model_root/monster_model_root");
  m_light.root = scene.Find("model_root/eff_root");
}

void ChapterFigures::Move(Node& model, Vector3 to, float seconds) {
  m_tweens.Add(Engine::Tweens::MoveTo(&model, to, seconds)->SetEase(Engine::Ease::Linear));
}

// -- The hero

void ChapterFigures::LoadHero(const MessageFields& fields) {
  const std::string last = std::exchange(m_heroName, fields.Text("name"));
  m_hero.Clear();
  // The old assets go after Clear has destroyed the model that uses them. Loading the same name
  // again keeps them.
  if (!last.empty() && last != m_heroName) ResMgr::UnLoadLordNpc(last);
  if (!m_heroName.empty()) ResMgr::LoadLordNpc(m_heroName, m_hero.Receiver("hero"), {}, m_hero.root);
}

void ChapterFigures::SetHeroAction(const MessageFields& fields) {
  const std::string action = fields.Text("action");
  if (!action.empty()) MVUI::SetAnimatorTrigger(action, &m_hero.Required());
}

void ChapterFigures::SetHeroPos(const MessageFields& fields) {
  const Vector3 place = PositionIn(fields, "target_pos"), next = PositionIn(fields, "next_pos");
  const bool drops = fields.Bool("needAnim");
  Node& hero = m_hero.Required();
  // A motion still running would go on overwriting the position set below.
  Engine::Tweens::Kill(&hero);
  // A dropping hero starts at height 20 above its place and falls for 0.25 seconds. The point to
  // look at is raised to the same height, so the hero looks level instead of steeply down.
  hero.SetPosition(drops ? HighAbove(place) : place);
  hero.LookAt(drops ? HighAbove(next) : next);
  if (drops) Move(hero, place, kFigureDropSeconds);
}

void ChapterFigures::MoveHeroToTargetPos(const MessageFields& fields) {
  const Vector3 place = PositionIn(fields, "target_pos");
  Node& hero = m_hero.Required();
  Engine::Tweens::Kill(&hero);
  // Without a distance there is no direction to turn to, so a hero already in place keeps its
  // rotation.
  if (place != hero.Position()) {
    const Vector3 angles = Engine::Quaternion::LookRotation(place - hero.Position()).Euler();
    m_tweens.Add(Engine::Tweens::RotateTo(&hero, angles, TIME_ROTATION)->SetEase(Engine::Ease::Linear));
  }
  Move(hero, place, TIME_MOVE);
}

// -- The boss

void ChapterFigures::LoadMonster(const MessageFields& fields) {
  const int32_t type = fields.Int("cardType"), stage = fields.Int("stage");
  // The order matters: the old model is destroyed first, then the assets of its type are unloaded
  // if the type changes. Another stage of the same type keeps them. A type below 1 leaves no boss.
  m_monster.Clear();
  if (type != m_monsterType) UnloadMonster();
  m_monsterType = type;
  if (type < 1) return;
  ResMgr::LoadDragon(DragonName(type, stage), m_monster.Receiver("monster"), {}, m_monster.root);
  if (m_monster.model) return;
  m_monsterType = kStandInBoss;
  ResMgr::LoadDragon(DragonName(kStandInBoss, 1), m_monster.Receiver("monster"), {}, m_monster.root);
}

// All stages of a dragon lie in one bundle.
void ChapterFigures::UnloadMonster() {
  if (m_monsterType > 0) ResMgr::UnLoadDragon(DragonName(m_monsterType, 1));
}

void ChapterFigures::SetMonsterPos(const MessageFields& fields) {
  const Vector3 place = PositionIn(fields, "target_pos");
  const bool drops = fields.Bool("needAnim");
  Node& monster = m_monster.Required();
  Engine::Tweens::Kill(&monster);
  monster.SetPosition(drops ? HighAbove(place) : place);
  if (drops) Move(monster, place, kFigureDropSeconds);
}

void ChapterFigures::SetMonsterAction(const MessageFields& fields) {
  if (const std::string action = fields.Text("action"); !action.empty()) TriggerMonster(action);
}

void ChapterFigures::TriggerMonster(const std::string& action) {
  MVUI::SetAnimatorTrigger(action, &m_monster.Required());
  // Any action, cheering included, restarts the wait of five seconds.
  m_lastMonsterTime = Engine::Clock::Time();
}

void ChapterFigures::RemoveMonster(const MessageFields&) {
  Node& monster = m_monster.Required();
  Engine::Tweens::Kill(&monster);
  // The boss sinks by 5 within 0.8 seconds. Its model stays loaded until the next LoadMonster or
  // Unload.
  Move(monster, monster.Position() - Vector3(0, 5, 0), TIME_SINK);
}

void ChapterFigures::CheerWhenDue() {
  const bool isDue = Engine::Clock::Time() - m_lastMonsterTime >= kSecondsBetweenCheers;
  // The model is tested first because TriggerMonster throws without one, and this runs on every
  // frame.
  if (m_monster.model && isDue) TriggerMonster(ANIM_VICTORY_STATE_NAME);
}

// -- The light

void ChapterFigures::SetEffPos(const MessageFields& fields) {
  if (m_light.root) m_light.root->SetPosition(PositionIn(fields, "target_pos"));
}

void ChapterFigures::LoadEff(const MessageFields& fields) {
  const bool isShown = fields.Bool("showEff");
  SetActiveSelf(m_light.root, isShown);
  // The effect is loaded once. Later messages find a child below the root and just switch the root
  // on or off.
  if (isShown && m_light.root && m_light.root->ChildCount() == 0) {
    ResMgr::LoadEffect(kLightEffect, m_light.Receiver("eff"), {}, m_light.root);
  }
}

void ChapterFigures::Unload() {
  // The tweens stop before the models they move are destroyed, and the assets go last. Name and
  // type are emptied, so another Unload does not name the same hero or boss again.
  m_tweens.Kill();
  for (Figure* figure : {&m_hero, &m_monster, &m_light}) figure->Clear();
  if (!m_heroName.empty()) ResMgr::UnLoadLordNpc(std::exchange(m_heroName, {}));
  UnloadMonster();
  m_monsterType = 0;
  ResMgr::UnLoadEffect(kLightEffect);
}

}  // namespace CardView
