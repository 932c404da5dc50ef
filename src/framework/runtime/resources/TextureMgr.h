#pragma once

#include "base/runtime/Singleton.h"
#include "engine/scene/Component.h"
#include "framework/runtime/resources/Resource.h"

namespace Engine {
class Image;
class SpriteRenderer;
}  // namespace Engine

namespace MavoGame {

// Puts a sprite of an atlas resource on an image or a sprite renderer, and holds one use of the atlas for each such
// target until that is unloaded or has been destroyed.
// Of several requests for one target only the last is shown. Its callback runs just before the sprite is put on.
class TextureMgr : public ServerSingleton<TextureMgr> {
 public:
  void LoadSprite(Engine::Image& target, std::string_view atlasName, std::string_view spriteName,
                  Engine::Callback<void()> callback = nullptr);
  void LoadSprite(Engine::SpriteRenderer& target, std::string_view atlasName, std::string_view spriteName,
                  Engine::Callback<void()> callback = nullptr);
  void UnloadSprite(Engine::Image& target);
  void UnloadSprite(Engine::SpriteRenderer& target);

  void Destroy() override;

 private:
  struct ImageInfo {
    Engine::Ref<Engine::Component> target;
    std::string atlasName, spriteName;
    Engine::Callback<void()> callBack;
    std::shared_ptr<Resource> curRes;

    void SetResource(std::shared_ptr<Resource> res);
    void UnLoadResource();
  };

  void DropDestroyed();
  template <class Target>
  void Load(Target& target, const std::string& atlasName, const std::string& spriteName,
            Engine::Callback<void()> callback);
  template <class Target>
  void OnSpriteLoad(const std::shared_ptr<Resource>& res, Target* target, const std::string& atlasName,
                    const std::string& spriteName);
  template <class Target>
  void Unload(Target& target);

  Engine::Dictionary<int32_t, ImageInfo> m_targets;  // by object id, of both kinds
};

}  // namespace MavoGame
