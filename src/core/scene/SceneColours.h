#pragma once

#include <cstdint>
#include <string_view>

namespace Engine {
class Node;
}

// Takes the tint of SetSceneGlobalColor away.
void InitSceneGlobalColor();
// Gives a tint, for evenings and storms, to all shaders that read "_EnvirSystemColor"; none of the shipped ones does.
// Colours are texts such as "#FF8800" or "red"; one that cannot be read is transparent black.
void SetSceneGlobalColor(std::string_view colour);
// Blends the tint of SetSceneGlobalColor from one colour to another.
void TweenSceneGlobalColor(std::string_view from, std::string_view to, int32_t seconds, int32_t ease);

// Gives the characters below the node the shader for real shadows, which nothing draws yet. Those of a hidden one stay
// as they are.
void EnableCharacterRealtimeShadow(Engine::Node* root);
