#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "engine/scene/Component.h"
#include "engine/values/TypeInfoFwd.h"
#include "ui/widgets/windows/IUIWindowListener.h"

namespace Engine {
class Asset;
}

// Loads a particle effect as the only child of its node, sorts it into the window and clips it to the mask above.
// The node is hidden while the window is closed.
class MVUIEffect final : public Engine::Component, public IUIWindowListener {
 public:
  static void Describe(Engine::TypeInfo<MVUIEffect>& type);

  // The effect's path below the folder of all effects. MVUINew.SetEffect changes the effect.
  std::string m_effect_path;
  // The last step of that path.
  std::string m_effect_name;
  // The order of the effect in front of the pictures around it; a greater one is further in front.
  int32_t m_order = 0;
  // The effect that is shown, or nil while it is loading.
  Engine::Ref<Engine::Node> effect;
  // The effect is loaded over several frames.
  bool asyncLoad = false;
  // The effect is drawn as a picture of the UI, so that masks cut it.
  bool renderAsUI = false;

  // Outside the editor it loads the effect, and an empty path removes it.
  void SetEffectName(std::string_view path, bool is_editor);
  void LoadEffect();
  void CleanEffect(bool cleanEffectPath);
  void EnsureInit();
  void SetOrder(int32_t order) { m_order = order; }
  void SetIsUI(bool is_ui) { renderAsUI = is_ui; }
  Engine::Node* GetEffectTrans() const;

  void OnCreated() override;
  void OnEnabled() override;
  void OnStart() override;
  void OnWindowOpen(bool isFirstOpen) override;
  void OnWindowClose() override;

 private:
  Engine::Node* LivingEffect() const;
  void OnLoaded(Engine::Asset* asset);
  void Adopt();

  bool m_hasInit = false;
  bool m_isHiddenWithWindow = false;
  // What the effect pool knows the effect by. By the time of its release the path may name the next effect.
  std::string m_poolKey;
};
