/*
 * Sets pictures and sizes on nodes whose widgets may be of different kinds, makes textures for
 * model views, and attaches particle drawing to a node. The picture setters look for the widget
 * first and hand the name to the first kind they find, so the order of the lookups decides which
 * one wins on a node with several.
 */
#include "ui/widgets/pictures/SetImg.h"

#include "base/runtime/Debuger.h"
#include "base/runtime/GameMistakes.h"
#include "engine/canvas/Image.h"
#include "engine/kit/KitPicture.h"
#include "engine/media/ParticleGraphic.h"
#include "engine/render/RenderTexture.h"
#include "engine/scene/NodeRectangle.h"
#include "engine/scene/Scene.h"
#include "engine/values/TypeInfo.h"
#include "ui/root/windows/MVUIManager.h"
#include "ui/widgets/pictures/MVIcon.h"
#include "ui/widgets/pictures/MVUITextureIndex.h"

namespace Widgets {

void SetImg(Engine::Node& node, const std::string& img) {
  if (auto* icon = node.Get<MVIcon>()) return icon->SetIconName(img);
  auto* image = node.Get<Engine::Image>();
  if (!image) return LogMistake("Error: Image component inExist!! transName = " + node.Name());
  Engine::Sprite* sprite = MVUITextureIndex::LoadSprite(img);
  if (!sprite) LogMistake("Error: cannot load sprite: " + img);
  // An unknown name still replaces the sprite, so that the image doesn't go on showing the
  // previous picture.
  image->SetSprite(sprite ? sprite : MVUIManager::noneSprite());
}

bool SetKitImg(Engine::Node& node, const std::string& img) {
  if (auto* sprite = node.Get<Engine::KitSprite>()) {
    sprite->SetSpriteName(img);
    return true;
  }
  auto* icon = node.Get<MVIcon>();
  if (icon) icon->SetIconName(img);
  return icon;
}

void SetImgSize(Engine::Node& node, int32_t width, int32_t height) {
  if (node.Rect()) node.Rect()->SetSize({static_cast<float>(width), static_cast<float>(height)});
}

Engine::RenderTexture* LoadModelRenderTexture(std::string_view name) {
  auto* texture = Engine::New<Engine::RenderTexture>(
      Engine::RenderTextureSize{.width = kModelTextureSize, .height = kModelTextureSize, .depthBits = 16});
  texture->SetName("Render" + std::string(name));
  return texture;
}

Engine::Node* RenderParticleAsUI(Engine::Node& node) {
  using Engine::ParticleGraphic;
  // A particle graphic from an earlier call passes this test and is used again; another kind of
  // graphic leaves the node as it was.
  if (auto* graphic = node.Get<Engine::Graphic>(); graphic && !dynamic_cast<ParticleGraphic*>(graphic)) {
    Debuger::LogError("RenderParticleAsUI: adding the UI particle component failed, duplicated graphic on " +
                      node.Name());
    return &node;
  }
  auto* particles = node.GetOrAdd<ParticleGraphic>();
  // An earlier attachment further down has left its pictures there.
  const std::vector<Engine::Graphic*> below = node.GetAllBelow<Engine::Graphic>(true);
  // Destroying one picture's node can take others of the list with it. The references notice that,
  // where plain pointers would dangle; hence the null test in the loop.
  for (Engine::Graphic* graphic : std::vector<Engine::Ref<Engine::Graphic>>(below.begin(), below.end())) {
    if (graphic && graphic != particles && graphic->GetNode().Name() == ParticleGraphic::kPictureName) {
      Engine::DestroyNow(&graphic->GetNode());
    }
  }
  particles->scale = 1;
  particles->Refresh();
  return &node;
}

}  // namespace Widgets
