#pragma once

namespace Engine {

// The built-in resources' folder may have changed: finds new files, and has changed ones loaded anew when they are next
// asked for. Nodes keep what they show.
void RenewResources();

}  // namespace Engine
