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
  // Makes a module. LayoutMgr calls it.
  static std::shared_ptr<Widget> CreateLogicModule() { return std::make_shared<HeadModule>(); }
  static HeadModule* Registered();  // LayoutMgr's, or null

  void Init() override;
  Engine::Node* GetRoot() override { return nullptr; }
  void UpdateUI(float /*fTime*/, float /*fDTime*/) override {}

  // Shows or hides all heads.
  void SetPanelActive(bool active);
  // The distance from the camera, in scene units, at which heads have their template's size. Nearer ones are larger.
  void SetPlaneDistance(float planeDistance);
  // Makes the bar for a head of that kind; nil without its template.
  Engine::Node* Create(eShowHeadType type);
  // Makes a speech bubble, which is hidden and has no parent yet; nil without its template.
  Engine::Node* CreateChat();
  // Sets the text in a speech bubble.
  void SetChatStr(Engine::Node* item, std::string_view chatStr);

  static void Describe(Engine::TypeInfo<HeadModule>& type);

  Engine::Ref<UIPanelHead> m_uiHead;
};

}  // namespace MavoGame
