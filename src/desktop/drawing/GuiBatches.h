#pragma once

namespace Desktop {

class BatchList;

// The developers' controls of this frame, in pixels from the bottom left of the screen.
void AddGui(BatchList& list);

}  // namespace Desktop
