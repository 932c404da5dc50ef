#pragma once

#include "base/tween/Motion.h"
#include "engine/values/Callback.h"

// The motions that both families have, beside the groups.
namespace TweenActions {

// Calls a function once when its time has passed.
template <class Family>
class Call : public TimedMotion<Family> {
 public:
  using Plain = Engine::Callback<void()>;
  using WithArgument = Engine::Callback<void(const Engine::Value&)>;

  Call() = default;
  explicit Call(Plain callback) : Call(0, std::move(callback)) {}
  Call(float delay, Plain callback) { Init(delay, std::move(callback)); }
  Call(WithArgument callback, Engine::Value arg) : Call(0, std::move(callback), std::move(arg)) {}
  Call(float delay, WithArgument callback, Engine::Value arg) { Init(delay, std::move(arg), std::move(callback)); }

  void Init(float duration, Plain callback);
  void Init(float duration, Engine::Value arg, WithArgument callback);
  static std::shared_ptr<Call> create(Plain callback) { return std::make_shared<Call>(std::move(callback)); }
  static std::shared_ptr<Call> create(float d, Plain callback) {
    return std::make_shared<Call>(d, std::move(callback));
  }
  static std::shared_ptr<Call> create(Engine::Value arg, WithArgument callback) {
    return create(0, std::move(arg), std::move(callback));
  }
  static std::shared_ptr<Call> create(float d, Engine::Value arg, WithArgument callback) {
    return std::make_shared<Call>(d, std::move(callback), std::move(arg));
  }

  static void Describe(Engine::TypeInfo<Call>& type);

 private:
  void Show() override;
  void Reset(float duration);

  Plain m_callback;
  WithArgument m_callbackHasArg;
  Engine::Value m_arg;
  bool m_hasArg = false;
};

// Passes a number on its way from one value to another to a callback, in each frame.
template <class Family>
class Progress : public TimedMotion<Family> {
 public:
  using OnProgress = Engine::Callback<void(float)>;

  Progress() = default;
  Progress(float duration, float from, float to, OnProgress onProgress) {
    Init(duration, from, to, std::move(onProgress));
  }
  void Init(float duration, float fFromPercentage, float fToPercentage, OnProgress onProgress);
  static std::shared_ptr<Progress> Create(float duration, float fFromPercentage, float fToPercentage,
                                          OnProgress onProgress) {
    return std::make_shared<Progress>(duration, fFromPercentage, fToPercentage, std::move(onProgress));
  }
  static void Describe(Engine::TypeInfo<Progress>& type);

 private:
  void Show() override;

  float m_from = 0, m_to = 0;
  OnProgress m_onProgress;
};

// A node's position, in the world, in its parent or from its anchors. An unknown kind reads as zero and is not written.
template <class PosType>
Engine::Vector3 ReadPosition(const Engine::Node& node, PosType type);
template <class PosType>
void WritePosition(Engine::Node& node, PosType type, Engine::Vector3 position);

// Moves the node by a distance. Without its node it only spends its time.
template <class Family>
class Move : public TimedMotion<Family> {
 public:
  using PosType = typename Family::PosType;

  Move() = default;
  Move(float duration, Engine::Vector3 deltaPosition, PosType posType) { Init(duration, deltaPosition, posType); }
  void Init(float duration, Engine::Vector3 deltaPosition, PosType posType);
  static std::shared_ptr<Move> Create(float duration, Engine::Vector3 deltaPosition, PosType posType) {
    return std::make_shared<Move>(duration, deltaPosition, posType);
  }

  void Start(Engine::Node* target) override;
  static void Describe(Engine::TypeInfo<Move>& type);

 protected:
  // Where the node is at m_progress, seen from the start.
  virtual Engine::Vector3 Offset() const { return m_deltaPos * this->m_progress; }

  Engine::Vector3 m_deltaPos;

 private:
  void Show() override;

  Engine::Vector3 m_startPos;
  PosType m_posType{};
};

}  // namespace TweenActions
