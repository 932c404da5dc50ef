#pragma once

#include <functional>

namespace Engine {

// Runs the action on the main thread in the next frame. Any thread may post; actions run in the order of posting, each
// once; what an action posts waits one frame more.
void Post(std::function<void()> action);

// Runs the action on one of a few threads. An error that leaves it is logged.
void RunOnWorker(std::function<void()> action);

bool IsMainThread();

}  // namespace Engine
