#pragma once

namespace Engine {

// Everything in this folder as at the start of the program, for tests: clocks, log, posted work, records, input.
void ResetDevice();

}  // namespace Engine
