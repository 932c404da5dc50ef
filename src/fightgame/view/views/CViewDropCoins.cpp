/*
 * Plays the coin drop on one clock, _time, which Init sets to 0. OnUpdate drops each coin when its
 * own time has come, and at FlyTime starts a CViewMoveToTarget for each coin that has a node. An
 * arrival comes back through OnArrival, and GiveUpLostCoins settles the coins that can't arrive.
 * Both set moveToEnd through StopCoin and then call CheckAllCoinMoveToEnd, whose result ends the
 * view. Coins are shared pointers because load and arrival callbacks may outlast the list.
 */
#include "fightgame/view/views/CViewDropCoins.h"

#include <algorithm>
#include <utility>

#include "engine/motion/Tweens.h"
#include "engine/values/Numbers.h"
#include "fightgame/view/views/BindPoints.h"
#include "fightgame/view/views/CViewObjectMgr.h"
#include "framework/runtime/entities/BoneEntity.h"
#include "framework/runtime/entities/CEffectMgr.h"

namespace MavoGame {
namespace {

constexpr int32_t kCoinResource = 150001, kSprinkleEffect = 330000002, kCollectEffect = 330000004;

Engine::Node* NodeOfHandle(int32_t handle) {
  const NewEntity* entity = EntityMgr::Required().Find(handle);
  return entity ? entity->GetObject() : nullptr;
}

// The endless spin would otherwise stay on the pooled coin.
void StopCoin(CViewDropCoins::Coin& coin) {
  // Set first, so that a model which loads after this doesn't start to spin.
  coin.moveToEnd = true;
  // On arrival this runs inside the flight's own update. The flight has already taken its callback
  // out, and its later Destroy does nothing.
  if (const auto flight = std::exchange(coin.flight, {}).lock()) flight->Destroy();
  if (Engine::Node* node = NodeOfHandle(coin.entHid)) Engine::Tweens::Kill(node);
}

}  // namespace

void CViewMoveToTarget::Init(Engine::Node& trans, Engine::Node& target, Engine::Vector3 offset, float speed,
                             float endDistance, Engine::Callback<void()> endCallback) {
  if (IsDestroyed()) return;
  _trans = &trans;
  _target = &target;
  _offset = offset;
  _speed = speed;
  _endDistance = endDistance;
  _endCallback = std::move(endCallback);
}

bool CViewMoveToTarget::OnUpdate(float /*fTime*/, float fDTime) {
  if (!_target || !_trans || m_Destory) return false;
  // A step never passes the target. At speed 8 a frame of 0.02 seconds covers 0.16, so a node 0.2
  // away ends 0.04 away, which is within an end distance of 0.1 and counts as arrival.
  const Engine::Vector3 position = Engine::Vector3::MoveTowards(_trans->Position(), _targetPos(), _speed * fDTime);
  if (IsFinite(position)) _trans->SetPosition(position);
  if (Engine::Vector3::Distance(_trans->Position(), _targetPos()) > _endDistance) return true;
  std::exchange(_endCallback, nullptr)();
  return false;
}

void CViewDropCoins::Init(CViewObject& obj, std::shared_ptr<NewEntity> flyTargetEntity) {
  // Read before anything changes, because GetPos throws for an object without move data.
  const Engine::Vector3 centre = obj.GetPos(0);
  if (IsDestroyed()) return;
  // A second Init stops the earlier coins, but their entities stay in the view's list until it is
  // destroyed.
  for (const std::shared_ptr<Coin>& earlier : std::exchange(_coins, {})) StopCoin(*earlier);
  m_sourceHid = obj.GetHId(0);
  m_targetHid = flyTargetEntity ? flyTargetEntity->m_hid : 0;
  PlaySprinkleEffect();
  Engine::Random& random = Engine::Random::Shared();
  for (int32_t count = random.Below(3, 5); count > 0; --count) {
    const Engine::Vector2 spot = random.InUnitCircle() * Radius;
    Coin& coin = *_coins.emplace_back(std::make_shared<Coin>());
    coin.dropPos = centre + Engine::Vector3(spot.x, 0, spot.y);
    // The coins appear between 1 and 1.3 seconds after the start, well before they fly at 3.
    coin.dropTime = DelayDropCoin + random.Between(TimeLowerLimit, TimeUpperLimit);
  }
  _time = 0;
  _allCoinsMoveToEnd = _triggerFly = _firstMoveToEndCoin = false;
}

bool CViewDropCoins::OnUpdate(float /*fTime*/, float fDTime) {
  if (m_Destory) return false;
  _time += fDTime;
  for (int32_t index = 0; index < std::ssize(_coins); ++index) {
    Coin& coin = *_coins[index];
    // The time is tested first, so a coin is marked as dropped only when it is due, and then just
    // once.
    if (_time >= coin.dropTime && !std::exchange(coin.dropped, true)) DropCoin(_coins[index], index);
  }
  if (_time >= FlyTime && !std::exchange(_triggerFly, true)) FlyCoins();
  // Runs in the same update as FlyCoins, so a coin whose model hasn't loaded by then is given up
  // at once. A target handle of 0 skips this, and the coins stay on the ground.
  if (_triggerFly && m_targetHid != 0) GiveUpLostCoins();
  return !_allCoinsMoveToEnd;
}

void CViewDropCoins::OnDestroy() {
  m_Destory = true;
  // Destroying a flight clears its callback, so no arrival is reported from here.
  for (const std::shared_ptr<Coin>& coin : std::exchange(_coins, {})) StopCoin(*coin);
}

void CViewDropCoins::PlaySprinkleEffect() const {
  auto* source = IsDestroyed() ? nullptr : dynamic_cast<BoneEntity*>(EntityMgr::Required().Find(m_sourceHid));
  if (const Engine::Node* bone = source ? source->GetBone(SBindPont::HIT) : nullptr)
    CEffectMgr::Required().Create(kSprinkleEffect, bone->Position(), bone->Euler());
}

void CViewDropCoins::DropCoin(std::shared_ptr<Coin> coin, int32_t index) {
  constexpr float kSecondsForTurn = 3;
  if (IsDestroyed()) return;
  const auto description = std::make_shared<EntityBaseInfo>();
  description->m_resID = kCoinResource;
  description->m_ilayer = eEL_Effect;
  description->m_vPos = coin->dropPos;
  const auto spin = WhileAlive(this, [coin, index](CViewDropCoins& view, std::shared_ptr<NewEntity> entity) {
    Engine::Node* node = entity->m_object;
    if (!node || coin->moveToEnd) return;
    Engine::Tweens::RotateTo(node, view.RotateAngle, kSecondsForTurn, Engine::RotateMode::Past360)
        ->SetEase(Engine::Ease::Linear)
        ->SetLoops(-1);
    // Only the first coin shows its particles.
    if (Engine::Node* sparkle = node->Find("Particle")) sparkle->SetActive(index == 0);
  });
  coin->entHid = EntityMgr::Required().CreateEntity(eEntityType::eNone, description, spin);
  // Listing the entity lets Destroy remove the coin along with the view.
  AddEnt(coin->entHid);
}

void CViewDropCoins::FlyCoins() {
  constexpr float kHeight = 0.8f, kSpeed = 8, kEndDistance = 0.1f;
  Engine::Node* target = NodeOfHandle(m_targetHid);
  if (!target) return;
  for (const std::shared_ptr<Coin>& coin : _coins) {
    Engine::Node* node = NodeOfHandle(coin->entHid);
    // The last test keeps a second call from giving a coin another flight while the first still
    // exists.
    if (!node || coin->moveToEnd || !coin->flight.expired()) continue;
    const auto flight = CViewObjectMgr::Required().Create<CViewMoveToTarget>();
    flight->Init(*node, *target, {0, kHeight, 0}, kSpeed, kEndDistance,
                 WhileAlive(this, [coin](CViewDropCoins& view) { view.OnArrival(*coin); }));
    // Held weakly: the flight is a view of its own, and an expired pointer tells GiveUpLostCoins
    // that it is gone.
    coin->flight = flight;
  }
}

void CViewDropCoins::OnArrival(Coin& coin) {
  StopCoin(coin);
  const std::shared_ptr<NewEntity> target = EntityMgr::Required().GetEnity(m_targetHid);
  // The collect effect plays for the first arrival alone. If the target is gone the flag stays
  // unset.
  if (target && !std::exchange(_firstMoveToEndCoin, true)) PlayCollectEffect(*target);
  CheckAllCoinMoveToEnd();
}

// Goes by the handles, because the node of a removed entity lives on in the pool.
void CViewDropCoins::GiveUpLostCoins() {
  const bool hasTarget = NodeOfHandle(m_targetHid) != nullptr;
  for (const std::shared_ptr<Coin>& coin : _coins) {
    const std::shared_ptr<CViewMoveToTarget> flight = coin->flight.lock();
    const bool flies = hasTarget && flight && !flight->IsDestroyed() && NodeOfHandle(coin->entHid);
    if (!coin->moveToEnd && !flies) StopCoin(*coin);
  }
  CheckAllCoinMoveToEnd();
}

void CViewDropCoins::PlayCollectEffect(NewEntity& entity) const {
  if (!IsDestroyed()) CEffectMgr::Required().Create(kCollectEffect, entity, SBindPont::HIT);
}

void CViewDropCoins::CheckAllCoinMoveToEnd() {
  // With no coins this is true as well.
  _allCoinsMoveToEnd = std::ranges::all_of(_coins, &Coin::moveToEnd);
}

}  // namespace MavoGame
