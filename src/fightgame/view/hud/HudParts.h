#pragma once

#include <cstdint>
#include <string_view>

#include "engine/device/Guarded.h"
#include "engine/scene/Component.h"
#include "engine/scene/Node.h"

namespace Engine {
class Control;
class Image;
class Slider;
class SpriteRenderer;
class Text;
}  // namespace Engine

// What the HUD's screens do to their parts, beside the functions of TemplateParts.h. A missing part is passed over.
namespace MavoGame::Hud {

inline Engine::Node* NodeOf(const Engine::Component* part) {
  return part ? &part->GetNode() : nullptr;
}

template <class T>
T* ComponentOf(const Engine::Node* part) {
  return part ? part->Get<T>() : nullptr;
}

void ShowByScale(Engine::Node* part, bool isShown);
void SetScale(Engine::Node* part, float scale);
void SetText(Engine::Text* label, std::string_view text);
void SetBar(Engine::Slider* bar, float value);
void SetInteractable(Engine::Control* control, bool isInteractable);

// These load the sprite of a row of CsvTextureCfg, and answer false when there is no such row.
bool LoadTexture(Engine::Image* image, int32_t textureId);
bool LoadTexture(Engine::SpriteRenderer* renderer, int32_t textureId);
void UnloadTexture(Engine::Image* image);
void UnloadTexture(Engine::SpriteRenderer* renderer);

int32_t PlaySound(int32_t soundId);  // the handle, or 0
inline constexpr int32_t kTapSound = 400127;

// Runs a handler of the scripts. Its error is logged, so that input and frame go on.
template <class Handler, class... Args>
void Tell(const Handler& handler, Args... args) {
  Engine::Guarded([&] { handler(args...); });
}

// A bar whose maximum is 0 is empty.
inline float Fraction(int32_t value, int32_t max) {
  return max > 0 ? static_cast<float>(value) / static_cast<float>(max) : 0;
}

}  // namespace MavoGame::Hud
