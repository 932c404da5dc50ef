#pragma once

namespace Engine {

class Node;

// Ends the tweens that change where the node is. It goes on to turn, grow and shake, and so do sequences.
void EndMoves(Node& node);
// In the same way ends the tweens that change its scale.
void EndScaling(Node& node);

}  // namespace Engine
