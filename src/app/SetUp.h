#pragma once

// What must stand before the first scene opens: all classes are known, the lower folders reach the upper ones, and the
// calling thread is the main thread.
// Doing it again changes nothing.
void SetUpGame();
