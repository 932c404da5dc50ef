/*
 * Puts sprites from atlas resources on images and sprite renderers, and holds a use of the atlas
 * for each target that shows one. The entry in m_targets, found by target id, records the latest
 * request and the resource in use. When a load arrives, its names are compared with the entry, so
 * an answer to an outdated request is given back instead of shown.
 */
#include "framework/runtime/resources/TextureMgr.h"

#include "engine/canvas/Image.h"
#include "engine/render/SpriteRenderer.h"
#include "framework/runtime/resources/ResourceFactory.h"
#include "framework/runtime/resources/ResourceKinds.h"

namespace MavoGame {

void TextureMgr::ImageInfo::SetResource(std::shared_ptr<Resource> res) {
  // The new load is already counted, so releasing the old use first is harmless even for the same
  // atlas: its count goes from 2 to 1, not to 0.
  UnLoadResource();
  curRes = std::move(res);
  callBack();
}

void TextureMgr::ImageInfo::UnLoadResource() {
  if (curRes) ResourceFactory::Required().UnLoadResource(std::exchange(curRes, nullptr));
}

// Nobody tells when a target ends, so each load looks for those that have.
void TextureMgr::DropDestroyed() {
  // Goes over the keys because entries are removed inside the loop.
  for (const int32_t id : m_targets.Keys()) {
    ImageInfo& info = m_targets.At(id);
    if (info.target) continue;
    info.UnLoadResource();
    m_targets.Remove(id);
  }
}

template <class Target>
void TextureMgr::Load(Target& target, const std::string& atlasName, const std::string& spriteName,
                      Engine::Callback<void()> callback) {
  DropDestroyed();
  // A known target keeps its entry, and with it the old atlas, until the new one arrives; the
  // sprite still showing needs it.
  ImageInfo& info = m_targets[target.Id()];
  info.target = &target;
  info.atlasName = atlasName;
  info.spriteName = spriteName;
  info.callBack = std::move(callback);
  // The entry must be filled in before this call, since an unknown atlas name calls back inside
  // it.
  ResourceFactory::Required().LoadResource(atlasName,
                                           [=, this, kept = Engine::Ref(&target)](std::shared_ptr<Resource> res) {
                                             OnSpriteLoad(res, kept.Get(), atlasName, spriteName);
                                           });
}

template <class Target>
void TextureMgr::OnSpriteLoad(const std::shared_ptr<Resource>& res, Target* target, const std::string& atlasName,
                              const std::string& spriteName) {
  // Looks the entry up afresh each time, because the callback may remove or change it between the
  // two uses.
  const auto wanting = [&]() -> ImageInfo* {
    ImageInfo* info = target && !target->IsDestroyed() ? m_targets.Find(target->Id()) : nullptr;
    return info && info->atlasName == atlasName && info->spriteName == spriteName ? info : nullptr;
  };
  const std::shared_ptr<TextureResource> atlas = std::dynamic_pointer_cast<TextureResource>(res);
  ImageInfo* info = wanting();
  // Gives back a use that no entry will hold, because the request is outdated or the resource is
  // no atlas.
  if (!info || !atlas) ResourceFactory::Required().UnLoadResource(res);
  if (!info) return;
  info->SetResource(atlas);
  // The callback may have asked for something else.
  if (wanting()) target->SetSprite(atlas ? atlas->GetTexture(spriteName) : nullptr);
}

template <class Target>
void TextureMgr::Unload(Target& target) {
  ImageInfo* info = m_targets.Find(target.Id());
  if (!info) return;
  // The sprite is taken off before its atlas is released. A load still under way will find no
  // entry and give its use back.
  target.SetSprite(nullptr);
  info->UnLoadResource();
  m_targets.Remove(target.Id());
}

void TextureMgr::LoadSprite(Engine::Image& target, std::string_view atlasName, std::string_view spriteName,
                            Engine::Callback<void()> callback) {
  Load(target, std::string(atlasName), std::string(spriteName), std::move(callback));
}

void TextureMgr::LoadSprite(Engine::SpriteRenderer& target, std::string_view atlasName, std::string_view spriteName,
                            Engine::Callback<void()> callback) {
  Load(target, std::string(atlasName), std::string(spriteName), std::move(callback));
}

void TextureMgr::UnloadSprite(Engine::Image& target) {
  Unload(target);
}

void TextureMgr::UnloadSprite(Engine::SpriteRenderer& target) {
  Unload(target);
}

void TextureMgr::Destroy() {
  for (auto& [id, info] : m_targets) info.UnLoadResource();
  m_targets.Clear();
}

}  // namespace MavoGame
