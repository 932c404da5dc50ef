#pragma once

#include <string>

#include "engine/pointer/PointerHandlers.h"
#include "engine/scene/Component.h"
#include "engine/values/Callback.h"
#include "engine/values/TypeInfoFwd.h"
#include "ui/widgets/MVUIEditorInterface.h"

// A slot that shows one reward: an item card, a resource, a hero's frame. The items of all slots come from one pool,
// whose templates are the children of "ugui_reward_root", named by type. The slot scales its item to its own size.
class MVUIReward final : public Engine::Component, public Engine::PointerClickHandler, public MVUIEditorInterface {
 public:
  using ItemCallback = Engine::Callback<void(Engine::Node* item)>;

  static constexpr const char* REWARD_POOL_NAME = "reward";
  static constexpr const char* REWARD_PREFAB_PATH = "UI/Prefab/ugui_reward_root";

  static void Describe(Engine::TypeInfo<MVUIReward>& type);
  // Loads the templates of all reward slots. The program does so itself.
  static void InitRewardPool();
  // Gives up the templates of all reward slots.
  static void UnInit();

  // The type that an editor shows in a preview.
  std::string editorRewardStyle;

  // Shows an item of that type, such as a card or a resource. `onGetTrans` is called with the item's node to fill it,
  // `onClick` with it at each tap, for which something in the slot or the item must take hits.
  void UpdateView(std::string type, const ItemCallback& onGetTrans, ItemCallback onClick);
  // Empties the slot; its item can be used by another one.
  void Recycle();
  // Acts as if the player had tapped on the item.
  void OnHandleClick();
  // Shows the type of `editorRewardStyle`.
  void UseEditorValue() override;

  void OnPointerClick(Engine::PointerEvent&) override { OnHandleClick(); }
  void OnStart() override;
  void OnDestroyed() override { Recycle(); }

 private:
  void Place(Engine::Node& item);

  ItemCallback m_onClickCallback;
  Engine::Ref<Engine::Node> m_rewardTrans;
  std::string m_rewardType;
};
