#pragma once

namespace Engine {
class Node;
}

// Materials that came in a bundle get the shader of the same name that the program has. Inactive nodes count too.
namespace MavoGame {

void RebindRendererShaders(Engine::Node& root);  // keeps the render queues, and logs what is missing
void RebindGraphicShaders(Engine::Node& root);

}  // namespace MavoGame
