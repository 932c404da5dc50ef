#pragma once

namespace Desktop {

// Fills in what Engine::Device says of the graphics.
class Graphics {
 public:
  // What the game's state may depend on: the same with a window and without, since each device with OpenGL ES 3 has it.
  static void NoteCommon();
  // What only reports tell: the card's name and its further abilities. An OpenGL context must be current.
  static void ReadCard();
};

}  // namespace Desktop
