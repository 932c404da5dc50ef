#pragma once

#include <cstdint>

#include "engine/scene/Component.h"
#include "engine/scene/Node.h"
#include "engine/values/Callback.h"
#include "engine/values/TypeInfoFwd.h"

namespace Engine {
class Camera;
}

// Lets the player turn a model by dragging over a touch area. Sideways drags spin it; vertical ones tilt it within
// limits while it shrinks or grows around its centre. With a camera of its own, that orbits the model instead.
class ModelController final : public Engine::Component {
 public:
  using RotationCallback = Engine::Callback<void(Engine::Vector3 degrees)>;

  float rotateSpeed = 10;                        // degrees for each unit of drag and second
  float rotateLimitUp = 0, rotateLimitDown = 0;  // degrees of tilt
  float angleToScaleRatio = 180;                 // degrees of tilt for each unit of scale
  int32_t layer = 31;                            // of the model, when the controller has a camera
  float radius = 3;                              // of that camera's orbit

  // The callback hears the model's local rotation after each drag.
  void SetModel(Engine::Node* model, bool addCamera, RotationCallback onRotated = {});
  void SetClickZoom(Engine::Node* area);  // drags on it turn the model
  void Reset();                           // lets go of the model; the centre and camera nodes end with the frame
  void OnDrag(Engine::Node* node, Engine::Vector2 delta);

  void OnCreated() override;

  static void Describe(Engine::TypeInfo<ModelController>& type);

 private:
  void AddCamera();
  // Both take the drag in degrees.
  void TurnModel(Engine::Vector2 turn);
  void OrbitCamera(Engine::Vector2 turn);
  float LimitTilt(float step) const;
  float InScaleUnits(float degrees) const { return angleToScaleRatio == 0 ? 0 : degrees / angleToScaleRatio; }

  Engine::Ref<Engine::Node> m_model, m_modelCenter;
  Engine::Ref<Engine::Camera> m_camera;
  Engine::Vector3 m_initialCenter, m_initialScale{1, 1, 1};
  float m_scale = 0;                 // the change that the tilt has brought so far
  float m_angleX = 0, m_angleY = 0;  // of the orbit
  RotationCallback m_rotateSynchronous;
};
