#pragma once

#include <memory>
#include <string_view>

#include "fightgame/view/panels/Widget.h"

namespace MavoGame {

class UIPanelHead;
enum class eShowHeadType;

// The module of the head panel. The panel has a canvas of its own and so stands at the top of the scene. Until it has
// loaded, these calls do nothing and give null.
class HeadModule final : public Widget {
 public:
  HeadModule() : Widget(eLM_PanelHead) {}
  static std::shared_ptr<Widget> CreateLogicModule() { return std::make_shared<HeadModule>(); }
  static HeadModule* Registered();  // LayoutMgr's, or null

  void Init() override;
  Engine::Node* GetRoot() override { return nullptr; }
  void UpdateUI(float /*fTime*/, float /*fDTime*/) override {}

  void SetPanelActive(bool active);
  void SetPlaneDistance(float planeDistance);
  Engine::Node* Create(eShowHeadType type);
  Engine::Node* CreateChat();
  void SetChatStr(Engine::Node* item, std::string_view chatStr);

  static void Describe(Engine::TypeInfo<HeadModule>& type);

  Engine::Ref<UIPanelHead> m_uiHead;
};

}  // namespace MavoGame
