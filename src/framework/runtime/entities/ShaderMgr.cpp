/*
 * Loads a fixed set of shaders and runs timed surface effects on entities, stored by entity
 * handle. AddShader prepares the materials and stores the effect; Update then moves it forward,
 * writes its current strength and, when its time is up, calls its end callback. Shaders have to be
 * loaded before an effect that switches to one of them starts, since GetShader returns null until
 * then.
 */
#include "framework/runtime/entities/ShaderMgr.h"

#include <algorithm>

#include "engine/device/ContentMistakes.h"
#include "engine/device/Guarded.h"
#include "engine/render/Renderer.h"
#include "engine/render/Shader.h"
#include "framework/config/csv/CsvExWrapper.h"
#include "framework/runtime/TimeStep.h"
#include "framework/runtime/resources/ResourceFactory.h"

namespace MavoGame {
namespace {

constexpr eShaderRes kPreloadedShaders[] = {eShaderRes::eAlphaDiffuse, eShaderRes::eNihility,   eShaderRes::eRim,
                                            eShaderRes::eAlphaMask,    eShaderRes::eButtonDark, eShaderRes::eButtonGray,
                                            eShaderRes::eButtonLight,  eShaderRes::eUIMatAnim};

template <class Change>
void ForEachOwnMaterial(const NewEntity& entity, Change change) {
  for (Engine::Renderer* renderer : entity.m_listRenderer) {
    if (Engine::Material* material = renderer ? renderer->OwnMaterial() : nullptr) change(*material);
  }
}

bool FadesAlpha(eShaderType type) {
  return type == eShaderType::eAlphaToHalf || type == eShaderType::eAlphaToHide;
}

// The power is how much of the effect's time has passed.
void ApplyShaderPower(EntityShaderInfo& info, float power) {
  if (info.type == eShaderType::eTwinkle) {
    ForEachOwnMaterial(*info.entity,
                       [&](Engine::Material& material) { material.SetFloat("_TwinkleBlendValue", power); });
  } else if (FadesAlpha(info.type)) {
    // For eAlphaToHalf, power 0.2 gives alpha 0.8 and power 0.9 gives 0.5, where it stays. For
    // eAlphaToHide, power 0.2 gives 0.5, held for the first half, and power 0.9 gives 0.1 on the
    // way to 0.
    info.color.a = 1 - (info.type == eShaderType::eAlphaToHide ? std::max(power, 0.5f) : std::min(power, 0.5f));
    ForEachOwnMaterial(*info.entity, [&](Engine::Material& material) { material.SetColour("_TintColor", info.color); });
  }
}

}  // namespace

void ShaderMgr::LoadAllShader(Engine::Callback<void(int32_t, int32_t)> loaded) {
  ResourceFactory& factory = ResourceFactory::Required();
  m_onShaderLoaded = std::move(loaded);
  m_curNum = 0;
  m_maxNum = std::ssize(kPreloadedShaders);
  // Each call takes a new number that its answers carry, so late answers to an earlier call
  // neither count nor store a shader.
  const auto answer = [this, loadNumber = ++m_loadNumber](std::shared_ptr<Resource> res) {
    if (loadNumber == m_loadNumber) OnShaderLoaded(res);
  };
  // An earlier call's resources are released last, so that they need no new load.
  const std::vector<std::shared_ptr<Resource>> earlier = std::exchange(m_resources, {});
  for (const eShaderRes shader : kPreloadedShaders) {
    std::shared_ptr<Resource> res = factory.LoadResource(static_cast<int32_t>(shader), answer);
    m_resources.push_back(std::move(res));
  }
  for (const std::shared_ptr<Resource>& res : earlier) factory.UnLoadResource(res);
}

void ShaderMgr::OnShaderLoaded(const std::shared_ptr<Resource>& res) {
  if (res) m_dicShaer.Set(res->GetResInfo()->nResID, res->GetAsset<Engine::Shader>());
  // A null resource counts too, so it doesn't hold the progress back: eight answers report 1 of 8
  // up to 8 of 8.
  m_onShaderLoaded(++m_curNum, m_maxNum);
}

Engine::Shader* ShaderMgr::GetShader(eShaderRes res) const {
  const auto id = static_cast<int32_t>(res);
  const Engine::Ref<Engine::Shader>* shader = m_dicShaer.Find(id);
  // Null comes back in two cases: silently for an id that isn't stored yet, and with a warning for
  // a stored entry that has no shader.
  if (shader && !*shader) Engine::WarnOfMistake("shader is null:" + Engine::NameOf(res));
  return shader ? shader->Get() : nullptr;
}

void ShaderMgr::AddShader(EntityShaderInfo info) {
  // Fades start opaque, whatever alpha the caller passed.
  if (FadesAlpha(info.type)) info.color.a = 1;
  ForEachOwnMaterial(*info.entity, [&](Engine::Material& material) {
    if (FadesAlpha(info.type) || info.type == eShaderType::eNihility) {
      material.SetShader(GetShader(FadesAlpha(info.type) ? eShaderRes::eAlphaDiffuse : eShaderRes::eNihility));
      material.SetColour("_TintColor", info.color);
    } else if (info.type == eShaderType::eRim) {
      material.SetShader(GetShader(eShaderRes::eRim));
    } else if (info.type == eShaderType::eTwinkle) {
      // Twinkling keeps the current shader and sets only a colour; its strength follows with the
      // updates.
      material.SetColour("_TwinkleColor", info.color);
    }
  });
  // Read first, because info is moved from in the next statement.
  const int32_t handle = info.entity->m_hid;
  m_entityMap.Set(handle, std::make_shared<EntityShaderInfo>(std::move(info)));
}

void ShaderMgr::Update(float /*fTime*/, float fDTime) {
  for (const auto& entry : m_entityMap) Advance(entry.key, UsableStep(fDTime));
}

void ShaderMgr::Advance(int32_t handle, float seconds) {
  // This shared copy keeps the effect alive after RemoveShader, so its callback can still be taken
  // below.
  const std::shared_ptr<EntityShaderInfo> info = m_entityMap.At(handle);
  info->curTime += seconds;
  // A show time of 0 ends at the first update without reaching the division. With 2 seconds and
  // steps of 0.5, the power is 0.25, 0.5, 0.75 and then 1.
  if (info->showTime > info->curTime) return ApplyShaderPower(*info, info->curTime / info->showTime);
  // The callback comes last, so that it may start the next effect or remove the entity.
  ApplyShaderPower(*info, 1);
  // Without bAutoEnd the effect stays stored, and later updates write full power again; the
  // exchange below has emptied its callback by then.
  if (info->bAutoEnd) RemoveShader(handle);
  Engine::Guarded(std::exchange(info->showEnd, nullptr));
}

}  // namespace MavoGame
