/*
 * Changes single parts of the HUD, each function checking for a missing part so that screens
 * needn't. Both kinds of sprite target share LoadTextureInto, and the overloads of Show make the
 * difference: an image is hidden from the request until its sprite arrives, or until UnloadTexture
 * shows it again.
 */
#include "fightgame/view/hud/HudParts.h"

#include "base/runtime/OverrideFunction.h"
#include "engine/canvas/Image.h"
#include "engine/controls/Slider.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/text/Text.h"
#include "framework/config/show/PresentationTables.h"
#include "framework/runtime/FightTable.h"
#include "framework/runtime/entities/SoundMgr.h"
#include "framework/runtime/resources/TextureMgr.h"

namespace MavoGame::Hud {
namespace {

void Show(Engine::Image& image, bool isShown) {
  image.SetEnabled(isShown);
}
// Does nothing, so that the template also fits renderers; they stay as they are while a sprite
// loads.
void Show(Engine::SpriteRenderer&, bool) {}

// An image without a sprite is a white box, so it is hidden until its sprite comes.
template <class Target>
bool LoadTextureInto(Target* target, int32_t textureId) {
  const auto row = FightTable<CsvTextureCfg>(eAC_CsvTextureCfg)->GetData(textureId);
  if (row && target && TextureMgr::Instance()) {
    // Hidden before the request, so that a sprite delivered during the call still leaves the image
    // shown.
    Show(*target, false);
    TextureMgr::Instance()->LoadSprite(*target, row->AtlasName, row->SpriteName,
                                       {target, [target] { Show(*target, true); }});
  }
  // Tells only whether the row exists: it is true even when the target or TextureMgr is missing
  // and nothing was loaded.
  return row != nullptr;
}

}  // namespace

void ShowByScale(Engine::Node* part, bool isShown) {
  if (part) OverrideFunction::SetActiveNew(part, isShown);
}

void SetScale(Engine::Node* part, float scale) {
  const Engine::Vector3 wanted(scale, scale, scale);
  // Writes the scale only when it differs, so repeated calls with the same value leave the node
  // untouched.
  if (part && part->LocalScale() != wanted) part->SetLocalScale(wanted);
}

void SetText(Engine::Text* label, std::string_view text) {
  if (label) label->SetText(text);
}

void SetBar(Engine::Slider* bar, float value) {
  if (bar) bar->SetValue(value);
}

void SetInteractable(Engine::Control* control, bool isInteractable) {
  if (control) control->isInteractable = isInteractable;
}

bool LoadTexture(Engine::Image* image, int32_t textureId) {
  return LoadTextureInto(image, textureId);
}

bool LoadTexture(Engine::SpriteRenderer* renderer, int32_t textureId) {
  return LoadTextureInto(renderer, textureId);
}

void UnloadTexture(Engine::Image* image) {
  if (!image || !TextureMgr::Instance()) return;
  TextureMgr::Instance()->UnloadSprite(*image);
  Show(*image, true);  // the sprite that it may have waited for doesn't come any more
}

void UnloadTexture(Engine::SpriteRenderer* renderer) {
  // Nothing needs showing again here, since loading never hid the renderer.
  if (renderer && TextureMgr::Instance()) TextureMgr::Instance()->UnloadSprite(*renderer);
}

int32_t PlaySound(int32_t soundId) {
  return SoundMgr::Instance() ? SoundMgr::Instance()->PlaySound(soundId) : 0;
}

}  // namespace MavoGame::Hud
