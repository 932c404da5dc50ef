#pragma once

namespace MavoGame {
class Client;
}

// The steps that the loading sequence shares with a start that has no loading screen, in their order. Each may run
// again.
namespace Startup {

void LoadFightTables();
void TakeBaseContent();  // the fight game's tables, shaders and fonts; the content must be on the device
void StartFightMode(MavoGame::Client* client);
// Gives the node "Game" its script host, which runs `Main`. Throws when there is no such node or the scripts fail.
void StartScriptHost();

}  // namespace Startup
