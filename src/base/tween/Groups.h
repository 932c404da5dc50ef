#pragma once

#include <vector>

#include "base/tween/Motion.h"

// Motions made of motions. Stopping one leaves its parts as they are; nobody updates them any more.
namespace TweenActions {

template <class Family>
class GroupMotion : public Motion<Family> {
 public:
  using Nodes = std::vector<MotionPtr<Family>>;

  float GetDuration() const override { return m_duration; }
  bool IsDone() const override { return m_completed; }
  void Start(Engine::Node* target) override;
  void Stop() override { m_completed = true; }

 protected:
  // Throws ArgumentError for a part that contains this group.
  void CheckPart(const MotionPtr<Family>& part) const;

  Engine::Ref<Engine::Node> m_target;
  float m_duration = 0;
  bool m_completed = false;
};

// A group of several motions.
template <class Family>
class PartsMotion : public GroupMotion<Family> {
 public:
  using typename GroupMotion<Family>::Nodes;
  void Init(float duration, Nodes nodes);
  bool Contains(const Motion<Family>& motion) const override;

 protected:
  PartsMotion() = default;
  // Throws NullReference for a missing child motion.
  PartsMotion(MotionPtr<Family> node, const Nodes& others);

  Nodes m_nodes;
};

// One after another. A part that begins gets its first update in the next frame.
template <class Family>
class Sequence : public PartsMotion<Family> {
 public:
  using typename PartsMotion<Family>::Nodes;

  Sequence() = default;
  Sequence(MotionPtr<Family> node, const Nodes& others);
  static std::shared_ptr<Sequence> Create(MotionPtr<Family> node, const Nodes& others) {
    return std::make_shared<Sequence>(std::move(node), others);
  }

  void Start(Engine::Node* target) override;
  void Update(float dt) override;
  static void Describe(Engine::TypeInfo<Sequence>& type);

 private:
  void StartNode();

  size_t m_nodeIndex = 0;
};

// Side by side, until all are done.
template <class Family>
class Spawn : public PartsMotion<Family> {
 public:
  using typename PartsMotion<Family>::Nodes;

  Spawn() = default;
  Spawn(MotionPtr<Family> node, const Nodes& others);
  static std::shared_ptr<Spawn> Create(MotionPtr<Family> node, const Nodes& others) {
    return std::make_shared<Spawn>(std::move(node), others);
  }

  void Start(Engine::Node* target) override;
  void Update(float dt) override;
  static void Describe(Engine::TypeInfo<Spawn>& type);
};

// Repeats a motion; a count below 1 repeats for ever.
template <class Family>
class Repeat : public GroupMotion<Family> {
 public:
  Repeat() = default;
  Repeat(MotionPtr<Family> node, int32_t times) { Init(std::move(node), times); }
  void Init(MotionPtr<Family> node, int32_t times);
  static std::shared_ptr<Repeat> Create(MotionPtr<Family> node, int32_t times) {
    return std::make_shared<Repeat>(std::move(node), times);
  }

  void Start(Engine::Node* target) override;
  void Update(float dt) override;
  bool Contains(const Motion<Family>& motion) const override;
  static void Describe(Engine::TypeInfo<Repeat>& type);

 private:
  MotionPtr<Family> m_innerNode;
  int32_t m_times = 0;
  int32_t m_count = 0;
};

}  // namespace TweenActions
