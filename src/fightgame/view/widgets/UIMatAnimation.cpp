/*
 * Gives a raw image a material of its own and tells its shader how many columns the texture has.
 * SetAnimTexture makes the material and puts it on; EnableAnim only swaps an existing one in or
 * out, so it does nothing before the first successful SetAnimTexture.
 */
#include "fightgame/view/widgets/UIMatAnimation.h"

#include <algorithm>

#include "engine/canvas/Image.h"
#include "engine/device/Log.h"
#include "engine/render/Material.h"
#include "engine/values/Numbers.h"
#include "framework/runtime/entities/ShaderMgr.h"

namespace MavoGame {

UIMatAnimation::UIMatAnimation() : m_mat(eShaderRes::eUIMatAnim) {}

UIMatAnimation* UIMatAnimation::Get(Engine::Node* item) {
  return item ? item->GetOrAdd<UIMatAnimation>() : nullptr;
}

Engine::RawImage* UIMatAnimation::GetImage() {
  if (!m_rawImage) m_rawImage = GetNode().Get<Engine::RawImage>();
  return m_rawImage;
}

void UIMatAnimation::SetAnimTexture(std::string_view textureName) {
  Engine::Material* material = m_mat.Make();
  if (!material || !GetImage()) return Engine::Log::Error("UIMatAnimation Material created error !");
  m_rawImage->SetMaterial(material);
  // For "fire@8" this reads "8". Without an '@', rfind gives npos and adding 1 wraps to 0, so the
  // whole name is read; what is no number becomes 0, and max turns it into one column.
  const int32_t columns = Engine::ReadInt32(textureName.substr(textureName.rfind('@') + 1)).value_or(0);
  material->SetFloat("_RowCount", 1);
  material->SetFloat("_ColCount", static_cast<float>(std::max(columns, 1)));
}

void UIMatAnimation::EnableAnim(bool enable) {
  Engine::Material* own = m_mat.Made();
  if (!GetImage() || !own) return;
  const Engine::Material* current = m_rawImage->GetMaterial();
  if (current == own) {
    if (!enable) m_rawImage->SetMaterial(nullptr);
  } else if (enable && current == Engine::Material::Default()) {
    m_rawImage->SetMaterial(own);
  } else if (enable) {
    Engine::Log::Error("ui shader 和其他的冲突");
  }
}

}  // namespace MavoGame
