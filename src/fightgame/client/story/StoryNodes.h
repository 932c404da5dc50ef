#pragma once

#include <string_view>

#include "engine/values/Vectors.h"

namespace Engine {
class Node;
}

// What subtitles, dialogue lines and guides do to the parts of their templates. A part that is missing is passed over.
namespace MavoGame {

Engine::Node* FindPart(Engine::Node* root, std::string_view path);
void ShowPart(Engine::Node* part, bool isShown);
void SetPartText(Engine::Node* part, std::string_view text);
void PlacePart(Engine::Node* part, Engine::Vector2 anchoredPosition);

// Materials that came in a bundle get the shader of the same name that the program has. Inactive nodes count too.
void RebindRendererShaders(Engine::Node& root);  // keeps the render queues, and logs what is missing
void RebindGraphicShaders(Engine::Node& root);

}  // namespace MavoGame
