/*
 * Greys a node by giving its own image, raw image and label a grey material, and ungreys it by
 * clearing materials. SetGray stores the state and passes it to SetShader, which runs Init to find
 * the parts before it uses them.
 */
#include "fightgame/view/widgets/UIGray.h"

#include <utility>

#include "engine/canvas/Image.h"
#include "engine/render/Material.h"
#include "engine/scene/Scene.h"
#include "engine/text/Text.h"
#include "framework/runtime/entities/ShaderMgr.h"

namespace MavoGame {

UIGray::UIGray() : m_matGray(eShaderRes::eButtonGray) {}

UIGray* UIGray::Get(Engine::Node& go) {
  UIGray* gray = go.GetOrAdd<UIGray>();
  gray->Init();
  return gray;
}

void UIGray::Init() {
  if (std::exchange(m_init, true)) return;
  if (!m_image) m_image = GetNode().Get<Engine::Image>();
  if (!m_rawimage) m_rawimage = GetNode().Get<Engine::RawImage>();
  if (Engine::Node* label = m_text ? nullptr : GetNode().Find("text")) m_text = label->Get<Engine::Text>();
}

void UIGray::SetGray(bool isgray, bool isactive) {
  // Stored first, because SetShader ignores None while m_gray is set.
  m_gray = isgray;
  SetShader(isgray ? eBtnEffectTpye::Gray : eBtnEffectTpye::None);
  SetTakesPointerHits(GetNode(), isactive);
}

void UIGray::SetShader(eBtnEffectTpye type) {
  Init();
  m_childList.clear();
  GetAllChild(GetNode(), m_childList);
  // Light and Dark match neither branch and change nothing.
  if (type == eBtnEffectTpye::Gray) {
    if (m_childList.empty()) return;
    for (Engine::Graphic* graphic : Graphics{m_image, m_rawimage, m_text}) {
      if (graphic) graphic->SetMaterial(m_matGray.Make());
    }
  } else if (type == eBtnEffectTpye::None && !m_gray) {
    // Clears more than grey had set: graphics deeper down lose their materials too. The exchange
    // leaves m_childList empty, so no references are kept.
    for (Engine::Graphic* graphic : std::exchange(m_childList, {})) {
      if (graphic) graphic->SetMaterial(nullptr);
    }
  }
}

void UIGray::GetAllChild(Engine::Node& parent, Graphics& list) {
  const std::vector<Engine::Graphic*> graphics = parent.GetAllBelow<Engine::Graphic>(true);
  list.insert(list.end(), graphics.begin(), graphics.end());
}

void UIGray::DestroyCurBtn() {
  Engine::Destroy(this);
}

}  // namespace MavoGame
