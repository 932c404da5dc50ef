#pragma once

struct Options;

// Scripts are downloaded, and on a phone the system keeps them in the game's folder. This does so on the desktop: from
// here on, the main thread and whatever it starts write only in the data folder and in the files that the command line
// names. Of the user's home, where his keys and logins are, they read nothing else but the program's own files, of the
// devices only those that are open by then, and nothing of processes. Where the kernel can't do that, nothing changes.
//
// It is called once the window and the sound are open, and before the first thread of the game's own. The threads that
// the drivers have started by then stay free, so their caches, sockets and shared memory work wherever they are. No
// script gets anything run there.
void KeepToOwnFiles(const Options& options);
