#pragma once

#include <cstdint>
#include <string_view>

namespace Engine {
class Node;
}

// Takes away the tint of the whole scene.
void InitSceneGlobalColor();
// Tints the whole scene at once, for evenings and storms. Colours are texts such as "#FF8800" or "red"; one that cannot
// be read is transparent black.
void SetSceneGlobalColor(std::string_view colour);
// Blends the tint of the whole scene from one colour to another.
void TweenSceneGlobalColor(std::string_view from, std::string_view to, int32_t seconds, int32_t ease);

// Characters below the node cast shadows from now on. Those of a hidden one stay as they are.
void EnableCharacterRealtimeShadow(Engine::Node* root);
