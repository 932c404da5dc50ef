#pragma once

#include <string>

#include "engine/scene/Component.h"
#include "engine/values/TypeInfoFwd.h"
#include "engine/values/Vectors.h"

// Its node stands in for a button of the older kit, which is hidden meanwhile. When a refresh shows the button again or
// destroys it, it takes the one of that name at the old place, and ends when there is none. It also ends when it is
// hidden; the button then returns.
class WeakLoadController final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<WeakLoadController>& type);

  Engine::Node* button() const;
  void SetButton(Engine::Node* button);

  void OnLateFrame() override;
  void OnDisabled() override;
  void OnDestroyed() override;

 private:
  Engine::Node* FindSameButton() const;

  Engine::Ref<Engine::Node> m_button;
  std::string m_buttonName;  // without its bracketed parameters
  Engine::Vector3 m_buttonPosition;
};
