#pragma once

#include <optional>
#include <string>

#include "engine/scene/Component.h"
#include "engine/scene/Node.h"
#include "engine/values/Callback.h"
#include "engine/values/TypeInfoFwd.h"
#include "ui/widgets/MissingPart.h"

// Turns a placeholder into the icon of a reward type. The icons are the children of "UI/Prefab/reward_root", in one
// pool for all placeholders. The placeholder is scaled so that the icon's "bg" covers its RenderContainer.
class MVReward final : public Engine::Component {
 public:
  using IconCallback = Engine::Callback<void(Engine::Node*)>;

  static void Describe(Engine::TypeInfo<MVReward>& type);

  // Loads the shared root unless it is there; a reload of the game destroys it.
  static void Init();
  static Engine::Vector2 GetRewardSizeByType(std::string_view reward_type);  // 100 by 100 when it is unknown

  // The functions that UpdateView was given.
  IconCallback m_trans_callback, m_clk_callback;
  float scale = 1;  // divides the size of the icon's collider

  // Shows an icon of that type. `trans_callback` is called with its node to fill it, `clk_callback` with it at each
  // tap.
  void UpdateView(std::string reward_type, IconCallback trans_callback, IconCallback clk_callback);
  // That of the placeholder's own sprite, which the first call destroys.
  int32_t GetDepth();
  // Acts as if the player had tapped on the icon.
  void OnHandleClick() { m_clk_callback(target); }

 private:
  void ClearPlaceholder();
  void FitCollider(Engine::Vector2 size);

  Engine::Ref<Engine::Node> target;
  std::string last_reward_type;
  std::optional<int32_t> depth;
  Widgets::MissingPart m_missing;
};
