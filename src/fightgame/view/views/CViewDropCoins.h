#pragma once

#include <memory>
#include <vector>

#include "engine/values/Callback.h"
#include "fightgame/view/views/CViewObject.h"

namespace MavoGame {

// Carries a node to another one, which may move. It ends on arrival, or without the callback when either node is gone.
class CViewMoveToTarget : public CViewObject {
 public:
  void Init(Engine::Node& trans, Engine::Node& target, Engine::Vector3 offset, float speed, float endDistance,
            Engine::Callback<void()> endCallback);
  Engine::Vector3 _targetPos() const { return _target ? _target->Position() + _offset : _offset; }

  static void Describe(Engine::TypeInfo<CViewMoveToTarget>& type);

 private:
  bool OnUpdate(float fTime, float fDTime) override;
  void OnDestroy() override { _endCallback = nullptr; }

  Engine::Ref<Engine::Node> _trans, _target;
  Engine::Vector3 _offset;
  float _speed = 0, _endDistance = 0;
  Engine::Callback<void()> _endCallback;
};

// Three or four coins that burst out of a creature, spin on the ground and then fly to a target. The view ends when all
// have arrived; a coin that cannot, because it or its target is gone, counts as arrived. Without a target the coins
// stay until the view is destroyed.
class CViewDropCoins : public CViewObject {
 public:
  // A coin that lies on the ground and then flies to the target.
  struct Coin {
    Engine::Vector3 dropPos;
    float dropTime = 0;
    bool dropped = false;
    bool moveToEnd = false;  // it has arrived
    int32_t entHid = 0;
    std::weak_ptr<CViewMoveToTarget> flight;

    static void Describe(Engine::TypeInfo<Coin>& type);
  };

  // Seconds, but for the radius.
  static constexpr float DelayDropCoin = 1, TimeLowerLimit = 0, TimeUpperLimit = 0.3f, FlyTime = 3, Radius = 0.6f;

  void Init(CViewObject& obj, std::shared_ptr<NewEntity> flyTargetEntity);
  void PlaySprinkleEffect() const;
  void DropCoin(std::shared_ptr<Coin> coin, int32_t index);
  void FlyCoins();
  void PlayCollectEffect(NewEntity& entity) const;
  void CheckAllCoinMoveToEnd();

  static void Describe(Engine::TypeInfo<CViewDropCoins>& type);

  Engine::Vector3 RotateAngle{0, 360, 0};

 private:
  bool OnUpdate(float fTime, float fDTime) override;
  void OnDestroy() override;
  void OnArrival(Coin& coin);
  void GiveUpLostCoins();

  int32_t m_sourceHid = 0, m_targetHid = 0;
  std::vector<std::shared_ptr<Coin>> _coins;
  float _time = 0;
  bool _allCoinsMoveToEnd = false, _triggerFly = false, _firstMoveToEndCoin = false;
};

}  // namespace MavoGame
