#pragma once

// What must stand before the first scene opens: all classes are known, and the lower folders reach the upper ones.
// Doing it again changes nothing.
void SetUpGame();
