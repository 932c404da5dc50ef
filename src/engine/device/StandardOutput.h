#pragma once

namespace Engine {

// What a program prints may be all that it was run for. Call this last, with the program's exit code: it flushes
// standard output, and when some of it could not be written (a full disk, say), reports that and returns 1 in place of
// 0.
int EndOutput(int exitCode);

}  // namespace Engine
