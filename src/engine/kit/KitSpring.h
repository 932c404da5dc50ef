#pragma once

#include "engine/scene/Component.h"
#include "engine/values/Callback.h"
#include "engine/values/TypeInfoFwd.h"
#include "engine/values/Vectors.h"

namespace Engine {

// Pulls its node to a target, fast at first and ever slower, and switches itself off when it is there. Switching it on
// starts it, switching it off stops it without a callback.
class KitSpring : public Component {
 public:
  static constexpr float kUsualStrength = 13;
  static void Describe(TypeInfo<KitSpring>& type);

  // Where the node is pulled to.
  Vector3 target;
  // How fast it is pulled: after 1 / strength seconds about a third of the way is left, after as long again a third of
  // that.
  float strength = kUsualStrength;
  // It runs on while the game stands still.
  bool ignoresTimeScale = true;
  Callback<void()> onFinished;  // once, at the target

  void OnEnabled() override { m_nearness = -1; }
  void OnFrame() override;

 protected:
  // Starts a spring on the node in place of the one that is there, whose callback is dropped.
  template <class Spring>
  static Spring& Begin(Node& node, Vector3 target, float strength);

  virtual Vector3 Place() const = 0;
  virtual void MoveTo(Vector3 place) = 0;

 private:
  float m_nearness = -1;  // the distance that counts as arrived; below 0 before the first step
};

// Pulls its node to a position.
class KitSpringPosition final : public KitSpring {
 public:
  static void Describe(TypeInfo<KitSpringPosition>& type);
  // Starts a spring on the node in place of the one that is there, whose `onFinished` is dropped.
  static KitSpringPosition& Begin(Node& node, Vector3 target, float strength = kUsualStrength);

  bool isWorld = false;  // world space, else the parent's

 protected:
  Vector3 Place() const override;
  void MoveTo(Vector3 place) override;
};

// Moves a panel while its region stays where it is.
class KitSpringPanel final : public KitSpring {
 public:
  static void Describe(TypeInfo<KitSpringPanel>& type);
  // Starts a spring on the panel's node in place of the one that is there, whose `onFinished` is dropped.
  static KitSpringPanel& Begin(Node& node, Vector3 target, float strength = kUsualStrength);

  // Moves the panel at once, without a spring.
  static void Place(Node& node, Vector3 place);

 protected:
  Vector3 Place() const override;
  void MoveTo(Vector3 place) override;
};

}  // namespace Engine
